// The practice world's hero, about to enter a dungeon.
#pragma once
#include "client.h"

class Adventure : public Client {
 protected:
  Adventure() { enterPracticeWorld(); }

};
