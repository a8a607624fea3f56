/*
 * Simulates a constant number of particles and draws them as tinted pictures that add light. The
 * constructor gives them random ages; pass() advances these and has renew() restart the particles
 * that end, at the point that onPath() returns. draw() computes position, size and colour from a
 * particle's age and starting values, so pass() moves nothing.
 */
#include "engine/particles.h"

#include <algorithm>
#include <random>

#include "engine/painter.h"
#include "engine/picture.h"
#include "engine/skin.h"

namespace {

constexpr float mostParticles = 200, mostArea = 1.5e6f;  // limits for one emitter; drawing time depends on the pixels covered

float pick(ParticlePreset::Range range) {
  static std::minstd_rand random;
  return std::uniform_real_distribution<float>(0, 1)(random) * (range.to - range.from) + range.from;
}

Colour mix(Colour a, Colour b, float share) {
  const auto channel = [share](int from, int to) {
    return static_cast<std::uint8_t>(static_cast<float>(from) + static_cast<float>(to - from) * share);
  };
  return {channel(a.r, b.r), channel(a.g, b.g), channel(a.b, b.b), channel(a.a, b.a)};
}

}  // namespace

Emitter::Emitter(ParticlePreset wanted) : preset(std::move(wanted)) {
  setAdditive(true);
  picture = findPicture(preset.picture);
  if (const StandIn* ours = picture ? nullptr : standInFor(preset.picture))
    picture = ours->piece ? ours->piece->picture : ours->picture;
  // The number of particles is constant: each one that ends begins again at once.
  const float alive = preset.rate * (preset.life.from + preset.life.to) / 2;
  // Large particles are limited by their area: at size 100, 1.5e6 / 10000 allows 150; at size 32,
  // the limit of 200 applies.
  const float most = std::min(mostParticles, mostArea / (preset.size * preset.size));
  particles.resize(static_cast<std::size_t>(std::clamp(alive, 1.f, std::max(most, 1.f))));
  for (Particle& particle : particles) renew(particle, pick({0, 1}));
}

Vec2 Emitter::onPath(float when) const {
  const auto& keys = preset.path;
  if (keys.empty()) return {};
  const float lap = keys.back().time - keys.front().time;
  if (lap <= 0) return keys.front().point;
  // Brings `when` into one lap, even if it is negative: with keys from 0 to 4 seconds, -1 becomes
  // 3.
  const float due = keys.front().time + when - std::floor(when / lap) * lap;
  // Leaves out the first and the last key, so that `next` has a key before it and is the last one
  // at most.
  const auto next = std::find_if(keys.begin() + 1, keys.end() - 1, [due](const auto& key) { return key.time > due; });
  const auto& [time, point] = *(next - 1);
  const float share = next->time > time ? (due - time) / (next->time - time) : 1;
  return point + (next->point - point) * share;
}

void Emitter::renew(Particle& particle, float share) {
  const float life = std::max(pick(preset.life), 0.01f), age = share * life;
  particle = {.start = onPath(time - age) + Vec2{pick(preset.x), pick(preset.y)},
              .speed = {pick(preset.speedX), pick(preset.speedY)},
              .force = {pick(preset.forceX), pick(preset.forceY)},
              .life = life,
              .age = age};
}

void Emitter::pass(float seconds) {
  if (!onScreen()) return;
  time += seconds;
  for (Particle& particle : particles) {
    particle.age += seconds;
    // The time beyond the end counts for the new life: with life 1, age 2.5 begins again halfway
    // through.
    if (particle.age >= particle.life) renew(particle, std::fmod(particle.age / particle.life, 1.f));
  }
  changed();
}

void Emitter::draw(Painter& painter) const {
  if (!picture) return;
  const float ratio = picture->size.height / std::max(picture->size.width, 1.f);
  for (const Particle& particle : particles) {
    const auto& [start, speed, force, life, age] = particle;
    const float share = age / life;
    const Vec2 point = start + speed * age + force * (age * age / 2);
    // A particle first grows, then shrinks to nothing, and flickers all the time.
    const float flicker = 0.85f + 0.15f * std::sin(9 * age + start.x);
    // Grows from 0.7 to 1 until the share is 0.15. The share must not exceed 1, or pow() would
    // return NaN.
    const float width = preset.size * std::min(1.f, 0.7f + 2 * share) * std::pow(1 - share, 0.75f) * flicker;
    const float height = width * ratio;
    painter.tint(mix(preset.first, preset.last, share));
    painter.picture(*picture, {point.x - width / 2, point.y - height / 3, width, height});
  }
}

Held<Node> Emitter::clone() const {
  // The constructor gives the copy random particles of its own.
  Held<Emitter> copy = make<Emitter>(preset);
  copyTo(*copy);
  return copy;
}
