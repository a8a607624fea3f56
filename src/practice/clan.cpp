// Other guilds of the practice world, and the warehouse of the hero's: his word makes enemies, peace and war.
#include <algorithm>

#include "base/server_clock.h"
#include "base/text.h"
#include "practice/belongings.h"
#include "practice/daily_tasks.h"
#include "practice/player.h"
#include "practice/relations.h"
#include "practice/today.h"
#include "proto/clan.pb.h"
#include "state/guild_warehouse.h"

namespace {

enum State { neutral, hostile, war };
constexpr int perPage = 6, warSeconds = 7200, truceSeconds = 3600, warsPerDay = 3;
constexpr std::int64_t firstStored = 9'000'000'001;

struct Rival {
  const char* name;
  const char* master;
  int level, members;
  State state = neutral;
  std::int64_t warEnds = 0, nextWar = 0;  // in seconds from when he joins; then in server time
};
const Rival rivals[] = {{"九州盟", "醉卧长安", 6, 78, war, 4200, 0},  {"问剑山庄", "顾长风", 5, 64, hostile},
                        {"凌霄殿", "楚狂人", 5, 61},                 {"烟雨楼", "苏幕遮", 4, 52, hostile, 0, 900},
                        {"沧浪亭", "渔舟唱", 4, 47},                 {"风雷堂", "雷震天", 4, 45},
                        {"醉花阴", "李清疏", 3, 39},                 {"破阵子", "辛未眠", 3, 36},
                        {"北冥阁", "鲲不言", 3, 33},                 {"天水阁", "江上月", 2, 28},
                        {"无双会", "赵无双", 2, 22},                 {"竹里馆", "王维舟", 2, 19},
                        {"小重山", "岳将离", 1, 12},                 {"桃花源", "陶不归", 1, 7}};
constexpr int firstId = 101;

// How the hero's guild stands with each, its war's end and when the next may begin.
constexpr int keptPlace(int index) { return 3 * index; }
constexpr auto keptAs = "other guilds", killsKeptAs = "guild war kills";

constexpr Stack storedAtFirst[] = {{801001, 320}, {801004, 45}, {801014, 6}, {801022, 18}, {801032, 12}, {901004},
                                   {902003},      {903103},     {903304},    {801031, 26}, {801054, 4},  {809001, 30}};

class OtherGuilds {
 public:
  explicit OtherGuilds(Player& player) : player(player), guilds(std::begin(rivals), std::end(rivals)) {
    for (int i = 0; i < std::ssize(guilds); ++i) {
      Rival& guild = guilds[i];
      if (const auto state = kept.find(keptPlace(i)); state != kept.end()) {
        guild.state = static_cast<State>(state->second);
        guild.warEnds = kept[keptPlace(i) + 1];
        guild.nextWar = kept[keptPlace(i) + 2];
        continue;
      }
      if (guild.warEnds) guild.warEnds += server.time();
      if (guild.nextWar) guild.nextWar += server.time();
      keep(i);
    }
    tellFoes();
    if (!std::exchange(player.character.hasGuildStore, true))
      for (std::int64_t id = firstStored; const Stack& stack : storedAtFirst)
        player.character.guildStore.push_back({.i64ItemID = id++, .dwBaseID = stack.item, .dwCount = stack.count});
  }

  void tellPage(int page) {
    clan::Guilds told;
    told.set_page(page);
    told.set_total(static_cast<int>(guilds.size()));
    for (int i = page * perPage; i >= 0 && i < std::min<int>((page + 1) * perPage, told.total()); ++i)
      describe(i, *told.add_guilds());
    player.reply(told);
  }
  void tellFoes() {
    clan::Foes told;
    for (const State wanted : {war, hostile})
      for (int i = 0; i < std::ssize(guilds); ++i)
        if (guilds[i].state == wanted) describe(i, *told.add_guilds());
    player.reply(told);
  }
  void tellWar() {
    clan::War told;
    for (const Rival& guild : guilds) {
      if (guild.state != war) continue;
      told.set_dwtime(guild.warEnds);
      const int minutes = static_cast<int>(warSeconds - (guild.warEnds - server.time())) / 60;  // that it has lasted
      const auto side = [](clan::War::Side& side, const std::string& name, const std::string& master, std::int64_t power,
                           int members, int most, int kills) {
        side.set_sclanname(name);
        side.set_sclanmaster(master);
        side.set_dwcombat(power);
        side.set_nmember(members);
        side.set_ntotalmember(most);
        side.set_dwkill(kills);
      };
      side(*told.mutable_my(), player.hero.szclanname(), player.hero.fullname(), 38'460'000, 13, 80,
           minutes * 27 / 50 + player.character.grown[killsKeptAs][0]);
      side(*told.mutable_other(), utf2asc(guild.name), utf2asc(guild.master), guild.members * 520'000, guild.members,
           room(guild), minutes * 19 / 50);
    }
    player.reply(told);
  }

  void tellWarsLeft() {
    clan::WarsLeft told;
    told.set_count(warsPerDay - warsToday());
    player.reply(told);
  }

  // There is one war at a time.
  Refusal reasonAgainst(int index, int wanted) {
    if (index < 0 || index >= std::ssize(guilds)) return Refusal::notPossible;
    const bool fights = std::ranges::any_of(guilds, [](const Rival& guild) { return guild.state == war; });
    if (guilds[index].state == war || (wanted == war && (fights || guilds[index].nextWar > server.time())))
      return Refusal::stillUnderWay;
    return wanted == war && warsToday() >= warsPerDay ? Refusal::doneToday : Refusal::none;
  }
  Refusal change(const clan::SetRelation& request) {
    const int index = request.nclanid() - firstId;
    if (const Refusal refusal = reasonAgainst(index, request.state()); refusal != Refusal::none) return refusal;
    clan::Relation told;
    Rival& guild = guilds[index];
    guild.state = static_cast<State>(std::clamp(request.state(), 0, 2));
    if (guild.state == war) {
      guild.warEnds = server.time() + warSeconds;
      guild.nextWar = guild.warEnds + truceSeconds;
      ++warsToday();
      player.character.grown[killsKeptAs].clear();
      tellWarsLeft();
    }
    keep(index);
    told.set_clanid(request.nclanid());
    told.set_type(guild.state);
    told.set_ntimes(guild.warEnds);
    player.reply(told);
    return Refusal::none;
  }
  void endWars() {
    for (int i = 0; i < std::ssize(guilds); ++i) {
      if (guilds[i].state != war || guilds[i].warEnds > server.time()) continue;
      guilds[i].state = hostile;
      keep(i);
      tellFoes();
    }
  }

  void tellStore() {
    clan::Warehouse told;
    for (const ItemRecord& item : player.character.guildStore) *told.add_infos() = itemMessage(item);
    player.reply(told);
  }
  Refusal give(const clan::GiveItems& request) {
    std::vector<ItemRecord>& store = player.character.guildStore;
    if (std::ssize(store) + request.items_size() > GUILD_REPOSITORY_MAX_CAPACITY) return Refusal::warehouseFull;
    alter(player, [&](PracticeCharacter& character) {
      for (const clan::Portion& portion : request.items()) {
        const auto item = character.items.find(portion.i64itemid());
        if (item == character.items.end() || item->second.btLocation != LocationType::BAG || portion.num() < 1 ||
            portion.num() > item->second.dwCount)
          continue;
        ItemRecord given = item->second;
        given.dwCount = portion.num();
        given.i64ItemID = character.id * 100'000 + ++character.lastItem;
        store.push_back(given);
        item->second.dwCount -= portion.num();
        if (item->second.dwCount == 0) character.items.erase(item);
      }
    });
    doesTask(DailyTask::donation);
    tellStore();
    return Refusal::none;
  }
  void take(const clan::TakeItems& request) {
    std::vector<ItemRecord>& store = player.character.guildStore;
    for (const clan::Portion& portion : request.items()) {
      const auto item = std::ranges::find(store, portion.i64itemid(), &ItemRecord::i64ItemID);
      if (item == store.end() || portion.num() < 1 || portion.num() > item->dwCount) continue;
      ItemRecord taken = *item;
      taken.dwCount = portion.num();
      const auto change = [&taken](PracticeCharacter& character) {
        givePiece(character, taken);
        return Refusal::none;
      };
      if (refuse(player, trade(player, change))) break;
      item->dwCount -= portion.num();
      if (item->dwCount == 0) store.erase(item);
    }
    tellStore();
  }

 private:
  static int room(const Rival& guild) { return 30 + guild.level * 10; }  // for members
  void describe(int index, clan::Guild& told) const {
    const Rival& guild = guilds[index];
    told.set_nclanid(firstId + index);
    told.set_sclanname(utf2asc(guild.name));
    told.set_nlev(guild.level);
    told.set_nmember(guild.members);
    told.set_ntotalmember(room(guild));
    told.set_nstatus(guild.state);
    told.set_dwtime(guild.warEnds);
    told.set_dwnextwartime(guild.nextWar);
  }
  int& warsToday() { return doneToday(player.character, "guild wars")[0]; }

  void keep(int index) {
    const Rival& guild = guilds[index];
    kept[keptPlace(index)] = guild.state;
    kept[keptPlace(index) + 1] = static_cast<int>(guild.warEnds);
    kept[keptPlace(index) + 2] = static_cast<int>(guild.nextWar);
  }

  Player& player;
  std::vector<Rival> guilds;
  std::map<int, int>& kept = player.character.grown[keptAs];
};

const Feature others{[](Player& player) {
  const auto guilds = std::make_shared<OtherGuilds>(player);
  eachDay(player, [guilds] { guilds->tellWarsLeft(); });
  player.on<clan::QueryGuilds>([guilds](const clan::QueryGuilds& request) { guilds->tellPage(request.page()); });
  player.on<clan::QueryFoes>([guilds](const clan::QueryFoes&) { guilds->tellFoes(); });
  player.on<clan::QueryWar>([guilds](const clan::QueryWar&) { guilds->tellWar(); });
  player.on<clan::SetRelation>([guilds](const clan::SetRelation& request) { return guilds->change(request); });
  player.on<clan::QueryWarehouse>([guilds](const clan::QueryWarehouse&) { guilds->tellStore(); });
  player.on<clan::GiveItems>([guilds](const clan::GiveItems& request) { return guilds->give(request); });
  player.on<clan::TakeItems>([guilds](const clan::TakeItems& request) { guilds->take(request); });
  player.listen(player.defeats, [&player](int guild) {
    if (isAtWarWith(player, guild)) ++player.character.grown[killsKeptAs][0];
  });
  player.every(1, [guilds] { guilds->endWars(); });
}};

}  // namespace

int guildIdOf(std::string_view name) {
  if (name == "听雪楼") return practiceGuild;
  const auto found = std::ranges::find(rivals, name, &Rival::name);
  return found == std::end(rivals) ? 0 : firstId + static_cast<int>(found - rivals);
}
bool isAtWarWith(const Player& player, int guild) {
  const std::map<int, int>& kept = player.character.grown[keptAs];
  const auto state = kept.find(keptPlace(guild - firstId));
  return state != kept.end() && state->second == war;
}
