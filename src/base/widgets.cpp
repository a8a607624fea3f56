/*
 * Looks up the widgets of one layout tree by tag and changes their text, visibility, touch and
 * look. Each call searches the tree anew, and a failed search is logged before the empty reference
 * goes back to the caller. Lists are filled through a view of their own.
 */
#include "base/widgets.h"

#include <set>

#include "base/layout.h"
#include "base/looks.h"
#include "engine/log.h"
#include "engine/sound.h"

void play(Sound sound) {
  if (sound == Sound::open) playEffect("sound/kaiqiyinxiao.wav");
  if (sound == Sound::close) playEffect("sound/guanbiyinxiao.wav");
}

Widgets::Widgets(std::string_view layout) : tree(LoadUI(layout)) {}

Ref<Node> Widgets::widget(Tag tag) const {
  Ref<Node> found = tree->find(tag);
  if (!found) reportMissing(tag);
  return found;
}

void Widgets::reportMissing(Tag tag) const {
  // Shared by all layouts and kept until the program ends, so opening the same layout again
  // doesn't repeat the message.
  static std::set<std::pair<std::string, int>> told;
  if (!told.emplace(tree->name, tag).second) return;
  const std::string called = tag.name() ? tag.name() : std::to_string(tag);
  reportProblem("layout \"", tree->name, "\" has no such widget: ", called);
}

void Widgets::write(Tag tag, std::string_view markup, Align align) const {
  const Ref<Label> label = widget<Label>(tag);
  label->setAlign(align);
  label->write(markup);
}

void Widgets::show(std::initializer_list<Tag> tags, bool visible) const {
  for (const Tag tag : tags) widget(tag)->setVisible(visible);
}

void Widgets::enable(std::initializer_list<Tag> tags, bool touchable) const {
  for (const Tag tag : tags) widget(tag)->setTouchable(touchable);
}

void Widgets::grey(Tag tag, bool grey) const {
  const Ref<Node> button = widget(tag);
  // Touch and look change together here, whereas enable() changes touch alone.
  button->setTouchable(!grey);
  if (grey) FUN_Shader_HD(button);
  else FUN_Shader_Close(button);
}

void Widgets::onTap(Tag tag, Sound sound, std::function<void()> handler) const {
  widget(tag)->onTap([sound, handler = std::move(handler)] {
    play(sound);
    handler();
  });
}

ListView Widgets::list(Tag tag) const { return ListView(widget<List>(tag)); }

void ListView::write(std::string_view markup) {
  // Only a list whose single entry is a label counts as already written.
  const auto* const before = list->count() == 1 ? dynamic_cast<const Label*>(list->at(0).get()) : nullptr;
  if (before && before->markup() == markup) return;  // keeps the scroll position of a player who is reading
  const Held<Label> text = make<Label>();
  text->setStyle(textLook("body"));
  // The width comes first, because the height of the text is measured after it has been laid out
  // in this width.
  text->setSize({list->size().width, 0});
  text->write(markup);
  text->setSize({list->size().width, std::ceil(text->textSize().height)});
  // The old entries go last, so a markup that points into their text is still valid while it is
  // read.
  list->clear();
  list->append(text);
}
