// Whom the player knows in the practice world. Two of the others would like to be his friends.
#include "state/friends.h"

#include "base/text.h"
#include "practice/people.h"
#include "practice/player.h"
#include "proto/friends.pb.h"

namespace {

friends::Person told(const Person& person) {
  friends::Person told;
  told.set_szname(utf2asc(person.name));
  told.set_dwonlyid(idOf(person));
  told.set_dwlevel(person.level);
  told.set_viplevel(person.level / 12);
  told.set_btstate(idOf(person) % 3 != 0);
  told.set_dwjob(person.job);
  told.set_btsex(person.sex);
  told.set_dwcombatscore(person.power);
  return told;
}

class Acquaintances {
 public:
  explicit Acquaintances(Player& player) : player(player) {
    if (known(friendsList).empty()) {
      for (const int person : {0, 1, 2, 5}) note(friendsList, idOf(people[person]), true);
      for (const int person : {3, 8, 9}) note(recentList, idOf(people[person]), true);
    }
    tell(friendsList);
    tell(blackList);
    friends::Statues statues;
    for (int statue = firstStatue; const Person* honoured = honouredBy(statue); ++statue)
      (*statues.mutable_players())[statue] = told(*honoured);
    player.reply(statues);
  }

  void tell(int relation) {
    friends::FriendList list;
    list.set_bttype(relation);
    for (const auto& [id, isThere] : known(relation))
      if (const Person* person = isThere ? findPerson(id) : nullptr) *list.add_friendlist() = told(*person);
    player.reply(list);
  }
  // Nobody is a friend whom the player doesn't want to hear.
  void add(int relation, std::int64_t id) {
    if (!findPerson(id)) return;
    if (relation == blackList) remove(friendsList, id);
    if (relation == friendsList) remove(blackList, id);
    note(relation, id, true);
    tell(relation);
  }
  void remove(int relation, std::int64_t id) {
    if (!isIn(relation, id)) return;
    note(relation, id, false);
    tell(relation);
  }

  void ask() {
    for (const int person : {4, 7}) {
      friends::FriendRequest request;
      *request.mutable_from() = told(people[person]);
      player.reply(request);
    }
  }
  void search(const std::string& name) {
    friends::PlayersFound found;
    for (const Person& person : people)
      if (std::string_view(person.name).find(name) != std::string_view::npos) *found.add_results() = told(person);
    player.reply(found);
  }
  void recommend() {
    friends::FriendsRecommended recommended;
    for (const Person& person : people)
      if (!isIn(friendsList, idOf(person)) && !isIn(blackList, idOf(person)))
        *recommended.add_players() = told(person);
    player.reply(recommended);
  }

 private:
  // By their ids; who has been taken off a list stays known there.
  std::map<int, int>& known(int relation) {
    return player.character.grown["relation " + std::to_string(relation)];
  }
  bool isIn(int relation, std::int64_t id) { return known(relation)[static_cast<int>(id)] != 0; }
  void note(int relation, std::int64_t id, bool isThere) { known(relation)[static_cast<int>(id)] = isThere; }

  Player& player;
};

const Feature acquaintances{[](Player& player) {
  const auto own = std::make_shared<Acquaintances>(player);
  player.on<friends::GetFriends>([own](const friends::GetFriends& request) { own->tell(request.bttype()); });
  player.on<friends::AddFriend>(
      [own](const friends::AddFriend& request) { own->add(request.bttype(), request.dwonlyid()); });
  player.on<friends::DeleteFriend>(
      [own](const friends::DeleteFriend& request) { own->remove(request.bttype(), request.dwonlyid()); });
  player.on<friends::AnswerRequests>([own](const friends::AnswerRequests& answer) {
    for (const std::int64_t id : answer.dwonlyid())
      if (answer.boagree()) own->add(friendsList, id);
  });
  player.on<friends::SearchPlayer>(
      [own](const friends::SearchPlayer& request) { own->search(asc2utf(request.szname())); });
  player.on<friends::RecommendFriends>([own](const friends::RecommendFriends&) { own->recommend(); });
  player.every(45, [own, asked = false]() mutable {
    if (!std::exchange(asked, true)) own->ask();
  });
}};

}  // namespace
