#include "screens/kit/asker.h"

Asker::Asker(Page& question) {
  const NodeRef button = handled();
  if (!button) return;
  for (const SlotBase* screen : screens())  // of pages within pages the innermost
    if (const NodeRef root = screen->root(); root && button->isBelow(*root) && (!page || root->isBelow(*page))) page = root;
  if (!page) return;
  watching = after(everyFrame, [this, &question] {
    if (!page) return;
    watching = every(everyFrame, [this, &question] {
      if (!page) question.close();
    });
  });
}
