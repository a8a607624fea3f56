// Peak levels. An attempt at the next level can fail, unless the hero also pays stones for it.
#include "base/levels.h"
#include "base/red_dots.h"
#include "base/screen.h"
#include "screens/kit/growth_page.h"
#include "screens/kit/hero_figure.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/tabs.h"
#include "state/function_gate.h"
#include "state/help_texts.h"
#include "state/items.h"
#include "state/peak.h"
#include "world/roles.h"

namespace {

// Shows the hero's peak level with its chance and price, and sends the attempt at the next one.
// The player's tick and the stone count of the next level together decide both the chance on
// display and the flag in the request, so the two agree. A second window explains the peak
// features, one text per tab.
constexpr CostLine stoneLine{"stone", "stone count"};

class Peak_FunNotice : public Page {
 public:
  Peak_FunNotice() : Page("功能介绍") {
    onTap("close", [this] { close(); });
    tell(0);
  }

 private:
  void tell(int tab) const {
    // Indexed by tab in the order of the titles below. The row numbers have a gap, tab 3 reading
    // row 14 and tab 4 row 16, so they can't be computed from the tab.
    constexpr int texts[] = {11, 12, 13, 14, 16};
    list("texts").write(mydb_shuoming_tbl[texts[tab]]["文本内容"]);
  }
  Tabs tabs{*this, Tag("tabs"), {"巅峰等级", "巅峰龙脉", "无序秘境", "觉醒形态", "元神觉醒"}, [this](int tab) { tell(tab); }};
};
Slot<Peak_FunNotice> notice;
bool noticeRead = false;  // since the client started

class Peak_Main : public GrowthPage {
 public:
  Peak_Main()
      : GrowthPage(peakLevel, {"巅峰等级", "close", "growth", "art", "features", {.act = "突破巅峰", .full = "已达最高等级"}},
                   [this] { send_msg_pbQueryPeakLevelUp(isSure()); }) {
    onTap("notice", [] {
      noticeRead = true;
      PushUI(notice.open());
    });
    if (!noticeRead) FUN_Shader_MIZI(widget("notice"));
    // Setting the tick needs enough stones: with 3 held and 5 wanted, the player gets a message
    // and the tick stays off. Removing it is possible with any number of stones.
    onTap("certain", [this] {
      const auto [stone, count] = stonesForNextPeak();
      if (!ticked && heldOf(stone) < count) {
        PushMsg(itemName(stone) + "不足");
        return openGainOf(stone);
      }
      ticked = !ticked;
      update();
    });
    update();
  }

 private:
  // Whether the next attempt is certain to succeed. The player's tick is kept while a level doesn't offer this.
  bool isSure() const { return ticked && stonesForNextPeak().count > 0; }
  // The table counts in hundredths of a percent, so 4000 gives 40, and larger values than 10000
  // are capped at 100.
  double percent() const { return isSure() ? 100 : std::min(feature.next()["成功率"] / 100., 100.); }

  // Level 0 means no peak level yet, so the ordinary level is named instead.
  static std::string nameOf(int level) {
    return level ? "巅峰" + std::to_string(level) : ReincarnationInfo.getShowLv(PlayerPool.getHero()->dwLevel).text;
  }

  void drawArt() override {
    standUp(*PlayerPool.getHero(), EquipInfo.getWearedEquipNoTreasure(), widget("art"));
    write("reached", nameOf(feature.level()));
    const auto [stone, count] = stonesForNextPeak();
    show({"stones"}, count > 0);
    show({"owned"}, feature.full());  // below the highest level, the price shows what the hero has
    for (const auto& [icon, text, resource] : {std::tuple(Tag("owned experience icon"), Tag("owned experience"), GRT_EXP),
                                               {Tag("owned peak icon"), Tag("owned peak"), GRT_PEAKEXP}}) {
      iconIn(widget(icon), 0.7f).setItemData(resource);
      write(text, returnNumerStr(static_cast<double>(heldOf(resource))));
    }
    // The tick and the stone price belong to a next level, so the highest level leaves them
    // undrawn.
    if (feature.full()) return;
    picture("certain", ticked ? "res/UIEditor/Ostrel/zhuangbei/gouxuan2.png" : "res/UIEditor/Ostrel/zhuangbei/gouxuan1.png");
    if (count) showCost(*this, stoneLine, {stone, count}, COLOR_RICH::Green);
  }

  void celebrate() override { celebrateGrowth(widget("art"), 45080); }

  GrowthStep step() const override {
    GrowthStep step = GrowthPage::step();
    step.now = nameOf(feature.level());
    step.next = nameOf(feature.level() + 1);
    // The chance goes through percent(), so a tick that counts turns a red 40% into a green 100%.
    if (step.then)
      step.hint = markup(20, COLOR_RICH::White, "成功率:\t") +
                  markup(20, percent() < 100 ? COLOR_RICH::Red : COLOR_RICH::Green, numberText(percent()) + "%");
    return step;
  }

  bool ticked = false;
};

Slot<Peak_Main> page;
const FunctionOpener opener{features::peakLevel, [] { return page.open(); }};
const RedDot dot{"g_Peak_MainRedState", [] { return peakLevel.canGrowAny(); }};

}  // namespace
