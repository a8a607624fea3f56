// Reads and writes the levels of a character's features (state/growing.h) in the protocol's messages. Only for state/ and
// practice/.
#pragma once
#include "proto/equipment.pb.h"
#include "state/growing.h"

void readGrown(const equipment::Grown&, Levels&);  // values that the message leaves out stay as they are
equipment::Grown grownMessage(FunctionId function, const Levels&);
