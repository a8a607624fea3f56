// Names and titles that an operator has drawn: his pictures stand in the place of the words once all of them are there.
#pragma once
#include <initializer_list>
#include <string>

#include "base/widgets.h"

//   writeDrawn(*this, stage, row["内功名称"], {"neigong/" + row["内功美术字"]});    below res/UIEditor/Ostrel/, without .png
void writeDrawn(const Widgets&, Tag label, const std::string& words, std::initializer_list<std::string> pictures);
