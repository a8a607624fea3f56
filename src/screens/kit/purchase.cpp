#include "screens/kit/purchase.h"

#include "base/text.h"
#include "screens/kit/item_icon.h"

PurchasePage::PurchasePage(double price) : Page("商城06"), price(price) {
  for (const int button : {19557, 36644}) onTap(button, Sound::close, [this] { close(); });
}
PurchasePage::PurchasePage(int itemId, double price, std::string behind) : PurchasePage(price) {
  unit = std::move(behind);
  iconIn(widget(icon)).setItemData(itemId);
}

void PurchasePage::offer(int most, std::function<void(int)> take, bool stays) {
  constexpr int takeButton = 41556;
  count.offer(most);
  update();
  onTap(takeButton, Sound::close, [this, stays, take = std::move(take)] {
    take(count.count());
    if (!stays) close();
  });
  grey(takeButton, most < 1);
}

void PurchasePage::update() {
  write(23588, numberText(price * count.count()) + unit);
  write(56771, "数量：" + std::to_string(count.count()));
}
