/*
 * Ties the end of a fight to what follows it: a button or countdown closes the panel first and
 * then runs its action. Whatever carries an action also makes the panel close on a change of map.
 * Gains are drawn by the shared row code, and their names are then shortened here.
 */
#include "screens/kit/result_panel.h"

#include "base/request_end.h"
#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/countdown.h"
#include "screens/kit/item_icon.h"
#include "state/death.h"
#include "state/dungeons.h"
#include "state/items.h"
#include "world/world.h"

ResultPanel::ResultPanel(std::string_view layout) : Page(layout) {
  CloseUI_CommonTipBox();  // closes an open question, such as whether to leave
  // The window in which a dead hero chooses how to revive hides all others. This panel stays visible above it, whichever opened
  // first.
  listen(heroDied, [this](const DeathRecord&, int) {
    root().setVisible(true);
    root().setZ(1);
    root().setZ(0);
  });
}

void ResultPanel::belongHere() {
  // Several buttons and a countdown may call this, but the exchange lets just the first call add a
  // listener.
  if (!std::exchange(belongs, true)) listen(mapChanged, [this] { close(); });
}

void ResultPanel::leadOn(Tag button, std::function<void()> act, Sound sound) {
  // A button without an action doesn't bind the panel to the map by itself.
  if (act) belongHere();
  onTap(button, sound, [this, act = std::move(act)] {
    close();
    if (act) act();
  });
}

void ResultPanel::leadOnIn(Tag text, int seconds, const std::string& words, std::function<void()> act) {
  belongHere();
  untilEnd = countDown(
      seconds,
      [this, text, words](int left) { write(text, markup(22, COLOR_RICH::Red, left) + markup(22, COLOR_RICH::White, words)); },
      [this, act = std::move(act)] {
        close();
        act();
      });
}

std::function<void()> ResultPanel::orLeave(std::function<void()> goOn) {
  return [goOn = std::move(goOn)] {
    // `mapToldAt` is noted when the request goes out. If it has changed by the time a refusal
    // comes, the hero is no longer made to leave.
    sentBy(goOn).whenEnded([here = mapToldAt](RequestEnd end) {
      if (end.refused && here == mapToldAt) send_msg_7_35();
    });
  };
}

void ResultPanel::showGains(const RewardSlots& row, const std::vector<Reward>& gains, Icons icons) const {
  constexpr int longestName = 6;
  // Has to come before the loop, which replaces the full names written here with shortened ones.
  g_InitItemCell(*this, row, gains);
  for (std::size_t i = 0; i < row.slots.size() && i < gains.size(); ++i) {
    const int item = gains[i].itemId;
    iconIn(widget(row.slots[i])).setTouchable(icons == tellWhatTheyAre);
    if (i < row.names.size())
      write(row.names[i], markup(row.nameSize, itemColour(item), g_LimitStrLength(itemName(item), longestName)), Align::centre);
  }
}
