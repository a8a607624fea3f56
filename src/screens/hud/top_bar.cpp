#include <algorithm>
#include <cmath>
#include <ctime>
#include <map>

#include "base/bridge.h"
#include "base/effects.h"
#include "base/function_gate.h"
#include "base/levels.h"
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
#include "screens/guild_boss.h"
#include "screens/hud.h"
#include "screens/hud/icon.h"
#include "screens/hud/top_bead.h"
#include "screens/hud/top_gift.h"
#include "screens/hud/top_icons.h"
#include "screens/maps.h"
#include "screens/quests.h"
#include "state/abyss.h"
#include "state/beads.h"
#include "state/contests.h"
#include "state/dragon_ridge.h"
#include "state/packs.h"
#include "state/spring_race.h"
#include "state/timed_events.h"
#include "state/treasure_hunt.h"
#include "state/welfare.h"

namespace {

constexpr int iconBlock = 8313, modeButton = 14199;
constexpr int mapBox = 53798, mapName = 985, zone = 18532, coordinates = 10244, clockText = 18650,
              batteryBox = 5, battery = 44225;
constexpr int demonHallDot = 38296, lotteryDot = 44925, calendarDot = 23354, siegeDot = 63488, godWeaponDot = 18702,
              crossServerDot = 28481, dailyDot = 18136, modeDot = 7777777;
constexpr int siegeIcon = 56527, contestIcon = 33556, rechargeMapIcon = 5971, soulMapIcon = 10638, demonHallIcon = 38401, crossServerIcon = 25243,
              abyssIcon = 20070, hotPackIcon = 51638, hotPackLoopIcon = 25782, dailyIcon = 35792, treasureHuntIcon = 30520;
constexpr int preview = 52535, guildBoss = 15910, guildWar = 57957;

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

constexpr TopIcon modeIcon{modeButton, IconRow::alone, modeDot, "swap", "切换", always, [] { g_changeBaseIconOrActivity(); }, {1070, 710}};

// What an icon says beside its name.
struct Note {
  int icon, label;
  std::string_view colour, words;
};
constexpr Note notes[] = {{33556, 40219, COLOR_RICH::BGold, "报 名"},
                          {15910, 26146, COLOR_RICH::Green, "激烈争夺中"},
                          {57957, 21707, COLOR_RICH::Green, "激烈PK中"}};

// Where the hero has other things to do than to look after gifts and his guild.
bool isBusyPlace() {
  constexpr int marks[] = {1,  2,  3,  6,  11, 14, 15, 16, 18, 19, 20, 21, 23, 24, 25, 26, 27, 28,
                           29, 30, 31, 32, 33, 34, 35, 36, 38, 45, 46, 47, 48, 51};
  return std::ranges::count(marks, Map_GetNowMapData().nSpecialMark) > 0;
}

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
    case 15910:
    case 57957:
      return wanted && !isBusyPlace();
    default:
      return wanted;
  }
}

// The clock that players see is that of their device.
std::tm localTime() {
  const std::time_t now = server.time();
  return *std::localtime(&now);
}

// The feature that opens next as the hero's level grows.
TableRow nextFeature() {
  TableRow next;
  for (const TableRow row : mydb_functionopen_tbl) {
    const int level = row["开启等级|dwOpenLevel"];
    const bool waits = level > PlayerPool.getHero()->dwLevel && !row["左侧ICON|smallIcon"].empty();
    if (waits && (!next || next["开启等级|dwOpenLevel"] > level)) next = row;
  }
  return next;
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
    showIf(hasRedDot("UI_MagicWeaponMain"), godWeaponDot);  // told before there was a HUD
    showIf(hasRedDot("HuangChangMainUI"), siegeDot);
    // Until the character has been there.
    showIf(g_getOpenServerDays() >= FunctionOpen.GetFunctionOpenDay(95) &&
               Load_Local_Data(1, "isOpenPandaemonium").empty(),
           demonHallDot);

    listen(mapEntered, [this] { followRidge(); });
    followRidge();

    root().add(Held<Node>(&gift.root()));
    root().add(hudIcon(preview, "star", ""));
    for (Event<>* event : {&welfareChanged, &heroChanged, &functionsChanged}) listen(*event, [this] { drawRow(); });
    drawRow();

    onTap(mapBox, [] { openMap(); });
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
      constexpr double untilAllIsTold = 3;
      if (shown && !node->visible() && isParked(*icon) && runTime() - opened > untilAllIsTold) somethingNew = true;
      const auto aside = putAside.find(tag);
      aside == putAside.end() ? node->setVisible(shown) : void(aside->second = shown);
    }
    outOfPlace = true;
  }

  void glow(int icon, bool on) {
    const NodeRef effect = widget(icon)->childNamed("eff");
    if (on == static_cast<bool>(effect)) return;
    on ? adorn(icon, load_Ani2D("Effect_Action/45006", -1)) : effect->remove();
  }

  // Gift, preview and what concerns the guild stand side by side below the map box.
  void drawRow() {
    const bool free = !isBusyPlace() && !g_getNowNodeMode() && Map_GetNowMapData().MapID != creationMap;
    gift.draw();
    if (!free) gift.root().setVisible(false);
    const TableRow next = nextFeature();
    showIf(free && next, preview);
    if (next) {
      const NodeRef icon = widget(preview);
      icon->find<Image>(iconPicture)->show("skin/icon/" + next["左侧ICON|smallIcon"] + ".png");
      icon->find<Label>(iconName)->write(next["说明|explain"]);
      writeNote(icon->find<Label>(iconNote), markup(15, COLOR_RICH::Gray, ReincarnationInfo.getShowLv(next["开启等级|dwOpenLevel"]).text + "级开启"));
    }
    showIcon(guildBoss, getClanBossIsOpen());
    showIcon(guildWar, hasRedDot("UI_ClanDiplomacy"));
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
    if (dot == dailyDot) glow(dailyIcon, count > 0);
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
    somethingNew = false;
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

  // Out of sight until the rows take turns again.
  bool isParked(const TopIcon& icon) const {
    const bool isFeature = icon.row == IconRow::features1 || icon.row == IconRow::features2;
    const bool isActivity = icon.row == IconRow::activities1 || icon.row == IconRow::activities2;
    return showsFeatures ? isActivity : isFeature;
  }

  static void openMap() {
    constexpr int killingFields = 34, contest = 38;
    const int mark = Map_GetNowMapData().nSpecialMark;
    if (mark == killingFields || mark == contest) return PushMsg("该活动无法开启小地图");
    PushUI(UI_WorldMap());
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
      case IconRow::beside:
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
      if (!node->visible() || icon->row >= IconRow::beside) continue;
      const int row = static_cast<int>(icon->row);
      node->setPosition(rowStarts[row] - Vec2{pitch * static_cast<float>(taken[row]++), 0});
    }
    features.fit(std::max(taken[0], taken[1]));
    activities.fit(std::max(taken[2], taken[3]));
    placeRow();
  }

  void placeRow() {
    Vec2 place{1286, 530};
    for (const int button : {levelGift, preview, guildBoss, guildWar}) {
      const NodeRef node = widget(button);
      if (!node->visible()) continue;
      button == levelGift ? gift.setHome(place) : node->setPosition(place);
      place.x -= 96;
    }
  }

  // So that the player looks at the other rows when there is something.
  void tellOtherRows() const {
    const auto waits = [this](const Icon& each) {
      return isParked(*each.icon) && each.node->visible() && each.icon->dot && each.node->find(each.icon->dot)->visible();
    };
    showIf(somethingNew || std::ranges::any_of(icons, waits), modeDot);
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
      stoodSafe.reset();
      write(mapName, plainText(map.MapName));
      show({modeButton}, map.MapID != creationMap);
      show({iconBlock}, map.MapID != creationMap && !g_getNowNodeMode());
      drawRow();
    }
    shownMap = map.MapID;
    shownCell = cell;
    map.nSpecialMark == springRaceMark ? takeRaceRune(cell) : takeRune(cell);
    const bool safe = Map_GetNowMapBlock(cell.x, cell.y) == 2;
    if (std::exchange(stoodSafe, safe).value_or(safe) != safe)
      PushMsg(safe ? "您已进入安全区" : "您已进入战斗区，请小心其他玩家");
    const std::string_view colour = safe ? COLOR_RICH::Green : COLOR_RICH::Red;
    write(zone, markup(20, colour, safe ? "安全区 " : "战斗区 "));
    write(coordinates, markup(20, colour, std::to_string(cell.x) + "," + std::to_string(cell.y)));
  }

  void tellEvents() {
    const int now = ActivityState->nowActivity(), next = ActivityState->nextActivity();
    const bool villa = ActivityState->IsOpenwolongVillaActivity();
    remindOf(now == -1 && villa ? OA_BSWOLONGVILLA : now);
    constexpr int preparing = 10;  // minutes of the race that are none of its preparation
    const int minutes = (secondsLeft(now) + 59) / 60;
    const std::string left = now == OA_SPRINGRACE && minutes > preparing
                                 ? "准备阶段\n剩余" + std::to_string(minutes - preparing) + "分"
                                 : "剩余" + std::to_string(minutes) + "分";
    const bool joins = announce(presentEvent, now, "活动图标|icon", markup(15, COLOR_RICH::Green, left));
    showCount(presentCount, 904, (*ActivityState)[now].count.value_or(0));
    const int weekday = localTime().tm_wday;
    announce(nextEvent, next, weekday == 0 || weekday == 1 || weekday == 3 ? "活动图标|icon" : "预览图标|icon",
             markup(15, COLOR_RICH::BGold, formatTime(nextStart(next), "[hh]:[mm]") + "开启"));
    showIf(joins || hasRedDot("SetMainUI3_ActivityRedTips.3"), calendarDot);
    glow(presentEvent, now != -1);
    tellContests();
    tellSiege();
    tellDemonHall();
    tellAbyss();
    tellRechargeMaps();
    const int discount = treasureHuntInfo->discount;
    noteOn(treasureHuntIcon, discount < 10 ? markup(15, COLOR_RICH::BGold, std::to_string(discount) + "折") : "");
    tellOtherRows();
    showIcon(contestIcon, now != OA_FightDebate && (*ActivityState)[OA_FightDebate]._EnterTime != 1);
  }

  void noteOn(int icon, const std::string& words) { writeNote(widget(icon)->find<Label>(iconNote), words); }

  // What the hero looks for goes on while its screens are closed.
  void tellContests() {
    constexpr int team = 4025666, canyonProcess = 20443, lastHour = 60;
    const bool inTeam = ThreeVersusInfo->isInTeam() && contestIsOpen(OA_ThreeVersus);
    const int villaMinutes = ActivityState->IsOpenwolongVillaActivity() ? (secondsLeft(OA_BSWOLONGVILLA) + 59) / 60 : 0;
    write(canyonProcess, ThreeVersusInfo->process);
    showIcon(team, inTeam);
    noteOn(team, inTeam ? markup(15, COLOR_RICH::Green, formatTime(secondsLeft(OA_ThreeVersus))) : "");
    glow(crossServerIcon, contestIsOpen(OA_OneVOne) || contestIsOpen(OA_ThreeVersus) ||
                              (villaMinutes > 0 && villaMinutes <= lastHour));
    noteOn(crossServerIcon, ThreeVersusInfo->currMatchType != notMatching ? markup(15, COLOR_RICH::BGold, "正在匹配")
                        : villaMinutes > 0 && villaMinutes <= lastHour
                            ? markup(15, COLOR_RICH::Green, "剩余" + std::to_string(villaMinutes) + "分")
                            : "");
  }

  void tellSiege() {
    showIcon(siegeIcon, true);
    const int days = std::min(daysUntil(kInvalidBeg), 7);
    noteOn(siegeIcon, markup(15, COLOR_RICH::BGold,
                             days > 0 ? std::to_string(days) + "天后开启"
                                      : formatTime(nextStart(kInvalidBeg), "[hh]:[mm]") + "开启"));
  }

  void tellDemonHall() {
    constexpr int function = 95, announcedOn = 20;  // the server's day
    const int days = g_getOpenServerDays(), daysLeft = FunctionOpen.GetFunctionOpenDay(function) - days;
    const int minutes = daysLeft > 0 ? 0 : (secondsLeft(OA_WANMOPALACE) + 59) / 60;
    showIcon(demonHallIcon, days >= announcedOn && PlayerPool.getHero()->dwLevel >= FunctionOpen.GetFunctionOpenLevel(function));
    glow(demonHallIcon, minutes > 0);
    noteOn(demonHallIcon, daysLeft > 0  ? markup(15, COLOR_RICH::BGold, std::to_string(daysLeft) + "天后开启")
                          : minutes > 0 ? markup(15, COLOR_RICH::Green, "剩余" + std::to_string(minutes) + "分")
                                        : "");
  }

  // How long the floor that he fights for pays its better reward.
  void tellAbyss() {
    constexpr int level = 25;  // row of the global table
    const int floor = abyss->cleared + 1;
    const double end = static_cast<double>(abyss->referenceTime) + mydb_wujinshengyuan_tbl[floor]["时间限制"] * 86400;
    const int hours = abyss->referenceTime ? static_cast<int>(std::ceil((end - server.clock()) / 3600)) : 0;
    const bool isOver = abyss->referenceTime && hours <= 0;
    showIcon(abyssIcon, !isOver && floor <= abyssFloors() && PlayerPool.getHero()->dwLevel >= globalValue(level));
    const auto two = [](int number) { return (number < 10 ? "0" : "") + std::to_string(number); };
    noteOn(abyssIcon, hours > 0 ? markup(15, COLOR_RICH::BGold, two(hours / 24) + "天" + two(hours % 24) + "时") : "");
  }

  // Their places are given anew at midnight, and the packs then leave the shop.
  void tellRechargeMaps() {
    constexpr int closedMap = 1004;
    const int left = 24 * 60 * 60 - static_cast<int>(server.ofDay());
    for (const int icon : {rechargeMapIcon, soulMapIcon}) showIcon(icon, Map_GetNowMapData().MapID != closedMap);
    noteOn(rechargeMapIcon, markup(15, COLOR_RICH::Green, g_GetActivitFormatTime(left, true)));
    for (const int pack : {hotPackIcon, hotPackLoopIcon}) {
      showIcon(pack, true);
      noteOn(pack, markup(15, COLOR_RICH::Green, "剩余" + std::to_string((left + 59) / 60) + "分"));
    }
  }

  // Whether there is one that the hero may join.
  bool announce(int icon, int kind, std::string_view picture, const std::string& note) {
    const TableRow event = mydb_huodong_tbl[kind];
    const bool shown = event && PlayerPool.getHero()->dwLevel >= event["等级需求|needlv"] &&
                       (*ActivityState)[kind].count != 0;
    const NodeRef node = widget(icon);
    if (node->visible() != shown) showIcon(icon, shown);
    if (!shown) return false;
    node->find<Image>(iconPicture)->show(eventPicture("gongnnegyugao", event[picture]));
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
  LevelGift gift;
  std::vector<Icon> icons;
  std::map<int, bool> putAside;  // features that wait off the ridge, and whether they will show then
  bool outOfPlace = true;  // some icon has come or gone
  bool showsFeatures = true;
  bool somethingNew = false;  // has come up in the rows out of sight
  FirstGift firstGift = FirstGift::notYet;
  bool dailyOffer = false, rebateOffer = false;
  const double opened = runTime();
  double lastChange = -1;
  int shownMap = 0;
  MapCell shownCell;
  std::optional<bool> stoodSafe;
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
  if (!page) return;
  page->show({iconBlock}, visible);
  page->drawRow();
}
void g_setChangeMoldIcon(bool visible) {
  if (page) page->showModeButton(visible);
}
void g_changeBaseIconOrActivity(std::optional<bool> features) {
  if (page) page->change(features);
}
