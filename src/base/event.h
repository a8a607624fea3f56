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

template <class... Arguments>
class Event {
 public:
  using Listener = std::function<void(Arguments...)>;

  [[nodiscard]] Listening listen(Listener listener) {
    auto kept = std::make_shared<Listener>(std::move(listener));
    listeners.push_back(kept);
    return kept;
  }

  // Listeners may be added and removed while the event is raised.
  void operator()(const Arguments&... arguments) {
    std::erase_if(listeners, [](const auto& listener) { return listener.expired(); });
    for (const std::weak_ptr<Listener>& known : std::vector(listeners))
      if (const std::shared_ptr<Listener> listener = known.lock()) (*listener)(arguments...);
  }

 private:
  std::vector<std::weak_ptr<Listener>> listeners;
};
