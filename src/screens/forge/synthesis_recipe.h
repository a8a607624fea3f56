// The part of the synthesis page that shows a recipe: its materials, and the button to make the product. If the materials are
// equipment, each slot takes a certain piece. The slots are filled automatically, and a tap on a slot lets the player choose
// another piece.
#pragma once
#include <array>
#include <optional>
#include <vector>

#include "base/widgets.h"
#include "state/synthesis.h"

class RecipeView {
 public:
  explicit RecipeView(const Widgets& page);  // `page` contains the widgets
  void show(const Recipe&);
  bool shows(const Recipe& other) const { return recipe && recipe->id() == other.id(); }
  void draw();  // shows the present items of the bag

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
  bool emptied = false;                              // the player has emptied a slot: then none are filled automatically
};
