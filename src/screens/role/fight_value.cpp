/*
 * Rolls a number from its old value to the new one, shows the difference beside it and lets the
 * box fly to the HUD, where UpdateFightValue takes over. Each stage starts the next by a callback
 * or a timer: the rolling, burst, floatAway, fly, and at last the closing of the page.
 */
#include "base/covered.h"
#include "base/effects.h"
#include "base/screen.h"
#include "screens/hud.h"
#include "screens/kit/rolling_number.h"
#include "screens/role.h"

namespace {

// The widgets that show a difference, and how far they float, in pixels.
struct Difference {
  Tag row, amount;
  float way;
};
constexpr Difference gain{"more", "gain", 36}, loss{"less", "loss", -36};

class FightValue : public Page {
 public:
  FightValue(std::int64_t from, std::int64_t to) : Page("战斗力飘字"), from(from), to(to), box(&*widget("box")) {
    rolling = rollNumber(widget<Label>("number"), from, to, [this] { burst(); });
  }

 private:
  void burst() {
    box->add(load_Ani2D("Effect_Action/45037", 0, true)).setPosition(150, 40);
    after(0.3, [this] { floatAway(to > from ? gain : loss); });
  }

  void floatAway(const Difference& difference) {
    const Ref<Label> label = widget<Label>("number");
    const NodeRef row = widget(difference.row);
    // Written without a sign: 100 to 130 and 130 to 100 both give 30, and the row picked in burst
    // tells gain from loss.
    write(difference.amount, std::to_string(std::abs(to - from)));
    row->setPosition(label->position().x + label->textSize().width + 16, box->centre().y);
    row->setVisible(true);
    constexpr float seconds = 0.6f;
    row->run(moveBy(seconds, {0, difference.way}));
    row->run(sequence({fadeTo(seconds, 100), call([this, row] {
                         row->setVisible(false);
                         box->setTint({255, 255, 255, 0});  // hides the ground, so that only the number flies
                         fly();
                       })}));
  }

  void fly() {
    // The hold spans the removal, so that the node outlasts the moment in which it has no parent.
    const Held<Node> risen(&root());  // moves from a layer below the HUD to one above it
    root().remove();
    G_MsgLayer().add(risen);
    const NodeRef place = MainUI_2_MainNode()->find("fight power text");
    const Vec2 start = box->position();
    const Vec2 way = place->screenPoint({0, place->centre().y}) + Vec2{-100, -15} - start;
    every(everyFrame, [this, start, way, time = 0.f](float seconds) mutable {
      time += seconds;
      // At 0.5 s this is 0.125 + 0.375 = 0.5, at a scale of 0.75. The way is done after about 0.74
      // s, at a scale of about 0.63.
      const float done = std::min(1.f, time / 4 + 1.5f * time * time);  // accelerates
      box->setPosition(start + way * done);
      box->setScale(1 - time / 2);
      box->setVisible(!isCovered(*box));  // above the HUD it would also lie over a page
      if (done < 1) return;
      // Copied first, since close may end the page and its members with it. After it only these
      // locals are used.
      const auto [before, now] = std::pair(from, to);
      close();
      UpdateFightValue(before, now);
    });
  }

  const std::int64_t from, to;
  const Held<Node> box;
  Timer rolling;
};

Slot<FightValue> page{[] { return UI_FightValue(1386520, 1402300); }};

}  // namespace

// Equal values open nothing and give an empty NodeRef, which a caller has to expect.
NodeRef UI_FightValue(std::int64_t from, std::int64_t to) { return from == to ? NodeRef() : page.open(from, to); }
void CloseUI_FightValueFromeMUI() { page.close(); }
