// How what happens below reaches the screens above: a state record tells that it has changed, and whoever
// wants to know listens.
//   inline Event<> missionsChanged;                                  // in the record's header
//   const Listening redraw = missionsChanged.listen([] { ... });   // for as long as the client runs
//   listen(missionsChanged, [this] { update(); });                  // in a page, until it closes
#pragma once
#include <functional>
#include <memory>
#include <vector>

// Listens until it is destroyed.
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

  // Listeners may come and go while they are told.
  void operator()(const Arguments&... arguments) {
    std::erase_if(listeners, [](const auto& listener) { return listener.expired(); });
    for (const std::weak_ptr<Listener>& known : std::vector(listeners))
      if (const std::shared_ptr<Listener> listener = known.lock()) (*listener)(arguments...);
  }

 private:
  std::vector<std::weak_ptr<Listener>> listeners;
};
