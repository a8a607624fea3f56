// The peak awakening: seven stars, and a spirit whose level depends on the lowest star.
#include "base/classes.h"
#include "base/red_dots.h"
#include "base/screen.h"
#include "engine/clip.h"
#include "screens/dialogs.h"
#include "screens/kit/glow.h"
#include "screens/kit/growth_page.h"
#include "screens/kit/level_beads.h"
#include "screens/kit/percent.h"
#include "screens/kit/places.h"
#include "screens/kit/word_art.h"
#include "state/function_gate.h"
#include "state/help_texts.h"
#include "state/peak.h"
#include "world/roles.h"

namespace {

// Shows seven stars and a spirit as stations on a map and lets the player raise the chosen one.
// GrowthPage supplies the common part, and this class adds the request for the current place, the
// drawing in drawArt() and the description of the next level in step(). A station's number is the
// index into stems, names and sky as well as the one given to the feature, so these arrays must
// keep the same order and length.
constexpr const char* stems[] = {"tianshu", "tianxuan", "tianji", "tianquan", "yuheng", "kaiyang", "yaoguang", "tmdi"};
constexpr std::string_view names[] = {"天枢", "天璇", "天玑", "天权", "玉衡", "开阳", "瑶光", "元神"};
// Positions of the stars, which form the Big Dipper, and of the spirit in its bowl.
constexpr Vec2 sky[] = {{492, 476}, {488, 344}, {368, 300}, {356, 432}, {244, 448}, {132, 400}, {64, 268}, {216, 212}};

class PeakWaking_Main : public GrowthPage {
 public:
  // The request reads place when it is sent, so it concerns the station chosen at that moment.
  PeakWaking_Main()
      : GrowthPage(peakAwakening, {"巅峰觉醒", "close", "growth", "stations", 0, {.act = "升 级", .full = "已达最高等级"}},
                   [this] { send_msg_pbQueryGardePeakjuexing(place); }) {
    onTap("rules", [] {
      const TableRow help = mydb_shuoming_tbl[16];
      PushUI(UI_ActivityPumpkin_Explain(help["文本内容"], "res/UIEditor/Ostrel/title/" + help["图片标题"]));
    });
    // The stations are put in position before update() below draws on them.
    for (int station = 0; station < std::ssize(sky); ++station) all.put(station, sky[station]);
    list("summary").write(mydb_shuoming_tbl[17]["文本内容"]);
    // Runs once for the page and not in update(), since each call puts another emblem into the
    // clip node.
    surge();
    update();
  }

 private:
  // Lets a wave rise and fall in the emblem of the war intent.
  void surge() const {
    const Ref<ClipNode> waves = widget<ClipNode>("waves");
    Held<Image> emblem = make<Image>();
    emblem->show("res/UIEditor/Ostrel/dianfeng/zhanyitu.png");
    emblem->setSize(waves->size());
    emblem->setPosition(waves->centre());
    // The emblem has the size and centre of the clip node, and its ownership passes to that node
    // here.
    waves->through(std::move(emblem));
    const NodeRef wave = widget("wave");
    // If no effect takes the place of the still picture, the picture itself is moved. It starts 40
    // lower, so a rise of 24 brings it to 16 below its original position.
    if (!replaceStill(wave, 45207)) {
      constexpr float low = -40, rises = 24, seconds = 1.6f;
      wave->moveBy(0, low);
      riseAndFall(wave, rises, seconds);
    }
    enliven(widget("emblem"), 45208);
  }

  void celebrate() override { celebrateGrowth(all.cell(raised)); }
  bool shows(int /*station*/) const override { return true; }

  void drawArt() override {
    // The chosen station has its own picture. The spirit gets neither a level text nor a dot here.
    for (int station = 0; station < std::ssize(stems); ++station)
      all.draw(station,
               {.picture = std::string("res/UIEditor/Ostrel/dianfeng/") + stems[station] + (station == place ? "2.png" : "1.png"),
                .name = std::string(names[station]),
                .level = station == peakSpirit ? "" : "Lv." + std::to_string(feature.level(station)),  // the lamps tell it
                .dot = station != peakSpirit && feature.canGrow(station)});
    write("war intent", "战意: Lv." + std::to_string(warIntent()));
    // Ten lamps show the spirit's level. Levels above 10 light them again from the first one, in red.
    const int spirit = feature.level(peakSpirit);
    constexpr int round = 10;
    writeDrawn(*this, "spirit level", std::to_string(spirit) + "重", {"dianfeng/" + std::to_string(spirit) + "chong"});
    const bool ofSpirit = place == peakSpirit;
    writeDrawn(*this, "bonus", ofSpirit ? "元神加成" : "七星加成",
               {ofSpirit ? "dianfeng/yuanshenjiacheng" : "dianfeng/qixingjc"});
    // Level 10 still counts as the first round, with ten lamps in the normal colour. Level 13 is
    // the second round and lights 13 - 10 = 3 lamps in red.
    const bool again = spirit > round;
    showBeadRow(widget("lamps"), round, again ? spirit - round : spirit,
                again ? Colour{255, 96, 110, 255} : Colour{255, 255, 255, 255}, [=](int lamp) {
                  // Lamps count from 0, so with 3 lit the effect goes to lamps 0, 1 and 2, and the
                  // others get none.
                  return lamp >= (again ? spirit - round : spirit) ? 0 : again ? 45214 : 45200;
                });
    showGlow(all.cell(peakSpirit), again ? 45213 : 45199);

    // The bar shows the level of the lowest star and the one that the spirit's next level needs.
    show({"spirit"}, !feature.full(peakSpirit));
    const int lowest = lowestStar(), wanted = feature.next(peakSpirit)["七星等级限制"];
    const Ref<Image> fill = widget<Image>("spirit fill");
    // With the lowest star at 6 and 10 wanted, 0.6 of the width shows. The share is capped at 1,
    // as the star may be further than needed, and the check above it avoids a division by zero.
    if (wanted > 0) fill->showLeft(fill->size().width * std::min(1.f, static_cast<float>(lowest) / static_cast<float>(wanted)));
    showGlow(widget("spirit"), wanted > 0 && lowest >= wanted ? 45106 : 0);
    write("spirit progress", std::to_string(lowest) + "/" + std::to_string(wanted));
  }

  // Starts from the common description and replaces what is special here: the names, the power and
  // the hint.
  GrowthStep step() const override {
    GrowthStep step = GrowthPage::step();
    const int level = feature.level(place);
    step.now = std::string(names[place]) + " Lv." + std::to_string(level);
    step.next = "Lv." + std::to_string(level + 1);
    step.power = 0;
    // Adds up the power of all the stars and not just the chosen one; the spirit's is not
    // included. The optional value needs its 0 from the line above before anything can be added.
    for (int star = 0; star < peakStars; ++star) *step.power += calculateAttackByAttrs(feature.gives(star, feature.level(star)));
    if (place == 0) {
      const auto effect = [this](int level) { return feature.rules.row(0, level)["技能伤害"].integer(); };
      // At the last level there is no next row to read, so the gain is 0 and is not written. If
      // the effect goes from 500 to 550, the gain is 50.
      const std::int64_t now = effect(level), more = feature.full(0) ? 0 : effect(level + 1) - now;
      // The skill's name depends on the hero's class and is taken from the row of level 1,
      // whatever the current level is.
      step.hint = feature.rules.row(0, 1)[columnOfClass("战士技能名称", PlayerPool.getHero()->job)] +
                  "伤害增加:" + markup(18, COLOR_RICH::Green, exactPercent(now));
      if (more) step.hint += markup(18, COLOR_RICH::Green, "  +" + exactPercent(more));
    } else if (!feature.full(place) && !feature.isOpen(place)) {
      // A station that is held back by the lowest star says which level that star needs.
      step.hint = "七星最低等级达到" + feature.next(place)["七星等级限制"] + "级后可继续提升";
    }
    return step;
  }

  Places all{*this, "stations", static_cast<int>(std::size(stems)), [this](int station) {
               choose(station);
               return true;
             }};
};

Slot<PeakWaking_Main> page;
const FunctionOpener opener{features::peakAwakening, [] { return page.open(); }};
// Asks the feature's state and not the page, so the dot is right while the page is closed.
const RedDot dot{"g_peakWakingRedState", [] { return peakAwakening.canGrowAny(); }};

}  // namespace
