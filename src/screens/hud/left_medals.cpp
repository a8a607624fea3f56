// Lets a medal with the merit that the hero has just earned fly from the middle of the screen to the button of his official rank.
#include "base/colours.h"
#include "base/random.h"
#include "engine/action.h"
#include "engine/image.h"
#include "engine/label.h"
#include "screens/hud.h"
#include "state/gains.h"
#include "state/resources.h"

namespace {

constexpr Vec2 start{650, 492};  // of the lower left corner
constexpr Size size{80, 80};

// Values of 0 or less are ignored, so a loss of merit shows no medal. end is where the medal's
// lower left corner arrives, in the HUD's own coordinates.
void flyMedal(std::int64_t value, std::string_view picture, std::optional<Vec2> end = {}) {
  const NodeRef hud = MainUI_2_MainNode();
  if (!hud || value <= 0) return;
  const NodeRef rank = hud->find("official rank");
  // The medal is placed by its lower left corner, so half its size, 40 by 40, comes off the
  // button's centre.
  const Vec2 goal = end.value_or(hud->ownPoint(rank->screenPoint(rank->centre())) - Vec2{size.width / 2, size.height / 2});

  Image& medal = hud->add(make<Image>(), 99);
  medal.show(picture);
  medal.setAnchor({0, 0});
  medal.setSize(size);
  medal.setPosition(start);
  Label& number = medal.addNew<Label>();
  number.setStyle({1, 20, COLOR_RGB::White});
  number.setAlign(Align::centre);
  number.setVertical(Align::centre);
  number.setSize(size);
  number.setPosition(0, size.height);
  number.write(std::to_string(value));

  const float side = randomNumber(0, 1) ? 1 : -1;
  constexpr float seconds = 0.4f;
  // The steps are relative. Together the three swings move the medal 307 to one side and 307 down:
  // from (650, 492) to (343, 185), or to (957, 185) when mirrored.
  const auto swing = [side](Vec2 control1, Vec2 control2, Vec2 to) {
    const auto mirrored = [side](Vec2 way) { return Vec2{way.x * side, way.y}; };
    return bezierBy(seconds, mirrored(control1), mirrored(control2), mirrored(to)).ease(Ease::inOut);
  };
  // The removal comes last, since the reference to the medal is of no use after it.
  medal.run(sequence({swing({0, 0}, {-150, 0}, {-130, -130}), swing({0, 0}, {-115, 0}, {-100, -100}),
                      swing({0, 0}, {-104, 0}, {-77, -77}), moveTo(0.5f, goal), call([&medal] { medal.remove(); })}));
  // Three swings of 0.4 s and the move of 0.5 s take 1.7 s, so the button pulses just as the medal
  // ends its flight.
  rank->run(sequence({wait(1.7f), scaleTo(0.1f, 0.8f), scaleTo(0.1f, 1), scaleTo(0.1f, 1.2f), scaleTo(0.1f, 1)}));
}

const Listening earned = itemCountChanged.listen([](int item, std::int64_t change) {
  if (item == GRT_MERIT) flyMedal(change, "res/UIEditor/Ostrel/boos/gongxun.png");
});

}  // namespace

// The goal is fixed here, but the button of the official rank still pulses.
void g_ShowActionMedalInMingFight(int points) { flyMedal(points, "res/UIEditor/Zhujiemian/jifendi.png", Vec2{525, 505}); }
