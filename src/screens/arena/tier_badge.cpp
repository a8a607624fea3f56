/*
 * Draws a badge from a row of the ladder's table, where each row is one star of a tier and the
 * rows of a tier share its number. draw() lays out the medal and the stars and ends with
 * lightStars(). rise() calls only lightStars() when the tier stays the same, and otherwise redraws
 * the whole badge between two fades. The functions at the end turn a row into text for other
 * pages.
 */
#include "screens/arena/tier_badge.h"

#include <array>

#include "base/effects.h"
#include "base/screen.h"
#include "screens/kit/word_art.h"
#include "state/contests.h"

namespace {

constexpr int mostStars = 5;
constexpr char pictures[] = "res/UIEditor/Ostrel/kuafu1V1/";

// The positions of the stars above the medal, for tiers with three, four and five stars.
constexpr std::array<Vec2, mostStars> places[] = {{{{104, 175}, {148, 186}, {192, 175}}},
                                                  {{{86, 150}, {122, 180}, {174, 180}, {210, 150}}},
                                                  {{{80, 136}, {104, 175}, {148, 186}, {192, 175}, {216, 136}}}};

int tierOf(int row) { return mydb_kuafujingji_tbl[row]["段位编号"]; }
// Taking the size as a row number needs rows that count from 1 without gaps.
int lastRow() { return static_cast<int>(mydb_kuafujingji_tbl.size()); }
bool isHighest(int row) { return tierOf(row) >= tierOf(lastRow()); }

}  // namespace

TierBadge::TierBadge() : Widgets("段位徽章") {}

void TierBadge::draw(int row) const {
  const TableRow tier = mydb_kuafujingji_tbl[row];
  picture("medal", pictures + tier["段位勋章ICON"] + ".png");
  writeDrawn(*this, "tier name", tier["段位"], {"kuafu1V1/" + tier["段位名称美术字"]});
  // A tier has as many stars as it has rows in the table, but at most five are drawn.
  const int stars = std::min(static_cast<int>(kuafujingji_table_index.all(tierOf(row)).size()), mostStars);
  showIf(isHighest(row), "highest");
  for (int star = 0; star < mostStars; ++star) {
    const bool there = !isHighest(row) && star < stars;
    showIf(there, nth("star", star));
    // Four stars use places[1]. Tiers with fewer than three use the first layout.
    if (there) widget(nth("star", star))->setPosition(places[std::max(stars - 3, 0)][star]);
  }
  lightStars(row);
}

void TierBadge::lightStars(int row) const {
  const int lit = mydb_kuafujingji_tbl[row]["星级"];
  for (int star = 0; star < mostStars; ++star)
    picture(nth("star", star), pictures + std::string(star < lit ? "star1.png" : "star2.png"));
  write("stars", "X" + std::to_string(lit));
}

void TierBadge::rise(int from, int to) {
  if (tierOf(from) == tierOf(to)) {
    lightStars(to);
    return flashStar(to);
  }
  constexpr float seconds = 0.5f;
  // The badge is redrawn while the medal is faded out, so the medal's picture doesn't jump.
  widget("medal")->run(sequence({fadeOut(seconds), call([this, to] {
                                   draw(to);
                                   flashStar(to);
                                 }),
                                 fadeIn(seconds)}));
}

void TierBadge::flashStar(int row) const {
  if (isHighest(row)) return;
  // Stars count from 1 and their widgets from 0, so the third star is widget 2.
  const NodeRef star = widget(nth("star", static_cast<int>(mydb_kuafujingji_tbl[row]["星级"]) - 1));
  const Held<Node> flash = load_Ani2D("Effect_Action/45081", 0, true);
  flash->setPosition(star->centre());
  star->add(flash);
}

std::string tierName(int row) {
  const TableRow tier = mydb_kuafujingji_tbl[row];
  return std::string(tier["段位"]) + "-" + tier["星级"] + "星";
}

std::string pointsProgress(int row, int points) {
  // The goal is the points of the next row. The last row has none, and the text ends in "已满".
  const TableRow next = mydb_kuafujingji_tbl[row + 1];
  return std::to_string(points) + "/" + (next ? std::string(next["积分"]) : "已满");
}
