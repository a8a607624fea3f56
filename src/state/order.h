// The hero's order, which fighting.cpp and travel.cpp carry out together. Whoever wants to give one finds travel() in travel.h, and
// the others in fighting.h.
#pragma once
#include <memory>

#include "state/fighting.h"

struct Road;

struct Order {
  std::shared_ptr<const Road> road;  // to go there
  int foe = 0;                       // to fight this one, by his id in view
  // How far he is with it.
  bool hasAsked = false;   // the server to take him nearer
  bool isFetched = false;  // it may still do so; until then he fights on
  bool isTaken = false;    // it has
  MapCell from;            // where he has set out on foot
  bool isAtEnd = false;    // of his way
  double until = 0;        // in run time: then he gives up
  Habit before;            // which he has left for the road
  bool isForNextLife = false;  // given to a dead hero, who sets out once he lives again
};
inline PerLogin<Order> order;

void followRoad();  // the next step of it
bool isFetched();   // the server is to take him there, or near
bool isLed();       // by the player's hand
bool isOnBattleground();
bool walk(int mapId, MapCell, int butFor = 0);  // so many steps; false: he needn't, or no way leads there
