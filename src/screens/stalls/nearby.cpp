/*
 * Lists the other players' stalls and the goods of the selected one, narrowed by two filters or by
 * a search for words. Both ways of narrowing set `wanted`, a test for single goods, and have
 * update() select the first stall that passes. Selecting a keeper asks for his goods, which appear
 * when the stall record changes and update() runs again. The chosen filter entries live outside
 * the page, so they outlast it.
 */
#include <algorithm>

#include "base/screen.h"
#include "base/settings.h"
#include "engine/change.h"
#include "engine/window.h"
#include "screens/chat.h"
#include "screens/kit/button_words.h"
#include "screens/kit/choice_menu.h"
#include "screens/kit/occupant.h"
#include "screens/stalls/pages.h"
#include "state/chat_text.h"
#include "state/insurance.h"
#include "state/per_sign_in.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;

// The position of an entry is what `choices` stores and passesFilters() calculates with, so
// entries can't be reordered alone. The number of filters must fit the array in `choices`.
const struct {
  Tag button, caption;
  std::vector<std::string_view> choices;
} filters[] = {{"filter0", "filter0 text", {"全部", "装备", "道具"}},
               {"filter1", "filter1 text", {"通用", "战士", "法师", "道士"}}};
PerSignIn<std::array<int, 2>> choices;  // the chosen entry of each filter

bool isEquipment(const StallGoods& good) {
  constexpr int treasure = 13;
  const int type = itemType(good.item.dwBaseID);
  return type == ITEM_TYPE_EQUIP || type == treasure;
}

// Entry 0 of a filter lets everything through. For the type, 1 wants equipment and 2 wants
// everything else. For the class, entry 2 accepts the table values 1 (2 - 1) and 3, which stands
// for every class; goods without a value pass only entry 0.
bool passesFilters(const StallGoods& good) {
  constexpr int everyClass = 3;
  const auto [type, job] = *choices;
  const Cell itsJob = mydb_item_base_tbl[good.item.dwBaseID]["职业类型|dwOccupation"];
  return (type == 0 || isEquipment(good) == (type == 1)) &&
         (job == 0 || (!itsJob.empty() && (itsJob == job - 1 || itsJob == everyClass)));
}

struct Keeper {
  std::string name;
  bool selected;
};
class KeeperRow : public Row<Keeper> {
 public:
  explicit KeeperRow(const std::function<void(const std::string&)>& tapped) : Row("摊位3") {
    onTap("choose", [this, tapped] { tapped(entry().name); });
  }
  void draw(const Keeper& keeper) override {
    occupant.is(keeper.name, root());
    widget<Image>("choose")->wear(keeper.selected ? "row.on" : "row.off");
    write("name", markup(22, keeper.selected ? Yellow : White, plainText(keeper.name)));
  }

 private:
  Occupant occupant;
};

}  // namespace

NearbyStalls::NearbyStalls() : TabPart("摊位1") {
  for (const Tag rows : {Tag("keepers"), Tag("goods")}) list(rows)->showBar(false);
  write("notice", mydb_systemmessage_tbl[680003]["提示内容"]);
  onTap("search", [this] { search(); });
  onTap("chat", [this] { talk(); });
  grey("filter2");  // the third filter has no use yet
  for (int i = 0; i < static_cast<int>(std::size(filters)); ++i)
    onTap(filters[i].button, [this, i] {
      showChoices(widget(filters[i].button), filters[i].choices, [this, i](int choice) { choose(i, choice); });
    });
}

void NearbyStalls::update() {
  const std::int64_t most = mydb_vipconfig_tbl[PlayerPool.getHero()->VIPLevel]["交易额度上限"];
  write("allowance", markup(20, PaleGold, "我的交易额度:") +
                         markup(20, White, std::to_string(InsuredInfo->tradelimit) + "/" + std::to_string(most)));
  for (int i = 0; i < static_cast<int>(std::size(filters)); ++i) write(filters[i].caption, filters[i].choices[(*choices)[i]]);
  writeOnButton(*this, "search", "search text", isSearch ? "清除" : "搜索");
  picture("search", isSearch ? "res/UIEditor/Ostrel/hanghui/shehui.png" : "res/UIEditor/Ostrel/ranking/anniu2.png");

  std::vector<Keeper> listed;
  std::vector<StallGoods> onSale;
  if (const std::optional<StallRecord>& record = GetBaiTanGroupData()) {
    for (const StallRecord::Stall& stall : record->otherinfos) {
      // The hero's own stall is left out. With a test set, one matching item keeps a stall in the
      // list, and a stall without goods drops out; with no test, empty stalls are listed too.
      if (stall.keeper == PlayerPool.getHero()->fullname || (wanted && std::ranges::none_of(stall.items, wanted))) continue;
      // Selects the first stall that passes, once. If none does, the flag stays set and the next
      // update tries again. This must precede the comparison below, so that the new selection is
      // marked in the same pass.
      if (std::exchange(selectsFirst, false)) {
        list("keepers")->toStart();
        select(stall.keeper);
      }
      const bool isSelected = stall.keeper == selected;
      listed.push_back({stall.keeper, isSelected});
      if (isSelected) onSale = stall.items;
    }
  }
  // The selected keeper may have left or been filtered out. His name is kept, so he is marked
  // again if he returns, but title and chat button disappear meanwhile.
  const bool hasSelected = std::ranges::count(listed, true, &Keeper::selected) > 0;
  // An empty list without a record means that the stalls are still unknown, which isn't reported
  // as nothing found.
  const bool foundNothing = listed.empty() && (wanted || GetBaiTanGroupData());
  write("nothing found", !foundNothing ? "" : wanted ? "未搜索到符合条件的道具" : "附近暂时没有人摆摊");
  write("title", hasSelected ? plainText(selected) + "的摊位" : "");
  showIf(hasSelected, "chat");
  showIf(GetBaiTanGroupData() && !hasSelected && !foundNothing, "choose keeper");
  if (GetBaiTanGroupData()) list("keepers").renew<KeeperRow>(std::move(listed), {.gap = 4}, keeperTapped);
  list("goods").renew<GoodsCell>(std::move(onSale), {.gap = 4, .perLine = 2},
                                 std::function([](const StallGoods& good) { PushUI(UI_ButItems(good)); }));
}

// Needs the stall record, which update() ensures by showing the chat button only for a keeper
// found in it. If he has gone since, nothing happens.
void NearbyStalls::talk() const {
  const std::vector<StallRecord::Stall>& stalls = GetBaiTanGroupData()->otherinfos;
  const auto stall = std::ranges::find(stalls, selected, &StallRecord::Stall::keeper);
  if (stall != stalls.end()) setChatTarget({stall->keeper, stall->lev, 0, stall->onlyId});
}

// Asks for the goods even if the keeper was selected before, which refreshes them, but scrolls to
// the top only for another one. It doesn't call update(), because update() itself calls it.
void NearbyStalls::select(const std::string& keeper) {
  if (changeTo(selected, keeper)) list("goods")->toStart();
  askForGoodsOf(keeper);
}

// Lists the goods whose names contain the words, or ends a search and lists all stalls.
void NearbyStalls::search() {
  const Ref<Edit> words = widget<Edit>("words");
  const bool known = GetBaiTanGroupData().has_value();
  // Empty words matter only when a search would begin; ending one needs no words.
  if (!isSearch && words->text().empty()) return known ? PushMsg("请输入关键字") : void();
  if (!words->text().empty()) {  // the words that change the frame rate are settings, which may be empty
    if (words->text() == UtiltityTool.slowFramesWord) setFrameRate(30);
    if (words->text() == UtiltityTool.fastFramesWord) setFrameRate(60);
  }
  // The frame rate words above work even before the stalls are known, a search doesn't.
  if (!known) return;
  if (isSearch) {
    words->write("");
    wanted = {};
    isSearch = false;
  } else {
    isSearch = true;
    // The test keeps a copy of the words, so typing on doesn't alter the result. One matching word
    // is enough: "龙 剑" finds names with either. Empty words are skipped, since an empty text is
    // found in every name.
    wanted = [text = words->text()](const StallGoods& good) {
      const std::string_view name = mydb_item_base_tbl[good.item.dwBaseID]["物品名称|szName"];
      return std::ranges::any_of(Split(text, " "),
                                 [name](const Cell& word) { return !word.empty() && name.find(word) != name.npos; });
    };
  }
  selectsFirst = true;
  update();
}

void NearbyStalls::choose(int filter, int choice) {
  (*choices)[filter] = choice;
  // The test reads `choices` at each call, so it always applies both filters as they stand now.
  if (GetBaiTanGroupData()) wanted = passesFilters;
  selectsFirst = true;
  update();
}
