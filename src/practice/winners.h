// The log of what players have won in a draw of the practice world. It begins with some earlier prizes of other players, and of
// the hero if the hero is a veteran. What the hero has won last is saved.
#pragma once
#include "base/text.h"
#include "practice/belongings.h"
#include "practice/kept.h"
#include "practice/player.h"
#include "proto/wheels.pb.h"

template <class Log>
class Winners {
 public:
  Winners(Player& player, const std::vector<Stack>& before) : player(player) {
    if (log.all_size() > 0) return;  // the log has been filled before
    recall(player.character.grown, draw, *log.mutable_my());
    const bool beginsFull = player.character.veteran && log.my().empty();
    constexpr const char* others[] = {"醉卧长安", "沐晚晴", "青丘月", "独孤问天"};
    int hours = 2 * static_cast<int>(before.size());
    for (const Stack& won : before) {
      note(*log.add_all(), others[hours / 2 % 4], won, hours);
      if (beginsFull && hours % 4 == 0) note(*log.add_my(), player.character.name, won, hours + 1);
      hours -= 2;
    }
  }
  void add(const Stack& won) {
    note(*log.add_my(), player.character.name, won, 0);
    note(*log.add_all(), player.character.name, won, 0);
    keep(player.character.grown, draw, log.my());
  }
  void tell() const { player.reply(log); }

 private:
  static void note(wheels::Win& win, const std::string& name, const Stack& won, int hoursAgo) {
    win.set_name(utf2asc(name));
    win.set_time(static_cast<std::uint32_t>(systemTime()) - hoursAgo * 3600);
    win.set_itemid(won.item);
    win.set_count(won.count);
  }
  Player& player;
  const std::string draw{Log::descriptor()->name()};
  Log& log = remembered<Log>(player.character.id);
};

// Reads an item with its count, like "701001:500".
inline Stack stackOf(const Cell& entry) { return {Split(entry, ":")[0], Split(entry, ":")[1]}; }
