// Somebody invites the hero into his room.
#include <algorithm>

#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/hud.h"
#include "screens/pavilion.h"
#include "state/pavilion.h"

namespace {

const Listening changed = defendInvitationsChanged.listen(
    [] { g_UpdateShortcutNum(Shortcut::pavilionInvitations, static_cast<int>(DefendSwordInfo->temmTbl.size())); });

}  // namespace

NodeRef openDefendInvitation() {
  using namespace COLOR_RICH;
  if (DefendSwordInfo->temmTbl.empty()) return {};
  const DefendInvitation first = DefendSwordInfo->temmTbl.front();
  const auto words = [](std::string_view colour, std::string_view text) { return markup(24, colour, text); };
  return UI_CommonTipBox(
      words(Orange, plainText(first.leadername)) + words(PaleGold, "邀请您一起挑战\n") +
          words(Orange, std::string(ENUM_DIFFICULTY_NAME[first.hardtype]) + "[守卫剑阁]") +
          words(PaleGold, "是否立即加入?"),
      {.onOk =
           [first] {
             const DefendSwordRecord& now = *DefendSwordInfo;
             // By now it may be to another room of his.
             const auto latest = std::ranges::find(now.temmTbl, first.leadername, &DefendInvitation::leadername);
             const DefendInvitation invitation = latest == now.temmTbl.end() ? first : *latest;
             const bool isThere =
                 now.room && now.room->index == invitation.index && now.myDifficulty == invitation.hardtype;
             if (now.room && !isThere) return PushMsg(alreadyInRoom);  // it goes on waiting
             Send_Msg_28_38(invitation.index, invitation.leadername, invitation.hardtype);
             DefendSwordInfo->temmTbl.clear();
             defendInvitationsChanged();
             PushUI(UI_DefendSword(invitation.hardtype));
           },
       .align = Align::centre,
       .cancelText = "稍 后",
       .okText = "同 意",
       .onClose = [first] {
         g_sendMsg_28_126(first.leadername);
         std::erase_if(DefendSwordInfo->temmTbl,
                       [&](const DefendInvitation& one) { return one.leadername == first.leadername; });
         defendInvitationsChanged();
       }});
}
