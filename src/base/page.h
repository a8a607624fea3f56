// A screen is a class derived from Page, private to its file. Opening the screen constructs it, closing destroys it, and its
// timers and listeners end with it.
#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/widgets.h"

class SlotBase;

class Page : public Widgets {
 public:
  explicit Page(std::string_view layout);
  ~Page() override;

  virtual void update() {}  // redraws everything from the state records

  // May be called from the page's own handlers: the page disappears at once, but its members live until the handler has returned.
  // When the hero enters an instance or comes to a boss, screens/world/entering.cpp closes all pages. A page that belongs to one
  // map listens to `mapChanged` (world/world.h) and closes itself.
  void close();

 protected:
  void hideHud();  // for as long as the page is open

  // Timers and listeners that end with the page.
  template <class Function>
  void every(double interval, Function run) {
    keep(::every(interval, std::move(run)));
  }
  template <class Function>
  void after(double seconds, Function run) {
    keep(::after(seconds, std::move(run)));
  }
  template <class... Arguments, class Function>
  void listen(Event<Arguments...>& event, Function listener) {
    listening.push_back(event.listen(std::move(listener)));
  }

  // Wraps a function that is called later, such as the handler of an answer: it does nothing once the page has closed.
  template <class Function>
  auto whileOpen(Function function) {
    return [alive = std::weak_ptr(life), function = std::move(function)](const auto&... arguments) {
      if (alive.lock()) function(arguments...);
    };
  }

  virtual void closed() {}  // called right after the page has closed, to tell others

 private:
  friend class SlotBase;
  void keep(Timer);
  SlotBase* slot = nullptr;
  std::vector<Timer> timers;
  std::vector<Listening> listening;
  std::shared_ptr<int> life = std::make_shared<int>();
  bool coversHud = false;
};

// Holds a screen while it is open; a screen can be open only once. All slots are registered, so that logout, tests and pictures
// find every screen by its name.
class SlotBase {
 public:
  const std::string& name() const { return screen; }
  explicit operator bool() const { return page != nullptr; }
  NodeRef root() const { return page ? NodeRef(page->root()) : NodeRef(); }
  void close();
  void update() {
    if (page) page->update();
  }
  void setVisible(bool visible) { root()->setVisible(visible); }
  bool visible() const { return page && page->root().visible(); }
  bool hidesHud() const { return page && page->coversHud; }
  void uncover();  // closes all windows above the screen
  // Opens the screen with sample arguments, as a player might find it. For pictures and tests.
  virtual NodeRef openSample() = 0;

 protected:
  explicit SlotBase(std::string name);
  NodeRef hold(std::shared_ptr<Page>);
  // Called when a screen is opened that is open already. A page comes to the front by closing the windows above it. A window, or
  // a page that is opened with new arguments, is closed instead, and true is returned: it has to be constructed anew.
  bool makeWay(bool forSomethingElse);

  std::shared_ptr<Page> page;

 private:
  std::vector<SlotBase*> over() const;
  std::string screen;
};

const std::vector<SlotBase*>& screens();
SlotBase* findScreen(std::string_view name);  // by the screen's name, or by the name of its layout while it is open

// The name of a type without its scope.
template <class T>
std::string typeName() {
  std::string_view text = __PRETTY_FUNCTION__;
  text = text.substr(text.find("T = ") + 4);
  text = text.substr(0, text.find_first_of(";]"));
  return std::string(text.substr(text.rfind(':') == text.npos ? 0 : text.rfind(':') + 1));
}

template <class T>
class Slot : public SlotBase {
 public:
  Slot() : SlotBase(typeName<T>()) {}
  // For screens that need arguments: `sample` opens one for a picture.
  explicit Slot(std::function<NodeRef()> sample) : SlotBase(typeName<T>()), sample(std::move(sample)) {}

  // Constructs the screen and returns its root for PushUI. Returns nothing if the screen is open already.
  template <class... Arguments>
  NodeRef open(Arguments&&... arguments) {
    if (opening || (page && !makeWay(sizeof...(arguments) > 0))) return {};
    opening = true;
    std::shared_ptr<Page> opened = std::make_shared<T>(std::forward<Arguments>(arguments)...);
    opening = false;
    return hold(std::move(opened));
  }
  T* operator->() { return static_cast<T*>(page.get()); }  // only while the screen is open
  T* get() { return static_cast<T*>(page.get()); }

  NodeRef openSample() override {
    if (sample) return sample();
    if constexpr (std::is_default_constructible_v<T>) return open();
    else return {};
  }

 private:
  std::function<NodeRef()> sample;
  bool opening = false;
};
