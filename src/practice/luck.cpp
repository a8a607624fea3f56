// King's breakthrough, lucky star, the wishing tree and golden eggs of the practice world.
#include <algorithm>

#include "base/random.h"
#include "base/text.h"
#include "engine/http.h"
#include "practice/belongings.h"
#include "practice/player.h"
#include "practice/reward_lists.h"
#include "proto/draws.pb.h"
#include "proto/equipment.pb.h"
#include "state/draws.h"

namespace {

constexpr int ingots = 701002, gold = 701001;

void add(auto& prizes, const Stack& won) {
  draws::Prize& prize = *prizes.Add();
  prize.set_itemid(won.item);
  prize.set_itemcount(won.count);
}

// --- King's breakthrough: the hero has come to the second stage
class Climb {
 public:
  explicit Climb(Player& player) : player(player) { tell(); }

  void attempt(int kind) {
    const int times = kind == 2 ? 10 : 1;
    constexpr int price = 50, perTry = 10;
    draws::KingBreakTried answer;
    answer.set_kind(kind);
    // charge() stands last because it takes the ingots: a try that lacks hearts or claims ends
    // before it and costs nothing. After a refusal the answer goes out without a result, followed
    // by the status.
    if (hearts < times || claims < 1 || charge(player, {{ingots, price * times}}) != Refusal::none) {
      refuse(player, Refusal::heartsShort);
      player.reply(answer);
      return tell();
    }
    hearts -= times;
    // Each try overwrites the event in the answer and draws a new reward, so after ten tries only
    // the last event is told and only the last reward can be claimed.
    for (int i = 0; i < times; ++i) advance(answer);
    reward(player, {{points, perTry * times}});
    answer.set_result(1);
    player.reply(answer);
    tell();
  }

  void claim() {
    if (drawn && claims > 0) {
      // drawn counts from 1, the list and the pieces from 0. The column's heading gives an entry
      // as number, item, count and chance, so pieces 1 and 2 are the item and the count.
      const Pieces won = Split(rewards()[drawn - 1], ":");
      reward(player, {{won[1], won[2]}});
      --claims;
      stage = 1;
      gathered = drawn = 0;
    }
    tell();
  }

  void tell() const {
    draws::KingBreak told;
    told.set_nticktnum(hearts);
    told.set_nawardtime(claims);
    told.set_nlevel(stage);
    told.set_nexp(gathered);
    told.set_nitemindex(drawn);
    told.set_ncanget(drawn > 0);
    told.set_nscore(static_cast<int>(held(player.character, points)));
    player.reply(told);
  }

 private:
  Pieces rewards() const { return Split(mydb_passthroughlist_tbl[stage]["序号：物品ID：数量：概率"], "|"); }
  void advance(draws::KingBreakTried& answer) {
    constexpr int gains[] = {20, 35, 10, 5, 50, 80};
    answer.set_event(randomNumber(1, static_cast<int>(std::size(gains))));
    gathered += gains[answer.event() - 1];
    // wanted is read again for each stage, and what is left over counts towards the next, so one
    // gain can pass several stages. Once stage equals the table's size, the loop ends and gathered
    // just grows.
    for (int wanted; stage < std::ssize(mydb_passthroughlist_tbl) &&
                     gathered >= (wanted = mydb_passthroughlist_tbl[stage]["关卡进度值"]);
         ++stage)
      gathered -= wanted;
    // The draw comes after the stage has settled: rewards() reads the list of the current stage,
    // and drawn has to stay a valid number in that list until claim() resets both.
    drawn = randomNumber(1, static_cast<int>(rewards().size()));
  }

  static constexpr int points = 804301;
  Player& player;
  int hearts = 36, claims = 3, stage = 2, gathered = 60, drawn = 0;
};

// The handlers share one Climb, which lives as long as one of them does. Its counts are plain
// members, so a new object begins again with 36 hearts and 3 claims.
const Feature climb{[](Player& player) {
  const auto climb = std::make_shared<Climb>(player);
  player.on<draws::QueryKingBreak>([climb](const auto&) { climb->tell(); });
  player.on<draws::TryKingBreak>([climb](const auto& request) { climb->attempt(request.kind()); });
  player.on<draws::ClaimKingBreak>([climb](const auto&) { climb->claim(); });
}};

// --- Lucky star
class Cards {
 public:
  explicit Cards(Player& player) : player(player) { deal(); }

  void tell() const { player.reply(state); }
  void flip(int place) {
    if (place < 1 || place > state.info_size() || state.lefttimes() < 1) return tell();
    draws::LuckyStar::Card& card = *state.mutable_info(place - 1);
    if (card.status() == turned) return tell();
    card.set_status(turned);
    state.set_lefttimes(state.lefttimes() - 1);
    state.set_totaltimes(state.totaltimes() + 1);
    state.set_bup(true);
    tell();
    draws::LuckyCardFlipped flipped;
    flipped.set_index(place);
    player.reply(flipped);
    // card refers into state, so its prize has to be given before deal() clears the cards.
    reward(player, {{card.itemid(), card.count()}});
    if (std::ranges::any_of(state.info(), [](const auto& other) { return other.status() != turned; })) return;
    deal();
    tell();
  }
  void claim() {
    // The rewards for flips come in table order, one for each call: with none claimed, row 1 is
    // next. totaltimes isn't used up, so several can be claimed one after another.
    const TableRow next = mydb_luckstartimes_tbl[state.gettimes() + 1];
    if (next && state.totaltimes() >= next["次数"]) {
      reward(player, {{next["物品ID"], next["物品数量"]}});
      state.set_gettimes(state.gettimes() + 1);
    }
    tell();
  }

 private:
  void deal() {
    static const Stack prizes[] = {{gold, 50000}, {702003, 3},  {801004, 5},  {801013, 1},
                                   {703002, 1},   {808001, 10}, {801001, 50}, {801022, 1},
                                   {803201, 1},   {703003, 1},  {801051, 1},  {802001, 3}};
    state.clear_info();
    for (int place = 1; place <= std::ssize(luckyStar->info); ++place) {
      const Stack& prize = anyOf(prizes);
      draws::LuckyStar::Card& card = *state.add_info();
      card.set_index(place);
      card.set_itemid(prize.item);
      card.set_count(prize.count);
      card.set_status(turned - 1);
    }
    // totaltimes is 0 only before the first flip, so the 20 flips are granted once. The deals that
    // follow a fully turned set leave lefttimes as it is.
    if (!state.totaltimes()) state.set_lefttimes(20);
  }

  static constexpr int turned = 2;
  Player& player;
  draws::LuckyStar state;
};

const Feature cards{[](Player& player) {
  const auto cards = std::make_shared<Cards>(player);
  player.on<draws::QueryLuckyStar>([cards](const auto&) { cards->tell(); });
  player.on<draws::FlipLuckyCard>([cards](const auto& request) { cards->flip(request.index()); });
  player.on<draws::ClaimLuckyFlips>([cards](const auto&) { cards->claim(); });
}};

// --- The wishing tree
class Tree {
 public:
  explicit Tree(Player& player) : player(player) { tell(); }

  void tell() const {
    draws::WishingTree told;
    told.set_ntimes(left);
    told.set_npoint(growth);
    told.set_nlev(level);
    player.reply(told);
  }
  void pray(bool ten) {
    const int times = ten ? 10 : 1;
    if (left < times || stages.empty()) return tell();
    left -= times;
    draws::Prayed answer;
    answer.set_bten(ten);
    std::vector<Stack> all;
    // Each prize goes to two places: the list in the answer that shows it, and `all`, which is
    // given in one reward after the last prayer.
    const auto win = [&all](auto& prizes, const Stack& won) {
      add(prizes, won);
      all.push_back(won);
    };
    for (int i = 0; i < times; ++i) {
      const TableRow stage = stages[std::min<int>(level, static_cast<int>(stages.size()) - 1)];
      const Cell usual = stage["前端显示"], lucky = stage["额外奖励"], last = stage["突破奖励"];
      const Pieces prize = Split(anyOf(Split(usual, "|")), ":");
      // A count such as "5万" is read as 5 and multiplied by 10,000, which makes 50,000; a plain
      // "3" keeps the unit 1 and stays 3.
      const int least = prize[1], unit = prize[1].find("万") == prize[1].npos ? 1 : 10'000;
      win(*answer.mutable_baseitem(), {prize[0], least * unit});
      constexpr int oneIn = 8, grows = 15;
      if (randomNumber(1, oneIn) == 1) win(*answer.mutable_luckyitem(), anyOf(stacksOf(lucky, ":")));
      growth += grows;
      // Growth starts at 55 and rises by 15, so with a limit of 100 the third prayer would reach
      // it (70, 85, 100). Then it falls to 0, and a surplus is lost rather than carried over.
      if (level >= std::ssize(stages) || growth < stage["最大成长度"]) continue;
      growth = 0;
      ++level;
      // These are the prizes of the stage just completed, as `last` was read before the level
      // rose.
      for (const Stack& won : stacksOf(last, ":")) win(*answer.mutable_levelitem(), won);
    }
    reward(player, all);
    player.reply(answer);
    tell();
  }

 private:
  const Table stages{"prayertree"};
  Player& player;
  int left = 36, growth = 55, level = 1;
};

const Feature tree{[](Player& player) {
  const auto tree = std::make_shared<Tree>(player);
  player.on<draws::QueryWishingTree>([tree](const auto&) { tree->tell(); });
  player.on<draws::Pray>([tree](const auto& request) { tree->pray(request.bten()); });
}};

// --- Golden eggs: the first two tiers are done
class Eggs {
 public:
  explicit Eggs(Player& player) : player(player) {
    constexpr int hammer = 804300, atFirst = 20;
    int& had = player.character.grown["golden eggs"][0];
    // The saved mark is set in the same step that reads it, so the first 20 hammers are given once
    // for each hero, however often this object is made.
    if (!std::exchange(had, 1)) alter(player, [](PracticeCharacter& hero) { give(hero, {hammer, atFirst}); });
    for (const auto& [place, prize] : {std::pair{3, Stack{801006, 1}}, {1, {801013, 1}}}) open(place, prize);
    tell();
  }

  void smash(int tier, int place) {
    const TableRow row = mydb_egg_tbl[tier];
    // Tiers open strictly in order: with two opened, only tier 3 is accepted. Places count from 0.
    // spend() comes last, so a request that fails the other checks costs no hammers.
    if (!row || tier != told.tiers_size() + 1 || place < 0 || place >= row["总蛋数"] ||
        !spend(player, {{row["消耗道具"], row["消耗个数"]}}))
      return tell();
    const Cell prizes = row["展示列"];
    const int item = anyOf(Split(prizes, "|"));
    open(place, {item, item == gold ? 10'000 : 1});
    draws::EggSmashed answer;
    answer.mutable_prize()->set_itemid(item);
    answer.mutable_prize()->set_itemcount(told.tiers(tier - 1).itemnum());
    player.reply(answer);
    tell();
  }

  void claim(int tier) {
    if (tier >= 1 && tier <= told.tiers_size() && told.tiers(tier - 1).item()) {
      reward(player, {{told.tiers(tier - 1).item(), told.tiers(tier - 1).itemnum()}});
      // Choosing one prize gives up those of the other opened tiers, because an item of 0 fails
      // the check above. Claiming the last tier also empties the list, so smashing begins again
      // with tier 1.
      for (draws::Eggs::Tier& other : *told.mutable_tiers()) other.clear_item();
      if (tier == std::ssize(mydb_egg_tbl)) told.clear_tiers();
    }
    tell();
  }

 private:
  void open(int place, const Stack& prize) {
    draws::Eggs::Tier& tier = *told.add_tiers();
    tier.set_index(told.tiers_size());
    tier.set_openindex(place);
    tier.set_item(prize.item);
    tier.set_itemnum(prize.count);
  }
  void tell() const { player.reply(told); }

  Player& player;
  draws::Eggs told;
};

const Feature eggs{[](Player& player) {
  const auto eggs = std::make_shared<Eggs>(player);
  player.on<draws::SmashEgg>([eggs](const auto& request) { eggs->smash(request.tier(), request.place()); });
  player.on<draws::ClaimEgg>([eggs](const auto& request) { eggs->claim(request.tier()); });
}};

// --- What the statistics service tells
constexpr char luckyPlayers[] =
    R"([{"key": 1, "value": "醉卧长安"}, {"key": 2, "value": "沐晚晴"}, {"key": 3, "value": "青丘月"}])";
constexpr char jade[] = R"([
  {"key": -1, "total": 128600},
  {"key": 1, "total": "奖池6800元宝", "value": "[S3]醉卧长安", "count": 3400}, {"key": 2, "value": "[S7]沐晚晴", "count": 3400},
  {"key": 3, "total": "奖池9600元宝", "value": "[S5]青丘月", "count": 4800}])";
// The comma operator runs both registrations while this constant is initialised; the final `true`
// only gives it a value.
const bool told = (answerLocally("GetInfo/AllLuckyRet.php", [](const HttpRequest&) { return luckyPlayers; }),
                   answerLocally("GetInfo/AllJinyuRet.php", [](const HttpRequest&) { return jade; }), true);

}  // namespace
