// The other players of the practice world talk now and then, and answer when the player speaks to them.
#include "state/chat.h"

#include "base/text.h"
#include "practice/guild.h"
#include "practice/kept.h"
#include "practice/people.h"
#include "practice/player.h"
#include "practice/relations.h"
#include "proto/equipment.pb.h"
#include "proto/logic.pb.h"
#include "state/chat_text.h"
#include "state/known_items.h"
#include "state/known_maps.h"

namespace {

using namespace chatTypes;

struct Remark {
  // An index into `people`.
  int person, channel;  // `person` is `nobody` for the system
  const char* words;
};
constexpr int nobody = -1;
// Heard in this order. Each hero's progress is kept as a mere count, so moving or inserting
// remarks shifts what a returning hero hears next.
constexpr Remark remarks[] = {
    {3, world, "主城有人一起打黑风寨吗？来个道士/:02"},
    {4, guild, "行会BOSS喂得差不多了，今晚一起打/:11"},
    {5, world, "刚到手的{物品}，有人要吗？带价密我"},
    {nobody, pubSys, "沐晚晴在幽冥洞击败了【九幽骨龙】，获得稀世珍宝！"},
    {1, nearby, "这边的花开得真好看/:16"},
    {7, world, "新人求带，我很听话的/:05"},
    {3, world, "练级的来{地点}，人多经验多"},
    {2, screen, "今天也要开开心心/:01"},
    {8, world, "升星又失败了/:09 心疼我的石头"},
    {6, horn, "问剑山庄招收活跃玩家，福利多多！"},
    {1, team, "我补好药了，随时可以出发"},
    {9, whispered, "大侠，改天一起去练级呀/:06"},
    {1, guild, "记得去领每日俸禄，别忘了"},
    {4, world, "落雁坡的响马又多起来了，走镖的小心些"},
    {nobody, pubSys, "独孤问天将【破军神刀】强化到了+20，锋芒毕露！"},
    {8, nearby, "挂机去了，有事喊我/:03"},
    {0, world, "想上榜的先把全身强化凑齐，别光顾着武器"},
    {5, guild, "仓库里放了几件用不上的装备，自己拿"},
    {9, screen, "终于学会新技能了/:01"},
    {6, world, "谁知道戴斗笠的那个人是谁？城里都在传"},
    {2, nearby, "说书人又开场了，走，听听去"},
    {7, world, "第一次进副本，手心都出汗了/:09"},
    {1, horn, "听雪楼缺道士，来就有红包！"},
    {3, world, "法师别站太近，火墙铺好再退两步"},
    {4, team, "我在前面顶着，你们放心打"},
    {nobody, pubSys, "一剑霜寒开启龙纹宝箱，获得稀世珍宝！"},
    {9, world, "药又喝光了，白芷姐姐该认得我了/:05"},
    {0, nearby, "雕像擦得真干净/:11"},
    {5, screen, "明天还来！"},
    {6, world, "环任务一口气做完，腿都跑细了/:16"},
    {2, guild, "新来的兄弟报个名字，我带你们刷材料"},
    {8, world, "存了半天金币，一强化全没了/:09"},
};
constexpr int saidBefore = 6;   // these remarks are already there when the player first comes
constexpr double between = 14;  // seconds

struct Answer {
  const char *to, *words;
};
// The first entry whose key occurs in the player's words wins, so special keys stand before
// general ones. Entries with an empty key must stay last, and answerTo counts on there being four.
constexpr Answer answers[] = {
    {"组队", "好啊，组我/:01"},
    {"行会", "我们行会还有位置，来吗？"},
    {"你好", "你好呀/:01"},
    {"谢", "不客气/:13"},
    {"？", "这个我也不太清楚，问问别人？"},
    {"?", "这个我也不太清楚，问问别人？"},
    {"", "哈哈，说得对/:02"},
    {"", "嗯嗯"},
    {"", "我先去打个BOSS，回头聊/:20"},
    {"", "真的吗？/:06"},
};

// Turns placeholders and emote codes into the client's links. The speaker becomes the owner of a
// linked item.
std::string withLinks(std::string text, std::int64_t speaker) {
  // Both ids are the base id, because the answer to ViewItem takes the id in a link for a row of
  // the item table.
  text = StringReplace(text, "{物品}",
                       format4Item({.i64ItemID = items::armyBreakerSabre, .dwBaseID = items::armyBreakerSabre}, speaker));
  text = StringReplace(text, "{地点}", format4Loc(maps::trainingField, {17, 14}));
  // Codes have two digits: emote 5 is sought as "/:05", emote 16 as "/:16".
  for (int emote = 0; emote <= emtCnt; ++emote)
    text = StringReplace(text, (emote < 10 ? "/:0" : "/:") + std::to_string(emote), formatEmt(emote));
  return text;
}

struct Said {
  int remarks = 0;  // how many the player has heard; they don't begin anew when the player comes back
};

// Holds the talk of one player: the round of remarks, which goes on by the clock, and the answers
// that wait for their time.
class Talk {
 public:
  // A newcomer hears the first six remarks at once. For a returning hero the remembered count is
  // already that high, and the next remark comes after the usual pause.
  explicit Talk(Player& player)
      : player(player), nextRemark(runTime() + between), said(remembered<Said>(player.character.id).remarks) {
    while (said < saidBefore) remark();
  }

  void hear(const logic::stCretChat& request) {
    constexpr double tooFast = 1;
    // The time is noted even for a refused message, so whoever keeps sending without a pause of
    // one second stays refused. The -1 at the start lets a first message at run time 0 pass.
    if (runTime() - std::exchange(lastHeard, runTime()) < tooFast) return say({nobody, pmSys, "你说得太快了，请稍后再试"});
    if (request.btchattype() == team && !player.hero.dwgroupid()) return say({nobody, pmSys, "您还没有加入队伍"});
    if (request.btchattype() == guild && !guildOf(player).id) return say({nobody, pmSys, "您还没有加入行会"});
    logic::ChatMessage echo;
    echo.set_btchattype(request.btchattype());
    echo.set_szname(utf2asc(player.character.name));
    echo.set_dwsrconlyid(player.character.id);
    echo.set_nlev(player.character.level);
    echo.set_btviplv(player.character.vip);
    echo.set_szchatmsg(request.szchatmsg());
    // The player's own words come back before the listener is sought, so they appear even when
    // nobody can answer.
    player.reply(echo);

    const bool isWhisper = request.btchattype() == whispered;
    const Person* const listener =
        isWhisper ? findPerson(asc2utf(request.sztargetname())) : someoneWhoHears(request.btchattype());
    // A whisper needs the very person it names. In other channels a missing listener just means
    // silence.
    if (isWhisper && (!listener || isAway(*listener))) return say({nobody, pmSys, "对方不在线"});
    if (!listener) return;
    if (isWhisper) player.whispers(idOf(*listener));
    // The answer is chosen now but said two seconds later, by goOn.
    due.push_back({runTime() + 2, listener, request.btchattype(), answerTo(asc2utf(request.szchatmsg()))});
  }

  void goOn() {
    if (runTime() >= nextRemark) {
      remark();
      nextRemark = runTime() + between;
    }
    // Every answer waits equally long, so `due` is in order of time and looking at the front is
    // enough. One answer at most is said per call.
    if (due.empty() || runTime() < due.front().at) return;
    say(due.front().speaker, due.front().channel, due.front().words);
    due.erase(due.begin());
  }

 private:
  // After the last remark the first one follows again, but a whisper comes only once.
  void remark() {
    // Must be found before `said` goes up. The whisper stands at index 11: it is said when `said`
    // is 11, but skipped at 43, which is 11 again after 32 remarks.
    const bool isNew = said < std::ssize(remarks);
    const Remark& next = remarks[said++ % std::ssize(remarks)];
    if (next.channel == whispered && !isNew) return;
    // A remark whose speaker is absent is dropped, not postponed, and still counts as heard.
    if (next.person == nobody || hears(people[next.person], next.channel)) say(next);
  }
  // Tells whether the person can take part in the channel, both to speak and to listen.
  bool hears(const Person& person, int channel) const {
    return channel == team     ? isTeammate(player, person.name)
           : channel == guild  ? isGuildmate(player, person.name) && !isAway(person)
           : channel == nearby ? bystander(player, person.name).role != 0
                               : !isAway(person);
  }
  const Person* someoneWhoHears(int channel) const {
    // Starts behind the person at index `answered` and goes round once, so the listener changes as
    // general answers are used up.
    for (std::size_t i = 0; i < std::size(people); ++i)
      if (const Person& person = people[(1 + answered + i) % std::size(people)]; hears(person, channel)) return &person;
    if (channel == guild)
      for (const PracticeGuild::Member& member : guildOf(player).members)
        if (const Person* const person = findPerson(member.id); person && !isAway(*person)) return person;
    return nullptr;
  }

  // Special answers go by the words; otherwise the general ones take turns.
  const char* answerTo(const std::string& words) {
    for (const Answer& answer : answers)
      if (*answer.to && words.find(answer.to) != words.npos) return answer.words;
    constexpr int general = 4;  // the last answers fit any question
    // Counts back from the end: with `answered` at 0 the index is -4, the first general answer, at
    // 3 it is -1, the last, and at 4 it begins again.
    return std::end(answers)[answered++ % general - general].words;
  }

  void say(const Remark& remark) {
    say(remark.person == nobody ? nullptr : &people[remark.person], remark.channel, remark.words);
  }
  void say(const Person* speaker, int channel, const char* words) {
    logic::ChatMessage told;
    told.set_btchattype(channel);
    told.set_szchatmsg(utf2asc(withLinks(words, speaker ? idOf(*speaker) : 0)));
    if (speaker) {
      told.set_szname(utf2asc(speaker->name));
      told.set_dwsrconlyid(idOf(*speaker));
      told.set_nlev(speaker->level);
      // The VIP level is made up from the level: 60 gives 5, 59 gives 4.
      told.set_btviplv(speaker->level / 12);
    }
    player.reply(told);
  }

  Player& player;
  struct Reply {
    double at;
    const Person* speaker;
    int channel;
    // Points to a literal of the tables above, so it stays valid while the answer waits.
    const char* words;
  };
  std::vector<Reply> due;
  double nextRemark, lastHeard = -1;
  // Refers to the remembered record, so counting here is all that's needed to keep it.
  int& said;
  int answered = 0;
};

const Feature talk{[](Player& player) {
  const auto own = std::make_shared<Talk>(player);
  player.on<logic::stCretChat>([own](const logic::stCretChat& request) { own->hear(request); });
  // Links in the chat can show any item, as if every other player had one of each.
  player.on<equipment::ViewItem>([&player](const equipment::ViewItem& request) {
    // Stays empty, but is still sent, if the owner is no known person or the item doesn't exist.
    equipment::ItemDetails details;
    const int item = static_cast<int>(request.i64itemid());
    if (findPerson(request.owner()) && mydb_item_base_tbl.has(item)) details.mutable_item()->set_dwbaseid(item);
    player.reply(details);
  });
  player.every(0.5, [own] { own->goOn(); });
}};

}  // namespace
