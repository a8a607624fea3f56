#include "engine/timer.h"
#include "practice/belongings.h"
#include "practice/player.h"
#include "proto/mail.pb.h"

namespace {

struct Draft {
  const char *title, *text;
  std::vector<Stack> attachments;
};
const Draft drafts[] = {
    {"欢迎来到主城",
     "少侠一路辛苦。城中百业俱兴，先四处走走，认认路。\n随信附上一点盘缠，望早日名动江湖。",
     {{701001, 50000}, {702001, 20}}},
    {"仓库管事的来信", "近日城外不太平，出门记得带足丹药。这几瓶是库里富余的，不必客气。", {{702002, 10}, {702011, 10}}},
    {"维护公告", "今夜子时例行维护，约需一个时辰。维护期间无法登录，请提前安排好修炼。", {}},
    {"周年龙榜名次奖励", "恭喜少侠荣登周年龙榜。随信附上贺礼凭证，使用后填好领奖信息，奖品便会寄送到府。", {{804720, 1}}},
};

struct Post {
  explicit Post(Player& player) : player(player) {
    for (const Draft& draft : drafts) {
      mail::Letter& letter = *letters.add_letters();
      letter.set_id(letters.letters_size());
      letter.set_title(draft.title);
      letter.set_text(draft.text);
      letter.set_sent(static_cast<std::int64_t>(systemTime()) - 3600 * letters.letters_size());
      for (const Stack& stack : draft.attachments) {
        mail::Letter::Attachment& attachment = *letter.add_attachments();
        attachment.set_itemid(stack.item);
        attachment.set_count(stack.count);
      }
      const int done = state(letter);
      letter.set_read(done & isRead);
      letter.set_taken(done & isTaken);
      letter.set_deleted(done & isDeleted);
    }
    player.reply(letters);
  }

  void change(std::int64_t id, const std::function<void(mail::Letter&)>& edit) {
    if (id < 1 || id > letters.letters_size()) return;
    mail::Letter& letter = *letters.mutable_letters(static_cast<int>(id) - 1);
    if (letter.deleted()) return;
    edit(letter);
    state(letter) = letter.read() * isRead | letter.taken() * isTaken | letter.deleted() * isDeleted;
    mail::Letters changed;
    *changed.add_letters() = letter;
    player.reply(changed);
  }

  void take(mail::Letter& letter) {
    if (refuse(player, letter.taken() ? Refusal::alreadyHad : Refusal::none)) return;
    std::vector<Stack> stacks;
    for (const auto& attachment : letter.attachments()) stacks.push_back({attachment.itemid(), attachment.count()});
    reward(player, stacks);
    letter.set_taken(true);
  }

  // What the player has done with it, also when he comes back.
  static constexpr int isRead = 1, isTaken = 2, isDeleted = 4;
  int& state(const mail::Letter& letter) { return player.character.grown["letters"][static_cast<int>(letter.id())]; }

  Player& player;
  mail::Letters letters;
};

const Feature post{[](Player& player) {
  const auto post = std::make_shared<Post>(player);
  player.on<mail::Read>([=](const mail::Read& request) {
    post->change(request.id(), [](mail::Letter& letter) { letter.set_read(true); });
  });
  player.on<mail::Take>([=](const mail::Take& request) {
    post->change(request.id(), [&](mail::Letter& letter) { post->take(letter); });
  });
  player.on<mail::Delete>([=](const mail::Delete& request) {
    post->change(request.id(), [](mail::Letter& letter) { letter.set_deleted(true); });
  });
}};

}  // namespace
