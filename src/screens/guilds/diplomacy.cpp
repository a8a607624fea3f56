/*
 * Gathers three tabs under one page: a list of guilds to mark as enemies, the enemies to declare
 * war on, and a report on the war. The page passes each update on to its tabs, after a change of
 * the data and once a second.
 */
#include "state/diplomacy.h"

#include <algorithm>

#include "base/red_dots.h"
#include "base/screen.h"
#include "screens/guilds.h"
#include "screens/guilds/diplomacy_pages.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink brightGold{22, BGold}, paleGold{22, PaleGold}, red{22, Red};

class ClanDiplomacy : public Page {
 public:
  // Callers count the pages from 1 and the tabs count from 0, so presentWar, which is 3, selects
  // tab 2.
  explicit ClanDiplomacy(int first)
      : Page("行会外交"),
        parts(*this, "tabs", "page",
              {{"行会列表", [] { return std::make_unique<GuildList>(GuildsFor::enmity); }},
               {"宣  战", [] { return std::make_unique<GuildList>(GuildsFor::war); }},
               {"战事热点", [] { return std::make_unique<WarReport>(); }}},
              first - 1) {
    onTap("close", [this] { close(); });
    write("rules", paleGold("可对") + red("敌对行会") + paleGold("进行") + red("宣战") + paleGold("，宣战期间击杀敌对行会成员") +
                       brightGold("不会增加角色PK值"));
    listen(diplomacyChanged, [this] { update(); });
    every(1, [this] { update(); });  // wars and truces end
    update();
  }

  void update() override {
    // Writes nothing until the number is known, so a missing value isn't shown as 0.
    if (const std::optional<int> left = ClanDiplomacyInfo->warsLeft)
      write("wars left", markup(24, White, "今日剩余宣战次数：") + markup(24, Green, *left));
    parts.update();
  }

 private:
  TabParts parts;
};

Slot<ClanDiplomacy> page{[] { return UI_ClanDiplomacy(); }};

const RedDot war{"UI_ClanDiplomacy", [] { return ClanDiplomacyInfo->isAtWar(); }};

}  // namespace

// Keeps the page within 1 to 3: 0 opens the first page and 7 the third.
NodeRef UI_ClanDiplomacy(int first) { return page.open(std::clamp<int>(first, allGuilds, presentWar)); }
