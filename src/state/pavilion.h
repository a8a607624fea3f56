// The pavilion defence: its three difficulties, the rooms in which players meet for it, and the fight itself.
#pragma once
#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "state/dungeons.h"

enum ENUM_DIFFICULTY { NORMAL, HARD, HELL };
inline constexpr std::string_view ENUM_DIFFICULTY_NAME[] = {"普通", "困难", "炼狱"};
inline constexpr std::string_view alreadyInRoom = "您已在其他房间，请先退出";

struct DefendMember {
  std::string name;  // as shown; empty: a free place
  bool ismaster = false;
  int lev = 0, peaklev = 0, job = 0, sex = 0;
  std::int64_t fightscorre = 0, onlyid = 0;
};

struct DefendRoom {
  int index = 0;
  std::int64_t requirescore = 0;  // fight power that the owner asks for
  std::vector<DefendMember> members;
  const DefendMember* owner() const;  // nullptr in a broken record
  int players() const;                // without the free places
};

struct DefendInvitation {
  std::string leadername;  // as shown
  int hardtype = 0, index = 0;
};

struct DefendSwordRecord {
  static constexpr int MAX_MEMBER = 5;

  struct Difficulty {
    int mytimes = 0;           // clears left today
    bool wined = false;        // the hero has cleared it, which unlocks the next one
    int suggestPlayerNum = 0;  // 0: not known
    std::vector<Drop> awards;
  };
  std::array<Difficulty, 3> difficulties;
  int difficulty = NORMAL;  // the one that the lobby shows
  bool onlyShowCanGetIn = false;

  std::vector<DefendRoom> rooms;  // of that difficulty, as the server has told them
  bool roomsKnown = false;
  std::optional<DefendRoom> room;         // the room in which the hero is
  int myDifficulty = -1;                  // of the hero's room; -1: none
  std::vector<DefendInvitation> temmTbl;  // invitations that the player hasn't answered, the oldest first

  int GetDifficulty() const { return difficulty; }
  void ChangeDifficulty(int);  // and asks for its rooms
  bool canChoose(int difficulty) const;
  const std::vector<Drop>& getAwardList() const { return difficulties[difficulty].awards; }
  bool GetOnlyCanGetIn() const { return onlyShowCanGetIn; }
  void ChangeCanGetIn(bool on);
  std::vector<DefendRoom> roomList() const;  // the rooms that pass the filter

  bool isIamInARoom() const { return room.has_value(); }
  bool isIamMaster() const;
  bool isInAnyRoom(std::string_view player) const;
};
inline PerLogin<DefendSwordRecord> DefendSwordInfo;
inline Event<> defendSwordChanged;
inline Event<> defendRoomsChanged;  // only the rooms have changed
inline Event<> defendInvitationsChanged;
inline Event<std::string> defendInvitationDeclined;  // the player who has declined

void Send_Msg_28_34(int difficulty);                                                    // asks for the rooms of a difficulty
void Send_Msg_28_37(const DefendRoom&, int difficulty, std::string_view invitee = {});  // without an invitee, calls everybody
inline constexpr int anyRoom = -1;
Sent Send_Msg_28_38(int room, std::string_view owner, int difficulty);  // joins a room
void Send_Msg_28_40(int difficulty);                                    // creates a room
void Send_Msg_28_42(int room, std::int64_t power);                      // sets the fight power that the owner asks for
void Send_Msg_28_44(int room, std::string_view member);                 // sends a member away
void Send_Msg_28_46();                                                  // leaves the room
void Send_Msg_28_47();                                                  // begins the defence
void g_sendMsg_28_126(std::string_view owner);                          // declines the owner's invitation

// --- The fight
struct Defence {
  bool inside = false;
  std::int64_t flaghpnow = 0, flaghpmax = 0;  // the pavilion's life
  int wave = 0, wavemax = 0;                  // 0 before the first
  bool prizegot = false;                      // today's reward for this wave has been paid
  int monsters = 0;                           // monsters that are left
  double endsAt = 0;                          // in run time; 0: not told
  int difficulty = NORMAL;
};
inline PerLogin<Defence> defence;
inline PerLogin<std::map<int, std::vector<Drop>>> defendRewards;  // by wave; kept until the next defence begins
inline Event<bool> inDefence;                                     // whether the hero is in a defence now
inline Event<> defenceChanged, defenceEnds, defendRewardsChanged;

std::vector<Drop> rewardsOfWave(int difficulty, int wave);  // the two rewards of a wave
