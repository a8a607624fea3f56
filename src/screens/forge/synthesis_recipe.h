// The part of the synthesis screen that shows a recipe: what goes into it, and the button that makes it. For equipment the
// player gives single pieces. They lie in the slots by themselves when he comes to the recipe, and a tap on a slot changes
// them.
#pragma once
#include <array>
#include <optional>
#include <vector>

#include "base/widgets.h"
#include "state/synthesis.h"

class RecipeView {
 public:
  explicit RecipeView(const Widgets& page);  // which has the widgets
  void show(const Recipe&);
  bool shows(const Recipe& other) const { return recipe && recipe->id() == other.id(); }
  void draw();  // as the bag is now

 private:
  void fillSlots();
  bool isFull() const;
  void showPiece(int slot, const Material&) const;
  void showMaterial(int slot, const Material&) const;
  void showConditions() const;
  void choosePiece(int slot);
  void make();
  void celebrate(const Recipe& made, const std::vector<int>& given);

  const Widgets& page;
  std::optional<Recipe> recipe;
  std::vector<Material> materials;
  std::array<std::int64_t, mostMaterials> pieces{};  // 0: none
  bool emptied = false;                              // by the player: no other piece is put there by itself
};
