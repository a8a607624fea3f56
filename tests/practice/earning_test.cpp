// What the rich visitor begins with, a hero of the player's own can earn.
#include "base/globals.h"
#include "base/hud_icons.h"
#include "base/server_clock.h"
#include "base/settings.h"
#include "base/text.h"
#include "beginner.h"
#include "engine/http.h"
#include "practice/anniversary.h"
#include "practice/finds.h"
#include "practice/mail.h"
#include "practice/rounds.h"
#include "practice/scrolls.h"
#include "practice/today.h"
#include "screens/hud.h"
#include "state/abyss.h"
#include "state/activities.h"
#include "state/anniversary.h"
#include "state/attribute_kinds.h"
#include "state/items.h"
#include "state/king_sign.h"
#include "state/known_items.h"
#include "state/shop.h"
#include "state/treasure_bowl.h"
#include "state/treasure_lottery.h"
#include "state/welfare.h"
#include "world/roles.h"

namespace {

// Lets a hero of the player's own earn, one by one, the things that the rich visitor starts with.
// A table pairs each deed with a function that reads its result. The test expects nothing before
// the deed, something after it, and still something after another login. All rows share one hero
// and run in order, so no row may bring what a later one expects to be missing. The second test
// moves the clock and fights on the first floor of the abyss.
class Earning : public BeginnersClient {
 protected:
  static constexpr int day = 24 * 60 * 60;

  // Sets the clock to an absolute time in seconds: 30 days add 2,592,000 to the present. The 6
  // seconds after it let the game catch up.
  static void passDays(int days) {
    useTestClock(static_cast<double>(server.time()) + days * day);
    pass(6);
  }
  // Passes the level he already has, so the login is the only thing that changes.
  static void comeAgain() { comeBackAt(player->character.level); }
};

// Something that the player does, and what the client then knows of it. Nothing is known before.
const struct {
  const char* name;
  // Plain function pointers, so a row can't capture anything. What a deed leaves behind is found
  // in the shared player and the client's state.
  void (*earn)();
  std::int64_t (*has)();
} earnings[] = {
    {"points for a day that he signs",
     [] {
       constexpr int makesUpDays = 802411;
       reward(*player, {{makesUpDays}});
       send_msg_28_106(3, silverSign);
     },
     [] { return std::int64_t{kingSignRecord->nTotalJifen}; }},
    {"jade", [] { paymentWanted({9, 30}); }, [] { return std::int64_t{CornucopiaInfo->curgoldjade}; }},
    {"the bowl's option for jade",
     [] {
       constexpr int lifetimeOption = 2;
       paymentWanted({lifetimeCard.payId, lifetimeCard.yuan});
       send_msg_28_133(lifetimeOption);
     },
     [] { return std::int64_t{CornucopiaInfo->activated(2)}; }},
    {"points of the anniversary, also when they are spent",
     [] {
       // An hour of presence becomes points and 20 of them are taken again, so the row needs a
       // total that outlives spending.
       secondsThere(player->character) = 3600;
       exchangeOnlineTime();
       takePoints(*player, 20);
     },
     [] { return anniversaryPoints->historyscore; }},
    {"the festival's gift for being there", [] { send_msg_28_18(805, 1); },
     [] { return std::int64_t{player->character.activityClaims[80501]}; }},
    {"a rebate on gold", [] { charge(*player, {}, 5000); },
     [] {
       constexpr int inGold = 563;
       // Asks anew at each reading and lets half a second pass, ten frames of 0.05, for the answer
       // to arrive.
       send_msg_28_59(menuOf(inGold), inGold);
       for (int moments = 0; moments < 10; ++moments) passFrame(0.05f);
       return g_OprateCellData(*ActivityInfo->detail(inGold)).back().value;
     }},
    {"a treasure of the lottery", [] { sendTreasure(*player, 3); },
     [] {
       std::size_t wins = 0;
       // The answer is counted into a local variable by reference, so the frames below have to
       // bring it before the function returns.
       httpPost(UtiltityTool.statisticsAddress("GetInfo/TreasureRolename.php?"), "",
                [&wins](const std::string& answer) { wins = readWins(answer).size(); });
       for (int moments = 0; moments < 10; ++moments) passFrame(0.05f);
       return static_cast<std::int64_t>(wins);
     }},
    {"black jade", [] { rewardForEvent(*player, announcedPrizes(tEquipEnvoy, player->character.job)); },
     [] { return held(player->character, items::blackJade); }},
    {"double experience",
     [] {
       reward(*player, {{experienceScroll}});
       // The client's bag has to hear of the scroll before one can be used from it.
       passFrame(0.1f);
       PackageInfo.useOneOf(experienceScroll);
     },
     [] { return static_cast<std::int64_t>(player->has(ATAT_EXPERIENCE)) / 100; }},
};

TEST_F(Earning, BringsWhatTheVisitorBeginsWith) {
  begin(0, 60);
  reward(*player, {{GRT_YB, 10'000}, {GRT_GOLD, 10'000}});
  pass(1);
  for (const auto& [name, earn, has] : earnings) {
    // Without this, a deed that does nothing would pass whenever the hero had the thing already.
    EXPECT_EQ(has(), 0) << name;
    earn();
    pass(1);
    EXPECT_GT(has(), 0) << name;
  }
  comeAgain();
  for (const auto& [name, earn, has] : earnings) EXPECT_GT(has(), 0) << name << ", a login later";
}

TEST_F(Earning, TheAbyssIsOpenUntilItsLastFloorIsCleared) {
  constexpr int firstFloor = 1;
  begin(0, globalValue(Global::endlessAbyssLevel));
  // The steps add up, as each counts from the present clock: 0, 1 and then 31 days after the
  // start.
  for (const int days : {0, 1, 30}) {  // 30: longer than the time limit of any floor
    passDays(days);
    comeAgain();
    g_changeBaseIconOrActivity(false);
    pass(1);
    ASSERT_TRUE(shows(HudIcon::endlessAbyss)) << days;
  }
  tap(HudIcon::endlessAbyss);
  tap(Tag("challenge"));
  pass(1);
  ASSERT_EQ(abyssFight->floor, firstFloor);
  ASSERT_TRUE(soon(10, [] { return !PlayerPool.getAllMonsterInScreen().empty(); }));
  player->slays(0);
  pass(0.5f);
  ASSERT_TRUE(isOpen("EndlessAbyss_Reward"));
  // Takes the first part of the first prize: a cell like "5001-1|5002-3" would give 5001.
  const int best = Split(Split(abyssCell(firstFloor, "超级奖励"), "|")[0], "-")[0];
  const std::int64_t before = held(player->character, best);
  tap(Tag("leave"));
  pass(2);
  // The prize is counted before the tap on the button, so exactly one has to come from leaving the
  // floor.
  EXPECT_EQ(held(player->character, best), before + 1);
  EXPECT_EQ(abyss->cleared, firstFloor);
}

}  // namespace
