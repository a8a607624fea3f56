// Heroes as they stand on a screen: drawn in layers that breathe.
#pragma once
#include <string>
#include <string_view>

#include "base/cell.h"
#include "engine/animated.h"

class Image;

// What else can be seen of a hero. Numbers name looks, which differ in colour; 0 none.
struct Finery {
  int wings = 0;
  int fashion = 0;
  int dragonSoul = 0;
  int weapon = 0;        // in place of his own
  bool golden = false;   // his weapon glows
  int wholeBody = 0;     // he is another being altogether
  bool operator==(const Finery&) const = default;
};

class Figure : public Animated {
 public:
  Figure() = default;
  explicit Figure(std::string_view drawing, const Finery& = {});  // "warrior_male"; its layers lie in res/skin/figures

  // Plays an animation again and again. Until then the figure stands still.
  void play(std::string_view animation);
  const std::string& animation() const { return played; }

  void pass(float seconds) override;

 private:
  struct Layers {
    Image *shadow = nullptr, *wings = nullptr, *back = nullptr, *body = nullptr, *fashion = nullptr,
          *weapon = nullptr, *dragon = nullptr;
  } layers;
  std::string played;
  float time = 0;
};

// The picture that "形象|Figure" of a table names: by its path, or by its name in skin/figures. Where it names none, or one that
// isn't there, the other one.
std::string figurePicture(const Cell& named, std::string_view otherwise);

// By the name of a role model, such as "NanZhanShi/ZhanShi".
Held<Figure> Create_BoneAni(std::string_view model);
