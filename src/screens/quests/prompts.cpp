// Windows that quests open by themselves: the greeting for a new hero, a note that a quest is accepted or completed, and the
// offer to fly to a distant goal.
#include "base/covered.h"
#include "base/effects.h"
#include "base/notices.h"
#include "base/screen.h"
#include "engine/picture.h"
#include "screens/hud.h"
#include "screens/kit/countdown.h"
#include "screens/quests.h"
#include "state/npcs.h"
#include "state/quests.h"
#include "state/travel.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{24, White}, white20{20, White}, green{24, Green};

class MissionFirst : public Page {
 public:
  MissionFirst() : Page("任务2") {
    write("speaker", markup(26, BOrange, "引导员:"));
    write("words",
          markup(22, PaleGold, "亲爱的勇士，这片大陆已经千疮百孔，您来的正是时候！事不宜迟，赶紧动身吧，引导员正在等着你。"));
    write("start text", markup(23, PaleGold, "开始旅程"));
    onTap("start", [this] { start(); });
    ending = countDown(
        10, [this](int left) { write("countdown", markup(20, Red, left) + markup(20, BOrange, "秒后自动关闭")); },
        [this] { start(); });
    every(everyFrame, [this] {
      if (!PlayerPool.getHero()->stepList.empty()) close();  // the hero has already set out
    });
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
    write("words", white("路途遥远，建议您使用") + green("小飞鞋传送") + white("，直达任务地点"));
    write("no text", white20("取消"));
    write("yes text", white20("确定"));
    for (const Tag button : {Tag("no"), Tag("close")}) onTap(button, [this] { close(); });
    onTap("yes", [this] { fly(); });
    ending = countDown(
        10, [this](int left) { write("countdown", green("自动小飞鞋：" + std::to_string(left) + "秒")); }, [this] { fly(); });
    every(everyFrame, [this, ahead = std::weak_ptr(roadAhead())] {
      const std::shared_ptr<const Road> road = ahead.lock();
      const bool isNear = road && road->to.mapId == Map_GetNowMapData().MapID;
      if (!road || isNear) close();  // the hero is near the goal, or goes elsewhere
    });
  }

 private:
  void fly() {
    close();
    g_AutoMissionFly();
  }
  Timer ending;
};

// Shows for a moment that a quest has been accepted or completed.
class MissionTips : public Page {
 public:
  explicit MissionTips(QUESTSTATUS state) : Page("任务4") {
    const bool taken = state == QUESTDOING;
    const std::string effect = taken ? "Effect_Action/45015" : "Effect_Action/45014";
    const NodeRef place = widget("effect");
    if (!findPicture("res/NewEffect/" + effect + ".png")) write("words", taken ? "接受任务" : "完成任务");
    const Held<Node> animation = load_Ani2D(effect, 0, true, [this] { close(); });
    animation->setPosition(place->centre());
    place->add(animation, -1);
  }
};

Slot<MissionFirst> first;
Slot<MissionFlyTips> flight{[] {
  g_FindNPCandOpenPanel(trainer);
  return flight.open();
}};
Slot<MissionTips> tips{[] { return tips.open(QUESTFINISH); }};

const Listening advanced = questAdvanced.listen([](int, QUESTSTATUS state) {
  tips.close();
  PushNotice(tips.open(state));
});

// Offers to fly the hero to the end of his road. The offer waits while a page covers its place, as long as he is on this road.
PerLogin<Timer> waitsToOffer;
void offerFlight(const std::weak_ptr<const Road>& road) {
  constexpr Rect place{920, 460, 380, 230};  // the place of the offer
  if (road.expired() || !hasFlightFor(*road.lock())) return;
  flight.close();  // the last offer, which may be for another road
  if (isCovered(place)) *waitsToOffer = after(0.2, [road] { offerFlight(road); });
  else PushUI(flight.open());
}
const Listening far = questLeadsFar.listen([] { offerFlight(roadAhead()); });

}  // namespace

NodeRef UI_MissionFirst() { return first.open(); }
