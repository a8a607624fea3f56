/*
 * Keeps the client's picture of the pavilion defence in step with the server. Incoming messages
 * are turned into the shared records DefendSwordInfo, defence and defendRewards, and events then
 * tell the screens what to read again. The requests further down only build a message and send it;
 * their effect shows when the server's answer arrives. Player names are converted with asc2utf on
 * the way in and with utf2asc on the way out, so that the records hold them as shown.
 */
#include "state/pavilion.h"

#include <algorithm>

#include "base/messages.h"
#include "base/requests.h"
#include "base/screen_stack.h"
#include "base/text.h"
#include "proto/pavilion.pb.h"
#include "world/roles.h"

namespace {

const Table mydb_zuduifb_tbl{"zuduifb"};

// Some servers give a free place this name instead of none.
constexpr std::string_view freePlace = "等待加入";

// Brings a told number into 0 to 2, since the result is used as an index into the three
// difficulties: 3 becomes HELL, -1 becomes NORMAL.
int difficultyIn(int told) { return std::clamp<int>(told, NORMAL, HELL); }

// Entries without an item id are dropped, so the list may be shorter than the one in the message.
std::vector<Drop> read(const google::protobuf::RepeatedPtrField<pavilion::Reward>& told) {
  std::vector<Drop> rewards;
  for (const pavilion::Reward& reward : told)
    if (reward.itemid()) rewards.push_back({reward.itemid(), reward.itemcount()});
  return rewards;
}

// Free places are dropped wherever they stand, the owner moves to the front, and empty members
// then fill the room up. Three named players thus give five entries, the last two with an empty
// name, which is what players() leaves out.
DefendRoom read(const pavilion::Room& told) {
  DefendRoom room{told.index(), told.requirescore(), {}};
  for (const auto& member : told.members()) {
    std::string name = asc2utf(member.name());
    if (name.empty() || name == freePlace) continue;
    room.members.push_back({std::move(name), member.ismaster(), member.lev(), member.peaklev(), std::clamp(member.job(), 0, 2),
                            member.sex(), member.fightscorre(), member.onlyid()});
  }
  std::ranges::stable_partition(room.members, &DefendMember::ismaster);
  // The larger number wins, so that resize only ever adds places and cuts nobody off if more than
  // five are told.
  const std::size_t places = std::max<std::size_t>(room.members.size(), DefendSwordRecord::MAX_MEMBER);
  room.members.resize(places);
  return room;
}

const On<pavilion::Difficulties> difficultiesTold{[](const pavilion::Difficulties& told) {
  // Bounded by the array as well as by the message; difficulties that the message leaves out keep
  // what was known.
  for (int i = 0; i < std::min(told.difficulties_size(), HELL + 1); ++i) {
    const auto& one = told.difficulties(i);
    DefendSwordInfo->difficulties[i] = {one.mytimes(), one.wined(), one.suggestplayernum(), read(one.awards())};
  }
  defendSwordChanged();
}};

// A late answer may be about a difficulty that the player has left.
const On<pavilion::Rooms> roomsTold{[](const pavilion::Rooms& told) {
  if (told.difficulty() != DefendSwordInfo->difficulty) return;
  DefendSwordInfo->rooms.clear();
  // Set even if the list is empty, which tells "no rooms" apart from "not answered yet".
  DefendSwordInfo->roomsKnown = true;
  for (const pavilion::Room& room : told.rooms()) DefendSwordInfo->rooms.push_back(read(room));
  defendRoomsChanged();
}};

const On<pavilion::OwnRoom> ownRoomTold{[](const pavilion::OwnRoom& told) {
  // Has to be worked out before the next line replaces the room, as it compares the old state with
  // the new one.
  const bool isIn = told.has_room(), leaves = DefendSwordInfo->isIamInARoom() && !isIn;
  DefendSwordInfo->room = isIn ? std::optional(read(told.room())) : std::nullopt;
  DefendSwordInfo->myDifficulty = isIn ? difficultyIn(told.difficulty()) : -1;
  if (leaves) Send_Msg_28_34(DefendSwordInfo->difficulty);  // the known list may still contain the room that he has left
  defendRoomsChanged();
}};

const On<pavilion::Refused> refused{[](const pavilion::Refused& told) {
  constexpr std::string_view reasons[] = {"操作失败",     "房间人数已满",         "战力不足，无法加入该房间",
                                          "房间已不存在", "今日剩余通关次数不足", "暂无可加入的房间",
                                          alreadyInRoom};
  // Numbers outside 1 to 6 fall back to the first text, the general failure, instead of reading
  // past the array.
  const int reason = told.reason();
  PushMsg(reasons[reason > 0 && reason < std::ssize(reasons) ? reason : 0]);
  refuseRequest();
  if (!DefendSwordInfo->isIamInARoom()) Send_Msg_28_34(DefendSwordInfo->difficulty);  // the known list is out of date
}};

// There is one invitation for each leader. A repeated one overwrites the earlier in place, so it
// keeps its position in the queue.
const On<pavilion::Invitation> invited{[](const pavilion::Invitation& told) {
  std::vector<DefendInvitation>& waiting = DefendSwordInfo->temmTbl;
  const DefendInvitation invitation{asc2utf(told.leadername()), difficultyIn(told.hardtype()), told.index()};
  const auto known = std::ranges::find(waiting, invitation.leadername, &DefendInvitation::leadername);
  if (known == waiting.end()) waiting.push_back(invitation);
  else *known = invitation;  // it may lead to another room now
  defendInvitationsChanged();
}};
const On<pavilion::Declined> declined{[](const pavilion::Declined& told) { defendInvitationDeclined(asc2utf(told.name())); }};

const On<pavilion::Defence> defenceTold{[](const pavilion::Defence& told) {
  // Stores the new state and yields the old one, so that inDefence is raised only on a change and
  // not with every message.
  const bool wasInside = std::exchange(defence->inside, told.inside());
  if (!told.inside()) {
    if (wasInside) inDefence(false);
    return defenceChanged();
  }
  // The whole record is written anew. One is taken off the number of monster ids, but not below
  // zero: five ids give 4 monsters, none gives 0. The told remaining time becomes a moment in run
  // time: 30 told at 100 gives 130.
  constexpr int mostWaves = 1000;
  *defence = {.inside = true,
              .flaghpnow = told.flaghpnow(),
              .flaghpmax = told.flaghpmax(),
              .wave = std::clamp(told.wave(), 0, mostWaves),
              .wavemax = told.wavemax(),
              .prizegot = told.prizegot(),
              .monsters = std::max(told.monsterid_size() - 1, 0),
              .endsAt = told.instimelong() > 0 ? runTime() + told.instimelong() : 0,
              .difficulty = difficultyIn(told.difficulty())};
  // The rewards of the previous defence go before the event, so that its listeners find an empty
  // map.
  if (!wasInside) {
    defendRewards->clear();
    inDefence(true);
  }
  defenceChanged();
}};
// The first message about a wave counts; a repeated one neither changes the rewards nor raises the
// event.
const On<pavilion::WaveReward> rewardTold{[](const pavilion::WaveReward& told) {
  if (defendRewards->try_emplace(told.wave(), read(told.rewards())).second) defendRewardsChanged();
}};
const On<pavilion::DefenceEnds> ended{[](const pavilion::DefenceEnds&) { defenceEnds(); }};

}  // namespace

// The pointer leads into members, so it is valid only until that vector changes or the room goes
// away.
const DefendMember* DefendRoom::owner() const {
  const auto found = std::ranges::find(members, true, &DefendMember::ismaster);
  return found == members.end() ? nullptr : &*found;
}
int DefendRoom::players() const {
  return static_cast<int>(std::ranges::count_if(members, [](const DefendMember& member) { return !member.name.empty(); }));
}

// The new difficulty has to be stored before the answer arrives, because roomsTold ignores rooms
// of any other. The old rooms go before the event, so that no listener shows them under the new
// difficulty.
void DefendSwordRecord::ChangeDifficulty(int wanted) {
  difficulty = difficultyIn(wanted);
  rooms.clear();
  roomsKnown = false;
  defendSwordChanged();
  Send_Msg_28_34(difficulty);
}
// The argument is used as an index unchecked and must be 0 to 2. HARD, for example, needs clears
// left on HARD and a victory on NORMAL; the test for NORMAL comes first so that index -1 isn't
// read.
bool DefendSwordRecord::canChoose(int wanted) const {
  return difficulties[wanted].mytimes > 0 && (wanted == NORMAL || difficulties[wanted - 1].wined);
}

void DefendSwordRecord::ChangeCanGetIn(bool on) {
  onlyShowCanGetIn = on;
  defendSwordChanged();
}
std::vector<DefendRoom> DefendSwordRecord::roomList() const {
  std::vector<DefendRoom> list = rooms;
  if (onlyShowCanGetIn)
    std::erase_if(list, [power = PlayerPool.getHero()->nFighting](const DefendRoom& room) {
      // A room that asks for exactly the hero's power stays in the list.
      return room.players() >= MAX_MEMBER || room.requirescore > power;
    });
  return list;
}

bool DefendSwordRecord::isIamMaster() const {
  const DefendMember* owner = room ? room->owner() : nullptr;
  return owner && owner->name == PlayerPool.getHero()->fullname;
}
// The hero's own room is looked at separately, since the list covers just the difficulty that the
// lobby shows. An empty name would match a free place.
bool DefendSwordRecord::isInAnyRoom(std::string_view player) const {
  const auto isIn = [&](const DefendRoom& room) {
    return std::ranges::find(room.members, player, &DefendMember::name) != room.members.end();
  };
  return (room && isIn(*room)) || std::ranges::any_of(rooms, isIn);
}

// --- Requests

void Send_Msg_28_34(int difficulty) {
  pavilion::QueryRooms query;
  query.set_kind(0);
  query.set_difficulty(difficulty);
  send(query);
}
void Send_Msg_28_37(const DefendRoom& room, int difficulty, std::string_view invitee) {
  pavilion::Invite invite;
  invite.set_room(room.index);
  invite.set_difficulty(difficulty);
  if (const DefendMember* owner = room.owner()) invite.set_owner(utf2asc(owner->name));
  invite.set_kind(invitee.empty() ? 1 : 2);
  if (!invitee.empty()) invite.set_invitee(utf2asc(invitee));
  send(invite);
}
// The owner is left unset when empty. Unlike the other requests, this one hands the result of send
// to its caller.
Sent Send_Msg_28_38(int room, std::string_view owner, int difficulty) {
  pavilion::JoinRoom join;
  join.set_room(room);
  if (!owner.empty()) join.set_owner(utf2asc(owner));
  join.set_difficulty(difficulty);
  return send(join);
}
void Send_Msg_28_40(int difficulty) {
  pavilion::CreateRoom create;
  create.set_difficulty(difficulty);
  send(create);
}
void Send_Msg_28_42(int room, std::int64_t power) {
  pavilion::RequirePower require;
  require.set_room(room);
  require.set_power(power);
  send(require);
}
void Send_Msg_28_44(int room, std::string_view member) {
  pavilion::RemoveMember remove;
  remove.set_room(room);
  remove.set_member(utf2asc(member));
  send(remove);
}
void Send_Msg_28_46() { send(pavilion::LeaveRoom()); }
void Send_Msg_28_47() { send(pavilion::StartDefence()); }
void g_sendMsg_28_126(std::string_view owner) {
  pavilion::Decline decline;
  decline.set_owner(utf2asc(owner));
  decline.set_invitee(utf2asc(PlayerPool.getHero()->fullname));
  send(decline);
}

// --- The fight

std::vector<Drop> rewardsOfWave(int difficulty, int wave) {
  std::vector<Drop> rewards;
  const std::string both = mydb_zuduifb_tbl[(difficulty + 1) * std::max(wave, 1)]["波数奖励"];
  // Entries are separated by "|", and each joins an item and a count with "-": "7-2|9-1" gives 2
  // of item 7 and 1 of item 9.
  for (const Cell entry : Split(both, "|")) rewards.push_back({Split(entry, "-")[0], Split(entry, "-")[1]});
  return rewards;
}
