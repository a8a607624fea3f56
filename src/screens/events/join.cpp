// Joining events from the HUD and from the reminder.
#include "base/screen.h"
#include "screens/activities.h"
#include "screens/arena.h"
#include "screens/demon_hall.h"
#include "screens/dialogs.h"
#include "screens/disordered_realm.h"
#include "screens/events.h"
#include "screens/events/kinds.h"
#include "screens/mining.h"
#include "screens/sieges.h"
#include "screens/world.h"
#include "state/bosses.h"
#include "state/function_gate.h"
#include "state/known_maps.h"
#include "state/timed_events.h"
#include "state/travel.h"
#include "world/map.h"

namespace {

void tellRulesOfDoubleExperience() {
  // The text of the table goes first; the built-in sentence only stands in when the table has no
  // rules.
  const Cell rules = mydb_huodong_tbl[OA_EXPDouble]["规则介绍"];
  constexpr std::string_view usual =
      "每天 21:00~22:00 全服击杀怪物可额外获得50%经验，额外获得经验百分比以最终杀怪经验为准，与多倍经验卷轴完美相乘。";
  PushUI(
      UI_CommonTipBox(markup(22, COLOR_RICH::PaleGold, rules ? rules.text() : usual), {.onOk = goHunting, .okText = "推荐挂机"}));
}

void offerHunt() {
  std::string text = markup(22, COLOR_RICH::White, mydb_huodong_tbl[OA_GoldPig]["规则介绍"]);
  if (secondsLeft(OA_GoldPig) > 0)
    text += "\n剩余金猪数量：" + markup(20, COLOR_RICH::Green, (*ActivityState)[OA_GoldPig].count.value_or(0)) + "只";
  PushUI(UI_CommonTipBox(text, {.onOk =
                                    [] {
                                      // Asked again at the tap, since the event may have begun or
                                      // ended while the dialog was open. Only a hero who already
                                      // is in the main city, with no event running and the next
                                      // time known, is told when to expect the pigs. Otherwise he
                                      // travels.
                                      const std::string comes = secondsLeft(OA_GoldPig) > 0 ? "" : nextTime(OA_GoldPig);
                                      if (Map_GetNowMapData().MapID == maps::mainCity && !comes.empty())
                                        return PushMsg("金猪将于" + comes + "出现在此地");
                                      travelToMap(maps::mainCity);
                                      showWorld();
                                    },
                                .align = Align::centre,
                                .okText = "前往"}));
}

bool joinSiege() {
  constexpr int siegeServer = 301;
  // The siege can only be joined from a map with this server index. The false result keeps the
  // caller's list or reminder open, so that the player can try again from there.
  if (mydb_mapinfo_tbl[Map_GetNowMapData().MapID]["MapServerIndex"] != siegeServer) {
    PushMsg(631008);
    return false;
  }
  openRoyalCity();
  return true;
}

NodeRef openWorldBosses() {
  send_msg_2_11();  // the answer opens the hub of bosses
  // There is nothing to show before the answer, but the table of openers needs a function that
  // returns a NodeRef.
  return {};
}

// Turns a kind into a function without parameters, which is the form that the openers below have.
template <int kind>
NodeRef openEvent() {
  return UI_EquipEnvoy(kind);
}
const FunctionOpener openers[] = {
    {features::challenges, UI_activityShow},
    {features::worldBoss, openWorldBosses},
    {features::secondWorldBoss, openWorldBosses},
    {features::siege, UI_activityShow},
    {features::innerPowerDungeon, openEvent<OA_NeiGong>},
    {features::fightSoulDungeon, openEvent<OA_DouHun>},
    {features::experienceDungeon, openEvent<OA_Exp>},
    {features::goldenPig,
     [] {
       // offerHunt() pushes its dialog itself, so no node is left to return.
       offerHunt();
       return NodeRef();
     }},
    {features::oldTomb, openEvent<OA_TombTreasure>},
    {features::drunkDream, openEvent<OA_DrunkDreamLand4>},
};

}  // namespace

// Kinds without a case get the entry panel. This includes kinds that eventKind() doesn't know:
// their panel opens, and its button tells that the event isn't available.
void g_ActivityOpenPanel(int kind) {
  switch (kind) {
    case OA_WorldBoss: FunctionOpen.OpenPanelByFunctionIdEx(features::worldBoss); return;
    case OA_Contests:
    case OA_OneVOne:
    case OA_ThreeVersus: return PushUI(UI_AcrossServer_Slot());
    case OA_SPRINGMINE: return PushUI(UI_NewYearMining());
    case OA_WUXUMIJING: return PushUI(UI_PeakFB_Main());
    case OA_WANMOPALACE: return PushUI(UI_Pandaemonium_Main());
    default: return PushUI(UI_EquipEnvoy(kind));
  }
}

// Returns whether the caller may close. Only the siege can give false; opening a dialog or panel
// counts as joined, even if the hero is refused there later.
bool joinEvent(int kind) {
  switch (kind) {
    case kArBattle: return true;  // this event comes to the hero by itself
    case kInvalidBeg: return joinSiege();
    case OA_EXPDouble: tellRulesOfDoubleExperience(); break;
    case OA_GoldPig: offerHunt(); break;
    default: g_ActivityOpenPanel(kind);
  }
  return true;
}
