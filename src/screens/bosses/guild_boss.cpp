/*
 * Lets the player feed the guild's bosses and the guild's leader summon them. The page lists the
 * groups of GuildBossInfo, one row each, and describes the selected group beside them. Feeding
 * just sends a message; the page redraws from GuildBossInfo when guildBossesChanged fires. Rows
 * point back to the page, which keeps the selection for them. The page also remembers the last
 * share and level of the satiety bar, so that describe can tell growth, which is animated, from a
 * change of boss, which isn't.
 */
#include "screens/guild_boss.h"

#include <cmath>
#include <numbers>

#include "base/screen.h"
#include "engine/change.h"
#include "screens/guilds.h"
#include "screens/items.h"
#include "screens/kit/monster_model.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/slots.h"
#include "screens/kit/waiting.h"
#include "screens/shop.h"
#include "state/bosses.h"
#include "state/function_gate.h"
#include "state/guild.h"
#include "state/guild_bosses.h"
#include "state/resources.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{18, White}, brightGold{18, BGold};

const RewardSlots slots{.slots = inRow("reward", 10), .scale = 0.72f};

// Expects a row from getClanBossKeyByTemaidAndLev, not one of mydb_boss_tbl: the level is in the
// row itself, but the name is reached through its BossID.
std::string nameOf(const TableRow& row) {
  return std::string(shownName(mydb_boss_tbl[row["BossID"].integer()]["BOSS名称|BossName"])) + "    (Lv：" + row["等级"] + ")";
}

class GuildBossPage;

class GroupRow : public Row<int> {
 public:
  explicit GroupRow(GuildBossPage* page);
  void draw(const int& group) override;

 private:
  GuildBossPage* const page;
  int drawn = 0;  // the boss whose model is shown
};

class GuildBossPage : public Page {
 public:
  GuildBossPage() : Page("行会BOSS") {
    onTap("close", Sound::close, [this] { close(); });
    onTap("more gold", [] { PushUI(UI_BagItem_GainAll(GRT_GOLD)); });
    onTap("more ingots", [] { PushUI(UI_payMain()); });
    onTap("feed gold", [this] { Send_Msg_29_28(selected, false); });
    onTap("feed ingots", [this] { Send_Msg_29_28(selected, true); });
    onTap("details", [this] { turn(); });
    list("rules text").write(mydb_clanboss_tbl[1]["规则说明"]);
    listen(guildBossesChanged, [this] { update(); });
    listen(guildChanged, [this] {
      showResources();
      list("groups")->refresh(list("groups")->count());  // the hero may now lead the guild
    });
    listen(heroChanged, [this] { showResources(); });
    showResources();
    show({"boss"}, false);
    waiting.ask(Send_Msg_29_26);
  }

  void update() override {
    std::vector<int> all;
    for (const auto& [group, state] : GuildBossInfo->groups) all.push_back(group);
    list("groups").renew<GroupRow>(all, {.gap = 8, .perLine = 2}, this);
    // Without groups the waiting goes on and the details stay as they are, hidden at first.
    if (all.empty()) return;
    waiting.end();
    describe();
  }

  void select(int group) {
    if (group == selected) return;
    selected = group;
    // Below 0 the next bar is set at once. Otherwise the fill of the boss before would seem to
    // grow into that of this one.
    fed = -1;
    update();
  }
  bool isSelected(int group) const { return group == selected; }

 private:
  void showResources() {
    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    write("gold", returnNumerStr(static_cast<double>(hero->dwGold)));
    write("ingots", std::to_string(hero->dwZhuGold));
    write("funds", "资金 " + returnNumerStr(static_cast<double>(guildHall_getGuildDetail().dwNowExp64)));
  }

  void describe() {
    show({"boss"});
    const GuildBoss& state = GuildBossInfo->groups[selected];
    const TableRow row = getClanBossKeyByTemaidAndLev(selected, state.lev), boss = mydb_boss_tbl[row["BossID"].integer()];
    write("chosen boss", markup(22, COLOR_RICH_QUALITY[state.lev], nameOf(row)) + "\n" + boss["BOSS展示技能|BossSkills"]);
    write("gold price", row["单次喂食消耗金币"]);
    write("ingot price", row["单次喂食消耗元宝"]);
    write("gain", "(单次喂食" + markup(20, Green, "+" + row["单次喂食增加饱食度"]) + markup(20, White, ")"));
    g_InitItemCell(*this, slots, rewardsOfClass(boss));

    const bool full = state.lev >= GuildBoss::topLevel;
    // At least 1, because the share below divides by it.
    const int needed = std::max<int>(row["升级所需饱食度"], 1);
    write("fed", full ? "已满级" : std::to_string(state.feed) + "/" + std::to_string(needed));
    grey("feed gold", full);
    grey("feed ingots", full);
    // The bar grows visibly. If the boss has reached its next level, it first fills up and then begins anew.
    const float now = full ? 1 : std::min(static_cast<float>(state.feed) / static_cast<float>(needed), 1.f);
    // From here on `fed` holds the new share, even while the bar is still moving towards it. The
    // end of grow relies on this.
    const float before = std::exchange(fed, now);
    if (before < 0 || (state.lev == shownLevel && now <= before)) {
      growing.stop();  // the bar showed another boss
      fill(now);
    } else {
      // The part above 1 belongs to the new level. If the bar stood at 0.8 and the new level has
      // 30 of 100, this calls grow(0.8, 1.3), which fills the bar to 1 and then grows it from 0 to
      // 0.3.
      grow(before, state.lev > shownLevel ? 1 + now : now);
    }
    shownLevel = state.lev;
  }

  void fill(float share) { widget<Image>("satiety fill")->showLeft(widget("satiety fill")->size().width * share); }
  void grow(float from, float to) {
    // A pass that leads into another is shorter: towards 1.3 it takes 1 / 2 second, and the pass
    // to the remaining 0.3 then takes 1 / 1.
    const float end = std::min(to, 1.f), length = 1 / std::ceil(to);
    growing = ::every(everyFrame, [=, this, time = 0.f](float seconds) mutable {
      time = std::min(time + seconds, length);
      // The squared sine starts and ends the movement gently: halfway through the time it is 0.5,
      // and at the end 1.
      const float part = std::sin(std::numbers::pi_v<float> * time / (2 * length));
      fill(from + (end - from) * part * part);
      if (time < length) return true;
      if (to > 1) grow(0, to - 1);
      else fill(fed);  // a new level may begin with an empty bar
      return false;
    });
  }

  // Slides in the rules in place of the boss, or slides them out again.
  void turn() {
    constexpr float away = 478, seconds = 0.5f;
    constexpr int sliding = 1;
    turned = !turned;
    const auto slide = [&](Tag panel, float to) {
      // A second tap may come within the half second. The old slide has to stop, or both would
      // move the panel.
      widget(panel)->stopAction(sliding);
      // `to` is where the left edge goes, while the position is that of the centre, hence half the
      // width.
      widget(panel)->run(moveTo(seconds, {to + widget(panel)->size().width / 2, widget(panel)->position().y}).tagged(sliding));
    };
    slide("boss", turned ? -away : 0);
    slide("rules", turned ? 0 : away);
  }

  Waiting waiting{*this, "groups"};
  int selected = 1, shownLevel = 0;
  float fed = -1;  // the share of the bar that is filled; below 0: nothing shown yet
  bool turned = false;
  Timer growing;
};

GroupRow::GroupRow(GuildBossPage* page) : Row("行会BOSS1"), page(page) {
  onTap("choose", [this] { this->page->select(entry()); });
  onTap("call", [this] { PushUI(UI_GuildBossTips(entry(), GuildBossInfo->groups[entry()].lev)); });
}
void GroupRow::draw(const int& group) {
  const GuildBoss& state = GuildBossInfo->groups[group];
  const TableRow row = getClanBossKeyByTemaidAndLev(group, state.lev);
  const int boss = row["BossID"];
  widget<Image>("choose")->wear(page->isSelected(group) ? "row.on" : "row.off");
  write("name", markup(20, COLOR_RICH_QUALITY[state.lev], nameOf(row)));
  write("gives", row["奖励类型描述"]);
  write("price", white("消耗:") + brightGold(row["召唤消耗资金"]) + white("资金"));
  // Rows are also drawn again for changes that leave the boss as it is, such as a new selection;
  // the model is then kept.
  if (changeTo(drawn, boss)) showBoss(*widget("model"), boss, mydb_boss_tbl[boss]["BOSS模型缩放"] / 10000);
  // The leader is recognised by his full name. As the guild can get another one, this is asked
  // again in each draw.
  showIf(guildHall_getGuildDetail().isLedBy(PlayerPool.getHero()->fullname), "call");
  write("call text", state.calltime > 0 ? "已召唤" : "召唤");
  grey("call", state.calltime > 0);
}

Slot<GuildBossPage> page;
// For a hero without a guild, the guild's hall opens a page to join one.
const FunctionOpener opener{features::guildBoss,
                            [] { return PlayerPool.getHero()->ClanID ? UI_GuildBoss() : UI_guildHallPanel(); }};

}  // namespace

NodeRef UI_GuildBoss() { return page.open(); }
bool getClanBossIsOpen() { return GuildBossInfo->openedBy != 0; }
// Is 0 while no boss is open; getClanBossIsOpen tests the same field.
int getNowClanID() { return GuildBossInfo->openedBy; }
