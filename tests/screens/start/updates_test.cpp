#include <optional>

#include "base/settings.h"
#include "client.h"
#include "engine/files.h"
#include "engine/http.h"
#include "screens/start.h"
#include "state/client_update.h"
#include "tcp_server.h"

namespace {

constexpr int yes = 60301, done = 41359;
// What stands before an archive's own records is skipped.
const std::string largeZip = std::string(20 << 20, 'x') + "PK\5\6" + std::string(18, '\0');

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
  EXPECT_FALSE(isOpen("HotUpdateProgress"));
  EXPECT_TRUE(reads("更新失败"));
  EXPECT_FALSE(fileExists("packs/701-ui.zip.txt"));
  EXPECT_EQ(UtiltityTool.currentVersion, "700");
  EXPECT_EQ(std::exchange(problems, {}).size(), 1u);

  // Once the host is well again, another try brings it.
  answerLocally("vexh_Phone/Update_Pack/update/701-maps", [](const HttpRequest&) { return largeZip; });
  tap("重试");
  pass(0.5f);
  EXPECT_EQ(ended, true);
  EXPECT_TRUE(fileExists("packs/701-ui.zip.txt"));
}

TEST_F(Updates, AHostThatIsGoneKeepsNobodyOut) {
  UtiltityTool.downloadHost = "http://127.0.0.1:1/";  // nobody listens there
  const auto told = [this] { return pass(0.02f), reads("检查更新失败"); };
  offer();
  ASSERT_TRUE(comes(told));
  tap("重试");
  ASSERT_TRUE(comes(told));
  EXPECT_FALSE(ended);
  tap("取消");
  EXPECT_EQ(ended, false);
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
