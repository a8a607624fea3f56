// Carts on their way through the practice world.
#include "state/escort.h"

#include <algorithm>

#include "base/random.h"
#include "base/server_clock.h"
#include "base/text.h"
#include "practice/belongings.h"
#include "practice/people.h"
#include "practice/player.h"
#include "practice/relations.h"
#include "practice/today.h"
#include "proto/quests.pb.h"

namespace {

enum Kept { quality = 1, departure, arrival, companion };  // the keys of what is saved
enum Times { escorted, intercepted, helped };              // the keys of what has been done today
constexpr int escortsADay = 3, interceptionsADay = 3, helpsADay = 5, best = 5;
// Starts at 1 because 0 tells the client no news.
enum News { arrived = 1, comesAlong, doesNot, thanked, stopped, failed, better, noBetter };

// The player's own cart lives in the saved values, the carts of other people only in memory. An
// arrival of 0 means that the own cart is not under way.
class Road {
 public:
  explicit Road(Player& player) : player(player), kept(player.character.grown["own cart"]) {
    if (!kept[quality]) kept[quality] = 1;
    const auto now = static_cast<std::uint32_t>(server.time());
    const int longest = mydb_yunbiao_tbl[kept[quality]]["护送时间"];
    // An arrival of 0 stays 0 here, so a cart that has not left does not set off. With 600 seconds
    // for the way, a saved arrival 4000 seconds ahead becomes 600 seconds ahead.
    leftAt = std::min(leftAt, now);  // the device's clock may have been ahead
    arrivesAt = std::min(arrivesAt, now + longest);
    // These carts are already on the road: the one of person 7 left 240 * 7 / 9, about 187 seconds
    // ago, and has some 113 of its 300 seconds left.
    for (const int person : {1, 3, 7}) sendOff(person, 240. * person / 9);
    eachDay(player, [this] { tell(); });
  }

  // The price depends on the present quality and is spent even if the cart gets no better, which
  // happens 40 times in 100.
  Refusal refresh() {
    if (isOnItsWay()) return Refusal::stillUnderWay;
    if (kept[quality] == best) return Refusal::atTheTop;
    const Pieces cost = Split(mydb_yunbiao_tbl[kept[quality]]["刷新消耗"], "-");
    if (const Refusal refusal = charge(player, {{cost[0], cost[1]}}); refusal != Refusal::none) return refusal;
    const bool isBetter = randomNumber(1, 100) <= 60;
    if (isBetter) ++kept[quality];
    tell(isBetter ? better : noBetter);
    return Refusal::none;
  }

  // Only possible before departure, since the helper shortens the way when the arrival is set.
  // Someone who declines does not replace a helper who has already agreed.
  Refusal invite(std::int64_t friendly) {
    const Person* person = findPerson(friendly);
    if (isOnItsWay()) return Refusal::stillUnderWay;
    if (!person) return Refusal::notPossible;
    const bool comes = person->level < 95;  // the strongest player always declines
    if (comes) helper = static_cast<int>(friendly);
    tell(comes ? comesAlong : doesNot);
    return Refusal::none;
  }

  Refusal start() {
    if (isOnItsWay()) return Refusal::stillUnderWay;
    if (done()[escorted] >= escortsADay) return Refusal::doneToday;
    ++done()[escorted];
    const double seconds = mydb_yunbiao_tbl[kept[quality]]["护送时间"];
    leftAt = static_cast<std::uint32_t>(server.time());
    // A helper saves a fifth of the time: 600 seconds become 480.
    arrivesAt = leftAt + static_cast<int>(helper ? seconds * 0.8 : seconds);
    tell();
    return Refusal::none;
  }

  // Friends' carts are helped, all others intercepted, and each has its own daily count. The
  // player's own cart is not in `others`, so it cannot be met.
  Refusal meet(std::int64_t owner) {
    const auto cart = std::ranges::find(others, owner, &EscortCart::dwOnlyID);
    if (cart == others.end()) return Refusal::notThere;
    const bool isFriend = ::isFriend(player, *findPerson(owner));
    int& times = done()[isFriend ? helped : intercepted];
    if (times >= (isFriend ? helpsADay : interceptionsADay)) return Refusal::doneToday;
    // Counted before the outcome is known, so a failed interception uses up a turn too.
    ++times;
    const bool wins = isFriend || randomNumber(1, 100) <= 70;
    // Has to come before the erasure, after which `cart` no longer points to a cart.
    if (wins) pay(cart->quality, 5);
    if (wins && !isFriend) others.erase(cart);
    tell(!wins ? failed : isFriend ? thanked : stopped);
    return Refusal::none;
  }

  // Runs every second. Since the arrival is saved, a cart that got home while the player was away
  // is paid for at the first call.
  void pass() {
    const double now = server.clock();
    const bool haveArrived = std::erase_if(others, [now](const EscortCart& cart) { return cart.arrivesAt <= now; }) > 0;
    const bool isHome = isOnItsWay() && arrivesAt <= now;
    if (isHome) {
      // Paid before the quality falls back to 1. Clearing the arrival then keeps the next call
      // from paying again.
      pay(kept[quality], 1);
      arrivesAt = 0;
      kept[quality] = 1;
      helper = 0;
    }
    const std::size_t onTheirWay = others.size();
    // At most one cart joins in each call. The person drawn may already have one on the road, so
    // the size is compared again below before anything is told.
    if (onTheirWay < 3) sendOff(randomNumber(0, static_cast<int>(std::size(people)) - 1), 0);
    if (isHome || haveArrived || others.size() != onTheirWay) tell(isHome ? arrived : 0);
  }

 private:
  bool isOnItsWay() const { return arrivesAt != 0; }

  // `person` is an index into `people`. Each has at most one cart at a time, because meet() finds
  // carts by their owner. Person 7 gets quality 7 % 5 + 1 = 3.
  void sendOff(int person, double ago) {
    const std::int64_t owner = idOf(people[person]);
    if (std::ranges::find(others, owner, &EscortCart::dwOnlyID) != others.end()) return;
    const double leaves = server.clock() - ago;
    others.push_back({owner, people[person].name, person % best + 1, leaves, leaves + 300});
  }

  // Pays one part in `share` of the reward, rounded down: with a share of 5, 12 pieces become 2,
  // and 3 pieces become none and are left out.
  void pay(int ofQuality, int share) {
    std::vector<Stack> things;
    for (const Cell entry : Split(mydb_yunbiao_tbl[ofQuality]["奖励"], "|"))
      if (const Pieces pair = Split(entry, "-"); int(pair[1]) / share > 0) things.push_back({pair[0], int(pair[1]) / share});
    reward(player, things);
  }

  // Sends the whole state each time, so every change can end with this call; the news follows only
  // if there is any.
  void tell(int news = 0) const {
    quest::Escorts told;
    told.set_escortsleft(escortsADay - done()[escorted]);
    told.set_interceptionsleft(interceptionsADay - done()[intercepted]);
    told.set_helpsleft(helpsADay - done()[helped]);
    told.set_quality(kept[quality]);
    told.set_helper(helper);
    const auto add = [&told](const EscortCart& cart) {
      quest::Escorts::Cart& one = *told.add_carts();
      one.set_dwonlyid(cart.dwOnlyID);
      one.set_szname(utf2asc(cart.name));
      one.set_quality(cart.quality);
      one.set_leftat(cart.leftAt);
      one.set_arrivesat(cart.arrivesAt);
    };
    if (isOnItsWay()) add({player.character.id, player.character.name, kept[quality], double(leftAt), double(arrivesAt)});
    for (const EscortCart& cart : others) add(cart);
    player.reply(told);
    if (!news) return;
    quest::EscortNews heard;
    heard.set_news(news);
    player.reply(heard);
  }

  std::map<int, int>& done() const { return doneToday(player.character, "escorts"); }

  Player& player;
  std::map<int, int>& kept;
  // References into `kept`, so assigning to them changes what is saved. `kept` has to be declared
  // before them, as members are initialised in the order of declaration.
  std::uint32_t &leftAt = asMoment(kept[departure]), &arrivesAt = asMoment(kept[arrival]);
  int& helper = kept[companion];
  std::vector<EscortCart> others;
};

const Feature escort{[](Player& player) {
  // The handlers share one Road and keep it alive. It must not move, because its daily callback
  // holds `this`.
  const auto road = std::make_shared<Road>(player);
  player.on<quest::RefreshCart>([road](const quest::RefreshCart&) { return road->refresh(); });
  player.on<quest::InviteToEscort>([road](const auto& asked) { return road->invite(asked.dwonlyid()); });
  player.on<quest::StartEscort>([road](const quest::StartEscort&) { return road->start(); });
  player.on<quest::MeetCart>([road](const quest::MeetCart& met) { return road->meet(met.dwonlyid()); });
  player.every(1, [road] { road->pass(); });
}};

}  // namespace
