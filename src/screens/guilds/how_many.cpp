/*
 * Asks how many of a stack should move between the hero's bag and the guild's warehouse, and shows
 * what that does to his contribution. One page serves both directions: `giving` decides where the
 * stack is looked up, which event is followed and which message is sent. The stack may change
 * while the dialog is open, so each change looks it up again by its id.
 */
#include <algorithm>

#include "base/screen.h"
#include "screens/guilds.h"
#include "screens/guilds/contribution.h"
#include "screens/kit/asker.h"
#include "screens/kit/count_chooser.h"
#include "state/guild.h"
#include "state/guild_warehouse.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{22, White}, brightGold{22, BGold}, green{22, Green}, paleGold{22, PaleGold};

constexpr CountForm slider{.nearest = true, .cutFill = true};

class GuildRepositorySetNum : public Page {
 public:
  GuildRepositorySetNum(const ItemRecord& stack, bool gives) : Page("行会仓库3"), giving(gives) {
    for (const Tag button : {Tag("close"), Tag("no")}) onTap(button, Sound::close, [this] { close(); });
    onTap("yes", [this] {
      const Asker::Answer answered(asker);
      // Sends a copy of the stack's record in which only the count differs, so the id still names
      // the stack.
      ItemRecord portion = item;
      portion.dwCount = count.count();
      if (giving) Send_6_55_Msg({portion});
      else Send_6_60_Msg({portion});
      close();
    });
    listen(giving ? itemsChanged : guildWarehouseChanged, [this] {  // other members may take from the stack
      const std::optional<ItemRecord> there = find();
      // Nothing is left to choose from once the stack is gone. If it only shrinks, from 10 to 5
      // for example, a choice of 8 becomes 5.
      if (!there) return close();
      if (there->dwCount != item.dwCount) offer(*there, std::min(count.count(), there->dwCount));
    });
    listen(guildChanged, [this] { update(); });  // leaders don't pay, and the hero's rank may change
    offer(stack, 1);
  }

  void update() override {
    write("count", white("选择") + brightGold(giving ? "捐献" : "提取") + white("数量  ") +
                       green(std::to_string(count.count()) + "/" + std::to_string(item.dwCount)));
    const int each = giving ? contributionFor(item.dwBaseID) : contributionOf(item.dwBaseID);
    // Multiplies in 64 bits; 4 items at 30 points each come to 120.
    const std::string exception = exceptionForLeaders(giving), points = std::to_string(std::int64_t(each) * count.count());
    write("contribution", !exception.empty() ? paleGold(exception)
                          : giving           ? paleGold("增加个人贡献：") + green(points)
                                             : paleGold("消耗个人贡献：") + markup(22, Orange, points));
  }

 private:
  // Returns a copy of the stack as it is now, or nothing if it has left the bag or the warehouse.
  std::optional<ItemRecord> find() const {
    if (giving) return PackageInfo.getBagItemBy64id(item.i64ItemID);
    const auto found = std::ranges::find(*guildWarehouse, item.i64ItemID, &ItemRecord::i64ItemID);
    return found == guildWarehouse->end() ? std::nullopt : std::optional(*found);
  }

  // Stores the stack first, because update() reads its count and base id.
  void offer(const ItemRecord& stack, int chosen) {
    item = stack;
    write("item", white("共有") + markup(22, itemColour(item), itemName(item)) + white("*" + std::to_string(item.dwCount)));
    count.offer(item.dwCount, chosen);
    update();
  }

  Asker asker{*this};
  ItemRecord item;
  const bool giving;
  CountChooser count{*this, slider, [this](int) { update(); }};
};

// Without a given item, takes the first stack in the bag that can be given and holds more than
// one, since a single item leaves no number to choose. Returns an empty reference if there is
// none.
Slot<GuildRepositorySetNum> dialog{[]() -> NodeRef {
  for (const ItemRecord& item : getBagGuildContributeList())
    if (item.dwCount > 1) return UI_GuildRepositorySetNum(item, true);
  return {};
}};

}  // namespace

std::string exceptionForLeaders(bool giving) {
  if (!guildHall_getGuildDetail().isLedBy(PlayerPool.getHero()->fullname)) return "";
  return giving ? "会长和副会长捐献时不增加个人贡献" : "会长和副会长提取时不消耗个人贡献";
}

// Only giving is checked against the bag here. A stack to be taken lies in the warehouse, so the
// bag wouldn't contain it.
NodeRef UI_GuildRepositorySetNum(const ItemRecord& item, bool giving) {
  if (!giving || PackageInfo.getBagItemBy64id(item.i64ItemID)) return dialog.open(item, giving);
  PushMsg("道具不存在，请刷新背包");
  return {};
}
