// The lobby of the pavilion defence: the difficulties, and the list of rooms or the hero's own room.
#include <algorithm>
#include <cmath>
#include <utility>

#include "base/levels.h"
#include "base/screen.h"
#include "engine/change.h"
#include "engine/sight.h"
#include "screens/dialogs.h"
#include "screens/friends.h"
#include "screens/kit/head.h"
#include "screens/kit/occupant.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/tip_box.h"
#include "screens/kit/waiting.h"
#include "screens/kit/word_menu.h"
#include "screens/pavilion.h"
#include "state/chat_text.h"
#include "state/function_gate.h"
#include "state/pavilion.h"
#include "state/per_sign_in.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;

// Lets the hero choose a difficulty and then join or create a room, or manage the room he is in.
// The page draws from DefendSwordInfo: update() writes the difficulties, the filter and the awards
// and ends with showRooms(), which shows either the list or the own room. Most taps only send a
// request, and the change events bring the redraw. The end of the pause between calls for recruits
// is kept outside the page, so the countdown goes on when the page is closed and opened again.
PerSignIn<double> recruitsAgainAt;  // the run time from which the hero can call for recruits again

bool isHero(const DefendMember& member) { return member.name == PlayerPool.getHero()->fullname; }

class RoomRow : public Row<DefendRoom> {
 public:
  RoomRow() : Row("守卫剑阁1") {
    onTap("join", [this] {
      // The request names the owner as well as the room, so a room without an owner cannot be
      // joined.
      if (const DefendMember* owner = entry().owner())
        Send_Msg_28_38(entry().index, owner->name, DefendSwordInfo->GetDifficulty());
    });
  }
  void draw(const DefendRoom& room) override {
    const DefendMember* owner = room.owner();
    occupant.is(owner ? owner->name : "", root());
    write("owner", owner ? markup(22, Green, plainText(owner->name)) : "");
    // This only chooses the colour of the requirement; a tap on a room that asks for more is still
    // sent.
    const bool strongEnough = PlayerPool.getHero()->nFighting >= room.requirescore;
    write("power", markup(20, White, "战力需求：") + markup(20, strongEnough ? BGold : Red, room.requirescore));
    write("players",
          markup(20, Green, "(" + std::to_string(room.players()) + "/" + std::to_string(DefendSwordRecord::MAX_MEMBER) + ")"));
  }

 private:
  Occupant occupant;
};

// Draws one place of the own room. A place with an empty name is free, and a tap on it opens the
// list of people to invite.
class MemberRow : public Row<DefendMember> {
 public:
  MemberRow() : Row("守卫剑阁3") {
    onTap("member", [this] {
      const DefendMember& member = entry();
      if (member.name.empty()) return PushUI(UI_DefendSwordTeam());
      if (isHero(member)) return;
      PushUI(UI_WordMenu(choicesAbout({.name = member.name, .level = member.lev, .onlyId = member.onlyid}), root()));
    });
    onTap("leave", [this] {
      // One button has two meanings: in the hero's own row it leaves the room after a question,
      // and in another row it lets the owner send that member away. The question's text is a
      // function, which gives nothing once the hero is no longer in a room.
      if (isHero(entry()))
        PushUI(UI_CommonTipBox([] { return DefendSwordInfo->isIamInARoom() ? "是否确认退出房间？" : ""; },
                               {.onOk = Send_Msg_28_46, .align = Align::centre}));
      else if (DefendSwordInfo->isIamMaster()) Send_Msg_28_44(DefendSwordInfo->room->index, entry().name);
    });
  }
  void draw(const DefendMember& member) override {
    const bool free = member.name.empty(), own = !free && isHero(member);
    occupant.is(member.name, root());
    show({"head", "player", "level", "power"}, !free);
    showIf(member.ismaster, "master");
    // Follows the same cases as the tap: the own row, or another member's row if the hero owns the
    // room.
    showIf(own || (!free && DefendSwordInfo->isIamMaster()), "leave");
    showIf(free, "free");
    // The widgets below are hidden for a free place, so there is nothing to write.
    if (free) return;
    showHead(widget("head"), member.job, member.sex);
    write("player", markup(22, own ? Green : BGold, plainText(member.name)));
    const ShownLevel level = ReincarnationInfo.getShowLv(member.lev);
    // There is room for one short text, and the highest kind of level wins: any peak level gives
    // the bare word, otherwise 2 reincarnations give \"2转\", otherwise the plain level is shown.
    write("level", member.peaklev > 0         ? "巅峰"
                   : level.reincarnations > 0 ? std::to_string(level.reincarnations) + "转"
                                              : std::to_string(level.level));
    write("power", markup(20, White, "战斗力：") + markup(20, BGold, member.fightscorre));
    write("leave text", own ? "退出" : "请离");
  }

 private:
  Occupant occupant;
};

class DefendSword : public Page {
 public:
  explicit DefendSword(std::optional<int> difficulty) : Page("守卫剑阁") {
    hideHud();
    onTap("close", Sound::close, [this] { close(); });
    onTap("rules", [this] { explain(); });
    for (int d = NORMAL; d <= HELL; ++d)
      onTap(nth("difficulty", d), [this, d] {
        // A tap on the difficulty that is already shown does nothing once its rooms are known.
        // Until then it asks for them again.
        const bool known = d == DefendSwordInfo->GetDifficulty() && DefendSwordInfo->roomsKnown;
        if (!known) choose(d);
      });
    onTap("filter", [] { DefendSwordInfo->ChangeCanGetIn(!DefendSwordInfo->GetOnlyCanGetIn()); });
    onTap("create", [] { Send_Msg_28_40(DefendSwordInfo->GetDifficulty()); });
    onTap("join any", [] { Send_Msg_28_38(anyRoom, {}, DefendSwordInfo->GetDifficulty()); });
    // Both buttons share one handler and differ in the sign of the step. They take raw touches,
    // because holding them repeats the step.
    for (const auto& [button, step] : {std::pair(Tag("minus"), -powerStep), std::pair(Tag("plus"), powerStep)})
      widget(button)->onTouch([this, step](Node&, const Touch& touch) { press(step, touch.phase); });
    onTap("confirm", [this] {
      // The confirm button stays until the room itself reports the new value, since required
      // changes only in showRooms().
      if (DefendSwordInfo->isIamMaster()) Send_Msg_28_42(DefendSwordInfo->room->index, requirement);
    });
    onTap("recruit", [this] { callForRecruits(); });
    onTap("start", [] { begin(); });
    list("members")->showBar(false);

    listen(defendSwordChanged, [this] { update(); });
    // The hero's fight power decides the colour of each room's requirement, so a change of the
    // hero redraws the rooms too.
    for (Event<>* change : {&defendRoomsChanged, &heroChanged}) listen(*change, [this] { showRooms(); });
    listen(inDefence, [this](bool inside) {
      if (inside) close();
    });
    // Four looks a second keep the countdown of whole seconds from visibly lagging or skipping.
    every(0.25, [this] { showRecruiting(); });
    choose(difficulty ? *difficulty : firstChoice());
  }

  void update() override {
    const DefendSwordRecord& now = *DefendSwordInfo;
    for (int d = NORMAL; d <= HELL; ++d) {
      const DefendSwordRecord::Difficulty& difficulty = now.difficulties[d];
      write(nth("condition", d), markup(20, White, "进入条件：") + conditionOf(d));
      // A zero means that there is nothing to tell yet, so both lines keep their text. The
      // condition above does not depend on it.
      if (difficulty.suggestPlayerNum) {
        write(nth("suggestion", d),
              markup(20, White, "推荐人数：") + markup(20, Green, std::to_string(difficulty.suggestPlayerNum) + "人"));
        write(nth("times", d),
              markup(20, White, "剩余通关次数：") + markup(20, difficulty.mytimes > 0 ? Green : Red, difficulty.mytimes));
      }
      const bool chosen = d == now.GetDifficulty();
      const Ref<Image> panel = widget<Image>(nth("difficulty", d));
      panel->wear(chosen ? "row.on" : "row.off");
      panel->setOpacity(chosen ? 255 : 128);
      enable({nth("difficulty", d)}, now.canChoose(d));
    }
    picture("filter tick",
            now.GetOnlyCanGetIn() ? "res/UIEditor/Ostrel/zhuangbei/gouxuan2.png" : "res/UIEditor/Ostrel/zhuangbei/gouxuan1.png");
    std::vector<Reward> awards;
    for (const Drop& award : now.getAwardList()) awards.push_back({award.itemid, award.itemcount});
    g_InitItemCell(*this, {.slots = {Tag("award0"), Tag("award1"), Tag("award2")}, .scale = 1.1f}, awards);
    showRooms();
  }

 private:
  static constexpr std::int64_t powerStep = 10'000, mostPower = 990'000;

  // Used by the buttons and by the constructor, so opening the page also asks for the rooms.
  void choose(int difficulty) {
    waiting.ask([difficulty] { DefendSwordInfo->ChangeDifficulty(difficulty); });  // also asks for the rooms
  }

  // The difficulty of the hero's own room comes first, where -1 means none. Next comes the first
  // one with passes left: with 0, 2 and 1 left it is the second. If none has any left, it is the
  // normal one. The position in the array is the difficulty itself.
  static int firstChoice() {
    if (DefendSwordInfo->myDifficulty != -1) return DefendSwordInfo->myDifficulty;
    const auto& all = DefendSwordInfo->difficulties;
    const auto found = std::ranges::find_if(all, [](const auto& difficulty) { return difficulty.mytimes > 0; });
    return found == all.end() ? NORMAL : static_cast<int>(found - all.begin());
  }

  static std::string conditionOf(int difficulty) {
    // The normal difficulty depends on the hero's level and has to be handled first, since the
    // line below looks at the difficulty before the given one.
    if (difficulty == NORMAL)
      return markup(20, Green, ReincarnationInfo.getShowLv(FunctionOpen.GetFunctionOpenLevel(features::pavilion)).text + "级");
    if (DefendSwordInfo->difficulties[difficulty - 1].wined) return markup(20, Green, "已解锁");
    return markup(20, Red, difficulty == HARD ? "通关普通难度" : "通关困难难度");
  }

  void explain() const {
    showTip(widget("rules"),
            markup(20, White,
                   "1.守卫剑阁可单人或组队挑战，副本共分三个难度：普通、困难、炼狱\n"
                   "2.通关普通难度后，可解锁困难模式，通关困难难度后可解锁炼狱模式\n"
                   "3.守卫剑阁挑战等级限制为" +
                       ReincarnationInfo.getShowLv(FunctionOpen.GetFunctionOpenLevel(features::pavilion)).text +
                       "级，未通关的副本可反复挑战\n"
                       "4.单个难度的副本，守护波数越多，奖励越多，每波的奖励每日可获得一次"),
            398);
  }

  void showRooms() {
    const DefendSwordRecord& now = *DefendSwordInfo;
    constexpr const char* titles[] = {"pyfangjian", "knfangjian", "lyfangjian"};
    // The own room's difficulty can differ from the one chosen above, and then the title follows
    // the room.
    picture("room title", std::string("res/UIEditor/Ostrel/shouweijiange/") +
                              titles[now.isIamInARoom() ? now.myDifficulty : now.GetDifficulty()] + ".png");
    // The list and the own room have the same place, so taps are ignored for a moment.
    if (widget("own room")->visible() != now.isIamInARoom()) comesIntoSight(root());
    showIf(now.isIamInARoom(), "own room");
    showIf(!now.isIamInARoom(), "rooms");
    if (now.roomsKnown || now.isIamInARoom()) waiting.end();  // the own room replaces the list
    if (!now.isIamInARoom()) {
      // Forgets the last room's requirement, so that the next room's counts as new even if it is
      // equal. Otherwise an unsent edit, say 80'000 in a room that asks for 50'000, would survive
      // into another room that asks for 50'000.
      required = -1;
      std::vector<DefendRoom> all = now.roomList();
      // Tells a list that is really empty from one that the filter has emptied. Before the rooms
      // are known, neither can be said.
      if (now.roomsKnown) write("no rooms", !all.empty() ? "" : now.rooms.empty() ? "还没有房间" : "没有可加入的房间");
      // Everything below reads now.room and may run only while the hero is in a room.
      return list("room list").renew<RoomRow>(std::move(all));
    }
    const bool master = now.isIamMaster();
    grey("start", !master);
    show({"minus", "plus"}, master);
    // A value that the owner is editing is kept when other members come and go.
    if (changeTo(required, now.room->requirescore)) requirement = required;
    showRequirement();
    showRecruiting();
    list("members").renew<MemberRow>(now.room->members, {.gap = 5});
  }

  // --- The fight power that the owner asks for
  void showRequirement() {
    write("required power", std::to_string(requirement));
    // There is something to confirm only while the edited value differs from the room's.
    showIf(requirement != required, "confirm");
  }
  // Changes the requirement by one step when the finger comes down, and goes on while it is held.
  void press(std::int64_t step, Phase phase) {
    // A finger that drifts a little must not end the repetition. Any phase other than moved and
    // began does end it.
    if (phase == Phase::moved) return;
    if (phase != Phase::began) return held.stop();
    const auto change = [this, step] {
      // Only the limit in the direction of the step is applied: 985'000 plus a step becomes
      // 990'000, and 10'000 minus a step stays 10'000.
      requirement = step < 0 ? std::max(requirement + step, powerStep) : std::min(requirement + step, mostPower);
      showRequirement();
    };
    change();
    // After half a second the steps follow ten times a second, which is 100'000 of power per
    // second. Both stages use the same timer, so one stop() ends whichever is running.
    held = ::after(0.5, [this, change] { held = ::every(0.1, change); });
  }

  // --- The call for recruits
  void callForRecruits() {
    if (!DefendSwordInfo->isIamMaster()) return;
    // The same message as for inviting a single player, but without a name.
    Send_Msg_28_37(*DefendSwordInfo->room, DefendSwordInfo->myDifficulty);
    *recruitsAgainAt = runTime() + 10;
    showRecruiting();
  }
  void showRecruiting() {
    if (!DefendSwordInfo->isIamInARoom()) return;
    // Rounds up, so 9.2 seconds left show as 10 and the number never reaches 0 early. The small
    // margin absorbs rounding: 3.0005 would otherwise show as 4, but becomes 2.9995 and shows as
    // 3.
    const int left = static_cast<int>(std::ceil(*recruitsAgainAt - runTime() - 1e-3));
    write("recruit text", left > 0 ? "招  募（" + std::to_string(left) + "）" : "招    募");
    const bool full = DefendSwordInfo->room->players() >= DefendSwordRecord::MAX_MEMBER;
    grey("recruit", left > 0 || full || !DefendSwordInfo->isIamMaster());
  }

  // Asks back when the hero is alone in his room. The check is made again for the question's text,
  // which becomes empty if somebody joins meanwhile.
  static void begin() {
    const auto isAlone = [] { return DefendSwordInfo->isIamInARoom() && DefendSwordInfo->room->players() == 1; };
    if (!isAlone()) return Send_Msg_28_47();
    PushUI(UI_CommonTipBox([isAlone] { return isAlone() ? "多人协同作战更方便，您确定独自一人接受挑战？" : ""; },
                           {.onOk = Send_Msg_28_47}));
  }

  Waiting waiting{*this, "room list"};
  // The fight power that the room asks for, and the one that the owner is editing; -1: none.
  std::int64_t required = -1, requirement = -1;
  Timer held;
};

Slot<DefendSword> page{[] { return UI_DefendSword(); }};
// Passes a wanted difficulty on to the page. Without one, firstChoice() decides.
const FunctionOpener opener{features::pavilion, [](std::optional<int> difficulty) { return UI_DefendSword(difficulty); }};

}  // namespace

NodeRef UI_DefendSword(std::optional<int> difficulty) { return page.open(difficulty); }
