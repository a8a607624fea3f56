// Lists the other players in view by name, so that the player can also select one in a dense crowd.
#include "base/screen.h"
#include "screens/hud/bottom_bar.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

// Holds the id instead of the role, since the player may go out of view while the list is open.
struct Stranger {
  int id;
  std::string name;
};

std::vector<Stranger> strangersInView() {
  std::vector<Stranger> strangers;
  for (const auto& [id, role] : PlayerPool.playerList)
    if (role->pType == Role::player && id != PlayerPool.heroId && canBeSeen(*role) && !isFriend(*role))
      strangers.push_back({id, role->fullname});
  return strangers;
}

// Declared early: the rows call it, but the page it closes is built from these rows.
void closeNearbyPlayers();

class StrangerRow : public Row<Stranger> {
 public:
  StrangerRow() : Row("附近玩家1") {
    root().onTap([this] {
      // Looked up before the page closes, as the row and its entry may end with it. The player may
      // have left since the list was made.
      const RoleRef<Role> player = PlayerPool.getPlayerById(entry().id);
      closeNearbyPlayers();
      if (player && canBeSeen(*player)) player->touchevent();
      else PushMsg("该玩家已离开视野");
    });
  }
  void draw(const Stranger& stranger) override { write("player", plainText(stranger.name)); }
};

class NearbyPlayers : public Page {
 public:
  explicit NearbyPlayers(std::vector<Stranger> strangers) : Page("附近玩家") {
    // Three players give a list of 192 and a panel of 224; from eight on the list stays at 512.
    constexpr int most = 8;
    const float height = 64.f * static_cast<float>(std::min<std::size_t>(strangers.size(), most));
    widget("panel")->setSize({widget("panel")->size().width, height + 32});
    widget("players")->setSize({widget("players")->size().width, height});
    onTap("elsewhere", [this] { close(); });
    list("players").show<StrangerRow>(std::move(strangers));
  }
};

// This function opens the page with three invented players; UI_NearbyPlayers passes the real ones.
Slot<NearbyPlayers> page{[] { return page.open(std::vector<Stranger>{{1, "云中鹤影"}, {2, "沐晚晴"}, {3, "一剑霜寒"}}); }};
void closeNearbyPlayers() { page.close(); }

}  // namespace

NodeRef UI_NearbyPlayers() {
  std::vector<Stranger> strangers = strangersInView();
  return strangers.empty() ? NodeRef() : page.open(std::move(strangers));
}
