// The fireworks that the player can set off in the old town at New Year.
#include "base/light_effects.h"
#include "base/random.h"
#include "base/screen.h"
#include "screens/festivals.h"
#include "screens/hud.h"
#include "screens/items.h"
#include "screens/kit/item_icon.h"
#include "state/activities.h"
#include "state/gains.h"
#include "state/items.h"
#include "state/known_items.h"
#include "state/known_maps.h"
#include "world/map.h"
#include "world/world.h"

namespace {

constexpr int newYearMonster = 149;

struct Firework {
  int item;
  Colour colour;
  int shells;
};
// The window shows the fireworks in this order. burn() keeps references into the table, so it has
// to last as long as the program.
constexpr Firework fireworks[] = {{items::starrySkyFirework, {255, 214, 120, 255}, 3},
                                  {items::goldenTreeFirework, {255, 120, 96, 255}, 5},
                                  {items::dragonPhoenixFirework, {196, 150, 255, 255}, 8}};

class FireworkCell : public Row<Firework> {
 public:
  FireworkCell() : Row("烟花1") {
    onTap("burn", [this] {
      // If none could be used, the player is shown how to get the item. The show itself is not
      // started here but by itemUsed below.
      if (!PackageInfo.useOneOf(entry().item)) PushUI(UI_BagItem_GainAll(entry().item));
    });
  }
  void draw(const Firework& firework) override {
    iconIn(widget("item")).setItemData(firework.item, PackageInfo.getBagItemNumNotInBaiTanWithoutTimeOut(firework.item));
    write("name", markup(20, itemColour(firework.item), itemName(firework.item)), Align::centre);
  }
};

class YearFirework : public Page {
 public:
  YearFirework() : Page("烟花") {
    onTap("close", Sound::close, [this] { close(); });
    // The cells show how many of each firework are left, so they are drawn again whenever the
    // items change.
    listen(itemsChanged, [this] { update(); });
    update();
  }
  void update() override {
    list("fireworks").renew<FireworkCell>(std::vector(std::begin(fireworks), std::end(fireworks)), {.gap = 16, .perLine = 3});
  }
};

Slot<YearFirework> page;

// Shows the shells of a firework, which rise and burst one after the other.
void burn(const Firework& firework) {
  for (int shell = 0; shell < firework.shells; ++shell) {
    // This is the point of the burst. The spark starts at a height of 180 and the lowest burst is
    // at 440, so each one rises.
    const auto x = static_cast<float>(randomNumber(220, 1110)), y = static_cast<float>(randomNumber(440, 660));
    // The sparks belong to the HUD layer and not to the window, so closing the window does not end
    // the show.
    Image& spark = G_HudLayer().addNew<Image>();
    spark.wear("spark");
    spark.setSize({24, 24});
    spark.setPosition(x, 180);
    spark.setVisible(false);
    // The shells start 0.35 seconds apart and rise for 0.6. The last of eight starts at 2.45
    // seconds and bursts at 3.05. The firework is captured by reference, so burn() must be given
    // an entry of the table and not a temporary.
    spark.run(sequence({wait(0.35f * static_cast<float>(shell)), call([&spark] { spark.setVisible(true); }),
                        moveTo(0.6f, {x, y}).ease(Ease::exponentialOut), call([&spark, &firework, x, y] {
                          const Held<Moving> light = burst({320, 320}, 1.4f);
                          light->setPosition(x, y);
                          light->setTint(firework.colour);
                          // The light lasts as long as its burst, 1.4 seconds, and then removes
                          // itself from the layer.
                          light->run(sequence({wait(1.4f), call([gone = NodeRef(*light)] { gone->remove(); })}));
                          G_HudLayer().add(light);
                          // This comes last because the spark must not be touched after its
                          // removal.
                          spark.remove();
                        })}));
  }
}

// Other items are used as well; those that are not in the table match nothing and light nothing.
const Listening used = itemUsed.listen([](int item) {
  for (const Firework& firework : fireworks)
    if (firework.item == item) burn(firework);
});

// The shortcut needs both the right map and the open activity. Either can change without the
// other, so this runs on both events.
void tellHud() {
  const bool isTime =
      Map_GetNowMapData().MapID == maps::oldCity && g_getOpenActivityByType(ActivityMenu::NewYear, newYearMonster);
  // The number is 1 or 0 here, as it comes from a bool.
  g_UpdateShortcutNum(Shortcut::fireworks, isTime);
}
const Listening arrived = mapEntered.listen(tellHud), began = activitiesChanged.listen(tellHud);

}  // namespace

NodeRef UI_YearFirework() { return page.open(); }
