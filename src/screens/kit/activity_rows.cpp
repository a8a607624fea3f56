/*
 * Fills the rows of an activity's entries: a text from the entry's table row, icons for rewards or
 * costs, and a button that is ready, grey or replaced by a stamp. ClaimLine::draw sets the text
 * and the button; RewardLine and ExchangeLine call it first and then place their icons, while
 * PrizeLine has no button. What add() and tellSteps() append builds on the text already in the
 * label, so that text has to be written before them.
 */
#include "screens/kit/activity_rows.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "base/screen.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/slots.h"
#include "screens/kit/word_art.h"

constexpr Ink paleGold{22, COLOR_RICH::PaleGold};

std::vector<Reward> rewardsOf(const ActivityCellRecord& cell) { return readRewards(cell.row()[g_GetActivtySearchTitle()], ":"); }

std::string timeLeftOf(const ActivityDetailRecord& record, std::string_view caption) {
  return markup(20, COLOR_RICH::White, caption) + markup(20, COLOR_RICH::Green, g_GetActivitFormatTime(record.secondsLeft()));
}

// `had` outweighs `can`: an entry with both shows just the stamp, without button or dot. With
// neither, the button stays visible but grey, and has no dot.
void showClaim(const Widgets& on, const ClaimButton& claim, bool can, bool had) {
  on.showIf(had, claim.stamp);
  on.showIf(!had, claim.button);
  on.showIf(!had && can, claim.dot);
  on.grey(claim.button, !can);
}
void showClaim(const Widgets& on, const ClaimButton& claim, const ActivityCellRecord& cell) {
  showClaim(on, claim, cell.can, cell.get);
}

ClaimLine::ClaimLine(std::string_view layout) : Row(layout) {
  onTap("claim", [this] { claim(entry()); });
}

void ClaimLine::draw(const ActivityCellRecord& cell) {
  write("text", cell.row()["文字1|text1"]);
  showClaim(*this, {}, cell);
}

void ClaimLine::add(std::string_view markup) { write("text", widget<Label>("text")->markup() + std::string(markup)); }

void ClaimLine::caption(std::string_view markup, std::string_view done) {
  write("claim text", markup);
  // The operator's pictures of whole stamps.
  constexpr std::pair<std::string_view, const char*> stamps[] = {
      {"已领取", "jingcaihuodong/yilingqu"}, {"已兑换", "tehuihuodong/yiduihuan"}, {"已购买", "jingcaihuodong2/yigoumai"}};
  const auto* const theirs = std::ranges::find(stamps, done, &std::pair<std::string_view, const char*>::first);
  const Ref<Image> stamp = widget<Image>("stamp");
  // If the picture is drawn, the stamp's own look and words are emptied, since it shows both. Any
  // other `done`, or a picture that can't be drawn, gets the plain stamp with `done` written on
  // it.
  const bool isDrawn = theirs != std::end(stamps) && stamp && showDrawn(*stamp, {theirs->second});
  if (isDrawn) stamp->clear();
  else stamp->wear("stamp");
  write("stamp text", isDrawn ? "" : done);
}

void ClaimLine::writeProgress(const ActivityCellRecord& cell, std::int64_t reached) {
  const TableRow row = cell.row();
  const std::string_view words = row["文字1|text1"].text();
  const std::size_t mark = words.find("##");
  // Without a mark, this takes the whole text and no progress follows. Words behind the mark are
  // dropped: "Spend## today" with 40 of 60 becomes "Spend (40/60)", red until 60 is reached.
  write("text", words.substr(0, mark));
  if (mark == words.npos) return;
  const std::int64_t goal = row["关键字1|key1"];
  add(markup(20, reached < goal ? COLOR_RICH::Red : COLOR_RICH::Green,
             " (" + std::to_string(reached) + "/" + std::to_string(goal) + ")"));
}

void ClaimLine::tellSteps(const ActivityCellRecord& cell, std::string_view wordsColour, std::string_view countColour) {
  const TableRow row = cell.row();
  const int limit = row["次数限制|limitNum"], left = cell.timesLeft();
  const std::int64_t step = row["关键字1|key1"], reached = step > 0 ? cell.dbindexvalue / step : 0;
  // With a step of 100, a value of 350 and 1 reward taken, 3 steps are reached and 3 - 1 = 2 can
  // be claimed, but no more than `left`. A step of 0 counts as nothing reached, which avoids
  // dividing by it.
  const auto atOnce = std::clamp<std::int64_t>(reached - cell.nAwardedTime, 0, left);
  add("\n" + markup(20, wordsColour, "剩余次数：") + markup(20, countColour, std::to_string(left) + "/" + std::to_string(limit)) +
      markup(20, wordsColour, "次"));
  caption("领 取(" + std::to_string(atOnce) + ")", "已领取");
}

void RewardLine::draw(const ActivityCellRecord& cell) {
  ClaimLine::draw(cell);
  std::vector<Reward> rewards = rewardsOf(cell);
  if (rewards.size() > places) rewards.resize(places);
  g_InitItemCell(*this, {.slots = inRow("slot1", 6), .scale = 0.8f}, rewards);
}

void PrizeLine::draw(const ActivityCellRecord& cell) {
  write("text", cell.row()["文字1|text1"]);
  write("note", markup(22, COLOR_RICH::White, "奖励系统自动发放"), Align::centre);
  g_InitItemCell(*this, {.slots = inRow("slot1", 5), .scale = 0.8f}, rewardsOf(cell));
}

ExchangeLine::ExchangeLine() : ClaimLine("特惠活动11") {}

void ExchangeLine::draw(const ActivityCellRecord& cell) {
  ClaimLine::draw(cell);
  std::vector<Reward> costs;
  for (const auto& [item, count] : exchangeCosts(cell.row())) costs.push_back({item, static_cast<double>(count)});
  const std::vector<Reward> rewards = rewardsOf(cell);
  g_InitItemCell(*this, {.slots = inRow("cost1", 4), .scale = 0.8f}, costs);
  // The signs stand between neighbouring costs: three costs show two signs, a single cost none.
  for (int plus = 0; plus < 3; ++plus) showIf(plus + 1 < std::ssize(costs), nth("plus1", plus));
  showIf(!rewards.empty(), "reward");
  if (!rewards.empty()) iconIn(widget("reward"), 0.8f).setItemData(rewards[0].itemId, rewards[0].count);
  // Replaces the text that ClaimLine::draw has written, so it must come later.
  write("text",
        paleGold("限兑：") + markup(22, cell.get ? COLOR_RICH::Red : COLOR_RICH::Green, cell.timesLeft()) + paleGold("次"),
        Align::centre);
}
