// The guild that the hero of the practice world belongs to, for all that asks for one.
#pragma once
#include <string_view>

#include "practice/accounts.h"
#include "practice/refusals.h"

class Player;

struct OtherGuild {
  const char *name, *master;
  int level, members;
};
inline constexpr OtherGuild otherGuilds[] = {
    {"九州盟", "醉卧长安", 6, 78}, {"问剑山庄", "顾长风", 5, 64}, {"凌霄殿", "楚狂人", 5, 61}, {"烟雨楼", "苏幕遮", 4, 52},
    {"沧浪亭", "渔舟唱", 4, 47},   {"风雷堂", "雷震天", 4, 45},   {"醉花阴", "李清疏", 3, 39}, {"破阵子", "辛未眠", 3, 36},
    {"北冥阁", "鲲不言", 3, 33},   {"天水阁", "江上月", 2, 28},   {"无双会", "赵无双", 2, 22}, {"竹里馆", "王维舟", 2, 19},
    {"小重山", "岳将离", 1, 12},   {"桃花源", "陶不归", 1, 7},    {"听雪楼", "沐晚晴", 5, 13}};
inline constexpr int firstGuild = 101, homeGuild = firstGuild + std::size(otherGuilds) - 1,  // where veterans are masters
    foundedGuild = homeGuild + 1;                                                            // by the hero

const OtherGuild* findGuild(int id);
constexpr int roomOfGuild(int level) { return 30 + level * 10; }  // for members
constexpr int levelWantedBy(const OtherGuild& guild) { return 12 * guild.level; }  // of newcomers
int levelOf(const PracticeGuild&);

PracticeGuild& guildOf(const Player&);  // its id is 0 where he has none
inline bool leads(const PracticeGuild& guild) { return guild.rank >= 2; }
bool isGuildmate(const Player&, std::string_view name);
void tellGuild(Player&);  // how it stands by now
Refusal callGuild(Player&);  // to where the hero is
