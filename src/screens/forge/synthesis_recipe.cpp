/*
 * Handles a single recipe on the synthesis page: its materials, its conditions and the request to
 * make it. A recipe takes either particular pieces, known by their ids, or amounts of certain
 * kinds of items. `pieces` runs parallel to `materials`, with 0 for a free slot, and stays all 0
 * for recipes of the second sort. show() sets the recipe and clears the slots but draws nothing,
 * so draw() has to follow. draw() first brings the slots in line with the bag.
 */
#include "screens/forge/synthesis_recipe.h"

#include <algorithm>

#include "base/levels.h"
#include "base/looks.h"
#include "base/screen.h"
#include "engine/action.h"
#include "screens/bag.h"
#include "screens/dialogs.h"
#include "screens/forge/piece_picker.h"
#include "screens/kit/growth.h"
#include "screens/kit/item_icon.h"
#include "state/god_weapons.h"
#include "world/roles.h"

namespace {

constexpr Ink white{20, COLOR_RICH::White}, brightGold{20, COLOR_RICH::BGold}, gray{20, COLOR_RICH::Gray},
    red{20, COLOR_RICH::Red};

// The page needs this many slot widgets, and one glow more.
constexpr int slots = mostMaterials;

std::optional<ItemRecord> inBag(std::int64_t piece) { return PackageInfo.getBagItemBy64id(piece); }

}  // namespace

// These texts, taps and animations don't depend on the recipe, so they are set up once. Whether
// the gold note is visible is decided in showConditions().
RecipeView::RecipeView(const Widgets& page) : page(page) {
  page.write("gold note", white("合成材料中有“") + brightGold("土豪金") + white("”武器，合成后") +
                              markup(20, "214-1-247-255", itemName(dragonSteel)) + white("将通过邮件返还发放"));
  page.write("loss note", gray("合成成功后") + red("材料将消失") + gray("，请谨慎使用！"));
  page.onTap("make", [this] { make(); });
  for (int slot = 0; slot < slots; ++slot) page.onTap(nth("slot", slot), [this, slot] { choosePiece(slot); });
  // Filled slots and a product that can be made have a pulsing glow. The last glow is that of the product.
  for (int glow = 0; glow <= slots; ++glow) {
    page.picture(nth("glow", glow), "res/UIEditor/Ostrel/fuli/iconguangxiao.png");
    // The glow fades out in one second and back in another. draw() only shows or hides it and
    // never starts it again.
    page.widget(nth("glow", glow))->run(repeated(sequence({fadeTo(1, 0), fadeTo(1, 255)}), forEver));
  }
}

// Clearing `emptied` lets the slots be filled automatically again.
void RecipeView::show(const Recipe& shown) {
  recipe = shown;
  materials = shown.materials();
  pieces = {};
  emptied = false;
}

void RecipeView::draw() {
  if (!recipe) return;
  const bool ofPieces = recipe->usesPieces();
  // Must come before isFull(), which would otherwise count pieces that have left the bag.
  if (ofPieces) fillSlots();
  // The bag may hold enough while the player has left a slot free, so recipes of pieces need both
  // tests.
  const bool possible = recipe->canBeMade() && (!ofPieces || isFull());
  for (int slot = 0; slot < slots; ++slot) {
    const bool used = slot < std::ssize(materials);
    page.showIf(used, nth("slot", slot));
    if (!used) continue;
    if (ofPieces) showPiece(slot, materials[slot]);
    else showMaterial(slot, materials[slot]);
  }

  const int made = recipe->product(), count = recipe->productCount();
  CItemIcon& icon = iconIn(page.widget("product"), 1.3f);
  icon.setItemData(made, count);
  if (count == 1) icon.setNumber();
  page.write("product name", markup(26, itemColour(made), itemName(made)));
  constexpr int fewestPieces = 3;  // a product of fewer pieces doesn't glow
  page.showIf(possible && (!ofPieces || std::ssize(materials) >= fewestPieces), nth("glow", slots));
  page.widget("make")->setLook(possible ? Look::plain : Look::grey);  // the server still says what is missing
  showConditions();
}

void RecipeView::showConditions() const {
  using namespace COLOR_RICH;
  const std::optional<Cost> extra = recipe->extra();
  page.show({"extra note", "extra"}, extra.has_value());
  if (extra) {
    const int item = extra->item;
    page.write("extra", "需要：" + markup(22, itemColour(item), linkToGains(item, itemName(item))) +
                            markup(22, covered(*extra) ? Green : Red,
                                   "(" + std::to_string(heldOf(*extra)) + "/" + std::to_string(extra->needed) + ")"));
  }
  // A negative number means that there is no limit. With 0 the line is still shown.
  const int left = recipe->timesLeft();
  page.showIf(left >= 0, "limit");
  if (left >= 0)
    page.write("limit", markup(22, Red, "本物品只能合成" + recipe->row["合成次数"] + "次,剩余" + std::to_string(left) + "次"));
  // Looks at the pieces lying in the slots, not at what the recipe could take, so the note comes
  // and goes with the player's choice.
  page.showIf(std::ranges::any_of(pieces,
                                  [](std::int64_t piece) {
                                    const std::optional<ItemRecord> item = inBag(piece);
                                    return item && CheckISGodWeapon(*item);
                                  }),
              "gold note");
}

// --- The materials

// Removes pieces that are no longer in the bag, and fills free slots with the least valuable pieces.
void RecipeView::fillSlots() {
  for (std::int64_t& piece : pieces)
    if (piece && !inBag(piece)) piece = 0;
  // Once the player has cleared a slot, free slots stay free until show() is called. Pieces that
  // are gone are still removed above.
  if (emptied) return;
  for (std::size_t slot = 0; slot < materials.size(); ++slot) {
    if (pieces[slot]) continue;
    // A piece can lie in one slot only. If two slots accept the same pieces A and B, in this
    // order, the first gets A, and the second skips A and gets B.
    for (const ItemRecord& item : g_getOrderCanComposeItemList(materials[slot], recipe->row["分类"] == 1))
      if (std::ranges::find(pieces, item.i64ItemID) == pieces.end()) {
        pieces[slot] = item.i64ItemID;
        break;
      }
  }
}
bool RecipeView::isFull() const {
  // Looks only at the slots in use: with three materials, the fourth entry is 0 and doesn't count.
  return std::all_of(pieces.begin(), pieces.begin() + std::ssize(materials), [](std::int64_t piece) { return piece != 0; });
}

void RecipeView::showPiece(int slot, const Material& material) const {
  // One column of the table for each slot, so this list must grow with `slots`.
  constexpr const char* hints[slots] = {"装备合成未放置材料描述", "装备合成未放置材料描述2", "装备合成未放置材料描述3",
                                        "装备合成未放置材料描述4"};
  const Cell hint = recipe->row[hints[slot]];
  const std::optional<ItemRecord> item = inBag(pieces[slot]);
  CItemIcon& icon = iconIn(page.widget(nth("slot", slot)));
  icon.setVisible(item.has_value());
  icon.setTouchable(false);  // taps go to the slot
  // The same icons serve both sorts of recipes, and showMaterial() may have put its shader on this
  // one.
  FUN_Shader_Close(icon);
  page.showIf(item.has_value(), nth("glow", slot));
  page.showIf(!item, nth("plus", slot));
  std::string name = markup(18, COLOR_RICH::White, hint);
  if (item) {
    icon.setItemDataByCItem(*item);
    name = markup(18, itemColour(*item), itemName(*item));
    // The number on the icon is what the hero holds, and the text is the hint of the slot instead
    // of the item's name. With 3 held of 5 needed, the icon says 3 and the text stays white; from
    // 5 on it takes the colour of the item.
    if (material.count > 1) {  // the recipe takes several items of this kind
      const int held = PackageInfo.getBagItemNumNotInBaiTanWithoutTimeOut(item->dwBaseID);
      icon.setNumber(std::to_string(held));
      name = markup(18, held >= material.count ? itemColour(*item) : COLOR_RICH::White, hint);
    }
  }
  page.write(nth("material", slot), name, Align::centre);
}

void RecipeView::showMaterial(int slot, const Material& material) const {
  // A material may accept several kinds, and the first one stands for it in the icon and the name.
  const int kind = material.kinds[0], held = material.held();
  const bool enough = held >= material.count;
  CItemIcon& icon = iconIn(page.widget(nth("slot", slot)));
  icon.setVisible(true);
  icon.setTouchable(true);
  icon.setItemData(kind);
  icon.setNumber();
  if (held == 0) FUN_Shader_HD(icon);
  else FUN_Shader_Close(icon);
  // Enough material alone doesn't make the slot glow; the recipe must be allowed too.
  page.showIf(enough && recipe->isAllowed(), nth("glow", slot));
  page.showIf(false, nth("plus", slot));
  // With 10 needed, 12 held is green, 4 is red and 0 is gray.
  page.write(nth("material", slot),
             markup(18, itemColour(kind), itemName(kind)) + "\n" +
                 markup(18,
                        enough ? COLOR_RICH::Green
                        : held ? COLOR_RICH::Red
                               : COLOR_RICH::Gray,
                        returnNumerStr(held) + "/" + returnNumerStr(material.count)),
             Align::centre);
}

void RecipeView::choosePiece(int slot) {
  if (!recipe || !recipe->usesPieces()) return;
  // Copies the material and the flag, so the picker's list stays that of this slot even if the
  // page changes to another recipe.
  const auto offer = [material = materials[slot], equipment = recipe->row["分类"] == 1] {
    return g_getOrderCanComposeItemList(material, equipment);
  };
  const Items offered = offer();
  if (offered.empty()) return PushMsg("抱歉，您没有合适的合成材料");
  // Pieces in any slot count as used, including the one tapped, so the picker opens only if there
  // is something new to choose.
  const auto lies = [this](const ItemRecord& item) { return std::ranges::find(pieces, item.i64ItemID) != pieces.end(); };
  if (std::ranges::all_of(offered, lies)) return PushMsg("抱歉，您没有其他合适的合成材料");
  // The piece of this slot is passed as chosen and those of the others as taken. A free slot
  // passes nothing as chosen.
  std::vector<std::int64_t> chosen, others;
  for (const std::int64_t piece : pieces)
    if (piece) (piece == pieces[slot] ? chosen : others).push_back(piece);
  // `this` is safe here, because the picker closes with the page.
  PushUI(choosePieces({.offer = offer,
                       .chosen = chosen,
                       .taken = others,
                       .slots = static_cast<int>(materials.size()),
                       .done = [this, slot](const std::vector<std::int64_t>& pick) {
                         const std::int64_t piece = pick.empty() ? 0 : pick[0];
                         std::ranges::replace(pieces, piece, 0);  // another slot may have got this piece meanwhile
                         pieces[slot] = piece;
                         // An empty choice clears the slot. Without this flag, draw() would fill
                         // it again at once.
                         emptied = emptied || pick.empty();
                         draw();
                       }}));
}

// --- Making it

void RecipeView::make() {
  if (!recipe) return PushMsg("请选择合成的物品");
  // Needed for the flying icons, because the pieces may have left the bag when the answer comes. A
  // slot without a piece gives the first kind of its material.
  std::vector<int> given;  // rows of the given items
  for (std::size_t slot = 0; slot < materials.size(); ++slot) {
    const std::optional<ItemRecord> item = inBag(pieces[slot]);
    given.push_back(item ? item->dwBaseID : materials[slot].kinds[0]);
  }
  // Takes copies, because the slots and the recipe may change while the dialog is open or the
  // answer is on its way. `open` is tested before `this` is used.
  const auto send = [this, open = NodeRef(page.root()), pieces = pieces, recipe = *recipe, given] {
    sendMsg_3_71(pieces, recipe).whenEnded([=, this](bool isMade) {
      if (isMade && open) celebrate(recipe, given);
    });
  };
  // Refers to `send` only during make(); the dialog gets its own copy.
  const auto ask = [&send](const std::string& question) {
    PushUI(UI_CommonTipBox(question, {.onOk = send, .align = Align::centre}));
  };

  if (recipe->row["特殊法宝合成"] == 1) {  // these materials are rare, so the player is asked
    constexpr int materialsMissing = 799002;
    // Both of the first two slots must be filled, or nothing is asked or sent.
    if (!pieces[0] || !pieces[1]) return PushMsg(materialsMissing);
    std::string names;
    for (const std::int64_t piece : pieces)
      if (const std::optional<ItemRecord> item = inBag(piece))
        names += (names.empty() ? "" : white("和")) + markup(20, itemColour(*item), itemName(*item));
    return ask(white("确定使用") + names + white("进行合成？"));
  }
  // With a required level of 80, a hero of level 75 is asked and one of level 80 isn't. If one of
  // the first two slots is free, the question is left out and the request goes straight to the
  // server.
  const int needed = recipe->row["合成等级要求"];
  if (recipe->usesPieces() && pieces[0] && pieces[1] && needed > 1 && needed > PlayerPool.getHero()->dwLevel)
    return ask(white(ReincarnationInfo.getShowLv(needed).text + "级才可穿戴，是否继续合成？"));
  send();
}

// Celebrates a product, unless the page shows another recipe or a chain by now.
void RecipeView::celebrate(const Recipe& made, const std::vector<int>& given) {
  // A recipe stays set while a chain is shown, so comparing recipes isn't enough, and the visible
  // widget is tested too.
  if (!shows(made) || !page.widget("recipe")->visible()) return;
  const Ref<Node> product = page.widget("product");
  const Vec2 target = product->screenPoint(product->centre());
  std::vector<FlyItemEntry> flying;
  // Each given item flies from the centre of its slot to that of the product, so `given` must be
  // in the order of the slots.
  for (std::size_t slot = 0; slot < given.size(); ++slot) {
    const Ref<Node> place = page.widget(nth("slot", static_cast<int>(slot)));
    const Vec2 from = place->screenPoint(place->centre());
    flying.push_back({.nID = given[slot], .nPosX = from.x, .nPosY = from.y});
  }
  g_ItemFlyTarPosEx(flying, target, true);
  celebrateGrowth(product, 45095);
  // The copy is needed because show() assigns to `recipe` and goes on reading its argument, which
  // would otherwise be the same object.
  show(Recipe(*recipe));  // fills the slots again
  draw();
}
