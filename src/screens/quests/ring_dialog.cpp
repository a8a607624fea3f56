// The talk with the NPC of a ring quest, either an ordinary one or one on the dragon ridge.
#include "base/screen.h"
#include "engine/image.h"
#include "screens/dialogs.h"
#include "screens/dragon_ridge.h"
#include "screens/kit/asker.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/slots.h"
#include "screens/quests.h"
#include "screens/quests/npc_talk.h"
#include "screens/quests/quest_texts.h"
#include "state/dragon_ridge.h"
#include "state/growing.h"
#include "state/items.h"
#include "state/quests.h"
#include "state/resources.h"
#include "world/roles.h"

namespace {

constexpr Ink white{20, COLOR_RICH::White}, green{20, COLOR_RICH::Green};

// Gives the table row, the loop and the status of the ring, in that order. The talk uses the three
// together as the ring's identity: if one of them differs from an earlier reading, the ring has
// moved on.
std::tuple<int, int, int> stageOfRing(bool ridge) {
  const RidgeMissionRecord& onRidge = g_GetMoLongLing_MissionData();
  return ridge ? std::tuple(onRidge.dwRecordedLevel, onRidge.dwLoops, onRidge.bStatus) : MissionInfo->LoopDataList.stage();
}

// Row and status are read once, when the talk opens, and stay fixed. A ring that moves on
// therefore closes the talk instead of redrawing it, so what act() sends always belongs to the
// words on the screen.
class RingTalk : public NpcTalk {
 public:
  RingTalk(bool ridge, const Role& npc)
      : NpcTalk(npc),
        ridge(ridge),
        row(ridge ? mydb_kuafu_huanshirenwu_tbl[g_GetMoLongLing_MissionData().dwRecordedLevel]
                  : mydb_huanshirenwu_tbl[MissionInfo->LoopDataList.nID]),
        status(std::get<2>(stageNow())) {
    // Status 0 offers the ring and status 2 completes it. The other statuses get a talk that only
    // closes, since act() sends nothing for them.
    const bool offered = status == 0, reached = status == 2;
    if (offered || reached)
      say({.npcId = row[offered ? "开始NPC" : "结束NPC"],
           .words = row[offered ? "接受任务npc对话" : "完成任务npc对话"],
           .caption = offered ? "接受任务" : "完成任务",
           .seconds = row[offered ? "自动接受任务时间" : "自动完成任务时间"],
           .afterSeconds = offered ? "秒后,自动接受任务" : "秒后,自动完成任务"});
    else
      say({.npcId = row["结束NPC"],
           .words = status == 3 ? "今日的任务已全部完成，请明日再来" : "任务尚未完成",
           .caption = "关闭",
           .seconds = 15,
           .afterSeconds = "秒后自动关闭"});
    showIf(offered, "finish");
    write("finish text", "快速完成");
    onTap("finish", [this] { offerToFinish(); });
    show({"progress"});
    constexpr float besideProgress = 232;  // the width left for the speaker's name
    widget("speaker")->setSize({besideProgress, widget("speaker")->size().height});
    showIf(!ridge, "claim");
    showClaim();
    onTap("claim", [this] {
      // Steps through the four claims and back to the first: after 3 comes (3 + 1) % 4 = 0.
      setRingClaim((ringClaim() + 1) % static_cast<int>(std::size(claims)));
      showClaim();
    });
    showProgress();
    showRewards();
    // The ring may change by a late answer to the last request, or at midnight, when the ring quests begin anew.
    listen(ridge ? ridgeChanged : missionsChanged, [this, stage = stageNow()] {
      // The stage was captured at opening, so news that leaves this ring as it was doesn't close
      // the talk.
      if (stageNow() != stage) close();
    });
  }

 private:
  std::tuple<int, int, int> stageNow() const { return stageOfRing(ridge); }

  // Shows whether finished rings are claimed automatically, and how many times over.
  static constexpr const char* claims[] = {"关闭", "单倍", "双倍", "三倍"};
  void showClaim() const { write("claim text", std::string("自动领取：") + claims[ringClaim()]); }

  void showProgress() const {
    const int all = ridge ? 5 : 14;
    // On the ridge dwLoops is shown as it stands. Otherwise it includes the ring in progress,
    // hence the minus one: 5 gives 4/14. Status 3 means that the day is finished and counts as all
    // 14.
    const int done = ridge ? g_GetMoLongLing_MissionData().dwLoops : status == 3 ? all : MissionInfo->LoopDataList.dwLoops - 1;
    write("rings done", std::to_string(done) + "/" + std::to_string(all));
    const Ref<Image> fill = widget<Image>("progress fill");
    fill->showLeft(fill->size().width * static_cast<float>(done) / static_cast<float>(all));
  }

  void showRewards() const {
    std::vector<Reward> rewards{{GRT_EXP, row["经验奖励"].number()}};
    if (ridge) {
      const std::vector<Reward> items = readRewards(row["道具奖励"]);
      // Of the ridge's item rewards just the last is shown, after the experience. back() needs the
      // check for an empty list.
      if (!items.empty()) rewards.push_back(items.back());
    } else {
      for (const Reward& reward : ringRewards()) rewards.push_back(reward);
    }
    g_InitItemCell(*this, {.slots = inRow("reward", questSlots), .scale = 0.75f}, rewards);
  }

  // An ordinary ring first tries claimRingByItself(), and the reward dialog opens only if that
  // returns false. A ridge ring skips the attempt and always gets its dialog.
  void act() override {
    if (status == 0) {
      if (ridge) send_msg_9_43(npc);
      else send_msg_9_22(0, npc, 1);
    } else if (status == 2 && (ridge || !claimRingByItself(npc))) {
      PushUI(ridge ? UI_MoLongLing_MissionReward(npc) : UI_LoopMissionMulti(npc));
    }
  }

  void offerToFinish() {
    const Cost cost = costOf(row["单次秒环花费"]);
    const std::string words = white("是否花费") + green(std::to_string(cost.needed)) + white("个") +
                              markup(20, itemColour(cost.item), itemName(cost.item)) + white("快速完成？");
    // The talk may end first and take the ring, which can still be finished at once then.
    const auto isUnfinished = [ridge = ridge, asked = stageNow()] {
      // Accepting the ring moves its status from 0 to 1 and keeps the offer valid. Another row or
      // loop, or a status from 2 on, ends it. The lambda holds copies and not the talk, which may
      // be gone by then.
      const auto [row, loop, status] = stageOfRing(ridge);
      return row == std::get<0>(asked) && loop == std::get<1>(asked) && status < 2;
    };
    const OutlivesAsker stays;
    // The words come from a function, so that each call checks the ring as it is at that moment.
    PushUI(UI_CommonTipBox([words, isUnfinished] { return isUnfinished() ? words : ""; },
                           {.onOk =
                                [cost, ridge = ridge, close = whileOpen([this] { this->close(); })] {
                                  // The cost is checked on the tap, because the hero's items may
                                  // have changed while the box was open. If they don't suffice,
                                  // nothing is sent and the talk stays.
                                  if (!covered(cost)) return PushMsg(itemName(cost.item) + "数量不足");
                                  if (ridge) send_msg_9_45();
                                  else send_msg_9_42();
                                  close();
                                },
                            .align = Align::centre}));
  }

  // Must stay declared before row and status: members are initialised in this order, and both read
  // it, status through stageNow().
  const bool ridge;
  const TableRow row;
  const int status;
};

Slot<RingTalk> dialog{[] { return dialog.open(false, Role()); }};

// On the ridge only the ridge ring is considered, with its first NPC at status 0 and its last NPC
// afterwards. Elsewhere a quest of the same NPC takes precedence over the ring.
const Listening talks = npcTouched.listen([](const RoleRef<Role>& npc) {
  if (!listensTo(*npc)) return;
  const int id = npc->crettypeid;
  if (isOnDragonRidge()) {
    const RidgeMissionRecord& ring = g_GetMoLongLing_MissionData();
    const TableRow row = mydb_kuafu_huanshirenwu_tbl[ring.dwRecordedLevel];
    if (row && row[ring.bStatus == 0 ? "开始NPC" : "结束NPC"] == id) PushUI(dialog.open(true, *npc));
  } else if (isRingOfNpc(id) && !questOfNpc(id)) {
    PushUI(dialog.open(false, *npc));
  }
});

}  // namespace

// Covers the statuses in which the talk has nothing to accept or complete. An empty result lets
// the caller go on to the NPC's usual text.
NodeRef talkOfRingUnderWay(const Role& npc) {
  const LoopRecord& ring = MissionInfo->LoopDataList;
  const bool waits = (ring.bStatus == 1 || ring.bStatus == 3) && mydb_huanshirenwu_tbl[ring.nID]["结束NPC"] == npc.crettypeid;
  return waits ? dialog.open(false, npc) : NodeRef();
}
