// The order to go somewhere, and to do something there. He sets out as soon as he can move, and leaves his fight for it; who
// flies goes on with it where he lands.
//   travel({.to = {mapId, cell}, .arrive = [] { setAutoFight(true); }});
#pragma once
#include <functional>
#include <memory>
#include <optional>

#include "base/path.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"

struct Place {
  int mapId = 0;
  MapCell cell;
};

struct Road {
  Place to;
  int npcId = 0;  // the hero talks to this NPC when he has come near
  std::function<void()> arrive;
  // The server is asked to take him there first, and he walks the rest. If it refuses, he walks all the way.
  std::optional<Place> flight;
  // Or else asks it to take him near in another way. He walks on from wherever he is set down, and stays if it refuses.
  std::function<void()> transfer;
  enum Shoe { offered, notHere, keptForVips } shoe = offered;  // whether the HUD's shoe flies him there
  int quest = 0;  // for which he goes there
};
void travel(Road);
void forgetTransfer();  // the order, if the server is to take him near in another way than by flight, and hasn't yet
// Events take him to their map by themselves: without a cell, and it costs no flight.
Sent send_msg_2_69(const Place&, int npcId = 0);
void travelSwiftly(Road);  // by flight while he has any left today
bool isTooHard(const TableRow& map);  // the server lets nobody in below its level

void travelToMap(int mapId);  // to its entrance, by flight while he has any left today
// Asks the server to take him there at once: to a map that he has a right to, or out of one to town.
void send_msg_queryFlyMove(int mapId);

Place placeOfNpc(int npcId);
Road roadToNpc(int npcId);
void g_FindNPCandOpenPanel(int npcId, int quest = 0);  // walks to an NPC, wherever it stands, and talks

Place placeOfMonster(int monsterId);  // where the hero's class hunts it
std::string groundsForHisLevel();  // the monsters that a hero of his level hunts, as the table names them
// To one of them, by flight while he has any left today; there he fights by himself.
void g_RecommendHangUp(int quest = 0);

// That order, also while he waits to set out; nothing when he has arrived or goes elsewhere. For the mark that says so, and
// the shoe that flies him to its end.
std::shared_ptr<const Road> roadAhead();
void flyAhead();  // to the end of that road, which remains the same one
inline PerLogin<int> errand;  // the quest for which he has been sent out last; 0 something else
