/*
 * Shows a boss in two ways: a page with name, level, life and skills, and a panel with name and
 * skills that slides out at a button. Both read the boss's row when they are built and take the
 * skill text from skillsOf(). The panel is closed through slideBack(), which plays the way back
 * before the page closes.
 */
#include "base/screen.h"
#include "screens/bosses.h"
#include "screens/kit/monster_model.h"
#include "screens/kit/word_art.h"
#include "state/bosses.h"

namespace {

using namespace COLOR_RICH;

std::string skillsOf(const TableRow& boss) {
  std::string text;
  const Cell first = boss["BOSS展示技能|BossSkills"];
  if (first) text += first;
  // Each further skill brings its own line break, so empty columns leave no blank lines between
  // skills.
  for (const char* column : {"BOSS展示技能2|BossSkillsTwo", "BOSS展示技能3|BossSkillsThree", "BOSS展示技能4|BossSkillsFour",
                             "BOSS展示技能5|BossSkillsFive"})
    if (const Cell skill = boss[column]) text += "\n" + skill;
  return text;
}

class BossTips : public Page {
 public:
  explicit BossTips(int boss) : Page("BOSS功能2") {
    onTap("close", Sound::close, [this] { close(); });
    const TableRow row = mydb_boss_tbl[boss];
    write("name", markup(22, PaleGold, "名称:") + markup(22, Purple, row["BOSS名称|BossName"]));
    write("level", markup(20, PaleGold, "等级:") + markup(20, Orange, row["BOSS等级|BossLevel"]));
    write("life", markup(20, PaleGold, "生命:") + markup(20, Orange, row["BOSS生命值|BossLife"]));
    picture("head", headIcon(row["BOSS头像|BossHead"]));
    list("skills").write(skillsOf(row));
    list("skills")->showBar(false);
  }
};

// The panel is clipped at the button's right edge, so that it seems to slide out from under the button.
class BossSkillTips : public Page {
 public:
  BossSkillTips(int boss, const Node& button) : Page("BOSS功能5") {
    const Vec2 edge = button.screenPoint({button.size().width, button.size().height / 2});
    const NodeRef window = widget("window");
    // Puts the window's right edge on the button's. With that edge at x = 300 and a width of 200,
    // the corner is at x = 100.
    window->setCorner(edge.x - window->size().width, edge.y - window->size().height / 2);
    onTap("mask", [this] { slideBack(); });
    onTap("back", [this] { slideBack(); });
    const TableRow row = mydb_boss_tbl[boss];
    writeDrawn(*this, "name", row["BOSS名称|BossName"], {"boos/" + row["BOSS名称美术字"]});
    list("skills").write(skillsOf(row));
    // The layout holds the end position, so the panel is first put one width to the right of it
    // and then slides there.
    const Vec2 out = widget("panel")->position();
    widget("panel")->setPosition(out + Vec2{width(), 0});
    widget("panel")->run(moveTo(0.6f, out).ease(Ease::exponentialOut));
  }

 private:
  float width() const { return widget("window")->size().width; }
  void slideBack() {
    // The page is disabled first, so that a second tap within the 0.6 seconds doesn't start
    // another slide.
    root().setEnabled(false);
    widget("panel")->run(sequence({moveBy(0.6f, {width(), 0}).ease(Ease::exponentialOut), call([this] { close(); })}));
  }
};

constexpr int sample = 30303;
Slot<BossTips> tips{[] { return UI_BossTips(sample); }};
Slot<BossSkillTips> skillTips{[] { return UI_BossSkillTips(sample, G_UILayer()); }};

}  // namespace

NodeRef UI_BossTips(int boss) { return tips.open(boss); }
NodeRef UI_BossSkillTips(int boss, Node& button) { return skillTips.open(boss, button); }
