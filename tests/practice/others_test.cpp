// The other players of the practice world are the same people everywhere, and react to the hero.
#include <cmath>
#include <set>

#include "client.h"
#include "engine/pause.h"
#include "player.h"
#include "practice/belongings.h"
#include "practice/game_server.h"
#include "practice/guild.h"
#include "practice/people.h"
#include "practice/relations.h"
#include "practice/strikes.h"
#include "proto/team.pb.h"
#include "screens/events.h"
#include "screens/guild_boss.h"
#include "screens/start.h"
#include "state/activities.h"
#include "state/attribute_kinds.h"
#include "state/attributes.h"
#include "state/boss_map.h"
#include "state/boss_travel.h"
#include "state/bosses.h"
#include "state/chat.h"
#include "state/contests.h"
#include "state/donations.h"
#include "state/dungeons.h"
#include "state/entrances.h"
#include "state/fighting.h"
#include "state/friends.h"
#include "state/growing.h"
#include "state/guild.h"
#include "state/guild_applicants.h"
#include "state/guild_bosses.h"
#include "state/guild_joining.h"
#include "state/guild_warehouse.h"
#include "state/known_maps.h"
#include "state/observed.h"
#include "state/pavilion.h"
#include "state/team.h"
#include "state/timed_events.h"
#include "state/travel.h"
#include "world/map.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

constexpr int bossMap = 1241;  // of guilds

using Names = std::set<std::string>;

struct Others : Client {
  // Each test starts with the hero already in the practice world.
  Others() { enterPracticeWorld(); }

  static Names namesOf(const std::vector<RoleRef<Role>>& roles) {
    Names names;
    // Leaves the hero out by his id, so a test names only the others it expects. Being a set, the
    // result ignores order.
    for (const RoleRef<Role>& role : roles)
      if (role->id != PlayerPool.heroId) names.insert(role->fullname);
    return names;
  }
  static Names players() { return namesOf(PlayerPool.getAllHeroInScreen()); }
  // Adds up the life of everybody but the hero, so a fall of the sum shows that others were hurt,
  // whatever happens to him.
  static int lifeOf(const std::vector<RoleRef<Role>>& roles) {
    int life = 0;
    for (const RoleRef<Role>& role : roles) life += role->id == PlayerPool.heroId ? 0 : role->nNowHp;
    return life;
  }
  // Leaves and enters again within one test. What a test has written into player->character
  // beforehand, such as having no guild, is what he then comes back with.
  void comesAgain() {
    leaveGame();
    endLogin();
    MapCls();
    enterPracticeWorld();
  }
  void joinGuild(std::string_view name) {
    // An old guild is given up before he applies to the next: at rank 3 he dissolves it, at other
    // ranks he leaves it.
    if (PlayerPool.getHero()->ClanID) {
      player->character.guild.rank == 3 ? dissolveGuild() : leaveGuild();
      pass(0.3f);
    }
    applyToGuild(guildIdOf(name));
    // A failed ASSERT ends this helper but not the test that called it, so the steps after the
    // call would still run.
    ASSERT_TRUE(soon(10, [&] { return PlayerPool.getHero()->szClanName == name; }));
  }
};

TEST_F(Others, AMatchOfThreeIsFoughtBesideTheTeamThatTheHeroHasGathered) {
  send_msg_2_223(TVOT_CEATE);
  pass(0.2f);
  // One mate is invited and needs time to answer, hence the longer pass; the other is admitted at
  // once. With the hero that makes three.
  send_msg_2_223(TVOT_INVITE, 0, "青丘月");
  pass(2.3f);
  send_msg_2_223(TVOT_ADMIT, 0, "云中鹤影");
  pass(0.2f);
  ASSERT_EQ(ThreeVersusInfo->members.size(), 3u);
  seekOpponents(teamMatch);
  ASSERT_TRUE(soon(20, [] { return PlayerPool.getAllMonsterInScreen().size() == 3; }));
  // With his own fighting off, a loss among the rivals can only be the work of his mates.
  setAutoFight(false);
  EXPECT_EQ(players(), (Names{"青丘月", "云中鹤影"}));
  for (const RoleRef<Role>& mate : PlayerPool.getAllHeroInScreen()) EXPECT_EQ(GetRelation(*mate), friendly);
  // The rivals are shown as monsters although they are people, so they are looked up by name. None
  // may be a friend of the hero or stand on his side as well, and each has to keep the level he
  // has elsewhere.
  for (const RoleRef<Role>& rival : PlayerPool.getAllMonsterInScreen()) {
    const Person* const who = findPerson(rival->fullname);
    ASSERT_TRUE(who) << rival->fullname;
    EXPECT_FALSE(FriendInfo->isIn(friendsList, who->name) || players().contains(who->name)) << who->name;
    EXPECT_EQ(rival->dwLevel, who->level);
  }
  const int mates = lifeOf(PlayerPool.getAllHeroInScreen()), rivals = lifeOf(PlayerPool.getAllMonsterInScreen());
  pass(12);
  EXPECT_LT(lifeOf(PlayerPool.getAllMonsterInScreen()), rivals) << "they fight without him";
  EXPECT_LT(lifeOf(PlayerPool.getAllHeroInScreen()), mates);
}

TEST_F(Others, AMatchOfThreeIsLostOnceTheHeroHasFallenForEachOfHisTeam) {
  std::vector<bool> results;
  const Listening over = boutOver.listen([&](const BoutResult& result) { results.push_back(result.won); });
  seekOpponents(threesMatch);
  ASSERT_TRUE(soon(20, [] { return PlayerPool.getAllMonsterInScreen().size() == 3; }));
  setAutoFight(false);
  for (int falls = 1; falls <= 3; ++falls) {
    // Checked before each fall, so a bout that is lost after the first or second fails here.
    ASSERT_TRUE(results.empty()) << falls;
    ASSERT_TRUE(PlayerPool.getHero()->alive()) << "he goes on at once";
    // With 1 life left the next blow that hits fells him. A dodged one leaves the 1 as it is and
    // the loop strikes again; any other value means that he has fallen, or that he stands again
    // with new life.
    player->hero.set_nnowhp(1);
    while (player->hero.nnowhp() == 1) strikeHero(*player, {usualFighter(1, 85, 0), "对手"});  // he may dodge
    pass(0.6f);
  }
  // Exactly one result, a defeat: a second report of the same bout would fail too.
  EXPECT_EQ(results, std::vector{false});
}

TEST_F(Others, ATeamOfThreeIsThereAgainAfterABrokenLine) {
  send_msg_2_223(TVOT_CEATE);
  pass(0.2f);
  send_msg_2_223(TVOT_ADMIT, 0, "云中鹤影");
  pass(0.2f);
  ASSERT_EQ(ThreeVersusInfo->members.size(), 2u);
  comesAgain();
  EXPECT_EQ(ThreeVersusInfo->members.size(), 2u);
}

TEST_F(Others, AMatchOfTheSeasonLeavesTheHerosTeamAsItIs) {
  send_msg_2_223(TVOT_JOIN, 4);
  pass(0.2f);
  ASSERT_EQ(ThreeVersusInfo->members.size(), 3u);
  g_SkipServer(matchHost, 7000);
  ASSERT_TRUE(soon(20, [] { return presentBout->has_value(); }));
  pass(3);
  EXPECT_TRUE(ThreeVersusInfo->searches.empty()) << "he has found his opponents already";
  send_msg_7_35();
  // Both have to hold, being off the match server and having a hero again, before the team is
  // looked at.
  ASSERT_TRUE(soon(20, [] { return !isMatchServer() && PlayerPool.getHero(); }));
  EXPECT_EQ(ThreeVersusInfo->members.size(), 3u);
}

TEST_F(Others, ThePavilionIsDefendedByAllWhoAreInTheRoom) {
  constexpr int firstRoom = 101;
  // The challenge names one of the two in the room, but both have to defend it.
  Send_Msg_28_38(firstRoom, "顾长风", NORMAL);
  ASSERT_TRUE(soon(30, [] { return !PlayerPool.getAllMonsterInScreen().empty(); }));
  EXPECT_EQ(players(), (Names{"顾长风", "剑舞流年"}));
}

TEST_F(Others, ARolePageTellsTheAttributesThatMakeItsFightPower) {
  for (const char* name : {"醉卧长安", "云中鹤影", "听雨眠", "初入江湖"}) {
    SendMsg_2_75(idOf(*findPerson(name)));
    pass(0.2f);
    // Works the power out again from the attributes on the page, so a page whose attributes and
    // power come from different sources fails.
    const HeroRecord& shown = OtherInfo->hero;
    Attributes all;
    for (const AttributeKind& kind : everyAttribute())
      if (kind.type != ATAT_HEART && kind.type != ATAT_MP)  // nobody fights better by them
        all[kind.type] = std::lround(kind.of(shown) * (kind.percent ? 100 : 1));
    EXPECT_EQ(shown.nFighting, powerFor(shown.job, all)) << name;
  }
}

TEST_F(Others, TheHerosOwnPageAmongOthersTellsHisForce) {
  SendMsg_2_75(PlayerPool.getHero()->dwOnlyID);
  pass(0.2f);
  EXPECT_GT(OtherInfo->patterns[0], 0);
  EXPECT_EQ(OtherInfo->patterns[0], levelsOf(features::battlePatterns)[0]);
}

TEST_F(Others, WhoSharesWithTheHeroBelongsToHisGuild) {
  constexpr int sharing = 540;
  Names givers;
  const Listening hears = donationsTold.listen([&](int, const std::vector<Donation>& donations) {
    for (const Donation& donation : donations) givers.insert(donation.name);
  });
  // He gives before he asks for the list, so that his own gift has to be in it.
  send_msg_28_18(sharing, 1);
  send_msg_6_92(sharing);
  pass(0.3f);
  // Takes the hero out as well as checking for him, so that the lines below judge only the others.
  EXPECT_TRUE(givers.erase(PlayerPool.getHero()->fullname)) << "he has given something, too";
  EXPECT_FALSE(givers.empty());
  for (const std::string& name : givers) EXPECT_TRUE(isGuildmate(*player, name)) << name;
}

TEST_F(Others, APersonIsTheSameWhereverTheHeroMeetsHim) {
  std::set<std::string_view> names;
  std::map<std::string_view, int> members;
  for (const Person* person : everybody()) {
    // insert reports false for a name that is there already, so two people of one name fail here.
    EXPECT_TRUE(names.insert(person->name).second) << person->name;
    // Compares pointers: the id has to lead back to the very same record, not to one that looks
    // like it.
    EXPECT_EQ(findPerson(idOf(*person)), person) << person->name;
    ++members[person->clan];
  }
  // A guild without any people gets a 0 from operator[] and fails unless it claims no members.
  for (const OtherGuild& guild : otherGuilds) EXPECT_EQ(members[guild.name], guild.members) << guild.name;

  for (const bool others : {false, true}) {
    askForArena(others);
    pass(0.2f);
    ASSERT_FALSE(ArenaInfo->rivals.empty());
    // The power shown in the arena has to be the person's own. A rival's name must belong to
    // somebody known, as the result of findPerson is used unchecked.
    for (const auto& rival : ArenaInfo->rivals) EXPECT_EQ(rival.fightscore, findPerson(rival.name)->power()) << rival.name;
  }
  FriendRecords found;
  const Listening finds = playersFound.listen([&](const FriendRecords& players) { found = players; });
  g_sendMsgSearchFriend("听雨眠");
  pass(0.2f);
  ASSERT_EQ(found.size(), 1u) << "a member of a guild";
}

TEST_F(Others, WhomTheHeroHasTakenInBelongsToHisGuildOnEveryPage) {
  constexpr auto newcomer = "一剑霜寒";
  // Asks for the page anew each time, so the second look can't be answered by what the first has
  // left in OtherInfo.
  const auto guildOnHisPage = [] {
    SendMsg_2_75(idOf(*findPerson(newcomer)));
    pass(0.3f);
    return OtherInfo->hero.szClanName;
  };
  EXPECT_EQ(guildOnHisPage(), "");
  answerGuildApplicant(idOf(*findPerson(newcomer)), true);
  pass(0.6f);
  EXPECT_EQ(guildOnHisPage(), PlayerPool.getHero()->szClanName);
}

TEST_F(Others, WhoseWishIsKnownAlreadyStandsInTheTeamOnce) {
  send(team::CreateTeam());
  pass(5.5f);
  ASSERT_EQ(TeamInfo->applyList.size(), 1u);
  // A copy, because the list is emptied once he has joined.
  const std::string wants = TeamInfo->applyList[0].name;
  inviteToTeam(wants);
  pass(2.5f);
  // Inviting somebody who has applied meets his wish halfway. If both the wish and the invitation
  // brought him in, there would be one member too many.
  ASSERT_EQ(TeamInfo->data.members.size(), 4u);
  EXPECT_TRUE(TeamInfo->applyList.empty()) << "he is here";
}

TEST_F(Others, AMemberOfTheTeamIsAsHurtAsHeStandsOnTheMap) {
  constexpr auto name = "沐晚晴";
  const Place field{.mapId = maps::trainingField, .cell = {16, 14}};
  travel({.to = field, .flight = field});
  send(team::CreateTeam());
  pass(1);
  player->isCalled(*findPerson(name), field.mapId, field.cell);
  pass(0.2f);
  // Reads the team's record anew at each call and returns a copy. He has to be in the team, as the
  // result is used unchecked.
  const auto told = [] { return *TeamInfo->nowMemberData(name); };
  const int unhurt = told().nowhp;
  player->hero.set_pkmode(4);  // he may strike everybody
  // He is struck as the role on the map, while the team's list is what gets checked, so the hurt
  // has to find its way from one to the other.
  for (const RoleRef<Role>& role : PlayerPool.getAllHeroInScreen())
    if (role->fullname == name) strikes(usualFighter(0, 85, 0), role->id, 100);
  EXPECT_TRUE(soon(2, [&] { return told().nowhp < unhurt && told().map == player->at.mapId; }));
  // Only the hero is moved. For a member who isn't on his map the team shows full life and map 0.
  player->takenTo(bossMap, entranceOf(bossMap));
  EXPECT_TRUE(soon(2, [&] { return told().nowhp == unhurt && told().map == 0; })) << "he has stayed behind";
}

TEST_F(Others, AnInvitationWaitsForItsAnswerOnce) {
  ASSERT_TRUE(soon(100, [] { return TeamInfo->inviteData.size() == 1; }));
  comesAgain();
  // Long enough for another invitation, as the first came within 100 seconds. It must neither be
  // lost by the broken line nor come twice.
  pass(95);
  EXPECT_EQ(TeamInfo->inviteData.size(), 1u);
}

TEST_F(Others, WhoAnswersTheHornComes) {
  constexpr int field = 1005;
  const Place place{.mapId = field, .cell = {17, 24}};
  travel({.to = place, .flight = place});
  pass(1);
  // Taken before the horn sounds, so that whoever happened to stand there already doesn't pass for
  // somebody who came.
  const Names before = players();
  Names called;
  const Listening hears = chatReceived.listen([&](const ChatMessageRecord& said) {
    // The hero's own call may stand in the guild's chat as well, so his words are left out and
    // only the answers count.
    if (said.btChatType == chatTypes::guild && said.szName != PlayerPool.getHero()->fullname) called.insert(said.szName);
  });
  ASSERT_EQ(callGuild(*player), Refusal::none);
  pass(5);
  EXPECT_EQ(called.size(), 2u);
  for (const std::string& name : called) EXPECT_TRUE(players().contains(name) && !before.contains(name)) << name;
}

TEST_F(Others, NobodyHearsAGuildThatIsntHisNorTheSameWhisperAgain) {
  // Naming only the id sets all other members of the guild back to their defaults. He has to come
  // again for the client to hear of it.
  player->character.guild = {.id = 0};
  comesAgain();
  std::map<std::string, int> whispers;
  const Listening hears = chatReceived.listen([&](const ChatMessageRecord& said) {
    EXPECT_NE(said.btChatType, int(chatTypes::guild)) << said.szChatMsg;
    // Counted by the words alone, so the same sentence from two people fails as well.
    if (said.btChatType == chatTypes::whispered) ++whispers[said.szChatMsg];
  });
  EXPECT_TRUE(chatData->msgList[chatTypes::guild].empty());
  pass(500);
  for (const auto& [words, times] : whispers) EXPECT_EQ(times, 1) << words;
}

TEST_F(Others, ABossThatTheLeadersCallIsPaidByTheirGuildAndOutlivesAMembersLeave) {
  joinGuild("九州盟");
  const std::int64_t funds = player->character.guild.funds;
  // The leaders call the boss in their own time, so this waits up to 300 seconds. The funds were
  // noted before, so that the fall in them shows who paid.
  ASSERT_TRUE(soon(300, [] { return getClanBossIsOpen(); }));
  EXPECT_LT(player->character.guild.funds, funds);
  Send_Msg_29_36();
  ASSERT_TRUE(soon(3, [] { return GuildBossInfo->here.bossid != 0; }));
  // He leaves while the boss is still alive. That must not be told as its death.
  leaveGuild();
  pass(0.5f);
  EXPECT_FALSE(reads("已被击杀"));
  EXPECT_EQ(PlayerPool.getHero()->ClanID, 0);
}

TEST_F(Others, WhoHasNoGuildPaysToFightTheBossOfAnother) {
  player->character.guild = {.id = 0};
  comesAgain();
  ASSERT_TRUE(soon(300, [] { return getClanBossIsOpen(); }));
  g_ActivityOpenPanel(OA_ClanBoss);
  pass(0.7f);
  tap(Tag("enter"));
  // Read with the question already open, so the check below covers what the confirmation alone
  // takes.
  const std::int64_t gold = PlayerPool.getHero()->dwGold;
  tap("确定");
  ASSERT_TRUE(soon(3, [] { return GuildBossInfo->here.bossid != 0; }));
  EXPECT_EQ(PlayerPool.getHero()->dwGold, gold - 50'000);
  EXPECT_TRUE(reads("九州盟"));
  // A second request to enter while he is inside must not charge the 50'000 again.
  Send_Msg_29_36();
  pass(0.1f);
  EXPECT_EQ(PlayerPool.getHero()->dwGold, gold - 50'000) << "he is there already";
}

TEST_F(Others, TheNextBossOfTheGuildIsNamedBeforeWhoHasStayed) {
  ASSERT_GE(GuildBossInfo->groups.size(), 2u);
  // Goes through a copy, because calling and slaying bosses changes the groups while the loop
  // runs.
  for (const auto& [group, state] : std::map(GuildBossInfo->groups)) {
    Send_Msg_29_32(group, false);
    pass(0.3f);
    // Enters only if no boss is in sight. A hero who has stayed from the last round meets the next
    // one without entering again.
    if (PlayerPool.getAllMonsterInScreen().empty()) Send_Msg_29_36();
    pass(1);
    const int boss = GuildBossInfo->here.bossid;
    EXPECT_EQ(boss, int(getClanBossKeyByTemaidAndLev(group, state.lev)["BossID"])) << group;
    // Ends this boss before the next group is called.
    player->slays(boss);
    pass(0.3f);
  }
}

TEST_F(Others, ASlainBossOfTheGuildStaysAwayUntilItIsCalledAgain) {
  Send_Msg_29_32(1, false);
  pass(0.3f);
  // Takes him to the entrance anew before looking, so the answer doesn't depend on what he saw
  // before.
  const auto isThere = [] {
    player->takenTo(bossMap, entranceOf(bossMap));
    pass(1);
    return !PlayerPool.getAllMonsterInScreen().empty();
  };
  // Makes sure that the boss can be met this way; otherwise its absence at the end would prove
  // nothing.
  ASSERT_TRUE(isThere());
  // The condition does the work itself: each time soon asks, whatever is still there is struck
  // once more.
  EXPECT_TRUE(soon(60, [] {
    for (const auto& role : PlayerPool.getAllMonsterInScreen()) strikes(heroAsFighter(*player), role->id, 1000);
    return PlayerPool.getAllMonsterInScreen().empty();
  }));
  comesAgain();
  // Neither a new login nor an hour may bring it back.
  skipTime(3600);
  EXPECT_FALSE(isThere());
}

TEST_F(Others, TheDamageRankingKnowsThoseWhoFightTheBoss) {
  constexpr int boss = 30351;
  // Holds the latest ranking only. The wait below is over once it lists three or more, so there
  // are others in it besides the hero.
  std::optional<BossDamage> told;
  const Listening hears = bossHurt.listen([&](const BossDamage& damage) { told = damage; });
  SendMsg_2_46(mydb_boss_tbl[boss]["层数"], illusionBoss);
  ASSERT_TRUE(soon(30, [&] { return told && told->Infos.size() > 2; }));
  // Everyone in the ranking has to be somebody whom the hero can see there.
  for (const BossDamage::Player& fighter : told->Infos)
    EXPECT_TRUE(fighter.szName == PlayerPool.getHero()->fullname || players().contains(fighter.szName)) << fighter.szName;
}

TEST_F(Others, EachGuildFillsItsWarehouseButOnlyOneADay) {
  const auto nextDay = [] {
    useTestClock(static_cast<double>(server.time()) + 24 * 60 * 60);
    pass(2);
  };
  // A reference, so each check below sees the present contents and not those of the first guild.
  const std::vector<ItemRecord>& store = player->character.guildStore;
  joinGuild("九州盟");
  EXPECT_TRUE(store.empty()) << "his own guild has filled one today";
  nextDay();
  const std::size_t filled = store.size();
  EXPECT_GT(filled, 0u);
  EXPECT_EQ(guildWarehouse->size(), filled) << "its page may be open";
  nextDay();
  EXPECT_EQ(store.size(), filled) << "nothing was taken";
  // Nothing was filled this day, as the store of the guild before was still full. The day's
  // filling is thus left for this guild, and the third one finds it used up and stays empty until
  // the next day.
  joinGuild("凌霄殿");
  EXPECT_EQ(store.size(), filled);
  joinGuild("问剑山庄");
  EXPECT_TRUE(store.empty());
  nextDay();
  EXPECT_EQ(store.size(), filled);
}

TEST_F(Others, NobodyAppliesToAMasterWhoIsMuchWeaker) {
  constexpr int level = 30, above = 10;
  dissolveGuild();
  pass(0.3f);
  // His level is lowered before he founds the guild, so that those who apply are measured by 30:
  // nobody above 40 may come.
  alter(*player, [](PracticeCharacter& hero) { hero.level = level; });
  foundGuild("新月楼");
  ASSERT_TRUE(soon(300, [] { return guildApplicants->size() == 3; }));
  std::set<std::int64_t> people;
  for (const GuildApplicant& applicant : *guildApplicants) {
    EXPECT_LE(applicant.dwLevel, level + above) << applicant.name;
    people.insert(applicant.onlyid);
  }
  // Three entries with three different ids, so nobody has applied twice.
  EXPECT_EQ(people.size(), 3u);
}

TEST_F(Others, AVictoryBetweenServersBringsWhatTheRulesPromise) {
  BoutResult last;
  const Listening over = boutOver.listen([&last](const BoutResult& result) { last = result; });
  const auto enter = [] {
    seekOpponents(soloMatch);
    ASSERT_TRUE(soon(20, [] { return PlayerPool.getAllMonsterInScreen().size() == 1; }));
    // Otherwise he could end the bout himself, before the time or the life that the case asks for.
    setAutoFight(false);
  };
  const auto leave = [] {
    send_msg_7_35();
    ASSERT_TRUE(soon(5, [] { return !player->instance; }));
    pass(3);
  };
  const auto win = [&](int seconds, int life) {  // `life`: percent at the end
    enter();
    for (int second = 0; second < seconds; ++second) {
      // Filled up every second, so that his rival can't beat him during a long bout.
      player->hero.set_nnowhp(player->hero.dwmaxhp());
      pass(1);
    }
    // Multiplied before it is divided, as 10 / 100 would be 0 in whole numbers. With 5000 at most,
    // 10 percent leaves him 500.
    player->hero.set_nnowhp(player->hero.dwmaxhp() * life / 100);
    player->slays(0);
    pass(0.2f);
    // A copy of the bout as it stands after the victory, to compare with what is there once the
    // late message has been handled.
    const auto ends = *presentBout;
    send_msg_2_134(BS_AT_CONTEST);  // a late repetition
    pass(0.2f);
    EXPECT_EQ(*presentBout, ends) << "it begins no other bout";
    leave();
  };
  constexpr int series = 1, fast = 2, narrow = 4;
  // A defeat first, so that the first victory below follows no other and can't count as part of a
  // series.
  enter();
  leave();  // a defeat
  const struct {
    int seconds, life;
    std::vector<int> bonuses;
  } bouts[] = {{0, 100, {fast}}, {0, 100, {series, fast}}, {40, 100, {series}}, {40, 10, {series, narrow}}};
  // The order matters, as a series depends on the bout before. The first victory is only fast, the
  // second is also part of a series, the third takes 40 seconds and is no longer fast, and the
  // fourth ends with 10 percent of his life and so is narrow as well.
  for (const auto& [seconds, life, bonuses] : bouts) {
    win(seconds, life);
    EXPECT_TRUE(last.won);
    EXPECT_EQ(last.bonuses, bonuses) << seconds << " seconds, life " << life;
  }
}

}  // namespace
