#include "screens/hud/bottom_notices.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "base/per_login.h"
#include "base/screen_stack.h"
#include "engine/sound.h"
#include "screens/arena.h"
#include "screens/bag.h"
#include "screens/festivals.h"
#include "screens/forge.h"
#include "screens/friends.h"
#include "screens/guilds.h"
#include "screens/hud.h"
#include "screens/hud/icon.h"
#include "screens/idle.h"
#include "screens/mail.h"
#include "screens/pavilion.h"
#include "screens/quests.h"
#include "screens/red_packets.h"
#include "screens/team.h"
#include "state/quests.h"

namespace {

constexpr int questLog = 65109, redPackets = 18413;

struct Notice {
  int tag;
  const char *picture, *name;
  bool counted;
  Sound sound;
  void (*open)();
};
constexpr Notice notices[] = {
    {redPackets, "gift", "红包", true, Sound::none, [] { PushUI(openRedPacket()); }},
    {17318, "mail", "邮件", true, Sound::open, [] { PushUI(UI_mailMain()); }},
    {51222, "person", "好友", true, Sound::open, [] { PushUI(openFriendRequests()); }},
    {9563, "people", "行会", true, Sound::open, [] { PushUI(UI_guildAppPanel()); }},
    {11815, "coin", "九龙壁", false, Sound::none, [] { PushUI(UI_JiuLongBi(true)); }},
    {64399, "tree", "灵树", false, Sound::none, [] { PushUI(UI_JiuLongBi(false)); }},
    {60938, "people", "推荐好友", false, Sound::none, [] { PushUI(UI_FriendRecommend()); }},
    {46185, "people", "组队", true, Sound::none, [] { PushUI(openTeamRequests()); }},
    {16690, "bag", "新道具", true, Sound::none, [] { PushUI(UI_ItemUseTips()); }},
    {48319, "trophy", "3V3组队", true, Sound::none, g_ClickFun_3v3CorpsRequestTips},
    {23458, "flame", "烟花", false, Sound::none, [] { PushUI(UI_YearFirework()); }},
    {27387, "sword", "守卫剑阁", true, Sound::open, [] { PushUI(openDefendInvitation()); }},
    {53375, "trophy", "3V3邀请", true, Sound::open, answerThreeVersusInvitation},
    {41479, "cauldron", "熔炉", false, Sound::open, [] { PushUI(askToFurnace(false)); }},
    {12872, "cauldron", "熔炉升级", false, Sound::open, [] { PushUI(askToFurnace(true)); }},
    {questLog, "scroll", "任务", true, Sound::open,
     [] { PushUI(UI_MissionMain()); }},  // gives way to what waits
};

PerLogin<std::map<int, int>> counts;  // by tag; they outlive the HUD
PerLogin<bool> hidden;                // all of them, whatever waits
const Listening questsTold = missionsChanged.listen(
    [] { g_UpdateShortcutNum(questLog, static_cast<int>(MissionInfo->GetAllMissionData().size())); });

}  // namespace

Notices::Notices(const Widgets& hud) : hud(hud) {
  for (const Notice& notice : notices) {
    const Held<Node> icon = hudIcon(notice.tag, notice.picture, notice.name);
    Node& place = hud.widget("notices")->addNew<Node>();  // within it the icon may shake
    place.setSize(icon->size());
    icon->setPosition(place.centre());
    place.add(icon);
    hud.onTap(notice.tag, notice.sound, notice.open);
  }
  arrange();
}

void Notices::arrange() {
  int room = 5;
  for (const Notice& notice : notices) {
    const int count = *hidden ? 0 : (*counts)[notice.tag];
    const bool shows = count > 0 && room > 0;
    room -= shows;
    hud.widget(notice.tag)->parent()->setVisible(shows);
    writeNote(hud.widget(notice.tag)->find<Label>(iconNote), !notice.counted ? "" : count > 9 ? "N" : std::to_string(count));
  }
  if ((*counts)[redPackets] == 0) {
    shaking = {};
  } else if (!shaking.running()) {  // packets don't wait for long
    shake();
    shaking = every(3, [this] { shake(); });
  }
}

void Notices::shake() {
  swinging = every(everyFrame, [icon = hud.widget(redPackets), phase = 0.f](float seconds) mutable {
    constexpr float speed = 50, end = 50, width = 10;
    phase += speed * seconds;
    const bool goesOn = phase < end;
    icon->setPosition(icon->parent()->centre() + Vec2{goesOn ? width * std::sin(phase) : 0, 0});
    return goesOn;
  });
}

void g_UpdateShortcutNum(int tag, int count) {
  if (std::ranges::find(notices, tag, &Notice::tag) == std::end(notices)) return;
  (*counts)[tag] = count;
  arrangeNotices();
}
void showNotices(bool shown) {
  *hidden = !shown;
  arrangeNotices();
}
