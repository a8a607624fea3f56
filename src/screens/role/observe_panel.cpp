// The panel about another player: his looks, his equipment and his attributes.
#include <algorithm>

#include "base/request_end.h"
#include "base/screen.h"
#include "screens/kit/hero_figure.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/part.h"
#include "screens/role.h"
#include "screens/role/attribute_page.h"
#include "screens/role/equipment_slots.h"
#include "screens/role/power_strip.h"
#include "state/buffs.h"
#include "state/observed.h"

namespace {

class ObservePanel : public Page {
 public:
  ObservePanel() : Page("观察面板") {
    hideHud();
    onTap("close", Sound::close, [this] { close(); });
    onTap("states", [] { PushUI(UI_OtherBuffDetail(OtherInfo->hero.id)); });
    onTap("power toggle", [this] {
      findScreen("OtherBuffDetail")->close();  // the list of effects would cover the strip
      power.toggle();
    });
    addPart(widget("attributes"), attributes);
    listen(playerObserved, [this] { update(); });
    listen(observedFeaturesTold, [this] {
      update();
      if (!PowerStrip::hasAny(PowerStrip::ofObserved)) power.fold();
    });
    listen(buffsChanged, [this] { offerStates(); });
    update();
  }

  void update() override {
    const HeroRecord& hero = OtherInfo->hero;
    write("hero name", plainText(hero.strName));
    standUp(hero, OtherInfo->worn, widget("figure"));
    for (const auto& [position, slot] : wearSlots(*this)) {
      const auto worn = std::ranges::find_if(OtherInfo->worn, [position = position](const ItemRecord& item) {
        return placeOf(item.dwBaseID) == WearPlace{LocationType::EQUIP, position};
      });
      slot->setVisible(worn != OtherInfo->worn.end());  // the picture below shows what belongs there
      if (worn != OtherInfo->worn.end()) iconIn(slot).setItemDataByCItem(*worn);
    }
    attributes.update();
    offerStrengths();
    offerStates();
  }

 private:
  void offerStrengths() {
    showIf(PowerStrip::hasAny(PowerStrip::ofObserved), "power toggle");
    power.update();
  }
  // Shows the button for the player's effects, which are only known while he is in view.
  void offerStates() { showIf(hasListedBuffs(OtherInfo->hero.id), "states"); }

  AttributePage attributes{AttributePage::ofObserved};
  PowerStrip power{*this, PowerStrip::ofObserved};
};

Slot<ObservePanel> page{[] {
  OtherInfo->hero = *PlayerPool.getHero();
  OtherInfo->worn = EquipInfo.getWearedEquipNoTreasure();
  for (const Growing* feature : everyGrowing()) OtherInfo->features[feature->rules.function] = levelsOf(feature->rules.function);
  return page.open();
}};
const Listening opens = playerObserved.listen([] {
  if (isLate()) return;
  page.uncover();  // the player may have tapped in a window above it
  PushUI(page.open());
});

}  // namespace
