/*
 * Runs the bar at the bottom of the HUD: menu and side buttons, chat strip, whisper count, and the
 * gauges, skills, places, road marks and notices, which are objects of their own. The page listens
 * to events and passes them on to these parts or redraws its own buttons; timers cover what no
 * event reports. Folding, the story map and maps where skills rest decide together what is
 * visible, so a new map has to set visibility anew. The functions at the end reach the page
 * through its slot and do nothing, or report unfolded, while it is closed.
 */
#include "screens/hud/bottom_bar.h"

#include <algorithm>

#include "base/looks.h"
#include "base/random.h"
#include "base/screen.h"
#include "engine/change.h"
#include "engine/sight.h"
#include "screens/bag.h"
#include "screens/chat.h"
#include "screens/hud.h"
#include "screens/hud/bottom_gauges.h"
#include "screens/hud/bottom_notices.h"
#include "screens/hud/bottom_places.h"
#include "screens/hud/bottom_road.h"
#include "screens/hud/bottom_skills.h"
#include "screens/hud/left_login_reward.h"
#include "screens/kit/glow.h"
#include "screens/kit/hud_icon.h"
#include "screens/kit/inscription_hint.h"
#include "screens/kit/word_art.h"
#include "screens/quests.h"
#include "screens/role.h"
#include "screens/sieges.h"
#include "screens/stalls.h"
#include "state/chat.h"
#include "state/fighting.h"
#include "state/function_gate.h"
#include "state/guild_applicants.h"
#include "state/items.h"
#include "state/mounts.h"
#include "state/pet.h"
#include "state/skills.h"
#include "world/map.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

void openBag() {
  if (!siegeForbids(InCamp::free)) PushUI(UI_BagAll());
}
void openStalls() {
  if (!siegeForbids()) PushUI(UI_BaitanMain());
}

// Ignored while the hero is under control, so that the switch keeps its state until he can act
// again.
void toggleFights() {
  if (!getHeroBeControl()) switchAutoFight();
}

// One button: where it is, how it is drawn and what a tap does. open is a plain function pointer,
// so its lambdas can't capture the page.
struct BarButton {
  Tag widget;
  const char *picture, *name;
  void (*open)();
};
constexpr BarButton menuButtons[] = {
    {"role", "person", "角色", [] { PushUI(UI_RoleInfoAll_EnterNew()); }},
    {"bag", "bag", "背包", openBag},
    {"development", "hammer", "培养", [] { PushUI(UI_Forge_EnterNew()); }},
    {"social", "people", "社交", [] { PushUI(UI_SociallyInfo_EnterNew()); }},
    {"stall", "stall", "摆摊", openStalls},
    {"more", "more", "其他", [] { PushUI(UI_OtherInfoAll_EnterNew()); }},
};
// These names are just the first ones: rename() changes those of mount, fights and pet with the
// state.
constexpr BarButton sideButtons[] = {
    {"mount", "horse", "骑乘", g_AtcionUpDownHorse},
    {"fights", "sword", "挂机", toggleFights},
    {"pet", "paw", "攻击", switchPet},
    {"nearby", "target", "附近", [] { PushUI(UI_NearbyPlayers()); }},
};

class BottomBar : public Page {
 public:
  BottomBar() : Page("主界面UI4"), gauges(*this), skills(*this), places(*this), marks(*this), notices(*this) {
    for (const BarButton& button : menuButtons) add(button, Sound::open);
    for (const BarButton& button : sideButtons) add(button, Sound::none);
    widget("bag")->onTouch([this](Node&, const Touch& touch) { bagTouched(touch); });
    onTap("chat", [] { PushUI(UI_ChatManager()); });
    onTap("whispers", openWhispers);
    onTap("chat fold", [this] { slideChat(); });
    onTap("globe", [this] { fold(); });
    widget("chat text")->setEnabled(false);  // a tap on a link in the text opens the chat, too

    root().setPassing(true);
    root().setPressZoom(0);
    root().onTouch([this](Node&, const Touch& touch) { swiped(touch); });

    listen(heroChanged, [this] { renewHero(); });
    listen(skillsChanged, [this] { skills.renew(); });
    listen(skillCoolsDown, [this](int slot) { skills.coolDown(slot); });
    listen(skillArrived, [this](int slot) { skills.arrive(slot); });
    listen(petChanged, [this] { renewPet(); });
    listen(autoFightChanged, [this] { tellFights(); });
    listen(mapEntered, [this] { renewMap(); });
    const auto showSaid = [this](const ChatMessageRecord& record) {
      if (isHighChannel(record.btChatType)) write("chat text", formatMsg(record));
    };
    // Replays the stored messages into the same label, so the last one from a high channel remains
    // and the strip isn't empty after the page opens.
    for (const ChatMessageRecord& record : chatData->msgList[chatTypes::all]) showSaid(record);
    listen(chatReceived, showSaid);
    listen(guildApplicantsChanged, [this] { renewDots(); });
    for (Event<>* change : {&functionsChanged, &itemsChanged})  // functionsChanged is also raised when the hero's level changes
      listen(*change, [this] {
        renewDots();
        places.renewItems();
      });
    // The listeners report later changes only, so the present state is drawn once here.
    tellFights();
    renewHero();
    renewPet();
    renewMap();
    renewDots();
    every(600, [this] { tellTip(); });
    every(1, [this] { renewDots(); });  // not every change that decides on a red dot raises an event
    every(0.2, [this] {
      gauges.fit();
      marks.update();
      places.update();
    });
  }

  bool isFolded() const { return folded; }
  // fold() toggles, hence the comparison. It may refuse on some maps, so the bar can still differ
  // from what was wanted.
  void setFolded(bool wanted) {
    if (wanted != folded) fold();
  }
  void arrangeNotices() { notices.arrange(); }
  void showWhispers(int count) {
    // Kept even while the story map hides the button, so that renewMap() can show it afterwards.
    whispers = count;
    // There is room for one character: 9 shows "9", 10 shows "N".
    write("whisper count", count >= 10 ? "N" : std::to_string(count));
    showIf(count > 0 && !isInStory(), "whispers");
  }

  // The wish alone isn't enough: the bar must be unfolded, the development page closed and an
  // inscription page locked. Callers therefore pass true whenever one of these may have changed,
  // and the hint is then shown or removed.
  void showInscriptionHint(bool wanted) {
    constexpr float besideGlobe = 108;
    constexpr float notices = 207, noticesAboveHint = 238;
    Node& button = *widget("development");
    if (wanted && !folded && !GetVisibleUI_Forge_EnterNew() && lockedInscriptionPage() > 0)
      ::showInscriptionHint(button, besideGlobe);
    else removeInscriptionHint(button);
    const NodeRef row = widget("notices");
    // Asks the button whether the hint is really there, since it may have been refused above. The
    // row then moves up by 31, from 207 to 238, to make room.
    row->setPosition(row->position().x, hasInscriptionHint(button) ? noticesAboveHint : notices);
  }

 private:
  void add(const BarButton& button, Sound sound) const {
    drawIcon(*this, button.widget, button.picture, button.name);
    onTap(button.widget, sound, button.open);
  }

  // A tap opens the bag. Holding the button opens a menu that leads to a part of it.
  void bagTouched(const Touch& touch) {
    constexpr double longEnough = 0.5;
    if (touch.phase == Phase::began)
      staysOnBag = ::after(longEnough, [] {
        play(Sound::open);
        if (!siegeForbids(InCamp::free)) PushUI(UI_BagAll_Enter());
      });
    // A timer still running means a release before half a second, thus a tap. After a long press
    // it has ended, and the release opens nothing more. This check must come before the stop
    // below.
    if (touch.phase == Phase::ended && staysOnBag.running()) {
      play(Sound::open);
      openBag();
    }
    // A finger that slides off the button stops the timer for good, so lifting it later opens
    // neither page.
    const bool stays = touch.inside && (touch.phase == Phase::began || touch.phase == Phase::moved);
    if (!stays) staysOnBag.stop();
  }

  static bool isInStory() { return Map_GetNowMapData().MapID == creationMap; }

  // Slides the menu away and hides the icons along the top, so that the player sees more of the world; or brings both back.
  void fold() {
    if (isInStory()) return;  // the menu is hidden there, and would still be folded on the next map
    constexpr int duels[] = {MapMark::canyon, MapMark::arena, 49};  // special marks of maps on which a folded menu stays folded
    if (folded && std::ranges::count(duels, Map_GetNowMapData().nSpecialMark)) return;
    folded = !folded;
    // slide() moves by a distance, not to a place. Folded is flipped before each slide, so down
    // and up alternate and the menu returns to where it was.
    slide("menu", folded ? -120.f : 120.f);
    g_setVisibleUI3_Iocn(!folded);
    g_setChangeMoldIcon(!folded);
    // True asks for a new decision: folding removes the hint, unfolding may bring it back.
    showInscriptionHint(true);
    foldLoginReward();
  }
  void slideChat() {
    chatIsDown = !chatIsDown;
    constexpr float way = 120;  // in pixels; the experience bar below stays visible
    slide("chat", chatIsDown ? -way : way);
    widget<Image>("chat fold")->wear(chatIsDown ? "arrow.up" : "arrow.down");
  }
  void slide(Tag part, float way) const { widget(part)->run(moveBy(0.6f, {0, way}).ease(Ease::exponentialOut)); }

  // Renames a button whose tap now does the opposite. The second tap of a double tap is ignored.
  void rename(Tag icon, const std::string& drawn, const std::string& name) {
    const Ref<Label> words = widget(icon)->find<Label>(iconName);
    const std::string now = drawnWord("res/UIEditor/Zhujiemian/" + drawn + ".png", name);
    // Most changes of the hero leave the name as it is. Without this return each of them would
    // start the rest after a tap again and could swallow real taps.
    if (words->markup() == now) return;
    words->write(now);
    restsAfterTap(*widget(icon));
  }

  // The button names what a tap will do, so it says stop while the hero fights by himself; the
  // shine and the glow show that he does.
  void tellFights() {
    const bool fights = g_getPlayerFightStatu();
    if (fights) rename("fights", "guajizi1", "停止");
    else rename("fights", "guajizi2", "挂机");
    const NodeRef sword = widget("fights")->find(iconPicture);
    if (fights) FUN_Shader_Shine(sword);
    else FUN_Shader_Close(sword);
    showGlow(widget("fights"), fights ? 45017 : 0, {.scale = 0.5f});  // the effect is made for a wider button
  }

  void renewHero() {
    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    gauges.update();
    skills.renewAnger();
    // The hero changes often, so the skills are redrawn here just when dragonprogress differs from
    // the last value seen.
    if (changeTo(veins, hero->dragonprogress)) skills.renew();
    showInscriptionHint(true);
    if (hero->rideid) rename("mount", "shenshoudaiming", "下马");
    else rename("mount", "shenshougongji", "骑乘");
  }

  void renewPet() {
    // renewMap() applies the same condition, because a new map can change whether skills rest.
    showIf(petState->able && !skillsRest(), "pet");
    if (petState->attacks) rename("pet", "cwxiu", "待命");
    else rename("pet", "cwzhan", "攻击");
  }

  void renewMap() {
    show({"menu", "chat", "chat fold", "notices"}, !isInStory());
    // Passes the stored count again, since entering or leaving the story map decides whether the
    // button may be seen.
    showWhispers(whispers);
    const Cell choice = mydb_mapinfo_tbl[Map_GetNowMapData().MapID]["是否显示目标选择"];
    // Other values in the table leave the button as it was on the last map.
    if (choice == 0 || choice == 1) showIf(choice == 1, "nearby");
    skills.renew();
    places.renewMap();
    const bool fightsByHimself = !skillsRest();
    show({"skills", "fights"}, fightsByHimself);
    showIf(fightsByHimself && petState->able, "pet");
  }

  // Shows the buttons whose features are open, and all red dots. The bag also shows its free cells when only a few are left.
  void renewDots() {
    showIf(offersDevelopment(), "development");
    showIf(FunctionOpen.GetbOpenByFunctionId(features::stalls), "stall");
    // A rider keeps the button even without a mount id, or he couldn't get down by it.
    showIf(PlayerPool.getHero()->rideid || MountsInfo->getMountsId(), "mount");
    constexpr int few = 5;
    const int open = PackageInfo.getOpenGridNum(PackageType::Bag);
    const int free = open - PackageInfo.getBagUsedGridNum();
    // With 40 open cells and 37 used, 3 are free and "3" is shown; with 40 used it says full; with
    // 6 free there is no note. Without open cells free would be 0 as well, so open > 0 keeps the
    // button from saying full.
    const bool isNearlyFull = open > 0 && free <= few;
    const std::string number = std::to_string(free);
    const std::string room = free > 0 ? drawnWord("beibao/shuzi" + number, number) : drawnWord("beibao/shuziman", "满");
    writeNote(widget("bag")->find<Label>(iconNote), isNearlyFull ? room : "");
    showIf(isNearlyFull, "bag dot");
    showIf(canComposeFragments(), "fragments dot");
    showIf(hasDevelopmentDot(), "development dot");
    showIf(hasRoleMenuDot(), "role dot");
    showIf(hasSocialDot(), "social dot");
  }

  // A quick swipe up over the world mounts the hero, a quick swipe down dismounts him. A finger that stays longer steers him.
  void swiped(const Touch& touch) {
    constexpr double longest = 0.5;
    constexpr float farEnough = 75;
    if (touch.phase == Phase::began) {
      swipeCame = touch.start;
      swipeBegan = runTime();
    }
    // Judged when the touch is over: a swipe of more than half a second doesn't count.
    if (touch.phase == Phase::began || touch.phase == Phase::moved || runTime() - swipeBegan > longest) return;
    if (touch.start != swipeCame) return;  // another finger has touched since; this one steers the hero
    // y grows upwards: from 300 to 200 gives 100, a swipe down; from 300 to 400 gives -100, a
    // swipe up.
    const float down = touch.start.y - touch.point.y;
    const bool rides = PlayerPool.getHero()->rideid;
    // The action toggles, so the direction has to fit the state: a swipe down on foot or up in the
    // saddle does nothing.
    if (rides ? down > farEnough : down < -farEnough) g_AtcionUpDownHorse();
  }

  // Writes a random tip for new players into the chat.
  void tellTip() {
    constexpr int forHud = 2;
    std::vector<TableRow> tips;
    for (const TableRow row : mydb_xiaotieshi_tbl)
      if (row["出现位置|Appearposition"] == forHud) tips.push_back(row);
    // anyOf needs something to choose from.
    if (tips.empty()) return;
    const ChatMessageRecord tip{.btChatType = chatTypes::pmSys, .szChatMsg = anyOf(tips)["描述|describe"]};
    receiveChatMsg(tip);
    // Written directly as well, so that the tip shows in the strip even if its channel isn't one
    // that the listener above displays.
    if (!GetChatMainNode()) write("chat text", formatMsg(tip));
  }

  Gauges gauges;
  SkillBar skills;
  PlaceButtons places;
  RoadMarks marks;
  Notices notices;
  // Taken from the chat's records, so whispers that came while the HUD was closed are counted.
  int whispers = chatData->unReadList[chatTypes::whispered];
  Timer staysOnBag;
  // Starts at -1 so that the first renewHero() counts as a change.
  int veins = -1;
  Vec2 swipeCame;
  double swipeBegan = 0;
  bool folded = false, chatIsDown = false;
};

Slot<BottomBar> page;

}  // namespace

void openRolePanel() {
  if (!siegeForbids(InCamp::free) && !GetUI_HeroStory()) PushUI(UI_RoleAttr());
}

NodeRef UI_MainUI_4() { return page.open(); }
void g_setPrivateChatNum(int count) {
  if (page) page->showWhispers(count);
}
void arrangeNotices() {
  if (page) page->arrangeNotices();
}
// A closed page counts as unfolded.
bool g_getNowNodeMode() { return page && page->isFolded(); }
void g_setBloodBallExtend(bool extended) {
  // Extended is the opposite of folded, hence the negation.
  if (page) page->setFolded(!extended);
}
NodeRef getMainUI_4MainNode() { return page.root(); }
void g_setInscriptionShow(bool show) {
  if (page) page->showInscriptionHint(show);
}
