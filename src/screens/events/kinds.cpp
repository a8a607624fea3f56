/*
 * Describes the events and gates for the entry panel and carries out the entering. The panel looks
 * up a row with eventKind(), takes its words from eventTexts() and calls the row's function, which
 * sends a request, starts a journey, opens a dialog or tells why the hero can't enter. Gates are
 * kinds that count down from firstGate, and their place in that order also selects the guard. The
 * two listeners at the end lead the other way, from a touched NPC to the panel of his event or
 * gate.
 */
#include "screens/events/kinds.h"

#include <algorithm>

#include "base/classes.h"
#include "base/globals.h"
#include "base/levels.h"
#include "base/request_end.h"
#include "base/screen.h"
#include "base/server_clock.h"
#include "screens/bosses.h"
#include "screens/dialogs.h"
#include "screens/dragon_ridge.h"
#include "screens/events.h"
#include "screens/guild_boss.h"
#include "screens/sieges.h"
#include "state/contests.h"
#include "state/dragon_ridge.h"
#include "state/entrances.h"
#include "state/fighting.h"
#include "state/function_gate.h"
#include "state/guild_bosses.h"
#include "state/known_maps.h"
#include "state/npcs.h"
#include "state/streak.h"
#include "state/timed_events.h"
#include "state/travel.h"
#include "world/roles.h"

namespace {

constexpr Ink white{22, COLOR_RICH::White}, white20{20, COLOR_RICH::White}, brightGold{22, COLOR_RICH::BGold},
    green{20, COLOR_RICH::Green};

// Needs a hero in the pool, as the result is dereferenced at once.
const HeroRecord& hero() { return *PlayerPool.getHero(); }

// The functions that enter an event. They return true if the panel can close: the hero is on his way, or the player can't do
// anything about the refusal now.
template <auto send, auto... arguments>
bool ask(int) {
  // The message and its arguments are part of the template, so that each instance fits
  // EventKind::enter and needs no wrapper of its own. For example, ask<send_msg_31_33, 2> ignores
  // the kind and calls send_msg_31_33(2).
  send(arguments...);
  return true;
}

bool enterEvent(int kind) {
  send_msg_21_1(kind);
  return true;
}

// After a run the hero has to wait. The dungeon's own page then shows how long, and sells an earlier entry.
bool enterStreak(int) {
  if (streakRun->cooldown() > 0) {
    FunctionOpen.OpenPanelByFunctionId(features::streakDungeon);
    return false;
  }
  send_msg_20_32();
  return true;
}

bool enterDailyDungeon(int kind) {
  // Only for kinds to which Act_Day_Type() gives a type, because the result is dereferenced. A new
  // row that uses this function needs such a kind.
  send_msg_20_101(*Act_Day_Type(kind));
  return true;
}

// Returns the question whether to pay for entering the boss map of another guild; "" if there is no boss or nothing to pay.
std::string askForBossFee() {
  // The dialog gets this function rather than a finished text, so the boss and its owner are
  // looked up here again and not taken over from enterGuildBoss().
  if (!getClanBossIsOpen() || hero().ClanID == getNowClanID()) return "";
  return white("您不是本波召唤Boss归属行会的成员，参加活动需要花费") + brightGold(globalValue(Global::guildBossFeeForOthers)) +
         white("金币！是否继续？");
}
bool enterGuildBoss(int) {
  // Members of the guild that owns the boss go in at once. For others the same message is sent
  // only after they have accepted the fee.
  if (!getClanBossIsOpen()) PushMsg("活动尚未开启");
  else if (hero().ClanID == getNowClanID()) Send_Msg_29_36();
  else PushUI(UI_CommonTipBox(askForBossFee, {.onOk = Send_Msg_29_36, .align = Align::centre}));
  return true;
}

bool enterIsland(int) {
  if (hero().dwGroupId != 0) {
    PushMsg("组队状态下无法进入活动");
    return true;
  }
  halt();  // ends any way that the hero is on
  send_msg_2_69({maps::mistIsland});
  return true;
}

bool enterTomb(int) {
  if (FunctionOpen.GetbOpenByFunctionId(features::oldTomb)) {
    // The panel closes even if the siege forbids the journey.
    if (!siegeForbids()) travelToMap(maps::oldTomb);
    return true;
  }
  const int level = FunctionOpen.GetFunctionOpenLevel(features::oldTomb),
            day = FunctionOpen.GetFunctionOpenDay(features::oldTomb);
  // Only the first reason is told. A hero who lacks both the level and the day hears of the level,
  // and the general message is left for any other reason.
  if (hero().dwLevel < level) PushMsg("古墓夺宝" + ReincarnationInfo.getShowLv(level).text + "级开启");
  else if (g_getOpenServerDays() < day) PushMsg("古墓夺宝开服" + std::to_string(day) + "天后开启");
  else FunctionOpen.GetMsgByFunctionId(features::oldTomb);
  return false;
}

bool playInContest(int kind) {
  // The same button serves two steps: a hero who has signed up asks to enter, any other signs up.
  if ((*ActivityState)[kind]._EnterTime == 1) {
    send_msg_21_17(true);
    return true;
  }
  // The answer comes after this function has returned true and the panel may be gone. The callback
  // therefore keeps only the kind, and looks up the next time when the answer is there. A failed
  // request gets no message here.
  sentBy(send_msg_21_16).whenEnded([kind](bool signedUp) {
    const std::string begins = nextTime(kind);
    if (signedUp) PushMsg(begins.empty() ? "报名成功" : "报名成功，请于" + begins + "前来参赛");
  });
  return true;
}

bool enterSeasonMatch(int) {
  enterCrossServerContest();
  return true;
}

// --- Gates

bool ridgeAdmits() {
  // Any result but 0 is the number of rebirths to name in the refusal.
  if (const int rebirths = rebirthsForRidge()) {
    PushMsg(std::to_string(rebirths) + "转可进入魔龙岭");
    return false;
  }
  // The first reason that applies is the one told. Without any, the pointer stays null, and that
  // admits the hero.
  const char* refusal = nullptr;
  if (isOnDragonRidge()) refusal = "已经在魔龙岭中";
  else if (!ThreeVersusInfo->searches.empty()) refusal = "当前正在匹配跨服竞技，请取消匹配再进入魔龙岭";
  else if (daysUntilRidge() > 0 || !ridgeLetsIn()) refusal = "活动未开启";
  if (refusal) PushMsg(refusal);
  return !refusal;
}

bool travelToRidge(int) {
  if (!ridgeAdmits()) return false;
  PushUI(UI_MoLongLing_Loading(true));
  return true;
}
bool travelHome(int) {
  PushUI(UI_MoLongLing_Loading(false));
  return true;
}
bool enterBloodRoad(int) {
  if (g_GetMoLongLing_EnergyData().bopennow) send_msg_31_32(-1);
  else PushMsg("活动未开启");
  return true;
}

// The guards of the gates, in the order of the kinds from firstGate on. Their words are the description of the gate.
constexpr int guards[] = {ridgeGuard,     ridgeDriver,      secretPathGuard, altarKeeper,
                          darkHallKeeper, fourthFloorGuide, fifthFloorGuide, darkHallGuard};

constexpr const char* ridgeTitle = "molonglingtanbao/title.png";

// Rows are found by their kind, so their order is free, but a second row with the same kind would
// never be reached. Titles are paths below the folder that the entry panel puts in front. A row
// without a fifth value has plain buttons.
constexpr EventKind kinds[] = {
    {tEquipEnvoy, "zhongzhuang/title.png", "进入副本", enterEvent},
    {OA_GenuineAndShamBoss, "zhongzhuang/zhenjiashiwang.png", "进入活动", enterEvent},
    {OA_NeiGong, "neigong/ngfuben.png", "进入副本", enterDailyDungeon, EventKind::sweep},
    {OA_DouHun, "douhun/douhunfb.png", "进入副本", enterDailyDungeon, EventKind::sweep},
    {OA_Exp, "jingyanfb/title.png", "进入副本", enterDailyDungeon, EventKind::sweep},
    {OA_GoldFB, "zhongzhuang/zqfuben.png", "进入副本", enterDailyDungeon, EventKind::sweep},
    {OA_WingIns, "guangyi/gyfbtitle.png", "进入副本", enterDailyDungeon, EventKind::sweep},
    {OA_GEM, "zhongzhuang/baoshifb.png", "进入副本", enterDailyDungeon, EventKind::sweep},
    {OA_COMPANY, "huoban/fubenbiaoti.png", "进入副本", enterDailyDungeon, EventKind::sweep},
    {OA_InsKillSerial, "lianzhanFB/lianzhantitle.png", "进入副本", enterStreak, EventKind::sweep},
    {OA_NightWar, "gongchnegzhan/yezhanwangcheng.png", "进入活动", ask<send_msg_2_134, BS_AT_NIGHTWAR>},
    {OA_MineFight, "lingshikuangmai/kdzhengba.png", "进入副本", ask<send_msg_2_134, BS_AT_MINEWAR>},
    {OA_JiaLanShenDian, "huodong/jialanshendian.png", "进入活动", ask<send_msg_2_134, BS_AT_JIALAN>},
    {OA_BSWOLONGVILLA, "kuafu1V1/wolongsz.png", "进入活动", ask<send_msg_2_134, BS_AT_WOLONGVILLA>},
    {OA_BSCITYSIEGE, "huodong/kuafuwangcheng_title.png", "进入活动", ask<send_msg_7_19, 1>},
    {OA_ClanBoss, "hanghuiboss/tito.png", "进入副本", enterGuildBoss},
    {OA_KillingFields, "shaluzhidi/title.png", "进入副本", enterIsland},
    {OA_TombTreasure, "shimu/shimubiaoti.png", "进入活动", enterTomb},
    {OA_SPRINGRACE, "xinchunjingsu/jingsubiaoti.png", "前往准备区域", ask<send_msg_21_27>},
    {OA_FightDebate, "wudoudahui/wddhtitle.png", "报 名", playInContest, EventKind::contest},
    {OA_DrunkDreamLand4, "qipo/zuijiumj.png", "进入梦境", ask<send_msg_stQueryDDLEnter, 0, false>, EventKind::wine},
    {crossServerContest, "wushentan/wushen29.png", "进入活动", enterSeasonMatch},
    {-801, ridgeTitle, "进入魔龙岭", travelToRidge},
    {-802, ridgeTitle, "返回主城", travelHome},
    {-803, ridgeTitle, "进入魔龙岭", ask<send_msg_31_32, 0>},
    {-804, ridgeTitle, "进入龙源血路", enterBloodRoad},
    {-805, ridgeTitle, "进    入", ask<send_msg_stQueryFlyMove, 50104>},
    {-806, ridgeTitle, "进入副本", ask<send_msg_31_33, 2>},
    {-807, ridgeTitle, "进入副本", ask<send_msg_31_33, 3>},
    {-808, ridgeTitle, "进    入", ask<send_msg_stQueryFlyMove, 50105>},
};

// Returns the conditions of the gates of the dark hall; "" for other gates.
std::string wayThrough(int kind) {
  // Floor 0 marks a gate without conditions. Kind -805 leads to 3, which gives the note of that
  // floor and, as the second condition, one ticket for it.
  const int floor = kind == -805 ? 3 : kind == -808 ? 4 : 0;
  if (!floor) return {};
  return white20("1.") + darkHallNote(floor) + white20("\n2.消耗") + green("暗殿" + g_numChangeCharacter(floor) + "层凭证*1");
}

}  // namespace

// The result refers to static data and may be kept. For an unknown kind its own number is 0, so
// callers have to remember the number they asked for, as the entry panel does.
const EventKind& eventKind(int kind) {
  // Stands for events that the operator announces but this client doesn't know.
  static constexpr EventKind announcedOnly{0, nullptr, "进入副本", [](int) {
                                             tellNotAvailable();
                                             return true;
                                           }};
  const auto found = std::ranges::find(kinds, kind, &EventKind::kind);
  return found == std::end(kinds) ? announcedOnly : *found;
}

EventTexts eventTexts(int kind) {
  if (kind == crossServerContest) {
    const TableRow season = mydb_wushentan_tbl[1];
    return {season["玩法说明"], season["开放时间"], readRewards(season["活动奖励展示"], ":")};
  }
  // Gates are handled before the table of events is read. The fifth gate is firstGate - 4 and so
  // takes guards[4]. A new gate needs an entry in guards at the matching place, or the index runs
  // past the end.
  if (isGate(kind)) return {mydb_npcgen_tbl[guards[firstGate - kind]]["NPC下面的对话|NPCdialogue"], wayThrough(kind), {}};
  const TableRow event = mydb_huodong_tbl[kind];
  // The rewards depend on the hero's class, which selects the column.
  return {event["规则介绍"], event["活动时间说明"], readRewards(event[columnOfClass("战士奖励预览", hero().job)])};
}

std::string nextTime(int kind) {
  const std::optional<Opening> next = nextOpening(kind);
  if (!next) return {};
  constexpr int day = 24 * 60 * 60;
  // The start is in seconds from the beginning of today, and the division drops the time of day:
  // 154800 / 86400 gives 1, so 43 hours ahead reads as tomorrow, 19:00.
  const int days = next->start / day;
  return (days == 0 ? "今日" : days == 1 ? "明日" : std::to_string(days) + "天后") + startOf(*next);
}

namespace {
const Listening dreams = npcTouched.listen([](const RoleRef<Role>& npc) {
  if (npc->crettypeid != dreamer) return;
  // The level is checked before the panel opens, so a hero below it gets only the message.
  if (hero().dwLevel >= mydb_huodong_tbl[OA_DrunkDreamLand4]["等级需求|needlv"]) PushUI(UI_EquipEnvoy(OA_DrunkDreamLand4));
  else FunctionOpen.GetMsgByFunctionId(features::drunkDream);
});
// A tap on a guard opens the panel of his gate.
const Listening gates = npcTouched.listen([](const RoleRef<Role>& npc) {
  // The reverse of the lookup in eventTexts(): the guard at index 2 opens firstGate - 2. NPCs that
  // aren't in the list are ignored.
  const auto guard = std::ranges::find(guards, npc->crettypeid);
  if (guard != std::end(guards)) PushUI(UI_EquipEnvoy(firstGate - static_cast<int>(guard - std::begin(guards))));
});
}  // namespace
