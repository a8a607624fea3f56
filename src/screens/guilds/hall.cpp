// The guild's own page: who belongs to it, and the ways to all that it does together.
#include <algorithm>

#include "base/function_gate.h"
#include "base/levels.h"
#include "base/request_end.h"
#include "base/roles.h"
#include "base/screen.h"
#include "screens/guild_boss.h"
#include "screens/guilds.h"
#include "screens/kit/waiting.h"
#include "state/guild.h"
#include "state/guild_applicants.h"

namespace {

using namespace COLOR_RICH;

class MemberRow : public Row<GuildMember> {
 public:
  MemberRow() : Row("行会成员") {}
  void draw(const GuildMember& member) override {
    const std::string_view colour = member.online ? White : Gray;
    write("name", markup(20, colour, plainText(member.name)));
    write("rank", markup(20, member.btClanPower == guildPower::member ? colour : BGold,
                         getGuildPowerName(member.btClanPower)));
    write("level", markup(20, colour, ReincarnationInfo.getShowLv(member.dwLevel).text));
    write("power", markup(20, colour, returnNumerStr(static_cast<double>(member.nFighting))));
    write("contribution", markup(20, colour, returnNumerStr(static_cast<double>(member.contribution))));
    write("state", markup(20, member.online ? Green : Gray, member.online ? "在线" : "离线"));
  }
};

class guildHallPanel : public Page {
 public:
  guildHallPanel() : Page("行会大厅") {
    onTap("close", Sound::close, [this] { close(); });
    onTap("warehouse", Sound::open, [] { PushUI(UI_GuildRepository()); });
    onTap("diplomacy", Sound::open, [] { PushUI(UI_ClanDiplomacy()); });
    onTap("boss", Sound::open, [] { PushUI(UI_GuildBoss()); });
    onTap("applicants", Sound::open, [] { PushUI(UI_guildAppPanel()); });
    listen(guildApplicantsChanged, [this] { update(); });
    listen(guildChanged, [this] { update(); });
    update();
  }

  void update() override {
    const GuildDetail& guild = guildHall_getGuildDetail();
    // Somebody may have joined, or the hero has risen.
    if (const std::pair now(guild.btClanPower, guildApplicants->size()); std::exchange(asked, now) != now) {
      const auto ask = [this] {
        askForGuildMembers().whenEnded(whileOpen([this](bool answered) {
          if (answered && !std::exchange(areKnown, true)) update();
        }));
      };
      areKnown ? ask() : waiting.ask(ask);
    }
    const auto line = [](std::string_view caption, std::string_view value) {
      return markup(22, PaleGold, caption) + markup(22, White, value);
    };
    showIf(!guildApplicants->empty(), "applicants dot");
    write("guild", plainText(PlayerPool.getHero()->szClanName));
    write("about guild", line("等级：", std::to_string(guild.dwLevel)) + "\n" +
                             line("会长：", plainText(guild.szMasterName)) + "\n" +
                             line("资金：", returnNumerStr(static_cast<double>(guild.dwNowExp64))) + "\n" +
                             line("成员：", guildMembers->empty() ? "" : std::to_string(guildMembers->size())));
    write("own part", line("我的职位：", getGuildPowerName(guild.btClanPower)) + "\n" +
                          line("个人贡献：", std::to_string(guild.contribution)));
    std::vector<GuildMember> members = *guildMembers;
    std::ranges::stable_sort(members, std::greater(), [](const GuildMember& member) {
      return std::tuple(member.btClanPower, member.online, member.contribution);
    });
    if (!areKnown) return;
    waiting.end();
    list("members").renew<MemberRow>(std::move(members), {.gap = 4});
  }

 private:
  Waiting waiting{*this, "members"};
  bool areKnown = false;
  std::optional<std::pair<int, std::size_t>> asked;  // when the members were asked for: his rank, and how many wanted to join
};

Slot<guildHallPanel> page;

const FunctionOpener opener{8, [] { return UI_guildHallPanel(); }};

// Whoever has left his guild has no business on its pages any more, nor with what they have asked him.
constexpr const char* pages[] = {"guildHallPanel", "guildAppPanel", "GuildRepository", "ClanDiplomacy",
                                 "GuildBossPage"};
constexpr const char* questions[] = {"GuildRepositorySetNum", "GuildRepositorySure", "GuildBossTips", "equipMain",
                                     "CommonTipBox4"};
const Listening left = guildLeft.listen([] {
  const auto isOpen = [](const char* name) { return bool(*findScreen(name)); };
  if (std::ranges::none_of(pages, isOpen)) return;
  for (const char* question : questions) findScreen(question)->close();
  for (const char* page : pages) findScreen(page)->close();
});

}  // namespace

NodeRef UI_guildHallPanel() {
  if (PlayerPool.getHero()->ClanID) return page.open();
  PushMsg("您还没有加入行会");
  return {};
}
