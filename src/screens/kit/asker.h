// A page that asks the player something closes its question when it closes later, by itself or with the news. If it closes with
// the very tap that asks, the question stays. What a panel beside the world has asked ends with the map, for the panel comes and
// goes while the hero walks about.
//   Asker asker{*this};  // of a page that asks
#pragma once
#include <optional>

#include "base/page.h"
#include "engine/stage.h"

class Asker {
 public:
  explicit Asker(Page& question);
  bool asksInVain() const;  // the button has asked for something before, of which nothing has been heard yet
  // While this lives, the player's answer is acted on. What that asks next is asked by the same page; and the button that has led
  // to the question waits with what is sent now, so that nobody is asked about it once more before the server has answered.
  class Answer {
   public:
    explicit Answer(const Asker&);
    ~Answer();

   private:
    std::optional<HandlerAtWork> button;
  };

 private:
  NodeRef button, page;  // that have asked
  Timer watching;
};

// What is asked while this lives concerns the hero, and not the page: it stays when that is gone.
struct OutlivesAsker : HandlerAtWork {
  OutlivesAsker() : HandlerAtWork(stage()) {}
};
