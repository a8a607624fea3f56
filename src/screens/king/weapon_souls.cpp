// The souls of the hero's equipment: the level of each, its progress, and which share of it is active.
#include <algorithm>

#include "base/red_dots.h"
#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/growth_page.h"
#include "screens/kit/percent.h"
#include "screens/kit/places.h"
#include "screens/kit/side_buttons.h"
#include "screens/kit/word_art.h"
#include "state/function_gate.h"
#include "state/items.h"
#include "state/weapon_souls.h"

namespace {

constexpr Ink white{22, COLOR_RICH::White}, green{22, COLOR_RICH::Green}, red{22, COLOR_RICH::Red};

// A way to refine. Its place in refinings plus one is the `kind` that is sent to the server and
// given to soulCost(), so the order of the entries matters.
struct Refining {
  Tag button;
  CostLine cost;
};
constexpr Refining refinings[] = {{"refine1", {"crystal icon", "crystals"}}, {"refine2", {"dust icon", "dust"}}};

std::string stage(SoulRank rank) { return std::to_string(rank.quality) + "品" + std::to_string(rank.level) + "阶"; }

// A soul that has no row in the rules, such as one not yet refined, is named after its piece of
// equipment with level 0.
std::string nameOf(int place, int level) {
  const TableRow row = weaponSouls.rules.row(place, level);
  return row ? std::string(row["兵魂名称"]) : std::string(EquipPosString[soulPositions[place]]) + "·一品0阶";
}

// The part of the soul's level that works with the equipment worn now. It can be lower than the
// level reached.
int levelAlive(int place) { return soulAlive(place, weaponSouls.level(place), EquipInfo.getPlayerWearedEquip()); }

// Either material is enough for an attempt. A finished soul has no next row, so the test of `next`
// must come before the costs are read from it.
bool canRefine(int place) {
  const TableRow next = weaponSouls.next(place);
  return next && (covered(soulCost(next, 1)) || covered(soulCost(next, 2)));
}

class EquipSoul_Main : public Page {
 public:
  EquipSoul_Main() : Page("兵魂") {
    hideHud();
    g_fillRoleAttrBtnList_RoleAttr(list("features"));
    onTap("close", [this] { close(); });
    for (int kind = 1; kind <= 2; ++kind)
      onTap(refinings[kind - 1].button, [this, kind] {
        const int place = places.chosen();
        send_msg_3_78(kind, place).whenEnded(whileOpen([this, kind, place](bool answered) {
          // The player may have chosen another position before the answer came. look() has then
          // stored that position's progress in `last`, and a comparison would report nothing
          // useful, so the answer is passed over.
          if (answered && place == places.chosen()) tellProgress(kind);
        }));
      });
    onTap("explanation", [this] { explain(); });
    FUN_Shader_Shine(widget("explanation"));
    onTap("rules", [this] {
      PushUI(UI_CommonTipBox3(white(StringReplace(weaponSouls.rules.row(places.chosen(), 1)["部位激活说明"], "|", "\n")),
                              {.title = "系统提示", .align = Align::left}));
    });
    listen(itemsChanged, [this] { update(); });
    listen(hasGrown, [this](FunctionId function, int refusal) {
      // The event is shared by all features that grow, so others are sorted out here. A refusal
      // still leads to an update, but not to a celebration.
      if (function != weaponSouls.rules.function) return;
      if (!refusal) celebrate();
      update();
    });
    look();
    update();
  }

  void update() override {
    for (int place = 0; place < soulPlaces; ++place) {
      // weaponSouls.level() holds two values for each position: the level at `place`, and the
      // progress to the next level at soulPlaces + place.
      const int level = weaponSouls.level(place);
      const std::optional<ItemRecord> worn = EquipInfo.getWearedEquipByPos(soulPositions[place]);
      places.draw(place, {.item = worn,
                          .name = markup(18, colourOf(place), level ? stage(rankOf(level)) : "未淬炼"),
                          .belongs = EquipPosString[soulPositions[place]],
                          .dot = canRefine(place)});
    }
    const int place = places.chosen(), level = weaponSouls.level(place);
    const bool full = weaponSouls.full(place);
    write("now", markup(24, COLOR_RICH::White, nameOf(place, level)));
    write("next", full ? "" : markup(24, COLOR_RICH::Green, nameOf(place, level + 1)));
    show({"arrow", "next"}, !full);
    widget<Label>("now")->setAlign(full ? Align::centre : Align::right);  // centred if it is the only one
    // A soul of level 0 shows the attributes of its first level.
    Attributes now = weaponSouls.gives(place, level);
    std::optional<Attributes> next;
    // `next` stays empty for a finished soul, which has no level above it to compare with.
    if (!full) next = weaponSouls.gives(place, level + 1);
    showGrowth(list("attributes"), now, next, {.exact = true});
    drawProgress(place, full);
    drawActive(place);
  }

 private:
  static std::string_view colourOf(int place) {
    using namespace COLOR_RICH;
    constexpr std::string_view byQuality[] = {Green, Blue, Purple, Orange, Red};  // red is also for higher qualities
    // Qualities start at 1, hence the - 1: quality 3 gives index 2, purple, and quality 7 is cut
    // to 5 and gives index 4, red. Without a level the colour tells whether the worn equipment
    // opens the soul at all.
    if (const int level = weaponSouls.level(place))
      return byQuality[std::min<std::size_t>(rankOf(level).quality, std::size(byQuality)) - 1];
    return getEuipSoulOpen(place) ? Green : Gray;
  }

  void drawProgress(int place, bool full) {
    showIf(full, "full");
    showIf(!full, "work");
    // A finished soul has no next row, so the total and the costs below could not be read.
    if (full) return;
    const TableRow next = weaponSouls.next(place);
    const int progress = weaponSouls.level(soulPlaces + place), most = next["进度条总值"];
    gathered.show(progress, most);
    write("figures", std::to_string(progress) + "/" + std::to_string(most));
    for (int kind = 1; kind <= 2; ++kind) showCost(*this, refinings[kind - 1].cost, soulCost(next, kind));
  }

  void drawActive(int place) const {
    const int alive = levelAlive(place);
    write("alive", white("已激活属性：") + (getEuipSoulOpen(place) ? green(stage(rankOf(alive))) : red("未激活")));
    // getEuipSoulOpen() gives a quality, with 0 for a closed soul. The button appears if something
    // is active but the two qualities differ: a soul of quality 3 on equipment that opens quality
    // 2 shows it, and equal qualities hide it.
    showIf(alive > 0 && rankOf(weaponSouls.level(place)).quality != getEuipSoulOpen(place), "explanation");
  }

  void explain() const {
    const int place = places.chosen(), alive = levelAlive(place);
    // Tells which side sets the limit. If less is active than has been refined, the worn equipment
    // holds the soul back; otherwise the soul itself is the lower one.
    const bool heldBack = alive < weaponSouls.level(place);
    std::string text =
        white((heldBack ? "由于当前穿戴装备可激活品阶低于淬炼品阶，实际仅可激活“" : "由于当前淬炼品阶较低，实际仅可激活“") +
              stage(rankOf(alive)) + "”属性如下:");
    for (const auto& [type, value] : weaponSouls.gives(place, alive))
      text += white("\n" + std::string(AffixexToAttrTypeStr[type]) + " ：" + exactValue(type, value));
    PushUI(UI_CommonTipBox3(text, {.title = "系统提示", .align = Align::left}));
  }

  // Returns the soul's level and its progress to the next one.
  static std::pair<int, int> reached(int place) { return {weaponSouls.level(place), weaponSouls.level(soulPlaces + place)}; }

  // Takes the chosen position's present state as the mark for later comparisons. It must run
  // whenever the choice changes; otherwise celebrate() and tellProgress() would compare two
  // different souls.
  void look() {
    seenLevel = weaponSouls.level(places.chosen());
    last = reached(places.chosen());
  }

  void celebrate() {
    const int now = weaponSouls.level(places.chosen());
    // Stores the new level and compares it with the old one in one step, so a level is celebrated
    // once. From 12 to 13 it goes on; at 13 again, when only the progress has grown, it returns.
    if (std::exchange(seenLevel, now) >= now) return;
    celebrateGrowth(widget("art"));
    flashWord(root(), "res/UIEditor/Ostrel/task/jinjie.png");
  }
  void tellProgress(int refinedWith) {
    const int place = places.chosen();
    // Level and progress are compared as a pair, because the progress alone could be the same
    // after a new level.
    const auto before = std::exchange(last, reached(place));
    if (before == last) return;  // the attempt has changed nothing
    const TableRow next = weaponSouls.next(place);
    // After the last level there is no next row, so the row of the level just reached supplies the
    // progress of this attempt.
    floatProgress(*widget("progress fill")->parent(),
                  soulProgress(next ? next : weaponSouls.rules.row(place, weaponSouls.level(place)), refinedWith));
  }

  Places places{*this, Tag("positions"), soulPlaces, [this](int place) {
                  // The choice comes first, since look() and update() both read places.chosen().
                  places.choose(place);
                  look();
                  gathered.jump();
                  update();
                  return true;
                }};
  GlidingBar gathered{*this, Tag("progress fill")};
  int seenLevel = 0;
  std::pair<int, int> last;
};

Slot<EquipSoul_Main> page;
const FunctionOpener opener{features::weaponSouls, [] { return page.open(); }};
const RedDot dot{"g_isNeedRedTips", [] {
                   // A function that is still closed gives no dot, even if the materials are
                   // already there.
                   if (!FunctionOpen.GetbOpenByFunctionId(weaponSouls.rules.function)) return false;
                   for (int place = 0; place < soulPlaces; ++place)
                     if (canRefine(place)) return true;
                   return false;
                 }};

}  // namespace
