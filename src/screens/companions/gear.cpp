/*
 * Implements what the pages of features with gear share: the worn pieces, the suit panel and the
 * growth step with the gear's attributes added. drawArt() refreshes name, pills, slots and suit in
 * one pass, and step() extends the step of GrowthPage. The derived page supplies the names of
 * levels through nameOf() and may replace writeName(). Attributes and suit occupy the same place,
 * and slideSuit() moves one out while the other comes in.
 */
#include "screens/companions/gear.h"

#include "base/looks.h"
#include "base/screen.h"
#include "screens/companions.h"
#include "screens/items.h"
#include "screens/kit/part.h"
#include "screens/kit/worn_icon.h"
#include "state/at_hand.h"

namespace {

constexpr Ink white{26, COLOR_RICH::White}, green{26, COLOR_RICH::Green}, lightOrange{26, COLOR_RICH::BOrange};

constexpr float slideTime = 0.5f;
constexpr int sliding = 1;

}  // namespace

// Splits at the last space, so a name may contain spaces itself. "赤兔 5阶1星" followed by "赤兔 5阶2星"
// gives "5阶2星", while a different name is returned without its stage. Without a space, the whole
// text counts as the name.
std::string nextAfter(const std::string& now, const std::string& next) {
  const std::size_t end = next.rfind(' ');
  const std::string name = next.substr(0, end);
  return name == now.substr(0, now.rfind(' ')) ? next.substr(end + 1) : name;
}

// Doesn't call update(): nameOf() is pure virtual here and the overrides of the derived class
// aren't in force yet, so the derived constructor has to do it. The names of suit and pills are
// kept as views, so their text must outlive the page, as literals do.
GearedPage::GearedPage(const Growing& feature, const Form& form, std::function<void()> raise)
    : GrowthPage(feature, {form.layout, "close", "growth", "art", "features", form.words, Sound::close}, std::move(raise)),
      gear(form.gear),
      suitName(form.suit),
      pillName(form.pill) {
  addPart(widget("gear"), slots);
  addPart(widget("suit"), suit);
  for (int position = 0; position < gearPositions; ++position)
    slots.onTap(nth("slot", position), [this, position] { wearOrSeek(position); });
  onTap("toggle", [this] { slideSuit(!suitShown); });
  onTap("exchange",
        [this] { PushUI(UI_MountExchange(gear == LocationType::MOUNT ? ITEM_TYPE_MOUNTEQUIP : ITEM_TYPE_FIGHTSOUL)); });
}

void GearedPage::drawArt() {
  writeName("name");
  tellPills("pills", "pills tip", pillName);
  drawSlots();
  drawSuit();
}

void GearedPage::drawSlots() {
  for (int position = 0; position < gearPositions; ++position) {
    const std::optional<ItemRecord> worn = EquipInfo.getWearedEquipByPos(position, gear);
    showWorn(slots.widget(nth("slot", position)), worn);
    slots.showIf(!worn && EquipInfo.hasEquipByPos(position, gear), nth("wear", position));
  }
}

void GearedPage::wearOrSeek(int position) {
  // A filled slot acts like a tap on its icon. An empty one tries the best piece first, and the
  // sources of a plain piece are shown if wearBest() reports that it put nothing on.
  if (EquipInfo.getWearedEquipByPos(position, gear)) return iconIn(slots.widget(nth("slot", position))).tap();
  if (wearBest(position, gear)) return;
  if (const int plain = equipLowQuality(gear, position)) PushUI(UI_BagItem_GainAll(plain));
}

void GearedPage::drawSuit() {
  using namespace COLOR_RICH;
  const GearSuit best = getCurBestSuitList(gear);
  showIf(!best.pieces.empty(), "toggle");
  if (best.pieces.empty()) {
    // The toggle has just been hidden, so an open suit panel has to be slid away here or the
    // player couldn't get back to the attributes.
    if (suitShown) slideSuit(false);
    return;
  }
  const std::string count = std::to_string(best.worn) + "/" + std::to_string(best.pieces.size());
  write("worn", std::to_string(best.worn));
  suit.write("title", lightOrange(std::to_string(best.order) + "阶") + white(suitName) + green(" (" + count + ")"));
  const Cell text = mydb_item_base_tbl[best.pieces[0]]["物品下方显示文字|Textbelowtheitem"];
  if (text && text != "nil") suit.write("about", text);
  for (int position = 0; position < gearPositions; ++position) {  // a small suit doesn't fill all places
    iconIn(suit.widget(nth("piece", position))).setVisible(false);
    suit.write(nth("piece name", position), "");
  }
  for (const int item : best.pieces) {
    const int position = placeOf(item)->position;
    const std::optional<ItemRecord> worn = EquipInfo.getWearedEquipByPos(position, gear);
    // A different piece in the same place doesn't count as having this one.
    const bool has = worn && worn->dwBaseID == item;
    CItemIcon& icon = iconIn(suit.widget(nth("piece", position)));
    icon.setVisible(true);
    if (has) icon.setItemDataByCItem(*worn);
    else icon.setItemData(item);
    icon.setNumber();
    // The icons are kept between draws, so both cases set the shader; otherwise a piece taken off
    // would keep its old look.
    if (has) FUN_Shader_Close(icon);
    else FUN_Shader_HD(icon);
    suit.write(nth("piece name", position), markup(20, has ? itemColour(item) : Gray, g_LimitStrLength(itemName(item), 5)));
  }
}

// Swaps the panels of attributes and of the suit. If they are still sliding, they go on from where they are.
void GearedPage::slideSuit(bool in) {
  suitShown = in;
  picture("toggle", in ? "res/UIEditor/Ostrel/property/shuxing.png" : "res/UIEditor/Ostrel/property/taozhaung.png");
  showIf(!in, "worn count");
  const NodeRef attributes = widget("growth"), pieces = widget("suit");
  const float width = attributes->size().width;
  for (const NodeRef& panel : {attributes, pieces}) {
    panel->stopAction(sliding);
    // With a width of 400 the attributes rest at 200 and the suit at -200. Sliding in adds 400 to
    // both, which puts the suit at 200 and the attributes outside at 600.
    const float rest = panel == pieces ? -width / 2 : width / 2;
    panel->run(moveTo(slideTime, {rest + (in ? width : 0), panel->position().y}).tagged(sliding));
  }
}

GrowthStep GearedPage::step() const {
  GrowthStep step = GrowthPage::step();
  step.now = nameOf(feature.level());
  step.stock = usualCosts();
  step.exact = true;
  addPills(step);
  const Attributes worn = gearAttributes(gear);
  const auto addGear = [&worn](Attributes& attributes) {
    for (auto& [type, value] : attributes)  // adds to the attributes that are shown, and no others
      if (const auto more = worn.find(type); more != worn.end()) value += more->second;
  };
  // The gear is added to the attributes only after power and gain are worked out. If they give 100
  // now and 120 next, and the gear 30, the power is 130 and the gain 20; added earlier, the gear
  // would count twice in the power.
  step.power = calculateAttackByAttrs(step.gives) + calculateAttackByAttrs(worn);
  if (step.then) {
    step.next = nextAfter(step.now, nameOf(feature.level() + 1));
    step.gain = calculateAttackByAttrs(*step.then) - calculateAttackByAttrs(step.gives);
    addGear(*step.then);
  }
  addGear(step.gives);
  return step;
}
