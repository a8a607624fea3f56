/*
 * Lets the hero accept or complete a quest by talking to an NPC. A touch on an NPC passes
 * listensTo(), questOfNpc() finds the quest, and the slot opens the dialog for it. The quest's
 * state at that moment decides the text, the captions and the action. When the player answers or
 * the countdown ends, the base class closes the dialog and calls act(), which sends the action.
 */
#include "base/screen.h"
#include "engine/log.h"
#include "screens/quests/npc_talk.h"
#include "screens/quests/quest_texts.h"
#include "state/quests.h"
#include "world/roles.h"

namespace {

class MissionNPC : public NpcTalk {
 public:
  MissionNPC(int questId, const Role& npc) : NpcTalk(npc), quest(questId) {
    const TableRow row = mydb_questinfo_tbl[quest];
    const int state = stateOf();
    // A quest in progress can be completed here only if talking is its target. For any other
    // target, action stays empty: the dialog just shows its text, and act() sends nothing.
    const bool talks = state == QUESTDOING && questTargetType(quest) == talkToNpc;
    if (state == QUESTNEW) action = QT_GET;
    if (state == QUESTCOMPLETED || talks) action = QT_FINISH;
    const Cell last =
        action == QT_FINISH ? row["结束npc描述|szEndNpccontent"] : Cell();  // not every quest has a text for its end
    say({.npcId = npc.crettypeid,
         .words = last ? last : row["开始npc描述|szBeginNpccontent"],
         .caption = action == QT_GET ? "接受任务"
                    : action         ? "完成任务"
                                     : "知道了",
         .afterSeconds = action == QT_GET          ? "秒后,自动接受任务"
                         : state == QUESTCOMPLETED ? "秒后,自动完成任务"
                                                   : "秒后,关闭面板"});
    showQuestRewards(*this, quest, 0.75f);
    listen(missionsChanged, [this, state] {  // the late answer to the last request may change the quest
      // The action was chosen for the state at opening, so the dialog must not outlive that state.
      if (stateOf() != state) close();
    });
  }

 private:
  int stateOf() const {
    const QuestRecord* record = MissionInfo->GetDataByMissionID(quest);
    // 0 stands for a quest that has no record.
    return record ? record->nActionType : 0;
  }

  void act() override {
    if (action) sendMsg_9_5(quest, *action, npc);
    else debugLog("nothing to do for quest ", quest);
  }

  const int quest;
  std::optional<QUESTOPERTA> action;
};

Slot<MissionNPC> dialog{[]() -> NodeRef {
  // Takes the first NPC in view who has a quest for the hero; without one, nothing opens.
  for (const auto& [id, role] : PlayerPool.playerList)
    if (const QuestRecord* quest = questOfNpc(role->crettypeid)) return dialog.open(quest->nID, *role);
  return {};
}};

const Listening talks = npcTouched.listen([](const RoleRef<Role>& npc) {
  if (!listensTo(*npc)) return;
  if (const QuestRecord* quest = questOfNpc(npc->crettypeid)) PushUI(dialog.open(quest->nID, *npc));
});

}  // namespace

NodeRef talkOfQuestUnderWay(const Role& npc) {
  // If several quests in progress end with this NPC, the first in the list wins.
  for (const QuestRecord& quest : MissionInfo->quests)
    if (quest.nActionType == QUESTDOING && mydb_questinfo_tbl[quest.nID]["结束npc|szEndNpcList"] == npc.crettypeid)
      return dialog.open(quest.nID, npc);
  return {};
}
