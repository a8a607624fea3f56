// The NPC at the entrance of the dream land, who takes the hero to its floors.
#include "base/globals.h"
#include "base/screen.h"
#include "screens/kit/npc_panel.h"
#include "screens/shop.h"
#include "state/brewing.h"
#include "state/entrances.h"
#include "state/help_texts.h"
#include "state/npcs.h"
#include "world/roles.h"

namespace {

constexpr int buyWine = 24751;
// Pairs each button with its floor. The constructor and update() both run through this table, so a
// floor added here gets its handler and its visibility together.
constexpr std::pair<int, int> floors[] = {{53501, EDDLF_2}, {51177, EDDLF_3}, {5013, EDDLF_4}};

class DrunkDreamLand_Npc : public NpcPanel {
 public:
  explicit DrunkDreamLand_Npc(int npc) : NpcPanel(npc), npc(npc) {
    onTap(confirm, [this] {
      activateSevenSouls();
      close();
    });
    for (const auto& [button, floor] : floors)
      onTap(button, [this, floor = floor] {
        send_msg_stQueryDDLEnter(floor, false);
        close();
      });
    onTap(buyWine, [] { PushUI(UI_QuickPurchase(mydb_quickpurchase_tbl[globalValue(Global::wine)]["商品ID"])); });
    listen(sevenSoulsChanged, [this] { update(); });
    update();
  }

  // The dialog has two states. Before activation it shows the NPC's own words and the button to
  // confirm; afterwards, a help text, the floors, the purchase of wine and the drunk value. The
  // event sevenSoulsChanged switches between them while the dialog is open.
  void update() override {
    const bool active = SevenSoulInfo->bactived;
    showIf(!active, confirm);
    showIf(active, buyWine);
    for (const auto& [button, floor] : floors) showIf(active, button);
    write(words, active ? mydb_shuoming_tbl[9]["文本内容"] : mydb_npcgen_tbl[npc]["NPC下面的对话|NPCdialogue"]);
    if (active)
      write("drunk value",
            markup(22, COLOR_RICH::White, "当前醉酒值：") + markup(22, COLOR_RICH::Green, SevenSoulInfo->curdrunkval));
  }

 private:
  const int npc;
};

Slot<DrunkDreamLand_Npc> dialog{[] { return dialog.open(dreamWarden); }};
const Listening talks = npcTouched.listen([](const RoleRef<Role>& npc) {
  if (npc->crettypeid == dreamWarden) PushUI(dialog.open(dreamWarden));
});

}  // namespace
