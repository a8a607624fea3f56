// A panel of picture buttons, as the HUD's menus show it. Who opens it places it, moves it and closes it.
#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/node.h"

struct MenuEntry {
  std::string resPath;  // the button's picture
  std::function<void()> clickFunc;
  std::string tips = {};  // picture of its badge: redDot, or another one
  int funId = 0;          // the inscriptions' tells what they hold back
  int tag = -1;
};
inline constexpr const char* redDot = "res/UIEditor/Zhujiemian/xiaotishi2.png";

class MenuView : public Node {
 public:
  // Takes the size that it needs. The first entries stand on top; without entries it stays empty.
  void InitBtn(const std::vector<MenuEntry>&, int perRow = 5);

 private:
  void buildFrame(int rows, int columns);
  Size tile{96, 96}, corner{16, 16};
};
