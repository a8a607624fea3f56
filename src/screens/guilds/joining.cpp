// The page for a hero without a guild: a list of guilds to join, and the conditions to found one.
#include "state/guild_joining.h"

#include "base/request_end.h"
#include "base/screen.h"
#include "screens/guilds.h"
#include "screens/guilds/diplomacy_pages.h"
#include "screens/kit/new_name.h"
#include "screens/kit/part.h"
#include "state/diplomacy.h"
#include "state/guild.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;

class guildCreatePanel : public Page {
 public:
  // Registers the listeners first and fills the page once at the end; afterwards a change of the
  // hero alone redraws the price line and leaves the list as it is.
  guildCreatePanel() : Page("行会创建") {
    addPart(widget("guilds"), guilds);
    onTap("close", Sound::close, [this] { close(); });
    onTap("found", [this] { found(); });
    listen(diplomacyChanged, [this] { update(); });
    listen(guildsAskedChanged, [this] { update(); });
    listen(heroChanged, [this] { showPrice(); });
    // Taken into a guild or having founded one, the hero gets a ClanID other than 0, and the guild
    // hall replaces this page. With 0 the event concerns something else and the page stays.
    listen(guildChanged, [this] {
      if (!PlayerPool.getHero()->ClanID) return;
      close();
      PushUI(UI_guildHallPanel());
    });
    update();
  }
  void update() override {
    guilds.update();
    showPrice();
  }

 private:
  void showPrice() const {
    // Gold equal to the price is enough: the price turns red from one coin less.
    const bool enough = PlayerPool.getHero()->dwGold >= priceOfGuild();
    write("price", markup(22, PaleGold, "消耗金币：") + markup(22, enough ? Green : Red, priceOfGuild()));
  }
  void found() {
    const std::string name = widget<Edit>("name")->text();
    if (const std::string_view reason = whyRefused(name); !reason.empty()) return PushMsg(reason);
    // Grey until the request has ended, so that a second tap can't send it twice. The button comes
    // back whatever the result, because the bool is ignored.
    grey("found");
    foundGuild(name).whenEnded(whileOpen([this](bool) { grey("found", false); }));
  }

  GuildList guilds{GuildsFor::joining};
};

Slot<guildCreatePanel> page;

// Registered outside the page, so these messages appear even while it is closed.
const Listening decided = membershipDecided.listen([](MembershipDecision decision, const std::string& guild) {
  const std::string name = "【" + plainText(guild) + "】";
  switch (decision) {
    case MembershipDecision::takenIn: return PushMsg("您已加入行会" + name);
    case MembershipDecision::turnedDown: return PushMsg("行会" + name + "拒绝了您的申请");
    case MembershipDecision::expelled: return PushMsg("您已被请出行会" + name);
    case MembershipDecision::dissolved: return PushMsg("行会" + name + "已经解散");
  }
});

}  // namespace

NodeRef UI_guildCreatePanel() { return page.open(); }
