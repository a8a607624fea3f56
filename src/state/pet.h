// The taoist's pet.
#pragma once
#include "base/event.h"
#include "base/per_login.h"

struct PetRecord {
  bool able = false;  // whether the pet is there
  bool attacks = true;
};
inline PerLogin<PetRecord> petState;
inline Event<> petChanged;

void switchPet();  // between attack and standby
