/*
 * Shows the settings page and puts the choices saved on the device to use. A table describes the
 * on/off settings, and both the page and applyChoices() go through it, so a tap and a later call
 * of applyChoices() have the same effect. A tap saves the value, applies it and redraws the page.
 * Automatic bead claims are different: they are changed in a copy and handed over when the page
 * closes.
 */
#include "base/settings.h"
#include "base/screen.h"
#include "engine/change.h"
#include "engine/sound.h"
#include "engine/window.h"
#include "screens/bag.h"
#include "screens/chat.h"
#include "screens/dialogs.h"
#include "screens/forge.h"
#include "screens/settings.h"
#include "screens/start.h"
#include "screens/testers.h"
#include "state/beads.h"
#include "state/items.h"
#include "state/potions.h"
#include "world/roles.h"

namespace {

// A setting that is saved on the device under `key`. `chosen` and `usual` are the saved values.
struct Choice {
  // `row` takes the tap, `box` shows the check mark.
  Tag row, box;
  const char* key;
  void (*apply)(bool chosen);
  const char *chosen = "1", *usual = "0";
};
// "no gains" is saved in reverse: a checked box stores "0", since the key says whether the
// messages are shown.
constexpr Choice choices[] = {
    {"silent", "silent box", "silent", silenceAll},
    {"save battery", "save battery box", "saveBattery", [](bool saves) { setFrameRate(saves ? 30 : 60); }},
    {"no barrage", "no barrage box", "hideBarrage", g_settingScreenMsg},
    {"no gains", "no gains box", "sysMsg", [](bool) {}, "0", "1"},           // read whenever a line is to be shown
    {"keeps peace", "keeps peace box", "keepsPeace", [](bool) {}, "1", ""},  // read whenever another player attacks the hero
};
// Any saved value other than `chosen` counts as not chosen.
bool isChosen(const Choice& choice) { return Load_Local_Data(0, choice.key) == choice.chosen; }

constexpr std::string_view claimNames[] = {"关闭", "单倍", "双倍", "三倍"};

class Seting_Main : public Page {
 public:
  Seting_Main() : Page("设置") {
    onTap("close", Sound::close, [this] { close(); });
    for (const Choice& choice : choices)
      onTap(choice.row, [this, &choice] {
        // Saved first, because isChosen() in the next lines and in update() reads the saved value
        // back.
        Save_Local_Data(0, choice.key, isChosen(choice) ? choice.usual : choice.chosen);
        choice.apply(isChosen(choice));
        update();
      });
    onTap("bead claims", [this] {
      const int most = claimsThreefold(PlayerPool.getHero()->VIPLevel) ? 3 : 2;
      // Goes round: 0, 1, 2, 3, 0 if the VIP level allows threefold claims, else 0, 1, 2, 0. The
      // number is also the index into claimNames.
      claims = claims < most ? claims + 1 : 0;
      update();
    });
    onTap("decomposition", [this] {
      // Steps by 10 levels from the lowest to the highest and then to 0, which is off. With bounds
      // of 40 and 60 the taps would give 40, 50, 60, 0.
      const int next = getAutoDecomposeStatus() ? getAutoDecomposeStatus() + 10 : lowestDecomposed;
      setAutoDecompose(next > highestDecomposed ? 0 : next);
      update();
    });
    for (const PotionKind kind : potionKinds) onTap(nth("potion", kind), [kind] { PushUI(UI_ChoseDrug(kind)); });
    onTap("testers", [] { PushUI(UI_GMTEST()); });
    showIf(UtiltityTool.testerMode(), "testers");
    onTap("leave",
          [] { PushUI(UI_CommonTipBox("确定要离开游戏世界，返回登录吗？", {.onOk = g_LogOutGame, .align = Align::centre})); });
    update();
  }

  void update() override {
    for (const Choice& choice : choices) widget<Image>(choice.box)->wear(isChosen(choice) ? "check.on" : "check.off");
    write("bead claims text", claimNames[claims]);
    for (const PotionKind kind : potionKinds) {
      const int potion = chosenPotion(kind);
      write(nth("potion text", kind), potion ? markup(22, itemColour(potion), itemName(potion)) : "关闭");
    }
    const int level = getAutoDecomposeStatus();
    write("decomposition text", level ? std::to_string(level) + "级以下" : "关闭");
  }

 private:
  // The number of automatic claims takes effect when the page closes, since the player may pass other numbers while he taps.
  void closed() override {
    // beadChanged() is raised only if the number differs from the one before, so tapping round to
    // the old number has no effect.
    if (changeTo(*claimsByItself, claims)) beadChanged();
  }
  // The number being chosen. It starts from the one in use and is what update() shows.
  int claims = *claimsByItself;
};

Slot<Seting_Main> page;

}  // namespace

void applyChoices() {
  // Settings that aren't chosen are applied as well, so that the usual state is set, too, such as
  // 60 frames per second.
  for (const auto& choice : choices) choice.apply(isChosen(choice));
}

NodeRef UI_Seting_Main() { return page.open(); }
void UpdateUI_Seting_AutoDrug() { page.update(); }
