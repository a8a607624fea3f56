// Ways to new friends: those whom the server recommends, and a search by name.
#include "base/levels.h"
#include "base/screen.h"
#include "engine/edit.h"
#include "screens/friends.h"
#include "screens/kit/head.h"
#include "state/chat_text.h"
#include "state/friends.h"

namespace {

std::string levelText(const FriendRecord& player) {
  const ShownLevel level = ReincarnationInfo.getShowLv(player.dwLevel);
  return level.reincarnations == 0 ? "Lv." + std::to_string(level.level) : level.text;
}

class FriendRecommendItem : public Row<FriendRecord> {
 public:
  FriendRecommendItem() : Row("好友推荐1") {
    onTap(1, [this] {
      PushUI(UI_PlayerStatue({.name = entry().szName, .level = entry().dwLevel, .onlyId = entry().dwOnlyId}));
    });
  }
  void draw(const FriendRecord& player) override {
    constexpr std::string_view classes[] = {"战士", "法师", "道士"};
    showHead(widget(2), player.dwJob, player.btSex);
    write(3, markup(22, COLOR_RICH::White, plainText(player.szName)) +
                 markup(20, COLOR_RICH::Orange, " (" + levelText(player) + ")"));
    write(4, classes[player.dwJob]);
    write(5, markup(16, COLOR_RICH::BGold, player.dwLevel));
  }
};

class FriendRecommend : public Page {
 public:
  FriendRecommend() : Page("好友推荐") {
    onTap(1, Sound::close, [this] { close(); });
    onTap(3, [this] {
      for (const FriendRecord& player : players) g_sendMsgAddFriend(friendsList, player.szName, player.dwOnlyId);
      close();
    });
    listen(friendsRecommended, [this](const FriendRecords& told) {
      players = told;
      showIf(players.empty(), 4);
      list(2).show<FriendRecommendItem>(players, {.gap = 8});
    });
    Send_Msg_10_28();
  }

 private:
  FriendRecords players;
};
Slot<FriendRecommend> recommendations;

class FoundRow : public Row<FriendRecord> {
 public:
  explicit FoundRow(std::function<void(const FriendRecord&)> choose, const FriendRecord* chosen)
      : Row("好友界面05"), chosen(chosen) {
    onTap(1, [this, choose = std::move(choose)] { choose(entry()); });
  }
  void draw(const FriendRecord& player) override {
    widget<Image>(1)->wear(player.dwOnlyId == chosen->dwOnlyId ? "row.on" : "row.off");
    write(2, plainText(player.szName));
    write(3, levelText(player));
  }

 private:
  const FriendRecord* chosen;
};

class Friend_search : public Page {
 public:
  Friend_search() : Page("好友界面04") {
    onTap(1, Sound::close, [this] { close(); });
    onTap(4, [this] { g_sendMsgSearchFriend(widget<Edit>(3)->text()); });
    onTap(5, [this] {
      if (chosen.dwOnlyId) g_sendMsgAddFriend(friendsList, chosen.szName, chosen.dwOnlyId);
    });
    listen(playersFound, [this](const FriendRecords& players) {
      found = players;
      choose({});
    });
    choose({});
  }

 private:
  void choose(const FriendRecord& player) {
    chosen = player;
    write(6, markup(24, COLOR_RICH::Yellow, plainText(chosen.szName)));
    grey(5, chosen.dwOnlyId == 0);
    list(2).renew<FoundRow>(found, {.gap = 4}, std::function([this](const FriendRecord& player) { choose(player); }),
                            static_cast<const FriendRecord*>(&chosen));
  }

  FriendRecords found;
  FriendRecord chosen;
};
Slot<Friend_search> search;

}  // namespace

NodeRef UI_FriendRecommend() { return recommendations.open(); }
NodeRef UI_Friend_search() { return search.open(); }
