/*
 * Ties each open page to its slot and takes it down again. Slots register themselves when
 * constructed and are never removed from the list, so they must last as long as the program.
 * hold() connects page and slot, close() separates them before it removes the root.
 */
#include "base/page.h"

#include <algorithm>

#include "base/covered.h"
#include "base/request_end.h"
#include "base/screen_stack.h"
#include "engine/sight.h"
#include "engine/stage.h"

namespace {

auto& all() {
  static auto& slots = *new std::vector<SlotBase*>;
  return slots;
}

}  // namespace

Page::Page(std::string_view layout) : Widgets(layout) {}
Page::~Page() = default;

void Page::close() {
  if (slot) slot->close();
}

void Page::keep(Timer timer) {
  std::erase_if(timers, [](const Timer& earlier) { return !earlier.running(); });
  timers.push_back(std::move(timer));
}

void Page::hideHud() {
  if (std::exchange(coversHud, true)) return;
  HideMainUI();
}

SlotBase::SlotBase(std::string name) : screen(std::move(name)) { all().push_back(this); }

NodeRef SlotBase::hold(std::shared_ptr<Page> opened) {
  page = std::move(opened);
  page->slot = this;
  return page->root();
}

void SlotBase::close() {
  if (!page) return;
  // The slot is emptied first, so a second close() during the steps below returns at once.
  const std::shared_ptr<Page> closing = std::exchange(page, nullptr);
  keepForNow(closing);
  closing->slot = nullptr;
  closing->life.reset();
  closing->timers.clear();
  closing->listening.clear();
  const Node* const layer = closing->root().parent();
  if (layer && layer->parent() == &stage()) {  // a page inside another page belongs to that one
    leavesSight(closing->root());
    if (handled()) turnElsewhere();
  }
  closing->root().remove();
  absent<Node>().parent()->stopActions();  // actions that the page has started on widgets that its layout lacks
  if (closing->coversHud) ShowMainUI();
  // Comes last, when the slot is empty, so closed() may open the same screen anew.
  closing->closed();
}

std::vector<SlotBase*> SlotBase::over() const {
  std::vector<SlotBase*> found;
  if (!page) return found;
  for (const NodeRef& window : windowsOver(page->root()))
    for (SlotBase* slot : all())
      if (slot->root() == window) found.push_back(slot);
  return found;
}

void SlotBase::uncover() {
  // over() returns a copy, so closing one window may close others meanwhile: a slot that is empty
  // by then ignores the call.
  for (SlotBase* slot : over()) slot->close();
}

// Without arguments, a covered page only comes to the front (false). With arguments, or if it is a
// window, it is closed (true) and Slot::open() constructs it again.
bool SlotBase::makeWay(bool forSomethingElse) {
  if (!handled() || over().empty()) return false;
  if (hidesHud() && visible()) {  // a hidden page stays below the one that hides it
    uncover();
    if (!forSomethingElse) return false;
  }
  close();
  return true;
}

const std::vector<SlotBase*>& screens() { return all(); }

SlotBase* findScreen(std::string_view name) {
  for (SlotBase* slot : all())
    if (slot->name() == name || (*slot && slot->root()->name == name)) return slot;
  return nullptr;
}
