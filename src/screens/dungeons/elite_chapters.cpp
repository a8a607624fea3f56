// The elite stages of a main chapter, with their drops.
#include <algorithm>

#include "base/screen.h"
#include "engine/change.h"
#include "screens/dialogs.h"
#include "screens/dungeons.h"
#include "screens/dungeons/stage_drops.h"
#include "screens/kit/monster_model.h"
#include "screens/kit/slots.h"
#include "state/daily_times.h"
#include "state/dungeons.h"
#include "world/roles.h"

namespace {

// Lists the elite stages of one chapter, lets the player challenge one or buy another challenge,
// and previews a stage's drops. Each EliteFB_Cell hands its taps on: a challenge goes to the
// function it got from EliteFB, which checks and sends it, and a preview opens EliteFB_DropShow.
// The short functions below read the shared VIP_RightTimes anew at each call, so the page keeps no
// count of its own and redraws when the daily times, the hero or the stages change.
constexpr Ink white{20, COLOR_RICH::White}, green{20, COLOR_RICH::Green}, paleGold{20, COLOR_RICH::PaleGold};

constexpr int noneForSale = 590002, tooPoor = 590003;

RightTimes challenges() { return (*VIP_RightTimes)[VIP_RIGHT::VR_HERO_TIME]; }
RightTimes purchases() { return (*VIP_RightTimes)[VIP_RIGHT::VR_HERO_BUYTIME]; }
// Bought challenges add to the daily ones: with 2 a day, 2 used and 1 bought, 1 is left. The used
// purchases therefore count both here and against the limit in soldOut().
int challengesLeft() { return purchases().nInsTimes + challenges().nMaxTimes - challenges().nInsTimes; }
bool soldOut() { return purchases().nInsTimes >= purchases().nMaxTimes; }
// Asks for the price of the next purchase: after 3 purchases, that of the 4th.
std::int64_t price() { return purchasePrice(purchases().nInsTimes + 1, "英雄副本购买价格"); }
int dayAllowance() { return mydb_vipconfig_tbl[PlayerPool.getHero()->VIPLevel]["英雄副本次数"]; }

class EliteFB_Cell : public Row<int> {
 public:
  explicit EliteFB_Cell(std::function<void(int onlyId)> challenge) : Row("剧情副本2") {
    onTap("challenge", [this, challenge = std::move(challenge)] { challenge(entry()); });
    onTap("preview", [this] { PushUI(UI_EliteFB_DropShow(entry())); });
  }

  void draw(const int& onlyId) override {
    using namespace COLOR_RICH;
    const TableRow row = mydb_pinsinfo_tbl[onlyId];
    const int main = row["大章节"];
    write("name", markup(26, BOrange, row["副本名称"]));
    // met[0] tells whether the previous elite stage is done, met[1] whether the linked story
    // chapter is. The lines below rely on that order.
    const auto met = InstanceInfo->getConditionOpenStage(main, eliteLine, Instances::subIndexOf(onlyId), 1);
    std::string wanted;
    const auto want = [&](bool done, Cell what) {
      wanted += "</Tres/UIEditor/Ostrel/FB/fbxiaodian.png,0,-17T/>" + markup(22, done ? Green : Red, "通关" + what) + "\n";
    };
    // A condition is written only if it exists: without linked story stages, or without a row for
    // the previous stage, its line is left out.
    const std::vector<int> linked = Instances::stages(main, storyLine, row["英雄子章节"]);
    if (!linked.empty()) want(met[1], mydb_pinsinfo_tbl[linked.front()]["子章节名称"]);
    if (const TableRow before = mydb_pinsinfo_tbl[int(row["前置关卡"])]) want(met[0], before["副本名称"]);
    write("conditions", wanted);
    // One unmet condition is enough for the grey look.
    widget("challenge")->setLook(std::ranges::count(met, false) ? Look::grey : Look::plain);
    if (changeTo(shown, onlyId))  // the same monster goes on with its animation
      showMonster(widget<Image>("monster"), row["模型编号"], row["模型大小控制"]);
  }

 private:
  // The stage whose monster is on show. It lets a redraw of the same stage skip showMonster().
  int shown = 0;
};

class EliteFB : public Page {
 public:
  explicit EliteFB(int main) : Page("剧情副本2.5"), main(main) {
    onTap("close", Sound::close, [this] { close(); });
    onTap("buy", offerChallenge);
    list("stages")->showBar(false);
    for (Event<>* change : {&dailyTimesChanged, &heroChanged, &stagesChanged}) listen(*change, [this] { update(); });
    update();
  }

  void update() override {
    std::vector<int> stages;
    // Sub-indexes count from 1, so a chapter with 3 elite stages asks for 1, 2 and 3.
    for (int i = 1; i <= static_cast<int>(Instances::SubIDList(main, eliteLine).size()); ++i)
      stages.push_back(Instances::getOnlyIndex(main, eliteLine, i, 1));
    list("stages").renew<EliteFB_Cell>(stages, {.gap = 16}, std::function([this](int onlyId) { challenge(onlyId); }));
    write("times", paleGold("今日次数" + std::to_string(challengesLeft()) + "/" + std::to_string(dayAllowance())));
  }

 private:
  // The stage is checked before the count, so a closed stage never leads to the message about
  // used-up challenges. The page closes only once the request is sent.
  void challenge(int onlyId) {
    if (!InstanceInfo->getbOpenStage(main, eliteLine, Instances::subIndexOf(onlyId), 1, 0, true)) return;
    if (challengesLeft() <= 0) return PushMsg("挑战次数已经用完了");
    SendMsg_2_91(onlyId);
    close();
  }

  static void offerChallenge() {
    if (soldOut()) return PushMsg(noneForSale);
    // The question is passed as a function, so its price and count are read when the box calls it
    // and not when it is made.
    const auto question = [] {
      return white("是否花费") + paleGold(std::to_string(price()) + "元宝") + white("，购买") + paleGold("1次挑战次数？") + "\n" +
             green("今日还可以购买：" + std::to_string(purchases().nMaxTimes - purchases().nInsTimes) + "次");
    };
    PushUI(UI_CommonTipBox(question, {.onOk = buy, .align = Align::centre}));
  }

  // Runs on the player's OK, when times or ingots may have changed since the question, so
  // soldOut() is asked again. A hero who still has the full day's allowance can't buy: with an
  // allowance of 2, one challenge has to be used first.
  static void buy() {
    if (challengesLeft() >= dayAllowance()) return PushMsg("当前次数已达上限不能购买");
    if (soldOut()) return PushMsg(noneForSale);
    if (price() > PlayerPool.getHero()->dwZhuGold) return PushMsg(tooPoor);
    SendMsg_20_69();
  }

  const int main;
};

class DropRow : public Row<std::vector<Reward>> {
 public:
  DropRow() : Row("副本奖励展示1") {}
  void draw(const std::vector<Reward>& items) override {
    g_InitItemCell(*this, {.slots = inRow("slot", 5), .names = inRow("name", 5)}, items);
  }
};

class EliteFB_DropShow : public Page {
 public:
  explicit EliteFB_DropShow(int onlyId) : Page("副本奖励展示"), stage(mydb_pinsinfo_tbl[onlyId]) {
    std::vector<std::vector<Reward>> lines;
    // Has to match the 5 slots in DropRow. 12 drops make lines of 5, 5 and 2, and without drops
    // there are no lines.
    constexpr int perLine = 5;
    for (const Reward& drop : stageDrops(onlyId)) {
      if (lines.empty() || lines.back().size() == perLine) lines.emplace_back();
      // Only the item is kept; the drop's count is left out of the preview.
      lines.back().push_back({drop.itemId});
    }
    list("drops").show<DropRow>(lines, {.gap = 5});
    list("drops")->showBar(false);
    onTap("close", Sound::close, [this] { close(); });
    listen(heroChanged, [this] { update(); });
    update();
  }

  // Gold and souls belong to the stage, but the experience depends on the hero's level and job, so
  // it has to be written again when the hero changes.
  void update() override {
    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    const auto amount = [this](Tag tag, const char* what, Cell many) { write(tag, green(what + numberText(many.number()))); };
    amount("gold", "金币+", stage["金币"]);
    amount("experience", "经验+", exp_table_index(hero->dwLevel, hero->job)["剧情副本经验"]);
    amount("souls", "魂力+", stage["魂魄"]);
  }

 private:
  const TableRow stage;
};

Slot<EliteFB> page{[] { return UI_EliteFB(1); }};
Slot<EliteFB_DropShow> preview{[] { return UI_EliteFB_DropShow(Instances::getOnlyIndex(1, eliteLine, 1, 1)); }};

}  // namespace

NodeRef UI_EliteFB(int mainChapter) { return page.open(mainChapter); }
NodeRef UI_EliteFB_DropShow(int onlyId) { return preview.open(onlyId); }
