// The story that a new hero plays first: he storms a city with a guild, and tips teach the player how to move and fight.
#include <algorithm>

#include "base/globals.h"
#include "base/screen.h"
#include "engine/sight.h"
#include "engine/sound.h"
#include "screens/kit/map_panel.h"
#include "screens/kit/waypoint_fight.h"
#include "screens/quests.h"
#include "state/dungeons.h"
#include "state/fighting.h"
#include "state/quests.h"
#include "state/skills.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;

constexpr int instance = 6003, lastWave = 4;

// Text between two stars is green. "%s" is replaced by the hero's name.
struct Tip {
  const char* text;
  bool left;
};
constexpr Tip firstSteps[] = {{"会长*%s*！谢天谢地，你总算来了。没时间解释了，赶快加入行会攻城战。", true},
                              {"点击*地面*，即可进行*移动*", false},
                              {"点击右侧*按钮*，即可释放*技能*", true},
                              {"点击右侧*挂机按钮*，开启自动战斗", true}};
constexpr Tip ofWave[] = {
    {"点击外侧*按钮*，释放*职业技能*，*拖动*技能轮盘，选择更多技能。", true},  // for the waves from the second one on
    {"会长加油！*击败王城主*，我们就能称霸王城了！！", true},
    {"不好！*黑水教主*携带一众恶魔攻城了。留得青山在不怕没柴烧。会长我们快撤！", true}};

bool hasSkillsOnWheel() {
  return std::ranges::any_of(heroSkills->slots, [](const auto& slot) { return slot.first > attackSlot && slot.second; });
}

// The end of the way, to which the hero returns whenever no foe is left.
std::vector<MapCell> endOfWay() {
  const std::string_view way = mydb_instanceinfo_tbl[instance]["路点"];
  return readWaypoints(way.substr(way.rfind('-') + 1));
}

class HeroStory : public Page {
 public:
  HeroStory()
      : Page("创角副本"),
        guild(PlayerPool.getHero()->szClanName),
        fight({.points = endOfWay(), .waitsForWaves = true, .leadsOn = true}) {
    setAutoFight(false);
    for (const Tag button : {Tag("finish"), Tag("anywhere"), Tag("dark")}) onTap(button, [this] { finish(); });
    onTap("tip", [this] { tipRead(); });
    listen(autoFightChanged, [this] {
      fight.leadOn(autoFight->on);
      if (!g_getPlayerFightStatu() && std::exchange(obeys, false)) setAutoFight(true);
      if (autoFight->on && step + 1 == std::size(firstSteps)) {  // he has done what the last tip asks for
        tipRead();
        obeys = false;
      }
    });
    listen(waveComes, [this](int wave, int) { tellOf(wave); });
    // Until the story ends, the hero belongs to its guild, whatever the server tells of him.
    every(0.1, [] { PlayerPool.getHero()->szClanName = "Varnholt"; });
    lockAllSkill(true);
    show(firstSteps[0]);
    tellOf(waveNews->wave);  // after a lost connection, the story goes on at the present wave
  }

 private:
  void show(const Tip& tip) {
    std::string words;
    bool green = false;
    const std::string text = std::string(8, ' ') + StringReplace(tip.text, "%s", plainText(PlayerPool.getHero()->strName));
    for (const Cell part : Split(text, "*")) words += markup(20, std::exchange(green, !green) ? Green : PaleGold, part);
    write("words", words);
    Widgets::show({"tip"});
    widget("tip")->setPosition(tip.left ? 480 : 854, widget("tip")->position().y);
  }

  // Shows the next of the first tips. After the last one, the hero begins to fight automatically.
  void tipRead() {
    if (step + 1 < std::size(firstSteps)) {
      obeys = ++step + 1 == std::size(firstSteps);
      return show(firstSteps[step]);
    }
    leavesSight(*widget("tip"));  // taps there are ignored for a moment, since the player may tap once more
    hide({"tip"});
    if (step++ < std::size(firstSteps)) setAutoFight(true);
  }

  void tellOf(int wave) {
    if (wave < 2 || wave > lastWave) return;
    obeys = false;
    lockAllSkill(false);
    if (wave > 2) fight.leadOn(true);
    if (wave > 2 || hasSkillsOnWheel()) {
      step = std::size(firstSteps);
      show(ofWave[wave - 2]);
    }
    if (wave == lastWave) after(globalValue(Global::storyEndSeconds), [this] { fadeOut(); });
  }

  void fadeOut() {
    constexpr float darkens = 3, rests = 7;
    PlayOnlyOneEffect("res/sound/chuangjue.mp3");
    Widgets::show({"dark"});
    widget("dark")->setOpacity(0);
    widget("dark")->run(fadeIn(darkens));
    after(darkens, [this] { Widgets::show({"finish", "anywhere"}); });
    after(darkens + rests, [this] { finish(); });
  }

  void finish() {
    hide({"tip"});
    send_msg_7_35();
  }

  void closed() override {
    obeys = false;
    halt();
    setAutoFight(false);
    lockAllSkill(false);
    PlayerPool.getHero()->szClanName = guild;
  }

  const std::string guild;
  WaypointFight fight;
  std::size_t step = 0;
  bool obeys = false;  // the next tap on the fight button doesn't end the automatic fight, since the last tip asks for that tap
};

Slot<HeroStory> page;

PerLogin<bool> inside;

void setOnJourney() {
  *inside = false;
  constexpr int firstQuest = 1;
  const QuestRecord* quest = MissionInfo->GetDataByMissionID(firstQuest);
  if (quest && quest->nActionType == QUESTNEW) PushUI(UI_MissionFirst());
}

const Listening told = heroStoryTold.listen([](bool now) {
  if (*inside && !now) setOnJourney();
  *inside = now;
});
PanelPlace place{page, [] { return *inside; }, [] { return page.open(); }, heroStoryTold, setOnJourney};

}  // namespace

NodeRef GetUI_HeroStory() { return page.root(); }
