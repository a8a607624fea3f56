// The part of the synthesis page for a chain of recipes: the products, and the button to run it.
#pragma once
#include <optional>

#include "base/widgets.h"
#include "state/synthesis.h"

class ChainView {
 public:
  explicit ChainView(const Widgets& page);  // `page` contains the widgets
  void draw(std::optional<RecipeChain>);

 private:
  void run();
  const Widgets& page;
  std::optional<RecipeChain> chain;
};
