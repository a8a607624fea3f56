// The player smashes pumpkins on a board. Tapping one selects it together with all pumpkins of the same kind that touch it.
#include "state/pumpkins.h"

#include <algorithm>
#include <set>

#include "base/globals.h"
#include "base/red_dots.h"
#include "base/request_end.h"
#include "base/screen.h"
#include "engine/stage.h"
#include "screens/dialogs.h"
#include "screens/festivals.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/slots.h"
#include "screens/kit/suspense.h"
#include "screens/kit/tabs.h"
#include "screens/shop.h"
#include "state/activity_types.h"
#include "world/roles.h"

namespace {

constexpr Ink white{20, COLOR_RICH::White}, green{20, COLOR_RICH::Green};

// Places are numbered row by row from the top left, so a place is row * side + column. Adding side
// gives the place below.
constexpr int side = PumpkinBoard::side, places = side * side;
constexpr float cellSize = 120;
// The first index is the kind and the second tells whether the pumpkin is selected. Kind 0 is an
// empty place, and its two pointers are null.
constexpr const char* faces[][2] = {{}, {"wogua1", "wugua2"}, {"nangua1", "nangua2"}, {"kulou1", "kulou2"}};

std::string face(int kind, bool chosen) {
  // Kind 0 must be caught here, because a null pointer can't be added to a string. Kind 2 gives
  // "nangua1", or "nangua2" when selected.
  return kind ? std::string("res/UIEditor/Ostrel/nanguadazuozhan/") + faces[kind][chosen] + ".png" : "";
}

// Returns the places of the same kind that are connected with this one by their sides.
std::set<int> groupAt(const std::array<int, places>& kinds, int place) {
  // The set is the result and also the record of places already visited. The vector holds those
  // whose neighbours haven't been looked at yet.
  std::set<int> group{place};
  std::vector<int> open{place};
  while (!open.empty()) {
    const int at = open.back(), row = at / side, column = at % side;
    open.pop_back();
    for (const auto& [down, right] : {std::pair{-1, 0}, {1, 0}, {0, -1}, {0, 1}}) {
      const int y = row + down, x = column + right, next = y * side + x;
      // The borders are tested before kinds is read. Testing x matters even where next is a valid
      // index: one step right of the last column is the first place of the next row, which isn't a
      // neighbour.
      if (y < 0 || y >= side || x < 0 || x >= side || kinds[next] != kinds[place]) continue;
      // insert() succeeds only for a new place, so no place is opened twice and the loop ends.
      if (group.insert(next).second) open.push_back(next);
    }
  }
  return group;
}

class QuestRow : public Row<int> {
 public:
  explicit QuestRow(ActivityMenu edition) : Row("南瓜大作战1"), edition(edition) {
    onTap("claim", [this] { send_msg_2_152(entry()); });
  }
  void draw(const int& id) override {
    using namespace COLOR_RICH;
    const TableRow row = pumpkinQuests(edition)[id];
    const PumpkinQuest quest = (*pumpkinQuestLog)[id];
    // At least 1 is wanted, because the number is a divisor below. The remaining claims can't go
    // below 0, even if more were claimed than the table allows.
    const int wanted = std::max<int>(1, row["所需次数"]), left = std::max(0, int(row["任务次数"]) - quest.claimed);
    write("text", white(row["描述"] + "  ") + green("(" + std::to_string(quest.times) + "/" + std::to_string(wanted) + ")"));
    write("limit", white("限领") + markup(20, left ? Green : Red, left) + white("次"));
    // With 7 done and 3 wanted, two rewards are ready. If only one claim is left, the button
    // offers 1.
    const int atOnce = std::min(quest.times / wanted, left);
    write("claim text", atOnce > 0 ? "领 取(" + std::to_string(atOnce) + ")" : "领 取 ");
    // Status 0 shows a grey button, 1 an active button with a dot, and anything higher a stamp in
    // place of the button.
    showIf(quest.status <= 1, "claim");
    grey("claim", quest.status == 0);
    showIf(quest.status == 1, "dot");
    showIf(quest.status > 1, "stamp");
    g_InitItemCell(*this, {.slots = inRow("slot1", 4), .scale = 0.7f},
                   row["奖励物品"] ? readRewards(row["奖励物品"], ":") : std::vector<Reward>());
  }

 private:
  const ActivityMenu edition;
};

// Shows the rewards for one kind.
class PumpkinReward : public Page {
 public:
  PumpkinReward(int kind, ActivityMenu edition) : Page("南瓜大作战2") {
    onTap("close", Sound::close, [this] { close(); });
    const TableRow row = pumpkinRewards(edition)[kind];
    add(row["奖励物品"], "xiaochujiangli");
    add(row["额外奖励物品"], "jishajiangli");
  }

 private:
  void add(const Cell& rewards, const std::string& title) const {
    // The table marks missing rewards by an empty cell or by the word "nil". Neither gets a block
    // with a heading.
    if (!rewards || rewards.text() == "nil") return;
    const Widgets block("南瓜大作战4");
    block.picture("heading", "res/UIEditor/Ostrel/nanguadazuozhan/" + title + ".png");
    const std::vector<Reward> items = readRewards(rewards, ":");
    g_InitItemCell(block, {.slots = inRow("slot1", 12)}, items);
    for (int i = 0; i < std::min<int>(12, static_cast<int>(items.size())); ++i)
      block.write(nth("name1", i),
                  markup(18, itemColour(items[i].itemId), g_LimitStrLength(itemName(items[i].itemId), 5, "...")));
    // Items are in lines of four. The block shrinks by the lines that aren't needed.
    constexpr float line = 120;
    // The block is made for three lines. Five items need (5 - 1) / 4 + 1 = 2 lines, so one line of
    // 120 is spare; up to four items leave 240, and nine or more leave nothing. The limit of 11
    // keeps longer lists at three lines.
    const float spare = line * static_cast<float>(2 - std::min<std::size_t>(items.size() - 1, 11) / 4);
    // Positions are measured from the lower edge. Moving the children down by the height that is
    // cut off keeps their distance from the upper edge.
    for (const Held<Node>& child : block.root().children()) child->moveBy(0, -spare);
    block.root().setSize({block.root().size().width, block.root().size().height - spare});
    list("rewards")->append(Held<Node>(&block.root()));
  }
};

Slot<PumpkinReward> preview{[] { return preview.open(pumpkin, ActivityMenu::Pumpkin); }};

// Smashing goes through the steps of Smash, and the server's board may change during any of them.
// While they last, told() updates only the counters. The cells therefore keep showing the old
// board until fall() draws the new one.
class ActivityPumpkin : public Page {
 public:
  explicit ActivityPumpkin(ActivityMenu edition) : Page("南瓜大作战"), edition(edition) {
    onTap("close", Sound::close, [this] { close(); });
    onTap("rules", [] { PushUI(UI_ActivityPumpkin_Explain()); });
    onTap("squash", [edition] { PushUI(preview.open(squash, edition)); });
    onTap("pumpkin", [edition] { PushUI(preview.open(pumpkin, edition)); });
    onTap("smash", [this] { smashChosen(); });
    for (int place = 0; place < places; ++place) {
      // The resting positions are noted before anything moves, since fall() shifts the cells and
      // has to bring them back.
      rest[place] = widget(nth("cell1", place))->position();
      onTap(nth("cell1", place), [this, place] { choose(place); });
    }
    write("price", priceOfOne());
    listen(pumpkinsChanged, [this] { told(); });
    // An answer in time arrives before the request ends. It only moves smash to done, and
    // smashed() then starts the animation.
    listen(pumpkinsSmashed, [this](const std::vector<PumpkinPrize>& prizes) {
      won = prizes;
      if (smash == Smash::asked) smash = Smash::done;
      else tellPrizes();  // a late answer has no animation
    });
    listen(pumpkinQuestsChanged, [this] { drawQuests(); });
    listen(heroChanged, [this] { drawCounters(); });
    every(0.5, [this] { tellTime(); });
    // Details are requested for each open activity of this type. If there are several, activity
    // keeps the last one, and tellTime() counts down for that.
    for (const int mainId : ActivityInfo->openIn(edition))
      if (pageTypeOf(mainId) == PageType::pumpkins) send_msg_28_59(edition, activity = mainId);
    // The page first shows what is already known. The answers to the requests below redraw it
    // through the listeners.
    drawBoard();
    drawCounters();
    drawQuests();
    openTab(draws);
    send_msg_2_149();
    send_msg_2_151();
  }

 private:
  enum Tab { draws, quests };
  // A tap on the button leads from none to asked, the prizes lead to done, the end of the request
  // to shown, and the end of the fall back to none. A refusal goes from asked straight back to
  // none.
  enum class Smash { none, asked, done, shown };  // the state of smashing the selected pumpkins

  void openTab(int tab) {
    showIf(tab == draws, "board");
    showIf(tab == quests, "quests");
    if (tab == quests) send_msg_2_151();
  }

  static std::string priceOfOne() { return globalValue(Global::pumpkinPrice); }

  void choose(int place) {
    // The selection is frozen while pumpkins are being smashed, since the animation works on it.
    // An empty place can't be selected.
    if (smash != Smash::none || !pumpkins->kinds[place]) return;
    // The place is kept beside the group, because it is what the server is sent, and told() uses
    // it to find the group again.
    tapped = place;
    chosen = groupAt(pumpkins->kinds, place);
    drawBoard();
  }

  void smashChosen() {
    if (smash != Smash::none) return tellTooFast();
    if (chosen.empty()) return PushMsg("请选择要消除的南瓜");
    // A free turn skips the checks of price and participation.
    if (!pumpkins->free) {
      const auto hero = PlayerPool.getHero();
      const Cell badges = globalValue(Global::badgesForEndlessPumpkins);
      if (globalValue(Global::pumpkinPrice) > hero->dwZhuGold) return PushMsg("元宝不足");
      const auto recharge = whileOpen([this] {
        PushUI(UI_payMain());
        close();
      });
      // Either is enough to go on: a turn left today, or as many badges as lift the daily limit.
      // Only a player with neither is sent to recharge.
      if (!timesLeft() && hero->maxBadge < badges)
        return PushUI(UI_CommonTipBox("本周已累计徽章不足" + badges + "个，请前往充值以获取活动参与机会。",
                                      {.onOk = recharge, .align = Align::centre, .cancelText = "关 闭", .okText = "获取徽章"}));
    }
    smash = Smash::asked;
    // The server gets the column and then the row, both counted from 1. On a board with 5 columns,
    // place 7 is sent as 3, 2. Only the tapped place is sent, not the group.
    send_msg_2_150(tapped % side + 1, tapped / side + 1).whenEnded(whileOpen([this](RequestEnd end) { smashed(end); }));
    handled()->setWaiting(false);  // a waiting button would swallow a second tap, which has an answer: he is too fast
  }

  void told() {
    drawCounters();
    if (smash != Smash::none) return;  // the animation ends with the latest board
    // The new board may have other pumpkins around the tapped place, so the old group could be
    // wrong.
    if (!chosen.empty()) chosen = groupAt(pumpkins->kinds, tapped);
    drawBoard();
  }

  // Lets the smashed pumpkins blink, and then new ones fall into their places.
  void smashed(RequestEnd end) {
    // If smash is still asked, no prizes have come. It must be reset before told(), which wouldn't
    // draw the board otherwise.
    if (smash == Smash::asked) {
      smash = Smash::none;
      if (end.isSilent()) send_msg_2_149();  // without an answer, the board may have changed
      told();
    }
    if (smash != Smash::done) return;  // refused, or not answered in time
    smash = Smash::shown;
    constexpr float blinking = 1;
    // The selection has to survive the blinking, because fall() computes the distances from it.
    for (const int place : chosen) widget(nth("cell1", place))->run(blink(blinking, 5));
    falling = ::after(blinking, [this] { fall(); });
  }

  void fall() {
    constexpr float perCell = 1 / 3.f;
    int longest = 0;
    // The selection is emptied before drawing, so that no cell keeps its mark. From here the cells
    // show the new board, and what remains is to let them drop into place.
    const std::set<int> gone = std::exchange(chosen, {});
    drawBoard();
    for (int place = 0; place < places; ++place) {
      int cells = 0;
      // Counts how far the pumpkin now in this place has fallen. It fell at least by the number of
      // smashed places from here down.
      for (int below = place; below < places; below += side) cells += static_cast<int>(gone.count(below));
      if (cells)
        for (int above = place - side; above >= 0 && gone.contains(above); above -= side) ++cells;
      longest = std::max(longest, cells);
      const NodeRef cell = widget(nth("cell1", place));
      // These cells may just have been blinking, so they are made visible explicitly.
      cell->setVisible(true);
      cell->setPosition(rest[place] + Vec2{0, cellSize * static_cast<float>(cells)});
      // The time grows with the distance, so all cells fall at the same speed: three cells take
      // one second.
      cell->run(moveTo(perCell * static_cast<float>(cells), rest[place]));
    }
    // Waits for the longest fall, so that the player can't select a cell that is still moving.
    falling = ::after(perCell * static_cast<float>(longest), [this] {
      smash = Smash::none;
      // Draws once more, because told() skipped the boards that arrived during the animation.
      drawBoard();
      tellPrizes();
    });
  }

  void tellPrizes() const {
    std::vector<RewardItem> items;
    for (const PumpkinPrize& prize : won)
      items.push_back({prize.id, prize.count, prize.forKill ? std::optional(1) : std::nullopt});
    if (!items.empty()) PushUI_RewardCommonTips(items, {.title = "恭喜获得"});
  }

  void drawBoard() const {
    for (int place = 0; place < places; ++place) {
      const bool isChosen = chosen.contains(place);
      picture(nth("cell1", place), face(pumpkins->kinds[place], isChosen));
      widget(nth("cell1", place))->find("mark")->setVisible(isChosen);
    }
  }

  int timesLeft() const { return std::max<int>(0, globalValue(Global::pumpkinsPerDay) - pumpkins->times); }

  void drawCounters() const {
    constexpr int full = 100;
    for (const auto& [kind, bar, label] : {std::tuple{squash, Tag("squash life fill"), Tag("squash count")},
                                           {pumpkin, Tag("pumpkin life fill"), Tag("pumpkin count")}}) {
      // The bar shows what is left: 30 smashed give 70/100. More than 100 smashed count as 100, so
      // the life never goes below 0.
      const int life = full - std::clamp(pumpkins->smashed[kind], 0, full);
      write(label, std::to_string(life) + "/" + std::to_string(full));
      widget<Image>(bar)->showLeft(widget(bar)->size().width * static_cast<float>(life) / full);
    }
    write("smash text", pumpkins->free ? "免 费" : "消 除");
    showIf(!pumpkins->free, "cost");
    // This is the same threshold as in smashChosen(), so the text says "unlimited" exactly when
    // the daily limit doesn't apply there.
    const bool limited = PlayerPool.getHero()->maxBadge < globalValue(Global::badgesForEndlessPumpkins);
    write("times", limited ? "参与次数：" + std::to_string(timesLeft()) + "次" : "参与次数：无限制");
  }

  void drawQuests() {
    std::vector<int> ids;
    for (const TableRow row : pumpkinQuests(edition)) ids.push_back(row.key());
    list("quest list").renew<QuestRow>(ids, {.gap = 8}, edition);
    tabs.dot(quests, canClaimPumpkinQuest(edition));
  }

  void tellTime() const {
    // There may be no record, for instance while activity is still 0. The line is then empty.
    const ActivityDetailRecord* const record = ActivityInfo->detail(activity);
    write("time left", record ? white("剩余时间：") + green(g_GetActivitFormatTime(record->secondsLeft())) : "", Align::right);
  }

  const ActivityMenu edition;
  int activity = 0, tapped = 0;
  std::set<int> chosen;
  std::array<Vec2, places> rest;
  Smash smash = Smash::none;
  const Suspense suspense{[this] { return smash != Smash::none; }};
  std::vector<PumpkinPrize> won;
  // Holds the wait for the blinking and after it the wait for the fall.
  Timer falling;
  Tabs tabs{*this, "tabs", {"抽 奖", "任 务"}, [this](int tab) { openTab(tab); }};
};

Slot<ActivityPumpkin> page{[] { return page.open(ActivityMenu::Pumpkin); }};
const ActivityOpener openers[] = {{ActivityMenu::Pumpkin, [] { return page.open(ActivityMenu::Pumpkin); }},
                                  {ActivityMenu::Pumpkin_Open, [] { return page.open(ActivityMenu::Pumpkin_Open); }}};

// The edition is a template argument, so each table entry below can be a plain function that takes
// no arguments.
template <ActivityMenu edition>
std::optional<bool> waits() {
  // No quests are known yet, so there is no answer. Returning false would claim that nothing can
  // be claimed.
  if (pumpkinQuestLog->empty()) return {};
  return canClaimPumpkinQuest(edition);
}
const ActivityDot questDots[] = {{ActivityMenu::Pumpkin, waits<ActivityMenu::Pumpkin>},
                                 {ActivityMenu::Pumpkin_Open, waits<ActivityMenu::Pumpkin_Open>}};
template <ActivityMenu edition>
bool hasDot() {
  return ActivityInfo->hasDot(edition);
}
const IconDot dots[] = {
    IconDot(HudIcon::pumpkins, hasDot<ActivityMenu::Pumpkin>, activitiesChanged, pumpkinQuestsChanged),
    IconDot(HudIcon::newServersPumpkins, hasDot<ActivityMenu::Pumpkin_Open>, activitiesChanged, pumpkinQuestsChanged)};

}  // namespace

std::string pumpkinRules() {
  return white(
             "1. 活动期间，消除任意种类南瓜或怪物可获得珍稀道具奖励\n"
             "2. "
             "每消除一枚任意种类的南瓜，南瓜的血条会根据消除数量进行扣除，当南瓜血条降低为0时，即被视为击杀，可获得击杀奖励！\n"
             "3. 活动期间可刷新出银色骷髅（稀有怪物），消除可获得稀有奖励！\n"
             "4. 注意活动标签分为“抽奖”“任务”两栏，请在参与活动时留意任务完成情况，及时领取奖励。\n") +
         green("5. 每日消除机会仅有" + globalValue(Global::pumpkinsPerDay) + "次，特惠活动中已累计充值徽章达到" +
               globalValue(Global::badgesForEndlessPumpkins) + "个的玩家可无限制参与本活动。\n") +
         white("6. 具体道具产出概率请前往官网查看！");
}
