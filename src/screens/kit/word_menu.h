// A menu of a few words, such as what can be done about another player. A tap elsewhere closes it.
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
  bool stays = false;  // the menu is still there afterwards
};
// Beside the row that was tapped, or in the middle. Nothing without choices, or while one is open.
NodeRef UI_WordMenu(std::vector<WordChoice>, NodeRef beside = {});
void CloseUI_WordMenu();
// Puts the frame of any such menu there.
void standBeside(Node& frame, const NodeRef& row);
