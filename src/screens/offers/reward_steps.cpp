// Welfare pages with a reward for each level or day that the hero reaches. One of them is the growth fund, which must be bought.
#include "base/globals.h"
#include "base/levels.h"
#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/slots.h"
#include "screens/kit/welfare_tab.h"
#include "screens/offers.h"
#include "world/roles.h"

namespace {

constexpr Ink white{20, COLOR_RICH::White}, brightGold{20, COLOR_RICH::BGold}, green{20, COLOR_RICH::Green},
    paleGold{20, COLOR_RICH::PaleGold};

using enum welfareType;

// One line of a page: kind selects the WelfareRecord, and place the entry in it.
struct Step {
  welfareType kind;
  // Zero-based position in welfareRewards(kind), and also the index given to can() and had().
  // Numbering after a filter or a sort would give a line the claim state of another reward.
  int place;
  TableRow reward;
};

class StepLine : public Row<Step> {
 public:
  StepLine() : Row("特惠活动10") {
    // Reads entry() at the time of the tap, so the claim is for the step that the line holds then.
    onTap("claim", [this] { claimWelfare(entry().reward); });
  }

  void draw(const Step& step) override {
    using namespace COLOR_RICH;
    // Login lines are worded in days, so the level and its colour matter to the other two kinds
    // alone.
    const int level = step.reward["人物等级|needlevel"];
    const std::string_view colour = PlayerPool.getHero()->dwLevel >= level ? Green : Red;
    write("text", step.kind == login
                      ? white("累计登录") + green(step.reward["时间|Timestamp"] + "天")
                      : "</Tres/UIEditor/Ostrel/zhuangbei/gantanhao.png,0,-10T/>" +
                            markup(20, colour, ReincarnationInfo.getShowLv(level).text + "级") + brightGold("可领取"));
    g_InitItemCell(*this, {.slots = inRow("slot1", 5), .scale = 0.8f}, readRewards(rewardsForHero(step.reward)));
    const WelfareRecord& claims = (*WelfareInfo)[step.kind];
    showClaim(*this, {}, claims.can(step.place), claims.had(step.place));
  }
};

class Steps : public Page {
 public:
  explicit Steps(welfareType kind, std::string_view layout = "福利奖励") : Page(layout), kind(kind) {
    // heroChanged matters too, because the colour of a line depends on the hero's level.
    for (Event<>* event : {&welfareChanged, &heroChanged}) listen(*event, [this] { update(); });
    // The derived part doesn't exist yet during this constructor, so its override can't run here.
    // A class whose update() does more must call it again in its own constructor, as the growth
    // fund does.
    Steps::update();
  }
  void update() override {
    std::vector<Step> steps;
    // The size is read before the push, so the first reward gets place 0.
    for (const TableRow& reward : welfareRewards(kind)) steps.push_back({kind, static_cast<int>(steps.size()), reward});
    list("offers").renew<StepLine>(steps, {.gap = 8});
  }

 private:
  const welfareType kind;
};

class Activity_GrowingFund : public Steps {
 public:
  Activity_GrowingFund() : Steps(levelFund, "竞猜活动1") {
    // The promised return is twice the price: a price of 500 is shown as 1000.
    const std::string back = numberText(globalValue(Global::levelFundPrice) * 2);
    write("time", paleGold("活动时间：") + green("永久"), Align::right);
    write("description", paleGold("活动介绍：活动期间，购买成长基金后达成指定等级就能获取丰富的奖励，") +
                             green("VIP" + globalValue(Global::vipForLevelFund)) + paleGold("以上的玩家只要") +
                             green(globalValue(Global::levelFundPrice) + "元宝") + paleGold("就能获得") + green(back + "元宝") +
                             paleGold("的返利"));
    onTap("buy", [] { buy(); });
    update();
  }
  void update() override {
    Steps::update();
    // A value of 0 means that the fund hasn't been bought yet.
    showIf(!(*WelfareInfo)[levelFund].value, "buy");
  }

 private:
  static void buy() {
    const int needed = globalValue(Global::vipForLevelFund);
    if (PlayerPool.getHero()->VIPLevel < needed) return PushMsg("必须vip等级达到" + std::to_string(needed) + "以上才能购买");
    // The record is looked up anew on every call, and an empty text means that there is nothing
    // left to ask.
    const auto question = [] {  // the question closes when the player has the fund
      const bool had = (*WelfareInfo)[levelFund].value > 0;
      return had ? "" : markup(22, COLOR_RICH::PaleGold, "是否花费" + globalValue(Global::levelFundPrice) + "元宝购买成长基金？");
    };
    PushUI(UI_CommonTipBox(question, {.onOk = [] { seng_msg_28_28(levelFund); }, .align = Align::centre}));
  }
};

struct LoginDays : Steps {
  LoginDays() : Steps(login) {}
};
struct LevelGifts : Steps {
  LevelGifts() : Steps(levelGifts) {}
};

// These functions go through the welfare centre, so that the page appears inside it. The tabs
// below open the slots directly instead, because the centre itself calls them to fill its page
// area.
Slot<LoginDays> loginDays{[] { return UI_welfareManager(login); }};
Slot<LevelGifts> gifts{[] { return UI_welfareManager(levelGifts); }};
Slot<Activity_GrowingFund> fund{[] { return UI_welfareManager(levelFund); }};
// The constructor of WelfareTab registers the address of each element, so the tabs must stay where
// they are for the whole run.
const WelfareTab tabs[] = {{login, "累计登录", loginDays, [] { return loginDays.open(); }},
                           {levelGifts, "等级礼包", gifts, [] { return gifts.open(); }},
                           {levelFund, "成长基金", fund, [] { return fund.open(); }}};

}  // namespace
