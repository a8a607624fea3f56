// The part of the synthesis screen that runs a chain of recipes: what it makes, and the button for it.
#pragma once
#include <optional>

#include "base/widgets.h"
#include "state/synthesis.h"

class ChainView {
 public:
  explicit ChainView(const Widgets& page);  // which has the widgets
  void draw(std::optional<RecipeChain>);
  void made();  // the server says so; by now the player may look at another one

 private:
  void run();
  const Widgets& page;
  std::optional<RecipeChain> chain;
  int asked = 0;  // what the first step of the latest request makes, until it is made
};
