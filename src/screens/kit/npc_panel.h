// What an NPC says, on a panel that slides in from the left edge. A tap beside it sends it back.
#pragma once
#include "base/page.h"

class NpcPanel : public Page {
 protected:
  NpcPanel();
  static constexpr int words = 16540, confirm = 56593;
  static constexpr int others[] = {53501, 51177, 5013, 24751};  // further buttons

 private:
  float width() const;
};
