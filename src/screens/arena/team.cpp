// The page of the hero's team of three.
#include <algorithm>
#include <memory>

#include "base/screen.h"
#include "engine/sight.h"
#include "screens/arena.h"
#include "screens/arena/pages.h"
#include "screens/arena/tier_badge.h"
#include "screens/dialogs.h"
#include "screens/hud.h"
#include "screens/kit/head.h"
#include "screens/kit/part.h"
#include "screens/kit/word_menu.h"
#include "state/contests.h"
#include "state/friends.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{20, White}, orange{24, Orange}, paleGold{24, PaleGold};

// Returns a menu to invite friends who are online and not in the team yet.
std::vector<WordChoice> invitations() {
  std::vector<WordChoice> choices;
  for (const FriendRecord& known : FriendInfo->lists[friendsList]) {
    const auto& members = ThreeVersusInfo->members;
    if (known.btState == 1 && std::ranges::count(members, known.szName, &ThreeVersusRecord::Member::name) == 0)
      choices.push_back({plainText(known.szName), [name = known.szName] {
                           send_msg_2_223(TVOT_INVITE, 0, name);
                           PushMsg("已邀请" + plainText(name));
                         }});
  }
  return choices;
}

// One of the three places in the team. It shows a member, a player who asks to join, or an offer
// to invite a friend.
class Seat : public Widgets {
 public:
  Seat() : Widgets("跨服组队成员") {
    for (const Tag place : {Tag("invite"), Tag("free")}) onTap(place, [this] { fill(); });
  }

  // `asker` is the name of a player who asks for this free seat.
  void draw(const ThreeVersusRecord::Member* member, bool leads, const std::string& asker = {}) {
    // Set before the early return, because fill() reads it when the player taps a free seat.
    isAskedFor = !asker.empty();
    showIf(!member, "free");
    write("offer", isAskedFor ? markup(20, Orange, plainText(asker)) + white("申请加入") : "邀请好友");
    showIf(member, "taken");
    showIf(member && leads, "leader");
    if (!member) return;
    showHead(widget("head"), member->job, member->sex);
    write("name", paleGold(plainText(member->name)));
    write("tier", markup(22, Yellow, tierName(member->index)));
    write("power", white("战力：") + markup(20, Green, returnNumerStr(static_cast<double>(member->power))));
  }

 private:
  void fill() const {
    // This answers the first request in the list, which is also the one that update() shows on the
    // seat.
    if (isAskedFor) return g_ClickFun_3v3CorpsRequestTips();
    std::vector<WordChoice> choices = invitations();
    if (choices.empty()) return PushMsg("暂无在线好友可邀请");
    PushUI(UI_WordMenu(std::move(choices), NodeRef(root())));
  }

  bool isAskedFor = false;
};

class ThreeVersus_Team : public Page {
 public:
  ThreeVersus_Team() : Page("跨服组队") {
    onTap("back", [] { changeOneVOnePage(1); });
    onTap("leave", [] { send_msg_2_223(TVOT_LEAVE); });
    onTap("start", [] {
      if (seeks()) stopSeeking(teamMatch);
      else seekOpponents(threesMatch);
    });
    for (const std::unique_ptr<Seat>& seat : seats) addPart(widget("seats"), *seat);
    listen(contestsChanged, [this] { update(); });
    update();
  }

  void update() override {
    const auto& members = ThreeVersusInfo->members;
    // A page that opens before the team is known stays and shows free seats. Only a team that was
    // seen and is now gone leads back to the first page, and the exchange resets the flag so that
    // this happens once.
    if (!members.empty()) hadTeam = true;
    else if (std::exchange(hadTeam, false))
      return root().onScreen() ? changeOneVOnePage(1) : void();  // unless the player is looking at another tab
    const auto& requests = ThreeVersusInfo->requests;
    // Members fill the seats in order, the leader first, and the first free seat shows the oldest
    // entry of the requests. With two members and one request, seats 0 and 1 are taken and seat 2
    // names the asker. With three members no request is shown.
    for (std::size_t i = 0; i < std::size(seats); ++i)
      seats[i]->draw(i < members.size() ? &members[i] : nullptr, i == 0,
                     i == members.size() && !requests.empty() ? requests.front() : "");
    write("state", seeks() ? markup(24, Yellow, "正在搜寻对手") : markup(24, White, "未匹配"));
    write("start text", seeks() ? "取消匹配" : "开始匹配");
    grey("start", !ThreeVersusInfo->isleader());
    // `sought` holds what the last drawing showed, so updates for other reasons don't touch the
    // button.
    if (sought != seeks()) restsAfterTap(*widget("start"));  // the button now does the opposite
    sought = seeks();
  }

 private:
  static bool seeks() { return ThreeVersusInfo->searches.contains(teamMatch); }

  const std::unique_ptr<Seat> seats[3]{std::make_unique<Seat>(), std::make_unique<Seat>(), std::make_unique<Seat>()};
  bool hadTeam = false, sought = false;
};

Slot<ThreeVersus_Team> page{[] {
  send_msg_2_223(TVOT_CEATE);
  return openArenaPage(4);
}};

const Listening told = threeVersusTeamTold.listen([] { changeOneVOnePage(4); });
// The numbers on both shortcuts come from the sizes of these lists. Code that changes either list
// must call contestsChanged(), or the numbers stay old.
const Listening waiting = contestsChanged.listen([] {
  g_UpdateShortcutNum(Shortcut::threeVersusRequests, static_cast<int>(ThreeVersusInfo->requests.size()));
  g_UpdateShortcutNum(Shortcut::threeVersusInvitations, static_cast<int>(ThreeVersusInfo->allInviteTeams.size()));
});

// Asks the player to accept or postpone a request. The question closes when `words` returns "". The close button refuses.
void ask(const std::function<std::string()>& words, std::function<void()> agree, std::function<void()> refuse) {
  // The cancel button gets a caption but no action, so a postponed request stays in its list and
  // can be asked about again.
  PushUI(UI_CommonTipBox(words, {.onOk = std::move(agree),
                                 .align = Align::centre,
                                 .cancelText = "稍 后",
                                 .okText = "同 意",
                                 .onClose = std::move(refuse)}));
}

void forget(int team) {
  std::erase_if(ThreeVersusInfo->allInviteTeams, [team](const auto& invitation) { return invitation.teamid == team; });
}

// `name` must not refer to an entry of `requests`, because that entry is erased before the name is
// sent. The callers pass the copy that they hold.
void answerRequest(const std::string& name, TeamOperation answer) {
  std::erase(ThreeVersusInfo->requests, name);
  contestsChanged();
  send_msg_2_223(answer, 0, name);
}

}  // namespace

NodeRef UI_ThreeVersus_Team() { return page.open(); }
void CloseUI_ThreeVersus_Team() { page.close(); }

void answerThreeVersusInvitation() {
  if (ThreeVersusInfo->allInviteTeams.empty()) return;
  // A copy, since the list can change while the question is open.
  const ThreeVersusRecord::Invitation first = ThreeVersusInfo->allInviteTeams.front();
  ask(
      [first]() -> std::string {
        // The question closes by itself once the invitation has left the list.
        if (!std::ranges::count(ThreeVersusInfo->allInviteTeams, first.teamid, &ThreeVersusRecord::Invitation::teamid)) return "";
        return orange(plainText(first.leadername)) + paleGold("邀请您进行") + "\n" + orange("3v3组队竞技") +
               paleGold("是否立即加入?");
      },
      [first] {
        // An answer makes the other invitations pointless, so all are dropped. A refusal drops
        // only this team's. If the request ends in neither way, the list stays as it is and the
        // player can try again.
        send_msg_2_223(TVOT_JOIN, first.teamid).whenEnded([first](RequestEnd end) {
          if (end.answered) ThreeVersusInfo->allInviteTeams.clear();
          else if (end.refused) forget(first.teamid);  // the other teams may still have room for the hero
          contestsChanged();
        });
        PushUI(UI_AcrossServer_Slot());
      },
      [first] {
        // Nothing is sent to the server here. The invitation is only removed from the list.
        forget(first.teamid);
        contestsChanged();
      });
}

void g_ClickFun_3v3CorpsRequestTips() {
  if (ThreeVersusInfo->requests.empty()) return;
  const std::string name = ThreeVersusInfo->requests.front();
  ask(
      [name]() -> std::string {
        if (!std::ranges::count(ThreeVersusInfo->requests, name)) return "";
        return orange(plainText(name)) + paleGold("申请加入您的3v3队伍，是否同意?");
      },
      [name] { answerRequest(name, TVOT_ADMIT); }, [name] { answerRequest(name, TVOT_REFUSE); });
}
