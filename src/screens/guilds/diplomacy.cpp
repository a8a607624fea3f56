#include "state/diplomacy.h"

#include <algorithm>

#include "base/red_dots.h"
#include "base/screen.h"
#include "screens/guilds.h"
#include "screens/guilds/diplomacy_pages.h"
#include "state/guild.h"

namespace {

using namespace COLOR_RICH;

class ClanDiplomacy : public Page {
 public:
  explicit ClanDiplomacy(int first)
      : Page("行会外交"),
        parts(*this, "tabs", "page",
              {{"行会列表", [] { return std::make_unique<GuildList>(GuildsFor::enmity); }},
               {"宣  战", [] { return std::make_unique<GuildList>(GuildsFor::war); }},
               {"战事热点", [] { return std::make_unique<WarReport>(); }}},
              first - 1) {
    onTap("close", [this] { close(); });
    write("rules", markup(22, PaleGold, "可对") + markup(22, Red, "敌对行会") + markup(22, PaleGold, "进行") +
                       markup(22, Red, "宣战") + markup(22, PaleGold, "，宣战期间击杀敌对行会成员") +
                       markup(22, BGold, "不会增加角色PK值"));
    listen(diplomacyChanged, [this] { update(); });
    every(1, [this] { update(); });  // wars and truces run out
    update();
  }

  void update() override {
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

NodeRef UI_ClanDiplomacy(int first) { return page.open(std::clamp<int>(first, allGuilds, presentWar)); }
