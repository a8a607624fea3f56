#include "screens/kit/growth_page.h"

#include <cmath>
#include <numbers>

#include "base/roles.h"
#include "base/screen_stack.h"
#include "engine/action.h"
#include "screens/kit/side_buttons.h"
#include "state/items.h"

GrowthPage::GrowthPage(const Growing& feature, const GrowthForm& form, std::function<void()> raise)
    : Page(form.layout),
      feature(feature),
      panel(*this, form.panel, form.words, std::move(raise)),
      celebrated(form.art) {
  if (form.close) onTap(form.close, Sound::close, [this] { close(); });
  if (form.column) {
    hideHud();
    g_fillRoleAttrBtnList_RoleAttr(list(form.column));
  }
  listen(itemsChanged, [this] { update(); });
  listen(heroChanged, [this] { update(); });
  listen(hasGrown, [this](int function, int refusal) {
    if (function != this->feature.rules.function) return;
    update();
    if (refusal) return PushMsg(refusal);
    if (celebrated) celebrateGrowth(widget(celebrated));
    risen();
  });
}

void GrowthPage::update() {
  drawArt();
  panel.draw(step());
}

GrowthStep GrowthPage::step() const {
  const int level = feature.level(place);
  GrowthStep step{.now = std::to_string(level) + "级",
                  .next = std::to_string(level + 1) + "级",
                  .gives = feature.gives(place, level),
                  .costs = feature.costs(place),
                  .allowed = feature.full(place) || feature.isOpen(place)};
  if (!feature.full(place)) step.then = feature.gives(place, level + 1);
  return step;
}

void showBeads(NodeRef around, int count, int reached) {
  if (const NodeRef before = around->childNamed("beads")) before->remove();
  const Held<Node> ring = make<Node>();
  ring->name = "beads";
  const Vec2 middle = around->centre();
  constexpr float room = 28;
  for (int i = 0; i < count; ++i) {
    const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / static_cast<float>(count);
    Image& bead = ring->addNew<Image>();
    bead.wear(i < reached ? "bead.on" : "bead.off");
    bead.setSize({48, 48});
    bead.setPosition(middle + Vec2{std::sin(angle) * (middle.x - room), std::cos(angle) * (middle.y - room)});
    if (i == reached) bead.run(repeated(sequence({scaleTo(0.6f, 1.25f), scaleTo(0.6f, 1)}), forEver));
  }
  around->add(ring);
}
