/*
 * Checks what a hero looks like when standUp or standInKingsEquipment puts him on a stand. Figures
 * adds clips and small pictures for a few looks before it enters the practice world, so that the
 * figure consists of animation layers, which can be counted. DrawnFigure does without them and
 * searches the tree below the stand for images by a part of their path. Both use a stand of 200 by
 * 400 on the UI layer, and a figure shows a change of the hero once it is put up again.
 */
#include "screens/kit/hero_figure.h"
#include "engine/files.h"
#include "engine/frames.h"
#include "engine/image.h"
#include "engine/painter.h"
#include "engine/picture.h"
#include "game.h"
#include "plain_picture.h"
#include "practice/belongings.h"
#include "practice/growing.h"
#include "state/companions.h"
#include "state/king_equipment.h"
#include "state/observed.h"
#include "state/powers.h"
#include "state/user_config.h"
#include "state/wardrobe.h"
#include "world/figure.h"

namespace {

constexpr int sword = 901005, armour = 902005;

// If the operator's animations exist, the figure consists of them.
class Figures : public Client {
 protected:
  // The table and the pictures are written before the world is entered, so that the client finds
  // them from the start.
  Figures() {
    std::string clips = readFile("effects/Effect_LL_Ani.json").value();
    // Cuts off the closing brace of the JSON object, so that entries can be appended, each after a
    // comma. The brace is put back when the file is written.
    clips.resize(clips.rfind('}'));
    for (const char* look : {"401101/stand", "402101/stand", "405801/stand", "411005/stand", "411005/show", "401005/stand"}) {
      const std::string clip = std::string("Role_Action/") + look + "/A0";
      // For "401101/stand" the key is Role_Action/401101/stand/A0, and the picture has the same
      // path below NewEffect. The single frame covers the whole 8 by 8 picture.
      clips += ",\"" + clip + "\": {\"mwc\": 1, \"mhc\": 1, \"mw\": 8, \"mh\": 8, \"group\": [[0, 0, 8, 8, 12]]}";
      write("NewEffect/" + clip + ".png", plainPicture(8, 8));
    }
    write("effects/Effect_LL_Ani.json", clips + "}");
    enterPracticeWorld();
  }
  // Returns the number of layers of the figure.
  std::size_t layers(auto putUp) {
    // Every count gets a stand of its own, removed afterwards, so that no earlier figure is
    // counted.
    const Held<Node> stand = make<Node>();
    stand->setSize({200, 400});
    G_UILayer().add(stand);
    putUp(stand);
    pass(1);
    // The layers lie three levels below the stand. putUp must have put a figure there, as front()
    // needs a child.
    const std::size_t count = stand->children().front()->children().front()->children().size();
    stand->remove();
    return count;
  }
  std::size_t layers(const Items& worn, auto change) {
    HeroRecord hero;
    hero.sex = 1;
    change(hero);
    return layers([&](NodeRef stand) { standUp(hero, worn, stand); });
  }
};

TEST_F(Figures, AreMadeOfWhatIsWornOrOfAWholeLook) {
  const auto plain = [](HeroRecord&) {};
  EXPECT_EQ(layers({}, plain), 1u) << "the bare body";
  // Armour takes the place of the bare body, so a sword and armour make two layers and not three.
  EXPECT_EQ(layers({{.dwBaseID = sword}, {.dwBaseID = armour}}, plain), 2u);
  EXPECT_EQ(layers({{.dwBaseID = sword}}, plain), 2u) << "the bare body, and a sword";
  // The look from the wardrobe replaces sword and armour alike, which leaves one layer.
  EXPECT_EQ(layers({{.dwBaseID = sword}, {.dwBaseID = armour}}, [](HeroRecord& hero) { hero.Yigui[7] = 801; }), 1u);
}

TEST_F(Figures, HaveABodyBelowKingsClothesThatCannotBeSeen) {
  // If he wore no king's suit, the single layer would prove nothing about the body below it.
  ASSERT_TRUE(kingPieceAt(EQUIP_POS_SUIT));
  EXPECT_EQ(layers([](NodeRef stand) { standInKingsEquipment(*PlayerPool.getHero(), stand); }), 1u);
}

TEST_F(Figures, KeepTheirWeaponAfterTheyHaveSwungIt) {
  readPicturesBesideFrames();
  const Held<Node> stand = make<Node>();
  stand->setSize({200, 400});
  G_UILayer().add(stand);
  HeroRecord hero;
  hero.sex = 1;
  standUp(hero, {{.dwBaseID = sword}}, stand);
  // This is the picture that the sword's layer shows, so its state tells whether the weapon could
  // be drawn.
  const Picture* const held = findPicture("res/NewEffect/Role_Action/411005/stand/A0.png");
  ASSERT_TRUE(held);
  DrawList seen;
  // Waits up to one second for the reading to begin. The loop ends in the frame in which the state
  // changes, and by then the picture must already have come, or the figure would be without its
  // weapon for a moment.
  for (int frame = 0; frame < 60 && held->state == Picture::notRead; ++frame) {
    passFrame(1 / 60.f);
    collect(*stand, seen);
  }
  EXPECT_EQ(held->state, Picture::hasCome) << "in the first frame that shows it";
}

// An optional pack may add the pictures later than the table.
TEST_F(Figures, AreDrawnByUsWhileNoSheetIsThere) {
  // The table still names the clips, but their pictures are gone. addUpdates is called again after
  // this change to the folder.
  std::filesystem::remove_all(folder + "/NewEffect");
  addUpdates(folder);
  const Held<Node> stand = make<Node>();
  stand->setSize({200, 400});
  G_UILayer().add(stand);
  standUp(*PlayerPool.getHero(), {}, stand);
  const NodeRef figure = stand->children().front()->children().back();
  EXPECT_TRUE(dynamic_cast<const Figure*>(figure.get()));
}

// Without them, our own drawing shows the same.
class DrawnFigure : public InTheGame {
 protected:
  DrawnFigure() {
    stand->setSize({200, 400});
    G_UILayer().add(stand);
  }
  // Puts the hero up again from his present record and equipment before it looks, while stands()
  // searches what is already there. After a change of the hero, has() is the one to call.
  bool has(std::string_view picture) {
    standUp(*PlayerPool.getHero(), EquipInfo.getWearedEquipNoTreasure(), stand);
    return stands(picture);
  }
  bool stands(std::string_view picture) {
    // The lambda gets itself as a parameter so that it can descend into the children. Any image
    // whose path contains the given text counts.
    const auto shows = [&](const auto& self, const Node& node) -> bool {
      const auto* image = dynamic_cast<const Image*>(&node);
      return (image && image->path().find(picture) != std::string::npos) ||
             std::ranges::any_of(node.children(), [&](const auto& child) { return self(self, *child); });
    };
    return shows(shows, *stand);
  }
  // Sets one level on the side of the practice server and then tells the client of it.
  void grow(const Growing& feature, int place, int level) {
    levelsOf(*player, feature)[place] = level;
    tellGrown(*player, feature);
    pass(0.1f);
  }
  // Members are initialized before the constructor's body runs, so the stand exists when the
  // constructor sets its size.
  const Held<Node> stand = make<Node>();
};

TEST_F(DrawnFigure, WearsNothingBesideTheKingsEquipment) {
  // Shows first that he has wings, so that their absence below is due to the king's equipment.
  EXPECT_TRUE(has("wings"));
  standInKingsEquipment(*PlayerPool.getHero(), stand);
  EXPECT_FALSE(stands("wings") || stands("sash"));
  EXPECT_TRUE(stands("body"));
}

TEST_F(DrawnFigure, ShowsWhatAnotherHasGrownAsFarAsItIsTold) {
  HeroRecord other = *PlayerPool.getHero();
  // Without the hero's id and wardrobe, the copy stands for somebody else, of whom no features
  // have been told yet.
  other.id = 0;
  other.Yigui.clear();
  standUp(other, {}, stand);
  EXPECT_FALSE(stands("wings") || stands("dragon_soul"));
  OtherInfo->features[features::wings] = {{0, 3}, {shownWings, 3}};
  OtherInfo->features[features::dragonSoul] = {{0, 3}};
  changeHero([](logic::HeroRecord& hero) { hero.set_dwlevel(30); });  // neither is open to the hero himself
  standUp(other, {}, stand);
  EXPECT_TRUE(stands("wings"));
  EXPECT_TRUE(stands("dragon_soul"));
}

TEST_F(DrawnFigure, HoldsNoWeaponThatTheHeroHasTakenOff) {
  EXPECT_TRUE(has("_weapon"));
  takeOff(EquipInfo.getWearedEquipByPos(EQUIP_POS_WEAPON)->i64ItemID);
  pass(0.2f);
  EXPECT_FALSE(has("_weapon"));

  constexpr int kingsSword = 803220;
  alter(*player, [](PracticeCharacter& character) {
    // The sword is given without a place, so the loop finds it by its base id and moves it to the
    // king's equipment.
    give(character, {kingsSword});
    for (auto& [id, item] : character.items)
      if (item.dwBaseID == kingsSword) item.btLocation = LocationType::KINGCAST;
  });
  switchConfig(USERCONFIG_KINGCASTWEAPON, false);
  pass(0.2f);
  // Makes sure that the sword is worn, so that the setting is what hides it.
  ASSERT_TRUE(kingPieceAt(EQUIP_POS_WEAPON));
  EXPECT_FALSE(has("_weapon")) << "the player hides it";
  changeHero([](logic::HeroRecord& hero) { (*hero.mutable_yigui())[YGT_SHENWU] = 701; });
  EXPECT_TRUE(has("_weapon")) << "but not the look that he has chosen for it";
}

TEST_F(DrawnFigure, BearsWhatTheHeroHasGrown) {
  const Growing& wings = powerOf(features::wings).growing;
  EXPECT_TRUE(has("wings"));
  // The wings keep their level in other places; what is set to 0 is the choice of which to show.
  grow(wings, shownWings, 0);
  EXPECT_FALSE(has("wings")) << "switched off";
  changeHero([](logic::HeroRecord& hero) { (*hero.mutable_yigui())[YG_WING] = 601; });
  EXPECT_TRUE(has("wings")) << "those of the wardrobe are shown all the same";

  EXPECT_TRUE(has("sash"));
  grow(fashion, shownFashion, 0);
  EXPECT_FALSE(has("sash"));
  // A chosen look brings the sash back although shownFashion is still 0.
  grow(fashion, shownLook, 501);
  EXPECT_TRUE(has("sash"));

  changeHero([](logic::HeroRecord& hero) { hero.set_dwlevel(81); });
  EXPECT_FALSE(has("dragon_soul")) << "isn't open yet";
  changeHero([](logic::HeroRecord& hero) { hero.set_dwlevel(90); });
  EXPECT_TRUE(has("dragon_soul"));
  changeHero([](logic::HeroRecord& hero) { (*hero.mutable_yigui())[YG_WHOLE] = 801; });
  EXPECT_FALSE(has("wings") || has("sash") || has("dragon_soul")) << "another being altogether";
}

}  // namespace
