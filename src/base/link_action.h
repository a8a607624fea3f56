// What taps on links in texts do, by their action word (engine/markup.h). It stands with what it opens:
//   const LinkAction settings{"打开设置面板", [](auto&) { PushUI(UI_Seting_Main()); }};
#pragma once
#include <functional>
#include <string>
#include <string_view>

class LinkAction {
 public:
  LinkAction(std::string_view word, std::function<void(const std::string& parameter)> run);
};
