// A board of treasures. Each exploration wins one of them, and boxes reward the number of explorations.
#include <algorithm>
#include <deque>

#include "base/globals.h"
#include "base/request_end.h"
#include "engine/image.h"
#include "screens/bag.h"
#include "screens/dialogs.h"
#include "screens/kit/dates.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/lone_activity.h"
#include "screens/kit/steps.h"
#include "screens/kit/suspense.h"
#include "screens/kit/todays_yes.h"
#include "screens/kit/win_log.h"
#include "screens/luck/dragon_tiger.h"
#include "state/amounts.h"
#include "state/hierarch_treasure.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{20, White}, green{20, Green};

// Positions on the board count from 1 to boardSize, while the widgets count from 0. boxes is the
// number of box widgets in the window.
constexpr int boardSize = 22, boxes = 5;
constexpr const char* tooFast = "操作过快，请耐心等待探宝结束";

// Finds a treasure by its position on the board instead of its key. A position without a treasure
// gives an empty row, which callers check.
const TableIndex jiaozhubaozang_tbl_index{mydb_jiaozhubaozang_tbl, {"展示序列"}};
TableRow treasureAt(int position) { return jiaozhubaozang_tbl_index(position); }

// Returns the row of an exploration in the round, from 1. Each has its own price.
TableRow exploration(int number) { return mydb_jiaozhubaoxiang_tbl[number]; }
// The count in the last row. It takes the table's size as the key of that row, so the keys must
// run from 1 without gaps.
int roundLength() { return exploration(static_cast<int>(mydb_jiaozhubaoxiang_tbl.size()))["次数"]; }

// Indexed by the batch flag: 0 for a single exploration, 1 for a batch.
TodaysYes exploresAtOnce[]{TodaysYes("explores once"), TodaysYes("explores a batch")};

// An exploration goes through ask(), which settles the price, and begin(), which sends the
// request. explored() then takes the won rows and lets a light run over the board, one step() at a
// time, until showOutcome() reveals the rest. busy() spans the whole time, and while it holds,
// update() refreshes the points, prices and boxes but not the board and the logs. The sets lit and
// targets decide how a won cell looks in between.
class Activity_HierarchTreasure : public LoneActivity {
 public:
  Activity_HierarchTreasure()
      : LoneActivity("教主宝藏",
                     {.menu = ActivityMenu::HierarchTreasure, .closing = "close", .news = "news", .ask = send_msg_2_183}) {
    for (int position = 1; position <= boardSize; ++position)
      if (const TableRow treasure = treasureAt(position)) {
        const Reward item = prizeOf(treasure);
        iconIn(cell(position)).setItemData(item.itemId, item.count);
        // The showcase has room for one item, so the last treasure marked for it stays.
        if (treasure["极品展示"] == 1) iconIn(widget("showcase"), 1.2f).setItemData(item.itemId, item.count);
      }
    // A box's index in boxRows is also the number of its widgets, which update() relies on.
    for (const TableRow count : mydb_jiaozhubaoxiang_tbl)
      if (HierarchTreasure::isBox(count) && boxRows.size() < boxes) {
        const int place = static_cast<int>(boxRows.size());
        boxRows.push_back(count);
        write(nth("box text", place), white(count["次数"]));
        onTap(nth("box", place), [count] { offer(count); });
      }
    for (int place = static_cast<int>(boxRows.size()); place < boxes; ++place) hide({nth("box", place), nth("box text", place)});
    write("caption0", "探宝1次");
    write("caption1", "探宝" + std::to_string(batchSize) + "次");
    // The flag doubles as the number in the widget names: "explore" 0 is the single one and 1 the
    // batch.
    for (const bool batch : {false, true}) onTap(nth("explore", batch), [this, batch] { ask(batch); });
    onTap("reset", [this] { askForReset(); });
    onTap("about", [this] { tellAbout(); });
    listen(hierarchTreasureChanged, [this] { update(); });
    listen(treasureExplored, [this](const std::vector<int>& won) { explored(won); });
    update();
  }

  void draw(const ActivityDetailRecord&) override {}

  void update() override {
    const int points = hierarchTreasure->nJF, resets = hierarchTreasure->nTimes;
    if (!busy()) showOutcome();
    write("reset text", "活动重置(" + std::to_string(resets) + ")");
    grey("reset", resets <= 0);
    write("points", markup(24, White, points));
    for (const bool batch : {false, true}) {
      const std::int64_t price = priceOf(batch);
      grey(nth("explore", batch), !canExplore());
      write(nth("price", batch), white(canExplore() ? std::to_string(price) : "--"));
    }
    const Ref<Image> fill = widget<Image>("progress fill");
    // With 30 points in a round of 40, three quarters of the bar are shown. max prevents a
    // division by zero if the round has no length, and the clamp holds the bar within its picture.
    const float share = static_cast<float>(points) / static_cast<float>(std::max(roundLength(), 1));
    fill->showLeft(fill->size().width * std::clamp(share, 0.f, 1.f));
    for (std::size_t i = 0; i < boxRows.size(); ++i) {
      const int place = static_cast<int>(i);
      const bool waits = hierarchTreasure->canClaim(boxRows[i]);
      (waits ? FUN_Shader_Close : FUN_Shader_HD)(widget(nth("box", place)));
      showIf(waits, nth("box dot", place));
    }
  }

 private:
  NodeRef cell(int position) const { return widget(nth("cell", position - 1)); }
  Ref<Image> light(int position) const { return widget<Image>(nth("light", position - 1)); }

  static int cellsLeft() { return roundLength() - hierarchTreasure->nJF; }
  // nJF is both the points and the number of explorations made in this round, so the next one is
  // nJF + 1. Without a row for it, the round is over.
  static bool canExplore() { return static_cast<bool>(exploration(hierarchTreasure->nJF + 1)); }
  // A batch shrinks to what is left: with a batch size of 10 and 4 cells left, it is 4.
  int timesOf(bool batch) const { return batch ? std::min(cellsLeft(), batchSize) : 1; }
  // Adds up the rows of the coming explorations, as each has its own price. After 5 explorations,
  // a batch of 10 adds rows 6 to 15.
  std::int64_t priceOf(bool batch) const {
    std::int64_t price = 0;
    for (int i = 1; i <= timesOf(batch); ++i) price = sumOf(price, exploration(hierarchTreasure->nJF + i)["扣除元宝"]);
    return price;
  }

  // Whether the board shows a treasure as won. Treasures that the running light has yet to reach don't count.
  bool isWon(int position) const {
    return hierarchTreasure->cells.contains(treasureAt(position).key()) && !std::ranges::count(targets, position);
  }
  void showCells() {
    // Drops marks for cells that no longer count as won.
    std::erase_if(lit, [this](int position) { return !isWon(position); });
    for (int position = 1; position <= boardSize; ++position) {
      const bool isLit = lit.contains(position);
      // Cells won earlier turn grey, while those of the last exploration keep their colours under
      // a blinking light.
      iconIn(cell(position)).setLook(isWon(position) && !isLit ? Look::grey : Look::plain);
      // Skips the lines below, which would put out the blinking of a fresh win.
      if (isLit) continue;
      light(position)->stopActions();
      light(position)->setVisible(false);
    }
  }

  // Shows everything that an exploration has won, after the light has stopped.
  void showOutcome() {
    showCells();
    showWins(list("own wins"), hierarchTreasure->log.own, "通过寻宝获得");
    showWins(list("all wins"), hierarchTreasure->log.all, "通过寻宝获得");
  }

  // Whether the box can be claimed is asked through a function, so the window follows the state
  // and not a value from the time of the tap.
  static void offer(const TableRow& box) {
    PushUI(UI_Common_GetRewardTips(
        "本轮宝藏积分达到" + box["次数"] + "点即可领取以下奖励", box["道具"], [box] { return hierarchTreasure->canClaim(box); },
        [row = int(box.key())] { send_msg_2_185(row); }));
  }

  void tellAbout() const {
    // No record of the activity has arrived yet, so there are no dates to tell.
    if (!record().subid) return;
    // One less than the end, so an end at exactly midnight shows the last full day.
    PushUI(UI_CommonTipBox5(markup(22, Green,
                                   "活动时间：" + dateText(record().begintime) + "-" + dateText(record().endsAt() - 1) + "\n" +
                                       record().row()["活动内容描述|text1"])));
  }

  // Checks in turn for a running exploration, the price and unclaimed boxes, and tells the player
  // the first thing that stands in the way.
  void askForReset() {
    const std::int64_t price = globalValue(Global::hierarchResetPrice);
    if (busy()) return PushMsg(tooFast);
    if (PlayerPool.getHero()->dwZhuGold < price) return PushMsg("元宝不足");
    if (hierarchTreasure->boxWaits())
      return PushUI(UI_CommonTipBox("如重置会清空当前宝藏积分，请先领取宝藏奖励。", {.align = Align::centre}));
    const std::string question =
        white("转盘目前进度会进行重置，且宝藏积分将全部清空,重置将消耗") + green(price) + white("元宝\n\n是否确认重置");
    // The question closes if a late answer makes a box claimable, since a reset would lose it.
    PushUI(UI_CommonTipBox([question] { return hierarchTreasure->boxWaits() ? "" : question; },
                           {.onOk = whileOpen(send_msg_2_186), .align = Align::centre}));
  }

  // --- An exploration

  bool busy() const { return answer.running() || steps.running(); }

  void ask(bool batch) {
    if (busy()) return PushMsg(tooFast);
    // A consent given earlier today skips the question, and passing true keeps it in force.
    if (exploresAtOnce[batch]) return begin(batch, true);
    const std::int64_t agreed = priceOf(batch);
    PushUI(UI_CommonTipBox6(white("是否消耗") + green(agreed) + white("元宝\n探宝" + std::to_string(timesOf(batch)) + "次"),
                            {.onRight = whileOpen([this, batch, agreed](bool ticked) {
                               // Goes ahead only if nothing is running and the price is still the
                               // one that the player has seen.
                               if (!busy() && agreed == priceOf(batch)) return begin(batch, ticked);
                               CloseUI_CommonTipBox6();
                               ask(batch);  // a late answer has changed the price, so the player is asked again
                             }),
                             .boxText = "今日不再提示",
                             .leftText = "取消",
                             .rightText = "确定"}));
  }

  // Starts at once, except for a batch that is larger than the rest of the pool, which needs a
  // second consent.
  void begin(bool batch, bool dontAsk) {
    const auto go = [this, batch, dontAsk] {
      // Stored only when the exploration really starts, so declining the second question leaves
      // the setting unchanged.
      exploresAtOnce[batch] = dontAsk;
      // Ends the blinking of the last wins before new ones arrive. showCells() then turns them
      // grey.
      lit.clear();
      showCells();
      const Sent exploration = send_msg_2_184(batch);
      answer = awaitAnswer(exploration);
      // If no light is running by now, because the request failed or no light was needed, nothing
      // else would show what update() held back.
      exploration.whenEnded(whileOpen([this](bool) {
        if (!steps.running()) showOutcome();
      }));
    };
    if (!batch || cellsLeft() >= batchSize) return go();
    // Gives the text while the number of cells left is the one first named, and nothing after a
    // change, which closes the question.
    const auto question = [agreed = cellsLeft()] {
      const std::string left = std::to_string(agreed);
      return agreed == cellsLeft() ? "当前剩余奖池奖励" + left + "个，是否操作" + left + "次抽奖。" : "";
    };
    PushUI(UI_CommonTipBox(question, {.onOk = whileOpen(go), .align = Align::centre}));
  }

  // Gets the keys of the won rows and turns them into positions, leaving out those that aren't on
  // the board.
  void explored(const std::vector<int>& rows) {
    targets.clear();
    for (const int row : rows)
      if (const int position = mydb_jiaozhubaozang_tbl[row]["展示序列"]; position >= 1 && position <= boardSize)
        targets.push_back(position);
    std::ranges::sort(targets);
    // With targets filled, isWon() denies these cells, so they look unwon until the light reaches
    // them.
    showCells();
    int others = 0;
    for (int position = 1; position <= boardSize; ++position) others += isFree(position);
    const auto count = static_cast<int>(targets.size());
    // The targets were counted as free too. With 9 free cells and 3 of them won, 6 others are
    // left.
    others -= count;
    if (others <= 0) {  // the won treasures are the last ones, so no light runs
      // targets is emptied first, so that isWon() accepts the cells when the board is next shown.
      for (const int position : std::exchange(targets, {})) win(position);
      return;
    }
    trail.clear();
    at = laps = 0;
    // The fewer cells there are, the shorter a lap, so the light slows down to stay visible. One
    // treasure among 3 others makes 4 cells at 0.5 s each, or 2 s for a lap; a large board takes
    // one frame per cell.
    const double pace = count == 1 && others <= 3 ? 0.5 : count > 1 && others <= 2 ? 0.05 : oneFrame;
    // Nothing to run to. The end of the request shows the outcome.
    if (!count) return;
    steps = inSteps(pace, [this] {
      if (step()) return true;
      // The light can also stop at the end of its laps with targets left over. Clearing them makes
      // their cells show as won.
      targets.clear();
      showOutcome();
      return false;
    });
  }
  bool isFree(int position) const { return treasureAt(position) && !isWon(position); }

  // Moves the light on by one free cell. It covers as many cells as there are treasures to win. In its third lap, a part of it
  // stays at each of them.
  bool step() {
    // Skips positions without a treasure and cells already won. It can't go round forever, because
    // laps grows with each pass over the board and ends the run at 3.
    do {
      if (++at > boardSize) {
        at = 1;
        ++laps;
      }
      if (laps == 3) {
        shorten(0);
        return false;
      }
    } while (!isFree(at));
    // laps counts completed laps, so 2 means the third one. erase returns how many it removed, and
    // a hit shortens targets and thereby the trail.
    if (laps == 2 && std::erase(targets, at)) {
      win(at);
    } else {
      light(at)->wear("frame.chosen");
      // A cell that blinked before may have been stopped while half faded.
      light(at)->setOpacity(255);
      light(at)->setVisible(true);
      trail.push_back(at);
    }
    // With 3 treasures to win the light is 3 cells long, and after the first win 2.
    shorten(targets.size());
    return !targets.empty();
  }
  // Puts out the oldest cells first, so the light seems to move forward. Cells marked as won keep
  // their light.
  void shorten(std::size_t length) {
    for (; trail.size() > length; trail.pop_front())
      if (!lit.contains(trail.front())) light(trail.front())->setVisible(false);
  }

  // Marks the cell as lit first, so that showCells() leaves its light alone. It then blinks until
  // a later showCells() finds it out of lit.
  void win(int position) {
    lit.insert(position);
    const Ref<Image> mark = light(position);
    mark->show("res/UIEditor/Ostrel/jiaozhubaozang/bufficon2.png");
    mark->setVisible(true);
    constexpr float seconds = 0.6f;
    // Fades down for 0.6 s and up for 0.6 s, so one blink takes 1.2 s.
    mark->run(repeated(sequence({fadeTo(seconds, 80), fadeTo(seconds, 255)}), forEver));
    const Reward item = prizeOf(treasureAt(position));
    const Vec2 from = cell(position)->screenPoint({});
    g_ItemFlyToBag({{item.itemId, item.count, from.x, from.y}});
  }

  // Read once when the page opens, so the caption and the size of a batch agree as long as it
  // stays open.
  const int batchSize = globalValue(Global::hierarchDrawsAtOnce);
  std::vector<TableRow> boxRows;
  std::set<int> lit;         // positions that the last exploration has won
  std::vector<int> targets;  // won positions that the light has yet to reach
  Timer answer, steps;
  // The cells that the moving light covers, the oldest in front.
  std::deque<int> trail;
  // The light's position, 0 before the first step, and the laps that it has completed.
  int at = 0, laps = 0;
  const Suspense suspense{[this] { return busy(); }};
};

Slot<Activity_HierarchTreasure> page;
const ActivityIcon icon{ActivityMenu::HierarchTreasure, HudIcon::hierarchTreasure, [] { return page.open(); }};
// Lit while a box can be claimed; explorations that the player could pay for don't light it.
const ActivityDot dot{ActivityMenu::HierarchTreasure, [] { return hierarchTreasure->boxWaits(); }};

}  // namespace
