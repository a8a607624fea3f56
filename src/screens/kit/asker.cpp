/*
 * Ties a question to the page whose button led to it, and closes the question once that page is
 * gone. The constructor finds the page from the node whose handler is running, unless an answer in
 * progress names one; a timer then watches it.
 */
#include "screens/kit/asker.h"

#include "base/request_end.h"
#include "base/screen_stack.h"
#include "world/map.h"

namespace {
NodeRef answered;  // the page whose question the player is answering
}  // namespace

Asker::Asker(Page& question) {
  const NodeRef atWork = handled();
  if (!atWork || atWork.get() == &stage()) return;
  button = atWork;
  for (const SlotBase* screen : screens())  // finds the innermost page that contains the button
    if (const NodeRef root = screen->root(); root && button->isBelow(*root) && (!page || root->isBelow(*page))) page = root;
  if (answered) page = answered;
  if (!page) return;
  watching = after(everyFrame, [this, &question] {
    if (!page) return;
    const auto map = page->isBelow(G_HudLayer()) ? std::optional(Map_GetNowMapData().MapID) : std::nullopt;
    watching = every(everyFrame, [this, &question, map] {
      // Off the HUD, `map` is empty and so differs from every ID: losing the page is enough.
      if (!page && map != Map_GetNowMapData().MapID) question.close();
    });
  });
}

bool Asker::asksInVain() const { return button && hasAskedInVain(*button); }

Asker::Answer::Answer(const Asker& asker) {
  answered = asker.page;
  if (asker.button) button.emplace(*asker.button);
}
Asker::Answer::~Answer() { answered = {}; }
