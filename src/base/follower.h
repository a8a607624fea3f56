// The special ring and the artefact of a role in the world: they glide after him and circle each other.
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
