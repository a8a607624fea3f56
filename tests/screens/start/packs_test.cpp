/*
 * Tests the download of the optional packs from the screen behind the downloads icon. The kinds
 * are fetched one after the other, and files under updateDownLoad record which pack is there in
 * which version. The tests replace the host's replies with answerLocally(), let time pass and
 * compare the status lines, the unpacked files and these records.
 */
#include "base/effects.h"
#include "base/hud_icons.h"
#include "client.h"
#include "engine/http.h"
#include "engine/large_files.h"
#include "practice/zip.h"
#include "world/roles.h"

namespace {

constexpr Tag maps = "maps", mapStatus = "maps status", effects = "effects", effectStatus = "effects status", looks = "looks";
constexpr int icon = HudIcon::downloads;

class Packs : public Client {
 protected:
  Packs() { enterPracticeWorld(); }
};

TEST_F(Packs, AreFetchedOneKindAfterTheOther) {
  EXPECT_FALSE(fileExists("packs/M1005.zip.txt"));
  tap(icon);
  EXPECT_TRUE(reads("精细地图光照贴图（9MB）"));
  tap(maps);
  tap(effects);
  // Long enough to begin the maps, too short to finish them, so the effects are still seen
  // waiting.
  pass(0.3f);
  EXPECT_EQ(text(mapStatus), "下载中...");
  EXPECT_EQ(text(effectStatus), "队列中...");
  pass(3);
  EXPECT_EQ(text(mapStatus), "更新完成");
  EXPECT_EQ(text(effectStatus), "更新完成");
  EXPECT_TRUE(fileExists("packs/M1005.zip.txt"));
  EXPECT_TRUE(fileExists("packs/Effect.zip.txt"));
  // Each line is a pack and its version. A later start compares them with what the host offers.
  EXPECT_EQ(readSaved("updateDownLoad/myPSDM.pa"), "1005-1\n1006-1\n1007-1\n");
  EXPECT_EQ(readSaved("updateDownLoad/myPSDE.pa"), "1-0\n");

  const std::int64_t ingots = PlayerPool.getHero()->dwZhuGold;
  // The reward of 200 is given once. The second tap must leave the ingots as they are.
  for (int times = 0; times < 2; ++times) {
    tap("领取奖励");
    pass(0.2f);
    EXPECT_EQ(PlayerPool.getHero()->dwZhuGold, ingots + 200);
  }
  findScreen("Download")->close();
  tap(icon);
  EXPECT_EQ(text(mapStatus), "暂无更新");
}

// Doesn't enter the world by itself, because the records have to be written before that.
struct KeptPacks : Client {};

TEST_F(KeptPacks, ArentFetchedAgainWhileTheirVersionStands) {
  // 1005 has the current version, 1006 an older one and 1007 is missing, so 7 of the 9 MB are left
  // to fetch.
  write("saved/updateDownLoad/myPSDM.pa", "1005-1\n1006-0\n");
  write("saved/updateDownLoad/myPSDA.pa", "wing-5-1\n");
  write("saved/updateDownLoad/myPSDE.pa", "1-0\n");
  enterPracticeWorld();
  tap(icon);
  EXPECT_TRUE(reads("精细地图光照贴图（7MB）"));
  EXPECT_TRUE(reads("外观高阶饰品（6MB）"));
  EXPECT_EQ(text(effectStatus), "暂无更新");
  tap(looks);
  pass(3);
  // The record of the wing is kept and the crown joins it.
  EXPECT_EQ(readSaved("updateDownLoad/myPSDA.pa"), "crown-4-1\nwing-5-1\n");
}

TEST_F(Packs, WaitForAnotherClientAndCountWhatItBrought) {
  int asked = 0;
  answerLocally("vexh_Phone/res/M", [&](const HttpRequest&) { return ++asked, "no zip"; });
  // Plays the other client: as long as this claim is held, the packs have to wait in the queue.
  std::shared_ptr<void> other = claimSaved("updateDownLoad/packs.lock");
  tap(icon);
  tap(maps);
  pass(1);
  EXPECT_EQ(text(mapStatus), "队列中...");
  // The other client has to record its packs before it lets go. This one then reads the record
  // again and finds nothing left to ask for.
  write("saved/updateDownLoad/myPSDM.pa", "1005-1\n1006-1\n1007-1\n");
  other.reset();
  pass(1);
  EXPECT_EQ(text(mapStatus), "更新完成");
  EXPECT_EQ(asked, 0);
}

TEST_F(Packs, ComeAllTogether) {
  tap(icon);
  tap("全部下载");
  pass(0.3f);
  EXPECT_EQ(text(mapStatus), "更新完成");
  // The whole archive came instead of the single packs, so the file of a single one is missing.
  EXPECT_TRUE(fileExists("packs/P1.zip.txt"));
  EXPECT_FALSE(fileExists("packs/M1005.zip.txt"));
}

TEST_F(Packs, ComeOneByOneFromAHostWithoutTheWholeArchive) {
  // Only the whole archive lies under vexh_phone. The single packs come from vexh_Phone with a
  // capital P and still arrive.
  answerLocally("vexh_phone/", [](const HttpRequest&) { return ""; });
  tap(icon);
  tap("全部下载");
  pass(3);
  EXPECT_EQ(text(mapStatus), "更新完成");
  EXPECT_EQ(text(effectStatus), "更新完成");
  EXPECT_TRUE(fileExists("packs/M1005.zip.txt"));
}

TEST_F(Packs, LieOverWhatCameWithTheClient) {
  EXPECT_FALSE(Effect_LL_Ani("Effect_Action/99"));
  EXPECT_TRUE(Effect_LL_Ani("Effect_Action/45037"));
  // The pack brings its own Effect_LL_Ani.json, which takes the place of the client's as a whole.
  // So 99 appears and 45037, which only the client's file has, is gone.
  answerLocally("vexh_Phone/res/Effect", [](const HttpRequest&) {
    return zipOf("effects/Effect_LL_Ani.json",
                 R"({"Effect_Action/99": {"mwc": 2, "mhc": 1, "mw": 8, "mh": 8, "group": [[0, 0, 8, 8, 60]]}})");
  });
  tap(icon);
  tap(effects);
  pass(1);
  EXPECT_TRUE(Effect_LL_Ani("Effect_Action/99"));
  EXPECT_FALSE(Effect_LL_Ani("Effect_Action/45037"));
}

TEST_F(Packs, ReplaceNoOtherOnesWhateverTheyContain) {
  // This pack contains nothing but a file named version.pa. Unpacking it must not remove the maps
  // that came before.
  answerLocally("vexh_Phone/res/Effect", [](const HttpRequest&) { return zipOf("version.pa", "7"); });
  tap(icon);
  tap(maps);
  pass(3);
  tap(effects);
  pass(1);
  EXPECT_EQ(text(effectStatus), "更新完成");
  EXPECT_TRUE(fileExists("packs/M1005.zip.txt"));
}

TEST_F(Packs, SurviveALineThatIsGoneForAWhile) {
  // The line is dead for 10 seconds. After 9 the client must still be trying, and by 15 it has to
  // be done.
  const double back = runTime() + 10;
  answerLocally("vexh_Phone/res/M", [=](const HttpRequest&) { return runTime() < back ? "" : zipOf("new.txt", "new"); });
  tap(icon);
  tap(maps);
  pass(9);
  EXPECT_FALSE(reads("资源下载失败"));
  pass(6);
  EXPECT_EQ(text(mapStatus), "更新完成");
  problems.clear();
}

TEST_F(Packs, CanBeAskedForAgainWhenTheHostFails) {
  answerLocally("vexh_Phone/res/M", [](const HttpRequest&) { return "no zip"; });
  tap(icon);
  tap(maps);
  for (int seconds = 0; seconds < 40 && !reads("资源下载失败"); ++seconds) pass(1);
  // The failed attempts are meant to happen here, so what they reported mustn't fail the test.
  problems.clear();
  EXPECT_TRUE(reads("资源下载失败"));
  EXPECT_EQ(text(mapStatus), "更新/下载");
  EXPECT_TRUE(shown(maps)->touchable());
}

TEST_F(Packs, CanBeAskedForAgainWhenAllOfThemFail) {
  int asked = 0;
  answerLocally("vexh_Phone/res/M", [&](const HttpRequest&) { return ++asked, "no zip"; });
  answerLocally("vexh_phone/", [](const HttpRequest&) { return ""; });
  tap(icon);
  tap(maps);
  pass(0.3f);
  tap("全部下载");  // before the first attempts have ended
  pass(40);
  // Both ways have failed by now. A further request after the next tap shows that no old attempt
  // blocks a new one.
  const int before = asked;
  tap(maps);
  pass(1);
  EXPECT_GT(asked, before);
  problems.clear();
}

}  // namespace
