// A page that asks the player something closes its question when it closes later, by itself or with the news. If it closes with
// the very tap that asks, the question stays. What a panel beside the world has asked ends with the map, for the panel comes and
// goes while the hero walks about.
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
