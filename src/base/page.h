// A screen: one class, private to its file. Opening it constructs it, closing it destroys it, and what it
// started ends with it.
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

  virtual void update() {}  // redraws from what the state records say now

  // May be called from the page's own handlers: the page disappears at once, and its members live until the event has been dealt
  // with. When the hero comes into an instance or to a boss, screens/world/entering.cpp closes all pages; one that belongs to its
  // map listens to `mapChanged` (base/world.h), and closes itself.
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

  // What only happens while this page is open: for answers from the web.
  template <class Function>
  auto whileOpen(Function function) {
    return [alive = std::weak_ptr(life), function = std::move(function)](const auto&... arguments) {
      if (alive.lock()) function(arguments...);
    };
  }

  virtual void closed() {}  // what others have to learn at once, when the page is out of its slot

 private:
  friend class SlotBase;
  void keep(Timer);
  SlotBase* slot = nullptr;
  std::vector<Timer> timers;
  std::vector<Listening> listening;
  std::shared_ptr<int> life = std::make_shared<int>();
  bool coversHud = false;
};

// Holds the one open copy of a screen, if any. All slots stand in one register, so that logout, tests and
// pictures find every screen by its name.
class SlotBase {
 public:
  const std::string& name() const { return screen; }
  explicit operator bool() const { return page != nullptr; }
  NodeRef root() const { return page ? NodeRef(page->root()) : NodeRef(); }
  void close();
  void update() { if (page) page->update(); }
  void setVisible(bool visible) { root()->setVisible(visible); }
  bool visible() const { return page && page->root().visible(); }
  bool hidesHud() const { return page && page->coversHud; }
  void uncover();  // closes what lies over it
  // Opens the screen as a player might find it; for pictures and tests.
  virtual NodeRef openSample() = 0;

 protected:
  explicit SlotBase(std::string name);
  NodeRef hold(std::shared_ptr<Page>);
  // For a screen that is open already, beneath others. A page is uncovered, for those above it close. A window, or a page that is
  // to show something else, closes. True: it is to be opened anew.
  bool opensAnew(bool forSomethingElse);

  std::shared_ptr<Page> page;

 private:
  std::vector<SlotBase*> over() const;
  std::string screen;
};

const std::vector<SlotBase*>& screens();
SlotBase* findScreen(std::string_view name);  // by its name or the name of its open layout

// The name of a type as it is written in the code, without its scope.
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
  // For screens that need arguments: how to open one for a picture.
  explicit Slot(std::function<NodeRef()> sample) : SlotBase(typeName<T>()), sample(std::move(sample)) {}

  // The new screen's root for PushUI, or nothing when it is open already.
  template <class... Arguments>
  NodeRef open(Arguments&&... arguments) {
    if (opening || (page && !opensAnew(sizeof...(arguments) > 0))) return {};
    opening = true;
    std::shared_ptr<Page> opened = std::make_shared<T>(std::forward<Arguments>(arguments)...);
    opening = false;
    return hold(std::move(opened));
  }
  T* operator->() { return static_cast<T*>(page.get()); }  // only while it is open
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
