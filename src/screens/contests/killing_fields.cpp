// The panel beside the world in the killing fields: the time, the number of players left, and the prizes for the last survivor.
#include "state/killing_fields.h"
#include "base/classes.h"
#include "base/screen.h"
#include "base/server_clock.h"
#include "screens/kit/big_digits.h"
#include "screens/kit/countdown.h"
#include "screens/kit/map_panel.h"
#include "screens/kit/result_panel.h"
#include "screens/kit/slots.h"
#include "state/timed_events.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{20, White}, white30{30, White}, green{20, Green};

class KillingFields : public MapPanel {
 public:
  KillingFields()
      : MapPanel({.layout = "杀戮之地",
                  .leave = "leave",
                  .question = "",
                  .onLeave = [] { send_msg_21_7(OA_KillingFields); },
                  .fold = "fold",
                  .folds = "panel",
                  .foldSeconds = 1,
                  .tabs = {{"event tab", "event"}, {"rules tab", "rules"}},
                  .fights = true,
                  .againstPlayers = true}) {
    const TableRow event = mydb_huodong_tbl[OA_KillingFields];
    g_InitItemCell(*this, {.slots = inRow("prize0", 3), .scale = 0.7f},
                   readRewards(event[columnOfClass("战士奖励预览", PlayerPool.getHero()->job)]));
    list("rules").write(event["规则介绍"]);
    fightSeconds = openingLength(OA_KillingFields);
    NO_GUILDS = true;  // all players fight alone there
    listen(killingFieldsTold, [this] { update(); });
    every(1, [this] { tellTime(); });
    update();
  }

  void update() override {
    const KillingFieldsRecord& state = *killingFields;
    const auto say = [](std::string_view colour, std::string_view words) { return markup(20, colour, words); };
    write("status", state.killbegin ? say(White, "剩余：") + say(Red, std::to_string(state.playernum)) + say(White, "人")
                                    : say(White, "目标：") + say(Green, "存活到最后获胜"));
    if (!std::exchange(fights, state.killbegin) && fights) {
      show({"banner"});
      bannerStays = ::after(5, [this] { hide({"banner"}); });
    }
    if (state.playernum == 10 || state.playernum == 5 || state.playernum == 3)
      announce("杀戮之地，剩余", Red, state.playernum, "人");
    tellTime();
  }

 private:
  void closed() override {
    NO_GUILDS = false;
    MapPanel::closed();
  }

  void tellTime() {
    const KillingFieldsRecord& state = *killingFields;
    if (!state.gamebegin) return;
    const int waitSeconds = mydb_shaluzhidi_tbl[1]["活动等待时间"];
    const auto left = static_cast<int>((fights ? fightSeconds : waitSeconds) - (server.time() - state.gamebegin));
    if (left > 0 || (left == 0 && !fights))
      write("time", white(fights ? "战斗剩余时间：" : "战斗开启倒计时：") + green(formatTime(left)));
    if (fights) digits.stop();
    else if (left > 0 && left <= 5 && !digits.running())
      digits = countBigDigits(root(), left, {.picture = "res/UIEditor/Ostrel/FB/shuzi", .from = 3, .to = 1, .seconds = 0.1f});
    if (!fights && (left == 300 || left == 180 || left == 60)) announce("杀戮之地活动还有", Yellow, left / 60, "分钟正式开启");
  }

  void announce(std::string_view before, std::string_view colour, int number, std::string_view behind) {
    write("notice words", white30(before) + markup(30, colour, std::to_string(number)) + white30(behind));
    show({"notice"});
    noticeStays = ::after(5, [this] { hide({"notice"}); });
  }

  int fightSeconds = 0;
  bool fights = false;
  Timer digits, bannerStays, noticeStays;
};

class KillingFieldsVictory : public ResultPanel {
 public:
  explicit KillingFieldsVictory(const KillingFieldsResult& result) : ResultPanel("杀戮之地2") {
    constexpr int lastPlace = 10;
    if (!result.win) picture("outcome", "res/UIEditor/Ostrel/jingjichang/shibai.png");
    showIf(result.win, "victory");
    write("message", result.win ? "恭喜你，成为真正的杀戮之王！" : "很遗憾，你没能生存到最后！");
    const std::vector<Reward> prizes = readRewards(result.prize, ",");
    write("place", white("本次活动您排名") + green(result.rank <= lastPlace ? "第" + std::to_string(result.rank) : "未进入前10") +
                       white(prizes.empty() ? "" : "，可获得奖励如下"));
    showGains({.slots = inRow("prize0", 2)}, prizes);
    for (const Tag button : {Tag("ok"), Tag("close")}) leadOn(button);
    closing = countDown(10, [this](int left) { write("ok text", "确定(" + std::to_string(left) + "秒)"); }, [this] { close(); });
  }

 private:
  Timer closing;
};

Slot<KillingFields> panel{[] {
  *killingFields = {true, server.time() - 300, 17};
  return panel.open();
}};
Slot<KillingFieldsVictory> result{[] { return result.open(KillingFieldsResult{true, 1, "702003,2|703004,1"}); }};

PanelPlace place{panel, [] { return insideEvent->kind == OA_KillingFields; }, [] { return panel.open(); }, insideEventChanged,
                 leaveEvent};
const Listening left = insideEventChanged.listen([] {
  if (insideEvent->kind != OA_KillingFields) *killingFields = {};
});
const Listening over = killingFieldsOver.listen([](const KillingFieldsResult& told) { PushUI(result.open(told)); });

}  // namespace
