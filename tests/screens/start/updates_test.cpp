/*
 * Takes client updates from the offer to the installed files. offer() asks for an update, a tap on
 * yes agrees to it, and pass() lets the time go by in which packs are fetched and installed.
 * answerLocally plays the host: a request ending in .ini gets the newest version and its list of
 * packs, other requests get the packs themselves. Results are read from ended, from
 * UtiltityTool.currentVersion and from the files, which lie in saved/update once installed. Some
 * tests call install, useUpdates or openFirstScreen directly to reach a single stage.
 */
#include <limits>
#include <optional>

#include "base/settings.h"
#include "base/tables.h"
#include "client.h"
#include "engine/files.h"
#include "engine/http.h"
#include "engine/large_files.h"
#include "engine/skin.h"
#include "practice/zip.h"
#include "screens/start.h"
#include "state/archives.h"
#include "state/client_update.h"
#include "tcp_server.h"

namespace {

constexpr Tag yes = "fetch", done = "progress text";
// Readers skip everything before the records of a zip archive, so this is a large archive without files.
const std::string largeZip = std::string(20 << 20, 'x') + "PK\5\6" + std::string(18, '\0');

// The callback in offer() captures this, so the result of an update that ends during a later
// pass() still arrives in ended.
struct Updates : Client {
  void offer() {
    offerUpdate(UpdatesFor::testers, [this](bool updated) { ended = updated; });
    pass(0.1f);
  }
  // Empty until the offer has come to an end, then true after an update and false without one.
  // EXPECT_FALSE(ended) therefore means "no result yet", while EXPECT_EQ(ended, false) needs a
  // result.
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

  // Without the reset, the true of the first offer could be taken for the result of the second.
  ended.reset();
  offer();
  EXPECT_EQ(ended, false);  // there is no newer version
}

// One pack of two is unusable here, so the good one must not be installed either and the version
// stays 700.
TEST_F(Updates, ComeWholeOrNotAtAll) {
  answerLocally("vexh_Phone/Update_Pack/update/701-maps", [](const HttpRequest&) { return "no zip"; });
  offer();
  tap(yes);
  pass(0.5f);
  EXPECT_FALSE(isOpen("HotUpdateProgress"));
  EXPECT_TRUE(reads("更新失败"));
  EXPECT_FALSE(fileExists("packs/701-ui.zip.txt"));
  EXPECT_EQ(UtiltityTool.currentVersion, "700");
  // The exchange also empties the list, so the problem expected here is not counted again later.
  EXPECT_THAT(std::exchange(problems, {}), testing::ElementsAre(testing::HasSubstr("701-maps")));

  // When the host works again, another attempt succeeds.
  answerLocally("vexh_Phone/Update_Pack/update/701-maps", [](const HttpRequest&) { return largeZip; });
  tap("重试");
  pass(0.5f);
  EXPECT_EQ(ended, true);
  EXPECT_TRUE(fileExists("packs/701-ui.zip.txt"));
}

// The list is captured by reference and changes between the two attempts. The second one succeeds
// only if it asks for the list again: 702 names 701-broken no longer, and that pack would fail
// once more.
TEST_F(Updates, AnotherTryFetchesWhatIsNewestByThen) {
  std::string newest = "701\n701-broken,1";
  answerLocally("vexh_Phone/Update_Pack/update/", [&](const HttpRequest& request) {
    if (request.url.ends_with(".ini")) return newest;
    return request.url.ends_with("broken") ? "no zip" : zipOf("maps/new.txt", "new");
  });
  offer();
  tap(yes);
  pass(0.5f);
  newest = "702\n702-whole,1";
  tap("重试");
  pass(0.5f);
  EXPECT_EQ(ended, true) << "he has agreed already";
  EXPECT_EQ(UtiltityTool.currentVersion, "702");
  problems.clear();
}

// The settings must come from the installed files and not just from memory. Hence the reset,
// followed by readSettings and useUpdates in the order of a start.
TEST_F(Updates, BringSettingsThatHoldFromThenOn) {
  answerLocally("vexh_Phone/Update_Pack/update/701-ui",
                [](const HttpRequest&) { return zipOf("settings.json", R"({"rightsHolder": "新主", "baseVersion": 701})"); });
  offer();
  tap(yes);
  pass(0.5f);
  EXPECT_EQ(UtiltityTool.rightsHolder, "新主");
  UtiltityTool = {};  // the next start of the client
  readSettings();
  useUpdates();
  EXPECT_EQ(UtiltityTool.rightsHolder, "新主");
  EXPECT_EQ(UtiltityTool.currentVersion, "701");
  offer();
  EXPECT_EQ(ended, false);
}

// A client with an older version ends up with the same files as a new one.
TEST_F(Updates, TakeBackWhatTheOperatorTakesOut) {
  // Kept from before the first update, because removing the pack with the settings has to bring
  // exactly this value back.
  const std::string before = UtiltityTool.rightsHolder;
  std::string newest = "701\n701-ui,1\n701-maps,1";
  answerLocally("vexh_Phone/Update_Pack/update/", [&](const HttpRequest& request) {
    if (request.url.ends_with(".ini")) return newest;
    return request.url.ends_with("701-ui") ? zipOf("settings.json", R"({"rightsHolder": "新主"})") : zipOf("maps/new.txt", "new");
  });
  // One full update. Taking the result out of ended makes sure that the next run can't pass with
  // the result of this one.
  const auto update = [this] {
    offer();
    tap(yes);
    pass(0.5f);
    EXPECT_EQ(std::exchange(ended, {}), true);
  };
  update();
  EXPECT_EQ(UtiltityTool.rightsHolder, "新主");
  // The list names the whole set of packs, not additions: 702 leaves out 701-ui, so its settings
  // go while the map stays. 703 names no pack at all, and the map goes too.
  newest = "702\n701-maps,1";
  update();
  EXPECT_EQ(UtiltityTool.rightsHolder, before);
  EXPECT_FALSE(fileExists("saved/update/settings.json"));
  EXPECT_TRUE(fileExists("maps/new.txt"));
  newest = "703";
  update();
  EXPECT_FALSE(fileExists("maps/new.txt"));
  EXPECT_EQ(UtiltityTool.currentVersion, "703");
}

// A pack that is left out would also be removed from the clients that have it.
TEST_F(Updates, HaveEveryPackOfTheListHoweverItIsWritten) {
  // The list has Windows line ends, a pack without a size and names without a version. A carriage
  // return left on a name would make the address end in something other than "/maps", and
  // maps/new.txt would be missing.
  answerLocally("vexh_Phone/Update_Pack/update/", [](const HttpRequest& request) {
    if (request.url.ends_with(".ini")) return std::string("701\r\nmaps\r\nui,5\r\n");
    return zipOf(request.url.ends_with("/maps") ? "maps/new.txt" : "maps/names.txt", "new");
  });
  offer();
  tap(yes);
  pass(0.5f);
  EXPECT_EQ(ended, true);
  EXPECT_TRUE(fileExists("maps/new.txt"));
  EXPECT_TRUE(fileExists("maps/names.txt"));
}

// The package itself counts as version 701 here, which is also what the host offers, so the result
// is false without a question.
TEST_F(Updates, ThatThePackageHoldsAlreadyArentOffered) {
  write("settings.json", R"({"baseVersion": 701})");
  readSettings();
  offer();
  EXPECT_EQ(ended, false);
}

// The check belongs to the first screen: its message is there before any time passes, then the
// question takes its place, and the sign-in opens after the installation. The 2048 kilobytes of
// the list are read as 2.00MB.
TEST_F(Updates, AreLookedForBeforeTheSignInAndOnItsGround) {
  std::string newest = "701\n701-ui.zip,2048";
  answerLocally("http://host/",
                [&](const HttpRequest& request) { return request.url.ends_with(".ini") ? newest : zipOf("a", "b"); });
  UtiltityTool.downloadHost = "http://host/";
  openFirstScreen();
  EXPECT_TRUE(reads("检查更新中") && reads("著作权人"));
  pass(0.1f);
  EXPECT_FALSE(reads("检查更新中"));
  EXPECT_TRUE(reads("更新包大小为2.00MB") && reads("著作权人"));
  EXPECT_FALSE(isOpen("LoginPCTest"));
  tap(yes);
  pass(0.5f);
  EXPECT_TRUE(isOpen("LoginPCTest"));
  EXPECT_FALSE(isOpen("UpdateGround"));
}

// The table, the index over it and the skin are read before the update on purpose. Otherwise their
// first reading would come after it and find the new files anyway, even if nothing were renewed.
TEST_F(Updates, RenewWhatHasBeenReadOfOlderFiles) {
  writeTable("systemmessage", "编号,提示内容\n7,旧话\n");
  const TableIndex messages(mydb_systemmessage_tbl, {"提示内容"});
  addUpdates(folder);
  EXPECT_EQ(mydb_systemmessage_tbl[7]["提示内容"], "旧话");
  EXPECT_TRUE(messages("旧话"));
  EXPECT_GT(textLook("title").size, 0);

  answerLocally("vexh_Phone/Update_Pack/update/701-ui",
                [](const HttpRequest&) { return zipOf("res/tables/systemmessage.csv", "编号,提示内容\n7,新话\n"); });
  answerLocally("vexh_Phone/Update_Pack/update/701-maps",
                [](const HttpRequest&) { return zipOf("skin/skin.xml", "<skin><text name=\"title\" size=\"71\"/></skin>"); });
  offer();
  tap(yes);
  pass(0.5f);
  EXPECT_EQ(ended, true);
  EXPECT_EQ(mydb_systemmessage_tbl[7]["提示内容"], "新话");
  EXPECT_TRUE(messages("新话"));
  EXPECT_FALSE(messages("旧话"));
  EXPECT_EQ(textLook("title").size, 71);
  problems.clear();  // this skin has no pieces
}

// The layout file breaks off in the middle of a tag, and nobody taps yes. The update has to go
// ahead without the question, or a client with such a file could not get the one that mends it.
TEST_F(Updates, MendWhatAnotherOneHasBroken) {
  write("layouts/start/updates.xml", "<layouts>\n<lay");
  addUpdates(folder);
  offer();
  pass(0.5f);
  EXPECT_EQ(ended, true);
  EXPECT_EQ(UtiltityTool.currentVersion, "701");
  EXPECT_FALSE(isOpen("HotUpdate_Confirm"));
  problems.clear();
}

// The other pack brings packs/701-ui.zip.txt as a file, while this one needs a folder of the same
// name. Saving must fail, and neither the installed files nor the half-filled update.new may
// remain.
TEST_F(Updates, LeaveNothingBehindWhenTheyCantBeSaved) {
  answerLocally("vexh_Phone/Update_Pack/update/701-maps",
                [](const HttpRequest&) { return zipOf("packs/701-ui.zip.txt/map", "in a file there is no room for files"); });
  offer();
  tap(yes);
  pass(0.5f);
  EXPECT_TRUE(reads("更新失败"));
  EXPECT_FALSE(fileExists("packs/701-ui.zip.txt"));
  EXPECT_FALSE(std::filesystem::exists(folder + "/saved/update.new"));
  EXPECT_EQ(std::exchange(problems, {}).size(), 2u);
}

// As virus scanners on Windows do.
TEST_F(Updates, WaitForWhoeverHoldsTheirFiles) {
  save("new.zip", zipOf("maps/new.txt", "new"));
  std::optional<bool> installed;
  install({{"new.zip"}, "update", "701"}, [&](bool whole, std::size_t) { installed = whole; });
  // A file in update.whole blocks the step that needs this name. The installation has to keep
  // trying instead of reporting a failure.
  write("saved/update.whole/in the way", "");
  pass(5);
  // The optional is still empty, so the callback has not been called with either result.
  EXPECT_FALSE(installed);
  removeSaved("update.whole");
  pass(2);
  EXPECT_EQ(installed, true);
  EXPECT_EQ(readSaved("update/maps/new.txt"), "new");
  EXPECT_EQ(readSaved("update/version.pa"), "701");
}

// The folder's name tells how far the earlier client came: update.new was still being filled and
// is dropped, update.whole was complete and takes the place of update. It replaces the folder and
// is not merged into it, so old.txt disappears.
TEST_F(Updates, AreFinishedOrForgottenAfterAClientThatEndedTooEarly) {
  write("saved/update/old.txt", "old");
  write("saved/update/version.pa", "701");
  write("saved/update.new/half.txt", "not all of it was there");
  useUpdates();
  EXPECT_FALSE(fileExists("half.txt"));
  EXPECT_EQ(UtiltityTool.currentVersion, "701");

  write("saved/update.whole/maps/new.txt", "all of it was there");
  write("saved/update.whole/version.pa", "702");
  useUpdates();
  EXPECT_TRUE(fileExists("maps/new.txt"));
  EXPECT_FALSE(fileExists("old.txt"));
  EXPECT_EQ(UtiltityTool.currentVersion, "702");

  // 710 is above the installed 702, so the files of the update would be older than those of the
  // package.
  UtiltityTool.baseVersion = 710;  // the player has installed a newer client
  useUpdates();
  EXPECT_FALSE(fileExists("maps/new.txt"));
}

TEST_F(Updates, AreLeftToTheClientThatIsAtThem) {
  // Holding this claim makes the test the other client. While it lasts, update.new belongs to that
  // client and useUpdates must not clear it away.
  std::shared_ptr<void> other = claimSaved("updateDownLoad/update.lock");
  write("saved/update.new/half.txt", "the rest follows");
  useUpdates();
  EXPECT_TRUE(readSaved("update.new/half.txt"));

  // These answers are no archives, so success can only come from the files that the other client
  // leaves in saved/update.
  answerLocally("vexh_Phone/Update_Pack/update/701-", [](const HttpRequest&) { return "asked for in vain"; });
  offer();
  tap(yes);
  pass(3);
  EXPECT_TRUE(isOpen("HotUpdateProgress"));
  write("saved/update/new.txt", "new");
  write("saved/update/version.pa", "701");
  // Giving up the claim comes after the files are written, since the waiting client looks for a
  // finished update as soon as it gets its turn.
  other.reset();
  pass(0.6f);
  EXPECT_EQ(ended, true);
  EXPECT_EQ(UtiltityTool.currentVersion, "701");
  EXPECT_TRUE(fileExists("new.txt"));
}

TEST_F(Updates, AHostThatIsGoneKeepsNobodyOut) {
  UtiltityTool.downloadHost = "http://127.0.0.1:1/";  // no server listens there
  // A real connection is refused here, which takes an unknown time, so a little of it passes
  // before each look at the screen.
  const auto told = [] { return pass(0.02f), reads("检查更新失败"); };
  offer();
  ASSERT_TRUE(comes(told));
  tap("重试");
  ASSERT_TRUE(comes(told));
  EXPECT_FALSE(ended);
  tap("取消");
  EXPECT_EQ(ended, false);
}

TEST_F(Updates, TellTheirSizeAndHowFarTheyAre) {
  // Megabytes begin above 1024 kilobytes: 1024 itself stays in KB, and 1536 / 1024 gives 1.50MB.
  const std::pair<double, const char*> sizes[] = {{512, "512.00KB"}, {1024, "1024.00KB"}, {1536, "1.50MB"}};
  for (const auto& [kilobytes, text] : sizes) {
    PushUI(UI_HotUpdate_Confirm([] {}, kilobytes));
    EXPECT_TRUE(reads(text));
    findScreen("HotUpdate_Confirm")->close();
  }
  // Twice the largest int is 4294967294 with 32 bits. A sum kept in an int would overflow, so it
  // needs a wider type to stay positive.
  constexpr int absurd = std::numeric_limits<int>::max();
  EXPECT_GT((ClientUpdate{.packs = {{"a", absurd}, {"b", absurd}}}.kilobytes()), 0);
  PushUI(UI_HotUpdateProgress());
  UpdateUI_HotUpdateProgress(0.5f, "下载中");
  EXPECT_EQ(text(done), "下载中50.00%");
}

}  // namespace
