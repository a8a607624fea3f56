// Tiers of golden eggs. The player can smash one egg in each tier, and claims the prize of one tier.
#include "screens/luck/golden_eggs.h"

#include "base/screen.h"
#include "engine/change.h"
#include "screens/dialogs.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/lone_activity.h"
#include "screens/shop.h"
#include "state/golden_eggs.h"
#include "state/items.h"
#include "state/per_sign_in.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{20, White}, green{20, Green}, paleGold{20, PaleGold};

// The name in the colour of the item.
std::string nameOf(int item, int size = 20) { return markup(size, itemColour(item), itemName(item)); }

// Empty if nothing is known of the tier or if the item table lacks its prize. Everything that
// shows or claims a prize goes through this check.
std::optional<WonItem> prizeOf(int tier) {
  const auto known = goldenEggs->tiers.find(tier);
  if (known == goldenEggs->tiers.end() || !mydb_item_base_tbl.has(known->second.prize.itemid)) return {};
  return known->second.prize;
}

class PrizeCell : public Row<int> {
 public:
  PrizeCell() : Row("欢乐砸蛋1") {}
  void draw(const int& item) override {
    iconIn(widget("item"), 0.7f).setItemData(item);
    write("name", nameOf(item, 18));
  }
};

// What a row shows apart from the shared state. It holds the selection, so a change of it gives
// the rows new entries.
struct Tier {
  int number;
  bool selected;
};

// Reports taps through the two callbacks. They read entry() at the tap, so they name the tier that
// the row shows at that time.
class TierRow : public Row<Tier> {
 public:
  TierRow(std::function<void(int tier)> select, std::function<void(int tier, int place)> smash) : Row("欢乐砸蛋2") {
    onTap("ground", [this, select] { select(entry().number); });
    for (int place = 0; place < places; ++place) onTap(nth("egg", place), [this, smash, place] { smash(entry().number, place); });
  }

  void draw(const Tier& tier) override {
    const TableRow row = mydb_egg_tbl[tier.number];
    const auto known = goldenEggs->tiers.find(tier.number);
    const std::optional<WonItem> prize = prizeOf(tier.number);
    // The number of the smashed egg from 1, or 0 for none. known may be dereferenced here because
    // prizeOf() has found the same entry. A value of 3 opens the egg at place 2.
    const int smashed = prize ? known->second.smashed : 0;
    const bool canSmash = tier.number == goldenEggs->current && !smashed;  // the last tier stays current even when smashed
    widget<Image>("ground")->wear(tier.selected ? "row.on" : "row.off");
    // The tier stands twice in the name: tier 3 has "di33ceng.png".
    picture("label", "res/UIEditor/Ostrel/zadan/di" + row.key() + row.key() + "ceng.png");
    write("cost", paleGold(row["消耗个数"]));
    for (int place = 0; place < places; ++place) {
      // A row has six stands, and those beyond the tier's number of eggs are hidden.
      showIf(place < row["总蛋数"], nth("stand", place));
      const bool open = place + 1 == smashed;
      showIf(!open, nth("egg", place));
      enable({nth("egg", place)}, canSmash);  // a tap on an egg of another tier chooses that tier
      (canSmash || open ? FUN_Shader_Close : FUN_Shader_HD)(widget(nth("stand", place)));
      showIf(open, nth("mark", place));
      if (!open) continue;
      // prize holds a value here: an open egg means that smashed is at least 1, which needs a
      // prize.
      iconIn(widget(nth("mark", place)), 0.7f).setItemData(prize->itemid, prize->itemcount);
      write(nth("mark name0", place), nameOf(prize->itemid, 16));
    }
    showIf(prize.has_value(), "prize");
    if (prize) iconIn(widget("prize")).setItemData(prize->itemid, prize->itemcount);
    write("prize name", prize ? nameOf(prize->itemid) : "");
  }

 private:
  static constexpr int places = 6;
};

PerSignIn<bool> claimAtOnce;

// Two tiers matter here: selected is the one whose prizes are shown and can be claimed, and
// current the one that the page last scrolled by. After smash(), news is held back until the
// request ends. If the smashing window is open by then, it shows the result when it closes,
// through showSmashed(); otherwise showTold() does so at once.
class LotteryEgg : public LoneActivity {
 public:
  LotteryEgg()
      : LoneActivity("欢乐砸蛋",
                     {.pageType = PageType::goldenEggs, .closing = "close", .sound = Sound::none, .timeLeft = "time left"}) {
    onTap("rules", [] {
      const std::string hammer = itemName(mydb_egg_tbl[1]["消耗道具"]);
      PushUI(
          UI_CommonTipBox5(markup(20, BGold,
                                  "1. 砸蛋需要消耗" + hammer + "，" + hammer +
                                      "可以在商城购买获得\n"
                                      "2. 每层所需要的" +
                                      hammer + "数量都不相同，越往上的金蛋需要消耗的" + hammer +
                                      "越多，获得的物品就越丰厚\n"
                                      "3. 砸到顶层时，领取奖励后，会重置到第一层\n"
                                      "4. 所有砸出的物品中，只能选择其中的一个领取，所以大家看到心仪的奖励，千万不要犹豫哦\n")));
    });
    onTap("claim", [this] { claim(); });
    // While an answer is awaited, this news would reveal the prize before the egg is seen
    // breaking.
    listen(goldenEggsTold, [this] {
      if (!waiting.running()) showTold();
    });
    listen(itemsChanged, [this] { showHammers(); });
    select(goldenEggs->current);
    showHammers();
    after(0.2, [this] { scroll(); });
  }

  void draw(const ActivityDetailRecord&) override {}

  // Shows what has come out of an egg once the player has seen it being smashed.
  void showSmashed() {
    select(goldenEggs->current);
    // Set before scroll(), which reads it.
    current = goldenEggs->current;
    scroll();
  }

  void scroll() const {
    // No tier is current, so there is nothing to scroll to.
    if (current < 1) return;
    // Scrolls so that the tier below the current one is at the lower edge, and the next tiers are in view above it.
    const Ref<List> tiers = widget<List>("tiers");
    // The content has one gap fewer than it has rows, so one is added before dividing. Ten rows of
    // 95 with gaps of 5 are 995 high, and (995 + 5) / 10 gives a pitch of 100.
    const float pitch = (tiers->content().size().height + gap) / static_cast<float>(tiers->count());
    constexpr float seconds = 5;
    // With that pitch, tier 2 gives an offset of 0 and tier 5 one of -300, which moves the three
    // lowest tiers out of view and leaves tier 4 at the edge.
    tiers->setOffset(pitch * static_cast<float>(2 - current), seconds);
    if (current == 1) PushMsg("新的一轮欢乐砸蛋活动开始");
  }

 private:
  // Scrolls only if no tier was current before or the tier has gone down, as from 7 to 1. Moving
  // up by smashing is left to showSmashed().
  void showTold() {
    select(goldenEggs->current);
    const int before = std::exchange(current, goldenEggs->current);
    if (!before || current < before) scroll();  // a new round begins
  }

  // Redraws everything that depends on the chosen tier, and also serves as the refresh when the
  // state has changed. The prize list jumps to its start only for another tier, so a mere refresh
  // leaves the player's place in it.
  void select(int tier) {
    if (changeTo(selected, tier)) list("prizes")->toStart();
    std::vector<Tier> rows;
    // From the highest number down, so tier 1 is at the bottom, as scroll() expects.
    for (int number = static_cast<int>(mydb_egg_tbl.size()); number >= 1; --number) rows.push_back({number, number == tier});
    list("tiers").renew<TierRow>(std::move(rows), {.gap = gap}, std::function([this](int tier) { select(tier); }),
                                 std::function([this](int tier, int place) { smash(tier, place); }));
    std::vector<int> prizes;
    const Cell shown = mydb_egg_tbl[tier]["展示列"];
    // Items that the item table doesn't know are left out.
    for (const Cell item : Split(shown, "|"))
      if (mydb_item_base_tbl.has(int(item))) prizes.push_back(item);
    list("prizes").renew<PrizeCell>(std::move(prizes), {.gap = 5});
    // The picture of tier 2 has a different ending from the others. Tier 0 means that none is
    // selected, and the picture stays as it is.
    if (tier) picture("tier", "res/UIEditor/Ostrel/zadan/di" + std::to_string(tier) + (tier == 2 ? "cheng.png" : "ceng.png"));
    showIf(prizeOf(tier).has_value(), "claim");
  }

  void showHammers() const {
    const int hammer = mydb_egg_tbl[1]["消耗道具"];
    write("hammers", paleGold("已拥有：") + "</Tres/UIEditor/Ostrel/zadan/xiaochui.png,0,-5,T/>" +
                         paleGold(PackageInfo.getBagItemNumNotInBaiTanWithoutTimeOut(hammer)));
  }

  // Sends the tier and the place, from 0, if the player has enough hammers for this tier.
  // Otherwise it offers the way to the shop and sends nothing.
  void smash(int tier, int place) {
    if (waiting.running()) return;  // until the answer for the last egg
    const TableRow row = mydb_egg_tbl[tier];
    const int hammer = row["消耗道具"];
    if (PackageInfo.getBagItemNumNotInBaiTanWithoutTimeOut(hammer) < row["消耗个数"])
      return PushUI(
          UI_CommonTipBox(nameOf(hammer) + white("不足，是否前往商城购买？"),
                          {.onOk = whileOpen([this, hammer] { leave(UI_shopMain(mall, hammer)); }), .align = Align::centre}));
    const Sent sent = send_msg_2_124(tier, place);
    waiting = awaitAnswer(sent);
    // Relies on the smashing window being open by the time the request ends. If it isn't, as after
    // a failure, nothing else would show the held back news.
    sent.whenEnded(whileOpen([this](bool) {
      if (!isEggBeingSmashed()) showTold();
    }));
  }

  void claim() const {
    if (waiting.running()) return;  // the player may prefer the prize of the egg that he has just smashed
    // The tier is copied when the question is asked, so the claim is for the one named in the text
    // even if selected changes meanwhile.
    askUnless(
        claimAtOnce,
        white("是否领取") + green("第" + std::to_string(selected) + "层") + white("奖励?\n（一旦领取其他层奖励将无法领取）"),
        [tier = selected] { send_msg_2_126(tier); });
  }

  static constexpr float gap = 5;
  int selected = 0, current = goldenEggs->current;
  Timer waiting;
};

Slot<LotteryEgg> page;
const ActivityOpener opener{ActivityMenu::LotteryEgg, [] { return page.open(); }};

}  // namespace

// Does nothing if the page has been closed in the meantime.
void g_UpdateLotteryEgg_Scroll() {
  if (page) page->showSmashed();
}
