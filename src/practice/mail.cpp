/*
 * Builds a player's letters from saved numbers instead of saved texts. The standing letters come
 * from a fixed list, while a letter that a feature sends is one number kept with the hero, from
 * which a function of its kind writes title, text and attachments whenever they are needed. The
 * send functions at the end pack their arguments into that number and pass it to deliver(), which
 * saves it and shows the new letter. Requests to read, take or delete go through change(), which
 * rebuilds the letters, edits one and saves its marks under its id.
 */
#include "practice/mail.h"

#include <algorithm>
#include <cstdlib>

#include "engine/timer.h"
#include "practice/abyss.h"
#include "practice/belongings.h"
#include "practice/money.h"
#include "practice/player.h"
#include "practice/reward_lists.h"
#include "proto/mail.pb.h"
#include "state/activities.h"
#include "state/animal_chess.h"
#include "state/contests.h"
#include "state/day_packs.h"
#include "state/god_weapons.h"
#include "state/king_sign.h"
#include "state/known_items.h"
#include "state/treasure_lottery.h"

namespace {

struct Draft {
  std::string title, text;
  std::vector<Stack> attachments;
  bool forVeterans = false;
};
// A letter's id is its place in this list, from 1, and what the player did with it is saved under
// that id. New letters belong at the end: one put in between would take over the marks of the
// next.
const Draft drafts[] = {
    {"欢迎来到主城",
     "少侠一路辛苦。城中百业俱兴，先四处走走，认认路。\n随信附上一点盘缠，望早日名动江湖。\n另有一份见面礼，凭兑换码" +
         std::string(welcomeCode) + "到“福利”中领取。",
     {{gold, 50000}, {items::smallPotion, 20}}},
    {"仓库管事的来信",
     "近日城外不太平，出门记得带足丹药。这几瓶是库里富余的，不必客气。",
     {{items::largePotion, 10}, {items::clearMindPotion, 10}}},
    {"城主府告示", "每日零时，副本与各项活动的次数会重新计算，请少侠安排好当日的修炼。", {}},
    {"周年龙榜名次奖励", "恭喜少侠荣登周年龙榜。随信附上贺礼凭证，使用后填好领奖信息，奖品便会寄送到府。", {{804720, 1}}, true},
};

// Letters that features send. Each is written from a number, which says what it brings.
Draft steelComesBack(int count) {
  return {"龙纹钢返还", "合成所用的土豪金武器已化作新器，其中的龙纹钢随信奉还。", {{dragonSteel, count}}};
}

constexpr int signTiers = 4;
// sign is day * 4 + tier, so tier has to be from 0 to 3. Day 3 and tier 2 make 14; 14 / 4 gives
// back 3 and 14 % 4 gives 2.
Draft signInIsRewarded(int sign) {
  const Cell rewards = mydb_wangzheqiandao_tbl[sign / signTiers][signReward(std::abs(sign % signTiers))];
  return {"豪华签到奖励", "签到的奖励随信附上，请少侠查收。", stacksOf(rewards)};
}

Draft rankingEnds(int entry) {
  const TableRow places = mydb_huodongzi_tbl[entry];
  return {mydb_huodongzhu_tbl[int(places["主条目|mainId"])]["活动名称"] + "名次奖励",
          "活动已经结束，恭喜少侠榜上有名！名次奖励随信附上，请少侠查收。", stacksOf(places["奖励物品|awardItem"], ":")};
}

constexpr int withSpecialPrizes = 1;  // added to twice the entry
// Entry 7 with the special prizes arrives as 15: 15 / 2 gives back 7, and the remainder 1 adds the
// second list of prizes.
Draft miningIsRewarded(int content) {
  const TableRow places = mydb_huodongzi_tbl[content / 2];
  std::vector<Stack> prizes = stacksOf(places["文字1|text1"], ":");
  if (content % 2 == withSpecialPrizes)
    for (const Stack& prize : stacksOf(places["文字2|text2"], ":")) prizes.push_back(prize);
  return {"灵石矿洞名次奖励", "少侠昨日采得灵石无数，榜上有名！奖励随信附上，请少侠查收。", prizes};
}

Draft chessEnds(int places) {
  return {"斗兽暗棋名次奖励", "棋局已终，恭喜少侠榜上有名！名次奖励随信附上，请少侠查收。",
          stacksOf(mydb_anqipaiming_tbl[places]["奖励"], ":")};
}

Draft seasonMatchIsWon(int row) {
  const TableRow match = mydb_wushentan_tbl[row];
  return {match["活动名称"] + "奖励", "恭喜少侠的队伍今晚得胜！奖励随信附上，请少侠查收。", stacksOf(match["活动奖励展示"], ":")};
}

Draft firstBoutIsOver(int tier) {
  return {"首战奖励", "少侠今日的首战已毕，奖励随信附上，请少侠查收。", stacksOf(mydb_kuafujingji_tbl[tier]["获胜奖励"])};
}

Draft treasureIsWon(int treasure) {
  const TableRow won = mydb_wontreasure_tbl[treasure];
  return {"全民夺宝中奖", "恭喜少侠夺得宝物！奖品随信附上，请少侠查收。", {{won["夺宝物品ID"], won["夺宝物品数量"]}}};
}

Draft drawIsWon(int entry) {
  const TableRow draw = mydb_huodongzi_tbl[entry];
  return {mydb_huodongzhu_tbl[int(draw["主条目|mainId"])]["活动名称"] + "中奖", "恭喜少侠中奖！奖品随信附上，请少侠查收。",
          stacksOf(draw["文字1|text1"], ":")};
}

Draft poolIsShared(int share) {
  return {"金玉满堂中奖", "恭喜少侠成为本期的幸运侠士！奖池中的元宝随信附上，请少侠查收。", {{ingots, share}}};
}

constexpr int abyssRewards = 6;  // of a floor: two for each class
Draft abyssIsCleared(int content) {
  // Floor 5, job 2 and in time arrive as 5 * 6 + 2 * 2 + 1 = 35. Dividing by 6 gives back floor 5
  // and leaves 5, of which 5 % 2 = 1 means in time and 5 / 2 = 2 is the job.
  const int kind = content % abyssRewards;
  return {"无尽深渊奖励", "少侠的背包已满，通关奖励随信附上，请少侠查收。",
          abyssReward(content / abyssRewards, kind % 2, kind / 2)};
}

Draft packWaits(int pack) {
  return {"限时礼包", "少侠购买的礼包尚未领取，现随信附上，请少侠查收。", stacksOf(mydb_xianshizhigou_tbl[pack]["每日宝藏奖励"])};
}

// The numbers are saved under `kept`, by the second in which the letter was sent.
struct Kind {
  // Names the map in the saved hero, so renaming it would lose the letters already sent.
  const char* kept;
  // Runs again each time the letters are built, so a changed table or text also changes letters
  // sent earlier.
  Draft (*draft)(int content);
};
constexpr Kind steel{"steel letters", steelComesBack}, signs{"sign letters", signInIsRewarded},
    rankings{"ranking letters", rankingEnds}, mining{"mine letters", miningIsRewarded}, chess{"chess letters", chessEnds},
    season{"season letters", seasonMatchIsWon}, firstBouts{"first bout letters", firstBoutIsOver},
    treasures{"treasure letters", treasureIsWon}, draws{"draw letters", drawIsWon}, pools{"pool letters", poolIsShared},
    abyss{"abyss letters", abyssIsCleared}, dayPacks{"day pack letters", packWaits};
// A kind has to be listed here for its letters to be shown again later, and for deliver() to avoid
// their ids.
constexpr const Kind* kinds[] = {&steel,      &signs,     &rankings, &mining, &chess, &season,
                                 &firstBouts, &treasures, &draws,    &pools,  &abyss, &dayPacks};

// What the player has done with each letter, as bits. It is saved with the character.
constexpr int isRead = 1, isTaken = 2, isDeleted = 4;
std::map<int, int>& statesOf(Player& player) { return player.character.grown["letters"]; }

mail::Letter written(Player& player, std::uint32_t id, std::uint32_t sent, const Draft& draft) {
  mail::Letter letter;
  letter.set_id(id);
  letter.set_title(draft.title);
  letter.set_text(draft.text);
  letter.set_sent(sent);
  for (const Stack& stack : draft.attachments) {
    mail::Letter::Attachment& attachment = *letter.add_attachments();
    attachment.set_itemid(stack.item);
    attachment.set_count(stack.count);
  }
  const int done = statesOf(player)[id];
  letter.set_read(done & isRead);
  letter.set_taken(done & isTaken);
  letter.set_deleted(done & isDeleted);
  return letter;
}

mail::Letters lettersFor(Player& player) {
  mail::Letters letters;
  // Key 0 is no letter's id and keeps the time when the letters were first built; try_emplace
  // leaves a saved time alone. The standing letters are dated back from it, by one hour times
  // their id.
  const std::uint32_t arrival = statesOf(player).try_emplace(0, static_cast<std::uint32_t>(systemTime())).first->second;
  int id = 0;
  for (const Draft& draft : drafts) {
    // Counted before the check for veterans, so that leaving out a letter doesn't shift the ids
    // after it.
    ++id;
    if (draft.forVeterans && !player.character.veteran) continue;
    *letters.add_letters() = written(player, id, arrival - 3600 * id, draft);
  }
  for (const Kind* kind : kinds)
    for (const auto& [sent, content] : player.character.grown[kind->kept])
      *letters.add_letters() = written(player, sent, sent, kind->draft(content));
  return letters;
}

void deliver(Player& player, const Kind& kind, int content) {
  auto sent = static_cast<std::uint32_t>(systemTime());  // also its id
  // Ids must differ across all kinds, since their marks share one map. If second 1000 is taken,
  // the next letter gets 1001.
  while (std::ranges::any_of(kinds, [&](const Kind* other) { return player.character.grown[other->kept].contains(sent); }))
    ++sent;
  player.character.grown[kind.kept][sent] = content;
  mail::Letters latest;
  *latest.add_letters() = written(player, sent, sent, kind.draft(content));
  player.reply(latest);
  saveAccountsSoon();
}

void change(Player& player, std::int64_t id, const std::function<void(mail::Letter&)>& edit) {
  mail::Letters letters = lettersFor(player);
  for (mail::Letter& letter : *letters.mutable_letters()) {
    // A deleted letter can't be changed any more, so its attachments can't be taken either.
    if (letter.id() != id || letter.deleted()) continue;
    edit(letter);
    // The marks become one number: read and taken make 1 + 2 = 3. When take() is refused, the same
    // marks are written and the letter goes back unchanged.
    statesOf(player)[static_cast<int>(id)] = letter.read() * isRead | letter.taken() * isTaken | letter.deleted() * isDeleted;
    mail::Letters changed;
    *changed.add_letters() = letter;
    player.reply(changed);
  }
}

// Takes the attachments, if the bag has room for them.
void take(Player& player, mail::Letter& letter) {
  const auto unpack = [&letter](PracticeCharacter& character) {
    for (const auto& attachment : letter.attachments()) give(character, {attachment.itemid(), attachment.count()});
    return Refusal::none;
  };
  // A letter already taken never reaches trade(), so it can't pay out twice. After a refusal it
  // stays untaken, and the player can try again.
  if (refuse(player, letter.taken() ? Refusal::alreadyHad : trade(player, unpack))) return;
  letter.set_taken(true);
}

const Feature post{[](Player& player) {
  player.reply(lettersFor(player));
  player.on<mail::Read>([&player](const mail::Read& request) {
    change(player, request.id(), [](mail::Letter& letter) { letter.set_read(true); });
  });
  player.on<mail::Take>([&player](const mail::Take& request) {
    change(player, request.id(), [&player](mail::Letter& letter) { take(player, letter); });
  });
  player.on<mail::Delete>([&player](const mail::Delete& request) {
    change(player, request.id(), [](mail::Letter& letter) { letter.set_deleted(true); });
  });
}};

}  // namespace

void sendSteelBack(Player& player, int count) { deliver(player, steel, count); }
void sendSignReward(Player& player, int day, int tier) { deliver(player, signs, day * signTiers + tier); }
void sendRankingPrize(Player& player, int entry) { deliver(player, rankings, entry); }
void sendMinePrizes(Player& player, int entry, bool withSpecial) {
  deliver(player, mining, 2 * entry + (withSpecial ? withSpecialPrizes : 0));
}
void sendChessPrize(Player& player, int places) { deliver(player, chess, places); }
void sendSeasonPrize(Player& player) { deliver(player, season, 1); }
void sendFirstBoutPrize(Player& player, int tier) { deliver(player, firstBouts, tier); }
void sendTreasure(Player& player, int treasure) { deliver(player, treasures, treasure); }
void sendDrawPrize(Player& player, int entry) { deliver(player, draws, entry); }
void sendPoolShare(Player& player, int ingots) { deliver(player, pools, ingots); }
void sendAbyssReward(Player& player, int floor, bool inTime) {
  deliver(player, abyss, floor * abyssRewards + player.character.job * 2 + inTime);
}
void sendDayPack(Player& player, int pack) { deliver(player, dayPacks, pack); }
// Deleting a letter only sets its mark, so treasures whose letters were deleted are still in this
// map.
const std::map<int, int>& treasuresSent(PracticeCharacter& character) { return character.grown[treasures.kept]; }
