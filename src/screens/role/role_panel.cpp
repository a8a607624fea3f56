#include "base/function_gate.h"
#include "base/levels.h"
#include "base/roles.h"
#include "base/screen.h"
#include "engine/pages.h"
#include "screens/items.h"
#include "screens/king.h"
#include "screens/kit/side_buttons.h"
#include "screens/kit/tip_box.h"
#include "screens/role.h"
#include "screens/role/attribute_page.h"
#include "screens/role/body_bonus.h"
#include "screens/role/equipment_slots.h"
#include "screens/role/hero_figure.h"
#include "screens/role/insured_slots.h"
#include "screens/role/king_slots.h"
#include "screens/role/power_strip.h"
#include "screens/role/suit_page.h"
#include "screens/role/symbol_slots.h"
#include "screens/shop.h"
#include "screens/wardrobe.h"
#include "state/growing.h"
#include "state/insurance.h"
#include "state/items.h"
#include "state/magic_circles.h"
#include "state/protection.h"
#include "state/refine.h"
#include "state/user_config.h"

namespace {

constexpr int figureStand = 32485, pageHost = 37469, bonusButton = 6100, bonusCaption = 3, suitButton = 7544,
              suitCaption = 10, suitCount = 47273, insuranceCaption = 5, sideButtons = 6637;
constexpr int name = 60386, classTitle = 4649666, vipLevel = 38041, vipBadge = 9966, gold = 8084,
              ingots = 1335;
constexpr int insurance = 42004, fourSymbols = 56451, kingEquipment = 16464, backToEquipment = 39426,
              casting = 62501;
constexpr int powerToggle = 55253, wardrobe = 8;
constexpr int equipmentArea = 60389, symbolArea = 4047, symbolTitle = 36334, kingArea = 29183, kingLooks = 9;
constexpr int enhancing = 11, insuring = 40, kingsEquipment = 99;  // function ids
constexpr int goldItem = 701001;

bool hasFourSymbols() {
  return ReincarnationInfo.getShowLv(PlayerPool.getHero()->dwLevel).reincarnations >= 2 ||
         !EquipInfo.getWearedFourEquipList().empty();
}

// Looks as if it couldn't be used, but still says why.
void greyUnless(bool open, NodeRef button) {
  if (open)
    FUN_Shader_Close(button);
  else
    FUN_Shader_HD(button);
}

class RoleAttr : public Page {
 public:
  RoleAttr() : Page("角色面板") {
    hideHud();
    onTap(55806, Sound::close, [this] { close(); });
    onTap(bonusButton, [this] { turn(page == attributesPage ? bonusPage : attributesPage); });
    onTap(suitButton, [this] { turn(page == attributesPage ? suitPage : attributesPage); });
    onTap(vipBadge, [this] { PushUI(insured ? UI_InsuredMoney() : UI_payMain()); });
    for (const int tag : {5791, 13552}) onTap(tag, [] { PushUI(UI_BagItem_GainAll(goldItem)); });
    for (const int tag : {53782, 13230}) onTap(tag, [] { PushUI(UI_payMain()); });
    onTap(insurance, [this] { insure(!insured); });
    onTap(fourSymbols, [this] {
      if (!hasFourSymbols()) return PushMsg("人物达到2转或者穿戴圣兽装备后开启");
      showView(fourSymbolView);
      symbols.open();
    });
    onTap(wardrobe, [] { PushUI(UI_heroTitle()); });
    onTap(powerToggle, [this] { power.slide(showsPower = !showsPower); });
    showIf(PowerStrip::hasAny(), powerToggle);
    onTap(backToEquipment, [this] { showView(equipmentView); });
    onTap(casting, [] { PushUI(UI_RoleKingCast()); });
    onTap(kingEquipment, [this] {
      if (FunctionOpen.GetbOpenByFunctionId(kingsEquipment))
        showView(kingView);
      else
        FunctionOpen.GetMsgByFunctionId(kingsEquipment);
    });
    FUN_Shader_Shine(widget(classTitle));

    wireSlots(*this);
    wireKingSlots(*this);
    g_fillRoleAttrBtnList_RoleAttr(list(sideButtons), true);
    const Ref<Pages> pages = widget<Pages>(pageHost);
    pages->setTouchable(false);
    pages->append(Held<Node>(&suit.root()));
    pages->append(Held<Node>(&attributes.root()));
    pages->append(Held<Node>(&bonus.root()));
    pages->turnTo(page, 0);

    listen(heroChanged, [this] { renewHero(); });
    listen(itemsChanged, [this] { renewItems(); });
    listen(refined, [this](int) { renewItems(); });
    listen(protectionChanged, [this] { renewItems(); });
    listen(userConfigChanged, [this] { renewItems(); });
    listen(hasGrown, [this](int, int) { renewItems(); });
    listen(insuranceChanged, [this] {
      if (insured) insured->update();
    });
    update();
    every(1, [this] { awaitTip(); });
  }

  void update() override {
    renewHero();
    renewItems();
  }

 private:
  enum RolePage { suitPage, attributesPage, bonusPage };
  enum View { equipmentView, fourSymbolView, kingView };

  void turn(RolePage next) {
    page = next;
    widget<Pages>(pageHost)->turnTo(page);
    write(bonusCaption, page == bonusPage ? "属性" : "强化加成");
    write(suitCaption, page == suitPage ? "属性" : "套装");
    if (page == attributesPage) secondsAway = 0;
    showButtons();
  }

  void showView(View next) {
    view = next;
    showIf(view == equipmentView, equipmentArea);
    show({symbolArea, symbolTitle}, view == fourSymbolView);
    showIf(view == kingView, kingArea);
    showButtons();
    renewHero();
    renewItems();
  }
  void showButtons() {
    show({fourSymbols, kingEquipment}, view == equipmentView && !insured);
    showIf(view != equipmentView && !insured, backToEquipment);
    show({casting, kingLooks}, view == kingView && !insured);
    // From a page beside the attributes only the way back is offered.
    showIf(!insured && page != suitPage && FunctionOpen.GetbOpenByFunctionId(enhancing), bonusButton);
    showIf(!insured && page != bonusPage && suitPieces > 0, suitButton);
    showIf(page == attributesPage, suitCount);
  }

  void insure(bool on) {
    insured.reset();
    if (on)
      insured = std::make_unique<InsuranceView>(*this, view == kingView ? kingWearSlots(*this) : wearSlots(*this));
    if (on && showsPower) power.slide(showsPower = false);
    showIf(!on && PowerStrip::hasAny(), powerToggle);
    showIf(!on, wardrobe);
    show({name, classTitle, vipLevel, pageHost}, !on);
    showButtons();
    write(insuranceCaption, on ? "属性" : "投保");
    if (!on) update();
    renewHero();
  }

  // Whoever has looked at another page for long is told once of what he isn't looking at.
  void awaitTip() {
    constexpr int patience = 100;
    if (insured) return;
    if (page == attributesPage || ++secondsAway != patience || tipShown) return;
    tipShown = true;
    showTip(widget(page == suitPage ? suitButton : bonusButton), attributes.anyTip(), 480);
  }

  void renewHero() {
    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    if (!hero) return;
    write(name, plainText(hero->strName));
    write(gold, FormatPayNum(static_cast<double>(hero->dwGold)));
    write(ingots, std::to_string(hero->dwZhuGold));
    showIf(view != fourSymbolView && FunctionOpen.GetbOpenByFunctionId(insuring), insurance);
    showButtons();
    greyUnless(FunctionOpen.GetbOpenByFunctionId(kingsEquipment), widget(kingEquipment));
    static const TableIndex veins(mydb_dragun_tbl, {"job", "index"});
    if (const TableRow row = veins(hero->job, hero->dragonprogress))
      picture(classTitle, "res/img/name/" + row["角色面板显示称谓"] + ".png");

    attributes.update();
    if (insured) return picture(vipBadge, "res/UIEditor/Ostrel/toubao/anniu.png");
    const int vip = hero->VIPLevel;
    showIf(vip > 0, vipLevel);
    write(vipLevel, std::to_string(vip > 10 ? vip - 10 : vip));
    picture(vipBadge, vip == 0   ? "res/UIEditor/Ostrel/property/noVIPdi.png"
                      : vip > 10 ? "res/UIEditor/Ostrel/property/SVIPdi.png"
                                 : "res/UIEditor/Ostrel/property/VIPdi.png");
  }

  void renewItems() {
    drawSlots(*this);
    drawKingSlots(*this);
    if (const Appearance now{view == kingView ? kingClothing() : everydayClothing(), PlayerPool.getHero()->Yigui,
                             shownCircle()};
        now != shownAppearance) {
      standUp(*PlayerPool.getHero(), now.clothing, widget(figureStand));
      shownAppearance = now;
    }
    suitPieces = suit.update();
    write(suitCount, std::to_string(suitPieces));
    if (page == suitPage && !suitPieces) turn(attributesPage);  // he has taken the last piece off
    showButtons();
    if (insured) insured->update();
    if (view == fourSymbolView) symbols.draw();
    greyUnless(hasFourSymbols(), widget(fourSymbols));
    bonus.update();
  }

  struct Appearance {
    Items clothing;
    std::map<int, int> wardrobe;
    int circle;
    bool operator==(const Appearance&) const = default;
  };
  Appearance shownAppearance{{}, {}, -1};
  PowerStrip power{*this};
  bool showsPower = false;
  SymbolSlots symbols{*this};
  View view = equipmentView;
  std::unique_ptr<InsuranceView> insured;  // while he insures what he wears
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
