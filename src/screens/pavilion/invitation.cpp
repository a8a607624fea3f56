// The question whether to accept another player's invitation into his room for the pavilion defence.
#include <algorithm>

#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/hud.h"
#include "screens/pavilion.h"
#include "state/pavilion.h"

namespace {

// Asks the hero whether to follow an invitation, and keeps the shortcut number equal to the length
// of temmTbl. openDefendInvitation() picks the first entry, keeps only its leader's name and looks
// the entry up again whenever it needs the room or difficulty. Code that removes entries has to
// raise defendInvitationsChanged afterwards, because the number is recounted on that event.
const Listening changed = defendInvitationsChanged.listen(
    [] { g_UpdateShortcutNum(Shortcut::pavilionInvitations, static_cast<int>(DefendSwordInfo->temmTbl.size())); });

// Removes each entry of this leader but does not raise defendInvitationsChanged, so the callers do
// that once they are done.
void forget(const std::string& leader) {
  std::erase_if(DefendSwordInfo->temmTbl, [&](const DefendInvitation& one) { return one.leadername == leader; });
}

}  // namespace

NodeRef openDefendInvitation() {
  using namespace COLOR_RICH;
  // front() below needs at least one entry.
  if (DefendSwordInfo->temmTbl.empty()) return {};
  // The name is copied, since the list can change or be emptied while the question is open.
  const std::string leader = DefendSwordInfo->temmTbl.front().leadername;
  // While the question is open, the same leader may invite the hero to another room. The latest invitation counts.
  const auto latest = [leader]() -> std::optional<DefendInvitation> {
    const auto found = std::ranges::find(DefendSwordInfo->temmTbl, leader, &DefendInvitation::leadername);
    // Hands out a copy, which stays valid when the list changes. nullopt means that the leader's
    // invitation has gone.
    return found == DefendSwordInfo->temmTbl.end() ? std::nullopt : std::optional(*found);
  };
  const auto question = [latest]() -> std::string {
    const std::optional<DefendInvitation> invitation = latest();
    if (!invitation) return "";
    const auto words = [](std::string_view colour, std::string_view text) { return markup(24, colour, text); };
    return words(Orange, plainText(invitation->leadername)) + words(PaleGold, "邀请您一起挑战\n") +
           words(Orange, std::string(ENUM_DIFFICULTY_NAME[invitation->hardtype]) + "[守卫剑阁]") +
           words(PaleGold, "是否立即加入?");
  };
  return UI_CommonTipBox(question, {.onOk =
                                        [invitation = latest] {
                                          const DefendSwordRecord& now = *DefendSwordInfo;
                                          const auto [leader, difficulty, room] = *invitation();
                                          // Room and difficulty must both match: room 3 of another
                                          // difficulty counts as a different room.
                                          const bool isThere =
                                              now.room && now.room->index == room && now.myDifficulty == difficulty;
                                          if (now.room && !isThere) return PushMsg(alreadyInRoom);  // the invitation is kept
                                          Send_Msg_28_38(room, leader, difficulty).whenEnded([leader](RequestEnd end) {
                                            // An answer empties the whole list, and a refusal
                                            // takes out this leader alone. After any other end the
                                            // list stays as it is.
                                            if (end.answered) DefendSwordInfo->temmTbl.clear();
                                            else if (end.refused) forget(leader);  // invitations of other leaders are kept
                                            defendInvitationsChanged();
                                          });
                                          // The lobby opens without waiting for the end of the
                                          // request, already on the difficulty of the invitation.
                                          PushUI(UI_DefendSword(difficulty));
                                        },
                                    .align = Align::centre,
                                    .cancelText = "稍 后",
                                    .okText = "同 意",
                                    .onClose =
                                        [leader] {
                                          g_sendMsg_28_126(leader);
                                          forget(leader);
                                          defendInvitationsChanged();
                                        }});
}
