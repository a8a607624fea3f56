/*
 * Runs `leave` at once if the player has ticked the question away, and otherwise only after he has
 * answered or closed the box.
 */
#include "screens/companions/blessing_question.h"

#include "base/screen_stack.h"
#include "screens/dialogs.h"

void askBeforeLeaving(const BlessingQuestion& question, std::function<void()> leave) {
  if (*question.never) return leave();
  PerSignIn<bool>& never = question.never;
  const bool lasts = question.tickLastsWhenHeLeaves;
  const auto left = [&never, lasts, leave = std::move(leave)] {
    // The tick is stored as soon as it is set, so a tick that mustn't outlast leaving is taken
    // back here.
    if (!lasts) *never = false;
    leave();
  };
  PushUI(UI_CommonTipBox4(question.text, {.onLeft = [left](bool) { left(); },
                                          .onClose = left,
                                          .onCheck = [&never](bool ticked) { *never = ticked; },
                                          .leftText = "取消",
                                          .rightText = "确定"}));
}
