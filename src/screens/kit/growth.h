// What pages have in common that make something grow: a panel that tells what it gives now and at its next
// level, what the step costs, and takes it.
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
  bool ranges = false;  // attack and defence as what a blow is drawn from, which begins at half the value
  bool exact = false;   // percentages to their hundredth
  float gap = 4;        // between rows
  std::vector<int> types = {};  // these and in this order, in place of those that there are
};
// One row for each attribute: its name, its value, and, while there is a next level, an arrow and what it
// will be.
void showGrowth(ListView rows, const Attributes& now, const std::optional<Attributes>& next,
                GrowthTexts = {});

// An icon and a text that says how much is held of how much is needed, red when it is short. A tap on the
// icon tells where to get more.
struct CostLine {
  Tag icon, text;
};
// Whether the player has enough; it is written in this colour then.
bool showCost(const Widgets&, CostLine, Cost, std::string_view enough = COLOR_RICH::White);
void openGainOf(int itemId);                    // the ways to more of it
std::string linkToGains(int itemId, std::string_view words);  // markup that leads there
int openGainOfShort(const std::vector<Cost>&);  // of the first that is short; 0: none is

struct GrowthStep {
  std::string now, next;  // what the two levels are called; a name alone at the top
  Attributes gives;
  std::optional<Attributes> then;           // at the next level; nothing at the top
  std::optional<std::int64_t> power, gain;  // where they don't follow from the attributes
  std::vector<Cost> costs;                  // up to three
  std::string hint, act;                    // in place of the panel's own words
  std::string tells;                        // in place of the attributes
  bool allowed = true;                      // false: something else than the costs stands in the way, and a tap says
  std::string refusal;                      // this, or else the hint
  bool offered = true;                      // else it has neither a price nor a button
  bool ranges = false;                      // see GrowthTexts
};

class GrowthPanel : public Widgets {
 public:
  struct Words {
    std::string act, full = "已满级", hint;
    int (*lacks)(int item) = nullptr;  // the system message that floats when this is short (0: none),
    const char* anyShort = "";         // or what floats whatever is,
    const char* goldShort = anyShort;  // gold apart
    int unchecked = 0;                 // whether he has enough of this, the server judges
    std::string_view enough = COLOR_RICH::White;  // the colour of a price that he can pay
  };
  // Fills the widget of a page. While something is short the button is grey, and leads to more of it.
  GrowthPanel(const Widgets& page, Tag place, Words, std::function<void()> act);
  void draw(GrowthStep);

 private:
  void tapped() const;
  const float usualHeight, rowHeight;  // of what it gives, and of an attribute
  void showGains(const GrowthStep&);
  Words words;
  std::function<void()> act;
  std::vector<Cost> costs;
  bool allowed = true;
  std::string refusal;
};

// What the next level will bring comes and goes.
void fadeInAndOut(NodeRef);
// What floats: from where it stands up and down again, for ever.
void riseAndFall(NodeRef, float height, float seconds);  // for the way up

// Stars fly around what has just grown.
void celebrateGrowth(NodeRef grown, int clip = 45022);  // of the effects
