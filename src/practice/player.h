// The practice game server as its features see it: a player who is in the world. Each feature is a file,
// joins when he enters, and answers his requests:
//   const Feature mail{[](Player& player) {
//     player.on<logic::ReadMail>([&](const logic::ReadMail& request) { ...; player.reply(...); });
//   }};
#pragma once
#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "base/event.h"
#include "base/map.h"
#include "base/messages.h"
#include "practice/accounts.h"
#include "practice/refusals.h"
#include "proto/logic.pb.h"

// What statuses and passive skills do for the hero, in percent, as their descriptions promise.
struct Blessings {
  int attack = 0, defence = 0, ward = 0, experience = 0;
  int criticalDamage = 0, piercing = 0, againstBosses = 0;
};

struct Blow;
struct Person;

class Player {
 public:
  Player(Answers& connection, PracticeCharacter& character);

  PracticeCharacter& character;
  logic::HeroRecord hero;  // as the client knows him
  struct {
    int mapId = 0;
    Map map;
    WalkGrid grid;
    MapCell cell;
  } at;

  // The one that he is in, 0 none. Who runs it brings its monsters, and decides what his death means.
  int instance = 0;
  std::shared_ptr<class Arena> arena;      // practice/arena.h
  std::shared_ptr<class Fellows> fellows;  // practice/fellows.h

  Blessings blessings;
  int nextBlow = 100;  // how strong the hero's next blow is, in percent of a usual one

  // What happens to him, for all features that care.
  Event<> allHaveJoined;  // all features; he is about to enter the world
  Event<> entersMap, walks;
  Event<int, int, MapCell> casts;  // the row of a skill, its target and cell
  Event<int> slays;                // the row of a monster
  Event<int> defeats;              // another player, of this guild
  Event<> changesGuild;            // he has joined one, or left his
  Event<int> buysToUse;            // an item
  Event<int> takesApart;           // an item by its row
  Event<int> drinks;               // so many jugs of wine
  Event<> falls;                   // in an instance
  Event<int> joinsWar, leavesWar;  // between servers, a BSActivityType
  Event<int, const Blow&> wounds;  // a monster by its row; the blow may be another player's
  Event<std::int64_t> whispers;    // to another player
  Event<const struct Payment&> pays;  // once practice/recharges.h has counted it, like the next
  Event<> spends;                     // ingots
  bool isInShamRoom = false;       // what a boss leaves there is his at once
  std::map<int, double> bossesComeAt;  // in run time; those that aren't there are dead

  // What features do to the world around him.
  Event<int, MapCell> takenTo;                 // to a map
  Event<int, MapCell, double> monsterAppears;  // its row, and how strong it is: 1 as usual. It comes but once
  Event<int> monstersLeave;                    // all of that row
  Event<const Person&, MapCell, double> rivalAppears;  // another player who fights the hero as a monster does
  Event<const Person&, int, MapCell> isCalled;         // another player, who waits there for a while

  void restore(int life, int mana);  // below 0 takes it
  void moves(int role, const std::vector<MapCell>& path);

  // What the handler changes of the character is kept. Where it returns a Refusal, the player reads why.
  template <class Request, class Handler>
  void on(Handler handle) {
    connection.on<Request>([this, handle = std::move(handle)](const Request& request) {
      if constexpr (std::is_same_v<std::invoke_result_t<const Handler&, const Request&>, Refusal>)
        refuse(*this, handle(request));
      else
        handle(request);
      saveAccountsSoon();
    });
  }
  template <class Reply>
  void reply(const Reply& reply) {
    connection.reply(reply);
  }
  std::function<void()> later(std::function<void()> answer) { return connection.later(std::move(answer)); }
  // What has changed of the hero. Before he is in the world it waits for him there.
  void alters(const logic::HeroRecord& news) {
    hero.MergeFrom(news);
    if (hero.has_id()) reply(news);
  }
  // For as long as he is in the world.
  template <class Function>
  void every(double seconds, Function run) {
    timers.push_back(::every(seconds, std::move(run)));
  }
  template <class... Arguments, class Function>
  void listen(Event<Arguments...>& event, Function listener) {
    listening.push_back(event.listen(std::move(listener)));
  }

 private:
  Answers& connection;
  std::vector<Timer> timers;
  std::vector<Listening> listening;
};

// Features join in no certain order, and before he enters the world: whoever waits for what another one does listens to an
// event above, and tells him nothing that another feature still changes.
struct Feature {
  explicit Feature(std::function<void(Player&)> join);
};
// Once all have joined:
void tellBelongings(Player&);  // they may have given him something
void bringIntoWorld(Player&);

int newRoleId();  // for somebody in view
bool isNameAllowed(const std::string&);  // of a hero or a guild
logic::Cell told(MapCell);

void equipNewCharacter(PracticeCharacter&);  // unless he has been here before
std::int64_t fightPower(const PracticeCharacter&);
logic::HeroAttributes attributesOf(const PracticeCharacter&);
int lifeOf(const PracticeCharacter&);  // when he is unhurt
int manaOf(const PracticeCharacter&);  // when he is rested
void tellFollower(const PracticeCharacter&, logic::HeroRecord&);  // the treasures that fly behind him
std::int64_t experienceWanted(const PracticeCharacter&);  // for the next level
