// The hero's guild in the practice world, and the other guilds.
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
inline constexpr int firstGuild = 101, homeGuild = firstGuild + std::size(otherGuilds) - 1,  // which a veteran leads at first
    foundedGuild = homeGuild + 1;                                                            // founded by the hero

const OtherGuild* findGuild(int id);
constexpr int roomOfGuild(int level) { return 30 + level * 10; }                   // how many members it can have
constexpr int levelWantedBy(const OtherGuild& guild) { return 12 * guild.level; }  // the level that it demands of new members
int levelOf(const PracticeGuild&);

PracticeGuild asMember(int id);         // another guild, as its newest member finds it
PracticeGuild& guildOf(const Player&);  // its id is 0 if the hero has no guild
inline bool leads(const PracticeGuild& guild) { return guild.rank >= 2; }
bool isGuildmate(const Player&, std::string_view name);
void tellGuild(Player&);     // tells the client its present state
Refusal callGuild(Player&);  // calls its members to the hero
