// Donates the hero's gold to his guild.
#include <algorithm>

#include "base/screen.h"
#include "screens/guilds.h"
#include "screens/kit/asker.h"
#include "screens/kit/count_chooser.h"
#include "state/guild.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink green{22, Green}, paleGold{22, PaleGold}, red{22, Red};

// The same slider settings as in the warehouse's dialog for choosing a number.
constexpr CountForm slider{.nearest = true, .cutFill = true};
constexpr std::int64_t mostPortions = 999;

class GuildDonation : public Page {
 public:
  GuildDonation() : Page("行会捐献") {
    for (const Tag button : {Tag("close"), Tag("no")}) onTap(button, Sound::close, [this] { close(); });
    // The dialog closes only after an answer to the request. Without one it stays open with the
    // chosen number, and whileOpen guards against an answer that arrives after the page has
    // closed.
    onTap("yes", [this] {
      sentBy([this] { donateToGuild(gold()); }).whenEnded(whileOpen([this](bool answered) {
        if (answered) close();
      }));
    });
    // Keeps the chosen number when the gold changes, but tries at least 1, so a hero who had too
    // little gold gets one portion selected once he can afford it.
    listen(heroChanged, [this] { offer(std::max(count.count(), 1)); });
    offer(1);
  }
  void update() override {
    write("held", paleGold("拥有金币：") + markup(22, White, PlayerPool.getHero()->dwGold));
    write("gives", paleGold("捐献金币：") + markup(22, count.count() ? Green : Red, gold()));
    write("brings", count.count() ? paleGold("增加个人贡献：") + green(count.count() * contributionPerDonation)
                                  : red("每次至少捐献" + std::to_string(goldPerDonation) + "金币"));
    grey("yes", !count.count());
  }

 private:
  // Widens the count before multiplying, so the product is computed in 64 bits.
  std::int64_t gold() const { return std::int64_t{count.count()} * goldPerDonation; }
  // Limits the choice to what the gold pays for and to 999 portions. With gold for 3 portions, a
  // choice of 5 becomes 3; with gold for none, the count is 0 and "yes" turns grey.
  void offer(int chosen) {
    const int most = static_cast<int>(std::clamp<std::int64_t>(PlayerPool.getHero()->dwGold / goldPerDonation, 0, mostPortions));
    count.offer(most, std::min(chosen, most));
    update();
  }

  Asker asker{*this};
  CountChooser count{*this, slider, [this](int) { update(); }};
};

Slot<GuildDonation> dialog;

}  // namespace

NodeRef UI_GuildDonation() { return dialog.open(); }
