// Finding new friends: recommendations by the server, and a search by name.
#include "base/classes.h"
#include "base/levels.h"
#include "base/screen.h"
#include "engine/edit.h"
#include "screens/friends.h"
#include "screens/hud.h"
#include "screens/kit/head.h"
#include "screens/kit/waiting.h"
#include "state/chat_text.h"
#include "state/friends.h"
#include "state/per_sign_in.h"

namespace {

// A player without reincarnations at level 57 gets "Lv.57". For others the text from getShowLv()
// is used as it is.
std::string levelText(const FriendRecord& player) {
  const ShownLevel level = ReincarnationInfo.getShowLv(player.dwLevel);
  return level.reincarnations == 0 ? "Lv." + std::to_string(level.level) : level.text;
}

class FriendRecommendItem : public Row<FriendRecord> {
 public:
  FriendRecommendItem() : Row("好友推荐1") {
    onTap("player",
          [this] { PushUI(UI_PlayerStatue({.name = entry().szName, .level = entry().dwLevel, .onlyId = entry().dwOnlyId})); });
  }
  void draw(const FriendRecord& player) override {
    showHead(widget("head"), player.dwJob, player.btSex);
    write("name", markup(22, COLOR_RICH::White, plainText(player.szName)) +
                      markup(20, COLOR_RICH::Orange, " (" + levelText(player) + ")"));
    // dwJob is the index into classNames, so a new class needs its name there.
    write("class", classNames[player.dwJob]);
    write("level", markup(16, COLOR_RICH::BGold, player.dwLevel));
  }
};

class FriendRecommend : public Page {
 public:
  FriendRecommend() : Page("好友推荐") {
    onTap("close", Sound::close, [this] { close(); });
    // Sends one request for each recommended player and closes without waiting for the answers.
    onTap("add all", [this] {
      for (const FriendRecord& player : players) g_sendMsgAddFriend(friendsList, player.szName, player.dwOnlyId);
      close();
    });
    // The list comes as the argument of the event. It is copied into `players`, because "add all"
    // needs it later.
    listen(friendsRecommended, [this](const FriendRecords& told) {
      players = told;
      waiting.end();
      showIf(players.empty(), "nobody");
      list("players").show<FriendRecommendItem>(players, {.gap = 8});
    });
    // Asked last, when the listener for the answer is in place.
    waiting.ask(Send_Msg_10_28);
  }

 private:
  FriendRecords players;
  Waiting waiting{*this, "players"};
};
Slot<FriendRecommend> recommendations;

// The HUD shows an icon for the recommendations if the hero has few friends, until the player has opened them.
PerSignIn<bool> hasLooked;
// Until the list of friends is told, nothing is suggested, as its length is unknown. After that,
// four friends still bring the icon and five don't. The condition is passed as the number: 1 or 0.
void suggest() {
  constexpr std::size_t few = 5;
  const auto friends = FriendInfo->lists.find(friendsList);
  const bool alone = friends != FriendInfo->lists.end() && friends->second.size() < few;
  g_UpdateShortcutNum(Shortcut::friendSuggestions, alone && !*hasLooked);
}
const Listening friendsTold = friendsChanged.listen(suggest);

class FoundRow : public Row<FriendRecord> {
 public:
  // `chosen` points to the page's own record, not to a copy. Its content changes with each choice,
  // so the rows compare with the present one whenever they are drawn.
  explicit FoundRow(std::function<void(const FriendRecord&)> choose, const FriendRecord* chosen)
      : Row("好友界面05"), chosen(chosen) {
    onTap("player", [this, choose = std::move(choose)] { choose(entry()); });
  }
  void draw(const FriendRecord& player) override {
    widget<Image>("player")->wear(player.dwOnlyId == chosen->dwOnlyId ? "row.on" : "row.off");
    write("name", plainText(player.szName));
    write("level", levelText(player));
  }

 private:
  const FriendRecord* chosen;
};

class Friend_search : public Page {
 public:
  Friend_search() : Page("好友界面04") {
    onTap("close", Sound::close, [this] { close(); });
    const auto find = [this] { g_sendMsgSearchFriend(widget<Edit>("wanted")->text()); };
    onTap("search", find);
    widget<Edit>("wanted")->onEnter(find);
    // An id of 0 means that nobody is chosen; then the tap sends nothing.
    onTap("add", [this] {
      if (chosen.dwOnlyId) g_sendMsgAddFriend(friendsList, chosen.szName, chosen.dwOnlyId);
    });
    // New results drop the former choice, which may not be among them. choose() also draws the
    // rows, so `found` must be set before.
    listen(playersFound, [this](const FriendRecords& players) {
      found = players;
      write("nobody", found.empty() ? "没有找到这位玩家" : "");
      choose({});
    });
    // Only the line about the chosen player depends on the friends, so the rows stay as they are.
    listen(friendsChanged, [this] { tellChosen(); });
    choose({});
  }

 private:
  void choose(const FriendRecord& player) {
    // `player` may belong to a row that renew() replaces below. So it is copied first, and the
    // rest works with `chosen`.
    chosen = player;
    tellChosen();
    grey("add", chosen.dwOnlyId == 0);
    list("found").renew<FoundRow>(found, {.gap = 4}, std::function([this](const FriendRecord& player) { choose(player); }),
                                  static_cast<const FriendRecord*>(&chosen));
  }

  void tellChosen() const {
    const bool isFriend = FriendInfo->isIn(friendsList, chosen.szName);
    write("chosen", markup(24, COLOR_RICH::Yellow, plainText(chosen.szName)) +
                        (isFriend ? markup(20, COLOR_RICH::Green, "  已是好友") : ""));
  }

  FriendRecords found;
  FriendRecord chosen;
};
Slot<Friend_search> search;

}  // namespace

NodeRef UI_FriendRecommend() {
  *hasLooked = true;
  // Called after hasLooked is set, so the icon goes at once and not at the next change of the
  // friends.
  suggest();
  return recommendations.open();
}
NodeRef UI_Friend_search() { return search.open(); }
