// The player who is in the practice world, and the features of the practice game server. Each feature is a file. It joins every
// player who enters the world, and answers that player's requests:
//   const Feature mail{[](Player& player) {
//     player.on<mail::Read>([&](const mail::Read& request) { ...; player.reply(...); });
//   }};
#pragma once
#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "base/event.h"
#include "base/messages.h"
#include "practice/accounts.h"
#include "practice/refusals.h"
#include "proto/logic.pb.h"
#include "state/attributes.h"
#include "world/map.h"

struct Blow;
struct Person;

class Player {
 public:
  Player(Answers& connection, PracticeCharacter& character);

  PracticeCharacter& character;
  logic::HeroRecord hero;  // what the client has been told of the hero
  struct {
    int mapId = 0;
    Map map;
    WalkGrid grid;
    MapCell cell;
  } at;

  // The instance in which the hero is, a row of the table instanceinfo; 0: none. The feature that runs it sends its monsters, and
  // decides what happens when the hero dies.
  int instance = 0;
  std::shared_ptr<class Arena> arena;                         // practice/arena.h
  std::shared_ptr<class Fellows> fellows;                     // practice/fellows.h
  std::function<struct Bystander(const Person&)> findPasser;  // one of those who walk on the map by themselves

  Attributes attributes, blessings;  // what the hero has, and what statuses add for a while
  double has(int attribute) const;   // both together; rates in percent
  int nextBlow = 100;                // how strong the hero's next blow is, in percent of a usual one

  // Raised when something happens to the hero or the player, for the features that react to it.
  Event<> allHaveJoined;  // every feature has joined, and the hero is about to enter the world
  Event<> entersMap, walks;
  Event<int, int, MapCell> casts;     // the row of a skill, its target and cell
  Event<int, MapCell> burns;          // the row of a skill that was cast before and strikes once more, around this cell
  Event<int, int> hits;               // the row of a skill, and the id of a role that it strikes
  Event<int> slays;                   // the row of a monster
  Event<int> defeats;                 // another player; the argument is the id of that player's guild
  Event<> changesGuild;               // the hero has joined or left one
  Event<int> buysToUse;               // an item that is used at once
  Event<int> takesApart;              // the row of an item
  Event<int> drinks;                  // the number of jugs of wine
  Event<> falls;                      // the hero dies in an instance, or in a war between servers
  Event<int> joinsWar, leavesWar;     // a contest between servers, by its BSActivityType
  Event<int, const Blow&> wounds;     // the row of a monster; another player may have dealt the blow
  Event<std::int64_t> whispers;       // the id of the other player
  Event<const struct Payment&> pays;  // raised once the payment has been counted (practice/recharges.h)
  Event<> spends;                     // ingots; raised once they have been counted
  bool isInShamRoom = false;          // there, the hero gets what a boss leaves without picking it up
  // The run time at which each boss appears, by its row. A boss without an entry is there, except ancient and guild bosses.
  std::map<int, double> bossesComeAt;

  // Raised by features to change the world around the hero.
  Event<int, MapCell> takenTo;                         // takes the hero to a cell of a map
  Event<int, MapCell, double> monsterAppears;          // its row, its cell and its strength (1: as usual); it never comes again
  Event<int> monstersLeave;                            // all monsters of this row; 0: of all rows
  Event<int> npcAppears, npcLeaves;                    // the row of an NPC of the hero's map, where all are at first
  Event<const Person&, MapCell, double> rivalAppears;  // another player who fights the hero as a monster does
  Event<const Person&, int, MapCell> isCalled;         // another player comes to a cell of a map, and waits there for a while

  void restore(int life, int mana);  // adds to the hero's life and mana; negative numbers take from them
  void moves(int role, const std::vector<MapCell>& path);

  // Answers a request of the client. What the handler changes of the character is saved. If it returns a Refusal, the client
  // shows the player the reason.
  template <class Request, class Handler>
  void on(Handler handle) {
    connection.on<Request>([&, handle = std::move(handle)](const Request& request) {
      if constexpr (std::is_same_v<std::invoke_result_t<const Handler&, const Request&>, Refusal>) refuse(*this, handle(request));
      else handle(request);
      saveAccountsSoon();
    });
  }
  template <class Reply>
  void reply(const Reply& reply) {
    connection.reply(reply);
  }
  std::function<void()> later(std::function<void()> answer) { return connection.later(std::move(answer)); }
  // Changes fields of the hero and tells the client. Before the hero enters the world, the client isn't told, since it gets the
  // whole record on entry.
  void alters(const logic::HeroRecord& news) {
    hero.MergeFrom(news);
    if (hero.has_id()) reply(news);
  }
  // Calls the function every so many seconds while the player is in the world.
  template <class Function>
  void every(double seconds, Function run) {
    timers.push_back(::every(seconds, std::move(run)));
  }
  // Listens to an event while the player is in the world.
  template <class... Arguments, class Function>
  void listen(Event<Arguments...>& event, Function listener) {
    listening.push_back(event.listen(std::move(listener)));
  }

 private:
  Answers& connection;
  std::vector<Timer> timers;
  std::vector<Listening> listening;
};

// Features join in no certain order, before the hero enters the world. A feature that depends on another one therefore waits for
// an event above, and doesn't tell the client yet what other features may still change.
struct Feature {
  explicit Feature(std::function<void(Player&)> join);
};
// Called once all features have joined:
void tellBelongings(Player&);  // tells all items, with those that features have just given
void bringIntoWorld(Player&);

int newRoleId();                         // a new id for a role or a thing on the map
bool isNameAllowed(const std::string&);  // of a hero or a guild
logic::Cell told(MapCell);

void equipNewCharacter(PracticeCharacter&);                       // does nothing if the character has ever had an item
void tellFollower(const PracticeCharacter&, logic::HeroRecord&);  // writes which treasures fly behind the hero
std::int64_t experienceWanted(const PracticeCharacter&);          // for the next level
