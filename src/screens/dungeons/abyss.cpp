// The endless abyss: the page of its floors, the panel inside, and the result of a fight.
#include <algorithm>

#include "base/screen.h"
#include "base/server_clock.h"
#include "engine/pages.h"
#include "screens/dungeons.h"
#include "screens/kit/big_digits.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/map_panel.h"
#include "screens/kit/monster_model.h"
#include "screens/kit/result_panel.h"
#include "screens/kit/slots.h"
#include "state/abyss.h"
#include "state/dungeons.h"
#include "state/function_gate.h"
#include "state/session.h"

namespace {

// Features that make the hero stronger.
struct Advice {
  // The path below res/UIEditor/Ostrel/, without the ".jpg" that the row adds.
  const char* picture;
  FunctionId function;
};
constexpr Advice advice[] = {{"FB/wuqi", features::enhancement},          {"property/zuoqi", features::mounts},
                             {"property/chibang", features::godSuits},    {"property/jinneng", features::skills},
                             {"property/douhunbtn", features::fightSoul}, {"property/nganniu", features::innerPower}};

class EndlessAbyssItem : public Row<Advice> {
 public:
  EndlessAbyssItem() : Row("角色面板2") {
    // The entry is read at the tap, so the button opens the feature that the row shows at that
    // moment.
    onTap("feature", Sound::open, [this] { FunctionOpen.OpenPanelByFunctionId(entry().function); });
  }
  void draw(const Advice& shown) override { picture("feature", "res/UIEditor/Ostrel/" + std::string(shown.picture) + ".jpg"); }
};

// Marks the icons of the best rewards with a star.
void markBest(const Widgets& page, const std::vector<Tag>& slots, float scale) {
  for (const int slot : slots) iconIn(page.widget(slot), scale).setStars("res/img/icon/star.png");
}

// The page keeps a row of boss models, one for each floor the hero has reached, and draws the
// details of one floor around it. `shown` is that floor, and the buttons, the arrows and the
// countdown all refer to it. Turning the models leads to draw(), while new server data leads to
// update(), which adds missing models and jumps to the next floor to clear.
class EndlessAbyss : public Page {
 public:
  EndlessAbyss() : Page("圣域"), floors(abyssFloors()) {
    hideHud();
    SendMsg_2_63();
    onTap("close", [this] { close(); });
    onTap("challenge", [this] { SendMsg_2_60(shown); });
    // Pages count from 0 and floors from 1, so floor 3 is on page 2. Going back from it means page
    // 1, which is `shown` - 2, and going forth means page 3, which is `shown`.
    onTap("back", [this] { models()->turnTo(shown - 2); });
    onTap("forth", [this] { models()->turnTo(shown); });
    list("advice").show<EndlessAbyssItem>(std::vector(std::begin(advice), std::end(advice)), {.gap = 8});
    // With more than seven floors all nine dots are visible. Otherwise the two outer ones, 0 and
    // 8, are hidden. draw() has to use the same limit when it matches dots to floors.
    for (int i = 0; i < 9; ++i) showIf(floors > 7 || (i > 0 && i < 8), nth("dot", i));
    models()->onTurn([this](int page) {
      // Skips a page whose floor is already drawn.
      if (page + 1 != shown) draw(page + 1);
    });
    listen(abyssChanged, [this] { update(); });
    every(1, [this] { showTimeLeft(); });
    update();
  }

  // Shows the next floor to clear.
  void update() override {
    // After 2 cleared floors this is 3. The limit matters at the end: with 9 floors, all cleared,
    // it stays at 9 instead of asking for a tenth.
    const int reached = std::min(abyss->cleared + 1, floors);
    // update() runs on every change, so only the missing pages are added. If 2 exist and floor 3
    // has been reached, the loop runs once; beginning at 1 would append the models again.
    for (int floor = models()->count() + 1; floor <= reached; ++floor) {
      const Held<Node> page = make<Node>();
      page->setSize(models()->size());
      Image& boss = page->addNew<Image>();
      boss.setSize({320, 360});
      boss.setPosition(page->centre());
      const TableRow row = mydb_wujinshengyuan_tbl[floor];
      showMonster(boss, row["BOSS模型"], row["BOSS模型缩放"]);
      models()->append(page);
    }
    models()->turnTo(reached - 1, 0);
    draw(reached);
  }

 private:
  Ref<Pages> models() const { return widget<Pages>("bosses"); }

  void draw(int floor) {
    using namespace COLOR_RICH;
    // Set first, because showTimeLeft() at the end of this method reads it.
    shown = floor;
    const TableRow row = mydb_wujinshengyuan_tbl[floor];
    write("damage", "推荐秒伤：" + markup(22, Green, abyssCell(floor, "推荐秒伤")));
    write("power", "推荐战力：" + markup(22, Green, row["推荐战力"]));
    write("worth", "价值：" + markup(22, Yellow, row["超级奖励价值"]) + "RMB");
    picture("boss name", "res/UIEditor/Ostrel/shengyu/" + row["BOSS名称图片"] + ".png");
    write("floor", "(第" + std::to_string(floor) + "层)");
    const auto rewards = [&](const char* column, const std::vector<Tag>& slots) {
      std::vector<Reward> all = readRewards(abyssCell(floor, column));
      // Cut to the number of slots: 6 rewards for 4 slots leave 4, while 2 stay 2. Without the
      // minimum, resize() would add empty rewards to a short list.
      all.resize(std::min(all.size(), slots.size()));
      g_InitItemCell(*this, {.slots = slots, .scale = 0.8f}, all);
    };
    rewards("普通奖励", normalSlots);
    rewards("超级奖励", superSlots);
    markBest(*this, superSlots, 0.8f);
    // With more than seven floors dot 0 stands for floor 1; otherwise dot 0 is hidden and dot 1
    // stands for floor 1.
    for (int i = 0; i < 9; ++i)
      widget<Image>(nth("dot", i))->wear(i + (floors > 7 ? 1 : 0) == floor ? "mark.amber" : "mark.grey");
    // With 2 floors cleared, floor 3 can be challenged and floors 1 and 2 are marked as killed.
    // Once all are cleared, no floor offers a challenge.
    showIf(floor == abyss->cleared + 1, "challenge");
    showIf(floor <= abyss->cleared, "killed");
    showIf(floor > 1, "back");
    // The same limit as in update(), so the arrow never leads past the last model that was added.
    showIf(floor < std::min(abyss->cleared + 1, floors), "forth");
    showTimeLeft();
  }

  // Shows how long the better reward can still be won. Nothing is shown before the server has told the time from which it counts.
  void showTimeLeft() {
    const bool settled = shown <= abyss->prizeFloor;
    // The limit is given in days: 2 gives 172800 seconds after the reference time.
    const double end = static_cast<double>(abyss->referenceTime) + mydb_wujinshengyuan_tbl[shown]["时间限制"] * 86400;
    const double left = end - server.clock();
    // A reference time of 0 would put the end far in the past, so it must not count as expired. In
    // that case only the caption is written, and the icons stay plain unless the floor is settled.
    const bool expired = abyss->referenceTime && left < 0;
    std::string text = "剩余：";
    if (!settled && expired) text += markup(20, COLOR_RICH::Red, "已过期");
    if (!settled && !expired && abyss->referenceTime)
      text += markup(20, COLOR_RICH::Green, formatTime(left, "[hh]时[mm]分[ss]秒"));
    write("time", text);
    showIf(settled, "settled");
    // The better reward is greyed both when it is settled and when its time is over, while the
    // normal one keeps its look.
    for (const int slot : superSlots) widget(slot)->setLook(settled || expired ? Look::grey : Look::plain);
  }

  const std::vector<Tag> normalSlots = inRow("normal", 4), superSlots = inRow("super", 4);
  const int floors;
  int shown = 0;
};

std::string golden(std::string_view text) { return markup(20, COLOR_RICH::BGold, text); }

// The panel belongs to the floor on which it was opened. The constructor writes what is fixed for
// that floor, and update() writes the damage and the time whenever the fight changes.
class EndlessAbyss_Inside : public MapPanel {
 public:
  EndlessAbyss_Inside()
      : MapPanel({.layout = "圣域1",
                  .leave = Tag("leave"),
                  .question = markup(20, COLOR_RICH::Red, "是否退出圣域？"),
                  .fights = true}),
        floor(abyssFight->floor),
        wanted(abyssCell(floor, "推荐秒伤")),
        digits(countBigDigits(root(), 5, {.picture = "res/UIEditor/Ostrel/FB/shuzi"})) {
    write("floor", golden("当前层数:第" + std::to_string(floor) + "层(共" + std::to_string(abyssFloors()) + "层)"));
    write("power", golden("推荐战力:" + mydb_wujinshengyuan_tbl[floor]["推荐战力"]));
    write("wanted", golden("推荐秒伤:" + abyssCell(floor, "推荐秒伤")));
    listen(abyssFightChanged, [this] { update(); });
    update();
  }

  void update() override {
    // The shared fight may already describe another floor, or none after a reset. The panel then
    // keeps its last figures instead of mixing them with its own floor's target.
    if (abyssFight->floor != floor) return;
    const std::int64_t damage = abyssFight->damage;
    // Reaching the target exactly is enough for green.
    write("damage", golden("当前秒伤:") + markup(20, wanted <= static_cast<double>(damage) ? COLOR_RICH::Green : COLOR_RICH::Red,
                                                 std::to_string(damage)));
    // endsAt is measured on the same clock as runTime(), so the difference is the seconds left:
    // 240 is shown as 00:04:00.
    showTime(Tag("time"), abyssFight->endsAt - runTime(),
             [](double left) { return golden("剩余时间:" + formatTime(left, "[hh]:[mm]:[ss]")); });
  }

  // Has to stay declared above `wanted`, which is initialised from it, since members are
  // initialised in the order of their declaration.
  const int floor;

 private:
  const double wanted;
  Timer digits;
};

// The result of a floor. However it closes, the reward is claimed, because the hero may be taken home before the player has
// chosen.
class EndlessAbyss_Reward : public ResultPanel {
 public:
  EndlessAbyss_Reward(int floor, bool inTime) : ResultPanel("无尽深渊结算"), floor(floor) {
    std::vector<Reward> rewards = readRewards(abyssCell(floor, inTime ? "超级奖励" : "普通奖励"));
    // The panel has four slots, so longer lists are cut and shorter ones keep their length.
    rewards.resize(std::min<std::size_t>(rewards.size(), 4));
    showGains({.slots = inRow("slot", 4), .names = inRow("name", 4)}, rewards, ignoreTaps);
    markBest(*this, inRow("slot", 4), 1);
    leadOn("go on", orLeave([floor] { SendMsg_2_60(floor + 1); }), Sound::none);
    leadOn("leave", send_msg_7_35, Sound::none);
    // The last floor has no successor, so the button that asks for `floor` + 1 is hidden there.
    showIf(floor < abyssFloors(), "go on");
  }

 private:
  void closed() override { SendMsg_2_64(floor); }

  const int floor;
};

Slot<EndlessAbyss> page;
Slot<EndlessAbyss_Inside> panel{[] {
  *abyssFight = {.floor = 2, .damage = 15'200, .endsAt = runTime() + 240};
  return panel.open();
}};
Slot<EndlessAbyss_Reward> result{[] { return result.open(2, true); }};

// Any floor other than 0 means that a fight is on, which is why resetting the fight is enough to
// make this condition false.
PanelPlace place{panel, [] { return abyssFight->floor; },
                 [] {
                   // The challenge button only sends a request and leaves the page of floors open,
                   // so it is closed here when the panel comes up.
                   page.close();
                   return panel.open();
                 },
                 abyssFightChanged, [] { *abyssFight = {}; }};
const Listening won = abyssFloorWon.listen([](int floor, bool inTime) { PushUI(result.open(floor, inTime)); });

const Listening entered = worldEntered.listen(SendMsg_2_63);  // the icon in the HUD shows the time that is left

}  // namespace

NodeRef UI_EndlessAbyss() { return page.open(); }
