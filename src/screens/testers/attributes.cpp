// The hero in plain figures, as the server tells them.
#include <iterator>

#include "base/roles.h"
#include "base/screen.h"
#include "base/server_clock.h"
#include "state/shop.h"

namespace {

class AttDetail : public Page {
 public:
  AttDetail() : Page("人物属性") {
    onTap(17239, [this] { close(); });
    update();
  }

  void update() override {
    const HeroRecord& me = *PlayerPool.getHero();
    const Figures& more = *figures;
    const struct {
      int label;
      const char* caption;
      std::int64_t value;
    } lines[] = {{34078, "等级：", me.dwLevel},
                 {34070, "当前经验", me.i64NowExp},
                 {32191, "最大经验", me.i64MaxExp},
                 {2181, "当前血", me.nNowHp},
                 {15460, "当前蓝", me.nNowMp},
                 {20243, "当前铜钱", me.dwGold},
                 {7554, "当前绑定铜钱", more.dwGuGold},
                 {18829, "仓库绑定铜钱", more.dwSavedGold_Bind},
                 {16528, "铸币（元宝）", me.dwZhuGold},
                 {62611, "赠送的铸币", more.dwGiftZhuGold},
                 {24870, "积分", more.dwJiFenGold},
                 {6003, "龙魄", more.dragonpoint},
                 {54186, "仓库非绑定金币", more.dwSavedGold_NotBind},
                 {58128, "当前服务器时间", server.time()}};
    for (const auto& [label, caption, value] : lines) write(label, caption + std::to_string(value), Align::centre);
  }
};
Slot<AttDetail> detail;

class AttDetail2 : public Page {
 public:
  AttDetail2() : Page("人物属性2") {
    onTap(26853, [this] { close(); });
    update();
  }

  void update() override {
    const HeroRecord& me = *PlayerPool.getHero();
    const auto number = [](double value) { return std::to_string(std::llround(value)); };
    const auto range = [&](double from, double to) { return number(from) + "-" + number(to); };
    const auto rate = [&](double percent) { return number(percent) + "%"; };
    constexpr double mostLuck = 9;
    const std::pair<const char*, std::string> lines[] = {
        {"战斗力", std::to_string(me.nFighting)},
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
    for (const auto& [caption, value] : lines) text += (text.empty() ? "" : "\n") + std::string(caption) + " " + value;
    write(2432, text);
  }
};
Slot<AttDetail2> detail2;

}  // namespace
