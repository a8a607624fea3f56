// How far a character has brought what makes him stronger, in the protocol's messages; for state records and the
// practice world only.
#pragma once
#include "proto/equipment.pb.h"
#include "state/growing.h"

void readGrown(const equipment::Grown&, Levels&);  // fields that are left out stay
equipment::Grown grownMessage(int function, const Levels&);
