// The map of the story: its main chapters as tabs, and the sub-chapters of the chosen one.
#include <algorithm>

#include "base/effects.h"
#include "base/levels.h"
#include "base/screen.h"
#include "engine/log.h"
#include "screens/dungeons.h"
#include "state/dungeons.h"
#include "state/function_gate.h"
#include "state/quests.h"
#include "world/roles.h"

namespace {

constexpr int mostTabs = 4, mostSubChapters = 10, perLine = 5;

std::string picturePath(Cell name, const char* type) { return "res/UIEditor/Ostrel/FB/" + name + type; }

// Returns how many rewards for spirits can be claimed in a sub-chapter, which has up to three.
int claimableRewards(int subId, int spirits) {
  const std::vector<TableRow> rewards = Instances::spiritRewards(subId);
  int waiting = 0;
  // Places count from 1, as getLingqiPrizeByID expects, but the vector from 0. With thresholds of
  // 4, 8 and 12, 9 spirits reach two rewards; if the first is already claimed, the result is 1.
  for (int place = 1; place <= std::min<int>(3, rewards.size()); ++place)
    waiting += rewards[place - 1]["所需灵气"] <= spirits && !InstanceInfo->getLingqiPrizeByID(subId, place);
  return waiting;
}

// One cell of the page. The index is the position in the main chapter, counted from 1, while the
// id is the table's own number; don't swap them, as lookups here take one or the other.
struct SubChapter {
  int main, index, id;
  bool unlocked, marked = false;
};

class SubChapterCell : public Row<SubChapter> {
 public:
  explicit SubChapterCell(std::function<void(int index)> open) : Row("副本1章节") {
    onTap("open", [this, open = std::move(open)] { open(entry().index); });
  }

  void draw(const SubChapter& chapter) override {
    using namespace COLOR_RICH;
    const auto [main, index, id, unlocked, marked] = chapter;
    const auto cell = [&](std::string_view column) { return Instances::getData_pinsinfo(main, storyLine, index, 1, column); };
    const int spirits = InstanceInfo->getLiqingNumByID(main, storyLine, id);
    const int possible = Instances::possibleSpirits(main, storyLine, id);
    // Three states follow from the spirits: 0 of 12 is grey, 5 of 12 is begun and coloured, and 12
    // of 12 is white with the sign for complete.
    const bool begun = spirits > 0 && spirits < possible;
    constexpr int known[] = {40970, 61823, 23305};  // tags of buttons that guides point at
    widget("open")->tag = index <= 3 ? known[index - 1] : -1;
    picture("icon", picturePath(cell("子章节图标"), ".png"));
    grey("open", !unlocked);
    write("name", markup(23, !unlocked ? Gray : begun ? Orange : Yellow, cell("子章节名称")));
    write("spirits", markup(20,
                            spirits >= possible ? White
                            : begun             ? Yellow
                                                : Gray,
                            std::to_string(spirits) + "/" + std::to_string(possible)));
    showIf(spirits >= possible, "complete");
    const int waiting = claimableRewards(id, spirits);
    showIf(waiting > 0, "dot");
    write("rewards", markup(20, PaleGold, waiting));

    constexpr int marker = 777;
    const NodeRef icon = widget("icon");
    // The old light goes before the test of marked, so that drawing the cell again neither stacks
    // a second light nor leaves one on a chapter that has lost its mark.
    if (const NodeRef before = icon->child(marker)) before->remove();
    if (!marked) return;
    const Held<Node> light = load_Ani2D("Effect_Action/45030", -1);
    light->tag = marker;
    icon->add(light).setPosition(icon->centre());
  }
};

// The chosen chapter drives the page: choose() sets it and redraws the tabs and the painting, and
// update() builds the cells from it. While it is 0 no chapter is open, and the page shows the
// level that the hero still needs.
class MainFB : public Page {
 public:
  MainFB(int first, std::optional<StageWanted> wanted) : Page("副本1"), wanted(wanted) {
    onTap("close", Sound::close, [this] { close(); });
    for (int i = 0; i < mostTabs; ++i) {
      // Tabs count from 0 and chapters from 1, hence i + 1. Tabs beyond the number of main
      // chapters are hidden.
      onTap(nth("chapter", i), [this, i] { choose(i + 1, true); });
      showIf(i < Instances::mainChapters(), nth("chapter", i));
    }
    listen(stagesChanged, [this] { update(); });
    // A hero who was too weak when the page opened may have gained levels since, so the opening is
    // tried again until a chapter could be chosen.
    listen(heroChanged, [this, first] {
      if (!chosen) begin(first);
    });
    begin(first);
  }

  void update() override {
    if (!chosen) return;
    const std::vector<int>& ids = Instances::SubIDList(chosen, storyLine);
    std::vector<SubChapter> chapters;
    int unlocked = 0;
    for (int i = 1; i <= std::min<int>(ids.size(), mostSubChapters); ++i) {
      const auto conditions = InstanceInfo->getConditionOpenStage(chosen, storyLine, i, 1);
      chapters.push_back({chosen, i, ids[i - 1], conditions[0] && conditions[1]});
      unlocked += chapters.back().unlocked;
    }
    // The mark is an index from 1, and 0 means none. The upper bound matters too, since only the
    // first ten sub-chapters get a cell.
    if (const int marked = markedChapter(unlocked); marked >= 1 && marked <= static_cast<int>(chapters.size()))
      chapters[marked - 1].marked = true;
    list("places").renew<SubChapterCell>(chapters, {.gap = 16, .perLine = std::min<int>(chapters.size(), perLine)},
                                         std::function([this](int index) { open(index); }));
    // A single line of chapters is centred on the painting.
    const NodeRef cells = widget("places");
    constexpr float lineHeight = 256;
    // Up to five chapters fit on one line, which is then set 128 below the centre, half its
    // height; with six or more there are two lines and no shift.
    const float lower = chapters.size() <= perLine ? lineHeight / 2 : 0;
    cells->setPosition(cells->position().x, cells->parent()->centre().y - lower);
  }

 private:
  // Opens the wanted chapter, or else the first one. If the hero's level is too low for both, the page says which level he needs.
  void begin(int wanted) {
    showTabs();
    // The test inside the loop keeps the first success, so chapter 1 is tried only if the wanted
    // one stays shut. Passing false keeps these attempts silent, unlike a tap on a tab.
    for (const int chapter : {wanted, 1})
      if (!chosen) choose(chapter, false);
    showIf(!chosen, "none yet");
    if (!chosen) write("none yet", "达到" + levelOfFirst() + "级后，可进入第一章");
  }

  static std::string levelOfFirst() {
    return ReincarnationInfo.getShowLv(Instances::getData_pinsinfo(1, storyLine, 1, 1, "挑战等级")).text;
  }

  void showTabs() const {
    for (int i = 0; i < mostTabs; ++i) {
      const bool on = i + 1 == chosen;
      widget<Image>(nth("chapter", i))->wear(on ? "tab.on" : "tab.off");
      write(nth("caption", i), markup(25, on ? COLOR_RICH::PaleGold : COLOR_RICH::White,
                                      Instances::getData_pinsinfo(i + 1, storyLine, 1, 1, "大章节名称")));
    }
  }

  void choose(int chapter, bool tells) {
    // A refused chapter leaves the old choice and its cells untouched, and a tap on the current
    // tab does nothing.
    if (chapter == chosen || !InstanceInfo->getbOpenStage(chapter, storyLine, 1, 1, 0, tells)) return;
    chosen = chapter;
    // Has to follow the assignment, because the tabs compare themselves with chosen.
    showTabs();
    picture("painting", picturePath(Instances::getData_pinsinfo(chosen, storyLine, 1, 1, "大章节底图"), ".jpg"));
    update();
  }

  // Returns the sub-chapter to mark: the one that a quest wants, or the one where the story continues; 0: none.
  int markedChapter(int unlocked) const {
    if (wanted) return wanted->main == chosen ? (unlocked > 0 ? unlocked : wanted->subIndex) : 0;
    const std::vector<int>& ids = Instances::SubIDList(chosen, storyLine);
    const int last = Instances::stages(chosen, storyLine, ids.back()).back();
    // If the last stage of the chapter is cleared, nothing is marked. Otherwise the number of
    // unlocked sub-chapters serves as the index: with four unlocked from the front, the fourth
    // gets the light.
    return InstanceInfo->clearedDifficulty(last) >= 0 ? 0 : unlocked;
  }

  void open(int index) {
    if (!InstanceInfo->getbOpenStage(chosen, storyLine, index, 1, 0, true)) return;
    // The stage that the quest asks for is passed on only when the player opens the very
    // sub-chapter it lies in; elsewhere 0 stands for no particular stage.
    const bool leadsThere = wanted && wanted->main == chosen && wanted->subIndex == index;
    PushUI(UI_SubFB(chosen, index, leadsThere ? wanted->stage : 0));
    close();
  }

  const std::optional<StageWanted> wanted;
  int chosen = 0;
};

Slot<MainFB> page{[] { return UI_MainFB(); }};

const Listening led = questLeadsToStage.listen([](int onlyId) {
  const TableRow stage = mydb_pinsinfo_tbl[onlyId];
  // A row that the table lacks tests as false. It must be caught here, as the next line reads the
  // main chapter from it.
  if (!stage) return debugLog("a quest asks for a stage that the table pinsinfo lacks: ", onlyId);
  PushUI(UI_MainFB({stage["大章节"], Instances::subIndexOf(onlyId), Instances::stageIndexOf(onlyId)}));
});

const FunctionOpener opener{features::storyDungeons, [] { return UI_MainFB(); }};

}  // namespace

NodeRef UI_MainFB(int mainChapter) { return page.open(mainChapter, std::nullopt); }
// The main chapter is passed twice: as the chapter to open first, and within the wish that later
// decides on the mark and the stage.
NodeRef UI_MainFB(const StageWanted& wanted) { return page.open(wanted.main, wanted); }
