#include "practice/mail.h"

#include "engine/timer.h"
#include "practice/belongings.h"
#include "practice/money.h"
#include "practice/player.h"
#include "practice/reward_lists.h"
#include "proto/mail.pb.h"
#include "state/god_weapons.h"
#include "state/king_sign.h"
#include "state/known_items.h"

namespace {

struct Draft {
  const char *title, *text;
  std::vector<Stack> attachments;
  bool forVeterans = false;
};
const Draft drafts[] = {
    {"欢迎来到主城",
     "少侠一路辛苦。城中百业俱兴，先四处走走，认认路。\n随信附上一点盘缠，望早日名动江湖。",
     {{gold, 50000}, {items::smallPotion, 20}}},
    {"仓库管事的来信",
     "近日城外不太平，出门记得带足丹药。这几瓶是库里富余的，不必客气。",
     {{items::largePotion, 10}, {items::clearMindPotion, 10}}},
    {"城主府告示", "每日零时，副本与各项活动的次数会重新计算，请少侠安排好当日的修炼。", {}},
    {"周年龙榜名次奖励", "恭喜少侠荣登周年龙榜。随信附上贺礼凭证，使用后填好领奖信息，奖品便会寄送到府。", {{804720, 1}}, true},
};

// What the player has done with each letter, as bits. It is saved with the character.
constexpr int isRead = 1, isTaken = 2, isDeleted = 4;
std::map<int, int>& statesOf(Player& player) { return player.character.grown["letters"]; }
// Letters that return dragon steel: how much, by the second in which they were sent.
std::map<int, int>& steelFor(Player& player) { return player.character.grown["steel letters"]; }
// Letters with rewards of the luxury sign-in: day * tiers + tier, by the second in which they were sent.
constexpr int tiers = 4;
std::map<int, int>& signsOf(Player& player) { return player.character.grown["sign letters"]; }
std::vector<Stack> rewardsFor(int sign) { return stacksOf(mydb_wangzheqiandao_tbl[sign / tiers][signReward(sign % tiers)]); }

mail::Letter written(Player& player, int id, int sent, const Draft& draft) {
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
  const int arrival = statesOf(player).try_emplace(0, static_cast<int>(systemTime())).first->second;
  int id = 0;
  for (const Draft& draft : drafts) {
    ++id;
    if (draft.forVeterans && !player.character.veteran) continue;
    *letters.add_letters() = written(player, id, arrival - 3600 * id, draft);
  }
  for (const auto& [sent, count] : steelFor(player))
    *letters.add_letters() = written(
        player, sent, sent, {"龙纹钢返还", "合成所用的土豪金武器已化作新器，其中的龙纹钢随信奉还。", {{dragonSteel, count}}});
  for (const auto& [sent, sign] : signsOf(player))
    *letters.add_letters() = written(player, sent, sent, {"豪华签到奖励", "签到的奖励随信附上，请少侠查收。", rewardsFor(sign)});
  return letters;
}

void deliver(Player& player, std::map<int, int>& kind, int content) {
  int sent = static_cast<int>(systemTime());  // also its id
  while (steelFor(player).contains(sent) || signsOf(player).contains(sent)) ++sent;
  kind[sent] = content;
  const mail::Letters all = lettersFor(player);
  mail::Letters latest;
  for (const mail::Letter& letter : all.letters())
    if (letter.id() == sent) *latest.add_letters() = letter;
  player.reply(latest);
}

void change(Player& player, std::int64_t id, const std::function<void(mail::Letter&)>& edit) {
  mail::Letters letters = lettersFor(player);
  for (mail::Letter& letter : *letters.mutable_letters()) {
    if (letter.id() != id || letter.deleted()) continue;
    edit(letter);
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

void sendSteelBack(Player& player, int count) { deliver(player, steelFor(player), count); }
void sendSignReward(Player& player, int day, int tier) { deliver(player, signsOf(player), day * tiers + tier); }
