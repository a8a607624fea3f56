// What the quests of the table questinfo ask for, where their rows don't say it: so many of a monster, or a stage of the story. Where a
// quest asks for a level, it is the feature that opens with it: its page opens once the quest is handed in.
#pragma once

struct QuestTarget {
  int quest = 0, what = 0, count = 1;
};
inline constexpr QuestTarget questTargets[] = {
    {7, 1033}, {201, 30005, 4}, {202, 30901, 3},
    {300, 2}, {301, 1}, {302, 33}, {303, 11}, {304, 24}, {305, 44}, {306, 8}, {307, 43}, {308, 17}, {309, 56},
    {310, 6}, {311, 69}, {312, 23}, {313, 53}, {314, 60}, {315, 31}, {316, 13}, {317, 18}, {318, 12}, {319, 64},
    {320, 7}, {321, 47}, {322, 34}, {323, 70}, {324, 51}, {325, 36}, {326, 85}, {327, 59}, {328, 102}, {329, 83},
    {330, 93}, {331, 78}, {332, 87}, {333, 90}, {334, 80}, {335, 98}, {336, 89}, {337, 112}, {338, 94}, {340, 1011}};
