#include "screens/hud/bottom_notices.h"

#include <algorithm>
#include <map>

#include "base/per_login.h"
#include "base/screen_stack.h"
#include "engine/action.h"
#include "engine/sound.h"
#include "screens/arena.h"
#include "screens/bag.h"
#include "screens/forge.h"
#include "screens/festivals.h"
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

constexpr int questLog = 65109;

struct Notice {
  int tag;
  const char *picture, *name;
  bool counted;
  void (*open)();
};
constexpr Notice notices[] = {
    {18413, "gift", "红包", true, [] { PushUI(openRedPacket()); }},
    {17318, "mail", "邮件", true, [] { PushUI(UI_mailMain()); }},
    {51222, "person", "好友", true, [] { PushUI(openFriendRequests()); }},
    {9563, "people", "行会", true, [] { PushUI(UI_guildAppPanel()); }},
    {11815, "coin", "九龙壁", false, [] { PushUI(UI_JiuLongBi(true)); }},
    {64399, "tree", "灵树", false, [] { PushUI(UI_JiuLongBi(false)); }},
    {60938, "people", "推荐好友", false, [] { PushUI(UI_FriendRecommend()); }},
    {46185, "people", "组队", true, [] { PushUI(openTeamRequests()); }},
    {16690, "bag", "新道具", true, [] { PushUI(UI_ItemUseTips()); }},
    {48319, "trophy", "3V3组队", true, g_ClickFun_3v3CorpsRequestTips},
    {23458, "flame", "烟花", false, [] { PushUI(UI_YearFirework()); }},
    {27387, "sword", "守卫剑阁", true, [] { PushUI(openDefendInvitation()); }},
    {53375, "trophy", "3V3邀请", true, answerThreeVersusInvitation},
    {41479, "cauldron", "熔炉", false, [] { PushUI(askToFurnace(false)); }},
    {12872, "cauldron", "熔炉升级", false, [] { PushUI(askToFurnace(true)); }},
    {questLog, "scroll", "任务", true, [] { PushUI(UI_MissionMain()); }},  // gives way to what waits
};

PerLogin<std::map<int, int>> counts;  // by tag; they outlive the HUD
const Listening questsTold = missionsChanged.listen(
    [] { g_UpdateShortcutNum(questLog, static_cast<int>(MissionInfo->GetAllMissionData().size())); });

}  // namespace

Notices::Notices(const Widgets& hud) : hud(hud) {
  for (const Notice& notice : notices) {
    hud.widget("notices")->add(hudIcon(notice.tag, notice.picture, notice.name));
    hud.onTap(notice.tag, Sound::open, notice.open);
  }
  arrange();
  shaking = every(3, [&hud] {  // packets don't wait for long
    constexpr int redPackets = 18413;
    const auto swing = [](float way) { return moveBy(0.06f, {way, 0}); };
    hud.widget(redPackets)->run(sequence({swing(10), repeated(sequence({swing(-20), swing(20)}), 6), swing(-10)}));
  });
}

void Notices::arrange() const {
  int room = 5;
  for (const Notice& notice : notices) {
    const int count = (*counts)[notice.tag];
    const bool shows = count > 0 && room > 0;
    room -= shows;
    hud.showIf(shows, notice.tag);
    writeNote(hud.widget(notice.tag)->find<Label>(iconNote), !notice.counted ? "" : count > 9 ? "N" : std::to_string(count));
  }
}

void g_UpdateShortcutNum(int tag, int count) {
  if (std::ranges::find(notices, tag, &Notice::tag) == std::end(notices)) return;
  (*counts)[tag] = count;
  arrangeNotices();
}
