// Lets the player choose a piece of equipment whose look replaces that of a fashion or a divine weapon.
#include <algorithm>

#include "base/screen.h"
#include "screens/kit/item_icon.h"
#include "screens/wardrobe.h"
#include "state/items.h"
#include "state/known_items.h"
#include "state/wardrobe.h"
#include "world/roles.h"

namespace {

// A row of the equipment table, and whether its look is the one shown at present.
struct Target {
  TableRow row;
  bool shown = false;
};

class TargetCell : public Row<Target> {
 public:
  // The handler keeps a copy of `choose`, since it runs long after the constructor's argument may
  // be gone.
  explicit TargetCell(const std::function<void(const Target&)>& choose) : Row("称号4.1") {
    onTap("target", [this, choose] { choose(entry()); });
    // Blinks from the start and for ever. draw() merely shows or hides the mark.
    widget("shown")->run(repeated(sequence({fadeOut(2), fadeIn(2)}), forEver));
  }
  void draw(const Target& target) override {
    const int item = target.row["道具id"];
    CItemIcon& icon = iconIn(widget("icon"));
    icon.setTouchable(false);
    icon.setItemData(item);
    write("name", markup(20, itemColour(item), g_LimitStrLength(itemName(item), 6)));
    showIf(target.shown, "shown");
  }
};

class HeroTitle_ChangeAni : public Page {
 public:
  HeroTitle_ChangeAni(int type, int source) : Page("称号4"), type(type), source(source) {
    onTap("beside", [this] { close(); });
    onTap("close", [this] { close(); });
    const bool weapon = type == YGT_SHENWU;
    write("restore", markup(20, COLOR_RICH::Green, 11,
                            std::string("</S衣柜恢复默认-") + (weapon ? "恢复默认神武" : "恢复默认时装") + "-" +
                                std::to_string(type) + "|" + std::to_string(source) + "S/>"));
    // Ignores the content of the link and sends 0 in place of an item, which restores the default
    // look. A tap in the list sends the same message with an item's id.
    widget<Label>("restore")->onLink([type, source](auto&...) { send_msg_19_20(type, source, 0); });
    write("hint", markup(22, COLOR_RICH::Red, weapon ? "仅可切换当前等级可穿戴武器外观" : "仅可切换当前等级可穿戴衣服外观"));
    listen(heroChanged, [this] { update(); });
    update();
  }

  void update() override {
    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    const auto shown = hero->Yigui.find(type);
    std::vector<Target> targets;
    for (const TableRow row : mydb_wanxiangwuxing_tbl)
      if (row["职业"] == hero->job && row["类型"] == type) targets.push_back({row});
    // Searches from the end, so if several rows have the same look, just the last one is marked.
    // The test for end() has to stand before the use of `shown`, because the hero may have no
    // entry for this type.
    const auto worn = std::ranges::find_if(targets.rbegin(), targets.rend(), [&](const Target& target) {
      return shown != hero->Yigui.end() && target.row[hero->sex == 1 ? "男性外观" : "女性外观"] == shown->second;
    });
    if (worn != targets.rend()) worn->shown = true;
    // Has to come before the list is filled, since `targets` is moved from there.
    if (targets.empty()) write("hint", markup(22, COLOR_RICH::Red, "您的职业暂无可切换的外观"));
    // A tap on the look that is already shown sends nothing.
    list("looks").renew<TargetCell>(std::move(targets), {.gap = 6}, std::function([this](const Target& target) {
                                      if (!target.shown) send_msg_19_20(type, source, target.row["道具id"]);
                                    }));
  }

 private:
  const int type, source;
};

// The page needs a type and an item, so the slot's function supplies a fashion as an example.
Slot<HeroTitle_ChangeAni> page{[] { return UI_HeroTitle_ChangeAni(YG_FASHION, items::azureDragonRobe); }};

}  // namespace

NodeRef UI_HeroTitle_ChangeAni(int type, int itemId) { return page.open(type, itemId); }
