/*
 * Connects equipment positions with the panel widgets that show them, for tapping, for drawing and
 * for other views. Wiring, drawing and listing walk one table of positions and build the same tag
 * from the position's number, so they stay in step with each other. What is worn is asked anew at
 * each drawing and at each tap, and isn't kept here.
 */
#include "screens/role/equipment_slots.h"

#include "base/screen.h"
#include "screens/kit/tip_box.h"
#include "screens/kit/worn_icon.h"
#include "state/at_hand.h"
#include "state/items.h"
#include "state/protection.h"
#include "state/refine.h"

namespace {

constexpr Ink white{20, COLOR_RICH::White}, brightGold{22, COLOR_RICH::BGold}, green{20, COLOR_RICH::Green};

// The order here is also the order in which wearSlots lists its pairs. A position left out is
// neither wired, drawn nor listed.
constexpr EquipPos places[] = {
    EQUIP_POS_WEAPON, EQUIP_POS_NECK,  EQUIP_POS_WRIST,   EQUIP_POS_RING,  EQUIP_POS_SUIT,     EQUIP_POS_HEAD,
    EQUIP_POS_BELT,   EQUIP_POS_SHOES, EQUIP_POS_SPERING, EQUIP_POS_GOD,   EQUIP_POS_MEDAL,    EQUIP_POS_JADE,
    EQUIP_POS_SHIELD, EQUIP_POS_FACE,  EQUIP_POS_AMULET,  EQUIP_POS_CHEST, EQUIP_POS_SHOULDER, EQUIP_POS_KNEE,
};
constexpr Tag slotOf(int position) { return nth("worn", position); }

std::string sourcesOf(EquipPos position) {
  const std::string_view sources = position <= EQUIP_POS_FACE
                                       ? "功勋商店、累计登录、运营活动、vip奖励、寻宝、开宝箱、野外boss、重装"
                                         "使者、boss禁地、召唤boss、幻境boss、未知暗殿"
                                       : "可由对应万劫装备碎片，在合成面板中合成。万劫碎片可在幻境4层、幻境5"
                                         "层、未知暗殿2层、魔龙岭圣兽祭坛产出";
  return brightGold(EquipPosString[position]) + "\n" + green("获取途径：") + white(sources);
}

std::string progressOf(const ItemRecord& item, int position) {
  // Enhancement goes before refinement: enhanced 5 and refined 3 give a green +5, enhanced 0 and
  // refined 3 an orange +3. For a piece that isn't normal, enhancement counts as 0, so that only
  // refinement can show.
  const int enhanced = EquipInfo.isNormalEquip(item) ? EquipInfo.getIntensifyResult(position) : 0;
  if (enhanced > 0) return green("+" + std::to_string(enhanced));
  const int refined = RefineInfo->getRefineInfo(position);
  return refined > 0 ? markup(20, COLOR_RICH::Orange, "+" + std::to_string(refined)) : "";
}

// Returns the picture for an item's star level. It changes every ten levels.
std::string_view starsOf(const ItemRecord& item, int position) {
  const int level = EquipInfo.isNormalEquip(item) ? EquipInfo.getUpStarLvl(position) : 0;
  if (level <= 0) return "";
  if (level <= 10) return "res/UIEditor/Ostrel/beibao/zixing.png";
  if (level <= 20) return "res/UIEditor/Ostrel/FB/hongqiu.png";
  if (level <= 30) return "res/UIEditor/Ostrel/beibao/hongxing.png";
  // The last picture has no upper limit: level 30 still gets the one above, 31 and 95 get this
  // one.
  return "res/UIEditor/Ostrel/beibao/xiaoxing.png";
}

void drawBlessings(const Widgets& panel) {
  for (int position = EQUIP_POS_WEAPON; position <= EQUIP_POS_SHOES; ++position) {
    const int level = GodBlessInfo->getLev(position);
    panel.showIf(level > 0, nth("blessing", position));
    panel.picture(nth("blessing", position), protectionFrame(level));
  }
}

}  // namespace

void wireSlots(const Widgets& panel) {
  for (const EquipPos position : places) {
    panel.onTap(slotOf(position), [position, slot = panel.widget(slotOf(position))] {
      if (EquipInfo.getWearedEquipByPos(position)) iconIn(slot).tap();  // a tap on the slot's rim counts as one on the icon
      else wearBest(position);
    });
    // Compares the value of the enum, not the place in the table, so the table can be reordered
    // without moving a button.
    if (position < EQUIP_POS_SPERING) continue;
    const Tag source = nth("source", position);  // the button that tells where to get this treasure
    panel.onTap(source, [place = panel.widget(source), position] { showTip(place, sourcesOf(position), 480); });
  }
}

void drawSlots(const Widgets& panel) {
  for (const EquipPos position : places) {
    const NodeRef slot = panel.widget(slotOf(position));
    const std::optional<ItemRecord> worn = EquipInfo.getWearedEquipByPos(position);
    slot->setVisible(worn || EquipInfo.hasEquipByPos(position));
    // Also called for an empty slot. The lines below read the worn piece without a check, so they
    // rely on a null icon when there is none.
    CItemIcon* const icon = showWorn(slot, worn);
    if (!icon) continue;
    icon->setNumber(progressOf(*worn, position));
    icon->setStars(starsOf(*worn, position));
  }
  drawBlessings(panel);
}

std::vector<std::pair<int, NodeRef>> wearSlots(const Widgets& panel) {
  std::vector<std::pair<int, NodeRef>> found;
  for (const EquipPos position : places) found.emplace_back(position, panel.widget(slotOf(position)));
  return found;
}
