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
#include "base/told.h"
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
  node.setAnchor({0, 0});
  node.setSize(designSize);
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

constexpr float messageHeight = 48;
constexpr int inTitle = 1;  // tag of a message that is shown in a title bar

// Where a message stands over a page: at the upper edge of the screen, or exactly on the title of a window that reaches up there,
// so that the title doesn't show behind it.
float heightInTitle() {
  constexpr float usual = 719;
  for (const Held<Node>& window : std::views::reverse(G_UILayer().children())) {
    const NodeRef title = window->visible() ? window->find("title") : NodeRef();
    if (!title || !title->onScreen()) continue;
    const float its = title->screenPoint(title->centre()).y;
    return std::abs(its - usual) < messageHeight ? its : usual;
  }
  return usual;
}

// Removes a message when it has been visible long enough. The time starts again on another map, since nobody can read while one
// loads.
class Reading : public Animated {
  void pass(float seconds) override {
    constexpr float enough = 1.75f;
    time = onScreen() ? time + seconds : 0;
    if (time < enough || std::exchange(over, true)) return;
    parent()->run(sequence({fadeOut(0.4f), call([gone = parent()] { gone->remove(); })}));
  }

  float time = 0;
  bool over = false;
};

}  // namespace

// In the world, a new message pushes the earlier ones upwards. Over a page or dialog it replaces them and stands in the title
// bar, where nothing can be tapped. It stays for its whole time, even if the page closes.
void PushMsg(std::string_view text) {
  if (NO_REMSG) return;
  constexpr float height = messageHeight, inWorld = 330, rise = 30;  // inWorld: at the hero's feet
  const Held<Image> bubble = make<Image>();
  bubble->name = "message";
  Label& label = bubble->addNew<Label>();
  label.setStyle(textLook("message"));
  label.setAlign(Align::centre);
  label.setVertical(Align::centre);
  label.setSize({900, height});
  label.write(text);
  const Size words = label.textSize();
  const float width = words.width + 120;
  const bool travels = !G_MsgLayer().visible();  // while a map loads: pages will have closed before the message is read
  const bool aside = !travels && isCovered({(designSize.width - words.width) / 2, inWorld - height / 2, words.width, height});

  const std::vector<Held<Node>> others = G_MsgLayer().children();
  for (const Held<Node>& earlier : others) {
    if (earlier->name != "message") continue;
    if (aside) earlier->remove();
    else if (earlier->tag != inTitle) earlier->run(moveBy(0.2f, {0, height + 8}).ease(Ease::exponentialOut));
  }
  G_MsgLayer().add(bubble);
  bubble->wear("bubble");
  bubble->setSize({width, height});
  if (aside) {  // an opaque background, so that the title doesn't shine through
    bubble->tag = inTitle;
    constexpr float title = 420;
    Node& ground = bubble->add(make<Fill>(Colour{42, 12, 12, 255}), -1);
    ground.setSize({std::max(words.width + 24, title), height - 4});
    ground.setPosition(width / 2, height / 2);
  }
  bubble->setPosition(designSize.width / 2, (aside ? heightInTitle() : inWorld) - rise);
  label.setPosition((width - 900) / 2, height);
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
    return std::ranges::any_of(G_MsgLayer().children(),
                               [](const Held<Node>& one) { return one->name == "message" && one->tag == inTitle; });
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
