// Tells the player that a page is waiting for the server, and, if no answer comes, offers a button to ask again. So he doesn't
// mistake an empty page, or the content of the previous tab, for the answer.
//   Waiting waiting{*this, "ranks"};
//   ... waiting.ask([] { sendMsg_22_1(board); }); ... waiting.end(); ...
#pragma once
#include <functional>
#include <memory>
#include <string_view>

#include "base/request_end.h"
#include "base/widgets.h"

class Waiting {
 public:
  // The text replaces `content`. Without it, the text stands above what the page already shows.
  Waiting(const Widgets& page, Tag content);
  explicit Waiting(const Widgets& page);
  // Calls `question` now, and again when the player taps the button. If the page already shows what it asks for (`isKnown`), that
  // stays in sight, and no text tells of the wait.
  void ask(std::function<void()> question, bool isKnown = false);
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
