// Reads heroes in the protocol's messages. Only for state/.
#pragma once
#include "proto/logic.pb.h"
#include "world/roles.h"

void readHero(const logic::HeroRecord&, HeroRecord&);  // values that the message leaves out stay as they are
