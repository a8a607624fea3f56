// The panel beside the world in the treasure vault, where the hero can stay for five minutes.
#include "base/screen.h"
#include "screens/kit/map_panel.h"
#include "state/dungeons.h"
#include "world/map.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{18, White}, green{18, Green}, red{20, Red};

class MoLongLing_TreasureSide : public MapPanel {
 public:
  MoLongLing_TreasureSide()
      : MapPanel({.layout = "魔龙岭探宝3",
                  .leave = "leave",
                  .question = red("是否确定离开当前地图？"),
                  .fold = "fold",
                  .folds = "panel"}) {
    write("hint", white("每日前两个宝箱可以") + green("免费领取") + white("\n花费元宝可以获得多倍奖励"));
    constexpr double stay = 300;
    showTime("time", stay, [](double left) { return red("剩余时间：" + formatTime(left)); }, send_msg_7_35);
  }
};

Slot<MoLongLing_TreasureSide> panel;

PanelPlace place{panel, [] { return Map_GetNowMapData().nSpecialMark == MapMark::treasureVault; }, [] { return panel.open(); }};

}  // namespace
