// Fuses each position of the king's equipment level by level. A better piece worn there makes the position's fusion stronger, and
// four, six or eight positions with both fusion and a king's piece give a bonus.
#include "base/colours.h"
#include "base/red_dots.h"
#include "base/screen_stack.h"
#include "base/text.h"
#include "screens/dialogs.h"
#include "screens/king/tabs.h"
#include "screens/kit/glow.h"
#include "screens/kit/growth_page.h"
#include "screens/kit/places.h"
#include "screens/kit/tip_box.h"
#include "screens/kit/word_art.h"
#include "state/function_gate.h"
#include "state/king_equipment.h"

namespace {

constexpr Ink white{22, COLOR_RICH::White}, white20{20, COLOR_RICH::White}, brightGold{22, COLOR_RICH::BGold},
    green{22, COLOR_RICH::Green}, yellow{22, COLOR_RICH::Yellow};

// A bonus for a position that wears a king's piece of at least `grade`. `drawn` is the picture for
// the button; where it is null, the caption stays as text.
struct Bond {
  Tag button, caption;
  int grade;
  const char *name, *piece, *drawn = nullptr;
};
constexpr Bond bonds[] = {{"holy bond", "holy bond text", 2, "圣王羁绊", "圣·王者", "ronghe/sheng2"},
                          {"dragon bond", "dragon bond text", 3, "龙王羁绊", "龙·王者", "ronghe/long2"},
                          {"supreme bond", "supreme bond text", 4, "至尊羁绊", "至尊·王者"}};

// An empty position gives 0, which is below the lowest grade in bonds, 2, so it meets no bond.
int gradeWornAt(int position) {
  const std::optional<ItemRecord> worn = wornKingPiece(position);
  return worn ? kingGrade(worn->dwBaseID) : 0;
}

std::string bondText(int position) {
  std::string text;
  for (const Bond& bond : bonds) {
    // A higher grade also meets the lower bonds: a piece of grade 3 meets the first two and not
    // the third.
    const bool met = gradeWornAt(position) >= bond.grade;
    // The bonus is kept in hundredths of a percent: 1250 / 100. gives 12.5.
    text += brightGold((text.empty() ? "" : "\n") + std::string(bond.name)) + white("\n条件：穿戴") + yellow(bond.piece) +
            white("以上装备") + markup(22, met ? COLOR_RICH::Green : COLOR_RICH::Red, met ? "(1/1)" : "(0/1)") +
            white("\n效果：对应部位融合属性") +
            green("+" + numberText(bondOf(position, bond.grade) / 100.) + "%(不包含特殊属性)");
  }
  return text;
}

std::string chainsText() {
  std::string text;
  for (const TableRow tier : mydb_liansuo_tbl) {
    const bool reached = activePositions() >= piecesOf(tier);
    text += brightGold((text.empty() ? "" : "\n") + std::to_string(piecesOf(tier)) + "件激活");
    // The first attribute starts a new line. std::exchange then leaves the wide space behind, so
    // the tier's other attributes follow on the same line.
    std::string between = "\n";
    for (const auto& [type, value] : chainOf(tier))
      text += markup(20, reached ? COLOR_RICH::Green : COLOR_RICH::Gray,
                     std::exchange(between, "　") + std::string(AffixexToAttrTypeStr[type]) + ":" + FormatAttrVal(type, value));
  }
  return text;
}

class EquipFuse : public GrowthPage {
 public:
  EquipFuse()
      : GrowthPage(fusion, {"融合", "close", "growth", "art", 0, {.enough = COLOR_RICH::Green}, Sound::close},
                   [this] { fuse(); }) {
    for (const Bond& bond : bonds) {
      // bonds lasts as long as the program, so the callback may keep a reference to its element.
      // The tip is built at the tap, and so describes the position chosen at that moment.
      onTap(bond.button, [this, &bond] { showTip(widget(bond.button), bondText(place), 480); });
      if (bond.drawn && showDrawn(*widget(bond.button), {bond.drawn})) write(bond.caption, "");
    }
    showGlow(widget("art")->parent(), 45112);
    // Undoes the packing in the callback of `tabs` below, view * kingSlots + position. With 8
    // slots, view 1 and position 3 were kept as 11; 11 / 8 gives the view 1 and 11 % 8 the
    // position 3. A fresh opening has 0, the first view and position.
    views.choose(tabs.before / kingSlots);
    all.choose(tabs.before % kingSlots);
    choose(tabs.before % kingSlots);
  }

 private:
  bool tellsOfChains() const { return views.chosen() == 1; }

  void celebrate() override { celebrateGrowth(widget("art"), 45121); }

  void drawArt() override {
    for (int i = 0; i < kingSlots; ++i) {
      const std::optional<ItemRecord> worn = wornKingPiece(i);
      // The label has three states: grey without a fusion level, green with a level and a worn
      // piece, red with a level but no piece, since the fusion has no effect until one is worn.
      const int level = feature.level(i);
      all.draw(i, {.item = worn,
                   .picture = kingSlotLooks[i].picture,
                   .name = level == 0 ? markup(18, COLOR_RICH::Gray, "未激活")
                                      : markup(18, worn ? COLOR_RICH::Green : COLOR_RICH::Red, "Lv." + std::to_string(level)),
                   .dot = feature.canGrow(i)});
    }
    picture("art", kingSlotLooks[place].picture);
    enliven(widget("art"), kingSlotLooks[place].effect);
    for (const Bond& bond : bonds) widget(bond.button)->setLook(gradeWornAt(place) >= bond.grade ? Look::plain : Look::grey);
    showIf(!tellsOfChains(), "bonds");
    tabs.draw();
  }

  GrowthStep step() const override {
    GrowthStep step = GrowthPage::step();
    const int level = feature.level(place);
    step.gives = fusionGives(place, level);
    // `then` is empty if there is no next level, and it must stay empty, because the return below
    // and the gain depend on it.
    if (step.then) step.then = fusionGives(place, level + 1);
    const std::string name = kingSlotLooks[place].name;
    step.now = level ? name + " Lv." + std::to_string(level) : name;
    step.next = "Lv." + std::to_string(level + 1);
    step.act = level ? "融合" : "激活";
    step.power = calculateAttackByAttrs(fusionTotal());
    if (tellsOfChains()) step.tells = chainsText();
    // A finished position ends here. Its attributes, total power and chain text are set above, so
    // they are still shown; what follows is only about a further step.
    if (!step.then) return step;
    if (!fusesPieces(place)) step.hint = markup(20, COLOR_RICH::Green, linkToGains(fusionMaterial, "获取途径"));
    step.gain = calculateAttackByAttrs(*step.then) - calculateAttackByAttrs(step.gives);
    // The first level at a position with a worn piece adds one active position, which may complete
    // a tier. With 3 active and a tier of 4 pieces, 3 + 1 matches and the tier's attributes count
    // towards the gain. Later levels leave the number of active positions as it is.
    if (level == 0 && wornKingPiece(place))
      for (const TableRow tier : mydb_liansuo_tbl)
        if (piecesOf(tier) == activePositions() + 1) *step.gain += calculateAttackByAttrs(chainOf(tier));
    return step;
  }

  // A position that does not consume pieces sends its request at once. Otherwise the player must
  // confirm the loss of the pieces, and if he wears none at this position, he is first warned that
  // the fusion will not work yet.
  void fuse() const {
    if (!fusesPieces(place)) return sendFusion(place, fusionItems(place));
    if (wornKingPiece(place)) return askForPieces(place);
    PushUI(UI_CommonTipBox("您当前还未穿戴该部位的王者装备，融合属性暂时无法生效，确定继续消耗王者装备融合？",
                           {.onOk = [place = place] { askForPieces(place); }, .align = Align::centre}));
  }
  // Static, with the place passed by value: the dialogs call it later, and it must go on with the
  // position that the player was asked about, not with the one chosen by then.
  static void askForPieces(int place) {
    // While the question is open, a piece may leave the bag or an earlier request may make this step. Then the question closes.
    const auto question = [place, level = fusion.level(place)]() -> std::string {
      if (fusion.level(place) != level || !fusion.canGrow(place)) return "";
      std::string names;
      // A piece that has left the bag is passed over and not named.
      for (const std::int64_t id : fusionItems(place))
        if (const std::optional<ItemRecord> piece = PackageInfo.getBagItemBy64id(id))
          names += (names.empty() ? "" : white20("、")) + markup(20, itemColour(*piece), itemName(*piece));
      return white20("确定使用") + names + white20("进行融合？\n融合后背包物品将消失");
    };
    // The text is tried once before the box opens, so an impossible step opens none. On
    // confirmation fusionItems() is called again, so the ids sent are those valid at that moment
    // and not those from the opening.
    if (!question().empty())
      PushUI(UI_CommonTipBox(question, {.onOk = [place] { sendFusion(place, fusionItems(place)); }, .align = Align::centre}));
  }

  // What is kept while the player looks at the other tab: the view and the position.
  GodSuitTabs tabs{*this, Tag("tabs"), features::kingFusion, [this] { return views.chosen() * kingSlots + place; }};
  Tabs views{*this, Tag("views"), {"融合属性", "连锁属性"}, [this](int) { update(); }};
  Places all{*this, Tag("positions"), kingSlots,
             [this](int position) {
               // Choosing a position leads back to the attributes, since the chain text is about
               // all positions together.
               views.choose(0);
               choose(position);
               return true;
             },
             [this] {
               views.choose(0);
               update();
             }};
};

Slot<EquipFuse> page;
const FunctionOpener opener{features::kingFusion, [] { return page.open(); }};
// tabs.cpp asks for this dot by the same name, as menuDot does below; a new name must be changed
// in all these places.
const RedDot dot{"g_EquipFuseState", [] { return fusion.canGrowAny(); }};
const RedDot menuDot{"g_kingGodEquipRedState", [] { return hasRedDot("g_EquipFuseState") || hasRedDot("getKingWakeRedStatue"); }};

}  // namespace
