/*
 * Draws skills into a row of places and keeps what was drawn, because taps and flights read it
 * later. The table row is looked up anew each time from skill and level. Taps reach this object
 * through a captured `this`, so it must stay where it was built.
 */
#include "screens/kit/skill_icons.h"

#include <algorithm>

#include "base/colours.h"
#include "base/text.h"
#include "base/widgets.h"
#include "engine/action.h"
#include "screens/kit/glow.h"
#include "screens/kit/tip_box.h"
#include "state/skills.h"

namespace {
// Level 0 reads the row of level 1, so that a skill the hero lacks still has a picture and a text.
TableRow rowOf(const BroughtSkill& shown) { return skill_table_index(shown.skill, std::max(shown.level, 1)); }
}  // namespace

SkillIcons::SkillIcons(const Widgets& page, int flow, int count)
    : skills(count), places(page, flow, count, [this](int place) {
        tell(place);
        return false;
      }) {
  places.choose(-1);
}

void SkillIcons::draw(int place, BroughtSkill shown) {
  const TableRow row = rowOf(shown);
  places.cell(place).setVisible(bool(row));
  if (row)
    places.draw(place, {.picture = skillPicture(row["技能小图标编号|Skillssmalliconnumber"]),
                        .name = markup(shown.state.empty() ? 18 : 15, COLOR_RICH::White,
                                       std::string(shownName(row["技能名称ID|SkillNameID"])) + std::string(shown.state)),
                        .level = shown.caption,
                        .grey = shown.level == 0});
  // Stays last, because the move may empty the strings that are used above.
  skills[place] = std::move(shown);
}

void SkillIcons::fly(int place, const SkillIcons& to, int itsPlace) const {
  if (itsPlace < 0 || std::cmp_greater_equal(itsPlace, to.skills.size())) return;  // the table has no such step
  const Node &from = places.cell(place), &there = to.places.cell(itsPlace);
  Node& screen = screenOf(places.cell(place));
  Image& picture = screen.addNew<Image>();
  picture.show(skillPicture(rowOf(skills[place])["技能小图标编号|Skillssmalliconnumber"]));
  picture.setSize({64, 64});
  // The two places may have different parents, so both centres go through screen coordinates into
  // those of `screen`, the picture's parent.
  picture.setPosition(screen.ownPoint(from.screenPoint(from.centre())));
  showGlow(picture, 45102);
  // The picture belongs to the screen and not to a place, so it has to remove itself when it
  // arrives.
  picture.run(sequence({moveTo(1.3f, screen.ownPoint(there.screenPoint(there.centre()))),
                        call([arrived = NodeRef(picture)] { arrived->remove(); })}));
}

void SkillIcons::tell(int place) const {
  const TableRow row = rowOf(skills[place]);
  // Decided by the stored level and not by the row, which for level 0 is that of level 1.
  const bool known = skills[place].level > 0;
  showTip(&places.cell(place), markup(24, COLOR_RICH::BGold, shownName(row["技能名称ID|SkillNameID"])) +
                                   markup(20, known ? COLOR_RICH::Green : COLOR_RICH::Gray,
                                          known ? "  " + std::to_string(skills[place].level) + "级" : " (未激活)") +
                                   markup(20, COLOR_RICH::White, "\n" + row["技能文字说明ID|DescID"]));
}
