// What a tab shows until the answer to its question is there: on a slow line the player reads that it is coming, and doesn't take
// what he has left, with buttons that look alive, for what he has chosen.
//   Waiting waiting{*this, "ranks", "none"};
//   ... waiting.begin(send_msg_22_1(board), "再次点击页签重试"); ... waiting.end(); ...
#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "base/request_end.h"
#include "base/widgets.h"

class Waiting {
 public:
  Waiting(const Widgets& page, Tag content, Tag words);  // a text that stands in its place
  void begin(const Sent&, std::string_view ifLost);  // if nothing comes, the player reads what he can do
  void end();
  explicit operator bool() const { return lasts != nullptr; }

 private:
  void say(std::string_view);

  const NodeRef content;
  const Ref<Label> words;
  std::shared_ptr<bool> lasts;
  Timer noticed;
};
