/*
 * Draws the player's own role panel: a view of ordinary, symbol or king equipment, a page with
 * suit, attributes or bonus, and a mode for insuring equipment. Changes of items lead to drawItems
 * and changes of the hero to drawHero; both fetch the current state and then lead to arrange. That
 * method derives what is visible from the view, the page, the insurance mode and the number of
 * suit pieces. So whoever changes one of these has to set it first and redraw afterwards, as turn,
 * turnTo and insure do.
 */
#include "base/levels.h"
#include "base/screen.h"
#include "engine/change.h"
#include "engine/pages.h"
#include "screens/items.h"
#include "screens/king.h"
#include "screens/kit/button_words.h"
#include "screens/kit/hero_figure.h"
#include "screens/kit/king_slots.h"
#include "screens/kit/side_buttons.h"
#include "screens/kit/tip_box.h"
#include "screens/kit/word_art.h"
#include "screens/role.h"
#include "screens/role/attribute_page.h"
#include "screens/role/body_bonus.h"
#include "screens/role/equipment_slots.h"
#include "screens/role/insured_slots.h"
#include "screens/role/power_strip.h"
#include "screens/role/suit_page.h"
#include "screens/role/symbol_slots.h"
#include "screens/shop.h"
#include "state/brewing.h"
#include "state/buffs.h"
#include "state/dragon_veins.h"
#include "state/function_gate.h"
#include "state/growing.h"
#include "state/insurance.h"
#include "state/items.h"
#include "state/protection.h"
#include "state/refine.h"
#include "state/user_config.h"
#include "world/roles.h"

namespace {

// Worn pieces count as well as the level, so a hero below two reincarnations who wears such a
// piece can still reach it.
bool hasFourSymbols() {
  return ReincarnationInfo.getShowLv(PlayerPool.getHero()->dwLevel).reincarnations >= 2 ||
         !EquipInfo.getWearedFourEquipList().empty();
}

// Greys a button unless its feature is open. A tap on it still says why it can't be used.
void greyUnless(bool open, NodeRef button) {
  // Both branches are needed, as arrange runs repeatedly and a button greyed earlier must get its
  // colours back once the feature opens.
  if (open) FUN_Shader_Close(button);
  else FUN_Shader_HD(button);
}

class RoleAttr : public Page {
 public:
  RoleAttr() : Page("角色面板") {
    hideHud();
    onTap("close", Sound::close, [this] { close(); });
    // From the attributes this leads to the bonus, from another page back to the attributes. The
    // suit button works the same way.
    onTap("bonus", [this] { turn(page == attributesPage ? bonusPage : attributesPage); });
    onTap("suit", [this] { turn(page == attributesPage ? suitPage : attributesPage); });
    // One button with two uses: the insurance fund while equipment is being insured, payment
    // otherwise. drawHero chooses its picture by the same condition.
    onTap("vip", [this] { PushUI(insured ? UI_InsuredMoney() : UI_payMain()); });
    for (const Tag gold : {Tag("coins"), Tag("more gold")}) onTap(gold, [] { PushUI(UI_BagItem_GainAll(GRT_GOLD)); });
    for (const Tag ingots : {Tag("ingot"), Tag("more ingots")}) onTap(ingots, [] { PushUI(UI_payMain()); });
    onTap("insure", [this] { insure(!insured); });
    onTap("symbols", [this] {
      if (!hasFourSymbols()) return PushMsg("人物达到2转或者穿戴圣兽装备后开启");
      turnTo(symbolView);
      // turnTo has already drawn the set chosen last time; open then picks the set to start with.
      symbols.open();
    });
    onTap("power toggle", [this] { power.toggle(); });
    onTap("back", [this] { turnTo(equipmentView); });
    onTap("cast", [] { PushUI(UI_RoleKingCast()); });
    onTap("king", [this] {
      if (FunctionOpen.GetbOpenByFunctionId(features::kingCasting)) turnTo(kingView);
      else FunctionOpen.GetMsgByFunctionId(features::kingCasting);
    });
    FUN_Shader_Shine(widget("class title"));

    wireSlots(*this);
    wireKingSlots(*this);
    g_fillRoleAttrBtnList_RoleAttr(list("features"), true);
    const Ref<Pages> pages = widget<Pages>("pages");
    // The pages are turned by the buttons only, which keeps the page member in step with what is
    // shown.
    pages->setTouchable(false);
    // The order must match RolePage, because its values serve as page indexes: suit 0, attributes
    // 1, bonus 2.
    pages->append(Held<Node>(&suit.root()));
    pages->append(Held<Node>(&attributes.root()));
    pages->append(Held<Node>(&bonus.root()));
    pages->turnTo(page, 0);

    listen(heroChanged, [this] {
      // A change of gold, for example, only redraws the hero's own data. A step from level 80 to
      // 81, or a new peak level, also redraws the items.
      const std::pair now(PlayerPool.getHero()->dwLevel, PlayerPool.getHero()->peaklevel);
      if (!changeTo(levels, now)) drawHero();
      else update();  // the hero may be able to wear more of his equipment
    });
    listen(functionsChanged, [this] {
      power.update();
      arrange();
    });
    listen(sevenSoulsChanged, [this] { attributes.update(); });
    listen(buffsChanged, [this] { drawFigure(); });
    listen(itemsChanged, [this] { drawItems(); });
    listen(refined, [this](int) { drawItems(); });
    listen(protectionChanged, [this] { drawItems(); });
    listen(userConfigChanged, [this] { drawItems(); });
    listen(hasGrown, [this](int, int) { update(); });
    listen(insuranceChanged, [this] {
      if (insured) insured->update();
    });
    update();
    every(1, [this] { awaitTip(); });
  }

  void update() override {
    drawItems();
    drawHero();
  }

 private:
  enum RolePage { suitPage, attributesPage, bonusPage };
  enum View { equipmentView, symbolView, kingView };

  void turn(RolePage next) {
    page = next;
    widget<Pages>("pages")->turnTo(page);
    // Only unbroken time away counts: 60 seconds on the bonus page, a return and another 60
    // seconds don't bring up the tip.
    if (page == attributesPage) secondsAway = 0;
    arrange();
  }
  // A full update is needed rather than arrange alone, because the figure's equipment and the
  // drawing of the symbols depend on the view.
  void turnTo(View next) {
    view = next;
    power.fold();
    update();
  }
  void insure(bool on) {
    // An existing insurance view is destroyed before another one is built on the slots.
    insured.reset();
    if (on) {
      // Takes the slots of the current view. They stay the right ones while insuring, since
      // arrange then hides the buttons that change the view.
      insured = std::make_unique<InsuranceView>(*this, view == kingView ? kingWearSlots(*this) : wearSlots(*this));
      power.fold();
    }
    update();
  }

  // Shows the parts of the panel that belong to the chosen view and page.
  void arrange() {
    const auto isOpen = [](FunctionId function) { return FunctionOpen.GetbOpenByFunctionId(function); };
    // Without insurance in progress. Much of the panel gives way to the insurance view otherwise.
    const bool plain = !insured;
    showIf(view == equipmentView, "equipment area");
    show({"symbol area", "symbol title"}, view == symbolView);
    showIf(view == kingView, "king area");
    show({"symbols", "king"}, plain && view == equipmentView);
    showIf(plain && view != equipmentView, "back");
    show({"cast", "king looks"}, plain && view == kingView);
    show({"hero name", "class title", "pages"}, plain);
    showIf(plain && PowerStrip::hasAny(), "power toggle");
    showIf(plain && PlayerPool.getHero()->VIPLevel > 0, "vip level");
    enable({"vip"}, view != symbolView);
    showIf(view != symbolView && isOpen(features::insurance), "insure");
    writeOnButton(*this, "insure", "insure text", plain ? "投保" : "属性");

    // The pages of the bonus and of the suit only have the button that leads back to the attributes.
    showIf(plain && page != suitPage && isOpen(features::enhancement), "bonus");
    showIf(plain && page != bonusPage && suitPieces > 0, "suit");
    showIf(page == attributesPage, "suit count");
    writeOnButton(
        *this, "bonus", "bonus text",
        page == bonusPage ? drawnWord("property/shuxing", "属性") : drawnWord("gongnnegyugao/zhuangbeiqianghua", "强化加成"));
    writeOnButton(*this, "suit", "suit text",
                  page == suitPage ? drawnWord("property/shuxing", "属性") : drawnWord("property/taozhaung", "套装"));
    greyUnless(isOpen(features::kingCasting), widget("king"));
    greyUnless(hasFourSymbols(), widget("symbols"));
  }

  // Shows a tip about an attribute once, if the player has looked at another page than the attributes for long.
  void awaitTip() {
    constexpr int patience = 100;
    if (insured) return;
    // Called once a second, so the tip comes after about 100 seconds. The count only rises on the
    // other pages, and not while insuring. Comparing for equality lets just the hundredth count
    // pass.
    if (page == attributesPage || ++secondsAway != patience || tipShown) return;
    tipShown = true;
    // Points at the button that leads back to the attributes from the current page.
    showTip(widget(page == suitPage ? Tag("suit") : Tag("bonus")), attributes.anyTip(), 480);
  }

  void drawHero() {
    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    if (!hero) return;
    write("hero name", plainText(hero->strName));  // includes the mark of the hero's server
    write("gold", FormatPayNum(static_cast<double>(hero->dwGold)));
    write("ingots", std::to_string(hero->dwZhuGold));
    // Without a row for the latest vein the title keeps its picture.
    if (const TableRow row = latestVein()) picture("class title", "res/img/name/" + row["角色面板显示称谓"] + ".png");
    const int vip = hero->VIPLevel;
    // Levels above 10 are a second series that starts at 1 again: 12 is written as 2 on the SVIP
    // picture, while 10 stays 10 on the VIP one.
    write("vip level", std::to_string(vip > 10 ? vip - 10 : vip));
    picture("vip", insured    ? "res/UIEditor/Ostrel/toubao/anniu.png"
                   : vip == 0 ? "res/UIEditor/Ostrel/property/noVIPdi.png"
                   : vip > 10 ? "res/UIEditor/Ostrel/property/SVIPdi.png"
                              : "res/UIEditor/Ostrel/property/VIPdi.png");
    attributes.update();
    drawFigure();
    arrange();
  }

  void drawFigure() const {
    if (view == kingView) standInKingsEquipment(*PlayerPool.getHero(), widget("figure"));
    else standUp(*PlayerPool.getHero(), EquipInfo.getWearedEquipNoTreasure(), widget("figure"));
  }

  void drawItems() {
    drawSlots(*this);
    drawKingSlots(*this);
    drawFigure();
    // Must come before the end of this method, where the count decides whether the suit page can
    // stay open and whether its button is shown.
    suitPieces = suit.update();
    write("suit count", std::to_string(suitPieces));
    if (view == symbolView) symbols.draw();
    if (insured) insured->update();
    bonus.update();
    // Without this the player would be left on the suit page with no button to leave it. turn
    // calls arrange itself, hence the else.
    if (page == suitPage && !suitPieces) turn(attributesPage);  // the hero has taken off the last piece
    else arrange();
  }

  // Its constructor already fills the list on this panel, which works because the Page base is
  // built before the members.
  PowerStrip power{*this};
  // Level and peak level as last seen by the heroChanged handler. Reading them here requires a
  // hero to exist when the panel is made.
  std::pair<int, int> levels{PlayerPool.getHero()->dwLevel, PlayerPool.getHero()->peaklevel};
  SymbolSlots symbols{*this};
  View view = equipmentView;
  std::unique_ptr<InsuranceView> insured;  // exists while the player insures equipment
  SuitPage suit;
  int suitPieces = 0;
  AttributePage attributes;
  BodyBonus bonus;
  RolePage page = attributesPage;
  int secondsAway = 0;
  bool tipShown = false;
};

Slot<RoleAttr> panel;

}  // namespace

NodeRef UI_RoleAttr() { return panel.open(); }
