/*
 * Creates the icons of the top bar from topIcons() and decides which are visible, where they stand
 * and what marks they carry. show() changes visibility and sets outOfPlace; arrange(), called in
 * each frame, then closes the gaps. Two shelves, features and activities, take turns in view, and
 * showsFeatures tells which one it is. During a visit to the dragon ridge, putAside holds the
 * state of the features hidden there, and show() writes to it instead of to the node.
 */
#include "screens/hud/top_board.h"

#include <algorithm>

#include "base/effects.h"
#include "engine/action.h"
#include "engine/change.h"
#include "engine/sight.h"
#include "engine/stage.h"
#include "screens/dragon_ridge.h"
#include "screens/hud.h"
#include "screens/kit/hud_icon.h"
#include "state/dragon_ridge.h"
#include "state/function_gate.h"
#include "world/map.h"

namespace {

// A note that an icon always shows.
struct Note {
  // The label is the tag that the icon's note gets in the constructor, in place of the common
  // iconNote.
  int icon, label;
  std::string_view colour, words;
};
constexpr Note notes[] = {{HudIcon::martialContest, 40219, COLOR_RICH::BGold, "报 名"},
                          {HudIcon::guildBoss, 26146, COLOR_RICH::Green, "激烈争夺中"},
                          {HudIcon::guildWar, 21707, COLOR_RICH::Green, "激烈PK中"}};

bool isFeature(const TopIcon& icon) { return icon.row == IconRow::features1 || icon.row == IconRow::features2; }
bool isActivity(const TopIcon& icon) { return icon.row == IconRow::activities1 || icon.row == IconRow::activities2; }

const ActivityMenu* menuOf(const TopIcon& icon) { return std::get_if<ActivityMenu>(&icon.tap); }
// The member there holds either a Presence or the id of a feature, so this is false for icons that
// depend on a feature.
bool is(const TopIcon& icon, Presence presence) {
  const Presence* const own = std::get_if<Presence>(&icon.there);
  return own && *own == presence;
}
const FunctionId* featureOf(const TopIcon& icon) { return std::get_if<FunctionId>(&icon.there); }
// A feature is open if the function gate says so, a menu if at least one of its activities is
// open. Icons with neither count as closed.
bool isOpen(const TopIcon& icon) {
  if (const FunctionId* const feature = featureOf(icon)) return FunctionOpen.GetbOpenByFunctionId(*feature);
  return menuOf(icon) && !ActivityInfo->openIn(*menuOf(icon)).empty();
}

// An icon's own rule has the last word. Without a rule, force has no effect.
bool decide(const TopIcon& icon, bool wanted, bool force = false) { return icon.rule ? icon.rule(wanted, force) : wanted; }

// So many icons are found sooner by their colours: gifts, trade and hubs of activities are red, weapons and fights blue, tasks and
// the way to other things green.
std::string_view discBelow(const TopIcon& icon) {
  constexpr std::string_view fights[] = {"sword", "duel", "castle", "skull", "demon", "compass", "flame", "paw", "trophy"};
  constexpr std::string_view tasks[] = {"calendar", "scroll", "download", "home"};
  // Comes first, so a menu of activities is red even if its picture is in one of the lists.
  if (menuOf(icon)) return "hud.disc.red";
  if (std::ranges::count(fights, icon.picture)) return "hud.disc.blue";
  return std::ranges::count(tasks, icon.picture) ? "hud.disc.green" : "hud.disc.red";
}

// Red dots that show a number.
constexpr struct {
  HudIcon::Icon icon;
  int label;
} counts[] = {{HudIcon::dailyTasks, 41306}, {HudIcon::bosses, 32980}, {HudIcon::presentEvent, 904}};

}  // namespace

// The icons and their tap handlers keep pointers into topIcons(), so that table must outlive the
// board.
TopBoard::TopBoard(const Widgets& bar)
    : bar(bar), features(*bar.widget("rows"), "more features"), activities(*bar.widget("rows"), "more activities") {
  for (const TopIcon& icon : topIcons()) {
    Node& node = parentOf(icon.row).add(hudIcon(icon.tag, icon.picture, icon.name, icon.dot));
    if (icon.row == IconRow::below) node.keepTo(Node::Edge::high, Node::Edge::high);
    node.find<Image>("disc")->wear(discBelow(icon));
    if (icon.row == IconRow::beside) node.setPosition(bar.widget("beside")->position());
    node.onTap([&icon] { tapped(icon); });
    // Some icons start visible unless a rule objects, others only if they're open now. An icon on
    // demand without a menu stays hidden until show() is called for it, or until its rule wants
    // it.
    node.setVisible(decide(icon, is(icon, unlessHidden) || isOpen(icon)));
    icons.push_back({&icon, Held<Node>(&node)});
  }
  activities.park();
  for (const Note& note : notes) {
    // The new tag makes the label reachable from the whole bar. From then on, note() can't find it
    // by iconNote, so it isn't meant for these icons.
    bar.widget(note.icon)->find(iconNote)->tag = note.label;
    writeNote(bar.widget<Label>(note.label), markup(15, note.colour, note.words));
  }
  for (const int icon : {HudIcon::firstRecharge, HudIcon::firstDays}) adorn(icon, Create_Particle("ICLNlizi"), {0, -17});
  for (const int icon : {HudIcon::guildBoss, HudIcon::guildWar}) glow(icon, true);

  drawIcon(bar, "switch", "swap", "切换");
  bar.widget("switch")->find<Image>("disc")->wear("hud.disc.green");
  bar.onTap("switch", [this] {
    // Ignores taps within a second of the last accepted one, so that the rows can finish their
    // move.
    if (runTime() - lastTap <= 1) return;
    lastTap = runTime();
    const NodeRef all = this->bar.widget("icons");  // hidden during boss fights; the first tap then only shows them
    if (all->visible()) takeTurns({});
    else all->setVisible(true);
  });
}

// Icons below hang on the root, not on "icons", so they aren't hidden together with the others;
// TopBar::drawRow() looks after them.
Node& TopBoard::parentOf(IconRow row) const {
  switch (row) {
    case IconRow::features1:
    case IconRow::features2: return features.icons();
    case IconRow::activities1:
    case IconRow::activities2: return activities.icons();
    case IconRow::below: return bar.root();
    default: return *bar.widget("icons");
  }
}

void TopBoard::show(int tag, bool wanted, bool force) {
  const auto found = std::ranges::find(icons, tag, [](const Icon& each) { return each.icon->tag; });
  if (found == icons.end()) return;
  const auto [icon, node] = *found;
  const bool shown = decide(*icon, wanted, force);
  // Just after opening, the states of many icons are told for the first time. What appears in
  // these three seconds isn't news and doesn't light the dot of the switch.
  constexpr double untilAllIsTold = 3;
  if (shown && !node->visible() && isParked(*icon) && runTime() - opened > untilAllIsTold) somethingNew = true;
  // On the dragon ridge, a feature that was put aside stays hidden; the new state is only noted,
  // and followRidge() applies it on the way back.
  const auto aside = putAside.find(tag);
  if (aside == putAside.end()) node->setVisible(shown);
  else aside->second = shown;
  outOfPlace = true;
}

// Touches only icons whose state can be read from the gate or from the open activities. For the
// others, isOpen() would be false and hide them against the wish of show()'s callers.
void TopBoard::showWhatIsOpen() {
  for (const auto& [icon, node] : icons)
    if (featureOf(*icon) || (is(*icon, onDemand) && menuOf(*icon))) show(icon->tag, isOpen(*icon));
}

void TopBoard::note(Tag icon, std::string_view words) const { writeNote(bar.widget(icon)->find<Label>(iconNote), words); }

// Safe to repeat: if the effect is already there, or already gone, nothing happens. It shares the
// name "eff" with the ornaments of adorn(), so an icon can have one or the other; switching the
// glow off would remove an ornament.
void TopBoard::glow(int icon, bool on) const {
  const NodeRef effect = bar.widget(icon)->childNamed("eff");
  if (on == static_cast<bool>(effect)) return;
  if (on) adorn(icon, load_Ani2D("Effect_Action/45006", -1));
  else effect->remove();
}

void TopBoard::adorn(int icon, const Held<Node>& effect, Vec2 offset) const {
  const NodeRef node = bar.widget(icon);
  effect->name = "eff";
  effect->setScale(0.75f);
  effect->setPosition(node->find(iconPicture)->position() + offset);
  node->add(effect);
}

// The icon must be in topIcons(), since the result of the search is used unchecked. A dot with a
// number gets its label at the first positive count and reuses it later. At 0 the dot is hidden
// and the old number stays in it unseen.
void TopBoard::tell(HudIcon::Icon icon, int waiting) const {
  const int dot = std::ranges::find(topIcons(), icon, &TopIcon::tag)->dot;
  bar.showIf(waiting > 0, dot);
  if (icon == HudIcon::dailyTasks) glow(icon, waiting > 0);
  const auto count = std::ranges::find(counts, icon, [](const auto& each) { return each.icon; });
  if (waiting <= 0 || count == std::end(counts)) return;
  const NodeRef ground = bar.widget(dot);
  Ref<Label> number = ground->find<Label>(count->label);
  if (!number) {
    number = Ref<Label>(ground->addNew<Label>());
    number->tag = count->label;
    number->setStyle({1, 16, COLOR_RGB::White});
    number->setAlign(Align::centre);
    number->setVertical(Align::centre);
    ground->setSize({28, 28});
    number->setSize(ground->size());
    number->setPosition(0, ground->size().height);
  }
  number->write(std::to_string(waiting));
}

// Cheap in most frames: it works only after a change of visibility or of the screen's safe edge.
// Visible icons move up in the order of the table. The third visible icon of activities2, which is
// row 3, goes to Shelf::place(1, 2).
bool TopBoard::arrange() {
  if (changeTo(edge, safeArea().x)) outOfPlace = true;
  if (!std::exchange(outOfPlace, false)) return false;
  int taken[5]{};
  for (const auto& [icon, node] : icons) {
    // The rows from beside on have places of their own. This also keeps the index within taken,
    // which has room for the five rows before them.
    if (!node->visible() || icon->row >= IconRow::beside) continue;
    const int row = static_cast<int>(icon->row), column = taken[row]++;
    const Vec2 place = icon->row == IconRow::running
                           ? bar.widget("running")->position() - Vec2{iconPitch * static_cast<float>(column), 0}
                           : Shelf::place(row % 2, column);
    if (node->position() == place) continue;
    node->setPosition(place);
    comesIntoSight(*node);  // taps are ignored for a moment, since another icon was there
  }
  // A shelf has two rows and must be wide enough for the longer one.
  features.fit(std::max(taken[0], taken[1]));
  activities.fit(std::max(taken[2], taken[3]));
  return true;
}

// --- Rows that take turns

// Whether an icon stands in the rows that are out of sight now.
bool TopBoard::isParked(const TopIcon& icon) const { return showsFeatures ? isActivity(icon) : isFeature(icon); }

// An empty optional differs from both true and false, so it always asks for a turn. A value asks
// for one only if the other rows are in view.
void TopBoard::takeTurns(std::optional<bool> toFeatures) {
  if (!g_ShieldFunc_MoLongLing() && !g_getNowNodeMode() && toFeatures != showsFeatures) turn();
}

// Does nothing if the icon is already in view, so a caller needn't know which rows are shown.
void TopBoard::turnTo(int tag) {
  const auto found = std::ranges::find(icons, tag, [](const Icon& each) { return each.icon->tag; });
  if (found != icons.end() && isParked(*found->icon)) takeTurns({});
}

// Doesn't check whether a turn is allowed; takeTurns() does that. The flag must change between the
// two moves, since both choose their shelf by it.
void TopBoard::turn() {
  bar.widget("switch")->run(rotateBy(0.4f, 360));
  (showsFeatures ? features : activities).leave();
  showsFeatures = !showsFeatures;
  somethingNew = false;
  (showsFeatures ? features : activities).come();
}

// Uses the opacity, since TopBar sets the visibility by the map, and the two would overwrite each
// other. A transparent button could still be tapped, so it's disabled, too.
void TopBoard::showSwitch(bool visible) const {
  bar.widget("switch")->setOpacity(visible ? 255 : 0);
  bar.enable({"switch"}, visible);
}

// Gathers the red dots that the player can't see. Those in the rows out of sight light the dot of
// the switch, as does a newly opened icon until the next turn; those scrolled out of the shown
// shelf are told to that shelf.
void TopBoard::tellWhatIsHidden() {
  bool isParkedOne = somethingNew, isBeyond = false;
  Shelf& shown = showsFeatures ? features : activities;
  for (const auto& [icon, node] : icons) {
    if (icon->row >= IconRow::running || !node->visible() || !icon->dot || !node->find(icon->dot)->visible()) continue;
    if (isParked(*icon)) isParkedOne = true;
    else isBeyond = isBeyond || !shown.isInView(*node);
  }
  bar.showIf(isParkedOne, "switch dot");
  shown.tell(isBeyond);
}

// Hides most features on the dragon ridge. Their rows stay in view there, since the rows can't be switched. Back from the ridge,
// each icon gets the state that it would have had without the visit.
void TopBoard::followRidge() {
  constexpr HudIcon::Icon stay[] = {HudIcon::shop, HudIcon::treasureHunt, HudIcon::crossServer, HudIcon::martialContest};
  // putAside also serves as the memory of the visit. The function goes on only in two cases: on
  // the ridge with nothing put aside, which is an arrival, and elsewhere with something put aside,
  // which is a return. Repeated calls end here.
  if (isOnDragonRidge() != putAside.empty()) return;
  for (const auto& [icon, node] : icons) {
    if (!isFeature(*icon) || std::ranges::count(stay, icon->tag)) continue;
    if (isOnDragonRidge()) putAside[icon->tag] = node->visible();
    node->setVisible(!isOnDragonRidge() && putAside[icon->tag]);
  }
  // The map is emptied only after the loop has read it. On arrival, turn() is called directly
  // because takeTurns() refuses on the ridge.
  if (!isOnDragonRidge()) putAside.clear();
  else if (!showsFeatures) turn();
  outOfPlace = true;
}

bool isOutOfGuildsReach() {
  constexpr int marks[] = {1,  2,  3,  6,  11, 14, 15, 16, 18, 19, 20, 21, 23, 24,
                           25, 26, 27, 28, 29, 30, 31, 32, 33, 34, 35, 36, 38};
  return std::ranges::count(marks, Map_GetNowMapData().nSpecialMark) > 0;
}
// Covers the places out of the guild's reach and a few more, so a mark added to the list above
// counts here, too.
bool isBusyPlace() {
  constexpr int arena = 46, marks[] = {MapMark::springMine, arena, MapMark::demonHall, MapMark::bossRoom, MapMark::temple};
  return isOutOfGuildsReach() || std::ranges::count(marks, Map_GetNowMapData().nSpecialMark) > 0;
}
