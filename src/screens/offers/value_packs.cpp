// Packs that cost ingots. The player can buy each of them once.
#include <algorithm>

#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/lone_activity.h"
#include "screens/kit/slots.h"
#include "screens/shop.h"
#include "world/roles.h"

namespace {

constexpr Ink white{22, COLOR_RICH::White}, green{22, COLOR_RICH::Green};

constexpr char folder[] = "res/UIEditor/Ostrel/chaozhibaoxiang/";

// An offer together with its highlight, so that a button can draw itself without asking the page.
struct Pack {
  ActivityCellRecord cell;
  bool chosen = false;
};

class PackButton : public Row<Pack> {
 public:
  // Hands the row's index to the page, which uses it as an index into packs.
  explicit PackButton(std::function<void(int)> choose) : Row("超值礼包1") {
    onTap("choose", [this, choose] { choose(index()); });
  }
  void draw(const Pack& pack) override {
    picture("choose", folder + pack.cell.row()["类型数字|Digital"] + ".png");
    showIf(pack.chosen, "chosen");
  }
};

class Activity_Charge_ValuePack : public LoneActivity {
 public:
  Activity_Charge_ValuePack()
      : LoneActivity(
            "超值礼包",
            {.pageType = PageType::valuePacks, .closing = Tag("close"), .timeLeft = Tag("time"), .follows = Means::ingots}) {
    // Stays hidden until choose() has a pack to describe.
    hide({"details"});
    onTap("buy", [this] { buy(packs[chosen].cell); });
  }

  // Chooses the first pack that hasn't been bought. The chosen pack stays chosen until the player has bought it.
  void draw(const ActivityDetailRecord&) override {
    // A copy, because the next line destroys the pack that it comes from.
    const ActivityCellRecord looksAt = packs.empty() ? ActivityCellRecord() : packs[chosen].cell;
    packs.clear();
    for (const ActivityCellRecord& cell : cells()) packs.push_back({cell});
    // Matches the id and also the bought flag. When the chosen pack has just been bought, its flag
    // differs, nothing matches, and the choice moves to the first pack not yet bought.
    auto next =
        std::ranges::find_if(packs, [&](const Pack& pack) { return pack.cell.id == looksAt.id && pack.cell.get == looksAt.get; });
    const bool stays = next != packs.end();
    if (!stays) next = std::ranges::find_if(packs, [](const Pack& pack) { return !pack.cell.get; });
    // If every pack is bought, the first one is shown.
    if (!packs.empty()) choose(next == packs.end() ? 0 : static_cast<int>(next - packs.begin()));
    // Scrolls just when the choice moved, so that a plain redraw doesn't pull the list away from
    // where the player left it.
    if (!stays) list("packs")->toRow(chosen);
  }

 private:
  // Serves both draw() and the taps on the buttons. The highlight is part of the rows, so the list
  // is renewed with every choice. The index must lie within packs.
  void choose(int pack) {
    chosen = pack;
    for (int i = 0; i < std::ssize(packs); ++i) packs[i].chosen = i == chosen;
    list("packs").renew<PackButton>(packs, {.gap = 20}, std::function([this](int one) { choose(one); }));
    const ActivityCellRecord& cell = packs[chosen].cell;
    const TableRow row = cell.row();
    show({"details"});
    picture("showcase", folder + row["类型图片|Typeimage"] + ".png");
    write("description", row["文字1|text1"]);
    showClaim(*this, {"buy", "stamp", "dot"}, cell);
    hide({"dot"});

    // The table has one list for all heroes, or one for each class.
    const Pieces lists = Split(row["文字2|text2"], "-");
    // With three or more lists, the hero's job is the index of his own; with fewer, the first list
    // serves everyone.
    std::vector<Reward> upper = readRewards(lists[lists.size() >= 3 ? PlayerPool.getHero()->job : 0], ":"), lower;
    if (upper.size() > 3) {
      // Up to 3 rewards stay in one row. More are split in half, with at most 4 above: 5 become 2
      // and 3, and 8 become 4 and 4.
      const auto half = upper.begin() + std::min<std::ptrdiff_t>(std::ssize(upper) / 2, 4);
      lower.assign(half, upper.end());
      upper.erase(half, upper.end());
    }
    g_InitItemCell(*this, {.slots = inRow("slot1", 4)}, upper);
    g_InitItemCell(*this, {.slots = inRow("slot5", 4)}, lower);
    // Hides the second row when everything fits into the first.
    showIf(!lower.empty(), "lower row");
  }

  void buy(const ActivityCellRecord& cell) {
    using namespace COLOR_RICH;
    const Cell price = cell.row()["关键字1|key1"];
    // Too few ingots lead to the recharge page instead of the question.
    if (price > PlayerPool.getHero()->dwZhuGold) {
      PushUI(UI_CommonTipBox3(white("很抱歉，您的元宝不足！"), {.onConfirm = whileOpen([this] { leave(UI_payMain()); }),
                                                                .buttonText = markup(20, White, "点击充值")}));
      return;
    }
    // The offer is captured by value: a redraw while the question is open rebuilds packs, and a
    // reference into it would dangle.
    PushUI(UI_CommonTipBox(white("确定花费") + green(price) + white("元宝\n购买此大礼包吗？"),
                           {.onOk = [cell] { claim(cell); }, .align = Align::centre}));
  }

  std::vector<Pack> packs;
  // Index into packs. It means something just while packs isn't empty.
  int chosen = 0;
};

Slot<Activity_Charge_ValuePack> page;
const ActivityIcon icon{ActivityMenu::GiftPack, HudIcon::valuePacks, [] { return page.open(); }};

}  // namespace
