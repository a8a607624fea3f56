/*
 * Shows a board of pieces that the hero turns for tickets, and a bar of prize pools that fills
 * with the turns of the whole server. Taps only send requests. The answers change the shared
 * animalChess state, and its signal leads to turned(), which compares that state with `faces`, the
 * pieces on the screen, and animates the difference. `stage` tells how far this has got. After the
 * last piece the finished board stays until its prizes have been shown; only then is the state put
 * away and the next board drawn.
 */
#include <algorithm>
#include <memory>

#include "base/effects.h"
#include "base/screen.h"
#include "base/server_clock.h"
#include "engine/image.h"
#include "screens/animal_chess/chess.h"
#include "screens/dialogs.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/lone_activity.h"
#include "screens/kit/part.h"
#include "screens/kit/suspense.h"
#include "screens/shop.h"
#include "state/activities.h"
#include "state/animal_chess.h"
#include "state/per_sign_in.h"
#include "state/vip.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{20, White}, green{20, Green}, paleGold{20, PaleGold};

constexpr const char* inMotion = "翻牌动画中，请稍后操作";
constexpr const char* notAgain = "本次登录不再显示";

struct Pool {
  const char* name;
  std::string_view colour;
};
// The index is the number of the pool, as in poolOpensAt. poolName() doesn't check it.
constexpr Pool poolNames[] = {
    {"迷你奖池", Green}, {"豪华奖池", Blue}, {"超级奖池", Purple}, {"至尊奖池", Orange}, {"斗兽争霸（限时）", Red}};
std::string poolName(int pool, int size = 20) { return markup(size, poolNames[pool].colour, poolNames[pool].name); }

// One for each question, so silencing one leaves the others.
PerSignIn<bool> flipAtOnce, redrawAtOnce, rechargeAtOnce;
PerSignIn<bool> skipsTurning;

class Activity_DouShou_Main : public LoneActivity {
 public:
  Activity_DouShou_Main()
      : LoneActivity("斗兽棋", {.pageType = PageType::animalChess, .menu = ActivityMenu::DouShou, .closing = "close"}) {
    // "55:10|5" means: recharging 55 ingots brings 10 tickets, and a ticket costs 5 ingots.
    std::vector<std::int64_t*> told{&rechargeFor, &ticketsForRecharge, &ticketPrice};
    const Cell ticketValues = values["关键字4描述"];
    for (const Cell group : Split(ticketValues, "|"))
      for (const Cell value : Split(group, ":"))
        if (!told.empty()) {
          // A number that isn't positive keeps the default but still uses up its target. "60:0|4"
          // gives 60, the default 10, and 4. So ticketPrice can't become 0, and buyTickets() may
          // divide by it.
          if (value > 0) *told.front() = value;
          told.erase(told.begin());
        }

    onTap("recharge", [this] { goRecharging(); });
    onTap("buy tickets", [this] { buyTickets(); });
    onTap("rules", [this] { PushUI(UI_ActivityPumpkin_Explain(mydb_huodongzhu_tbl[mainId]["活动内容描述|text1"])); });
    onTap("ranking", [this] {
      askForChessRanking(whileOpen([](std::vector<Record> players) { PushUI(UI_Activity_DouShou_Rank(std::move(players))); }));
    });
    onTap("exchange", [this] {
      if (exchange) PushUI(exchanging = UI_Activity_DouShou_Exchange());
    });
    onTap("redraw", [this] { redraw(); });
    onTap("buy board", [this] { buyBoard(); });
    // Must come before the calls below: showFaces() and update() index `cells` and `poolCells`,
    // which are filled here.
    layOut();
    askExchange();
    listen(activityDetailTold, [this](int) { tellExchange(); });
    listen(animalChessChanged, [this] { turned(); });
    every(1, [this] {
      tellTime();
      if (means.changed() && !exchanging) askExchange();  // an exchange may have become possible, or a new day has begun
    });
    animalChess->putAway();
    showBar(0);  // until the statistics service answers
    showFaces();
    showKnown();
    update();
    tellExchange();
    askForPlays();
  }

  void draw(const ActivityDetailRecord&) override { tellTime(); }
  void update() override {
    const DouShouRecord& state = *animalChess;
    // Without a value the server hasn't told the tickets yet, so nothing is written.
    if (!state.nTicket) return;
    write("tickets", white("当前拥有入场券：") + green(std::to_string(*state.nTicket) + "张"));
    // A board that has begun keeps its own pool even when the server moves on to the next one.
    // Before that the server's pool counts.
    const int shown = state.begun() ? state.nCurPool : state.nServerCurPool;
    for (int pool = 0; pool <= finalPool; ++pool)
      poolCells[pool]->write("pool name", poolName(pool, 18) + (pool == shown ? "\n" + markup(18, White, "进行中") : ""));
    if (light) light->setVisible(state.nServerCurPool == finalPool);
    // A new pool means that the bar is out of date. In the final pool tellTime() moves the bar by
    // the clock, so no count is needed.
    if (state.nServerCurPool != lastPool && state.nServerCurPool != finalPool) askForPlays();
    lastPool = state.nServerCurPool;
    const TableRow reward = mydb_doushou_tbl[state.nCurSuperAward];
    const bool won = state.begun() && state.nCanGet <= 0;
    iconIn(widget("super reward")).setVisible(state.begun() && reward);
    if (reward) iconIn(widget("super reward")).setItemData(reward["物品ID"], reward["物品数量"].number());
    write("super left", state.begun() ? white("个人可获取次数：") + green(std::to_string(state.nCanGet) + "次") : "");
    showIf(won, "used up");
    showIf(!state.begun(), "start hint");
    tellTime();
  }

 private:
  void layOut() {
    // Positions count from 1 and the vector from 0, hence `position - 1` wherever a cell is looked
    // up.
    for (int position = 1; position <= chessPieces; ++position) {
      const Widgets& cell = *cells.emplace_back(std::make_unique<Widgets>("斗兽棋子"));
      cell.picture("back", position % 2 ? "res/UIEditor/Ostrel/doushouqi/wen2.png" : "res/UIEditor/Ostrel/doushouqi/wen1.png");
      cell.onTap("piece", [this, position] { flip(position); });
      addPart(widget("board"), cell);
    }
    for (int pool = 0; pool <= finalPool; ++pool) {
      const Widgets& cell = *poolCells.emplace_back(std::make_unique<Widgets>("斗兽奖池"));
      cell.write("pool name", poolName(pool, 18));
      if (pool) cell.write("opens at", markup(18, Green, std::to_string(poolOpensAt[pool]) + "次"));
      cell.onTap("pool", [pool] { PushUI(UI_Activity_DouShou_ShowReward(pool)); });
      addPart(widget("pools"), cell);
    }
    const Held<Node> effect = load_Ani2D("Effect_Action/45133", -1);
    const NodeRef last = poolCells[finalPool]->widget("pool");
    effect->setPosition({last->size().width / 2, last->size().height * 1.5f});
    last->add(effect);
    light = NodeRef(&*effect);
  }

  // --- The pieces

  void showFace(int position) const {
    // Reads `faces`, not the server's board, so a piece can be redrawn at the right moment of its
    // animation.
    const NodeRef place = cells[position - 1]->widget("prize");
    const auto found = faces.find(position);
    place->setVisible(found != faces.end());
    cells[position - 1]->showIf(found == faces.end(), "back");
    if (found == faces.end()) return;
    const TableRow row = mydb_doushou_tbl[found->second];
    iconIn(place, 0.7f).setItemData(row["物品ID"], row["物品数量"].number());
  }
  void showFaces() {
    faces = animalChess->board;
    for (int position = 1; position <= chessPieces; ++position) showFace(position);
  }

  // Turns the pieces that have changed, one after the other.
  void turned() {
    if (isOver()) return update();  // the finished board stays until its prizes have been shown
    // `faces` takes the new board at once, but the screen follows only when showFace() runs for a
    // piece.
    const std::map<int, int> before = std::exchange(faces, animalChess->board);
    std::vector<int> changed;
    for (int position = 1; position <= chessPieces; ++position) {
      // A piece lying face down counts as 0. If {3: 12} becomes {3: 12, 7: 40}, only position 7
      // has changed.
      const auto in = [position](const std::map<int, int>& board) {
        const auto found = board.find(position);
        return found == board.end() ? 0 : found->second;
      };
      if (in(before) != in(faces)) changed.push_back(position);
    }
    update();
    const bool isLast = animalChess->allgot;
    // The last answer goes on even without changed pieces, as the next board is started from the
    // end of this path.
    if (changed.empty() && !isLast) return;  // only the tickets or the server's pool have changed
    // Only the pieces turned by this answer are counted, not those that were turned earlier on the
    // same board.
    const std::vector<RewardItem> won = isLast ? gainsOf(changed) : std::vector<RewardItem>();
    // Skipping applies only when the board is finished; pieces turned before that are still
    // animated.
    if (isLast && *skipsTurning) {
      for (const int position : changed) showFace(position);
      return sumUp(won);
    }
    // A piece takes 1/7 second to narrow and as long to widen again, and its face changes in
    // between, while it has no width. The third piece starts after 4/7 second, and seven take 2
    // seconds.
    constexpr float half = 1 / 7.f;
    float start = 0;
    for (const int position : changed) {
      cells[position - 1]->widget("piece")->run(
          sequence({wait(start), scaleTo(half, 0, 1), call([this, position] { showFace(position); }), scaleTo(half, 1, 1)}));
      start += 2 * half;
    }
    // Set before the timer starts. With turnsLast, isOver() already holds, so a change that
    // arrives during the animation can't replace the finished board.
    stage = isLast ? Stage::turnsLast : Stage::turns;
    // By now `start` is the length of all the animations together, so this runs when the last
    // piece has been turned.
    turning = ::after(start, [this, won] {
      if (isOver()) sumUp(won);
      else stage = Stage::rests;
    });
  }

  std::vector<RewardItem> gainsOf(const std::vector<int>& positions) const {
    std::vector<RewardItem> gains;
    for (const int position : positions) {
      const auto found = faces.find(position);
      if (found == faces.end()) continue;
      const TableRow row = mydb_doushou_tbl[found->second];
      const int item = row["物品ID"];
      // Equal items are joined: 10 and 20 of the same one become a single entry of 30.
      auto known = std::ranges::find(gains, item, &RewardItem::itemID);
      if (known == gains.end()) {
        constexpr int superReward = 3;
        // The count starts at 0, not empty, because it is dereferenced below. insert() returns a
        // valid iterator even if the vector has moved.
        known = gains.insert(known, {item, 0, row["是否超级奖励"] == 1 ? std::optional(superReward) : std::nullopt});
      }
      *known->itemNum += row["物品数量"].number();
    }
    return gains;
  }

  // isSummedUp keeps isOver() true while the prizes are on the screen, so the finished board stays
  // beneath them.
  void sumUp(const std::vector<RewardItem>& won) {
    stage = Stage::isSummedUp;
    const std::function<void()> startAgain = whileOpen([this] {
      stage = Stage::rests;
      // The state is put away before showFaces() copies the board from it.
      animalChess->putAway();
      showFaces();
      update();
      askForPlays();
    });
    // Without prizes there is no pop-up whose closing would start the next board, so it starts
    // directly.
    if (won.empty()) return startAgain();
    PushUI_RewardCommonTips(
        won, {.fn = startAgain, .title = white("当前棋局奖励已全部领完，领取完毕开始下一棋局！"), .onlyOnClose = true});
  }

  // Empty once the board has begun. Before that the hero is told which pool he is about to commit
  // to.
  static std::string opening() {
    return animalChess->begun()
               ? ""
               : white("棋局落子即代表本局开始\n您当前正在进行的") + poolName(animalChess->nServerCurPool) + white("的棋局\n");
  }

  bool isMoving() const { return stage == Stage::turns || stage == Stage::turnsLast; }
  bool isOver() const { return stage == Stage::turnsLast || stage == Stage::isSummedUp; }
  // Busy also covers the wait for an answer about the whole board, when nothing moves on the
  // screen yet.
  bool isBusy() const { return isMoving() || waiting.running(); }

  void flip(int position) const {
    if (isBusy()) return PushMsg(inMotion);
    // A piece that is already face up ignores the tap without a message.
    if (faces.contains(position)) return;
    if (animalChess->nTicket.value_or(0) <= 0) return PushMsg("入场券不足，请参加活动获取");
    const bool begun = animalChess->begun();
    const auto question = [position, begun] {  // obsolete once this piece was turned or the board has ended
      if (animalChess->board.contains(position) || (begun && !animalChess->begun())) return std::string();
      return opening() + white("是否花费1张入场券翻动这枚棋？");
    };
    const auto send = [position] { send_msg_28_100(position); };
    // Only later pieces can be turned without a question. The first one begins the board, so it is
    // confirmed each time.
    if (begun) return askUnless(flipAtOnce, question, send, notAgain);
    PushUI(UI_CommonTipBox(question, {.onOk = send, .align = Align::centre}));
  }

  void buyBoard() {
    if (isBusy() || isTurningPiece()) return PushMsg(inMotion);
    const int vip = values["文字1|text1"];
    if (PlayerPool.getHero()->VIPLevel < vip) return PushMsg(vipName(vip) + "才可以使用本功能哦！");
    const auto question = [] {  // a piece that is turned meanwhile lowers the price, and the last one ends the board
      // The price is one ticket for each piece still face down; with 3 turned it is chessPieces -
      // 3. It is worked out afresh with the question.
      const std::size_t left = chessPieces - animalChess->board.size();
      if (!left) return std::string();
      return opening() +
             white("是否花费" + std::to_string(left) + "张入场券翻动本局" + (animalChess->begun() ? "剩余所有棋子" : "所有棋子"));
    };
    // The tick is stored only when the hero confirms, and turned() reads it when the answer comes.
    PushUI(UI_CommonTipBox4(question, {.onRight = whileOpen([this](bool ticked) {
                                         *skipsTurning = ticked;
                                         waiting = awaitAnswer(send_msg_28_100());
                                       }),
                                       .ticked = *skipsTurning,
                                       .boxText = "跳过翻棋动画"}));
  }

  // --- Tickets, the super reward and the exchange

  void goRecharging() {
    askUnless(rechargeAtOnce,
              white("每充值" + std::to_string(rechargeFor) + "元宝可以获取" + std::to_string(ticketsForRecharge) +
                    "张入场券，超值划算！"),
              whileOpen([this] {
                close();
                PushUI(UI_payMain());
              }),
              notAgain);
  }

  void buyTickets() const {
    // With 1234 ingots and a price of 5 the hero can buy 246. The cap keeps the number within int;
    // below 1 he is sent to recharge.
    const int most = static_cast<int>(std::min<std::int64_t>(PlayerPool.getHero()->dwZhuGold / ticketPrice, 1'000'000));
    if (most < 1) return askToRecharge();
    PushUI(UI_CommonSlideTipBox(green("今日可购买次数无限制\n") + paleGold("您剩余元宝支持购买") + green(most) + paleGold("个"),
                                {.unitPrice = ticketPrice, .maxCount = most, .onOk = send_msg_28_101}));
  }

  void redraw() {
    if (isBusy() || isTurningPiece()) return PushMsg(inMotion);
    if (!animalChess->begun()) return PushMsg("当前棋局未开启，没有超级奖励进行刷新，请先进行开局!");
    const std::string question =
        white("是否放弃当前超级奖励，并花费" + values["关键字3|key3"] + "元宝进行棋局重置并刷新超级奖励？\n\n") +
        green("刷新后，会根据当前活动进度条读取的奖池，随机给一份全新的超级奖励！");
    askUnless(
        redrawAtOnce,
        [question, reward = animalChess->nCurSuperAward] {
          // `reward` is the super reward at the moment of the tap. If it has changed or the board
          // has ended since, the text is empty, because the question was about something that is
          // gone.
          return animalChess->begun() && animalChess->nCurSuperAward == reward ? question : "";
        },
        whileOpen([this] { waiting = awaitAnswer(send_msg_28_102()); }), notAgain);
  }

  void askForPlays() {
    askForServerPlays(whileOpen([this](int plays) {
      // The pool is checked when the answer arrives, as the final one may have begun meanwhile,
      // and its bar follows the clock.
      if (animalChess->nServerCurPool != finalPool) showBar(shareOfPlays(plays));
    }));
  }
  void showBar(float share) const {
    const Ref<Image> fill = widget<Image>("progress fill");
    fill->showLeft(fill->size().width * share);
  }

  void askExchange() const {
    // A main id of 0 means that no exchange is running.
    if (exchange) send_msg_28_59(ActivityMenu::DouShou, exchange);
  }
  void tellExchange() const {
    const ActivityDetailRecord* trade = ActivityInfo->detail(exchange);
    // Each bit is a reward: with 0110 claimable and 0010 already taken, 0100 remains and the dot
    // is shown. Without details of the exchange it is hidden.
    showIf(trade && trade->canAwardBit & ~trade->awardedBit, "exchange dot");
  }

  void tellTime() const {
    if (record().subid)
      write("countdown", markup(24, White, "活动倒计时：") + markup(24, Green, g_GetActivitFormatTime(record().secondsLeft())));
    constexpr int lasts = 15 * 60;
    // The seconds left of the 15 minutes after the pool changed. The number drops below 0 when the
    // time is over, and then the text is empty.
    const auto left = static_cast<int>(lasts + animalChess->nServerPoolChangeTime - server.time());
    const bool last = animalChess->nServerCurPool == finalPool;
    write("final seconds", last && left > 0 ? green(std::to_string(left) + "秒") : "");
    // The final pool fills the last fifth of the bar. With 450 of 900 seconds left the share is
    // 0.8 + 0.2 * 0.5 = 0.9, and the limit holds it at 1 afterwards.
    if (last) showBar(std::min(0.8f + 0.2f * (1 - static_cast<float>(left) / lasts), 1.f));
  }

  void closed() override {
    // The ticket pop-up opens above this page, so it is closed along with it.
    CloseUI_CommonSlideTipBox();
    animalChess->putAway();
  }

  const int exchange = runningActivity(PageType::animalChessExchange, ActivityMenu::DouShou);  // the main id of the exchange
  NodeRef exchanging;  // the exchange's page above this one, which asks the server itself
  Means means;
  const TableRow values = valuesOf(mainId);
  // Defaults for when the activity's text gives no positive number.
  std::int64_t rechargeFor = 55, ticketsForRecharge = 10, ticketPrice = 1;
  // `cells` is indexed by position - 1, `poolCells` by the number of the pool.
  std::vector<std::unique_ptr<Widgets>> cells, poolCells;
  std::map<int, int> faces;  // the pieces that are shown face up, by position: rows of doushou
  // A single turn goes from rests to turns and back. The end of a board goes through turnsLast and
  // isSummedUp before it rests again.
  enum class Stage { rests, turns, turnsLast, isSummedUp } stage = Stage::rests;
  const Suspense suspense{[this] { return isMoving(); }};
  // `waiting` runs while the server turns or replaces the whole board. A piece that is tapped meanwhile would begin the next one.
  Timer turning, waiting;
  NodeRef light;  // an effect on the last pool, visible while the server plays for it
  int lastPool = 0;
};

Slot<Activity_DouShou_Main> page;
const ActivityOpener opener{ActivityMenu::DouShou, [] { return page.open(); }};

}  // namespace
