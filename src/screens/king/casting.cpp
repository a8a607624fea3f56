// The slots in which the hero wears the king's equipment. Each is unlocked in four stages and then raised by casting.

#include "base/text.h"
#include "engine/change.h"
#include "screens/king.h"
#include "screens/kit/glow.h"
#include "screens/kit/growth_page.h"
#include "screens/kit/level_beads.h"
#include "screens/kit/places.h"
#include "state/function_gate.h"
#include "state/king_equipment.h"
#include "world/roles.h"

namespace {

std::string percent(int tenThousandths) { return numberText(tenThousandths / 100.) + "%"; }

// The slot that the player has chosen last; forgotten when the role panel below closes.
struct LastChosen {
  NodeRef panel;
  int slot = 0;
};
LastChosen last;

class RoleKingCast : public GrowthPage {
 public:
  explicit RoleKingCast(int slot)
      : GrowthPage(kingCasting,
                   {"王者神装1", "close", "growth", "art", 0, {.full = "已铸造至满级", .unchecked = GRT_GOLD}, Sound::close},
                   [this] { send_msg_3_100(place); }) {
    fadeInAndOut(widget("next share"));
    all.choose(slot);
    choose(slot);
  }

 private:
  static int itemOf(const KingCasting& casting) { return casting.costs.empty() ? 0 : casting.costs[0].item; }

  void celebrate() override { celebrateGrowth(widget("art"), 45189); }

  // Each stage of unlocking breaks a chain. If the next step costs another item, the button is disabled for a moment, so that a
  // tap meant for the last step doesn't pay for it.
  void stepTaken(bool /*grown*/) override {
    if (changeTo(takes, itemOf(castingOf(place)))) rest();
    const int now = castingOf(place).stages, before = std::exchange(stages, now);
    if (now <= before) return;
    celebrateGrowth(widget("art"), 45188);
    celebrateGrowth(beadOf(widget("stages"), now - 1), 45187);
  }

  void drawArt() override {
    for (int i = 0; i < kingSlots; ++i)
      all.draw(i, {.picture = pictureOfPosition(i),
                   .name = kingSlotLooks[i].name,
                   .level = isUnlocked(i) ? "+" + std::to_string(feature.level(i)) : "",
                   .grey = !isUnlocked(i),
                   .locked = !isUnlocked(i)});
    const KingCasting casting = castingOf(place);
    const bool open = isUnlocked(place);
    picture("art", pictureOfPosition(place));
    widget("art")->setLook(open ? Look::plain : Look::grey);
    showBeads(widget("stages"), open ? 0 : ECKUPT_DONE, casting.stages);
    for (int chain = 0; !open && chain < ECKUPT_DONE; ++chain)
      replaceStill(beadOf(widget("stages"), chain), chain < casting.stages ? 0 : 45186,
                   {.turned = 90.f * static_cast<float>(chain)});
    write("stage", open ? "铸造等级：" + std::to_string(feature.level(place))
                        : "解锁进度：" + std::to_string(casting.stages + 1) + "/" + std::to_string(ECKUPT_DONE));

    const int most = casting.step["总进度值"];
    if (changeTo(drawn, place)) {
      progress.jump();
      stages = casting.stages;
      takes = itemOf(casting);
    }
    showIf(most > 0, "progress");
    progress.show(casting.progress, most);
    write("figures", (open ? "铸造进度：" : "") + std::to_string(casting.progress) + "/" + std::to_string(most));

    const int level = feature.level(place), job = PlayerPool.getHero()->job, now = castShare(place, level, job),
              next = castShare(place, level + 1, job);
    write("share", "王者装备基础属性百分比:" + percent(now));
    write("next share", open && !feature.full(place) && next != now ? percent(next) : "");

    if (!casting.costs.empty()) material = casting.costs[0].item;
    showHeld(*this, material);
  }

  GrowthStep step() const override {
    GrowthStep step = GrowthPage::step();
    const KingCasting casting = castingOf(place);
    step.costs = casting.costs;
    step.allowed = true;
    if (isUnlocked(place)) {
      step.act = "铸造";
      // The fight power is that of the slot with what is worn there.
      const std::optional<ItemRecord> worn = kingPieceAt(place);
      const auto powerAt = [&](int level) { return worn ? powerInSlot(*worn, level, PlayerPool.getHero()->job) : 0; };
      step.power = calculateAttackByAttrs(step.gives) + powerAt(feature.level(place));
      if (step.then) step.gain = calculateAttackByAttrs(*step.then) + powerAt(feature.level(place) + 1) - *step.power;
      return step;
    }
    step.now = "解锁部位";
    step.next = "";
    step.then = step.gives = {};
    step.act = casting.progress >= casting.step["总进度值"] ? "升级部位" : "解锁部位";
    step.tells = "解锁后即可激活【王者装备】专属装备栏";
    return step;
  }

  GlidingBar progress{*this, Tag("progress fill")};
  int drawn = -1;         // the slot whose progress the bar shows; -1: none yet
  int stages = 0;         // the slot's unlocked stages
  int takes = 0;          // the item that its next step costs
  int material = GRT_YB;  // the item that the last step cost; ingots at first
  Places all{*this, Tag("slots"), kingSlots, [this](int slot) {
               last.slot = slot;
               choose(slot);
               return true;
             }};
};

Slot<RoleKingCast> page{[] { return UI_RoleKingCast(); }};

const FunctionOpener opener{features::kingCasting, [] { return UI_RoleKingCast(); }};

}  // namespace

NodeRef UI_RoleKingCast(int slot) {
  const NodeRef panel = findScreen("RoleAttr")->root();
  if (!panel || panel != last.panel) last = {panel};
  if (slot >= 0) last.slot = slot;
  return page.open(last.slot);
}
