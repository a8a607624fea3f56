// Who leads the hero into his dreams.
#include "base/roles.h"
#include "base/screen.h"
#include "screens/items.h"
#include "state/brewing.h"
#include "state/entrances.h"

namespace {

constexpr int dreamer = 52301;
constexpr int panel = 58341, mask = 99999, words = 16540, drunkValue = 2;
constexpr int activate = 56593, buyWine = 24751;
constexpr std::pair<int, int> floors[] = {{53501, EDDLF_2}, {51177, EDDLF_3}, {5013, EDDLF_4}};
constexpr float slide = 0.6f;

class DrunkDreamLand_Npc : public Page {
 public:
  explicit DrunkDreamLand_Npc(int npc) : Page("醉酒梦境1") {
    onTap(1, Sound::close, [this] { close(); });
    onTap(mask, [this] {
      root().setEnabled(false);
      widget(panel)->run(sequence({moveBy(slide, {-width(), 0}).ease(Ease::exponentialOut), call([this] { close(); })}));
    });
    onTap(activate, [this] {
      activateSevenSouls();
      close();
    });
    for (const auto& [button, floor] : floors)
      onTap(button, [this, floor = floor] {
        send_msg_stQueryDDLEnter(floor, false);
        close();
      });
    onTap(buyWine, [] {
      constexpr int wine = 588;
      PushUI(UI_QuickPurchase(mydb_quickpurchase_tbl[globalValue(wine)]["商品ID"]));
    });

    const bool active = SevenSoulInfo->bactived;
    showIf(!active, activate);
    showIf(active, buyWine);
    for (const auto& [button, floor] : floors) showIf(active, button);
    static const Table mydb_shuoming_tbl{"shuoming"};
    write(words, active ? mydb_shuoming_tbl[9]["文本内容"] : mydb_npcgen_tbl[npc]["NPC下面的对话|NPCdialogue"]);
    if (active)
      write(drunkValue, markup(22, COLOR_RICH::White, "当前醉酒值：") +
                            markup(22, COLOR_RICH::Green, SevenSoulInfo->curdrunkval));

    widget(panel)->moveBy(-width(), 0);
    widget(panel)->run(moveBy(slide, {width(), 0}).ease(Ease::exponentialOut));
  }

 private:
  float width() const { return widget(panel)->size().width; }
};

Slot<DrunkDreamLand_Npc> dialog{[] { return dialog.open(dreamer); }};
const Listening talks = npcTouched.listen([](const RoleRef<Role>& npc) {
  if (npc->crettypeid == dreamer) PushUI(dialog.open(dreamer));
});

}  // namespace
