/*
 * Shows the numbers of a countdown as pictures that shrink at the screen's centre, each replacing
 * the one before, which is found by its tag.
 */
#include "screens/kit/big_digits.h"

#include <string>

#include "engine/action.h"
#include "engine/image.h"
#include "screens/kit/countdown.h"

Timer countBigDigits(Node& page, int seconds, BigDigits look) {
  constexpr int digit = 777;
  const NodeRef on(page);
  const auto show = [on, look](int left) {
    // With the default `last` of 1, the final show(0) is skipped; the picture of 1 hides itself
    // after 0.2 + 0.7 = 0.9 seconds.
    if (!on || left < look.last || left > look.first) return;
    if (const NodeRef before = on->child(digit)) before->remove();
    const Held<Image> image = make<Image>();
    image->tag = digit;
    image->setSize({800, 440});
    image->show(look.picture + std::to_string(left) + ".png");
    image->setPosition(on->ownPoint({designSize.width / 2, designSize.height / 2}));
    image->setScale(look.from);
    on->add(image);
    image->run(sequence({scaleTo(look.seconds, look.to), wait(look.stays), fadeOut(0)}));
  };
  return countDown(seconds, show, [show] { show(0); });
}
