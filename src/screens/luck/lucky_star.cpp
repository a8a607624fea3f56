// Lucky star: the player turns over eight cards. Every evening, three lucky players are drawn.
#include <algorithm>

#include "base/random.h"
#include "base/record.h"
#include "base/screen.h"
#include "base/server_clock.h"
#include "base/settings.h"
#include "engine/flow.h"
#include "engine/http.h"
#include "screens/dialogs.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/lone_activity.h"
#include "screens/kit/part.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/slots.h"
#include "screens/kit/suspense.h"
#include "state/items.h"
#include "state/lucky_star.h"
#include "state/per_sign_in.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{20, White}, green{20, Green}, paleGold{20, PaleGold};
using Card = LuckyStarRecord::Card;
using Deal = LuckyStarRecord::Deal;

// PushMsg() takes this number in place of a text. It is pushed when the flips left don't suffice.
constexpr int noFlips = 1005001;

// Two flags, so that the question about a single card and the one about all cards are kept apart.
PerSignIn<bool> oneAtOnce, allAtOnce;

// The page keeps its own copy of the deal in `table`, and told() compares it with luckyStar->info
// at each luckyStarTold. The result decides whether the cards are laid out, shuffled or turned
// singly. Until the first deal is told, `table` is empty and the cards can't be flipped.
class Activity_LuckyStar : public LoneActivity {
 public:
  Activity_LuckyStar()
      : LoneActivity("幸运之星", {.pageType = PageType::luckyStar, .closing = "close", .news = "news", .ask = send_msg_2_159}) {
    for (int place = 0; place < std::ssize(luckyStar->info); ++place) {
      const Widgets& card = *cards.emplace_back(std::make_unique<Widgets>("幸运之星牌"));
      card.onTap("face", [this, place] { tapped(place); });
      card.root().setAnchorInPlace({0.5f, 0.5f});  // cards turn around their middle
      addPart(widget("cards"), card);
      showFace(place, false);
    }
    onTap("claim", send_msg_2_160);
    onTap("flip all", [this] { flipAll(); });
    listen(luckyStarTold, [this] { told(); });
    listen(luckyCardTurned, [this](int place) {
      if (table) turn(place, (*table)[place]);
    });
    // `drawn` keeps the state of the tick before, so the condition holds on a single tick, the one
    // on which the draw goes from running to ended. Without it, the winners would be asked for
    // twice a second.
    every(0.5, [this, drawn = isDrawing()]() mutable {
      tellTime();
      if (std::exchange(drawn, isDrawing()) && !isDrawing()) askForWinners();  // the draw has just ended
    });
    // Puts the placeholders in place until the answer to the request comes.
    showWinners({});
    askForWinners();
  }

  void draw(const ActivityDetailRecord& record) override {
    list("rules").write(white(record.row()["活动内容描述|text1"]));
    const Cell prize = valuesOf(record.subid)["文字1|text1"];
    g_InitItemCell(*this, {.slots = inRow("reward1", 4), .scale = 0.8f}, prize ? readRewards(prize, ":") : std::vector<Reward>());
    tellTime();
  }

 private:
  // --- The cards

  void showFace(int place, bool up) const {
    // Picture 1 is the front and picture 2 the back. Name and item lie on top of the picture, so
    // they must be hidden while the card is face down.
    const Widgets& card = *cards[place];
    card.picture("face", std::string("res/UIEditor/Ostrel/luckystar/luckstar") + (up ? "1.png" : "2.png"));
    card.show({"name", "item"}, up);
  }
  void showPrize(int place, const Card& prize) const {
    iconIn(cards[place]->widget("item")).setItemData(prize.itemid, prize.count);
    cards[place]->write("name", markup(18, itemColour(prize.itemid), itemName(prize.itemid)));
  }
  // A place that no card has, such as -1, takes the highlight from all cards.
  void choose(int place) const {
    for (int other = 0; other < std::ssize(cards); ++other) cards[other]->showIf(other == place, "highlight");
  }

  // There are four cases. A deal with turned cards is laid out without a show if the page is still
  // dealing or shows another deal. The first deal with no card turned is shuffled. A later state
  // of the shown deal turns the new cards. A fresh deal waits until the old one has been seen, and
  // is then shuffled.
  void told() {
    const Deal& now = luckyStar->info;
    const bool begun = std::ranges::any_of(now, &Card::turned);
    choose(-1);
    // isDealing() is true as long as there is no table, so `*table` is read only if it exists.
    if (begun && (isDealing() || !isLater(now, *table))) {
      layOut();
    } else if (!table) {
      shuffle();
    } else if (isLater(now, *table)) {
      // turn() returns at once for cards that are already turned, so only the new ones move.
      for (int place = 0; place < std::ssize(now); ++place)
        if (now[place].turned) turn(place, now[place]);
      // Takes over the places of the cards that are still face down, which isLater() allows to
      // differ.
      table = now;
    } else if (!dealing.running()) {
      // A turn takes one second. If the last card starts to turn as the new deal arrives, its
      // prize stays in view for about 2.5 seconds more. While this timer runs, further news of the
      // fresh deal changes nothing here, since shuffle() reads luckyStar->info only when it
      // starts.
      constexpr double untilSeen = 3.5;  // seconds until the last card of the old deal has turned and the player has seen it
      dealing = ::after(untilSeen, [this] {
        PushMsg("重新洗牌");
        shuffle();
      });
    }
    showCounts();
  }

  // Whether `now` is the same deal as `before`, perhaps with more cards turned. The places of cards that are face down don't
  // count, since only the server knows them.
  static bool isLater(const Deal& now, const Deal& before) {
    // A card that was turned must still be turned and have the same prize in the same place;
    // otherwise this is another deal.
    for (int place = 0; place < std::ssize(now); ++place)
      if (before[place].turned && now[place] != before[place]) return false;
    // Leaves out `turned`, which may change within one deal.
    const auto prize = [](const Card& card) { return std::pair(card.itemid, card.count); };
    // Compares the prizes with their numbers but without their order. Prizes A, A, B match B, A,
    // A, but not A, B, B.
    return std::ranges::is_permutation(now, before, {}, prize, prize);
  }

  void gather() {  // puts all cards in their places and ends their movements
    // A stopped movement can leave a card at no width or halfway to the middle, so both scale and
    // place are restored.
    for (const auto& card : cards) {
      card->root().stopActions();
      card->root().setScale(1);
    }
    widget<Flow>("cards")->arrange();
  }
  // Both timers must stop: a waiting shuffle would otherwise replace this layout, and isDealing()
  // would go on refusing taps.
  void layOut() {
    dealing.stop();
    shuffling.stop();
    table = luckyStar->info;
    gather();
    for (int place = 0; place < std::ssize(*table); ++place) {
      showPrize(place, (*table)[place]);
      showFace(place, (*table)[place].turned);
    }
  }

  // Shows the prizes of the new deal in a random order, and then shuffles the cards face down.
  void shuffle() {
    table = luckyStar->info;
    // Only this copy is mixed. `table` keeps the server's order, which isLater() needs for its
    // next comparison.
    Deal mixed = *table;
    std::ranges::shuffle(mixed, dice());
    const Vec2 middle = widget("cards")->centre();
    // Must come before the loop, since each card's position there becomes the place to which it
    // returns. Read during a movement, it would be a point on the way.
    gather();
    for (int place = 0; place < std::ssize(cards); ++place) {
      showPrize(place, mixed[place]);
      showFace(place, true);
      Node& card = cards[place]->root();
      // The picture is changed at the moment when the card has no width, so the player sees it
      // turn over. Then all cards meet in the middle and go back to their places.
      card.run(sequence({wait(1.5f), scaleTo(0.5f, 0, 1), call([this, place] { showFace(place, false); }), scaleTo(0.5f, 1, 1),
                         moveTo(0.5f, middle), wait(0.3f), moveTo(0.5f, card.position())}));
    }
    // The sum of the steps above: 1.5 + 0.5 + 0.5 + 0.5 + 0.3 + 0.5 seconds. Change both together,
    // or taps are allowed too early or too late.
    constexpr double lasts = 3.8;
    shuffling = ::after(lasts, [] {});
  }
  bool isDealing() const { return !table || dealing.running() || shuffling.running(); }

  void turn(int place, const Card& card) {
    if (std::exchange((*table)[place], {card.itemid, card.count, true}).turned) return;
    showPrize(place, card);
    // The turn starts from the back. The prize just written stays hidden until the card is at its
    // narrowest.
    showFace(place, false);
    constexpr float half = 0.5f;
    cards[place]->root().run(
        sequence({scaleTo(half, 0, 1), call([this, place] { showFace(place, true); }), scaleTo(half, 1, 1)}));
    // Runs exactly as long as the turn, two halves of 0.5 seconds.
    revealing = ::after(2 * half, [] {});
  }

  // Refuses in order: cards still moving, card already turned, no flips left. The highlight is set
  // before the last check, so a card is marked even if the player can't flip it.
  void tapped(int place) const {
    if (isDealing()) return PushMsg("洗牌中，稍后开始翻牌");
    if (luckyStar->info[place].turned) {
      choose(-1);
      return PushMsg("这张牌已经被翻过了，请重新选择其他牌");
    }
    choose(place);
    if (luckyStar->lefttimes <= 0) return PushMsg(noFlips);
    askUnless(
        oneAtOnce,
        [place, asked = luckyStar->info] {
          // The deal may change between the tap and the question. There is something to ask only
          // if it is still the same deal and this card is still face down.
          const bool isThere = isLater(luckyStar->info, asked) && !luckyStar->info[place].turned;
          return isThere ? white("点击任意牌面即会翻牌，是否确认操作") : "";
        },
        [place] { send_msg_2_158(place); });
  }

  // Goes by the server's deal and not by `table`, which may lag behind it.
  static std::vector<int> faceDown() {
    std::vector<int> places;
    for (int place = 0; place < std::ssize(luckyStar->info); ++place)
      if (!luckyStar->info[place].turned) places.push_back(place);
    return places;
  }
  void flipAll() const {
    if (luckyStar->lefttimes <= 0) return PushMsg(noFlips);
    if (isDealing()) return PushMsg("洗牌中，稍后开始确认翻牌");
    // It is all or nothing: with 3 flips for 5 cards, none is turned.
    if (luckyStar->lefttimes < std::ssize(faceDown())) return PushMsg(noFlips);
    if (faceDown().empty()) return;
    askUnless(
        allAtOnce,
        [asked = luckyStar->info] {
          const std::size_t left = isLater(luckyStar->info, asked) ? faceDown().size() : 0;
          return left ? white("当前还有" + std::to_string(left) + "张牌面未翻，是否全部翻牌？") : "";
        },
        [] {
          // Works out the places again, so a card that was turned while the question was open
          // isn't asked for a second time.
          for (const int place : faceDown()) send_msg_2_158(place);
        });
  }

  // --- Counts, rewards and winners

  void showCounts() const {
    const LuckyStarRecord& star = *luckyStar;
    write("flips left", paleGold("可翻牌次数：") + green(star.lefttimes));
    write("flips made", paleGold("已翻牌次数：") + green(star.totaltimes));
    const TableRow reward = star.nextReward();
    const int wanted = reward["次数"];
    showIf(!reward, "all had");
    show({"reward", "claim"}, static_cast<bool>(reward));
    if (reward) iconIn(widget("reward"), 0.8f).setItemData(reward["物品ID"], reward["物品数量"].number());
    write("condition", white("连续翻牌") + green(std::to_string(wanted) + "次") + white("可领取："));
    // With 5 flips wanted, the button is grey at 4 flips made and no longer at 5.
    grey("claim", wanted > star.totaltimes);
    tellTime();
  }

  void askForWinners() {
    httpPost(UtiltityTool.statisticsAddress("GetInfo/AllLuckyRet.php?"), "",
             whileOpen([this](const std::string& answer) { showWinners(readRecords(answer)); }));
  }
  void showWinners(const std::vector<Record>& winners) const {
    constexpr Tag labels[] = {"winner0", "winner1", "winner2"};
    // Written first, so that places without a record keep the placeholder.
    for (const Tag label : labels) write(label, white("虚位以待"));
    for (const Record& winner : winners) {
      const std::string key = winner["key"];
      const int place = Cell(key);
      // Keys count from 1 and labels from 0: key 1 goes to winner0 and key 3 to winner2. Keys such
      // as 0 or 4 are passed over.
      if (place >= 1 && place <= std::ssize(labels)) write(labels[place - 1], white(plainText(winner["value"])));
    }
  }

  static constexpr int hour = 3600;
  static int sinceDraw() {  // seconds since the last draw, which begins at ten in the evening
    // Adding two hours moves 22:00 to the start of a day. At 22:00 the result is 0; at 21:00 it is
    // 23 hours, which leaves one hour for the countdown.
    return (static_cast<int>(server.ofDay()) + 2 * hour) % (24 * hour);
  }
  // The draw counts as running from 22:00 until just before 22:11.
  static bool isDrawing() { return sinceDraw() < 11 * 60; }

  void tellTime() const {
    // For an activity that ends at midnight, two hours are left when its last draw begins at
    // 22:00. With less than that, no other draw follows.
    constexpr int lastDraw = 2 * hour;
    const bool over = record().secondsLeft() < lastDraw;
    showIf(record().subid && !over && luckyStar->bUp, "qualified");
    if (!record().subid) return;
    write("countdown", green(over          ? "抽奖活动已全部结束"
                             : isDrawing() ? "正在抽取幸运玩家"
                                           : g_GetActivitFormatTime(24 * hour - sinceDraw())));
  }

  // The index is the card's place in the deal, the same as in luckyStar->info and `table`.
  std::vector<std::unique_ptr<Widgets>> cards;
  std::optional<Deal> table;  // the deal that the page shows; the server may already have dealt again
  // Only `dealing` does something when it ends. The other two are there to be asked whether they
  // still run.
  Timer dealing, shuffling, revealing;
  const Suspense suspense{[this] { return revealing.running(); }};
};

Slot<Activity_LuckyStar> page;
const ActivityIcon icon{ActivityMenu::LuckyStar, HudIcon::luckyStar, [] { return page.open(); }};

}  // namespace
