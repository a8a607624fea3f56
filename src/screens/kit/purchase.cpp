/*
 * Keeps a chosen number, its total price and the button that buys in step. The number is read at
 * the moment of the tap, and the ending decides whether the page closes at once, after a
 * successful purchase or not at all.
 */
#include "screens/kit/purchase.h"

#include <algorithm>

#include "base/request_end.h"
#include "base/text.h"
#include "screens/kit/item_icon.h"

PurchasePage::PurchasePage(double price) : Page("商城06"), price(price) {
  for (const Tag button : {Tag("close"), Tag("cancel")}) onTap(button, Sound::close, [this] { close(); });
}
PurchasePage::PurchasePage(int itemId, double price, std::string behind) : PurchasePage(price) {
  unit = std::move(behind);
  iconIn(widget("goods icon")).setItemData(itemId);
}

void PurchasePage::offer(int most, std::function<void(int)> take, Ending ending) {
  count.offer(most, std::max(count.count(), 1));  // keeps the number that the player has chosen, if that is still possible
  update();
  onTap("take", Sound::close, [this, ending, take = std::move(take)] {
    if (ending != closesAtOnce) {
      // sentBy ties the answer to the request that take() sends. whileOpen matters because the
      // player may have closed the page by then.
      sentBy([&] { take(count.count()); }).whenEnded(whileOpen([this, ending](bool bought) {
        if (bought && ending == closesWhenBought) close();
      }));
      return;
    }
    const Asker::Answer answered(asker);
    take(count.count());
    close();
  });
  // With nothing left to buy the dialog still opens, but its button is grey.
  grey("take", most < 1);
}

void PurchasePage::update() {
  write("price", numberText(price * count.count()) + unit);
  write("count", "数量：" + std::to_string(count.count()));
}
