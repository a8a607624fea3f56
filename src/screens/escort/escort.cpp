// Carts on their way, and whom the player asks to guard them with him.
#include "base/screen.h"
#include "base/function_gate.h"
#include "screens/kit/head.h"
#include "state/friends.h"

namespace {

class InviteRow : public Row<FriendRecord> {
 public:
  InviteRow() : Row("运镖1.5") {
    onTap(32424, tellNotAvailable);
    write(13765, "邀请", Align::centre);
  }
  void draw(const FriendRecord& friendly) override {
    showHead(widget(62454), friendly.dwJob, friendly.btSex);
    write(18894, plainText(friendly.szName), Align::centre);
    write(4483, "等级:" + std::to_string(friendly.dwLevel), Align::centre);
    write(50456, "战力:" + std::to_string(friendly.dwCombatScore));
    picture(47361, friendly.btState == 1 ? "res/UIEditor/Ostrel/yunbiao/online.png"
                                         : "res/UIEditor/Ostrel/yunbiao/lixian.png");
  }
};

class InviteFriend : public Page {
 public:
  InviteFriend() : Page("运镖1") {
    onTap(1, [this] { close(); });
    listen(friendsChanged, [this] { update(); });
    g_sendMsgGetFriends(friendsList);
  }
  void update() override { list(45649).renew<InviteRow>(FriendInfo->lists[friendsList], {.gap = 8}); }
};
Slot<InviteFriend> invitations;

class Escort : public Page {
 public:
  Escort() : Page("运镖2") {
    onTap(7279, [this] { close(); });
    for (const int button : {62534, 31141, 12323}) onTap(button, tellNotAvailable);
    write(55406, "刷新品质", Align::centre);
    write(45573, "邀请好友", Align::centre);
    write(37629, "开始护送", Align::centre);
  }
};
Slot<Escort> start;

class Convoy : public Page {
 public:
  Convoy() : Page("运镖") {
    onTap(58392, [this] { close(); });
    onTap(50575, [] { PushUI(invitations.open()); });
    onTap(265, [] { PushUI(start.open()); });
    write(39090, "今日剩余护送次数:0", Align::centre);
    write(9203, "今日剩余拦截次数:0", Align::centre);
    write(62620, "帮助好友护送次数:0", Align::centre);

    const NodeRef road = widget(35787);
    for (int track = 1; track <= tracks; ++track) {
      Image& cart = road->addNew<Image>();
      cart.show("res/UIEditor/Ostrel/yunbiao/xiaoma.png");
      cart.fitPicture();
      cart.setAnchor({0, 0});
      carts.push_back(cart);
    }
    every(everyFrame, [this] { return drive(); });
  }

 private:
  static constexpr int tracks = 5;

  bool drive() {
    const Size road = widget(35787)->size();
    for (int track = 0; track < tracks; ++track) {
      const auto [width, height] = carts[track]->size();
      const float spacing = (road.height - 2 * height) / tracks;
      carts[track]->setPosition((road.width - width) * progress, road.height - height - spacing * static_cast<float>(track + 1));
    }
    progress += 0.01f;
    return progress < 1;
  }
  void closed() override {
    start.close();
    invitations.close();
  }

  std::vector<Ref<Image>> carts;
  float progress = 0;
};
Slot<Convoy> hub;

}  // namespace
