// What the player reads until the answer to a page's question is there: that it is coming, and that it hasn't come, with a
// button to ask again. So he doesn't take a bare page, or the tab that he has left, for what he has asked for.
//   Waiting waiting{*this, "ranks"};
//   ... waiting.ask([] { send_msg_22_1(board); }); ... waiting.end(); ...
#pragma once
#include <functional>
#include <memory>
#include <string_view>

#include "base/request_end.h"
#include "base/widgets.h"

class Waiting {
 public:
  // In the place of this content; or above all that the page knows already.
  Waiting(const Widgets& page, Tag content);
  explicit Waiting(const Widgets& page);
  void ask(std::function<void()> question);  // sends it now, and again when he wants that
  void end();
  explicit operator bool() const { return lasts != nullptr; }

 private:
  Waiting(const Widgets& page, NodeRef content);
  void say(std::string_view, bool mayAskAgain = false);

  const NodeRef content;
  const Widgets notice;
  std::function<void()> question;
  std::shared_ptr<bool> lasts;
  Timer noticed;
};
