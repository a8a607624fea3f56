/*
 * Compares the running client's version, 700, with the one the server publishes. isToldOf sets the
 * published answer, enters the world and looks for the notice. endsFor builds on it and finds out
 * whether the client then ends by itself. Settings and saved data must be in place before either
 * is called, because the check runs after the world is entered.
 */
#include <SDL.h>

#include "base/local_data.h"
#include "base/settings.h"
#include "client.h"
#include "driver_leaks.h"
#include "engine/http.h"
#include "engine/window.h"
#include "screens/dialogs.h"

namespace {

constexpr char notice[] = "客户端版本错误";

struct Version : Client {
  // Returns whether the player reads about a version some time after he has entered the world.
  bool isToldOf(const std::string& published, const std::string& question = {}) {
    UtiltityTool.sdk = "tolvek";
    answerLocally("VAppleApi/clientVer.php", [=](const HttpRequest&) { return published; });
    enterPracticeWorld();
    if (!question.empty()) PushUI(UI_CommonTipBox(question, {}));
    pass(1.5f);
    return reads(notice);
  }
  // Returns whether the client ends some time after that: its window would then close before the next frame.
  bool endsFor(const std::string& published) {
    EXPECT_TRUE(isToldOf(published));
    pass(9);
    // The first frame sets this and ends the client, so runWindow returns in both cases. If the
    // client had ended already, no frame comes and it stays false.
    bool goesOn = false;
    watchFrames([&] {
      goesOn = true;
      endClient();
    });
    // The last argument keeps a driver that the environment has already chosen.
    if (SDL_GetPlatform() == std::string_view("Linux")) SDL_setenv("SDL_VIDEODRIVER", "offscreen", false);
    EXPECT_EQ(runWindow("test"), 0);
    return !goesOn;
  }
};

TEST_F(Version, IsFineWhenItIsThePublishedOne) { EXPECT_FALSE(isToldOf(UtiltityTool.currentVersion)); }

// The answer contains markup and 5000 letters. The notice must still name both versions, but with
// fewer than 30 of these letters in a row.
TEST_F(Version, IsToldWhenItIsAnother) {
  EXPECT_TRUE(isToldOf("</F01,99>" + std::string(5000, 'x')));
  EXPECT_TRUE(reads("重启以更新（700/"));
  EXPECT_FALSE(reads(std::string(30, 'x')));
}

TEST_F(Version, EndsTheClientWhenItIsOlder) { EXPECT_TRUE(endsFor("701")); }

// The saved pair says that the client has already ended once to get from 700 to 701. Ending again
// would lock the player out, so he is told and plays on.
TEST_F(Version, LetsHimPlayWhenTheUpdateHasFailed) {
  Save_Local_Data(0, "endedForUpdate", "700/701");
  EXPECT_FALSE(endsFor("701"));
}

TEST_F(Version, IsToldInPlaceOfAnOpenQuestion) { EXPECT_TRUE(isToldOf("701", "是否退出？")); }

TEST_F(Version, IsNotDoubtedWithoutAnAnswer) { EXPECT_FALSE(isToldOf("")); }

// 699 is behind 700, yet no notice comes, as the list names this app and version. Its second entry
// has the id as a number, while the setting holds text, and the two must still match.
TEST_F(Version, MayBeAheadWhileAStoreReviewsIt) {
  UtiltityTool.checkUrlDebug = "https://review.test/list";
  UtiltityTool.iosAppId = "4711";
  UtiltityTool.xcodeVersion = "7.1";
  answerLocally("https://review.test/", [](const HttpRequest&) { return R"([["4710", "7.1"], [4711, "7.1"]])"; });
  EXPECT_FALSE(isToldOf("699"));
}

TEST_F(Version, IsCheckedWhateverTheListOfReviewsContains) {
  UtiltityTool.checkUrlDebug = "https://review.test/list";
  // Four million brackets: a reader that calls itself for each level would run out of stack.
  constexpr int deep = 2'000'000;
  answerLocally("https://review.test/", [](const HttpRequest&) { return std::string(deep, '[') + std::string(deep, ']'); });
  EXPECT_TRUE(isToldOf("699"));
}

}  // namespace
