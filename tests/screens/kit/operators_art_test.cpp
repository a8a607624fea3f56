/*
 * Checks that pictures of an operator's own replace words, numbers and figures once they are
 * there. A test writes a picture under the path that the client looks for and calls
 * addUpdates(folder); where both forms are compared, the screen is opened or used before and after
 * that. A label that gives way stays in the tree with an empty text, so an empty string is the
 * sign of the drawn form.
 */
#include <sstream>

#include "client.h"
#include "plain_picture.h"
#include "state/streak.h"

namespace {

TEST_F(Client, DrawnTitlesTakeThePlaceOfWords) {
  constexpr struct {
    const char *screen, *picture, *words;
  } titles[] = {{"BagAll", "beibao/bagtitle", "背包"},
                {"ChangeEquipBag", "beibao/zhungbei", "更换装备"},
                {"Melting_CanList", "juexing/tx_krl", "可熔炼道具"},
                {"PeakDragon_EffPreview", "dianfeng/fuyinxiaoguo", "符印效果"},
                {"PeakFB_Reward", "wuxumijing/leitongjiangli", "累通奖励"},
                {"JiaLanReward", "huodong/lingpaiduihuan", "令牌兑换"}};
  enterPracticeWorld();
  // The screen is closed after each reading, so that the next call opens it again with the
  // pictures then present. "(none)" keeps a missing label apart from an emptied one.
  const auto titleOf = [&](const char* name) {
    SlotBase* const screen = findScreen(name);
    PushUI(screen->openSample());
    const auto* title = dynamic_cast<Label*>(screen->root()->find(Tag("title")).get());
    const std::string words = title ? title->text() : "(none)";
    screen->close();
    return words;
  };
  for (const auto& [screen, picture, words] : titles) {
    EXPECT_EQ(titleOf(screen), words);
    write("UIEditor/Ostrel/" + std::string(picture) + ".png", plainPicture(200, 40));
    addUpdates(folder);
    EXPECT_EQ(titleOf(screen), "") << screen;
  }
}

TEST_F(Client, DrawnDigitsTakeThePlaceOfNumbers) {
  write("UIEditor/Ostrel/neigong/fqshuzi.png", plainPicture(200, 27));
  addUpdates(folder);
  enterPracticeWorld();
  PushUI(findScreen("FBLianZhan_Inside")->openSample());
  // Two streaks in a row show that the digits are replaced: with 30 there is still one child, not
  // a second beside that of 27.
  for (const int streak : {27, 30}) {
    streakRun->num = streak;
    streakChanged();
    const NodeRef souls = findScreen("FBLianZhan_Inside")->root()->find("souls");
    EXPECT_EQ(dynamic_cast<Label&>(*souls).text(), "");
    ASSERT_EQ(souls->children().size(), 1u);
    EXPECT_EQ(dynamic_cast<DigitLabel&>(*souls->children()[0]).text(), std::to_string(soulsFor(streak)));
  }
}

TEST_F(Client, AGainIsToldInDrawnDigits) {
  enterPracticeWorld();
  PushUI(findScreen("FashionMain")->openSample());
  const auto digits = [this]() -> std::string {
    tap("时装进阶");
    pass(0.2f);
    const NodeRef gain = shown("progress")->parent()->childNamed("gain");
    // An empty result means that the gain is told in words: dynamic_cast also gives null if no
    // child is called digits.
    const auto* number = dynamic_cast<DigitLabel*>(gain->childAt(0)->childNamed("digits").get());
    return number ? number->text() : "";
  };
  EXPECT_EQ(digits(), "");
  EXPECT_TRUE(reads("进度+"));
  write("UIEditor/Ostrel/guangyi/guangyizi.png", plainPicture(160, 23));
  addUpdates(folder);
  EXPECT_NE(digits(), "");
  EXPECT_FALSE(reads("进度+"));
}

TEST_F(Client, ALogoContainsTheName) {
  const auto name = [] {
    SlotBase* const screen = findScreen("LoginPCTest");
    PushUI(screen->openSample());
    const std::string words = dynamic_cast<Label&>(*screen->root()->find(Tag("game name"))).text();
    screen->close();
    return words;
  };
  EXPECT_NE(name(), "");
  write("UIEditor/Ostrel/chuangjue/logo.png", plainPicture(300, 100));
  addUpdates(folder);
  EXPECT_EQ(name(), "");
}

// The picture of the wall contains the dragons that we draw on our own ground.
TEST_F(Client, AWallHasItsOwnDragons) {
  enterPracticeWorld();
  const auto dragon = [this] {
    PushUI(findScreen("JiuLongBi")->openSample());
    pass(0.5f);
    const std::string path = dynamic_cast<Image&>(*shown("figure0")).path();
    findScreen("JiuLongBi")->close();
    return path;
  };
  EXPECT_NE(dragon(), "");
  write("UIEditor/Ostrel/jiulongbi/longbidi.jpg", plainPicture(60, 60));
  addUpdates(folder);
  EXPECT_EQ(dragon(), "");
}

// In its clip, a figure's feet are below the middle.
TEST_F(Client, AFigureStandsOnTheLowerEdgeOfItsPlace) {
  std::string clips = readFile("effects/Effect_LL_Ani.json").value();
  // Cuts the table before its last brace, so that a further entry can be added after a comma and
  // the object closed again.
  clips.resize(clips.rfind('}'));
  const std::string clip = "Role_Action/52301/stand/A0";
  write("effects/Effect_LL_Ani.json",
        clips + ",\"" + clip + R"(": {"mwc": 1, "mhc": 1, "mw": 120, "mh": 165, "group": [[196, 176, 120, 165, 13]]}})");
  write("NewEffect/" + clip + ".png", plainPicture(120, 165));
  addUpdates(folder);
  enterPracticeWorld();
  PushUI(findScreen("Partner_Main")->openSample());
  const NodeRef place = shown("art"), figure = place->childNamed("model")->child(1);
  EXPECT_NEAR(figure->screenPoint({0, 0}).y, place->screenPoint({0, 0}).y, 1);
}

TEST_F(Client, ArtIsForPlacesThatThereAre) {
  std::string layouts;
  for (const std::string& file : filesBelow("layouts", ".xml")) layouts += readFile(file).value();
  std::string skin = readFile("skin/skin.xml").value();
  int places = 0;
  // Goes through each art line of the skin that has an in attribute; its value may hold several
  // names, parted by blanks. With in at 10 and the value "a b", the names begin at 15 and the
  // closing quote is at 18, so 18 - 10 - 5 = 3 characters are read.
  for (std::size_t at = 0; (at = skin.find("<art ", at)) != skin.npos; ++at) {
    const std::string line = skin.substr(at, skin.find('\n', at) - at);
    const std::size_t in = line.find(" in=\"");
    if (in == line.npos) continue;
    std::istringstream names(line.substr(in + 5, line.find('"', in + 5) - in - 5));
    for (std::string name; names >> name; ++places) EXPECT_NE(layouts.find("name=\"" + name + '"'), layouts.npos) << line;
  }
  // Without this, a skin in which no name is found would pass unnoticed.
  EXPECT_GT(places, 0);
}

}  // namespace
