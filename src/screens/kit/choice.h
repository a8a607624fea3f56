// Dialogs with a text and two buttons, some with a check box.
#pragma once
#include "base/page.h"
#include "screens/dialogs.h"
#include "screens/kit/asker.h"

// All layouts of such dialogs have the same names: "question", "no", "yes" and "close", and for the check box a row "silence"
// with the "box", its "tick" and the "box text".
struct ChoiceForm {
  const char* layout;
  const char* usualBoxText = nullptr;  // the text beside the check box; null: the dialog has none
  Sound sound = Sound::none;
  bool closesFirst = false;  // the dialog closes before the answer is carried out, so that another question can follow
};

class ChoicePage : public Page {
 public:
  ChoicePage(const ChoiceForm&, const std::string& text, Align, Choice);
  // Updates the question by this function, and closes the dialog when it returns an empty text. A "yes" counts only if the player
  // has read the present text.
  void follow(std::function<std::string()> text, Align);

 private:
  void answer(const std::function<void(bool ticked)>&);
  void setTicked(bool);

  const ChoiceForm& form;
  Choice choice;
  Asker asker{*this};
  std::string shown;
  std::function<bool()> readsAnew = [] { return false; };  // whether the text has just changed, or is now empty
};

// Gives a dialog's text all the room between the visible widgets above and below it. The dialog grows if that isn't enough.
// Without a text, the other widgets share the room.
void fitText(const Widgets& dialog, Tag text);
