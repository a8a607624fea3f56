/*
 * One table of features answers what the HUD asks about the development menu. UI_Forge_EnterNew
 * opens a sliding menu built from the table, while offersDevelopment and hasDevelopmentDot read
 * the same table without needing the menu, so a new entry reaches all of them at once. Opening and
 * closing the menu also switches the inscription hint at its button, and these two switches have
 * to stay paired.
 */
#include <algorithm>

#include "base/screen.h"
#include "screens/hud.h"
#include "screens/hud/bottom_bar.h"
#include "screens/kit/slide_menu.h"
#include "state/brewing.h"

namespace {

// The table below is constexpr, so it holds this function instead of its answer, and the state is
// read at each call.
bool isBrewing() { return MakeWineInfo->active == 1; }

// Fields are given by position and may be left out only from the end: synthesis has to spell out
// Sound::none to reach the siege setting behind it.
constexpr MenuFeature entries[] = {
    {features::decomposition, "res/UIEditor/Ostrel/zhuangbei/fenjie.png", "EquipInfo.isCanToDecompose"},
    {features::enhancement, "res/UIEditor/Zhujiemian/qianghuaan.png", "g_EquipIntensifyStatus"},
    {features::refining, "res/UIEditor/Zhujiemian/jinglian.png", "g_RefineMainStatus"},
    {features::washing, "res/UIEditor/Zhujiemian/xilianan.png", "g_EquipWashStatus"},
    {features::blessing, "res/UIEditor/Ostrel/zhuangbei/wushenqifu.png", "g_getBlessStatues"},
    {features::synthesis, "res/UIEditor/Ostrel/gongnnegyugao/hecheng.png", "g_bCanCompose", Sound::none,
     MenuFeature::inSiegeAndOnRidge},
    {features::gems, "res/UIEditor/Ostrel/gongnnegyugao/baoshi.png", "g_getGEMRedStatus", Sound::none,
     MenuFeature::inSiegeAndOnRidge},
    {features::warSpirit, "res/UIEditor/Ostrel/gongnnegyugao/zhanling.png", "g_getWarSpiritUpStatus", Sound::none,
     MenuFeature::never},
    {features::holySoul, "res/UIEditor/Ostrel/gongnnegyugao/shenghun.png", "g_HolySoulStatus", Sound::open},
    {features::battlePatterns, "res/UIEditor/Ostrel/wuxingzhanwen/icon.png", "g_FiveLinesState", Sound::open},
    {features::kingFusion, "res/UIEditor/Ostrel/gongnnegyugao/wzsz.png", "g_kingGodEquipRedState", Sound::open},
    {features::martialSoul, "res/UIEditor/Ostrel/gongnnegyugao/wuhun.png", "g_wuhunRedStatue", Sound::open},
    {features::inscriptions, "res/UIEditor/Ostrel/gongnnegyugao/mingwen.png", "g_getScriptionStatue", Sound::open},
    {features::magicCircles, "res/UIEditor/Ostrel/gongnnegyugao/fazhen.png", "g_fazhenRedStatue", Sound::open},
    {features::brewing, "res/UIEditor/Ostrel/gongnnegyugao/njiu.png", "g_makeWineRedState", Sound::open, MenuFeature::inSiege,
     isBrewing},
    {features::peakAwakening, "res/UIEditor/Ostrel/gongnnegyugao/Peakjuexing.png", "g_peakWakingRedState", Sound::open},
};

// The menu stands above the bar, beside the globe with the hero's life.
class Forge_EnterNew : public SlideMenu {
 public:
  // Looks up the button when the menu is built, so the HUD's main node must exist by then.
  Forge_EnterNew() : SlideMenu(entries, getMainUI_4MainNode()->find("development"), {{1, 0}, {586, 135}, 120}) {}
  void closed() override { g_setInscriptionShow(true); }
};

Slot<Forge_EnterNew> menu;

}  // namespace

// While the menu is open, its own entry for inscriptions replaces the hint at the button.
NodeRef UI_Forge_EnterNew() {
  const NodeRef root = menu.open();
  // Without a menu there is nothing whose closing could bring the hint back, so the hint then
  // stays.
  if (root) g_setInscriptionShow(false);
  return root;
}
bool GetVisibleUI_Forge_EnterNew() { return menu.visible(); }
bool offersDevelopment() { return std::ranges::any_of(entries, isOffered); }
bool hasDevelopmentDot() { return hasRedDot(entries); }
