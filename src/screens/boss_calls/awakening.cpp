/*
 * Shows an event in which points wake a row of bosses, lists the conditions that earn points, and
 * sends the hero to fight. A boss is awake once the total of points reaches the number in its
 * cell. The constructor builds the bosses' widgets once, and draw() then updates them by position,
 * so boss i and cell i have to belong together. The set of dead bosses counts from 1 instead. A
 * change of bossAwakening leads through update() to draw().
 */
#include <algorithm>
#include <memory>

#include "base/screen.h"
#include "engine/image.h"
#include "screens/kit/lone_activity.h"
#include "screens/kit/monster_model.h"
#include "screens/kit/part.h"
#include "screens/kit/reward_box.h"
#include "screens/world.h"
#include "state/boss_awakening.h"
#include "state/bosses.h"
#include "state/fighting.h"
#include "state/travel.h"

namespace {

using namespace COLOR_RICH;

const Table mydb_bosshuanxing_tbl{"bosshuanxing"};
const TableIndex bosshuanxing_table_index{mydb_bosshuanxing_tbl, {"条件类型", "条件档位"}};

constexpr int conditionTypes = 8;

// --- The drops of a boss, and the content of its chest

struct BossAwaken_Reward : RewardBox {
  // One box for two contents: `drops` selects the text, the column of rewards and whether they can
  // be claimed. The drops are a mere preview.
  BossAwaken_Reward(const ActivityCellRecord& cell, bool drops)
      : RewardBox(cell, {.text = drops ? "BOSS极品掉落预览" : "充值任意金额并成功召唤BOSS即可领取",
                         .rewards = cell.row()[drops ? "文字2|text2" : "奖励物品|awardItem"],
                         .claimable = !drops}) {}
};

Slot<BossAwaken_Reward> reward{[]() -> NodeRef {
  const std::vector<ActivityCellRecord> cells = g_OprateCellData_Empty(runningActivity(PageType::bossAwakening));
  return cells.empty() ? NodeRef() : reward.open(cells[0], false);
}};

// --- The bosses, and the conditions that wake them

class ConditionRow : public Row<int> {
 public:
  ConditionRow() : Row("BOSS唤醒1") {}
  void draw(const int& type) override {
    const BossAwakenRecord::Condition state = bossAwakening->conditions[type];
    // Tiers are counted from 1 up to the first gap in the table. With 3 tiers, a curindex of 1
    // shows tier 2, and a curindex of 3 stays at tier 3 because there is no row for tier 4.
    int tiers = 0;
    while (bosshuanxing_table_index(type, tiers + 1)) ++tiers;
    const TableRow row = bosshuanxing_table_index(type, std::min(state.curindex + 1, tiers));
    const std::string wanted = row["条件需要数值"];
    picture("picture", "res/UIEditor/Ostrel/bosshuanxing/leixing" + std::to_string(type) + ".png");
    write("condition", markup(20, Yellow, row["条件说明"]) + markup(20, Green, wanted));
    write("points", markup(20, Red, "唤醒点+") + markup(20, Green, row["唤醒点数"]));
    // The test for 0 keeps a condition without progress from counting as done when the needed
    // number reads as 0.
    const bool done = state.val != 0 && state.val >= row["条件需要数值"];
    showIf(done, "done");
    write("progress", done || !bossAwakening->known
                          ? ""
                          : markup(20, state.curindex >= tiers ? Green : Red, std::to_string(state.val) + "/" + wanted));
  }
};

class Activity_BossAwaken : public LoneActivity {
 public:
  Activity_BossAwaken()
      : LoneActivity("BOSS唤醒", {.pageType = PageType::bossAwakening,
                                  .closing = "close",
                                  .sound = Sound::none,
                                  .timeLeft = "time left",
                                  .ask = send_msg_28_122,
                                  .follows = Means::ingots}) {  // recharging fills the chests
    onTap("go", [this] { go(); });
    write("description", markup(20, White, mydb_huodongzhu_tbl[mainId]["活动内容描述|text1"]));
    write("hint", markup(20, Green, "点击BOSS头像可查看极品掉落"));
    write("total hint", "唤醒\n总点数");
    write("go text", markup(22, Yellow, "前往击杀BOSS"));
    for (std::size_t i = 0; i < offers().size(); ++i) {
      const Widgets& boss = *bosses.emplace_back(std::make_unique<Widgets>("BOSS唤醒首领"));
      const TableRow monster = mydb_monster_tbl[offers()[i].row()["关键字2|key2"]];
      boss.picture("head", headIcon(monster["HeadID"]));
      boss.write("name", markup(18, White, monster["MonsterName"]));
      // The taps keep the index and fetch the cell anew, so the box gets the cell as it is at the
      // time of the tap.
      boss.onTap("boss", [this, i] { PushUI(reward.open(offers()[i], true)); });
      boss.onTap("chest", [this, i] { PushUI(reward.open(offers()[i], false)); });
      addPart(widget("bosses"), boss);
    }
    listen(bossAwakeningChanged, [this] { update(); });
    showKnown();
    update();
  }

  void update() override { draw(record()); }
  void draw(const ActivityDetailRecord&) override {
    const std::vector<ActivityCellRecord> cells = offers();
    int reached = 0;
    for (int i = 0; i < std::ssize(bosses); ++i) {
      const Widgets& boss = *bosses[i];
      const bool awake = isAwake(cells[i]), dead = bossAwakening->dead.contains(i + 1);
      // Ends as the number of the last boss awake, which is not a count of those awake.
      if (awake) reached = i + 1;
      boss.write("points", markup(20, awake ? Green : Red, cells[i].row()["关键字1|key1"]));
      boss.showIf(dead, "slain");
      (awake && !dead ? FUN_Shader_Close : FUN_Shader_HD)(boss.widget("head"));
      boss.showIf(cells[i].can && !cells[i].get, "dot");
      boss.showIf(cells[i].get, "claimed");
    }
    write("total", bossAwakening->known ? std::to_string(bossAwakening->totalpoint) : "");
    const Ref<Image> bar = widget<Image>("progress fill");
    // If boss 3 of 4 is the last one awake, three quarters of the width are shown. The max()
    // avoids a division by 0 when there are no bosses.
    bar->showLeft(bar->size().width * static_cast<float>(reached) / static_cast<float>(std::max<std::size_t>(bosses.size(), 1)));
    std::vector<int> types;
    // Types without a first tier are left out, as ConditionRow needs a row to show.
    for (int type = 1; type <= conditionTypes; ++type)
      if (bosshuanxing_table_index(type, 1)) types.push_back(type);
    list("conditions").renew<ConditionRow>(std::move(types), {.gap = 5});
  }

 private:
  std::vector<ActivityCellRecord> offers() const {
    // When the record has no subid, cells made from the event's ID take their place.
    std::vector<ActivityCellRecord> all = record().subid ? cells() : g_OprateCellData_Empty(mainId);
    if (all.size() > places) all.resize(places);
    return all;
  }

  static bool isAwake(const ActivityCellRecord& boss) { return bossAwakening->totalpoint >= boss.row()["关键字1|key1"]; }

  // Sends the hero to the last boss that is awake, alive and on a map that lets him in, or to the last boss of all if there is none.
  // Bosses whose level he has reached go first.
  void go() {
    const std::vector<ActivityCellRecord> cells = offers();
    if (!cells.empty()) {
      std::size_t wanted = cells.size() - 1;
      // Later finds overwrite earlier ones, and the second round adds the test whether the hero
      // can face the boss. If bosses 1 to 4 are awake, alive and on open maps, and he can face 1
      // and 2, the first round ends at index 3 and the second at index 1. If the second finds
      // none, the result of the first stays.
      for (const bool reached : {false, true})
        for (std::size_t i = 0; i < cells.size(); ++i)
          if (isAwake(cells[i]) && !bossAwakening->dead.contains(static_cast<int>(i) + 1) &&
              (!reached || canFace(cells[i].row()["关键字2|key2"])) &&
              !isTooHard(mydb_mapinfo_tbl[cells[i].row()["关键字4描述"]]))
            wanted = i;
      const TableRow boss = cells[wanted].row();
      const Place ground{boss["关键字4描述"], {boss["关键字3|key3"], boss["关键字4|key4"]}};
      travel({.to = ground, .arrive = fightHere, .flight = ground});
    }
    showWorld();
  }

  static constexpr std::size_t places = 8;  // for bosses, side by side
  std::vector<std::unique_ptr<Widgets>> bosses;
};

Slot<Activity_BossAwaken> page;
const ActivityIcon icon{ActivityMenu::BossAwaken, HudIcon::bossAwakening, [] { return page.open(); }};

}  // namespace
