// Requests of players who have added the hero as a friend, and want to be added, too.
#include <algorithm>

#include "base/screen.h"
#include "screens/friends.h"
#include "screens/hud.h"
#include "screens/kit/occupant.h"
#include "state/friends.h"
#include "state/observed.h"

namespace {

void countRequests() { g_UpdateShortcutNum(Shortcut::friendRequests, static_cast<int>(FriendInfo->FriendAddMsg.size())); }
Sent answer(const FriendRecords&, bool agree);

// The question for a single request. If it closes without an answer, the request goes back to the waiting ones.
class Friend_Prompt : public Page {
 public:
  explicit Friend_Prompt(const FriendRecord& asker) : Page("好友界面06"), from(asker) {
    const std::string name = plainText(from.szName);
    write("who", markup(24, COLOR_RICH::Orange, name) + markup(24, COLOR_RICH::PaleGold, "已添加您为好友"));
    write("question", markup(24, COLOR_RICH::PaleGold, "您是否也同意加他(她)为好友？"));
    write("look",
          markup(24, COLOR_RICH::Green, "</S打开观察面板-点击查看资料-" + name + "|" + std::to_string(from.dwOnlyId) + "S/>"));
    for (const bool agree : {true, false})
      onTap(agree ? Tag("agree") : Tag("refuse"), [this, agree] {
        answer({from}, agree).whenEnded(whileOpen([this](bool answered) {
          isAnswered = answered;
          close();
        }));
      });
  }

 private:
  void closed() override {
    FriendRecords& waiting = FriendInfo->FriendAddMsg;
    if (!isAnswered && !std::ranges::count(waiting, from.dwOnlyId, &FriendRecord::dwOnlyId)) waiting.push_back(from);
    countRequests();
  }

  const FriendRecord from;
  bool isAnswered = false;
};
Slot<Friend_Prompt> prompt{[] { return prompt.open(FriendRecord{.szName = "青丘月", .dwOnlyId = 902}); }};

class FriendAddItem : public Row<FriendRecord> {
 public:
  FriendAddItem() : Row("好友界面08") {
    onTap("look", [this] { SendMsg_2_75(entry().dwOnlyId); });
    onTap("agree", [this] { answer({entry()}, true); });
    onTap("refuse", [this] { answer({entry()}, false); });
  }
  void draw(const FriendRecord& from) override {
    occupant.is(from.szName, root());
    write("name", plainText(from.szName));
  }

 private:
  Occupant occupant;
};

// The list of all requests. If the player closes it, the remaining ones are dropped.
class Friend_Add : public Page {
 public:
  Friend_Add() : Page("好友界面07") {
    onTap("close", Sound::close, [this] { drop(); });
    for (const bool agree : {true, false})
      onTap(agree ? Tag("agree to all") : Tag("refuse all"), [agree] { answer(FriendInfo->FriendAddMsg, agree); });
    listen(friendRequestsChanged, [this] { update(); });
    update();
  }
  void update() override {
    list("requests").renew<FriendAddItem>(FriendInfo->FriendAddMsg, {.gap = 8});
    for (const FriendRecord& from : FriendInfo->FriendAddMsg) crowd.has(from.dwOnlyId, *widget("to all"));
  }

 private:
  Crowd crowd;

  void drop() {
    FriendInfo->FriendAddMsg.clear();
    close();
  }
  void closed() override { countRequests(); }
};
Slot<Friend_Add> inbox{[] {
  FriendInfo->FriendAddMsg = {{.szName = "云中鹤影", .dwOnlyId = 904}, {.szName = "红袖添香", .dwOnlyId = 907}};
  return inbox.open();
}};

// Answers requests. They are only removed once the server has confirmed it, so nothing is lost with a lost answer.
Sent answer(const FriendRecords& from, bool agree) {
  return g_sendMsgAllFriendAdd(from, agree).whenEnded([from](bool answered) {
    if (!answered) return;
    std::erase_if(FriendInfo->FriendAddMsg,
                  [&](const FriendRecord& asker) { return std::ranges::count(from, asker.dwOnlyId, &FriendRecord::dwOnlyId); });
    friendRequestsChanged();
  });
}

const Listening changed = friendRequestsChanged.listen([] {
  countRequests();
  if (FriendInfo->FriendAddMsg.empty()) inbox.close();
});

}  // namespace

NodeRef openFriendRequests() {
  FriendRecords& requests = FriendInfo->FriendAddMsg;
  if (requests.size() > 1) return inbox.open();
  if (requests.empty() || prompt) return {};
  const FriendRecord only = requests.front();
  requests.clear();
  countRequests();
  return prompt.open(only);
}
