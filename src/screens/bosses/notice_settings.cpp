/*
 * Lets the player mute the notices that a boss has come, boss by boss, and writes those that
 * aren't muted to the chat. Each tab has one mask, in the order of `tabs`, and a boss's place in
 * listed is its bit there. The settings page changes its own copy of the masks and stores it on
 * saving, while the notices read the stored ones. Changing the order of `tabs` or of listed would
 * therefore shift what players have muted.
 */
#include <algorithm>

#include "base/levels.h"
#include "base/screen.h"
#include "screens/bosses.h"
#include "screens/kit/monster_model.h"
#include "state/bosses.h"
#include "state/chat.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{20, White}, green{20, Green}, purple{20, Purple}, yellow{20, Yellow};

struct Tab {
  int kind;
  const char* name;
};
constexpr Tab tabs[] = {{fieldBoss, "野外"},    {darkBoss, "暗系"},         {ancientBoss, "远古"},
                        {illusionBoss, "幻境"}, {darkHallBoss, "未知暗殿"}, {timeSpaceBoss, "时空秘境"}};
constexpr char storedAs[] = "BossNotice";
constexpr int bits = 32;  // in the mask of a tab; further bosses can't be muted

// Returns the bosses of a tab. Their order is also that of their bits in its mask.
std::vector<int> listed(int kind) {
  std::vector<int> found;
  for (const TableRow row : mydb_boss_tbl)
    if (row["BOSS类型|btBossType"] == kind && (kind != darkHallBoss || row["开服天数"] == -1)) found.push_back(row.key());
  // Stable, so bosses of equal level keep the order of the table, and each one keeps its bit from
  // one call to the next.
  std::ranges::stable_sort(found, {}, [](int boss) { return int(mydb_boss_tbl[boss]["BOSS等级|BossLevel"]); });
  return found;
}

constexpr std::int64_t untouched = -1;
using Masks = std::array<std::int64_t, std::size(tabs)>;
Masks readMasks() {
  Masks masks;
  const std::string stored = Load_Local_Data(0, storedAs);
  const Pieces pieces = Split(stored, "_");
  // An empty piece means that nothing is stored for the tab.
  for (std::size_t page = 0; page < masks.size(); ++page) masks[page] = pieces[page].empty() ? untouched : pieces[page].integer();
  return masks;
}
// A mask of 5, binary 101, mutes places 0 and 2. The bound also keeps the shift below the width of
// the type.
bool isMuted(std::int64_t mask, int place) { return mask != untouched && place < bits && mask >> place & 1; }

class BOSSNoticeConfig_Main;

class SwitchRow : public Row<int> {
 public:
  explicit SwitchRow(BOSSNoticeConfig_Main* settings);
  void draw(const int& boss) override;

 private:
  BOSSNoticeConfig_Main* const settings;
};

class BOSSNoticeConfig_Main : public Page {
 public:
  BOSSNoticeConfig_Main() : Page("公告屏蔽"), masks(readMasks()) {
    for (int i = 0; i < int(std::size(tabs)); ++i)
      onTap(nth("tab", i + 1), [this, i] {
        if (i != page) choose(i);
      });
    onTap("save", [this] {
      std::string stored;
      // Joined by underscores, as in "-1_5_-1_-1_-1_-1", where just the second tab has been
      // touched.
      for (const std::int64_t mask : masks) stored += (stored.empty() ? "" : "_") + std::to_string(mask);
      Save_Local_Data(0, storedAs, stored);
      close();
    });
    choose(0);
  }

  void update() override { list("bosses").renew<SwitchRow>(listed(tabs[page].kind), {.gap = 6}, this); }

  bool mutes(int place) const { return isMuted(masks[page], place); }
  void flip(int place) {
    // In -1 each bit is set, so flipping one there would mute the other bosses; the mask has to
    // start from 0.
    if (masks[page] == untouched) masks[page] = 0;
    masks[page] ^= std::int64_t{1} << place;
    update();
  }

 private:
  void choose(int chosen) {
    page = chosen;
    for (int i = 0; i < int(std::size(tabs)); ++i) {
      widget<Image>(nth("tab", i + 1))->wear(i == page ? "tab.on" : "tab.off");
      write(nth("label", i + 1), white(tabs[i].name));
    }
    list("bosses").clear();
    update();
  }

  Masks masks;
  int page = 0;
};

SwitchRow::SwitchRow(BOSSNoticeConfig_Main* settings) : Row("公告屏蔽1"), settings(settings) {
  // The row's index serves as the bit, which holds because update gives the rows in the order of
  // listed.
  onTap("mute", [this] { this->settings->flip(index()); });
}
void SwitchRow::draw(const int& boss) {
  const TableRow row = mydb_boss_tbl[boss];
  picture("head", headIcon(row["BOSS头像|BossHead"]));
  write("name", markup(22, White, row["BOSS名称|BossName"]));
  write("level", white(ReincarnationInfo.getShowLv(row["BOSS等级|BossLevel"]).text + "级"));
  write("hint", markup(18, PaleGold, "点击可屏蔽BOSS公告"));
  show({"hint", "mute"}, index() < bits);
  const bool muted = settings->mutes(index());
  picture("mute", muted ? "res/UIEditor/Ostrel/system/systemanniu1.png" : "res/UIEditor/Ostrel/system/systemanniu2.png");
}

Slot<BOSSNoticeConfig_Main> page;

// The notice is a system message in the chat.
const Listening noticed = bossComes.listen([](int boss) {
  const TableRow row = mydb_boss_tbl[boss];
  if (!row || !isForHero(boss) || !g_bossType_BOSSNoticeConfig_Main(boss)) return;
  receiveSysMsg(purple(shownName(row["BOSS名称|BossName"])) + yellow("已在") +
                green(shownName(mydb_mapinfo_tbl[row["所在地图|boss_map_id"].integer()]["MapName"])) + yellow("现身"));
});

}  // namespace

NodeRef UI_BOSSNoticeConfig_Main() { return page.open(); }

bool g_bossType_BOSSNoticeConfig_Main(int boss) {
  const auto tab = std::ranges::find(tabs, bossKind(boss), &Tab::kind);
  // Kinds without a tab, such as personalBoss, can't be muted.
  if (tab == std::end(tabs)) return true;
  const std::vector<int> all = listed(tab->kind);
  const auto place = std::ranges::find(all, boss);
  // True means that the notice is shown, which also goes for a boss that isn't in the list.
  return place == all.end() || !isMuted(readMasks()[tab - tabs], static_cast<int>(place - all.begin()));
}
