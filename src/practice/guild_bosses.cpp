// The bosses that the hero's guild raises in the practice world. The guild's leaders call them. If the hero isn't one of these,
// they call one boss a day, soon after the player has come. A hero without a guild pays to fight that of another one.
#include "state/guild_bosses.h"

#include <algorithm>

#include "base/globals.h"
#include "base/random.h"
#include "base/server_clock.h"
#include "base/text.h"
#include "practice/arena.h"
#include "practice/belongings.h"
#include "practice/guild.h"
#include "practice/money.h"
#include "practice/player.h"
#include "practice/rounds.h"
#include "practice/today.h"
#include "proto/guild.pb.h"
#include "world/map.h"

namespace {

// A boss stays for 20 minutes at most, by server time.
constexpr int bossMap = 1241, eventSeconds = 1200;

// Keeps the groups of bosses and the one boss that may be out. A boss goes from appear to close,
// either slain or out of time. Levels, feeding and the present boss are saved with the character;
// `groups` is a working copy that begin fills and feed changes together with the saved values.
class GuildBossesHere {
 public:
  explicit GuildBossesHere(Player& player) : player(player) {
    begin();
    eachDay(player, [this] { tellGroups(); });
    // A boss may still be out from before the player left. Its time went on, so it may end at the
    // first tick.
    if (!boss) return;
    endsAt = std::min(endsAt, static_cast<std::uint32_t>(server.time()) + eventSeconds);  // the device's clock was ahead
    player.bossesComeAt[boss] = 0;
    player.every(1, [this] {
      tellOpen();
      return false;
    });
  }
  // The hero has joined or left a guild. The next guild has its own bosses.
  void change() {
    // The guild has changed already when this runs. What is saved must be cleared before begin,
    // which would otherwise give the new guild the old levels. Clearing today's calls lets the
    // next guild call its bosses today.
    kept.clear();
    called().clear();
    end();
    begin();
    if (guildOf(player).id) tellGroups();
  }

  void tellGroups() {
    guild::GuildBossDataRecord told;
    for (const auto& [id, group] : groups) {
      auto& info = *told.add_infos();
      info.set_teamid(id);
      info.set_lev(group.lev);
      info.set_feed(group.feed);
      // This adds a 0 for a group not called yet, which does no harm: the checks ask for more than
      // 0.
      info.set_calltime(called()[id]);
    }
    player.reply(told);
  }

  Refusal feed(const guild::FeedBoss& request) {
    if (!guildOf(player).id) return Refusal::withoutGuild;
    const auto group = groups.find(request.teamid());
    if (group == groups.end() || group->second.lev == GuildBoss::topLevel) return Refusal::atTheTop;
    // Price, gain and need are all those of the level before this feeding, so the row is taken
    // before the level changes.
    const TableRow row = rowOf(group->first);
    const int price = row[request.ingots() ? "单次喂食消耗元宝" : "单次喂食消耗金币"];
    const Refusal refusal = charge(player, {{request.ingots() ? ingots : gold, price}});
    if (refusal != Refusal::none) return refusal;
    group->second.feed += int(row["单次喂食增加饱食度"]);
    // What is left over counts for the next level: if 100 are needed, 95 are there and 10 are
    // added, 5 remain. One feeding raises the level once at most.
    if (const int needed = row["升级所需饱食度"]; group->second.feed >= needed) {
      group->second.feed -= needed;
      ++group->second.lev;
    }
    kept[levelOf(group->first)] = group->second.lev;
    kept[levelOf(group->first) + 1] = group->second.feed;
    tellGroups();
    return Refusal::none;
  }

  // Calls a boss for a hero who leads the guild. Only one can be out at a time, and each group
  // comes once a day.
  Refusal call(const guild::CallGuildBoss& request) {
    PracticeGuild& guild = guildOf(player);
    if (!guild.id) return Refusal::withoutGuild;
    if (!leads(guild)) return Refusal::rankTooLow;
    const auto group = groups.find(request.teamid());
    if (group == groups.end()) return Refusal::notPossible;
    if (boss) return Refusal::stillUnderWay;
    if (called()[group->first] > 0) return Refusal::doneToday;
    const TableRow row = rowOf(group->first);
    const int price = row["召唤消耗资金"];
    if (guild.funds < price) return Refusal::fundsShort;
    // The item is charged last, so no other refusal costs it. The funds were only compared so far;
    // appear takes them.
    const Refusal refusal = request.useitem() ? charge(player, {{globalValue(Global::guildBossBarrier)}}) : Refusal::none;
    if (refusal != Refusal::none) return refusal;
    appear(group->first);
    return Refusal::none;
  }
  void othersCall() {
    const PracticeGuild& guild = caller();
    // One call of any group is enough for the day, so the members add none to it.
    const bool done = std::ranges::any_of(groups, [this](const auto& group) { return called()[group.first] > 0; });
    if (boss || done || leads(guild) || runTime() < othersCallAt || !isOldEnough(player.character, OA_ClanBoss)) return;
    std::vector<int> affordable;
    for (const auto& [id, group] : groups)
      if (rowOf(id)["召唤消耗资金"] <= guild.funds) affordable.push_back(id);
    if (affordable.empty()) return;
    appear(anyOf(affordable));
    saveAccountsSoon();
  }

  Refusal enterBossMap() {
    if (!boss) return Refusal::notThere;
    // Guild members and those who are there already are charged 0, so going in again from the map
    // itself is free.
    const bool pays = !guildOf(player).id && player.at.mapId != bossMap;  // who is there already has paid
    const Refusal refusal = charge(player, {}, pays ? globalValue(Global::guildBossFeeForOthers) : 0);
    if (refusal == Refusal::none) player.takenTo(bossMap, entranceOf(bossMap));
    return refusal;
  }
  // Used both when the hero comes to the map and when a boss appears; elsewhere, or without a
  // boss, it sends nothing.
  void describeMap() {
    if (player.at.mapId != bossMap || !boss) return;
    guild::GuildBossMapRecord told;
    told.set_clanname(utf2asc(caller().name));
    told.set_bossid(boss);
    told.set_lefttime(static_cast<int>(endsAt - server.time()));
    player.reply(told);
  }

  // The hero is taken to town first: on the boss's map, the client would say that the boss has been slain.
  void end() {
    if (player.at.mapId == bossMap) arenaOf(player).leave();
    // change and endInTime also come here when no boss is out.
    if (boss) close();
  }
  void endInTime() {
    // Slaying a boss leaves endsAt as it is, so the hero can stay on the map until then and is
    // taken away at that time.
    if (server.time() >= endsAt) end();
  }
  void countKill(int monster) {
    if (boss && monster == boss) close();
  }

 private:
  void close() {
    // exchange hands over the old id and sets `boss` to 0 in one step, so that tellOpen already
    // reports that none is out.
    player.bossesComeAt.erase(std::exchange(boss, 0));
    tellOpen();
  }
  // The caller must have checked the funds and that no boss is out.
  void appear(int group) {
    caller().funds -= int(rowOf(group)["召唤消耗资金"]);
    tellGuild(player);
    ++called()[group];
    boss = rowOf(group)["BossID"];
    endsAt = static_cast<std::uint32_t>(server.time()) + eventSeconds;
    player.bossesComeAt[boss] = 0;
    tellGroups();
    tellOpen();
    // Needs the new `boss` and endsAt, so it comes after both are set.
    describeMap();  // the hero may still be there since the last boss
  }

  void begin() {
    othersCallAt = runTime() + 180;
    groups.clear();
    for (const TableRow row : mydb_clanboss_tbl) {
      const int id = row["组ID"];
      // The same group may come up in several rows; filling it again gives the same values.
      GuildBoss& group = groups[id];
      if (kept.contains(levelOf(id))) group = {kept[levelOf(id)], kept[levelOf(id) + 1]};
    }
  }
  // Without a guild, the hero meets the bosses of the first guild in the table. Its funds are in
  // this object only and aren't saved.
  PracticeGuild& caller() { return guildOf(player).id ? guildOf(player) : otherGuild; }
  TableRow rowOf(int group) { return getClanBossKeyByTemaidAndLev(group, groups[group].lev); }
  void tellOpen() {
    guild::BossOpens opens;
    opens.set_clan(boss ? caller().id : 0);
    player.reply(opens);
  }

  Player& player;
  // The key of a group's level. The next key is for how far the group has been fed.
  static int levelOf(int group) { return 2 * group; }
  std::map<int, int>& kept = player.character.grown["guild"];
  std::map<int, int>& called() { return doneToday(player.character, "guild bosses"); }
  std::map<int, GuildBoss> groups;
  PracticeGuild otherGuild = asMember(firstGuild);
  std::map<int, int>& event = player.character.grown["guild boss"];
  // Refers to the saved value, 0 if no boss is out, so setting it is enough to save it with the
  // character. `event` must be declared before it.
  int& boss = event[0];
  std::uint32_t& endsAt = asMoment(event[1]);
  double othersCallAt = 0;
};

const Feature bosses{[](Player& player) {
  const auto all = std::make_shared<GuildBossesHere>(player);
  player.on<guild::QueryBosses>([all](const guild::QueryBosses&) { all->tellGroups(); });
  player.on<guild::FeedBoss>([all](const guild::FeedBoss& request) { return all->feed(request); });
  player.on<guild::CallGuildBoss>([all](const guild::CallGuildBoss& request) { return all->call(request); });
  player.on<guild::EnterBossMap>([all](const guild::EnterBossMap&) { return all->enterBossMap(); });
  player.listen(player.changesGuild, [all] { all->change(); });
  player.listen(player.entersMap, [all] { all->describeMap(); });
  player.listen(player.slays, [all](int monster) { all->countKill(monster); });
  player.every(1, [all] {
    // An overdue boss is closed before the members look whether one is out.
    all->endInTime();
    all->othersCall();
  });
}};

}  // namespace
