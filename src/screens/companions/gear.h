// What the hero's mount or fight soul wears: six slots around it, and the suit that he wears most of, in a panel
// that slides in where its attributes stand.
#pragma once
#include "base/widgets.h"
#include "screens/kit/growth_page.h"
#include "state/companions.h"

// A feature that wears gear; its layout has the tags of the slots and of all else that these pages share.
class GearedPage : public GrowthPage {
 protected:
  struct Form {
    const char* layout;
    LocationType gear;
    std::string_view suit, pill;  // what they are called
    GrowthPanel::Words words;
  };
  GearedPage(const Growing&, const Form&, std::function<void()> raise);

  void drawArt() override;
  GrowthStep step() const override;
  virtual std::string nameOf(int level) const = 0;  // its stage and star too
  virtual void writeName(Tag label) const { write(label, nameOf(feature.level())); }  // or show it as it is drawn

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
