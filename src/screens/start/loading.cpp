#include <algorithm>
#include <cmath>
#include <random>

#include "base/effects.h"
#include "base/screen.h"
#include "base/settings.h"
#include "screens/start.h"
#include "screens/start/start_page.h"
#include "state/session.h"

namespace {

constexpr int painting = 42478, progress = 20415, bar = 50878, light = 567, percentage = 30345, tip = 43443;
constexpr float fullBar = 662, secondsToFill = 1, secondsOfTip = 5;

std::string randomTip() {
  std::vector<TableRow> tips;
  for (const TableRow row : mydb_xiaotieshi_tbl)
    if (row["出现位置|Appearposition"] == 1) tips.push_back(row);
  static std::minstd_rand random(std::random_device{}());
  return tips.empty() ? "" : tips[random() % tips.size()]["描述|describe"];
}

int lastLoading = 0;  // seconds

class Loading : public Page {
 public:
  explicit Loading(Journey journey) : Page("游戏登陆"), journey(std::move(journey)) {
    hide({5997, 2, 4});
    show({progress}, !UtiltityTool.iosDebug);
    ...
  }
