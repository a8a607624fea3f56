// The ranking of an activity, in a window above the activity's page.
#include <algorithm>

#include "base/levels.h"
#include "base/screen.h"
#include "engine/pages.h"
#include "engine/picture.h"
#include "screens/activities.h"
#include "screens/kit/waiting.h"
#include "screens/kit/word_art.h"
#include "state/activities.h"
#include "state/activity_ranking.h"
#include "state/cultivation.h"
#include "state/ranking.h"
#include "world/roles.h"

namespace {

// Shows a ranking in pages of six rows, with the hero's own place and value. It has two sources: a
// window opened with a number asks the server, redraws when activityRankingTold fires and lets the
// player refresh, while one opened with a GivenRanking draws that list at once and sends nothing.
// The number is an index into `kinds`, which chooses the words, the pictures and the function that
// turns a Place into text. A request greys the refresh button, and coolDown() frees it again, by a
// countdown if need be.
const Table mydb_zuoqi_tbl{"zuoqi"}, mydb_douhun_tbl{"douhun"};

using Place = ActivityRanking::Place;

// Callers build `words` before this check runs, so they read columns even of a row that doesn't
// exist; only the result is dropped then.
std::string orDashes(const TableRow& row, const std::string& words) { return row ? words : "--"; }

std::string score(const Place& place) { return std::to_string(place.score); }
std::string level(const Place& place) { return ReincarnationInfo.getShowLv(place.level).text; }
std::string wings(const Place& place) {
  constexpr int stars = 10;  // stars per stage
  if (place.wings <= 0) return "--";
  // Counts from 1 without a gap between stages: 10 is stage 1 with 10 stars, 11 is stage 2 with 1
  // star. Subtracting 1 first keeps 10 from becoming stage 2 with no stars.
  return std::to_string((place.wings - 1) / stars + 1) + "阶" + std::to_string((place.wings - 1) % stars + 1) + "星";
}
std::string mount(const Place& place) {
  const TableRow row = mydb_zuoqi_tbl[place.mount];
  return orDashes(row, row["坐骑名称"] + (row["前端阶数"] + "阶"));
}
std::string veins(const Place& place) {
  const TableRow row = mydb_dragun_tbl[place.veins];
  return orDashes(row, row["龙脉重数"] + ("重" + row["龙脉阶数"]) + "阶");
}
std::string office(const Place& place) {
  // The table's keys are one above the office number, so office 0 is found under key 1.
  const TableRow row = mydb_office_tbl[place.office + 1];
  return orDashes(row, row["小阶名称"]);
}
std::string fightSoul(const Place& place) {
  const TableRow row = mydb_douhun_tbl[place.fightSoul];
  return orDashes(row, row["斗魂名称"] + (row["前端阶数"] + "阶") + row["前端星级"] + "星");
}
std::string innerPower(const Place& place) {
  const TableRow row = mydb_neigong_tbl[place.innerPower];
  return orDashes(row, row["内功名称"]);
}

struct Kind {
  const char *word, *banner, *header;  // the last two are pictures; with a banner but no header, the rows show no values
  std::string (*value)(const Place&) = score;
};
// The position is the ranking's number, as passed to openActivityRanking() and sent to the server.
// Inserting or moving an entry shifts all that follow, together with the constants below the
// table.
constexpr Kind kinds[] = {
    {"战力", "dengji", "dengji"},
    {"战力", "neigong", "neigong"},
    {"战力", "neigong", "neigong"},
    {"战力", "neigong", "neigong"},
    {"等级", "dengjibang", "dengji", level},
    {"等级", "dengjibang", "dengji", level},
    {"等级", "dengjibang", "dengji", level},
    {"等级", "dengjibang", "dengji", level},
    {"光翼", "guangyibang", "kfguangyi", wings},
    {"坐骑", "zuoqibang", "zuoqi", mount},
    {"龙脉", "neigong", "neigong", veins},
    {"竞技", "neigong", "neigong"},
    {"擂台战积分", "neigong", "neigong"},
    {"合服活动排行", "neigong", "neigong"},
    {"BOSS击杀", "neigong", "neigong"},
    {"累计充值", "chongzhibang", nullptr},
    {"今日充值", "chongzhibang", nullptr},
    {"官职", "guanzhibang", "guanzhi", office},
    {"斗魂", "douhunbang", "douhun", fightSoul},
    {"内功", "neigongbang", "neigong", innerPower},
    {"官职", "guanzhibang", "guanzhi", office},
    {"消费", "xiaofeibang", nullptr},
    {"消费", "xiaofeibang", nullptr},
    {"充值", "chongzhibang", nullptr},
    {"寻宝", "xunbaobang", nullptr},
    {"消费", "xiaofeibang", nullptr},
    {"充值", "chongzhibang", nullptr},
};
// Has neither banner nor header, so its rows do show values, as plain scores.
constexpr Kind unknown{"未知", nullptr, nullptr};
// Positions in `kinds` whose own value isn't simply kind.value() of the hero's place; see
// valueOfHero() and draw().
constexpr int byLevel = 4, byLevelOfAll = 7, byMounts = 9, rechargedToday = 16, spent = 22;

class Activity_SpecialHandle_Rank : public Page {
 public:
  explicit Activity_SpecialHandle_Rank(int kind) : Activity_SpecialHandle_Rank(kind, std::nullopt) {
    listen(activityRankingTold, [this] {
      // activityRanking is shared, so news about a ranking of another kind must not redraw this
      // window.
      if (activityRanking->kind == this->number) draw();
    });
    onTap("refresh", [this] {
      if (activityRanking->GetRefreshCD() > 0) return PushMsg("刷新次数过于频繁，请稍后再试");
      ask();
    });
    ask();
  }
  // The braces matter: they evaluate ranking.kind before the ranking is moved from. With
  // parentheses the order would be unspecified, and the kind could be read from a moved-from
  // object.
  explicit Activity_SpecialHandle_Rank(GivenRanking ranking) : Activity_SpecialHandle_Rank{ranking.kind, std::move(ranking)} {
    hide({"refresh"});
    draw();
  }

 private:
  Activity_SpecialHandle_Rank(int number, std::optional<GivenRanking> list)
      : Page("开服活动5"),
        number(number),
        kind(number >= 0 && number < std::ssize(kinds) ? kinds[number] : unknown),
        given(std::move(list)) {
    onTap("close", Sound::close, [this] { close(); });
    // A word may already end in 排行, as entry 13 does: 合服活动排行 plus 排行 is cut back to a single 排行.
    showPicture("banner", kind.banner, "title", StringReplace(kind.word + std::string("排行"), "排行排行", "排行"));
    showPicture("value picture", kind.header, "value heading", kind.header ? kind.word : "");
    writeDrawn(*this, "player heading", "玩家", {"hanghui/wanjia"});
    write("refresh text", "刷新");
  }

  // Shows a picture, or the words if the operator's files don't contain it.
  void showPicture(Tag tag, const char* name, Tag text, const std::string& words) const {
    const std::string path = name ? std::string("res/UIEditor/Ostrel/kaifuhuodong/") + name + ".png" : "";
    const bool there = name && findPicture(path);
    showIf(there, tag);
    if (there) picture(tag, path);
    write(text, there ? "" : words);
  }

  void draw() {
    isKnown = true;
    waiting.end();
    // Only -1 means unlisted here, unlike on the prize page, where any rank below 1 does.
    const int own = given ? given->ownPlace : activityRanking->myRank;
    write("own place", "我的排名:" + (own == -1 ? "未入榜" : std::to_string(own)));
    std::string value = "我的" + std::string(kind.word) + ":" + (given ? given->ownValue : valueOfHero());
    if (number == spent) value += "元宝   我的充值:" + std::to_string(PlayerPool.getHero()->maxBadge) + "充值徽章";
    write("own value", value);
    fill();
    if (!given) coolDown();
  }

  // Levels, today's recharging and spending come from the hero or from other screens rather than
  // from the server's ranking. Only a window without a given list calls this.
  std::string valueOfHero() const {
    const Place& own = activityRanking->own;
    if (number >= byLevel && number <= byLevelOfAll) return std::to_string(PlayerPool.getHero()->dwLevel);
    if (number == byMounts && own.mount == 0) return "无";
    if (number == rechargedToday) return std::to_string(g_Activity_RankValue().second);
    if (number == spent) return std::to_string(g_Operate2GetCostValue());
    return kind.value(own);
  }

  void fill() {
    std::vector<std::pair<std::string, std::string>> rows;
    if (given)
      for (const std::string& name : given->names) rows.emplace_back(name, "");
    else
      for (const Place& place : activityRanking->places)
        rows.emplace_back(place.name, kind.header || !kind.banner ? kind.value(place) : "");

    constexpr int perPage = 6;
    constexpr float pitch = 64;
    const Ref<Pages> pages = widget<Pages>("places");
    // Remembered before clear() drops the pages, then capped at the end, because the new list may
    // have fewer pages.
    const int before = pages->page();
    pages->clear();
    Held<Node> page;
    for (int i = 0; i < std::ssize(rows); ++i) {
      // Rows 0, 6, 12 and so on start a new page, and `page` then collects the rows up to the next
      // one.
      if (i % perPage == 0) {
        page = make<Node>();
        page->setSize(pages->size());
        pages->append(page);
      }
      const Widgets row("开服活动6");
      constexpr const char* medals[] = {"jin", "yin", "tong"};
      const bool medal = i < std::ssize(medals);
      row.showIf(medal, "medal");
      row.showIf(!medal, "place");
      if (medal) row.picture("medal", std::string("res/UIEditor/Ostrel/ranking/") + medals[i] + ".png");
      row.write("place", std::to_string(i + 1));
      row.write("name", plainText(rows[i].first));
      row.write("value", rows[i].second);
      page->add(Held<Node>(&row.root()));
      // Rows are placed from the top down, each by its lower edge: the first of a page lies 64
      // below the top, the sixth 384.
      row.root().setCorner(0, pages->size().height - pitch * static_cast<float>(i % perPage + 1));
    }
    pages->turnTo(std::min(before, pages->count() - 1), 0);  // a refresh keeps the page that the player is looking at
  }

  // The button stays grey until draw() or, if the request ends without an answer, the callback
  // here runs coolDown().
  void ask() {
    grey("refresh");
    const auto question = [this] {
      sendMsg_22_3(number).whenEnded(whileOpen([this](bool answered) {
        if (!answered) coolDown();
      }));
    };
    waiting.ask(question, isKnown);
  }

  void coolDown() {
    const bool waits = activityRanking->GetRefreshCD() > 0;
    grey("refresh", waits);
    write("refresh text", "刷新");
    if (!waits) return cooling.stop();
    // Sets text and button anew each second. The last run, with no time left, restores both and
    // returns false.
    cooling = ::every(1, [this] {
      const double left = activityRanking->GetRefreshCD();
      write("refresh text", left > 0 ? std::to_string(static_cast<int>(left)) + "秒后可刷新" : "刷新");
      grey("refresh", left > 0);
      if (left <= 0 && !isKnown) ask();  // the first request was refused because it came too soon after another one
      return left > 0;
    });
  }

  const int number;
  const Kind kind;
  const std::optional<GivenRanking> given;
  bool isKnown = false;
  Waiting waiting{*this, "places"};
  Timer cooling;
};

// Opened without a number, the window shows ranking 9, the mounts.
Slot<Activity_SpecialHandle_Rank> page{[] { return page.open(9); }};

}  // namespace

void openActivityRanking(int kind) {
  // The window opens only in the continuation of this message. Its constructor then sends a
  // request of its own for the list.
  sendMsg_22_1(kind, 1).thenOpen([kind] { PushUI(page.open(kind)); });
}
NodeRef UI_Activity_SpecialHandle_Rank(GivenRanking ranking) { return page.open(std::move(ranking)); }
