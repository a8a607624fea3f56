/*
 * Shows the team as rows of members, or two ways to a team while the hero has none. showTeam()
 * works on a copy of the members: it puts the leader first, refreshes the hero's health and cuts
 * out the part that the view asks for. A tap marks the row and opens a menu about its member. The
 * mark and the menu are shared by all lists filled here, and both are tied to a name, because rows
 * can change their member.
 */
#include "screens/kit/team_list.h"

#include <algorithm>

#include "base/levels.h"
#include "base/screen.h"
#include "screens/friends.h"
#include "screens/kit/glow.h"
#include "screens/kit/occupant.h"
#include "screens/kit/word_menu.h"
#include "screens/team.h"
#include "state/chat_text.h"
#include "state/per_sign_in.h"
#include "state/team.h"
#include "world/roles.h"

namespace {

// The hero's own row offers just one choice: to disband the team if he leads it, otherwise to
// leave it. For others, the general choices come first, and a leader can also promote or remove
// them.
std::vector<WordChoice> choicesFor(const TeamMember& member) {
  const std::string hero = PlayerPool.getHero()->fullname, name = member.name;
  const bool leads = TeamInfo->name == hero;
  if (name == hero) return {leads ? WordChoice{"解散队伍", send_msg_5_21} : WordChoice{"退出队伍", send_msg_5_4}};
  std::vector<WordChoice> choices = choicesAbout({.name = name, .level = member.lev, .onlyId = member.onlyid});
  if (leads) {
    // The name is copied into the action, so it doesn't depend on the row's record while the menu
    // is open.
    choices.push_back({"提升队长", [name] { send_msg_5_16(name); }});
    choices.push_back({"踢出队伍", [name] { send_msg_5_14(name); }});
  }
  return choices;
}

// The member whom the player has tapped last is marked, even if his row has moved.
NodeRef mark;
PerSignIn<std::string> marked;
void markRow(NodeRef frame, const std::string& name) {
  // The old frame is hidden before the new one is shown, so that a second tap on the same row
  // leaves it marked.
  mark->setVisible(false);
  mark = frame;
  mark->setVisible(true);
  *marked = name;
}

// The menu closes when the member leaves or the team gets another leader.
NodeRef menu;
PerLogin<std::string> ledBy;
void openMenu(const TeamMember& member, Node& row) {
  *ledBy = TeamInfo->name;
  PushUI(menu = UI_WordMenu(choicesFor(member), NodeRef(row)));
}
const Listening changed = teamChanged.listen([] {
  if (menu && (TeamInfo->name != *ledBy || !TeamInfo->nowMemberData(*marked))) CloseUI_WordMenu();
});

class MemberRow : public Row<TeamMember> {
 public:
  explicit MemberRow(bool levels) : Row("组队11"), levels(levels) {
    addChosenLight(*widget("tapped"));
    onTap("member", [this] {
      markRow(widget("tapped"), entry().name);
      openMenu(entry(), root());
    });
  }
  void draw(const TeamMember& member) override {
    occupant.is(member.name, root());
    // The name decides and not the row, so the mark follows a member who is drawn elsewhere after
    // a change.
    if (member.name == *marked) markRow(widget("tapped"), member.name);
    else widget("tapped")->setVisible(false);
    write("member name", markup(18, COLOR_RICH::White,
                                plainText(member.name) + (levels ? " Lv" + ReincarnationInfo.getShowLv(member.lev).text : "")));
    const Ref<Image> life = widget<Image>("life");
    // With 30 of 120 health, a quarter of the picture's width is shown. A maximum of 0 counts as
    // 1, which avoids a division by zero.
    life->showLeft(life->size().width * static_cast<float>(member.nowhp) / static_cast<float>(std::max(member.maxhp, 1)));
    showIf(member.master == 1, "leads");
    constexpr const char* jobs[] = {"zhan", "fa", "dao"};
    // A job outside 0 to 2 gets the nearest picture: 5 is shown as "dao".
    picture("job", "res/UIEditor/Ostrel/zudui/" + std::string(jobs[std::clamp(member.job, 0, 2)]) + ".png");
  }

 private:
  const bool levels;
  Occupant occupant;
};

enum class Way { search, create };
class WayRow : public Row<Way> {
 public:
  WayRow() : Row("组队10") {
    addChosenLight(*widget("tapped"));
    onTap("way", [this] {
      markRow(widget("tapped"), "");
      if (entry() == Way::create) g_sendMsg_CreateTeam_5_1();
      PushUI(UI_TeamMain(entry() == Way::create ? ownTeam : nearbyTeams));
    });
  }
  void draw(const Way& way) override {
    occupant.is("way", root());  // the row now offers a way to a team instead of a member
    picture("way caption", way == Way::create ? "res/UIEditor/Ostrel/zudui/zi2.png" : "res/UIEditor/Ostrel/zudui/zi1.png");
  }

 private:
  Occupant occupant;
};

}  // namespace

void showTeam(ListView list, TeamView view) {
  if (!isInTeam()) return list.renew<WayRow>(std::vector{Way::search, Way::create}, {.gap = 4});
  std::vector<TeamMember> members = TeamInfo->data.members;
  // Stable, so that the others keep their order behind the leader.
  std::ranges::stable_partition(members, [](const TeamMember& member) { return member.master == 1; });
  // The hero's own health is taken from his record, which is more up to date than the team's.
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  for (TeamMember& member : members)
    if (member.name == hero->fullname) {
      member.nowhp = hero->nNowHp;
      member.maxhp = hero->dwMaxHP;
    }
  // With 5 members, `from` 1 and `most` 3, the second to the fourth remain. A `from` beyond the
  // end is cut to the size and leaves an empty list.
  const auto first = members.begin() + static_cast<std::ptrdiff_t>(std::min(view.from, members.size()));
  members.erase(members.begin(), first);
  // Without the test, resize() would fill a shorter list up with blank members.
  if (members.size() > view.most) members.resize(view.most);
  list.renew<MemberRow>(std::move(members), {.gap = 4}, view.levels);
}
