// Townsfolk who have no quest for the hero have a word for him, and some a service.
#include <algorithm>

#include "base/function_gate.h"
#include "base/roles.h"
#include "base/screen.h"
#include "screens/events.h"
#include "screens/kit/npc_panel.h"
#include "screens/shop.h"
#include "screens/sieges.h"
#include "state/quests.h"
#include "state/timed_events.h"

namespace {

constexpr struct Townsman {
  int npc;
  const char* offers;  // a button says so
  void (*serve)();
} townsfolk[] = {
    {52101, "精炼装备", [] { FunctionOpen.OpenPanelByFunctionId(12); }},
    {52102, "购买药品", [] { PushUI(UI_shopMain(mall)); }},
    {52103, "打开仓库", [] { FunctionOpen.OpenPanelByFunctionId(74); }},
    {52104, "拜见城主", openRoyalCity},
    {52105, "后会有期", [] {}},
    {52201, "后会有期", [] {}},
    {52501, "重装使者", [] { PushUI(UI_EquipEnvoy(tEquipEnvoy)); }},
};

class TownsmanTalk : public NpcPanel {
 public:
  explicit TownsmanTalk(const Townsman& man) {
    for (const Tag button : others) hide({button});
    write(words, mydb_npcgen_tbl[man.npc]["NPC下面的对话|NPCdialogue"]);
    write("confirm text", man.offers);
    onTap(confirm, [this, &man] {
      close();
      man.serve();
    });
  }
};

Slot<TownsmanTalk> dialog{[] { return dialog.open(townsfolk[0]); }};
const Listening talks = npcTouched.listen([](const RoleRef<Role>& npc) {
  const int id = npc->crettypeid;
  const auto man = std::ranges::find(townsfolk, id, &Townsman::npc);
  if (man != std::end(townsfolk) && !questOfNpc(id) && !isRingOfNpc(id)) PushUI(dialog.open(*man));
});

}  // namespace
