// Somebody invites the hero into his room.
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
  const DefendInvitation invitation = DefendSwordInfo->temmTbl.front();
  const auto words = [](std::string_view colour, std::string_view text) { return markup(24, colour, text); };
  return UI_CommonTipBox(
      words(Orange, plainText(invitation.leadername)) + words(PaleGold, "邀请您一起挑战\n") +
          words(Orange, std::string(ENUM_DIFFICULTY_NAME[invitation.hardtype]) + "[守卫剑阁]") +
          words(PaleGold, "是否立即加入?"),
      {.onOk =
           [invitation] {
             const DefendSwordRecord& now = *DefendSwordInfo;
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
       .onClose = [invitation] {
         g_sendMsg_28_126(invitation.leadername);
         std::vector<DefendInvitation>& all = DefendSwordInfo->temmTbl;
         if (!all.empty()) all.erase(all.begin());
         defendInvitationsChanged();
       }});
}
