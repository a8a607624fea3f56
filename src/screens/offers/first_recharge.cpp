/*
 * Shows the gift for the first recharge and lets the player recharge or claim it, depending on the
 * state in WelfareInfo. The constructor fills in the rewards and the weapon once, while update
 * sets the buttons. The claim button just sends a message; the page closes when welfareChanged
 * comes with the gift marked as had.
 */
#include "base/effects.h"
#include "base/red_dots.h"
#include "base/screen.h"
#include "engine/sound.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/slots.h"
#include "screens/offers.h"
#include "screens/shop.h"
#include "state/items.h"
#include "state/welfare.h"

namespace {

class FirstRechargeGift : public Page {
 public:
  FirstRechargeGift() : Page("首充好礼") {
    onTap("mask", [this] { close(); });
    onTap("recharge", [this] {
      PushUI(UI_payMain());
      close();
    });
    onTap("claim", [] { send_msg_28_7(); });
    const TableRow gift = mydb_shouchong_tbl[1];
    g_InitItemCell(*this, {.slots = inRow("slot1", 6)}, readRewards(gift["道具ID|数量"]));
    const int weapon = gift["武器id"];
    iconIn(widget("weapon"), 1.8f).setItemData(weapon);
    write("name", markup(26, itemColour(weapon), itemName(weapon)), Align::centre);
    // The attack is worked out from the base id alone, with the other fields of the item left at
    // their defaults.
    write("power", std::to_string(EquipInfo.getEquipAttack({.dwBaseID = weapon})));
    for (const auto& [ground, effect] :
         {std::pair(Tag("light"), "Effect_Action/45063"), {Tag("weapon"), "Effect_Action/45062"}}) {
      const Held<Node> shine = load_Ani2D(effect, -1);
      // Placed at the middle of the widget that becomes its parent on the line after next, so the
      // effect moves along with it.
      shine->setPosition(widget(ground)->centre());
      shine->setScale(0.8f);  // so that the effect doesn't cover the weapon's name
      widget(ground)->add(shine);
    }
    listen(welfareChanged, [this] {
      if (WelfareInfo->firstGift == FirstGift::had) close();
      else update();
    });
    update();
    PlayOnlyOneEffect("res/sound/shouchong.mp3");
  }

  void update() override {
    // One of the two buttons is shown at a time. A gift already had keeps the claim button, but in
    // grey.
    const FirstGift gift = WelfareInfo->firstGift;
    showIf(gift == FirstGift::notYet, "recharge");
    showIf(gift != FirstGift::notYet, "claim");
    grey("claim", gift == FirstGift::had);
  }
};

Slot<FirstRechargeGift> popUp;

const IconDot dot{HudIcon::firstRecharge, [] { return WelfareInfo->firstGift == FirstGift::waits; }, welfareChanged};

}  // namespace

NodeRef UI_FirstRechargeGift() { return popUp.open(); }
