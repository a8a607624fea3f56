// Writes the client's own sounds, which are played if the operator has none: plucked strings and small bells.
//   sounds FOLDER
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <numbers>
#include <random>
#include <string>
#include <vector>

namespace {

constexpr int rate = 22050;
using Samples = std::vector<float>;

float frequencyOf(int key) { return 440 * std::pow(2.f, static_cast<float>(key - 69) / 12); }  // 69: a'

void mix(Samples& into, double second, const Samples& sound, float loudness) {
  const auto first = static_cast<std::size_t>(second * rate);
  if (into.size() < first + sound.size()) into.resize(first + sound.size());
  for (std::size_t i = 0; i < sound.size(); ++i) into[first + i] += loudness * sound[i];
}

// A plucked string: its wave runs through a delay line as long as itself, and becomes duller with each round.
Samples pluck(int key, float seconds, float softness = 0.5f) {
  static std::minstd_rand random;
  const float wave = rate / frequencyOf(key);
  Samples string(static_cast<std::size_t>(wave));
  constexpr float circle = 2 * std::numbers::pi_v<float>;
  for (std::size_t partial = 1; partial <= string.size() / 2; ++partial) {
    // Only the phase is left to chance, since noise would make some notes much quieter than others.
    const float phase = std::uniform_real_distribution(0.f, circle)(random);
    const float loudness = std::pow(static_cast<float>(partial), -softness);
    for (std::size_t i = 0; i < string.size(); ++i)
      string[i] += loudness * std::sin(circle * static_cast<float>(partial * i) / static_cast<float>(string.size()) + phase);
  }
  // The length of the line is a whole number of samples, of which the blending of neighbours below takes away a half. Playing it
  // slightly faster or slower corrects the pitch.
  const double pace = (static_cast<double>(string.size()) - 0.5) / wave;
  Samples sound(static_cast<std::size_t>(seconds * rate));
  Samples raw(static_cast<std::size_t>(static_cast<double>(sound.size()) * pace) + 2);
  for (std::size_t i = 0; i < raw.size(); ++i) {
    float& now = string[i % string.size()];
    raw[i] = now;
    now = 0.4985f * (now + string[(i + 1) % string.size()]);
  }
  for (std::size_t i = 0; i < sound.size(); ++i) {
    const double place = static_cast<double>(i) * pace;
    const auto at = static_cast<std::size_t>(place);
    const auto between = static_cast<float>(place - static_cast<double>(at));
    const float left = 1 - static_cast<float>(i) / static_cast<float>(sound.size());
    sound[i] = std::min(1.f, 6 * left) * ((1 - between) * raw[at] + between * raw[at + 1]);  // fades out, to end without a click
  }
  return sound;
}

Samples bell(int key, float seconds) {
  constexpr float partials[][2] = {{1, 1}, {2.76f, 0.5f}, {5.4f, 0.3f}, {8.93f, 0.15f}};
  Samples sound(static_cast<std::size_t>(seconds * rate));
  for (std::size_t i = 0; i < sound.size(); ++i) {
    const float time = static_cast<float>(i) / rate;
    for (const auto& [height, loudness] : partials)
      sound[i] += 0.5f * loudness * std::exp(-time * (3 + height)) *
                  std::sin(2 * std::numbers::pi_v<float> * frequencyOf(key) * height * time);
  }
  return sound;
}

// Adds a few late and quiet copies, as in a hall.
void echo(Samples& sound) {
  sound.resize(sound.size() + rate / 4);  // room for the copies of its end
  for (const auto& [seconds, loudness] : {std::pair(0.043, 0.30f), {0.071, 0.24f}, {0.113, 0.18f}, {0.191, 0.12f}}) {
    const auto late = static_cast<std::size_t>(seconds * rate);
    for (std::size_t i = late; i < sound.size(); ++i) sound[i] += loudness * sound[i - late];
  }
}

void write(const std::filesystem::path& file, Samples sound, float peak) {
  float loudest = 0.001f;
  for (const float sample : sound) loudest = std::max(loudest, std::abs(sample));
  const auto number = [](std::uint32_t value, int bytes) {
    std::string low;
    for (; bytes-- > 0; value >>= 8) low += static_cast<char>(value & 0xFF);
    return low;
  };
  const auto size = static_cast<std::uint32_t>(2 * sound.size());
  std::string wave = "RIFF" + number(36 + size, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(1, 2) + number(rate, 4) +
                     number(2 * rate, 4) + number(2, 2) + number(16, 2) + "data" + number(size, 4);
  for (const float sample : sound)
    wave += number(static_cast<std::uint16_t>(static_cast<std::int16_t>(32767 * peak * sample / loudest)), 2);
  std::filesystem::create_directories(file.parent_path());
  std::ofstream(file, std::ios::binary) << wave;
}

struct Note {
  int key;
  double beats;
};
constexpr int D = 62, E = 64, F = 66, A = 69, B = 71, octave = 12;  // the five notes of the scale

Samples theme() {
  constexpr Note melody[] = {
      {A, 1.5},        {B, .5},         {D + octave, 1}, {B, 1},          {A, 2},          {F, 1},           {E, 1},
      {D, 1.5},        {E, .5},         {F, 1},          {A, 1},          {E, 4},          {A, 1.5},         {B, .5},
      {D + octave, 1}, {E + octave, 1}, {F + octave, 1}, {E + octave, 1}, {D + octave, 1}, {B, 1},           {A, 1},
      {B, .5},         {A, .5},         {F, 1},          {E, 1},          {D, 4},          {D + octave, 2},  {E + octave, 1},
      {F + octave, 1}, {A + octave, 2}, {F + octave, 1}, {E + octave, 1}, {D + octave, 1}, {E + octave, .5}, {D + octave, .5},
      {B, 1},          {A, 1},          {B, 4},          {A, 1.5},        {B, .5},         {D + octave, 1},  {B, 1},
      {A, 1},          {F, 1},          {E, 1},          {F, 1},          {E, 1},          {D, 1},           {B - octave, 1},
      {D, 1},          {D, 4}};
  constexpr int ground[] = {D,          A, D, A, B - octave, F, A - octave, E, D, A, B - octave, F, A - octave, E, D, A,
                            B - octave, F, D, A, A - octave, E, B - octave, F, D, A, B - octave, F, A - octave, E, D, A};
  constexpr double beat = 0.82;
  Samples music;
  double at = 0;
  for (const auto& [key, beats] : melody) {
    mix(music, at * beat, pluck(key, 2.6f, 0.45f), 0.8f);
    at += beats;
  }
  for (std::size_t i = 0; i < std::size(ground); ++i)
    mix(music, 2 * static_cast<double>(i) * beat, pluck(ground[i] - octave, 3.2f, 0.8f), 0.7f);
  echo(music);
  // Adds the notes that last beyond the end to the beginning, so that the music repeats without a gap.
  const auto length = static_cast<std::size_t>(at * beat * rate);
  for (std::size_t i = length; i < music.size(); ++i) music[i - length] += music[i];
  music.resize(length);
  return music;
}

Samples notes(std::initializer_list<int> keys, double distance, float seconds) {
  Samples sound;
  double at = 0;
  for (const int key : keys) {
    mix(sound, at, pluck(key, seconds, 0.6f), 1);
    at += distance;
  }
  echo(sound);
  return sound;
}

}  // namespace

int main(int count, char** arguments) {
  if (count != 2) return 2;
  const std::filesystem::path folder = arguments[1];
  write(folder / "sound/kaiqiyinxiao.wav", notes({A, D + octave}, 0.06, 0.5f), 0.35f);
  write(folder / "sound/guanbiyinxiao.wav", notes({D + octave, A}, 0.05, 0.35f), 0.28f);
  write(folder / "sound/choice.wav", notes({D + octave}, 0, 0.2f), 0.25f);
  write(folder / "sound/BOSSlaixi.wav", bell(D, 2), 0.5f);
  write(folder / "sound/meirirenwu.wav", notes({D, F, A, D + octave}, 0.09, 0.9f), 0.4f);
  write(folder / "sound/jinglian.wav", bell(A + octave, 1.1f), 0.35f);
  write(folder / "Audio/main_theme.wav", theme(), 0.4f);
}
