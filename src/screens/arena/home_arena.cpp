// The arena of the home server. A hero who beats a rival takes the rival's rank.
#include <algorithm>

#include "base/effects.h"
#include "base/request_end.h"
#include "base/screen.h"
#include "engine/sight.h"
#include "screens/arena.h"
#include "screens/dialogs.h"
#include "screens/kit/head.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/slots.h"
#include "screens/kit/waiting.h"
#include "state/contests.h"
#include "state/function_gate.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;
using Rival = ArenaRecord::Rival;

// Shown names begin with the player's server, but rivals from the hero's own server come without it.
std::string nameOf(const Rival& rival) {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  const std::string& shown = hero->strName;
  // If the hero is shown as "[S1]Ann" and his full name is "Ann", a rival "Bob" becomes "[S1]Bob".
  // A bracket in the rival's name means that the server is already there. The test with
  // ends_with() also keeps the subtraction of the sizes below from wrapping around.
  const bool hasArea = rival.name.find(']') != std::string::npos || !shown.ends_with(hero->fullname);
  return (hasArea ? "" : shown.substr(0, shown.size() - hero->fullname.size())) + rival.name;
}

class ArenaMainItem : public Row<Rival> {
 public:
  explicit ArenaMainItem(const Widgets* arena) : Row("竞技场1"), arena(arena) {
    onTap("challenge", [this] { challenge(); });
  }
  void draw(const Rival& rival) override {
    showHead(widget("head"), rival.job, rival.sex);
    write("name", markup(24, BGold, plainText(nameOf(rival))));
    write("rank", markup(20, BGold, "排名:" + std::to_string(rival.nowrank)));
    write("power", markup(20, BGold, "战力:" + std::to_string(rival.fightscore)));
  }

 private:
  // With attempts left the challenge goes out at once. Otherwise the player is first asked whether
  // to buy one.
  void challenge() const {
    // A copy, because the row may get another rival or vanish while the request or the question is
    // open.
    const Rival rival = entry();
    if (ArenaInfo->leftTime > 0) {
      // Keeps the player from replacing the rivals while the challenge is under way. The page's
      // update() sets the button again at the next arenaChanged.
      arena->grey("other rivals");
      sendMsg_7_53(rival.nowrank, rival.name).whenEnded([](bool answered) {
        if (!answered) arenaChanged();  // makes "other rivals" available again
      });
      return;
    }
    // Without a table row for the rank there is no price to ask for.
    if (!ArenaRecord::getTableIndex(ArenaInfo->rank)) return;
    // The price depends on the hero's rank, which may change while the question is open.
    const auto question = [] {
      constexpr int text = 1005;
      return StringReplace(mydb_systemmessage_tbl[text]["提示内容"], "%d",
                           ArenaRecord::getTableIndex(ArenaInfo->rank)["增加挑战次数元宝|needGold"]);
    };
    PushUI(UI_CommonTipBox(question, {.onOk =
                                          [rival] {
                                            // The daily attempts may have come back at midnight.
                                            if (ArenaInfo->leftTime > 0) return void(sendMsg_7_53(rival.nowrank, rival.name));
                                            // The purchase message names no rival, so the chosen
                                            // one is stored before it is sent.
                                            SaveChallengeData(rival.nowrank, rival.name);
                                            sendMsg_7_55();
                                          },
                                      .align = Align::centre}));
  }
  const Widgets* const arena;
};

class arenaMain : public Page {
 public:
  arenaMain() : Page("竞技场") {
    hideHud();
    onTap("close", Sound::close, [this] { close(); });
    onTap("other rivals", [] { askForArena(true); });
    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    showHead(widget("own head"), hero->job, hero->sex);
    write("own name", markup(24, BGold, plainText(hero->strName)));
    // A function of its own, so that a change of the hero rewrites this one text and leaves the
    // list of rivals alone.
    const auto tellPower = [this] {
      write("own power", markup(22, White, "战力：") + markup(22, Green, static_cast<double>(PlayerPool.getHero()->nFighting)));
    };
    tellPower();
    listen(heroChanged, tellPower);
    listen(arenaChanged, [this] {
      // Must come before update(), which hides the rank and the attempts while the page is
      // waiting.
      waiting.end();
      update();
    });
    listen(challenged, [this](bool won, int rank, const std::string& name) {
      PushMsg(won ? "挑战成功，当前排名：" + std::to_string(rank) : "挑战失败，再接再厉");
      const std::vector<Rival>& rivals = ArenaInfo->rivals;
      // The list may have changed since the challenge. If the rival is no longer in it, the player
      // gets only the short message.
      if (const auto rival = std::ranges::find(rivals, name, &Rival::name); rival != rivals.end()) tellBout(*rival, won, rank);
    });
    waiting.ask([] { askForArena(); }, ArenaInfo->rank > 0);
    update();
  }

  void update() override {
    const ArenaRecord& own = *ArenaInfo;
    show({"own rank", "attempts"}, !waiting);
    write("own rank", markup(22, White, "当前排名：") + markup(22, Yellow, own.rank));
    write("attempts", markup(22, White, "剩余挑战次数：") + markup(22, own.leftTime > 0 ? Green : Red, own.leftTime));
    g_InitItemCell(*this, {.slots = inRow("prize0", 3), .scale = 0.8f},
                   readRewards(ArenaRecord::getTableIndex(own.rank)["每日奖励"]));
    // At rank 1 with no rivals there is nobody else to ask for, hence the grey button and a text
    // of its own.
    const bool leads = own.rank == 1 && own.rivals.empty();
    write("nobody above", leads ? "您已位居榜首，静候他人挑战" : "暂无对手");
    // With rank 0 an empty list doesn't mean that there are no rivals, so the text stays hidden.
    showIf(own.rank > 0 && own.rivals.empty(), "nobody above");
    grey("other rivals", leads);
    comesIntoSight(*widget("rivals"));  // other rivals may have taken the places
    // The rows keep the pointer to this page, which they need to grey its button. They live in its
    // list, so the page must outlast them.
    list("rivals").renew<ArenaMainItem>(own.rivals, {.gap = 12}, static_cast<const Widgets*>(this));
  }

 private:
  // The fight itself isn't shown, so its result stays in view: who fought, how strong both are, and what it has changed.
  void tellBout(const Rival& rival, bool won, int rank) {
    // The old rank is taken from the record, so challenged has to be raised before the record gets
    // the new one. Otherwise the ranks would look unchanged.
    const int before = ArenaInfo->rank;
    show({"bout"});
    picture("outcome", won ? "res/UIEditor/Ostrel/jingjichang/shengli.png" : "res/UIEditor/Ostrel/jingjichang/shibai.png");
    // A lower number is the better rank: going from 12 to 9 is written "12 → 9", in green.
    const std::string ranks = rank == before ? "不变" : std::to_string(before) + " → " + std::to_string(rank);
    write("bout text",
          markup(20, White, won ? "战胜 " : "不敌 ") + markup(20, BGold, plainText(nameOf(rival))) +
              markup(20, White,
                     "\n战力 " + std::to_string(PlayerPool.getHero()->nFighting) + " 对 " + std::to_string(rival.fightscore)) +
              markup(20, rank < before ? Green : White, "　排名 " + ranks));
    if (won) widget("outcome")->add(load_Ani2D("Effect_Action/45037", 0, true)).setPosition(widget("outcome")->centre());
  }

  Waiting waiting{*this, "rivals"};
};

Slot<arenaMain> page;

const FunctionOpener opener{features::arena, [] { return UI_arenaMain(); }};

}  // namespace

NodeRef UI_arenaMain() { return page.open(); }
