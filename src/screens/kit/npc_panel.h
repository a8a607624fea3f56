// The words of an NPC, on a panel that slides in from the left edge. A tap beside it closes the panel.
#pragma once
#include "base/page.h"

class NpcPanel : public Page {
 protected:
  explicit NpcPanel(int npc);
  static constexpr Tag words = "words", confirm = "confirm";
  static constexpr Tag others[] = {"choice0", "choice1", "choice2", "choice3"};  // further buttons

 private:
  void closed() override;
};
