// Another player: how he looks, what he wears, and how strong he is.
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
      findScreen("OtherBuffDetail")->close();  // it would cover the strip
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
      slot->setVisible(worn != OtherInfo->worn.end());  // the ground below it tells what belongs there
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
  // They are known of those in view alone.
  void offerStates() { showIf(!buffsOf(OtherInfo->hero.id).empty(), "states"); }

  AttributePage attributes{AttributePage::ofObserved};
  PowerStrip power{*this, PowerStrip::ofObserved};
};

Slot<ObservePanel> page{[] {
  OtherInfo->hero = *PlayerPool.getHero();
  OtherInfo->worn = EquipInfo.getWearedEquipNoTreasure();
  for (const Growing* feature : everyGrowing())
    OtherInfo->features[feature->rules.function] = levelsOf(feature->rules.function);
  return page.open();
}};
const Listening opens = playerObserved.listen([] {
  if (isLate()) return;
  page.uncover();  // he may have asked from a window above it
  PushUI(page.open());
});

}  // namespace
