// A menu of words, such as the actions for another player. A tap elsewhere closes it.
//   PushUI(UI_WordMenu({{"踢出队伍", kick}}, root()));
#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/ref.h"

class Node;

struct WordChoice {
  std::string words;
  std::function<void()> act;
  bool able = true;
  bool stays = false;  // the menu stays open after this choice
};
// Opens a menu beside the row that was tapped, or in the middle of the screen. Returns nothing without choices, or if a menu is
// open.
NodeRef UI_WordMenu(std::vector<WordChoice>, NodeRef beside = {});
void CloseUI_WordMenu();
// Places the frame of a menu beside a row.
void standBeside(Node& frame, const NodeRef& row);
