/*
 * Shows the market with its three tabs and the one action button whose meaning depends on the
 * chosen tab. Any change of stalls, hero, items or insurance leads to update(), which redraws the
 * shared parts and then the chosen page. The button's text and its action both follow from the tab
 * and IsBaiTaning, so they must change together. Opening is refused while the function is shielded
 * or locked.
 */
#include "base/levels.h"
#include "base/screen.h"
#include "engine/sound.h"
#include "screens/dragon_ridge.h"
#include "screens/kit/button_words.h"
#include "screens/kit/waiting.h"
#include "screens/shop.h"
#include "screens/stalls.h"
#include "screens/stalls/pages.h"
#include "state/function_gate.h"
#include "state/insurance.h"
#include "world/roles.h"

namespace {

// Used as positions in the tab list of the constructor, so both must keep the same order.
enum Tab { nearby, own, records };

class BaitanMain : public Page {
 public:
  BaitanMain()
      : Page("摊位"),
        parts(*this, Tag("tabs"), Tag("page"),
              {{"附近摊位", [] { return std::make_unique<NearbyStalls>(); }},
               {"我的摊位", [] { return std::make_unique<MyStall>(); }},
               {"交易记录", [] { return std::make_unique<TradeRecords>(); }}},
              nearby, [this] { update(); }) {
    hideHud();
    onTap("close", [this] { close(); });
    for (const Tag more : {Tag("more ingots"), Tag("ingot")}) onTap(more, [] { PushUI(UI_payMain()); });
    onTap("act", [this] { act(); });
    for (Event<>* change : {&stallsChanged, &heroChanged, &itemsChanged, &insuranceChanged})
      listen(*change, [this] { update(); });
    PlayOnlyOneEffect("res/sound/baitan.mp3");
    update();
    waiting.ask(askForStalls, GetBaiTanGroupData().has_value());
  }

  void update() override {
    const std::optional<StallRecord>& record = GetBaiTanGroupData();
    // Any record ends the waiting, even one without stalls.
    if (record) waiting.end();
    const int tab = parts.chosen();
    write("ingots", std::to_string(PlayerPool.getHero()->dwZhuGold));
    showIf(tab != nearby, "act");
    writeOnButton(*this, "act", "act text", tab == records ? "提  取 " : *IsBaiTaning ? " 收  摊 " : "开始摆摊");
    widget<Image>("act")->wear(tab == own && *IsBaiTaning ? "button" : "button.primary");
    (tab == own && !*IsBaiTaning ? FUN_Shader_MIZI : FUN_Shader_Close)(widget("act"));
    showIf(tab == records, "income");
    write("income", "出售寄存元宝：" + (record ? std::to_string(record->ybret) : "暂无数据"));
    parts.dot(records, record && record->ybret > 0);
    parts.update();
  }

 private:
  void act() {
    if (parts.chosen() == own) return *IsBaiTaning ? SendToServerSHOUTAN() : SendToServerBAITAN();
    // Only a known income of 0 is refused. Without a record the claim page opens all the same and
    // fills in when stallsChanged arrives.
    if (const std::optional<StallRecord>& record = GetBaiTanGroupData(); record && record->ybret == 0)
      return PushMsg("没有元宝可提取");
    PushUI(UI_BaiTan_YBGET());
  }

  TabParts parts;
  Waiting waiting{*this, "page"};
};

Slot<BaitanMain> page;

const FunctionOpener opener{features::stalls, [] { return UI_BaitanMain(); }};

}  // namespace

// Returns an empty reference if the market can't open: silently when it is shielded, with a
// message naming the needed level when it is locked.
NodeRef UI_BaitanMain() {
  if (g_ShieldFunc_MoLongLing()) return {};
  if (FunctionOpen.GetbOpenByFunctionId(features::stalls)) return page.open();
  PushMsg("摆摊功能" + ReincarnationInfo.getShowLv(FunctionOpen.GetFunctionOpenLevel(features::stalls)).text + "级开启");
  return {};
}
