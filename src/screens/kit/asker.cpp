#include "screens/kit/asker.h"

namespace {
NodeRef answered;  // the page whose question it was
}

Asker::Asker(Page& question) {
  const NodeRef button = handled();
  if (!button || button.get() == &stage()) return;
  for (const SlotBase* screen : screens())  // of pages within pages the innermost
    if (const NodeRef root = screen->root(); root && button->isBelow(*root) && (!page || root->isBelow(*page))) page = root;
  if (answered) page = answered;
  if (!page) return;
  watching = after(everyFrame, [this, &question] {
    if (!page) return;
    watching = every(everyFrame, [this, &question] {
      if (!page) question.close();
    });
  });
}

Asker::Answer::Answer(const Asker& asker) { answered = asker.page; }
Asker::Answer::~Answer() { answered = {}; }
