// Draws a role's special ring and artefact: they glide behind the role and circle each other.
#pragma once
#include <array>

#include "engine/image.h"

struct Role;

class ArtifactFollow : public Node {
 public:
  explicit ArtifactFollow(Vec2 from);
  void follow(const Role&, float seconds);

 private:
  std::array<Image*, 2> treasures;
  float angle = 0;
};
