#include <sstream>

#include "base/layout.h"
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

TEST_F(Client, ArtIsForPlacesThatThereAre) {
  std::string layouts;
  for (const std::string& file : filesBelow("layouts", ".xml")) layouts += readFile(file).value();
  std::string skin = readFile("skin/skin.xml").value();
  int places = 0;
  for (std::size_t at = 0; (at = skin.find("<art ", at)) != skin.npos; ++at) {
    const std::string line = skin.substr(at, skin.find('\n', at) - at);
    const std::size_t in = line.find(" in=\"");
    if (in == line.npos) continue;
    std::istringstream names(line.substr(in + 5, line.find('"', in + 5) - in - 5));
    for (std::string name; names >> name; ++places) EXPECT_NE(layouts.find("name=\"" + name + '"'), layouts.npos) << line;
  }
  EXPECT_GT(places, 0);
}

}  // namespace
