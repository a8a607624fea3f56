#include <algorithm>
#include <ctime>
#include <map>

#include "base/bridge.h"
#include "base/effects.h"
#include "base/function_gate.h"
#include "base/map.h"
#include "base/record.h"
#include "base/red_dots.h"
#include "base/roles.h"
#include "base/screen.h"
#include "base/server_clock.h"
#include "base/settings.h"
#include "base/world.h"
#include "engine/scroll.h"
#include "screens/dragon_ridge.h"
#include "screens/events.h"
#include "screens/hud.h"
#include "screens/hud/icon.h"
#include "screens/hud/top_bead.h"
#include "screens/hud/top_icons.h"
#include "screens/maps.h"
#include "screens/quests.h"
#include "state/beads.h"
#include "state/contests.h"
#include "state/dragon_ridge.h"
#include "state/packs.h"
#include "state/timed_events.h"
#include "state/welfare.h"

namespace {

constexpr int iconBlock = 8313, modeButton = 14199;
constexpr int mapBox = 53798, mapName = 985, zone = 18532, coordinates = 10244, clockText = 18650,
              batteryBox = 5, battery = 44225;
constexpr int demonHallDot = 38296, lotteryDot = 44925, calendarDot = 23354, dailyDot = 18136, dailyCount = 41306, siegeDot = 63488,
              godWeaponDot = 18702, crossServerDot = 28481;
constexpr int siegeIcon = 56527, contestIcon = 33556, rechargeMapIcon = 5971;

// Where the rows begin, from the icon block's corner. They run to the left.
constexpr Vec2 rowStarts[] = {{-93, -12}, {-93, -97}, {-93, -12}, {-93, -97}, {87, -97}};
constexpr float pitch = 90;

// Two rows of icons. The player sees the beginning and draws the rest into view.
class Shelf {
 public:
  explicit Shelf(Node& block)
      : scroll(block.addNew<Scroll>()), corner(scroll.content().addNew<Node>()), more(block.addNew<Image>()) {
    scroll.setDirection(Scroll::Direction::horizontal);
    scroll.setPassing(true);
    scroll.showBar(false);
    scroll.setAnchor({0, 0});
    scroll.setSize({view.width, view.height});
    scroll.setPosition(home);
    more.wear("hud.fold.out");
    more.setSize({16, 32});
    more.setPosition(view.x - 4, view.y + view.height / 2);
  }

  Node& icons() const { return corner; }

  void fit(int columns) {
    const float width = std::max(view.width, pitch * static_cast<float>(columns));
    more.setOpacity(width > view.width ? 255 : 0);
    if (width == scroll.content().size().width) return;
    scroll.setContentSize({width, view.height});
    corner.setPosition(width - view.right(), -view.y);
    scroll.toEnd();
  }

  void park() {
    scroll.setPosition(parked);
    setVisible(false);
  }
  void leave() {
    slide({moveTo(0.2f, parked), call([this] { setVisible(false); })});
  }
  void come() {
    slide({wait(0.3f), call([this] { setVisible(true); }), moveTo(0.2f, home)});
  }

 private:
  void setVisible(bool visible) {
    scroll.setVisible(visible);
    more.setVisible(visible);
  }
  void slide(std::vector<Action> steps) {
    constexpr int sliding = 1;
    scroll.stopAction(sliding);
    scroll.run(sequence(std::move(steps)).tagged(sliding));
  }

  static constexpr Rect view{-588, -142, 540, 170};  // from the icon block's corner: six columns
  static constexpr Vec2 home{view.x, view.y}, parked{view.x, view.y + 220};
  Scroll& scroll;
  Node& corner;  // stands still when the rows grow, and the icons with it
  Image& more;   // further icons wait beyond the edge
};

constexpr TopIcon modeIcon{modeButton, IconRow::alone, 0, "swap", "切换", always, [] { g_changeBaseIconOrActivity(); }, {1070, 710}};

// What an icon says beside its name.
struct Note {
  int icon, label;
  std::string_view colour, words;
};
constexpr Note notes[] = {{33556, 40219, COLOR_RICH::BGold, "报 名"},
                          {15910, 26146, COLOR_RICH::Green, "激烈争夺中"},
                          {57957, 21707, COLOR_RICH::Green, "激烈PK中"}};

// Some icons follow rules of their own, whatever is asked for them.
bool decide(int tag, bool wanted, bool force = false) {
  const bool reviewed = UtiltityTool.iosDebug;
  switch (tag) {
    case 56527:
      return force ? wanted : !checkNextActicityIsGCZ();  // which has a button of its own then
    case 35792:
      return wanted && (force || g_getDailyMissitionState());
    case 17138:
      if (reviewed) Save_Local_Data(0, "fuliicon", "tag-17138");
      [[fallthrough]];
    case 30520:
    case 50020:
      return wanted && !reviewed;
    case 66352:
      return hasRedDot("g_update_welcomeGoHome_welfare_isShow");
    case 48975:
      return UtiltityTool.cid == 1181 && bridge().GetKeloGameCenterState() == 1;
    case 51638: {
      const int day = g_getOpenServerDays();
      return !reviewed && day > 0 && day <= 7 && PlayerPool.getHero()->dwLevel >= 60;
    }
    case 25782:
      return !reviewed && g_getOpenActivityByType(ActivityMenu::LimitTreasure_Loop, 177);
    default:
      return wanted;
  }
}

std::tm localTime() {
  const std::time_t now = server.time();
  return *std::localtime(&now);
}

class TopBar : public Page {
 public:
  TopBar() : Page("主界面UI3"), features(*widget(iconBlock)), activities(*widget(iconBlock)) {
    for (const TopIcon& icon : topIcons()) {
      Node& node = build(icon);
      node.onTap([&icon] { tapped(icon); });
      node.setVisible(decide(icon.tag, icon.there == always || isOpen(icon)));
      if (icon.dot && menuOf(icon)) showIf(ActivityInfo->hasDot(*menuOf(icon)), icon.dot);
      icons.push_back({&icon, &node});
    }
    activities.park();
    listen(functionsChanged, [this] {
      for (const auto& [icon, node] : icons)
        if (icon->there > 0) showIcon(icon->tag, isOpen(*icon));
    });
    listen(activitiesChanged, [this] {
      for (const auto& [icon, node] : icons)
        if (icon->there == onDemand && menuOf(*icon)) showIcon(icon->tag, isOpen(*icon));
    });
    listen(packsChanged, [this] { offerDownloads(); });
    for (Event<>* event : {&welfareChanged, &heroChanged}) listen(*event, [this] { tellWelfare(); });
    tellWelfare();
    RES_Init();
    offerDownloads();
    onTap(beadBall, openBead);
    for (Event<>* event : {&beadChanged, &heroChanged}) listen(*event, [this] { drawBead(*this); });
    drawBead(*this);
    build(modeIcon).onTap([this] { modeTapped(); });

    for (const Note& note : notes) {
      widget(note.icon)->find(iconNote)->tag = note.label;
      writeNote(widget<Label>(note.label), markup(15, note.colour, note.words));
    }
    for (const int icon : {39494, 31078}) adorn(icon, Create_Particle("ICLNlizi"), {0, -17});
    for (const int icon : {15910, 57957}) adorn(icon, load_Ani2D("Effect_Action/45006", -1));
    show({lotteryDot});
    showIf(hasRedDot("UI_AcrossServer_Slot"), crossServerDot);
    showCount(dailyDot, dailyCount, dailyRewardsToClaim());  // told before there was a HUD
    showIf(hasRedDot("UI_MagicWeaponMain"), godWeaponDot);
    showIf(hasRedDot("HuangChangMainUI"), siegeDot);
    showIcon(57957, hasRedDot("UI_ClanDiplomacy"));
    // Until the character has been there.
    showIf(g_getOpenServerDays() >= FunctionOpen.GetFunctionOpenDay(95) &&
               Load_Local_Data(1, "isOpenPandaemonium").empty(),
           demonHallDot);

    listen(mapEntered, [this] { followRidge(); });
    followRidge();

    onTap(mapBox, [] { PushUI(UI_WorldMap()); });
    every(everyFrame, [this] {
      if (std::exchange(outOfPlace, false)) arrange();
      followHero();
    });
    every(1, [this] { tellEvents(); });
    tellTime();
    every(10, [this] { tellTime(); });
  }

  // While the character hasn't had his reward, or packs are missing.
  void offerDownloads() {
    const bool offered = UtiltityTool.ablePatch || UtiltityTool.practiceWorld();
    showIcon(50020, offered && (!*DOWNLOAD_REWARD_STATUS || kilobytesNeeded(mapPacks) + kilobytesNeeded(appearancePacks) +
                                                                    kilobytesNeeded(effectPacks) > 0));
  }

  void tellWelfare() {
    if (std::exchange(firstGift, WelfareInfo->firstGift) != WelfareInfo->firstGift)
      showIcon(39494, WelfareInfo->firstGift != FirstGift::had);
    if (std::exchange(dailyOffer, offersDailyRecharge()) != dailyOffer) showIcon(44124, dailyOffer);
    if (std::exchange(rebateOffer, WelfareInfo->betaRecharge > 0) != rebateOffer) showIcon(6164, rebateOffer);
    showIf(hasRedDot("UI_FirstRechargeGift"), 1619);
    showIf(hasRedDot("UI_DailyRechrage_2"), 13548);
    showIf(hasRedDot("UI_welfareManager"), 25071);
  }

  void showIcon(int tag, bool visible, bool force = false) {
    for (const auto& [icon, node] : icons) {
      if (icon->tag != tag) continue;
      const bool shown = decide(tag, visible, force);
      const auto aside = putAside.find(tag);
      aside == putAside.end() ? node->setVisible(shown) : void(aside->second = shown);
    }
    outOfPlace = true;
  }

  // On the dragon ridge few features are of use. The others come back as they would be by then.
  void followRidge() {
    constexpr int stay[] = {29759, 30520, 25243, 33556};
    if (isOnDragonRidge() != putAside.empty()) return;
    for (const auto& [icon, node] : icons) {
      const bool isFeature = icon->row == IconRow::features1 || icon->row == IconRow::features2;
      if (!isFeature || std::ranges::count(stay, icon->tag)) continue;
      if (isOnDragonRidge()) putAside[icon->tag] = node->visible();
      node->setVisible(!isOnDragonRidge() && putAside[icon->tag]);
    }
    if (!isOnDragonRidge()) putAside.clear();
    outOfPlace = true;
  }

  void showCount(int dot, int label, int count) {
    showIf(count > 0, dot);
    if (count <= 0) return;
    const NodeRef ground = widget(dot);
    Ref<Label> number = ground->find<Label>(label);
    if (!number) {
      number = Ref<Label>(ground->addNew<Label>());
      number->tag = label;
      number->setStyle({1, 16, COLOR_RGB::White});
      number->setAlign(Align::centre);
      number->setVertical(Align::centre);
      ground->setSize({28, 28});
      number->setSize(ground->size());
      number->setPosition(0, ground->size().height);
    }
    number->write(std::to_string(count));
  }

  void showModeButton(bool visible) const {
    widget(modeButton)->setOpacity(visible ? 255 : 0);
    enable({modeButton}, visible);
  }
  void change(std::optional<bool> toFeatures) {
    if (g_ShieldFunc_MoLongLing() || g_getNowNodeMode() || toFeatures == showsFeatures) return;
    widget(modeButton)->run(rotateBy(0.4f, 360));
    (showsFeatures ? features : activities).leave();
    showsFeatures = !showsFeatures;
    (showsFeatures ? features : activities).come();
  }

 private:
  struct Icon {
    const TopIcon* icon;
    Node* node;
  };

  static const ActivityMenu* menuOf(const TopIcon& icon) { return std::get_if<ActivityMenu>(&icon.tap); }
  static bool isOpen(const TopIcon& icon) {
    if (icon.there > 0) return FunctionOpen.GetbOpenByFunctionId(icon.there);
    return menuOf(icon) && !ActivityInfo->openIn(*menuOf(icon)).empty();
  }

  Node& parentOf(IconRow row) {
    switch (row) {
      case IconRow::features1:
      case IconRow::features2:
        return features.icons();
      case IconRow::activities1:
      case IconRow::activities2:
        return activities.icons();
      case IconRow::running:
        return *widget(iconBlock);
      default:
        return root();
    }
  }

  Node& build(const TopIcon& icon) {
    Node& node = parentOf(icon.row).add(hudIcon(icon.tag, icon.picture, icon.name, icon.dot));
    node.setPosition(icon.place);
    return node;
  }

  void adorn(int icon, const Held<Node>& effect, Vec2 offset = {}) {
    const NodeRef node = widget(icon);
    effect->name = "eff";
    effect->setScale(0.75f);
    effect->setPosition(node->find(iconPicture)->position() + offset);
    node->add(effect);
  }

  void arrange() {
    int taken[std::size(rowStarts)]{};
    for (const auto& [icon, node] : icons) {
      if (!node->visible() || icon->row == IconRow::alone) continue;
      const int row = static_cast<int>(icon->row);
      node->setPosition(rowStarts[row] - Vec2{pitch * static_cast<float>(taken[row]++), 0});
    }
    features.fit(std::max(taken[0], taken[1]));
    activities.fit(std::max(taken[2], taken[3]));
  }

  void modeTapped() {
    if (runTime() - lastChange <= 1) return;
    lastChange = runTime();
    change({});
  }

  void followHero() {
    const MapData& map = Map_GetNowMapData();
    const MapCell cell = PlayerPool.getHero()->logicPos;
    if (map.MapID == 0 || (map.MapID == shownMap && cell == shownCell)) return;
    if (map.MapID != shownMap) {
      write(mapName, plainText(map.MapName));
      show({modeButton}, map.MapID != creationMap);
      show({iconBlock}, map.MapID != creationMap && !g_getNowNodeMode());
    }
    shownMap = map.MapID;
    shownCell = cell;
    takeRune(cell);
    const bool safe = Map_GetNowMapBlock(cell.x, cell.y) == 2;
    const std::string_view colour = safe ? COLOR_RICH::Green : COLOR_RICH::Red;
    write(zone, markup(20, colour, safe ? "安全区 " : "战斗区 "));
    write(coordinates, markup(20, colour, std::to_string(cell.x) + "," + std::to_string(cell.y)));
  }

  void tellEvents() {
    const int now = ActivityState->nowActivity(), next = ActivityState->nextActivity();
    const bool villa = ActivityState->IsOpenwolongVillaActivity();
    remindOf(now == -1 && villa ? OA_BSWOLONGVILLA : now);
    const std::optional<int> left = (*ActivityState)[now].count;
    const std::string minutes = std::to_string((secondsLeft(now) + 59) / 60);
    const bool joins = announce(
        presentEvent, now,
        markup(15, COLOR_RICH::Green, left ? "剩" + std::to_string(*left) + "只" : "剩余" + minutes + "分"));
    announce(nextEvent, next,
             markup(15, COLOR_RICH::BGold, formatTime(nextStart(next), "[hh]:[mm]") + "开启"));
    showIf(joins || hasRedDot("SetMainUI3_ActivityRedTips.3"), calendarDot);
    tellContests();
    showIcon(siegeIcon, true);
    tellRechargeMaps();
    showIcon(contestIcon, now != OA_FightDebate && (*ActivityState)[OA_FightDebate]._EnterTime != 1);
  }

  void noteOn(int icon, const std::string& words) { writeNote(widget(icon)->find<Label>(iconNote), words); }

  // What the hero looks for goes on while its screens are closed.
  void tellContests() {
    constexpr int crossServer = 25243, team = 4025666, canyonProcess = 20443, lastHour = 60;
    const bool inTeam = ThreeVersusInfo->isInTeam() && contestIsOpen(OA_ThreeVersus);
    const int villaMinutes = ActivityState->IsOpenwolongVillaActivity() ? (secondsLeft(OA_BSWOLONGVILLA) + 59) / 60 : 0;
    write(canyonProcess, ThreeVersusInfo->process);
    showIcon(team, inTeam);
    noteOn(team, inTeam ? markup(15, COLOR_RICH::Green, formatTime(secondsLeft(OA_ThreeVersus))) : "");
    noteOn(crossServer, ThreeVersusInfo->currMatchType != notMatching ? markup(15, COLOR_RICH::BGold, "正在匹配")
                        : villaMinutes > 0 && villaMinutes <= lastHour
                            ? markup(15, COLOR_RICH::Green, "剩余" + std::to_string(villaMinutes) + "分")
                            : "");
  }

  // Their places are given anew at midnight.
  void tellRechargeMaps() {
    constexpr int closedMap = 1004, day = 24 * 60 * 60;
    const std::tm time = localTime();
    const int left = day - (time.tm_hour * 60 + time.tm_min) * 60 - time.tm_sec;
    showIcon(rechargeMapIcon, Map_GetNowMapData().MapID != closedMap);
    noteOn(rechargeMapIcon, markup(15, COLOR_RICH::Green, g_GetActivitFormatTime(left, true)));
  }

  // Whether there is one that the hero may join.
  bool announce(int icon, int kind, const std::string& note) {
    const TableRow event = mydb_huodong_tbl[kind];
    const bool shown = event && PlayerPool.getHero()->dwLevel >= event["等级需求|needlv"] &&
                       (*ActivityState)[kind].count != 0;
    const NodeRef node = widget(icon);
    if (node->visible() != shown) showIcon(icon, shown);
    if (!shown) return false;
    node->find<Image>(iconPicture)->show("skin/icon/" + event["活动图标|icon"] + ".png");
    node->find<Label>(iconName)->write(event["活动名称|name"]);
    writeNote(node->find<Label>(iconNote), note);
    return true;
  }

  void tellTime() {
    const std::tm local = localTime();
    write(clockText, formatTime(local.tm_hour * 3600 + local.tm_min * 60, "[hh]:[mm]"));
    show({batteryBox}, UtiltityTool.targetPlatform != Platform::windows);
    bridge().GetTgtInfo(whileOpen([this](const std::string& device) {
      const std::string charge = readRecord(device)["battery"];
      const bool known = !charge.empty() && charge != "-1";
      widget(battery)->setScale(known ? std::clamp(Cell(charge) / 100, 0., 1.) : 1, 1);
    }));
  }

  Shelf features, activities;
  std::vector<Icon> icons;
  std::map<int, bool> putAside;  // features that wait off the ridge, and whether they will show then
  bool outOfPlace = true;  // some icon has come or gone
  bool showsFeatures = true;
  FirstGift firstGift = FirstGift::notYet;
  bool dailyOffer = false, rebateOffer = false;
  double lastChange = -1;
  int shownMap = 0;
  MapCell shownCell;
};

Slot<TopBar> page;

}  // namespace

NodeRef UI_MainUI_3() { return page.open(); }
NodeRef g_GetMainUI3_TagNode(int tag) { return page ? page->root().find(tag) : NodeRef(); }
void SortUI3_FunionIcon(int tag, bool visible, bool force) {
  if (page) page->showIcon(tag, visible, force);
}
void g_UpdateFuncIconTipDot(int dot, bool visible) {
  if (page) page->showIf(visible, dot);
}
void g_UpdateFuncIconTipNum(int dot, int label, int count) {
  if (page) page->showCount(dot, label, count);
}
void g_setVisibleUI3_Iocn(bool visible) {
  if (page) page->show({iconBlock}, visible);
}
void g_setChangeMoldIcon(bool visible) {
  if (page) page->showModeButton(visible);
}
void g_changeBaseIconOrActivity(std::optional<bool> features) {
  if (page) page->change(features);
}
