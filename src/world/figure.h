// Pictures of heroes, drawn in layers that move slightly, as if the hero breathed.
#pragma once
#include <string>
#include <string_view>

#include "base/cell.h"
#include "engine/animated.h"

class Image;

// What a hero wears visibly. Numbers choose a look, 0 is none.
struct Finery {
  int wings = 0;
  int fashion = 0;
  int dragonSoul = 0;
  bool armed = true;
  int weapon = 0;       // replaces the weapon of the hero's class
  bool golden = false;  // the weapon glows
  int wholeBody = 0;    // a transformation that replaces the whole picture
  bool operator==(const Finery&) const = default;
};

class Figure : public Animated {
 public:
  Figure() = default;
  explicit Figure(std::string_view drawing, const Finery& = {});  // "warrior_male"; its layers lie in res/skin/figures

  // Repeats an animation. Without one the figure stands still.
  void play(std::string_view animation);

  void pass(float seconds) override;
  void drawTree(Painter&) const override;

 private:
  struct Layers {
    Image *shadow = nullptr, *wings = nullptr, *back = nullptr, *body = nullptr, *fashion = nullptr, *weapon = nullptr,
          *hand = nullptr, *dragon = nullptr;
  } layers;
  std::string played;
  float time = 0;
};

// The picture that the column "形象|Figure" of a table names, by its path or its name in skin/figures. `otherwise` if the column is
// empty or the picture is missing.
std::string figurePicture(const Cell& named, std::string_view otherwise);

// Creates a figure by the name of a role model, such as "NanZhanShi/ZhanShi".
Held<Figure> Create_BoneAni(std::string_view model);
