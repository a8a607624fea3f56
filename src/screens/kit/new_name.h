// Names that players give to their heroes and guilds.
#pragma once
#include <string>
#include <string_view>

#include "base/text.h"
#include "state/role_names.h"

// Why a name isn't allowed; "" if it is.
inline std::string_view whyRefused(const std::string& name) {
  if (utf2asc(name).empty()) return "名字不能为空字符，请重新输入";
  if (name.find(' ') != name.npos || name.find("　") != name.npos) return "名字不能包含空格字符，请重新输入";
  static const std::string tooLong = "名字长度不能超过" + std::to_string(longestName / 2) + "个汉字，请重新输入";
  if (displayWidth(name) > longestName) return tooLong;
  if (asc2utf(utf2asc(name)) != name) return "名字含有无法使用的字符，请重新输入";
  return "";
}
