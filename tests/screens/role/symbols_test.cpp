/*
 * Checks the page of symbols within the role panel. It stays closed until one of its pieces is
 * worn, and then offers, set by set, what the hero may put on from his bag. The first piece is put
 * on by a direct request through wear(), the others by taps on their offers.
 */
#include "game.h"
#include "screens/role.h"

namespace {

constexpr Tag symbols = "symbols", back = "back", necklace = "offer0", peak = "set5", peakWeapon = "offer6";
constexpr int tigerBracelet = 908123, peakSword = 908505;

class Symbols : public InTheGame {
 protected:
  void wear(int item) {
    // Nothing is sent if the bag doesn't hold the item, and the page then stays closed.
    for (const ItemRecord& held : PackageInfo.getBagNormalEquipList())
      if (held.dwBaseID == item) SendMsg_3_6(held.i64ItemID, placeOf(item)->location);
    pass(0.2f);
  }
};

TEST_F(Symbols, OpenOnceSomethingOfThemIsWorn) {
  PushUI(UI_RoleAttr());
  tap(symbols);
  EXPECT_TRUE(floats("人物达到2转或者穿戴圣兽装备后开启"));
  EXPECT_FALSE(shows(back));
  wear(tigerBracelet);
  tap(Tag("power toggle"));
  pass(1);
  EXPECT_TRUE(shows("power strip"));
  tap(symbols);
  pass(1);
  EXPECT_FALSE(shows("power strip")) << "it lies over what has come";
  EXPECT_TRUE(shows(back));
  EXPECT_FALSE(shows(necklace)) << "the set of the tiger, of which the bag holds nothing more";
  tap(Tag("set0"));
  tap(necklace);
  pass(0.2f);
  EXPECT_TRUE(EquipInfo.getWearedEquipByPos(0, LocationType::FOUR_EQUIP));
  EXPECT_FALSE(shows(necklace));
  // The level is set without a message, so the set is tapped again each time to have its offers
  // worked out anew. At 2 the sword is withheld, at 3 it is offered.
  PlayerPool.getHero()->peaklevel = 2;
  tap(peak);
  EXPECT_FALSE(shows(peakWeapon)) << "it asks for a higher peak level";
  PlayerPool.getHero()->peaklevel = 3;
  tap(peak);
  tap(peakWeapon);
  pass(0.2f);
  EXPECT_EQ(EquipInfo.getWearedEquipByPos(32, LocationType::PEAKEQUIP)->dwBaseID, peakSword);
  tap(back);
  EXPECT_FALSE(shows(peak));
  EXPECT_TRUE(shows(symbols));
}

}  // namespace
