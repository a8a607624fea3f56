#include "screens/kit/team_list.h"

#include <algorithm>

#include "base/function_gate.h"
#include "base/levels.h"
#include "base/roles.h"
#include "base/screen.h"
#include "engine/flow.h"
#include "screens/kit/tip_box.h"
#include "state/team.h"

namespace {

// A menu of words beside a row, until the next tap.
struct Choice {
  const char* words;
  std::function<void()> act;
};
void offer(const Node& beside, const std::vector<Choice>& choices) {
  constexpr int column = 1, firstButton = 11, buttons = 6;
  Node& layer = onNextTap(G_UILayer());
  const Widgets menu("队员菜单");
  for (int i = 0; i < buttons; ++i) {
    const NodeRef button = menu.widget(firstButton + i);
    button->setVisible(i < static_cast<int>(choices.size()));
    if (!button->visible()) continue;
    button->find<Label>(21 + i)->write(choices[i].words);
    button->onTap([&layer, act = choices[i].act] {
      layer.remove();
      act();
    });
  }
  menu.widget<Flow>(column)->arrange();
  Node& panel = layer.add(Held<Node>(&menu.root()));
  const Vec2 corner = layer.ownPoint(beside.screenPoint({beside.size().width, beside.size().height}));
  panel.setPosition(corner.x + panel.size().width / 2 + 8, std::max(corner.y, panel.size().height + 8) - panel.size().height / 2);
}

std::vector<Choice> choicesFor(const TeamMember& member) {
  const std::string hero = PlayerPool.getHero()->fullname, name = member.name;
  const bool leads = TeamInfo->name == hero;
  if (name == hero) return {leads ? Choice{"解散队伍", send_msg_5_21} : Choice{"退出队伍", send_msg_5_4}};
  std::vector<Choice> choices;
  for (const char* words : {"查看", "好友", "私聊", "拉黑"}) choices.push_back({words, tellNotAvailable});
  if (leads) {
    choices.push_back({"提升队长", [name] { send_msg_5_16(name); }});
    choices.push_back({"踢出队伍", [name] { send_msg_5_14(name); }});
  }
  return choices;
}

class MemberRow : public Row<TeamMember> {
 public:
  MemberRow() : Row("组队11") {
    onTap(45371, [this] { offer(root(), choicesFor(entry())); });
  }
  void draw(const TeamMember& member) override {
    write(53584, markup(18, COLOR_RICH::White,
                        plainText(member.name) + " Lv" + ReincarnationInfo.getShowLv(member.lev).text));
    const Ref<Image> life = widget<Image>(60840);
    life->showLeft(life->size().width * static_cast<float>(member.nowhp) / static_cast<float>(std::max(member.maxhp, 1)));
    showIf(member.master == 1, 32365);
    constexpr const char* jobs[] = {"zhan", "fa", "dao"};
    picture(34988, "res/UIEditor/Ostrel/zudui/" + std::string(jobs[std::clamp(member.job, 0, 2)]) + ".png");
  }
};

enum class Way { search, create };
class WayRow : public Row<Way> {
 public:
  WayRow() : Row("组队10") {
    onTap(58460, [this] {
      if (entry() == Way::create) g_sendMsg_CreateTeam_5_1();
      else tellNotAvailable();
    });
  }
  void draw(const Way& way) override {
    if (way == Way::create) picture(35160, "res/UIEditor/Ostrel/zudui/zi2.png");
  }
};

}  // namespace

void showTeam(ListView list) {
  if (!isInTeam()) return list.renew<WayRow>(std::vector{Way::search, Way::create}, {.gap = 4});
  std::vector<TeamMember> members = TeamInfo->data.members;
  std::ranges::stable_partition(members, [](const TeamMember& member) { return member.master == 1; });
  // The hero's own life is known sooner.
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  for (TeamMember& member : members)
    if (member.name == hero->fullname) member.nowhp = hero->nNowHp, member.maxhp = hero->dwMaxHP;
  list.renew<MemberRow>(std::move(members), {.gap = 4});
}
