// Parts of pages on which something grows: a panel that shows what it gives now and at its next level, the costs of the step, and
// the button for it.
//   GrowthPanel growth{*this, "growth", {.act = "进阶"}, [] { SendMsg_3_40(position); }};
//   growth.draw({.now = "精炼 +1", .next = "精炼 +2", .gives = now, .then = next, .costs = {{stone, 4}}});
#pragma once
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "base/colours.h"
#include "base/widgets.h"
#include "state/attributes.h"
#include "state/resources.h"

struct GrowthTexts {
  bool ranges = false;          // shows attack and defence as ranges, from half the value to the whole
  bool exact = false;           // percentages with two decimal places
  float gap = 4;                // between rows
  std::vector<int> types = {};  // the attributes to show, in this order; none: all that the feature gives
};
// Shows a row for each attribute with its name and value, and, if there is a next level, an arrow and the next value.
void showGrowth(ListView rows, const Attributes& now, const std::optional<Attributes>& next, GrowthTexts = {});

// An icon of a thing that is needed, and a text "held/needed", which is red if there isn't enough. A tap on the icon shows where
// to get more.
struct CostLine {
  Tag icon, text;
};
// Writes a cost and returns whether the player has enough, which is then written in the colour `enough`.
bool showCost(const Widgets&, CostLine, Cost, std::string_view enough = COLOR_RICH::White);
// Shows how much of an item the hero has. The layout needs a "held icon", a text "held" and a button "more"; a tap shows where to
// get more.
void showHeld(const Widgets&, int itemId);
void openGainOf(int itemId);                                  // shows where to get more of an item
std::string linkToGains(int itemId, std::string_view words);  // markup of a link to that page
// Shows where to get more of the first item that is missing, and returns that item; 0: none is missing.
int openGainOfShort(const std::vector<Cost>&);

struct GrowthStep {
  std::string now, next;  // the names of the two levels; `next` is empty at the highest level
  Attributes gives;
  std::optional<Attributes> then;           // at the next level; empty at the highest
  std::optional<std::int64_t> power, gain;  // fight power now and what the step adds, if they don't follow from the attributes
  std::vector<Cost> costs;                  // up to three
  std::vector<Cost> stock;                  // what the hero has of these is also shown while the step doesn't cost them
  std::string hint, act;                    // replace the panel's usual words
  std::string tells;                        // a text that replaces the attributes
  bool allowed = true;                      // false: the step isn't possible for another reason than its costs
  std::string refusal;                      // what a tap then says; empty: the hint
  bool offered = true;                      // false: neither a price nor a button is shown
  bool sweeps = false;                      // light sweeps over the button while the step can be taken
  bool dot = false;                         // a red dot on the button
  bool ranges = false, exact = false;       // see GrowthTexts
};

class GrowthPanel : public Widgets {
 public:
  struct Words {
    std::string act, full = "已满级", hint;
    const char* costTitle = "";                   // stands above the costs
    int (*lacks)(int item) = nullptr;             // returns the system message for a missing item, 0 for none
    const char* anyShort = "";                    // a message for any missing item, used without `lacks`
    const char* goldShort = anyShort;             // the message for missing gold
    int unchecked = 0;                            // an item that only the server checks
    std::string_view enough = COLOR_RICH::White;  // the colour of a price that the player can pay
  };
  // Builds the panel in a widget of the page. While something is missing, the button is grey, and a tap shows where to get it.
  GrowthPanel(const Widgets& page, Tag place, Words, std::function<void()> act);
  void draw(GrowthStep);

 private:
  void tapped() const;
  const float usualHeight, rowHeight;  // of the list of attributes, and of one row
  void showGains(const GrowthStep&);
  Words words;
  std::function<void()> act;
  std::vector<Cost> costs;
  bool allowed = true;
  std::string refusal;
};

// Fades a node in and out for ever, for a preview of the next level.
void fadeInAndOut(NodeRef);
// Lets a node float up and down for ever. `seconds` is the time for one direction.
void riseAndFall(NodeRef, float height, float seconds);

// Plays an effect, usually flying stars, on something that has just grown.
void celebrateGrowth(NodeRef grown, int clip = 45022);
