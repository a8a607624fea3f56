// Everything that a new hero is told at the login has to be earned, or is given to everybody.
#include <google/protobuf/dynamic_message.h>
#include <google/protobuf/text_format.h>

#include <algorithm>
#include <set>

#include "base/record.h"
#include "base/settings.h"
#include "beginner.h"
#include "engine/http.h"
#include "practice/game_server.h"
#include "screens/every/records.h"
#include "state/activities.h"
#include "state/activity_types.h"

namespace {

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

// Stands between the practice server and the client, and records the server's messages.
struct Listener : Stream {
  explicit Listener(std::unique_ptr<Stream> client) : client(std::move(client)) {}
  void send(std::string_view bytes) override {
    // One call's bytes need not be exactly one message, so a reader collects them and the loop
    // takes out frames until it has none. The client then gets the same bytes unchanged.
    said.add(bytes);
    while (const std::optional<Frame> message = said.next()) told.push_back(*message);
    client->send(bytes);
  }
  std::string receive() override { return client->receive(); }
  State state() const override { return client->state(); }

  // Static, so the tests can read it without holding a Listener, and it outlives the connections.
  // Nothing in these tests empties it: in one process, a later level also checks the messages
  // recorded at earlier ones.
  static inline std::vector<Frame> told;

 private:
  const std::unique_ptr<Stream> client;
  FrameReader said;
};
struct WithListener {
  WithListener() {
    // The Listener is put around the stream before the practice server gets it, so whatever the
    // server sends has to pass through Listener::send.
    serveLocally(practiceHost,
                 [](std::unique_ptr<Stream> client) { visitPracticeServer(std::make_unique<Listener>(std::move(client))); });
  }
};

// What all heroes are told, by message and fields; without fields, the whole message. All other numbers have to be 0.
constexpr struct {
  // Paths are separated by single spaces, with dots leading into nested messages. A message may
  // stand here once: isGiven stops at the first entry with its name, so the fields of a second
  // entry would be ignored.
  std::string_view message, fields = "";
} givenToEverybody[] = {
    // The world, its events, and other players
    {"contests.Season"},
    {"events.DemonHall"},
    {"events.DemonSwordTrial"},
    {"events.EventNews"},
    {"festivals.SpendWheelLog"},
    {"festivals.WorldCupMatches"},
    {"friends.Statues"},
    {"games.Donations"},
    {"games.MineRanking"},
    {"logic.BossStates"},
    {"logic.ChatMessage"},
    {"logic.DreamLandBosses"},
    {"logic.EnterMap"},
    {"logic.RoleAppears"},
    {"logic.RoleMoves"},
    {"login.LoginResult"},
    {"login.ServerTime"},
    {"pavilion.Rooms"},
    {"ranking.ActivityRank"},
    {"ranking.RankRecord"},
    {"ridge.Bosses"},
    {"ridge.Energy"},
    {"shop.HuntDiscount"},
    {"sieges.RoyalCity"},
    {"team.NearbyTeams"},
    {"festivals.PointsWheelLog", "all"},
    {"wheels.DragonTigerLog", "all"},
    {"wheels.FortuneWheelLog", "all"},
    {"wheels.TreasureLog", "all"},
    {"lottery.LotteryStatus", "info nTotalTimes"},
    {"quest.Escorts", "carts escortsLeft helpsLeft interceptionsLeft quality"},
    {"events.MineOffice", "highestLevel exchanged.key"},
    {"guild.GuildBossDataRecord", "infos.lev infos.teamid"},
    // What heroes are, and what they begin with
    {"logic.PlayerDetails"},
    {"ranking.PlayerFeatures"},
    {"equipment.Grown"},
    {"equipment.Items"},
    {"equipment.Grids"},
    {"fight.Skills"},
    {"logic.Buffs"},
    {"mail.Letters"},
    {"logic.HeroRecord",
     "attributes dir dwLevel dwMaxHP dwMaxMP dwOnlyID follower fullname i64MaxExp id job nBodyNum nFighting nNowHp nNowMp platid "
     "rolecreatetime strName"},
    {"about_pet_pb.Wardrobe", "shenwushowgold"},
    {"dungeons.PeakPoints", "pointtype total"},
    {"dungeons.stNineWallAndTree", "conditionvalue treeconvalue treelev walllev"},
    {"fame.Achievements", "kinds.kind kinds.num"},
    {"quest.Goals", "goals.id goals.reached"},
    {"activities.Welfare", "records.kind records.dwValue1"},
    {"games.Awakening", "bossStateInfos.nindex conditionInfos totalpoint"},  // he has logged in, which counts
    // What the hero may do today, or for the first time
    {"activities.ActivityDetail"},
    {"activities.RunningActivities"},
    {"draws.LuckyStar", "info lefttimes"},
    {"draws.KingBreak", "nAwardTime nLevel nTicktNum"},
    {"draws.WishingTree", "nLev nTimes"},
    {"contests.Arena", "leftTime rank rivals"},
    {"contests.Standing", "bDayWin nIndex nMultiCount nTimes nTopIndex"},
    {"clan.WarsLeft", "count"},
    {"logic.DailyTimes", "functions.id functions.limit rights.id rights.limit"},
    {"logic.SevenSouls", "curwinemax"},
    {"dungeons.FloorProgress", "kind nTotalFloors"},
    {"dungeons.Streak", "left"},
    {"dungeons.Sweeps", "sweeps.dailyKind sweeps.left"},
    {"pavilion.Difficulties", "difficulties.awards difficulties.mytimes difficulties.suggestPlayerNum"},
    {"quest.LoopMission", "dwLoops nID"},
    {"quest.Quests", "quests.Data.nTarCount quests.Data.nTarID quests.nActionType quests.nID"},
    {"ridge.Mission", "dwLoops dwRecordedLevel dwTotalCount"},
    {"festivals.Prayer", "nDiscount onlineTime packs"},
    {"festivals.Pumpkins", "bFree cells"},
    {"games.Chess", "nCanGet nCurPool nCurSuperAward nServerCurPool nServerPoolChangeTime nTicket superInfo.key"},
    {"games.Mine", "goods.index goods.totalTimes"},
    {"shop.Limits", "goods.goodsId goods.nClientAllTimes goods.nStock"},
    {"wheels.Appraisal", "nPlayTime"},
    {"wheels.DragonTigerTickets", "nItemType"},
    {"wheels.FortuneWheel", "buytime itemindex"},
    {"wheels.Treasure", "nTimes"},
    {"activities.VipExperience", "gainsOnline"},
    // What an entry is about, and since when it exists
    {"abyss_floors.Progress", "referenceTime"},
    {"activities.BattlePass", "isOpen"},
    {"activities.DayPacks", "dayindex infos.rank prizetype"},
    {"activities.TreasureBowl", "actbegintime"},
    {"dungeons.TreasureBonds", "bonds.id"},
    {"equipment.Positions", "positions.position"},
    {"equipment.Refused"},
    {"equipment.Resources", "held.key"},
    {"equipment.Washed", "positions.position"},
    {"festivals.PumpkinQuests", "quests.nQuestID"},
    {"festivals.WorldCupBets", "nPeriodType"},
    {"friends.FriendList", "btType"},
    {"games.KingSign", "days.day uBeginTime"},
    {"games.PowerClimb", "nDay quests.nIndex"},
    {"lottery.TreasureExchanges", "times.key"}};

// Bases are constructed in the order listed, so the Listener is registered before
// BeginnersClient's constructor runs. The other way round, a connection made there would not be
// recorded.
class FirstLogin : WithListener, public BeginnersClient, public testing::WithParamInterface<int> {
 protected:
  // The hero starts at the level given as the test's parameter, then leaves and comes back through
  // the login, so that the tests begin with a hero who has just signed in. signIn and DoLoginGame
  // get the same name.
  FirstLogin() {
    begin(1, GetParam());
    leaveGame();
    endLogin();
    signIn(typedAccount("侠客"));
    DoLoginGame("侠客", 6);
    pass(0.5f);
    enterWorld();
    pass(1.5f);
  }

  static bool isGiven(std::string_view message, std::string_view path) {
    const auto* const given = std::ranges::find(givenToEverybody, message, [](const auto& known) { return known.message; });
    if (given == std::end(givenToEverybody)) return false;
    if (given->fields.empty()) return true;
    // A listed field covers everything below it, and the added dot keeps it from covering longer
    // names: "id" matches "id" and "id.key", but not "idle". For games.Mine, "goods" itself is not
    // given, so check goes into it and skips just "goods.index" and "goods.totalTimes".
    for (const Cell field : Split(given->fields, " "))
      if (path == field || path.starts_with(std::string(field) + ".")) return true;
    return false;
  }
  // Checks a message. `kind` is its name, `above` the path of the fields that contain it: "games.Mine", "goods.".
  static void check(const Message& message, const std::string& kind, const std::string& above = "") {
    std::vector<const FieldDescriptor*> fields;
    // ListFields leaves out fields that are not set and empty lists, so what the server didn't
    // fill in counts as nothing told.
    message.GetReflection()->ListFields(message, &fields);
    for (const FieldDescriptor* field : fields) {
      const std::string path = above + std::string(field->name());
      if (isGiven(kind, path)) continue;
      const int count = field->is_repeated() ? message.GetReflection()->FieldSize(message, field) : 1;
      // Paths carry no index, so all elements of a list share one path and one report. The value
      // is tested before the path goes into `seen`; otherwise a zero in the first element would
      // silence a real number in the second.
      for (int i = 0; i < count; ++i) {
        if (field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE)
          check(field->is_repeated() ? message.GetReflection()->GetRepeatedMessage(message, field, i)
                                     : message.GetReflection()->GetMessage(message, field),
                kind, path + ".");
        else if (const std::string told = earned(message, *field, field->is_repeated() ? i : -1);
                 !told.empty() && seen.insert(kind + ": " + path).second)
          ADD_FAILURE() << kind << ": " << path << " is " << told << ": has he earned it?";
      }
    }
  }
  // Returns what the failure should show, or an empty string if there is nothing to earn. `place`
  // is the index in a repeated field and -1 for a single one, as TextFormat expects.
  static std::string earned(const Message& message, const FieldDescriptor& field, int place) {
    std::string text;
    google::protobuf::TextFormat::PrintFieldValueToString(message, &field, place, &text);
    // Texts and bytes count just when they are the hero's name, since that shows that he is listed
    // somewhere. They are read through reflection because the printed form has quotes and escapes.
    // `scratch` has to live as long as `words`, which may refer to it.
    if (field.cpp_type() == FieldDescriptor::CPPTYPE_STRING) {
      std::string scratch;
      const std::string& words = place < 0
                                     ? message.GetReflection()->GetStringReference(message, &field, &scratch)
                                     : message.GetReflection()->GetRepeatedStringReference(message, &field, place, &scratch);
      return words == player->hero.fullname() || words == player->character.name ? "his name" : "";
    }
    // Zeros do arrive here, from lists and from fields that record being set: a list of 0 and 3
    // gives "" for the first and "3" for the second. Enums are printed by name, so one that is set
    // counts as told.
    return text == "0" || text == "false" ? "" : text;
  }
  static inline std::set<std::string> seen;  // each field is only reported once
};

TEST_P(FirstLogin, CreditsAHeroWithNothingThatHeHasntDone) {
  // Asks every question that the client can send, with an empty body, so that the answers join the
  // login's messages in Listener::told before the check below begins.
  for (const auto* question : messagesWith(to_server))
    if (sentAs(question) == SentAs::question) {
      request(commandOf(question, Direction::toServer), "", SentAs::question);
      pass(0.05f);
    }
  // The factory owns the prototypes and has to outlive the messages made from them, so it is
  // declared outside the loops.
  google::protobuf::DynamicMessageFactory messages;
  for (const auto* kind : messagesToClient())
    for (const Frame& frame : Listener::told) {
      if (frame.command != commandOf(kind, Direction::toClient)) continue;
      const std::unique_ptr<Message> message(messages.GetPrototype(kind)->New());
      // Stops the test here, as a body that can't be parsed would leave check with an incomplete
      // message.
      ASSERT_TRUE(message->ParseFromString(frame.body));
      check(*message, std::string(kind->full_name()));
    }
}

// These activities reward being there, count all players together, or sell something.
TEST_P(FirstLogin, NoActivityHasARewardForWhatHeHasntDone) {
  using namespace PageType;
  constexpr int forBeingThere[] = {daysLoggedIn, loginRewards, loginGift, channelLogin, ingotRebate, goldRebate},
                ofAllPlayers[] = {towerClimb, bossesKilled, giftsForAll, sharedRecharge, anniversaryGift},
                sold[] = {groupOffers, discountList, discountShop,       treasureBoxSold,
                          valuePacks,  oneYuan,      mergedDiscountShop, presaleShop};
  for (const TableRow activity : mydb_huodongzhu_tbl) {
    send_msg_28_59(menuOf(activity.key()), activity.key());
    pass(0.05f);
    const int type = pageTypeOf(activity.key());
    // Generic because the three lists are arrays of different lengths, and so of different types.
    const auto isOneOf = [type](const auto& types) { return std::ranges::count(types, type) > 0; };
    const ActivityDetailRecord* const detail = ActivityInfo->detail(activity.key());
    // An activity without details has no offers to look at. The null test has to come first, since
    // the loop below dereferences `detail`.
    if (!detail || isOneOf(forBeingThere) || isOneOf(ofAllPlayers) || isOneOf(sold)) continue;
    for (const ActivityCellRecord& offer : g_OprateCellData(*detail))
      EXPECT_FALSE(offer.can) << activity["活动名称"] << ": " << offer.row()["文字1|text1"];
  }
}

TEST_P(FirstLogin, NoRankingOfAllServersKnowsHim) {
  constexpr struct {
    const char *service, *name, *amount;
  } rankings[] = {{"AllServerRet", "RoleName", "SumYB"}, {"AllConsumeRet", "RoleName", "SumYB"},
                  {"AllDragonRet", "RoleName", "SumYB"}, {"AllSecretPlaceRet", "value", "insval"},
                  {"AllWuxingRet", "value", "count"},    {"TreasureRolename", "value", "goods"}};
  for (const auto& [service, name, amount] : rankings) {
    // The expectations on the entries are inside the callback, so without this flag a service that
    // doesn't answer would pass unnoticed.
    bool isAnswered = false;
    // The callback refers to variables of this round of the loop, so it has to run before the
    // round ends, during the pass below.
    httpPost(UtiltityTool.statisticsAddress("GetInfo/" + std::string(service) + ".php?"), "", [&](const std::string& answer) {
      isAnswered = true;
      for (Record entry : readRecords(answer)) {
        // He may be missing from the ranking or stand in it with "0"; both pass.
        if (entry[name] != player->character.name) continue;
        EXPECT_EQ(entry[amount], "0") << service;
      }
    });
    pass(0.5f);
    EXPECT_TRUE(isAnswered) << service;
  }
}

// Each test above runs once per level, which makes nine runs for the three tests.
INSTANTIATE_TEST_SUITE_P(AtLevel, FirstLogin, testing::Values(1, 60, 100));

}  // namespace
