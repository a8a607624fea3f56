// Heroes as they stand on a screen: drawn in layers that breathe.
#pragma once
#include <string>
#include <string_view>

#include "engine/animated.h"

class Figure : public Animated {
 public:
  Figure() = default;
  explicit Figure(std::string_view drawing);  // "warrior_male"; its layers lie in res/skin/figures

  // Plays an animation again and again. Until then the figure stands still.
  void play(std::string_view animation);
  const std::string& animation() const { return played; }

  void pass(float seconds) override;

 private:
  std::string played;
  float time = 0;
};

// By the name of a role model, such as "NanZhanShi/ZhanShi".
Held<Figure> Create_BoneAni(std::string_view model);
