// Dialogs with a text and two buttons, some with a box to tick. One class serves them all: where things are
// in a layout, and how its answers act, is data.
#pragma once
#include "base/page.h"
#include "screens/dialogs.h"

struct ChoiceForm {
  const char* layout;
  Tag text, left, leftText, right, rightText, close;
  Tag box = 0, tick = 0, boxText = 0;  // the empty box, the same with a tick, and what stands beside it
  Tag boxRow = 0;                      // holds those three; a tap anywhere on it ticks the box
  const char* usualBoxText = "";
  Sound sound = Sound::none;
  bool closesFirst = false;  // and then acts, so that one question may follow another
};

class ChoicePage : public Page {
 public:
  ChoicePage(const ChoiceForm&, const std::string& text, Align, Choice);

 private:
  void answer(const std::function<void(bool ticked)>&);
  void setTicked(bool);

  const ChoiceForm& form;
  Choice choice;
};

// Gives a dialog's text all the room that the visible widgets above and below it leave; without a text the
// others share it. The dialog grows where there is too little.
void fitText(const Widgets& dialog, Tag text);
