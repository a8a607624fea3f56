// The hero's present order, which fighting.cpp and travel.cpp carry out together. Only they include this file. To give an order,
// use travel() in travel.h, or the functions of fighting.h.
#pragma once
#include <memory>

#include "state/fighting.h"

struct Road;

struct Order {
  std::shared_ptr<const Road> road;  // where to go; empty: nowhere
  int foe = 0;                       // whom to fight, by the role's id in view; 0: nobody
  // How far the order is carried out:
  bool hasAsked = false;       // the server has been asked to take the hero there, or near
  bool isFetched = false;      // the server may still do so; until then, he goes on fighting
  bool isTaken = false;        // the server has done so
  MapCell from;                // where the hero has set out on foot
  bool isAtEnd = false;        // he has reached the end of his way
  double until = 0;            // run time at which he gives up
  Habit before;                // what he did before, and goes on with later
  bool isForNextLife = false;  // given to a dead hero; he sets out after his revival
};
inline PerLogin<Order> order;

void followRoad();  // takes the next step of the road
bool isFetched();   // whether the server has still to take the hero there, or near
bool isLed();       // whether the player leads the hero by hand
bool isOnBattleground();
bool walk(int mapId, MapCell, int butFor = 0);  // stops `butFor` steps before the cell; false: there is no way, or no need
