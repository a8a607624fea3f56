// Lists the hero's values as plain numbers, as the server tells them.

#include "base/screen.h"
#include "base/server_clock.h"
#include "state/resources.h"
#include "state/shop.h"
#include "world/roles.h"

namespace {

// Gives each value a label of its own. The constructor already calls update(), so the hero and
// `figures` have to exist before the page opens.
class AttDetail : public Page {
 public:
  AttDetail() : Page("人物属性") {
    onTap("close", [this] { close(); });
    listen(heroChanged, [this] { update(); });
    update();
  }

  // The server's time is read here as well, so the page shows the time of the last update and not
  // a running clock.
  void update() override {
    const HeroRecord& me = *PlayerPool.getHero();
    const Figures& more = *figures;
    // Every value is widened to 64 bits, so that experience and small numbers like the level fit
    // in one table.
    const struct {
      const char* caption;
      std::int64_t value;
    } lines[] = {{"等级：", me.dwLevel},
                 {"当前经验", me.i64NowExp},
                 {"最大经验", me.i64MaxExp},
                 {"当前血", me.nNowHp},
                 {"当前蓝", me.nNowMp},
                 {"当前铜钱", me.dwGold},
                 {"当前绑定铜钱", more.dwGuGold},
                 {"仓库绑定铜钱", more.dwSavedGold_Bind},
                 {"铸币（元宝）", me.dwZhuGold},
                 {"赠送的铸币", more.dwGiftZhuGold},
                 {"积分", more.dwJiFenGold},
                 {"龙魄", heldOf(GRT_SOUL)},
                 {"仓库非绑定金币", more.dwSavedGold_NotBind},
                 {"当前服务器时间", server.time()}};
    // The position in the table picks the label: the level goes to figure 0 and the server's time,
    // the fourteenth row, to figure 13. A row inserted in the middle moves all later ones to other
    // labels, and a row more needs a label more.
    for (int i = 0; const auto& [caption, value] : lines)
      write(nth("figure", i++), caption + std::to_string(value), Align::centre);
  }
};
Slot<AttDetail> detail;

// Writes all its values into a single label, one line each, so a new row needs no change to the
// screen.
class AttDetail2 : public Page {
 public:
  AttDetail2() : Page("人物属性2") {
    onTap("close", [this] { close(); });
    listen(heroChanged, [this] { update(); });
    update();
  }

  void update() override {
    const HeroRecord& me = *PlayerPool.getHero();
    // Takes a double so that whole and fractional fields go the same way. It rounds to the nearest
    // whole number, with halves away from zero: 12.5 becomes 13.
    const auto number = [](double value) { return std::to_string(std::llround(value)); };
    // Rounds each end by itself: 3 and 7.6 give "3-8".
    const auto range = [&](double from, double to) { return number(from) + "-" + number(to); };
    // The fields already hold percentages, so nothing is multiplied: 5 gives "5%".
    const auto rate = [&](double percent) { return number(percent) + "%"; };
    // Limits what is shown for luck and curse and leaves the record alone: a luck of 12 reads 9.
    // std::min needs two arguments of one type, hence a double here and the explicit type for the
    // curse.
    constexpr double mostLuck = 9;
    const std::pair<const char*, std::string> lines[] = {{"战斗力", std::to_string(me.nFighting)},
                                                         {"生命", number(me.dwMaxHP)},
                                                         {"法力", number(me.dwMaxMP)},
                                                         {"物理攻击", range(me.nMinPhyAtt, me.nMaxPhyAtt)},
                                                         {"魔法攻击", range(me.nMinMagicAtt, me.nMaxMagicAtt)},
                                                         {"道术攻击", range(me.nMinDaoAtt, me.nMaxDaoAtt)},
                                                         {"物理防御", range(me.nMinPhyDef, me.nMaxPhyDef)},
                                                         {"魔法防御", range(me.nMinMagicDef, me.nMaxMagicDef)},
                                                         {"道术防御", range(me.nMinDaoDef, me.nMaxDaoDef)},
                                                         {"准确", rate(me.nNicetyRate)},
                                                         {"敏捷", rate(me.nJuckRate)},
                                                         {"暴击", rate(me.bigHitRate)},
                                                         {"韧性", rate(me.RenXingRate)},
                                                         {"伤害加深", rate(me.DamageUpPercent)},
                                                         {"伤害减免", rate(me.DamageReducePercent)},
                                                         {"幸运", number(std::min(me.nLucky, mostLuck))},
                                                         {"诅咒", number(std::min<double>(figures->nCurse, mostLuck))}};
    std::string text;
    // `text` is empty only before the first row, so the line breaks stand between rows and none
    // leads or trails.
    for (const auto& [caption, value] : lines) text += (text.empty() ? "" : "\n") + std::string(caption) + " " + value;
    write("figures", text);
  }
};
Slot<AttDetail2> detail2;

}  // namespace
