// The pavilion defence of the practice world. Other players have rooms that the hero can join, and come when the hero calls.
#include "state/pavilion.h"

#include <algorithm>

#include "base/text.h"
#include "practice/arena.h"
#include "practice/belongings.h"
#include "practice/kept.h"
#include "practice/money.h"
#include "practice/people.h"
#include "practice/today.h"
#include "proto/pavilion.pb.h"
#include "state/function_gate.h"

namespace {

// Lets the hero open, join and leave rooms, and plays a defence of ten waves with the members of
// his room as mates. Requests go to one Pavilion object per player, while pass() runs each second
// and drives the guests' answers, the countdown and the damage to the flag. start() turns a room
// into a fight in the arena, whose callbacks report the waves, the fallen monsters, the end and
// the departure. Rooms are kept in a Lobby outside the object; victories and given rewards are
// kept in the character.
constexpr int instance = 6440, waves = 10, ownerWaits = 12;
constexpr int announced = 3, chief = 31011;  // the wave whose boss the client announces, and this boss
constexpr std::int64_t health = 100'000;
// None of them is 0, because reasonAgainst() returns 0 when nothing speaks against a room.
constexpr int full = 1, tooWeak = 2, gone = 3, noTimes = 4, noneTakesHim = 5, elsewhere = 6;  // reasons of refusals

// Players without a guild: the first ones share a room, the others come when the hero calls.
constexpr std::string_view owners[] = {"燕归来", "折柳客", "半山雪", "听潮生", "夜行舟"}, free[] = {"松下客", "雁南飞", "晚来秋"};

// Names in rooms are in the client's encoding, so whatever is compared with them has to go through
// utf2asc() first.
pavilion::Room::Member memberOf(const Person& person) {
  pavilion::Room::Member member;
  member.set_name(utf2asc(person.name));
  member.set_lev(person.level);
  member.set_job(person.job);
  member.set_sex(person.sex);
  member.set_fightscorre(person.power());
  member.set_onlyid(idOf(person));
  return member;
}

// The message is itself the state of the room. Its first member is the owner, which owned() relies
// on.
struct Room {
  int difficulty;
  pavilion::Room told;
};
// Room numbers only count up, so the number of a closed room doesn't come back for another one.
struct Lobby {
  std::vector<Room> rooms;
  int lastRoom = 100;
  double seenAt = 0;  // run time at which the hero was last in the world
};

// The hero is in one room at most: create() and join() turn him away while own() finds one.
class Pavilion {
 public:
  explicit Pavilion(Player& player) : player(player), won(player.character.grown["pavilion"]) {
    if (won.empty()) won[NORMAL] = fromBefore(player.character, 1);
    constexpr double moment = 60;
    if (own() && runTime() > lobby.seenAt + moment) leave();  // the others don't wait for a player who has signed out
    if (own()) {
      // The countdown belongs to this object and is 0 in a new one, so it has to begin again if
      // somebody else owns the room.
      if (!owned()) startsAt = runTime() + ownerWaits;
      tellOwn();
    }
    // Rooms left from before stay as they are; opening these again would put the same people into
    // two rooms.
    if (!rooms.empty()) return;
    open(NORMAL, 100'000, {&people[5], &people[8]});
    open(NORMAL, 30'000, {&people[6], &people[7]});
    std::vector<const Person*> five;
    for (const std::string_view name : owners) five.push_back(findPerson(name));
    open(NORMAL, 50'000, five);
    open(HARD, 900'000, {&people[3]});
  }

  void tellRooms(int difficulty) {
    pavilion::Rooms told;
    told.set_difficulty(difficulty);
    for (const Room& room : rooms)
      if (room.difficulty == difficulty) *told.add_rooms() = room.told;
    player.reply(told);
  }

  void create(int difficulty) {
    if (own()) return refuse(elsewhere);
    // This has to come before timesLeft(), which uses the difficulty as an index.
    if (difficulty < NORMAL || difficulty > HELL) return;
    if (timesLeft(difficulty) <= 0) return refuse(noTimes);
    Room& room = open(difficulty, 10'000, {});
    enter(room);
  }
  void join(const pavilion::JoinRoom& request) {
    const int wanted = request.room();
    // Asking for the room he is already in just tells it again; any other room is refused until he
    // leaves.
    if (const Room* room = own()) return room->told.index() == wanted ? tellOwn() : refuse(elsewhere);
    // A search for any room skips those that wouldn't take the hero. A room asked for by number is
    // found regardless, so that the reason against it can be told below.
    const auto takes = [&](const Room& room) {
      return wanted == anyRoom ? room.difficulty == request.difficulty() && !reasonAgainst(room) : room.told.index() == wanted;
    };
    const auto room = std::ranges::find_if(rooms, takes);
    if (room == rooms.end())
      return refuse(wanted != anyRoom ? gone : timesLeft(request.difficulty()) > 0 ? noneTakesHim : noTimes);
    if (const int reason = reasonAgainst(*room)) return refuse(reason);
    enter(*room);
    // Only a room of somebody else gets a countdown. In one that he has created, the hero starts
    // the defence himself.
    startsAt = runTime() + ownerWaits;
  }
  // The hero's own room closes, so that he can call the same players to the next one.
  void leave() {
    // Erasing moves the rooms behind this one, so pointers and references to them from before no
    // longer hold.
    if (const Room* his = owned()) rooms.erase(rooms.begin() + (his - rooms.data()));
    else if (Room* room = own()) remove(*room, heroName);
    tellOwn();
  }

  void require(std::int64_t power) {
    if (Room* room = owned()) room->told.set_requirescore(power);
    tellOwn();
  }
  void kick(const std::string& name) {
    // The owner can't remove himself this way, or the next member would become the first and thus
    // the owner.
    if (Room* room = owned(); room && name != heroName) remove(*room, name);
    tellOwn();
  }
  void invite(const pavilion::Invite& request) {
    // The answer is given by pass() about three seconds later, when the room may have changed.
    if (own()) coming.push_back({request.invitee(), runTime() + 3});
  }

  // Reached by the hero's request and by the countdown in pass(). During a defence it only tells
  // the state again.
  void start() {
    if (fight.inside()) return tellFight();
    Room* room = own();
    if (!room) return refuse(gone);
    const int difficulty = room->difficulty;
    if (timesLeft(difficulty) <= 0) return refuse(noTimes);
    // Stops the countdown, which would otherwise call start() again at the next pass.
    startsAt = 0;
    day = today();
    // The defence works on a copy of the day's given rewards, which falls() writes back only while
    // the day is the same.
    paidWaves = paidToday();
    fight.Clear();
    fight.set_inside(true);
    fight.set_difficulty(difficulty);
    fight.set_flaghpmax(health);
    fight.set_flaghpnow(health);
    fight.set_wavemax(waves);
    alive = 0;
    // Strength grows by 0.8 with each difficulty: 0 gives 0.8, and 2 gives 2.4. A coming wave is
    // only noted by its callback; it becomes the current one in pass() or falls().
    arenaOf(player).begin({.instance = instance,
                           .waves = waves,
                           .strength = 0.8 + 0.8 * difficulty,
                           .withBoss = true,
                           .bosses = {{announced, chief}},
                           .mates = matesOfHero(*room),
                           .waveComes =
                               [this](int wave, int) {
                                 nextWave = wave;
                                 comesAt = runTime() + secondsBetweenWaves;
                               },
                           .falls = [this](int left, int) { falls(left); },
                           .ends = [this](bool won) { end(won); },
                           .left = [this] { leftPavilion(); }});
    tellFight();
  }

  void pass() {
    lobby.seenAt = runTime();
    // The list is emptied before the loop, so guests who aren't due yet can be put back without
    // changing what is being iterated.
    for (const Guest& guest : std::exchange(coming, {}))
      if (guest.at > runTime()) coming.push_back(guest);
      else answer(guest.name);
    // While the hero is in an instance the countdown keeps being put off, so he has the full
    // twelve seconds after coming out.
    if (startsAt && player.instance) startsAt = runTime() + ownerWaits;
    if (startsAt && runTime() >= startsAt && own()) start();
    if (!fight.inside()) return;
    if (nextWave && runTime() >= comesAt) {
      fight.set_wave(std::exchange(nextWave, 0));
      // Stands until falls() reports how many are really left.
      alive = 4;
    }
    // Four monsters take 320 a second, so a flag of 100,000 falls after 313 passes if nobody stops
    // them. This holds only as long as pass() runs once a second.
    constexpr std::int64_t blow = 80;  // of each monster in a second
    fight.set_flaghpnow(std::max(fight.flaghpnow() - alive * blow, std::int64_t{0}));
    tellFight();
    if (fight.flaghpnow() == 0) arenaOf(player).end(false);
  }

  // Invites the hero to a room. Returns false if the hero can't join one now.
  bool inviteHero() {
    // The first room that would take him is chosen; his own room, a running defence or a closed
    // feature still prevent the invitation.
    const auto room = std::ranges::find_if(rooms, [this](const Room& room) { return !reasonAgainst(room); });
    if (own() || fight.inside() || room == rooms.end() ||
        !FunctionGate::isOpenTo(features::pavilion, player.character.level, player.character.vip))
      return false;
    pavilion::Invitation invitation;
    invitation.set_index(room->told.index());
    // There is a first member to read: rooms open with people or are entered by the hero at once,
    // and a room he owns closes when he leaves.
    invitation.set_leadername(room->told.members(0).name());
    invitation.set_hardtype(room->difficulty);
    player.reply(invitation);
    return true;
  }

  void tellDifficulties() {
    pavilion::Difficulties told;
    for (int difficulty = NORMAL; difficulty <= HELL; ++difficulty) {
      auto& one = *told.add_difficulties();
      one.set_mytimes(timesLeft(difficulty));
      one.set_wined(won[difficulty]);
      one.set_suggestplayernum(difficulty + 2);
      std::map<int, int> inAll;  // what the waves bring together, besides gold
      // Adds up all waves, whether or not their rewards were already given today.
      for (int wave = 1; wave <= waves; ++wave)
        for (const Drop& gain : rewardsOfWave(difficulty, wave))
          if (gain.itemid != gold) inAll[gain.itemid] += static_cast<int>(gain.itemcount);
      for (const auto& [item, count] : inAll) {
        auto& award = *one.add_awards();
        award.set_itemid(item);
        award.set_itemcount(count);
      }
    }
    player.reply(told);
  }

 private:
  // Only victories are counted in end(), so a lost defence uses up none of the day's times.
  int timesLeft(int difficulty) const {
    constexpr int perDay[]{2, 1, 1};
    return perDay[difficulty] - doneToday(player.character, "pavilion")[difficulty];
  }
  int& paid(int wave) {  // whether the wave's reward has been given on the day on which the defence has begun
    // Wave 7 of difficulty 2 has the key 207. The factor has to exceed the number of waves, or
    // difficulties would share keys.
    constexpr int mostWaves = 100;
    return paidWaves[fight.difficulty() * mostWaves + wave];
  }
  std::map<int, int>& paidToday() const { return doneToday(player.character, "pavilion waves"); }

  struct Guest {
    std::string name;  // empty: anybody who is free
    double at;
  };

  // The reference holds until rooms changes again, since adding to the vector may move its
  // elements.
  Room& open(int difficulty, std::int64_t power, const std::vector<const Person*>& players) {
    Room& room = rooms.emplace_back(Room{difficulty, {}});
    room.told.set_index(++lobby.lastRoom);
    room.told.set_requirescore(power);
    for (const Person* person : players) *room.told.add_members() = memberOf(*person);
    if (!players.empty()) room.told.mutable_members(0)->set_ismaster(true);
    return room;
  }
  static bool isIn(const Room& room, const std::string& name) {
    return std::ranges::any_of(room.told.members(), [&](const auto& member) { return member.name() == name; });
  }
  // Looks the hero up by name each time instead of keeping a pointer, which a change of rooms
  // could leave dangling. Null if he is in none.
  Room* own() {
    const auto room = std::ranges::find_if(rooms, [this](const Room& room) { return isIn(room, heroName); });
    return room == rooms.end() ? nullptr : &*room;
  }
  Room* owned() {
    Room* room = own();
    return room && room->told.members(0).name() == heroName ? room : nullptr;
  }
  // Members whom findPerson() doesn't know are left out.
  std::vector<const Person*> matesOfHero(const Room& room) const {
    std::vector<const Person*> mates;
    for (const auto& member : room.told.members())
      if (const Person* person = findPerson(asc2utf(member.name()))) mates.push_back(person);
    return mates;
  }
  // Gives the first reason that applies, or 0. Power equal to the requirement is enough.
  int reasonAgainst(const Room& room) const {
    if (timesLeft(room.difficulty) <= 0) return noTimes;
    if (room.told.members_size() >= DefendSwordRecord::MAX_MEMBER) return full;
    return room.told.requirescore() > player.hero.nfighting() ? tooWeak : 0;
  }
  void refuse(int reason) {
    pavilion::Refused refused;
    refused.set_reason(reason);
    player.reply(refused);
  }

  void enter(Room& room) {
    auto& hero = *room.told.add_members();
    hero.set_name(heroName);
    // The hero has already been added here, so a size of 1 means that he is the first and owns the
    // room.
    hero.set_ismaster(room.told.members_size() == 1);
    hero.set_lev(player.hero.dwlevel());
    hero.set_peaklev(player.hero.peaklevel());
    hero.set_job(player.hero.job());
    hero.set_sex(player.hero.sex());
    hero.set_fightscorre(player.hero.nfighting());
    hero.set_onlyid(player.hero.dwonlyid());
    tellOwn();
  }
  static void remove(Room& room, const std::string& name) {
    auto& members = *room.told.mutable_members();
    const auto found = std::ranges::find_if(members, [&](const auto& member) { return member.name() == name; });
    if (found != members.end()) members.erase(found);
  }

  // Answers the hero's invitation. Everybody who is free and strong enough comes, except one person who always declines.
  void answer(const std::string& name) {
    Room* room = own();
    // Since the invitation, the hero may have left or the room may have filled up.
    if (!room || room->told.members_size() >= DefendSwordRecord::MAX_MEMBER) return;
    // All rooms are searched, including the hero's, so nobody can be in two rooms or twice in one.
    const auto mayCome = [&](const Person& person) {
      return person.power() >= room->told.requirescore() &&
             std::ranges::none_of(rooms, [&](const Room& room) { return isIn(room, utf2asc(person.name)); });
    };
    const std::string wanted = asc2utf(name);
    const Person* guest = findPerson(wanted);
    // An empty name asks for anybody: the first of the free players who may come is taken, or
    // nobody.
    if (name.empty()) {
      const auto stranger = std::ranges::find_if(free, [&](std::string_view name) { return mayCome(*findPerson(name)); });
      guest = stranger == std::end(free) ? nullptr : findPerson(*stranger);
    }
    if (guest && mayCome(*guest) && guest != &people[2]) {
      *room->told.add_members() = memberOf(*guest);
      return tellOwn();
    }
    pavilion::Declined declined;
    declined.set_name(name);
    // When anybody was asked for and nobody can come, the client hears nothing.
    if (!name.empty()) player.reply(declined);
  }

  void tellOwn() {
    pavilion::OwnRoom told;
    if (const Room* room = own()) {
      told.set_difficulty(room->difficulty);
      *told.mutable_room() = room->told;
    } else {
      // Without a room there is nothing to start. As each way out of a room ends in tellOwn(), no
      // countdown outlives it.
      startsAt = 0;
    }
    player.reply(told);
  }
  void tellFight() {
    fight.clear_monsterid();
    for (int i = 0; i <= alive; ++i) fight.add_monsterid(i);
    // Before the first wave the number is still 0, so the reward of wave 1 is looked at instead.
    fight.set_prizegot(paid(std::max(fight.wave(), 1)));
    fight.set_instimelong(arenaOf(player).secondsLeft());
    player.reply(fight);
  }
  void falls(int left) {
    if (nextWave) fight.set_wave(std::exchange(nextWave, 0));  // the hero may be faster than pass()
    alive = left;
    // The mark is tested and set in one step, and only once all have fallen. A second defence of
    // the same difficulty on that day gives no reward again for this wave.
    if (left == 0 && !std::exchange(paid(fight.wave()), 1)) {
      // After midnight the reward is still given, but the marks of the new day stay untouched.
      if (day == today()) paidToday() = paidWaves;
      pavilion::WaveReward told;
      told.set_wave(fight.wave());
      std::vector<Stack> things;
      for (const Drop& gain : rewardsOfWave(fight.difficulty(), fight.wave())) {
        auto& one = *told.add_rewards();
        one.set_itemid(gain.itemid);
        one.set_itemcount(gain.itemcount);
        things.push_back({gain.itemid, gain.itemcount});
      }
      reward(player, things);
      player.reply(told);
    }
    tellFight();
  }
  void end(bool victory) {
    if (victory) {
      // A defence that runs past midnight takes none of the new day's times, though the victory
      // itself is still recorded below.
      if (day == today()) ++doneToday(player.character, "pavilion")[fight.difficulty()];
      won[fight.difficulty()] = 1;
      tellDifficulties();
    }
    player.reply(pavilion::DefenceEnds());
  }
  void leftPavilion() {
    // The cleared message tells the client that the hero is no longer inside. It also lets start()
    // begin another defence.
    fight.Clear();
    nextWave = 0;
    player.reply(fight);
    leave();
  }

  // Has to stay the first member: those below are initialised in the order of declaration, and
  // some read from it.
  Player& player;
  const std::string heroName = utf2asc(player.character.name);
  Lobby& lobby = remembered<Lobby>(player.character.id);
  std::vector<Room>& rooms = lobby.rooms;
  std::vector<Guest> coming;
  int day = 0;  // on which the defence has begun; one that began yesterday takes nothing from today's
  std::map<int, int> paidWaves;
  double startsAt = 0;      // when the other player who owns the hero's room starts the defence; 0: the hero has to
  std::map<int, int>& won;  // by difficulty

  pavilion::Defence fight;
  // A nextWave of 0 means that no wave has been announced.
  int alive = 0, nextWave = 0;
  double comesAt = 0;
};

const Feature defence{[](Player& player) {
  // The handlers share ownership, so the object lives as long as one of them does.
  const auto own = std::make_shared<Pavilion>(player);
  eachDay(player, [own] { own->tellDifficulties(); });
  player.on<pavilion::QueryRooms>([own](const auto& request) { own->tellRooms(request.difficulty()); });
  player.on<pavilion::CreateRoom>([own](const auto& request) { own->create(request.difficulty()); });
  player.on<pavilion::JoinRoom>([own](const auto& request) { own->join(request); });
  player.on<pavilion::LeaveRoom>([own](const auto&) { own->leave(); });
  player.on<pavilion::RequirePower>([own](const auto& request) { own->require(request.power()); });
  player.on<pavilion::RemoveMember>([own](const auto& request) { own->kick(request.member()); });
  player.on<pavilion::Invite>([own](const auto& request) { own->invite(request); });
  player.on<pavilion::StartDefence>([own](const auto&) { own->start(); });
  player.every(1, [own] { own->pass(); });
  // Tries every 90 seconds until one invitation has gone out, then no more for this player object.
  player.every(90, [own, invited = false]() mutable { invited = invited || own->inviteHero(); });
}};

}  // namespace
