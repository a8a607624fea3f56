// The head-up display, which lies over the world as long as the hero is in it. It opens and closes automatically, and its
// functions do nothing while it is closed. Some functions are called by no screen of the client; they are for an operator's own
// screens.
#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "engine/ref.h"

NodeRef UI_MainUI_2();  // the panel at the left
NodeRef UI_MainUI_3();  // the icons along the top, with the map box
NodeRef UI_MainUI_4();  // the bar at the bottom

// --- The left panel. It updates itself when the hero or his quests change. A new fight power is celebrated as soon as no screen
// covers the world.
NodeRef MainUI_2_MainNode();
void UpdateFightValue(std::int64_t from, std::int64_t to);  // called after the celebration: the panel's number rolls, too
void g_setVisible_HeadInfo(bool visible);
std::string getFormatTime_min(double seconds);  // "2时5分", rounded up to minutes; "" for 0

// Shows or hides the quest box. The icons above the globe are hidden with it, unless keepsNotices is true.
void g_setVisiableMissionBox(bool visible, bool keepsNotices = false);
void g_setMissionBoxTouch(bool covered);          // locks the quests: a tap says that a ring quest's instance is going on
void g_setVisibleBossBtn(bool visible);           // shows or hides the tab of the team
void g_setMissionBtnClickType(int tab);           // chooses a tab like a tap: 1 the quests, 2 the team
void g_setMissionBoxStyle(int style);             // 1: a list, 2: three quests at a time
void UpdateUI_MainUI_2_MoveRight();               // brings the quest box back at once if the player has folded it away
void g_UpdateCurMissionBox();                     // draws the quest box again, after a change that no event announces
int g_GetClickMissionID();                        // the quest that the player has chosen there; -1: none
void g_openPanelResTipsByMissionID(int questId);  // lists the features that give what this quest asks for

void g_ShowActionMedalInMingFight(int points);  // lets the points fly in that the hero has won in a war between servers

// The icons above the globe, by their tags: each stands for one kind of thing that waits for the player. An icon is visible while
// its count is above 0. Counts are kept while the HUD is closed.
enum class Shortcut {
  redPackets = 18413,
  letters = 17318,
  friendRequests = 51222,
  friendSuggestions = 60938,
  guildApplicants = 9563,
  team = 46185,  // requests to join the hero's team, and invitations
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

// --- The top bar. Most icons and their dots follow the records by themselves (IconDot in base/red_dots.h). These functions are
// for all others.

// Shows or hides an icon. Some icons have rules of their own that may overrule this; `force` turns off those of the siege and of
// the daily missions.
void SortUI3_FunionIcon(int tag, bool visible, bool force = false);
void g_UpdateFuncIconTipDot(int dot, bool visible);
void g_setVisibleUI3_Iocn(bool visible);  // shows or hides all icons
void g_setChangeMoldIcon(bool visible);   // shows or hides the button that switches between features and activities
// Shows the icons of features (true) or of activities (false) instead of the others; without a value it switches.
void g_changeBaseIconOrActivity(std::optional<bool> features = {});
void turnToIcon(int tag);  // shows the rows to which this icon belongs
NodeRef g_GetMainUI3_TagNode(int tag);

// --- The bottom bar
NodeRef getMainUI_4MainNode();             // for effects that point at its buttons or fly to them
bool g_getNowNodeMode();                   // whether the bar is folded away
void g_setBloodBallExtend(bool extended);  // folds or unfolds the bar, like a tap on the globe
void g_setPrivateChatNum(int count);       // the number of unread whispers, shown beside the chat strip
void g_AutoMissionFly();                   // takes the hero to his destination at once, by the flying shoe
