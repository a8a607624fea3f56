// The dialog of an NPC in the spring race. The player's answer sends the hero on to the next NPC.
#include "base/screen.h"
#include "screens/kit/npc_panel.h"
#include "state/npcs.h"
#include "state/spring_race.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

class Racing_Mission : public NpcPanel {
 public:
  explicit Racing_Mission(int npc) : NpcPanel(npc) {
    hide({"close"});
    int& line = SpringRaceInfo->missionId;
    if (line == -1) line = 1;
    const TableRow row = mydb_jingsu_npc_tbl[npc];
    write(words, row["对话文本" + std::to_string(line)]);
    for (const int button : others) hide({button});
    write(caption, row["按钮文字"], Align::centre);
    onTap(confirm, [this, npc] {
      if (npc) send_msg_21_28(npc);
      close();
    });
  }

 private:
  static constexpr int caption = 26001;
};

Slot<Racing_Mission> dialog{[] { return dialog.open(firstRaceNpc); }};
const Listening talks = npcTouched.listen([](const RoleRef<Role>& npc) {
  if (Map_GetNowMapData().nSpecialMark == MapMark::springRace) PushUI(dialog.open(npc->crettypeid));
});

}  // namespace
