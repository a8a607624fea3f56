// Talks with NPCs who have no quest to give or complete at the moment. An NPC with a service offers it. Another one speaks of the
// quest in progress that ends with him, or else says his usual text.
#include <algorithm>

#include "base/screen.h"
#include "screens/events.h"
#include "screens/kit/npc_panel.h"
#include "screens/quests/npc_talk.h"
#include "screens/shop.h"
#include "screens/sieges.h"
#include "state/function_gate.h"
#include "state/npcs.h"
#include "state/quests.h"
#include "state/timed_events.h"
#include "world/roles.h"

namespace {

constexpr struct Townsman {
  int npc;
  FunctionId feature;  // the function id whose row names the NPCs, one in each city
  const char* offers;  // the button's text
  void (*serve)();     // nullptr: the NPC has no service

  bool is(int id) const {
    const Cell npcs = mydb_functionopen_tbl[feature]["挂接npc"];
    if (npc == firstStoryteller && id > npc && id <= lastStoryteller) return true;
    return id > 0 && (id == npc || std::ranges::count(Split(npcs, "|"), id));
  }
} townsfolk[] = {
    {blacksmith, features::none, "精炼装备", [] { FunctionOpen.OpenPanelByFunctionId(features::refining); }},
    {druggist, features::none, "购买药品", [] { PushUI(UI_shopMain(mall)); }},
    {ferryman, features::none, "后会有期", nullptr},
    {trainer, features::none, "后会有期", nullptr},
    {firstStoryteller, features::none, "后会有期", nullptr},
    {0, features::equipmentEnvoy, "重装使者", [] { PushUI(UI_EquipEnvoy(tEquipEnvoy)); }},
    {0, features::homage, "拜见城主", openRoyalCity},
    {0, features::warehouse, "打开仓库", [] { FunctionOpen.OpenPanelByFunctionId(features::warehouse); }},
};

class TownsmanTalk : public NpcPanel {
 public:
  TownsmanTalk(const Townsman& man, int npc) : NpcPanel(npc) {
    for (const Tag button : others) hide({button});
    write(words, mydb_npcgen_tbl[npc]["NPC下面的对话|NPCdialogue"]);
    write("confirm text", man.offers);
    onTap(confirm, [this, &man] {
      close();
      if (man.serve) man.serve();
    });
  }
};

Slot<TownsmanTalk> dialog{[] { return dialog.open(townsfolk[0], townsfolk[0].npc); }};
const Listening talks = npcTouched.listen([](const RoleRef<Role>& npc) {
  const int id = npc->crettypeid;
  if (questOfNpc(id) || isRingOfNpc(id)) return;
  const auto man = std::ranges::find_if(townsfolk, [id](const Townsman& man) { return man.is(id); });
  const bool serves = man != std::end(townsfolk) && man->serve;
  if (!serves && listensTo(*npc))
    for (const auto talkOf : {talkOfQuestUnderWay, talkOfRingUnderWay})
      if (const NodeRef talk = talkOf(*npc)) return PushUI(talk);
  if (man != std::end(townsfolk)) PushUI(dialog.open(*man, id));
});

}  // namespace
