// The list of what each VIP level gives, which a link in texts opens.
#include "base/screen.h"
#include "base/text.h"
#include "screens/dialogs.h"
#include "screens/kit/link_action.h"
#include "state/vip.h"
#include "world/roles.h"

namespace {

struct Privilege {
  const char *column, *name, *unit;
  double share = 1;  // factor from the table's value to the one shown
};
// A column's value times `share` gives the figure shown: 1500 in the first column becomes 15 and
// reads 离线挂机经验+15%. A column can be added here without touching the loop.
constexpr Privilege privileges[] = {{"离线挂机加成系数", "离线挂机经验+", "%", 0.01},
                                    {"英雄副本次数", "每日精英副本", "次"},
                                    {"兑换龙魂次数", "每日兑换龙魂", "次"},
                                    {"九龙壁限制", "九龙壁可升至", "级"},
                                    {"封灵树限制", "封灵树可升至", "级"},
                                    {"交易额度上限", "交易额度上限", ""}};

std::string allPrivileges() {
  using namespace COLOR_RICH;
  std::string text;
  for (const TableRow row : mydb_vipconfig_tbl) {
    const int level = row.key();
    // The row for level 0 stands for no VIP level, so it gets no paragraph.
    if (level == 0) continue;
    std::string brings;
    const auto add = [&brings](const std::string& what) { brings += (brings.empty() ? "" : "，") + what; };
    // A privilege whose value isn't above 0 is left out, so a level lists just what it has.
    for (const auto& [column, name, unit, share] : privileges)
      if (row[column] > 0) add(name + numberText(row[column] * share) + unit);
    // This column is a flag rather than an amount, so it can't be an entry of `privileges`.
    if (row["经验灵珠是否3倍"] == 1) add("经验灵珠可三倍领取");
    text += (text.empty() ? "" : "\n") + markup(22, level == PlayerPool.getHero()->VIPLevel ? Green : BGold, vipName(level)) +
            markup(20, PaleGold, "  充值" + row["花费元宝数量|nNeedMoney"] + "元宝\n") + markup(20, White, brings + "\n");
  }
  return text;
}

// The text is built at each tap, so the green heading follows the hero's present level.
const LinkAction link{"查看VIP特权", [](auto&) { PushUI(UI_ActivityPumpkin_Explain(allPrivileges())); }};

}  // namespace
