// Shared by the screens of the disordered realm.
#pragma once
#include <string>
#include <vector>

#include "base/colours.h"
#include "base/event.h"
#include "base/record.h"
#include "base/text.h"
#include "engine/ref.h"

struct RealmRanking {
  bool told = false;            // whether the statistics service has answered
  std::vector<Record> players;  // the best first, with place, name, floor and seconds
  std::string own;              // the hero's place; "" if he isn't listed
};
NodeRef UI_PeakFB_Rank(RealmRanking);
inline Event<RealmRanking> rankingTold;  // may come when the player is already looking at it

inline std::string ownPlace(const RealmRanking& ranking) {
  const std::string place = ranking.own.empty() && ranking.told ? "未入榜" : ranking.own;
  return markup(20, COLOR_RICH::PaleGold, "我的排名：") + markup(20, COLOR_RICH::Yellow, place);
}
