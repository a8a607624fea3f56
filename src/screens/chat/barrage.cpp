#include "screens/chat/barrage.h"

#include <algorithm>

#include "base/random.h"
#include "base/screen.h"
#include "engine/stage.h"
#include "screens/chat.h"
#include "state/chat.h"

namespace {

constexpr int rows = 20;          // into which the screen is divided
constexpr std::size_t most = 60;  // texts at the same time
constexpr float crossing = 10;    // seconds that the beginning of a text takes to cross the screen
constexpr float wrapsAt = 1000;

bool hidden = false;
std::vector<Ref<Label>> running;

Vec2 behindLast(float height) {
  constexpr float gap = 24;
  Vec2 start{visibleArea().right(), height};
  for (const Ref<Label>& text : running)
    if (text && text->position().y == height) start.x = std::max(start.x, text->position().x + text->textSize().width + gap);
  return start;
}

// Returns where the next text begins. All texts have the same speed, so a text that begins behind the last one of its row never
// overlaps it.
Vec2 freeStart() {
  const Rect area = visibleArea();
  std::vector<Vec2> starts;
  for (int row = 1; row <= rows; ++row) starts.push_back(behindLast(area.y + area.height / rows * static_cast<float>(row)));
  const float soonest = std::ranges::min(starts, {}, &Vec2::x).x;
  std::erase_if(starts, [soonest](Vec2 start) { return start.x > soonest; });
  return anyOf(starts);
}

void run(const std::string& text) {
  std::erase_if(running, [](const Ref<Label>& gone) { return !gone; });
  if (running.size() >= most) return;
  const Held<Label> label = make<Label>();
  label->setSize({wrapsAt, 0});
  label->write(text);
  label->setEnabled(false);  // taps go to what lies beneath
  const float width = label->textSize().width;
  const Vec2 start = freeStart();
  label->setPosition(start);
  const Rect area = visibleArea();
  const float end = area.x - width;
  label->run(sequence(
      {moveTo(crossing * (start.x - end) / area.width, {end, start.y}), call([gone = NodeRef(*label)] { gone->remove(); })}));
  G_MsgLayer().add(label, -1);  // above every screen, but below messages, which the player has to read
  running.emplace_back(*label);
}

const Listening sent = chatReceived.listen([](const ChatMessageRecord& record) {
  if (record.btChatType == chatTypes::screen && !hidden) run(record.szChatMsg);
});

}  // namespace

void clearBarrage() {
  for (const Ref<Label>& label : std::exchange(running, {})) label->remove();
}
void g_settingScreenMsg(bool hide) { hidden = hide; }
bool g_RefreshScreenMsg() { return hidden; }
