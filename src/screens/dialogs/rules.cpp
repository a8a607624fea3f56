/*
 * Shows a text of rules in a list, with a picture as title, in a single dialog held by a Slot.
 */
#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/festivals.h"

namespace {

class ActivityPumpkin_Explain : public Page {
 public:
  ActivityPumpkin_Explain(const std::string& rules, std::string_view titleImagePath) : Page("南瓜大作战3") {
    if (!titleImagePath.empty()) picture("heading", titleImagePath);
    list("rules").write(rules);
    onTap("close", [this] { close(); });
  }
};

Slot<ActivityPumpkin_Explain> popUp{[] { return UI_ActivityPumpkin_Explain(); }};

}  // namespace

NodeRef UI_ActivityPumpkin_Explain(std::optional<std::string> markup, std::string_view titleImagePath) {
  // Only a missing `markup` selects the pumpkin rules; an empty string is shown as it is.
  return popUp.open(markup ? *markup : pumpkinRules(), titleImagePath);
}
void CloseUI_ActivityPumpkin_Explain() { popUp.close(); }
