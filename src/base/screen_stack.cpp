#include "base/screen_stack.h"

#include <algorithm>
#include <cmath>
#include <deque>
#include <ranges>

#include "base/covered.h"
#include "base/debug_switches.h"
#include "base/notices.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"
#include "engine/action.h"
#include "engine/animated.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/sight.h"
#include "engine/stage.h"
#include "engine/timer.h"

namespace {

Node& layer(int z) {
  Node& node = stage().add(make<Layer>(), z);
  node.coverScreen();
  return node;
}

int pagesOverHud = 0;

}  // namespace

Node& G_MapLayer() {
  static Node& world = layer(0);
  return world;
}
Node& G_NoticeLayer() {
  static Node& notices = layer(1);
  return notices;
}
Node& G_HudLayer() {
  static Node& hud = layer(2);
  return hud;
}
Node& G_UILayer() {
  static Node& screens = layer(3);
  return screens;
}
Node& G_MsgLayer() {
  static Node& messages = layer(4);
  return messages;
}

void PushUI(NodeRef root, int zOrder) {
  if (!root || root->parent()) return;
  G_UILayer().add(Held<Node>(root.get()), zOrder);
  if (handled()) turnElsewhere();
  comesIntoSight(*root);
}

void HideMainUI() {
  ++pagesOverHud;
  for (Node* layer : {&G_NoticeLayer(), &G_HudLayer()}) layer->setVisible(false);
}
void ShowMainUI() {
  if (pagesOverHud > 0) --pagesOverHud;
  for (Node* layer : {&G_NoticeLayer(), &G_HudLayer()}) layer->setVisible(pagesOverHud == 0);
}

namespace {
std::vector<NodeRef> hiddenScreens;
}

void HideAllUI() {
  HideMainUI();
  for (const Held<Node>& screen : G_UILayer().children())
    if (screen->visible()) hiddenScreens.emplace_back(*screen).get()->setVisible(false);
}
void ShowAllUI() {
  ShowMainUI();
  for (const NodeRef& screen : std::exchange(hiddenScreens, {})) screen->setVisible(true);
}

namespace {

constexpr float messageHeight = 48, besideWords = 60;  // besideWords: the space on each side of a message's words
constexpr int inTitle = 1;                             // tag of a message that is shown in a title bar

std::vector<Held<Node>> messages() {
  std::vector<Held<Node>> all = G_MsgLayer().children();
  std::erase_if(all, [](const Held<Node>& one) { return one->name != "message"; });
  return all;
}

// Where a message stands over a page: at the upper edge of the screen, or exactly on the title of a window that reaches up there,
// so that the title doesn't show behind it.
float heightInTitle() {
  const float usual = visibleArea().top() - 31;
  for (const Held<Node>& window : std::views::reverse(G_UILayer().children())) {
    const NodeRef title = window->visible() ? window->find("title") : NodeRef();
    if (!title || !title->onScreen()) continue;
    const float its = title->screenPoint(title->centre()).y;
    return std::abs(its - usual) < messageHeight ? its : usual;
  }
  return usual;
}

// Whether a message's words lie over a page or dialog.
bool isOverPage(const Node& message) {
  const float words = message.size().width - 2 * besideWords;
  const Vec2 at = message.position();
  return isCovered({at.x - words / 2, at.y - messageHeight / 2, words, messageHeight});
}

// Moves a message into the title bar, where nothing can be tapped, and removes all others.
void standInTitle(Node& message) {
  for (const Held<Node>& other : messages())
    if (other.get() != &message) other->remove();
  message.tag = inTitle;
  message.setPosition(designSize.width / 2, heightInTitle());
  constexpr float title = 420;
  const Size size = message.size();
  Node& ground = message.add(make<Fill>(Colour{42, 12, 12, 255}), -1);  // opaque, so that the title doesn't shine through
  ground.setSize({std::max(size.width - 2 * besideWords + 24, title), size.height - 4});
  ground.setPosition(size.width / 2, size.height / 2);
}

// Removes a message when it has been visible long enough. The time starts again on another map, since nobody can read while one
// loads. A message from the world leaves the texts of a page that opens under it.
class Reading : public Animated {
  void pass(float seconds) override {
    constexpr float enough = 1.75f;
    time = onScreen() ? time + seconds : 0;
    if (over) return;
    if (time >= enough) {
      over = true;
      parent()->run(sequence({fadeOut(0.4f), call([gone = parent()] { gone->remove(); })}));
    } else if (time > 0 && parent()->tag != inTitle && messages().back().get() == parent() && isOverPage(*parent())) {
      parent()->stopActions();
      parent()->setOpacity(255);
      standInTitle(*parent());
    }
  }

  float time = 0;
  bool over = false;
};

}  // namespace

// In the world, a new message pushes the earlier ones upwards. Over a page or dialog it replaces them and stands in the title
// bar. It stays for its whole time, even if the page closes.
void PushMsg(std::string_view text) {
  if (NO_REMSG) return;
  constexpr float inWorld = 330, rise = 30;  // inWorld: at the hero's feet
  const Held<Image> bubble = make<Image>();
  bubble->name = "message";
  Label& label = bubble->addNew<Label>();
  label.setStyle(textLook("message"));
  label.setAlign(Align::centre);
  label.setVertical(Align::centre);
  label.setSize({900, messageHeight});
  label.write(text);
  const float width = label.textSize().width + 2 * besideWords;
  label.setPosition((width - 900) / 2, messageHeight);
  bubble->wear("bubble");
  bubble->setSize({width, messageHeight});
  bubble->setPosition(designSize.width / 2, inWorld);

  const bool travels = !G_MsgLayer().visible();  // while a map loads: pages will have closed before the message is read
  if (!travels && isOverPage(*bubble)) {
    standInTitle(*bubble);
  } else {
    for (const Held<Node>& earlier : messages())
      if (earlier->tag != inTitle) earlier->run(moveBy(0.2f, {0, messageHeight + 8}).ease(Ease::exponentialOut));
  }
  G_MsgLayer().add(bubble);
  bubble->setPosition(bubble->position() - Vec2{0, rise});
  bubble->setOpacity(0);
  bubble->run(moveBy(0.3f, {0, rise}).ease(Ease::exponentialOut));
  bubble->run(fadeIn(0.15f));
  bubble->addNew<Reading>();
}

namespace {
struct News {
  std::deque<std::string> waiting;
  Timer telling;
};
PerLogin<News> news;
}  // namespace

void pushNews(std::string_view text) {
  const auto isReading = [] {
    return std::ranges::any_of(messages(), [](const Held<Node>& one) { return one->tag == inTitle; });
  };
  if (!news->telling.running() && !isReading()) return PushMsg(text);
  constexpr std::size_t most = 10;  // on a busy server, the player would otherwise read what happened minutes ago
  if (news->waiting.size() == most) news->waiting.pop_front();
  news->waiting.emplace_back(text);
  constexpr double apart = 0.3;  // in the world, where a message doesn't wait for the last one
  if (!news->telling.running())
    news->telling = every(apart, [isReading] {
      if (isReading()) return true;
      PushMsg(news->waiting.front());
      news->waiting.pop_front();
      return !news->waiting.empty();
    });
}

// A server may use messages that the client's table doesn't have yet. The player then reads the number, by which he can ask for
// help.
void PushMsg(int systemMessage) {
  if (systemMessage == 0) return;
  const Cell text = mydb_systemmessage_tbl[systemMessage]["提示内容"];
  PushMsg(text.empty() ? "系统提示：" + std::to_string(systemMessage) : std::string(text.text()));
}
