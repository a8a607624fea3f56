// The hero talks to an NPC, who says something and leaves him one thing to do. After a while it is done by itself.
#pragma once
#include "screens/kit/npc_question.h"
#include "state/quests.h"

// At most one is open.
class NpcTalk : public NpcQuestion {
 protected:
  explicit NpcTalk(const Role& npc);
  const Role npc;  // he may go out of view

  struct Talk {
    int npcId = 0;
    std::string words, caption;     // of the NPC, and of the button
    int seconds = 10;               // to read
    std::string afterSeconds = {};  // what happens then
  };
  void say(const Talk&);
  virtual void act() = 0;  // once the dialog has closed
  NodeRef question;        // of his own: until it is answered, time stands still

 private:
  void done();
  void closed() override;
  float width() const;
  Timer ending;
};

// Of what is under way and ends with this NPC, a quest or a ring, if there is any: until then he can only speak of it.
NodeRef talkOfQuestUnderWay(const Role& npc);
NodeRef talkOfRingUnderWay(const Role& npc);

// Whether the hero hears this NPC now. He leaves another one's talk for it, unanswered.
bool listensTo(const Role& npc);
