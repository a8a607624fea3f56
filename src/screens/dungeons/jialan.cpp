// The Jialan temple: the panel inside, and the exchange of its tokens.
#include <algorithm>

#include "base/globals.h"
#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/dungeons.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/map_panel.h"
#include "screens/kit/word_art.h"
#include "state/entrances.h"
#include "state/help_texts.h"
#include "state/jialan.h"
#include "state/npcs.h"
#include "state/per_sign_in.h"
#include "state/timed_events.h"
#include "world/roles.h"

namespace {

constexpr int templeRules = 5, exchangeRules = 6;  // rows of shuoming

std::string white(std::string_view text) { return markup(20, COLOR_RICH::White, text); }
// Anything above 0 is green; 0 turns red, so that a player sees at once that nothing is left or
// won.
std::string count(int number) { return markup(20, number > 0 ? COLOR_RICH::Green : COLOR_RICH::Red, number); }

class JiaLan_Inside : public MapPanel {
 public:
  JiaLan_Inside()
      : MapPanel({.layout = "珈蓝神殿侧边",
                  .leave = Tag("leave"),
                  .question = markup(20, COLOR_RICH::Red, "活动结束后剩余令牌将消失\n是否确认退出活动地图？"),
                  .onLeave = [] { send_msg_2_135(BS_AT_JIALAN); },
                  .fights = true}) {
    onTap("rules", [] {
      const TableRow help = mydb_shuoming_tbl[templeRules];
      PushUI(UI_ActivityPumpkin_Explain(help["文本内容"], "res/UIEditor/Ostrel/title/" + help["图片标题"]));
    });
    onTap("exchange", [] { PushUI(UI_JiaLanReward()); });
    listen(jialanChanged, [this] { update(); });
    update();
  }

  void update() override {
    const JialanRecord& now = *jialan;
    // Both countdowns age by the same span: a bossBornTime of 95 told 3 seconds ago starts at 92,
    // and a lefttime of 1260 at 1257.
    const double since = runTime() - now.toldAt;  // the map may have loaded for a while since the message
    // Whether bosses still come is taken from the time in the message, not from the running
    // countdown. A bossBornTime of 0 or less therefore shows the red closing words, while a
    // countdown that merely runs out keeps showing its time.
    const auto bosses = [comes = now.bossBornTime > 0](double left) {
      return white("BOSS刷新倒计时：") +
             (comes ? markup(20, COLOR_RICH::Green, formatTime(left)) : markup(20, COLOR_RICH::Red, "已刷完"));
    };
    showTime(Tag("next bosses"), now.bossBornTime - since, bosses);
    write("bosses left", white("剩余BOSS数量：") + count(now.leftBoss));
    write("tokens", white("已获得令牌数：") + count(now.tokenNum));
    showTime(Tag("time"), now.lefttime - since,
             [](double left) { return markup(20, COLOR_RICH::Red, "剩余时间：" + formatTime(left)); });
  }

 private:
  // Defined further down, because it also closes the exchange page, whose slot has to be declared
  // first.
  void closed() override;
};

PerSignIn<bool> exchangesAtOnce;

// Offers the tokens for a single or a double reward. Prices and amounts follow jialan->tokenNum
// through update(); a claim only sends a request and leaves the record as it is, so new numbers
// come with the next jialanChanged.
class JiaLanReward : public Page {
 public:
  JiaLanReward() : Page("内功1"), full(globalValue(Global::jialanFullTokens)) {
    hide({"recharge", "grade", "slot2"});
    show({"rules heading", "prizes heading"});
    writeDrawn(*this, "title", "令牌兑换", {"huodong/lingpaiduihuan"});
    writeDrawn(*this, "rules heading", "规则说明", {"huodong/guizeshuoming"});
    writeDrawn(*this, "prizes heading", "兑换奖励", {"huodong/duihuanjiangli"});
    write("caption0", "单倍兑换");
    write("caption1", "双倍兑换");
    write("caption2", "四倍兑换");
    write("rules", mydb_shuoming_tbl[exchangeRules]["文本内容"]);
    onTap("close", [this] { close(); });
    onTap("claim0", [this] {
      send_msg_31_41(TokenExchange::single);
      close();
    });
    onTap("claim1", [this] {
      close();
      exchangeTwice();
    });
    grey("claim2");                               // the fourfold reward isn't available yet
    listen(jialanChanged, [this] { update(); });  // the hero may win more tokens meanwhile
    update();
  }

  void update() override {
    // No more than the full number is ever used up. If full were 100, then 14 tokens would show a
    // red 14, and 130 tokens a green 100.
    const int tokens = jialan->tokenNum, used = std::min(tokens, full);
    const std::string price = white("消耗令牌：") + markup(20, tokens >= full ? COLOR_RICH::Green : COLOR_RICH::Red, used);
    const auto ingots = [](Global price) {
      return "\n" + white("消耗元宝：") + markup(20, COLOR_RICH::Orange, globalValue(price));
    };
    write("price0", price);
    write("price1", price + ingots(Global::jialanDoublePrice));
    write("price2", price + ingots(Global::jialanQuadruplePrice));
    // Fills slot0 with the single reward and slot1 with the double one; slot2 was hidden by the
    // constructor. With 14 tokens used and 2 items per token that is 28 and 56 items.
    for (const int times : {1, 2})
      iconIn(widget(nth("slot", times - 1)))
          .setItemData(globalValue(Global::jialanItem), times * int(globalValue(Global::jialanItemsPerToken)) * used);
  }

 private:
  // Exchanges the tokens for the double reward. The price in ingots is the same for fewer tokens, so the player is warned.
  void exchangeTwice() const {
    const auto exchange = [] { send_msg_31_41(TokenExchange::twice); };
    // With enough tokens there is nothing to warn of, so the request goes out at once. Below that,
    // the same function is handed to the question and exchangesAtOnce holds the player's wish not
    // to be asked again.
    if (jialan->tokenNum >= full) return exchange();
    askUnless(exchangesAtOnce,
              white("您的珈蓝令牌") + markup(20, COLOR_RICH::Red, "不足" + std::to_string(full)) +
                  white("，无法兑换足额奖励，是否继续兑换？"),
              exchange, "本次登录不再显示");
  }

  // Set before the constructor's body runs, since update() at its end already compares the tokens
  // with it.
  const int full;  // the number of tokens that brings the whole reward
};

Slot<JiaLan_Inside> panel{[] {
  *jialan = {.inside = true, .tokenNum = 14, .bossBornTime = 95, .lefttime = 1260, .leftBoss = 3};
  return panel.open();
}};
Slot<JiaLanReward> exchange;
void JiaLan_Inside::closed() {
  MapPanel::closed();
  exchange.close();  // tokens are lost when the hero leaves
  CloseUI_CommonTipBox4();
}

const Listening keeper = npcTouched.listen([](const RoleRef<Role>& npc) {
  if (npc->crettypeid == templeEnvoy) PushUI(UI_JiaLanReward());
});
// Leaving resets the whole record, which makes inside false, and then announces it by hand: the
// assignment alone tells no listener.
PanelPlace place{panel, [] { return jialan->inside; }, [] { return panel.open(); }, jialanChanged,
                 [] {
                   *jialan = {};
                   jialanChanged();
                 }};

}  // namespace

NodeRef UI_JiaLanReward() { return exchange.open(); }
