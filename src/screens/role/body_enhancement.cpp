// Shows the result of enhancing all equipment positions at once, with buttons to enhance them further.
#include <algorithm>
#include <functional>

#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/part.h"
#include "screens/kit/steps.h"
#include "screens/role.h"
#include "screens/role/body_bonus.h"
#include "state/items.h"
#include "state/per_sign_in.h"
#include "world/roles.h"

namespace {

constexpr Ink white{22, COLOR_RICH::White}, green{20, COLOR_RICH::Green}, paleGold{20, COLOR_RICH::PaleGold},
    red{22, COLOR_RICH::Red};

PerSignIn<bool> spendsAll;  // enhances to the highest level without asking again

class RisenRow : public Row<ItemRecord> {
 public:
  RisenRow() : Row("装备强化1.5") {}

  void draw(const ItemRecord& item) override {
    const int position = placeOf(item.dwBaseID)->position, most = EquipInfo.getIntensifyResultMax(position);
    level = EquipInfo.getIntensifyResult(position);
    iconIn(widget("icon")).setItemDataByCItem(item);
    write("name", markup(22, itemColour(item), itemName(item)));
    show({"arrow", "next level"}, level < most);
    gains.clear();
    // Asks for the gains of the next level, or of the highest one when there is no next.
    for (const auto& gain : EquipInfo.getIntensifyAttrs(position, std::min(level + 1, most))) gains.push_back(gain);
    // The row has four lines, so further gains are cut off.
    gains.resize(std::min(gains.size(), lines));
    // Lets the numbers run up to their values.
    run(0);
    // Each draw counts from its own step 0. Twenty steps of 0.05 seconds take about a second, and
    // the returned value ends the run once step 20 has been written.
    rolling = inSteps(0.05, [this, step = 0]() mutable {
      run(++step);
      return step < steps;
    });
  }

 private:
  static constexpr std::size_t lines = 4;
  static constexpr int steps = 20;

  void run(int step) const {
    // Divides by 20, rounding up, and caps at the whole, so the last step hits the exact value: 50
    // grows by 3 per step, stands at 30 after step 10 and at 50 from step 17 on. Small numbers end
    // early; 7 is complete at step 7.
    const auto part = [step](std::int64_t whole) { return std::min(whole, (whole + steps - 1) / steps * step); };
    const std::int64_t shown = part(level);
    write("level", paleGold("+" + std::to_string(shown)));
    write("next level", green("+" + std::to_string(shown + 1)));
    // Clears the lines that aren't used, as the row may have shown an item with more gains before.
    for (std::size_t i = 0; i < lines; ++i)
      write(nth("gain", static_cast<int>(i)), i < gains.size()
                                                  ? paleGold(AffixexToAttrTypeStr[gains[i].first]) +
                                                        green("  " + FormatAttrVal(gains[i].first, part(gains[i].second)))
                                                  : "");
  }

  int level = 0;
  std::vector<std::pair<int, std::int64_t>> gains;
  Timer rolling;
};

class EquipIntensifyAllBody : public Page {
 public:
  explicit EquipIntensifyAllBody(const std::vector<int>& positions) : Page("装备强化3") {
    onTap("close", [this] { close(); });
    onTap("one level", [] { intensifyBody(Raise::oneLevel); });
    onTap("to the top", [] {
      askUnless(spendsAll,
                white("将消耗金币强化全身装备至最高级\n") + red("(该操作可能会消耗您的全部金币)\n") + white("是否确认继续？"),
                [] { intensifyBody(Raise::toTheTop); });
    });
    addPart(widget("bonus"), bonus);
    hide({"spent"});
    showRisen(positions);
    for (Event<>* change : {&itemsChanged, &heroChanged})  // the hero's level limits the positions' levels
      listen(*change, [this] {
        // Either event can come without a change of these levels. Comparing first keeps the list
        // from being renewed, and its numbers from rolling again, without need.
        if (levelsAt(shown) != levels) showRisen(shown);  // the new levels may be told a moment later
      });
  }

  // Takes the positions by value, because the listener passes `shown` itself, which is overwritten
  // at the end. Positions without an item get no row, but their levels are still watched.
  void showRisen(std::vector<int> positions) {
    levels = levelsAt(positions);
    Items risen;
    for (const int position : positions)
      if (const auto worn = EquipInfo.getWearedEquipByPos(position)) risen.push_back(*worn);
    // The item with the highest attack comes first; equal ones keep the order of `positions`.
    std::ranges::stable_sort(risen, std::greater(), [](const ItemRecord& item) { return EquipInfo.getEquipAttack(item); });
    list("risen").renew<RisenRow>(std::move(risen));
    bonus.update();
    shown = std::move(positions);
  }

  void showSpent(std::int64_t gold) const {
    write("spent", "本次强化消耗 " + markup(22, COLOR_RICH::Orange, returnNumerStr(static_cast<double>(gold))) + " 金币");
    showIf(true, "spent");
  }

 private:
  static std::vector<std::pair<int, int>> levelsAt(const std::vector<int>& positions) {
    std::vector<std::pair<int, int>> levels;
    for (const int position : positions)
      levels.emplace_back(EquipInfo.getIntensifyResult(position), EquipInfo.getIntensifyResultMax(position));
    return levels;
  }

  std::vector<int> shown;                   // positions
  std::vector<std::pair<int, int>> levels;  // their levels, and the highest possible ones now
  BodyBonus bonus;
};

Slot<EquipIntensifyAllBody> page{[] { return UI_EquipIntensifyAllBody({0, 1, 2, 3, 4, 5, 6, 7}); }};

// No gold used means that nothing was enhanced; the text then tells whether the limit or a lack of
// gold is the reason.
const Listening enhanced = bodyIntensified.listen([](std::int64_t usedGold, const std::vector<int>& positions) {
  if (usedGold == 0) return PushMsg(IsIntensifyAll() ? "全身装备部位强化等级达到上限，无法强化" : "金币不足，无法强化");
  if (page) page->showRisen(positions);
  else PushUI(UI_EquipIntensifyAllBody(positions));
  // Must follow the branch above, since `page` may be empty before it and a new page starts with
  // the cost hidden.
  page->showSpent(usedGold);
});

}  // namespace

NodeRef UI_EquipIntensifyAllBody(const std::vector<int>& positions) { return page.open(positions); }
