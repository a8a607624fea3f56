/*
 * Shows one piece of equipment with its requirements, power and attributes, compared with what the
 * hero wears in the same place. The three functions at the end open the same window: for a piece
 * by its record, for a piece in a trade, and for a bare entry of the tables. The window keeps a
 * copy of the record, and held() looks up the hero's present one by id; a change of items
 * refreshes the copy and redraws. Which buttons appear depends on where the piece is and whether
 * there is a deal.
 */
#include "base/classes.h"
#include "base/levels.h"
#include "base/request_end.h"
#include "base/screen.h"
#include "screens/bag.h"
#include "screens/items.h"
#include "screens/items/time_left.h"
#include "screens/kit/button_words.h"
#include "screens/kit/item_actions.h"
#include "screens/kit/item_icon.h"
#include "state/companions.h"
#include "state/function_gate.h"
#include "state/items.h"
#include "state/king_equipment.h"
#include "world/roles.h"

namespace {

struct Attribute {
  int type;
  std::int64_t value;
  std::int64_t worn;  // the value of the piece that the hero wears in the same place
};

class AttributeRow : public Row<Attribute> {
 public:
  AttributeRow() : Row("装备属性") {}
  void draw(const Attribute& attribute) override {
    write("attribute", AffixexToAttrTypeStr[attribute.type]);
    write("value", FormatAttrVal(attribute.type, attribute.value));
    const std::int64_t more = attribute.value - attribute.worn;
    // The sign is written separately, so the formatter gets the bare amount: 120 against a worn
    // 150 gives a red -30. Equal values leave the field empty.
    write("more", more == 0 ? ""
                            : markup(20, more > 0 ? COLOR_RICH::Green : COLOR_RICH::Red,
                                     (more > 0 ? "+" : "-") + FormatAttrVal(attribute.type, std::abs(more))));
  }
};

class equipMain : public Page {
 public:
  explicit equipMain(const ItemRecord& shown, ItemDeal offered = {}) : Page("装备信息"), item(shown), deal(std::move(offered)) {
    list("about").write(mydb_item_base_tbl[item.dwBaseID]["文字描述|szDescption"]);
    // Whether the hero has the piece is settled at opening. His own piece closes the window when
    // it is gone, while one that he never had stays open with the copy it came with.
    listen(itemsChanged, [this, isOwn = held().has_value()] {
      if (isOwn && !held()) return close();
      item = held().value_or(item);
      update();
    });
    listen(functionsChanged, [this] { update(); });  // the hero's level may be high enough now
    // Only a piece that expires shows a remaining time, so only that one needs a redraw each
    // second.
    if (expires(item)) every(1, [this] { update(); });
    update();

    onTap("close", Sound::close, [this] { close(); });
    onTap("mask", Sound::close, [this] { close(); });
    onTap("wear", [this] {
      if (deal.act) {
        close();
        return deal.act();
      }
      // Decides at the tap whether to put on or take off, by the piece's present state rather than
      // by the button's text.
      const auto change = [this] {
        if (isOnBody()) takeOff(item.i64ItemID);
        else SendMsg_3_6(item.i64ItemID, wearPlaceOf(item.dwBaseID)->location);
      };
      sentBy(change).whenEnded(whileOpen([this](bool answered) {
        if (answered) close();
      }));
    });
    onTap("ways", [this] {
      // Read before close(), so that nothing of the page is needed afterwards; the sell button
      // does the same with the id.
      const int baseId = item.dwBaseID;
      close();
      PushUI(UI_BagItem_GainAll(baseId));
    });
    onTap("change", [this] {
      const bool inCell = item.btLocation == LocationType::TREASURE_CELL;
      // For a piece in a treasure cell the window asks for the ordinary equipment location
      // instead. Reading the position relies on update(), which hides this button when the piece
      // has no place.
      const NodeRef others =
          UI_ChangeEquipBag({inCell ? LocationType::EQUIP : item.btLocation, placeOf(item.dwBaseID)->position}, item.btIndex);
      // Checked before closing, so the player keeps this window when there is nothing to change
      // to.
      if (!others) return PushMsg("背包中没有可更换的装备");
      close();
      PushUI(others);
    });
    onTap("sell", [this] {
      const std::int64_t id = item.i64ItemID;
      close();
      sellItem(id);
    });
  }

  void update() override {
    const int baseId = item.dwBaseID;
    const TableRow row = mydb_item_base_tbl[baseId];
    // A piece on the stall or in the warehouse is the hero's but out of reach, so it can be
    // neither worn nor sold from here.
    const bool isWorn = isOnBody(), isAtHand = held() && !item.onStall && item.btLocation != LocationType::WAREHOUSE;
    iconIn(widget("icon")).setItemDataByCItem(item);
    iconIn(widget("icon")).setTouchable(false);
    write("name", markup(26, itemColour(item), itemName(item)));
    write("place", std::string(positionName(baseId)) + (isWorn ? markup(20, COLOR_RICH::Green, "  已穿戴") : "") +
                       (expires(item) ? "  " + timeLeftOf(item) : ""));
    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    const int level = row["等级需求|dwNeedLevel"], job = mydb_item_equip_tbl[baseId]["需求职业|nJob"];
    const bool suitsHim = isFor(job, hero->job);
    const auto asked = [](bool met, const std::string& words) {
      return markup(20, met ? COLOR_RICH::White : COLOR_RICH::Red, words);
    };
    const Cell tier = mydb_item_equip_tbl[baseId]["阶数|nOrder"];  // of the mount or the fight soul
    // Requirements that the hero doesn't meet are red. The class appears only if the piece is
    // limited to one, and the tier only if it is above 0.
    write("level", asked(level <= hero->dwLevel, "需要等级 " + ReincarnationInfo.getShowLv(level).text) +
                       (job >= 0 && job < everyClass ? asked(suitsHim, "　职业 " + std::string(classNames[job])) : "") +
                       (tier > 0 ? asked(isBorne(baseId), "　阶数 " + tier) : ""));
    write("power", std::to_string(EquipInfo.getEquipAttack(item)));

    const std::optional<ItemRecord> worn = EquipInfo.wornInPlaceOf(baseId);
    const Attributes gives = EquipInfo.attributesOf(item);
    // Comparing a piece with itself makes every difference 0. That is how the differences are kept
    // out when the piece is worn, when its place is empty or when it is for another class.
    Attributes compared = worn && !isWorn && suitsHim ? EquipInfo.attributesOf(*worn) : gives;
    std::vector<Attribute> rows;
    // The rows follow the shown piece, so an attribute that only the worn one has isn't listed.
    for (const auto& [type, value] : gives) rows.push_back({type, value, compared[type]});
    list("attributes").renew<AttributeRow>(rows, {.gap = 4});

    const bool hasPlace = placeOf(baseId).has_value();  // false: the piece is newer than the client
    // A worn piece can be taken off even without a known place, but putting one on needs it. A
    // deal shows its button in any case, and hides the one for selling.
    showIf((isAtHand && (isWorn || hasPlace)) || deal.act, "wear");
    showIf(isAtHand && !isWorn && canBeSold(baseId) && !deal.act, "sell");
    showIf(isWorn && hasPlace, "change");
    writeOnButton(*this, "wear", "wear text", deal.act ? deal.name : isWorn ? "卸下" : "穿戴");
  }

 private:
  // Returns the piece's present state if the hero has it.
  std::optional<ItemRecord> held() const { return PackageInfo.getItemBy64id(item.i64ItemID); }
  bool isOnBody() const { return held() && isWorn(*held()); }

  ItemRecord item;
  const ItemDeal deal;
};

// When no piece is named, the window shows the weapon that the hero wears, or doesn't open if he
// wears none.
Slot<equipMain> window{[] {
  const std::optional<ItemRecord> weapon = EquipInfo.getWearedEquipByPos(EQUIP_POS_WEAPON);
  return weapon ? UI_equipMain(*weapon) : NodeRef();
}};

}  // namespace

NodeRef UI_equipMain(const ItemRecord& item) { return window.open(item); }
NodeRef UI_equipMain(const ItemRecord& item, ItemDeal deal) { return window.open(item, std::move(deal)); }
// The record has just the base id. Its item id stays 0, so it stands for no piece of the hero's.
NodeRef UI_baseEquipMain(int baseId) { return window.open(ItemRecord{.dwBaseID = baseId}); }
