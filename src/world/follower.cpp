#include "world/follower.h"

#include <cmath>
#include <numbers>

#include "world/roles.h"

namespace {

// The equipment positions of the treasures, and how wide they are drawn.
constexpr struct {
  int position;
  float width;
} slots[] = {{8, 30}, {9, 34}};
constexpr Vec2 aside{-75, 112};         // from the node's position to the middle of their circle
constexpr float radius = 14, turn = 5;  // radians per second

}  // namespace

ArtifactFollow::ArtifactFollow(Vec2 from) {
  for (Image*& treasure : treasures) treasure = &addNew<Image>();
  setPosition(from);
}

void ArtifactFollow::follow(const Role& role, float seconds) {
  const float share = 1 - std::pow(0.94f, seconds * 60);  // of the remaining distance to the role
  setPosition(position() + (role.sencePos - position()) * share);
  setZ(static_cast<int>(-position().y));
  angle = std::fmod(angle + turn * seconds, 2 * std::numbers::pi_v<float>);
  for (std::size_t i = 0; i < treasures.size(); ++i) {
    Image& treasure = *treasures[i];
    const auto picture = role.follower.find(slots[i].position);
    treasure.setVisible(picture != role.follower.end() && picture->second);
    if (!treasure.visible()) continue;
    treasure.show("res/img/shenqi/" + std::to_string(picture->second) + ".png");
    treasure.fitPicture();
    if (const float width = treasure.size().width; width > 0) treasure.setScale(slots[i].width / width);
    const float at = angle + static_cast<float>(i) * std::numbers::pi_v<float>;
    treasure.setPosition(aside + Vec2{std::sin(at), std::cos(at)} * radius);
  }
}
