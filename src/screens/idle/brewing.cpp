/*
 * Shows a wine's level, its effects and the materials for the next level, and lets the hero brew
 * or switch wines. A tap on the brew button plays the pouring first and sends the request at its
 * end; the new level arrives through hasGrown, which redraws the page. A second listener outside
 * the page hears the same signal and starts the cooldown that useIt() checks.
 */
#include "state/brewing.h"

#include <algorithm>

#include "base/globals.h"
#include "base/red_dots.h"
#include "base/request_end.h"
#include "base/screen.h"
#include "screens/idle.h"
#include "screens/kit/growth.h"
#include "screens/kit/side_buttons.h"
#include "screens/kit/tabs.h"
#include "state/function_gate.h"
#include "state/items.h"
#include "state/npcs.h"
#include "state/per_sign_in.h"

namespace {

constexpr int materials = 6, wines = 2;

std::vector<std::string_view> wineNames() {
  std::vector<std::string_view> names;
  // A wine without a row for level 1 gets no tab.
  for (int type = 0; type < wines; ++type)
    if (const TableRow row = brewing.rules.row(type, 1)) names.push_back(row["页签名称"]);
  return names;
}

// The run time from which the hero can switch to the skill of another wine.
PerSignIn<double> switchAllowedAt;

class MakeWine_Main : public Page {
 public:
  MakeWine_Main() : Page("酿酒") {
    hideHud();
    g_fillRoleAttrBtnList_RoleAttr(list("features"));
    onTap("close", Sound::close, [this] { close(); });
    onTap("brew", [this] { begin(); });
    onTap("use", [this] { useIt(); });
    using namespace COLOR_RICH;
    write("cooldown", markup(18, White, "角色处于战斗状态下无法切换酿酒技能，切换技能有") +
                          markup(18, Green, globalValue(Global::brewingSwitchCooldown) + "秒CD"));
    listen(itemsChanged, [this] { update(); });
    listen(hasGrown, [this](FunctionId function, int) {
      if (function != brewing.rules.function) return;
      // `level` still holds what the page last showed. On a rise from 3 to 4, the exchange returns
      // 3, which is less than 4, so it is celebrated; a mere switch of wines leaves both equal.
      const bool risen = std::exchange(level, brewing.level(wine)) < brewing.level(wine);
      if (risen) celebrateGrowth(widget("art"), 45044);
      update();
    });
    update();
  }

  void update() override {
    using namespace COLOR_RICH;
    for (int type = 0; type < std::ssize(wineNames()); ++type) tabs.dot(type, brewing.canGrow(type));
    showIf(brewing.canGrow(wine), "brew dot");
    // The costs are those of the next level. At the highest level its own row is used, so that the
    // page still has a picture and a name.
    const TableRow row = brewing.rules.row(wine, std::min(level + 1, brewing.highest(wine)));
    const std::vector<Cost> costs = brewing.rules.costs(row);
    for (int i = 0; i < materials && i < std::ssize(costs); ++i) {
      showCost(*this, {nth("material", i), nth("count", i)}, costs[i], COLOR_RICH::Green);
    }
    picture("art", "res/UIEditor/Ostrel/niangjiu/" + row["技能icon"] + ".png");
    write("wine", markup(26, White, row["页签名称"] + "LV" + std::to_string(level)));
    write("now", brewing.rules.row(wine, std::max(level, 1))["技能效果"]);
    write("next", brewing.rules.row(wine, level + 1)["技能效果"]);
    showIf(level < brewing.highest(wine), "next title");
    // The wine in use is stored counting from 1, so a stored 2 means the second tab.
    const bool used = brewing.level(wineInUse) == wine + 1;
    write("use text", used ? "已使用" : "使  用");
    grey("use", used);
    // An update may arrive in the middle of brewing and must not empty the pipes.
    if (!cooking.running()) drawLines(0);
  }

 private:
  void begin() {
    if (brewing.full(wine)) return PushMsg("技能已满级");
    if (cooking.running()) return;
    if (openGainOfShort(brewing.costs(wine))) return PushMsg("道具不足");
    grey("brew");
    passed = 0;
    // The wine is captured by value, since the player may change tabs before the 2.5 seconds are
    // over.
    cooking = ::every(everyFrame, [this, brewed = wine](float seconds) {
      constexpr float inAll = 2.5f;
      drawLines(passed += seconds);
      if (passed < inAll) return true;
      // The button stays grey until the request ends, whatever its result.
      send_msg_pbQueryMakeWineOpt(EMWOT_UPGRADE, brewed).whenEnded(whileOpen([this](bool) {
        grey("brew", false);
        drawLines(0);
      }));
      return false;
    });
  }

  // Draws the materials that flow into the jar: the first two at once, then one after the other.
  void drawLines(float time) {
    // The sixth pipe begins at 2 seconds and is full at 2.5, just when begin() sends the request,
    // so the two durations must be changed together. At 0.75 seconds, the first two pipes are full
    // and the third is half full.
    constexpr float each = 0.5f;
    for (int i = 0; i < materials; ++i) {
      const float begins = each * static_cast<float>(std::max(i - 1, 0));
      const Ref<Image> fill = widget<Image>(nth("pipe", i));
      fill->showLeft(fill->size().width * std::clamp((time - begins) / each, 0.f, 1.f));
    }
  }

  void useIt() {
    // The rest is rounded up, so that 0.4 seconds are told as 1 and not as 0.
    if (const double left = *switchAllowedAt - runTime(); left > 0)
      return PushMsg(markup(22, COLOR_RICH::Green, g_GetActivitFormatTime(std::ceil(left))) +
                     markup(22, COLOR_RICH::White, "后才能切换"));
    send_msg_pbQueryMakeWineOpt(EMWOT_SELECT, wine);
  }

  int wine = 0, level = brewing.level(0);
  float passed = 0;
  Timer cooking;
  Tabs tabs{*this, Tag("tabs"), wineNames(), [this](int chosen) {
              wine = chosen;
              level = brewing.level(wine);
              update();
            }};
};

Slot<MakeWine_Main> page;
const FunctionOpener opener{features::brewing, [] {
                              if (MakeWineInfo->active) return UI_MakeWine_Main();
                              PushMsg("请先向" + std::string(shownName(mydb_npcgen_tbl[brewer]["NpcName"])) + "学习酿酒");
                              return NodeRef();
                            }};
const RedDot dot{"g_makeWineRedState", [] { return brewing.canGrow(0) || brewing.canGrow(1); }};

// After a change to another wine, the hero has to wait before the next one. The first value after a login is no change.
PerLogin<std::optional<int>> inUse;
const Listening changes = hasGrown.listen([](FunctionId function, int) {
  if (function != brewing.rules.function) return;
  const int now = brewing.level(wineInUse);
  const std::optional<int> before = std::exchange(*inUse, now);
  // A gained level is heard here too, but it leaves the wine in use as it was and so starts no
  // cooldown.
  if (before && now && before != now) *switchAllowedAt = runTime() + globalValue(Global::brewingSwitchCooldown) - 1;
});

}  // namespace

NodeRef UI_MakeWine_Main() { return page.open(); }
void CloseUI_MakeWine_Main() { page.close(); }
