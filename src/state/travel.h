// Sends the hero somewhere, and acts when he is there. Automatic fighting ends, and he sets out as soon as he
// can move. One road at a time: a new one takes the place of the one before, and so does any other order.
//   travel({.to = {mapId, cell}, .arrive = [] { setAutoFight(true); }});
#pragma once
#include <functional>
#include <memory>
#include <optional>

#include "base/path.h"
#include "base/per_login.h"
#include "base/request_end.h"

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
};
void travel(Road);
void forgetRoad();  // on which he waits to set out
void forgetTransfer();  // the same, if the server is to take him near in another way than by flight
// Events take him to their map by themselves: without a cell, and it costs no flight.
Sent send_msg_2_69(const Place&, int npcId = 0);
void travelSwiftly(Road);  // by flight while he has any left today

void travelToMap(int mapId);  // to its entrance, by flight while he has any left today
// Asks the server to take him there at once: to a map that he has a right to, or out of one to town.
void send_msg_queryFlyMove(int mapId);

Place placeOfNpc(int npcId);
Road roadToNpc(int npcId);
void g_FindNPCandOpenPanel(int npcId);  // walks to an NPC, wherever it stands, and talks

Place placeOfMonster(int monsterId);  // where the hero's class hunts it
// To a place where his level hunts, by flight while he has any left today; there he fights by himself.
void g_RecommendHangUp();

// The road that he is on, or waits to set out on; nothing when he has arrived or goes elsewhere. For the mark
// that says so, and the shoe that flies him to its end.
std::shared_ptr<const Road> roadAhead();
void flyAhead();  // to the end of that road, which remains the same one
inline PerLogin<int> roadsTaken;  // so many by now
