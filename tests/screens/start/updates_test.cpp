#include <optional>

#include "base/settings.h"
#include "client.h"
#include "engine/files.h"
#include "engine/http.h"
#include "screens/start.h"
#include "state/client_update.h"

namespace {

constexpr int yes = 60301, done = 41359;

struct Updates : Client {
  void offer() {
    offerUpdate(UpdatesFor::testers, [this](bool updated) { ended = updated; });
    pass(0.1f);
  }
  std::optional<bool> ended;
};

TEST_F(Updates, LieOverTheFilesThatCameWithTheClient) {
  offer();
  EXPECT_TRUE(reads("更新包大小为8.00MB"));
  EXPECT_FALSE(fileExists("packs/701-ui.zip.txt"));
  tap(yes);
  pass(0.5f);
  EXPECT_EQ(ended, true);
  EXPECT_TRUE(fileExists("packs/701-ui.zip.txt"));
  EXPECT_TRUE(fileExists("packs/701-maps.zip.txt"));
  EXPECT_EQ(UtiltityTool.currentVersion, "701");

  ended.reset();
  offer();
  EXPECT_EQ(ended, false);  // there is nothing newer
}

TEST_F(Updates, ComeWholeOrNotAtAll) {
  answerLocally("vexh_Phone/Update_Pack/update/701-maps", [](const HttpRequest&) { return "no zip"; });
  offer();
  tap(yes);
  pass(0.5f);
  EXPECT_EQ(ended, false);
  EXPECT_FALSE(fileExists("packs/701-ui.zip.txt"));
  EXPECT_EQ(UtiltityTool.currentVersion, "700");
  EXPECT_EQ(std::exchange(problems, {}).size(), 1u);
}

TEST_F(Updates, TellTheirSizeAndHowFarTheyAre) {
  const std::pair<double, const char*> sizes[] = {{512, "512.00KB"}, {1024, "1024.00KB"}, {1536, "1.50MB"}};
  for (const auto& [kilobytes, text] : sizes) {
    PushUI(UI_HotUpdate_Confirm([] {}, kilobytes));
    EXPECT_TRUE(reads(text));
    findScreen("HotUpdate_Confirm")->close();
  }
  PushUI(UI_HotUpdateProgress());
  UpdateUI_HotUpdateProgress(0.5f, "下载中");
  EXPECT_EQ(text(done), "下载中50.00%");
}

}  // namespace
