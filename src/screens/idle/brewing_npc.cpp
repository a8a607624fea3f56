// The dialog of the NPC who teaches the hero to brew.
#include "base/screen.h"
#include "screens/kit/npc_panel.h"
#include "state/brewing.h"
#include "state/npcs.h"
#include "world/roles.h"

namespace {

class MakeWine_Npc : public NpcPanel {
 public:
  explicit MakeWine_Npc(int npc) : NpcPanel(npc) {
    for (const int button : others) hide({button});
    write(words, mydb_npcgen_tbl[npc]["NPC下面的对话|NPCdialogue"]);
    onTap(confirm, [this] {
      // The dialog closes without waiting for the answer. The opener of the brewing page refuses
      // until MakeWineInfo->active is set.
      send_msg_pbQueryMakeWineOpt(EMWOT_ACTIVE);
      close();
    });
  }
};

Slot<MakeWine_Npc> dialog{[] { return dialog.open(brewer); }};
const Listening talks = npcTouched.listen([](const RoleRef<Role>& npc) {
  // npcTouched isn't limited to the brewer, so other NPCs are passed over here.
  if (npc->crettypeid == brewer) PushUI(dialog.open(brewer));
});

}  // namespace
