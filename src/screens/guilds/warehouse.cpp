/*
 * Lets a member move items between his bag and the guild's warehouse, singly or many at once. Both
 * halves of the page share their code, which looks up tags, texts and the request to send in a
 * table indexed by Way. Events of the bag, the guild and the warehouse lead to update(), which
 * renews the item lists, fits the warehouse into fixed cells and redraws both halves. Taps go
 * through deal(), which marks an item or opens a dialog for it, and confirm() sends the marked
 * ones.
 */
#include "state/guild_warehouse.h"

#include <algorithm>
#include <array>
#include <set>

#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/guilds.h"
#include "screens/guilds/contribution.h"
#include "screens/items.h"
#include "screens/kit/choice.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/occupant.h"
#include "screens/kit/waiting.h"
#include "state/guild.h"
#include "state/per_sign_in.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{20, White}, white22{22, White}, paleGold{22, PaleGold}, paleGold20{20, PaleGold};

// The page has two halves: the hero's items that he can give, and the guild's items that he can take.
enum Way { giving, taking };
// What differs between the two halves. The entries of halves must stand in the order of Way, since
// giving and taking are used as indexes.
struct Half {
  Tag grid, count, button, caption;
  Tag cover;  // covers the other half while the player marks items in this one
  const char *mark, *confirm;
  void (*send)(const Items&);
};
constexpr Half halves[] = {
    {"give items", "give count", "give", "give text", "give cover", "批量捐献", "确定捐献", Send_6_55_Msg},
    {"take items", "take count", "take", "take text", "take cover", "批量提取", "确定提取", Send_6_60_Msg}};
constexpr std::string_view hasChanged = "物品已发生变更，请刷新后重新选择！";
// Set when the player ticks that he doesn't want to be asked again; giving and taking are
// remembered separately.
PerSignIn<bool> giveAtOnce, takeAtOnce;
PerSignIn<double> sortableAgain;  // run time from which the warehouse can be sorted again

struct Shown {
  ItemRecord item;  // id 0: an empty cell
  bool marked = false;
};

class GuildRepositoryCell : public Row<Shown> {
 public:
  GuildRepositoryCell(Way way, const std::function<void(Way, const ItemRecord&)>& tapped) : Row("行会仓库2"), way(way) {
    onTap("cell", [this, tapped] {
      // Reads the entry at the time of the tap, since a redraw may have put another item into the
      // cell. Empty cells ignore taps.
      if (entry().item.i64ItemID) tapped(this->way, entry().item);
    });
  }
  void draw(const Shown& shown) override {
    const ItemRecord& item = shown.item;
    occupant.is(item.i64ItemID, root());
    showIf(item.i64ItemID, "icon");
    showIf(shown.marked, "marked");
    // Cleared before the early return, or a cell that has become empty would keep the points of
    // its former item.
    write("contribution", "");
    if (!item.i64ItemID) return;
    iconIn(widget("icon")).setItemDataByCItem(item);
    iconIn(widget("icon")).setTouchable(false);
    write("contribution", way == giving ? markup(18, Green, "+" + std::to_string(contributionFor(item.dwBaseID)))
                                        : markup(18, Orange, "-" + std::to_string(contributionOf(item.dwBaseID))));
  }

 private:
  const Way way;
  Occupant occupant;
};

// Asks before several items are given or taken at once.
class GuildRepositorySure : public ChoicePage {
 public:
  GuildRepositorySure(const std::string& text, Choice answers) : ChoicePage(form, text, Align::left, std::move(answers)) {}

 private:
  static constexpr ChoiceForm form{"行会仓库4", "本次登录不再提示", Sound::none, true};
};
Slot<GuildRepositorySure> question{[] { return question.open("可增加个人贡献：22\n勾选的物品总数：2", Choice{}); }};

class GuildRepository : public Page {
 public:
  GuildRepository() : Page("行会仓库1") {
    onTap("close", Sound::close, [this] { close(); });
    onTap("sort", [this] { sortAnew(); });
    onTap("all", [this] { markAll(); });
    for (const Way way : {giving, taking}) {
      // The same button first starts marking and then, while marking is on, confirms the choice.
      onTap(halves[way].button, [this, way] {
        if (marks[way]) confirm(way);
        else markMany(way, true);
      });
      onTap(halves[way].cover, [this, way] {
        constexpr double doubleTap = 0.3;
        // exchange stores this tap's time and returns that of the one before: taps at 10.0 and
        // 10.2 are 0.2 seconds apart and end the marking, without sending anything.
        if (runTime() - std::exchange(lastTap, runTime()) < doubleTap) markMany(way, false);
      });
    }
    listen(itemsChanged, [this] { update(); });
    listen(guildChanged, [this] { update(); });
    listen(guildWarehouseChanged, [this] {
      // Must be set before update(), which leaves the capacity blank until the content is known.
      isTold = true;
      waiting.end();
      update();
    });
    every(1, [this] { showSorting(); });
    update();
    waiting.ask(Send_6_57_Msg, isTold);
  }

  void update() override {
    write("contribution", paleGold("个人贡献  ") + markup(22, Green, static_cast<double>(getContributionValue())));
    const std::string held = std::to_string(guildWarehouse->size()) + "/" + std::to_string(GUILD_REPOSITORY_MAX_CAPACITY);
    write("capacity", isTold ? paleGold("仓库容量 ") + white22(held) : "");
    // Both lists have to be renewed before show(), which drops marks by comparing them with these
    // lists.
    here[giving] = inBagOrder(getBagGuildContributeList());
    here[taking] = *guildWarehouse;
    arrange();
    for (const Way way : {giving, taking}) show(way);
    showSorting();
  }

 private:
  // Updates the warehouse's cells. An item that was taken leaves a gap, and new items fill the gaps, so that nothing moves under
  // the player's finger.
  void arrange() {
    // Items that already have a cell are struck from this list, so that the new ones remain. With
    // cells A, B, C and a warehouse of A, C, D, the cell of B empties and D moves in: A, D, C.
    Items news = inBagOrder(*guildWarehouse);
    for (ItemRecord& cell : cells) {
      const auto still = std::ranges::find(news, cell.i64ItemID, &ItemRecord::i64ItemID);
      const bool there = cell.i64ItemID && still != news.end();
      // The record is copied before the erase below, which invalidates the iterator. Copying also
      // brings in a changed stack size.
      cell = there ? *still : ItemRecord{};
      if (there) news.erase(still);
    }
    // Each new item takes the first gap; one that finds none gets no cell.
    for (const ItemRecord& item : news)
      if (const auto gap = std::ranges::find(cells, 0, &ItemRecord::i64ItemID); gap != cells.end()) *gap = item;
  }

  void show(Way way) {
    const Half& half = halves[way];
    // Forgets marks of items that have gone, so that the count is right and confirm() can't choose
    // them.
    std::erase_if(marked[way], [&](std::int64_t id) { return std::ranges::count(here[way], id, &ItemRecord::i64ItemID) == 0; });
    std::vector<Shown> shown;
    const auto add = [&](const ItemRecord& item) { shown.push_back({item, marked[way].contains(item.i64ItemID)}); };
    // The bag's half lists just its items, while the warehouse's half also draws its empty cells,
    // so that gaps stay visible in their places.
    if (way == giving) std::ranges::for_each(here[giving], add);
    else std::ranges::for_each(cells, add);
    list(half.grid).renew<GuildRepositoryCell>(std::move(shown), {.gap = 4, .perLine = 5}, way, tapped);

    const std::string count = std::to_string(marked[way].size()) + "/" + std::to_string(here[way].size());
    write(half.count, way == giving   ? paleGold20("请选择要捐献的物品，已选择") + white(count)
                      : marks[taking] ? paleGold20("已选择") + white(count)
                                      : "");
    write(half.caption, marks[way] ? half.confirm : half.mark);
    // While marking, the button would confirm, which makes no sense with nothing marked. Outside
    // marking it starts the marking and stays usable.
    grey(half.button, marks[way] && marked[way].empty());
    showIf(marks[way], half.cover);
    showIf(marks[giving], "all");
    showIf(here[giving].empty(), "nothing to give");
    picture("all tick", allMarked ? "res/UIEditor/Ostrel/zhuangbei/gouxuan2.png" : "res/UIEditor/Ostrel/zhuangbei/gouxuan1.png");
  }

  // While marking, a tap toggles the mark. Otherwise equipment opens its own page with a button to
  // give or take it, and other items open a page for the number.
  void deal(Way way, const ItemRecord& item) {
    if (marks[way]) {
      // erase returns 0 if the id wasn't marked, and then it is inserted.
      if (!marked[way].erase(item.i64ItemID)) marked[way].insert(item.i64ItemID);
      return show(way);
    }
    if (!mydb_item_equip_tbl.has(item.dwBaseID)) return PushUI(UI_GuildRepositorySetNum(item, way == giving));
    // Runs when the player presses the button, perhaps long after the page of the item opened, so
    // it looks into the current warehouse. It holds copies of way and item and doesn't need this
    // page.
    const auto act = [way, item] {
      const bool there = std::ranges::count(*guildWarehouse, item.i64ItemID, &ItemRecord::i64ItemID) > 0;
      if (way == taking && !there) return PushMsg(hasChanged);  // another member has taken it
      halves[way].send({item});
    };
    PushUI(UI_equipMain(item, {way == giving ? "捐献" : "提取", act}));
  }

  void markMany(Way way, bool starts) {
    marks[way] = starts;
    // Cleared at the start as well as at the end, so that no mark survives into the next round.
    marked[way].clear();
    if (way == giving) allMarked = false;
    update();
  }

  void markAll() {
    allMarked = !allMarked;
    marked[giving].clear();
    if (allMarked)
      for (const ItemRecord& item : here[giving]) marked[giving].insert(item.i64ItemID);
    // Marks of the other half are untouched, so redrawing this one is enough.
    show(giving);
  }

  void confirm(Way way) {
    Items chosen;
    std::int64_t points = 0;
    for (const ItemRecord& item : here[way]) {
      if (!marked[way].contains(item.i64ItemID)) continue;
      chosen.push_back(item);
      // Widened to 64 bits before multiplying, so that big stacks don't overflow. A stack of 3 at
      // 10 points each adds 30.
      points += std::int64_t(item.dwCount) * (way == giving ? contributionFor(item.dwBaseID) : contributionOf(item.dwBaseID));
    }
    // Leaders see the points as well, which show the value of the items, and read that they don't gain or pay them.
    const std::string exception = exceptionForLeaders(way == giving);
    const std::string text = paleGold(way == giving ? "可增加个人贡献：" : "需要消耗个人贡献：") +
                             markup(22, way == giving ? Green : Orange, std::to_string(points)) + "\n" +
                             (exception.empty() ? "" : paleGold(exception) + "\n") + paleGold("勾选的物品总数：") +
                             white22(std::to_string(chosen.size()));
    // Stacks may shrink or go while the question is open: the request contains what is left. If one that he gives is gone, the
    // player has to choose again.
    const std::function<void()> act = whileOpen([this, way, chosen] {
      // Each stack is sent with the smaller of its chosen and its current size: 5 chosen and 3
      // left sends 3, but 5 chosen and 8 there sends 5, the number to which the player agreed.
      Items now;
      for (const ItemRecord& item : chosen)
        if (const auto still = std::ranges::find(here[way], item.i64ItemID, &ItemRecord::i64ItemID); still != here[way].end())
          now.push_back(still->dwCount < item.dwCount ? *still : item);
      // Giving needs each chosen stack to be there still; taking goes on as long as one is left.
      const bool holds = way == giving ? now.size() == chosen.size() : !now.empty();
      if (holds) halves[way].send(now);
      else PushMsg(hasChanged);
      // Taking stays in marking mode; its marks disappear in show() once the items have left the
      // warehouse.
      if (way == giving) markMany(giving, false);
    });
    // Refers to an object of namespace scope, so the answer's callback may still use the reference
    // after this function has returned.
    PerSignIn<bool>& atOnce = way == giving ? giveAtOnce : takeAtOnce;
    if (*atOnce) return act();
    PushUI(question.open(text, Choice{.onRight =
                                          [&atOnce, act](bool ticked) {
                                            *atOnce = ticked;
                                            act();
                                          },
                                      .leftText = "取消",
                                      .rightText = "确定"}));
  }

  void sortAnew() {
    constexpr double rest = 20;
    *sortableAgain = runTime() + rest;
    // With the cells emptied, arrange() finds no old places to keep and fills them from the first
    // on in bag order. This closes the gaps.
    cells.fill({});
    Send_6_57_Msg();
    showSorting();
  }
  void showSorting() {
    // Rounded up, so 19.2 seconds left show as 20 and the button is released no earlier than the
    // time is over. This runs once a second to count down.
    const int wait = static_cast<int>(std::ceil(*sortableAgain - runTime()));
    write("sort text", wait > 0 ? "冷却（" + std::to_string(wait) + "秒）" : "整理");
    grey("sort", wait > 0);
    // Hidden while the player marks items to take, since sorting would move them under his finger.
    showIf(!marks[taking], "sort");
  }

  const std::function<void(Way, const ItemRecord&)> tapped = [this](Way way, const ItemRecord& item) { deal(way, item); };
  Items here[2];
  // Keeps its order between updates, unlike here[taking]; an id of 0 is a gap.
  std::array<ItemRecord, GUILD_REPOSITORY_MAX_CAPACITY> cells{};  // those of the warehouse
  bool marks[2]{};                                                // whether the player is marking items in this half
  std::set<std::int64_t> marked[2];
  bool allMarked = false;
  // An empty list may just mean that no answer has come yet, so only a filled one counts as known
  // from the start.
  bool isTold = !guildWarehouse->empty();  // whether the content of the warehouse is known
  Waiting waiting{*this, halves[taking].grid};
  double lastTap = -1;
};

Slot<GuildRepository> page;

}  // namespace

NodeRef UI_GuildRepository() { return page.open(); }
