/*
 * Supplies the other players of the practice world and translates between them, their ids and
 * their names. The persons in `people` are joined by those of others(), which mixes written
 * entries with names put together from parts. That list is built once and not changed afterwards,
 * so pointers into it stay valid and a person's place in it gives the id. everybody() sorts
 * pointers to both groups by level, and the search by name is built from it. Since ids come from
 * addresses, functions that take a Person need the listed entry itself, not a copy.
 */
#include "practice/people.h"

#include <functional>
#include <list>
#include <map>
#include <string>

#include "practice/guild.h"

namespace {

// These 22 persons open the list of others(), so they have the ids 700 to 721. The last number is
// the level.
constexpr Person known[] = {{"听雨眠", "听雪楼", 2, 0, 88},   {"折柳寄北", "听雪楼", 2, 1, 62}, {"白衣渡江", "听雪楼", 2, 1, 79},
                            {"松间照月", "听雪楼", 1, 0, 81}, {"半盏清茶", "听雪楼", 1, 1, 74}, {"枕星河", "听雪楼", 2, 1, 77},
                            {"萧瑟兰成", "听雪楼", 0, 1, 68}, {"陌上花开", "听雪楼", 2, 0, 71}, {"长亭晚", "听雪楼", 1, 0, 62},
                            {"青石巷", "听雪楼", 0, 0, 58},   {"楚狂人", "凌霄殿", 0, 1, 84},   {"苏幕遮", "烟雨楼", 1, 0, 78},
                            {"渔舟唱", "沧浪亭", 2, 1, 76},   {"雷震天", "风雷堂", 0, 1, 75},   {"李清疏", "醉花阴", 1, 0, 70},
                            {"辛未眠", "破阵子", 0, 1, 69},   {"鲲不言", "北冥阁", 2, 1, 67},   {"江上月", "天水阁", 1, 0, 60},
                            {"赵无双", "无双会", 0, 1, 57},   {"王维舟", "竹里馆", 1, 1, 52},   {"岳将离", "小重山", 0, 1, 44},
                            {"陶不归", "桃花源", 2, 1, 38}};

// Players without a guild, met on the training ground and in the pavilion.
constexpr Person roaming[] = {{"燕归来", "", 0, 1, 85}, {"折柳客", "", 2, 1, 87}, {"半山雪", "", 1, 0, 91},
                              {"听潮生", "", 1, 1, 90}, {"夜行舟", "", 0, 0, 84}, {"松下客", "", 2, 0, 84},
                              {"雁南飞", "", 0, 1, 82}, {"晚来秋", "", 1, 0, 80}, {"初入江湖", "", 0, 0, 12}};

// The names of all other players. Saved ids depend on their places in the list, so new names must be added at the end.
using Names = std::vector<const char*>;
// Each family name meets each given name: 8 by 10 make 80 persons, 24 by 38 make 912. The sizes
// also enter the pairing in addNamed, so a longer list changes existing names.
const Names surnames{"林", "沈", "叶", "江", "白", "秦", "温", "楚"},
    givenNames{"听风", "小满", "知秋", "未央", "疏影", "长歌", "拾光", "南星", "问雪", "如晦"},
    moreSurnames{"陆", "顾", "苏", "谢", "萧", "裴", "柳", "宋", "程", "许", "韩", "唐",
                 "方", "季", "云", "薛", "崔", "杜", "宁", "徐", "霍", "凌", "孟", "周"},
    moreGivenNames{"听风", "小满", "知秋", "未央", "疏影", "长歌", "拾光", "南星", "问雪", "如晦", "清和", "惊鸿", "明远",
                   "若水", "青崖", "望舒", "怀瑾", "折梅", "临川", "扶摇", "子衿", "归鹤", "寒江", "忘机", "素问", "行止",
                   "星野", "逐月", "无咎", "思齐", "采薇", "照晚", "千山", "暮云", "守拙", "浮生", "观澜", "初霁"};

// Returns an entry for each member that a guild has beyond those named above.
std::vector<const OtherGuild*> freePlaces() {
  std::vector<const OtherGuild*> places;
  for (const OtherGuild& guild : otherGuilds) {
    // Compares the text, as clan is a plain character pointer.
    const auto isMember = [&](const Person& person) { return std::string_view(person.clan) == guild.name; };
    // A guild of 30 with 10 members in `known` and 1 in `people` gets 19 entries. The named
    // members must not outnumber guild.members, because a negative count can't be inserted.
    places.insert(places.end(), guild.members - std::ranges::count_if(known, isMember) - std::ranges::count_if(people, isMember),
                  &guild);
  }
  return places;
}

// Person i takes place i; those beyond the last place have no guild.
void addNamed(std::vector<Person>& all, const Names& families, const Names& given, const std::vector<const OtherGuild*>& places) {
  // Each Person keeps only a pointer to its name. A list never moves its strings when it grows,
  // whereas a vector could leave those pointers dangling.
  static std::list<std::string> names;
  for (std::size_t i = 0; i < families.size() * given.size(); ++i) {
    constexpr int youngest = 25, oldest = 80, levels = 50;
    const OtherGuild* const guild = i < places.size() ? places[i] : nullptr;
    const int least = guild ? std::max(levelWantedBy(*guild), youngest) : youngest, number = static_cast<int>(i);
    // Spreads the levels from `least` upwards. Number 8 without a guild gets 25 + 56 % 50 = 31. A
    // guild that wants level 60 leaves a span of 20, so number 3 gets 60 + 21 % 20 = 61. The
    // wanted level must stay below `oldest`, or the span would be zero.
    const int level = least + number * 7 % std::min(levels, oldest - least);
    const std::size_t family = i % families.size();
    // Shifting by the family gives neighbours different given names and still uses each pair once.
    // With the first lists, i = 9 takes family 1 and given name (1 + 1) % 10 = 2, which makes 沈知秋.
    const std::string& name =
        names.emplace_back(std::string(families[family]) + given[(i / families.size() + family) % given.size()]);
    all.push_back({name.c_str(), guild ? guild->name : "", number % 3, number / 3 % 2, level});
  }
}

const std::vector<Person>& others() {
  // The order of these four groups fixes the ids, so a group that grows moves all behind it.
  static const std::vector<Person> all = [] {
    std::vector<Person> all(std::begin(known), std::end(known));
    addNamed(all, surnames, givenNames, {});
    all.insert(all.end(), std::begin(roaming), std::end(roaming));
    addNamed(all, moreSurnames, moreGivenNames, freePlaces());
    return all;
  }();
  return all;
}

// The ids of `people` interrupt those of the others, which go on behind them.
constexpr std::int64_t firstId = 700, firstOfPeople = 900, endOfPeople = firstOfPeople + std::size(people);

}  // namespace

bool isMetEverywhere(const Person& person) {
  // The function objects order pointers into unrelated arrays reliably, which the built-in
  // comparisons don't promise.
  return std::greater_equal()(&person, people) && std::less()(&person, std::end(people));
}

const std::vector<const Person*>& everybody() {
  static const std::vector<const Person*> all = [] {
    std::vector<const Person*> all;
    for (const Person& person : people) all.push_back(&person);
    for (const Person& person : others()) all.push_back(&person);
    // Being stable, the sort keeps those of `people` ahead of others with the same level.
    std::ranges::stable_sort(all, std::greater(), &Person::level);
    return all;
  }();
  return all;
}

// The mightiest player of all is away, and a third of the guild members who aren't met everywhere.
bool isAway(const Person& person) { return isMetEverywhere(person) ? &person == people : *person.clan && idOf(person) % 3 == 1; }

// Place 199 gets id 899. Place 200 would get 900, which belongs to `people`, so with 5 persons
// there it gets 905.
std::int64_t idOf(const Person& person) {
  if (isMetEverywhere(person)) return firstOfPeople + (&person - people);
  const std::int64_t id = firstId + (&person - others().data());
  return id < firstOfPeople ? id : id + std::ssize(people);
}
const Person* findPerson(std::int64_t id) {
  if (id >= firstOfPeople && id < endOfPeople) return &people[id - firstOfPeople];
  // Reverses idOf: with 5 persons in `people`, 905 - 700 - 5 leads back to place 200. Ids outside
  // the list give null.
  const std::int64_t place = id - firstId - (id < firstOfPeople ? 0 : std::ssize(people));
  return place >= 0 && place < std::ssize(others()) ? &others()[place] : nullptr;
}
const Person* findPerson(std::string_view name) {
  static const std::map<std::string_view, const Person*> byName = [] {
    std::map<std::string_view, const Person*> byName;
    // emplace keeps the first entry, so of two persons with one name the higher level would be
    // found.
    for (const Person* person : everybody()) byName.emplace(person->name, person);
    return byName;
  }();
  const auto found = byName.find(name);
  return found == byName.end() ? nullptr : found->second;
}
