// The game world below all screens, and the functions by which the server's messages change it.
#pragma once
#include <optional>
#include <vector>

#include "world/roles.h"

// Puts the hero on a map, or on another cell of the present one. All other roles leave the view.
void enterMap(int mapId, MapCell);
inline Event<> mapEntered;
inline Event<> mapChanged;    // only for another map, not for a revival or a flight within the same one
inline double mapToldAt = 0;  // run time at which the server last took the hero to a map
// While a camera flies over the map, a change of map waits. Roles that appear meanwhile belong to the new map.
void holdMap(bool);
void MapCls();  // takes the map away

// Whether the role belongs to the hero's team or guild.
bool isFriend(const Role&);
// Roles that hide are visible only to friends.
bool canBeSeen(const Role&);

// Returns the record of a role, for the caller to fill. If the role wasn't in view, the record is new.
Role& roleAppears(int id);
HeroRecord& heroAppears(int id);
// The role walks along these cells. The hero is moved by the client itself, so he is put at the end of the path at once.
void roleMoves(int id, const std::vector<MapCell>& path);
void roleLeaves(int id);
struct Blow {
  int attacker = 0, target = 0;
  int damage = 0;  // 0: it has missed; below 0 it heals
  bool critical = false;
  int skill = 0;  // "技能编号|nSkillID"; 0: unknown
};
inline bool NO_GUILDS = false;  // hides the guild names over the roles' heads
void roleStruck(const Blow&);   // only shows the blow; the roles' health comes in messages of its own

// The scene point that the screen shows instead of the hero, while a camera flies over the map.
inline std::optional<Vec2> cameraPlace;
