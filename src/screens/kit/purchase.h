// Dialogs in which the player chooses how many of something he buys, and reads the total price.
//   class QuickPurchase : public PurchasePage {
//    public:
//     QuickPurchase() : PurchasePage(item, price) { offer(most, [](int count) { SendMsg_4_19(goods, count); }); }
//   };
#pragma once
#include "base/page.h"
#include "screens/kit/asker.h"
#include "screens/kit/count_chooser.h"

class PurchasePage : public Page {
 public:
  void update() override;

 protected:
  PurchasePage(int itemId, double price, std::string unit = {});  // the unit follows the price
  explicit PurchasePage(double price);                            // for something that isn't an item
  int chosen() const { return count.count(); }
  enum Ending { closesAtOnce, closesWhenBought, stays };
  void offer(int most, std::function<void(int count)> take, Ending = closesAtOnce);

 private:
  static constexpr CountForm counts{.snaps = true};
  Asker asker{*this};
  const double price;
  std::string unit;
  CountChooser count{*this, counts, [this](int) { update(); }};
};
