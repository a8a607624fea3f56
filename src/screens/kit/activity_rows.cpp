#include "screens/kit/activity_rows.h"

#include "base/screen.h"
#include "engine/flow.h"
#include "screens/kit/item_icon.h"

std::vector<Reward> rewardsOf(const ActivityCellRecord& cell) {
  return readRewards(cell.row()[g_GetActivtySearchTitle()], ":");
}

void showClaim(const Widgets& on, const ClaimButton& claim, const ActivityCellRecord& cell) {
  on.showIf(cell.get, claim.stamp);
  on.showIf(!cell.get, claim.button);
  on.showIf(!cell.get && cell.can, claim.dot);
  on.grey(claim.button, !cell.can);
}

ClaimLine::ClaimLine(std::string_view layout) : Row(layout) {
  onTap(button, [this] { claim(entry()); });
}

void ClaimLine::draw(const ActivityCellRecord& cell) {
  write(text, cell.row()["文字1|text1"]);
  showClaim(*this, {button, stamp, dot}, cell);
}

void ClaimLine::add(std::string_view markup) { write(text, widget<Label>(text)->markup() + std::string(markup)); }

void ClaimLine::caption(std::string_view markup, std::string_view done) {
  write(buttonText, markup);
  write(stampText, done);
}

void RewardLine::draw(const ActivityCellRecord& cell) {
  ClaimLine::draw(cell);
  g_InitItemCell(*this, {.slots = {11, 12, 13, 14, 15}, .scale = 0.8f}, rewardsOf(cell));
}

ExchangeLine::ExchangeLine() : ClaimLine("特惠活动11") {}

void ExchangeLine::draw(const ActivityCellRecord& cell) {
  ClaimLine::draw(cell);
  std::vector<Reward> costs;
  for (const auto& [item, count] : exchangeCosts(cell.row())) costs.push_back({item, static_cast<double>(count)});
  const std::vector<Reward> rewards = rewardsOf(cell);
  g_InitItemCell(*this, {.slots = {11, 12, 13, 14}, .scale = 0.8f}, costs);
  for (int plus = 21; plus <= 23; ++plus) showIf(plus - 20 < static_cast<int>(costs.size()), plus);
  showIf(!rewards.empty(), 15);
  if (!rewards.empty()) iconIn(widget(15), 0.8f).setItemData(rewards[0].itemId, rewards[0].count);
  widget<Flow>(10)->arrange();
  const TableRow row = cell.row();
  const std::string left = numberText(row["次数限制|limitNum"] - cell.nAwardedTime);
  write(text, markup(20, COLOR_RICH::PaleGold, "限兑：") +
                  markup(20, cell.get ? COLOR_RICH::Red : COLOR_RICH::Green, left) +
                  markup(20, COLOR_RICH::PaleGold, "次"),
        Align::centre);
}
