#include "state/observed.h"

#include "base/messages.h"
#include "base/text.h"
#include "proto/logic.pb.h"
#include "state/role_messages.h"

namespace {

const On<logic::PlayerDetails> told{[](const logic::PlayerDetails& told) {
  *OtherInfo = {};
  HeroRecord& hero = OtherInfo->hero;
  readHero(told.hero(), hero);
  for (const int item : told.worn())
    OtherInfo->worn.push_back({.dwBaseID = item, .btLocation = LocationType::EQUIP});
  for (const auto& [pattern, steps] : told.patterns()) OtherInfo->patterns[pattern] = steps;
  playerObserved();
}};

}  // namespace

void SendMsg_2_75(std::int64_t onlyId) {
  logic::ViewPlayer view;
  view.set_onlyid(onlyId);
  send(view);
}
