// Quests are taken and handed in by talking to their NPCs.
#include "base/roles.h"
#include "base/screen.h"
#include "screens/dialogs.h"
#include "state/quests.h"

namespace {

const Listening talking = npcTouched.listen([](const RoleRef<Role>& npc) {
  const QuestRecord* quest = questOfNpc(npc->crettypeid);
  if (!quest) return;
  const bool isNew = quest->nActionType == QUESTNEW;
  const TableRow row = mydb_questinfo_tbl[quest->nID];
  const std::string words =
      markup(23, COLOR_RICH::Blue, plainText(npc->fullname) + "：\n") +
      markup(22, COLOR_RICH::White,
             row[isNew ? "开始npc描述|szBeginNpccontent" : "结束npc描述|szEndNpccontent"]);
  const auto act = [id = quest->nID, isNew, npc] { sendMsg_9_5(id, isNew ? QT_GET : QT_FINISH, *npc); };
  PushUI(
      UI_CommonTipBox(words, {.onOk = act, .cancelText = "稍后", .okText = isNew ? "接受任务" : "完成任务"}));
});

}  // namespace
