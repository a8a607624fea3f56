// The stages of a sub-chapter: what each asks for and gives, and the rewards for the spirits that they earned.
#include <algorithm>

#include "base/function_gate.h"
#include "base/roles.h"
#include "base/screen.h"
#include "screens/dungeons.h"
#include "screens/kit/slots.h"
#include "screens/dungeons/stage_drops.h"
#include "state/dungeons.h"

namespace {

constexpr const char* difficultyNames[] = {"普通", "困难", "噩梦"};
constexpr int mostSweeps = 10;

struct Stage {
  int id, number;
  bool unlocked, chosen;
};

class StageRow : public Row<Stage> {
 public:
  explicit StageRow(std::function<void(int number)> choose) : Row("副本关卡行") {
    onTap("choose", [this, choose = std::move(choose)] { choose(entry().number); });
  }
  void draw(const Stage& stage) override {
    const TableRow row = mydb_pinsinfo_tbl[stage.id];
    widget<Image>("choose")->wear(stage.chosen ? "row.on" : "row.off");
    write("name", markup(22, stage.unlocked ? COLOR_RICH::White : COLOR_RICH::Gray,
                    std::to_string(stage.number) + ". " + row["副本名称"]));
    const int cleared = InstanceInfo->clearedDifficulty(stage.id);
    for (int i = 0; i < 3; ++i) {
      showIf(stage.unlocked && i <= row["最大难度"], nth("star", i));
      widget(nth("star", i))->setLook(i <= cleared ? Look::plain : Look::grey);
    }
    showIf(!stage.unlocked, "lock");
  }
};

class SubFB : public Page {
 public:
  SubFB(int main, int subIndex, int wanted)
      : Page("副本关卡"), main(main), subIndex(subIndex), subId(Instances::SubIDList(main, storyLine)[subIndex - 1]) {
    onTap("close", Sound::close, [this] {
      close();
      PushUI(UI_MainFB(this->main));
    });
    onTap("challenge", [this] { challenge(); });
    onTap("sweep", [this] { sweepStage(stageId(), difficulty, sweeps()); });
    onTap("elite", [this] { PushUI(UI_EliteFB(this->main)); });
    for (int i = 0; i < 3; ++i) {
      onTap(nth("difficulty", i), [this, i] {
        if (!InstanceInfo->getbOpenStage(this->main, storyLine, this->subIndex, chosen, i, true)) return;
        difficulty = i;
        update();
      });
      onTap(nth("chest", i), [this, i] {
        const TableRow reward = Instances::spiritRewards(subId)[i];
        PushUI(UI_FB_LingQiReward(subId, i + 1, earned(), reward["所需灵气"]));
      });
    }
    write("title", Instances::getData_pinsinfo(main, storyLine, subIndex, 1, "子章节名称"));
    listen(stagesChanged, [this] { update(); });
    listen(heroChanged, [this] { update(); });
    choose(wanted ? wanted : firstToClear());
  }

  void update() override {
    showIf(InstanceInfo->getbOpenStage(main, eliteLine, 1, 1, 0), "elite");
    std::vector<Stage> stages;
    for (const int id : Instances::stages(main, storyLine, subId)) {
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

  int firstToClear() const {
    const std::vector<int> stages = Instances::stages(main, storyLine, subId);
    for (std::size_t i = 0; i < stages.size(); ++i)
      if (InstanceInfo->clearedDifficulty(stages[i]) < 0) return static_cast<int>(i) + 1;
    return 1;
  }

  // On the next difficulty to clear.
  void choose(int number) {
    if (!InstanceInfo->getbOpenStage(main, storyLine, subIndex, number, 0, true) && chosen) return;
    chosen = number;
    const int most = mydb_pinsinfo_tbl[stageId()]["最大难度"];
    difficulty = std::min(InstanceInfo->clearedDifficulty(stageId()) + 1, most);
    update();
  }

  void showStage() {
    using namespace COLOR_RICH;
    const TableRow row = mydb_pinsinfo_tbl[stageId()];
    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    write("name", row["副本名称"]);
    write("conditions", StringReplace(row["显示内容"], "|", "\n"));
    for (int i = 0; i < 3; ++i) {
      const bool offered = InstanceInfo->getbOpenStage(main, storyLine, subIndex, chosen, i);
      showIf(i <= row["最大难度"], nth("difficulty", i));
      widget<Image>(nth("difficulty", i))->wear(i == difficulty ? "tab.on" : "tab.off");
      write(nth("caption", i), markup(22, i == difficulty ? Yellow : offered ? White : Gray, difficultyNames[i]));
    }
    const auto amount = [](Cell cell) { return returnNumerStr(cell.number()); };
    write("gains", "金币+" + amount(row["金币"]) + "    经验+" +
                     amount(exp_table_index(hero->dwLevel, hero->job)["剧情副本经验"]) + "    魂魄+" +
                     amount(row["魂魄"]));
    g_InitItemCell(*this, {.slots = inRow("drop", 7), .scale = 0.8f}, stageDrops(stageId()));

    const int cost = row["消耗体力"];
    const bool able = hero->nBodyNum >= cost;
    write("stamina", markup(20, White, "消耗体力：") + markup(20, able ? Green : Red, cost) +
                       markup(20, White, "（现有" + std::to_string(hero->nBodyNum) + "）"));
    grey("challenge", !able);
    showIf(InstanceInfo->clearedDifficulty(stageId()) >= difficulty, "sweep");
    write("sweep text", able ? "扫荡" + std::to_string(sweeps()) + "次" : "扫荡");
    grey("sweep", !able);
  }

  void showSpirits() {
    const int held = earned(), possible = Instances::possibleSpirits(main, storyLine, subId);
    write("spirits", "灵气 " + std::to_string(held) + "/" + std::to_string(possible));
    const Ref<Image> bar = widget<Image>("progress fill");
    bar->showLeft(bar->size().width * static_cast<float>(held) / static_cast<float>(std::max(possible, 1)));
    const std::vector<TableRow> rewards = Instances::spiritRewards(subId);
    for (int i = 0; i < 3; ++i) {
      const bool exists = i < static_cast<int>(rewards.size());
      showIf(exists, nth("chest", i));
      if (!exists) continue;
      const int needed = rewards[i]["所需灵气"];
      const bool claimed = InstanceInfo->getLingqiPrizeByID(subId, i + 1);
      widget(nth("chest", i))->setLook(claimed ? Look::grey : Look::plain);
      showIf(!claimed && held >= needed, nth("ready", i));
      write(nth("wanted", i), claimed ? "已领取" : std::to_string(needed));
    }
  }

  void challenge() {
    if (!InstanceInfo->getbOpenStage(main, storyLine, subIndex, chosen, difficulty, true)) return;
    SendMsg_2_91(stageId(), difficulty);
    close();
  }

  // As many as he has the stamina for.
  int sweeps() const {
    const int cost = mydb_pinsinfo_tbl[stageId()]["消耗体力"];
    return cost > 0 ? std::min(PlayerPool.getHero()->nBodyNum / cost, mostSweeps) : mostSweeps;
  }

  const int main, subIndex, subId;
  int chosen = 0, difficulty = 0;
};

Slot<SubFB> page{[] { return UI_SubFB(1, 2); }};

}  // namespace

NodeRef UI_SubFB(int main, int subIndex, int stage) {
  const int subs = static_cast<int>(Instances::SubIDList(main, storyLine).size());
  return subIndex >= 1 && subIndex <= subs ? page.open(main, subIndex, stage) : NodeRef();
}
