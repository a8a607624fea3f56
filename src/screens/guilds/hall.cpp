// The main page of the guild: its members, and buttons to its features.
#include <algorithm>
#include <tuple>

#include "base/levels.h"
#include "base/request_end.h"
#include "base/screen.h"
#include "engine/change.h"
#include "screens/dialogs.h"
#include "screens/friends.h"
#include "screens/guild_boss.h"
#include "screens/guilds.h"
#include "screens/kit/occupant.h"
#include "screens/kit/waiting.h"
#include "screens/kit/word_menu.h"
#include "state/chat_text.h"
#include "state/function_gate.h"
#include "state/guild.h"
#include "state/guild_applicants.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;

bool isHero(const GuildMember& member) { return member.name == PlayerPool.getHero()->fullname; }

// Returns a question's text that becomes "" when the question is obsolete: when the member has left, or when his rank or the
// hero's has changed.
std::function<std::string()> whileSettled(const GuildMember& member, std::string text) {
  // Copies the name and both ranks now and compares them at each call with the present state. If a
  // member is promoted while the hero is being asked about him, the next call returns "".
  return [name = member.name, rank = member.btClanPower, own = guildHall_getGuildDetail().btClanPower, text = std::move(text)] {
    const auto now = std::ranges::find(*guildMembers, name, &GuildMember::name);
    const bool same = now != guildMembers->end() && now->btClanPower == rank && guildHall_getGuildDetail().btClanPower == own;
    return same ? text : "";
  };
}
// Passes the box a function instead of a fixed text, so the text can be evaluated again while the
// question is open.
WordChoice asking(const GuildMember& member, std::string words, std::string question, std::function<void()> act) {
  return {std::move(words), [text = whileSettled(member, std::move(question)), act = std::move(act)] {
            PushUI(UI_CommonTipBox(text, {.onOk = act, .align = Align::centre}));
          }};
}

// Offers the ranks below the hero's own, from the highest down, without the one the member already
// has. With an own rank of 4, a lowest rank of 1 and a member at 2, the choices are 3 and 1.
std::vector<WordChoice> ranksFor(const GuildMember& member) {
  std::vector<WordChoice> choices;
  for (int rank = guildHall_getGuildDetail().btClanPower - 1; rank >= guildPower::member; --rank) {
    if (rank == member.btClanPower) continue;
    const std::string name(getGuildPowerName(rank));
    // Copies the name and the rank into the callback, since the member's record may be gone by the
    // time the player agrees.
    choices.push_back(asking(member, name, "是否任命" + plainText(member.name) + "为" + name + "？",
                             [to = member.name, rank] { appointGuildMember(to, static_cast<guildPower::Rank>(rank)); }));
  }
  return choices;
}

// Calls `go` and confirms it to the player. The server only tells the others.
void goAndTell(Sent (*go)(), const std::string& news) {
  go().whenEnded([news](bool answered) {
    if (answered) PushMsg(news);
  });
}
std::string ownGuild() { return "【" + plainText(PlayerPool.getHero()->szClanName) + "】"; }
// The news is put together before the request is sent, because the hero's guild name may have
// changed by the time of the answer.
void leave() { goAndTell(leaveGuild, "您已退出行会" + ownGuild()); }
void dissolve() { goAndTell(dissolveGuild, "行会" + ownGuild() + "已经解散"); }

// Builds the menu for one member. The hero's own row offers a single choice: to dissolve the guild
// if he leads it, or else to leave it. Other rows start with the choices that fit any player and
// add those that the hero's rank allows.
std::vector<WordChoice> choicesFor(const GuildMember& member, const NodeRef& row) {
  const int own = guildHall_getGuildDetail().btClanPower;
  if (isHero(member))
    return {own == guildPower::leader
                ? asking(member, "解散行会", "解散后，行会的资金、仓库和等级都将消失，且无法恢复。是否解散行会？", dissolve)
                : asking(member, "退出行会", "退出后将无法使用行会仓库，也不能参加行会活动。是否退出行会？", leave)};
  std::vector<WordChoice> choices = choicesAbout({.name = member.name, .level = member.dwLevel, .onlyId = member.onlyid});
  // Power over a member takes at least the rank of vice leader and a rank above his, so two vice
  // leaders can't appoint or expel each other.
  if (own < guildPower::viceLeader || member.btClanPower >= own) return choices;
  const std::string name = plainText(member.name);
  // The ranks are worked out when this choice is tapped, not when the menu opens. The member is
  // copied, and the second menu is given the same row.
  choices.push_back({"任命", [member, row] { PushUI(UI_WordMenu(ranksFor(member), row)); }});
  // Handing over the guild is an appointment to leader. It needs its own choice because ranksFor
  // stops below the hero's own rank.
  if (own == guildPower::leader)
    choices.push_back(asking(member, "移交会长", "移交后" + name + "将成为会长，您将成为普通成员。是否移交会长？",
                             [to = member.name] { appointGuildMember(to, guildPower::leader); }));
  choices.push_back(asking(member, "踢出行会", "是否将" + name + "踢出行会？", [to = member.name] { expelGuildMember(to); }));
  return choices;
}

// The menu for a member closes under the same conditions as the questions that it leads to.
NodeRef menu;
// Returns "" once the open menu no longer fits its member. It is set just before each menu opens.
std::function<std::string()> menuIsFor;
const Listening changed = guildChanged.listen([] {
  // Tests `menu` first, because menuIsFor holds no function until a menu has been opened, and
  // calling an empty std::function throws.
  if (menu && menuIsFor().empty()) CloseUI_WordMenu();
});

class MemberRow : public Row<GuildMember> {
 public:
  MemberRow() : Row("行会成员") {
    onTap("member", [this] {
      // The word only has to be something other than "", since the listener above looks for
      // nothing but emptiness. Setting it before the menu opens ties the check to the right
      // member.
      menuIsFor = whileSettled(entry(), "menu");
      PushUI(menu = UI_WordMenu(choicesFor(entry(), NodeRef(root())), NodeRef(root())));
    });
  }
  void draw(const GuildMember& member) override {
    occupant.is(member.name, root());
    // Offline members are grey. The hero's name stays green, and ranks above plain member keep
    // their gold even when offline.
    const std::string_view colour = member.online ? White : Gray;
    write("name", markup(20, isHero(member) ? Green : colour, plainText(member.name)));
    write("rank", markup(20, member.btClanPower == guildPower::member ? colour : BGold, getGuildPowerName(member.btClanPower)));
    write("level", markup(20, colour, ReincarnationInfo.getShowLv(member.dwLevel).text));
    write("power", markup(20, colour, returnNumerStr(static_cast<double>(member.nFighting))));
    write("contribution", markup(20, colour, returnNumerStr(static_cast<double>(member.contribution))));
    write("state", markup(20, member.online ? Green : Gray, member.online ? "在线" : "离线"));
  }

 private:
  Occupant occupant;
};

// Shows the guild's figures at once from the local state, but holds back the list of members until
// the first answer to its request. Later changes of the guild or of the applicants run update()
// again.
class guildHallPanel : public Page {
 public:
  guildHallPanel() : Page("行会大厅") {
    onTap("close", Sound::close, [this] { close(); });
    onTap("warehouse", Sound::open, [] { PushUI(UI_GuildRepository()); });
    onTap("diplomacy", Sound::open, [] { PushUI(UI_ClanDiplomacy()); });
    onTap("boss", Sound::open, [] { PushUI(UI_GuildBoss()); });
    onTap("donate", Sound::open, [] { PushUI(UI_GuildDonation()); });
    onTap("applicants", Sound::open, [] { PushUI(UI_guildAppPanel()); });
    listen(guildApplicantsChanged, [this] { update(); });
    listen(guildChanged, [this] { update(); });
    update();
  }

  void update() override {
    const GuildDetail& guild = guildHall_getGuildDetail();
    // Asks for the members again when somebody may have joined, or when the hero's rank or contribution has changed.
    if (const std::tuple now(guild.btClanPower, guildApplicants->size(), guild.contribution); changeTo(asked, now)) {
      // The first answer calls update() itself, because the list is held back until areKnown is
      // set. Later answers don't; from then on the list is redrawn through the change events. An
      // unanswered request leaves areKnown as it is.
      const auto ask = [this] {
        askForGuildMembers().whenEnded(whileOpen([this](bool answered) {
          if (answered && !std::exchange(areKnown, true)) update();
        }));
      };
      waiting.ask(ask, areKnown);
    }
    const auto line = [](std::string_view caption, std::string_view value) {
      return markup(22, PaleGold, caption) + markup(22, White, value);
    };
    showIf(!guildApplicants->empty(), "applicants dot");
    showIf(guild.btClanPower >= guildPower::elder, "applicants");
    write("guild", plainText(PlayerPool.getHero()->szClanName));
    // The number of members stays blank while the list is empty, and the limit is left out while
    // it is 0, so 30 members read "30/50" or just "30".
    write("about guild", line("等级：", std::to_string(guild.dwLevel)) + "\n" + line("会长：", plainText(guild.szMasterName)) +
                             "\n" + line("资金：", returnNumerStr(static_cast<double>(guild.dwNowExp64))) + "\n" +
                             line("成员：", guildMembers->empty() ? ""
                                                                  : std::to_string(guildMembers->size()) +
                                                                        (guild.room ? "/" + std::to_string(guild.room) : "")));
    showIf(guild.wanted > 0, "growth");
    // Avoids a division by zero when nothing is wanted; the bar is hidden then anyway.
    const float share = guild.wanted > 0 ? static_cast<float>(guild.gathered) / static_cast<float>(guild.wanted) : 0;
    // Reveals the fill from the left: 150 gathered of 600 shows a quarter of its width. The clamp
    // keeps a surplus from running past the end.
    widget<Image>("growth fill")->showLeft(widget("growth fill")->size().width * std::clamp(share, 0.f, 1.f));
    write("growth text",
          markup(16, White,
                 returnNumerStr(static_cast<double>(guild.gathered)) + "/" + returnNumerStr(static_cast<double>(guild.wanted))));
    write("own part", line("我的职位：", getGuildPowerName(guild.btClanPower)) + "\n" +
                          line("个人贡献：", std::to_string(guild.contribution)));
    // Sorts a copy, so the shared list keeps its order.
    std::vector<GuildMember> members = *guildMembers;
    // The larger tuple comes first: the hero himself, then higher ranks, then members who are
    // online, then larger contributions. An offline elder thus stands above a plain member who is
    // online, and equal members keep their order.
    std::ranges::stable_sort(members, std::greater(), [](const GuildMember& member) {
      return std::tuple(isHero(member), member.btClanPower, member.online, member.contribution);
    });
    // Everything above can be shown without the members, so only the list waits for the first
    // answer.
    if (!areKnown) return;
    waiting.end();
    list("members").renew<MemberRow>(std::move(members), {.gap = 4});
  }

 private:
  Waiting waiting{*this, "members"};
  // Set by the first answered request and not reset while the page lives, so later requests leave
  // the list in view.
  bool areKnown = false;
  // The state at the last request for the members: the hero's rank, the number of applicants, and the hero's contribution.
  std::optional<std::tuple<int, std::size_t, std::int64_t>> asked;
};

Slot<guildHallPanel> page;

const FunctionOpener opener{features::guild, [] { return UI_guildHallPanel(); }};

// When the hero leaves his guild, its pages close together with their questions.
constexpr const char* pages[] = {"guildHallPanel", "guildAppPanel", "GuildRepository",
                                 "ClanDiplomacy",  "GuildBossPage", "GuildDonation"};
// Some of these, such as "CommonTipBox" and "WordMenu", are general screens that other parts of
// the game may use as well.
constexpr const char* questions[] = {"GuildRepositorySetNum", "GuildRepositorySure", "GuildBossTips", "equipMain",
                                     "CommonTipBox4",         "CommonTipBox",        "WordMenu"};
const Listening left = guildLeft.listen([] {
  const auto isOpen = [](const char* name) { return bool(*findScreen(name)); };
  // Without an open guild page, an open question or menu may belong to something else, so it is
  // left alone.
  if (std::ranges::none_of(pages, isOpen)) return;
  // Questions close before the pages from which they were opened.
  for (const char* question : questions) findScreen(question)->close();
  for (const char* page : pages) findScreen(page)->close();
});

}  // namespace

// A ClanID of 0 means no guild, so such a hero gets the panel for joining or founding one.
NodeRef UI_guildHallPanel() { return PlayerPool.getHero()->ClanID ? page.open() : UI_guildCreatePanel(); }
