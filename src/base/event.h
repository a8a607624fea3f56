// Events carry news from the lower layers to the screens: a state record raises one when it has changed, and pages listen.
//   inline Event<> missionsChanged;                               // in the record's header
//   const Listening redraw = missionsChanged.listen([] { ... });  // for as long as the client runs
//   listen(missionsChanged, [this] { update(); });                // in a page, until it closes
#pragma once
#include <functional>
#include <memory>
#include <vector>

// A registration: destroying it ends the listening.
using Listening = std::shared_ptr<void>;

// What all events have in common, so that it is compiled only once.
class Listeners {
 public:
  ~Listeners();
  void add(const Listening&);
  std::vector<std::weak_ptr<void>> present();

 private:
  std::vector<std::weak_ptr<void>> all;
};

template <class... Arguments>
class Event {
 public:
  using Listener = std::function<void(Arguments...)>;

  [[nodiscard]] Listening listen(Listener listener) {
    const Listening kept = std::make_shared<Listener>(std::move(listener));
    listeners.add(kept);
    return kept;
  }

  // Listeners may be added and removed while the event is raised.
  void operator()(const Arguments&... arguments) {
    for (const std::weak_ptr<void>& known : listeners.present())
      if (const Listening listener = known.lock()) (*static_cast<Listener*>(listener.get()))(arguments...);
  }

 private:
  Listeners listeners;
};
