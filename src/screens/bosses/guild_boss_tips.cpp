/*
 * Asks whether to summon a guild boss for the guild's funds, and whether to use an item that keeps
 * other guilds out. The question is written once, for the group and level it was opened with, so
 * listeners close it as soon as it no longer fits. Confirming sends the group and the choice about
 * the item, and closes the page.
 */
#include "base/globals.h"
#include "base/screen.h"
#include "screens/guild_boss.h"
#include "screens/kit/asker.h"
#include "screens/shop.h"
#include "state/bosses.h"
#include "state/guild.h"
#include "state/guild_bosses.h"
#include "state/items.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{22, White}, white20{20, White}, blue{20, Blue}, brightGold{22, BGold}, green{22, Green};

class GuildBossTips : public Page {
 public:
  GuildBossTips(int group, int level) : Page("行会boss"), group(group) {
    for (const Tag button : {Tag("close"), Tag("no")}) onTap(button, Sound::close, [this] { close(); });
    onTap("yes", [this] { confirm(); });
    onTap("use", [this] {
      // The choice stays on this page until the player confirms.
      uses = !uses;
      tick();
    });
    const TableRow row = getClanBossKeyByTemaidAndLev(group, level);
    write("question", white("召唤") + green(shownName(mydb_boss_tbl[row["BossID"].integer()]["BOSS名称|BossName"])) +
                          white("消耗") + brightGold(row["召唤消耗资金"]) + white("资金"));
    write("hint", white20("(") + blue(name()) + white20("可阻止非本行会玩家进入)"));
    listen(itemsChanged, [this] { update(); });
    // Closes the question if the price is no longer right, because the boss has grown or a new day has begun, or if another
    // leader has summoned the boss.
    listen(guildBossesChanged, [this, asked = int(row.key())] {
      const GuildBoss& now = GuildBossInfo->groups[this->group];
      if (now.calltime > 0 || getClanBossKeyByTemaidAndLev(this->group, now.lev).key() != asked) close();
    });
    // The leadership may pass to someone else while the question is open.
    listen(guildChanged, [this] {
      if (!guildHall_getGuildDetail().isLedBy(PlayerPool.getHero()->fullname)) close();
    });
    tick();
    update();
  }

  void update() override {
    // The number is red at 0, where confirming with the item ticked leads to the quick purchase.
    write("item",
          white("使用") + markup(22, Blue, name()) + markup(22, held() > 0 ? White : Red, "(" + std::to_string(held()) + ")"));
  }

 private:
  void tick() {
    picture("use", uses ? "res/UIEditor/Ostrel/zhuangbei/gouxuan2.png" : "res/UIEditor/Ostrel/zhuangbei/gouxuan1.png");
  }
  void confirm() {
    // Without the item the purchase opens instead and the question stays, so the player can buy
    // one and confirm again; itemsChanged then renews the number.
    if (uses && held() <= 0) return PushUI(UI_QuickPurchase(mydb_quickpurchase_tbl[item]["商品ID"]));
    const Asker::Answer answered(asker);
    Send_Msg_29_32(group, uses);
    close();
  }
  int held() const { return PackageInfo.getBagItemNumNotInBaiTanWithoutTimeOut(item); }
  std::string name() const { return std::string(mydb_item_base_tbl[item]["物品名称|szName"]); }

  Asker asker{*this};
  const int group, item = globalValue(Global::guildBossBarrier);  // the item that keeps other guilds out
  bool uses = false;
};

Slot<GuildBossTips> page{[] { return UI_GuildBossTips(1, 1); }};

}  // namespace

NodeRef UI_GuildBossTips(int group, int level) { return page.open(group, level); }
