/*
 * Sets up the hub of the luxury sign-in and answers its questions about pages, countdown and
 * corner button from the shared sign-in record. Two flags in memory decide whether the corner
 * button shines and whether a warning about expiring points appears on opening. A change of the
 * record is passed on to the activities, so that a page that depends on the day can come or go.
 */
#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/activity_hub.h"
#include "state/king_sign.h"
#include "state/per_sign_in.h"

namespace {

using namespace COLOR_RICH;

// Day 24 itself counts as a final day. The warning starts below 259200 seconds, so with exactly
// three days left it stays away.
constexpr int firstOfFinalDays = 24, secondsOfWarning = 3 * 24 * 60 * 60;

bool knowsPoints = false;  // whether the player has read about the points since the client started
PerSignIn<bool> warned;

void tellPoints() {
  knowsPoints = true;
  const KingSignRecord& record = *kingSignRecord;
  const auto line = [](const char* words, int points) {
    return markup(22, White, words) + markup(22, Green, std::to_string(points)) + "\n";
  };
  PushUI(UI_ActivityPumpkin_Explain(line("已累计签到积分：", record.nTotalJifen) +
                                    line("可使用签到积分：", record.nTotalJifen - record.nUsedJifen) +
                                    markup(22, White,
                                           "1.签到积分可通过“豪华签到”活动获得\n"
                                           "2.签到积分会在每期“豪华签到”活动结束后清空，请及时在“积分商城”兑换道具。")));
}

void warnOfEnd() {
  const KingSignRecord& record = *kingSignRecord;
  // A begin time of 0 means that there is no period whose points could expire.
  if (*warned || !record.uBeginTime || record.secondsLeft() >= secondsOfWarning) return;
  // The tick is stored as it stands, so closing the box without it lets the warning return at the
  // next opening.
  PushUI(UI_CommonTipBox4("签到积分每期清空！本期签到积分即将过期，注意兑换奖励！",
                          {.onRight = [](bool ticked) { *warned = ticked; }, .boxText = "本次登录不再显示"}));
}

bool inFinalDays() { return kingSignRecord->dayOfIt() >= firstOfFinalDays; }

ActivityHub hub{"Activity_KingSign_Main",
                {.menu = ActivityMenu::KingSign,
                 .title = "豪华签到",
                 .icon = HudIcon::kingSign,
                 .sound = Sound::close,
                 .standsAlone = true,
                 .corner = {{.caption = "签到积分", .tapped = tellPoints, .shines = [] { return !knowsPoints; }, .fades = true}},
                 .hides = [](int pageType) { return pageType == PageType::signInFinalDays && !inFinalDays(); },
                 .startsAt = [](int mainId) { return pageTypeOf(mainId) == PageType::signInFinalDays; },
                 .opened = warnOfEnd,
                 .secondsLeft = [] { return kingSignRecord->secondsLeft(); }}};
const Listening daysTold = kingSignChanged.listen([] { activitiesChanged(); });  // the last days have a tab of their own

}  // namespace
