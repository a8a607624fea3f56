#include "state/refine.h"

#include "base/effects.h"
#include "base/function_gate.h"
#include "base/red_dots.h"
#include "base/roles.h"
#include "base/screen.h"
#include "engine/sound.h"
#include "screens/forge.h"
#include "screens/kit/growth.h"
#include "screens/kit/item_icon.h"
#include "state/items.h"

namespace {

constexpr int refining = 12, gold = 701001;
constexpr int attributes = 2, refineButton = 3, costs = 4, fullMark = 5, treasure = 6;

struct Tab {
  EquipPos position;
  int button, label, dot;
  const char* name;
};
constexpr Tab tabs[] = {{EQUIP_POS_SPERING, 11, 21, 31, "特戒"}, {EQUIP_POS_GOD, 12, 22, 32, "神器"},
                        {EQUIP_POS_MEDAL, 13, 23, 33, "勋章"},   {EQUIP_POS_JADE, 14, 24, 34, "玉佩"},
                        {EQUIP_POS_SHIELD, 15, 25, 35, "护盾"},  {EQUIP_POS_FACE, 16, 26, 36, "面甲"}};

bool canRefine(int position) {
  const int next = RefineInfo->getRefineInfo(position) + 1;
  const Refining::Cost cost = Refining::costOf(position, next);
  return EquipInfo.getWearedEquipByPos(position) && next <= Refining::getRefineMax(position) &&
         PlayerPool.getHero()->dwGold >= cost.gold && heldOf(cost.stone) >= cost.stones;
}

class RefineMain : public Page {
 public:
  explicit RefineMain(int first) : Page("装备精炼"), position(first) {
    hideHud();
    onTap(1, Sound::close, [this] { close(); });
    onTap(refineButton, [this] { SendMsg_3_40(position); });
    for (const Tab& tab : tabs)
      onTap(tab.button, [this, &tab] {
        position = tab.position;
        update();
      });
    for (const Tab& tab : tabs) grey(tab.button, !EquipInfo.getWearedEquipByPos(tab.position));
    listen(itemsChanged, [this] { update(); });
    listen(heroChanged, [this] { update(); });
    listen(refined, [this](int refusal) { answered(refusal); });
    PlayOnlyOneEffect("res/sound/jinglian.mp3");
    update();
  }

  void update() override {
    for (const Tab& tab : tabs) {
      const bool chosen = tab.position == position;
      widget<Image>(tab.button)->wear(chosen ? "tab.on" : "tab.off");
      write(tab.label, markup(22, chosen ? COLOR_RICH::Yellow : COLOR_RICH::White, tab.name));
      showIf(canRefine(tab.position), tab.dot);
    }
    const std::optional<ItemRecord> item = EquipInfo.getWearedEquipByPos(position);
    if (!item) return close();  // taken off meanwhile

    const int level = RefineInfo->getRefineInfo(position), most = Refining::getRefineMax(position);
    const bool full = level >= most;
    const Attributes now = Refining::getRefineAttrs(position, level), next = Refining::getRefineAttrs(position, level + 1);
    iconIn(widget(treasure), 1.2f).setItemDataByCItem(*item);
    write(40, markup(24, itemColour(*item), itemName(*item)));
    write(41, markup(20, COLOR_RICH::Orange, std::string(EquipPosString[position]) + "部位精炼：" +
                                                 std::to_string(level) + "/" + std::to_string(most)));
    const std::int64_t gain = calculateAttackByAttrs(next) - calculateAttackByAttrs(now);
    write(42, std::to_string(EquipInfo.getEquipAttack(*item)) +
                  (full ? "" : markup(24, COLOR_RICH::Green, "  +" + std::to_string(gain))));
    write(43, markup(22, COLOR_RICH::Orange, "精炼 +" + std::to_string(level)));
    write(44, full ? "" : markup(22, COLOR_RICH::Green, "精炼 +" + std::to_string(level + 1)));
    showIf(!full, 45);
    showGrowth(list(attributes), now, full ? std::nullopt : std::optional(next));

    show({costs, refineButton}, !full);
    showIf(full, fullMark);
    const Refining::Cost cost = Refining::costOf(position, level + 1);
    const bool stones = showCost(*this, {50, 51}, cost.stone, cost.stones);
    const bool money = showCost(*this, {52, 53}, gold, cost.gold);
    grey(refineButton, !stones || !money);
  }

 private:
  void answered(int refusal) {
    update();
    if (refusal) return PushMsg(refusal);
    if (widget(treasure)->childNamed("success")) return;
    const Held<Node> burst = load_Ani2D("Effect_Action/45022", 0, true);
    burst->name = "success";
    burst->setPosition(widget(treasure)->centre());
    widget(treasure)->add(burst, 1);
  }

  int position;
};

int firstTreasure() {
  for (const Tab& tab : tabs)
    if (EquipInfo.getWearedEquipByPos(tab.position)) return tab.position;
  return -1;
}

Slot<RefineMain> page{[] { return UI_RefineMain(); }};

const FunctionOpener opener{refining, [] { return UI_RefineMain(); }};
const RedDot dot{"g_RefineMainStatus", [] {
                   return FunctionOpen.GetbOpenByFunctionId(refining) &&
                          std::any_of(std::begin(tabs), std::end(tabs),
                                      [](const Tab& tab) { return canRefine(tab.position); });
                 }};

}  // namespace

NodeRef UI_RefineMain(const ItemRecord* item) {
  const std::optional<WearPlace> place = item ? placeOf(item->dwBaseID) : std::nullopt;
  const int position = item ? (place ? place->position : -1) : firstTreasure();
  return position >= 0 && EquipInfo.getWearedEquipByPos(position) ? page.open(position) : NodeRef();
}
