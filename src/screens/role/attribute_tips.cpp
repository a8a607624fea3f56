/*
 * Explains attributes in short texts: what one does and where it comes from. A row of the
 * attribute page first turns its id into a key with attributeTipKey(), which picks the variant for
 * the class. attributeTip() then looks the key up in `tips` and colours the text. The PK value
 * skips the first step and uses `pkTip` directly.
 */
#include "screens/role/attribute_tips.h"

#include <algorithm>

#include "base/screen.h"

namespace {

constexpr Ink white{20, COLOR_RICH::White}, brightGold{20, COLOR_RICH::BGold}, green{20, COLOR_RICH::Green};

// Sources that several tips share, so an edit here changes each tip that uses the name.
constexpr std::string_view everything = "升级、宝物精炼、洗炼、龙脉、坐骑、官职、称号、神装、内功、转生、斗魂、宝石、光翼等",
                           attack =
                               "升级、宝物、宝物精炼、装备、洗炼、官职、称号、神装、坐骑、龙脉、内功、转生、斗魂、宝石、光翼等",
                           defence = "升级、宝物精炼、装备、官职、神装、龙脉、坐骑、称号、内功、转生、斗魂、宝石、光翼等",
                           skill = "升级、宝物、洗炼、坐骑、神装、神兵天器、极品属性、套装属性、斗魂等",
                           treasure = "宝物、宝物精炼、神装、套装属性等", pattern = "五行战纹等",
                           inscription = "铭文、特戒、神兵天赋等", peak = "巅峰等级、巅峰觉醒、巅峰装备等",
                           cutting = "神器、兵魂、神兵天赋等";

struct Tip {
  int key;
  std::string_view effect, sources;
};
// The search starts at the top, so the keys need no order, but of two equal keys only the first
// would be found. Keys 50 to 58 belong to ids that attributeTipKey() converts.
constexpr Tip tips[] = {
    {1, "生命为0时角色死亡", everything},
    {2, "法力不足时无法施放技能", "升级等"},
    {3, "心法可抵消受到的部分伤害", "通过杀怪获得"},
    {4, "影响输出能力", attack},
    {5, "影响受到物理攻击时承受的伤害", defence},
    {6, "影响受到魔法攻击时承受的伤害", defence},
    {7, "影响受到道术攻击时承受的伤害", defence},
    {8, "影响攻击时的命中率", skill},
    {9, "影响躲避攻击的几率", "装备、伙伴、神佑、神兵天赋等"},
    {10, "影响攻击时造成暴击的几率", skill},
    {11, "降低受到暴击的几率", skill},
    {14, "降低敌人对自己防御的穿透", treasure},
    {15, "提高造成的伤害", treasure},
    {16, "降低受到的伤害", treasure},
    {17, "提高对其他玩家造成的伤害", "神佑、神兵天赋、神将图鉴等"},
    {18, "降低受到其他玩家的伤害", "神兵天赋等"},
    {19, "攻击时附加无视防御的伤害", "伙伴等"},
    {20, "抵消受到的神圣伤害", "神装、神圣祈福等"},
    {21, "幸运越高，越容易打出最高攻击；低于0时为诅咒，更容易打出最低攻击", "武神祝福、武器等"},
    {23, "守护越高，越容易以最高防御抵挡攻击", "武神祝福等"},
    {24, "提高对等级低于自己的敌人造成的伤害", "斗魂、武魂、战灵等"},
    {25, "提高五行战纹的效果", pattern},
    {26, "受到攻击时有几率使对方的幸运降低1点", "神圣祈福等"},
    {27, "攻击时有几率使目标的守护降低1点", "神圣祈福等"},
    {28, "降低受到的物理伤害", "神佑等"},
    {29, "降低受到的魔法伤害", "神佑等"},
    {30, "降低受到的道术伤害", "道士经脉等"},
    {31, "每次攻击附加固定的切割伤害", cutting},
    {32, "降低被怪物麻痹的几率", inscription},
    {33, "降低被其他玩家麻痹的几率", inscription},
    {34, "攻击时有几率冰冻目标，使其无法移动", inscription},
    {35, "攻击时有几率使目标无法复活", inscription},
    {36, "攻击时有几率使目标无法使用药水", inscription},
    {37, "攻击时有几率使目标的护身失效", inscription},
    {38, "提高击杀怪物时掉落物品的几率", "特戒、贵族特权、称号等"},
    {39, "攻击时有几率使目标无法施放技能", inscription},
    {50, "附加物理攻击", pattern},
    {51, "附加魔法攻击", pattern},
    {52, "附加道术攻击", pattern},
    {53, "攻击时忽视目标的部分物理防御", treasure},
    {54, "攻击时忽视目标的部分魔法防御", treasure},
    {55, "攻击时忽视目标的部分道术防御", treasure},
    {56, "攻击时按比例穿透目标的物理防御", treasure},
    {57, "攻击时按比例穿透目标的魔法防御", treasure},
    {58, "攻击时按比例穿透目标的道术防御", treasure},
    {pkTip, "PK值过高时名字变色", "击杀其他玩家，可花费元宝消除"},
    {70, "提高对巅峰等级低于自己的敌人造成的伤害", peak},
    {71, "附加巅峰物理攻击，只能由巅峰防御抵挡", peak},
    {72, "附加巅峰魔法攻击，只能由巅峰防御抵挡", peak},
    {73, "附加巅峰道术攻击，只能由巅峰防御抵挡", peak},
    {74, "影响受到巅峰物理攻击时承受的伤害", peak},
    {75, "影响受到巅峰魔法攻击时承受的伤害", peak},
    {76, "影响受到巅峰道术攻击时承受的伤害", peak},
    {77, "提高造成的所有伤害", peak},
    {78, "降低受到的所有伤害", peak},
    {79, "提高对其他玩家造成的所有伤害", peak},
    {80, "降低受到其他玩家的所有伤害", peak},
    {81, "攻击时按目标生命的比例造成伤害", cutting},
    {82, "降低被切割的几率", cutting},
    {83, "提高切割造成的伤害", cutting},
    {84, "降低受到的切割伤害", cutting},
};

}  // namespace

// Adds the class, 0 to 2, to a base key: id 12 gives 55 for class 2, and id 13 gives 57 for class
// 1. A class of 3 would run from one group into the next. Id 22 takes key 23, which is free
// because row id 23 moves to 50 to 52.
int attributeTipKey(int rowId, int job) {
  constexpr int armourBreak = 12, penetration = 13, ward = 22, pattern = 23;
  switch (rowId) {
    case armourBreak: return 53 + job;
    case penetration: return 56 + job;
    case ward: return 23;
    case pattern: return 50 + job;
    default: return rowId;
  }
}

std::string attributeTip(int key) {
  const auto tip = std::ranges::find(tips, key, &Tip::key);
  // A key without a tip, such as 12 or 22, gives an empty text.
  if (tip == std::end(tips)) return "";
  return brightGold(tip->effect) + "\n" + green("获取途径：") + white(tip->sources);
}
