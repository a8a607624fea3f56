/*
 * Shows the battle pass: a row of levels with rewards on two tracks, the points towards the next
 * level, and a second window that sells the advanced track. All of them read the shared
 * DragonWarfareInfo and draw themselves again when battlePassChanged fires or the activity is
 * updated. Claiming is a chain: one request is sent after a short delay, its answer starts the
 * next, and the chain ends when no reward waits or the same one still waits after its answer.
 * Timers watch for the end of the pass, after which the advanced track is no longer offered.
 */
#include "state/battle_pass.h"

#include <algorithm>

#include "base/effects.h"
#include "base/request_end.h"
#include "base/screen.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/lone_activity.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/scroll_arrows.h"
#include "screens/kit/slots.h"
#include "state/shop.h"

namespace {

// The order in which a row fills its slots: the elite track has slots 1 and 2, the king track 3
// and 4.
constexpr PassTrack tracks[] = {PassTrack::elite, PassTrack::king};

// The table has one row for each level, numbered from 1 without gaps, so its size is also the
// highest level.
int topLevel() { return static_cast<int>(mydb_shenlong_tbl.size()); }

// The window with the rewards of the advanced pass, and the button to buy it.
class DragonWarfare_up : public Page {
 public:
  DragonWarfare_up() : Page("神龙战令2") {
    // Texts and previews that concern the whole pass are read from the row of level 1.
    const TableRow row = mydb_shenlong_tbl[1];
    g_InitItemCell(*this, {.slots = inRow("slot1", 2)}, readRewards(row["进阶奖励"]));
    g_InitItemCell(*this, {.slots = inRow("slot3", 3)}, readRewards(row["高级奖励预览"]));
    onTap("close", [this] { close(); });
    onTap("buy", [] {
      constexpr int payId = 5, passKind = 6;
      doPaySDK(payId, passKind, [] { return DragonWarfareInfo->has(PassTrack::king); });
    });
    // Once the advanced track is held, there is nothing left to sell here, however the purchase
    // was completed.
    listen(battlePassChanged, [this] {
      if (DragonWarfareInfo->has(PassTrack::king)) close();
    });
    // The pass can end while the window is open. Checking each second closes it then, so that the
    // track isn't sold too late.
    every(1, [this] {
      if (battlePassIsOver(runningActivity(0, ActivityMenu::DragonWarfare))) close();
    });
  }
};

Slot<DragonWarfare_up> advanced;

// One level with the rewards of both tracks.
class LevelCell : public Row<int> {
 public:
  LevelCell() : Row("神龙战令1") {
    for (int slot = 1; slot <= 4; ++slot) {
      const Held<Node> glow = load_Ani2D("Effect_Action/45061", -1);
      glow->setPosition(widget(nth("slot", slot))->centre());
      // The effect is scaled by the slot's width, with 80 as the width at which it keeps its own
      // size. A slot 60 wide gives a scale of 0.75.
      glow->setScale(widget(nth("slot", slot))->size().width / 80);
      widget(nth("light", slot))->add(glow);
    }
  }

  void draw(const int& level) override {
    write("level", markup(20, COLOR_RICH::Yellow, std::to_string(level) + "级"), Align::centre);
    const TableRow row = mydb_shenlong_tbl[level];
    for (const PassTrack track : tracks) {
      const int first = track == PassTrack::elite ? 1 : 3;
      std::vector<Reward> rewards = readRewards(row[track == PassTrack::elite ? "普通奖励" : "高级奖励"]);
      // Entries without an item are dropped first, so that the real rewards move up and leave no
      // hole in the two slots.
      std::erase_if(rewards, [](const Reward& reward) { return !reward.itemId; });
      g_InitItemCell(*this, {.slots = inRow(nth("slot", first), 2), .scale = 0.8f}, rewards);
      const bool waits = DragonWarfareInfo->waits(level, track);
      const bool had = DragonWarfareInfo->had[static_cast<int>(track)].contains(level);
      // A reward is locked for either of two reasons: the player lacks the track, or hasn't
      // reached the level yet.
      const bool locked = !DragonWarfareInfo->has(track) || level > DragonWarfareInfo->curlevel;
      for (int slot = first; slot < first + 2; ++slot) {
        CItemIcon& icon = iconIn(widget(nth("slot", slot)), 0.8f);
        // Grey means already claimed or on a track not held. A level that just hasn't been reached
        // keeps its colours and only shows the lock.
        icon.setLook(had || !DragonWarfareInfo->has(track) ? Look::grey : Look::plain);
        showIf(waits, nth("light", slot));
        showIf(had && !locked, nth("claimed", slot));
        showIf(locked, nth("lock", slot));
      }
    }
  }
};

PerLogin<Timer> nextClaim;  // outlives the page, so that a claim is sent even if the player closes it

class DragonWarfare_Main : public LoneActivity {
 public:
  DragonWarfare_Main()
      : LoneActivity("神龙战令", {.menu = ActivityMenu::DragonWarfare, .closing = Tag("close"), .sound = Sound::none}) {
    onTap("advance", [this] { leave(advanced.open()); });
    // Each tap starts a new run. Forgetting the last answered claim lets a reward that stopped the
    // previous run be tried again.
    onTap("claim all", [this] {
      claimedAny = false;
      answered = {};
      claimNext();
    });
    list("rules").write(mydb_shenlong_tbl[1]["规则说明"]);
    list("levels")->showBar(false);
    showScrollArrows(*this, "levels");
    listen(battlePassChanged, [this] { showPass(); });
    every(1, [this] { tellTime(); });
    tellTime();
    showPass();
  }

  void update() override { showPass(); }
  void draw(const ActivityDetailRecord&) override { tellTime(); }

 private:
  // Offers the advanced pass, or says in the same place that recharges give no more points.
  void offerAdvance() const {
    const bool over = battlePassIsOver(mainId);
    showIf(over, "over");
    showIf(!over && !DragonWarfareInfo->has(PassTrack::king), "advance");
  }

  void tellTime() {
    offerAdvance();
    // This changes the shared state and not just the page, so other code that reads isOpen sees it
    // too.
    if (battlePassIsOver(mainId)) DragonWarfareInfo->isOpen = false;  // missions no longer show points as a reward
    constexpr double lastDay = 24 * 60 * 60;                          // on the last day, rewards can only be claimed
    // The countdown aims at the start of the last day, not at the end of the activity. With 90000
    // seconds left, it shows 3600.
    const double left = record().secondsLeft() - lastDay;
    if (left > 0)
      write("time",
            markup(20, COLOR_RICH::PaleGold, "活动剩余时间：") + markup(20, COLOR_RICH::Green, g_GetActivitFormatTime(left)),
            Align::right);
  }

  void showPass() {
    const int top = topLevel(), now = DragonWarfareInfo->curlevel;
    // At the top level there is no next row, so the index is held at the last one.
    const double needed = mydb_shenlong_tbl[std::min(now + 1, top)]["升级点数"].number();
    const bool full = now >= top;
    write("level", std::to_string(now));
    write("points", full ? "已满级" : "战令点: " + std::to_string(DragonWarfareInfo->curpoint) + "/" + numberText(needed));
    const Ref<Image> fill = widget<Image>("progress fill");
    // A full pass shows a full bar. So does a level that needs no points, which also avoids
    // dividing by zero. Otherwise 30 of 120 points fill a quarter, and surplus points can't push
    // the bar past its end.
    const double share = full || needed <= 0 ? 1 : std::clamp(DragonWarfareInfo->curpoint / needed, 0., 1.);
    fill->showLeft(fill->size().width * static_cast<float>(share));
    offerAdvance();
    const int waiting = DragonWarfareInfo->firstWaiting();
    showIf(waiting > 0, "dot");
    std::vector<int> all(top);
    for (int i = 0; i < top; ++i) all[i] = i + 1;
    constexpr float gap = 8;
    list("levels").renew<LevelCell>(all, {.gap = gap});
    // The list moves to the first level with a waiting reward, or else to the level the player is
    // working towards. Levels up to 4 need no scrolling.
    const int next = waiting ? waiting : now + 1;
    if (next <= 4) return;
    // Content of n cells has only n - 1 gaps, so one gap is added before dividing. Ten cells of 92
    // with gaps of 8 are 992 wide, which gives a pitch of 100. Level 7 then needs an offset of
    // -600.
    const float pitch = (list("levels")->content().size().width + gap) / static_cast<float>(top);
    list("levels")->setOffset(-pitch * static_cast<float>(next - 1), 0.3f);  // scrolls it to the left edge
  }

  // Claims one reward after the other. It stops when a reward still waits after its claim has been answered.
  void claimNext() {
    // Gives 0 if nothing waits. A level can wait on both tracks; elite goes first, and the king
    // reward follows in the next round, when only that one is left.
    const int level = DragonWarfareInfo->firstWaiting();
    const Claim next{level, DragonWarfareInfo->waits(level, PassTrack::elite) ? PassTrack::elite : PassTrack::king};
    // If the claim just answered comes up again, it had no effect, for example because the server
    // refused it. Sending it again would go on without end.
    const bool goesOn = level && next != answered;
    grey("claim all", goesOn);
    // The message is only for a tap that found nothing to claim. After at least one claim, the run
    // ends silently.
    if (!goesOn) return claimedAny ? void() : PushMsg("没有可以领取的奖励");
    claimedAny = true;
    // The timer may outlive the page, but this part uses its members, so it is bound to the page
    // being open. The claim is sent either way; only the chain stops.
    const auto ended = whileOpen([this, next](bool wasAnswered) {
      // Without an answer, the run ends and the button is usable again. `answered` stays as it
      // was.
      if (!wasAnswered) return grey("claim all", false);
      answered = next;
      claimNext();
    });
    *nextClaim = ::after(0.15, [next, ended] { send_msg_28_131(next.first, next.second).whenEnded(ended); });
  }

  using Claim = std::pair<int, PassTrack>;  // a level and a track
  Claim answered;                           // the last claim that the server has answered
  bool claimedAny = false;
};

Slot<DragonWarfare_Main> page;
const ActivityIcon icon{ActivityMenu::DragonWarfare, HudIcon::battlePass, [] { return page.open(); }};

}  // namespace
