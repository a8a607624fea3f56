// Orders to go somewhere and do something there. The hero sets out as soon as he can move, and stops fighting for it. If he flies
// within the map, he goes on fighting where he lands.
//   travel({.to = {mapId, cell}, .arrive = [] { setAutoFight(true); }});
#pragma once
#include <functional>
#include <memory>
#include <optional>

#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"
#include "world/path.h"

struct Place {
  int mapId = 0;
  MapCell cell;
};

struct Road {
  Place to;
  int npcId = 0;  // the hero talks to this NPC when he has come near
  std::function<void()> arrive;
  // The server is asked to take the hero there first, and he walks the rest. If it refuses, he walks all the way.
  std::optional<Place> flight;
  // Or a request that takes the hero near in another way. He walks on from where he is set down, and stays if the server refuses.
  std::function<void()> transfer;
  enum Shoe { offered, notHere, keptForVips } shoe = offered;  // whether the HUD offers to fly him there
  int quest = 0;                                               // the quest for which he goes; 0: none
};
void travel(Road);
void forgetTransfer();  // cancels the order if it still waits for its `transfer`
// Flies to a place. The map of an event, without a cell, costs no flight.
Sent send_msg_2_69(const Place&, int npcId = 0);
// Whether the hero has a flight for this road. What goes on by itself leaves the player a third of the day's flights.
bool hasFlightFor(const Road&);
void travelSwiftly(Road);             // by flight if the hero has one, else on foot; for a quest only where no way leads there
bool isTooHard(const TableRow& map);  // whether the hero's level is too low for it; the server would refuse him

void travelToMap(int mapId);  // to its entrance, as travelSwiftly() does
// Asks the server to take the hero to a map that he has a right to, or out of such a map to town.
void send_msg_queryFlyMove(int mapId);

Place placeOfNpc(int npcId);
Road roadToNpc(int npcId);
void g_FindNPCandOpenPanel(int npcId, int quest = 0);  // walks to an NPC, wherever it stands, and talks

Place placeOfMonster(int monsterId);  // where the hero's class hunts it
std::string groundsForHisLevel();     // the monsters for the hero's level: "1001|1002"
// Sends the hero to one of them, as travelSwiftly() does, to fight there automatically.
void g_RecommendHangUp(int quest = 0);

// The present order to go somewhere, also while the hero waits to set out. nullptr: there is none, or the player leads him by
// hand. The HUD shows it, and offers to fly him to its end.
std::shared_ptr<const Road> roadAhead();
void flyAhead();                       // flies to the end of roadAhead()
inline PerLogin<int> errand;           // the quest for which the hero was sent out last; 0: for something else
inline PerLogin<bool> isSentByPlayer;  // whether the player has sent him out for that quest; otherwise it goes on by itself
