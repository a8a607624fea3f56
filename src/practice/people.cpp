#include "practice/people.h"

#include <functional>
#include <list>
#include <string>

namespace {

constexpr std::int64_t firstPersonId = 900, firstGuildPersonId = 700;

constexpr Person known[] = {
    {"听雨眠", "听雪楼", 2, 0, 88, 2'140'000},   {"折柳寄北", "听雪楼", 0, 1, 83, 1'675'000},
    {"白衣渡江", "听雪楼", 2, 1, 79, 1'435'000}, {"松间照月", "听雪楼", 1, 0, 81, 1'470'000},
    {"半盏清茶", "听雪楼", 1, 1, 74, 1'005'000}, {"枕星河", "听雪楼", 2, 1, 77, 1'130'000},
    {"萧瑟兰成", "听雪楼", 0, 1, 68, 710'000},   {"陌上花开", "听雪楼", 2, 0, 71, 830'000},
    {"长亭晚", "听雪楼", 1, 0, 62, 490'000},     {"青石巷", "听雪楼", 0, 0, 58, 370'000},
    {"楚狂人", "凌霄殿", 0, 1, 84, 1'690'000},   {"苏幕遮", "烟雨楼", 1, 0, 78, 1'400'000},
    {"渔舟唱", "沧浪亭", 2, 1, 76, 1'120'000},   {"雷震天", "风雷堂", 0, 1, 75, 1'090'000},
    {"李清疏", "醉花阴", 1, 0, 70, 820'000},     {"辛未眠", "破阵子", 0, 1, 69, 790'000},
    {"鲲不言", "北冥阁", 2, 1, 67, 700'000},     {"江上月", "天水阁", 1, 0, 60, 450'000},
    {"赵无双", "无双会", 0, 1, 57, 360'000},     {"王维舟", "竹里馆", 1, 1, 52, 290'000},
    {"岳将离", "小重山", 0, 1, 44, 190'000},     {"陶不归", "桃花源", 2, 1, 38, 130'000}};

// As many as the largest guild has members.
constexpr const char *surnames[] = {"林", "沈", "叶", "江", "白", "秦", "温", "楚"},
                     *givenNames[] = {"听风", "小满", "知秋", "未央", "疏影", "长歌", "拾光", "南星", "问雪", "如晦"};

}  // namespace

const std::vector<Person>& guildPeople() {
  static std::list<std::string> names;
  static const std::vector<Person> all = [] {
    std::vector<Person> all(std::begin(known), std::end(known));
    constexpr int families = std::size(surnames), given = std::size(givenNames);
    for (int i = 0; i < families * given; ++i) {
      const int family = i % families, level = 25 + i * 7 % 50;
      const std::string& name = names.emplace_back(std::string(surnames[family]) + givenNames[(i / families + family) % given]);
      all.push_back({name.c_str(), "", i % 3, i / 3 % 2, level, std::int64_t{110} * level * level});
    }
    return all;
  }();
  return all;
}

std::int64_t idOf(const Person& person) {
  const bool isMetAnywhere = std::greater_equal()(&person, people) && std::less()(&person, std::end(people));
  return isMetAnywhere ? firstPersonId + (&person - people) : firstGuildPersonId + (&person - guildPeople().data());
}
const Person* findPerson(std::int64_t id) {
  if (id >= firstPersonId) return id < firstPersonId + std::ssize(people) ? &people[id - firstPersonId] : nullptr;
  const std::int64_t place = id - firstGuildPersonId;
  return place >= 0 && place < std::ssize(guildPeople()) ? &guildPeople()[place] : nullptr;
}
const Person* findPerson(std::string_view name) {
  const auto findIn = [name](const auto& all) -> const Person* {
    const auto found = std::ranges::find(all, name, [](const Person& person) { return std::string_view(person.name); });
    return found == std::end(all) ? nullptr : &*found;
  };
  const Person* const found = findIn(people);
  return found ? found : findIn(guildPeople());
}
