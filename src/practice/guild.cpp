// The hero's guild in the practice world: he is its master, and his word feeds and calls its bosses.
#include "state/guild_bosses.h"

#include <algorithm>

#include "base/server_clock.h"
#include "base/text.h"
#include "practice/arena.h"
#include "practice/belongings.h"
#include "practice/money.h"
#include "practice/people.h"
#include "practice/player.h"
#include "practice/today.h"
#include "proto/clan.pb.h"
#include "proto/guild.pb.h"
#include "state/bosses.h"

namespace {

constexpr int bossMap = 1241, eventSeconds = 1200, contribution = 36'800,
              fundsADay = 860'000;

struct Member {
  std::string_view name;
  int job, sex, rank, level;
  std::int64_t power;
  int contribution;
  bool online;
};
constexpr Member companions[] = {
    {"云中鹤影", 0, 1, 2, 86, 1'764'900, 21'400, true}, {"沐晚晴", 1, 0, 2, 92, 2'511'840, 18'720, true},
    {"听雨眠", 2, 0, 1, 88, 2'140'000, 12'080, false}, {"折柳寄北", 0, 1, 1, 83, 1'675'000, 9'640, true},
    {"白衣渡江", 2, 1, 0, 79, 1'435'000, 6'120, true}, {"松间照月", 1, 0, 0, 81, 1'470'000, 5'300, false},
    {"半盏清茶", 1, 1, 0, 74, 1'005'000, 4'980, true}, {"枕星河", 2, 1, 0, 77, 1'130'000, 3'450, false},
    {"萧瑟兰成", 0, 1, 0, 68, 710'000, 2'600, false}, {"陌上花开", 2, 0, 0, 71, 830'000, 1'240, true},
    {"长亭晚", 1, 0, 0, 62, 490'000, 860, false}, {"青石巷", 0, 0, 0, 58, 370'000, 320, false}};

class Guild {
 public:
  explicit Guild(Player& player) : player(player) {
    for (const TableRow row : mydb_clanboss_tbl) {
      const int id = row["组ID"];
      GuildBoss& group = groups[id];
      if (kept.contains(levelOf(id))) group = {kept[levelOf(id)], kept[levelOf(id) + 1]};
    }
    eachDay(player, [this] { beginDay(); });
    tellApplicants();
    if (!boss) return;
    player.bossesComeAt[boss] = 0;
    player.every(1, [this] { return tellOpen(), false; });
  }
  // The members fill the funds again.
  void beginDay() {
    if (isFirstToday(player.character, "guild bosses")) kept[funds] = std::max(kept[funds], fundsADay);
    tellDetail();
    tellGroups();
  }

  void tellGroups() {
    guild::GuildBossDataRecord told;
    for (const auto& [id, group] : groups) {
      auto& info = *told.add_infos();
      info.set_teamid(id);
      info.set_lev(group.lev);
      info.set_feed(group.feed);
      info.set_calltime(called()[id]);
    }
    player.reply(told);
  }

  void tellMembers() {
    guild::Members told;
    const auto add = [&](const Member& known) {
      auto& member = *told.add_members();
      member.set_szname(utf2asc(known.name));
      member.set_job(known.job);
      member.set_sex(known.sex);
      member.set_btclanpower(known.rank);
      member.set_dwlevel(known.level);
      member.set_nfighting(known.power);
      member.set_contribution(known.contribution);
      member.set_online(known.online);
    };
    const PracticeCharacter& own = player.character;
    add({own.name, own.job, own.sex, 3, player.hero.dwlevel(), player.hero.nfighting(), contribution, true});
    for (const Member& companion : companions) add(companion);
    for (const Person* person : applied)
      if (answerTo(*person) == admitted)
        add({person->name, person->job, person->sex, 0, person->level, person->power, 0, true});
    player.reply(told);
  }

  void tellApplicants() {
    guild::Applicants told;
    for (const Person* person : applied) {
      if (answerTo(*person) != none) continue;
      auto& applicant = *told.add_applicants();
      applicant.set_onlyid(idOf(*person));
      applicant.set_szname(utf2asc(person->name));
      applicant.set_job(person->job);
      applicant.set_dwlevel(person->level);
      applicant.set_nfighting(person->power);
    }
    player.reply(told);
  }
  void answer(const guild::AnswerApplicant& answer) {
    const Person* person = findPerson(answer.onlyid());
    if (!std::ranges::count(applied, person) || answerTo(*person) != none) return;
    answerTo(*person) = answer.agree() ? admitted : declined;
    tellApplicants();
    tellMembers();
  }

  Refusal feed(const guild::FeedBoss& request) {
    const auto group = groups.find(request.teamid());
    if (group == groups.end() || group->second.lev == GuildBoss::topLevel) return Refusal::atTheTop;
    const TableRow row = rowOf(group->first);
    const int price = row[request.ingots() ? "单次喂食消耗元宝" : "单次喂食消耗金币"];
    const Refusal refusal = charge(player, {{request.ingots() ? ingots : gold, price}});
    if (refusal != Refusal::none) return refusal;
    group->second.feed += int(row["单次喂食增加饱食度"]);
    if (const int needed = row["升级所需饱食度"]; group->second.feed >= needed) {
      group->second.feed -= needed;
      ++group->second.lev;
    }
    kept[levelOf(group->first)] = group->second.lev;
    kept[levelOf(group->first) + 1] = group->second.feed;
    tellGroups();
    return Refusal::none;
  }

  Refusal call(const guild::CallGuildBoss& request) {
    const auto group = groups.find(request.teamid());
    if (group == groups.end()) return Refusal::notPossible;
    if (boss) return Refusal::stillUnderWay;
    if (called()[group->first] > 0) return Refusal::doneToday;
    const TableRow row = rowOf(group->first);
    const int price = row["召唤消耗资金"];
    if (kept[funds] < price) return Refusal::fundsShort;
    const Refusal refusal = request.useitem() ? charge(player, {{globalValue(325)}}) : Refusal::none;
    if (refusal != Refusal::none) return refusal;
    kept[funds] -= price;
    ++called()[group->first];
    boss = row["BossID"];
    endsAt = static_cast<int>(server.time()) + eventSeconds;
    player.bossesComeAt[boss] = 0;
    tellDetail();
    tellGroups();
    tellOpen();
    return Refusal::none;
  }

  Refusal enterBossMap() {
    if (!boss) return Refusal::notThere;
    const TableRow map = mydb_mapinfo_tbl[bossMap];
    player.isTaken(bossMap, MapCell{map["传送点坐标X|dwTransmitx"], map["传送点坐标Y|dwTransmity"]});
    return Refusal::none;
  }
  void describeMap() {
    if (player.at.mapId != bossMap || !boss) return;
    guild::GuildBossMapRecord told;
    told.set_clanname(player.hero.szclanname());
    told.set_bossid(boss);
    told.set_lefttime(endsAt - static_cast<int>(server.time()));
    player.reply(told);
  }

  void end() {
    player.bossesComeAt.erase(std::exchange(boss, 0));
    tellOpen();
  }
  void endInTime() {
    if (server.time() < endsAt) return;
    if (boss) end();
    if (player.at.mapId == bossMap) arenaOf(player).leave();  // to town, whether it has fallen or not
  }
  void countKill(int monster) {
    if (boss && monster == boss) end();
  }

 private:
  enum Answer { none, admitted, declined };
  static constexpr const Person* applied[] = {&people[6], &people[7], &people[9]};
  int& answerTo(const Person& person) { return player.character.grown["guild applicants"][static_cast<int>(idOf(person))]; }

  TableRow rowOf(int group) { return getClanBossKeyByTemaidAndLev(group, groups[group].lev); }
  void tellDetail() {
    guild::GuildDetail detail;
    detail.set_szmastername(utf2asc(player.character.name));
    for (const auto& companion : companions)
      if (companion.rank == 2) detail.add_szsecondmasternames(utf2asc(companion.name));
    detail.set_dwnowexp64(kept[funds]);
    detail.set_dwlevel(5);
    detail.set_btclanpower(3);
    detail.set_contribution(contribution);
    player.reply(detail);
  }
  void tellOpen() {
    guild::BossOpens opens;
    opens.set_clan(boss ? practiceGuild : 0);
    player.reply(opens);
  }

  Player& player;
  // With the character: the guild's funds, and behind them how far each group of bosses has been fed.
  static constexpr int funds = 0;
  static int levelOf(int group) { return 2 * group; }
  std::map<int, int>& kept = player.character.grown["guild"];
  std::map<int, int>& called() { return doneToday(player.character, "guild bosses"); }
  std::map<int, GuildBoss> groups;
  std::map<int, int>& event = player.character.grown["guild boss"];
  int &boss = event[0], &endsAt = event[1];  // in seconds since 1970
};

const Feature guildhall{[](Player& player) {
  const auto hall = std::make_shared<Guild>(player);
  player.on<guild::QueryBosses>([hall](const guild::QueryBosses&) { hall->tellGroups(); });
  player.on<clan::QueryMembers>([hall](const clan::QueryMembers&) { hall->tellMembers(); });
  player.on<guild::AnswerApplicant>([hall](const guild::AnswerApplicant& answer) { hall->answer(answer); });
  player.on<guild::FeedBoss>([hall](const guild::FeedBoss& request) { return hall->feed(request); });
  player.on<guild::CallGuildBoss>([hall](const guild::CallGuildBoss& request) { return hall->call(request); });
  player.on<guild::EnterBossMap>([hall](const guild::EnterBossMap&) { return hall->enterBossMap(); });
  player.listen(player.entersMap, [hall] { hall->describeMap(); });
  player.listen(player.slays, [hall](int monster) { hall->countKill(monster); });
  player.every(1, [hall] { hall->endInTime(); });
}};

}  // namespace
