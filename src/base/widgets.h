// A widget tree with short functions for its widgets, which go by their names or numbers in the layout:
//   write("price", "12"); onTap("buy", [] { ... });
// Changes to a widget that the layout lacks have no effect; the log mentions it once.
#pragma once
#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>

#include "base/list.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/node.h"
#include "engine/timer.h"

enum class Sound { none, open, close };
void play(Sound);

class Widgets {
 public:
  explicit Widgets(std::string_view layout);
  explicit Widgets(Held<Node> tree) : tree(std::move(tree)) {}
  virtual ~Widgets() = default;
  Widgets(const Widgets&) = delete;

  Node& root() const { return *tree; }
  Ref<Node> widget(Tag tag) const;
  template <class T>
  Ref<T> widget(Tag tag) const {
    T* found = dynamic_cast<T*>(tree->find(tag).get());
    if (!found) reportMissing(tag);
    return found;
  }

  void write(Tag tag, std::string_view markup) const { widget<Label>(tag)->write(markup); }
  void write(Tag tag, std::string_view markup, Align align) const;
  void picture(Tag tag, std::string_view path) const { widget<Image>(tag)->show(path); }
  void show(std::initializer_list<Tag> tags, bool visible = true) const;
  void hide(std::initializer_list<Tag> tags) const { show(tags, false); }
  void showIf(bool condition, Tag tag) const { widget(tag)->setVisible(condition); }
  void enable(std::initializer_list<Tag> tags, bool touchable = true) const;
  void grey(Tag tag, bool grey = true) const;  // disables a button: it looks grey and takes no taps

  template <class Handler>
  void onTap(Tag tag, Handler handler) const {
    onTap(tag, Sound::none, std::move(handler));
  }
  void onTap(Tag tag, Sound sound, std::function<void()> handler) const;

  ListView list(Tag tag) const;

 private:
  void reportMissing(Tag tag) const;
  Held<Node> tree;
};
