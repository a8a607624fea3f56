#include "base/settings.h"
#include "client.h"
#include "engine/http.h"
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
};

TEST_F(Version, IsFineWhenItIsThePublishedOne) { EXPECT_FALSE(isToldOf(UtiltityTool.currentVersion)); }

TEST_F(Version, IsToldWhenItIsAnother) {
  EXPECT_TRUE(isToldOf("</F01,99>" + std::string(5000, 'x')));
  EXPECT_TRUE(reads("重启以更新（700/"));
  EXPECT_FALSE(reads(std::string(30, 'x')));
}

TEST_F(Version, IsToldInPlaceOfAnOpenQuestion) { EXPECT_TRUE(isToldOf("701", "是否退出？")); }

TEST_F(Version, IsNotDoubtedWithoutAnAnswer) { EXPECT_FALSE(isToldOf("")); }

TEST_F(Version, MayBeAheadWhileAStoreReviewsIt) {
  UtiltityTool.checkUrlDebug = "https://review.test/list";
  UtiltityTool.iosAppId = "4711";
  UtiltityTool.xcodeVersion = "7.1";
  answerLocally("https://review.test/", [](const HttpRequest&) { return R"([["4710", "7.1"], [4711, "7.1"]])"; });
  EXPECT_FALSE(isToldOf("699"));
}

TEST_F(Version, IsCheckedWhateverTheListOfReviewsContains) {
  UtiltityTool.checkUrlDebug = "https://review.test/list";
  constexpr int deep = 2'000'000;
  answerLocally("https://review.test/", [](const HttpRequest&) { return std::string(deep, '[') + std::string(deep, ']'); });
  EXPECT_TRUE(isToldOf("699"));
}

}  // namespace
