/*
 * Shows the hero's quests in a list, filtered by two pairs of tabs, with the details of the chosen
 * one beside it. Taps on tabs go through choose(), taps on rows through select(), and both end in
 * update(), as does each change of the quests. update() filters, corrects the choice, renews the
 * rows and then fills in the details. Rows keep no choice of their own but ask the page while they
 * draw, so the choice must be settled before the list is renewed.
 */
#include <algorithm>

#include "base/screen.h"
#include "screens/quests.h"
#include "screens/quests/quest_texts.h"
#include "state/quests.h"

namespace {

// The positions are the values of state and kind: 0 is taken or main line, 1 is available or
// branch line. The filter in update() relies on the same order.
constexpr const char *states[] = {"已\n接", "可\n接"}, *kinds[] = {"主线任务", "支线任务"};

class MissionMain;

class QuestRow : public Row<QuestRecord> {
 public:
  explicit QuestRow(MissionMain* log);
  void draw(const QuestRecord& quest) override;

 private:
  MissionMain* const log;
};

class MissionMain : public Page {
 public:
  MissionMain() : Page("任务1") {
    onTap("close", Sound::close, [this] { close(); });
    onTap("mask", [this] { close(); });
    for (int i = 0; i < 2; ++i) {
      // Only i is copied. kind here, and state in the next line, are read when the player taps, so
      // a tap on one pair of tabs keeps the present choice of the other.
      onTap(nth("state", i), [this, i] { choose(i, kind); });
      onTap(nth("kind", i), [this, i] { choose(state, i); });
    }
    listen(missionsChanged, [this] { update(); });
    choose(0, 0);
  }

  void update() override {
    std::vector<QuestRecord> shown;
    for (const QuestRecord& quest : MissionInfo->GetAllMissionData()) {
      // A completed quest still counts as taken, because its reward has yet to be fetched from the
      // NPC.
      const bool taken = quest.nActionType == QUESTDOING || quest.nActionType == QUESTCOMPLETED;
      if (questType(quest.nID) == (kind == 0 ? QuestType_MAINLINE : QuestType_BRANCHLINE) &&
          (state == 0 ? taken : quest.nActionType == QUESTNEW))
        shown.push_back(quest);
    }
    // Keeps the choice while that quest is still listed. If 12 was chosen and only 15 and 18 are
    // left, 15 is chosen; an empty list gives 0.
    if (std::none_of(shown.begin(), shown.end(), [this](const auto& quest) { return quest.nID == chosen; }))
      chosen = shown.empty() ? 0 : shown.front().nID;
    showIf(shown.empty(), "nothing");
    write("nothing", state == 0 ? "还没有接受这样的任务" : "暂无可接的任务");
    list("quests").renew<QuestRow>(shown, {.gap = 8}, this);
    describe();
  }

  void select(int questId) {
    chosen = questId;
    update();
  }
  bool isChosen(int questId) const { return questId == chosen; }

 private:
  void choose(int newState, int newKind) {
    state = newState;
    kind = newKind;
    // No quest is chosen for the new tab yet, so update() picks the first one listed.
    chosen = 0;
    for (int i = 0; i < 2; ++i) {
      const auto colour = [i](int current) { return i == current ? COLOR_RICH::PaleGold : COLOR_RICH::White; };
      widget<Image>(nth("state", i))->wear(i == state ? "tab.side.on" : "tab.side.off");
      widget<Image>(nth("kind", i))->wear(i == kind ? "tab.on" : "tab.off");
      write(nth("state caption", i), markup(24, colour(state), states[i]));
      write(nth("kind caption", i), markup(24, colour(kind), kinds[i]));
    }
    list("quests")->toStart();
    update();
  }

  void describe() {
    const QuestRecord* quest = MissionInfo->GetDataByMissionID(chosen);
    showIf(quest, "details");
    // The chosen quest may have no record, as when the list is empty; the code below reads through
    // the pointer.
    if (!quest) return;
    const TableRow row = mydb_questinfo_tbl[chosen];
    list("description").write(row["任务描述|questcontent"]);
    write("target", target(*quest, row));
    showQuestRewards(*this, chosen, 0.675f);
  }

  // Tells the player what to do next: find the NPC who gives the quest, find the one who ends it,
  // or reach the target in between.
  static std::string target(const QuestRecord& quest, const TableRow& row) {
    const auto seek = [](Cell npc) {
      return markup(20, COLOR_RICH::White, "寻找") + markup(20, COLOR_RICH::Green, npcName(npc));
    };
    if (quest.nActionType == QUESTNEW) return seek(row["开始npc|szBeginNpcList"]);
    if (quest.nActionType == QUESTCOMPLETED) return seek(row["结束npc|szEndNpcList"]);
    if (quest.nActionType == QUESTFINISH) return "";
    const int type = questTargetType(quest.nID);
    // Both ends of the range count as monster quests. Other types show the fixed text from the
    // table, without progress.
    if (type < firstOfMonsters || type > lastOfMonsters) return markup(20, COLOR_RICH::White, row["任务目标|questtarget"]);
    std::string text;
    // Goes from the last target to the first. With 3 of 10 for the first and 0 of 5 for the
    // second, "(0/5)" stands above "(3/10)".
    for (auto wanted = quest.Data.rbegin(); wanted != quest.Data.rend(); ++wanted)
      text +=
          markup(20, COLOR_RICH::White, mydb_monster_tbl[wanted->nTarID]["MonsterName"]) +
          markup(20, COLOR_RICH::Red, "(" + std::to_string(wanted->nCurCount) + "/" + std::to_string(wanted->nTarCount) + ")\n");
    return text;
  }

  int state = 0, kind = 0, chosen = 0;
};

// Defined down here because the lambda calls select(), which needs the complete MissionMain. It
// writes this->log since a plain log would mean the constructor's parameter, which isn't captured.
QuestRow::QuestRow(MissionMain* log) : Row("任务1.5"), log(log) {
  onTap("row", [this] { this->log->select(entry().nID); });
}

void QuestRow::draw(const QuestRecord& quest) {
  const bool main = questType(quest.nID) == QuestType_MAINLINE;
  std::string text = markup(20, main ? COLOR_RICH::Orange : COLOR_RICH::Blue, main ? "[主]" : "[引]") +
                     markup(20, COLOR_RICH::PaleGold, mydb_questinfo_tbl[quest.nID]["任务名称|questname"]);
  if (quest.nActionType == QUESTDOING) text += markup(20, COLOR_RICH::Red, "   (进行中)");
  if (quest.nActionType == QUESTCOMPLETED) text += markup(20, COLOR_RICH::Green, "   (已完成)");
  write("quest", text);
  widget<Image>("row")->wear(log->isChosen(quest.nID) ? "row.on" : "row.off");
}

Slot<MissionMain> page;

}  // namespace

NodeRef UI_MissionMain() { return page.open(); }
