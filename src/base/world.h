// The world as the player sees it, below all screens. What the server tells of it arrives here.
#pragma once
#include <vector>

#include "base/path.h"
#include "base/roles.h"

// The hero stands on another map, or elsewhere on the same one. All others are out of view.
void enterMap(int mapId, MapCell cell);
void MapCls();  // takes the map away

// The record of a role that comes into view, or is there already, for the caller to fill.
Role& roleAppears(int id);
HeroRecord& heroAppears(int id);
void roleMoves(int id, const std::vector<MapCell>& path);
void roleLeaves(int id);

// The role that the player has selected, 0 none.
int GetSeletedTarget();
void SetTouchPlayer_UI_TargetSelet(int roleId);
void CancelNowSelected();
