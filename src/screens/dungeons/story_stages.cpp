// The stages of a sub-chapter, with their conditions and drops, and the rewards for the spirits that the hero has collected
// there.
#include <algorithm>

#include "base/screen.h"
#include "engine/change.h"
#include "engine/flow.h"
#include "screens/dungeons.h"
#include "screens/dungeons/stage_drops.h"
#include "screens/kit/part.h"
#include "screens/kit/slots.h"
#include "screens/world.h"
#include "state/dungeons.h"
#include "world/roles.h"

namespace {

// Runs the page of one sub-chapter: a tap on a stage row or a difficulty tab changes the
// selection, and the details shown are then worked out from it again. The selection is a stage
// number, counted from 1, and a difficulty, counted from 0. Progress, stamina and claimed rewards
// are read from the shared game state at each drawing, and events about stages or the hero lead to
// the same update. The constructor must build the tabs and chests before it makes the first
// selection, because that selection already draws them.
constexpr int mostSweeps = 10;

// An operator's table may have more difficulties than there are names.
std::string difficultyName(int difficulty) {
  constexpr const char* names[] = {"普通", "困难", "噩梦"};
  // Difficulty 2 still has a name, while 3 becomes "难度4", because the number shown counts from 1.
  return difficulty < std::ssize(names) ? names[difficulty] : "难度" + std::to_string(difficulty + 1);
}
// The table holds the highest difficulty as an index from 0, so a 2 there means three
// difficulties.
int difficultiesOf(int stage) { return mydb_pinsinfo_tbl[stage]["最大难度"] + 1; }

// Adds `count` parts of one layout to a row. If they need more room than the row has, they are placed closer together.
using Parts = std::vector<std::unique_ptr<Widgets>>;
Parts partsIn(Ref<Flow> row, const char* layout, int count) {
  Parts parts;
  float width = 0;
  for (int i = 0; i < count; ++i) {
    // Each Widgets is allocated on its own, so references to it stay valid when the vector grows.
    addPart(row, *parts.emplace_back(std::make_unique<Widgets>(layout)));
    width += parts.back()->root().size().width;
  }
  // In a row 500 wide, four parts of 110 take 440, so the gap may be at most 60 / 3 = 20; a gap
  // that is already smaller stays. With one part there is no gap to set, and the divisor would be
  // zero.
  if (count > 1) row->gap = std::min(row->gap, (row->size().width - width) / static_cast<float>(count - 1));
  return parts;
}

struct Stage {
  int id, number;
  bool unlocked, chosen;
};

class StageRow : public Row<Stage> {
 public:
  explicit StageRow(std::function<void(int number)> choose) : Row("副本关卡行") {
    // The number is read from entry() at the time of the tap, so the handler can be set before the
    // row has a stage.
    onTap("choose", [this, choose = std::move(choose)] { choose(entry().number); });
  }
  void draw(const Stage& stage) override {
    const TableRow row = mydb_pinsinfo_tbl[stage.id];
    widget<Image>("choose")->wear(stage.chosen ? "row.on" : "row.off");
    write("name", markup(22, stage.unlocked ? COLOR_RICH::White : COLOR_RICH::Gray,
                         std::to_string(stage.number) + ". " + row["副本名称"]));
    const NodeRef stars = widget("stars");
    // A row can be drawn more than once, and without this the stars would add up.
    stars->removeChildren();
    for (int i = 0; stage.unlocked && i < difficultiesOf(stage.id); ++i) {
      Image& star = stars->addNew<Image>();
      star.wear("icon.star");
      star.setSize({28, 28});
      // With three difficulties and a cleared difficulty of 0, one star is plain and two are grey;
      // a negative value, for a stage not yet cleared, leaves all of them grey.
      star.setLook(i <= InstanceInfo->clearedDifficulty(stage.id) ? Look::plain : Look::grey);
    }
    showIf(!stage.unlocked, "lock");
  }
};

class SubFB : public Page {
 public:
  // subIndex counts from 1 and must lie within SubIDList, which is read here at subIndex - 1.
  // UI_SubFB checks the range before it opens the page.
  SubFB(int main, int subIndex, int wanted)
      : Page("副本关卡"), main(main), subIndex(subIndex), subId(Instances::SubIDList(main, storyLine)[subIndex - 1]) {
    onTap("close", Sound::close, [this] {
      close();
      PushUI(UI_MainFB(this->main));
    });
    onTap("challenge", [this] { challenge(); });
    onTap("sweep", [this] { sweepStage(stageId(), difficulty, sweeps()); });
    onTap("elite", [this] { PushUI(UI_EliteFB(this->main)); });
    // From one stage to the next, the hero may stay on the same map, where this page and those below it would cover the fight.
    listen(inStage, [wasInside = InstanceInfo->current.has_value()](bool inside) mutable {
      if (changeTo(wasInside, inside) && inside) showWorld();
    });
    int most = 0;
    // The tabs are made once, enough for the stage with the most difficulties; showStage() hides
    // those that the selected stage doesn't have.
    for (const int stage : Instances::stages(main, storyLine, subId)) most = std::max(most, difficultiesOf(stage));
    difficulties = partsIn(widget<Flow>("difficulties"), "副本难度", most);
    for (int i = 0; i < most; ++i)
      difficulties[i]->onTap("difficulty", [this, i] {
        // A tap on a closed difficulty leaves the selection as it was.
        if (!InstanceInfo->getbOpenStage(this->main, storyLine, this->subIndex, chosen, i, true)) return;
        difficulty = i;
        update();
      });
    const std::vector<TableRow> rewards = Instances::spiritRewards(subId);
    chests = partsIn(widget<Flow>("chests"), "副本灵气宝箱", static_cast<int>(rewards.size()));
    for (int i = 0; i < std::ssize(rewards); ++i)
      chests[i]->onTap("chest", [this, i, needed = int(rewards[i]["所需灵气"])] {
        // Rewards are numbered from 1, hence i + 1. The spirits earned are counted at the time of
        // the tap, as they can grow while the page is open.
        PushUI(UI_FB_LingQiReward(subId, i + 1, earned(), needed));
      });
    write("title", Instances::getData_pinsinfo(main, storyLine, subIndex, 1, "子章节名称"));
    listen(stagesChanged, [this] { update(); });
    listen(heroChanged, [this] { update(); });
    // A wanted stage of 0 stands for no wish, and the page then picks one itself.
    choose(wanted ? wanted : firstToClear());
  }

  void update() override {
    showIf(InstanceInfo->getbOpenStage(main, eliteLine, 1, 1, 0), "elite");
    std::vector<Stage> stages;
    for (const int id : Instances::stages(main, storyLine, subId)) {
      // A stage's number is its place in this list, from 1. choose() and getbOpenStage() take that
      // number, not the id.
      const int number = static_cast<int>(stages.size()) + 1;
      stages.push_back({id, number, InstanceInfo->getbOpenStage(main, storyLine, subIndex, number, 0), number == chosen});
    }
    list("stages").renew<StageRow>(stages, {.gap = 8}, std::function([this](int number) { choose(number); }));
    showStage();
    showSpirits();
  }

 private:
  int stageId() const { return Instances::getOnlyIndex(main, storyLine, subIndex, chosen); }
  int earned() const { return InstanceInfo->getLiqingNumByID(main, storyLine, subId); }

  // Cleared difficulties of 2, 0 and -1 give stage 3. If every stage has been cleared at some
  // difficulty, the result is 1.
  int firstToClear() const {
    const std::vector<int> stages = Instances::stages(main, storyLine, subId);
    for (std::size_t i = 0; i < stages.size(); ++i)
      if (InstanceInfo->clearedDifficulty(stages[i]) < 0) return static_cast<int>(i) + 1;
    return 1;
  }

  // Selects a stage, and its next difficulty to clear.
  void choose(int number) {
    // While chosen is still 0, even a closed stage is accepted, because the page needs some stage
    // to show. After that, a closed stage changes nothing.
    if (!InstanceInfo->getbOpenStage(main, storyLine, subIndex, number, 0, true) && chosen) return;
    chosen = number;
    // With three difficulties, a cleared 0 selects 1, and a cleared 2 stays at 2 because there is
    // no harder one. A stage not yet cleared has -1 and starts at 0.
    difficulty = std::min(InstanceInfo->clearedDifficulty(stageId()) + 1, difficultiesOf(stageId()) - 1);
    update();
  }

  void showStage() {
    using namespace COLOR_RICH;
    const TableRow row = mydb_pinsinfo_tbl[stageId()];
    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    write("name", row["副本名称"]);
    write("conditions", StringReplace(row["显示内容"], "|", "\n"));
    for (int i = 0; i < std::ssize(difficulties); ++i) {
      const Widgets& tab = *difficulties[i];
      // Whether the difficulty is open affects only the caption's colour, and the selected tab is
      // yellow either way.
      const bool offered = InstanceInfo->getbOpenStage(main, storyLine, subIndex, chosen, i);
      tab.root().setVisible(i < difficultiesOf(stageId()));
      tab.widget<Image>("difficulty")->wear(i == difficulty ? "tab.on" : "tab.off");
      tab.write("caption", markup(22, i == difficulty ? Yellow : offered ? White : Gray, difficultyName(i)));
    }
    const auto amount = [](Cell cell) { return returnNumerStr(cell.number()); };
    write("gains", "金币+" + amount(row["金币"]) + "    经验+" +
                       amount(exp_table_index(hero->dwLevel, hero->job)["剧情副本经验"]) + "    魂魄+" + amount(row["魂魄"]));
    g_InitItemCell(*this, {.slots = inRow("drop", 7), .scale = 0.8f}, stageDrops(stageId()));

    const int cost = row["消耗体力"];
    const bool able = hero->nBodyNum >= cost;
    write("stamina", markup(20, White, "消耗体力：") + markup(20, able ? Green : Red, cost) +
                         markup(20, White, "（现有" + std::to_string(hero->nBodyNum) + "）"));
    grey("challenge", !able);
    // Sweeping needs the selected difficulty itself to be cleared: if only 0 is cleared, the
    // button disappears when tab 1 is selected.
    showIf(InstanceInfo->clearedDifficulty(stageId()) >= difficulty, "sweep");
    write("sweep text", able ? "扫荡" + std::to_string(sweeps()) + "次" : "扫荡");
    grey("sweep", !able);
  }

  void showSpirits() {
    const int held = earned(), possible = Instances::possibleSpirits(main, storyLine, subId);
    write("spirits", "灵气 " + std::to_string(held) + "/" + std::to_string(possible));
    const Ref<Image> bar = widget<Image>("progress fill");
    // With 30 of 120 spirits, a bar 400 wide shows 100. The lower limit of 1 avoids a division by
    // zero where a sub-chapter has no spirits.
    bar->showLeft(bar->size().width * static_cast<float>(held) / static_cast<float>(std::max(possible, 1)));
    const std::vector<TableRow> rewards = Instances::spiritRewards(subId);
    for (int i = 0; i < std::ssize(chests); ++i) {
      // The chests were made from the rewards of the same subId, so one index fits both lists.
      const int needed = rewards[i]["所需灵气"];
      const bool claimed = InstanceInfo->getLingqiPrizeByID(subId, i + 1);
      chests[i]->widget("chest")->setLook(claimed ? Look::grey : Look::plain);
      chests[i]->showIf(!claimed && held >= needed, "ready");
      chests[i]->write("wanted", claimed ? "已领取" : std::to_string(needed));
    }
  }

  void challenge() {
    // choose() tests only difficulty 0 of a stage but may select a higher one, so the selected
    // pair is tested here before the request is sent.
    if (!InstanceInfo->getbOpenStage(main, storyLine, subIndex, chosen, difficulty, true)) return;
    SendMsg_2_91(stageId(), difficulty);
  }

  // Returns how many sweeps the hero's stamina allows.
  int sweeps() const {
    const int cost = mydb_pinsinfo_tbl[stageId()]["消耗体力"];
    // A stamina of 25 at a cost of 6 gives 4 sweeps, and 100 gives 16, cut to the limit of 10. A
    // stage without a cost gets the limit directly, which also avoids dividing by zero.
    return cost > 0 ? std::min(PlayerPool.getHero()->nBodyNum / cost, mostSweeps) : mostSweeps;
  }

  const int main, subIndex, subId;
  Parts difficulties, chests;
  // A chosen of 0 means that nothing has been selected yet, which lasts only until the constructor
  // calls choose().
  int chosen = 0, difficulty = 0;
};

Slot<SubFB> page{[] { return UI_SubFB(1, 2); }};

}  // namespace

// An index outside the chapter's list gives an empty NodeRef instead of a page.
NodeRef UI_SubFB(int main, int subIndex, int stage) {
  const int subs = static_cast<int>(Instances::SubIDList(main, storyLine).size());
  return subIndex >= 1 && subIndex <= subs ? page.open(main, subIndex, stage) : NodeRef();
}
