/*
 * Describes the icons of the top bar in one table and carries out a tap on them. An entry ties a
 * tag to its row, red dot, picture, name, condition for being there and tap, and some add a rule.
 * A rule gets the caller's wish and answers whether the icon is shown; several ignore the wish
 * altogether. A tap is a feature, an activity menu or one of the small functions, and tapped()
 * tells these apart. Rules and taps read the map, the hero and the server when they run, so no
 * state is kept here that would need refreshing.
 */
#include "screens/hud/top_icons.h"

#include "base/bridge.h"
#include "base/local_data.h"
#include "base/screen.h"
#include "base/server_clock.h"
#include "base/settings.h"
#include "screens/activities.h"
#include "screens/arena.h"
#include "screens/demon_hall.h"
#include "screens/dragon_ridge.h"
#include "screens/dungeons.h"
#include "screens/events.h"
#include "screens/guilds.h"
#include "screens/hud/top_board.h"
#include "screens/maps.h"
#include "screens/offers.h"
#include "screens/quests.h"
#include "screens/recharge_map.h"
#include "screens/start.h"
#include "state/activity_types.h"
#include "state/bosses.h"
#include "state/function_gate.h"
#include "state/goals.h"
#include "state/known_maps.h"
#include "state/timed_events.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

// Looked up at each call, as the hero may have changed maps since the last one.
TableRow presentMap() { return mydb_mapinfo_tbl[Map_GetNowMapData().MapID]; }

// Returns true if the hero is in the demon hall or its boss room, after telling the player why the
// tap has no effect. Callers must then stop, or the message would appear along with the screen it
// refuses.
bool refuseInDemonHall(std::string_view refusal) {
  const int mark = presentMap()["特殊地图标示|nSpecialMark"];
  const bool held = mark == MapMark::demonHall || mark == MapMark::bossRoom;
  if (held) PushMsg(refusal);
  return held;
}

void openDailyActivities() {
  if (!refuseInDemonHall("请退出万魔殿后再参与日常活动")) PushUI(UI_activityShow());
}

void openBosses() {
  if (refuseInDemonHall("请退出万魔殿后再参与挑战BOSS")) return;
  // Pushes no screen here, unlike the daily activities; the tap only sends this message.
  send_msg_2_11();
}

void openDownloads() { PushUI(UI_Download()); }

// kInvalidBeg is the kind that stands for the siege; tellSiege() reads the days and times for its
// note by the same kind.
void openSiege() { joinEvent(kInvalidBeg); }

void join(int kind) {
  if (kind == -1) return;  // the event has ended, and its icon disappears within a second
  // The order decides what the player sees: if the first call returns true, the demon hall isn't
  // checked and its refusal isn't shown. The event is joined only if neither objects.
  if (!g_BackNormalCity_ClickMoLongFuncIcon() && !refuseInDemonHall("请先退出万魔殿活动地图")) joinEvent(kind);
}
// The event is looked up at the moment of the tap, so the icon needs no word of which event it
// shows. That is also why join() has to expect -1.
void joinNow() { join(ActivityState->nowActivity()); }
void joinNext() { join(ActivityState->nextActivity()); }

void openTeamFight() {
  constexpr int ownTeam = 4;
  PushUI(UI_AcrossServer_Slot());
  // The screen is pushed before its page is chosen, so that the change applies to the screen just
  // opened.
  changeOneVOnePage(ownTeam);
}

void openAbyss() { PushUI(UI_EndlessAbyss()); }

void openMartialContest() {
  // Makes the same first check as join(), but opens the contest's panel and doesn't ask about the
  // demon hall.
  if (!g_BackNormalCity_ClickMoLongFuncIcon()) g_ActivityOpenPanel(OA_FightDebate);
}

// Passes the wish on, except that iosDebug hides the icon whatever the caller wants. `force` makes
// no difference here.
bool unlessReviewed(bool wanted, bool) { return wanted && !UtiltityTool.iosDebug; }
bool offersWelfare(bool wanted, bool) {
  // A side effect of the rule: under iosDebug this record is written whenever the icon's
  // visibility is decided. The icon itself is then hidden by the next line.
  if (UtiltityTool.iosDebug) Save_Local_Data(0, "fuliicon", "tag-17138");
  return unlessReviewed(wanted, false);
}
// If the siege comes next, the icon of the next event shows it.
bool isSiegeApart(bool wanted, bool force) { return force ? wanted : !checkNextActicityIsGCZ(); }
// `force` skips the question about the state of the daily tasks, but can't show an icon that isn't
// wanted.
bool hasDailyTasks(bool wanted, bool force) { return wanted && (force || g_getDailyMissitionState()); }
// Ignores the wish, so callers may pass true at any time, as tellEvents() does. The icon stays
// while a comeback goal remains, except in the peach village.
bool welcomesBack(bool, bool) { return goals->remains(GoalKind::comeback) && Map_GetNowMapData().MapID != maps::peachVillage; }
// Ignores the wish. cid is compared first, so the bridge isn't asked under another cid.
bool hasGameCentre(bool, bool) { return UtiltityTool.cid == 1181 && bridge().GetKeloGameCenterState() == 1; }
bool sellsFirstPacks(bool, bool) {
  // The packs are sold on days 1 to 7 of the server: day 8 hides the icon, and so does a day of 0
  // or less. The hero must also have reached level 60.
  const int day = g_getOpenServerDays();
  return !UtiltityTool.iosDebug && day > 0 && day <= 7 && PlayerPool.getHero()->dwLevel >= 60;
}
// Needs a running activity of this menu with the page for day packs; other pages of the menu don't
// bring up the icon. The server's age and the hero's level play no part, unlike in
// sellsFirstPacks().
bool sellsDayPacks(bool, bool) {
  return !UtiltityTool.iosDebug && g_getOpenActivityByType(ActivityMenu::LimitTreasure_Loop, PageType::dayPacks);
}
// The map can only take the icon away: a wish to hide it stands wherever the hero is.
bool withinReach(bool wanted, bool) { return wanted && !isOutOfGuildsReach(); }

bool announcesDemonHall(bool wanted, bool) {
  constexpr int announcedOn = 20;  // the server's age in days
  // The hall is announced before it opens, so the opening day isn't asked here. On a server 19
  // days old the icon is still hidden; from day 20 on, a hero of the feature's level sees it.
  return wanted && g_getOpenServerDays() >= announcedOn &&
         PlayerPool.getHero()->dwLevel >= FunctionOpen.GetFunctionOpenLevel(features::demonHall);
}
void openDemonHall() {
  // The same difference as in tellDemonHall(), so the message agrees with the icon's note. With
  // opening day 30 and a server 28 days old, the tap reports 2 days; from day 30 on it opens the
  // screen.
  const int daysLeft = FunctionOpen.GetFunctionOpenDay(features::demonHall) - g_getOpenServerDays();
  if (daysLeft > 0) return PushMsg("万魔殿功能" + std::to_string(daysLeft) + "天后开启");
  PushUI(UI_Pandaemonium_Main());
}

using enum IconRow;
using enum ActivityMenu;
// Returns a copy of the entry that plays the opening sound when tapped. The sound comes after the
// optional rule in TopIcon, so an entry without a rule would otherwise have to spell out an empty
// one. Entries not wrapped in this stay silent.
constexpr TopIcon aloud(TopIcon icon) {
  icon.sound = Sound::open;
  return icon;
}
// top_events.cpp and top_bar.cpp also show and hide some of these icons, for events, gifts and packs.
constexpr TopIcon icons[] = {
    aloud({HudIcon::calendar, features1, 23354, "calendar", "日常活动", unlessHidden, openDailyActivities}),
    aloud(
        {HudIcon::dailyTasks, features1, 18136, "scroll", "每日任务", features::dailyTasks, features::dailyTasks, hasDailyTasks}),
    aloud({HudIcon::shop, features1, 56463, "shop", "商城", features::shoppingMall, features::shoppingMall}),
    aloud({HudIcon::treasureHunt, features1, 41840, "chest", "寻宝", features::treasureHunt, features::treasureHunt,
           unlessReviewed}),
    {HudIcon::godWeapons, features1, 18702, "sword", "神兵", features::godWeapons, features::godWeapons},
    {HudIcon::welfare, features1, 25071, "gift", "福利", unlessHidden, [] { PushUI(UI_welfareManager()); }, offersWelfare},

    aloud({HudIcon::martialContest, features2, 47637, "duel", "武斗大会", unlessHidden, openMartialContest}),
    aloud({HudIcon::siege, features2, 63488, "castle", "王城争霸", unlessHidden, openSiege, isSiegeApart}),
    aloud({HudIcon::bosses, features2, 63147, "skull", "BOSS", features::bosses, openBosses}),
    {HudIcon::downloads, features2, 14757, "download", "资源下载", onDemand, openDownloads, unlessReviewed},
    {HudIcon::crossServer, features2, 28481, "compass", "跨服远征", features::crossServer, features::crossServer},
    {HudIcon::demonHall, features2, 38296, "demon", "万魔殿", unlessHidden, openDemonHall, announcesDemonHall},
    {HudIcon::welcomeBack, features2, 5155, "home", "欢迎回来", unlessHidden, [] { PushUI(openWelcomeBack()); }, welcomesBack},
    {HudIcon::rechargeMap, features2, 0, "ingot", "充值地图", unlessHidden, [] { PushUI(UI_RechargeMap()); }},
    {HudIcon::soulMap, features2, 0, "paw", "魂兽地图", unlessHidden, [] { PushUI(UI_SoulCircle_Map()); }},
    {HudIcon::threeVersus, features2, 52841, "trophy", "跨服3V3", features::threeVersus, features::threeVersus},

    aloud({HudIcon::festivities, activities1, 1580, "star", "特惠活动", onDemand, Operate2}),
    aloud({HudIcon::firstDays, activities1, 13971, "lantern", "开服活动", onDemand, Open}),
    {HudIcon::weeklyTasks, activities1, 8437, "scroll", "每周任务", unlessHidden, [] { PushUI(UI_WeekMission()); }},
    aloud({HudIcon::stageWeapon, activities1, 57552, "sword", "阶段神兵", unlessHidden, [] { PushUI(UI_StageWeapon()); }}),
    aloud({HudIcon::endlessAbyss, activities1, 0, "flame", "无尽深渊", onDemand, openAbyss}),
    aloud({HudIcon::rebate, activities1, 0, "mail", "封测回馈", onDemand, [] { PushUI(UI_FeedBack()); }}),
    {HudIcon::kingSign, activities1, 16016, "calendar", "豪华签到", onDemand, KingSign},
    {HudIcon::channelWelfare, activities1, 23788, "gift", "渠道福利", unlessHidden, KELOWelfare, hasGameCentre},
    {HudIcon::goldenEggs, activities1, 0, "egg", "欢乐砸蛋", onDemand, LotteryEgg},

    aloud({HudIcon::firstRecharge, activities2, 1619, "gift", "首充好礼", unlessHidden, [] { PushUI(UI_FirstRechargeGift()); }}),
    aloud({HudIcon::dailyRecharge, activities2, 13548, "coin", "每日充值", onDemand, [] { PushUI(UI_DailyRechrage_2()); }}),
    aloud({HudIcon::recharge, activities2, 22379, "ingot", "充值活动", unlessHidden, Charge}),
    aloud({HudIcon::merge, activities2, 38438, "castle", "合服活动", onDemand, Merge}),
    aloud({HudIcon::rechargeContest, activities2, 5374, "trophy", "跨服充值", onDemand, AcrossServerCharge}),
    {HudIcon::superMember, activities2, 39470, "crown", "超级会员", unlessHidden, [] { PushUI(UI_ShowGirlQQ()); }},
    {HudIcon::battlePass, activities2, 43797, "shield", "龙战令", onDemand, DragonWarfare},
    {HudIcon::festival, activities2, 536, "lantern", "节日活动", onDemand, Festval},
    {HudIcon::openingCarnival, activities2, 46112, "star", "开服狂欢", onDemand, Open2},
    {HudIcon::colourfulDays, activities2, 14839, "star", "缤纷活动", onDemand, Perfect},
    {HudIcon::spiritMine, activities2, 43520, "gem", "灵石矿洞", unlessHidden, [] { PushUI(UI_Mine_Main()); }},
    {HudIcon::skyWealth, activities2, 43383, "coin", "天降财富", onDemand, SkyMoney},
    {HudIcon::pumpkins, activities2, 64667, "lantern", "砸南瓜", onDemand, Pumpkin},
    {HudIcon::luckyStar, activities2, 5384, "star", "幸运之星", onDemand, LuckyStar},
    {HudIcon::treasureLottery, activities2, 44925, "ticket", "全民夺宝", onDemand, AllLottery},
    {HudIcon::presaleShop, activities2, 57877, "shop", "预售商店", onDemand, PresellShop},
    {HudIcon::powerClimb, activities2, 37703, "trophy", "战力攀升", onDemand, FightClimb},
    {HudIcon::wishingTree, activities2, 4247, "tree", "祈愿神树", onDemand, PrayTree},
    {HudIcon::cumulativeRecharge, activities2, 20803, "ingot", "累计充值", onDemand, HeapCharge},
    {HudIcon::valuePacks, activities2, 14175, "gift", "超值礼包", onDemand, GiftPack},
    {HudIcon::hierarchTreasure, activities2, 55770, "chest", "教主宝藏", onDemand, HierarchTreasure},
    {HudIcon::dragonTiger, activities2, 19702, "dice", "龙虎行运", onDemand, DragonTiger},
    {HudIcon::newYear, activities2, 49591, "lantern", "新春活动", onDemand, NewYear},
    {HudIcon::kingBreak, activities2, 22220, "crown", "王者闯关", onDemand, KingBreak},
    {HudIcon::anniversaryRanking, activities2, 58271, "trophy", "周年龙榜", onDemand, AnniversaryRank},
    {HudIcon::dragonAppraisal, activities2, 9293, "gem", "寻龙鉴宝", onDemand, HuntDragon},
    {HudIcon::rechargeRanking, activities2, 53735, "trophy", "充值排行", onDemand, ChargeRank},
    {HudIcon::animalChess, activities2, 52058, "paw", "斗兽棋", onDemand, DouShou},
    {HudIcon::newServersWishingTree, activities2, 9199, "tree", "祈愿神树", onDemand, PrayTree_Open},
    {HudIcon::newServersDragonTiger, activities2, 31415, "dice", "龙虎行运", onDemand, DragonTiger_Open},
    {HudIcon::newServersPumpkins, activities2, 55700, "lantern", "南瓜大战", onDemand, Pumpkin_Open},
    {HudIcon::newServersPowerClimb, activities2, 48470, "trophy", "攀登计划", onDemand, FightClimb_Open},
    {HudIcon::newServersCarnival, activities2, 45600, "star", "巨惠狂欢", onDemand, Carnival_Open},
    {HudIcon::worldCup, activities2, 37916, "trophy", "足球盛典", onDemand, WorldCup},
    {HudIcon::newServersRechargeRanking, activities2, 6226, "trophy", "充值排行", onDemand, ChargeRank_Open},
    {HudIcon::newServersPresaleShop, activities2, 56093, "shop", "预售商店", onDemand, PresellShop_Open},
    {HudIcon::jadeShop, activities2, 31160, "gem", "墨玉商城", onDemand, JetShop},
    {HudIcon::fortuneWheel, activities2, 3311, "wheel", "洪福转盘", onDemand, Corona},
    {HudIcon::spendingContest, activities2, 29938, "coin", "跨服消费", onDemand, AcrossServerPay},
    {HudIcon::bossAwakening, activities2, 50320, "skull", "BOSS觉醒", onDemand, BossAwaken},
    {HudIcon::vipFeedback, activities2, 58379, "crown", "贵宾回馈", onDemand, VipFeedback},
    {HudIcon::hotPack, activities2, 3186, "gift", "限时礼包", unlessHidden, LimitTreasure, sellsFirstPacks},
    {HudIcon::hotPackLoop, activities2, 17311, "gift", "限时礼包", unlessHidden, LimitTreasure_Loop, sellsDayPacks},
    {HudIcon::summer, activities2, 12852, "flame", "盛夏活动", onDemand, ScorchingSun},
    {HudIcon::anniversary, activities2, 24224, "star", "周年庆典", onDemand, Tolvek6thAnn},

    {HudIcon::nextEvent, running, 0, "flame", "", onDemand, joinNext},
    {HudIcon::presentEvent, running, 47445, "flame", "", onDemand, joinNow},

    aloud({HudIcon::operations, beside, 42088, "star", "运营活动", onDemand, Operate}),

    {HudIcon::guildBoss, below, 0, "skull", "行会BOSS", onDemand, [] { g_ActivityOpenPanel(OA_ClanBoss); }, withinReach},
    {HudIcon::guildWar, below, 0, "castle", "行会外交", onDemand, [] { PushUI(UI_ClanDiplomacy(presentWar)); }, withinReach},
    {HudIcon::teamFight, below, 0, "duel", "组队拼战", onDemand, openTeamFight},
};

}  // namespace

// The span refers to the table itself, which lasts as long as the program, so callers may keep
// pointers to its entries. The order within a row is the order on the screen, so moving an entry
// moves its icon.
std::span<const TopIcon> topIcons() { return icons; }

// Plays the icon's sound before acting, so it is heard even if the tap is then refused with a
// message.
void tapped(const TopIcon& icon) {
  play(icon.sound);
  // One overload for each kind of Tap; a further kind in the variant needs its own here. The
  // shop's icon holds a feature and takes the first, KingSign is a menu and takes the second, and
  // the calendar holds openDailyActivities() and takes the third. The lambdas in the table capture
  // nothing, so they convert to plain function pointers and take the third as well.
  struct {
    void operator()(FunctionId feature) const { FunctionOpen.OpenPanelByFunctionIdEx(feature); }
    void operator()(ActivityMenu menu) const { send_msg_28_17(menu); }
    void operator()(void (*open)()) const { open(); }
  } act;
  std::visit(act, icon.tap);
}
