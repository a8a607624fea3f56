/*
 * Shows one item with its description, the ways to get it and, if the hero has it, buttons to act
 * on it. The constructor reads the ways from the item's table row once, while update() sets the
 * buttons again whenever the hero's items change. The page works on its own copy of the item,
 * whose id is zero if it was opened from the tables only. A god suit can come along, and then the
 * split button destroys it instead. Stages that drop the item open as a second page, for which the
 * window moves aside and later back.
 */
#include "base/levels.h"
#include "base/screen.h"
#include "screens/bag.h"
#include "screens/chat.h"
#include "screens/dialogs.h"
#include "screens/gains.h"
#include "screens/items.h"
#include "screens/items/time_left.h"
#include "screens/kit/item_actions.h"
#include "screens/kit/item_icon.h"
#include "screens/sieges.h"
#include "state/compound.h"
#include "state/dragon_ridge.h"
#include "state/features.h"
#include "state/function_gate.h"
#include "state/god_suits.h"
#include "state/items.h"
#include "state/known_rows.h"
#include "world/roles.h"

namespace {

constexpr Ink white{20, COLOR_RICH::White}, orange{20, COLOR_RICH::Orange};

// A way to get an item: a feature that the player can open, or only a text.
struct Route {
  // With none, the row is plain text that can't be tapped.
  FunctionId function = features::none;
  std::string title, text;
  std::string icon;
  int openLevel = 0;
};

// Returns nothing if the feature doesn't exist.
std::optional<Route> readRoute(Cell entry, int baseId) {
  // An entry takes one of four forms. "0" gives the placeholder text, "12" is row 12 of
  // functionopen, "205" is row 205 of item_output, since it is above 100, and "f205" is row 205 of
  // functionopen, since the mark lifts that limit.
  const bool marked = entry.starts_with('f');
  if (!marked && entry == 0) return Route{.title = "暂无获取详情", .text = "咦，去哪儿找它呢？问问其他人吧。"};
  const int number = marked ? Cell(entry.substr(1)) : entry;
  if (!marked && number > 100) {
    constexpr int unknown = 101;
    static const TableIndex texts(mydb_item_output_tbl, {"功能ID"});
    TableRow told = texts(number);
    if (!told) {
      debugLog("the table item_output tells nothing of ", number, ", where item ", baseId, " can be had");
      told = mydb_item_output_tbl[unknown];
    }
    return Route{.title = told["功能说明"], .text = told["产出途径说明"]};
  }
  // The caller leaves out a way for which nothing is returned.
  if (!knowsRow(mydb_functionopen_tbl, "functionopen", number)) return {};
  const TableRow row = mydb_functionopen_tbl[number];
  Route route{.function = FunctionId{number},
              .title = row["说明|explain"],
              .text = row["产出途径说明"],
              .icon = "res/img/icon/" + row["左侧ICON|smallIcon"] + ".png",
              .openLevel = row["开启等级|dwOpenLevel"]};
  // An unmarked mall entry shows this item's own mall price instead of the general text. Without a
  // price, the level is cleared along with the function, or the row could still be drawn as
  // locked.
  if (!marked && number == features::shoppingMall) {
    const Cell price = mydb_item_base_tbl[baseId]["商城售价"];
    route.text = price ? price : Cell("");
    if (!price) {  // the mall doesn't sell it
      route.function = features::none;
      route.openLevel = 0;
    }
  }
  return route;
}

class RouteRow : public Row<Route> {
 public:
  explicit RouteRow(std::function<void(FunctionId function)> follow) : Row("背包三级2.5") {
    onTap("way", [this, follow = std::move(follow)] {
      // A locked row answers with the level needed and doesn't call follow, so the list of stages
      // stays open.
      if (isLocked()) return PushMsg("功能未开启，需要达到" + ReincarnationInfo.getShowLv(entry().openLevel).text + "级开启");
      follow(entry().function);
    });
  }
  void draw(const Route& route) override {
    write("way title", markup(22, COLOR_RICH::BGold, route.title));
    write("way text", isLocked() ? "功能暂未开启" : route.text);
    picture("way picture", route.icon);  // without an icon, the layout's picture of a map stays
    enable({"way"}, route.function != 0);
    const Ref<Image> way = widget<Image>("way");
    if (route.function) way->wear("row.off");
    else way->clear();  // words that lead nowhere don't look like a button
    // Both branches are needed, since the same row is drawn again after functionsChanged and may
    // have been unlocked meanwhile.
    if (isLocked()) FUN_Shader_HD(root());
    else FUN_Shader_Close(root());
  }

 private:
  bool isLocked() const { return entry().openLevel > PlayerPool.getHero()->dwLevel; }
};

class BagItem_GainAll : public Page {
 public:
  // Shows an item of the tables, or a certain one. If the hero has it, the window also offers to use, sell or raise it.
  explicit BagItem_GainAll(const ItemRecord& shown, std::optional<GodSuit> own = {}) : Page("背包三级2"), item(shown), suit(own) {
    onTap("close", Sound::close, [this] { close(); });
    // A tap beside the window closes it only for an item with an id. For an item of the tables it
    // just puts the stages away.
    onTap("mask", [this] {
      hideStages();
      if (item.i64ItemID) close();
    });
    // The copy is renewed from the bag at each change, so that the count and the buttons stay
    // right. Once the item is gone, for example sold, the window closes.
    if (PackageInfo.getItemBy64id(item.i64ItemID))
      listen(itemsChanged, [this] {
        const std::optional<ItemRecord> held = PackageInfo.getItemBy64id(item.i64ItemID);
        if (!held) return close();
        item = *held;
        update();
      });
    offerActions();
    update();

    const int baseId = item.dwBaseID;
    std::vector<Route> ways;
    for (const Cell entry : Split(mydb_item_base_tbl[baseId]["产出途径|Accessmethod"], "|"))
      if (std::optional<Route> way = readRoute(entry, baseId)) ways.push_back(std::move(*way));
    // The entry "0" always yields a route, so the result can be dereferenced here.
    if (ways.empty()) ways.push_back(*readRoute(Cell("0"), baseId));
    list("ways").show<RouteRow>(ways, {.gap = 5}, std::function([this](FunctionId function) {
                                  hideStages();
                                  G_OpenNodeByFunID(function);
                                }));
    const auto showArrow = [this] { showIf(!list("ways")->atEnd(), "more ways"); };
    list("ways")->showBar(false);
    list("ways")->onScroll(showArrow);
    // Called once by hand, since the player hasn't scrolled yet.
    showArrow();
    listen(functionsChanged, [this] { list("ways")->refresh(list("ways")->count()); });

    describe();
    // Only an expiring item needs its countdown rewritten each second.
    if (expires(item)) every(1, [this] { describe(); });
    after(0, [this] { showStages(); });  // above the window, which opens only now
  }

  void update() override {
    iconIn(widget("icon")).setItemDataByCItem(item);
    iconIn(widget("icon")).setTouchable(false);
    const int baseId = item.dwBaseID;
    const TableRow row = mydb_item_base_tbl[baseId];
    const std::optional<ItemRecord> held = PackageInfo.getItemBy64id(item.i64ItemID);
    // An item in the warehouse is found by its id too, but it doesn't count as the hero's own
    // here, so it gets none of the buttons that need own.
    const bool own = held && held->btLocation != LocationType::WAREHOUSE;
    const bool sellable = canBeSold(baseId) && !item.onStall;
    showIf(own && row["是否弹出对应面板|Whetherthepopuppanel"] != 0 && !item.onStall, "use");
    // A god suit can be destroyed only while it isn't the one worn.
    const bool canGo = suit && suit->_index != *wornSuit;
    // One button serves two purposes. For a suit it destroys, otherwise it splits a stack: 5
    // pieces of an item that stacks to 99 show it, a single piece doesn't.
    showIf(canGo || (own && !item.onStall && row["最大叠加数量|dwMaxCount"] > 1 && item.dwCount > 1), "split");
    if (suit) write("split text", "摧毁");
    showIf(own, "sell");
    grey("sell", !sellable);
    write("sell text", sellable ? "出售" : "不可出售");
    showIf(own && (row["是否可合成"] != 0 || mydb_item_synthesis_tbl.has(baseId)), "compose");
    showIf(own, "show");
    showIf(own || canGo, "actions");
  }

  int baseId() const { return item.dwBaseID; }

 private:
  // The stages are a page of their own and would otherwise stay open after this window.
  void closed() override { CloseUI_BagItem_GainWay(); }

  // Lists the stages of the story dungeon that drop the item, beside the window.
  void showStages() {
    std::vector<int> stages;
    for (const Cell stage : Split(mydb_item_base_tbl[item.dwBaseID]["产出关卡"], "|"))
      if (stage) stages.push_back(stage);
    // Without stages the window stays in place, and stagesShown stays false so that hideStages()
    // won't move it.
    if (stages.empty()) return;
    stagesShown = true;
    PushUI(UI_BagItem_GainWay(stages));
    widget("window")->run(moveBy(0.3f, {-asideWay, 0}));
  }
  void hideStages() {
    // The flag is cleared in the same step, so repeated calls, such as several taps on the mask,
    // move the window back only once.
    if (!std::exchange(stagesShown, false)) return;
    CloseUI_BagItem_GainWay();
    widget("window")->run(moveBy(0.5f, {asideWay, 0}));
  }

  void describe() {
    const TableRow row = mydb_item_base_tbl[item.dwBaseID];
    const Cell kind = row["道具类型说明|Proptypedescription"];
    const std::string text = markup(24, itemColour(item), itemName(item)) +
                             (kind.empty() ? "" : markup(20, COLOR_RICH::PaleGold, "【" + kind + "】")) +
                             white("\n" + row["文字描述|szDescption"]);
    const std::int64_t validity = row["限定时长|dwUseLength"].integer();
    // An item of the tables has no running time, so its full length of validity is shown instead
    // of the time left.
    const bool isLimited = !item.i64ItemID && validity > 0 && validity != ItemRecord::never;
    write("time", expires(item) ? timeLeftOf(item)
                  : isLimited   ? markup(20, COLOR_RICH::Green, "有效时间:" + formatTime(static_cast<double>(validity)))
                                : "");
    write("description", text);
    const Ref<Label> words = widget<Label>("description");
    // As high as its text, so that the player can scroll through it.
    words->setSize({words->size().width, std::ceil(words->textSize().height)});
  }

  void offerActions() {
    onTap("use", Sound::close, [this] {
      // Copied before close(), because the lines after it still need the item.
      const ItemRecord used = item;
      if (!opensSkills(used.dwBaseID)) close();
      const bool doesSomething = itemType(used.dwBaseID) != ITEM_TYPE_TREASURE && whyUseless(used).empty();
      if (isUsedAtOnce(used) && doesSomething) CloseUI_BagAll();  // the effect may be visible in the world
      useItem(used.i64ItemID);
    });
    onTap("sell", Sound::close, [this] {
      const std::int64_t id = item.i64ItemID;
      close();
      sellItem(id);
    });
    onTap("compose", [this] {
      if (siegeForbids()) return;
      if (isOnDragonRidge()) return PushMsg("魔龙岭中无法进行该操作");
      // An item with a synthesis row of its own goes to the compound page by id. Others go to the
      // general synthesis panel, and the window closes only if that panel opened.
      if (mydb_item_synthesis_tbl.has(item.dwBaseID)) {
        const std::int64_t id = item.i64ItemID;
        close();
        return PushUI(UI_ItemCompound(id));
      }
      if (FunctionOpen.OpenPanelByFunctionId(features::synthesis, {}, item.dwBaseID)) close();
    });
    onTap("split", [this] {
      if (suit) return destroy();
      const std::int64_t id = item.i64ItemID;
      close();
      PushUI(UI_ItemSplit(id));
    });
    onTap("show", [this] {
      showInChat(item);
      close();
      CloseUI_BagAll();
    });
  }

  void destroy() {
    if (siegeForbids()) return close();
    const TableRow row = suitRow(suit->_baseId, suit->_level);
    PushUI(UI_CommonTipBox(white("摧毁") + markup(20, COLOR_RICH_QUALITY[row["套装品质"]], row["套装名称"]) +
                               white("神装将返还") + orange(row["基础经验"]) + white("神装经验，是否确定？"),
                           {.onOk = whileOpen([this] {
                              send_msg_3_84(*suit);
                              close();
                            }),
                            .align = Align::centre}));
  }

  static constexpr float asideWay = 120;
  // Replaced as a whole when the held item changes; handlers read it at the moment of the tap.
  ItemRecord item;
  const std::optional<GodSuit> suit;
  bool stagesShown = false;
};

Slot<BagItem_GainAll> window{[] {
  const Items goods = PackageInfo.getBagGoodsList();
  return goods.empty() ? UI_BagItem_GainAll(GRT_GOLD) : UI_BagItem_GainAllBysItem(goods.front());
}};

}  // namespace

NodeRef UI_BagItem_GainAll(int baseId) { return window.open(ItemRecord{.dwBaseID = baseId}); }
NodeRef UI_BagItem_GainAllBysItem(const ItemRecord& item) { return window.open(item); }
NodeRef UI_BagItem_GainAll(const GodSuit& suit) { return window.open(ItemRecord{.dwBaseID = suit._baseId}, suit); }
void CloseUI_BagItem_GainAll() { window.close(); }
// Returns 0 while the window is closed.
int g_getNowSelectItemId() { return window ? window->baseId() : 0; }
