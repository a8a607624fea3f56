// A lottery for all players of the server. They bet chips and ingots on treasures, and get points to spend in a shop.
#include <algorithm>
#include <set>

#include "base/screen.h"
#include "base/settings.h"
#include "engine/http.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/lone_activity.h"
#include "screens/kit/tabs.h"
#include "screens/luck/treasure_lottery.h"
#include "state/items.h"
#include "state/platform.h"
#include "state/treasure_lottery.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{18, White}, green{22, Green}, green18{18, Green}, red{18, Red};

class TreasureCard : public Row<int> {
 public:
  explicit TreasureCard(std::function<void(int)> bet) : Row("全民夺宝5") {
    onTap("bet", [this, bet] { bet(entry()); });
  }

  void draw(const int& treasure) override {
    const TableRow row = mydb_wontreasure_tbl[treasure];
    const auto round = treasureLottery->rounds.find(treasure);
    const int wanted = row["最大次数"], item = row["夺宝物品ID"];
    const int drawn = round == treasureLottery->rounds.end() ? 0 : round->second.nTimes;
    const bool soldOut = treasureLottery->soldOut(treasure);
    const int joined = soldOut ? 0 : std::min(treasureLottery->betsOn(treasure), wanted);

    iconIn(widget("slot")).setItemData(item, row["夺宝物品数量"].number());
    write("name", markup(22, itemColour(item), itemName(item)) +
                      green("(" + std::to_string(std::max(0, int(row["限制次数"]) - drawn)) + "份)"));
    write("price", row["元宝"]);
    write("total", std::to_string(wanted));
    write("present", std::to_string(joined));
    write("missing", green(wanted - joined));
    const float share = soldOut || wanted < 1 ? 1 : static_cast<float>(joined) / static_cast<float>(wanted);
    widget<Image>("progress fill")->showLeft(widget("progress fill")->size().width * share);

    const double seconds = treasureLottery->secondsToNextRound(treasure);
    showIf(soldOut || seconds > 0, "cover");
    if (soldOut) return write("next round", markup(26, Red, "货物已抢空"), Align::centre);
    if (seconds <= 0) return;
    const std::string& winner = round->second.winner;
    write("next round",
          (winner.empty() && drawn ? red("中奖讯息读取中，\n数据延迟请尝试关闭面板重新打开")
                                   : white("上一轮中奖玩家：\n" + plainText(winner))) +
              "\n\n" + white("距离下一轮夺宝") + "\n" + green18(timeText(seconds)),
          Align::centre);
  }

 private:
  static std::string timeText(double left) {
    const int seconds = static_cast<int>(left), minutes = seconds / 60;
    return (minutes ? std::to_string(minutes) + "分" : "") + std::to_string(seconds % 60) + "秒";
  }
};

// An item that the player can buy for points.
class PointsCard : public Row<int> {
 public:
  PointsCard() : Row("积分商城") {
    onTap("exchange", [this] { send_msg_2_164(entry()); });
  }
  void draw(const int& goods) override {
    const TableRow row = mydb_wontreasureitem_tbl[goods];
    const int item = row["物品ID"];
    iconIn(widget("slot")).setItemData(item, row["物品数量"].number());
    write("name", markup(22, itemColour(item), itemName(item)), Align::centre);
    write("price", markup(20, White, "积分:" + row["所需积分"]), Align::centre);
    grey("exchange", row["所需积分"] > treasureLottery->points);
  }
};

std::set<int> seen;  // activities whose tab the player has looked at since the client started

constexpr std::size_t types = 2;  // kinds of treasures; each lottery has one

// Returns the lotteries that have a tab. If the next edition begins before the last one ends, it gets its tab after that.
std::vector<int> runningLotteries() {
  std::vector<int> lotteries = ActivityInfo->openIn(ActivityMenu::AllLottery);
  if (lotteries.size() > types) lotteries.resize(types);
  return lotteries;
}

class Activity_AllLottery : public Page {
 public:
  Activity_AllLottery() : Page("全民夺宝"), lotteries(runningLotteries()) {
    std::vector<std::string_view> names;
    for (const int mainId : lotteries) names.push_back(mydb_huodongzhu_tbl[mainId]["活动名称"]);
    names.emplace_back("积分商城");
    tabs.emplace(*this, Tag("tabs"), names, [this](int) { choose(); });

    onTap("close", Sound::close, [this] { close(); });
    onTap("help", [this] { tellRules(); });
    write("note", "中奖说明：开奖后奖品通过邮件发送");
    write("log", "</S显示个人夺宝记录-个人夺宝记录-NoS/>");
    show({"note", "log"}, !lotteries.empty());
    treasureLottery->bets.clear();
    listen(treasureLotteryChanged, [this] { update(); });
    listen(ownBetsTold, [this] { askForWins(); });  // the log opens, and the hero may just have won
    listen(activityDetailTold, [this](int mainId) {
      if (!std::ranges::count(lotteries, mainId)) return;
      told = mainId;
      tellTime();
    });
    every(0.5, [this] {
      tellTime();
      if (!inShop()) drawTreasures();  // updates their countdowns
    });
    choose();
    if (!lotteries.empty()) askForWins();
  }

  void update() override {
    write("chips", "我的参与筹码：" + std::to_string(treasureLottery->chips));
    write("points", "当前积分：" + std::to_string(treasureLottery->points));
    for (int tab = 0; tab < std::ssize(lotteries); ++tab) tabs->dot(tab, !seen.contains(lotteries[tab]));
    if (!inShop()) return drawTreasures();
    std::vector<int> goods;
    for (const TableRow row : mydb_wontreasureitem_tbl)
      if (row["类型"] == 0) goods.push_back(row.key());
    list("offers").renew<PointsCard>(goods, {.gap = 8, .perLine = 2});
  }

 private:
  bool inShop() const { return tabs->chosen() == std::ssize(lotteries); }

  // Returns the kind of treasures in the chosen lottery. Two lotteries have one kind each. Which kind a lottery has that runs
  // alone follows from the table: its lotteries have both kinds in turn, in the order of their sort numbers.
  int type() const {
    if (lotteries.size() == types) return tabs->chosen();
    const auto orderOf = [](int mainId) { return mydb_huodongzhu_tbl[mainId]["排序条目|sortId"].number(); };
    std::set<double> before;  // a set, since a copy of an edition has the same sort numbers
    for (const TableRow other : mydb_huodongzhu_tbl)
      if (menuOf(other.key()) == ActivityMenu::AllLottery && orderOf(other.key()) < orderOf(lotteries[tabs->chosen()]))
        before.insert(orderOf(other.key()));
    return static_cast<int>(before.size() % types);
  }

  void choose() {
    if (!inShop()) {
      const int mainId = lotteries[tabs->chosen()];
      send_msg_28_59(ActivityMenu::AllLottery, mainId);
      if (seen.insert(mainId).second) activitiesChanged();
      askForBets(type());
    }
    send_msg_2_163();
    wanted = 0;
    list("offers")->toStart();
    update();
  }

  void drawTreasures() {
    std::vector<int> treasures;
    for (const TableRow row : mydb_wontreasure_tbl)
      if (row["类型"] == type()) treasures.push_back(row.key());
    list("offers").renew<TreasureCard>(treasures, {.gap = 8, .perLine = 2},
                                       std::function([this](int treasure) { bet(treasure); }));
  }

  void tellTime() const {
    if (told) write("time left", timeLeftOf(*ActivityInfo->detail(told)), Align::right);
  }

  // Asks for the present number of bets, since the page may show an old one, and then opens the dialog for a bet.
  void bet(int treasure) {
    if (asking.running()) return;
    wanted = treasure;
    asking = ::after(0.3, [this, treasure, windows = G_UILayer().children().size()] {
      askForBetsOn(treasure, whileOpen([this, treasure, windows] {
                     // The player has turned to something else.
                     if (wanted != treasure || G_UILayer().children().size() > windows) return;
                     wanted = 0;
                     const bool full = treasureLottery->betsOn(treasure) >= mydb_wontreasure_tbl[treasure]["最大次数"];
                     if (full) PushMsg("本轮夺宝结束");
                     else PushUI(UI_Activity_AllLotteryTipBox(treasure));
                   }));
    });
  }

  void askForWins() {
    httpPost(UtiltityTool.statisticsAddress("GetInfo/TreasureRolename.php?"),
             formBody({{"platform", std::to_string(*heroPlatform)}, {"rolenmae", PlayerPool.getHero()->fullname}}),
             whileOpen([](const std::string& answer) {
               treasureLottery->wins = readWins(answer);
               treasureLotteryChanged();
             }));
  }

  void tellRules() const {
    if (!told) return;
    CloseUI_Activity_AllLotteryTips();
    PushUI(showLotteryRules(mydb_huodongzhu_tbl[told]["活动内容描述|text1"]));
  }

  void closed() override {
    CloseUI_Activity_AllLotteryTipBox();
    CloseUI_Activity_AllLotteryTips();
  }

  const std::vector<int> lotteries;  // main ids in the order of the tabs; the last tab is the shop
  std::optional<Tabs> tabs;
  int told = 0;  // the lottery whose details have been told last; 0: none yet
  Timer asking;
  int wanted = 0;  // the treasure for which the player has tapped "bet"; 0: none
};

Slot<Activity_AllLottery> page;
const ActivityIcon icon{ActivityMenu::AllLottery, HudIcon::treasureLottery, [] { return page.open(); }};
const ActivityDot dot{ActivityMenu::AllLottery,
                      [] { return std::ranges::any_of(runningLotteries(), [](int mainId) { return !seen.contains(mainId); }); }};

}  // namespace
