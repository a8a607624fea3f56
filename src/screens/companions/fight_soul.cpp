/*
 * Shows the fight soul as a constellation in which the stars of the present stage are lit, on top
 * of the gear, suit and pills that GearedPage provides. drawArt() turns the level into a
 * constellation and a number of lit stars, and drawSky() builds the lines and stars from the
 * table. When a stage is completed, the full constellation stays for a moment and fadeOver() then
 * brings in the next. The last drawn level, sky and model are remembered, so that a redraw doesn't
 * restart what is already on screen.
 */
#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/red_dots.h"
#include "base/screen.h"
#include "engine/change.h"
#include "screens/companions/gear.h"
#include "screens/kit/glow.h"
#include "screens/kit/monster_model.h"
#include "screens/kit/word_art.h"
#include "state/function_gate.h"

namespace {

constexpr int stageStars = 10;

class FightSoul : public GearedPage {
 public:
  FightSoul()
      : GearedPage(fightSoul,
                   {.layout = "斗魂",
                    .gear = LocationType::FIGHT_SOUL,
                    .suit = "斗魂套装",
                    .pill = "斗魂资质丹",
                    .words = {.act = "斗魂进阶", .full = "斗魂已满级"}},
                   SendMsg_2_109) {
    update();
  }

 private:
  std::string nameOf(int level) const override {
    const TableRow row = feature.rules.row(0, std::max(level, 1));
    return level ? row["斗魂名称"] + " " + row["前端阶数"] + "阶" + row["前端星级"] + "星" : std::string(row["斗魂名称"]);
  }

  void writeName(Tag label) const override {
    const int level = feature.level();
    writeDrawn(*this, label, nameOf(level), {"douhun/" + feature.rules.row(0, std::max(level, 1))["名称ID"]});
  }

  void drawArt() override {
    GearedPage::drawArt();
    const int level = feature.level();
    // Has to follow GearedPage::drawArt(), which fills the same label through tellPills().
    if (!level) write("pills", markup(20, COLOR_RICH::Green, "请提升斗魂阶数后使用"));
    // A complete constellation is shown for a second before the next one appears.
    const bool complete = level % stageStars == 0 && !feature.full();
    // An unset shownLevel means that the page is just opening. At level 10 it then shows the next
    // constellation unlit at once, instead of replaying the completion.
    if (complete && shownLevel && level != *shownLevel) {
      drawSky(level, stageStars);
      after(1, [this, level] { fadeOver(level); });
    } else if (!complete || shownSky != std::pair(level, stageStars)) {
      // Level 13 lights (13 - 1) % 10 + 1 = 3 stars; level 0 shows the first constellation with
      // none. The condition above leaves a completed sky alone if a redraw comes before fadeOver()
      // has replaced it.
      drawSky(complete ? level + 1 : level, complete ? 0 : (level - 1) % stageStars + 1);
    }
    shownLevel = level;
  }

  void celebrate() override {
    // drawSky() names the stars from 0, so level 13 finds "star2", the third and newest one.
    const NodeRef star = widget("sky")->childNamed("star" + std::to_string((feature.level() - 1) % stageStars));
    celebrateGrowth(star, 45084);
    star->childNamed("success")->child(1)->setAdditive(true);
  }

  // Fades out the stars, and fades in those of the next stage.
  void fadeOver(int level) {
    // The level may have risen during the wait. drawArt() has then drawn a newer sky, which an
    // unlit one mustn't overwrite; the same check is repeated after the fading out.
    if (feature.level() != level) return;
    constexpr float seconds = 0.5f;
    widget("art")->run(sequence({fadeTo(seconds, 180), fadeTo(0, 255)}));
    widget("sky")->run(sequence({fadeOut(seconds), call([this, level] {
                                   if (feature.level() == level) drawSky(level + 1, 0);
                                 }),
                                 fadeIn(seconds)}));
  }

  void drawSky(int level, int lit) {
    if (std::pair now(level, lit); !changeTo(shownSky, now)) return;
    const TableRow row = feature.rules.row(0, level);
    if (const std::string model = row["BOSS模型"]; changeTo(shownModel, model))
      showModel(*widget("art"), "Role_Action/" + model + "/stand/A4", "", 1 + static_cast<float>(row["BOSS模型放大"]) / 10'000,
                0.8f);

    const NodeRef above = widget("sky");
    above->removeChildren();
    std::vector<Vec2> points;
    for (const Cell point : Split(row["斗魂点坐标"], "|")) points.push_back({Split(point, ",")[0], Split(point, ",")[1]});
    for (std::size_t i = 1; i < points.size(); ++i) {
      const Vec2 from = points[i - 1], way = points[i] - from;
      const bool gold = std::cmp_less(i, lit);
      Fill& line = above->addNew<Fill>(gold ? Colour{255, 214, 120, 255} : Colour{150, 150, 160, 128});
      line.setAnchor({0, 0.5f});
      line.setSize({std::hypot(way.x, way.y), gold ? 4.f : 2.f});
      line.setPosition(from);
      // The engine turns clockwise in degrees while atan2 counts anticlockwise in radians, hence
      // the sign and the factor. The anchor at the line's start makes it turn about the first
      // star.
      line.setRotation(-std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>);
    }
    for (std::size_t i = 0; i < points.size(); ++i) {
      Image& star = above->addNew<Image>();
      star.wear(std::cmp_less(i, lit) ? "bead.on" : "bead.off");
      star.name = "star" + std::to_string(i);
      star.setSize({36, 36});
      star.setPosition(points[i]);
      if (std::cmp_less(i, lit)) showGlow(star, 45085, {.additive = true});
      // The star at index lit is the next to be won, so it glows and pulses. When all points are
      // lit, no index matches and nothing pulses.
      if (std::cmp_equal(i, lit)) showGlow(star, 45051, {.additive = lit == 0});
      if (std::cmp_equal(i, lit)) star.run(repeated(sequence({scaleTo(0.6f, 1.25f), scaleTo(0.6f, 1)}), forEver));
    }
  }

  std::optional<int> shownLevel;
  std::pair<int, int> shownSky{-1, 0};  // the level that is drawn, and the number of lit stars
  std::string shownModel;
};

Slot<FightSoul> page;
const FunctionOpener opener{features::fightSoul, [] { return page.open(); }};
const RedDot dot{"g_FightSoulStatus", [] { return fightSoul.canGrowAny(); }};

}  // namespace
