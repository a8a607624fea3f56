#include "practice/people.h"

#include <functional>
#include <list>
#include <string>

namespace {

constexpr std::int64_t firstPersonId = 900, firstGuildPersonId = 700;

constexpr Person known[] = {
    {"听雨眠", "听雪楼", 2, 0, 88},   {"折柳寄北", "听雪楼", 0, 1, 83},
    {"白衣渡江", "听雪楼", 2, 1, 79}, {"松间照月", "听雪楼", 1, 0, 81},
    {"半盏清茶", "听雪楼", 1, 1, 74}, {"枕星河", "听雪楼", 2, 1, 77},
    {"萧瑟兰成", "听雪楼", 0, 1, 68},   {"陌上花开", "听雪楼", 2, 0, 71},
    {"长亭晚", "听雪楼", 1, 0, 62},     {"青石巷", "听雪楼", 0, 0, 58},
    {"楚狂人", "凌霄殿", 0, 1, 84},   {"苏幕遮", "烟雨楼", 1, 0, 78},
    {"渔舟唱", "沧浪亭", 2, 1, 76},   {"雷震天", "风雷堂", 0, 1, 75},
    {"李清疏", "醉花阴", 1, 0, 70},     {"辛未眠", "破阵子", 0, 1, 69},
    {"鲲不言", "北冥阁", 2, 1, 67},     {"江上月", "天水阁", 1, 0, 60},
    {"赵无双", "无双会", 0, 1, 57},     {"王维舟", "竹里馆", 1, 1, 52},
    {"岳将离", "小重山", 0, 1, 44},     {"陶不归", "桃花源", 2, 1, 38}};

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
      all.push_back({name.c_str(), "", i % 3, i / 3 % 2, level});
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
