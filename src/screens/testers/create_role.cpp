// A simple form for a new character with a class and a name. The character is always male and in the first zone.
#include "base/screen.h"
#include "state/session.h"

namespace {

class CreateRole : public Page {
 public:
  CreateRole() : Page("创建角色") {
    for (int i = 0; i < classes; ++i) onTap(nth("class", i), [this, i] { choose(i); });
    onTap("create", [this] {
      constexpr int man = 1, firstZone = 1;
      SendMsg_1_9(utf2asc(widget<Edit>("name")->text()), man, firstZone, job);
    });
    listen(characterRefused, [](int message) { PushMsg(message); });
    listen(worldOpen, [this] { close(); });
    choose(0);
  }

 private:
  static constexpr int classes = 3;  // in the order of their codes

  void choose(int chosen) {
    job = chosen;
    for (int i = 0; i < classes; ++i)
      widget(nth("class", i))->setTint(i == chosen ? Colour{255, 0, 0, 255} : Colour{255, 255, 255, 255});
  }

  int job = 0;
};

Slot<CreateRole> form;

}  // namespace
