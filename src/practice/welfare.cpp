/*
 * Hands a player the gifts earned by logging in, levelling and paying, and refuses those already
 * had. One Giver per player is shared by the handlers registered at the end; its record is a map
 * of ints in the character, with daily claims kept apart. Payments and new days change the record,
 * claims test and mark it, and then tellAll sends the client the whole state again. Telling and
 * claiming walk the same reward rows in the same order, since a row's place is its key in the
 * record.
 */
#include "state/welfare.h"

#include <algorithm>

#include "base/globals.h"
#include "base/server_clock.h"
#include "practice/accounts.h"
#include "practice/growing.h"
#include "practice/hang_up.h"
#include "practice/levels.h"
#include "practice/mail.h"
#include "practice/money.h"
#include "practice/player.h"
#include "practice/recharges.h"
#include "practice/reward_lists.h"
#include "proto/activities.pb.h"
#include "proto/codes.pb.h"
#include "proto/dungeons.pb.h"
#include "state/known_items.h"

namespace {

using enum welfareType;

class Giver {
 public:
  explicit Giver(Player& player) : player(player), kept(player.character.grown["welfare"]) {}

  void beginDay() {
    constexpr int daysBefore = 2;
    // The count rises once a day, however often this runs. If fromBefore yields 2, an empty count
    // becomes max(0, 2) + 1 = 3 on the first day and 4 on the next.
    if (isFirstCallToday(player.character, "welfare"))
      kept[daysThere] = std::max(kept[daysThere], fromBefore(player.character, daysBefore)) + 1;
    // Only an empty state moves to `waits`, so a gift already had isn't offered a second time.
    if (!kept[firstGift] && badgesEver(player.character)) kept[firstGift] = static_cast<int>(FirstGift::waits);
    tellAll();
  }

  Refusal claimFirst() {
    if (kept[firstGift] != static_cast<int>(FirstGift::waits))
      return kept[firstGift] ? Refusal::alreadyHad : Refusal::notPossible;
    kept[firstGift] = static_cast<int>(FirstGift::had);
    reward(player, stacksOf(mydb_shouchong_tbl[1]["道具ID|数量"]));
    tellAll();
    return Refusal::none;
  }

  Refusal claimRebate() {
    // The mark is written to this character alone, but hadRebate looks through all characters of
    // the account.
    if (hadRebate()) return Refusal::alreadyHad;
    kept[rebated] = 1;
    const std::int64_t recharged = betaRecharge(playedAccount());
    reward(player, {{ingots, rebateFor(recharged)}});
    raiseVip(player, recharged);
    tellAll();
    return Refusal::none;
  }

  Refusal claim(welfareType kind, int index) {
    if (kind == offlineHangUp) {
      claimHangUp(player);
      return Refusal::none;
    }
    // Stands unless a row is given, so a reward already had is refused with notPossible too. The
    // loop doesn't stop at a match: rows that share a claim number are given together.
    Refusal refusal = Refusal::notPossible;
    int place = 0;
    for (const TableRow& entry : rewards(kind)) {
      int& had = timesHad(kind, place++);
      if (claimNumber(entry) != index || had || !isReached(kind, entry)) continue;
      had = 1;
      refusal = Refusal::none;
      reward(player, stacksOf(rewardsFor(player.character.job, entry)));
    }
    tellAll();
    return refusal;
  }

  Refusal buyFund() {
    if (kept[fund]) return Refusal::alreadyHad;
    // The fund is marked only once the price is paid, so a refused charge leaves it unbought. The
    // mark then opens the levelFund rows in isReached.
    if (const Refusal refusal = charge(player, {{ingots, globalValue(Global::levelFundPrice)}}); refusal != Refusal::none)
      return refusal;
    kept[fund] = 1;
    tellAll();
    return Refusal::none;
  }

  Refusal claimWeek(int row) {
    if (!kept[fortuneSince]) return Refusal::notPossible;
    // Marks the week and reads the former mark in one step: 0 lets the claim go on, 1 refuses it.
    if (std::exchange(kept[weeks + row], 1)) return Refusal::alreadyHad;
    reward(player, stacksOf(mydb_caiyun_tbl[row]["奖励"]));
    tellAll();
    return Refusal::none;
  }

  Refusal claimCard(int kind) {
    // Every kind but the monthly one counts as the lifetime card, so from here on `card.kind` is
    // used instead of the requested number.
    const RechargeCard& card = kind == monthlyCard.kind ? monthlyCard : lifetimeCard;
    const bool held = card.kind == monthlyCard.kind ? cardDaysLeft() > 0 : kept[ownsCard] > 0;
    if (!held) return Refusal::notPossible;
    if (std::exchange(doneToday(player.character, "cards")[card.kind], 1)) return Refusal::doneToday;
    reward(player, {{ingots, card.yuan * 2}});
    tellAll();
    return Refusal::none;
  }

  Refusal redeem(const std::string& code) {
    // A wrong code is answered with a message of its own, so the call itself reports no refusal.
    if (code != welcomeCode) {
      player.reply(codes::CodeRefused());
      return Refusal::none;
    }
    if (std::exchange(player.character.grown["welcome code"][0], 1)) return Refusal::alreadyHad;
    reward(player, {{items::goldenChest, 1}, {ingots, 188}});
    return Refusal::none;
  }

  void paid(const Payment& payment) {
    // A renewal adds to what is left: with 5 days to go, the card ends 35 days from today. An
    // expired card has 0 days left and so gets 30.
    if (payment.payId == monthlyCard.payId) kept[cardEnds] = today() + cardDaysLeft() + 30;
    if (payment.payId == lifetimeCard.payId) kept[ownsCard] = 1;
    constexpr int fortuneKind = 10;
    if (payment.kind == fortuneKind) kept[fortuneSince] = static_cast<int>(server.time());
    if (!kept[firstGift] && countedFor(payment)) kept[firstGift] = static_cast<int>(FirstGift::waits);
    tellAll();
  }

  void tellAll() const {
    activities::Welfare told;
    for (const welfareType kind : {login, dailyRecharge, levelGifts, levelFund}) {
      activities::Welfare::Record& record = *told.add_records();
      record.set_kind(static_cast<int>(kind));
      std::uint32_t can = 0, had = 0;
      int place = 0;
      for (const TableRow& reward : rewards(kind)) {
        if (place == 32) break;  // the masks hold no more
        // Bit n stands for row n. With rows 0 to 2 reached and row 0 had, `can` is 0b111 and `had`
        // 0b001, so the client is told 0b110 as claimable.
        can |= std::uint32_t(isReached(kind, reward)) << place;
        had |= std::uint32_t(timesHad(kind, place) > 0) << place;
        ++place;
      }
      record.set_dwvalue1(can & ~had);
      record.set_dwvalue2(had);
      record.set_value(kind == dailyRecharge ? rechargedToday(player.character) : kind == levelFund ? kept[fund] : 0);
    }
    player.reply(told);
    activities::FirstRecharge first;
    first.set_state(kept[firstGift]);
    player.reply(first);
    activities::BetaRebate rebate;
    rebate.set_had(hadRebate());
    player.reply(rebate);
    activities::Fortune fortune;
    fortune.set_starttick(asMoment(kept[fortuneSince]));
    for (const TableRow week : mydb_caiyun_tbl)
      if (kept[weeks + int(week.key())]) fortune.add_gotprizeindex(week.key());
    player.reply(fortune);
    logic::HeroRecord hero;
    hero.set_monthcardleftdays(cardDaysLeft());
    hero.set_gotevercard(kept[ownsCard]);
    // One bit for each card claimed today, at the place of its kind. This works because claimCard
    // stores nothing but 1 in the daily record.
    int paid = 0;
    for (const RechargeCard& card : {monthlyCard, lifetimeCard})
      paid |= doneToday(player.character, "cards")[card.kind] << card.kind;
    hero.set_daycardvalue(paid);
    player.alters(hero);
  }

 private:
  // Keys of `kept`. Others count how often each reward has been claimed.
  enum Key { firstGift = -1, fund = -3, ownsCard = -5, fortuneSince = -7, rebated = -8, cardEnds = -9, daysThere = -10 };
  // Daily rewards lie in today's record under their place alone, others in `kept`: place 4 of kind
  // 3 is 304. That leaves each kind room for 100 rows.
  int& timesHad(welfareType kind, int place) const {
    return kind == dailyRecharge ? doneToday(player.character, "recharge rewards")[place]
                                 : kept[static_cast<int>(kind) * 100 + place];
  }
  // An account has the rebate once, with whichever of its characters.
  static bool hadRebate() {
    return std::ranges::any_of(practiceAccounts()[playedAccount()].characters,
                               [](const auto& own) { return levelAt(levelsIn(own.second, "welfare"), rebated) > 0; });
  }
  int cardDaysLeft() const { return std::max(0, kept[cardEnds] - today()); }
  // Row 3 of the weeks is kept under 10,003, apart from the negative keys and, while kinds stay
  // below 100, from those of timesHad.
  static constexpr int weeks = 10'000;

  bool isReached(welfareType kind, const TableRow& reward) const {
    if (kind == dailyRecharge) return reward["需求元宝"] <= rechargedToday(player.character);
    // A bought fund falls through to the level test at the end, which it shares with the level
    // gifts.
    if (kind == levelFund && !kept[fund]) return false;
    if (kind == login) return reward["时间|Timestamp"] <= kept[daysThere];
    return reward["人物等级|needlevel"] <= player.character.level;
  }
  static std::vector<TableRow> rewards(welfareType kind) {
    return kind == dailyRecharge ? todaysRecharges() : welfareRewards(kind);
  }

  Player& player;
  std::map<int, int>& kept;
};

const Feature welfare{[](Player& player) {
  const auto giver = std::make_shared<Giver>(player);
  eachDay(player, [giver] { giver->beginDay(); });
  player.on<activities::FirstRechargeClaim>([=](const auto&) { return giver->claimFirst(); });
  player.on<logic::BetaRebateClaim>([=](const auto&) { return giver->claimRebate(); });
  player.on<activities::WelfareClaim>(
      [=](const auto& request) { return giver->claim(static_cast<welfareType>(request.kind()), request.index()); });
  player.on<activities::BuyFund>([=](const auto&) { return giver->buyFund(); });
  player.on<activities::FortuneClaim>([=](const auto& request) { return giver->claimWeek(request.index()); });
  player.on<dungeons::CardClaim>([=](const auto& request) { return giver->claimCard(request.kind()); });
  player.on<codes::stCheckActiveCodeRequest>([=](const auto& request) { return giver->redeem(request.m_uccode()); });
  player.listen(player.pays, [=](const Payment& payment) { giver->paid(payment); });
  eachLevel(player, [=] { giver->tellAll(); });
}};

}  // namespace
