// Every event from its beginning to its end, as a hero meets it who has begun at level 1: he comes in time, leaves in the middle and
// comes back, stays, is paid and hears of it, and comes once more when it is over.
#include <set>

#include "base/server_clock.h"
#include "beginner.h"
#include "engine/pause.h"
#include "practice/relations.h"
#include "practice/rounds.h"
#include "practice/strikes.h"
#include "screens/events.h"
#include "screens/guild_boss.h"
#include "state/at_hand.h"
#include "state/fighting.h"
#include "state/gains.h"
#include "state/guild_joining.h"
#include "state/items.h"
#include "state/known_maps.h"
#include "state/sieges.h"
#include "state/spring_race.h"
#include "state/timed_events.h"
#include "state/travel.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

struct Event {
  int kind;
  const char* end = "";             // the page that tells him how it has ended; "": he fights on for as long as he likes
  const char* again = "";           // what he reads who comes back after he has left in the middle; "": he goes on
  const char* late = "活动未开启";  // what he reads who comes a day late; "": he can go on
  const char* taps = "";            // the words that lead from the event's page to the fight, if it isn't the entry panel
  bool isWar = false;               // it pays who stays until its end, which takes him home
  friend void PrintTo(const Event& event, std::ostream* out) { *out << "event " << event.kind; }
};
constexpr Event events[] = {
    {OA_WorldBoss, "", "", "", "前 往"},
    {.kind = kInvalidBeg, .late = "攻城战尚未开始", .isWar = true},
    {tEquipEnvoy},
    {OA_GoldPig, "", "", "出现在此地"},
    {OA_NeiGong, "DayFBWin", "", ""},
    {OA_DouHun, "DayFBWin", "", ""},
    {OA_Exp, "DayFBWin", "", ""},
    {OA_GoldFB, "DayFBWin", "", ""},
    {OA_WingIns, "DayFBWin", "", ""},
    {OA_GEM, "DayFBWin", "", ""},
    {OA_COMPANY, "DayFBWin", "", ""},
    {OA_InsKillSerial, "FBLianZhan_End", "副本冷却", ""},
    {OA_EXPDouble, "", "", "每日 11:00-12:00、22:00-23:00"},
    {OA_FightDebate, "FightDebate_End", "本场武斗大会您没有报名", "报名成功"},
    {.kind = OA_MineFight, .isWar = true},
    {OA_GenuineAndShamBoss},
    {OA_TombTreasure},
    {OA_SPRINGRACE, "Racing_Rank", "今日次数已用完"},
    {OA_JiaLanShenDian},
    {.kind = OA_BSCITYSIEGE, .isWar = true},
    {.kind = OA_NightWar, .isWar = true},
    {OA_BSWOLONGVILLA},
    {OA_DrunkDreamLand4, "", "", ""},
    {OA_ClanBoss, "", "", "活动尚未开启"},
    {OA_KillingFields, "KillingFieldsVictory"},
    {OA_OneVOne, "OneVOne_Reward", "", "", "王者竞技场|开始匹配"},
    {OA_ThreeVersus, "OneVOne_Reward", "", "", "歧路峡谷|单人匹配"},
    {OA_WUXUMIJING, "FBClass_Success", "", "", "开始挑战"},
};

// The mine with its ores and the demon hall have tests of their own, and one row names both arenas.
constexpr int playedElsewhere[] = {OA_SPRINGMINE, OA_WANMOPALACE, OA_Contests};

class EveryEvent : public BeginnersClient, public testing::WithParamInterface<Event> {
 protected:
  EveryEvent() {
    begin(0);
    comeBackAt(row["等级需求|needlv"]);
    for (int position = EQUIP_POS_WEAPON; position <= EQUIP_POS_SHOES; ++position) wearBest(position);
  }
  static int map() { return Map_GetNowMapData().MapID; }
  static bool isHome() { return map() == maps::mainCity; }
  static bool hasWork() {
    const bool isBesieged = isWhereSiegesAre() && PlayerPool.getAllHeroInScreen().size() > 1;
    return isBesieged || !PlayerPool.getAllMonsterInScreen().empty() || SpringRaceInfo->npcId > 0;
  }
  bool hasHours() const { return !row["活动时间|times"].empty(); }

  // Lets the present round end, and the next one begin. Events that are always open can be won once a day.
  void waitForRound() {
    const int event = GetParam().kind;
    skipTime(hasHours() ? secondsLeft(event) + 60 : day);
    pass(7);
    if (event == OA_FightDebate) enter();  // signs up for it
    if (event == OA_ClanBoss) {            // its leaders call one
      if (!PlayerPool.getHero()->ClanID) {
        applyToGuild(guildIdOf("天水阁"));
        pass(9);
      }
      for (int tenths = 0; tenths < 3000 && !getClanBossIsOpen(); ++tenths) passFrame(0.1f);
    }
    if (hasHours()) skipTime(nextOpening(event)->start - server.ofDay() + 60);
    pass(1.2f);
  }
  // Opens the event as its row in the calendar does, and taps what its page offers.
  void enter() {
    for (const char* page : {"ActivityPush", "EquipEnvoy"}) findScreen(page)->close();
    joinEvent(GetParam().kind);
    pass(0.7f);
    for (const Cell words : Split(GetParam().taps, "|")) {
      soon(31, [&] { return reads(words); });  // nobody is taken to a boss twice in half a minute
      tap(words.text());
      pass(0.7f);
    }
    if (*GetParam().taps) return;
    for (const Tag button : {Tag("enter"), Tag("second enter"), Tag("yes")})
      if (shows(button) && shown(button)->touchable()) {
        tap(button);
        break;
      }
    pass(0.5f);
    while (isAsleep()) goesDeeper();
    arrive();
  }
  // In the first hall of the dream, somebody leads him on.
  static bool isAsleep() { return map() == 1231; }
  void goesDeeper() {
    constexpr int dreamer = 52302;
    PlayerPool.getNPCInScreenByID(dreamer)->touchevent();
    ASSERT_TRUE(soon(20, [] { return isOpen("DrunkDreamLand_Npc"); }));
    tap(shows("choice0") ? Tag("choice0") : Tag("confirm"));
    pass(0.7f);
  }
  // In the race, he runs to the next one who waits for him, and answers.
  void runsOn() {
    if (isOpen("Racing_Mission")) {
      if (shows("confirm")) tap(Tag("confirm"));
    } else if (PlayerPool.getHero()->stepList.empty()) {
      const RoleRef<Role> next = PlayerPool.getNPCInScreenByID(SpringRaceInfo->npcId);
      next ? next->touchevent() : tap("前往");
    }
  }
  // Takes what is offered at the end, and goes home.
  void leave() {
    if (shows(Tag("exchange"))) {
      tap(Tag("exchange"));
      pass(0.3f);
    }
    for (int taps = 0; taps < 6; ++taps)
      for (const Tag button : {Tag("claim0"), Tag("yes"), Tag("ok"), Tag("leave")})
        if (shows(button)) {
          tap(button);
          pass(0.6f);
          break;
        }
    if (!isHome()) send_msg_2_69({maps::mainCity});
    pass(1);
  }
  // Fights for some time, or until the condition is true. Others help him.
  template <class Condition>
  bool fightsUntil(float seconds, Condition condition) {
    for (float passed = 0; passed < seconds && !condition(); passed += 0.5f) {
      for (int tenths = 0; tenths < 5; ++tenths) passFrame(0.1f);
      if (SpringRaceInfo->npcId > 0) runsOn();
      player->restore(player->hero.dwmaxhp(), 0);
      for (const RoleRef<Role>& foe : PlayerPool.getAllMonsterInScreen()) strikes(heroAsFighter(*player), foe->id, 1000);
      hears();
    }
    return condition();
  }
  void listensUntilAllIsTold() {
    for (int tenths = 0; tenths < 600 && !untold.empty(); ++tenths) {
      passFrame(0.1f);
      player->restore(player->hero.dwmaxhp(), 0);
      hears();
    }
  }
  void hears() {
    std::erase_if(untold, [](int item) {
      const std::string icon = "/" + mydb_item_base_tbl[item]["物品图标|IconID"] + ".png";
      return reads(itemName(item)) || showsPicture(icon, G_UILayer());
    });
  }
  static bool showsPicture(const std::string& file, const Node& below) {
    const auto* image = dynamic_cast<const Image*>(&below);
    return below.visible() &&
           ((image && image->path().ends_with(file)) ||
            std::ranges::any_of(below.children(), [&](const auto& child) { return showsPicture(file, *child); }));
  }
  void comesADayLater() {
    leaveGame();
    endLogin();
    skipTime(day + openingLength(GetParam().kind));
    signIn(typedAccount("侠客"));
    DoLoginGame("侠客", 6);
    pass(0.5f);
    enterWorld();
    pass(7);
  }

  static constexpr int day = 24 * 60 * 60;
  const TableRow row = mydb_huodong_tbl[GetParam().kind];
  bool fights = true;
  std::set<int> gained, untold;
  const Listening gains = itemCountChanged.listen([this](int item, std::int64_t change) {
    if (change > 0) gained.insert(item);
    if (change > 0 && fights) untold.insert(item);
  });
};

TEST_P(EveryEvent, IsFoughtPaidAndOverTheNextDay) {
  const auto& [kind, end, again, late, taps, isWar] = GetParam();
  waitForRound();
  enter();
  ASSERT_TRUE(soon(80, hasWork));
  if (!isHome()) {
    leave();
    ASSERT_TRUE(isHome());
    enter();
    if (*again) {
      EXPECT_TRUE(reads(again));
      EXPECT_TRUE(isHome());
      waitForRound();
      enter();
    }
    ASSERT_TRUE(soon(80, hasWork)) << "he is back";
  }

  const auto wealth = [] { return std::tuple(player->character.level, player->character.experience); };
  const auto before = wealth();
  const std::int64_t gold = player->character.gold;
  gained.clear();
  untold.clear();
  setAutoFight(true);
  EXPECT_TRUE(fightsUntil(*end ? 300 : 30, [&] { return *end && isOpen(end); }) || !*end);
  hears();
  setAutoFight(false);
  if (isWar) {
    skipTime(secondsLeft(kind));
    EXPECT_TRUE(soon(10, isHome));
  }
  fights = *end;  // elsewhere, the other monsters go on attacking him
  if (!fights) listensUntilAllIsTold();
  leave();
  EXPECT_TRUE(isHome());
  listensUntilAllIsTold();
  if (player->character.gold > gold) gained.insert(GRT_GOLD);
  if (wealth() > before) gained.insert(GRT_EXP);
  const std::vector<Stack> promised = announcedPrizes(kind, 0);
  const auto isGained = [this](const Stack& prize) { return gained.contains(prize.item); };
  const bool isLoot = !*end && !isWar && gained.size() > 2;  // what monsters leave differs, other prizes are certain
  EXPECT_TRUE(promised.empty() || isLoot || std::ranges::any_of(promised, isGained));
  for (const int item : untold)  // the page of a result covers the news of what he finds meanwhile
    if (!*end || std::ranges::count(promised, item, &Stack::item)) ADD_FAILURE() << "nobody has told him of " << itemName(item);

  waitForRound();
  enter();
  ASSERT_TRUE(soon(80, hasWork)) << "the next round";
  const int there = map();
  const bool isPlaceOfEvent = shows(Tag("leave"));
  comesADayLater();
  EXPECT_TRUE(PlayerPool.getHero()->alive());
  EXPECT_TRUE(map() != there || !isPlaceOfEvent);
  if (*late) {
    joinEvent(kind);
    pass(0.3f);
    const bool isSaid = reads(late);
    enter();
    EXPECT_TRUE(soon(7, [&] { return isSaid || reads(late); }));
  } else {
    enter();
    EXPECT_TRUE(soon(80, hasWork));
  }
}

TEST_F(Client, NoEventIsForgotten) {
  for (const TableRow event : mydb_huodong_tbl)
    EXPECT_TRUE(std::ranges::count(events, event.key(), &Event::kind) || std::ranges::count(playedElsewhere, event.key()))
        << event["活动名称|name"];
}

INSTANTIATE_TEST_SUITE_P(Of, EveryEvent, testing::ValuesIn(events),
                         [](const auto& event) { return std::to_string(event.param.kind); });

}  // namespace
