#include "screens/kit/map_panel.h"

#include <algorithm>
#include <cmath>

#include "base/request_end.h"
#include "base/screen.h"
#include "engine/change.h"
#include "engine/sight.h"
#include "engine/stage.h"
#include "screens/dialogs.h"
#include "screens/hud.h"
#include "state/dungeons.h"
#include "state/fighting.h"
#include "state/known_maps.h"
#include "state/quests.h"
#include "state/session.h"
#include "state/travel.h"
#include "world/map.h"
#include "world/world.h"

namespace {

int open = 0;
constexpr double soon = 3;      // most seconds between a map and the record that belongs to it
double askedToLeaveAt = -soon;  // run time

// None of these places is in the main city. A record that arrives there belongs to a place that the hero has left.
bool isInMainCity() { return Map_GetNowMapData().MapID == maps::mainCity; }

}  // namespace

MapPanel::MapPanel(MapPanelForm given) : Page(given.layout), form(std::move(given)) {
  if (open++ == 0) g_setVisiableMissionBox(false, true);  // hides the quests, but not the icons of letters and friends
  MissionInfo->isBusy = true;
  if (form.leave) onTap(form.leave, [this] { leave(); });
  if (form.fold) onTap(form.fold, [this] { slide(); });
  for (std::size_t i = 0; i < form.tabs.size(); ++i)
    onTap(form.tabs[i].button, [this, i] {
      if (i == chosenTab && form.tabs[i].again) return form.tabs[i].again();
      turnElsewhere();
      choose(i);
      restsAfterTap(*widget(form.tabs[i].button));  // another tap on the chosen tab does something else
    });
  if (!form.tabs.empty()) choose(0);
  if (form.fights) enterBattleground(form.againstPlayers);
}

void MapPanel::closed() {
  if (form.fights) leaveBattleground();
  if (--open > 0) return;
  g_setVisiableMissionBox(true);
  MissionInfo->isBusy = false;
  if (!roadAhead()) MissionInfo->RefreshAutoMission();
}

void MapPanel::offerToLeave() const {
  PushMsg("挑战成功，可以退出副本了");
  widget(form.leave)->setLook(Look::glow);
}

void MapPanel::leave() {
  const auto leaves = [act = form.onLeave ? form.onLeave : send_msg_7_35] {
    askedToLeaveAt = runTime();
    act();
  };
  if (form.question.empty()) return leaves();
  PushUI(UI_CommonTipBox(markup(20, COLOR_RICH::White, form.question), {.onOk = leaves, .align = Align::centre}));
}

// Slides the panel off the screen or back. Since movements add up, this also works while it is still sliding.
void MapPanel::slide() {
  const NodeRef panel = widget(form.folds);
  if (way == 0) way = panel->position().x + panel->size().width * (1 - panel->anchor().x) + coveredEnd;
  folded = !folded;
  panel->run(moveBy(form.foldSeconds, {folded ? -way : way, 0}).ease(Ease::exponentialOut));
  widget<Image>(form.fold)->wear(folded ? "hud.fold.back" : "hud.fold.out");
  restsAfterTap(*widget(form.fold));
}

void MapPanel::choose(std::size_t chosen) {
  chosenTab = chosen;
  for (std::size_t i = 0; i < form.tabs.size(); ++i) {
    const Ref<Image> tab = widget<Image>(form.tabs[i].button);
    tab->wear(i == chosen ? "tab.on" : "tab.off");
    for (const Held<Node>& caption : tab->children()) caption->setTint(i == chosen ? rgbOf(COLOR_RICH::PaleGold) : Colour());
    showIf(i == chosen, form.tabs[i].content);
  }
}

void MapPanel::showTime(Tag text, double seconds, std::function<std::string(double)> words, std::function<void()> atEnd) {
  const auto show = [this, text, words = std::move(words)](double left) { write(text, words(std::max(left, 0.))); };
  show(seconds);
  clocks[text] = ::every(1, [=, atEnd = std::move(atEnd), end = runTime() + seconds] {
    const double left = std::round(end - runTime());
    show(left);
    if (left <= 0 && atEnd) atEnd();
    return left > 0;
  });
}

void MapPanel::announceWaves(const std::function<void(int)>& tell) {
  listen(waveCountsDown, tell);
  if (const double left = waveNews->comesAt - runTime(); left > 0) tell(static_cast<int>(std::ceil(left)));
}

std::string MapPanel::timeLeft(double seconds) {
  return markup(20, COLOR_RICH::White, "剩余时间：") + markup(20, COLOR_RICH::Green, formatTime(seconds));
}

PanelPlace::PanelPlace(SlotBase& panel, Where where, std::function<NodeRef()> open)
    : panel(panel), where(std::move(where)), open(std::move(open)) {
  listening.push_back(mapChanged.listen([this] { mapChanges(); }));
  listening.push_back(worldEntered.listen([this] {
    *arrival = after(0, [this] {
      stay->inWorld = true;
      settle(stay->place);
    });
  }));
}

void PanelPlace::ask() {
  int now = where();
  if (byRecord) {
    if (now == 0) stay->left = 0;
    const bool isLate = now == stay->left && runTime() - stay->leftAt < soon;
    // The server repeats the record while the hero is inside. Only the first one may announce another map.
    if (changeTo(stay->told, now) || !(stay->place || isLate)) stay->toldAt = runTime();
    if (isLate || isInMainCity()) now = 0;
  }
  if (now != stay->place) settle(now);
}

void PanelPlace::mapChanges() {
  int now = where();
  if (byRecord && (now || stay->place) && !goesOn()) {
    const int left = stay->place;
    forget();
    stay->left = left;
    stay->leftAt = runTime();
    stay->told = now = 0;
  } else {
    stay->left = 0;  // the hero may have come back: what the server told about his last stay belongs to the map before
  }
  stay->cameAt = mapToldAt;
  if (now || stay->place) settle(now);
}

// Whether the record belongs to the new map. Then it arrived just before that map, and not together with the previous one.
bool PanelPlace::goesOn() const {
  const bool hasLeft = stay->cameAt && askedToLeaveAt > *stay->cameAt && mapToldAt - askedToLeaveAt < soon;
  if (!stay->told || isInMainCity() || hasLeft) return false;
  const double before = mapToldAt - stay->toldAt;
  return !stay->cameAt || (before < soon && before < stay->toldAt - *stay->cameAt);
}

void PanelPlace::settle(int place) {
  stay->place = place;
  panel.close();
  if (!place || !stay->inWorld) return;
  // Added to the HUD, since PushUI() would show it above the screens.
  if (const NodeRef root = open(); root && !root->parent()) G_HudLayer().add(Held<Node>(root.get()));
}
