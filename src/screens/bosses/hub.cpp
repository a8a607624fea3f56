/*
 * Shows the bosses by kind in tabs, and starts the journey or the challenge to the selected one.
 * The kinds in hasFloors hand their tab to a FloorPage; the others fill a sorted list with details
 * beside it. Here choose sets up a tab, select picks a boss, portray draws what stays the same for
 * it, and update redraws badges, list and changing details when bossesChanged fires. The
 * FunctionOpener doesn't open the hub itself: it sends a message, and the page opens when
 * bossesTold brings the answer.
 */
#include <algorithm>
#include <cmath>
#include <numeric>

#include "base/levels.h"
#include "base/red_dots.h"
#include "base/request_end.h"
#include "base/screen.h"
#include "engine/sound.h"
#include "screens/bosses.h"
#include "screens/bosses/floors.h"
#include "screens/kit/link_action.h"
#include "screens/kit/monster_model.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/slots.h"
#include "screens/kit/tip_box.h"
#include "screens/kit/word_art.h"
#include "screens/world.h"
#include "state/boss_travel.h"
#include "state/bosses.h"
#include "state/function_gate.h"
#include "state/inscriptions.h"
#include "state/travel.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{20, White}, blue{20, Blue}, brightGold{20, BGold}, green{20, Green}, paleGold{20, PaleGold},
    paleGold18{18, PaleGold}, yellow{18, Yellow};

const RewardSlots slots{.slots = inRow("reward", 9), .scale = 0.75f};

constexpr char pictures[] = "res/UIEditor/Ostrel/boos/";
constexpr char exclamation[] = "</Tres/UIEditor/Ostrel/zhuangbei/gantanhao.png,0,-12,T/>";

// The tabs for the kinds of bosses. The names of a tab's widgets end with `kind`.
struct Tab {
  int kind;
  const char *name, *emblem = "", *rewards = "jipindiaoluo";
  bool hasRules = true;
};
constexpr Tab tabs[] = {{fieldBoss, "野外"},          {personalBoss, "个人", "", "jipindiaoluo", false},
                        {darkBoss, "暗系", "bossan"}, {illusionBoss, "幻境"},
                        {darkHallBoss, "未知暗殿"},   {ancientBoss, "远古", "yuangu", "bidingdiaoluo", false},
                        {timeSpaceBoss, "时空秘境"}};
// A kind without a tab leads to the first one, so the constructor can take whatever kind it is
// given.
const Tab& tabOf(int kind) {
  const auto found = std::ranges::find(tabs, kind, &Tab::kind);
  return found == std::end(tabs) ? tabs[0] : *found;
}
constexpr bool hasFloors(int kind) { return kind == illusionBoss || kind == darkHallBoss; }

std::string rulesOf(int kind) {
  // `owner` ends with the number 2, so whatever follows becomes the second point: the flight for
  // timeSpaceBoss, and otherwise the fragments, after which the flight is the third.
  const std::string owner = brightGold("1.对BOSS造成伤害的玩家将获得BOSS的“") + blue("归属权") + brightGold("”。\n2.");
  const std::string flight = green("Vip3") + brightGold("玩家可免费传送。");
  if (kind == timeSpaceBoss) return owner + flight;
  return owner + brightGold("对BOSS造成伤害的前") + green("10") + brightGold("名可以获得一块") + green("BOSS碎片") +
         brightGold("。\n3.") + flight;
}

std::string shownLevel(int boss) { return ReincarnationInfo.getShowLv(bossLevel(boss)).text; }

std::string standing(const BossState& boss) {
  const int id = boss.dwMonID;
  // This comes first, so a boss that is too strong shows the level it needs, whether it is there
  // or not.
  if (!canFace(id)) return markup(18, Red, "(" + shownLevel(id) + "级可挑战)");
  if (boss.dwType == ancientBoss) return isSummoned(id) ? paleGold18("(已召唤)") : yellow("(未召唤)");
  // A field boss also counts as there if g_goToShamBoss accepts its sham room, even while its own
  // time still runs.
  const bool there = boss.dwTime() <= 0 || (boss.dwType == fieldBoss && g_goToShamBoss(mydb_boss_tbl[id]["假副本id"]));
  return there ? paleGold18("(已刷新)") : yellow("(" + std::to_string(boss.minutes()) + "分钟后刷新)");
}

// Returns the bosses of a kind: first those that can be fought now, and last those that are too strong for the hero.
std::vector<int> bossesOf(int kind) {
  std::vector<int> bosses;
  for (const TableRow row : mydb_boss_tbl)
    if (row["BOSS类型|btBossType"] == kind && isForHero(row.key())) bosses.push_back(row.key());
  std::ranges::sort(bosses, {}, [](int boss) {
    const BossState* state = bossState(boss);
    // A boss without a state sorts among the waiting ones, with time 0 and so ahead of those that
    // still have time to wait.
    const int standing = state ? state->nIndex() : BossState::waiting;
    const bool byTime = state && standing != BossState::aboveHero && state->dwType != ancientBoss;
    // Compares from left to right: of two bosses with the same standing, the one with less time
    // left comes first, then the one with the lower level. The id at the end makes the order
    // definite, so equal bosses don't change places by chance between updates.
    return std::tuple(standing, byTime ? state->dwTime() : 0, bossLevel(boss), boss);
  });
  return bosses;
}

class BossMain_Enter;

class BossRow : public Row<int> {
 public:
  explicit BossRow(BossMain_Enter* hub) : Row("BOSS功能1"), hub(hub) {
    onTap("choose", [this] { select(); });
  }
  void draw(const int& boss) override;

 private:
  void select();
  BossMain_Enter* const hub;
};

class BossMain_Enter : public Page {
 public:
  BossMain_Enter(int kind, int boss) : Page("BOSS功能") {
    onTap("close", Sound::close, [this] { close(); });
    for (const Tab& tab : tabs)
      onTap(nth("tab", tab.kind), [this, &tab] {
        turnElsewhere();
        choose(tab.kind);
      });
    onTap("go", [this] {
      goToBoss(selected);
      showWorld();
    });
    onTap("challenge", [this] { challenge(); });
    onTap("tips", [this] { PushUI(UI_BossTips(selected)); });
    onTap("skills", [this] { PushUI(UI_BossSkillTips(selected, *widget("skills"))); });
    onTap("notices", [] { PushUI(UI_BOSSNoticeConfig_Main()); });
    onTap("rules", [this] { showTip(widget("rules"), rulesOf(chosen), 440); });
    listen(bossesChanged, [this] { update(); });
    forgetTransfer();  // cancels a transfer to a boss that hasn't happened yet
    choose(tabOf(kind).kind, boss);
    PlayOnlyOneEffect("res/sound/tiaozhanBOSS.mp3");
  }

  void update() override {
    const auto open = openBosses();
    for (const Tab& tab : tabs) {
      showIf(open[tab.kind] > 0, nth("badge", tab.kind));
      write(nth("open", tab.kind), std::to_string(open[tab.kind]));
    }
    if (floors) return floors->update();
    list("bosses").renew<BossRow>(bossesOf(chosen), {.gap = 8}, this);
    if (selected) describe();
  }

  void select(int boss) {
    selected = boss;
    // Drawn here and not in update, so that the model and the ring aren't built anew with each
    // bossesChanged.
    portray();
    update();
  }
  bool isSelected(int boss) const { return boss == selected; }

 private:
  void choose(int kind, int wanted = 0) {
    // Tapping the open tab keeps the selected boss or the FloorPage as it is.
    if (kind == chosen) return;
    chosen = kind;
    for (const Tab& tab : tabs) {
      const bool on = tab.kind == chosen;
      widget<Image>(nth("tab", tab.kind))->wear(on ? "tab.side.on" : "tab.side.off");
      write(nth("label", tab.kind), markup(22, on ? Yellow : White, tab.name));
    }
    // The root of the old FloorPage hangs in "content", so it is taken out before the next line
    // destroys its page.
    if (floors) floors->root().remove();
    floors = hasFloors(kind) ? std::make_unique<FloorPage>(kind) : nullptr;
    if (floors) widget("content")->add(Held<Node>(&floors->root()));
    showIf(!floors, "page");
    if (floors) return update();

    const Tab& tab = tabOf(kind);
    picture("emblem", *tab.emblem ? pictures + std::string(tab.emblem) + ".png" : "");
    picture("reward title", pictures + std::string(tab.rewards) + ".png");
    showIf(tab.hasRules, "rules");
    showIf(kind == ancientBoss, "ancient");
    show({"go"}, kind != personalBoss);
    show({"challenge"}, kind == personalBoss);
    const std::vector<int> bosses = bossesOf(kind);
    list("bosses").clear();
    const bool has = std::ranges::count(bosses, wanted) > 0;
    // 0 stands for no boss, so update leaves out describe if the tab is empty.
    selected = 0;
    showIf(!bosses.empty(), "details");
    if (bosses.empty()) update();
    else select(has ? wanted : bosses.front());
    // Comes after select, whose update has filled the list; before that there would be no row to
    // scroll to.
    if (has) list("bosses")->toRow(static_cast<int>(std::ranges::find(bosses, wanted) - bosses.begin()));
  }

  // Shows what doesn't change while a boss is selected.
  void portray() {
    const TableRow row = mydb_boss_tbl[selected];
    writeDrawn(*this, "name", row["BOSS名称|BossName"], {"boos/" + row["BOSS名称美术字"]});
    write("level", white("等级：") + markup(20, Yellow, shownLevel(selected)));
    const NodeRef place = widget("model");
    constexpr std::string_view light = "light";
    // The ring is a child of the place, so the one of the boss before has to go first, or they
    // would pile up.
    if (const NodeRef before = place->childNamed(light)) before->remove();
    if (const Cell ring = row["BOSS面板光圈"]) {
      // A ring of light that lies on the ground and turns.
      Node& flat = place->addNew<Node>();
      flat.name = light;
      flat.setPosition(place->size().width / 2, 24);
      // The flattening is on the outer node and the turning on the inner one. On a single node the
      // ellipse itself would turn and no longer seem to lie on the ground.
      flat.setScale(1.3f, 0.5f);
      Image& turning = flat.addNew<Image>();
      turning.show(pictures + ring + ".png");
      turning.setSize({288, 288});
      if (findPicture(turning.path())) turning.fitPicture();
      turning.run(repeated(rotateBy(2.4f, 360), forEver));
    }
    showBoss(*place, selected, 1 + row["BOSS模型缩放"] / 10000);
    g_InitItemCell(*this, slots, rewardsOfClass(row));
  }

  // Shows what may change every second.
  void describe() {
    const TableRow row = mydb_boss_tbl[selected];
    const bool strong = canFace(selected);
    if (chosen == personalBoss) {
      write("where", exclamation + paleGold("挑战要求:") + markup(20, strong ? Green : Red, shownLevel(selected) + "级"),
            Align::centre);
      write("challenge text", isSwept(selected) ? "扫 荡" : "挑 战");
      return grey("challenge", !strong);
    }
    const int page = row["进入地图需要解锁的铭文页"];
    std::string text = exclamation + paleGold("刷新地图:") +
                       brightGold(shownName(mydb_mapinfo_tbl[row["所在地图|boss_map_id"].integer()]["MapName"]));
    if (chosen == timeSpaceBoss)
      text += "\n" + paleGold("铭文系统") + blue("第" + std::to_string(page) + "页") + paleGold("全部解锁后可进入") +
              green("\n</S解锁铭文-解锁铭文-NoS/>");
    write("where", text, Align::left);
    const int wanted = row["献祭怪物数量"];
    // An ancient boss without an entry here isn't held back by its summoning below, though its
    // count then shows as 0.
    const auto slain = BossInfo->sacrifices.find(selected);
    const bool counted = slain != BossInfo->sacrifices.end();
    // Three things grey the button: a hero who is too weak, an ancient boss whose sacrifices are
    // counted but who isn't summoned yet, and for timeSpaceBoss an inscription page that isn't
    // unlocked.
    grey("go", !strong || (chosen == ancientBoss && counted && !isSummoned(selected)) ||
                   (chosen == timeSpaceBoss && !g_bInstriptionLock(page)));
    const BossState* state = bossState(selected);
    // Rounded up, so that the last part of a second still shows as 1 and not as ready.
    const double wait = state && (chosen == fieldBoss || chosen == darkBoss) ? std::ceil(state->nCD()) : 0;
    write("go text", wait > 0 ? white(numberText(wait) + "秒后可传送") : markup(26, Yellow, "前 往"));

    if (chosen != ancientBoss) return;
    // Capped at the wanted number: 12 sacrifices of 10 show as 10/10 with a full bar.
    const int shown = std::min(counted ? slain->second : 0, wanted);
    widget("summoned")->setLook(shown < wanted ? Look::grey : Look::plain);
    write("sacrifice count", std::to_string(shown) + "/" + std::to_string(wanted));
    const Ref<Image> bar = widget<Image>("sacrifices fill");
    bar->showLeft(bar->size().width * static_cast<float>(shown) / static_cast<float>(std::max(wanted, 1)));
    write("ancient text", row["远古BOSS文字描述"]);
  }

  void challenge() {
    const int monster = mydb_boss_tbl[selected]["怪物ID|dwMonsterID"];
    const bool sweeps = isSwept(selected);
    // A sweep is sent as 2 and leaves the hub open; a challenge is sent as 1 and closes it.
    send_msg_2_41(monster, sweeps ? 2 : 1);
    if (!sweeps) close();
  }

  int chosen = 0, selected = 0;
  std::unique_ptr<FloorPage> floors;
};

void BossRow::draw(const int& boss) {
  constexpr int known[] = {53100, 21567};  // tags of buttons that guides point at
  widget("choose")->tag = index() < 2 ? known[index()] : -1;
  widget<Image>("choose")->show(std::string(pictures) + (hub->isSelected(boss) ? "xuanzhongan.png" : "weixuanan.png"));
  write("name", markup(22, PaleGold, mydb_boss_tbl[boss]["BOSS名称|BossName"]));
  const BossState* state = bossState(boss);
  write("standing", state ? standing(*state) : "");
}
void BossRow::select() {
  if (!hub->isSelected(entry())) hub->select(entry());
}

Slot<BossMain_Enter> page{[] { return UI_BossMain_Enter(); }};

// Returns no node, because the page opens later, in `answered`. Without a kind it asks with 0.
const FunctionOpener opener{features::bosses, [](std::optional<int> kind) {
                              send_msg_2_11({.kind = kind.value_or(0)});
                              return NodeRef();
                            }};
// The name has to match the link that describe writes into the text for timeSpaceBoss. The hub
// closes only if the other panel did open.
const LinkAction unlocking{"解锁铭文", [](auto&) {
                             if (FunctionOpen.OpenPanelByFunctionId(features::inscriptions)) CloseUI_BossMain_Enter();
                           }};
const Listening answered = bossesTold.listen([](const BossQuestion& asked) {
  if (asked.noPanel || isLate()) return;
  // Brings the open hub above the window from which the player has asked. If the hero has died meanwhile, the hub is hidden: then
  // it closes, and the choice how to revive stays on top.
  if (page.visible()) page.uncover();
  else page.close();
  // A question about a kind needs a page built for it, so one that is already open goes first.
  if (asked.kind) page.close();
  PushUI(UI_BossMain_Enter(asked.kind, asked.boss));
});
const IconDot dot{HudIcon::bosses,
                  [] {
                    // Adds up the same numbers that the tabs show as badges.
                    const auto open = openBosses();
                    return std::accumulate(open.begin(), open.end(), 0);
                  },
                  bossesChanged};

}  // namespace

NodeRef UI_BossMain_Enter(int kind, int boss) { return page.open(kind, boss); }
void CloseUI_BossMain_Enter() { page.close(); }
