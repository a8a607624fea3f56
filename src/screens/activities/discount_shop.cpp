// Goods at a discount: a list in the first hub, and pages to turn in the other hubs.
#include <memory>

#include "base/screen.h"
#include "engine/pages.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/part.h"

namespace {

class DiscountList : public ActivityPage {
 public:
  DiscountList() : ActivityPage("精彩活动10") { widget<List>("rows")->showBar(false); }
  void draw(const ActivityDetailRecord&) override { list("rows").renew<OfferCard>(cells(), {.gap = 8, .perLine = 3}); }
};

class DiscountShop : public ActivityPage {
 public:
  DiscountShop() : ActivityPage("特惠活动1") {
    widget<Pages>("pages")->onTurn([this](int) { showArrows(); });
  }

  void draw(const ActivityDetailRecord&) override {
    offers = cells();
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
    Held<Node> page;
    for (int i = 0; i < std::ssize(offers); ++i) {
      if (i % perPage == 0) {
        page = make<Node>();
        page->setSize(view->size());
        view->append(page);
      }
      const OfferCard& card = *cards.emplace_back(std::make_unique<OfferCard>("特惠活动2.5", ""));
      addPart(NodeRef(&*page), card);
      const Size size = card.root().size();
      const auto column = static_cast<float>(i % perLine), line = static_cast<float>(i % perPage / perLine);
      card.root().setCorner(column * (size.width + gap), view->size().height - size.height - line * (size.height + gap));
    }
  }

  void showArrows() const {
    const Ref<Pages> view = widget<Pages>("pages");
    showIf(view->page() > 0, "previous");
    showIf(view->page() + 1 < view->count(), "next");
  }

  std::vector<ActivityCellRecord> offers;  // shown by `cards`
  std::vector<std::unique_ptr<OfferCard>> cards;
};

HostedPage<DiscountList> listed{{PageType::discountList}};
HostedPage<DiscountShop> page{{PageType::discountShop, PageType::mergedDiscountShop}};

}  // namespace
