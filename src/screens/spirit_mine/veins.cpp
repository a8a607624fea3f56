// The page on which the hero digs for stones, one vein at a time or automatically.
#include "base/covered.h"
#include "base/globals.h"
#include "base/request_end.h"
#include "base/screen.h"
#include "engine/image.h"
#include "screens/kit/button_words.h"
#include "screens/spirit_mine/tabs.h"
#include "state/death.h"
#include "state/spirit_mine.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{18, White}, green{20, Green}, yellow{18, Yellow};

const std::string pictures = "res/UIEditor/Ostrel/lingshikuangmai/";

// Digging goes one way round: a tap or the timer only sends a request, and the hit arrives later
// through mineDug, whose position strike() animates before the vein is redrawn as empty. MineInfo
// holds which veins are dug; the page keeps no copy of that, only the player's options.
class Veins : public MineTab {
 public:
  Veins() : MineTab("灵石矿脉1") {
    const auto cost = [](Global price, const char* unit) { return "挖掘消耗：" + green(globalValue(price) + std::string(unit)); };
    write("ingot cost", cost(Global::ingotsPerVein, "元宝/次"));
    write("badge cost", cost(Global::badgesPerVein, "充值徽章/次"));
    write("about", white("活动期间，挖掘灵脉即可获得灵石，每次挖掘有几率获得") + yellow("2倍，3倍，5倍灵石。") +
                       white("灵石可在灵石商店兑换") + yellow("王者神剑，宝物宝箱，神装突破石") + white("等稀世物品，每天还有") +
                       yellow("排名好礼") + white("可领。"));
    onTap("for ingots", [this] { choose(forIngots); });
    onTap("for badges", [this] { choose(forBadges); });
    onTap("restore", [this] { restore(); });
    onTap("automatic", [this] {
      if (automatic.running()) stop();
      else start();
    });
    onTap("restores", [this] {
      resets = !resets;
      showOptions();
    });
    for (int position = 1; position <= mineVeins; ++position) onTap(nth("vein", position), [this, position] { dig(position); });
    died = heroDied.listen([this](const DeathRecord&, int) { stop(); });  // the player can't see or stop the digging any more
    dug = mineDug.listen([this](int position, int times) { strike(position, times); });
    // Nothing runs yet; this call puts the starting text on the button, as the two calls below
    // draw the options and veins for the first time.
    stop();
    showOptions();
    showStones();
  }

  void update() override {
    // Redraws all veins once, on the first update after the server's word. Later updates leave
    // them alone, since a full redraw would empty a vein before the pickaxe has landed on it.
    if (MineInfo->known && !std::exchange(known, true)) showStones();
    write("badges", "充值徽章剩余：" + green(PlayerPool.getHero()->nowBadge));
  }

 private:
  void choose(MineWay wanted) {
    way = wanted;
    showOptions();
  }
  void showOptions() const {
    const auto tick = [this](Tag box, bool on) { widget<Image>(box)->wear(on ? "check.on" : "check.off"); };
    tick("for ingots", way == forIngots);
    tick("for badges", way == forBadges);
    tick("restores", resets);
  }

  void showStone(int position) const {
    const bool empty = MineInfo->dug.contains(position);
    picture(nth("vein", position), pictures + (empty ? "zuanshi1.png" : "zuanshi2.png"));
    enable({nth("vein", position)}, !empty);
  }
  void showStones() const {
    for (int position = 1; position <= mineVeins; ++position) showStone(position);
  }
  // Empties the record that showStone(), dig() and digOn() read, then redraws, so that every vein
  // looks full and can be tapped again.
  void restore() const {
    MineInfo->dug.clear();
    showStones();
  }

  // Checks the price of a single dig in the chosen currency; a balance equal to the price is
  // enough. It also tells the player what is lacking, so callers can simply give up on false.
  bool checkPurse() const {
    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    const bool enough = way == forIngots ? hero->dwZhuGold >= globalValue(Global::ingotsPerVein)
                                         : hero->nowBadge >= globalValue(Global::badgesPerVein);
    if (!enough) PushMsg(way == forIngots ? "元宝不足" : "充值徽章不足");
    return enough;
  }

  // Taps less than half a second after the last accepted one are dropped. After a tap at 10.0, one
  // at 10.3 is ignored and doesn't prolong the rest, and one at 10.5 counts. Taps do nothing while
  // automatic digging runs.
  void dig(int position) {
    constexpr double rest = 0.5;
    if (runTime() - lastTap < rest) return;
    lastTap = runTime();
    const bool empty = MineInfo->dug.contains(position);  // a dug vein still looks full while the pickaxe swings
    if (!automatic.running() && !empty && checkPurse()) send_msg_2_145(position, way);
  }

  // Digs once at once and starts the timer only if that was possible, so the button never offers
  // to stop a digging that didn't begin.
  void start() {
    if (!digOn()) return;
    automatic = every(0.6, [this] {
      if (!isInSight(root()) || !digOn()) stop();  // the player must be able to see it and stop it
    });
    writeOnButton(*this, "automatic", "automatic text", "停止挖矿");
  }
  void stop() {
    automatic.stop();
    writeOnButton(*this, "automatic", "automatic text", "自动挖矿");
  }
  // Makes one automatic dig and returns false if digging can't go on. When all veins are dug, it
  // ends silently, or restores them first if the player has ticked that option.
  bool digOn() {
    if (MineInfo->dug.size() == mineVeins) {
      if (!resets) return false;
      restore();
    }
    if (!checkPurse()) return false;
    // The answer may come after the page has closed, so `open` is tested before anything of this
    // object is touched. The position -1 lies outside 1 to mineVeins and names no vein; mineDug
    // tells which one was hit.
    send_msg_2_145(-1, way).whenEnded([this, open = NodeRef(root())](bool answered) {
      if (open && !answered) stop();
    });
    return true;
  }

  // Shows the pickaxe hit a vein, and the stones gained.
  void strike(int position, int times) const {
    const NodeRef stone = widget(nth("vein", position));
    const auto put = [&](const std::string& name, Size size) {
      Held<Image> image = make<Image>();
      image->setSize(size);
      image->show(pictures + name + ".png");
      image->setPosition(stone->centre());
      stone->add(image, 5);
      return NodeRef(&*image);
    };
    constexpr float from = 80, degreesPerSecond = 312;
    const NodeRef axe = put("gaozi", {72, 72});
    axe->setRotation(from);
    // The axe turns from 80 degrees back to 0, which takes 80 / 312, about 0.26 seconds. Only then
    // is the vein shown as dug.
    axe->run(sequence({rotateBy(from / degreesPerSecond, -from), call([this, position, axe] {
                         showStone(position);
                         axe->remove();
                       })}));
    // Only these multiples have a gain picture here, such as 3bei.png for 3; other hits show just
    // the axe.
    if (times != 2 && times != 3 && times != 5) return;
    const NodeRef gain = put(std::to_string(times) + "bei", {96, 48});
    gain->run(sequence({moveBy(0.5f, {0, 100}), call([gain] { gain->remove(); })}));
  }

  // Read anew at each dig, so a change during automatic digging counts from the next one.
  MineWay way = forIngots;
  bool resets = false;
  bool known = MineInfo->known;  // whether the server has told which veins are dug
  double lastTap = 0;
  Timer automatic;
  Listening dug, died;
};

}  // namespace

std::unique_ptr<MineTab> mineVeinsTab() { return std::make_unique<Veins>(); }
