// The world as the player sees it, below all screens. What the server tells of it arrives here.
#pragma once
#include <optional>
#include <vector>

#include "base/roles.h"

// The hero stands on another map, or elsewhere on the same one. All others are out of view.
void enterMap(int mapId, MapCell);
inline Event<> mapEntered;
inline Event<> mapChanged;  // only for another map: a revival, or a flight within it, is none
inline double mapToldAt = 0;  // when the server last took him to one, in run time
// While a camera flies over the map, a change waits for its end. Roles that appear meanwhile are on the new one.
void holdMap(bool);
void MapCls();  // takes the map away

// Somebody of the hero's team or guild, whomever he attacks at the moment.
bool isFriend(const Role&);
// Somebody who hides is seen by his friends alone.
bool canBeSeen(const Role&);

// The record of a role for the caller to fill: that of a role in view, or a new one.
Role& roleAppears(int id);
HeroRecord& heroAppears(int id);
// The cells that it walks along. The hero walks by himself: he is put where the path ends.
void roleMoves(int id, const std::vector<MapCell>& path);
void roleLeaves(int id);
struct Blow {
  int attacker = 0, target = 0;
  int damage = 0;  // 0: it has missed; below 0 it heals
  bool critical = false;
};
inline bool NO_GUILDS = false;  // nobody bears the name of his guild
void roleStruck(const Blow&);  // shows it; who is hurt or dead is told as the roles' health

// Where the player looks instead of at his hero, in the scene: while a camera flies over the map.
inline std::optional<Vec2> cameraPlace;
