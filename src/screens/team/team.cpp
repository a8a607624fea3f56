/*
 * Shows the hero's team and the teams nearby as two tabs of one page, and the requests to join his
 * team as a second page. Both pages read TeamInfo when they draw and draw again on teamChanged.
 * The teams nearby come by another way: askForTeams asks for them, teamsTold brings them, and the
 * page keeps its own copy. openTeamRequests chooses between the page of requests and a question
 * about an invitation.
 */
#include "state/team.h"

#include <algorithm>
#include <array>

#include "base/classes.h"
#include "base/levels.h"
#include "base/screen.h"
#include "engine/sight.h"
#include "screens/dialogs.h"
#include "screens/hud.h"
#include "screens/kit/occupant.h"
#include "screens/kit/tabs.h"
#include "screens/kit/team_list.h"
#include "screens/kit/waiting.h"
#include "screens/team.h"
#include "world/roles.h"

namespace {

std::string about(const TeamMember& member) {
  return markup(22, COLOR_RICH::White, plainText(member.name)) +
         markup(20, COLOR_RICH::PaleGold,
                "　" + ReincarnationInfo.getShowLv(member.lev).text + "级　" + std::string(classNames[member.job]));
}

class TeamRow : public Row<NearbyTeam> {
 public:
  TeamRow() : Row("附近队伍") {
    // The handler reads entry() at the tap, so it asks the leader of the team that the row holds
    // at that moment.
    onTap("join", [this] { askToJoin(entry().leader.name); });
  }
  void draw(const NearbyTeam& team) override {
    occupant.is(team.leader.name, root());
    write("leader", about(team.leader));
    write("members", std::to_string(team.members) + "/" + std::to_string(largestTeam));
    grey("join", team.members >= largestTeam || isInTeam());
  }

 private:
  Occupant occupant;
};

class TeamMain : public Page {
 public:
  explicit TeamMain(int tab) : Page("组队") {
    onTap("close", Sound::close, [this] { close(); });
    onTap("create", g_sendMsg_CreateTeam_5_1);
    onTap("applications", [] { PushUI(openTeamRequests()); });
    onTap("refresh", askForTeams);
    onTap("leave", [] {
      if (leads()) send_msg_5_21();
      else send_msg_5_4();
    });
    listen(teamChanged, [this] { update(); });
    listen(teamsTold, [this](const std::vector<NearbyTeam>& told) {
      teams = told;
      update();
    });
    // Callers count the tabs from 1 and Tabs counts from 0, so 2 becomes 1, the teams nearby.
    tabs.choose(tab - 1);
    askForTeams();
    turned();
  }

  void update() override {
    const bool own = tabs.chosen() == 0, has = isInTeam();
    // A list that was told but is empty also ends the waiting, because the optional then holds a
    // value.
    if (own || teams) waiting.end();
    // Buttons replace each other in the same place. Without this, a double tap on "create" would also disband the new team.
    const std::array now{own, has, leads()};
    // The exchange stores the new state and gives back the old one. On the first call there is no
    // old one, so value_or compares `now` with itself and nothing rests. Later, {true, false,
    // false} followed by {true, true, true} after founding a team differs, and the buttons rest.
    if (std::exchange(offers, now).value_or(now) != now) restsAfterTap(*widget("actions"));
    show({"members"}, own && has);
    show({"teams"}, !own);
    showIf(own && !has, "alone");
    showIf(!own && teams && teams->empty(), "no teams");
    showIf(own && !has, "create");
    showIf(own && has && leads(), "applications");
    showIf(!own, "refresh");
    showIf(own && has, "leave");
    write("leave text", leads() ? "解散队伍" : "退出队伍");
    write("applications text", "入队申请(" + std::to_string(TeamInfo->applyList.size()) + ")");
    if (own && has) showTeam(list("members"));
    list("teams").renew<TeamRow>(teams.value_or(std::vector<NearbyTeam>()), {.gap = 8});
  }

 private:
  // Asks again only while no answer has come. Once there is a list, turning the tab shows it as it
  // is until "refresh" or the next teamsTold.
  void turned() {
    if (tabs.chosen() > 0 && !teams) waiting.ask(askForTeams);
    update();
  }
  static bool leads() { return TeamInfo->name == PlayerPool.getHero()->fullname; }
  std::optional<std::vector<NearbyTeam>> teams;  // empty: not told yet
  std::optional<std::array<bool, 3>> offers;     // the state for which the buttons were last shown
  Waiting waiting{*this, "teams"};
  Tabs tabs{*this, "tabs", {"我的队伍", "附近队伍"}, [this](int) { turned(); }};
};
// The page can't be built without a tab, so the slot gets a function that supplies one.
Slot<TeamMain> page{[] { return UI_TeamMain(nearbyTeams); }};

class ApplicantRow : public Row<TeamMember> {
 public:
  ApplicantRow() : Row("入队申请1") {
    onTap("refuse", [this] { answerApplicant(entry().name, false); });
    onTap("accept", [this] { answerApplicant(entry().name, true); });
  }
  void draw(const TeamMember& applicant) override {
    occupant.is(applicant.name, root());
    write("applicant", about(applicant));
  }

 private:
  Occupant occupant;
};

class TeamApplication : public Page {
 public:
  TeamApplication() : Page("入队申请") {
    onTap("close", Sound::close, [this] { close(); });
    listen(teamChanged, [this] { update(); });
    update();
  }
  void update() override {
    showIf(TeamInfo->applyList.empty(), "nobody");
    list("applicants").renew<ApplicantRow>(TeamInfo->applyList, {.gap = 8});
  }
};
Slot<TeamApplication> applications;

// Listens outside both pages, so the number is kept up while they are closed. Two invitations and
// one request give 3.
const Listening requests = teamChanged.listen(
    [] { g_UpdateShortcutNum(Shortcut::team, static_cast<int>(TeamInfo->inviteData.size() + TeamInfo->applyList.size())); });

}  // namespace

NodeRef UI_TeamMain(int tab) { return page.open(tab); }

// Requests go first, and their page also opens when there is nothing at all, where it shows
// "nobody". The question appears only if there are invitations and no requests, and it is about
// the first invitation.
NodeRef openTeamRequests() {
  if (!TeamInfo->applyList.empty() || TeamInfo->inviteData.empty()) return applications.open();
  // A copy, because the functions below run after this one has returned, when the list may have
  // changed.
  const std::string leader = TeamInfo->inviteData.front().name;
  // Searches for the invitation by name each time it is called, and gives an empty text once the
  // invitation is gone.
  const auto question = [leader]() -> std::string {
    const auto invitation = std::ranges::find(TeamInfo->inviteData, leader, &TeamMember::name);
    return invitation == TeamInfo->inviteData.end() ? "" : about(*invitation) + "\n邀请您加入队伍，是否同意？";
  };
  return UI_CommonTipBox(question, {.onOk = [leader] { answerInvitation(leader, true); },
                                    .onCancel = [leader] { answerInvitation(leader, false); },
                                    .align = Align::centre});
}
