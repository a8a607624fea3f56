// Treasure boxes, which the hero buys for ingots or gets for recharging.

#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/slots.h"
#include "screens/kit/todays_yes.h"
#include "state/items.h"
#include "world/roles.h"

namespace {

constexpr Ink white{20, COLOR_RICH::White}, white22{22, COLOR_RICH::White}, brightGold{20, COLOR_RICH::BGold},
    green{22, COLOR_RICH::Green};

using PageType::treasureBoxSold, PageType::treasureBoxGiven;

// One of the two activities. Each offers one box or ten.
struct Half {
  // The tags let drawHalf() serve both activities. `button` and `dot` are completed with 0 or 1 by
  // nth(), one for each offer.
  int type;
  Tag panel, box, words, price, items, button, dot;
};
constexpr Half halves[] = {
    {treasureBoxSold, "buy half", "buy box", "buy words", "buy price", "buy item", "buy", "buy dot"},
    {treasureBoxGiven, "claim half", "claim box", "claim words", "claim price", "claim item", "claim", "claim dot"}};

// A reward without a count is written as one piece.
std::string named(int size, const Reward& reward) {
  return markup(size, itemColour(reward.itemId), itemName(reward.itemId) + "*" + numberText(reward.count.value_or(1)));
}

// Two separate answers, so that agreeing to buy one box doesn't silence the question for the
// dearer ten.
TodaysYes buyOneAtOnce{"buys one treasure box"}, buyTenAtOnce{"buys ten treasure boxes"};

class TreasureBoxes : public ActivityPage {
 public:
  TreasureBoxes() : ActivityPage("特惠活动12") {
    // `halves` lives as long as the program, so the handlers may keep a reference to its elements.
    for (const Half& half : halves)
      for (int i = 0; i < 2; ++i)
        onTap(nth(half.button, i), [this, &half, i] {
          // The offers are read when the button is tapped, not when the page is built, so the
          // handler works with the current ones. A tap on a button without an offer does nothing.
          if (const std::vector<ActivityCellRecord> offers = cells(half.type); i < std::ssize(offers)) take(half, offers[i]);
        });
    onTap("rules", [] { PushUI(UI_CommonTipBox3("\n\n\n具体道具产出概率请前往官网查看！")); });
  }

  void draw(const ActivityDetailRecord& record) override {
    for (const Half& half : halves) drawHalf(half);
    const std::vector<ActivityCellRecord> sold = cells(treasureBoxSold);
    if (!sold.empty()) introduce(sold[0].mainid);
    picture("background", menuOf(record.subid) == ActivityMenu::Carnival_Open
                              ? "res/UIEditor/Ostrel/tehuihuodong/doushoucaifu.png"
                              : "res/UIEditor/Ostrel/jingcaihuodong2/binghuodi.png");
  }

 private:
  // The halves are independent: one without offers hides its panel and the other is still drawn.
  // Texts, price and contents come from the first offer, while each button follows its own.
  void drawHalf(const Half& half) const {
    using namespace COLOR_RICH;
    const std::vector<ActivityCellRecord> offers = cells(half.type);
    showIf(!offers.empty(), half.panel);
    if (offers.empty()) return;
    const std::vector<Reward> rewards = rewardsOf(offers[0]);
    // The first reward is the box itself and the second, if there is one, the gift. Without
    // rewards an empty one stands in, so that nothing is read past the end.
    const Reward box = rewards.empty() ? Reward() : rewards[0];
    iconIn(widget(half.box)).setItemData(box.itemId);
    write(half.words, markup(22, BGold, "开启" + itemName(box.itemId) + ",有几率获得以下神品。"));
    if (half.type == treasureBoxSold) write("box name", markup(26, itemColour(box.itemId), itemName(box.itemId)));
    const std::string ingots = offers[0].row()["关键字1|key1"] + "元宝";
    const auto gift = [&](int size) { return rewards.size() > 1 ? named(size, rewards[1]) : ""; };
    write(half.price, half.type == treasureBoxSold ? white("售价:") + brightGold(ingots) + "\n" + white("赠送:") + gift(20)
                                                   : white22("每充值达到") + green(ingots) + "\n" + white22("即赠送：") + "\n" +
                                                         named(22, box) + "\n" + gift(22));
    std::vector<Reward> inside;
    const Cell contents = offers[0].row()["文字1|text1"];
    // The text lists the contents for each class, parted by "-", with the items parted by "|".
    // From "1|2-3|4" a hero with job 1 gets items 3 and 4.
    for (const Cell item : Split(Split(contents, "-")[PlayerPool.getHero()->job], "|")) inside.push_back({item});
    g_InitItemCell(*this, {.slots = inRow(half.items, 5), .scale = 0.8f}, inside);
    for (int i = 0; i < 2; ++i) {
      // A button stays grey if its offer is missing, can't be taken yet or was already taken.
      const bool can = i < std::ssize(offers) && offers[i].can && !offers[i].get;
      grey(nth(half.button, i), !can);
      showIf(can && half.type == treasureBoxGiven, nth(half.dot, i));
    }
  }

  // Given boxes are claimed at once. Sold ones cost ingots, so the hero is asked first.
  static void take(const Half& half, const ActivityCellRecord& offer) {
    if (half.type == treasureBoxGiven) return claim(offer);
    const std::vector<Reward> rewards = rewardsOf(offer);
    // The question names the first reward, so without one there is nothing to ask.
    if (rewards.empty()) return;
    const std::string question =
        white("是否花费" + offer.row()["关键字1|key1"] + "元宝购买" + numberText(rewards[0].count.value_or(1)) + "个") +
        markup(20, itemColour(rewards[0].itemId), itemName(rewards[0].itemId) + "?");
    // The offer is copied into the handler because the list it came from is gone when the hero
    // answers.
    askUnless(offer.row()["子条目|subId"] == 1 ? buyOneAtOnce : buyTenAtOnce, question, [offer] { claim(offer); });
  }
};

// Both types lead to the same page, which draws the two halves together.
HostedPage<TreasureBoxes> page{
    {treasureBoxSold, treasureBoxGiven}, {}, {.banner = [](const ActivityDetailRecord& record) {
      // The menu that the activity belongs to decides the banner, as it does for the background in
      // draw().
      const bool opening = menuOf(record.subid) == ActivityMenu::Carnival_Open;
      return bannerLike(opening ? "jingcaihuodong2/leitingzhanshen.jpg" : "jingcaihuodong2/cangqiongbox.png")(record);
    }}};

}  // namespace
