// The life of a hero, who begins at level 1 and does what the client leads him to.
#include "base/covered.h"
#include "base/tables.h"
#include "beginner.h"
#include "practice/belongings.h"
#include "practice/quest_targets.h"
#include "state/at_hand.h"
#include "state/dungeons.h"
#include "state/fighting.h"
#include "state/function_gate.h"
#include "state/growing.h"
#include "state/quests.h"
#include "world/roles.h"

namespace {

int levelOf(int quest) { return mydb_questinfo_tbl[quest]["任务所需等级|dwLvNeed"]; }
bool isMainQuest(int quest) { return questType(quest) == QuestType_MAINLINE; }

// It is divided into spans that run as separate tests. Each begins where the one before ends.
struct Span {
  int from, to;  // levels; 0: up to the last feature
};
// Each span begins one level after the end of the one before, so no level is left out.
constexpr Span spans[] = {{1, 19}, {20, 33}, {34, 43}, {44, 56}, {57, 69}, {70, 79}, {80, 85}, {86, 91}, {92, 0}};

// For quests of the kind reachLevel, the target is a feature and not a monster. The highest level
// at which one of these features opens is where the last span ends.
int levelOfLastFeature() {
  int last = 0;
  for (const auto& [quest, function, count] : questTargets)
    if (questTargetType(quest) == reachLevel) last = std::max(last, FunctionOpen.GetFunctionOpenLevel(FunctionId{function}));
  return last;
}

class Life : public BeginnersClient, public testing::WithParamInterface<std::tuple<int, Span>> {
 protected:
  // The listener is added last, so that only kills within the span itself are sped up.
  Life() {
    begin(std::get<0>(GetParam()));
    if (span().from > 1) comeBackAt(span().from);
    hunts = player->slays.listen([](int) { goesFaster(); });
  }
  static Span span() { return std::get<1>(GetParam()); }

  // A main quest counts only if it stands first in the list. The pointer leads into that list, so
  // callers ask again after each frame instead of keeping it.
  static const QuestRecord* quest() {
    const std::vector<QuestRecord>& quests = MissionInfo->quests;
    return quests.empty() || !isMainQuest(quests.front().nID) ? nullptr : &quests.front();
  }

  // Speeds up hunting: each kill brings a level, or counts for all monsters of the quest but one.
  static void goesFaster() {
    // Fights in instances keep their normal pace, as do kills while no main quest is under way.
    if (player->instance || !quest() || quest()->nActionType != QUESTDOING) return;
    PracticeCharacter& character = player->character;
    // One point of experience or one monster is left over, so that the ordinary rules take the
    // last step: of 10 wanted monsters, 9 are credited. Taking the maximum keeps progress that is
    // already greater.
    if (questTargetType(quest()->nID) == reachLevel)
      character.experience = std::max(character.experience, experienceWanted(character) - 1);
    for (const auto& [id, monster, count] : questTargets)
      if (id == quest()->nID) character.hunted[id] = std::max(character.hunted[id], count - 1);
  }

  static void wearWhatIsBetter() {
    for (int position = EQUIP_POS_WEAPON; position <= EQUIP_POS_SHOES; ++position) {
      const std::optional<ItemRecord> best = EquipInfo.chooseBestEquip(EquipInfo.getCouldWearEquip(position));
      const std::optional<ItemRecord> worn = EquipInfo.getWearedEquipByPos(position);
      // An empty place takes whatever is best; otherwise only a higher attack counts, so that
      // equal items aren't swapped again and again.
      if (best && (!worn || EquipInfo.getEquipAttack(*best) > EquipInfo.getEquipAttack(*worn))) wearBest(position);
    }
  }
  // Taps what the client leaves to the player.
  void tapWhereHeIsAsked() {
    // Taps at most one thing per call; the test calls again after another second of play.
    if (!MissionInfo->goesOnByItself && !isWorldCovered()) return tap(Tag("automatic"));
    if (isOpen("SubFB")) return tap(Tag("challenge"));
    if (isOpen("MainFB")) return tap(mydb_pinsinfo_tbl[MissionInfo->stageOnHisWay()]["子章节名称"]);
  }

  static void checkWhereHeIs() {
    constexpr int tolerance = 3, firstMonsters = 8;  // there are no monsters of every level
    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    ASSERT_TRUE(hero->alive()) << "slain";
    const RoleRef<Role> foe = presentFoe();
    if (!player->instance && foe && foe->pType == Role::monster) {
      // A hero of level 2 may meet a monster of level 8, as max(2 + 3, 8) = 8; at level 20 the
      // limit is 23.
      ASSERT_LE(foe->dwLevel, std::max(hero->dwLevel + tolerance, firstMonsters)) << foe->fullname;
    }
    ASSERT_TRUE(!player->instance || isOpen("FB_Success") || MissionInfo->stageOnHisWay()) << "nobody has asked for this fight";
  }

  // These values change while the hero makes progress.
  static auto progress() {
    // Without a main quest, its values are 0 and QUESTFINISH, so losing the last one counts as a
    // change too.
    const QuestRecord* now = quest();
    return std::tuple(PlayerPool.getHero()->dwLevel, now ? now->nID : 0, now ? now->nActionType : QUESTFINISH,
                      player->character.stages.size());
  }

  Listening hunts;
};

TEST_P(Life, LeadsFromFeatureToFeature) {
  constexpr double longest = 400;  // seconds for the next step of a quest
  FunctionId opened = features::none;
  // Only notes the feature while frames pass; the loop below examines it after them.
  const Listening advances = questAdvanced.listen([&](int quest, QUESTSTATUS status) {
    const QuestRecord* record = MissionInfo->GetDataByMissionID(quest);
    if (status == QUESTFINISH && questTargetType(quest) == reachLevel && !record->Data.empty())
      opened = FunctionId{record->Data.front().nTarID};
  });

  const int last = span().to ? span().to : levelOfLastFeature();
  double since = runTime();
  auto before = progress();
  // Ends when there is no main quest or it needs a higher level: in the span from 20 to 33, a
  // quest for level 34 stops the loop.
  while (quest() && levelOf(quest()->nID) <= last) {
    for (int tenths = 0; tenths < 10; ++tenths) passFrame(0.1f);
    SCOPED_TRACE("quest " + std::to_string(quest() ? quest()->nID : 0) + ", level " +
                 std::to_string(PlayerPool.getHero()->dwLevel) + ", " + Map_GetNowMapData().MapName);
    checkWhereHeIs();
    // The assertions in checkWhereHeIs only leave that function, so the test has to stop here
    // itself.
    if (HasFatalFailure()) return;
    if (const FunctionId function = std::exchange(opened, features::none)) {
      EXPECT_TRUE(FunctionOpen.GetbOpenByFunctionId(function)) << function;
      // A feature that has just opened must let the hero take a step at once, unless it lists no
      // costs.
      for (const Growing* feature : everyGrowing())
        EXPECT_TRUE(feature->rules.function != function || feature->costs().empty() || feature->canGrow()) << function;
    }
    wearWhatIsBetter();
    tapWhereHeIsAsked();
    // Any progress starts the 400 seconds anew, so the limit is for a single step and not for the
    // whole span.
    if (const auto now = progress(); changeTo(before, now)) since = runTime();
    ASSERT_LT(runTime() - since, longest) << "he doesn't get on";
  }
}
// Gives names such as Class0FromLevel20, which are unique because no two spans begin at the same
// level.
std::string nameOf(const testing::TestParamInfo<std::tuple<int, Span>>& life) {
  return "Class" + std::to_string(std::get<0>(life.param)) + "FromLevel" + std::to_string(std::get<1>(life.param).from);
}
INSTANTIATE_TEST_SUITE_P(, Life, testing::Combine(testing::Range(0, 3), testing::ValuesIn(spans)), nameOf);

}  // namespace
