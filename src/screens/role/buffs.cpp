// The buffs and ailments of a role, with the time that they still last.
#include <algorithm>
#include <tuple>

#include "base/roles.h"
#include "base/screen.h"
#include "base/server_clock.h"
#include "screens/role.h"
#include "state/buffs.h"

namespace {

class BuffRow : public Row<BuffRecord> {
 public:
  BuffRow() : Row("角色状态") {}
  void draw(const BuffRecord& buff) override {
    const TableRow row = buff.row();
    picture("icon", "res/UIEditor/Ostrel/bufficon/" + row["状态图标|Statusicon"] + ".jpg");
    write("effect", row["状态文字说明ID|StatustextdescriptionID"]);
    tick();
  }
  void tick() const {
    const TableRow row = entry().row();
    const double left = entry().ends - server.clock();
    const std::string suffix = entry().lasts() ? markup(22, COLOR_RICH::Green, "(永久)")
                               : left <= 0     ? markup(22, COLOR_RICH::Red, "(0秒)")
                                               : markup(22, COLOR_RICH::Red, "(" + formatTime(left) + ")");
    write("state", markup(22, row["是否增益状态|isGoodAdd"] == 1 ? COLOR_RICH::Blue : COLOR_RICH::Red,
                    shownName(row["状态名称|statusname"])) +
                 suffix);
  }

 private:
  Timer ticking = every(1, [this] { tick(); });
};

class BuffList : public Page {
 public:
  explicit BuffList(int role) : Page("角色状态显示"), role(role) {
    onTap("close", Sound::close, [this] { close(); });
    listen(buffsChanged, [this] { update(); });
    update();
  }
  void update() override {
    std::vector<BuffRecord> shown = buffsOf(role);
    if (shown.empty()) return close();
    showIf(shown.size() > 3, "more");
    std::erase_if(shown,
                  [](const BuffRecord& buff) { return buff.row()["是否在客户端显示|clientVisible"] != 1; });
    std::ranges::stable_sort(shown, {}, [](const BuffRecord& buff) {
      return buff.showLevel > 0 ? std::tuple(0, double(buff.showLevel))
                                : std::tuple(1, -buff.row()["SortWeight"].number());
    });
    list("states").renew<BuffRow>(std::move(shown), {.gap = 8});
  }

 private:
  const int role;
};

// One for the hero, and one for whoever he looks at.
struct BuffDetail : BuffList {
  BuffDetail() : BuffList(PlayerPool.heroId) {}
};
struct OtherBuffDetail : BuffList {
  using BuffList::BuffList;
};
Slot<BuffDetail> own;
Slot<OtherBuffDetail> others{[] { return UI_OtherBuffDetail(PlayerPool.heroId); }};

}  // namespace

NodeRef UI_BuffDetail() { return buffsOf(PlayerPool.heroId).empty() ? NodeRef() : own.open(); }
NodeRef UI_OtherBuffDetail(int role) { return buffsOf(role).empty() ? NodeRef() : others.open(role); }
