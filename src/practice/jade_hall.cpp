// What the statistics service of the practice world knows of the jade hall.
#include "practice/web.h"

namespace {

constexpr char jade[] = R"([
  {"key": -1, "total": 128600},
  {"key": 1, "total": "奖池6800元宝", "value": "[S3]醉卧长安", "count": 3400}, {"key": 2, "value": "[S7]沐晚晴", "count": 3400},
  {"key": 3, "total": "奖池9600元宝", "value": "[S5]青丘月", "count": 4800}])";
const Service told{"GetInfo/AllJinyuRet.php", [](const HttpRequest&) { return jade; }};

}  // namespace
