// Shows short lines at the lower right about what the hero has gained and spent.
#include <algorithm>
#include <deque>
#include <optional>

#include "base/colours.h"
#include "base/covered.h"
#include "base/local_data.h"
#include "base/notices.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/screen_stack.h"
#include "base/tables.h"
#include "engine/action.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/timer.h"
#include "screens/kit/suspense.h"
#include "screens/world.h"
#include "state/beads.h"
#include "state/gains.h"
#include "state/items.h"
#include "state/resources.h"
#include "state/session.h"
#include "state/spirit_mine.h"
#include "state/treasure_hunt.h"
#include "world/roles.h"

namespace {

constexpr std::size_t mostShown = 5, mostWaiting = 100;
constexpr float lineHeight = 20;

struct Line {
  std::string what;
  std::int64_t change;
  Colour colour;
  // Whether the player has asked for it, or an event brings it that has just taken the hero home, or is over while he lies dead. Who
  // falls in a bout reads its result instead.
  bool isAnswer = isBeingServed() || !G_MsgLayer().visible() || isRevivalAwaited();
  double came = runTime();
  std::string text() const { return (change > 0 ? "获得:" : "消耗:") + what + "×" + std::to_string(std::abs(change)); }
  bool isLike(const Line& other) const {
    return what == other.what && colour == other.colour && (change > 0) == (other.change > 0) && isAnswer == other.isAnswer;
  }
};

// While a page covers the lines' place, only those that answer the player or tell an event's prizes are shown: what the hero gains
// by a fight behind the page doesn't concern it.
class GainLines : public Node {
 public:
  GainLines() {
    setAnchor({0, 0});
    noticesAvoid(*this);
    watching = keepAside([this] {
      renew();
      return true;
    });
  }

  void add(Line line) {
    // Adds equal gains up while they wait. A long hunt brings so many that their lines would otherwise appear minutes later.
    const auto same = std::ranges::find_if(waiting, [&line](const Line& other) { return line.isLike(other); });
    if (same != waiting.end()) same->change += line.change;
    else if (waiting.size() < mostWaiting) waiting.push_back(std::move(line));
    renew();
  }

 private:
  void renew() {
    if (!G_MsgLayer().visible()) return;  // while a map loads; what an event has brought is told after the journey home
    // The place of usual lines, without room for longer ones, since an event's reminder stands beside it.
    constexpr Rect usual{745, 305, 180, 110};
    const bool isOverPage = isCovered(usual) || !G_NoticeLayer().visible();
    setVisible(Load_Local_Data(0, "sysMsg") != "0");  // the player can turn the lines off in the settings
    for (const Held<Node>& line : children()) line->setVisible(!isOverPage || line->tag == answer);
    if (isOverPage) std::erase_if(waiting, [](const Line& line) { return !line.isAnswer; });
    while (!waiting.empty() && (!isOverPage || Suspense::isOver(waiting.front().came)) && makeRoom()) {
      show(waiting.front());
      waiting.pop_front();
    }
    arrange();
  }
  bool makeRoom() {
    if (children().size() < mostShown) return true;
    const auto hidden = std::ranges::find_if(children(), [](const Held<Node>& line) { return !line->visible(); });
    if (hidden == children().end()) return false;
    (*hidden)->remove();
    return true;
  }
  void show(const Line& line) {
    Fill& ground = addNew<Fill>(Colour{0, 0, 0, 70});
    if (line.isAnswer) ground.tag = answer;
    Label& label = ground.addNew<Label>();
    label.setStyle({1, 18, line.colour});
    label.setPosition(4, lineHeight + 2);
    label.write(line.text());
    ground.setAnchor({0, 1});
    ground.setSize({label.textSize().width + 8, lineHeight});
    ground.run(sequence({wait(3), fadeOut(0.3f), call([&ground] { ground.remove(); })}));
  }
  // Places the lines between the hero and his skills, with the oldest on top. On a page, they make room for its words.
  void arrange() override {
    const auto lines =
        static_cast<float>(std::ranges::count_if(children(), [](const Held<Node>& line) { return line->visible(); }));
    float width = 0, y = lineHeight * lines;
    for (const Held<Node>& line : children()) {
      if (!line->visible()) continue;
      line->setPosition(0, y);
      y -= lineHeight;
      width = std::max(width, line->size().width);
    }
    const bool isFirst = size().height == 0;
    const Rect usual{748, 350 - lineHeight * std::floor(lines / 2), width, lineHeight * lines};
    setSize({usual.width, usual.height});
    if (lines == 0) return;
    const bool hasRoom = !isCovered(usual);
    if (isFirst || hasRoom) setPosition(usual.x, usual.y);
    if (!hasRoom) standBesideWords(*this);
  }

  static constexpr int answer = 1;  // tag of a line
  std::deque<Line> waiting;
  Timer watching;
};

struct Purse {
  int level = 0;
  std::int64_t experience = 0, gold = 0, ingots = 0;
};
PerLogin<Purse> purse;

NodeRef areaThere() { return G_MsgLayer().childNamed("tipsShowLayout"); }

void tell(std::string_view what, std::int64_t change, Colour colour = COLOR_RGB::White) {
  auto* area = dynamic_cast<GainLines*>(areaThere().get());
  if (!area || change == 0) return;
  area->add({std::string(what), change, colour});
}

Purse purseOf(const HeroRecord& hero) { return {hero.dwLevel, hero.i64NowExp, hero.dwGold, hero.dwZhuGold}; }

const Listening entered = worldEntered.listen([] {
  if (const NodeRef earlier = areaThere()) earlier->remove();
  G_MsgLayer().addNew<GainLines>().name = "tipsShowLayout";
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
// Amounts that aren't items; empty until the server has told them.
PerLogin<std::optional<std::int64_t>> inBead, spiritStones;
void tellSince(std::optional<std::int64_t>& before, std::int64_t now, std::string_view what) {
  tell(what, now - std::exchange(before, now).value_or(now));
}
const Listening beadFilled = beadChanged.listen([] { tellSince(*inBead, BeadsExpInfo->nowexp, "灵珠经验"); });
const Listening stonesDug = spiritMineChanged.listen([] { tellSince(*spiritStones, MineInfo->mine, "灵石"); });

}  // namespace
