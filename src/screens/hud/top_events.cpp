/*
 * Turns the state of events and contests and the server's clock into what the top bar shows: which
 * icons are wanted, which glow, and what is written across them. tellEvents() runs one helper for
 * each subject, and the helpers keep nothing between calls, so a repeated call works out the texts
 * afresh. They pass their wishes to the board, where an icon's rule from top_icons.cpp may decide
 * otherwise, while pictures and names go straight to the icon's node. Minutes and hours left are
 * rounded up.
 */
#include "screens/hud/top_events.h"

#include <algorithm>
#include <cmath>

#include "base/calendar.h"
#include "base/globals.h"
#include "base/red_dots.h"
#include "base/server_clock.h"
#include "base/text.h"
#include "screens/events.h"
#include "screens/kit/hud_icon.h"
#include "screens/kit/word_art.h"
#include "state/abyss.h"
#include "state/contests.h"
#include "state/demon_hall.h"
#include "state/function_gate.h"
#include "state/goals.h"
#include "state/known_maps.h"
#include "state/sieges.h"
#include "state/timed_events.h"
#include "state/treasure_hunt.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

std::string gold(std::string_view words) { return markup(15, COLOR_RICH::BGold, words); }
std::string green(std::string_view words) { return markup(15, COLOR_RICH::Green, words); }

// 61 seconds give (61 + 59) / 60 = 2 minutes, and a present event gives at least 1 even if its
// seconds have run out. So 0 means that the event isn't open, which tellContests() and
// tellDemonHall() test for.
int minutesLeft(int kind) { return presentOpening(kind) ? std::max((secondsLeft(kind) + 59) / 60, 1) : 0; }
std::string left(int minutes) { return "剩余" + std::to_string(minutes) + "分"; }
std::string opensAt(int kind) { return gold(formatTime(nextStart(kind), "[hh]:[mm]") + "开启"); }

// Shows an event on an icon, or hides the icon if there is no event or the hero's level is too low. Returns whether it is shown.
bool announce(const Widgets& bar, TopBoard& board, int icon, int kind, std::string_view picture, std::string_view note) {
  const TableRow event = mydb_huodong_tbl[kind];
  // The row is tested first, so a kind without a row hides the icon and no level is read from it.
  const bool shown = event && PlayerPool.getHero()->dwLevel >= event["等级需求|needlv"];
  const NodeRef node = bar.widget(icon);
  if (node->visible() != shown) board.show(icon, shown);
  // A hidden icon keeps its old picture, name and note; they are written again once it is shown.
  if (!shown) return false;
  node->find<Image>(iconPicture)->show(eventPicture("gongnnegyugao", event[picture]));
  node->find<Label>(iconName)->write(event["活动名称|name"]);
  board.note(icon, note);
  return true;
}

void tellCalendar(const Widgets& bar, TopBoard& board) {
  const int now = ActivityState->nowActivity(), next = ActivityState->nextActivity();
  const bool villa = ActivityState->IsOpenwolongVillaActivity();
  remindOf(now == -1 && villa ? OA_BSWOLONGVILLA : now);
  constexpr int race = 10;  // minutes; the time before them is for preparation
  const int minutes = minutesLeft(now);
  // The race's time includes its preparation: with 13 minutes left, the note counts 13 - 10 = 3
  // minutes of preparation, and from 10 minutes down it gives the time left for the race itself.
  const bool prepares = now == OA_SPRINGRACE && minutes > race;
  // For a hero below the event's level this is false, and the calendar's dot then depends on
  // hasRedDot() alone.
  const bool joins = announce(bar, board, HudIcon::presentEvent, now, "活动图标|icon",
                              green(prepares ? "准备阶段\n" + left(minutes - race) : left(minutes)));
  board.tell(HudIcon::presentEvent, (*ActivityState)[now].count.value_or(0));
  // tm_wday counts from Sunday as 0, so Sunday, Monday and Wednesday take the plain picture and
  // the other days the preview.
  const int weekday = dateAt(server.time()).tm_wday;
  announce(bar, board, HudIcon::nextEvent, next, weekday == 0 || weekday == 1 || weekday == 3 ? "活动图标|icon" : "预览图标|icon",
           opensAt(next));
  board.tell(HudIcon::calendar, joins || hasRedDot("SetMainUI3_ActivityRedTips.3"));
  board.glow(HudIcon::presentEvent, now != -1);
  // The contest's own icon gives way while the contest is the present event, as presentEvent
  // stands for it then.
  board.show(HudIcon::martialContest, now != OA_FightDebate && (*ActivityState)[OA_FightDebate]._EnterTime != 1);
}

// Shows running contests, and the search for opponents, which goes on while its screens are closed.
void tellContests(const Widgets& bar, TopBoard& board) {
  constexpr int lastHour = 60;
  bar.write("canyon", ThreeVersusInfo->process);
  bar.showIf(!ThreeVersusInfo->process.empty(), "canyon ground");
  const bool teamFights = ThreeVersusInfo->isInTeam() && contestIsOpen(OA_ThreeVersus);
  board.show(HudIcon::teamFight, teamFights);
  board.glow(HudIcon::teamFight, teamFights);
  board.note(HudIcon::teamFight, teamFights ? green(formatTime(secondsLeft(OA_ThreeVersus), "[mm]:[ss]")) : "");

  const int villa = ActivityState->IsOpenwolongVillaActivity() ? minutesLeft(OA_BSWOLONGVILLA) : 0;
  // True from 60 minutes down to 1. A closed villa has 0 minutes and must not count as ending.
  const bool villaEnds = villa > 0 && villa <= lastHour;
  const bool duels = contestIsOpen(OA_OneVOne) || contestIsOpen(OA_ThreeVersus);
  bar.widget(HudIcon::crossServer)
      ->find<Image>(iconPicture)
      ->show(villaEnds ? "res/UIEditor/Ostrel/gongnnegyugao/wolongshanzhuang.png"
             : duels   ? "res/UIEditor/Ostrel/gongnnegyugao/1v1kuafu.png"
                       : "res/UIEditor/Ostrel/gongnnegyugao/kuafuyuanzheng.png");
  board.glow(HudIcon::crossServer, duels || villaEnds);
  // A running search goes before the villa's time. With both, the note reads 正在匹配 while the
  // picture still shows the villa.
  board.note(HudIcon::crossServer, !ThreeVersusInfo->searches.empty() ? gold("正在匹配") : villaEnds ? green(left(villa)) : "");
}

void tellSiege(TopBoard& board) {
  board.show(HudIcon::siege, true);
  // 12 days are shown as 7. On the day itself this is 0, and the note gives the hour instead.
  const int days = std::min(daysUntil(kInvalidBeg), 7);
  // -1 marks a running siege. Without a royal city to read, the siege counts as not running.
  const bool isOn = *royalCity && (*royalCity)->NextOpenTime == -1;
  const bool hasHours = !mydb_huodong_tbl[kInvalidBeg]["活动时间|times"].empty();
  board.note(HudIcon::siege, isOn || !hasHours ? "" : days > 0 ? gold(std::to_string(days) + "天后开启") : opensAt(kInvalidBeg));
}

void tellDemonHall(TopBoard& board) {
  // Opening day 30 on a server 28 days old leaves 2. While this is above 0, minutes stays 0, so
  // the icon doesn't glow and the note counts days.
  const int daysLeft = FunctionOpen.GetFunctionOpenDay(features::demonHall) - g_getOpenServerDays();
  const int minutes = daysLeft <= 0 && PandaemoniumInfo->isOpen ? minutesLeft(OA_WANMOPALACE) : 0;
  board.show(HudIcon::demonHall, true);  // the icon's rule decides
  board.glow(HudIcon::demonHall, minutes > 0);
  board.note(HudIcon::demonHall, daysLeft > 0  ? gold(std::to_string(daysLeft) + "天后开启")
                                 : minutes > 0 ? green(left(minutes))
                                               : "");
}

// Shows how long the hero can still get the better reward of his next floor.
void tellAbyss(TopBoard& board) {
  const int floor = abyss->cleared + 1;
  // The table's limit is in days, hence the 86400 seconds. Without a reference time the hours
  // below are 0, which hides the icon.
  const double end = static_cast<double>(abyss->referenceTime) + mydb_wujinshengyuan_tbl[floor]["时间限制"] * 86400;
  const int hours = abyss->referenceTime ? static_cast<int>(std::ceil((end - server.clock()) / 3600)) : 0;
  board.show(HudIcon::endlessAbyss,
             hours > 0 && floor <= abyssFloors() && PlayerPool.getHero()->dwLevel >= globalValue(Global::endlessAbyssLevel));
  const auto two = [](int number) { return (number < 10 ? "0" : "") + std::to_string(number); };
  // 90000 seconds left round up to 25 hours, which read 01天01时.
  board.note(HudIcon::endlessAbyss, gold(two(hours / 24) + "天" + two(hours % 24) + "时"));
}

// Shows the time until midnight, when the maps' places are assigned anew and the shop's packs change.
void tellRechargeMaps(TopBoard& board) {
  constexpr int almostADay = 24 * 60 * 60 - 1;  // a whole day would read "1:0:0"
  const int untilMidnight = std::min(static_cast<int>(std::ceil(server.untilMidnight())), almostADay);
  for (const HudIcon::Icon icon : {HudIcon::rechargeMap, HudIcon::soulMap})
    board.show(icon, Map_GetNowMapData().MapID != maps::peachVillage);
  board.note(HudIcon::rechargeMap, green(g_GetActivitFormatTime(untilMidnight, true)));
  for (const HudIcon::Icon pack : {HudIcon::hotPack, HudIcon::hotPackLoop}) {
    // The rules of both packs ignore this wish and decide by the server's age or the open
    // activities.
    board.show(pack, true);
    board.note(pack, green(left((untilMidnight + 59) / 60)));
  }
}

}  // namespace

void tellEvents(const Widgets& bar, TopBoard& board) {
  tellCalendar(bar, board);
  tellContests(bar, board);
  tellSiege(board);
  tellDemonHall(board);
  tellAbyss(board);
  tellRechargeMaps(board);
  board.show(HudIcon::welcomeBack, true);  // the icon's rule decides
  board.glow(HudIcon::welcomeBack, *GOHOME_REWARD_STATUS);
  // Counts the tenths of the price still to be paid, so 8 reads 8折; 10 or more means no reduction
  // and clears the note.
  const int discount = treasureHuntInfo->discount;
  board.note(
      HudIcon::treasureHunt,
      discount < 10 ? drawnWord("jingcaihuodong2/zhe" + std::to_string(discount), gold(std::to_string(discount) + "折")) : "");
}
