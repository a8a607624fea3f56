/*
 * Lets a fallen hero choose how to come back, in town or at the place of death. The heroDied event
 * opens a page whose buttons and countdown send their requests through waitFor(), which hides the
 * page until the request has ended. The answer doesn't close the page; that happens when
 * heroChanged finds the hero alive. What a revival on the spot takes depends on the map, a siege,
 * the hero's level and the roses in the bag: update() puts these cases into words and reviveHere()
 * acts on them, so change both together. A smaller page counts down the seconds that
 * heroRevivesSoon announces.
 */
#include <algorithm>
#include <cmath>

#include "base/globals.h"
#include "base/looks.h"
#include "base/request_end.h"
#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/guild_boss.h"
#include "screens/kit/countdown.h"
#include "screens/kit/dates.h"
#include "screens/kit/growth.h"
#include "screens/kit/scroll_arrows.h"
#include "screens/quests.h"
#include "screens/shop.h"
#include "screens/world.h"
#include "state/function_gate.h"
#include "state/items.h"
#include "state/known_items.h"
#include "state/per_sign_in.h"
#include "state/shop.h"
#include "state/sieges.h"
#include "world/map.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

constexpr Ink white{20, COLOR_RICH::White}, white22{22, COLOR_RICH::White}, white26{26, COLOR_RICH::White},
    green{20, COLOR_RICH::Green}, green22{22, COLOR_RICH::Green}, orange{20, COLOR_RICH::Orange},
    orange22{22, COLOR_RICH::Orange}, paleGold{22, COLOR_RICH::PaleGold};

int markHere() { return Map_GetNowMapData().nSpecialMark; }

// A feature that makes the hero stronger, which the page recommends.
struct Advice {
  FunctionId function;
  const char* picture;
};
// The order here only breaks ties: showAdvice() sorts a copy by the level at which each function
// opens.
constexpr Advice advice[] = {{features::dragonVeins, "longmai"},    {features::storyDungeons, "lilian"},
                             {features::enhancement, "wqqianghua"}, {features::washing, "xilian"},
                             {features::mounts, "zqjinhua"},        {features::gilding, "dujin"},
                             {features::blessing, "wushen"}};

// Two separate flags, so a player who no longer wants the temple's question is still asked before
// a rose is bought.
PerSignIn<bool> revivesAtOnce, buysAtOnce;

// The limit is inclusive: with a setting of 40, a hero of level 40 still revives for free and one
// of 41 doesn't.
bool revivesForFree() { return PlayerPool.getHero()->dwLevel <= globalValue(Global::freeRevivalLevel); }
int roses() { return PackageInfo.getBagItemNumNotInBaiTanWithoutTimeOut(items::rose); }

class JumpIcon : public Row<Advice> {
 public:
  JumpIcon() : Row("复活1") {
    root().onTap([this] { FunctionOpen.OpenPanelByFunctionId(entry().function); });
  }
  void draw(const Advice& shown) override {
    picture("picture", "res/UIEditor/Ostrel/fuhuo/" + std::string(shown.picture) + ".jpg");
    if (PlayerPool.getHero()->dwLevel < FunctionOpen.GetFunctionOpenLevel(shown.function)) FUN_Shader_HD(root());
    else FUN_Shader_Close(root());
  }
};

class DieAndRelive : public Page {
 public:
  // The label's own text is read here because the first update() may overwrite it. During a siege,
  // update() puts it back.
  DieAndRelive(const DeathRecord& death, int mapMark)
      : Page("复活"), choice(widget<Label>("cost")->text()), soon(mapMark == MapMark::quickRevival) {
    HeroRecord& hero = *PlayerPool.getHero();
    // The record has to say dead before heroChanged is heard below, or the listener could close
    // the page at once.
    hero.nNowHp = 0;
    hero.state = "die";
    HideAllUI();
    CloseUI_MissonCollection();

    // A non-zero only_id words the killer as a player, zero as a monster.
    if (death.timeDie)  // 0: the cause isn't known
      write("cause", markup(22, COLOR_RICH::Red,
                            "死亡时间:" + dateText(death.timeDie, "%Y年%m月%d日%H点%M分%S秒") + "\n" +
                                (death.only_id ? "您被玩家" : "您被怪物") + plainText(death.szKillName) + "击败了"));
    write("advice hint", paleGold("您可以通过以下途径强化自己"));
    showAdvice();
    update();

    onTap("mask", [] { PushMsg("请先复活您的角色！"); });
    onTap("town", Sound::close, [this] { revive(ReviveAt::town); });
    onTap("here", Sound::close, [this] { reviveHere(); });
    listen(itemsChanged, [this] { update(); });
    listen(functionsChanged, [this] { list("advice")->refresh(list("advice")->count()); });
    listen(mapEntered, [this] { update(); });  // the map may only be told after the death
    listen(heroChanged, [this] {
      if (PlayerPool.getHero()->alive()) return close();
      update();
    });

    // The mark that came with the death decides this, not markHere(): ten seconds and then revival
    // in place on a quickRevival map, otherwise a hundred and then town.
    count(soon ? 10 : 100);
  }

  void update() override {
    const int mark = markHere();
    const bool atSite = mark == MapMark::temple || mark == MapMark::revivalSite;
    write("town text", white26(atSite ? "复活点复活" : "回城复活"));
    write("here text", white26(isWhereSiegesAre()                                           ? "复活点复活"
                               : mark == MapMark::temple || revivesForFree() || roses() > 0 ? "原地复活"
                                                                                            : "购买并复活"));
    // The temple comes before the free level here and in reviveHere(), so there even a hero of low
    // level pays ingots.
    if (mark == MapMark::temple)
      write("cost", white("消耗") + orange(numberText(globalValue(Global::templeRevivalPrice)) + "元宝") + white("可原地复活"));
    else if (isWhereSiegesAre()) write("cost", choice);
    else if (revivesForFree())
      write("cost", green("您的等级不高于" + globalValue(Global::freeRevivalLevel) + "级，可免费原地复活"));
    else
      write("cost", white("消耗一朵") + markup(20, itemColour(items::rose), linkToGains(items::rose, itemName(items::rose))) +
                        green("(" + std::to_string(roses()) + "/1)") + white("可原地复活"));
  }

 private:
  // Undoes the constructor's HideAllUI().
  void closed() override {
    CloseUI_CommonTipBox4();  // the question whether to pay for the revival is obsolete
    ShowAllUI();
  }

  // Starts the countdown, after which the hero revives automatically.
  void count(int seconds) {
    ending = countDown(
        seconds,
        [this](int left) {
          write("countdown", markup(20, COLOR_RICH::Red, left - 1) + white(soon ? "秒后自动原地复活" : "秒后自动回城复活"));
        },
        [this] {
          // Set before the request goes out, because the callback in waitFor() reads it to decide
          // on a new countdown.
          timeIsUp = true;
          revive(soon ? ReviveAt::place : ReviveAt::town);
        });
  }

  void showAdvice() {
    std::vector<Advice> sorted(std::begin(advice), std::end(advice));
    std::ranges::stable_sort(sorted, {}, [](const Advice& entry) { return FunctionOpen.GetFunctionOpenLevel(entry.function); });
    list("advice").show<JumpIcon>(std::move(sorted), {.gap = 26});
    showScrollArrows(*this, "advice");
  }

  // Asks for the revival. The page is hidden until the answer and closes when the hero is alive. If the server refuses, the
  // player can try again.
  void revive(ReviveAt where) { waitFor(SendMsg_7_9(where)); }

  // A siege overrides everything else. Then come a boss that belongs to another guild, the
  // temple's price and maps that refuse, and only after these may a rose be used or bought.
  void reviveHere() {
    const int mark = markHere();
    if (isWhereSiegesAre()) return revive(ReviveAt::revivePoint);
    const int owner = getNowClanID();
    if (mark == MapMark::guildBoss && owner != 0 && owner != PlayerPool.getHero()->ClanID)
      return PushMsg("您不是该BOSS所属行会成员，无法原地复活");
    if (mark == MapMark::temple)
      return askUnless(
          revivesAtOnce,
          white22("是否消耗") + orange22(numberText(globalValue(Global::templeRevivalPrice)) + "元宝") + white22("原地复活？"),
          whileOpen([this] { waitFor(SendMsg_7_9(ReviveAt::place)); }), "本次登录不再显示");
    if (mydb_mapinfo_tbl[Map_GetNowMapData().MapID]["原地复活|btCanReliveNow"] != 0) return PushMsg(1010);
    if (revivesForFree() || roses() > 0) return revive(ReviveAt::place);
    buyRose();
  }

  // Nothing happens if the rose isn't sold for ingots. The money is compared when the player
  // agrees, not when the question opens, since it may have changed by then; having exactly the
  // price is enough.
  void buyRose() {
    const TableRow goods = soldForIngots(items::rose);
    if (!goods) return;
    const std::int64_t cost = goods["商品现价|nCurrCost"];
    askUnless(buysAtOnce,
              green22("[" + itemName(items::rose) + "]") + white22("道具不足,是否消耗") +
                  paleGold(numberText(static_cast<double>(cost)) + "元宝") + white22("购买?"),
              whileOpen([this, cost, id = int(goods.key())] {
                if (PlayerPool.getHero()->dwZhuGold < cost) return askToRecharge();
                waitFor(SendMsg_4_19(id, 1, true));
              }),
              "本次登录不再显示");
  }

  // Requests for a revival and for a rose both pass here. Hiding the page keeps its buttons from
  // sending a second request before the first has ended. If the countdown caused the request,
  // timeIsUp is true and a new one of 10 seconds starts; after a tap on a button it is false and
  // the old countdown is left to run on.
  void waitFor(const Sent& sent) {
    root().setVisible(false);
    sent.whenEnded(whileOpen([this](bool) {
      root().setVisible(true);
      if (std::exchange(timeIsUp, false)) count(10);  // the player may be away, so the countdown starts again
    }));
  }

  const std::string choice;  // the layout's text about the choice between town and revival point
  const bool soon;
  bool timeIsUp = false;
  Timer ending;
};

class ReliveDJS : public Page {
 public:
  explicit ReliveDJS(int seconds) : Page("复活倒计时") {
    ending = countDown(
        seconds,
        [this](int left) {
          write("seconds", std::to_string(left));
          CloseUI_MissonCollection();
        },
        [this] { close(); });
    listen(heroChanged, [this] {  // another player may revive the hero before the end
      const bool lives = PlayerPool.getHero()->alive();
      if (fallen && lives) return close();
      fallen = !lives;
    });
  }

 private:
  // Closing needs a change from dead to alive. If the page opens before the record shows the
  // death, this starts as false, and a heroChanged with a living hero leaves the page open.
  bool fallen = !PlayerPool.getHero()->alive();
  Timer ending;
};

Slot<DieAndRelive> panel{[] { return panel.open(DeathRecord{.szKillName = "黑风寨主", .timeDie = 1'790'000'000}, 0); }};
Slot<ReliveDJS> countdown{[] { return countdown.open(15); }};

const Listening died = heroDied.listen([](const DeathRecord& death, int mapMark) {
  turnElsewhere();
  if (panel && !panel.visible()) panel.close();  // an old page that still waits for the last revival
  PushUI(UI_DieAndRelive(death, mapMark));
});
const Listening revives = heroRevivesSoon.listen([](int seconds) { PushUI(UI_ReliveDJS(static_cast<float>(seconds))); });

}  // namespace

NodeRef UI_DieAndRelive(const DeathRecord& death, int mapMark) { return panel.open(death, mapMark); }
void UpdateUI_DieAndRelive() { panel.update(); }
void CloseUI_DieAndRelive() { panel.close(); }
// Compares addresses, so only this one slot matches; showWorld() leaves that page open.
bool isChoiceHowToRevive(const SlotBase& screen) { return &screen == &panel; }
bool isRevivalAwaited() { return panel || countdown; }

// Rounds up so that a started second counts: 14.2 opens with 15 and 0.3 with 1. Zero or less opens
// nothing.
NodeRef UI_ReliveDJS(float seconds) { return seconds > 0 ? countdown.open(static_cast<int>(std::ceil(seconds))) : NodeRef(); }
void CloseUI_ReliveDJS() { countdown.close(); }
