// The lists of the player's friends, recent contacts and blocked players.
#include <algorithm>

#include "base/levels.h"
#include "base/request_end.h"
#include "base/screen.h"
#include "screens/chat.h"
#include "screens/dialogs.h"
#include "screens/dragon_ridge.h"
#include "screens/friends.h"
#include "screens/kit/head.h"
#include "screens/kit/occupant.h"
#include "screens/kit/waiting.h"
#include "screens/kit/word_menu.h"
#include "state/chat_text.h"
#include "state/friends.h"
#include "state/observed.h"
#include "state/team.h"
#include "world/roles.h"

namespace {

// `relation` is the key in FriendInfo->lists and also names the list in messages to the server.
// `most` is the second number of the count, as in "好友:12/50".
struct Tab {
  Relation relation;
  Tag button, caption;
  const char *name, *countName;
  int most;
  const char* deletes;  // the question before deleting
};
// Pages and rows keep pointers and references to these entries. That works because the array lives
// as long as the program. The first entry is the tab that the page opens with.
constexpr Tab tabs[] = {
    {friendsList, "friends", "friends text", "我的好友", "好友:", 50, "您是否删除此好友?"},
    {recentList, "recent", "recent text", "最近联系", "联系人:", 20, "您是否删除此最近联系人?"},
    {blackList, "blocked", "blocked text", "黑名单", "黑名单:", 20, "您是否删除此黑名单?"},
};

bool onlyOnline = false;  // kept until the client ends

// The values are matched by position, so their order must remain that of the fields in ChatPlayer:
// name, level, VIP level, id.
ChatPlayer chatPlayer(const FriendRecord& player) { return {player.szName, player.dwLevel, player.vipLevel, player.dwOnlyId}; }

// The menu for a player in a list, beside the row. A tap elsewhere closes it.
class Friend_Tag : public Page {
 public:
  // The handlers hold their own copies of the player, because the list may be drawn anew while the
  // menu is open. `tab` can be held by reference, as it is an entry of `tabs`.
  Friend_Tag(const Tab& tab, const FriendRecord& player, const NodeRef& row)
      : Page("好友界面03"), name(player.szName), isBlocked(tab.relation == blackList) {
    standBeside(*widget("menu"), row);
    onTap("mask", [this] { close(); });
    onTap("chat", [this, player] {
      close();
      setChatTarget(chatPlayer(player));
    });
    onTap("block", [this, player] {
      g_sendMsgAddFriend(blackList, player.szName, player.dwOnlyId);
      close();
    });
    // The question is a page of its own, and the menu may be gone before it is answered. As the
    // callback uses `this`, it is wrapped in whileOpen().
    onTap("delete", [this, &tab, player] {
      PushUI(UI_CommonTipBox(tab.deletes, {.onOk = whileOpen([this, &tab, player] {
                                             g_sendMsgDeleteFriend(tab.relation, player);
                                             close();
                                           })}));
    });
    // The menu stays open here. When the changed list arrives, friendsChanged leads to update(),
    // which greys the button.
    onTap("befriend", [player] { g_sendMsgAddFriend(friendsList, player.szName, player.dwOnlyId); });
    write("befriend text", "邀请好友");
    onTap("invite", [this, player] {
      inviteToTeam(player.szName);
      close();
    });
    // These two depend on the tab alone, which is fixed while the menu is open. What can change
    // meanwhile is set in update().
    grey("chat", isBlocked);
    grey("block", isBlocked);
    listen(friendsChanged, [this] { update(); });
    listen(teamChanged, [this] { update(); });
    update();
  }
  void update() override {
    grey("befriend", FriendInfo->isIn(friendsList, name));
    grey("invite", isBlocked || !mayInvite(name));
  }

 private:
  const std::string name;
  const bool isBlocked;
};
// The constructor needs arguments, so the slot is given a function that opens the menu with an
// example player and no row.
Slot<Friend_Tag> menu{[] { return menu.open(tabs[0], FriendRecord{.szName = "青丘月", .dwOnlyId = 902}, NodeRef()); }};

class FriendRow : public Row<FriendRecord> {
 public:
  explicit FriendRow(const Tab* tab) : Row("好友界面02") {
    onTap("player", [this, tab] { PushUI(menu.open(*tab, entry(), root())); });
  }
  void draw(const FriendRecord& player) override {
    occupant.is(player.szName, root());
    showHead(widget("head"), player.dwJob, player.btSex);
    write("name", plainText(player.szName));
    write("level", ReincarnationInfo.getShowLv(player.dwLevel).text + "级");
    // Any state but 1 counts as offline. The filter in Friend_Main::update() must use the same
    // test.
    const bool isOnline = player.btState == 1;
    write("state", markup(18, isOnline ? COLOR_RICH::Green : COLOR_RICH::Gray, isOnline ? "在线" : "离线"));
    // Both cases set the head explicitly, so the result doesn't depend on how the widget looked
    // before.
    if (isOnline) FUN_Shader_Close(widget("head"));
    else FUN_Shader_HD(widget("head"));
  }

 private:
  Occupant occupant;
};

// Shows one list at a time. choose() switches the tab, draws what is already known and asks the
// server for the list; the answer arrives as friendsChanged and is drawn by update().
class Friend_Main : public Page {
 public:
  Friend_Main() : Page("好友界面01") {
    onTap("close", Sound::close, [this] { close(); });
    onTap("search", [] { PushUI(UI_Friend_search()); });
    onTap("only online", [this] {
      onlyOnline = !onlyOnline;
      update();
    });
    for (const Tab& tab : tabs)
      onTap(tab.button, [this, &tab] {
        turnElsewhere();
        choose(tab);
      });
    listen(friendsChanged, [this] { update(); });
    choose(tabs[0]);
  }

  void update() override {
    // A missing entry means that the server hasn't told this list yet, an empty one that nobody is
    // in it. find() keeps the two apart, as it adds no entry.
    const auto told = FriendInfo->lists.find(open->relation);
    const bool isTold = told != FriendInfo->lists.end();
    // friendsChanged may concern another list, so the waiting ends only when the open one is
    // there.
    if (isTold) waiting.end();
    // This is a copy, since the filter below removes players from it and the shared list must stay
    // whole. The count is written before the filter: with 12 friends, 3 of them online, it says 12
    // above three rows.
    FriendRecords players = isTold ? told->second : FriendRecords();
    write("count", isTold ? markup(20, COLOR_RICH::Yellow,
                                   open->countName + std::to_string(players.size()) + "/" + std::to_string(open->most))
                          : "");
    widget<Image>("only online tick")->wear(onlyOnline ? "check.on" : "check.off");
    if (onlyOnline) std::erase_if(players, [](const FriendRecord& player) { return player.btState != 1; });
    showIf(isTold && players.empty(), "nobody");
    list("players").renew<FriendRow>(std::move(players), {.gap = 8}, open);
  }

 private:
  // `open` is null until the constructor calls this, and update() reads through it, so it is set
  // first.
  void choose(const Tab& tab) {
    open = &tab;
    for (const Tab& other : tabs) {
      widget<Image>(other.button)->wear(&other == open ? "tab.on" : "tab.off");
      write(other.caption, markup(24, &other == open ? COLOR_RICH::Yellow : COLOR_RICH::PaleGold, other.name));
    }
    // Rows keep the tab they were built with, and their menu deletes from that list. So the rows
    // of the former tab go first.
    list("players").clear();
    update();
    waiting.ask([&tab] { g_sendMsgGetFriends(tab.relation); }, FriendInfo->lists.contains(tab.relation));
  }

  const Tab* open = nullptr;
  Waiting waiting{*this, "players"};
};
Slot<Friend_Main> page;

// Names the players who were added to a list, whichever screen has added them. For several at once, it tells their number.
PerLogin<std::map<int, FriendRecords>> toldBefore;
// Compares the list by name with the one seen last time. If A and B were there and now A, B and C
// are, it names C; with three new players it says "3位侠客" instead.
void tellNew(Relation relation, const std::string& news) {
  const auto now = FriendInfo->lists.find(relation);
  if (now == FriendInfo->lists.end()) return;
  const auto before = toldBefore->try_emplace(relation, now->second).first;  // the first list after the login contains nobody new
  std::vector<std::string> names;
  for (const FriendRecord& player : now->second)
    if (!std::ranges::count(before->second, player.szName, &FriendRecord::szName)) names.push_back(player.szName);
  // Stored even if nobody is new. So a player who was removed and comes back later is told again.
  before->second = now->second;
  if (!names.empty()) PushMsg((names.size() == 1 ? plainText(names[0]) : std::to_string(names.size()) + "位侠客") + news);
}
Timer telling;
const Listening listsChanged = friendsChanged.listen([] {
  // Changes during the wait don't start it again. The lists are read when it ends, so additions in
  // quick succession share one message.
  if (telling.running()) return;
  telling = after(0.3, [] {
    tellNew(friendsList, "已成为您的好友");
    tellNew(blackList, "已加入黑名单");
  });
});

const Listening statueTouched = npcTouched.listen([](const RoleRef<Role>& npc) {
  // Most NPCs aren't statues; those without an entry are ignored here.
  const auto statue = statues->find(npc->crettypeid);
  if (statue != statues->end()) PushUI(UI_PlayerStatue(chatPlayer(statue->second)));
});

}  // namespace

NodeRef UI_Friend_Main() { return g_ShieldFunc_MoLongLing() ? NodeRef() : page.open(); }

std::vector<WordChoice> choicesAbout(const ChatPlayer& player) {
  if (player.name == PlayerPool.getHero()->fullname) return {};
  // The lambdas copy what they need, as the entries of the menu are used after this function has
  // returned.
  const auto add = [=](Relation relation) { g_sendMsgAddFriend(relation, player.name, player.onlyId); };
  const auto view = [=] {
    play(Sound::open);
    SendMsg_2_75(player.onlyId);
  };
  const auto befriend = [=] {
    play(Sound::open);
    add(friendsList);
  };
  // Looking, befriending and blocking send the id, so they are off without it. The team entries
  // work with the name alone.
  const bool known = player.onlyId != 0;  // otherwise the server has only told the name
  // UI_PlayerStatue() keeps the first three entries by their position, so blocking and whatever a
  // statue shouldn't offer must come after them.
  std::vector<WordChoice> choices = {{"查看", view, known},
                                     {"好友", befriend, known},
                                     {"私聊", [=] { setChatTarget(player); }, !FriendInfo->isIn(blackList, player.name)},
                                     {"拉黑", [=] { add(blackList); }, known}};
  if (!TeamInfo->nowMemberData(player.name)) {
    choices.push_back({"邀请组队", [=] { inviteToTeam(player.name); }, mayInvite(player.name)});
    choices.push_back({"申请入队", [=] { askToJoin(player.name); }, !isInTeam()});
  }
  return choices;
}

NodeRef UI_PlayerStatue(const ChatPlayer& player) {
  constexpr std::string_view nobody = "虚位以待";
  if (player.onlyId == 0 || player.name == nobody) return {};
  std::vector<WordChoice> choices = choicesAbout(player);
  // choicesAbout() returns nothing for the hero, otherwise four or six entries, so begin() + 3
  // exists. Of six, the block entry and both team entries go.
  if (!choices.empty()) choices.erase(choices.begin() + 3, choices.end());  // honoured players can't be blocked here
  return UI_WordMenu(std::move(choices));
}
