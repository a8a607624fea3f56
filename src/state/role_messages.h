// Heroes in the protocol's messages; for state records only.
#pragma once
#include "base/roles.h"
#include "proto/logic.pb.h"

void readHero(const logic::HeroRecord&, HeroRecord&);  // fields that are left out stay
