/*
 * Draws the hero's part of the HUD: head, level, ingots, stamina and rage, with the fight power,
 * the quest box and the sign-in reward as parts that draw themselves. The constructor binds the
 * taps, subscribes to the state events and draws the first state; afterwards events and two timers
 * redraw it. One page is held in a slot, and the free functions at the end let other screens act
 * on it. Those that change the page do nothing while it is closed.
 */
#include "base/effects.h"
#include "base/globals.h"
#include "base/levels.h"
#include "base/looks.h"
#include "base/red_dots.h"
#include "base/screen.h"
#include "engine/clip.h"
#include "engine/sight.h"
#include "screens/hud.h"
#include "screens/hud/bottom_bar.h"
#include "screens/hud/bottom_notices.h"
#include "screens/hud/left_battle_will.h"
#include "screens/hud/left_fight_power.h"
#include "screens/hud/left_login_reward.h"
#include "screens/hud/left_stamina.h"
#include "screens/hud/left_tracker.h"
#include "screens/hud/pk_mode.h"
#include "screens/kit/head.h"
#include "screens/role.h"
#include "screens/shop.h"
#include "screens/sieges.h"
#include "screens/team.h"
#include "state/battle_will.h"
#include "state/buffs.h"
#include "state/dragon_ridge.h"
#include "state/features.h"
#include "state/function_gate.h"
#include "state/growing.h"
#include "state/items.h"
#include "state/mail.h"
#include "state/quests.h"
#include "state/team.h"
#include "state/vip.h"
#include "state/welfare.h"
#include "world/map.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

void countLetters() { g_UpdateShortcutNum(Shortcut::letters, static_cast<int>(MailInfo->getAllBoReadMail().size())); }

constexpr std::string_view pkPictures[] = {"moshianniu3", "moshianniu4", "team", "moshianniu2", "moshianniu1", "moshianniu5"};

class LeftPanel : public Page {
 public:
  LeftPanel() : Page("主界面UI2"), fightPower(*this), tracker(*this), loginReward(*this) {
    widget<ClipNode>("face frame")->round();
    widget("portrait")->onTouch([](Node&, const Touch& touch) {
      if (touch.phase == Phase::began) openRolePanel();
    });
    const auto toRecharge = [] {
      if (!siegeForbids()) PushUI(UI_payMain());
    };
    onTap("vip", toRecharge);
    listen(vipExperienceWanted, toRecharge);
    onTap("recharge", Sound::open, toRecharge);
    onTap("buy stamina", offerStamina);
    onTap("official rank", [] { FunctionOpen.OpenPanelByFunctionId(features::officialRanks); });
    onTap("pk mode", openPkMode);
    onTap("battle will", useBattleWill);
    // The event tells of later changes only, so the present state is drawn once by hand below. The
    // buffs do the same.
    listen(battleWillChanged, [this] { drawBattleWill(*this); });
    drawBattleWill(*this);
    onTap("buffs", [] { PushUI(UI_BuffDetail()); });
    listen(buffsChanged, [this] { showIf(hasListedBuffs(PlayerPool.heroId), "buffs"); });
    showIf(hasListedBuffs(PlayerPool.heroId), "buffs");
    onTap("quest cover", [] { PushMsg("环式副本进行中，无法进行任务操作"); });
    onTap("quest tab", [this] { tracker.select(Tracker::Tab::quests); });
    onTap("team tab", [this] {
      if (tracker.shows(Tracker::Tab::team)) PushUI(UI_TeamMain());
      else restsAfterTap(*widget("team tab"));  // the second tap of a double tap would open the team's screen
      // This comes after the check: selecting first would make the first tap open the team's
      // screen.
      tracker.select(Tracker::Tab::team);
    });
    listen(teamChanged, [this] { tracker.updateTeam(); });
    listen(welfareChanged, [this] { loginReward.update(); });
    onTap("quest fold", [this] { tracker.slide(); });
    showAutomatic(MissionInfo->goesOnByItself);
    listen(missionsChanged, [this] { showAutomatic(MissionInfo->goesOnByItself); });
    onTap("automatic", [this] {
      showAutomatic(MissionInfo->Switch_AutoMission_MainLine());
      restsAfterTap(*widget("automatic"));  // the second tap of a double tap would switch it back
    });

    countLetters();
    listen(mailChanged, countLetters);
    fightPower.update();
    update();
    listen(heroChanged, [this] { update(); });
    listen(vipChanged, [this] { update(); });
    for (Event<>* event : {&missionsChanged, &vipChanged, &ridgeChanged, &mapEntered, &functionsChanged})
      listen(*event, [this] { tracker.update(); });
    listen(mapChanged, [this] { followMap(); });
    followMap();
    // FightPower::update() gives up while its place is covered or a celebration runs, so it is
    // tried again in each frame until the number is current.
    every(everyFrame, [this] {
      if (!fightPower.isCurrent()) fightPower.update();
    });
    every(60, [this] {  // both show remaining minutes
      tracker.update();
      loginReward.update();
    });
    listen(itemsChanged, [this] { lightOfficialRank(); });
    listen(hasGrown, [this](int, int) { lightOfficialRank(); });
  }

  // Redraws what depends on the hero's record. The fight power is left out, since it has its own
  // check in each frame.
  void update() override {
    const HeroRecord& hero = *PlayerPool.getHero();
    drawHead(hero);
    drawVip(hero);
    // The product is taken in 64 bits, and a full rage of 0 counts as 1 to avoid a division by
    // zero. With 45 of 200 the result is 22, which lights the first two lights.
    const std::int64_t percent =
        std::int64_t{100} * hero.Anger / std::max(globalValue(Global::fullRage).integer(), std::int64_t{1});
    // Ten lights show the rage. The first is lit above 10 %, the last at 100 %.
    for (int i = 0; i < 10; ++i) showIf(percent >= 100 || percent > 10 * (i + 1), nth("rage", i));
    // A mode outside 0 to 5 gets the first picture instead of reading past the array.
    const bool known = hero.pkMode >= 0 && hero.pkMode < static_cast<int>(std::size(pkPictures));
    picture("pk mode", "res/UIEditor/Ostrel/PK/" + std::string(pkPictures[known ? hero.pkMode : 0]) + ".png");
    write("ingots", markup(20, COLOR_RICH::Yellow, returnNumerStr(static_cast<double>(hero.dwZhuGold))));
    write("stamina", markup(20, COLOR_RICH::White, hero.nBodyNum));
    showIf(FunctionOpen.GetbOpenByFunctionId(features::peakAwakening), "battle will");
    showIf(FunctionOpen.GetbOpenByFunctionId(features::officialRanks), "official rank");
    lightOfficialRank();
    tracker.updateTeam();
  }

  FightPower fightPower;
  Tracker tracker;
  LoginReward loginReward;

 private:
  // On the creation map the panel is hidden but not closed, so the functions that act on the page
  // still reach it.
  void followMap() { root().setVisible(Map_GetNowMapData().MapID != creationMap); }

  void lightOfficialRank() const {
    if (hasRedDot("g_GovernmentStatus")) FUN_Shader_Shine(widget("official rank"));
    else FUN_Shader_Close(widget("official rank"));
  }

  // The effect marks the off state; switching on takes it away.
  void showAutomatic(bool on) const {
    if (on) FUN_Shader_Close(widget("automatic"));
    else FUN_Shader_HD(widget("automatic"));
  }

  void drawHead(const HeroRecord& hero) {
    using namespace COLOR_RICH;
    picture("face", headIconPath(hero.job, hero.sex));
    // A peak level wins over the reincarnations: with 2 reincarnations and a peaklevel of 3, the
    // mark is "[巅峰] " and the level 3, not "[2转] " and the level from getShowLv().
    auto [text, reincarnations, shown] = ReincarnationInfo.getShowLv(hero.dwLevel);
    std::string rank;
    if (reincarnations > 0) rank = "[" + std::to_string(reincarnations) + "转] ";
    if (hero.peaklevel > 0) {
      rank = "[巅峰] ";
      shown = hero.peaklevel;
    }
    write("hero name", markup(22, BGold, rank) + markup(22, White, plainText(hero.strName)));
    write("level", markup(20, BGold, shown));
  }

  void drawVip(const HeroRecord& hero) {
    const int rank = hero.VIPLevel;
    // Ranks above 10 have a series of their own: 10 gives "vip10", 11 gives "svip1".
    picture("vip", "res/UIEditor/Zhujiemian/" + (rank > 10 ? "svip" + std::to_string(rank - 10) : "vip" + std::to_string(rank)) +
                       ".png");
    const NodeRef badge = widget("vip"), light = badge->childNamed("vipEff");
    // The child's presence is the record of whether the light is on. If it agrees with the reward,
    // nothing is done, so the animation doesn't restart on each update().
    if (VipInfo->hasCanReceiveReward == static_cast<bool>(light)) return;
    if (light) return light->remove();
    const Held<Node> effect = load_Ani2D("Effect_Action/45074", -1);
    effect->name = "vipEff";
    badge->add(effect).setPosition(badge->centre());
  }
};

Slot<LeftPanel> page;

}  // namespace

NodeRef UI_MainUI_2() { return page.open(); }
NodeRef MainUI_2_MainNode() { return page.root(); }
void UpdateFightValue(std::int64_t from, std::int64_t to) {
  if (page) page->fightPower.roll(from, to);
}
void g_setVisible_HeadInfo(bool visible) {
  if (page) page->show({"portrait", "head"}, visible);
}

// keepsNotices leaves the notices on show while the quest box is hidden.
void g_setVisiableMissionBox(bool visible, bool keepsNotices) {
  if (!page) return;
  showNotices(visible || keepsNotices);
  page->tracker.setVisible(visible);
  // Must follow setVisible(), since the reward is shown only while the quest box is visible.
  page->loginReward.update();
}
void foldLoginReward() {
  if (page) page->loginReward.update();
}
void g_setMissionBoxTouch(bool covered) {
  if (page) page->show({"quest cover"}, covered);
}
// The button is the team tab here; hiding it doesn't change which tab is selected.
void g_setVisibleBossBtn(bool visible) {
  if (page) page->show({"team tab"}, visible);
}
// 1 is the quests' tab and 2 the team's; other numbers are ignored. This runs the full tap
// handler, so 2 opens the team's screen if the team is already listed.
void g_setMissionBtnClickType(int tab) {
  if (page && (tab == 1 || tab == 2)) page->widget(tab == 1 ? Tag("quest tab") : Tag("team tab"))->tap();
}
void UpdateUI_MainUI_2_MoveRight() {
  if (page) page->tracker.bringBack();
}
void g_UpdateCurMissionBox() {
  if (page) page->tracker.update();
}
// The id is checked first, as the table is then read by it; an unknown quest opens nothing.
void g_openPanelResTipsByMissionID(int questId) {
  if (page && mydb_questinfo_tbl.has(questId)) PushUI(page->tracker.waysTo(mydb_questinfo_tbl[questId]["资源提示"]));
}
