// Closes a page's question when the page closes later, by itself or because of a message. If the page closes with the same tap
// that asks, the question stays. The question of a panel beside the world ends when the hero leaves the map, since such panels
// open and close while he walks.
//   Asker asker{*this};  // a member of the page that asks
#pragma once
#include <optional>

#include "base/page.h"
#include "engine/stage.h"

class Asker {
 public:
  explicit Asker(Page& question);
  bool asksInVain() const;  // whether the server hasn't answered the last request of this button
  // Exists while the player's answer is carried out. Another question that is asked meanwhile belongs to the same page. The
  // button that has led to the question waits for the requests that are sent meanwhile, so that the player can't ask for the same
  // thing again before the server has answered.
  class Answer {
   public:
    explicit Answer(const Asker&);
    ~Answer();

   private:
    std::optional<HandlerAtWork> button;
  };

 private:
  NodeRef button, page;  // that have led to the question
  Timer watching;
};

// Questions that are asked while this object exists concern the hero, not a page. They stay open when the page closes.
struct OutlivesAsker : HandlerAtWork {
  OutlivesAsker() : HandlerAtWork(stage()) {}
};
