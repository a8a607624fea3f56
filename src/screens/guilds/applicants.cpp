/*
 * Lists the heroes who have applied to the guild and lets the player accept or refuse them singly,
 * or accept them all. The buttons only send answers; the rows, the dot and the number on the HUD
 * shortcut follow from guildApplicants and its change event.
 */
#include "state/guild_applicants.h"

#include "base/levels.h"
#include "base/red_dots.h"
#include "base/screen.h"
#include "screens/guilds.h"
#include "screens/hud.h"
#include "screens/kit/head.h"
#include "screens/kit/occupant.h"

namespace {

class ApplicantRow : public Row<GuildApplicant> {
 public:
  ApplicantRow() : Row("入会申请1") {
    onTap("accept", [this] { answerGuildApplicant(entry().onlyid, true); });
    onTap("refuse", [this] { answerGuildApplicant(entry().onlyid, false); });
  }
  void draw(const GuildApplicant& applicant) override {
    occupant.is(applicant.name, root());
    showHead(widget("head"), applicant.job, 1);
    write("name", plainText(applicant.name));
    write("level", ReincarnationInfo.getShowLv(applicant.dwLevel).text + "级");
    write("power", "战斗力 " + returnNumerStr(static_cast<double>(applicant.nFighting)));
  }

 private:
  Occupant occupant;
};

class guildAppPanel : public Page {
 public:
  guildAppPanel() : Page("入会申请") {
    onTap("close", Sound::close, [this] { close(); });
    onTap("accept all", [] {
      // Loops over a copy, because answering may change guildApplicants, and that would invalidate
      // the iterators of a loop over the list itself.
      for (const GuildApplicant& applicant : std::vector(*guildApplicants)) answerGuildApplicant(applicant.onlyid, true);
    });
    listen(guildApplicantsChanged, [this] { update(); });
    update();
  }
  void update() override {
    list("applicants").renew<ApplicantRow>(*guildApplicants, {.gap = 8});
    showIf(guildApplicants->empty(), "nobody");
    grey("accept all", guildApplicants->empty());
    for (const GuildApplicant& applicant : *guildApplicants) crowd.has(applicant.onlyid, *widget("accept all"));
  }

 private:
  Crowd crowd;
};

Slot<guildAppPanel> page;

const RedDot dot{"g_getGuildRedHotState", [] { return !guildApplicants->empty(); }};

// Lives outside the panel, so the shortcut's number stays right while the panel is closed. An
// empty list passes 0.
const Listening changed = guildApplicantsChanged.listen(
    [] { g_UpdateShortcutNum(Shortcut::guildApplicants, static_cast<int>(guildApplicants->size())); });

}  // namespace

NodeRef UI_guildAppPanel() { return page.open(); }
