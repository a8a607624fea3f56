// A client in the practice world, for tests of dungeons.
#pragma once
#include "client.h"

class Adventure : public Client {
 protected:
  Adventure() { enterPracticeWorld(); }
};
