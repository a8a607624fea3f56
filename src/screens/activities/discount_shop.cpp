// Goods at a discount: a list in the first hub, and pages to turn in the other hubs.
#include <algorithm>
#include <cmath>
#include <memory>

#include "base/screen.h"
#include "engine/pages.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/part.h"
#include "screens/kit/price.h"

namespace {

constexpr Ink paleGold{20, COLOR_RICH::PaleGold};

// A line of the list, and the base of the card in the paged shop, which passes another layout and
// no unit.
class Offer : public ClaimLine {
 public:
  // `unit` follows the number that the player can still buy.
  explicit Offer(std::string_view layout = "精彩活动11", const char* unit = "个") : ClaimLine(layout), unit(unit) {}

  void draw(const ActivityCellRecord& cell) override {
    ClaimLine::draw(cell);
    // Comes after the base class has drawn, so that its dot doesn't remain visible.
    hide({"dot"});
    const TableRow row = cell.row();
    const int limit = row["次数限制|limitNum"];
    // A positive index marks goods limited for the whole server, and this goes before a personal
    // limit. With no index, 2 claims and a limit of 5, the line ends in "2/5" and the unit;
    // without either, it says that there is no limit.
    write("text", paleGold(row["序号|OAIndex"] > 0 ? "全服限购" + std::to_string(cell.oavalue) + "个"
                           : limit > 0 ? "个人限购" + std::to_string(cell.nAwardedTime) + "/" + std::to_string(limit) + unit
                                       : "不限购"));
    write("full price", inIngots(paleGold("原价 "), paleGold(row["关键字1|key1"])));
    write("price", inIngots(paleGold("现价 "), markup(24, COLOR_RICH::PaleGold, row["关键字2|key2"])));
    const std::vector<Reward> goods = rewardsOf(cell);
    showIf(!goods.empty(), "item");
    // Clears the name too, since the line may have shown other goods before.
    if (goods.empty()) return write("name", "");
    iconIn(widget("item")).setItemData(goods[0].itemId, goods[0].count);
    write("name", markup(22, itemColour(goods[0].itemId), itemName(goods[0].itemId)));
  }

 private:
  const char* const unit;
};

class DiscountCard : public Offer {
 public:
  DiscountCard() : Offer("特惠活动2.5", "") {}

  void draw(const ActivityCellRecord& cell) override {
    Offer::draw(cell);
    const double full = cell.row()["关键字1|key1"].number(), now = cell.row()["关键字2|key2"].number();
    // The price in tenths of the full one, rounded up: 75 of 100 gives 7.5 and so picture 8. The
    // tiny subtraction keeps a rounding error just above a whole number from reaching the next
    // tenth. Free goods get 1, and a missing full price gives 10.
    const int tenths = full > 0 ? std::clamp(static_cast<int>(std::ceil(now / full * 10 - 1e-9)), 1, 10) : 10;
    picture("discount", "res/UIEditor/Ostrel/jingcaihuodong2/" + std::to_string(tenths) + "zhe.png");
  }
};

class DiscountList : public ActivityPage {
 public:
  DiscountList() : ActivityPage("精彩活动10") { widget<List>("rows")->showBar(false); }
  void draw(const ActivityDetailRecord&) override { list("rows").renew<Offer>(cells(), {.gap = 10}); }
};

// Shows the offers on pages of eight. The cards are kept between draws and only get new entries,
// unless the number of offers has changed.
class DiscountShop : public ActivityPage {
 public:
  DiscountShop() : ActivityPage("特惠活动1") {
    widget<Pages>("pages")->onTurn([this](int) { showArrows(); });
  }

  void draw(const ActivityDetailRecord&) override {
    offers = cells();
    // Building the pages anew is needed only for another count. Afterwards `cards` and `offers`
    // are equally long, which the loop below relies on.
    if (cards.size() != offers.size()) layOut();
    for (std::size_t i = 0; i < cards.size(); ++i) cards[i]->showEntry(static_cast<int>(i), offers[i]);
    showArrows();
  }

 private:
  void layOut() {
    constexpr int perLine = 4, perPage = 8;
    constexpr float gap = 8;
    const Ref<Pages> view = widget<Pages>("pages");
    view->clear();
    cards.clear();
    // Declared outside the loop because eight cards in a row go to the same page.
    Held<Node> page;
    for (int i = 0; i < std::ssize(offers); ++i) {
      if (i % perPage == 0) {
        page = make<Node>();
        page->setSize(view->size());
        view->append(page);
      }
      // The pointer keeps the card at its address when the vector grows, so references to it stay
      // valid.
      const DiscountCard& card = *cards.emplace_back(std::make_unique<DiscountCard>());
      addPart(NodeRef(&*page), card);
      const Size size = card.root().size();
      // Card 13 is on the second page: 13 % 4 = 1 is its column, and 13 % 8 / 4 = 1 its line, both
      // counted from 0.
      const auto column = static_cast<float>(i % perLine), line = static_cast<float>(i % perPage / perLine);
      card.root().setCorner(column * (size.width + gap), view->size().height - size.height - line * (size.height + gap));
    }
  }

  // Pages count from 0: with three pages, "next" disappears on page 2. An empty shop shows neither
  // arrow.
  void showArrows() const {
    const Ref<Pages> view = widget<Pages>("pages");
    showIf(view->page() > 0, "previous");
    showIf(view->page() + 1 < view->count(), "next");
  }

  std::vector<ActivityCellRecord> offers;  // shown by `cards`
  std::vector<std::unique_ptr<DiscountCard>> cards;
};

HostedPage<DiscountList> listed{{PageType::discountList}};
// Both page types share this one paged shop.
HostedPage<DiscountShop> page{{PageType::discountShop, PageType::mergedDiscountShop}};

}  // namespace
