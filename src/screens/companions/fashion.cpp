/*
 * Runs the page on which the hero's fashion is activated and then raised by attempts that gather a
 * blessing. FashionMain hands AttemptPage its texts, widget tags and the act of the main button,
 * then overrides what differs: drawArt() shows the look, step() fits the offer to the level, and
 * celebrate() and stepTaken() answer an attempt. Up to level 1 the button leads to activate(),
 * above that it sends an attempt. The present table row supplies the names, the pictures and
 * whether the blessing is cleared at midnight.
 */
#include <algorithm>

#include "base/red_dots.h"
#include "base/screen.h"
#include "engine/change.h"
#include "engine/picture.h"
#include "screens/bag.h"
#include "screens/companions.h"
#include "screens/companions/blessing_question.h"
#include "screens/companions/gear.h"
#include "screens/items.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/growth_page.h"
#include "screens/kit/hero_figure.h"
#include "screens/kit/level_beads.h"
#include "screens/kit/word_art.h"
#include "state/companions.h"
#include "state/function_gate.h"
#include "state/items.h"
#include "state/known_items.h"
#include "state/per_sign_in.h"
#include "world/roles.h"

namespace {

constexpr Ink white{22, COLOR_RICH::White}, white20{20, COLOR_RICH::White}, green{22, COLOR_RICH::Green},
    green20{20, COLOR_RICH::Green}, orange{20, COLOR_RICH::Orange}, red{20, COLOR_RICH::Red}, red22{22, COLOR_RICH::Red};

// Level 0 means no fashion, and level 1 has neither tier nor star. From level 2 on, ten stars make
// a tier.
constexpr int tierStars = 10, trial = 1;

// The partner page keeps a separate flag in its own unnamed namespace, so an answer there doesn't
// settle the question here.
PerSignIn<bool> neverAsk;

// Meant for level 2 and above: level 2 gives star 1, level 11 gives star 10, and level 12 starts
// again at star 1.
int starOf(int level) { return (level - 2) % tierStars + 1; }

// Tries three ways in turn: the charm in the bag, the activity panel, and at last a message. The
// page closes if the panel has opened.
void activate() {
  const Items goods = PackageInfo.getBagGoodsList();
  const auto charm = std::ranges::find(goods, items::lastingFashionCharm, &ItemRecord::dwBaseID);
  if (charm != goods.end()) return void(PushUI(UI_BagItem_GainAllBysItem(*charm)));
  if (g_OpenActivityPanel(ActivityMenu::Operate2, PageType::rechargeGoals)) return findScreen("FashionMain")->close();
  PushMsg("后续运营活动中可获得激活道具，敬请期待");
}

class FashionMain : public AttemptPage {
 public:
  FashionMain()
      : AttemptPage(fashion,
                    {"时装",
                     "close",
                     "growth",
                     "art",
                     "features",
                     {.act = "时装进阶", .full = "时装已达最高阶", .hint = "祝福值越高，升星成功率越高"}},
                    {.bar = "blessing fill",
                     .progress = "progress",
                     .automatic = "automatic",
                     .caption = "automatic text",
                     .start = "自动进阶",
                     .stop = "取消自动"},
                    [] {
                      if (fashion.level() <= trial) activate();
                      else send_msg_20_130();
                    }) {
    CloseUI_BagAll();
    onTap("close", [this] { leave(); });
    write("midnight", orange("本阶升星祝福值每天") + red("24点") + orange("清空"));
    write("trial hint", white20("使用") + green20("Tarnholm召唤符") + white20("可解锁其他高级外观以及进阶获得超额属性"));
    update();
  }

 private:
  // The row of the present level. Without a fashion, the first row describes the one to come.
  TableRow row() const { return feature.rules.row(0, std::max(feature.level(), 1)); }
  bool clearsAtMidnight() const { return row()["跨天重置"] == 1; }

  void leave() {
    // Nothing would be lost if the blessing outlives midnight or none is gathered, so the page
    // then closes without asking.
    if (!clearsAtMidnight() || feature.level(gathered) == 0) return close();
    askBeforeLeaving({neverAsk,
                      white("祝福值将在") + red22("24") + white("点清空，成功进阶可获得") + green("炫酷外观") + white("和") +
                          green("大量属性") + white("，是否继续升阶？"),
                      true},
                     whileOpen([this] { close(); }));
  }

  std::string nameOf(int level) const {
    const std::string called = feature.rules.row(0, std::max(level, 1))["时装名称"];
    if (level < 2) return called;
    // Level 13 gives tier (13 + 8) / 10 = 2 and star 2, so the name ends in "2阶2星".
    return called + " " + std::to_string((level + 8) / tierStars) + "阶" + std::to_string(starOf(level)) + "星";
  }

  void drawArt() override {
    AttemptPage::drawArt();
    const int level = feature.level();
    const std::string drawn = "shizhuang/" + row()["名称ID"];
    if (level <= trial) writeDrawn(*this, "name", nameOf(level), {drawn});
    else writeDrawn(*this, "name", nameOf(level), {drawn, "zuoqi/" + std::to_string((level + 8) / tierStars) + "jie"});
    showIf(level > trial, "stars");
    showIf(level > trial && !feature.full() && !feature.breaksThrough(), "attempts");
    showIf(level <= trial, "trial hint");
    showIf(clearsAtMidnight(), "midnight");
    if (level > trial) showBeadRow(widget("stars"), tierStars, starOf(level));

    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    const std::string look = row()[hero->sex == 0 ? "面板展示资源女" : "面板展示资源男"];
    const std::string path = "res/UIEditor/Ostrel/shizhuang/" + look + ".png";
    const NodeRef stand = widget("art");
    if (!findPicture(path)) {
      // Forgetting the look makes changeTo() below report a change once a picture is found again,
      // even for the same look. Otherwise the picture wouldn't be put back.
      shownLook.clear();
      return standInFashion(*hero, row()[hero->sex == 0 ? "面板模型外观女" : "面板模型外观男"], stand);
    }
    if (!changeTo(shownLook, look)) return;
    stand->removeChildren();
    Image& image = stand->addNew<Image>();
    image.show(path);
    image.fitPicture();
    // The smaller ratio keeps the whole picture inside the stand: 600 by 1000 in a stand of 300 by
    // 400 is scaled by 0.4, not 0.5.
    image.setScale(std::min(stand->size().width / image.size().width, stand->size().height / image.size().height));
    image.setAnchor({0.5f, 0});
    image.setPosition(stand->size().width / 2, 0);
  }

  GrowthStep step() const override {
    GrowthStep step = AttemptPage::step();
    const int level = feature.level();
    step.now = nameOf(level);
    step.stock = usualCosts();
    // nameOf() reads the first row for level 0 as well as for level 1, so comparing the two names
    // would show no progress. Hence the fixed text.
    step.next = level == 0 ? "1阶1星" : nextAfter(step.now, nameOf(level + 1));
    if (level <= trial) {
      step.costs.clear();
      step.gain = 0;
      step.act = "激活";
      step.hint = " ";
    } else if (feature.full()) {
      step.hint = " ";
    } else if (feature.breaksThrough()) {
      step.act = "突破";
      step.hint = green20(linkToGains(step.costs[0].item, "如何获得"));
    }
    return step;
  }

  // Celebrates each star, and a new tier with a second effect.
  void celebrate() override {
    const int star = starOf(feature.level());
    celebrateGrowth(beadOf(widget("stars"), star - 1), 45081);
    // Level 2 has star 1 too, but no tier lies below it. Level 12 is the first that counts as a
    // new tier.
    const bool newTier = star == 1 && feature.level() > trial + 1;
    if (newTier || feature.full()) celebrateGrowth(widget("art"), 45098);
  }

  // Shows the blessing that an attempt has brought. A breakthrough brings none.
  void stepTaken(bool /*grown*/) override {
    const int now = feature.level(brokenThrough);
    // changeTo() also stores the new count, so the next attempt is compared with this one.
    if (!changeTo(broken, now)) floatGain();
  }

  std::string shownLook;
  int broken = feature.level(brokenThrough);
};

Slot<FashionMain> page;
const FunctionOpener opener{features::fashion, [] { return page.open(); }};
// Being able to grow isn't enough for the dot: a breakthrough must be due, or the present row must
// have its 前端阶数 set.
const RedDot dot{"g_FashionStatus", [] {
                   const bool dotted = fashion.breaksThrough() || fashion.rules.row(0, fashion.level())["前端阶数"];
                   return hasFashion() && dotted && fashion.canGrowAny();
                 }};

}  // namespace

NodeRef UI_FashionMain() { return page.open(); }
