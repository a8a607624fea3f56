#include "base/roles.h"
#include "base/screen.h"
#include "engine/log.h"
#include "screens/kit/countdown.h"
#include "screens/quests/quest_texts.h"
#include "state/quests.h"

namespace {

constexpr int panel = 10580, mainButton = 21808, countdown = 14514;
constexpr int secondsToRead = 10;
constexpr float slide = 0.6f;

class MissionNPC : public Page {
 public:
  MissionNPC(int questId, RoleRef<Role> npc) : Page("任务3"), quest(questId), npc(npc) {
    const QuestRecord* record = MissionInfo->GetDataByMissionID(quest);
    const TableRow row = mydb_questinfo_tbl[quest];
    const int state = record ? record->nActionType : 0;
    const bool talks = state == QUESTDOING && questTargetType(quest) == talkToNpc;
    if (state == QUESTNEW) action = QT_GET;
    if (state == QUESTCOMPLETED || talks) action = QT_FINISH;

    write(62681, markup(24, COLOR_RICH::Blue, npcName(npc->crettypeid) + "："));
    write(62673, row[state == QUESTCOMPLETED || talks ? "结束npc描述|szEndNpccontent" : "开始npc描述|szBeginNpccontent"]);
    write(22761, action == QT_GET ? "接受任务" : action ? "完成任务" : "知道了");
    words = action == QT_GET ? "秒后,自动接受任务" : state == QUESTCOMPLETED ? "秒后,自动完成任务" : "秒后,关闭面板";
    showQuestRewards(*this, {6105, 43244, 24642, 6040, 47596}, quest);

    onTap(panel, [this] { act(); });
    onTap(mainButton, [this] { act(); });
    onTap(60933, [this] {
      widget(panel)->run(sequence({moveBy(slide, {-width(), 0}).ease(Ease::exponentialOut), call([this] { close(); })}));
    });
    widget(panel)->moveBy(-width(), 0);
    widget(panel)->run(moveBy(slide, {width(), 0}).ease(Ease::exponentialOut));
    ending = countDown(
        secondsToRead,
        [this](int left) { write(countdown, markup(20, COLOR_RICH::Red, left) + markup(20, COLOR_RICH::White, words)); },
        [this] { act(); });
  }

 private:
  float width() const { return widget(panel)->size().width; }

  void act() {
    if (action && npc) sendMsg_9_5(quest, *action, *npc);
    else debugLog("nothing to do for quest ", quest);
    close();
  }

  const int quest;
  const RoleRef<Role> npc;
  std::optional<QUESTOPERTA> action;
  std::string words;
  Timer ending;
};

Slot<MissionNPC> dialog{[]() -> NodeRef {
  for (const auto& [id, role] : PlayerPool.playerList)
    if (const QuestRecord* quest = questOfNpc(role->crettypeid)) return dialog.open(quest->nID, RoleRef<Role>(role));
  return {};
}};

// The hero talks to an NPC who has a quest for him, or waits for one.
const Listening talks = npcTouched.listen([](const RoleRef<Role>& npc) {
  if (const QuestRecord* quest = questOfNpc(npc->crettypeid)) PushUI(dialog.open(quest->nID, npc));
});

}  // namespace
