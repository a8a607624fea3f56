// The menus of the bar's role, bag, social and "other" buttons.
#include "base/globals.h"
#include "base/red_dots.h"
#include "base/screen.h"
#include "screens/bag.h"
#include "screens/companions.h"
#include "screens/cultivation.h"
#include "screens/friends.h"
#include "screens/hud.h"
#include "screens/hud/bottom_bar.h"
#include "screens/kit/slide_menu.h"
#include "screens/mail.h"
#include "screens/peak.h"
#include "screens/settings.h"
#include "screens/team.h"
#include "screens/wardrobe.h"
#include "state/brewing.h"
#include "state/companions.h"
#include "state/features.h"
#include "state/function_gate.h"
#include "state/mounts.h"
#include "state/powers.h"
#include "world/roles.h"

namespace {

constexpr auto both = MenuFeature::inSiegeAndOnRidge;
// For entries that stand for no feature: each of them brings its own condition and its own action,
// and this is the condition of those that ask nothing of the hero.
constexpr auto always = [] { return true; };
// Wings count from level 1 on. Their entry is listed under features::none, so the hero's own
// growth is asked instead of a feature.
constexpr auto hasWings = [] { return powerOf(features::wings).growing.level() > 0; };

// The menu and hasRoleMenuDot both read this table. An entry with a feature may leave condition
// and action to the defaults; mounts adds just a condition, that the hero has a mount. An entry
// with features::none gives both. The level limits are inclusive: with a limit of 80, a hero at
// level 80 passes. Two conditions read the hero without a check, so he must exist whenever they
// are called. The first entry goes through openRolePanel, so the refusals described in
// bottom_bar.h hold here too.
constexpr MenuFeature ofTheHero[] = {
    {features::none, "res/UIEditor/Ostrel/zhuangbei/juese.png", "", Sound::open, MenuFeature::inSiegeOutsideCamps, always,
     openRolePanel},
    {features::none, "res/UIEditor/Ostrel/gongnnegyugao/xinfa.png", "g_getXinFaStatus", Sound::open, MenuFeature::inSiege, always,
     [] { PushUI(UI_xinfa_Main()); }},
    {features::dragonVeins, "res/UIEditor/Ostrel/zhuangbei/longmai.png", "g_DragUpdateStatus", Sound::open},
    {features::mounts, "res/UIEditor/Zhujiemian/zuoqi.jpg", "g_MountsStatus", Sound::open, both,
     [] { return MountsInfo->getMountsId().has_value(); }},
    {features::none, "res/UIEditor/Ostrel/gongnnegyugao/guangyi.png", "g_WingStatus", Sound::open, both, hasWings,
     [] { PushUI(UI_WingMain()); }},
    {features::meridians, "res/UIEditor/Ostrel/gongnnegyugao/jingmai.png", "g_JingMai_Status", Sound::open, both},
    {features::none, "res/UIEditor/Ostrel/gongnnegyugao/shizhuang.png", "g_FashionStatus", Sound::open, MenuFeature::inSiege,
     hasFashion, [] { PushUI(UI_FashionMain()); }},
    {features::none, "res/UIEditor/Zhujiemian/chneghao.png", "g_HeroTitleRedState", Sound::open, MenuFeature::inSiege, always,
     [] { PushUI(UI_heroTitle()); }},
    {features::godSuits, "res/UIEditor/Zhujiemian/taozhuang.png", "g_SuitSoul_Status", Sound::open, both},
    {features::officialRanks, "res/UIEditor/Zhujiemian/guanzhi.png", "g_GovernmentStatus", Sound::open},
    {features::innerPower, "res/UIEditor/Ostrel/neigong/ngicon.png", "g_NeiGongMainStatus", Sound::open, both},
    {features::reincarnation, "res/UIEditor/Ostrel/gongnnegyugao/zhuansheng.png", "g_bCanZhuanSheng", Sound::open},
    {features::fightSoul, "res/UIEditor/Ostrel/gongnnegyugao/douhun.png", "g_FightSoulStatus", Sound::open, both},
    {features::weaponSouls, "res/UIEditor/Ostrel/gongnnegyugao/binghun.png", "g_isNeedRedTips", Sound::open},
    {features::dragonSoul, "res/UIEditor/Ostrel/gongnnegyugao/longhun.png", "g_DragonSoulStatus", Sound::open},
    {features::divineProtection, "res/UIEditor/Ostrel/gongnnegyugao/shenyou.png", "GodBlessInfo.canLevUp", Sound::open},
    {features::thunderSuit, "res/UIEditor/Zhujiemian/leiting.png", "g_ThunderEquipRedState", Sound::open},
    {features::weaponTalents, "res/UIEditor/Ostrel/shenbing/anniu.png", "g_GodSoldierRedState", Sound::open},
    {features::partner, "res/UIEditor/Ostrel/gongnnegyugao/huoban.png", "g_PartnerMainRedState", Sound::open},
    {features::achievements, "res/UIEditor/Ostrel/gongnnegyugao/chengjiu.png", "g_Achievement_MainRedState", Sound::open},
    {features::none, "res/UIEditor/Ostrel/gongnnegyugao/qipo.png", "g_SevenSoul_MainRedState", Sound::open, MenuFeature::inSiege,
     [] { return SevenSoulInfo->bactived; }, [] { PushUI(UI_SevenSoul_Main()); }},
    {features::peakLevel, "res/UIEditor/Ostrel/gongnnegyugao/PeakExp.png", "g_Peak_MainRedState", Sound::open},
    {features::none, "res/UIEditor/Ostrel/gongnnegyugao/Peaklongmai.png", "g_PeakDragon_MainRedState", Sound::open,
     MenuFeature::inSiege, [] { return PlayerPool.getHero()->peaklevel >= globalValue(Global::peakLevelForVeins); },
     [] { PushUI(UI_PeakDragon_Main()); }},
    {features::none, "res/UIEditor/Zhujiemian/36677.png", "g_Peek_SoulCircle", Sound::open, MenuFeature::inSiege,
     [] { return PlayerPool.getHero()->dwLevel >= globalValue(Global::soulRingsLevel); }, [] { PushUI(UI_SoulCircle()); }},
};

// Settings bring their own action; rankings have a condition of their own but leave the action to
// the default. This table serves the menu alone, as no function here asks it for a dot.
constexpr MenuFeature others[] = {
    {features::none, "res/UIEditor/Zhujiemian/systemanniu.jpg", "", Sound::open, MenuFeature::never, always,
     [] { PushUI(UI_Seting_Main()); }},
    {features::rankings, "res/UIEditor/Zhujiemian/rankinganniu.jpg", "", Sound::open, MenuFeature::inSiege,
     [] {
       // Open rankings aren't enough: while decomposition is still closed, the condition is false.
       return FunctionOpen.GetbOpenByFunctionId(features::decomposition) && FunctionOpen.GetbOpenByFunctionId(features::rankings);
     }},
};

// Read by the menu and by hasSocialDot. Only the guild is tied to a feature, and its missing
// fields leave both condition and action to the defaults; the other three bring their own.
constexpr MenuFeature withOthers[] = {
    {features::none, "res/UIEditor/Zhujiemian/youjian.png", "", Sound::open, MenuFeature::never, always,
     [] { PushUI(UI_mailMain()); }},
    {features::none, "res/UIEditor/Zhujiemian/haoyou.png", "", Sound::open, MenuFeature::inSiege, always,
     [] { PushUI(UI_Friend_Main()); }},
    {features::none, "res/UIEditor/Zhujiemian/zudui.png", "", Sound::open, MenuFeature::inSiege, always,
     [] { PushUI(UI_TeamMain()); }},
    {features::guild, "res/UIEditor/Zhujiemian/hanghui.png", "g_getGuildRedHotState", Sound::open},
};

// Ties the name to the function that works out the dot. The first entry of the bag's table uses
// the same name, so the two have to change together.
const RedDot fragments{"canComposeFragments", canComposeFragments};
// All three entries push the same screen and differ in the argument, which picks what it lists.
// None depends on a feature, so the condition is the same for each.
constexpr MenuFeature ofTheBag[] = {
    {features::none, "res/UIEditor/Zhujiemian/beibaoquanbu.png", "canComposeFragments", Sound::open, MenuFeature::never, always,
     [] { PushUI(UI_BagAll(allItems)); }, 12313},
    {features::none, "res/UIEditor/Zhujiemian/beibaodaoju.png", "", Sound::open, MenuFeature::never, always,
     [] { PushUI(UI_BagAll(goods)); }},
    {features::none, "res/UIEditor/Zhujiemian/beibaozhuangbei.png", "", Sound::open, MenuFeature::never, always,
     [] { PushUI(UI_BagAll(gear)); }},
};

// There is one type for each menu, because a Slot is told by its type what to build. The types
// differ in the table, the button and the place. The button is looked up at construction, so the
// HUD must be open before such a menu is.
struct RoleInfoAll_EnterNew : SlideMenu {
  RoleInfoAll_EnterNew() : SlideMenu(ofTheHero, getMainUI_4MainNode()->find("role"), {{0.5f, 0}, {337, 125}, 110, 35}) {}
};
struct OtherInfoAll_EnterNew : SlideMenu {
  OtherInfoAll_EnterNew() : SlideMenu(others, getMainUI_4MainNode()->find("more"), {{0.5f, 0}, {965, 125}, 110}) {}
};
struct SociallyInfo_EnterNew : SlideMenu {
  SociallyInfo_EnterNew() : SlideMenu(withOthers, getMainUI_4MainNode()->find("social"), {{0.5f, 0}, {802, 125}, 110}) {}
};

struct BagAll_Enter : SlideMenu {
  BagAll_Enter() : SlideMenu(ofTheBag, getMainUI_4MainNode()->find("bag"), {{0.5f, 0}, {456, 125}, 110}) {}
};

// Each menu has a slot of its own, so the four are opened and kept apart.
Slot<BagAll_Enter> bagMenu;
Slot<RoleInfoAll_EnterNew> roleMenu;
Slot<OtherInfoAll_EnterNew> otherMenu;
Slot<SociallyInfo_EnterNew> socialMenu;

}  // namespace

NodeRef UI_BagAll_Enter() { return bagMenu.open(); }
NodeRef UI_RoleInfoAll_EnterNew() { return roleMenu.open(); }
// Asks the table, not the menu, so the button can have its dot while the menu is closed.
bool hasRoleMenuDot() { return hasRedDot(ofTheHero); }
NodeRef UI_OtherInfoAll_EnterNew() { return otherMenu.open(); }
NodeRef UI_SociallyInfo_EnterNew() { return socialMenu.open(); }
bool hasSocialDot() { return hasRedDot(withOthers); }
