// Gold enhances the positions of what the hero wears, one by one.
#include "base/colours.h"
#include "base/function_gate.h"
#include "base/red_dots.h"
#include "base/roles.h"
#include "base/screen.h"
#include "screens/kit/growth.h"
#include "screens/kit/places.h"
#include "state/items.h"

namespace {

constexpr int function = 11, positions = EQUIP_POS_SHOES + 1, closeButton = 1, panelPlace = 2, grid = 3;

std::vector<Cost> costsOf(int position) {
  return {{GRT_GOLD, intensifyPrice(EquipInfo.getIntensifyResult(position) + 1)}};
}
bool canEnhance(int position) {
  return EquipInfo.getIntensifyResult(position) < EquipInfo.getIntensifyResultMax(position) && covered(costsOf(position));
}

class equipIntensify : public Page {
 public:
  equipIntensify() : Page("装备强化") {
    hideHud();
    onTap(closeButton, Sound::close, [this] { close(); });
    listen(bodyIntensified, [this](std::int64_t, const std::vector<int>& risen) {
      update();
      if (!risen.empty()) celebrateGrowth(widget(grid));
    });
    listen(heroChanged, [this] { update(); });
    for (int i = positions; i-- > 0;)
      if (canEnhance(i)) position = i;
    places.choose(position);
    update();
  }

  void update() override {
    for (int i = 0; i < positions; ++i)
      places.draw(i, {.item = EquipInfo.getWearedEquipByPos(i),
                      .name = std::string(EquipPosString[i]),
                      .level = markup(20, COLOR_RICH::Green, "+" + std::to_string(EquipInfo.getIntensifyResult(i))),
                      .dot = canEnhance(i)});
    const int level = EquipInfo.getIntensifyResult(position), most = EquipInfo.getIntensifyResultMax(position);
    const std::string name(EquipPosString[position]);
    GrowthStep step{.now = name + " +" + std::to_string(level),
                    .next = "+" + std::to_string(level + 1),
                    .gives = EquipInfo.getIntensifyAttrs(position, level),
                    .costs = costsOf(position)};
    if (level < most) step.then = EquipInfo.getIntensifyAttrs(position, level + 1);
    growth.draw(std::move(step));
  }

 private:
  int position = 0;
  Places places{*this, grid, positions, [this](int place) {
                  position = place;
                  update();
                  return true;
                }};
  GrowthPanel growth{*this, panelPlace, {.act = "强 化", .full = "已强化至角色等级"}, [this] { intensifyPosition(position); }};
};

Slot<equipIntensify> page;
const FunctionOpener opener{function, [] { return page.open(); }};
const RedDot dot{"g_EquipIntensifyStatus", [] {
                   for (int position = 0; position < positions; ++position)
                     if (canEnhance(position)) return FunctionOpen.GetbOpenByFunctionId(function);
                   return false;
                 }};

}  // namespace
