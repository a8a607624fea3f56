/*
 * Runs a dialog that asks a question and passes the tick of its check box to the chosen answer.
 * The constructor writes the texts before fitText() measures them and makes room. `readsAnew` is
 * checked every frame and again at a "yes"; follow() replaces it with a check that rewrites the
 * question or closes the dialog.
 */
#include "screens/kit/choice.h"

#include "engine/flow.h"
#include "engine/sight.h"

namespace {

// Makes the dialog's frame higher. `column` fills the frame's free area, below the title and the close button.
void grow(Flow& column, float height) {
  Node& area = *column.parent();
  Node& frame = *area.parent();
  for (Node* node : {static_cast<Node*>(&column), &area, &frame})
    node->setSize({node->size().width, node->size().height + height});
  // The column gains the whole height itself but moves by half of it, while the frame's other
  // children move by all of it to stay at the top.
  column.moveBy(0, height / 2);
  for (const Held<Node>& child : frame.children())
    if (child.get() != &area) child->moveBy(0, height);
}

}  // namespace

void fitText(const Widgets& dialog, Tag tag) {
  const Ref<Label> text = dialog.widget<Label>(tag);
  auto* column = dynamic_cast<Flow*>(text->parent());
  if (!column) return;
  const Size words = text->textSize();
  text->setVisible(words.width > 0);
  // The loop below subtracts one gap for each other visible widget. Without a text there is one
  // gap fewer between them, and -gap makes up for it.
  const float needed = text->visible() ? std::ceil(words.height) + 16 : -column->gap;
  float room = column->size().height;
  for (const Held<Node>& other : column->children())
    if (other.get() != text.get() && other->visible()) room -= other->outerSize().height + column->gap;
  // In a column of 300 with two others of 40 and gaps of 10, the room is 200; words 250 high need
  // 266, so the dialog grows by 66. It doesn't shrink again for a shorter text.
  if (needed > room) grow(*column, needed - room);
  if (text->visible()) text->setSize({text->size().width, std::max(room, needed)});
}

ChoicePage::ChoicePage(const ChoiceForm& form, const std::string& text, Align align, Choice given)
    : Page(form.layout), form(form), choice(std::move(given)) {
  write("question", text, align);
  write("no text", choice.leftText);
  write("yes text", choice.rightText);
  if (form.usualBoxText) {
    write("box text", choice.boxText.empty() ? form.usualBoxText : choice.boxText);
    const Ref<Label> caption = widget<Label>("box text");
    caption->setSize({std::ceil(caption->textSize().width) + 1, caption->size().height});
    setTicked(choice.ticked);
    onTap("silence", [this] {
      setTicked(!choice.ticked);
      restsAfterTap(*widget("silence"));
    });
  }
  fitText(*this, "question");
  onTap("no", form.sound, [this] { answer(choice.onLeft); });
  onTap("yes", form.sound, [this] {
    // If the text changes at this very tap, the tap only updates or closes the question and isn't
    // taken as consent.
    if (!readsAnew()) answer(choice.onRight);
  });
  onTap("close", form.sound, [this] {
    if (choice.onClose) choice.onClose();
    close();
  });
  // If the last request of this button is answered only now, the question is obsolete and closes.
  if (asker.asksInVain()) readsAnew = [this] { return !asker.asksInVain() && (close(), true); };
  every(everyFrame, [this] { readsAnew(); });
}

void ChoicePage::follow(std::function<std::string()> text, Align align) {
  shown = text();
  readsAnew = [this, align, text = std::move(text)] {
    std::string now = text();
    if (now.empty()) {
      close();
      return true;
    }
    if (now == shown) return false;
    shown = std::move(now);
    write("question", shown, align);
    fitText(*this, "question");
    comesIntoSight(root());  // taps are ignored for a moment, since the player may have read the old text
    return true;
  };
}

void ChoicePage::answer(const std::function<void(bool)>& act) {
  // Has to exist before `act` runs, so that a question asked in there is tied to the same page as
  // this one.
  const Asker::Answer answered(asker);
  if (form.closesFirst) close();
  if (act) act(choice.ticked);
  close();
}

void ChoicePage::setTicked(bool ticked) {
  choice.ticked = ticked;
  showIf(ticked, "tick");
  showIf(!ticked, "box");
  // The constructor also gets here, so `onCheck` hears the initial state before any tap.
  if (choice.onCheck) choice.onCheck(ticked);
}
