// Introductions of instances: a flight of the camera along the hero's way, and the dialogues of scenes.
#include <algorithm>

#include "base/looks.h"
#include "base/screen.h"
#include "screens/dungeons.h"
#include "screens/kit/waypoint_fight.h"
#include "state/dungeons.h"
#include "state/session.h"
#include "world/map.h"
#include "world/world.h"

namespace {

constexpr float aside = 9999;

class CGCamera : public Page {
 public:
  explicit CGCamera(int instance) : Page("航拍器") {
    constexpr int noFlight = -1;
    hideHud();
    holdMap(true);
    onTap("skip", [this] { close(); });
    for (const Held<Node>& screen : G_UILayer().children()) {
      screen->moveBy(aside, 0);
      moved.emplace_back(*screen);
    }
    const TableRow row = mydb_instanceinfo_tbl[instance];
    const std::vector<MapCell> way = readWaypoints(row["航拍轨迹"] == noFlight ? "0" : row["路点"].text());
    picture("title", "res/UIEditor/Ostrel/hangpaiqi/" + row["航拍标题图"] + ".png");
    every(everyFrame, [this, cut = 0.f, flies = !way.empty(), picture = widget<Image>("title")](float seconds) mutable {
      constexpr float percents = 60;  // per second
      cut = std::min(cut + percents * seconds, 100.f);
      FUN_Shader_CutY(picture, cut);
      if (cut < 100) return true;
      if (!flies) close();  // there is only a title
      return false;
    });
    if (!way.empty()) fly(way);
  }

 private:
  // Moves the camera along the waypoints. After the last one it returns to the hero.
  void fly(std::vector<MapCell> way) {
    cameraPlace = TransLogicPosToWorldPosVec2(PlayerPool.getHero()->logicPos);
    every(everyFrame, [this, way = std::move(way), next = std::size_t{0}](float seconds) mutable {
      constexpr float speed = 900;
      const Vec2 ahead = TransLogicPosToWorldPosVec2(way[next]) - *cameraPlace;
      const float reach = speed * seconds;
      cameraPlace = *cameraPlace + ahead * std::min(1.f, reach / std::max(length(ahead), 1.f));
      if (length(ahead) <= reach && ++next == way.size()) {
        close();
        return false;
      }
      return true;
    });
  }

  void closed() override {
    cameraPlace.reset();
    for (const NodeRef& screen : moved) screen->moveBy(-aside, 0);
    SendMsg_2_9();
    holdMap(false);
  }

  std::vector<NodeRef> moved;
};

class CG_DLG : public Page {
 public:
  CG_DLG(const std::string& name, const std::string& words, std::string_view face) : Page("CG对话") {
    picture("face", "res/UIEditor/Ostrel/a_/" + std::string(face));
    write("speaker", name);
    write("words", words);
    onTap("go on", [this] { close(); });
    after(10, [this] { close(); });  // the fight has begun by then
  }
};

Slot<CGCamera> camera{[] { return UI_CGCamera(Instances::getOnlyIndex(1, storyLine, 1, 1)); }};
Slot<CG_DLG> dialogue{
    [] { return UI_CG_DLG("神秘剑客", "少侠留步。前面的竹林里藏着一伙山贼，他们的首领可不好对付。", "jianke.png"); }};

const Listening spoken = sceneWords.listen([](const std::string& name, const std::string& words, const std::string& face) {
  CloseUI_CG_DLG();
  PushUI(UI_CG_DLG(name, words, face));
});
const Listening leaves = inStage.listen([](bool inside) {
  if (!inside) dialogue.close();
});

// Starts the flight if the stage has one. The stage may begin before the hero has entered the world; then the flight starts when
// he has.
void flyOver() {
  if (!PlayerPool.getHero() || !Map_GetNowMapData().MapID || !InstanceInfo->current) return;
  const int instance = mydb_pinsinfo_tbl[InstanceInfo->current->onlyId]["挂接副本"];
  if (mydb_instanceinfo_tbl[instance]["航拍标题图"]) PushUI(UI_CGCamera(instance));
}
const Listening enters[] = {stageBegins.listen(flyOver), worldEntered.listen(flyOver)};

}  // namespace

NodeRef UI_CGCamera(int instance) { return camera.open(instance); }
void CloseUI_CGCamera() { camera.close(); }
NodeRef UI_CG_DLG(const std::string& name, const std::string& words, std::string_view face) {
  return dialogue.open(name, words, face);
}
void CloseUI_CG_DLG() { dialogue.close(); }
