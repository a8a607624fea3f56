#include "base/roles.h"
#include "base/screen.h"
#include "screens/shop.h"
#include "state/shop.h"

namespace {

struct Offer {
  int payId, yuan;
};
constexpr Offer offers[] = {{1, 6}, {2, 30}, {3, 98}, {4, 198}, {5, 328}, {6, 648}, {9, 1000}};
constexpr int ingotsForAYuan = 10;

class OfferCell : public Row<Offer> {
 public:
  OfferCell() : Row("充值档位") {
    onTap(1, [this] { paymentWanted(entry().payId, entry().yuan); });
  }
  void draw(const Offer& offer) override {
    write(2, std::to_string(offer.yuan * ingotsForAYuan) + "元宝");
    write(3, "￥" + std::to_string(offer.yuan));
  }
};

class payMain : public Page {
 public:
  payMain() : Page("充值") {
    onTap(1, Sound::close, [this] { close(); });
    listen(heroChanged, [this] { update(); });
    list(2).show<OfferCell>(std::vector<Offer>(std::begin(offers), std::end(offers)), {.gap = 12, .perLine = 4});
    update();
  }
  void update() override { write(3, std::to_string(PlayerPool.getHero()->dwZhuGold)); }
};

Slot<payMain> page;

}  // namespace

NodeRef UI_payMain() { return page.open(); }
