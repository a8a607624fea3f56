// The peak's dragon veins: the player places points that strengthen the hero, and chooses seals that change his skills.
#include <algorithm>
#include <ranges>

#include "base/globals.h"
#include "base/red_dots.h"
#include "base/request_end.h"
#include "base/screen.h"
#include "base/server_clock.h"
#include "screens/dialogs.h"
#include "screens/kit/side_buttons.h"
#include "screens/kit/tabs.h"
#include "screens/kit/text_row.h"
#include "screens/kit/tip_box.h"
#include "screens/kit/word_art.h"
#include "screens/peak.h"
#include "state/peak.h"
#include "state/skills.h"
#include "world/roles.h"

namespace {

// Lets the player spread peak points over the veins and put one seal on each skill, and shows the
// seals' effects on a second page. New points gather in the pending map of PeakDragon_Main and
// reach the server only through the save button; when the server tells the new points, the map is
// emptied. A seal is sent as soon as it is tapped. update() builds the rows anew from PeakInfo and
// the pending points, and the rows report taps back to the page.
constexpr Ink white{22, COLOR_RICH::White}, brightGold{22, COLOR_RICH::BGold}, red{22, COLOR_RICH::Red};

// What one row needs to draw itself. Saved and pending points are kept apart, because the row
// marks a vein with unsaved points by its colour.
struct Vein {
  int place;
  TableRow row;
  int saved, pending;
  bool hasPoints;  // whether there are free points

  // A limit of 0 means none, so such a vein is never full. With a limit of 50, 48 saved and 2
  // pending points fill it.
  bool isFull() const { return row["属性上限"] && saved + pending >= row["属性上限"]; }
};

class VeinRow : public Row<Vein> {
 public:
  // The row only reports its place. The page owns the pending points and decides what to do.
  explicit VeinRow(const std::function<void(int)>& add) : Row("巅峰龙脉1") {
    onTap("add", [this, add] { add(entry().place); });
  }
  void draw(const Vein& vein) override {
    picture("icon", "res/UIEditor/Ostrel/skillIcon/" + vein.row["属性icon"] + ".png");
    write("attribute", vein.row["属性名称"] + "：");
    const Attributes each = eachPoint(vein.row, PlayerPool.getHero()->job);
    constexpr std::string_view prefixes[] = {"物理 ", "魔法 ", "道术 "};
    const std::string_view colour = vein.pending ? COLOR_RICH::Orange : COLOR_RICH::White;
    std::string values, caps;
    // The prefixes are used only if there are exactly as many values, which also keeps the index
    // below within the array.
    const bool three = each.size() == std::size(prefixes);  // one value for each kind of attack or defence; they fill a line
    int i = 0;
    for (const auto& [type, amount] : each) {
      if (!values.empty()) values += "  ";
      if (three) values += prefixes[i++];
      // Shows the value as if the pending points were already saved: at 5 for each point, 10 saved
      // and 2 pending give 60.
      values += FormatAttrVal(type, amount * (vein.saved + vein.pending));
      caps += (caps.empty() ? "" : "  ") + FormatAttrVal(type, amount * vein.row["属性上限"].integer());
    }
    // Without a limit, the text collected above is dropped. Three values already fill a line, so
    // their limits go on the next one.
    caps = vein.row["属性上限"] ? (three ? "\n（上限 " : "（上限 ") + caps + "）" : "";
    write("value", markup(20, colour, values) + markup(18, COLOR_RICH::Gray, caps));
    grey("add", !vein.hasPoints || vein.isFull());
  }
};

constexpr int choices = 3;  // for each skill: no seal, or one of two
struct SealChoice {
  int skill, seal;  // seal 0: none
  TableRow row;     // the seal's row
  bool locked, chosen;
};

// Draws one skill with its choices. The group must hold as many entries as there are choices, the
// first being the one without a seal.
class SealRow : public Row<std::vector<SealChoice>> {
 public:
  SealRow() : Row("巅峰符印") {
    for (int i = 0; i < choices; ++i) {
      widget(nth("seal", i))->onTouch([this, i](Node&, const Touch& touch) { touched(i, touch); });
      widget(nth("seal", i))->setTouchable(true);
    }
  }
  void draw(const std::vector<SealChoice>& group) override {
    // The first choice has no table row, so the skill's name and the level that unlocks it come
    // from the first real seal.
    const TableRow& first = group[1].row;
    picture("skill", skillPicture(skill_table_index(group[0].skill, 1)["技能小图标编号|Skillssmalliconnumber"]));
    (group[0].locked ? FUN_Shader_HD : FUN_Shader_Close)(widget("skill"));
    write("skill name", group[0].locked ? "巅峰" + first["解锁巅峰等级"] + "解锁" : std::string(first["技能名称"]));
    for (int i = 0; i < choices; ++i) {
      const SealChoice& choice = group[i];
      // While the skill is locked no choice is bright, not even the one without a seal.
      const bool bright = !choice.locked && choice.chosen;
      picture(nth("seal", i), "res/UIEditor/Ostrel/fuyin/" + (choice.seal ? std::string(choice.row["符印ICON"]) : "wu1") +
                                  (bright ? "-1.png" : "-2.png"));
      (bright ? FUN_Shader_Close : FUN_Shader_HD)(widget(nth("seal", i)));
      showIf(choice.locked, nth("lock", i));
      showIf(bright, nth("frame", i));
    }
  }

 private:
  // A tap puts the seal on the skill. Holding it shows what it does.
  void touched(int place, const Touch& touch) {
    const SealChoice& choice = entry()[place];
    // A new touch forgets the last tip and starts the wait for the next one.
    if (touch.phase == Phase::began) {
      tip = {};
      // The choice is copied into the timer, since the row may have been given other data before
      // the 0.3 seconds are over.
      waiting = after(0.3, [this, choice, place] {
        tip = showTip(widget(nth("seal", place)),
                      choice.seal ? brightGold(choice.row["技能名称"]) + "\n" + choice.row["符印1描述"] : brightGold("无"), 240);
      });
      return;
    }
    // Small movements on the seal keep the wait running.
    if (touch.phase == Phase::moved && touch.inside) return;
    // Leaving the seal or lifting the finger ends the wait, so a short tap never shows the tip.
    waiting = {};
    if (touch.phase == Phase::moved) return;
    // If the tip was shown, lifting the finger just removes it and the seal is not changed. Only a
    // touch without a tip counts as a tap.
    if (tip) tip->remove();
    else if (touch.phase == Phase::ended && !choice.locked) send_msg_pbQueryPeakFuyinSet(choice.skill, choice.seal);
  }

  Timer waiting;
  NodeRef tip;
};

class PeakDragon_EffPreview : public Page {
 public:
  PeakDragon_EffPreview() : Page("王者锻造2") {
    onTap("close", [this] { close(); });
    writeDrawn(*this, "title", "符印效果", {"dianfeng/fuyinxiaoguo"});
    showSkill(0);
  }

 private:
  // Seals of the same skill share a number in the order column, so the map keeps one name for each
  // skill. showSkill() compares that column with the number of the tab, so the column has to count
  // up from 0 without gaps.
  static std::vector<std::string_view> skills() {
    std::map<int, std::string_view> names;  // names by the column for their order
    for (const TableRow& seal : sealsOf(PlayerPool.getHero()->job)) names.try_emplace(seal["排序"], seal["技能名称"]);
    const auto inOrder = std::views::values(names);
    return {inOrder.begin(), inOrder.end()};
  }
  void showSkill(int skill) const {
    const ListView effects = list("affixes");
    effects->clear();
    effects->setGap(6);
    for (const TableRow& seal : sealsOf(PlayerPool.getHero()->job))
      if (seal["排序"] == skill) effects->append(textRow("符印效果", seal["符印1描述"]));
  }
  Tabs tabs{*this, Tag("classes"), skills(), [this](int skill) { showSkill(skill); }};
};
Slot<PeakDragon_EffPreview> previewPage;

class PeakDragon_Main : public Page {
 public:
  PeakDragon_Main() : Page("巅峰龙脉") {
    hideHud();
    g_fillRoleAttrBtnList_RoleAttr(list("features"));
    onTap("close", [this] { close(); });
    onTap("preview", [] { PushUI(previewPage.open()); });
    onTap("cancel", [this] {
      // The points are already on their way, so taking them back on the screen would not undo
      // them.
      if (isSaving) return;
      pending.clear();
      update();
    });
    onTap("save", [this] {
      if (pending.empty()) return PushMsg("请先选择属性点");
      // While this is set, neither adding nor cancelling touches the pending points.
      isSaving = true;
      // An answer or a refusal releases the page. If the request ends in silence the server may
      // still have added the points, so the page stays held until it tells the points of this
      // type.
      sentBy([this] {
        send_msg_pbQueryPeakPointSet(type, pending);
      }).whenEnded(whileOpen([this](RequestEnd end) { isSaving = end.isSilent(); }));
    });
    onTap("reset", [this] { askToReset(); });
    listen(peakPointsChanged, [this](PeakPointType told) {
      // News about the other type leaves the pending points alone. The page is redrawn in either
      // case, because the tabs show dots for both types.
      if (told == type) {
        pending.clear();
        isSaving = false;
      }
      update();
    });
    listen(peakSealsChanged, [this] { drawSeals(); });
    // The countdown to the next reset has to move without any event.
    every(1, [this] { tellReset(); });
    update();
  }

  void update() override {
    const PeakPoints& points = PeakInfo->points[type];
    tabs.dot(EPPT_NORMAL, PeakInfo->points[EPPT_NORMAL].free() > 0);
    tabs.dot(EPPT_SEASON, isPeakSeason() && PeakInfo->points[EPPT_SEASON].free() > 0);
    int left = points.free();
    // Points that are placed but not saved are no longer free: with 5 free and 2 + 1 pending, 2
    // are left.
    for (const auto& [place, count] : pending) left -= count;
    write("free",
          markup(22, COLOR_RICH::Yellow, (type == EPPT_NORMAL ? "可用巅峰点数：" : "可用赛季点数：") + std::to_string(left)));
    std::vector<Vein> veins;
    for (const TableRow& row : veinsOf(type)) {
      // The place is the position in veinsOf(), and it is the key for both the saved and the
      // pending points. The order of those rows must therefore not be changed here.
      const int place = static_cast<int>(veins.size());
      veins.push_back({place, row, points.at(place), pending.contains(place) ? pending.at(place) : 0, left > 0});
    }
    list("veins").renew<VeinRow>(std::move(veins), {.gap = 8}, std::function([this](int place) {
                                   if (isSaving) return;
                                   // A place without pending points starts from 0.
                                   ++pending[place];
                                   update();
                                 }));
    drawSeals();
    tellReset();
  }

 private:
  void drawSeals() const {
    std::vector<std::vector<SealChoice>> skills;
    std::vector<TableRow> seals = sealsOf(PlayerPool.getHero()->job);
    // Brings the seals of one skill next to each other. The loop below depends on it, since it
    // compares a seal only with the last group.
    std::ranges::stable_sort(seals, {}, [](const TableRow& seal) { return std::pair<int, int>(seal["排序"], seal["符印ID"]); });
    for (const TableRow& seal : seals) {
      const int skill = seal["技能ID"], id = seal["符印ID"];
      const auto found = PeakInfo->fuyinselect.find(skill);
      // A skill without an entry has no seal, which is the same as seal 0.
      const int chosen = found == PeakInfo->fuyinselect.end() ? 0 : found->second;
      // A new skill opens a group with the choice of no seal, locked by the level that its first
      // seal needs. The skill's real seals copy that lock, so the group opens as a whole.
      if (skills.empty() || skills.back()[0].skill != skill)
        skills.push_back({{skill, 0, {}, PlayerPool.getHero()->peaklevel < seal["解锁巅峰等级"], chosen == 0}});
      skills.back().push_back({skill, id, seal, skills.back()[0].locked, chosen == id});
    }
    // SealRow reads a fixed number of choices, so shorter groups are filled up and longer ones
    // cut.
    for (std::vector<SealChoice>& group : skills) group.resize(choices);
    list("seals").renew<SealRow>(std::move(skills), {.gap = 8});
  }

  void tellReset() const {
    // Counted on the server's clock, as the time of the last reset is. A reset at 1000 with a
    // pause of 600 leaves 150 at 1450. Each type of points has its own pause.
    const double left =
        static_cast<double>(PeakInfo->points[type].lastReset) + globalValue(Global::peakResetCooldown).number() - server.clock();
    showIf(left <= 0, "reset");
    showIf(left > 0, "reset time");
    write("reset time", "重置时间：" + markup(20, COLOR_RICH::Green, formatTime(std::max(left, 0.))));
  }

  void askToReset() {
    // Never below 0, even if the limit is lower than the number of resets already made today.
    const int limit = globalValue(Global::peakResetsPerDay), left = std::max(0, limit - PeakInfo->points[type].resetsToday);
    // The type is copied into the answer, so the reset concerns the points that the question
    // named. The pause is kept in seconds and divided by 60 for the text.
    PushUI(UI_CommonTipBox(
        white(type == EPPT_NORMAL ? "是否重置巅峰点数" : "是否重置赛季点数") +
            white("\n每次重置冷却" + numberText(globalValue(Global::peakResetCooldown) / 60.) + "分钟\n每天最多重置") +
            red(std::to_string(limit)) + white("次，当前还可重置") + red(std::to_string(left)) + white("次"),
        {.onOk = [type = type] { send_msg_pbQueryPeakPointReset(type); },
         .align = Align::centre,
         .cancelText = "取 消",
         .okText = "确 定"}));
  }

  PeakPointType type = EPPT_NORMAL;
  std::map<int, int> pending;  // points by place, until they are saved
  bool isSaving = false;       // until the answer, no points are sent again, since the server would add them once more
  Tabs tabs{*this, Tag("tabs"), {"普通属性", "赛季属性"}, [this](int tab) {
              // Outside the season the tab jumps back, and type and pending points stay as they
              // were.
              if (tab == EPPT_SEASON && !isPeakSeason()) {
                tabs.choose(EPPT_NORMAL);
                return PushMsg("当前为休赛期，赛季属性无法调整");
              }
              type = tab == EPPT_SEASON ? EPPT_SEASON : EPPT_NORMAL;
              // A place means a different vein in the other type, so pending points cannot be
              // carried over.
              pending.clear();
              list("veins")->toStart();
              update();
            }};
};

Slot<PeakDragon_Main> page;
const RedDot dot{"g_PeakDragon_MainRedState", hasPeakPoints};

}  // namespace

NodeRef UI_PeakDragon_Main() { return page.open(); }
