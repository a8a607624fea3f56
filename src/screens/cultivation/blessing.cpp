// Two features that share a window with two tabs: the war god's blessing raises the hero's luck and ward by attempts that may
// fail, and the holy prayer grows in four places: three inside a ring, and the ring itself.
#include <algorithm>
#include <array>
#include <optional>

#include "base/colours.h"
#include "base/covered.h"
#include "base/effects.h"
#include "base/levels.h"
#include "base/per_login.h"
#include "base/red_dots.h"
#include "base/request_end.h"
#include "base/screen_stack.h"
#include "engine/action.h"
#include "engine/pages.h"
#include "engine/sight.h"
#include "engine/sound.h"
#include "screens/dialogs.h"
#include "screens/kit/glow.h"
#include "screens/kit/growth_page.h"
#include "screens/kit/level_beads.h"
#include "screens/kit/places.h"
#include "screens/kit/tabs.h"
#include "screens/kit/tip_box.h"
#include "screens/kit/word_art.h"
#include "state/cultivation.h"
#include "state/function_gate.h"
#include "state/known_items.h"
#include "state/per_sign_in.h"
#include "world/roles.h"

namespace {

constexpr Ink white{20, COLOR_RICH::White}, white22{22, COLOR_RICH::White}, brightGold{20, COLOR_RICH::BGold},
    brightGold22{22, COLOR_RICH::BGold}, green{20, COLOR_RICH::Green}, red{20, COLOR_RICH::Red};

constexpr int tracks = 2, levels = 9, prayers = 4, ring = 3, toCome = 4;
constexpr std::string_view trackNames[] = {"幸运", "守护"};

bool canBless();
bool isShown();  // whether one of the tabs is open and not covered
NodeRef openBlessing();
NodeRef openPrayer();

// Whether attempts at the blessing are repeated automatically. They also go on while the other tab is shown.
PerSignIn<bool> blessesByItself;
struct Attempts {
  bool goOn = false;  // from the first attempt until the player chooses a track or closes the window
  int latest = 0;     // number of the latest attempt
  Timer next;
};
PerLogin<Attempts> attempts;
Event<int, int> attempted;  // the track, and the number of levels that it has risen (or fallen, if negative)

int bestOf(int track) { return std::max(luck.level(track), luck.known(track, luck.level(highestEver + track))); }
std::string valueAt(int track, int level) { return "+" + std::to_string(luck.rules.row(track, level)["幸运值"].integer()); }

void attempt(int track);
void goOnSoon(int track) {
  attempts->next = after(1, [track] {
    const bool goesOn = *blessesByItself && attempts->goOn && isShown() && PlayerPool.getHero()->alive();
    if (goesOn && luck.canGrow(track)) attempt(track);
  });
}

void attempt(int track) {
  const int level = luck.level(track), best = bestOf(track), number = ++attempts->latest;
  attempts->goOn = true;
  attempts->next = {};
  send_msg_20_36(level + 1, track + 1).whenEnded([=](RequestEnd end) {
    if (end.refused || number != attempts->latest) return;
    if (end.answered) attempted(track, luck.level(track) - level);
    if (bestOf(track) == best) goOnSoon(track);  // the series goes on after a lost answer, and ends at a new best level
  });
}

void attemptRefused() { ++attempts->latest; }  // a refusal ends the series

// The place that the player has chosen on each tab, kept until he closes the window.
std::array<int, 2> lastPlaces{};
void leaveBoth() {
  lastPlaces = {};
  attempts->goOn = false;
}

// Opens the other tab. `leave` closes the present one and returns the place that was chosen on it. The closing page calls
// leaveBoth(), as if the player had closed the window, so turnTo() restores what leaveBoth() clears.
void turnTo(int tab, const std::function<int()>& leave) {
  std::array<int, 2> places = lastPlaces;
  const bool goesOn = attempts->goOn;
  places[1 - tab] = leave();
  lastPlaces = places;
  attempts->goOn = goesOn;
  PushUI(tab == 0 ? openBlessing() : openPrayer());
}

Tabs tabsOf(const Widgets& page, int chosen, std::function<int()> leave) {
  return Tabs(page, Tag("tabs"), {"武神祈福", "神圣祈福"}, [leave = std::move(leave)](int tab) { turnTo(tab, leave); }, chosen);
}

void showDots(const Tabs& tabs) {
  tabs.dot(0, canBless());
  tabs.dot(1, holyPrayer.canGrowAny());
}

// Shows on the open tab how an attempt has ended.
void tellOutcome(Node& page, bool success) {
  if (success) return flashWord(page, "res/UIEditor/Ostrel/wushen/chenggong.png");
  Image& banner = page.addNew<Image>();
  banner.setSize({360, 96});  // the size if the operator's files lack the picture
  banner.show("res/UIEditor/Ostrel/wushen/shibai.png");
  banner.fitPicture();
  banner.setPosition(page.centre() - Vec2{0, 25});
  banner.setOpacity(0);
  banner.run(moveBy(0.9f, {0, 50}));
  banner.run(sequence({fadeIn(0.45f), fadeOut(0.45f), call([gone = NodeRef(banner)] { gone->remove(); })}));
}

// A ring of beads for the levels of a track, with a lotus that floats in it.
class TrackRing : public Widgets {
 public:
  TrackRing() : Widgets("武神祈福2") {
    constexpr float floats = 30;
    widget("lotus")->moveBy(0, -floats / 2);
    riseAndFall(widget("lotus"), floats, 1);
  }
  Ref<Image> bead(int level) const { return beadOf(widget("beads"), level); }

  void draw(int reached, int best) const {
    showBeads(widget("beads"), levels, reached, {}, [=](int bead) { return bead < reached ? 45050 : bead < best ? 45048 : 0; });
    next->setPosition(bead(reached)->position());
    showGlow(next, reached == levels ? 0 : reached == levels - 1 ? 45049 : 45051);
    // The operator's animations tell reached and lost levels apart, on beads that all look alike.
    const bool alike = isDrawn("Effect_Action/45050") && isDrawn("Effect_Action/45048");
    for (int level = alike ? 0 : reached; level < best; ++level) {
      constexpr int faint = 120;
      bead(level)->wear(alike ? "bead.off" : "bead.on");
      if (!alike) bead(level)->setOpacity(faint);
    }
  }

  // Lets the bead of a lost level fall out of the ring.
  void drop(int lost) const {
    celebrateGrowth(bead(lost), 45058);
    Image& falling = widget("beads")->addNew<Image>();
    falling.wear("bead.on");
    falling.setSize(bead(lost)->size());
    falling.setPosition(bead(lost)->position());
    falling.run(moveBy(0.8f, {0, -72}));
    falling.run(sequence({fadeOut(0.8f), call([gone = NodeRef(falling)] { gone->remove(); })}));
  }

 private:
  const NodeRef next = widget("beads")->add(make<Node>(), 1);  // marks the next level, whose bead may show that it was lost
};

// Each track has a page with its ring. The player swipes between them.
class Bless : public GrowthPage {
 public:
  Bless()
      : GrowthPage(luck,
                   {"武神祝福",
                    Tag("close"),
                    Tag("growth"),
                    0,
                    Tag("features"),
                    {.act = "祈 福", .full = "已达最高祝福", .enough = COLOR_RICH::Green},
                    Sound::close},
                   [this] { attempt(place); }) {
    panel.widget("act")->tag = 13581;  // guides point at this tag
    onTap("automatic", [this] {
      *blessesByItself = !*blessesByItself;
      restsAfterTap(*widget("automatic"));  // so that a double tap doesn't start again what the first tap has stopped
      update();
    });
    listen(attempted, [this](int track, int change) {
      tellOutcome(root(), change > 0);
      const int level = feature.level(track);
      if (change > 0) celebrateGrowth(rings[track].bead(level - 1), 45057);
      if (change < 0) rings[track].drop(level);
    });
    for (const TrackRing& ring : rings) board->append(Held<Node>(&ring.root()));
    board->showBar(false);
    board->turnTo(lastPlaces[0], 0);
    board->onTurn([this](int track) {
      if (track != place) follow(track);
    });
    for (int track = 0; track < tracks; ++track) onTap(nth("to track", track), [this, track] { turn(track); });
    places.choose(lastPlaces[0]);
    choose(lastPlaces[0]);
  }

 private:
  int best() const { return bestOf(place); }

  void refused() override { attemptRefused(); }
  void closed() override { leaveBoth(); }

  void turn(int track) {
    follow(track);
    board->turnTo(track);
  }
  // Shows everything else for the track whose page is in view.
  void follow(int track) {
    attempts->goOn = false;
    places.choose(track);
    choose(track);
  }

  void drawArt() override {
    showDots(tabs);
    for (int track = 0; track < tracks; ++track) {
      places.draw(track, {.picture = track ? "skin/icon/shield.png" : "skin/icon/star.png",
                          .name = std::string(trackNames[track]),
                          .level = valueAt(track, bestOf(track))});
      const Ref<Label> name = places.cell(track).find<Label>("place name");
      if (showDrawn(*name, {track ? "wushen/shouhu" : "wushen/title"})) name->write("");
      rings[track].draw(feature.level(track), bestOf(track));
      showIf(track != place, nth("to track", track));
      showIf(bestOf(track) < levels && feature.canGrow(track), nth("track dot", track));
    }
    write("progress", white22("祈福进度：") + brightGold22(std::to_string(feature.level(place)) + "级") +
                          white22("    成功几率：") +
                          brightGold22(feature.full(place) ? "--" : feature.next(place)["成功率文字"].text()));
    write("description", feature.rules.row(place, feature.level(place) ? best() : std::min(best() + 1, levels))["幸运值描述"]);
    picture("automatic",
            *blessesByItself ? "res/UIEditor/Ostrel/zhuangbei/gouxuan2.png" : "res/UIEditor/Ostrel/zhuangbei/gouxuan1.png");
  }

  // The attributes follow the best level that the hero has ever reached, not the present one.
  GrowthStep step() const override {
    GrowthStep step = GrowthPage::step();
    const std::string name = std::string(trackNames[place]) + "值";
    step.now = name + valueAt(place, best());
    step.next = name + valueAt(place, best() + 1);
    step.gives = feature.gives(place, best());
    step.then = best() < levels ? std::optional(feature.gives(place, best() + 1)) : std::nullopt;
    step.stock = usualCosts();
    step.hint = place == 0 ? "祈福失败可能降低祈福进度，但不会降低已有幸运值。" : "祈福失败不会降低祈福进度";
    return step;
  }

  Tabs tabs = tabsOf(*this, 0, [this] {
    close();
    return place;
  });
  Places places{*this, "places", tracks, [this](int track) {
                  turn(track);
                  return true;
                }};
  const Ref<Pages> board = widget<Pages>("board");
  TrackRing rings[tracks];
};

class HolyBless : public GrowthPage {
 public:
  HolyBless()
      : GrowthPage(holyPrayer,
                   {"神圣祈福",
                    Tag("close"),
                    Tag("growth"),
                    Tag("beads"),
                    Tag("features"),
                    {.act = "祈 福", .full = "该部位已满级"},
                    Sound::close},
                   [this] { pray(); }) {
    onTap("of luck", [this] {
      showTip(widget("of luck"),
              white("幸运诅咒：被攻击时概率触发，触发时此次受到的伤害以对方") + brightGold("幸运值-1") + white("来计算伤害"));
    });
    onTap("of ward", [this] {
      showTip(widget("of ward"),
              white("守护诅咒：攻击时概率触发，触发时此次伤害以对方") + brightGold("守护值-1") + white("来计算伤害"));
    });
    listen(hasGrown, [this](FunctionId function, int refusal) {
      if (function != luck.rules.function) return;
      if (refusal) attemptRefused();
      update();
    });
    listen(attempted, [this](int, int change) { tellOutcome(root(), change > 0); });
    replaceStill(widget("drop"), 45158);
    places.choose(lastPlaces[1]);
    choose(lastPlaces[1]);
  }

 private:
  void pray() {
    constexpr int luckyEnough = 9;
    if (place != ring || PlayerPool.getHero()->nLucky >= luckyEnough) return sendHolyWish(place);
    PushUI(UI_CommonTipBox(
        white("您当前幸运属性还未达到") + red("9") + white("，建议优先使用") + green(itemName(luck.rules.row(0, 1)["消耗物品"])) +
            white("提升幸运属性，是否继续升级幸运诅咒属性？"),
        {.onOk = [] { sendHolyWish(ring); }, .onCancel = whileOpen([this] { turnTo(0, [this] { return leave(); }); })}));
  }
  int leave() {
    close();
    return place;
  }
  void closed() override { leaveBoth(); }
  void celebrate() override { celebrateGrowth(places.cell(raised), raised == ring ? 45157 : 45156); }
  bool shows(int /*prayer*/) const override { return true; }

  void drawArt() override {
    showDots(tabs);
    places.draw(toCome, {.name = "暂未开放", .grey = true});
    for (int i = 0; i < prayers; ++i) {
      const TableRow first = feature.rules.row(i, 1);
      const bool open = first["解锁等级"] <= PlayerPool.getHero()->dwLevel;
      const std::string picture = std::string("res/UIEditor/Ostrel/shenshengqifu/ball") + (i == ring ? "1.png" : ".png");
      places.draw(
          i,
          {.picture = open ? picture : "",
           .name = first["部位名称"],
           .level = open ? std::to_string(feature.level(i)) + "/" + std::to_string(feature.highest(i)) : "",
           .belongs = open ? "" : markup(18, COLOR_RICH::White, ReincarnationInfo.getShowLv(first["解锁等级"]).text + "级\n解锁"),
           .dot = feature.canGrow(i),
           .grey = !open});
    }
    showBeads(widget("beads"), feature.highest(place), feature.level(place));
  }

  // Shows the attributes of all places together.
  GrowthStep step() const override {
    GrowthStep step = GrowthPage::step();
    step.stock = {{items::blessedWater}, {items::holyPearl}};
    const Attributes all = feature.total();
    if (step.then) {
      if (!step.refusal.empty()) {  // the hero's level doesn't allow this place yet
        step.then = step.gives;
        step.next.clear();
      }
      for (const auto& [type, value] : step.gives) (*step.then)[type] -= value;
      *step.then += all;
    }
    step.gives = all;
    step.gives.try_emplace(ATAT_HOLYWARD);  // a button of the page explains it
    if (!feature.full(place) && !feature.rules.unlocked(place)) {
      step.hint = "外圈总祈福等级达到" + feature.next(place)["特殊部位解锁等级"] + "级解锁";
      step.offered = false;
    }
    return step;
  }

  Tabs tabs = tabsOf(*this, 1, [this] { return leave(); });
  Places places{*this, "places", prayers + 1, [this](int position) {
                  if (position == toCome) return false;
                  const int level = feature.rules.row(position, 1)["解锁等级"];
                  if (level > PlayerPool.getHero()->dwLevel) {
                    PushMsg(ReincarnationInfo.getShowLv(level).text + "级解锁该部位");
                    return false;
                  }
                  choose(position);
                  return true;
                }};
};

Slot<Bless> blessing;
Slot<HolyBless> prayer;
NodeRef openBlessing() { return blessing.open(); }
NodeRef openPrayer() {
  blessing.close();  // only one of the tabs can be open
  return prayer.open();
}
bool isShown() {
  const NodeRef page = blessing ? blessing.root() : prayer.root();
  return page && isInSight(*page);
}

bool canBless() {
  if (!FunctionOpen.GetbOpenByFunctionId(luck.rules.function)) return false;
  for (int track = 0; track < tracks; ++track)
    if (bestOf(track) < levels && luck.canGrow(track)) return true;
  return false;
}

// Opens the window, on the tab where the player has left it if it is open already.
NodeRef enter(bool toPray) {
  if (!blessing && !prayer) PlayOnlyOneEffect("res/sound/wushenqifu.mp3");
  return toPray || prayer ? openPrayer() : openBlessing();
}
const FunctionOpener ofBlessing{features::blessing, [](auto tab) { return enter(tab == 2); }};
const FunctionOpener ofPrayer{features::holyPrayer, [] { return enter(true); }};
const RedDot dot{"g_getBlessStatues", [] { return canBless() || holyPrayer.canGrowAny(); }};

}  // namespace
