// Whoever asks the player something takes the question along when he closes later, by himself or with the news. A page that
// closes with the very tap that asks leaves its question behind. What a panel beside the world has asked ends with the map, for
// the panel comes and goes while the hero walks about.
//   Asker asker{*this};  // of a page that asks
#pragma once
#include "base/page.h"
#include "engine/stage.h"

class Asker {
 public:
  explicit Asker(Page& question);
  // What the answer to the question asks next is asked by the same page.
  struct Answer {
    explicit Answer(const Asker&);
    ~Answer();
  };

 private:
  NodeRef page;  // whose button is at work
  Timer watching;
};

// What is asked while this lives concerns the hero, and not the page: it stays when that is gone.
struct OutlivesAsker : HandlerAtWork {
  OutlivesAsker() : HandlerAtWork(stage()) {}
};
