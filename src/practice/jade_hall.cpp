// What the statistics service of the practice world knows of the jade hall.
#include "practice/editions.h"
#include "practice/game_server.h"
#include "practice/web.h"

namespace {

// The jade of all players grows each day. It reaches the target of a chest by the day on which the practice world opens it.
int jadeOfAll() {
  constexpr int before = 28'600, eachDay = 27'000;
  PracticeCharacter* const hero = presentCharacter();
  return before + eachDay * (hero ? editionOf(*hero).present() : 1);
}

const Service told{"GetInfo/AllJinyuRet.php", [](const HttpRequest&) {
                     return R"([{"key": -1, "total": )" + std::to_string(jadeOfAll()) + R"(},
  {"key": 1, "total": "奖池6800元宝", "value": "[S3]醉卧长安", "count": 3400}, {"key": 2, "value": "[S7]沐晚晴", "count": 3400},
  {"key": 3, "total": "奖池9600元宝", "value": "[S5]青丘月", "count": 4800}])";
                   }};

}  // namespace
