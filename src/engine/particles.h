// Particle effects: flames, sparks, stars.
#pragma once
#include <string>
#include <vector>

#include "engine/animated.h"

struct Picture;

// Lengths are pixels, times seconds.
struct ParticlePreset {
  struct Range {
    float from = 0, to = 0;  // either may be the larger one
  };
  std::string picture;
  float size = 32;  // of a new particle
  float rate = 10;  // new particles a second
  Range life{1, 1};
  Range x, y, speedX, speedY, forceX, forceY;
  Colour first, last;  // the light of a new particle and of one that ends
  struct Key {
    float time = 0;
    Vec2 point;
  };
  std::vector<Key> path;  // the way of the emitter, which repeats
};

// Starts with all its particles, as if it had run for a while. Stands still while it can't be seen.
class Emitter : public Animated {
 public:
  Emitter() = default;
  explicit Emitter(ParticlePreset);

  void pass(float seconds) override;
  void draw(Painter&) const override;
  Held<Node> clone() const override;

 private:
  struct Particle {
    Vec2 start, speed, force;
    float life = 1, age = 0;
  };
  void renew(Particle&, float share);  // `share` of the new particle's life has passed already
  Vec2 onPath(float time) const;

  ParticlePreset preset;
  const Picture* picture = nullptr;
  std::vector<Particle> particles;
  float time = 0;
};
