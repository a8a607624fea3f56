/*
 * Compares the hero's experience with the level table and, if only an inscription page holds him
 * back, hangs a bubble on a button. The bubble is a child with a fixed tag, by which the other
 * functions find it. Dismissal is one flag for all buttons.
 */
#include "screens/kit/inscription_hint.h"

#include "base/colours.h"
#include "base/tables.h"
#include "engine/image.h"
#include "screens/kit/tip_box.h"
#include "state/per_sign_in.h"
#include "world/roles.h"

namespace {

constexpr Ink white{20, COLOR_RICH::White}, green{20, COLOR_RICH::Green};

constexpr int hint = 6789;
PerSignIn<bool> tappedAway;

}  // namespace

int lockedInscriptionPage() {
  const auto hero = PlayerPool.getHero();
  const TableRow now = exp_table_index(hero->dwLevel, hero->job);
  if (!hero || !now || hero->i64NowExp < now["升级所需经验|i64NeedExp"].integer()) return 0;
  // The experience needed stands in the row of the present level, the page in the row of the next
  // one: at level 79, rows 79 and 80.
  return exp_table_index(hero->dwLevel + 1, hero->job)["自动升级所需解锁铭文页"];
}

void showInscriptionHint(Node& button, float aside) {
  const int page = lockedInscriptionPage();
  if (page <= 0 || *tappedAway || hasInscriptionHint(button)) return;
  const Held<Node> bubble = tipBox(
      white("解锁") + green("铭文第" + std::to_string(page) + "页") + white("所有铭文格\n后才可继续") + green("提升角色等级"),
      250);
  bubble->tag = hint;
  // With a button 200 wide and `aside` 50, the bubble moves by 50 and its arrow by another 50, to
  // the button's middle at 100. The arrow has to be moved before the cross is added, while it is
  // still the last child.
  bubble->moveBy(button.size().width / 2 - aside, button.size().height);
  bubble->children().back()->moveBy(aside, 0);  // moves the arrow back, so that it still points at the button
  Image& cross = bubble->addNew<Image>();
  cross.wear("button.close");
  cross.show("res/UIEditor/Ostrel/mingwen/guanbi.png");
  cross.setSize({32, 32});
  cross.setPosition(bubble->size().width - 4, bubble->size().height - 4);
  bubble->onTap([&button] {
    *tappedAway = true;
    removeInscriptionHint(button);
  });
  button.add(bubble);
  button.setZ(90);  // above the buttons beside it
}

bool hasInscriptionHint(const Node& button) { return static_cast<bool>(button.child(hint)); }

void removeInscriptionHint(Node& button) {
  if (const NodeRef shown = button.child(hint)) shown->remove();
}
