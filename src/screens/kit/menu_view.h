// A panel of picture buttons for the HUD's menus. Its owner places, moves and closes it.
#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/node.h"
#include "state/features.h"

struct MenuEntry {
  std::string resPath;  // the button's picture
  std::function<void()> clickFunc;
  std::string tips = {};                 // picture of the button's badge: redDot, or another one
  FunctionId function = features::none;  // the feature; that of the inscriptions gets a hint (inscription_hint.h)
  int tag = -1;
};
inline constexpr const char* redDot = "res/UIEditor/Zhujiemian/xiaotishi2.png";

class MenuView : public Node {
 public:
  // Builds the buttons and resizes the panel to them. The first entries are in the top row.
  void InitBtn(const std::vector<MenuEntry>&, int perRow = 5);

 private:
  void buildFrame(int rows, int columns);
  Size tile{96, 96}, corner{16, 16};
};
