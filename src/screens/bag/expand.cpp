/*
 * Asks the player whether to buy the next enlargement of the bag or the warehouse for ingots. The
 * offer is read from PackageInfo for the text and once more when the player agrees. The page
 * remembers the text it shows and uses it to notice that the offer has changed.
 */
#include "base/screen.h"
#include "engine/change.h"
#include "engine/sight.h"
#include "screens/bag.h"
#include "screens/kit/asker.h"
#include "state/items.h"
#include "world/roles.h"

namespace {

constexpr Ink white{20, COLOR_RICH::White}, green{20, COLOR_RICH::Green};

constexpr int ingotsShort = 110002;

std::string offerText(const Package::Expansion& next, PackageType type) {
  // An expansion of 0 slots means that the limit is reached. The "yes" button tests the same value
  // and then does nothing.
  if (next.slots == 0) return green("容量已达到上限");
  const std::string_view what = type == PackageType::WareHouse ? "仓库" : "背包";
  return "购买" + green(next.slots) + white("个" + std::string(what) + "容量上限，需要花费") +
         green(std::to_string(next.ingots) + "元宝") + white("，您确定要扩充吗？");
}

class BagCell_Buy : public Page {
 public:
  explicit BagCell_Buy(PackageType type) : Page("背包扩充"), type(type) {
    for (const Tag button : {Tag("close"), Tag("no")}) onTap(button, Sound::close, [this] { close(); });
    onTap("yes", Sound::close, [this] {
      const Package::Expansion next = PackageInfo.getNextExpansion(this->type);
      if (next.slots == 0) return;
      // With too few ingots the player gets a message and the window stays open, as nothing has
      // been requested yet.
      if (PlayerPool.getHero()->dwZhuGold < next.ingots) return PushMsg(ingotsShort);
      const Asker::Answer answered(asker);
      PackageInfo.buyNextExpansion(this->type);
      close();
    });
    listen(itemsChanged, [this] { update(); });  // the result of the last purchase may arrive only now
    update();
  }

  void update() override {
    const std::string now = offerText(PackageInfo.getNextExpansion(type), type);
    // Item changes that leave the offer as it is end here. Otherwise each of them would start the
    // guard against early taps again.
    if (!changeTo(offer, now)) return;
    write("question", now, Align::centre);
    comesIntoSight(root());  // ignores a tap that was meant for the previous price
  }

 private:
  Asker asker{*this};
  const PackageType type;
  std::string offer;
};

Slot<BagCell_Buy> dialog{[] { return UI_BagCell_Buy(); }};

}  // namespace

NodeRef UI_BagCell_Buy(int kind) { return dialog.open(PackageType{kind}); }
