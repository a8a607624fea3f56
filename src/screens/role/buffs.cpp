// A list of the good and bad effects on a role, with their remaining times.
#include <algorithm>
#include <tuple>

#include "base/screen.h"
#include "screens/kit/asker.h"
#include "screens/role.h"
#include "state/buffs.h"
#include "world/roles.h"

namespace {

constexpr Ink green{22, COLOR_RICH::Green}, red{22, COLOR_RICH::Red};

// A row that is as high as its text needs.
class BuffRow : public Widgets {
 public:
  explicit BuffRow(const BuffRecord& buff) : Widgets("角色状态"), buff(buff) {
    const TableRow row = buff.row();
    picture("icon", "res/UIEditor/Ostrel/bufficon/" + row["状态图标|Statusicon"] + ".jpg");
    write("effect", row["状态文字说明ID|StatustextdescriptionID"]);
    const float more = widget<Label>("effect")->textSize().height - widget("effect")->size().height;
    if (more > 0) {
      const Size size{root().size().width, root().size().height + more};
      root().setSize(size);
      widget("ground")->setSize(size);
      for (const Held<Node>& part : widget("ground")->children()) part->moveBy(0, more);  // keeps their distance from the top
    }
    tick();
  }
  void tick() const {
    const TableRow row = buff.row();
    const double left = buff.ends - runTime();
    const std::string suffix = buff.lasts() ? green("(永久)") : left <= 0 ? red("(0秒)") : red("(" + formatTime(left) + ")");
    write("state", markup(22, row["是否增益状态|isGoodAdd"] == 1 ? COLOR_RICH::Blue : COLOR_RICH::Red,
                          shownName(row["状态名称|statusname"])) +
                       suffix);
  }

 private:
  const BuffRecord buff;
};

class BuffList : public Page {
 public:
  explicit BuffList(int role) : Page("角色状态显示"), role(role) {
    onTap("close", Sound::close, [this] { close(); });
    list("states")->setGap(8);
    listen(buffsChanged, [this] { update(); });
    every(1, [this] {
      for (const auto& row : rows) row->tick();
    });
    update();
  }
  void update() override {
    std::vector<BuffRecord> shown = buffsOf(role);
    if (shown.empty()) return close();
    showIf(shown.size() > 3, "more");
    std::erase_if(shown, [](const BuffRecord& buff) { return !buff.isListed(); });
    std::ranges::stable_sort(shown, {}, [](const BuffRecord& buff) {
      return buff.showLevel > 0 ? std::tuple(0, double(buff.showLevel)) : std::tuple(1, -buff.row()["SortWeight"].number());
    });
    ListView states = list("states");
    const float scrolled = states->content().size().height + states->offset();  // distance from the top
    states.clear();
    rows.clear();
    for (const BuffRecord& buff : shown) {
      rows.push_back(std::make_unique<BuffRow>(buff));
      states->append(Held<Node>(&rows.back()->root()));
    }
    states->setOffset(scrolled - states->content().size().height);  // keeps the scrolled place
  }

 private:
  const int role;
  std::vector<std::unique_ptr<BuffRow>> rows;
};

// A page for the hero's effects, and one for those of a player whom he observes.
struct BuffDetail : BuffList {
  BuffDetail() : BuffList(PlayerPool.heroId) {}
};
struct OtherBuffDetail : BuffList {
  using BuffList::BuffList;
  Asker asker{*this};  // closes this page with the panel that shows the player
};
Slot<BuffDetail> own;
Slot<OtherBuffDetail> others{[] { return UI_OtherBuffDetail(PlayerPool.heroId); }};

}  // namespace

NodeRef UI_BuffDetail() { return buffsOf(PlayerPool.heroId).empty() ? NodeRef() : own.open(); }
NodeRef UI_OtherBuffDetail(int role) { return buffsOf(role).empty() ? NodeRef() : others.open(role); }
