/*
 * Draws the lists of guilds for three purposes: marking enemies, declaring war and asking to join.
 * GuildList requests the data, sorts it into pages and hands each to a GuildPage, which fills a
 * fixed set of GuildCells. The list of enemies is requested whole, while the other lists are
 * requested page by page as the player turns them. A tap on a cell sends an application, or checks
 * the hero's rank and asks a question before it changes a relation.
 */
#include <algorithm>
#include <array>

#include "base/screen.h"
#include "base/server_clock.h"
#include "engine/pages.h"
#include "screens/dialogs.h"
#include "screens/guilds/diplomacy_pages.h"
#include "screens/kit/button_words.h"
#include "screens/kit/occupant.h"
#include "state/diplomacy.h"
#include "state/guild.h"
#include "state/guild_joining.h"
#include "state/per_sign_in.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{22, White}, blue{22, Blue}, gray{22, Gray}, green{22, Green}, paleGold{22, PaleGold},
    paleGold24{24, PaleGold}, red{22, Red};
using Guilds = std::vector<ClanDiplomacyEntry>;

constexpr int levelForWar = 2;

struct Relation {
  std::string_view name, colour;
};
// Indexed by the value of GuildRelation, so the rows must stay in the order of that enum, and a
// new relation needs a row at its own value.
constexpr Relation relations[] = {{"中立", PaleGold}, {"敌对", Orange}, {"交战中", Red}};

// One flag for each question, so skipping the question about pardons doesn't skip the one about
// war.
PerSignIn<bool> markAtOnce, pardonAtOnce, declareAtOnce;

// Returns whether the hero may decide about other guilds. If not, the player is told.
bool checkRank() {
  const bool leads = guildHall_getGuildDetail().btClanPower == guildPower::leader;
  if (!leads) PushMsg("您不是会长，没有权限这么做");
  return leads;
}
// The hero may have lost his rank while the question was open.
void change(int guild, GuildRelation relation) {
  if (checkRank()) send_msg_6_94(guild, relation);
}

// The button works as a switch: a hostile guild becomes neutral, and another one hostile. The id
// and the direction are copied into the callback, so it doesn't depend on the list entry, which
// may be replaced while the question is open.
void mark(const ClanDiplomacyEntry& guild) {
  const bool hostile = guild.nStatus == GuildRelation::AGAINST;
  const std::string name = blue(plainText(guild.sClanName));
  askUnless(
      hostile ? pardonAtOnce : markAtOnce,
      hostile ? white("是否解除对") + name + white("的敌对状态？") : white("是否将") + name + white("设为") + red("敌对行会"),
      [id = guild.nClanID, hostile] { change(id, hostile ? GuildRelation::NORMAL : GuildRelation::AGAINST); });
}

// Checks the level of the hero's own guild, not that of the target. The caller has already checked
// his rank, and change() checks it again when the question is answered.
void declareWar(const ClanDiplomacyEntry& guild) {
  if (guildHall_getGuildDetail().dwLevel < levelForWar)
    return PushMsg("行会等级达到" + std::to_string(levelForWar) + "级才可对其他行会进行宣战");
  askUnless(
      declareAtOnce,
      white("是否对") + blue(plainText(guild.sClanName)) + white("宣战？战争状态持续期间，击杀该行会成员将不再增加角色PK值"),
      [id = guild.nClanID] { change(id, GuildRelation::FIGHT); });
}

class GuildCell : public Row<ClanDiplomacyEntry> {
 public:
  explicit GuildCell(GuildsFor purpose) : Row("行会外交2"), purpose(purpose) {
    onTap("act", [this] {
      // Joining leaves before the check of rank, since a hero who looks for a guild leads none.
      // The second argument tells whether he has already applied.
      if (this->purpose == GuildsFor::joining) return applyToGuild(entry().nClanID, isAsked(entry()));
      if (!checkRank()) return;
      if (this->purpose == GuildsFor::war) declareWar(entry());
      else mark(entry());
    });
  }

  void draw(const ClanDiplomacyEntry& guild) override {
    occupant.is(guild.sClanName, root());
    write("name", paleGold(plainText(guild.sClanName)));
    write("level", paleGold(guild.nLev));
    write("members", paleGold(std::to_string(guild.nMember) + "/" + std::to_string(guild.nTotalMember)));
    if (purpose == GuildsFor::joining) offerToJoin(guild);
    else showRelation(guild);
  }

 private:
  static bool isAsked(const ClanDiplomacyEntry& guild) { return std::ranges::count(*guildsAsked, guild.nClanID) > 0; }
  // A guild counts as full only for a hero who hasn't applied. At 50 of 50 members he finds no
  // button, but if his application is pending he keeps it to withdraw.
  void offerToJoin(const ClanDiplomacyEntry& guild) {
    const bool asked = isAsked(guild), full = !asked && guild.nMember >= guild.nTotalMember;
    write("relation", asked ? green("申请中") : full ? gray("已满") : paleGold("可申请"));
    writeOnButton(*this, "act", "act text", paleGold24(asked ? "取消申请" : "申请"));
    showIf(!full, "act");
    // Clears the text that the row layout provides for wars, which has no use here.
    write("countdown", "");
  }

  void showRelation(const ClanDiplomacyEntry& guild) {
    const bool foes = purpose == GuildsFor::war;
    const Relation& relation = relations[static_cast<int>(guild.nStatus)];
    write("relation", markup(22, relation.colour, relation.name));
    writeOnButton(*this, "act", "act text",
                  paleGold24(foes                                      ? "宣战"
                             : guild.nStatus == GuildRelation::AGAINST ? "解除敌对"
                                                                       : "设为敌对"));

    const bool fights = guild.nStatus == GuildRelation::FIGHT;
    // Counts down to the end of a running war, or else to the time when the next may be declared.
    // With the clock at 1000 and dwNextWarTime at 1600, the war list hides the button and shows a
    // countdown from 600. The enmity list ignores that wait and hides the button only for a
    // running war or the hero's own guild.
    const double left = static_cast<double>(fights ? guild.dwTime : guild.dwNextWarTime) - server.clock();
    const bool pardoned = foes && guild.nStatus == GuildRelation::NORMAL;  // no longer an enemy since the list has arrived
    const bool waits = fights || (foes && !pardoned && left > 0);
    const bool own = guild.nClanID == PlayerPool.getHero()->ClanID;  // the list of all guilds may contain the hero's own
    showIf(!waits && !pardoned && !own, "act");
    showIf(waits, "countdown");
    write("countdown", paleGold(formatTime(std::max(left, 0.)) + (fights ? "后\n结束宣战状态" : "后\n可进行宣战")));
  }

  const GuildsFor purpose;
  Occupant occupant;
};

// Builds its cells once, in the constructor, and reuses them for whatever guilds the page has to
// show.
class GuildPage : public Row<Guilds> {
 public:
  explicit GuildPage(GuildsFor purpose) : Row("行会外交页") {
    for (std::unique_ptr<GuildCell>& cell : cells) {
      cell = std::make_unique<GuildCell>(purpose);
      cell->root().isRow = true;
      widget("column")->add(Held<Node>(&cell->root()));
    }
  }
  void draw(const Guilds& guilds) override {
    // Cells beyond the end of the list are hidden, not removed: with 2 guilds on the last page,
    // the other 4 cells disappear until they are needed.
    for (int i = 0; i < Diplomacy::guildsOnPage; ++i) {
      const bool there = i < std::ssize(guilds);
      cells[i]->root().setVisible(there);
      if (there) cells[i]->showEntry(i, guilds[i]);
    }
  }

 private:
  std::array<std::unique_ptr<GuildCell>, Diplomacy::guildsOnPage> cells;
};

}  // namespace

GuildList::GuildList(GuildsFor purpose) : TabPart("行会外交1"), purpose(purpose) {
  const bool foes = purpose == GuildsFor::war;
  write("relation caption", purpose == GuildsFor::joining ? "状态" : "关系");
  // Turning a page requests more guilds, except in the list of enemies, which comes in one piece.
  if (!foes) widget<Pages>("guilds")->onTurn(askAround);
  // The plus sign turns the lambda into a function pointer, so both branches of the conditional
  // have the same type.
  waiting.ask(foes ? send_msg_6_102 : +[] { askAround(0); });
}

// Also asks for the pages before and after this one, so that they are ready when the player turns to them.
void GuildList::askAround(int page) {
  // Page 0 has none before it, so it asks for 0 and 1; page 4 asks for 3, 4 and 5.
  for (int asked = std::max(page - 1, 0); asked <= page + 1; ++asked) send_msg_6_98(asked);
}

void GuildList::update() {
  const bool foes = purpose == GuildsFor::war;
  if (foes ? ClanDiplomacyInfo->areFoesKnown : !ClanDiplomacyInfo->pages.empty()) waiting.end();
  constexpr int perPage = Diplomacy::guildsOnPage;
  const int total = foes ? static_cast<int>(ClanDiplomacyInfo->info.size()) : ClanDiplomacyInfo->total;
  // Rounds up, so 14 guilds at 6 per page make (14 + 5) / 6 = 3 pages. A page that hasn't arrived
  // stays empty but keeps its place, and one beyond the present total is skipped.
  std::vector<Guilds> pages((total + perPage - 1) / perPage);
  if (foes)
    for (int i = 0; i < total; ++i) pages[i / perPage].push_back(ClanDiplomacyInfo->info[i]);
  else
    for (const auto& [page, guilds] : ClanDiplomacyInfo->pages)
      if (page >= 0 && page < std::ssize(pages)) pages[page] = guilds;
  // No guilds means "none" only once the data have arrived; until then the list is still waiting.
  showIf(pages.empty() && !waiting, "none");
  write("none", foes ? "暂无敌对行会" : "暂无行会");
  list("guilds").renew<GuildPage>(std::move(pages), {}, purpose);
}
