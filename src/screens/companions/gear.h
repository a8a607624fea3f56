// The gear of the hero's mount or fight soul: six slots around it, and a panel with the suit of which most pieces are worn. That
// panel slides in over the attributes.
#pragma once
#include "base/widgets.h"
#include "screens/kit/growth_page.h"
#include "state/companions.h"

// Levels are called "赤兔 5阶1星". Returns what the next one is called beside the present one: its new name, or else its stage and
// star.
std::string nextAfter(const std::string& now, const std::string& next);

// The page of a feature that wears gear. Its layout has the tags that these pages share.
class GearedPage : public GrowthPage {
 protected:
  struct Form {
    const char* layout;
    LocationType gear;
    std::string_view suit, pill;  // the names of a suit and of the pills
    GrowthPanel::Words words;
  };
  GearedPage(const Growing&, const Form&, std::function<void()> raise);

  void drawArt() override;
  GrowthStep step() const override;
  virtual std::string nameOf(int level) const = 0;                                    // with stage and star
  virtual void writeName(Tag label) const { write(label, nameOf(feature.level())); }  // may show a picture instead

 private:
  void drawSlots();
  void drawSuit();
  void slideSuit(bool in);
  void wearOrSeek(int position);

  const LocationType gear;
  const std::string_view suitName, pillName;
  Widgets slots{"随从装备"}, suit{"随从套装"};
  bool suitShown = false;
};
