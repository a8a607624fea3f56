/*
 * Shows the buttons that depend on the map, the bag and the hero's position, and the picture that
 * greets him on a map. PlaceButtons::renewMap ends with renewItems, for the bag, and update, for
 * the position, so either can also be called alone. On a map change the object itself only renews
 * the greeting; renewMap has to be called from outside. So does update, again and again, since the
 * greeting also depends on time and on what covers it.
 */
#include "screens/hud/bottom_places.h"

#include <algorithm>
#include <utility>

#include "base/colours.h"
#include "base/covered.h"
#include "base/globals.h"
#include "base/looks.h"
#include "base/notices.h"
#include "base/random.h"
#include "base/tables.h"
#include "base/text.h"
#include "engine/image.h"
#include "engine/picture.h"
#include "engine/timer.h"
#include "screens/kit/glow.h"
#include "screens/kit/hud_icon.h"
#include "screens/kit/tip_box.h"
#include "screens/kit/word_art.h"
#include "state/gains.h"
#include "state/items.h"
#include "state/known_items.h"
#include "state/potions.h"
#include "world/map.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

TableRow nowMapRow() { return mydb_mapinfo_tbl[Map_GetNowMapData().MapID]; }

Items heldDrugs() {
  Items drugs = PackageInfo.getBagList();
  std::erase_if(drugs, [](const ItemRecord& item) { return !isQuickPotion(item.dwBaseID) || !canDrink(item); });
  return drugs;
}

}  // namespace

PlaceButtons::PlaceButtons(const Widgets& bar) : bar(bar) {
  // The buttons start hidden; renewItems and renewMap show them once their conditions hold.
  const auto add = [&](Tag widget, const char* picture, const char* name, std::function<void()> act) {
    drawIcon(bar, widget, picture, name);
    bar.hide({widget});
    bar.onTap(widget, std::move(act));
  };
  add("horn", "people", "召集", [this] { useHorn(); });
  add("potion", "drop", "", [this] { drink(); });
  add("foes", "sword", "迎敌", [this] { fightAnybody(); });
  bar.onTap("bubble", [this] { tellBubble(); });
  enliven(bar.widget("bubble"), 45101);
  // The hero may also drink from the bag or automatically.
  drunk = itemUsed.listen([this](int item) {
    if (isQuickPotion(item)) showRest();
  });
  // A rest may have begun before this bar was built.
  showRest();
  noticesAvoid(*bar.widget("map tip"));
  arrived = mapChanged.listen([this] { greet(); });
  // The hero may already be on a map, for which no change will be told.
  greet();
}

void PlaceButtons::greet() {
  if (bubbleTip) bubbleTip->remove();
  const Cell words = nowMapRow()["进入地图提示文字"];
  // The old tip and its timer go before the test, so a map without words doesn't keep the picture
  // of the last one.
  bar.hide({"map tip"});
  mapTip.stop();
  if (!words) return;
  constexpr double longEnough = 20;  // seconds
  bar.picture("map tip", "res/UIEditor/Ostrel/MAP/" + words + ".png");
  // While this timer runs, update may show the tip; here it is only prepared.
  mapTip = after(longEnough, [this] { bar.hide({"map tip"}); });
}

void PlaceButtons::renewMap() {
  const int mark = Map_GetNowMapData().nSpecialMark;
  bar.showIf(mark == MapMark::goldDungeon, "foes");
  const int times = nowMapRow()["泡点倍数"];
  writeDrawn(bar, "bubble times", "×" + std::to_string(times),
             {"res/UIEditor/Zhujiemian/shuliang.png", "res/UIEditor/Zhujiemian/shumu" + std::to_string(times) + ".png"});
  bar.showIf(times > 1, "bubble times");
  renewItems();
  update();
}

void PlaceButtons::renewItems() {
  const bool races = Map_GetNowMapData().nSpecialMark == MapMark::springRace;
  const int horns = PackageInfo.getBagItemNumNotInBaiTanWithoutTimeOut(items::guildHorn);
  bar.showIf(horns > 0 && nowMapRow()["是否可使用行会召集令"] == 1, "horn");
  showItem("horn", items::guildHorn, "people");
  writeNote(bar.widget("horn")->find<Label>(iconNote), std::to_string(std::min(horns, 99)));

  const Items drugs = heldDrugs();
  bar.showIf(!drugs.empty() && !races, "potion");
  // `potion` keeps its old id here, but the button is hidden. Without the return, there would be
  // no best item to read.
  if (drugs.empty()) return;
  // Of equally ranked potions, the first in the list is taken.
  const ItemRecord& best = *std::ranges::max_element(
      drugs, {}, [](const ItemRecord& item) { return int(mydb_item_base_tbl[item.dwBaseID]["道具阶数|nQuality"]); });
  // Counts the whole kind, while `potion` names one item in the bag; 999 is written in full, 1000
  // as 999+.
  const int count = PackageInfo.getBagItemNumNotInBaiTanWithoutTimeOut(best.dwBaseID);
  potion = best.i64ItemID;
  showItem("potion", best.dwBaseID, "drop");
  bar.widget("potion")->find<Label>(iconName)->write(g_LimitStrLength(itemName(best.dwBaseID), 4));
  writeNote(bar.widget("potion")->find<Label>(iconNote), count > 999 ? "999+" : std::to_string(count));
}

void PlaceButtons::showItem(Tag button, int item, const std::string& otherwise) const {
  const std::string own = "res/img/icon/" + mydb_item_base_tbl[item]["物品图标|IconID"] + ".png";
  bar.widget(button)->find<Image>(iconPicture)->show(findPicture(own) ? own : "skin/icon/" + otherwise + ".png");
}

void PlaceButtons::update() {
  const TableRow map = nowMapRow();
  const MapCell at = PlayerPool.getHero()->logicPos;
  // If the map's safe-zone setting is 1, the hero earns only inside the safe zone; with other
  // values he earns everywhere on it.
  const bool earns = map["泡点地图"] == 1 && (map["安全区泡点"] != 1 || Map_GetNowMapBlock(at.x, at.y) == safeZone);
  bar.showIf(earns, "bubble");
  if (!earns && bubbleTip) bubbleTip->remove();
  // Whom he has come to see begins to talk at once, and would cover the tip again.
  constexpr double arrival = 1.5;  // seconds, of which the map loads for one
  const bool hasArrived = runTime() >= mapToldAt + arrival;
  bar.showIf(mapTip.running() && hasArrived && !isCovered(*bar.widget("map tip")), "map tip");
}

void PlaceButtons::tellBubble() {
  if (bubbleTip) return bubbleTip->remove();
  // A factor of 0 counts as 1, so the rate isn't lost; 200 from the table at a factor of 3 gives
  // 600.
  const int times = std::max<int>(nowMapRow()["泡点倍数"], 1);
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  const std::int64_t rate = exp_table_index(hero->dwLevel, hero->job)["泡点经验"].integer() * times;
  bubbleTip = showTip(bar.widget("bubble"),
                      markup(20, COLOR_RICH::White,
                             "在当前区域内您会不断获得经验\n当前速率:" + std::to_string(rate) + "/" +
                                 globalValue(Global::idleExperienceInterval) + "s\n当前倍数:" + std::to_string(times) + "倍"));
  bubbleTip->setPassing(true);  // taps reach the world, so that the player can fight back at once
}

void PlaceButtons::useHorn() {
  if (!PackageInfo.useOneOf(items::guildHorn)) renewItems();  // the last horn has expired
}

void PlaceButtons::drink() const {
  // The button can still be tapped during the rest; nothing is used then.
  if (quickPotionRest->left() <= 0) PackageInfo.useItem(potion);
}

void PlaceButtons::showRest() const {
  const PotionRest& rest = *quickPotionRest;
  const auto left = static_cast<float>(rest.left());
  // Both numbers are needed, as the rest may be partly over, with 4 of 10 seconds left, for
  // example.
  if (left > 0) FUN_Shader_CD(bar.widget("potion")->find(iconPicture), left, static_cast<float>(rest.length));
}

// Attacks a random monster in view. The button is for maps on which the hero has no skills.
void PlaceButtons::fightAnybody() const {
  const std::vector<RoleRef<Role>> foes = PlayerPool.getAllMonsterInScreen();
  // With no monster in view there is nothing to pick from, so the tap has no effect.
  if (!foes.empty()) anyOf(foes)->touchevent();
}
