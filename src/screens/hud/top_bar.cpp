/*
 * Builds the top bar of the HUD and keeps it up to date. TopBar owns the board of icons, the
 * bead's ball, the map box and the level gift; its constructor draws the present state and
 * subscribes to the events that change it. Changes to icons only mark the board as out of place;
 * the next frame lays out the icons and then the row below the map box. The functions at the end
 * let other screens reach the open bar; apart from UI_MainUI_3(), which opens it, they have no
 * effect while it's closed.
 */
#include <algorithm>

#include "base/bridge.h"
#include "base/levels.h"
#include "base/red_dots.h"
#include "base/screen.h"
#include "base/server_clock.h"
#include "base/settings.h"
#include "engine/change.h"
#include "screens/guild_boss.h"
#include "screens/hud.h"
#include "screens/hud/top_bead.h"
#include "screens/hud/top_board.h"
#include "screens/hud/top_events.h"
#include "screens/hud/top_gift.h"
#include "screens/hud/top_map_box.h"
#include "screens/kit/hud_icon.h"
#include "screens/kit/word_art.h"
#include "state/beads.h"
#include "state/boss_map.h"
#include "state/daily_missions.h"
#include "state/diplomacy.h"
#include "state/function_gate.h"
#include "state/guild_bosses.h"
#include "state/packs.h"
#include "state/welfare.h"
#include "world/map.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

// Returns the feature with the lowest level above the hero's, among those that lack no other condition.
TableRow nextFeature() {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  TableRow next;
  for (const TableRow row : mydb_functionopen_tbl) {
    const int level = row["开启等级|dwOpenLevel"];
    const bool waits = level > hero->dwLevel && hero->VIPLevel >= row["VIP开启等级"] &&
                       g_getOpenServerDays() >= row["开服天数"] && !row["左侧ICON|smallIcon"].empty();
    // The comparison is strict, so the first of several rows with the same level wins. For a hero
    // at level 30, rows with the levels 40, 35 and 35 give the first 35.
    if (waits && (!next || next["开启等级|dwOpenLevel"] > level)) next = row;
  }
  return next;
}

// Whether the hero is on a boss's map or in the gold dungeon, where the icons would cover the fight.
bool isBossFight() { return *bossMap || Map_GetNowMapData().nSpecialMark == MapMark::goldDungeon; }

// Whether the level gift is shown on this map. In dungeons and contests it would only be in the way.
bool offersGifts() {
  constexpr int openWorld = 9;
  constexpr int contested[] = {MapMark::betweenServers, MapMark::mine, MapMark::springMine, MapMark::arena, MapMark::temple};
  return mydb_mapinfo_tbl[Map_GetNowMapData().MapID]["MapType"] == openWorld &&
         std::ranges::count(contested, Map_GetNowMapData().nSpecialMark) == 0;
}

// The board comes first among the members and creates the icons, so they exist when the
// constructor's body sets their dots and visibility.
class TopBar : public Page {
 public:
  TopBar() : Page("主界面UI3"), board(*this), bead(*this), mapBox(*this) {
    // The listener below hears later changes only, so the dots that are already due are set here.
    for (const IconDot* dot : IconDot::all()) board.tell(dot->icon, dot->waiting());
    listen(iconDotChanged, [this](const IconDot* dot) { board.tell(dot->icon, dot->waiting()); });
    for (Event<>* event : {&functionsChanged, &activitiesChanged, &dailyMissionsChanged})
      listen(*event, [this] { board.showWhatIsOpen(); });
    // Subscribes before RES_Init(), so that a change reported during that call isn't missed. The
    // direct call afterwards covers the case that nothing is reported.
    listen(packsChanged, [this] { offerDownloads(); });
    RES_Init();
    offerDownloads();
    for (Event<>* event : {&welfareChanged, &heroChanged}) listen(*event, [this] { tellWelfare(); });
    tellWelfare();
    // Needs no first call here, since the ball's own constructor updates it.
    for (Event<>* event : {&beadChanged, &heroChanged}) listen(*event, [this] { bead.update(); });

    root().add(Held<Node>(&gift.root()));
    // Starts without a name. drawRow() fills in the picture and the name of the next feature.
    drawIcon(*this, "preview", "star", "");
    for (Event<>* event : {&welfareChanged, &heroChanged, &functionsChanged, &guildBossesChanged, &diplomacyChanged})
      listen(*event, [this] { drawRow(); });
    for (Event<>* event : {&mapChanged, &bossMapChanged}) listen(*event, [this] { followMap(); });
    followMap();

    // arrange() returns true only when it had something to lay out, so the row is placed after
    // changes and not in each frame.
    every(everyFrame, [this] {
      if (board.arrange()) placeRow();
      mapBox.followHero();
    });
    every(1, [this] {
      mapBox.tellTime();  // every second, so that the clock changes at the moment when events begin
      tellEvents(*this, board);
      board.tellWhatIsHidden();
    });
    every(10, [this] { askForCharge(); });
    // Time and charge are asked for at once, too, so that they don't depend on the first tick of
    // their timers.
    mapBox.tellTime();
    askForCharge();
  }

  // The creation map overrides the wish of the caller: the icons stay hidden there.
  void showIcons(bool visible) {
    showIf(visible && Map_GetNowMapData().MapID != creationMap, "icons");
    drawRow();
  }

  TopBoard board;

 private:
  void followMap() {
    show({"switch"}, Map_GetNowMapData().MapID != creationMap);
    showIcons(!g_getNowNodeMode() && !isBossFight());
    board.followRidge();
  }

  // The answer comes through a callback that uses mapBox, so it's wrapped in whileOpen() and must
  // not run on a closed page.
  void askForCharge() {
    bridge().GetTgtInfo(whileOpen([this](const std::string& device) { mapBox.tellCharge(device); }));
  }

  // Shows the icon for downloads while the hero hasn't had the reward for them or packs are missing.
  void offerDownloads() {
    const bool offered = UtiltityTool.ablePatch || UtiltityTool.practiceWorld();
    // Once the reward is taken, this alone keeps the icon: with 300 kilobytes missing it stays,
    // with 0 it goes.
    const bool incomplete = kilobytesNeeded(mapPacks) + kilobytesNeeded(appearancePacks) + kilobytesNeeded(effectPacks) > 0;
    board.show(HudIcon::downloads, offered && (!*DOWNLOAD_REWARD_STATUS || incomplete));
    board.note(HudIcon::downloads, drawnWord("fenbaoxiazai/zhengzai", ""));
  }

  // Each state is compared with the last one told, since these events also come for other reasons.
  // The first comparison is with the members' initial values; if nothing differs, the icon stays
  // as the board created it.
  void tellWelfare() {
    if (changeTo(firstGift, WelfareInfo->firstGift)) board.show(HudIcon::firstRecharge, WelfareInfo->firstGift != FirstGift::had);
    if (changeTo(dailyOffer, offersDailyRecharge())) board.show(HudIcon::dailyRecharge, dailyOffer);
    const bool rebateWaits = betaRebate() > 0 && !WelfareInfo->hadRebate;
    if (changeTo(rebateOffer, rebateWaits)) board.show(HudIcon::rebate, rebateOffer);
  }

  // Draws the row below the map box: the level gift, the preview of the next feature, and icons of the guild and the team.
  void drawRow() {
    const bool hasRoom = !g_getNowNodeMode() && Map_GetNowMapData().MapID != creationMap;
    // The gift draws itself first, and the place has the last word. In the other order, draw()
    // could undo the hiding.
    gift.draw();
    if (!hasRoom || !offersGifts()) gift.root().setVisible(false);
    const TableRow next = nextFeature();
    showIf(hasRoom && !isBusyPlace() && next, "preview");
    // Without a next feature the icon is hidden, so its old picture and words may stay.
    if (next) {
      const NodeRef icon = widget("preview");
      icon->find<Image>(iconPicture)->show("res/img/icon/" + next["左侧ICON|smallIcon"] + ".png");
      icon->find<Label>(iconName)->write(next["说明|explain"]);
      board.note("preview",
                 markup(15, COLOR_RICH::Gray, ReincarnationInfo.getShowLv(next["开启等级|dwOpenLevel"]).text + "级开启"));
    }
    // show() marks the board as out of place even if nothing changes. Through these calls, the
    // next frame also places the gift and the preview anew, whose visibility the board doesn't
    // follow.
    board.show(HudIcon::guildBoss, getClanBossIsOpen());
    board.show(HudIcon::guildWar, hasRedDot("UI_ClanDiplomacy"));
  }
  // Fills the row from right to left, and hidden icons leave no gap. If the gift is shown at x =
  // 500 and the preview is hidden, the guild boss stands at 404 and the guild war at 308.
  void placeRow() {
    Vec2 place = widget("below")->position();
    for (const Tag button :
         {Tag(levelGift), Tag("preview"), Tag(HudIcon::guildBoss), Tag(HudIcon::guildWar), Tag(HudIcon::teamFight)}) {
      const NodeRef node = widget(button);
      if (!node->visible()) continue;
      if (button == levelGift) gift.setHome(place);
      else node->setPosition(place);
      constexpr float pitch = 96;
      place.x -= pitch;
    }
  }

  BeadBall bead;
  MapBox mapBox;
  LevelGift gift;
  FirstGift firstGift = FirstGift::notYet;
  bool dailyOffer = false, rebateOffer = false;
};

Slot<TopBar> page;

}  // namespace

NodeRef UI_MainUI_3() { return page.open(); }
NodeRef g_GetMainUI3_TagNode(int tag) { return page ? page->root().find(tag) : NodeRef(); }
// The icon's own rule, if it has one, receives both flags and may decide against the wish.
void SortUI3_FunionIcon(int tag, bool visible, bool force) {
  if (page) page->board.show(tag, visible, force);
}
// 0 stands for an icon without a dot and must not match one. The flag arrives in tell() as a count
// of 1 or 0.
void g_UpdateFuncIconTipDot(int dot, bool visible) {
  const auto icon = std::ranges::find(topIcons(), dot, &TopIcon::dot);
  if (page && dot && icon != topIcons().end()) page->board.tell(icon->tag, visible);
}
void g_setVisibleUI3_Iocn(bool visible) {
  if (page) page->showIcons(visible);
}
void g_setChangeMoldIcon(bool visible) {
  if (page) page->board.showSwitch(visible);
}
// Without a value, the rows change places whichever is in view; with one, they turn only if the
// other rows are wanted.
void g_changeBaseIconOrActivity(std::optional<bool> features) {
  if (page) page->board.takeTurns(features);
}
void turnToIcon(int tag) {
  if (page) page->board.turnTo(tag);
}
