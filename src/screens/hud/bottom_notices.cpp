/*
 * Turns counts into a row of icons. g_UpdateShortcutNum stores a count and has the icons arranged
 * again; Notices::arrange then shows up to five kinds whose count is above 0. The counts live
 * outside the Notices object, so they can change while the bar is closed, and the constructor
 * arranges the new icons by them. The order of the table `notices` decides which kinds win when
 * more than five wait.
 */
#include "screens/hud/bottom_notices.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "base/looks.h"
#include "base/screen_stack.h"
#include "engine/sight.h"
#include "screens/arena.h"
#include "screens/bag.h"
#include "screens/festivals.h"
#include "screens/forge.h"
#include "screens/friends.h"
#include "screens/guilds.h"
#include "screens/hud.h"
#include "screens/idle.h"
#include "screens/kit/hud_icon.h"
#include "screens/mail.h"
#include "screens/pavilion.h"
#include "screens/quests.h"
#include "screens/red_packets.h"
#include "screens/team.h"
#include "state/per_sign_in.h"
#include "state/quests.h"

namespace {

// `counted` only decides whether the number is written; an icon without it still needs a count
// above 0 to show.
struct NoticeIcon {
  Shortcut notice;
  const char *picture, *name;
  bool counted;
  Sound sound;
  void (*open)();
};
// A kind needs a row here to get a widget. The row of red packets must stay, since shake looks up
// its icon.
constexpr NoticeIcon notices[] = {
    {Shortcut::redPackets, "gift", "红包", true, Sound::none, [] { PushUI(openRedPacket()); }},
    {Shortcut::letters, "mail", "邮件", true, Sound::open, [] { PushUI(UI_mailMain()); }},
    {Shortcut::quests, "scroll", "任务", true, Sound::open, [] { PushUI(UI_MissionMain()); }},
    {Shortcut::friendRequests, "person", "好友", true, Sound::open, [] { PushUI(openFriendRequests()); }},
    {Shortcut::guildApplicants, "people", "行会", true, Sound::open, [] { PushUI(UI_guildAppPanel()); }},
    {Shortcut::nineDragonWall, "coin", "九龙壁", false, Sound::none, [] { PushUI(UI_JiuLongBi(true)); }},
    {Shortcut::spiritTree, "tree", "封灵树", false, Sound::none, [] { PushUI(UI_JiuLongBi(false)); }},
    {Shortcut::friendSuggestions, "people", "推荐好友", false, Sound::none, [] { PushUI(UI_FriendRecommend()); }},
    {Shortcut::team, "people", "组队", true, Sound::none, [] { PushUI(openTeamRequests()); }},
    {Shortcut::newItems, "bag", "新道具", true, Sound::none, [] { PushUI(UI_ItemUseTips()); }},
    {Shortcut::threeVersusRequests, "trophy", "3V3组队", true, Sound::none, g_ClickFun_3v3CorpsRequestTips},
    {Shortcut::fireworks, "flame", "烟花", false, Sound::none, [] { PushUI(UI_YearFirework()); }},
    {Shortcut::pavilionInvitations, "sword", "守卫剑阁", true, Sound::open, [] { PushUI(openDefendInvitation()); }},
    {Shortcut::threeVersusInvitations, "trophy", "3V3邀请", true, Sound::open, answerThreeVersusInvitation},
    {Shortcut::furnaceCooled, "cauldron", "熔炉", false, Sound::open, [] { PushUI(askToFurnace(false)); }},
    {Shortcut::furnaceMaterials, "cauldron", "熔炉升级", false, Sound::open, [] { PushUI(askToFurnace(true)); }},
};
Tag tagOf(Shortcut notice) { return static_cast<int>(notice); }

// Icons whose counts are kept until the player signs out, since the server doesn't repeat them after a new login. Other counts
// only last for one login.
constexpr Shortcut untilHeLooks[] = {Shortcut::redPackets, Shortcut::newItems, Shortcut::furnaceCooled,
                                     Shortcut::furnaceMaterials};
PerSignIn<std::map<Shortcut, int>> kept;
PerLogin<std::map<Shortcut, int>> told;
// A kind not told of yet starts at 0, as the map adds it on first access. Red packets, for
// example, go to `kept`, team requests to `told`.
int& countOf(Shortcut notice) { return (std::ranges::count(untilHeLooks, notice) ? *kept : *told)[notice]; }

PerLogin<bool> hidden;  // hides all icons, whatever their counts
// Belongs to no Notices object, so quests are counted even without a bar.
const Listening questsTold = missionsChanged.listen(
    [] { g_UpdateShortcutNum(Shortcut::quests, static_cast<int>(MissionInfo->GetAllMissionData().size())); });

}  // namespace

Notices::Notices(const Widgets& hud) : hud(hud) {
  for (const auto& [notice, picture, name, counted, sound, open] : notices) {
    const Held<Node> icon = hudIcon(static_cast<int>(notice), picture, name);
    Node& place = hud.widget("notices")->addNew<Node>();  // the icon shakes within it
    place.setSize(icon->size());
    icon->setPosition(place.centre());
    place.add(icon);
    hud.onTap(tagOf(notice), sound, open);
    if (notice == Shortcut::fireworks) FUN_Shader_Shine(icon->find(iconPicture));
  }
  arrange();
}

void Notices::arrange() {
  int room = 5;
  for (const NoticeIcon& icon : notices) {
    // Hiding counts as 0 but leaves the stored count alone, so the icons return with the right
    // numbers.
    const int count = *hidden ? 0 : countOf(icon.notice);
    const bool shows = count > 0 && room > 0;
    room -= shows;
    const NodeRef widget = hud.widget(tagOf(icon.notice));
    // The other icons move, so taps there are ignored for a moment.
    if (widget->parent()->visible() != shows) comesIntoSight(*hud.widget("notices"));
    widget->parent()->setVisible(shows);
    // A count of 9 is written as 9, but 10 and more as N.
    writeNote(widget->find<Label>(iconNote), !icon.counted ? "" : count > 9 ? "N" : std::to_string(count));
  }
  if (countOf(Shortcut::redPackets) == 0) {
    // Only stops new shakes: one under way runs out and puts the icon back in its place.
    shaking = {};
  } else if (!shaking.running()) {  // shakes, since red packets are soon gone
    // The first shake comes at once. A later count doesn't restart the rhythm, since the timer is
    // running by then.
    shake();
    shaking = every(3, [this] { shake(); });
  }
}

void Notices::shake() {
  swinging = every(everyFrame, [icon = hud.widget(tagOf(Shortcut::redPackets)), phase = 0.f](float seconds) mutable {
    constexpr float speed = 50, end = 50, width = 10;
    // The phase reaches 50 after one second, about eight swings of 10 to each side; the last call
    // sets the offset to 0 before the timer ends.
    phase += speed * seconds;
    const bool goesOn = phase < end;
    icon->setPosition(icon->parent()->centre() + Vec2{goesOn ? width * std::sin(phase) : 0, 0});
    return goesOn;
  });
}

void g_UpdateShortcutNum(Shortcut notice, int count) {
  countOf(notice) = count;
  arrangeNotices();
}
void showNotices(bool shown) {
  *hidden = !shown;
  arrangeNotices();
}
