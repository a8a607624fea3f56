// Slides out below the hero's panel: whom his attacks can harm.
#include "screens/hud/pk_mode.h"

#include <algorithm>

#include "base/map.h"
#include "base/roles.h"
#include "base/screen.h"
#include "screens/sieges.h"
#include "state/pk.h"

namespace {

constexpr int panel = 57127, warning = 65512;
constexpr float slideTime = 0.45f;

struct Mode {
  int mode, button, title, line;
  const char *colour, *name, *meaning, *confirmed;
};
constexpr Mode modes[] = {
    {0, 45005, 47335, 44704, "220-169-64-255", "【和平】", "不对任何玩家造成伤害", "切换为和平模式，不对任何玩家造成伤害"},
    {4, 64681, 52088, 28410, "230-69-4-255", "【全体】", "对任何玩家均造成伤害", "切换为全体模式，对任何玩家均造成伤害"},
    {3, 17683, 49331, 335, "51-190-249-255", "【行会】", "对行会外的玩家造成伤害", "切换为行会模式，对行会外的玩家造成伤害"},
    {1, 56642, 897, 16267, "22-210-63-255", "【善恶】", "只对灰名和红名玩家造成伤害",
     "切换为善恶模式，只对红名和灰名玩家造成伤害"},
    {2, 52966, 807, 31464, "163-53-210-255", "【组队】", "对队伍外的玩家造成伤害",
     "切换为组队模式，只对非队友玩家造成伤害"},
};

class PkMode : public Page {
 public:
  PkMode() : Page("PK模式") {
    onTap(99999, [this] { slideBack(); });
    for (const Mode& mode : modes) {
      write(mode.title, markup(22, mode.colour, mode.name));
      write(mode.line, markup(20, "250-250-250-255", mode.meaning));
      onTap(mode.button, [this, &mode] { choose(mode); });
    }
    write(warning, "恶意杀死其他玩家将受到系统惩罚");
    mark(PlayerPool.getHero()->pkMode);
    widget(panel)->moveBy(0, height());
    widget(panel)->run(moveBy(slideTime, {0, -height()}).ease(Ease::exponentialOut));
  }

 private:
  float height() const { return widget(panel)->size().height; }

  void mark(int current) {
    for (const Mode& mode : modes) widget<Image>(mode.button)->wear(mode.mode == current ? "row.on" : "row.off");
  }

  void choose(const Mode& mode) {
    slideBack();
    const int level = mydb_quanju_tbl[1]["值(必填)|value"];
    if (PlayerPool.getHero()->dwLevel < level)
      return PushMsg("未达到" + std::to_string(level) + "级之前无法切换PK模式");
    mark(mode.mode);
    changePkMode(mode.mode);
  }

  void slideBack() {
    root().setEnabled(false);
    widget(panel)->run(sequence({moveBy(slideTime, {0, height()}), call([this] { close(); })}));
  }
};

Slot<PkMode> page;

const Listening confirmed = pkModeConfirmed.listen([](int now) {
  if (const auto mode = std::ranges::find(modes, now, &Mode::mode); mode != std::end(modes)) PushMsg(mode->confirmed);
});

}  // namespace

void openPkMode() {
  constexpr int fixed[] = {31, 50, 54};  // maps' special marks
  if (siegeForbids(InCamp::free)) return;
  if (std::ranges::count(fixed, Map_GetNowMapData().nSpecialMark)) return PushMsg("PK模式不可更改");
  PushUI(page.open());
}
