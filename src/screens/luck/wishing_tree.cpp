// The wishing tree: every prayer gives a reward and lets the tree grow.
#include <algorithm>

#include "base/effects.h"
#include "base/globals.h"
#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/lone_activity.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/slots.h"
#include "screens/kit/suspense.h"
#include "screens/shop.h"
#include "state/wishing_tree.h"

namespace {

using namespace COLOR_RICH;

// New servers have an edition of the activity with a table of its own.
struct Edition {
  ActivityMenu menu;
  Table stages;
};
const Edition editions[] = {{ActivityMenu::PrayTree, Table("prayertree")}, {ActivityMenu::PrayTree_Open, Table("prayertree2")}};

// Reads a list with entries like "701001:1万-5万", which have a range instead of a count.
std::vector<Reward> previewOf(const Cell& list) {
  std::vector<Reward> rewards;
  if (list)
    for (const Cell entry : Split(list, "|"))
      rewards.push_back({.itemId = Split(entry, ":")[0], .countText = Split(entry, ":")[1]});
  return rewards;
}
std::vector<Reward> listed(const Cell& list) { return list ? readRewards(list, ":") : std::vector<Reward>(); }

// After ten prayers the same base item can come up several times, so its counts are added up: 3
// and then 5 of one item become a single entry of 8. A single prayer keeps its entries as they
// came. The lucky and breakthrough items are appended afterwards and never merged, so that they
// keep their own marks even if a base item has the same id.
std::vector<RewardItem> gainsOf(const Prayed& result) {
  std::vector<RewardItem> gains;
  for (const WonItem& won : result.BaseItem) {
    const auto known = std::ranges::find(gains, won.itemid, &RewardItem::itemID);
    if (result.bTen && known != gains.end()) *known->itemNum += won.itemcount;
    else gains.push_back({won.itemid, won.itemcount});
  }
  constexpr int extra = 1, breakthrough = 4;
  for (const WonItem& won : result.LuckyItem) gains.push_back({won.itemid, won.itemcount, extra});
  for (const WonItem& won : result.LevelItem) gains.push_back({won.itemid, won.itemcount, breakthrough});
  return gains;
}

class Activity_PrayTree : public LoneActivity {
 public:
  explicit Activity_PrayTree(const Edition& edition)
      : LoneActivity("祈愿神树", {.pageType = PageType::wishingTree,
                                  .menu = edition.menu,
                                  .closing = "close",
                                  .timeLeft = "time left",
                                  .caption = "活动剩余时间：",
                                  .news = "news",
                                  .ask = send_msg_2_181}),
        stages(edition.stages) {
    onTap("rules", [this] { PushUI(UI_ActivityPumpkin_Explain(mydb_huodongzhu_tbl[mainId]["活动内容描述|text1"])); });
    onTap("pray", [this] { pray(false); });
    onTap("pray ten", [this] { pray(true); });
    onTap("recharge", [] { PushUI(UI_payMain()); });
    write("per prayer", globalValue(Global::rechargePerPrayer));
    write("hint", markup(20, White, "祈愿可获得本阶祈愿奖励，有概率获得") + markup(20, Green, "幸运奖励。"));
    write("promise", markup(20, Green, "进阶神树") + markup(20, White, "必定获得突破奖励"));
    // The packets turn about the middle of their upper edge, so that they swing in celebrate as if
    // they hung there.
    for (int packet = 0; packet < packets; ++packet) widget(nth("packet", packet))->setAnchorInPlace({0.5f, 1});
    listen(wishingTreeChanged, [this] { showTree(); });
    listen(prayed, [this](const Prayed& result) { celebrate(result); });
    // Read after the anchors are set and before any packet has moved, since celebrate puts the
    // fallen packet back to this position.
    home = widget("packet0")->position();
    showTree();
  }

  void draw(const ActivityDetailRecord&) override {}

 private:
  // Runs when the page opens and at each change of the tree. Until the tree has a level, nothing
  // is drawn and `level` stays 0.
  void showTree() {
    const WishingTree& tree = *wishingTree;
    if (!tree.nLev) return;
    // The last row only marks the end of the table; it is no stage.
    const int last = std::max(1, static_cast<int>(stages.size()) - 1), before = level;
    // With 11 rows in the table, `last` is 10. A tree at level 11 is then shown as stage 10 with
    // its growth full.
    level = std::min(tree.nLev, last);
    // `before` is 0 at the first drawing, so opening the page doesn't congratulate. Neither does
    // the step past the last stage, which has no level of its own to name.
    if (before && tree.nLev > before && tree.nLev <= last)
      PushMsg("恭喜你，神树成功从Lv" + std::to_string(before) + "升阶至Lv" + std::to_string(tree.nLev) + " ！");
    const TableRow stage = stages[level];
    const int wanted = stage["最大成长度"], growth = tree.nLev > last ? wanted : tree.nPoint;
    const bool full = growth >= wanted;
    // Most of the page depends on the stage alone, so slots and particles are renewed just when
    // the level differs. `level` must be set by now, because showStage reads it.
    if (level != before) showStage(stage);
    const Cell breakthrough = stage["突破奖励"];
    showIf(!full && breakthrough, "breakthroughs");

    for (int packet = 0; packet < packets; ++packet) showIf(packet < hanging(), nth("packet", packet));
    write("level", markup(24, Yellow, "Lv." + std::to_string(level)));
    write("prayers", markup(22, PaleGold, "祈愿机会 " + std::to_string(tree.nTimes)));
    write("growth", markup(18, White, full ? "已满值" : std::to_string(growth) + "/" + std::to_string(wanted)));
    // A growth of 30 out of 120 fills a quarter of the bar. A full tree counts as exactly 1, so
    // that surplus growth can't widen the fill beyond its frame, and a negative growth counts as
    // 0.
    const float share = full ? 1 : static_cast<float>(std::max(growth, 0)) / static_cast<float>(wanted);
    widget<Image>("grown fill")->showLeft(widget("grown fill")->size().width * share);
  }

  void showStage(const TableRow& stage) const {
    const NodeRef glow = widget("glow");
    glow->removeChildren();
    constexpr int shining = 3;
    // Only the first three levels have a particle. From the fourth on, the glow stays empty, as
    // the old one was removed above.
    if (level <= shining) glow->add(Create_Particle("星光" + std::to_string(level))).setPosition(glow->centre());
    const auto fill = [this](std::vector<Tag> slots, const std::vector<Reward>& rewards) {
      g_InitItemCell(*this, {.slots = std::move(slots), .scale = 0.8f}, rewards);
    };
    fill(inRow("prayer1", 3), previewOf(stage["前端显示"]));
    fill(inRow("extra1", 3), listed(stage["额外奖励"]));
    fill(inRow("breakthrough1", 2), listed(stage["突破奖励"]));
    // The row after the next must exist too, because the last row is no stage. With rows 1 to 11,
    // level 9 previews stage 10, while level 10 has no next stage and the section is hidden.
    const Cell next = stages.has(level + 2) ? stages[level + 1]["前端显示"] : Cell();
    fill(inRow("next1", 3), previewOf(next));
    showIf(static_cast<bool>(next), "next stage");
  }
  int hanging() const { return std::min<int>(packets, stages[level]["红包数量"]); }

  // Only sends the request. The answer arrives through `prayed` and goes on in celebrate, so a
  // second prayer is refused both while the answer is awaited and while the packets move. With 9
  // prayers left, a single one is allowed but ten are not.
  void pray(bool ten) {
    if (rewarding || waiting.running()) return PushMsg("正在祈愿中，请稍后");
    constexpr int noPrayers = 1040002;
    if (wishingTree->nTimes < (ten ? 10 : 1)) return PushMsg(noPrayers);
    waiting = awaitAnswer(send_msg_2_182(ten));
  }

  // Lets the red packets swing, and then one of them fall and open.
  void celebrate(const Prayed& result) {
    waiting.stop();
    // Takes over from `waiting`, which has just been stopped, so that pray goes on refusing until
    // the reward is shown.
    rewarding = true;
    constexpr float angle = 10, quarter = 0.05f;
    // One swing takes 0.05 + 0.1 + 0.05 = 0.2 seconds, and five of them fill the second that the
    // sequence below waits before the fall. The angles 10, -20 and 10 add up to 0, so each packet
    // ends upright.
    for (int packet = 0; packet < hanging(); ++packet)
      widget(nth("packet", packet))
          ->run(repeated(sequence({rotateBy(quarter, angle), rotateBy(2 * quarter, -2 * angle), rotateBy(quarter, angle)}), 5));
    const Vec2 way{0, -260};
    root().run(sequence({wait(1), call([this, way] { widget("packet0")->run(moveBy(1, way).ease(Ease::squareRoot)); }), wait(1),
                         call([this, result] {
                           // Without the way back, each reward would start its fall 260 lower than
                           // the one before. The actions stop first, so that none moves the packet
                           // again.
                           widget("packet0")->stopActions();
                           widget("packet0")->setPosition(home);
                           // Must be cleared before the player can tap the button for another
                           // prayer, since that calls pray, which refuses while this is set.
                           rewarding = false;
                           const bool ten = result.bTen;
                           PushUI_RewardCommonTips(gainsOf(result), {.againText = ten ? "再来10次" : "再来1次",
                                                                     .again = whileOpen([this, ten] { pray(ten); })});
                         })}));
  }

  // The layout has the widgets "packet0" to "packet17"; hanging() caps the table's number at this.
  static constexpr int packets = 18;
  // Refers to the table inside `editions`, which lives as long as the program and so outlasts the
  // page.
  const Table& stages;
  int level = 0;  // the tree's level on the page; 0: none yet
  Vec2 home;      // the usual position of the packet that falls
  bool rewarding = false;
  Timer waiting;
  const Suspense suspense{[this] { return rewarding || waiting.running(); }};
};

Slot<Activity_PrayTree> page{[] { return page.open(editions[0]); }};
const ActivityIcon icon{ActivityMenu::PrayTree, HudIcon::wishingTree, [] { return page.open(editions[0]); }};
// Both icons open the same slot and differ only in the edition, and so in the table, that they
// hand over.
const ActivityIcon iconOfNewServers{ActivityMenu::PrayTree_Open, HudIcon::newServersWishingTree,
                                    [] { return page.open(editions[1]); }};
// Serves the dots of both editions, as they share one tree state.
bool canPray() { return wishingTree->nTimes > 0; }
const ActivityDot dots[] = {{ActivityMenu::PrayTree, canPray}, {ActivityMenu::PrayTree_Open, canPray}};
// The dots depend on the number of prayers left, so a change of the tree has to be passed on as a
// change of the activities.
const Listening changes = wishingTreeChanged.listen([] { activitiesChanged(); });

}  // namespace
