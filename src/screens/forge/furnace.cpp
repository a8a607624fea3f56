// The smelting furnace, with buttons to the other pages of the forge.
#include "state/furnace.h"

#include <algorithm>

#include "base/globals.h"
#include "base/screen.h"
#include "base/server_clock.h"
#include "engine/change.h"
#include "screens/dialogs.h"
#include "screens/forge.h"
#include "screens/hud.h"
#include "screens/king.h"
#include "screens/kit/growth.h"
#include "screens/kit/item_grid.h"
#include "screens/kit/item_icon.h"
#include "screens/sieges.h"
#include "screens/world.h"
#include "state/function_gate.h"
#include "state/npcs.h"
#include "state/per_sign_in.h"
#include "state/travel.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

constexpr Ink white{22, COLOR_RICH::White}, brightGold{22, COLOR_RICH::BGold}, green{22, COLOR_RICH::Green};

// Turns seconds into a clock text. Negative input counts as zero and fractions are dropped. Below
// an hour the hours are padded too, so 754 gives "00:12:34", while 3725 gives "1:02:05".
std::string clockText(double seconds) {
  const auto whole = static_cast<long long>(std::max(0., seconds));
  char text[40];
  std::snprintf(text, sizeof text, whole < 3600 ? "%02lld:%02lld:%02lld" : "%lld:%02lld:%02lld", whole / 3600, whole / 60 % 60,
                whole % 60);
  return text;
}
int essence() { return globalValue(Global::furnaceEssence).integer(); }  // an item
std::string efficiencyText(int level) {
  return "1" + itemName(essence()) + " = " + std::to_string(secondsPerEssence(level)) + "s";
}
// The moment of cooling is stored as one of the furnace's levels, on the server's clock. The
// result turns negative once that moment has passed, so callers clamp it or compare it with zero.
double secondsHot() { return furnace.level(cooledAt) - server.clock(); }

class Melting_Upgrade : public Page {
 public:
  Melting_Upgrade() : Page("熔炼1.2") {
    onTap("close", [this] { close(); });
    onTap("improve", [] {
      const std::vector<Cost> costs = furnace.costs();
      if (covered(costs)) send_msg_20_151();
      else openGainOf(costs.front().item);
    });
    listen(hasGrown, [this](FunctionId function, int /*refusal*/) {
      // hasGrown is shared by several features, so answers for other functions are skipped. The
      // refusal needs no check: without a new level there is no celebration, which also covers the
      // answers to melting.
      if (function != furnace.rules.function) return;
      if (changeTo(level, furnace.level())) celebrateGrowth(widget("level"), 45105);
      update();
    });
    listen(itemsChanged, [this] { update(); });
    update();
  }
  void update() override {
    const int now = furnace.level(), longest = longestCooldown(now), each = secondsPerEssence(now);
    // `quicker` is zero or negative and `longer` zero or positive when growth improves the
    // furnace. Going from 60 to 55 seconds per essence gives -5, which brings its own minus sign,
    // while the "+" of `longer` is added by hand. At the full level there is no next level to ask
    // for, so both are 0.
    const int quicker = furnace.full() ? 0 : secondsPerEssence(now + 1) - each,
              longer = furnace.full() ? 0 : longestCooldown(now + 1) - longest;
    const auto line = [](std::string_view caption, const std::string& value, const std::string& change) {
      return white(caption) + green(value) + (change.empty() ? "" : brightGold("  （" + change + "）"));
    };
    write("level", "熔炉等级：" + std::to_string(now));
    write("efficiency", line("熔炼效率：", efficiencyText(now), quicker < 0 ? std::to_string(quicker) + "s" : ""));
    write("longest", line("冷却时间上限：", clockText(longest), longer ? "+" + clockText(longer) : ""));
    show({"improve", "cost icon", "cost"}, !furnace.full());
    showIf(furnace.full(), "full");
    // Leaves before the cost is read, as there is no further step to pay for at the full level.
    if (furnace.full()) return;
    const Cost cost = furnace.costs().front();
    showCost(*this, {"cost icon", "cost"}, cost);
    write("cost", markup(20, covered(cost) ? COLOR_RICH::White : COLOR_RICH::Red,  // here the needed number comes first
                         std::to_string(cost.needed) + "/" + std::to_string(heldOf(cost))));
  }

 private:
  // The level that the page knew last. The listener compares it with the furnace to tell a real
  // improvement from other answers.
  int level = furnace.level();
};
Slot<Melting_Upgrade> upgrade;

// The player's choice lives in `chosen`, and update() draws the whole page from it. "melt" sends
// the item's id with count() and keeps the id in `melting`. The answer arrives through hasGrown,
// which clears the choice if it is still the same item and then redraws.
class Melting_Main : public Page {
 public:
  Melting_Main() : Page("熔炼") {
    onTap("close", [this] { close(); });
    onTap("melt", [this] {
      if (!chosen) return PushMsg("请添加熔炼材料");
      // The answer names only the function and a refusal, not the item, so the id has to be kept
      // here.
      melting = chosen->i64ItemID;
      send_msg_20_148(melting, count());
    });
    onTap("material", [this] {
      chosen.reset();
      update();
    });
    onTap("improve", [] {
      if (furnace.full()) return PushMsg("熔炉已达满级，敬请期待后续！");
      PushUI(upgrade.open());
    });
    onTap("rules", [] { PushUI(UI_ActivityPumpkin_Explain(rulesText())); });
    // The function itself is passed, not its result, so the page is created only after openFrom()
    // has checked the level.
    onTap("extreme refine", [] { openFrom(Global::extremeRefineFurnaceLevel, UI_ExtremeRefine_Main); });
    onTap("item fusion", [] { openFrom(Global::itemFusionFurnaceLevel, UI_Melting_ItemFuse); });
    onTap("double forge", [] { PushUI(UI_DoubleForge_Main()); });
    onTap("meltable", [] { PushUI(UI_Melting_CanList()); });
    onTap("rising star", [] { PushUI(UI_RisingStar_Main()); });
    onTap("king forge", [] {
      if (FunctionOpen.GetbOpenByFunctionId(features::kingForging)) PushUI(UI_KingForge_Main());
      else FunctionOpen.GetMsgByFunctionId(features::kingForging);
    });
    // Items change the grid and the counts. Changes of functions matter too, because the button of
    // the king forge is grey while its function is closed.
    for (Event<>* change : {&itemsChanged, &functionsChanged}) listen(*change, [this] { update(); });
    listen(hasGrown, [this](FunctionId function, int refusal) {
      if (function != furnace.rules.function) return;
      // Reset for a refusal as well, so that a later answer, such as that of an improvement, does
      // not clear the choice for an old request.
      const std::int64_t melted = std::exchange(melting, 0);
      if (!refusal) {
        // If the player sent one item and picked another before the answer, the new choice stays.
        if (chosen && chosen->i64ItemID == melted) chosen.reset();
        // While the upgrade popup is open, it celebrates on its own page.
        if (!upgrade) celebrateGrowth(widget("essence"), 45190);
      }
      update();
    });
    // Only the cooldown text is rewritten each second. A full update() would look up and sort the
    // items every time.
    every(1, [this] { writeCooldown(); });
    update();
  }

  void update() override {
    // `chosen` is a copy of the record, so its count may be out of date. Looking it up again by id
    // brings the present count, or empties the choice when the item is gone.
    if (chosen) chosen = PackageInfo.getBagItemBy64id(chosen->i64ItemID);
    Items items = getCanMeltingItems();
    // The smallest stacks come first, and stacks of equal size keep the order in which they were
    // given.
    std::ranges::stable_sort(items, {}, &ItemRecord::dwCount);
    showIf(items.empty(), "nothing");
    // 0 stands for no marked item. A tap stores a copy of the record and redraws, which moves the
    // mark and fills the slots above.
    showItemGrid(list("items"), items, chosen ? chosen->i64ItemID : 0, [this](const ItemRecord& item) {
      chosen = item;
      update();
    });

    CItemIcon &source = iconIn(widget("material")), &product = iconIn(widget("essence"));
    source.setVisible(chosen.has_value());
    product.setVisible(chosen.has_value());
    // count() reads `chosen`, so it may be called only when something is chosen. Five items worth
    // 3 essence each give a gain of 15.
    const int gain = chosen ? essenceOf(chosen->dwBaseID) * count() : 0;
    if (chosen) {
      source.setItemData(chosen->dwBaseID, count());
      source.setTouchable(false);  // taps go to the slot, which removes the item
      product.setItemData(essence(), gain);
    }
    write("material name", chosen ? markup(22, itemColour(*chosen), itemName(*chosen)) : "请选择熔炼材料");
    // Shows the heat that this melting would add. With a gain of 15 at 60 seconds per essence that
    // is 900 seconds, written as "00:15:00".
    write("heat", chosen ? markup(20, COLOR_RICH::Red, "（+" + clockText(secondsPerEssence(furnace.level()) * gain) + "）") : "");
    write("efficiency", "当前熔炼效率：" + markup(20, COLOR_RICH::Green, efficiencyText(furnace.level())));
    write("level", "熔炉等级：" + std::to_string(furnace.level()));
    showIf(furnace.canGrow(), "improve dot");
    greyUnless(furnace.level() >= globalValue(Global::extremeRefineFurnaceLevel), "extreme refine");
    greyUnless(furnace.level() >= globalValue(Global::itemFusionFurnaceLevel), "item fusion");
    greyUnless(FunctionOpen.GetbOpenByFunctionId(features::kingForging), "king forge");
    writeCooldown();
  }

 private:
  // Needs a chosen item. A stack of 120 with a limit of 99 gives 99, and the rest stays in the bag
  // for another round.
  int count() const { return std::min(chosen->dwCount, mostAtOnce(chosen->dwBaseID)); }

  // Makes a button look grey, but a tap still tells why.
  void greyUnless(bool open, Tag button) const { widget(button)->setLook(open ? Look::plain : Look::grey); }

  // Runs each second and at the end of update(). The text is green while the remaining time is
  // below the limit of the present level, and red from the limit on. The colour is only a hint and
  // does not change any button.
  void writeCooldown() const {
    const double left = std::max(0., secondsHot());
    write("cooldown", "熔炉冷却时间：" + markup(20, left < longestCooldown(furnace.level()) ? COLOR_RICH::Green : COLOR_RICH::Red,
                                                clockText(left)));
  }

  // Takes a callable instead of a finished page, so a furnace below the needed level costs no more
  // than a message.
  template <class Open>
  static void openFrom(Global level, Open open) {
    const int needed = globalValue(level);
    if (furnace.level() < needed) return PushMsg("熔炉等级达到" + std::to_string(needed) + "级开启");
    PushUI(open());
  }

  // Built at the tap, so the limit in the text follows the present level. Dividing by 3600.
  // instead of 3600 keeps fractions: 5400 seconds are 1.5 hours.
  static std::string rulesText() {
    const std::string longest = numberText(longestCooldown(furnace.level()) / 3600.) + "小时";
    return white("1. 熔炉可将部分资源系统材料进行熔炼，产生") + green(itemName(essence())) +
           white("\n2. " + itemName(essence()) +
                 "为王者神装专属部位解锁和铸造必不可少的珍贵材料\n3. "
                 "熔炼材料的同时，熔炉需要一定的时间来冷却，"
                 "当冷却时间超过") +
           green(longest) + white("则不可继续熔炼，需要等待冷却时间小于" + longest + "方可继续熔炼\n4. 熔炉等级提升可加快") +
           green("产出效率") + white("以及提高") + green("熔炉冷却时间上限");
  }

  // Both popups belong to this page, so they do not stay behind when it closes.
  void closed() override {
    CloseUI_Melting_CanList();
    upgrade.close();
  }

  std::optional<ItemRecord> chosen;
  // Zero means that no request is waiting.
  std::int64_t melting = 0;  // the item that was sent, until the answer; the player may choose another one meanwhile
};

Slot<Melting_Main> page;
// The function table can also open the preview of an old kind of casting, which servers no longer offer. No button leads there.
const FunctionOpener opener{features::furnace, [](std::optional<int> first) {
                              // Without an argument, value_or() makes the comparison true and the
                              // furnace opens, just as it does for the essence item. Any other
                              // number opens the preview.
                              return first.value_or(essence()) == essence() ? page.open() : UI_KingCastPreview();
                            }};
// Goes through the function table instead of page.open(), so the conditions of the function apply
// to the smelter as well.
const Listening talks = npcTouched.listen([](const RoleRef<Role>& npc) {
  if (npc->crettypeid == smelter) FunctionOpen.OpenPanelByFunctionId(features::furnace);
});

// The HUD shows an icon when the furnace has cooled down, and another one when the hero has the materials to improve it.
PerLogin<Timer> coolsDown;
// Runs after each answer for the furnace and whenever functions change. A closed function or a
// cold furnace leaves the icon as it is. Otherwise the icon is cleared and a new timer takes the
// place of the former one, to show the icon when the heat is gone.
void awaitCooling() {
  if (!FunctionOpen.GetbOpenByFunctionId(furnace.rules.function) || secondsHot() <= 0) return;
  g_UpdateShortcutNum(Shortcut::furnaceCooled, 0);
  *coolsDown = every(1, [] {  // not a single timer, as the device may sleep meanwhile
    // Each tick asks the server's clock afresh instead of counting down, so skipped ticks do no
    // harm. The icon is set on the first tick at which no heat is left, and the returned value
    // then ends the timer.
    if (secondsHot() <= 0) g_UpdateShortcutNum(Shortcut::furnaceCooled, 1);
    return secondsHot() > 0;
  });
}
const Listening worked[] = {hasGrown.listen([](FunctionId function, int) {
                              if (function == furnace.rules.function) awaitCooling();
                            }),
                            functionsChanged.listen(awaitCooling)};  // the hero's record may arrive after that of the furnace
// Whether there are enough materials. If the player has dismissed the icon, it returns only after they were missing for a while.
PerSignIn<bool> enough;
void lookForMaterials() {
  // Leaves `enough` untouched, so the check on entering the world still sees the change and can
  // show the icon.
  if (!Map_GetNowMapData().MapID) return;  // before the hero is in the world, not all of his items are known
  const bool now = furnace.canGrowAny();
  // The icon is touched only when the answer changes. Further items gathered while there are
  // already enough do not bring a dismissed icon back.
  if (changeTo(*enough, now)) g_UpdateShortcutNum(Shortcut::furnaceMaterials, now);
}
// Entering the world is needed as an event of its own, because the earlier ones may have come
// while there was no map yet.
const Listening gathered[] = {itemsChanged.listen(lookForMaterials), functionsChanged.listen(lookForMaterials),
                              worldEntered.listen(lookForMaterials)};

}  // namespace

NodeRef UI_Melting_Main() { return page.open(); }

// Asks whether to go to the smelter, for either of the two icons of the HUD. Refusing or closing
// the question clears the icon that led here, and so does an attempt where travel is not allowed.
NodeRef askToFurnace(bool toImprove) {
  const Shortcut icon = toImprove ? Shortcut::furnaceMaterials : Shortcut::furnaceCooled;
  const auto forget = [icon] { g_UpdateShortcutNum(icon, 0); };
  const auto go = [forget, toImprove] {
    constexpr int ordinary[] = {0, 1, 16, 32};  // marks of maps that the hero can leave at any time
    if (siegeForbids()) return forget();
    // A map whose mark is not in the list is refused. Mark 16 passes, for example, while mark 2
    // clears the icon and shows the message.
    if (std::ranges::count(ordinary, Map_GetNowMapData().nSpecialMark) == 0) {
      forget();
      return PushMsg("当前地图无法进行该操作");
    }
    showWorld();
    g_FindNPCandOpenPanel(smelter);
    if (!toImprove) forget();  // the icon for materials stays until they are used
  };
  return UI_CommonTipBox(
      markup(24, COLOR_RICH::PaleGold,
             toImprove ? "您已拥有足够的材料升级熔炉，是否立即前往？" : "熔炉冷却时间已重置，是否立即前往进行熔炼？"),
      {.onOk = go, .onCancel = forget, .align = Align::centre, .cancelText = "取 消", .okText = "前 往", .onClose = forget});
}
