/*
 * Ties a page to one running activity, found once when the page is constructed. The constructor
 * sets up the listeners and then sends the first request; each answer for this activity ends the
 * waiting and goes to take(). A new day, a restart of the activity or a change in the hero's means
 * leads to another request.
 */
#include "screens/kit/lone_activity.h"

#include <algorithm>

#include "base/new_day.h"
#include "base/request_end.h"
#include "base/screen.h"
#include "engine/stage.h"
#include "screens/kit/activity_rows.h"

int runningActivity(int pageType, std::optional<ActivityMenu> menu) {
  // Takes the first match in the order of `running`. Page type 0 and an empty menu each match
  // everything.
  const auto found = std::ranges::find_if(ActivityInfo->running, [&](const auto& activity) {
    const int mainId = activity.first;
    return activity.second.isopen && (!pageType || pageTypeOf(mainId) == pageType) && (!menu || menuOf(mainId) == *menu);
  });
  return found == ActivityInfo->running.end() ? 0 : found->first;
}

LoneActivity::LoneActivity(std::string_view layout, const Form& form)
    : ActivityPage(layout), mainId(runningActivity(form.pageType, form.menu)) {
  onTap(form.closing, form.sound, [this] { close(); });
  if (form.news) showNews(*this, form.news, mainId);
  // The close button is already wired, so the page can be closed even without an activity.
  if (!mainId) return;
  const auto tellTime = [this, form] {
    if (form.timeLeft && record().subid) write(form.timeLeft, timeLeftOf(record(), form.caption));
  };
  listen(activityDetailTold, [this, tellTime](int told) {
    if (told != mainId) return;
    answered(*ActivityInfo->detail(told));
    tellTime();
  });
  const auto askActivity = [this] { send_msg_28_59(menuOf(mainId), mainId); };
  const auto ask = [askActivity, own = form.ask] {
    if (own) own();
    askActivity();  // last, since the screen waits for the latest request
  };
  listen(activitiesChanged, [this, form, ask, ran = true]() mutable {
    const auto known = ActivityInfo->running.find(mainId);
    const bool runs = known != ActivityInfo->running.end() && known->second.isopen;
    // `ran` holds the state at the previous news. An activity that stops and runs again gives
    // false, then true, and is asked about anew. While it is stopped, the page closes only if
    // another matching activity runs.
    const bool beginsAnew = !std::exchange(ran, runs) && runs;
    if (beginsAnew) ask();
    else if (!runs && runningActivity(form.pageType, form.menu)) close();  // a new edition has other goods and prices
  });
  if (form.follows) means.emplace(*form.follows);
  listen(dayBegan, ask);
  every(1, [this, tellTime, askActivity] {
    tellTime();
    if (means && means->changed()) askActivity();
  });
  waiting.ask(ask);
}

void LoneActivity::answered(const ActivityDetailRecord& told) {
  waiting.end();
  take(told);
}

void LoneActivity::showKnown() {
  if (const ActivityDetailRecord* known = ActivityInfo->detail(mainId)) answered(*known);
}

void LoneActivity::update() {
  // Without a record there is nothing to draw yet.
  if (record().subid) ActivityPage::update();
}

void LoneActivity::leave(NodeRef screen) {
  if (!screen) return;
  PushUI(screen);
  close();
}

TableRow valuesOf(int mainId) {
  const std::vector<TableRow>& entries = entriesOf(mainId);
  return entries.empty() ? TableRow() : entries[0];
}

Timer awaitAnswer(const Sent& sent) {
  handled()->setWaiting(false);  // the button stays tappable, since the page itself explains why a second tap does nothing
  // Shared by the request and the timer, since either may outlive the other. Every outcome clears
  // it, and the timer ends at its next frame.
  const auto waits = std::make_shared<bool>(true);
  sent.whenEnded([waits](bool) { *waits = false; });
  return every(everyFrame, [waits] { return *waits; });
}

ActivityIcon::ActivityIcon(ActivityMenu menu, HudIcon::Icon icon, std::function<NodeRef()> open)
    : dot(icon, [menu] { return ActivityInfo->hasDot(menu); }, activitiesChanged) {
  ActivityOpener(menu, std::move(open));
}
