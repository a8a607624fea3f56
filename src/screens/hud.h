// The head-up display: what lies over the world for as long as the hero is in it. It opens and closes by
// itself, and what is asked of it while it is closed has no effect. What no screen here calls is there for an operator's own.
#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "engine/ref.h"

NodeRef UI_MainUI_2();  // the panel at the left
NodeRef UI_MainUI_3();  // the icons along the top, with the map box
NodeRef UI_MainUI_4();  // the bar at the bottom

// --- The left panel. What it shows of the hero and his quests it keeps up to date by itself; a change of his
// fight power is celebrated once no screen covers the world.
NodeRef MainUI_2_MainNode();
void UpdateFightValue(std::int64_t from, std::int64_t to);  // the celebration has arrived
void g_setVisible_HeadInfo(bool visible);
std::string getFormatTime_min(double seconds);  // 2时5分, rounded up; "" for nothing

// Its quest box. The icons above the globe go with it, unless they are kept.
void g_setVisiableMissionBox(bool visible, bool keepsNotices = false);
void g_setMissionBoxTouch(bool covered);          // a ring's instance leaves no room for other quests
void g_setVisibleBossBtn(bool visible);           // the team's tab
void g_setMissionBtnClickType(int tab);           // as a tap does: 1 quests, 2 the team
void g_setMissionBoxStyle(int style);             // 1 a list, 2 three quests at a time
void UpdateUI_MainUI_2_MoveRight();               // brings it back at once if the player has put it aside
void g_UpdateCurMissionBox();                     // something has changed that only its screen knows
int g_GetClickMissionID();                        // what the player has chosen there, -1 nothing
void g_openPanelResTipsByMissionID(int questId);  // the ways to what this quest asks for

void g_ShowActionMedalInMingFight(int points);  // points won in a war between servers fly in

// Above the globe, an icon for each kind of thing that waits for the player, by its tag. It shows while the count is above
// 0; what is told while the HUD is closed isn't lost.
enum class Shortcut {
  redPackets = 18413,
  letters = 17318,
  friendRequests = 51222,
  friendSuggestions = 60938,
  guildApplicants = 9563,
  team = 46185,  // who asks or invites
  newItems = 16690,
  nineDragonWall = 11815,
  spiritTree = 64399,
  threeVersusRequests = 48319,
  threeVersusInvitations = 53375,
  pavilionInvitations = 27387,
  fireworks = 23458,
  furnaceCooled = 41479,
  furnaceMaterials = 12872,
  quests = 65109,
};
void g_UpdateShortcutNum(Shortcut, int count);

// --- The top bar
// Its dots have questions (IconDot in base/red_dots.h), and the records tell which icons are there. For whatever else comes and
// goes:
// Shows or hides an icon. Some follow rules of their own; `force` lifts those of the siege and the daily
// missions.
void SortUI3_FunionIcon(int tag, bool visible, bool force = false);
void g_UpdateFuncIconTipDot(int dot, bool visible);
void g_setVisibleUI3_Iocn(bool visible);  // all icons together
void g_setChangeMoldIcon(bool visible);   // the button that lets them take turns
// Features and activities take turns; without a word the other ones come.
void g_changeBaseIconOrActivity(std::optional<bool> features = {});
void turnToIcon(int tag);  // to the rows that it stands in
NodeRef g_GetMainUI3_TagNode(int tag);

// --- The bottom bar
NodeRef getMainUI_4MainNode();  // for what points at its buttons or flies to them
bool g_getNowNodeMode();  // it is folded away
void g_setBloodBallExtend(bool extended);  // as a tap on the globe does
void g_setPrivateChatNum(int count);  // whispers that the player hasn't read, beside the chat strip
void g_AutoMissionFly();  // the shoe flies the hero to the end of his road
