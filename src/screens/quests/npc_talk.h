// A talk with an NPC: a text, and a button for the only answer. After a countdown, the answer is given automatically.
#pragma once
#include "screens/kit/npc_question.h"
#include "state/quests.h"

// Only one talk is open at a time.
class NpcTalk : public NpcQuestion {
 protected:
  explicit NpcTalk(const Role& npc);
  const Role npc;  // a copy, since the NPC may leave the view

  struct Talk {
    int npcId = 0;
    std::string words, caption;     // the NPC's text, and the button's
    int seconds = 10;               // until the automatic answer
    std::string afterSeconds = {};  // shown behind the countdown: what happens at its end
  };
  void say(const Talk&);
  virtual void act() = 0;  // carries out the answer; called after the dialog has closed

 private:
  void done();
  void closed() override;
  Timer ending;
};

// Returns the talk about a quest, or a ring quest, that is in progress and ends with this NPC; nothing if there is none.
NodeRef talkOfQuestUnderWay(const Role& npc);
NodeRef talkOfRingUnderWay(const Role& npc);

// Closes the talk with another NPC, without its answer, and returns whether this NPC can talk to the hero now.
bool listensTo(const Role& npc);
