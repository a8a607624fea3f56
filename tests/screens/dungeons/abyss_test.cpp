// The endless abyss, the streak dungeon, and the camera's flight over an instance.
#include "state/abyss.h"
#include "adventure.h"
#include "base/hud_icons.h"
#include "base/server_clock.h"
#include "hours.h"
#include "player.h"
#include "practice/belongings.h"
#include "proto/dungeons.pb.h"
#include "screens/dungeons.h"
#include "screens/hud.h"
#include "screens/start.h"
#include "state/dungeons.h"
#include "state/entrances.h"
#include "state/fighting.h"
#include "state/jialan.h"
#include "state/mail.h"
#include "state/resources.h"
#include "state/session.h"
#include "state/streak.h"
#include "state/timed_events.h"
#include "world/map.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

// Plays instances on the practice server from entry to payout, and checks what happens when they
// are cut short. A test enters through a screen or a client message, lets auto fight do the
// killing, and waits with soon() because a fight has no fixed length. It then compares the
// client's records, such as abyssFight, streakRun and jialan, with the screens and with the
// character the server keeps in player. The last tests cover the camera's flight, which holds back
// the fight and any change of map until it ends.
class Depths : public Adventure {};

TEST_F(Depths, AFloorOfTheAbyssLeadsToTheNext) {
  g_changeBaseIconOrActivity(false);
  pass(0.5f);
  tap(HudIcon::endlessAbyss);
  ASSERT_TRUE(isOpen("EndlessAbyss"));
  pass(0.5f);
  EXPECT_TRUE(reads("(第2层)"));
  EXPECT_TRUE(reads("立刻挑战"));
  tap(Tag("challenge"));
  pass(1);
  EXPECT_FALSE(isOpen("EndlessAbyss"));
  ASSERT_TRUE(isOpen("EndlessAbyss_Inside"));
  setAutoFight(true);
  ASSERT_TRUE(soon(200, [] { return isOpen("EndlessAbyss_Reward"); }));
  // A copy, taken while auto fight is still on; three seconds later the record must not have
  // moved.
  const std::int64_t damage = abyssFight->damage;
  EXPECT_GT(damage, 0);
  pass(3);
  EXPECT_EQ(abyssFight->damage, damage) << "the fight is over";
  tap(Tag("go on"));
  pass(1);
  EXPECT_EQ(abyssFight->floor, 3);
  EXPECT_TRUE(reads("第3层"));
}

TEST_F(Depths, AHeroWhoIsTakenHomeGetsWhatTheFloorHasWon) {
  // A reference into the server's character, so the checks below see its changes: 2 while the
  // reward of floor 2 is owed, 0 once it is paid.
  const int& unpaid = player->character.grown["abyss"][0];
  SendMsg_2_60(2);
  pass(1);
  setAutoFight(true);
  ASSERT_TRUE(soon(200, [] { return isOpen("EndlessAbyss_Reward"); }));
  EXPECT_EQ(unpaid, 2);
  send_msg_7_35();  // leaves, like when the time is over
  pass(2);
  EXPECT_FALSE(isOpen("EndlessAbyss_Reward"));
  EXPECT_EQ(unpaid, 0);
}

TEST_F(Depths, WhoseBagIsFullGetsTheRewardOfAFloorByLetter) {
  // Fills the bag before the fight, so that the reward finds no room on leaving.
  reward(*player, std::vector<Stack>(200, {901003}));
  SendMsg_2_60(2);
  pass(1);
  setAutoFight(true);
  ASSERT_TRUE(soon(200, [] { return isOpen("EndlessAbyss_Reward"); }));
  tap(Tag("leave"));
  pass(2);
  const MailRecord& letter = MailInfo->mailList.front();
  EXPECT_EQ(letter.title, "无尽深渊奖励");
  std::string brought;
  // Rebuilds the table's notation, item-count pairs joined by bars. The first bar is dropped
  // before the comparison.
  for (const auto& [item, count] : letter.attachments) brought += "|" + std::to_string(item) + "-" + std::to_string(count);
  EXPECT_EQ(brought.substr(1), abyssCell(2, "超级奖励"));
}

TEST_F(Depths, TheBetterRewardRunsOutOnlyOnceItsTimeIsKnown) {
  constexpr std::int64_t day = 86400;
  *abyss = {.cleared = 1};
  // The record is reset again once the screen is open, so referenceTime is unset when the text is
  // drawn.
  PushUI(UI_EndlessAbyss());
  *abyss = {.cleared = 1};
  abyssChanged();
  EXPECT_FALSE(reads("已过期")) << "nobody has said from when it runs";
  const int limit = mydb_wujinshengyuan_tbl[2]["时间限制"];
  // The limit counts in days from referenceTime, so this leaves exactly 3600 seconds. Either text
  // is accepted because a second may pass before it is drawn. Two hours less then puts the end an
  // hour into the past.
  abyss->referenceTime = server.time() - limit * day + 3600;
  abyssChanged();
  EXPECT_TRUE(reads("01时00分00秒") || reads("00时59分59秒"));
  abyss->referenceTime -= 2 * 3600;
  abyssChanged();
  EXPECT_TRUE(reads("已过期"));
}

TEST_F(Depths, AStreakEndsWithoutTheNextKillAndPaysForItsLength) {
  PushUI(UI_FBLianZhan_Enter());
  tap(Tag("start"));
  pass(1);
  ASSERT_TRUE(isOpen("FBLianZhan_Inside"));
  setAutoFight(true);
  ASSERT_TRUE(soon(60, [] { return streakRun->num >= 3; }));
  // Without auto fight no further kill comes, and the streak runs out by itself.
  setAutoFight(false);
  ASSERT_TRUE(soon(20, [] { return isOpen("FBLianZhan_End"); }));
  EXPECT_TRUE(reads(std::to_string(streakRun->num)));
  tap(Tag("ok"));
  pass(2);
  EXPECT_FALSE(isOpen("FBLianZhan_Inside"));
  PushUI(UI_FBLianZhan_Enter());
  // The text is cut after the first digit of the seconds, so anything from 29:50 to 29:59 passes.
  EXPECT_TRUE(reads("副本冷却:29:5"));
  tap(Tag("start"));
  pass(0.5f);
  EXPECT_TRUE(isOpen("FBLianZhan_Enter")) << "he has to rest first";
}

TEST_F(Depths, AStreakIsPaidEvenIfThePlayerLeavesTheGame) {
  PushUI(UI_FBLianZhan_Enter());
  tap(Tag("start"));
  pass(1);
  setAutoFight(true);
  ASSERT_TRUE(soon(60, [] { return streakRun->num >= 3; }));
  // Kills and souls are noted before leaving, since the payout is checked only after the next
  // login.
  const int kills = streakRun->num;
  const std::int64_t souls = heldOf(GRT_SOUL);
  leaveGame();
  endLogin();
  MapCls();
  enterPracticeWorld();
  ASSERT_TRUE(soon(2, [] { return isOpen("FBLianZhan_End"); }));
  EXPECT_EQ(heldOf(GRT_SOUL), souls + soulsFor(kills));
}

TEST_F(Depths, AnEntryToTheStreakTakesThePlaceOfAWait) {
  // The order of the rounds matters. An entry sent beforehand leaves no cooldown, so the second
  // round can start; that round leaves one, which the message after the loop must clear.
  for (const bool before : {true, false}) {
    if (before) send_msg_20_8();
    PushUI(UI_FBLianZhan_Enter());
    tap(Tag("start"));
    pass(1);
    send_msg_7_35();
    pass(1);
    EXPECT_EQ(streakRun->cooldown() > 0, !before);
  }
  send_msg_20_8();
  pass(0.2f);
  EXPECT_EQ(streakRun->cooldown(), 0);
}

TEST_F(Depths, AStreakIsPaidOnceWithWhatTheHeroGainsMore) {
  // The inner parentheses keep the macro from splitting its arguments at commas within the braces.
  EXPECT_EQ((StreakEnd{.num = 10}.souls()), soulsFor(10));
  // percentoff counts in hundredths of a percent: 1500 adds 15%, hence the factor 1150 / 1000.
  EXPECT_EQ((StreakEnd{.num = 10, .percentoff = 1500}.souls()), soulsFor(10) * 1150 / 1000);
  dungeons::Streak over;
  over.set_num(10);
  over.set_ended(true);
  over.set_quittype(1);
  player->reply(over);
  pass(0.1f);
  ASSERT_TRUE(isOpen("FBLianZhan_End"));
  findScreen("FBLianZhan_End")->close();
  player->reply(over);  // like after the purchase of an entry
  pass(0.1f);
  EXPECT_FALSE(isOpen("FBLianZhan_End"));
  *streakRun = {};
  player->reply(over);  // like the first message of another login
  pass(0.1f);
  EXPECT_FALSE(isOpen("FBLianZhan_End"));
}

TEST_F(Depths, TokensOfTheTempleAreExchangedAndShortOnesNotWithoutAQuestion) {
  useHourOf(OA_JiaLanShenDian);
  send_msg_2_134(BS_AT_JIALAN);
  pass(1);
  ASSERT_TRUE(isOpen("JiaLan_Inside"));
  // bossBornTime is the countdown in seconds; the extra half second lets the monsters appear.
  pass(static_cast<float>(jialan->bossBornTime) + 0.5f);
  EXPECT_EQ(PlayerPool.getAllMonsterInScreen().size(), 2u) << "they come when the countdown ends";
  setAutoFight(true);
  ASSERT_TRUE(soon(120, [] { return jialan->tokenNum > 0; }));
  setAutoFight(false);
  constexpr int prize = 801004, axe = 901004;
  PracticeCharacter& character = player->character;
  // Spends whatever is held of the prize, so that any amount found later must come from the
  // exchange.
  spend(*player, {{prize, held(character, prize)}});
  reward(*player, {{axe, character.slots[1]}});  // so that the bag has no room for the prize
  const std::int64_t ingots = PlayerPool.getHero()->dwZhuGold;
  PushUI(UI_JiaLanReward());
  tap(Tag("claim1"));
  // With fewer than 20 tokens the tap only asks. The ingots stay untouched until the answer, which
  // costs 100.
  EXPECT_TRUE(reads("不足20"));
  EXPECT_EQ(PlayerPool.getHero()->dwZhuGold, ingots);
  tap(Tag("yes"));
  pass(0.5f);
  EXPECT_EQ(PlayerPool.getHero()->dwZhuGold, ingots - 100);
  EXPECT_GT(held(character, prize), 0) << "the tokens are gone when the event ends";
  tap(Tag("leave"));
  tap(Tag("yes"));
  pass(1);
  EXPECT_FALSE(isOpen("JiaLan_Inside"));
}

TEST_F(Depths, TheExchangeOfTheTempleEndsWithTheEvent) {
  for (const bool asked : {false, true}) {
    // Starts so late in the event that it ends within the ten seconds awaited below, once with the
    // exchange on top and once with its question.
    useHourOf(OA_JiaLanShenDian, 1790);
    send_msg_2_134(BS_AT_JIALAN);
    pass(1);
    PushUI(UI_JiaLanReward());
    if (asked) tap(Tag("claim1"));
    pass(0.2f);
    ASSERT_TRUE(isOpen(asked ? "CommonTipBox4" : "JiaLanReward"));
    ASSERT_TRUE(soon(10, [] { return !isOpen("JiaLan_Inside"); }));
    arrive();
    pass(0.5f);
    EXPECT_FALSE(isOpen("JiaLanReward") || isOpen("CommonTipBox4"));
    EXPECT_FALSE(reads("挑战失败")) << "he has lost nothing";
  }
}

TEST_F(Depths, TheCameraFliesOverTheWayAndComesHome) {
  SendMsg_2_91(1011);
  pass(1);
  ASSERT_TRUE(isOpen("CGCamera"));
  ASSERT_TRUE(cameraPlace);
  // A tap anywhere ends the flight early, and cameraPlace is cleared with the screen.
  tapAt({600, 400});
  EXPECT_FALSE(isOpen("CGCamera"));
  EXPECT_FALSE(cameraPlace);
  pass(2);
  EXPECT_TRUE(reads("第1/3波")) << "the fight waits for its end";
}

TEST_F(Depths, AnIntroWithoutAFlightEndsWithItsTitle) {
  constexpr int withoutFlight = 1012;
  PushUI(UI_CGCamera(withoutFlight));
  pass(1);
  EXPECT_TRUE(isOpen("CGCamera"));
  EXPECT_FALSE(cameraPlace);
  // Nothing is tapped here; the screen has to close by itself during the second second.
  pass(1);
  EXPECT_FALSE(isOpen("CGCamera"));
}

TEST_F(Depths, TheMapChangesOnceTheCameraHasFlown) {
  constexpr int bambooPath = 2001, mainCity = 1006;
  SendMsg_2_91(1011);
  pass(1);
  ASSERT_TRUE(isOpen("CGCamera"));
  // The server moves the hero at once, but the client stays on the old map while the camera flies.
  player->takenTo(mainCity, {32, 33});
  pass(0.2f);
  EXPECT_EQ(Map_GetNowMapData().MapID, bambooPath);
  // Closing the screen carries out the delayed change within the call, so the checks follow
  // without a pass().
  CloseUI_CGCamera();
  EXPECT_EQ(Map_GetNowMapData().MapID, mainCity);
  EXPECT_EQ(PlayerPool.getHero()->logicPos, (MapCell{32, 33}));
  EXPECT_GT(PlayerPool.playerList.size(), 1u) << "who was told of meanwhile is there";
}

TEST_F(Depths, WhoLeavesTheGameDuringTheFlightIsTakenNowhere) {
  constexpr int withPanel = 1231;
  SendMsg_2_91(1011);
  pass(1);
  ASSERT_TRUE(isOpen("CGCamera"));
  player->takenTo(withPanel, {10, 10});
  pass(0.2f);
  // The move is still pending here. It must be dropped with the game and leave nothing in the HUD
  // layer.
  g_LogOutGame();
  EXPECT_TRUE(G_HudLayer().children().empty());
}

}  // namespace
