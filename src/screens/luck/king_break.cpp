// King's breakthrough: each attempt spins a wheel of events, and draws another reward of the present stage.
#include "screens/luck/king_break.h"

#include <cmath>

#include "base/screen.h"
#include "engine/change.h"
#include "engine/pages.h"
#include "screens/dialogs.h"
#include "screens/kit/lone_activity.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/slots.h"
#include "screens/shop.h"
#include "state/items.h"
#include "state/king_break.h"
#include "state/per_sign_in.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{20, White}, white18{18, White}, green{20, Green}, green18{18, Green};

constexpr const char* inMotion = "物品抽取中，请稍后处理";

// One flag for each kind of attempt, because ten at once cost ten times as much and deserve their
// own consent.
PerSignIn<bool> oneAtOnce, tenAtOnce;

int activityOf(int pageType) { return runningActivity(pageType, ActivityMenu::KingBreak); }

// Keeps the table's order, because nItemIndex counts into this list from 1. In an entry such as
// "1:3001:5:20" the second field is the item and the third the count, giving five of item 3001.
std::vector<Reward> rewardsOf(int stage) {
  std::vector<Reward> rewards;
  const Cell list = mydb_passthroughlist_tbl[stage]["序号：物品ID：数量：概率"];
  for (const Cell entry : Split(list, "|")) rewards.push_back({Split(entry, ":")[1], Split(entry, ":")[2].number()});
  return rewards;
}

// Returns the wheel's rotation at which the event's sector is under the marker.
float angleOf(int event) {
  // Lists the sector of each event, from event 1. Event 4 is in sector 5, so (7 - 5) % 6 = 2 steps
  // of 60 make 120 degrees; event 3 in sector 1 needs 6 % 6 = 0. An unknown event gives 0.
  constexpr int sectors[] = {2, 3, 1, 5, 6, 4};
  constexpr int sector = 60;
  return event < 1 || event > std::ssize(sectors) ? 0 : static_cast<float>((7 - sectors[event - 1]) % 6 * sector);
}

class Activity_KingBreak : public LoneActivity {
 public:
  Activity_KingBreak()
      : LoneActivity("王者闯关", {.pageType = PageType::kingBreak,
                                  .closing = "close",
                                  .timeLeft = "time left",
                                  .news = "news",
                                  .ask = send_msg_2_199}),
        exchange(activityOf(PageType::kingBreakExchange)),
        hearts(valuesOf(mainId)["关键字1|key1"]),
        ingots(valuesOf(mainId)["关键字2|key2"]) {
    // These texts and the empty bar fill the page until the hero's record and the activity's
    // detail replace them.
    write("time left", white("剩余时间：") + green(g_GetActivitFormatTime(0)));
    write("costs", white("消耗  勇士之心") + green(hearts) + white("  元宝") + green(ingots));
    write("experience", "当前闯关经验：1/100");
    write("hint", white18("每次") + green18("参与闯关") + white18("，当前关卡奖励会") + green18("重新随机一种。"));
    widget<Image>("progress fill")->showLeft(0);
    layOut();

    onTap("rules", [this] { PushUI(UI_ActivityPumpkin_Explain(mydb_huodongzhu_tbl[mainId]["活动内容描述|text1"])); });
    onTap("recharge", [this] { leave(UI_payMain()); });
    onTap("exchange", [] { PushUI(UI_Activity_KingBreak_Exchange()); });
    onTap("try once", [this] { ask(Tries::one); });
    onTap("try ten", [this] { ask(Tries::ten); });
    onTap("claim", [this] { claim(); });
    onTap("skip", [this] {
      if (animating) return PushMsg(inMotion);
      skips = !skips;
      widget<Image>("skip")->wear(skips ? "check.on" : "check.off");
    });
    onTap("previous", [this] { turnTo(shown - 1); });
    onTap("next", [this] { turnTo(shown + 1); });
    onTap("back", [this] { turnTo(reached); });

    listen(kingBreakChanged, [this] {
      // While an attempt is unanswered or the wheel turns, the new stage and reward are held back,
      // since showing them would give away the result. Purse and points are updated at once.
      if (!waiting.running() && !animating) showClimb();
      showPurse();
      tellPoints(kingBreak->nScore);
      if (exchange) send_msg_28_59(menuOf(exchange), exchange);
    });
    listen(kingBreakTried, [this](const KingBreakTry& result) { tried(result); });
    listen(activityDetailTold, [this](int told) {
      // Details of other activities are told through the same event, so those are passed over
      // here.
      if (told != exchange) return;
      tellPoints(ActivityInfo->detail(told)->dbindexvalue);
      showDot();
    });
    listen(heroChanged, [this] { showPurse(); });
    // Stage 1 comes first because showClimb returns early while the hero has no level; without it
    // the page would have no stage drawn.
    showStage(1);
    showClimb();
    showPurse();
    showDot();
  }

  void draw(const ActivityDetailRecord& record) override { tellPoints(record.dbindexvalue); }

 private:
  void layOut() {
    const Ref<Pages> view = widget<Pages>("stages");
    for (const TableRow stage : mydb_passthroughlist_tbl) {
      const auto picture = make<Image>();
      picture->setSize(view->size());
      picture->show("res/UIEditor/Ostrel/wangzhe/di" + stage.key() + "guan.png");
      view->append(picture);
    }
    view->showBar(false);
    view->onTurn([this](int page) {
      // Pages count from 0 and stages from 1. A stage that is already shown is not drawn a second
      // time.
      if (page + 1 != shown) showStage(page + 1);
    });
    for (int slot = 0; slot < slots; ++slot) picture(nth("light", slot), "res/UIEditor/Ostrel/wangzhe/zhezhao1.png");
    for (int event = 1; event <= 6; ++event) {
      const std::string name = mydb_passthrougevent_tbl[event]["事件名称"];
      // The angle divided by 60 is the label's place on the wheel: event 1 at 300 degrees is
      // written to sector 5. The name is cut at its first "，"; without one, find returns npos and
      // substr keeps it whole.
      write(nth("sector", static_cast<int>(angleOf(event)) / 60), name.substr(0, name.find("，")));
    }
    hide({"glow", "word"});
    // The pulse runs for ever from here on; later code simply shows or hides the glow.
    widget("glow")->run(repeated(sequence({fadeTo(1, 128), fadeTo(1, 255)}), forEver));
    FUN_Shader_MIZI(widget("word"));
    // Must be read before the first reveal, which moves the word to the wheel and flies it back to
    // this place.
    landing = widget("word")->position();
  }

  // --- Stages and their rewards

  void turnTo(int stage) const {
    if (animating) return PushMsg(inMotion);
    // Stage 0 is ignored, which covers "back" before the hero's stage is known and "previous" on
    // stage 1. The upper end is kept by showStage, which hides "next" on the last stage.
    if (stage >= 1) widget<Pages>("stages")->turnTo(stage - 1);
  }

  void showStage(int stage) {
    shown = stage;
    const KingBreakRecord& climb = *kingBreak;
    // Trying and claiming belong to the hero's own stage and need nAwardTime above 0; claiming
    // also needs nCanGet. Other stages offer the way back instead.
    const bool present = stage == reached, able = climb.nAwardTime > 0;
    show({"try once", "try ten", "claim"}, present);
    showIf(!present, "back");
    showIf(stage > 1, "previous");
    showIf(stage < std::ssize(mydb_passthroughlist_tbl), "next");
    grey("try once", !able);
    grey("try ten", !able);
    grey("claim", !able || !climb.nCanGet);
    g_InitItemCell(*this, {.slots = inRow("slot1", 6), .scale = 0.9f}, rewardsOf(stage));
    // The mark belongs to the hero's stage, so other stages get 0, which clears the lights.
    shine(present ? drawn : 0);
  }

  void shine(int reward) const {  // rewards count from 1; 0: none
    for (int slot = 0; slot < slots; ++slot) showIf(slot + 1 == reward, nth("light", slot));
  }

  void showClimb() {
    const KingBreakRecord& climb = *kingBreak;
    // Level 0 means there is no climb to show yet, so the page keeps its starting texts.
    if (!climb.nLevel) return;
    const int wanted = mydb_passthroughlist_tbl[climb.nLevel]["关卡进度值"];
    const bool full = climb.nExp >= wanted;
    write("experience",
          white("当前闯关经验：") + markup(20, Yellow, full ? "MAX" : std::to_string(climb.nExp) + "/" + std::to_string(wanted)));
    // A full stage gives exactly 1 even if the experience exceeds what is wanted, and negative
    // experience counts as 0. With 30 of 100 the bar is filled to 0.3.
    const float share = full ? 1 : static_cast<float>(std::max(climb.nExp, 0)) / static_cast<float>(wanted);
    widget<Image>("progress fill")->showLeft(widget("progress fill")->size().width * share);
    // Set before either way of redrawing below, because showStage marks this reward.
    drawn = climb.nItemIndex;
    // Keeps the stage that the player is looking at.
    if (!changeTo(reached, climb.nLevel)) return showStage(shown);
    showPresent();
  }
  void showPresent() {
    // Turning the page is not enough: the turn handler skips a stage that is already shown, so
    // showStage is called directly as well.
    widget<Pages>("stages")->turnTo(reached - 1, 0);
    showStage(reached);
  }

  void showPurse() const {
    const KingBreakRecord& climb = *kingBreak;
    write("hearts held", white("当前勇士之心：") + green(climb.nTicktNum));
    write("ingots held", white("当前元宝：") + green(std::to_string(PlayerPool.getHero()->dwZhuGold)));
    write("claim text", climb.nAwardTime > 0 ? "领取奖励(" + std::to_string(climb.nAwardTime) + ")" : "领取奖励");
  }
  void tellPoints(std::int64_t held) const { write("points", white("当前积分：") + markup(20, Orange, std::to_string(held))); }
  void showDot() const { showIf(exchange && ActivityInfo->hasDot(exchange), "exchange dot"); }

  // Level and drawn reward together identify what a claim would bring; claim compares two such
  // pairs.
  static std::pair<int, int> climbed() { return {kingBreak->nLevel, kingBreak->nItemIndex}; }

  void claim() {
    if (animating) return PushMsg(inMotion);
    const std::vector<Reward> rewards = rewardsOf(kingBreak->nLevel);
    // The index counts from 1, so 0 means nothing has been drawn. The upper check protects the
    // lookup below when the table has fewer rewards.
    if (kingBreak->nItemIndex < 1 || kingBreak->nItemIndex > std::ssize(rewards)) return PushMsg("请先闯关之后再领取奖励");
    const Reward& reward = rewards[kingBreak->nItemIndex - 1];
    PushUI(UI_CommonTipBox(
        white("是否确认领取") +
            markup(20, itemColour(reward.itemId), itemName(reward.itemId) + "*" + numberText(reward.count.value_or(1))) +
            white("，领取完毕活动会恢复至初始状态"),
        {.onOk = whileOpen([this, agreed = climbed()] {
           if (waiting.running()) return PushMsg(inMotion);  // the answer to an attempt may bring another reward
           // The reward may have changed while the box was open. Then nothing is sent, and the
           // player is asked again about the new one.
           if (agreed == climbed()) send_msg_2_201();
           else claim();
         }),
         .align = Align::centre}));
  }

  // --- Tries

  void ask(Tries kind) {
    if (animating || waiting.running()) return PushMsg(inMotion);
    const bool ten = kind == Tries::ten;
    // Both prices scale with the number of tries: at 2 hearts and 50 ingots an attempt, ten cost
    // 20 and 500.
    const int times = ten ? 10 : 1;
    const std::string text =
        white("是否花费" + std::to_string(hearts * times) + "勇士之心和" + std::to_string(ingots * times) + "元宝参与闯关？") +
        (ten ? "\n\n" + markup(20, Red, "十连闯关自动跳过动画，中途不可中止！") : "");
    askUnless(ten ? tenAtOnce : oneAtOnce, text, whileOpen([this, kind] {
                // Checked again on consent, because an attempt may have started since the question
                // was put.
                if (animating || waiting.running()) return PushMsg(inMotion);
                // From here until tried stops it, this timer blocks further attempts and claims
                // and holds back showClimb.
                waiting = awaitAnswer(send_msg_2_200(kind));
              }),
              "勾选本次登陆不再提示");
  }

  void tried(const KingBreakTry& result) {
    if (animating) return;
    // Stopped before anything is shown, so that changes of the record are drawn again from now on,
    // unless the wheel spins.
    waiting.stop();
    // A change that came during the wait was not drawn, so a failed attempt still catches up with
    // the record.
    if (!result.succeeded) return showClimb();
    showPresent();  // the player may be looking at another stage
    const TableRow event = mydb_passthrougevent_tbl[result.event];
    // A single try spins unless the player skips animations. Ten tries, or a skipped one, set the
    // wheel at once and show the new climb directly.
    if (result.kind == Tries::one && !skips) return spin(event, angleOf(result.event));
    show({"glow"});
    widget("wheel")->setRotation(angleOf(result.event));
    showClimb();
    if (result.kind == Tries::one && event) PushMsg(event["事件名称"]);
  }

  // Spins the wheel for at least a second, until the event is under the marker.
  void spin(const TableRow& event, float target) {
    // Stays set until the last step of reveal. The stages are locked for the same time, so that
    // swiping cannot change the view under the animation.
    animating = true;
    widget("stages")->setTouchable(false);
    hide({"glow"});
    const Ref<Node> disc = widget("wheel");
    constexpr float speed = 540;  // degrees a second
    // Finds what is missing to the target after the first 540 degrees. From 0 to 120: 120 - 540 =
    // -420, fmod gives -60, plus 360 makes 300, so the way is 840 degrees, or 1.56 seconds. The
    // way stays between 540 and 900.
    const float rest = std::fmod(target - disc->rotation() - speed, 360.f);
    const float way = speed + (rest < 0 ? rest + 360 : rest);
    disc->run(sequence({rotateBy(way / speed, way), call([this, event, target] {
                          // Sets the plain angle, so that turns do not add up from spin to spin:
                          // 840 becomes 120.
                          widget("wheel")->setRotation(target);
                          reveal(event);
                        })}));
  }

  void reveal(const TableRow& event) {
    show({"glow"});
    showStage(shown);
    if (event) PushMsg(event["事件名称"]);
    const Cell name = event["飘字"];
    // A known event without a word picture has nothing to fly, so the next step follows
    // immediately.
    const float flight = event && !name ? 0 : 1;
    const Ref<Image> words = widget<Image>("word");
    words->setVisible(static_cast<bool>(name));
    if (name) words->show("res/UIEditor/Ostrel/wangzhe/" + name + ".png");
    // The word starts small at the wheel and grows on its way to its landing place. Its opacity is
    // reset because the previous reveal faded it out.
    words->setPosition(widget("wheel")->position());
    words->setScale(0.2f);
    words->setOpacity(255);
    words->run(together({moveTo(flight, landing), scaleTo(flight, 1)}));
    constexpr float fading = 2;
    root().run(sequence({wait(flight), call([this] {
                           // Taken before showClimb overwrites it, so that the running light sets
                           // out from the old reward.
                           const int before = drawn;
                           showClimb();
                           widget("word")->run(fadeOut(fading));
                           light = ::every(0.05, [this, at = before]() mutable {
                             // Steps through 1 to the number of rewards and round again: with six,
                             // 5 leads to 6 and 6 to 1. The max avoids a remainder by zero for a
                             // stage without rewards.
                             at = at % std::max(static_cast<int>(rewardsOf(shown).size()), 1) + 1;
                             shine(at);
                           });
                         }),
                         wait(fading), call([this] {
                           // The light has to stop first, or it would go on moving the mark that
                           // the last showClimb puts on the drawn reward. That call also draws
                           // changes that arrived during the animation.
                           light.stop();
                           hide({"word"});
                           animating = false;
                           widget("stages")->setTouchable(true);
                           showClimb();
                         })}));
  }

  void closed() override {
    // Closes the boxes and the exchange page that were opened from here, so that they do not
    // outlast this page.
    CloseUI_CommonTipBox4();
    CloseUI_CommonTipBox();
    CloseUI_Activity_KingBreak_Exchange();
  }

  static constexpr int slots = 6;
  const int exchange;          // main id of the activity that sells goods for points; 0: there is none
  const int hearts, ingots;    // price of one attempt
  int shown = 1, reached = 0;  // the stage in view, and the hero's stage, which is only updated after the wheel has stopped
  int drawn = 0;               // the reward that is marked, from 1; 0: none
  // While animating is set, tries, claims, page turns and the skip switch are refused, and record
  // changes are not drawn on the stage.
  bool skips = false, animating = false;
  Vec2 landing;  // the position of the event's name after its animation
  // The first runs while an attempt awaits its answer, the second moves the light during a reveal.
  Timer waiting, light;
};

Slot<Activity_KingBreak> page;
const ActivityOpener opener{ActivityMenu::KingBreak, [] { return page.open(); }};

bool waits() {
  // Without a level the hero's record says nothing yet, so the activity's own dot decides.
  const bool climb = kingBreak->nLevel ? kingBreak->waits() : ActivityInfo->hasDot(activityOf(PageType::kingBreak));
  return climb || ActivityInfo->hasDot(activityOf(PageType::kingBreakExchange));
}
// Both events are named because waits reads the activities' dots as well as the hero's climb.
const IconDot dot{HudIcon::kingBreak, waits, activitiesChanged, kingBreakChanged};

}  // namespace
