#include "screens/quests/npc_talk.h"

#include "base/screen.h"
#include "screens/kit/countdown.h"
#include "screens/kit/monster_model.h"
#include "screens/kit/side_slide.h"
#include "screens/quests/quest_texts.h"

namespace {
Event<int> turnsTo;  // the role id of the NPC to whom the hero turns
}  // namespace

NpcTalk::NpcTalk(const Role& npc) : NpcQuestion("任务3"), npc(npc) {
  onTap("talk", [this] { done(); });
  onTap("act", [this] { done(); });
  onTap("leave", [this] { slideOutToLeft(*widget("talk"), [this] { close(); }); });
  listen(turnsTo, [this](int id) {
    if (id == this->npc.id) return;
    close();
    *readsUntil = runTime() + secondsToRead;  // automatic quests wait until the player has read the next NPC's text
    MissionInfo->RefreshAutoMission();
  });
  slideInFromLeft(*widget("talk"));
}

void NpcTalk::say(const Talk& talk) {
  write("speaker", markup(24, COLOR_RICH::Blue, (talk.npcId ? npcName(talk.npcId) : "") + "："));
  write("words", talk.words);
  picture("face", npcFigure(talk.npcId));
  write("act text", talk.caption);
  ending = countDown(
      talk.seconds,
      [this, after = talk.afterSeconds](int left) {
        write("countdown", markup(20, COLOR_RICH::Red, left) + markup(20, COLOR_RICH::White, after));
      },
      [this] { done(); });
}

void NpcTalk::done() {
  close();
  act();  // this may open the next dialog
}

void NpcTalk::closed() {
  NpcQuestion::closed();
  *readsUntil = 0;
}

bool listensTo(const Role& npc) {
  turnsTo(npc.id);
  return !*talksOfQuest;
}
