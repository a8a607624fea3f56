// Now and then, another player of the practice world shares out ingots.
#include <algorithm>

#include "base/random.h"
#include "base/text.h"
#include "practice/belongings.h"
#include "practice/income.h"
#include "practice/money.h"
#include "practice/people.h"
#include "practice/player.h"
#include "practice/relations.h"
#include "proto/activities.pb.h"
#include "state/red_packets.h"

namespace {

// An even share would be 88 / 5 = 17 ingots. The limit in add() keeps a random part below about
// twice that.
constexpr int parts = 5, inAll = 88;
constexpr double between = 75;  // seconds

activities::PacketPlayer told(const Person& person) {
  activities::PacketPlayer told;
  told.set_username(utf2asc(person.name));
  told.set_job(person.job);
  told.set_sex(person.sex);
  return told;
}

// Keeps a log for each packet of the session. share() opens the log, then the strangers' timer and
// the hero's open() compete for the same five parts, both through add(). The handlers hold the
// object by shared pointer, so it lives as long as they do.
class Packets {
 public:
  explicit Packets(Player& player) : player(player) {}

  void share() {
    if (!leftFromOthers(player.character)) return;
    const Person& sender = people[randomNumber(1, static_cast<int>(std::size(people)) - 1)];
    activities::RedPacketNotice notice;
    notice.set_onlyid(++last);
    *notice.mutable_sender() = told(sender);
    player.reply(notice);
    // A std::map leaves its elements in place when others are inserted, so the timer below can go
    // on using this reference.
    activities::RedPacketOpenLog& log = logs[last];
    *log.mutable_masterinfo() = notice.sender();
    log.set_value(inAll);
    log.set_number(parts);
    // Others take their parts one by one, so that nothing is left for a hero who hesitates.
    others = every(3, [&log, quick = strangers(player, parts, {&sender})] {
      // The number of parts taken is also the index of the next stranger. If the hero takes the
      // second part, the second stranger is passed over and the third comes next.
      if (log.log_size() < parts) add(log, told(*quick[log.log_size()]));
      return log.log_size() < parts;
    });
  }

  // A refusal is returned only for an unknown id. A second try and an empty packet are answered in
  // the result itself, through its error id.
  Refusal open(std::int64_t id) {
    const auto log = logs.find(id);
    if (log == logs.end()) return Refusal::notThere;
    activities::RedPacketOpenResult result;
    result.set_onlyid(id);
    *result.mutable_masterinfo() = log->second.masterinfo();
    activities::PacketPlayer own;
    own.set_username(utf2asc(player.character.name));
    own.set_job(player.character.job);
    own.set_sex(player.character.sex);
    // This has to come before the test for an empty packet: a hero who took the last part still
    // sees his own amount, and nobody is paid twice.
    const auto before =
        std::ranges::find(log->second.log(), own.username(), [](const auto& claim) { return claim.ownerinfo().username(); });
    if (before != log->second.log().end()) {
      result.set_errorid(RedPacketOpenResult::hadBefore);
      result.set_value(before->value());
    } else if (log->second.log_size() == parts) {
      result.set_errorid(RedPacketOpenResult::allGone);
    } else {
      result.set_value(add(log->second, own));
      hadFromOthers(player.character) += result.value();
      reward(player, {{ingots, result.value()}});
    }
    player.reply(result);
    return Refusal::none;
  }

  Refusal tellLog(std::int64_t id) const {
    const auto log = logs.find(id);
    if (log == logs.end()) return Refusal::notThere;
    player.reply(log->second);
    return Refusal::none;
  }

 private:
  // Adds a claim and returns its ingots. The callers make sure that a part is left. Both `most`
  // and `isLast` depend on the log's size, so they are worked out before add_log() lengthens it.
  static int add(activities::RedPacketOpenLog& log, const activities::PacketPlayer& owner) {
    int most = inAll - (parts - 1 - log.log_size());  // something has to stay for everybody who comes later
    for (const auto& earlier : log.log()) most -= earlier.value();
    const bool isLast = log.log_size() == parts - 1;  // who comes last gets the rest
    auto& claim = *log.add_log();
    *claim.mutable_ownerinfo() = owner;
    // The limit is 2 * 88 / 5 - 1 = 34. After parts of 34 and 34, the third can be at most 88 - 2
    // - 68 = 18, which still leaves 1 for each of the last two. The five parts add up to 88.
    claim.set_value(isLast ? most : randomNumber(1, std::min(2 * inAll / parts - 1, most)));
    return claim.value();
  }

  Player& player;
  std::map<std::int64_t, activities::RedPacketOpenLog> logs;
  std::int64_t last = 0;
  Timer others;
};

const Feature redPackets{[](Player& player) {
  const auto packets = std::make_shared<Packets>(player);
  player.on<activities::OpenRedPacket>(
      [packets](const activities::OpenRedPacket& request) { return packets->open(request.onlyid()); });
  player.on<activities::stQueryRedenvelopeOpenLog>([packets](const activities::stQueryRedenvelopeOpenLog& request) {
    return packets->tellLog(static_cast<std::int64_t>(request.onlyid()));
  });
  player.every(between, [packets] { packets->share(); });
}};

}  // namespace
