#include "state/guild_applicants.h"

#include "base/red_dots.h"
#include "base/screen.h"
#include "screens/guilds.h"
#include "screens/hud.h"
#include "screens/kit/head.h"

namespace {

constexpr int rows = 2, nobody = 3, acceptAll = 4;

class ApplicantRow : public Row<GuildApplicant> {
 public:
  ApplicantRow() : Row("入会申请1") {
    onTap(5, [this] { answerGuildApplicant(entry().onlyid, true); });
    onTap(6, [this] { answerGuildApplicant(entry().onlyid, false); });
  }
  void draw(const GuildApplicant& applicant) override {
    showHead(widget(1), applicant.job, 1);
    write(2, plainText(applicant.name));
    write(3, std::to_string(applicant.dwLevel) + "级");
    write(4, "战斗力 " + returnNumerStr(static_cast<double>(applicant.nFighting)));
  }
};

class guildAppPanel : public Page {
 public:
  guildAppPanel() : Page("入会申请") {
    onTap(1, Sound::close, [this] { close(); });
    onTap(acceptAll, [] {
      for (const GuildApplicant& applicant : std::vector(*guildApplicants)) answerGuildApplicant(applicant.onlyid, true);
    });
    listen(guildApplicantsChanged, [this] { update(); });
    update();
  }
  void update() override {
    list(rows).renew<ApplicantRow>(*guildApplicants, {.gap = 8});
    showIf(guildApplicants->empty(), nobody);
    grey(acceptAll, guildApplicants->empty());
  }
};

Slot<guildAppPanel> page;

const RedDot dot{"g_getGuildRedHotState", [] { return !guildApplicants->empty(); }};

const Listening changed = guildApplicantsChanged.listen([] {
  constexpr int icon = 9563;
  g_UpdateShortcutNum(icon, static_cast<int>(guildApplicants->size()));
});

}  // namespace

NodeRef UI_guildAppPanel() { return page.open(); }
