/*
 * Shows the panel from which the hero enters an event or passes a gate. The EventKind supplies the
 * picture, the caption, the choice of buttons and the function that enters, while eventTexts()
 * supplies the words and rewards. The constructor fills in what stays the same while the panel is
 * open; update() then redoes the buttons and the note each second, since rounds and the server's
 * word on sweeping can change. One slot holds the page, which both functions at the end share.
 */
#include <algorithm>
#include <cmath>
#include <optional>

#include "base/globals.h"
#include "base/per_login.h"
#include "base/screen.h"
#include "base/server_clock.h"
#include "engine/flow.h"
#include "screens/events.h"
#include "screens/events/kinds.h"
#include "screens/kit/side_slide.h"
#include "screens/kit/slots.h"
#include "screens/shop.h"
#include "screens/world.h"
#include "state/contests.h"
#include "state/dragon_ridge.h"
#include "state/entrances.h"
#include "state/timed_events.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

constexpr Ink white{22, COLOR_RICH::White}, green{22, COLOR_RICH::Green};

std::string caption(std::string_view words) { return markup(26, COLOR_RICH::White, words); }

class EquipEnvoy : public Page {
 public:
  // The parameter is the number of the kind and hides the member of the same name, so the
  // constructor has to write this->kind for the EventKind.
  EquipEnvoy(int kind, SweepOffer given) : Page("重装使者2"), kind(eventKind(kind)), id(kind), given(given) {
    onTap("close", [this] { close(); });
    for (const Tag button : {Tag("enter"), Tag("second enter")})
      onTap(button, [this] {
        if (!this->kind.enter(id)) return;
        showNextMap();
        close();
      });
    onTap("sweep", [this] {
      if (this->kind.buttons == EventKind::wine) buyWine();
      else takeRewards();
    });
    onTap("elsewhere", [this] { slideOut(); });

    const EventTexts texts = eventTexts(kind);
    if (this->kind.title) picture("heading", std::string("res/UIEditor/Ostrel/") + this->kind.title);
    list("rules").write(texts.rules);
    write("times", texts.times);
    const Ref<Label> times = widget<Label>("times");  // an operator's text may have a line for each day
    // Only the height follows the text. fitRules() measures heights, so this has to come before
    // it.
    times->setSize({times->size().width, std::ceil(times->textSize().height)});
    if (kind == -805 || kind == -808) {
      hide({"heading"});
      show({"needs"});
    }
    showIf(!texts.times.empty(), "times heading");
    showIf(!texts.rewards.empty(), "rewards");
    g_InitItemCell(*this, {.slots = inRow("slot1", 5), .scale = 0.7f}, texts.rewards);
    fitRules();

    write("enter text", caption(this->kind.caption));
    write("second enter text", caption(this->kind.caption));
    write("sweep text", caption(this->kind.buttons == EventKind::wine ? "买    酒" : "扫    荡"));
    every(1, [this] { update(); });                             // rounds begin and end, and the day changes
    if (isGate(kind)) listen(mapChanged, [this] { close(); });  // the guard of the gate isn't on the new map
    update();

    slideInFromLeft(*widget("panel"));
  }

  // Wine has the pair of buttons at all times, a sweep only once it is known to be possible. Until
  // then the single button to enter stands there.
  void update() override {
    if (kind.buttons == EventKind::contest) return showRound();
    const bool both = kind.buttons == EventKind::wine || (kind.buttons == EventKind::sweep && offer().can.value_or(false));
    showIf(!both, "enter");
    for (const Tag button : {Tag("sweep"), Tag("second enter")}) showIf(both, button);
    if (kind.buttons == EventKind::sweep) {
      if (both) offerSweep();
      else write("note", "");
    }
  }

 private:
  // Returns what the caller has given, completed by what the server has told.
  SweepOffer offer() const {
    // The caller's values win and the server's only fill gaps: if left = 2 is given and can =
    // true, left = 0 is told, the result is can = true, left = 2.
    SweepOffer offer = given;
    const std::optional<SweepRecord> told = sweepOf(id);
    if (told && !offer.can) offer.can = told->can;
    if (told && !offer.left) offer.left = told->left;
    return offer;
  }

  // The rules get the room that the other parts leave, because they can be scrolled.
  void fitRules() const {
    // The extra gap makes up for the last part, which has none after it: a height of 400, a gap of
    // 10 and parts of 200 and 100 leave 410 - 210 - 110 = 90.
    constexpr float twoLines = 76;
    const Ref<Flow> about = widget<Flow>("about");
    float room = about->size().height + about->gap;
    for (const Held<Node>& part : about->children())
      if (part->visible()) room -= part->outerSize().height + about->gap;
    const NodeRef box = widget("rules box"), rules = widget("rules");
    // A negative room shrinks the box, but not below two lines: a box of 100 with a room of -50
    // loses only 24.
    room = std::max(room, twoLines - box->size().height);
    for (const NodeRef& node : {box, rules}) node->setSize({node->size().width, node->size().height + room});
    rules->setPosition(box->centre());
  }

  void slideOut() {
    hide({"elsewhere"});
    slideOutToLeft(*widget("panel"), [this] { close(); });
  }

  void offerSweep() {
    // These numbers only word the refusal; maySweep() decides. With day 5 required and 3 days
    // passed, the note asks for the VIP level and 2 more days.
    const int vip = globalValue(Global::vipToSweep), daysLeft = globalValue(Global::serverDayToSweep) - g_getOpenServerDays();
    const bool allowed = maySweep();
    grey("sweep", !allowed);
    if (allowed) return write("note", "");
    const std::string level = green("VIP" + std::to_string(vip));
    write("note", daysLeft > 0 ? level + white("且") + green(std::to_string(daysLeft) + "天") + white("后开启")
                               : level + white("开启扫荡"));
  }

  // The hero can only enter rounds of the martial contest for which he has signed up.
  void showRound() {
    // The button works to sign up before a round and to enter a running one after signing up. In
    // the two mixed cases it is grey.
    const bool signedUp = (*ActivityState)[id]._EnterTime == 1;
    const bool running = EventCalendar::activityIsActive(mydb_huodong_tbl[id]);
    write("enter text", running    ? caption("进入活动")
                        : signedUp ? markup(26, COLOR_RICH::Gray, "已报名")
                                   : caption(kind.caption));
    write("note", running && !signedUp ? markup(20, COLOR_RICH::Red, "本场武斗大会您没有报名") : "");
    grey("enter", signedUp != running);
  }

  void buyWine() { PushUI(UI_QuickPurchase(mydb_quickpurchase_tbl[globalValue(Global::wine)]["商品ID"])); }

  void takeRewards() {
    close();
    // An unknown number counts as one left, so only a known 0 stops the request here.
    if (offer().left.value_or(1) <= 0) return PushMsg("今日已通关，请明天再来");
    if (!ThreeVersusInfo->searches.empty()) return PushMsg("当前正在匹配跨服竞技，请取消匹配再进行扫荡");
    if (const std::optional<DayInsType> dungeon = Act_Day_Type(id)) send_msg_20_101(*dungeon, true);
    else send_msg_20_32(true);
  }

  // Can be a reference because eventKind() returns entries of static storage.
  const EventKind& kind;
  const int id;
  const SweepOffer given;
};

Slot<EquipEnvoy> page{[] { return PlayerPool.getHero() ? UI_EquipEnvoy(OA_Exp) : NodeRef(); }};

}  // namespace

NodeRef UI_EquipEnvoy(int kind, SweepOffer offer) {
  return kind == firstGate && !ridgeIsThere() ? NodeRef() : page.open(kind, offer);
}
void CloseUI_EquipEnvoy() { page.close(); }
