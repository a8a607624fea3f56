#include "screens/role/hero_figure.h"
#include "engine/files.h"
#include "engine/frames.h"
#include "game.h"

namespace {

// Where the operator's animations are there, the figure is made of them.
class Figures : public Client {
 protected:
  Figures() {
    std::string clips = readFile("effects/Effect_LL_Ani.json").value();
    clips.resize(clips.rfind('}'));
    for (const char* look :
         {"401101/stand", "402101/stand", "405801/stand", "411005/stand", "411005/show", "401005/stand"})
      clips += std::string(",\"Role_Action/") + look +
               "/A0\": {\"mwc\": 1, \"mhc\": 1, \"mw\": 8, \"mh\": 8, \"group\": [[0, 0, 8, 8, 12]]}";
    write("effects/Effect_LL_Ani.json", clips + "}");
    enterPracticeWorld();
  }
  // How many layers stand there.
  std::size_t layers(const Items& worn, auto change) {
    HeroRecord hero;
    hero.sex = 1;
    change(hero);
    const Held<Node> stand = make<Node>();
    stand->setSize({200, 400});
    G_UILayer().add(stand);
    standUp(hero, worn, stand);
    pass(1);
    const std::size_t count = stand->children().front()->children().size();
    stand->remove();
    return count;
  }
};

TEST_F(Figures, AreMadeOfWhatIsWornOrOfAWholeLook) {
  constexpr int sword = 901005, armour = 902005;
  const auto plain = [](HeroRecord&) {};
  EXPECT_EQ(layers({}, plain), 1u) << "the bare body";
  EXPECT_EQ(layers({{.dwBaseID = sword}, {.dwBaseID = armour}}, plain), 2u);
  EXPECT_EQ(layers({{.dwBaseID = sword}}, plain), 2u) << "the bare body, and a sword";
  EXPECT_EQ(
      layers({{.dwBaseID = sword}, {.dwBaseID = armour}}, [](HeroRecord& hero) { hero.Yigui[7] = 801; }), 1u);
}

}  // namespace
