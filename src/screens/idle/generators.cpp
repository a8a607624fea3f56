#include "state/generators.h"
#include "screens/kit/word_art.h"

#include <algorithm>
#include <array>
#include <optional>
#include <set>
#include <utility>

#include "base/covered.h"
#include "base/effects.h"
#include "base/globals.h"
#include "base/looks.h"
#include "base/random.h"
#include "base/red_dots.h"
#include "base/request_end.h"
#include "base/screen.h"
#include "engine/picture.h"
#include "screens/dialogs.h"
#include "screens/hud.h"
#include "screens/idle.h"
#include "screens/items.h"
#include "screens/kit/tabs.h"
#include "screens/start.h"
#include "state/chat_text.h"
#include "state/features.h"
#include "state/fighting.h"
#include "state/function_gate.h"
#include "state/goals.h"
#include "state/items.h"
#include "state/session.h"
#include "state/vip.h"
#include "world/roles.h"

namespace {

constexpr int figures = 9;
constexpr FunctionId functionOf[] = {features::nineDragonWall, features::spiritTree};
constexpr const char* breaths[figures] = {"dalongtou", "zuobianlong", "youbianlong", "zuobianlong", "youbianlong",
                                          "dalongtou", "dalongtou",   "zuobianlong", "youbianlong"};
constexpr int price = 9, freeCondition = 12;  // columns of generatorRow()

PerLogin<bool> greets;  // whether a nearly full store still opens the page by itself
// Ids of the characters who have seen the page since the client started, so that it doesn't open again after a lost connection.
std::set<std::int64_t> greeted;

std::string questionBeforeRaise(Generator kind) {
  using namespace COLOR_RICH;
  const auto& [level, store, progress, toldAt] = (*generators)[kind];
  const bool wall = kind == nineDragonWall;
  const std::string cost = "花费" + generatorRow(kind, level)[price] + "元宝升级";
  std::string question;
  if (canRaiseFree(kind))
    question = wall ? "您的九龙壁有金币尚未领取，\n点击确定领取并升级\n" : "您的封灵树有经验尚未领取，\n点击确定领取并升级";
  else if (store > 0)
    question =
        wall ? "您有金币尚未领取，\n点击确定领取并" + cost + "\n" : "您的封灵树有经验尚未领取，\n是否确认" + cost + "封灵树\n";
  else question = "是否确认" + cost + (wall ? "九龙壁\n" : "封灵树\n");
  return markup(22, White, question) + (wall ? markup(22, Green, "(升级后将直接储存满所有金币)") : "");
}

class JiuLongBi : public Page {
 public:
  explicit JiuLongBi(Generator first) : Page("九龙壁"), kind(first) {
    hideHud();
    *greets = false;
    greeted.insert(PlayerPool.getHero()->dwOnlyID);
    onTap("close", Sound::close, [this] { close(); });
    onTap("claim", [this] { claimGenerator(kind); });
    onTap("raise", [this] { askToRaise(); });
    widget<Label>("condition1")->onLink([this](auto&...) { openCondition(); });
    listen(generatorsTold, [this] { update(); });
    listen(heroChanged, [this] { update(); });
    listen(generatorAnswered, [](std::string_view text) {
      if (!text.empty()) PushMsg(text);
    });
    every(1, [asksAt = runTime() + 60]() mutable {  // measured by run time, so that it asks at once after the device has slept
      if (runTime() < asksAt) return;
      asksAt = runTime() + 60;
      askForGenerators();
    });
    for (int i = 0; i < figures; ++i) {
      const NodeRef figure = widget(nth("figure", i));
      Node& breath = figure->add(Create_Particle(breaths[i]));
      breath.tag = nth("breath", i);
      breath.setPosition(figure->centre());
    }
    letFruitsDrip();
    askForGenerators();
    update();
  }

  void update() override {
    using namespace COLOR_RICH;
    tabs.show(spiritTree, FunctionOpen.GetbOpenByFunctionId(functionOf[spiritTree]));
    const auto& [level, store, progress, toldAt] = (*generators)[kind];
    const bool wall = kind == nineDragonWall;
    const std::string unit = wall ? "金币/分钟" : "经验/分钟";
    const std::int64_t capacity = capacityOf(kind, level), rate = rateOf(kind, level);
    const auto text = [](std::string_view colour, std::string_view words) { return markup(20, colour, words); };

    write("hint", text(Gray, wall ? "即使离线金币依然会继续增长哦" : "即使离线经验依然会继续增长哦"));
    write("level", text(White, "当前等级:" + std::to_string(level)));
    write("rate", text(White, "当前产量:" + std::to_string(rate) + unit));
    write("store", text(White, "已产出:") + text(Orange, std::to_string(store) + "/" + std::to_string(capacity)));
    const float share = capacity > 0 ? std::min(1.f, static_cast<float>(store) / static_cast<float>(capacity)) : 0;
    const Ref<Image> bar = widget<Image>("filled");
    bar->showLeft(bar->size().width * share);
    write("share", (wall ? "" : "EXP ") + std::to_string(static_cast<int>(share * 100)) + "%");
    write("claim text", wall ? "领取金币" : "领取经验");
    grey("claim", store == 0);

    const bool full = isFullyRaised();
    const auto growth = [&](std::string_view name, std::int64_t now, std::int64_t next, std::string_view of) {
      if (full) return text(White, std::string(name) + "-");
      return text(White, std::string(name) + std::to_string(next).append(of)) + "</Tres/UIEditor/skill/tisheng2.png,0,0T/>" +
             text(Green, std::to_string(next - now));
    };
    write("next rate", growth("下级产量:", rate, rateOf(kind, level + 1), unit));
    write("next store", growth("下级容量:", capacity, capacityOf(kind, level + 1), ""));
    showIf(full, "top");
    writeDrawn(*this, "top", "已达到最高等级", {wall ? "jiulongbi/zuigaojiulongb2" : "jiulongbi/zuigaojiulongbi"});
    writeDrawn(*this, "title", wall ? "九龙壁" : "封灵树", {wall ? "jiulongbi/title1" : "jiulongbi/title2"});
    picture("ground", wall ? "res/UIEditor/Ostrel/jiulongbi/longbidi.jpg" : "res/UIEditor/Ostrel/jiulongbi/shudi.jpg");
    show({"raise", "condition1", "condition2"}, !full);
    writeConditions();
    grey("raise", !canRaiseFree(kind) && !canRaiseForIngots(kind));
    drawFigures(level);
  }

 private:
  TableRow row() const { return generatorRow(kind, (*generators)[kind].level); }
  bool isFullyRaised() const { return !generatorRow(kind, (*generators)[kind].level + 1); }
  int itemToWear() const { return ::itemToWear(row(), PlayerPool.getHero()->job); }

  void writeConditions() {
    using namespace COLOR_RICH;
    const std::optional<int> vip = vipFor(kind, (*generators)[kind].level + 1);
    const bool free = canRaiseFree(kind), ingots = canRaiseForIngots(kind);
    const std::string needed = vip && *vip ? vipName(*vip) : "";
    const std::string prefix = needed.empty() ? "" : needed + "且";
    const int goal = row()["功能进度"];
    std::string condition;
    switch (int(row()["功能代号"])) {
      case 5: condition = link("打开龙脉面板", prefix + "龙脉达到" + std::to_string(goal) + "级", "No"); break;
      case 6: condition = link("打开座骑面板", prefix + "坐骑达到" + std::to_string(goal) + "级", "No"); break;
      case 7: condition = link("打开装备信息面板", prefix + "穿戴" + itemName(itemToWear()), std::to_string(itemToWear())); break;
      default: condition = prefix + row()[freeCondition];
    }
    write("condition1", markup(20, White, "可选条件1:") + markup(20, free ? White : Red, condition));
    write("condition2", free || !vip ? ""
                                     : markup(20, White, "可选条件2：") +
                                           markup(20, ingots ? BOrange : Red, needed + "消耗" + row()[price] + "元宝") +
                                           markup(20, BOrange, "\n(以上条件满足1个即可升级)"));
  }

  void openCondition() {
    const int condition = row()["功能代号"];
    if (condition == 5) FunctionOpen.OpenPanelByFunctionId(features::dragonVeins);
    if (condition == 6) FunctionOpen.OpenPanelByFunctionId(features::mounts);
    if (condition == 7) PushUI(UI_baseEquipMain(itemToWear()));
  }

  // Shows the level as nine figures. Each level raises the next figure by one, again and again from the first to the last.
  void drawFigures(int level) {
    const int rounds = level / figures, further = level % figures;
    const bool areInGround = findPicture(widget<Image>("ground")->path());  // an operator's picture contains them
    for (int i = 0; i < figures; ++i) {
      showIf(i < level, nth("figure", i));
      showIf(kind == nineDragonWall, nth("breath", i));
      const std::string_view art =
          kind == nineDragonWall ? "res/UIEditor/Ostrel/jiulongbi/longtou.png" : "res/UIEditor/Ostrel/jiulongbi/guoshi.png";
      picture(nth("figure", i), areInGround ? "" : art);
      write(nth("figure level", i), markup(22, COLOR_RICH::Green, std::to_string(rounds + (i < further ? 1 : 0)) + "级"));
    }
  }

  // Lets a light fly from a fruit into the store every few seconds.
  void letFruitsDrip() {
    after(randomNumber(3, 5), [this] {
      letFruitsDrip();
      const int fruits = std::min((*generators)[spiritTree].level, figures);
      if (kind != spiritTree || !fruits) return;
      const NodeRef fruit = widget(nth("figure", randomNumber(0, fruits - 1))), bar = widget("filled");
      Image& light = root().addNew<Image>();
      light.show("res/UIEditor/Ostrel/jiulongbi/guangdian.png");
      light.setSize({40, 40});
      light.setPosition(root().ownPoint(fruit->screenPoint(fruit->centre())));
      const Vec2 way = root().ownPoint(bar->screenPoint({0, bar->size().height / 2})) - light.position();
      light.run(sequence({bezierBy(0.8f, {-120, 0}, way, way).ease(Ease::inOut), call([gone = NodeRef(light), bar] {
                            gone->remove();
                            FUN_Shader_ShineAtten(bar);
                          })}));
    });
  }

  void askToRaise() {
    const bool free = canRaiseFree(kind);
    if (!free && !canRaiseForIngots(kind)) return;
    const auto act = whileOpen([this] {
      claimGenerator(kind);
      widget("raise")->setEnabled(false);  // until the answer, when the page shows the price of the next level
      raiseGenerator(kind, !canRaiseFree(kind)).whenEnded(whileOpen([this](bool) { widget("raise")->setEnabled(true); }));
    });
    if (free && (*generators)[kind].store <= 0) return act();
    // The question is written anew while it is open, since the answer to the last request may still raise the price.
    PushUI(UI_CommonTipBox([kind = kind] { return questionBeforeRaise(kind); },
                           {.onOk = act, .align = Align::centre, .okText = "确认"}));
  }

  Generator kind;
  Tabs tabs{*this,
            Tag("tabs"),
            {"九龙壁", "封灵树"},
            [this](int chosen) {
              kind = static_cast<Generator>(chosen);
              askForGenerators();
              update();
            },
            kind};
};

Slot<JiuLongBi> page{[] { return UI_JiuLongBi(true); }};
const FunctionOpener wall{features::nineDragonWall, [] { return UI_JiuLongBi(true); }},
    tree{features::spiritTree, [] { return UI_JiuLongBi(false); }};

bool isOpen(Generator kind) { return FunctionOpen.GetbOpenByFunctionId(functionOf[kind]); }

bool waits(Generator kind) {
  return (*generators)[kind].level && isOpen(kind) && (secondsToFull(kind) <= 0 || canRaiseFree(kind));
}
const RedDot dot{"SetMainUI3_ActivityRedTips.3", [] { return waits(nineDragonWall) || waits(spiritTree); }};

// Shows an icon above the globe as soon as a store is full. It checks every second, since the device may have slept.
constexpr Shortcut icons[] = {Shortcut::nineDragonWall, Shortcut::spiritTree};
PerLogin<std::array<Timer, 2>> filling;
const Listening countdown = generatorsTold.listen([] {
  for (const Generator kind : {nineDragonWall, spiritTree}) {
    if ((*generators)[kind].level == 0) continue;  // not known yet
    const auto isFull = [kind] { return secondsToFull(kind) <= 0; };
    g_UpdateShortcutNum(icons[kind], isOpen(kind) && isFull());
    if (isFull()) continue;
    (*filling)[kind] = every(1, [kind, isFull] {
      if (isFull()) g_UpdateShortcutNum(icons[kind], isOpen(kind));
      return !isFull();
    });
  }
});

// Asks for the new state even if the page has been closed, since the icon would otherwise stay.
const Listening answered = generatorAnswered.listen([](std::string_view) { askForGenerators(); });

// The client asks for the state when the hero enters the world, and when another generator opens.
int openOnes() { return isOpen(nineDragonWall) + isOpen(spiritTree); }
PerLogin<std::optional<int>> known;  // the number of open generators at last; empty: the hero isn't in the world yet
const Listening login = worldEntered.listen([] {
  *known = openOnes();
  *greets = *known > 0 && !isAwayFromHome() && !greeted.contains(PlayerPool.getHero()->dwOnlyID);
  if (*known > 0) askForGenerators();
});
const Listening grown = functionsChanged.listen([] {
  if (*known && std::exchange(**known, openOnes()) < openOnes()) askForGenerators();
});

// After a login, opens the page if a store is nearly full. It doesn't open in a match on another server, nor if the player is
// already doing something else; then only the icon shows it.
const Listening firstSight = generatorsTold.listen([] {
  if (!*greets || isWorldCovered() || autoFight->on) return;
  constexpr Global fromPercent[] = {Global::wallReminderPercent, Global::treeReminderPercent};
  for (const Generator kind : {nineDragonWall, spiritTree}) {
    const auto& [level, store, progress, toldAt] = (*generators)[kind];
    const double enough = static_cast<double>(capacityOf(kind, level)) * globalValue(fromPercent[kind]).number() / 100;
    if (isOpen(kind) && !*GOHOME_REWARD_STATUS && store > 0 && static_cast<double>(store) >= enough)
      PushUI(UI_JiuLongBi(kind == nineDragonWall));
  }
});

}  // namespace

NodeRef UI_JiuLongBi(bool isWall) { return page.open(isWall ? nineDragonWall : spiritTree); }
NodeRef openGenerators() {
  const bool onlyTreeWaits = waits(spiritTree) && !waits(nineDragonWall);
  return UI_JiuLongBi(isOpen(nineDragonWall) && !onlyTreeWaits);
}
