// Makes up for a missed day of the luxury sign-in, which costs cards.
#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/slots.h"
#include "screens/signin/signin.h"
#include "state/activities.h"
#include "state/items.h"
#include "state/king_sign.h"
#include "state/per_sign_in.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{22, White}, white20{20, White}, brightGold{20, BGold}, green{20, Green}, green22{22, Green};

// Kept outside the dialog, so the player's choice outlives a single opening of it.
PerSignIn<bool> signAtOnce;

struct Offer {
  int tier, cards, day;
  std::string card;  // the cards' name
};

class OfferRow : public Row<Offer> {
 public:
  OfferRow() : Row("豪华签到8") {
    onTap("sign", [this] { ask(); });
  }
  void draw(const Offer& offer) override {
    // Indexed by the tier itself, whereas the costs are indexed by tier - 1, so the first colour
    // is a filler that no offer uses.
    constexpr std::string_view colours[] = {White, Blue, Purple, Orange};
    write("price", brightGold("消耗") + green(offer.cards) + brightGold(offer.card + "可") +
                       markup(22, colours[offer.tier], signTierNames[offer.tier]));
    g_InitItemCell(*this, {.slots = inRow("slot1", 6), .scale = 0.7f},
                   readRewards(mydb_wangzheqiandao_tbl[offer.day][signReward(offer.tier)]));
    // A day takes one signature, so a signature in one tier greys the buttons of the other tiers
    // too.
    grey("sign", isSigned(offer));
  }

 private:
  static bool isSigned(const Offer& offer) { return kingSignRecord->day(offer.day).nSignlev != notSigned; }  // in any tier
  // Copies the offer for the two functions below, because the answer can come after the list has
  // been renewed and this row shows something else.
  void ask() const {
    const Offer offer = entry();
    // Reads the record when it is called, not when the button is tapped. A day that has been
    // signed by then gives an empty text instead of a question.
    const auto question = [offer] {
      if (isSigned(offer)) return std::string();
      return white("是否花费") + green22(offer.cards) + white("张" + offer.card + "进行" + signTierNames[offer.tier] + "?");
    };
    askUnless(signAtOnce, question, [offer] { send_msg_28_106(offer.day, offer.tier); }, "本次登录不再显示");
  }
};

class KingSign_Supplement : public Page {
 public:
  // The listeners need `this->day`, since the parameter of the same name hides the member here.
  KingSign_Supplement(int day, int mainId) : Page("豪华签到7"), day(day), mainId(mainId) {
    list("tiers")->showBar(false);
    onTap("close", Sound::close, [this] { close(); });
    listen(kingSignChanged, [this] {  // after the start of a new period, the day is still to come
      if (this->day < kingSignRecord->dayOfIt()) update();
      else close();
    });
    listen(itemsChanged, [this] { update(); });
    update();
  }

  void update() override {
    const std::vector<TableRow>& entries = entriesOf(mainId);
    const TableRow costs = entries.empty() ? TableRow() : entries[0];
    // The activity's first entry holds the costs of the three tiers in one text, in the order of
    // the tiers. With "1|3|5", the tier numbered 2 takes piece 1 and costs 3 cards.
    const Pieces cards = Split(costs["关键字4描述"], "|");
    const int card = costs["关键字4|key4"];
    const std::string name = itemName(card);
    write("hint", white20("温馨提示：" + name + "可在积分商城中兑换，每天仅可补签一种签到"));
    std::vector<Offer> offers;
    for (int tier = silverSign; tier <= kingSign; ++tier) offers.push_back({tier, cards[tier - 1], day, name});
    // The offers are built anew on each update, so after signing or a change of the bag the rows
    // are redrawn with the present state.
    list("tiers").renew<OfferRow>(std::move(offers), {.gap = 8});
    const int held = PackageInfo.getBagItemNumNotInBaiTanWithoutTimeOut(card);
    write("cards", white20("我的" + name + "：") + green(std::to_string(held) + "张"));
  }

 private:
  const int day, mainId;
};

Slot<KingSign_Supplement> dialog{[] { return UI_KingSign_Supplement(3, 1501); }};

}  // namespace

NodeRef UI_KingSign_Supplement(int day, int mainId) { return dialog.open(day, mainId); }
