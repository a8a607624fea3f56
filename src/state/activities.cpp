/*
 * Keeps what the server tells of the running activities and works out which are open, what can be
 * claimed and where a dot belongs. Lists and details arrive as messages, are stored in
 * ActivityInfo and then raise activitiesChanged. Registries take dots by page type or menu and
 * openers by menu; the answer of a registered dot goes before the server's mark.
 * g_OprateCellData() joins a detail with the table's rows, and send_msg_28_59() asks for a detail
 * and notes what the player has looked at.
 */
#include "state/activities.h"

#include <algorithm>
#include <set>

#include "base/messages.h"
#include "base/new_day.h"
#include "base/request_end.h"
#include "base/server_clock.h"
#include "base/text.h"
#include "engine/log.h"
#include "engine/timer.h"
#include "proto/activities.pb.h"
#include "state/activity_types.h"
#include "state/amounts.h"
#include "state/function_gate.h"
#include "state/known_items.h"
#include "state/known_rows.h"
#include "state/merge.h"
#include "state/per_sign_in.h"
#include "state/resources.h"
#include "state/session.h"
#include "world/roles.h"

namespace {

using namespace PageType;
// Pages that sell something. Goods that can be bought at any time are no reason for a dot.
constexpr int shops[] = {discountList, discountShop, valuePacks, oneYuan, breakSky, mergedDiscountShop, jadeShop, presaleShop};
// On these pages, the server can mark new goods by a dot. Once the player has looked at them, it stays hidden until the next day.
// For all but `discountList`, a look at any page of their hub is enough.
constexpr int displays[] = {discountList, discountShop, breakSky};
bool isDisplay(int mainId) { return std::ranges::count(displays, pageTypeOf(mainId)) > 0; }
PerSignIn<std::set<int>> displaysSeen;
const Listening newGoods = dayBegan.listen([] {
  displaysSeen->clear();
  activitiesChanged();
});
// The server's mark alone isn't enough: an id in displaysSeen stays without a dot until dayBegan
// clears the set.
bool calls(int mainId, const Activities::Running& activity) { return activity.hasdot && !displaysSeen->contains(mainId); }
constexpr int rebates[] = {ingotRebate, goldRebate};

// For these activities the server's mark is ignored. Shops and the treasureBoxSold page are quiet
// in any menu; in the Open menu, so are two recharge pages and the rows at place 2 of a group.
// hasDot() lets the displays through all the same.
bool isQuiet(int mainId) {
  const int type = pageTypeOf(mainId);
  if (type == treasureBoxSold || std::ranges::count(shops, type)) return true;
  if (menuOf(mainId) != ActivityMenu::Open) return false;
  const bool withoutTab = type == cumulativeRecharge || type == sharedRecharge;
  const bool offersOfGroup = groupOf(mainId) && mydb_huodongzhu_tbl[mainId]["组位置"] == 2;
  return withoutTab || offersOfGroup;
}

// Rebates are judged entry by entry, because one whose second key is "0" doesn't count. Elsewhere
// the masks decide: 0b111 claimable and 0b011 claimed leave 0b100, so something is waiting.
bool canClaim(const ActivityDetailRecord& record) {
  const int type = record.pageType();
  if (type == sevenDayPurchase || std::ranges::count(shops, type)) return false;
  if (std::ranges::count(rebates, type))
    return std::ranges::any_of(g_OprateCellData(record), [](const ActivityCellRecord& cell) {
      return cell.can && !cell.get && cell.row()["关键字2|key2"].text() != "0";
    });
  return (record.canAwardBit & ~record.awardedBit) != 0;
}

auto& openers() {
  // Built at the first call, so objects that register during static initialisation find the map
  // ready in whatever order the files are initialised.
  static std::map<ActivityMenu, std::function<NodeRef()>> openers;
  return openers;
}
template <class Key>
auto& dots() {
  static std::map<Key, ActivityDot::Question> dots;
  return dots;
}

bool purchaseShown = false;  // the seven-day purchase has a dot until the player has seen it, once in each run of the client

// Rows unknown to the table are dropped. The seven-day purchase ignores the server's mark and goes
// by purchaseShown.
void note(const activities::ActivityRow& row) {
  if (!knowsRow(mydb_huodongzhu_tbl, "huodongzhu", row.subid())) return;
  const bool isPurchase = pageTypeOf(row.subid()) == sevenDayPurchase;
  ActivityInfo->running[row.subid()] = {row.isopen(), isPurchase ? !purchaseShown : row.hasdot()};
}

const On<activities::RunningActivities> allTold{[](const activities::RunningActivities& all) {
  ActivityInfo->running.clear();
  for (const activities::ActivityRow& row : all.rows()) note(row);
  activitiesChanged();
}};

const On<activities::ActivityList> listTold{[](const activities::ActivityList& list) {
  const auto menu = static_cast<ActivityMenu>(list.menu());
  // Only this menu is replaced; erasing first removes activities that the new list no longer has.
  std::erase_if(ActivityInfo->running, [&](const auto& known) { return menuOf(known.first) == menu; });
  for (const activities::ActivityRow& row : list.rows()) note(row);
  // Must follow the loop: the first list with the purchase open still gives it a dot, and the next
  // one doesn't.
  purchaseShown |= g_getOpenActivityByType(menu, sevenDayPurchase);
  activitiesChanged();
}};

const On<activities::ActivityDetail> detailTold{[](const activities::ActivityDetail& told) {
  if (!mydb_huodongzhu_tbl.has(told.subid())) return;
  ActivityDetailRecord record{.subid = told.subid(),
                              .awardedBit = told.awardedbit(),
                              .canAwardBit = told.canawardbit(),
                              .dayYB = told.dayyb(),
                              .dbindexvalue = told.dbindexvalue(),
                              .begintime = momentTold(told.begintime()),
                              .duretime = told.duretime(),
                              .rank = told.has_rank() ? told.rank() : -1,
                              .rankvalue = told.rankvalue()};
  for (const auto& entry : told.infos())
    record.infos.push_back({entry.subid(), countOf(entry.nawardedtime()), entry.value(), entry.oavalue()});
  if (menuOf(record.subid) == ActivityMenu::Open) {
    constexpr int byRecharge = 15;
    ActivityInfo->rechargedToday = record.dayYB;
    if (record.row()["排行榜结算类型|RankkprizeType"] == byRecharge) ActivityInfo->rechargedInOpening = record.rankvalue;
  }
  // The detail overrides the mark from the list. For a shop canClaim() is false, so its mark is
  // cleared once the detail arrives.
  ActivityInfo->running[told.subid()].hasdot = canClaim(record);
  if (record.pageType() == sevenDayPurchase)  // its days share a tab, so the player has seen them all
    for (auto& [mainId, activity] : ActivityInfo->running)
      if (pageTypeOf(mainId) == sevenDayPurchase) activity.hasdot = false;
  // Stored before the events are raised, so that listeners can read it. The record is moved from
  // here and must not be used afterwards.
  ActivityInfo->details[told.subid()] = std::move(record);
  activitiesChanged();
  activityDetailTold(told.subid());
}};

// hasDot() asks about the bundles directly, so their changes must be passed on.
const Listening bundleDots = bundlesChanged.listen([] { activitiesChanged(); });

// What the registered ActivityDots answer now. Their answers can change with the hero's money or the day, without a message.
std::vector<std::optional<bool>> ownAnswers() {
  // The maps keep their keys in order, so two results can be compared place by place.
  std::vector<std::optional<bool>> answers;
  for (const auto& [type, waits] : dots<int>()) answers.push_back(waits());
  for (const auto& [menu, waits] : dots<ActivityMenu>()) answers.push_back(waits());
  return answers;
}
std::vector<std::optional<bool>> shown;
// Raising the event also refreshes the remembered answers, so a change is announced once: a turn
// from false to true raises it, and the next call finds both equal and stays silent.
void showNewAnswers() {
  if (ownAnswers() != shown) activitiesChanged();
}
PerLogin<Timer> clock;
// Besides heroChanged, a repeating timer compares the answers, since time alone can change them.
const Listening follow[] = {activitiesChanged.listen([] { shown = ownAnswers(); }), heroChanged.listen(showNewAnswers),
                            worldEntered.listen([] { *clock = every(5, showNewAnswers); })};

const TableIndex huodongzi_tbl_index{mydb_huodongzi_tbl, {"主条目|mainId"}};
const TableIndex byMenu{mydb_huodongzhu_tbl, {"活动类型|ntype"}};

}  // namespace

ActivityMenu menuOf(int mainId) { return static_cast<ActivityMenu>(int(mydb_huodongzhu_tbl[mainId]["活动类型|ntype"])); }
int pageTypeOf(int mainId) { return mydb_huodongzhu_tbl[mainId]["nActivityType"]; }
int groupOf(int mainId) { return mydb_huodongzhu_tbl[mainId]["关联组"]; }
const std::vector<TableRow>& entriesOf(int mainId) { return huodongzi_tbl_index.all(mainId); }

double ActivityDetailRecord::secondsLeft() const { return static_cast<double>(endsAt()) - server.clock(); }

int ActivityCellRecord::timesLeft() const { return std::max(0, int(row()["次数限制|limitNum"]) - nAwardedTime); }

// The entries as the table has them, without anything the server told: the base that
// g_OprateCellData() fills in.
std::vector<ActivityCellRecord> g_OprateCellData_Empty(int mainId) {
  std::vector<ActivityCellRecord> cells;
  for (const TableRow row : entriesOf(mainId)) cells.push_back({.id = row.key(), .mainid = mainId});
  if (cells.empty()) debugLog("活动子表找不到数据===>", mainId);
  return cells;
}

std::vector<ActivityCellRecord> g_OprateCellData(const ActivityDetailRecord& record) {
  std::vector<ActivityCellRecord> cells = g_OprateCellData_Empty(record.subid);
  // In the hub of the server's first days, and on these pages, the masks are ordered by sub ids.
  constexpr int bySubIds[] = {jadeHall, cumulativeRecharge, sharedRecharge};
  const bool bySubId = menuOf(record.subid) == ActivityMenu::Open || std::ranges::count(bySubIds, record.pageType());
  if (bySubId)
    std::ranges::stable_sort(cells, {}, [](const ActivityCellRecord& cell) { return int(cell.row()["子条目|subId"]); });
  for (std::size_t i = 0; i < cells.size(); ++i) {
    ActivityCellRecord& cell = cells[i];
    // When ordered by sub ids, sub id 3 reads bit 2 whatever the row's position. A sub id of 0
    // wraps round to a huge place, which the checks below refuse; they also keep the shift within
    // 32 bits.
    const std::size_t place = bySubId ? static_cast<std::size_t>(int(cell.row()["子条目|subId"])) - 1 : i;
    cell.can = place < 32 && record.canAwardBit >> place & 1;
    cell.get = place < 32 && record.awardedBit >> place & 1;
    cell.dayYB = record.dayYB;
    cell.dbindexvalue = record.dbindexvalue;
    cell.begintime = record.begintime;
    // An entry is matched by its sub id first. Failing that, one without an id at the row's own
    // place is taken; with neither, the cell keeps its defaults.
    auto entry = std::ranges::find(record.infos, int(cell.row()["子条目|subId"]), &ActivityDetailRecord::Entry::subid);
    if (entry == record.infos.end() && place < record.infos.size() && !record.infos[place].subid)
      entry = record.infos.begin() + static_cast<std::ptrdiff_t>(place);
    if (entry == record.infos.end()) continue;
    cell.nAwardedTime = entry->nAwardedTime;
    cell.value = entry->value;
    cell.oavalue = entry->oavalue;
  }
  return cells;
}

// The needed items read like "501:2|502:1", two of item 501 and one of 502, so each part needs its
// colon. Money follows for each key column that is set. In the jade shop, two things and a price
// become the price and then the two things, which works because the things are counted before the
// money is added.
std::vector<ActivityCost> exchangeCosts(const TableRow& entry) {
  const bool inJade = pageTypeOf(entry["主条目|mainId"]) == jadeShop;
  const std::pair<const char*, int> currencies[] = {
      {"关键字1|key1", GRT_YB}, {"关键字2|key2", GRT_GOLD}, {"关键字3|key3", inJade ? items::blackJade : items::bossCrystal}};
  std::vector<ActivityCost> costs;
  if (const Cell things = entry["所需物品|needItem"])
    for (const Cell thing : Split(things, "|")) costs.push_back({Split(thing, ":")[0], Split(thing, ":")[1]});
  const auto things = static_cast<std::ptrdiff_t>(costs.size());
  for (const auto& [column, item] : currencies)
    if (entry[column]) costs.push_back({item, entry[column]});
  if (inJade) std::ranges::rotate(costs, costs.begin() + things);  // that shop shows the money first
  return costs;
}

// A pack's range includes its start and excludes its end. If several packs fit, the last wins; if
// none does, the result is empty.
std::optional<int> anniversaryOf(int mainId, std::int64_t created) {
  std::optional<int> number;
  for (const TableRow& pack : entriesOf(mainId))
    if (created >= std::int64_t(pack["关键字2|key2"]) && created < std::int64_t(pack["关键字3|key3"]))
      number = pack["子条目|subId"];
  return number;
}

std::string_view g_GetActivtySearchTitle() { return "奖励物品|awardItem"; }

const ActivityDetailRecord* Activities::detail(int mainId) const {
  const auto known = details.find(mainId);
  return known == details.end() ? nullptr : &known->second;
}

// A stored detail only counts while the mark agrees with it. If it had nothing to claim and a new
// list sets the mark, the result is null, as it is for an activity that isn't in the list.
const ActivityDetailRecord* Activities::latest(int mainId) const {
  const auto listed = running.find(mainId);
  const ActivityDetailRecord* const known = detail(mainId);
  return known && listed != running.end() && calls(mainId, listed->second) == canClaim(*known) ? known : nullptr;
}

std::vector<int> Activities::openIn(ActivityMenu menu) const {
  std::vector<int> open;
  for (const TableRow& row : byMenu.all(static_cast<int>(menu)))
    if (const auto known = running.find(row.key()); known != running.end() && known->second.isopen) open.push_back(row.key());
  std::ranges::stable_sort(open, {}, [](int mainId) { return int(mydb_huodongzhu_tbl[mainId]["排序条目|sortId"]); });
  return open;
}

// A question registered for the page type wins over one for the menu, and the menu's isn't asked
// even if the type's gives no answer. Without an answer, the bundles and then the server's mark
// decide.
bool Activities::hasDot(int mainId) const {
  std::optional<bool> own;
  if (const auto ofType = dots<int>().find(pageTypeOf(mainId)); ofType != dots<int>().end()) own = ofType->second();
  else if (const auto ofMenu = dots<ActivityMenu>().find(menuOf(mainId)); ofMenu != dots<ActivityMenu>().end())
    own = ofMenu->second();
  if (own) return *own;
  if (pageTypeOf(mainId) == bundleDeals && g_GetRedDot_CostEffect()) return true;
  const auto activity = running.find(mainId);
  return activity != running.end() && calls(mainId, activity->second) && (isDisplay(mainId) || !isQuiet(mainId));
}

bool Activities::hasDot(ActivityMenu menu) const {
  return std::ranges::any_of(openIn(menu), [this](int mainId) { return hasDot(mainId); });
}

// A second registration for the same key replaces the first.
ActivityDot::ActivityDot(int pageType, Question question) { dots<int>()[pageType] = std::move(question); }
ActivityDot::ActivityDot(ActivityMenu menu, Question question) { dots<ActivityMenu>()[menu] = std::move(question); }
ActivityOpener::ActivityOpener(ActivityMenu menu, std::function<NodeRef()> open) { openers()[menu] = std::move(open); }

bool g_getOpenActivityByType(ActivityMenu menu, int pageType) {
  return std::ranges::count(ActivityInfo->openIn(menu), pageType, pageTypeOf) > 0;
}

Sent send_msg_28_17(ActivityMenu menu, bool opens) {
  activities::ActivityListRequest request;
  request.set_menu(static_cast<int>(menu));
  const Sent sent = send(request);
  return opens ? sent.thenOpen([menu] { openActivities(menu); }) : sent;
}
void openActivities(ActivityMenu menu) {
  const auto opener = openers().find(menu);
  if (opener == openers().end()) tellNotAvailable();
  else PushUI(opener->second());
}

namespace {
Sent ask(ActivityMenu menu, int mainId) {
  activities::ActivityDetailRequest request;
  request.set_ntype(static_cast<int>(menu));
  request.set_mainid(mainId);
  return send(request);
}
}  // namespace

// Asks for a detail because the player looks at the page, so it also records the look; askAgain()
// only sends the request and leaves lookedAt and displaysSeen alone.
Sent send_msg_28_59(ActivityMenu menu, int mainId) {
  ActivityInfo->lookedAt = mainId;
  for (const auto& [other, activity] : ActivityInfo->running) {
    const bool isSeenWithIt = pageTypeOf(other) != discountList && menuOf(other) == menu;
    if (isDisplay(other) && (isSeenWithIt || other == mainId)) displaysSeen->insert(other);
  }
  return ask(menu, mainId);
}
void askAgain(int mainId) { ask(menuOf(mainId), mainId); }

void send_msg_28_18(int mainId, int subId) {
  activities::ActivityClaim request;
  request.set_mainid(mainId);
  request.set_subid(subId);
  send(request).whenEnded([mainId](RequestEnd end) {
    if (end.refused) askAgain(mainId);  // another player may have had the last one
  });
}
// The request takes the sub id, not the row's key that the cell holds as its id.
void claim(const ActivityCellRecord& cell) { send_msg_28_18(cell.mainid, cell.row()["子条目|subId"]); }
