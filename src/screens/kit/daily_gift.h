// A tab in a hub of activities with a single gift, which the player can claim each day.
#pragma once
#include "screens/kit/activity_hub.h"

class DailyGift : public ActivityPage {
 protected:
  DailyGift(const char* layout, int slots);
  void draw(const ActivityDetailRecord&) override;

 private:
  const int slots;
};
