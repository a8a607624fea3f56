/*
 * Shows the products of a chain of recipes and runs the whole chain with one request. draw() keeps
 * the chain it is given, and run() works on that one. If something can be made, the player
 * confirms it first, and the answer of the server is celebrated only if the same chain is still
 * shown.
 */
#include "screens/forge/synthesis_chain.h"

#include <algorithm>

#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/growth.h"
#include "screens/kit/item_icon.h"

namespace {

constexpr Ink white{22, COLOR_RICH::White};

struct Product {
  int item;
  bool expected;  // the chain will make it from the hero's present items
};
class ProductCell : public Row<Product> {
 public:
  ProductCell() : Row("一键合成") {}
  void draw(const Product& product) override {
    CItemIcon& icon = iconIn(widget("icon"));
    icon.setItemData(product.item);
    icon.setNumber();
    write("name", markup(18, itemColour(product.item), itemName(product.item)));
    showIf(product.expected, "dot");
  }
};

}  // namespace

ChainView::ChainView(const Widgets& page) : page(page) {
  page.onTap("run chain", [this] { run(); });
}

void ChainView::draw(std::optional<RecipeChain> shown) {
  chain = std::move(shown);
  std::vector<Product> products;
  if (chain) {
    // All products are listed, and those also found in left() get the dot.
    const std::vector<int> left = chain->left();
    for (const int product : chain->products) products.push_back({product, std::ranges::find(left, product) != left.end()});
  }
  page.list("chain products").renew<ProductCell>(std::move(products), {.gap = 8, .perLine = 5});
}

void ChainView::run() {
  if (!chain) return PushMsg("请选择合成的物品");
  // A chain is known by the product of its first step, both to the server and when the answer
  // comes. `open` must be tested before `chain`, which is a member and is gone with the page.
  const auto send = [this, open = NodeRef(page.root()), first = chain->steps[0].product()] {
    send_msg_stItemSynthesiseQuery(first).whenEnded([=, this](bool isMade) {  // the page may show another chain by then
      if (isMade && open && chain && chain->steps[0].product() == first) celebrateGrowth(page.widget("chain products"), 45095);
    });
  };
  // Holds its own copy of the chain and not `this`, so the dialog can call it again at any time.
  // An empty text means that there is nothing to confirm.
  const auto question = [asked = *chain]() -> std::string {  // the hero's items and his month card may change meanwhile
    if (!hasMonthCard()) return "";
    std::string names;
    for (const int product : asked.left())
      names += (names.empty() ? "" : white("、")) + markup(22, itemColour(product), itemName(product));
    return names.empty() ? "" : white("合成可获得") + names + white("是否继续合成？");
  };
  if (question().empty()) return send();  // the server says why
  PushUI(UI_CommonTipBox(question, {.onOk = send, .align = Align::centre}));
}
