// Registers what a tap on a link in a text does, by the link's action word (engine/markup.h). Declare it in the file of the
// screen that it opens:
//   const LinkAction settings{"打开设置面板", [](auto&) { PushUI(UI_Seting_Main()); }};
#pragma once
#include <functional>
#include <string>
#include <string_view>

class LinkAction {
 public:
  LinkAction(std::string_view word, std::function<void(const std::string& parameter)> run);
};
