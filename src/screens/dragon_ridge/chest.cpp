// A chest of the treasure vault. A light runs around the possible contents and stops at the real one, which the player takes for
// free or for ingots.
#include <algorithm>

#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/prize_ring.h"
#include "state/items.h"
#include "state/treasures.h"
#include "world/map.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

using namespace COLOR_RICH;
// Touching an NPC in the treasure vault opens this dialog for the chest with the NPC's crettypeid,
// unless it is already taken. The shared chest map holds the state: no entry means closed, an
// entry without bGet means opened but not claimed, and bGet means claimed. A tap on the closed
// chest sends a request, treasureFound then starts the light, and one second after it stops
// update() reveals the content and the claim buttons. offer(), ingots() and cost() dereference the
// entry, so they may only run once it exists.
constexpr Ink white{20, White};

// Has to match the number of light tags given to the ring, because places are clamped to this
// range.
constexpr int things = 6;  // possible contents of a chest

const TreasureChest* opened(int chest) {
  const auto found = g_getMoLongLing_TreasureBox().find(chest);
  return found == g_getMoLongLing_TreasureBox().end() ? nullptr : &found->second;
}

class MoLongLing_TreasureOpen : public Page {
 public:
  explicit MoLongLing_TreasureOpen(int chest) : Page("魔龙岭探宝1"), chest(chest) {
    onTap("mask", [this] { close(); });
    onTap("open", [this] {
      if (!opened(this->chest)) send_msg_28_96(this->chest);  // otherwise the light is still running
    });
    onTap("free", [this] { claim(1); });
    onTap("paid", [this] { offer(); });
    every(everyFrame, [this](float seconds) {
      constexpr float degreesPerSecond = 180;
      widget("halo")->setRotation(widget("halo")->rotation() + seconds * degreesPerSecond);
    });
    int shown = 0;
    // Rows beyond the sixth are passed over, since there are no more icons to fill. Of each reward
    // only the part before the first "-" is used, which is the item.
    for (const TableRow row : mydb_kuafuxunbao_tbl)
      if (shown < things) iconIn(widget(nth("thing", shown++)), 0.9f).setItemData(Split(row["奖励"], "-")[0]);
    listen(treasureFound, [this](int place) {
      if (!opened(this->chest) || !widget("open")->visible()) return;  // this is for another chest, whose dialog was closed
      ring.clear();
      // Places count from 1. The extra second lets the player see where the light stopped before
      // update() hides the ring of things.
      ring.run(std::clamp(place, 1, things), [this] { rest = ::after(1, [this] { update(); }); });
    });
    listen(chestsChanged, [this] {
      // A change skipped here isn't lost: the timer that starts after the light calls update(),
      // which looks the chest up again.
      if (ring.running() || rest.running()) return;  // the light shows the result first
      const TreasureChest* found = opened(this->chest);
      if (found && found->bGet) close();
      else update();
    });
    listen(mapChanged, [this] { close(); });
    update();
  }

  void update() override {
    const TreasureChest* found = opened(chest);
    show({"open", "things", "closed chest"}, !found);
    show({"open chest", "halo", "found", "price", "claims"}, found);
    if (!found) return;
    iconIn(widget("found")).setItemData(found->nitemid, found->nnum);
    showIf(found->bfree, "free");
    write("paid text", found->bfree ? "双倍领取" : "领取");
    write("price", white("花费：") + cost());
  }

 private:
  std::int64_t ingots() const {
    const TreasureChest& found = *opened(chest);
    // While bfree is set, the single claim costs nothing, so the paid button means the double one
    // and takes its price. Otherwise it sells the single claim at the other price.
    return mydb_kuafuxunbao_tbl[found.ntblindex][found.bfree ? "双倍领取元宝消耗" : "两次以后领取元宝"];
  }
  std::string cost() const {
    const bool affordable = PlayerPool.getHero()->dwZhuGold >= ingots();
    return markup(20, affordable ? Green : Red, std::to_string(ingots()) + "元宝");
  }

  void offer() {
    const TreasureChest& found = *opened(chest);
    // With nnum 5, a chest with bfree asks about 10 pieces and claims with times 2; another asks
    // about 5 and claims with times 1.
    const int times = found.bfree ? 2 : 1;
    const std::string what = itemName(found.nitemid) + "*" + std::to_string(found.nnum * times);
    const std::string question =
        white("是否确定花费") + cost() + white("，领取") + markup(20, itemColour(found.nitemid), what) + white("？");
    // The question closes together with the chest when the hero leaves the vault.
    PushUI(UI_CommonTipBox([question, chest = NodeRef(root())] { return chest ? question : ""; },
                           {.onOk = whileOpen([this, times] { claim(times); }), .align = Align::centre}));
  }
  void claim(int times) {
    send_msg_28_97(chest, times);
    close();
  }

  const int chest;
  PrizeRing ring{*this,
                 {Tag("light0"), Tag("light1"), Tag("light2"), Tag("light3"), Tag("light4"), Tag("light5")},
                 {.pace = 0.1, .rounds = 3}};
  Timer rest;
};

Slot<MoLongLing_TreasureOpen> dialog{[] { return dialog.open(0); }};

const Listening chests = npcTouched.listen([](const RoleRef<Role>& npc) {
  if (Map_GetNowMapData().nSpecialMark != MapMark::treasureVault) return;
  const TreasureChest* found = opened(npc->crettypeid);
  if (found && found->bGet) PushMsg("宝箱已开启");
  else PushUI(dialog.open(npc->crettypeid));
});

}  // namespace
