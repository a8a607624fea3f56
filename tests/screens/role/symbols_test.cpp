#include "game.h"
#include "screens/role.h"

namespace {

constexpr int symbols = 56451, back = 39426, necklace = 43970, peak = 51623, peakWeapon = 1878;
constexpr int tigerBracelet = 908123, dragonSeal = 908003, peakSword = 908505;

class Symbols : public InTheGame {
 protected:
  void wear(int item) {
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
  tap(symbols);
  EXPECT_TRUE(shows(back));
  EXPECT_FALSE(shows(necklace)) << "the set of the tiger, of which the bag holds nothing more";
  tap(18104);
  tap(necklace);
  pass(0.2f);
  EXPECT_TRUE(EquipInfo.getWearedEquipByPos(0, LocationType::FOUR_EQUIP));
  EXPECT_FALSE(shows(necklace));
  tap(peak);
  tap(peakWeapon);
  pass(0.2f);
  EXPECT_EQ(EquipInfo.getWearedEquipByPos(32, LocationType::PEAKEQUIP)->dwBaseID, peakSword);
  tap(back);
  EXPECT_FALSE(shows(peak));
  EXPECT_TRUE(shows(symbols));
}

}  // namespace
