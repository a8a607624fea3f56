/*
 * Raises the refining level of a position of equipment, which belongs to the position and not to
 * the item worn there. One inner page draws the treasure, its attributes and the costs. It is used
 * both inside a page of its own and in the hub of god weapons. Nothing about levels or items is
 * kept between draws except the chosen position, so the events just call update(), which reads the
 * rest again. A request to refine goes to the server, and the new level comes back through
 * RefineInfo.
 */
#include "state/refine.h"

#include <algorithm>

#include "base/levels.h"
#include "base/red_dots.h"
#include "base/screen.h"
#include "engine/sound.h"
#include "screens/forge.h"
#include "screens/god_weapons.h"
#include "screens/kit/growth.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/part.h"
#include "screens/kit/tabs.h"
#include "state/function_gate.h"
#include "state/god_weapons.h"
#include "state/items.h"
#include "world/roles.h"

namespace {

// The costs are those of the next level, but never of one beyond the maximum. With a maximum of
// 20, level 7 gives the costs of level 8, and level 20 those of level 20 again.
std::vector<Cost> costsOf(int position) {
  const Refining::Cost cost =
      Refining::costOf(position, std::min(RefineInfo->getRefineInfo(position) + 1, Refining::getRefineMax(position)));
  return {{cost.stone, cost.stones}, {GRT_GOLD, cost.gold}};
}

// The level must be tested as well as the costs, because costsOf() still returns a price at the
// maximum.
bool canRefine(int position) {
  return EquipInfo.getWearedEquipByPos(position) && RefineInfo->getRefineInfo(position) < Refining::getRefineMax(position) &&
         covered(costsOf(position));
}

// Takes the first worn treasure in the order of treasureKinds, or -1 if none is worn.
// UI_RefineMain() refuses to open on -1.
int firstTreasure() {
  for (const auto& [name, position] : treasureKinds)
    if (EquipInfo.getWearedEquipByPos(position)) return position;
  return -1;
}

// This page can open on its own or in the hub of god weapons.
class TreasureUpgrade : public Page {
 public:
  explicit TreasureUpgrade(int first) : Page("宝物神炼"), position(first) {
    listen(itemsChanged, [this] { update(); });
    listen(heroChanged, [this] { update(); });
    listen(refined, [this](int) { update(); });
    PlayOnlyOneEffect("res/sound/jinglian.mp3");
    update();
  }

  void update() override {
    if (!EquipInfo.getWearedEquipByPos(position)) position = firstTreasure();  // the treasure was taken off
    // A tab's number is its index in treasureKinds, here and in the handler of the tabs, so their
    // order must agree.
    for (int i = 0; i < static_cast<int>(std::size(treasureKinds)); ++i) {
      tabs.enable(i, EquipInfo.getWearedEquipByPos(treasureKinds[i].position).has_value());
      tabs.dot(i, canRefine(treasureKinds[i].position));
      if (treasureKinds[i].position == position) tabs.choose(i);
    }
    const std::optional<ItemRecord> item = EquipInfo.getWearedEquipByPos(position);
    show({"treasure", "name", "needed level", "position level", "growth"}, item.has_value());
    showIf(!item, "nothing worn");
    // The position may be -1 from here on, so the levels and costs below must not be asked for.
    if (!item) return;

    const int level = RefineInfo->getRefineInfo(position), most = Refining::getRefineMax(position);
    iconIn(widget("treasure"), 1.2f).setItemDataByCItem(*item);
    write("name", markup(24, itemColour(*item), itemName(*item)));
    write("needed level",
          "需求等级：" + ReincarnationInfo.getShowLv(mydb_item_equip_tbl[item->dwBaseID]["需求等级|nNeedLev"]).text);
    write("position level",
          markup(20, COLOR_RICH::Orange,
                 std::string(EquipPosString[position]) + "部位精炼：" + std::to_string(level) + "/" + std::to_string(most)));
    // The price and the stock are given the same list, so the panel shows what the hero has of
    // exactly the items that are needed.
    GrowthStep step{.now = "精炼 +" + std::to_string(level),
                    .next = "精炼 +" + std::to_string(level + 1),
                    .gives = Refining::getRefineAttrs(position, level),
                    .costs = costsOf(position),
                    .stock = costsOf(position)};
    step.power = EquipInfo.getEquipAttack(*item) + calculateAttackByAttrs(step.gives);
    // At the maximum `then` stays unset, which marks that there is no further step, although
    // `next` has a text.
    if (level < most) step.then = Refining::getRefineAttrs(position, level + 1);
    growth.draw(std::move(step));
  }

 private:
  void refine() {
    // The level is noted before sending. If it was 4, the growth is celebrated only when the
    // answer finds more than 4 and the player hasn't changed to another tab meanwhile.
    const int level = RefineInfo->getRefineInfo(position);
    SendMsg_3_40(position).whenEnded(whileOpen([this, asked = position, level](bool answered) {
      if (answered && asked == position && RefineInfo->getRefineInfo(asked) > level) celebrateGrowth(widget("treasure"));
    }));
  }

  // After update() this is a position with something worn, or the -1 of firstTreasure().
  int position;
  Tabs tabs{*this, Tag("tabs"), treasureKindNames(), [this](int tab) {
              position = treasureKinds[tab].position;
              update();
            }};
  GrowthPanel growth{
      *this, "growth", {.act = "开始精炼", .full = "已精炼至满级", .hint = "替换装备时对部位的精炼等级不变"}, [this] {
        refine();
      }};
};

// The frame for opening the page on its own. It adds the close button and passes each update on to
// the part inside.
class RefineMain : public Page {
 public:
  explicit RefineMain(int first) : Page("装备精炼"), treasures(first) {
    hideHud();
    onTap("close", Sound::close, [this] { close(); });
    addPart(widget("treasures"), treasures);
  }
  void update() override { treasures.update(); }

 private:
  TreasureUpgrade treasures;
};

Slot<RefineMain> page{[] { return UI_RefineMain(); }};
Slot<TreasureUpgrade> hosted{inGodWeaponHub(GodWeaponTab::refining)};

const FunctionOpener opener{features::refining, [] { return UI_RefineMain(); }};
// The dot needs both the open function and at least one treasure that can be refined, by the same
// test as the dots of the tabs.
const RedDot dot{"g_RefineMainStatus", [] {
                   return FunctionOpen.GetbOpenByFunctionId(features::refining) &&
                          std::ranges::any_of(treasureKinds, [](const auto& tab) { return canRefine(tab.position); });
                 }};

}  // namespace

// An item only leads to its position, so one in the bag opens the position where it would be worn.
// Something must be worn there already, or the player gets a message and no page.
NodeRef UI_RefineMain(const ItemRecord* item) {
  const std::optional<WearPlace> place = item ? placeOf(item->dwBaseID) : std::nullopt;
  const int position = item ? (place ? place->position : -1) : firstTreasure();
  if (position >= 0 && EquipInfo.getWearedEquipByPos(position)) return page.open(position);
  PushMsg("穿戴宝物后可以精炼其部位");
  return {};
}
// This one opens even when no treasure is worn, unlike UI_RefineMain().
NodeRef UI_TreasureUpgrade() { return hosted.open(firstTreasure()); }
void CloseUI_TreasureUpgrade() { hosted.close(); }
