// The part of the synthesis screen that runs a chain of recipes: what it makes, and the button for it.
#pragma once
#include <optional>

#include "base/widgets.h"
#include "state/synthesis.h"

class ChainView {
 public:
  explicit ChainView(const Widgets& page);  // which has the widgets
  void draw(std::optional<RecipeChain>);

 private:
  void run();
  const Widgets& page;
  std::optional<RecipeChain> chain;
};
