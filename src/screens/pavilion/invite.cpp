// Lists friends and guild members who are online, whom the player can invite into the hero's room.

#include "base/levels.h"
#include "base/screen.h"
#include "screens/kit/head.h"
#include "screens/kit/occupant.h"
#include "screens/kit/tabs.h"
#include "screens/kit/waiting.h"
#include "screens/pavilion.h"
#include "state/friends.h"
#include "state/guild.h"
#include "state/pavilion.h"
#include "state/per_sign_in.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;

// Builds a page with a tab for friends and one for guild members, where each row is somebody
// online who can be asked into the hero's room. Opening the page or changing the tab asks for the
// list, and update() redraws it from the shared state on events and once a second. The rows, the
// page and the decline listener share the map of invited players: a tap enters a name, and a
// decline or the passing of time removes it.
constexpr double patience = 30;                    // seconds before somebody can be invited again
// The row looks only at whether a name is present, not at its time. Old entries therefore have to
// be erased before the rows are drawn, which update() does.
PerSignIn<std::map<std::string, double>> invited;  // run time of the last invitation, by the player's name

// The common form of friends and guild members, so that one kind of row can draw both. The rank
// does not own its text, which must outlive the row; it stays empty for friends, and the row
// chooses its layout by that.
struct Candidate {
  std::string name;
  int job = 0, sex = 0, level = 0, peak = 0;
  std::int64_t power = 0;
  std::string_view rank = {};  // in the guild
};

std::vector<Candidate> friendsOnline() {
  std::vector<Candidate> all;
  for (const FriendRecord& one : FriendInfo->lists[friendsList])
    if (one.btState == 1) all.push_back({one.szName, one.dwJob, one.btSex, one.dwLevel, one.nPeakLevel, one.dwCombatScore});
  return all;
}
// The hero is in the guild's list himself and has to be left out here.
std::vector<Candidate> guildOnline() {
  std::vector<Candidate> all;
  for (const GuildMember& one : *guildMembers)
    if (one.online && one.name != PlayerPool.getHero()->fullname)
      all.push_back({one.name, one.job, one.sex, one.dwLevel, one.nPeakLevel, one.nFighting, getGuildPowerName(one.btClanPower)});
  return all;
}

class CandidateRow : public Row<Candidate> {
 public:
  explicit CandidateRow(Page* panel) : Row("守卫剑阁6") {
    onTap("invite", [this, panel] {
      // The hero may have left his room since the page opened, and the request below needs one.
      if (!DefendSwordInfo->isIamInARoom()) return PushMsg("请先创建或加入房间");
      Send_Msg_28_37(*DefendSwordInfo->room, DefendSwordInfo->myDifficulty, entry().name);
      (*invited)[entry().name] = runTime();
      Send_Msg_28_34(DefendSwordInfo->GetDifficulty());
      // Redraws at once, so that the button gives way to the note that the invitation was sent.
      panel->update();
    });
  }
  void draw(const Candidate& player) override {
    occupant.is(player.name, root());
    showHead(widget("head"), player.job, player.sex);
    const ShownLevel level = ReincarnationInfo.getShowLv(player.level);
    const std::string shown = player.peak > 0 ? "巅峰" + std::to_string(player.peak) : level.text;
    write("player", markup(22, PaleGold, plainText(player.name)) + markup(20, Orange, " (" + shown + ")"));
    write("level", std::to_string(player.peak > 0 ? player.peak : level.level));
    const std::string power = markup(20, White, "战斗力:  " + std::to_string(player.power));
    // A guild member has his rank on the first line and his power on the second. A friend has no
    // rank, so his power moves up.
    write("line1", player.rank.empty() ? power : markup(20, BGold, player.rank));
    write("line2", player.rank.empty() ? "" : power);
    // Being in a room outweighs having been asked, and the button shows only if neither is true.
    const bool busy = DefendSwordInfo->isInAnyRoom(player.name), asked = invited->contains(player.name);
    showIf(!busy && !asked, "invite");
    write("state", busy ? markup(22, Red, "忙碌中") : asked ? markup(22, White, "已发送") : "");
  }

 private:
  Occupant occupant;
};

class DefendSwordTeam : public Page {
 public:
  DefendSwordTeam() : Page("守卫剑阁5") {
    onTap("close", Sound::close, [this] { close(); });
    listen(friendsChanged, [this] {
      areFriendsTold = true;
      update();
    });
    listen(guildChanged, [this] { update(); });
    listen(defendRoomsChanged, [this] { update(); });
    // Closes on both entering and leaving the defence, as the value is ignored.
    listen(inDefence, [this](bool) { close(); });
    // Without this tick, the button would not come back by itself when the patience has run out.
    every(1, [this] { update(); });
    Send_Msg_28_34(DefendSwordInfo->GetDifficulty());
    ask();
    update();
  }

  void update() override {
    const bool hasGuild = PlayerPool.getHero()->ClanID != 0;
    tabs.show(guild, hasGuild);
    // The hero can lose his guild while its tab is chosen. The page then falls back to the friends
    // and asks for them.
    if (!hasGuild && tabs.chosen() == guild) {
      tabs.choose(0);
      ask();
    }
    // An invitation sent at 100 is dropped by the first update from 130 on. Somebody who is in a
    // room by now is dropped too, so he can be asked again as soon as he leaves it.
    std::erase_if(*invited,
                  [](const auto& one) { return runTime() - one.second >= patience || DefendSwordInfo->isInAnyRoom(one.first); });
    const bool isGuild = tabs.chosen() == guild;
    if (isGuild && guildMembers->empty()) return;  // not told yet, since the list contains the hero himself
    // An empty list of friends may be true or just not told yet, and the flag tells these apart. A
    // list that is already filled is shown without waiting.
    if (!isGuild && !areFriendsTold && FriendInfo->lists[friendsList].empty()) return;
    waiting.end();
    list("players").renew<CandidateRow>(isGuild ? guildOnline() : friendsOnline(), {.gap = 6}, this);
  }

 private:
  void ask() {
    const bool isGuild = tabs.chosen() == guild;
    // The tab is captured by value, so the request stays the one for the tab that was chosen when
    // asking.
    waiting.ask([isGuild] {
      if (isGuild) askForGuildMembers();
      else g_sendMsgGetFriends(friendsList);
    });
  }

  static constexpr int guild = 1;
  bool areFriendsTold = false;
  Waiting waiting{*this, "players"};
  Tabs tabs{*this, Tag("tabs"), {"我的好友", "行会成员"}, [this](int) {
              ask();
              list("players")->toStart();
              update();
            }};
};

Slot<DefendSwordTeam> panel;
// A decline ends the patience early, and the redraw offers the button again.
const Listening declined = defendInvitationDeclined.listen([](const std::string& name) {
  invited->erase(name);
  panel.update();
});

}  // namespace

NodeRef UI_DefendSwordTeam() { return panel.open(); }
