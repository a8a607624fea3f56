// Two pages that raise positions of equipment, independent of the pieces that the hero wears there: enhancing with gold, and
// charging with thunder jade.

#include "base/colours.h"
#include "base/red_dots.h"
#include "base/screen.h"
#include "screens/kit/growth.h"
#include "screens/kit/places.h"
#include "state/function_gate.h"
#include "state/items.h"
#include "state/protection.h"
#include "world/roles.h"

namespace {

// Positions count from 0 up to and including the shoes.
constexpr int positions = EQUIP_POS_SHOES + 1;

// What distinguishes the two features, so that one page and one rule for red dots serve both. The
// functions are plain pointers, so the lambdas below can't capture anything and have to ask the
// global state each time.
struct Positions {
  const char *title, *about;
  GrowthPanel::Words words;
  int (*level)(int position), (*most)(int position);
  Attributes (*gives)(int position, int level);
  std::vector<Cost> (*costs)(int position);  // price of the next level
  void (*raise)(int position);

  // The level comes first, so no price is asked for a position that is at its limit.
  bool canRise(int position) const { return level(position) < most(position) && covered(costs(position)); }
  bool anyCanRise() const {
    for (int position = 0; position < positions; ++position)
      if (canRise(position)) return true;
    return false;
  }
};

// The price is for the level after the current one: at level 7 it is intensifyPrice(8), in gold.
const Positions enhanced{
    .title = "强化",
    .about = "强化等级属于部位，更换装备后依然有效",
    .words = {.act = "强 化", .full = "已强化至角色等级"},
    .level = [](int position) { return EquipInfo.getIntensifyResult(position); },
    .most = [](int position) { return EquipInfo.getIntensifyResultMax(position); },
    .gives = [](int position, int level) { return EquipInfo.getIntensifyAttrs(position, level); },
    .costs =
        [](int position) { return std::vector<Cost>{{GRT_GOLD, intensifyPrice(EquipInfo.getIntensifyResult(position) + 1)}}; },
    .raise = intensifyPosition,
};
// A step costs one piece of the material in the row of the next level. After the last level there
// is no such row, and the list of costs is empty.
const Positions charged{
    .title = "雷霆套装",
    .about = "雷霆等级属于部位，更换装备后依然有效",
    .words = {.act = "提 升", .full = "已提升至最高级"},
    .level = [](int position) { return ThunderEquipInfo->getLev(position); },
    .most = [](int position) { return ThunderSuit::getLevMax(position); },
    .gives = [](int position, int level) { return getAttrsByStr(ThunderSuit::step(position, level)["属性"]); },
    .costs =
        [](int position) {
          const TableRow next = ThunderSuit::step(position, ThunderEquipInfo->getLev(position) + 1);
          return next ? std::vector<Cost>{{next["消耗材料2"], 1}} : std::vector<Cost>();
        },
    .raise = send_msg_20_143,
};

// Shows the positions, and for the chosen one the next step of growth. The panel's button only
// calls `raise`; the page learns of the result when the items or the protection change, and
// compares levels to see whether to celebrate.
class PositionPage : public Page {
 public:
  explicit PositionPage(const Positions& feature)
      : Page("装备强化"),
        feature(feature),
        growth(*this, Tag("growth"), feature.words, [this] { this->feature.raise(position); }) {
    hideHud();
    write("title", feature.title);
    write("about", feature.about);
    onTap("close", Sound::close, [this] { close(); });
    // Either event may bring the new level. A change of the hero only needs a redraw.
    for (Event<>* change : {&itemsChanged, &protectionChanged}) listen(*change, [this] { grown(); });
    listen(heroChanged, [this] { update(); });
    // Runs from the last position to the first, so the lowest one that can rise wins: of 3 and 7
    // it is 3. If none can, position 0 stays chosen.
    for (int i = positions; i-- > 0;)
      if (feature.canRise(i)) position = i;
    places.choose(position);
    // The level to compare with later; left at 0, the first event would look like growth.
    level = feature.level(position);
    update();
  }

  void update() override {
    for (int i = 0; i < positions; ++i)
      places.draw(i, {.item = EquipInfo.getWearedEquipByPos(i),
                      .name = std::string(EquipPosString[i]),
                      .level = markup(20, COLOR_RICH::Green, "+" + std::to_string(feature.level(i))),
                      .dot = feature.canRise(i)});
    const int now = feature.level(position);
    GrowthStep step{.now = std::string(EquipPosString[position]) + " +" + std::to_string(now),
                    .next = "+" + std::to_string(now + 1),
                    .gives = feature.gives(position, now),
                    .costs = feature.costs(position)};
    // At the limit `then` stays empty, as there is no next level to compare with.
    if (now < feature.most(position)) step.then = feature.gives(position, now + 1);
    growth.draw(std::move(step));
  }

 private:
  void grown() {
    update();
    // Stores the new level and returns the old one, so a rise from 4 to 5 is celebrated once, and
    // events that leave the level alone aren't.
    const int before = std::exchange(level, feature.level(position));
    if (before < level) celebrateGrowth(places.cell(position));
  }

  // Refers to one of the two constants above, which outlive the page.
  const Positions& feature;
  int position = 0, level = 0;
  // The level has to change along with the position. Otherwise going from a position at +3 to one
  // at +9 would be celebrated at the next event.
  Places places{*this, "positions", positions, [this](int place) {
                  position = place;
                  level = feature.level(place);
                  update();
                  return true;
                }};
  GrowthPanel growth;
};

Slot<PositionPage> page{[] { return page.open(enhanced); }};
const FunctionOpener openers[] = {{features::enhancement, [] { return page.open(enhanced); }},
                                  {features::thunderSuit, [] { return page.open(charged); }}};
// A dot needs the feature to be open and at least one position that can be raised and paid for
// now.
const RedDot dots[] = {
    {"g_EquipIntensifyStatus", [] { return FunctionOpen.GetbOpenByFunctionId(features::enhancement) && enhanced.anyCanRise(); }},
    {"g_ThunderEquipRedState", [] { return FunctionOpen.GetbOpenByFunctionId(features::thunderSuit) && charged.anyCanRise(); }}};

}  // namespace
