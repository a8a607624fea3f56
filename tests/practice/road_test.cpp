// The login to the practice world and the first steps in it, without screens.
#include <thread>

#include "base/messages.h"
#include "base/per_login.h"
#include "base/settings.h"
#include "base/tables.h"
#include "base/text.h"
#include "client.h"
#include "engine/http.h"
#include "login_events.h"
#include "player.h"
#include "practice/accounts.h"
#include "proto/logic.pb.h"
#include "state/contests.h"
#include "state/diplomacy.h"
#include "state/dungeons.h"
#include "state/items.h"
#include "tcp_server.h"
#include "world/map.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

using testing::ElementsAre;

// Takes a client through login, creation of a hero, play and departure, and checks what the player
// sees and what the save keeps. A session runs in the order logIn, create if the account has no
// hero yet, enter; leaveGame and endLogin undo it, so that one test can play several. Answers come
// only while pass lets time go by. events gathers the outcomes of logins, and take hands them
// over, so each check covers what has happened since the previous one. Several tests write
// saved/practice.json themselves or read it afterwards to prove what outlives a client.
class Road : public Client {
 protected:
  Road() { LOGIN_DATA.address = "practice"; }

  // Server 6 is also the number under which the saves written by the tests keep their heroes, so a
  // plain logIn finds them.
  void logIn(const std::string& account, int server = 6) {
    signIn(typedAccount(account));
    DoLoginGame(account, server);
    pass(0.5f);
  }
  void create(const std::string& name) {
    SendMsg_1_9(utf2asc(name), 0, LOGIN_DATA.server, 1);
    pass(0.2f);
    // Runs after the answer has arrived, when the new character is known. It sets the mark on all
    // known characters, so most tests start in the city rather than in the first battle.
    for (auto& [account, known] : practiceAccounts())
      for (auto& [server, character] : known.characters) character.newcomer = newcomers;
  }
  void enter() {
    enterWorld();
    pass(0.2f);
  }
  static std::string heroName() { return PlayerPool.getHero()->strName; }

  LoginEvents events;
  bool newcomers = false;  // new characters begin with their first battle
};

TEST_F(Road, NewHeroesStormACityFirst) {
  newcomers = true;
  logIn("甲");
  create("青衫客");
  enter();
  EXPECT_NE(Map_GetNowMapData().MapName, "主城") << "he sees nothing of it before";
  pass(1.2f);
  EXPECT_TRUE(reads("谢天谢地"));
  // Doesn't call create, which would set the newcomer mark again and hide whether the game itself
  // has kept or removed it.
  const auto comeBack = [this] {
    leaveGame();
    endLogin();
    logIn("甲");
    enter();
    pass(1.2f);
  };
  comeBack();
  EXPECT_TRUE(reads("谢天谢地")) << "he had left in the middle";
  // This message takes the hero out of the battle. From then on, coming back leads to the city.
  send_msg_7_35();
  pass(0.5f);
  EXPECT_EQ(Map_GetNowMapData().MapName, "主城");
  EXPECT_TRUE(reads("开始旅程"));
  comeBack();
  EXPECT_EQ(Map_GetNowMapData().MapName, "主城");
}

TEST_F(Road, TheFirstBattleBeginsAnewAlsoForWhoClosesTheClientInIt) {
  // Stands for a client that was closed during the battle: the save still marks the hero as a
  // newcomer, and no create touches the mark.
  write("saved/practice.json", R"({"甲": {"characters": [[6, {"id": 1, "name": "青衫客", "newcomer": true}]]}})");
  logIn("甲");
  enter();
  pass(1.2f);
  EXPECT_TRUE(reads("谢天谢地"));
}

TEST_F(Road, LeadsThroughTheServerListIntoTheWorld) {
  std::string list;
  httpGet(UtiltityTool.accountAddress(UtiltityTool.WINDOWSserverListUrl), [&](std::string text) { list = text; });
  pass(0.1f);
  // Servers are separated by semicolons and their fields by commas; field 0 is the number and
  // field 1 the address. The list is filled only once pass has let the answer arrive.
  const Pieces server = Split(Split(list, ";")[0], ",");
  LOGIN_DATA.address = server[1];
  logIn("甲", server[0]);
  EXPECT_THAT(events.take(), ElementsAre("character wanted"));

  // Empty, with a space, with a title of the staff, with the start of a tag, and too long: each is
  // refused with the same number, and a good name is still accepted afterwards.
  for (const char* name : {"", "有 空格", "管理员甲", "</F甲", "六个字的名字"}) create(name);
  EXPECT_THAT(events.take(), testing::Each("no 10002"));
  create("青衫客");
  EXPECT_THAT(events.take(), ElementsAre("world open"));
  enter();
  EXPECT_EQ(heroName(), "青衫客");
  EXPECT_EQ(Map_GetNowMapData().MapName, "主城");
  EXPECT_EQ(Map_GetNowMapBlock(PlayerPool.getHero()->logicPos.x, PlayerPool.getHero()->logicPos.y), 2);
}

TEST_F(Road, TheCityIsAlive) {
  logIn("甲");
  create("青衫客");
  enter();
  // Copies the cells, since the roles go on moving and the later comparison needs the old state.
  const auto places = [] {
    std::map<int, std::pair<int, int>> places;
    for (const auto& [id, role] : PlayerPool.playerList) places[id] = {role->logicPos.x, role->logicPos.y};
    return places;
  };
  const auto before = places();
  EXPECT_GT(before.size(), 10u);
  for (int second = 0; second < 60; ++second) {
    pass(1);
    // Checked after each second, not just at the end, so that a short step onto a forbidden cell
    // is noticed too.
    for (const auto& [id, cell] : places()) EXPECT_NE(Map_GetNowMapBlock(cell.first, cell.second), 1);
  }
  EXPECT_NE(places(), before);
}

TEST_F(Road, TheHeroWalksThroughGatesButNotIntoWalls) {
  logIn("甲");
  create("青衫客");
  enter();
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  const MapCell start = hero->logicPos;
  hero->runByAStar(start.x + 5, start.y);
  pass(3);
  EXPECT_EQ(hero->logicPos, (MapCell{start.x + 5, start.y}));

  // Puts the hero into a corner without walking and reports it as a step. The practice world
  // doesn't accept it and sets him back to his last cell.
  hero->standAt({0, 0});
  onHeroStep({0, 0});
  pass(0.2f);
  EXPECT_EQ(hero->logicPos, (MapCell{start.x + 5, start.y}));

  // The third argument is the map to go to, so the route leads through gates; this takes more time
  // than the few cells before.
  hero->runByAStar(17, 16, 1005);
  pass(20);
  EXPECT_EQ(Map_GetNowMapData().MapID, 1005);
  EXPECT_EQ(hero->logicPos, (MapCell{17, 16}));
}

TEST_F(Road, AGateThatIsClosedToTheHeroLetsHimInAsSoonAsHeHasGrown) {
  constexpr int slope = 2010, beyond = 2020;
  logIn("甲");
  create("青衫客");
  enter();
  const auto gateTo = [](int from, int to) {
    const std::vector<Gate> gates = readMap(from).gates;
    // Returns a copy, because the list of gates ends with the function. The map must have a gate
    // to the wanted one.
    return *std::ranges::find(gates, to, &Gate::DstMapID);
  };
  const MapCell gate = gateTo(slope, beyond).cell();
  // Sets the hero down where the gate from the other side would let him out, so that he has only a
  // short way to the closed one.
  player->takenTo(slope, gateTo(beyond, slope).arrival);
  pass(1);
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  const auto goIn = [&] { hero->runByAStar(gate.x, gate.y), pass(2); };
  goIn();
  EXPECT_TRUE(reads("等级不足，无法进入该地图"));
  EXPECT_EQ(steps(hero->logicPos, gate), 1) << "he stands before it";
  // Exactly the level in the table, which has to be enough.
  player->character.level = mydb_mapinfo_tbl[beyond]["等级限制|nLevLimit"];
  goIn();
  EXPECT_EQ(Map_GetNowMapData().MapID, beyond);
}

TEST_F(Road, CanBreakOffAnywhereAndBeginAnew) {
  // These two listeners answer for the player, so a login runs through to the world by itself. The
  // hero is named after the server, such as 侠7, which shows later whether he belongs to the right
  // one.
  const Listening wanted =
      characterWanted.listen([] { SendMsg_1_9(utf2asc("侠" + std::to_string(LOGIN_DATA.server)), 0, LOGIN_DATA.server, 0); });
  const Listening open = worldOpen.listen(enterWorld);
  signIn(typedAccount("甲"));
  // Breaks off after 0 to 11 frames of 0.05 seconds, up to 0.55 seconds, in three ways: not at
  // all, by losing the connection and by leaving. The plus turns the lambda into a function
  // pointer, so that the three have one type.
  for (const int frames : {0, 1, 3, 6, 11})
    for (const auto breakOff : {+[] {}, stopConnection, leaveGame}) {
      // Each round takes the next server, where the account has no hero yet, so that creation is
      // among the steps that can be interrupted.
      DoLoginGame("甲", LOGIN_DATA.server + 1);
      for (int frame = 0; frame < frames; ++frame) passFrame(0.05f);
      breakOff();
      DoLoginGame();
      pass(0.6f);
      EXPECT_EQ(heroName(), LOGIN_DATA.szName) << frames;
      EXPECT_EQ(heroName(), "侠" + std::to_string(LOGIN_DATA.server)) << frames;
      const auto isHero = [](const auto& entry) { return entry.second->fullname.starts_with("侠"); };
      // A second one would be left over from the login that was broken off.
      EXPECT_EQ(std::ranges::count_if(PlayerPool.playerList, isHero), 1) << frames;
    }
}

TEST_F(Road, AnAccountKeepsItsHeroesWhenTheDeviceHasLostItsToken) {
  logIn("甲");
  create("青衫客");
  events.take();

  // The same account with another token, as after a loss of the device's data. The world opens at
  // once, so the hero has been found by the account.
  signIn({"甲", "a new token", ""});
  DoLoginGame();
  pass(0.5f);
  EXPECT_THAT(events.take(), ElementsAre("world open"));

  endLogin();
  logIn("乙");
  EXPECT_THAT(events.take(), ElementsAre("character wanted"));
  // Names are taken across accounts: the second 青衫客 is refused, though he would belong to someone
  // else.
  create("青衫客");
  EXPECT_THAT(events.take(), ElementsAre("no 10001"));

  logIn("甲");
  EXPECT_THAT(events.take(), ElementsAre("world open"));
  // Heroes belong to a server, so the same account starts without one on server 7.
  logIn("甲", 7);
  EXPECT_THAT(events.take(), ElementsAre("character wanted"));
}

TEST_F(Road, TheWebServicesKnowWhoHasLoggedIn) {
  // The ampersand separates fields in a form. If it weren't encoded, the service would look for
  // the account 甲.
  const std::string account = "甲&乙";
  const auto roles = [&] {
    std::string said;
    httpPost(UtiltityTool.statisticsAddress("GetInfo/RoleListRet.php?"), formBody({{"account", account}}),
             [&](const std::string& answer) { said = answer; });
    pass(0.1f);
    return said;
  };
  EXPECT_EQ(roles(), "0");
  logIn(account);
  create("青衫客");
  EXPECT_EQ(roles(), "1");
}

TEST_F(Road, PlayersOfARealOperatorNeverReadOfInventedOnes) {
  std::vector<std::string> addresses;
  for (const char* file : {"vexh_Phone/res/packs.txt", "vexh_phone/res/P1.zip"})
    addresses.push_back(UtiltityTool.downloadHost + file);
  for (const char* service :
       {"AllServerRet", "AllConsumeRet", "AllDragonRet", "AllSecretPlaceRet", "AllWuxingRet", "AllJinyuRet",
        "AllWuxingProgressBar", "AllMoneyRet", "AllLuckyRet", "TreasureOne", "TreasureFive", "TreasureGoods", "TreasureRolename"})
    addresses.push_back(UtiltityTool.statisticsAddress("GetInfo/" + std::string(service) + ".php?"));
  // With no address, the practice world answers these requests itself; with an operator's address,
  // the answers must be empty.
  for (const std::string accounts : {"", "https://accounts.test/"}) {  // the operator has no other service
    UtiltityTool.accountWebApi = accounts;
    std::size_t answers = 0;
    for (const std::string& address : addresses)
      httpPost(address, "", [&](const std::string& answer) {
        ++answers;
        EXPECT_EQ(answer.empty(), !accounts.empty()) << address;
      });
    pass(0.1f);
    // All 15 requests, two files and 13 services, must have been answered. Otherwise the check
    // inside the callback might never have run.
    EXPECT_EQ(answers, addresses.size());
  }
}

TEST_F(Road, CharactersOutliveTheClient) {
  typedAccount("甲");  // both clients are on the same device
  // Runs in a process of its own and leaves by _Exit, which skips destructors and exit handlers.
  // The hero must therefore have been saved by then. Two events, the wanted character and the open
  // world, count as success.
  const auto play = [this] {
    logIn("甲");
    create("青衫客");
    std::_Exit(events.take().size() == 2 ? 0 : 1);
  };
  shareWithOthers();
  // Nothing that the child changes in memory reaches this process, so the hero can come only from
  // the save.
  EXPECT_EXIT(play(), testing::ExitedWithCode(0), "");
  logIn("甲");
  enter();
  EXPECT_EQ(heroName(), "青衫客");
}

TEST_F(Road, TwoClientsOnOneDeviceKeepEachOthersHeroes) {
  logIn("甲");
  const auto playElsewhere = [this] {
    logIn("乙");
    create("红衣侠");
    std::_Exit(0);
  };
  shareWithOthers();
  EXPECT_EXIT(playElsewhere(), testing::ExitedWithCode(0), "");
  // This client logged in before the other one saved 红衣侠. Its own save must add to the file and
  // not replace it with what it knew at login.
  create("青衫客");
  for (const auto& [account, hero] : {std::pair("乙", "红衣侠"), std::pair("甲", "青衫客")}) {
    endLogin();
    logIn(account);
    enter();
    // heroName follows the reference to the hero, so the test has to stop here if there is none.
    ASSERT_TRUE(PlayerPool.getHero()) << account;
    EXPECT_EQ(heroName(), hero);
    leaveGame();
  }
}

TEST_F(Road, DISABLED_GoesOnElsewhere) {
  logIn("甲");
  // Tries again until the login has an outcome, because the first client may still hold the hero.
  const auto letIn = [this] {
    std::this_thread::sleep_for(std::chrono::milliseconds(20));  // the other client needs a moment to leave
    pass(0.05f);
    return !events.take().empty();
  };
  ASSERT_TRUE(comes(letIn));
  enter();
  // The first client set this number just before, and the new one written below is what that
  // client looks for in the save. The test is disabled because it makes sense only when
  // WhoSignsInOnAnotherClientGoesOnWhereHeWas starts it.
  EXPECT_EQ(player->character.badges, 987654);
  player->character.badges = 1234567;
  pass(3);
  EXPECT_THAT(events.take(), ElementsAre());
  clientEnds();
}
TEST_F(Road, WhoSignsInOnAnotherClientGoesOnWhereHeWas) {
  logIn("甲");
  create("青衫客");
  enter();
  player->character.badges = 987654;
  events.take();
  // The other client runs in a thread, since this one has to keep passing time to notice that it
  // is being replaced.
  std::jthread other([&] { EXPECT_TRUE(runElsewhere("*GoesOnElsewhere")); });
  ASSERT_TRUE(comes([&] { return pass(0.1f), !isConnected(); }));
  EXPECT_THAT(events.take(), ElementsAre("elsewhere"));
  // Waits until the other client has ended and saved. The end of this one must then not write its
  // older 987654 over the newer number.
  other.join();
  clientEnds();
  EXPECT_THAT(readSaved("practice.json"), testing::Optional(testing::HasSubstr("1234567")));
}

TEST_F(Road, WhatAPlayerHasBegunMayComeDueAsHeLeaves) {
  // 112 to 125 frames at 60 a second are about 1.87 to 2.08 seconds, so the departures fall just
  // before, at and just after the answer.
  for (int frames = 112; frames < 126; ++frames) {  // another player answers after two seconds
    logIn("甲");
    if (frames == 112) create("青衫客");
    enter();
    send_msg_2_223(TVOT_CEATE);
    pass(static_cast<float>(frames) / 60);
    leaveGame();
    pass(0.1f);
    endLogin();
  }
}

// Tries both ways out: leaving the game first, and ending the client in the midst of play. The
// numbers differ, so the second check can't be met by the first save.
TEST_F(Road, WhatAPlayerHasReachedIsKeptWhenHeLeaves) {
  const auto played = [] { return readSaved("practice.json").value_or(""); };
  enterPracticeWorld();
  player->character.badges = 987654;
  leaveGame();
  pass(0.1f);
  EXPECT_THAT(played(), testing::HasSubstr("987654"));
  endLogin();
  MapCls();
  enterPracticeWorld();
  player->character.badges = 1234567;
  clientEnds();
  EXPECT_THAT(played(), testing::HasSubstr("1234567"));
}

TEST_F(Road, DamagedNumbersKeepNobodyOut) {
  std::string grown;
  // Gives each feature from 1 to 119 a negative key and the greatest 32-bit number as another,
  // where a careless index or sum would go astray. The comma precedes all but the first.
  for (int feature = 1; feature < 120; ++feature)
    grown += (feature > 1 ? ",\"" : "\"") + std::to_string(feature) + "\": [[-77, 5], [2147483647, 1]]";
  grown += R"(,"peak points": [[-1, 5], [99, 5]], "wardrobe": [[704001, 2147483647], [704101, 2147483647]])";
  write("saved/practice.json", R"({"甲": {"characters": [[6, {"id": 1, "name": "青衫客", "grown": {)" + grown + "}}]]}}");
  logIn("甲");
  enter();
  EXPECT_EQ(heroName(), "青衫客");
}

TEST_F(Road, BrokenRecordsAreSetAside) {
  int broken = 0;
  // An empty file and one that breaks off in the middle. They must go to separate names, broken1
  // and broken2, so that the second doesn't replace the first.
  for (const char* content : {"", R"({"甲": {"token": )"}) {
    write("saved/practice.json", content);
    logIn("甲");
    EXPECT_THAT(events.take(), ElementsAre("character wanted"));
    EXPECT_TRUE(reads("存档已损坏"));
    EXPECT_TRUE(readSaved("practice.json.broken" + std::to_string(++broken)));
    EXPECT_EQ(std::exchange(problems, {}).size(), 1u);
  }
}

TEST_F(Road, HeroesWaitWhileTheirSaveCantBeRead) {
  const std::filesystem::path save = std::filesystem::path(writableFolder()) / "practice.json";
  std::filesystem::create_directories(save);  // a folder is as unreadable as a file that another program has locked
  logIn("甲");
  // No request for a new character may come here; a hero created now could take the place of those
  // in the unreadable save.
  EXPECT_THAT(events.take(), ElementsAre());
  EXPECT_TRUE(reads("暂时无法读取"));

  std::filesystem::remove(save);
  write("saved/practice.json", R"({"甲": {"characters": [[6, {"id": 1, "name": "青衫客"}]]}})");
  // Nobody logs in again: the waiting login goes on by itself once the file can be read.
  pass(0.5f);
  EXPECT_THAT(events.take(), ElementsAre("world open"));
}

TEST_F(Road, WhatCouldntBeSavedSurvivesTheNextLogin) {
  logIn("甲");
  create("青衫客");
  enter();
  player->character.badges = 987654;
  const std::filesystem::path save = std::filesystem::path(writableFolder()) / "practice.json",
                              content = save.string() + ".locked";
  // No time passes between the new number and this move, so the file put aside can't contain
  // 987654.
  std::filesystem::rename(save, content);
  std::filesystem::create_directories(save);
  leaveGame();
  pass(0.1f);
  endLogin();
  EXPECT_FALSE(std::exchange(problems, {}).empty());
  // The client meets the old file again during this login, yet must prefer the newer state that it
  // couldn't write.
  logIn("甲");
  std::filesystem::remove(save);
  std::filesystem::rename(content, save);
  pass(0.5f);
  enter();
  EXPECT_EQ(player->character.badges, 987654);
}

// A player may return to this version after he has played a later one, which saves more.
TEST_F(Road, WhatALaterVersionHasSavedStays) {
  write("saved/practice.json", R"({"甲": {"birthday": 5, "characters": [[6, {"id": 1, "name": "青衫客", "foxes": 12, "items":
                                              [[7, {"i64ItemID": 7, "dwBaseID": 799999, "btLocation": 1, "btCount": 1}]]}]]},
                                   "乙": {"characters": [[6, {"id": 2, "name": "白小楼", "mount": {"id": 34567}}]]},
                                   "丙": {"characters": [[6, {"id": 3, "name": "燕十七", "job": 3}]]}})");
  for (const char* withWhatIsNew : {"乙", "丙"}) {
    logIn(withWhatIsNew);
    // A mount or a class that isn't known keeps the hero out, whereas the unknown fields and the
    // unknown item of 甲 don't.
    EXPECT_THAT(events.take(), ElementsAre("refused 10502"));
  }
  logIn("甲");
  enter();
  EXPECT_EQ(heroName(), "青衫客");
  player->character.badges = 987654;
  clientEnds();
  // The save of 甲 must carry along fields that this client doesn't understand, and also the
  // account that it has refused.
  for (const char* kept : {"987654", "birthday", "foxes", "白小楼", "34567"})
    EXPECT_THAT(readSaved("practice.json"), testing::Optional(testing::HasSubstr(kept)));
}

TEST_F(Road, WhatOnlyALaterVersionKnowsHarmsNothing) {
  enterPracticeWorld();
  constexpr int unknown = 799'999;
  PracticeCharacter& character = player->character;
  character.items[unknown] = {.i64ItemID = unknown, .dwBaseID = unknown, .btLocation = LocationType::EQUIP};
  character.grown["people 0"][unknown] = 1;  // a friend
  character.guildsAsked[unknown] = 0;
  character.guild.rank = 0;
  character.guild.members[0] = {.id = unknown, .rank = 3};
  // Leaves and enters again, so that the unknown entries go through the save and back before they
  // are used.
  leaveGame();
  pass(0.1f);
  endLogin();
  MapCls();
  enterPracticeWorld();
  const std::int64_t weapon = EquipInfo.getWearedEquipByPos(EQUIP_POS_WEAPON).value().i64ItemID;
  // Takes the weapon off and puts it on again, to see that the slots still work with the unknown
  // thing among the equipment.
  takeOff(weapon);
  pass(0.5f);
  SendMsg_3_6(weapon, LocationType::EQUIP);
  send_msg_6_97();
  pass(1.5f);
  EXPECT_TRUE(EquipInfo.getWearedEquipByPos(EQUIP_POS_WEAPON));
  // The hero must be named as master although the unknown member was given a rank as well.
  EXPECT_EQ(ClanDiplomacyInfo->war.value().my.sClanMaster, PlayerPool.getHero()->strName);
  EXPECT_TRUE(player->character.guildsAsked.empty());
  problems.clear();  // the log reports the unknown item
}

TEST_F(Road, WhoseHeroCantBeSavedIsTold) {
  enterPracticeWorld();
  std::filesystem::remove_all(folder + "/saved/unfinished");
  // A file where a folder is expected keeps any new file from being written there, so saving fails
  // while the hero goes on playing.
  write("saved/unfinished", "a file in the place of the folder for new files");
  player->character.badges = 987654;
  EXPECT_TRUE(soon(20, [] { return reads("进度无法保存"); }));
  problems.clear();
}

// An operator's maps may have other numbers than those that the practice world uses.
TEST_F(Road, LeadsHomeFromAMapThatNoTableNames) {
  enterPracticeWorld();
  constexpr int unnamed = 987654, town = 1006;
  player->takenTo(unnamed, {5, 5});
  pass(0.5f);
  // If he weren't on the unnamed map, the way home would prove nothing, so the test stops here.
  ASSERT_EQ(Map_GetNowMapData().MapID, unnamed);
  send_msg_7_35();
  pass(0.5f);
  EXPECT_EQ(Map_GetNowMapData().MapID, town);
  problems.clear();  // the map also has no file
}

}  // namespace
