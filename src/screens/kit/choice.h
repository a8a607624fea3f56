// Dialogs with a text and two buttons, some with a box to tick. One class serves them all: how the
// answers act is data.
#pragma once
#include "base/page.h"
#include "screens/dialogs.h"
#include "screens/kit/asker.h"

// The layouts call their widgets alike: "question", "no", "yes" and "close"; a row "silence" holds the "box", the same with a
// "tick", and the "box text".
struct ChoiceForm {
  const char* layout;
  const char* usualBoxText = nullptr;  // what stands beside the box; none: there is no box
  Sound sound = Sound::none;
  bool closesFirst = false;  // and then acts, so that one question may follow another
};

class ChoicePage : public Page {
 public:
  ChoicePage(const ChoiceForm&, const std::string& text, Align, Choice);
  // From now on the question reads as this says, and without words it closes. A yes counts only for what he has read.
  void follow(std::function<std::string()> text, Align);

 private:
  void answer(const std::function<void(bool ticked)>&);
  void setTicked(bool);

  const ChoiceForm& form;
  Choice choice;
  Asker asker{*this};
  std::string shown;
  std::function<bool()> readsAnew = [] { return false; };  // something else than a moment ago, or nothing any more
};

// Gives a dialog's text all the room that the visible widgets above and below it leave; without a text the
// others share it. The dialog grows where there is too little.
void fitText(const Widgets& dialog, Tag text);
