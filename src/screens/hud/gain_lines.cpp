// Shows short lines at the lower right about what the hero has gained and spent.
#include <algorithm>
#include <deque>
#include <optional>
#include <ranges>
#include <vector>

#include "base/colours.h"
#include "base/covered.h"
#include "base/local_data.h"
#include "base/notices.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/roles.h"
#include "base/screen_stack.h"
#include "base/tables.h"
#include "base/text.h"
#include "base/told.h"
#include "engine/action.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/markup.h"
#include "engine/timer.h"
#include "screens/kit/suspense.h"
#include "state/beads.h"
#include "state/gains.h"
#include "state/items.h"
#include "state/resources.h"
#include "state/session.h"
#include "state/treasure_hunt.h"

namespace {

constexpr std::size_t mostShown = 5, mostWaiting = 100;
constexpr float lineHeight = 20;

struct Line {
  std::string what;
  std::int64_t change;
  Colour colour;
  std::string text() const { return (change > 0 ? "获得:" : "消耗:") + what + "×" + std::to_string(std::abs(change)); }
  bool isLike(const Line& other) const {
    return what == other.what && colour == other.colour && (change > 0) == (other.change > 0);
  }
};

class GainLines : public Node {
 public:
  GainLines() {
    setAnchor({0, 0});
    standAside();
    watching = every(0.1, [this] {
      standAside();
      if (asked.empty()) windows.assign(G_UILayer().children().begin(), G_UILayer().children().end());
    });
  }

  void add(Line line) {
    standAside();
    if (children().size() < mostShown) return show(line);
    // Adds equal gains up while they wait. A long hunt brings so many that their lines would otherwise appear minutes later.
    const auto same = std::ranges::find_if(waiting, [&line](const Line& other) { return line.isLike(other); });
    if (same != waiting.end()) same->change += line.change;
    else if (waiting.size() < mostWaiting) waiting.push_back(std::move(line));
  }
  // A page hides the lines, so one message names what the player has just bought or claimed there. There is no such message if a
  // new window shows the gain or the page has shown a message of its own. Gains from a fight that goes on behind the page don't
  // count.
  void answer(std::string_view what, std::int64_t gain) {
    standAside();
    if (!wanted() || visible() || !isBeingServed()) return;
    const int request = servedRequest();
    if (asked.empty() || asked.back().request != request) asked.push_back({request});
    asked.back().gains.emplace_back(what, gain);
    telling = after(0.1, [this] {
      telling = every(everyFrame, [this] {
        const bool waits = Suspense::isOn();
        if (!waits) tellAsked();
        return waits;
      });
    });
  }

 private:
  void tellAsked() {
    standAside();
    const bool isShown = visible() || std::ranges::any_of(G_UILayer().children(), [this](const Held<Node>& window) {
                           return !std::ranges::count(windows, NodeRef(*window));
                         });
    std::vector<Gain> untold;
    for (const Answer& answer : std::exchange(asked, {})) {
      if (isShown || toldOf->contains(answer.request)) continue;
      for (const Gain& gain : answer.gains) {
        const auto same = std::ranges::find(untold, gain.first, &Gain::first);
        if (same == untold.end()) untold.push_back(gain);
        else same->second += gain.second;
      }
    }
    if (untold.empty()) return;
    constexpr std::size_t most = 5;
    std::string told;
    for (const auto& [what, gain] : untold | std::views::take(most))
      told += (told.empty() ? "获得:" : "　") + what + "×" + returnNumerStr(static_cast<double>(gain));
    PushMsg(told + (untold.size() > most ? "…" : ""));
  }
  void standAside() {
    // The place of usual lines, without room for longer ones, since an event's reminder stands beside it.
    constexpr Rect lines{745, 305, 180, 110};
    setVisible(wanted() && !isCovered(lines));
  }
  void show(const Line& line) {
    Fill& ground = addNew<Fill>(Colour{0, 0, 0, 70});
    Label& label = ground.addNew<Label>();
    label.setStyle({1, 18, line.colour});
    label.setPosition(4, lineHeight + 2);
    label.write(line.text());
    ground.setAnchor({0, 1});
    ground.setSize({label.textSize().width + 8, lineHeight});
    ground.run(sequence({wait(3), fadeOut(0.3f), call([this, &ground] { end(ground); })}));
    arrange();
  }
  void end(Node& line) {
    line.remove();
    if (!waiting.empty()) {
      const Line next = std::move(waiting.front());
      waiting.pop_front();
      show(next);
    }
    arrange();
  }
  // Places the lines between the hero and his skills, with the oldest on top.
  void arrange() {
    const std::size_t lines = children().size();
    float width = 0, y = lineHeight * static_cast<float>(lines);
    setPosition(748, 350 - lineHeight * static_cast<float>(lines / 2));
    for (const Held<Node>& line : children()) {
      line->setPosition(0, y);
      y -= lineHeight;
      width = std::max(width, line->size().width);
    }
    setSize({width, lineHeight * static_cast<float>(lines)});  // standAside() of other notices avoids this area
  }

  static bool wanted() { return Load_Local_Data(0, "sysMsg") != "0"; }  // the player can turn the lines off in the settings
  std::deque<Line> waiting;
  using Gain = std::pair<std::string, std::int64_t>;
  struct Answer {
    int request;
    std::vector<Gain> gains = {};
  };
  std::vector<Answer> asked;
  std::vector<NodeRef> windows;  // the windows open before the first answer; a newer one shows the gain itself
  Timer watching, telling;
};

struct Purse {
  int level = 0;
  std::int64_t experience = 0, gold = 0, ingots = 0;
};
PerLogin<Purse> purse;

NodeRef areaThere() { return G_NoticeLayer().childNamed("tipsShowLayout"); }

void tell(std::string_view what, std::int64_t change, Colour colour = COLOR_RGB::White) {
  auto* area = dynamic_cast<GainLines*>(areaThere().get());
  if (!area || change == 0) return;
  if (change > 0) area->answer(what, change);
  area->add({std::string(what), change, colour});
}

Purse purseOf(const HeroRecord& hero) { return {hero.dwLevel, hero.i64NowExp, hero.dwGold, hero.dwZhuGold}; }

const Listening entered = worldEntered.listen([] {
  if (const NodeRef earlier = areaThere()) earlier->remove();
  G_NoticeLayer().addNew<GainLines>().name = "tipsShowLayout";
  *purse = purseOf(*PlayerPool.getHero());
});
const Listening itemCame = itemCountChanged.listen([](int baseId, std::int64_t change) {
  if (baseId == GRT_MERIT && change < 0) return;  // spent merit isn't shown
  const int quality = baseId == huntingPoints ? 1 : mydb_item_base_tbl[baseId]["道具阶数|nQuality"];
  const bool isMoney = itemType(baseId) == ITEM_TYPE_RESOURCE && baseId != huntingPoints;
  tell(itemName(baseId), change, isMoney ? COLOR_RGB::White : quality > 0 ? COLOR_RICH_QUALITY_RGB[quality] : COLOR_RGB::Gray);
});
const Listening purseChanged = heroChanged.listen([] {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  if (!hero || purse->level == 0) return;  // the hero isn't in the world yet
  const Purse now = purseOf(*hero), before = std::exchange(*purse, now);
  std::int64_t experience = now.experience - before.experience;
  for (int level = before.level; level < now.level; ++level)
    experience += exp_table_index(level, hero->job)["升级所需经验|i64NeedExp"].integer();
  tell("经验", experience);
  tell("金币", now.gold - before.gold);
  tell("元宝", now.ingots - before.ingots);
});
PerLogin<std::optional<std::int64_t>> inBead;  // the bead's experience; empty until the server has told it
const Listening beadFilled = beadChanged.listen([] {
  const std::int64_t before = inBead->value_or(BeadsExpInfo->nowexp);
  *inBead = BeadsExpInfo->nowexp;
  tell("灵珠经验", **inBead - before);
});

}  // namespace
