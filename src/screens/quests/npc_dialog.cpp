#include "base/roles.h"
#include "base/screen.h"
#include "engine/log.h"
#include "screens/kit/covered.h"
#include "screens/quests/npc_talk.h"
#include "screens/quests/quest_texts.h"
#include "state/quests.h"

namespace {

class MissionNPC : public NpcTalk {
 public:
  MissionNPC(int questId, RoleRef<Role> npc) : quest(questId), npc(npc) {
    const QuestRecord* record = MissionInfo->GetDataByMissionID(quest);
    const TableRow row = mydb_questinfo_tbl[quest];
    const int state = record ? record->nActionType : 0;
    const bool talks = state == QUESTDOING && questTargetType(quest) == talkToNpc;
    if (state == QUESTNEW) action = QT_GET;
    if (state == QUESTCOMPLETED || talks) action = QT_FINISH;
    say({.npcId = npc->crettypeid,
         .words = row[state == QUESTCOMPLETED || talks ? "结束npc描述|szEndNpccontent" : "开始npc描述|szBeginNpccontent"],
         .caption = action == QT_GET ? "接受任务" : action ? "完成任务" : "知道了",
         .afterSeconds = action == QT_GET          ? "秒后,自动接受任务"
                         : state == QUESTCOMPLETED ? "秒后,自动完成任务"
                                                   : "秒后,关闭面板"});
    showQuestRewards(*this, npcSlots, quest);
  }

 private:
  void act() override {
    if (action && npc) sendMsg_9_5(quest, *action, *npc);
    else debugLog("nothing to do for quest ", quest);
  }

  const int quest;
  const RoleRef<Role> npc;
  std::optional<QUESTOPERTA> action;
};

Slot<MissionNPC> dialog{[]() -> NodeRef {
  for (const auto& [id, role] : PlayerPool.playerList)
    if (const QuestRecord* quest = questOfNpc(role->crettypeid)) return dialog.open(quest->nID, RoleRef<Role>(role));
  return {};
}};

// The hero talks to an NPC who has a quest for him, or waits for one.
// He may come to him by himself while the player reads a page; then the NPC waits until it is closed.
PerLogin<Timer> patience;
void talkTo(const RoleRef<Role>& npc) {
  const QuestRecord* quest = npc ? questOfNpc(npc->crettypeid) : nullptr;
  if (!quest || dialog) return;
  constexpr Rect itsPlace{0, 360, 520, 260};  // but for its lower end, where events are announced
  if (!isCovered(itsPlace)) return PushUI(dialog.open(quest->nID, npc));
  *patience = after(0.2, [npc] { talkTo(npc); });
}
const Listening talks = npcTouched.listen([](const RoleRef<Role>& npc) { talkTo(npc); });

}  // namespace
