// Gems in the sockets of the hero's equipment.
#include <algorithm>

#include "base/classes.h"
#include "base/colours.h"
#include "base/globals.h"
#include "base/levels.h"
#include "base/red_dots.h"
#include "engine/action.h"
#include "engine/change.h"
#include "screens/kit/button_words.h"
#include "screens/kit/growth_page.h"
#include "screens/kit/places.h"
#include "screens/kit/tip_box.h"
#include "screens/kit/word_art.h"
#include "state/cultivation.h"
#include "state/function_gate.h"
#include "state/items.h"
#include "world/roles.h"

namespace {

constexpr Ink white{20, COLOR_RICH::White}, green{20, COLOR_RICH::Green}, purple{20, COLOR_RICH::Purple},
    red{20, COLOR_RICH::Red}, yellow{20, COLOR_RICH::Yellow};

// Adds the levels of all gems in all positions. Gems are numbered position by position, so this
// one loop covers them, the cores included.
int total() {
  int sum = 0;
  for (int place = 0; place < gemPositions * gemSockets; ++place) sum += gems.level(place);
  return sum;
}
// The row of the bonus for all gems together, or the one `further` rows on. The division rounds
// down: with a total of 37 and 10 steps per bonus, tier() is row 3 and tier(1) is row 4. The max
// prevents a division by zero if the global value is 0.
TableRow tier(int further = 0) {
  return mydb_gemextattr_tbl[total() / std::max<int>(1, globalValue(Global::gemStepsPerBonus)) + further];
}

bool allFull() {
  for (int place = 0; place < gemPositions * gemSockets; ++place)
    if (!gems.full(place)) return false;
  return true;
}

std::string bonusText() {
  using namespace COLOR_RICH;
  // `next` stays empty when every gem is full, which tells the code below to list the present
  // bonus without increases.
  const Attributes now = classAttributes(tier()), next = allFull() ? Attributes() : classAttributes(tier(1));
  // The size of the table serves as the key of its last row, so the rows must be numbered from 1
  // without gaps.
  const std::string most = mydb_gemextattr_tbl[static_cast<int>(mydb_gemextattr_tbl.size())]["总阶数"];
  std::string text = white("您的宝石总阶数：") + green(std::to_string(total()) + "/" + most) + white("\n每升") +
                     green(globalValue(Global::gemStepsPerBonus)) + white("阶宝石，可获得额外属性。");
  // Goes through the next bonus rather than the present one, since it may contain an attribute the
  // hero doesn't have yet. Such an attribute is shown as 0 with its whole value as the increase.
  // One that rises from 100 to 150 shows 100 and +50.
  for (const auto& [type, value] : next.empty() ? now : next) {
    const auto has = now.find(type);
    const std::int64_t current = has == now.end() ? 0 : has->second;
    text += markup(20, BGold, "\n" + std::string(AffixexToAttrTypeStr[type]) + "：" + FormatAttrVal(type, current));
    if (!next.empty()) text += green("  +" + FormatAttrVal(type, value - current));
  }
  return text;
}

std::string stoneText() {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  const TableRow level = exp_table_index(hero->dwLevel, hero->job);
  // If there is no row for the hero's level and class, the limit shown is 10.
  const std::string most = level ? level["刻印石上限"] : Cell("10");
  return markup(22, COLOR_RICH::Yellow, "宝石刻印石\n") +
         green("当前已使用:" + std::to_string(gems.level(pills)) + "/" + most + "\n\n") +
         mydb_gemstore_stone_tbl[1][columnOfClass("战士刻印石tips", hero->job)];
}

constexpr int goldShort = 815006, essenceShort = 815007;  // system messages

constexpr const char* drawnNames[gemPositions] = {"wuqi", "xianglian", "shouzhuo", "jiezhi", "yifu", "toukui", "yaodai", "xiezi"};

// Page of all gems, with the hero's positions on one side and the sockets of the chosen position
// on the other. `place` numbers gems across all positions: position * gemSockets + socket. With
// four sockets, gem 9 is in position 2, socket 1. Division gives the position back and the
// remainder gives the socket, and the request, the drawing and the choice rely on this.
class GEM : public GrowthPage {
 public:
  GEM()
      : GrowthPage(gems,
                   {"宝石",
                    "close",
                    "growth",
                    "sockets",
                    "features",
                    {.act = "宝石进阶",
                     .full = "宝石已满阶",
                     .lacks = [](int item) { return item == GRT_GOLD ? goldShort : essenceShort; }}},
                   [this] { sendQueryGem(place / gemSockets, place % gemSockets); }) {
    onTap("bonus", [this] { slide(!showsBonus); });
    nameBonusButton();
    for (int socket = 0; socket < gemSockets; ++socket) fadeInAndOut(widget(nth("light", socket)));
    // The core's light turns without end in addition to the fading that it shares with the others.
    widget(nth("light", coreSocket))->run(repeated(rotateBy(6, 360), forEver));
    onTap("stone", [this] { showTip(widget("stone"), stoneText()); });
    write("hint", yellow("外圈宝石") + white("累计升满") + yellow("30阶") + white("时解锁") + purple("核心宝石\n") + red("解锁") +
                      purple("核心宝石") + red("后建议优先升级"));
    // Starts with the first position, but not necessarily with its first socket, because
    // choosePosition() passes over full gems.
    choosePosition(0);
  }

 private:
  // Slides the panel with the bonus of all gems out over the chosen gem's, or back.
  void slide(bool out) {
    // Does nothing if the panel is already where it should be, so callers may ask for slide(false)
    // at any time.
    if (!changeTo(showsBonus, out)) return;
    const NodeRef tiers = widget("tiers");
    const Vec2 shown = tiers->parent()->centre(), away = shown - Vec2{tiers->size().width, 0};
    // Drops a movement still under way together with its closing call. The new movement then
    // starts from where the panel is now, and its own closing call enables the button again.
    tiers->stopActions();
    // A hidden panel starts one width to the left of the centre of its parent. A visible one keeps
    // its position, so that it doesn't jump when it turns back halfway.
    if (!tiers->visible()) tiers->setPosition(away);
    tiers->setVisible(true);
    enable({"bonus"}, false);
    // Hiding and renaming wait for the end of the movement. Until then the panel has to stay
    // visible even on its way out.
    tiers->run(sequence({moveTo(1, out ? shown : away).ease(Ease::exponentialOut), call([this, tiers] {
                           tiers->setVisible(showsBonus);
                           enable({"bonus"});
                           nameBonusButton();
                         })}));
  }
  void nameBonusButton() const {
    writeOnButton(*this, "bonus", "bonus text",
                  showsBonus ? drawnWord("gongnnegyugao/zongjieshu", "总阶数") : drawnWord("property/shuxing", "属性"));
  }
  void stepTaken(bool grown) override {
    // After a success the bonus makes way for the chosen gem.
    if (grown) slide(false);
  }

  static bool reached(int position) { return gemPositionOpens(position) <= PlayerPool.getHero()->dwLevel; }

  // Selects a position and its first gem below the highest level. The core comes last.
  bool choosePosition(int position) {
    // If only socket 0 is full, this stops at 1. If all outer gems are full, it stops at the core.
    // If the core is full too, it returns to 0, so that `socket` is valid in each case.
    int socket = 0;
    while (socket < coreSocket && feature.full(position * gemSockets + socket)) ++socket;
    if (socket == coreSocket && feature.full(position * gemSockets + coreSocket)) socket = 0;
    socketsOfIt.choose(socket);
    chooseGem(position * gemSockets + socket);
    return true;
  }

  void chooseGem(int gem) {
    slide(false);
    choose(gem);
  }

  // `raised` is a gem number, so the remainder finds its cell among the sockets.
  void celebrate() override { celebrateGrowth(socketsOfIt.cell(raised % gemSockets)); }
  // All gems of the chosen position are on view, not just the chosen one.
  bool shows(int gem) const override { return gem / gemSockets == place / gemSockets; }

  void drawArt() override {
    write("tiers text", bonusText());
    const int position = place / gemSockets;
    for (int i = 0; i < gemPositions; ++i) {
      // The button of a position stands for all its sockets: it shows the sum of their levels, and
      // its dot lights up if at least one of them can grow.
      int sum = 0;
      bool any = false;
      for (int socket = 0; socket < gemSockets; ++socket) {
        sum += feature.level(i * gemSockets + socket);
        any = any || feature.canGrow(i * gemSockets + socket);
      }
      const bool open = reached(i);
      all.draw(i,
               {.item = EquipInfo.getWearedEquipByPos(i),
                .name = open ? std::string(EquipPosString[i]) : ReincarnationInfo.getShowLv(gemPositionOpens(i)).text + "级开启",
                .level = sum ? std::to_string(sum) : "",
                .dot = any,
                .grey = !open});
      const Ref<Label> name = all.cell(i).find<Label>("place name");
      // The written name is cleared only if the drawn one could be shown. Otherwise it stays as
      // the fallback. A closed position keeps its text, which tells the level it opens at.
      if (open && showDrawn(*name, {std::string("baoshi/") + drawnNames[i]})) name->write("");
    }
    int full = 0;  // gems
    for (int socket = 0; socket < gemSockets; ++socket) {
      const int at = position * gemSockets + socket;
      // Name and picture come from the row of level 1, so that an empty socket, with level 0, has
      // them too.
      const TableRow gem = gems.rules.row(at, 1);
      const int level = feature.level(at), highest = feature.highest(at);
      const bool locked = socket == coreSocket && !feature.rules.unlocked(at);
      socketsOfIt.draw(socket, {.picture = locked ? "res/UIEditor/Ostrel/IconState/suo.png"
                                                  : "res/UIEditor/Ostrel/baoshi/" + gem["宝石图标"] + ".png",
                                .name = gem["名称"],
                                .level = markup(20, level >= highest ? COLOR_RICH::Green : COLOR_RICH::White,
                                                std::to_string(level) + "/" + std::to_string(highest)),
                                .dot = feature.canGrow(at)});
      // The core's light tells that the other three are full.
      const bool isFull = highest > 0 && level >= highest;
      // At the core, `full` holds the number of full outer gems. This works because the core is
      // the last socket and the count is raised only after the light is set.
      showIf(socket == coreSocket ? full == coreSocket : isFull, nth("light", socket));
      full += isFull;
      // An empty socket shows which attribute its gem raises.
      const Attributes gives = feature.gives(at, std::max(1, level));
      showIf(highest > 0, nth("attribute", socket));
      write(nth("attribute", socket),
            gives.empty()
                ? ""
                : std::string(AffixexToAttrTypeStr[gives.begin()->first]) + "\n" +
                      markup(18, COLOR_RICH::BGold, FormatAttrVal(gives.begin()->first, level ? gives.begin()->second : 0)));
    }
  }

  GrowthStep step() const override {
    GrowthStep step = GrowthPage::step();
    step.now = gems.rules.row(place, 1)["名称"] + " " + step.now;
    step.stock = usualCosts();
    const Attributes one = step.gives;
    // The power adds up three sources: the gems, the bonus for their total and the engraving
    // stones, whose number used is the key of their row. The gain below compares the chosen gem
    // alone.
    Attributes every = feature.total();
    every += classAttributes(tier());
    every += classAttributes(mydb_gemstore_stone_tbl[gems.level(pills)]);
    step.power = calculateAttackByAttrs(every);
    if (step.then) step.gain = calculateAttackByAttrs(*step.then) - calculateAttackByAttrs(one);
    return step;
  }

  // A position the hero's level doesn't open yet returns false before anything is chosen.
  Places all{*this, "positions", gemPositions, [this](int position) { return reached(position) && choosePosition(position); },
             [this] { slide(false); }};
  Places socketsOfIt{*this, "sockets", gemSockets,
                     [this](int socket) {
                       // Subtracting the remainder gives the first gem of the position. From gem
                       // 9, a tap on socket 3 leads to 9 - 1 + 3 = 11.
                       const int at = place - place % gemSockets + socket;
                       // A locked core can't be chosen, so `place` stays on the former gem.
                       if (socket == coreSocket && !feature.rules.unlocked(at)) return false;
                       chooseGem(at);
                       return true;
                     },
                     [this] { slide(false); }};
  bool showsBonus = false;
};

Slot<GEM> page;
const FunctionOpener opener{features::gems, [] { return page.open(); }};
// Shows where to get gold or essence if the server has refused a step for lack of it. The page may be closed by then.
const Listening refused = hasGrown.listen([](FunctionId function, int why) {
  // hasGrown also reports other functions, and 0 means there is no reason to explain.
  if (function != gems.rules.function || why == 0) return;
  if (why == goldShort) openGainOf(GRT_GOLD);
  if (why == essenceShort) openGainOf(GRT_GEMRES);
});
const RedDot dot{"g_getGEMRedStatus", [] { return gems.canGrowAny(); }};

}  // namespace
