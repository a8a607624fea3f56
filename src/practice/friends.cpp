// The player's friends, recent contacts and blocked players in the practice world. Two people ask the player to be friends.
#include "state/friends.h"

#include <algorithm>
#include <map>
#include <utility>

#include "base/text.h"
#include "practice/people.h"
#include "practice/player.h"
#include "practice/relations.h"
#include "proto/friends.pb.h"

namespace {

// The people of a list, by their unique ids. The value is 1, or the time of the last whisper; 0: removed or refused.
std::map<int, int>& listOf(const Player& player, int relation) {
  // The lists are kept apart by the relation's number in the key. A list that doesn't exist yet is
  // created empty.
  return player.character.grown["people " + std::to_string(relation)];
}

std::size_t mostIn(int relation) { return relation == friendsList ? 50 : 20; }

friends::Person told(const Person& person) {
  friends::Person told;
  told.set_szname(utf2asc(person.name));
  told.set_dwonlyid(idOf(person));
  told.set_dwlevel(person.level);
  // Whole division: level 59 gives 4, level 60 gives 5.
  told.set_viplevel(person.level / 12);
  told.set_btstate(!isAway(person));
  told.set_dwjob(person.job);
  told.set_btsex(person.sex);
  told.set_dwcombatscore(person.power());
  return told;
}

// Keeps the lists of one player and sends a list to the client whenever it changes. Entries aren't
// erased but set to 0, because a 0 among the friends also records that a request has been
// answered. Code that looks for a member of a list must therefore test the value, not just whether
// the id is there.
class Acquaintances {
 public:
  explicit Acquaintances(Player& player) : player(player) {
    if (player.character.veteran) {
      // This runs at each entry into the world. `try_emplace` leaves existing entries alone, so a
      // friend whom the player has removed (0) doesn't come back.
      for (const int person : {0, 1, 2, 5}) list(friendsList).try_emplace(idOf(people[person]), 1);
      for (const int person : {3, 8, 9}) list(recentList).try_emplace(idOf(people[person]), 1);
    }
    tell(friendsList);
    tell(blackList);
    friends::Statues statues;
    // Statues are numbered without gaps from `firstStatue`; the first one that honours nobody ends
    // the loop.
    for (int statue = firstStatue; const Person* honoured = honouredBy(statue); ++statue)
      (*statues.mutable_players())[statue] = told(*honoured);
    player.reply(statues);
  }

  void tell(int relation) {
    friends::FriendList people;
    people.set_bttype(relation);
    // Times are read back as unsigned, as `whisper` stores them, so that a time above the range of
    // int still sorts as late and not as negative.
    std::vector<std::pair<std::uint32_t, int>> listed;  // the latest first
    for (const auto& [id, since] : list(relation))
      if (since) listed.emplace_back(since, id);
    // Friends and blocked players all have the value 1, so the stable sort leaves them in the
    // order of their ids.
    std::ranges::stable_sort(listed, std::greater(), &std::pair<std::uint32_t, int>::first);
    // Whispers aren't limited when they are stored. Only the latest 20 are sent, which is why the
    // sorting must come first.
    if (relation == recentList && listed.size() > mostIn(relation)) listed.resize(mostIn(relation));
    for (const auto& [since, id] : listed)
      if (const Person* person = findPerson(id)) *people.add_friendlist() = told(*person);  // a later version knows more people
    player.reply(people);
  }
  // Adds a person to a list. Nobody can be a friend and blocked at the same time.
  void add(int relation, std::int64_t id) {
    if (!findPerson(id)) return;
    // Removed and refused people still have an entry, but take up no room.
    const std::size_t listed = std::ranges::count_if(list(relation), [](const auto& entry) { return entry.second != 0; });
    // Someone who is listed already may be added again to a full list. The check comes before the
    // removals below, so a refused request leaves the other list as it was.
    if (!has(relation, id) && listed >= mostIn(relation)) return void(refuse(player, Refusal::listFull));
    if (relation == blackList) remove(friendsList, id);
    if (relation == friendsList) remove(blackList, id);
    list(relation)[id] = 1;
    tell(relation);
  }
  void whisper(std::int64_t to) {
    list(recentList)[to] = static_cast<std::uint32_t>(systemTime());
    tell(recentList);
  }
  void remove(int relation, std::int64_t id) {
    // Writes a 0 even for an id that wasn't listed. Blocking someone who is no friend thus also
    // stops a later friend request from that person, since `ask` skips every id that has an entry.
    // The list is sent only if somebody was really taken off it.
    if (std::exchange(list(relation)[id], 0)) tell(relation);
  }
  // The person doesn't ask again. A friend stays a friend.
  void turnDown(std::int64_t id) { list(friendsList).try_emplace(id, 0); }

  void ask() {
    for (const int person : {4, 7}) {
      // `contains` and not `has`: a refused or removed person has an entry with 0 and must not ask
      // again.
      if (list(friendsList).contains(idOf(people[person]))) continue;  // the player has answered this request
      friends::FriendRequest request;
      *request.mutable_from() = told(people[person]);
      player.reply(request);
    }
  }
  // Finds any name that contains the given text. An empty text matches nobody, yet the client
  // still gets an answer, with an empty list.
  void search(const std::string& name) {
    friends::PlayersFound found;
    for (const Person* person : everybody())
      if (!name.empty() && std::string_view(person->name).find(name) != std::string_view::npos)
        *found.add_results() = told(*person);
    player.reply(found);
  }
  void recommend() {
    friends::FriendsRecommended recommended;
    for (const Person& person : people)
      if (!has(friendsList, idOf(person)) && !has(blackList, idOf(person))) *recommended.add_players() = told(person);
    player.reply(recommended);
  }

 private:
  std::map<int, int>& list(int relation) { return listOf(player, relation); }

  // Uses `find`, since `[]` would create an entry with 0, which `ask` takes for an answer.
  bool has(int relation, std::int64_t id) {
    const auto found = list(relation).find(id);
    return found != list(relation).end() && found->second;
  }

  Player& player;
};

const Feature acquaintances{[](Player& player) {
  const auto own = std::make_shared<Acquaintances>(player);
  player.listen(player.whispers, [own](std::int64_t to) { own->whisper(to); });
  player.on<friends::GetFriends>([own](const friends::GetFriends& request) { own->tell(request.bttype()); });
  player.on<friends::AddFriend>([own](const friends::AddFriend& request) { own->add(request.bttype(), request.dwonlyid()); });
  player.on<friends::DeleteFriend>(
      [own](const friends::DeleteFriend& request) { own->remove(request.bttype(), request.dwonlyid()); });
  player.on<friends::AnswerRequests>([own](const friends::AnswerRequests& answer) {
    // One answer may settle several requests, all in the same way.
    for (const std::int64_t id : answer.dwonlyid()) {
      if (answer.boagree()) own->add(friendsList, id);
      else own->turnDown(id);
    }
  });
  player.on<friends::SearchPlayer>([own](const friends::SearchPlayer& request) { own->search(asc2utf(request.szname())); });
  player.on<friends::RecommendFriends>([own](const friends::RecommendFriends&) { own->recommend(); });
  // The timer goes on, but the flag lets it ask just once per entry into the world. Requests left
  // unanswered are made again at the next entry.
  player.every(45, [own, asked = false]() mutable {
    if (!std::exchange(asked, true)) own->ask();
  });
}};

}  // namespace

bool isFriend(const Player& player, const Person& person) {
  // An entry alone doesn't make a friend, as its value may be 0.
  const std::map<int, int>& friends = listOf(player, friendsList);
  const auto found = friends.find(static_cast<int>(idOf(person)));
  return found != friends.end() && found->second;
}
