// Shows how a hammer smashes a golden egg, and the prize inside.
#include "base/effects.h"
#include "base/screen.h"
#include "screens/kit/item_icon.h"
#include "screens/luck/golden_eggs.h"
#include "state/golden_eggs.h"
#include "state/items.h"
#include "state/known_items.h"

namespace {

// Plays the smashing in fixed steps: egg and stand grow for 0.2 s, the hammer swings for 0.25 s,
// the egg is squashed for 0.4 s, and after 0.85 s in all reveal() shows the prize. A tap on the
// mask closes the window at any point.
class LotteryEgg_Success : public Page {
 public:
  explicit LotteryEgg_Success(WonItem won) : Page("欢乐砸蛋3") {
    onTap("mask", [this] { close(); });
    if (mydb_item_base_tbl.has(won.itemid)) {
      iconIn(widget("prize")).setItemData(won.itemid, won.itemcount);
      write("name", markup(20, itemColour(won.itemid), itemName(won.itemid)));
    }
    hide({"prize", "hammer"});
    // Moves the pivot to a corner, so that the hammer swings about its end and not about its
    // middle.
    widget("hammer")->setAnchorInPlace({1, 0});
    widget("hammer")->setRotation(raised);
    for (const Tag part : {Tag("egg"), Tag("stand")}) {
      widget(part)->setScale(0.5f);
      widget(part)->run(scaleTo(growing, full));
    }
    root().run(sequence({wait(growing), call([this] {
                           show({"hammer"});
                           // Turns back by the 60 degrees set above, so the swing ends at rotation
                           // 0.
                           widget("hammer")->run(rotateBy(swinging, -raised));
                         }),
                         wait(swinging), call([this] {
                           hide({"hammer"});
                           // Half the time down to a height factor of 0.7 and half back to 1.5,
                           // 0.2 s each. The width stays the same.
                           widget("egg")->run(sequence({scaleTo(squashing / 2, full, 0.7f), scaleTo(squashing / 2, full, full)}));
                         }),
                         wait(squashing), call([this] { reveal(); })}));
  }

 private:
  void reveal() {
    hide({"egg"});
    show({"prize"});
    // The end of the effect closes the window.
    const Held<Node> burst = load_Ani2D("Effect_Action/45099", 0, true, whileOpen([this] { close(); }));
    burst->setPosition(widget("prize")->centre());
    widget("prize")->add(burst, -1);
  }
  // Runs however the window closes, so the egg page catches up even if the player cuts the scene
  // short.
  void closed() override { g_UpdateLotteryEgg_Scroll(); }

  static constexpr float growing = 0.2f, swinging = 0.25f, squashing = 0.4f;  // seconds
  static constexpr float raised = 60, full = 1.5f;
};

Slot<LotteryEgg_Success> page{[] { return page.open(WonItem{items::goldenChest, 1}); }};
// Kept for the life of the program, so an egg's result opens the window without the egg page
// calling it.
const Listening smashed = eggSmashed.listen([](WonItem won) { PushUI(page.open(won)); });

}  // namespace

bool isEggBeingSmashed() { return static_cast<bool>(page); }
