#include "screens/kit/purchase.h"

#include "base/text.h"
#include "screens/kit/item_icon.h"

PurchasePage::PurchasePage(int itemId, double price, std::string unit)
    : Page("商城06"), price(price), unit(std::move(unit)) {
  iconIn(widget(1)).setItemData(itemId);
  for (const int button : {19557, 36644}) onTap(button, Sound::close, [this] { close(); });
}

void PurchasePage::offer(int most, std::function<void(int)> take) {
  constexpr int takeButton = 41556;
  count.offer(most);
  update();
  onTap(takeButton, Sound::close, [this, take = std::move(take)] {
    take(count.count());
    close();
  });
  grey(takeButton, most < 1);
}

void PurchasePage::update() {
  write(23588, numberText(price * count.count()) + unit);
  write(56771, "数量：" + std::to_string(count.count()));
}
