// What a quest brings up by itself: a greeting, a word when it is taken or done, and the offer to fly.
#include "base/effects.h"
#include "base/screen.h"
#include "engine/picture.h"
#include "screens/hud.h"
#include "screens/kit/countdown.h"
#include "screens/quests.h"
#include "state/daily_times.h"
#include "state/quests.h"
#include "state/travel.h"

namespace {

using namespace COLOR_RICH;

class MissionFirst : public Page {
 public:
  MissionFirst() : Page("任务2") {
    write(33218, markup(26, BOrange, "引导员:"));
    write(19585, markup(22, PaleGold,
                        "亲爱的勇士，这片大陆已经千疮百孔，您来的正是时候！事不宜迟，赶紧动身吧，引导员正在等着你。"));
    write(12099, markup(23, PaleGold, "开始旅程"));
    onTap(13557, [this] { start(); });
    ending = countDown(
        10, [this](int left) { write(25950, markup(20, Red, left) + markup(20, BOrange, "秒后自动关闭")); },
        [this] { start(); });
  }

 private:
  void start() {
    constexpr int firstQuest = 1;
    close();
    MissionInfo->OperateFunctionByMissionID(firstQuest);
  }
  Timer ending;
};

class MissionFlyTips : public Page {
 public:
  MissionFlyTips() : Page("任务自动传送") {
    write(21584, markup(24, White, "路途遥远，建议您使用") + markup(24, Green, "小飞鞋传送") +
                     markup(24, White, "，直达任务地点"));
    write(40036, markup(20, White, "取消"));
    write(18613, markup(20, White, "确定"));
    for (const int button : {35104, 12991}) onTap(button, [this] { close(); });
    onTap(32651, [this] { fly(); });
    ending = countDown(
        10,
        [this](int left) { write(5354, markup(24, Green, "自动小飞鞋：" + std::to_string(left) + "秒")); },
        [this] { fly(); });
    every(0.5, [this] {  // he has arrived, or goes elsewhere
      if (!roadAhead()) close();
    });
  }

 private:
  void fly() {
    close();
    g_AutoMissionFly();
  }
  Timer ending;
};

// Over the world for a moment, without being in the way.
class MissionTips : public Page {
 public:
  explicit MissionTips(QUESTSTATUS state) : Page("任务4") {
    const bool taken = state == QUESTDOING;
    const std::string effect = taken ? "Effect_Action/45015" : "Effect_Action/45014";
    const NodeRef place = widget(47695);
    if (!findPicture("res/NewEffect/" + effect + ".png")) write(1, taken ? "接受任务" : "完成任务");
    const Held<Node> animation = load_Ani2D(effect, 0, true, [this] { close(); });
    animation->setPosition(place->centre());
    place->add(animation, -1);
  }
};

Slot<MissionFirst> first;
Slot<MissionFlyTips> flight{[] {
  g_FindNPCandOpenPanel(52201);
  return flight.open();
}};
Slot<MissionTips> tips{[] { return tips.open(QUESTFINISH); }};

const Listening advanced = questAdvanced.listen([](int, QUESTSTATUS state) {
  tips.close();
  PushUI(tips.open(state));
});
const Listening far = questLeadsFar.listen([] {
  if (!(*VIP_RightTimes)[VIP_RIGHT::VR_FLYING].usedUp()) PushUI(flight.open());
});

}  // namespace

NodeRef UI_MissionFirst() { return first.open(); }
