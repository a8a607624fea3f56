/*
 * Keeps the lists of relations, the waiting friend requests and the players shown by statues in
 * step with the server, and sends the player's requests. Persons are read through takeChanges,
 * which copies the fields that are present, so the same code serves whole records and partial
 * updates. Lists and waiting requests are stored before their event is raised, while search
 * results and recommendations travel in the event itself. Names are converted on the way in and
 * out, so names compared here must be in the converted form.
 */
#include "state/friends.h"

#include <algorithm>

#include "base/messages.h"
#include "base/text.h"
#include "proto/friends.pb.h"

namespace {

void takeChanges(const friends::Person& told, FriendRecord& record) {
  if (told.has_szname()) record.szName = asc2utf(told.szname());
  if (told.has_dwonlyid()) record.dwOnlyId = told.dwonlyid();
  if (told.has_dwlevel()) record.dwLevel = told.dwlevel();
  if (told.has_viplevel()) record.vipLevel = told.viplevel();
  if (told.has_btstate()) record.btState = told.btstate();
  // A job outside 0 to 2 is pulled into that range: 5 becomes 2.
  if (told.has_dwjob()) record.dwJob = std::clamp(told.dwjob(), 0, 2);
  if (told.has_btsex()) record.btSex = told.btsex();
  if (told.has_dwcombatscore()) record.dwCombatScore = told.dwcombatscore();
  if (told.has_npeaklevel()) record.nPeakLevel = told.npeaklevel();
}
FriendRecord read(const friends::Person& told) {
  FriendRecord record;
  takeChanges(told, record);
  return record;
}
FriendRecords readAll(const auto& told) {
  FriendRecords records;
  for (const friends::Person& person : told) records.push_back(read(person));
  return records;
}

const On<friends::FriendList> listTold{[](const friends::FriendList& told) {
  // Replaces the whole list of this relation, so people whom the message no longer names
  // disappear.
  FriendInfo->lists[told.bttype()] = readAll(told.friendlist());
  friendsChanged();
  // Who has become a friend in another way no longer waits for an answer.
  const auto isFriend = [](const FriendRecord& asker) { return FriendInfo->isIn(friendsList, asker.szName); };
  // erase_if returns how many requests it removed, so no event is raised when there were none.
  if (std::erase_if(FriendInfo->FriendAddMsg, isFriend)) friendRequestsChanged();
}};

const On<friends::FriendChanged> oneTold{[](const friends::FriendChanged& told) {
  FriendRecords& list = FriendInfo->lists[told.bttype()];
  const auto known = std::ranges::find(list, asc2utf(told.friendinfo().szname()), &FriendRecord::szName);
  // The change is matched by name. For someone not on the list it may hold too few fields for a
  // record, so the whole list is asked for and arrives in listTold.
  if (known == list.end()) return g_sendMsgGetFriends(Relation(told.bttype()));
  takeChanges(told.friendinfo(), *known);
  friendsChanged();
}};

const On<friends::FriendRequest> asked{[](const friends::FriendRequest& told) {
  FriendRecords& waiting = FriendInfo->FriendAddMsg;
  if (std::ranges::count(waiting, told.from().dwonlyid(), &FriendRecord::dwOnlyId)) return;  // told again
  if (FriendInfo->isIn(friendsList, asc2utf(told.from().szname()))) return;
  waiting.push_back(read(told.from()));
  friendRequestsChanged();
}};
const On<friends::Statues> statuesTold{[](const friends::Statues& told) {
  // Replaces the records of the NPCs named here and keeps the others; no event is raised.
  for (const auto& [npc, player] : told.players()) (*statues)[npc] = read(player);
}};
const On<friends::PlayersFound> found{[](const friends::PlayersFound& told) { playersFound(readAll(told.results())); }};
const On<friends::FriendsRecommended> recommended{
    [](const friends::FriendsRecommended& told) { friendsRecommended(readAll(told.players())); }};

}  // namespace

bool Friends::isIn(Relation relation, std::string_view name) const {
  const auto list = lists.find(relation);
  // A relation whose list hasn't been told counts as empty; find, unlike [], adds no entry.
  return list != lists.end() && std::ranges::find(list->second, name, &FriendRecord::szName) != list->second.end();
}

void g_sendMsgGetFriends(Relation relation) {
  friends::GetFriends request;
  request.set_bttype(relation);
  send(request);
}
void g_sendMsgAddFriend(Relation relation, std::string_view name, std::int64_t onlyId) {
  friends::AddFriend request;
  request.set_bttype(relation);
  request.set_szname(utf2asc(name));
  request.set_dwonlyid(onlyId);
  send(request);
}
void g_sendMsgDeleteFriend(Relation relation, const FriendRecord& record) {
  friends::DeleteFriend request;
  request.set_bttype(relation);
  request.set_dwonlyid(record.dwOnlyId);
  send(request);
}
Sent g_sendMsgAllFriendAdd(const FriendRecords& requests, bool agree) {
  friends::AnswerRequests answer;
  answer.set_boagree(agree);
  // One answer covers all requests passed in, with the same yes or no; FriendAddMsg isn't changed
  // here.
  for (const FriendRecord& request : requests) answer.add_dwonlyid(request.dwOnlyId);
  return send(answer);
}
void g_sendMsgSearchFriend(std::string_view name) {
  friends::SearchPlayer request;
  request.set_szname(utf2asc(name));
  send(request);
}
void Send_Msg_10_28() { send(friends::RecommendFriends()); }
