// Escorting carts. The hero escorts his own cart, perhaps with a friend, and can help or intercept the carts of other players.
#include "state/escort.h"

#include <algorithm>

#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/growth.h"
#include "screens/kit/head.h"
#include "screens/kit/occupant.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/slots.h"
#include "screens/kit/waiting.h"
#include "state/friends.h"
#include "state/growing.h"
#include "state/items.h"
#include "state/npcs.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;
// Lets the hero prepare and send off his cart, invite a friend along, and meet other carts on the
// road. A touch on the escort master opens the road page, from which the pages for the cart and
// for invitations are reached. All of them read the shared escorts record and the friends list,
// send requests, and draw again when an event reports a change. The road page rebuilds its carts
// on such an event and moves them between events, frame by frame.
constexpr Ink white{22, White}, green{22, Green};

// The quality is the index both of the colour and of the table row, so the two must cover the same
// qualities.
std::string cartName(int quality, int size = 22) {
  return markup(size, COLOR_RICH_QUALITY[quality], mydb_yunbiao_tbl[quality]["名称"]);
}

class InviteRow : public Row<FriendRecord> {
 public:
  InviteRow() : Row("运镖1.5") {
    onTap("invite", [this] {
      // A btState of 1 means online, here and in draw(). A friend who is offline gets no
      // invitation, and the player is told so.
      if (entry().btState == 1) inviteToEscort(entry().dwOnlyId);
      else PushMsg("好友不在线，无法邀请");
    });
  }
  void draw(const FriendRecord& friendly) override {
    occupant.is(friendly.szName, root());
    showHead(widget("head"), friendly.dwJob, friendly.btSex);
    write("friend", plainText(friendly.szName), Align::centre);
    write("level", "等级:" + std::to_string(friendly.dwLevel), Align::centre);
    write("power", "战力:" + std::to_string(friendly.dwCombatScore));
    picture("online",
            friendly.btState == 1 ? "res/UIEditor/Ostrel/yunbiao/online.png" : "res/UIEditor/Ostrel/yunbiao/lixian.png");
    const bool comes = escorts->helper == friendly.dwOnlyId;
    write("invite text", comes ? "同行" : "邀请", Align::centre);
    // The button is grey for the friend who already comes along, and for everyone once the cart
    // has left.
    grey("invite", comes || escorts->isOnItsWay());
  }

 private:
  Occupant occupant;
};

class InviteFriend : public Page {
 public:
  InviteFriend() : Page("运镖1") {
    onTap("close", [this] { close(); });
    listen(friendsChanged, [this] {
      // Waiting ends before the drawing, because escort events are ignored as long as it lasts.
      waiting.end();
      update();
    });
    listen(escortsChanged, [this] {
      // Until the friends have arrived, an update could show the note for an empty list although
      // the hero has friends.
      if (!waiting) update();
    });
    // The request goes out after the listeners are set, so that its answer finds them.
    waiting.ask([] { g_sendMsgGetFriends(friendsList); });
  }
  void update() override {
    const FriendRecords& friends = FriendInfo->lists[friendsList];
    showIf(friends.empty(), "nobody");
    list("friends").renew<InviteRow>(friends, {.gap = 8});
  }

 private:
  Waiting waiting{*this, "friends"};
};
Slot<InviteFriend> invitations;

class Escort : public Page {
 public:
  Escort() : Page("运镖2") {
    onTap("close", [this] { close(); });
    onTap("refresh", [] {
      // The cost belongs to the present quality, so it is worked out at each tap. If the hero
      // can't cover it, the tap leads to where the missing item can be gained.
      const Cost cost = refreshCost();
      if (covered(cost)) refreshCart();
      else openGainOf(cost.item);
    });
    onTap("invite", [] { PushUI(invitations.open()); });
    onTap("start", [this] {
      if (!escorts->escortsLeft) return PushMsg("今日护送次数已用完");
      sentBy(startEscort).whenEnded(whileOpen([this](bool answered) {
        // The page closes only after an answer; without one it stays open, and the player can try
        // again.
        if (answered) close();
      }));
    });
    write("refresh text", "刷新品质", Align::centre);
    write("invite text", "邀请好友", Align::centre);
    write("start text", "开始护送", Align::centre);
    // The price's colour depends on what the hero owns, so changes to items and to the hero count
    // as well as those to the escort.
    for (Event<>* change : {&escortsChanged, &itemsChanged, &heroChanged}) listen(*change, [this] { update(); });
    update();
  }

  void update() override {
    write("cart", cartName(escorts->quality, 26));
    g_InitItemCell(*this, {.slots = inRow("reward", 4), .scale = 0.9f}, readRewards(mydb_yunbiao_tbl[escorts->quality]["奖励"]));
    std::string helper = "无人同行";
    // The record holds only the helper's id, so the name is looked up among the friends. If no
    // friend has that id, the text says that nobody comes along.
    for (const FriendRecord& friendly : FriendInfo->lists[friendsList])
      if (friendly.dwOnlyId == escorts->helper) helper = plainText(friendly.szName) + " 与您同行，行程更快";
    write("companion", helper);
    const Cost cost = refreshCost();
    // A cost of 0 marks the highest quality: the price gives way to a note, and refreshing is
    // greyed.
    const bool canRise = cost.needed > 0;
    write("price", canRise ? "刷新消耗：" +
                                 markup(20, covered(cost) ? Green : Red, returnNumerStr(static_cast<double>(cost.needed))) +
                                 itemName(cost.item)
                           : markup(20, Green, "已是最高品质"));
    grey("refresh", !canRise || escorts->isOnItsWay());
    grey("start", escorts->isOnItsWay());
  }

 private:
  static Cost refreshCost() { return costOf(mydb_yunbiao_tbl[escorts->quality]["刷新消耗"]); }
};
Slot<Escort> panel;

// The hero's own cart is known by its id, a friend's by the owner's name.
bool isOwn(const EscortCart& cart) { return cart.dwOnlyID == PlayerPool.getHero()->dwOnlyID; }
bool isOfFriend(const EscortCart& cart) { return FriendInfo->isIn(friendsList, cart.name); }

// A cart on the road.
struct CartView : Widgets {
  explicit CartView(const EscortCart& cart) : Widgets("运镖车"), cart(cart) {
    picture("cart", "res/UIEditor/Ostrel/yunbiao/xiaoma.png");
    write("owner", markup(18, isOwn(cart) ? Green : White, plainText(cart.name)) + " " + cartName(cart.quality, 18));
    // The hero can't meet his own cart, so it takes no taps. The handler holds this, so the view
    // must stay at its address; Convoy keeps the views by pointer for that reason.
    if (!isOwn(cart)) onTap("meet", [this] { meet(); });
  }

  void meet() const {
    const bool isFriend = isOfFriend(cart);
    // Helping and intercepting have separate daily counts, and the owner decides which one
    // applies.
    if (!(isFriend ? escorts->helpsLeft : escorts->interceptionsLeft))
      return PushMsg(isFriend ? "今日帮助好友护送次数已用完" : "今日拦截次数已用完");
    // The question takes a copy of the cart, because Convoy::update() may destroy this view while
    // the box is open.
    const auto question = [cart = cart]() -> std::string {
      const bool isOnItsWay = std::ranges::any_of(escorts->carts, [&](const EscortCart& other) {
        // The owner's id alone isn't enough, as he may have set off again: a cart that left at 100
        // must not be taken for his next one, which left at 900. Once the cart is gone, the text
        // is empty.
        return other.dwOnlyID == cart.dwOnlyID && other.leftAt == cart.leftAt;
      });
      if (!isOnItsWay) return "";
      return white(isOfFriend(cart) ? "是否帮助" : "是否拦截") + green(plainText(cart.name)) + white("的") +
             cartName(cart.quality) + white("？");
    };
    PushUI(UI_CommonTipBox(question, {.onOk = [owner = cart.dwOnlyID] { meetCart(owner); }, .align = Align::centre}));
  }

  const EscortCart cart;
};

class Convoy : public Page {
 public:
  Convoy() : Page("运镖") {
    onTap("close", [this] { close(); });
    onTap("invite", [] { PushUI(invitations.open()); });
    onTap("escort", [] { PushUI(panel.open()); });
    listen(escortsChanged, [this] { update(); });
    every(everyFrame, [this] { drive(); });
    update();
  }

  void update() override {
    const auto count = [this](Tag label, const char* words, int times) {
      write(label, words + std::to_string(times), Align::centre);
    };
    count("escorts", "今日剩余护送次数:", escorts->escortsLeft);
    count("interceptions", "今日剩余拦截次数:", escorts->interceptionsLeft);
    count("helps", "帮助好友护送次数:", escorts->helpsLeft);
    // All views are destroyed and made anew, so no pointer to a CartView may be kept across an
    // update.
    carts.clear();
    widget("road")->removeChildren();
    // Sorting works on a copy, so the shared list keeps its order.
    std::vector<EscortCart> onTheirWay = escorts->carts;
    std::ranges::stable_sort(onTheirWay, {},  // own and friends' carts first, as there isn't room for all
                             [](const EscortCart& cart) { return isOwn(cart)        ? 0
                                                                 : isOfFriend(cart) ? 1
                                                                                    : 2; });
    for (const EscortCart& cart : onTheirWay) {
      // Of the hero's cart, two friends' and six others, the first three and two of the others are
      // shown. The stable sort keeps the shared list's order within each group.
      if (carts.size() == tracks) break;
      widget("road")->add(Held<Node>(&carts.emplace_back(std::make_unique<CartView>(cart))->root()));
    }
    // The new carts are placed at once rather than at the next frame.
    drive();
  }

 private:
  static constexpr std::size_t tracks = 5;

  void drive() const {
    const Size place = widget("road")->size();
    for (std::size_t track = 0; track < carts.size(); ++track) {
      const auto [width, height] = carts[track]->root().size();
      // The cart's width is taken off first, so that at full progress it ends at the edge of the
      // road: with a road of 900, a cart of 100 and half the way done, the corner is at 400. Each
      // further track is one cart's height away from the one before.
      carts[track]->root().setCorner((place.width - width) * static_cast<float>(carts[track]->cart.progress()),
                                     place.height - height * static_cast<float>(track + 1));
    }
  }
  // The two pages opened from the road page don't outlast it.
  void closed() override {
    panel.close();
    invitations.close();
  }

  std::vector<std::unique_ptr<CartView>> carts;
};
Slot<Convoy> hub;

const Listening talks = npcTouched.listen([](const RoleRef<Role>& npc) {
  if (npc->crettypeid == escortMaster) PushUI(hub.open());
});

}  // namespace
