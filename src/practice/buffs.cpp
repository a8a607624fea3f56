#include "practice/player.h"
#include "proto/logic.pb.h"

namespace {

constexpr struct {
  int id, seconds;  // 0: it lasts
} blessings[] = {{1001, 0}, {1002, 3600}, {1003, 95}, {1004, 0}, {1201, 0}};

const Feature buffs{[](Player& player) {
  logic::Buffs told;
  for (const auto& [id, seconds] : blessings) {
    logic::Buffs::Buff& buff = *told.add_buffs();
    buff.set_statusid(id);
    buff.set_lev(1);
    buff.set_residualtime(1000LL * seconds);
  }
  player.reply(told);
}};

}  // namespace
