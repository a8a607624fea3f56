#include "base/screen.h"
#include "screens/dialogs.h"

namespace {

std::string pumpkinRules() {
  using namespace COLOR_RICH;
  const auto constant = [](int row) { return mydb_quanju_tbl[row]["值(必填)|value"]; };
  return markup(20, White,
                "1.活动期间，消耗1次消除机会即可参与南瓜大作战。\n"
                "2.点击相连的相同南瓜即可消除，一次消除得越多，获得的积分越高。\n"
                "3.积分达到指定数值后，可以领取对应的奖励，每档奖励限领1次。\n"
                "4.在“抽奖”中可以使用积分抽取大奖，在“任务”中可以获得更多消除机会。\n") +
         markup(20, Green,
                "5.每日可消除" + constant(319) + "次；拥有" + constant(318) +
                    "枚充值勋章后，消除次数不受限制。\n") +
         markup(20, White, "6.活动结束后，剩余的消除机会和积分将会清空，请及时使用。");
}

class ActivityPumpkin_Explain : public Page {
 public:
  ActivityPumpkin_Explain(const std::string& rules, std::string_view titleImagePath) : Page("南瓜大作战3") {
    if (!titleImagePath.empty()) picture("heading", titleImagePath);
    list("rules").write(rules);
    onTap("close", [this] { close(); });
  }
};

Slot<ActivityPumpkin_Explain> popUp{[] { return UI_ActivityPumpkin_Explain(); }};

}  // namespace

NodeRef UI_ActivityPumpkin_Explain(std::optional<std::string> markup, std::string_view titleImagePath) {
  return popUp.open(markup ? *markup : pumpkinRules(), titleImagePath);
}
void CloseUI_ActivityPumpkin_Explain() { popUp.close(); }
