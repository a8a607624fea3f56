#include "screens/chat/barrage.h"

#include <algorithm>

#include "base/notices.h"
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
  Vec2 start{designSize.width, height};
  for (const Ref<Label>& text : running)
    if (text && text->position().y == height) start.x = std::max(start.x, text->position().x + text->textSize().width + gap);
  return start;
}

// Returns where the next text begins: in a row without the HUD, the hero's head and the heads of his opponents. All texts have
// the same speed, so a text that begins behind the last one of its row never overlaps it.
Vec2 freeStart() {
  constexpr int lowest = 8, highest = 15;
  constexpr float apart = designSize.height / rows;
  std::vector<Rect> heads = headsInFight();
  heads.push_back(heroHead());
  std::vector<Vec2> starts;
  for (int row = lowest; row <= highest; ++row) {
    const Rect strip{0, apart * static_cast<float>(row - 1), designSize.width, apart};
    if (std::ranges::none_of(heads, [&strip](const Rect& head) { return meet(head, strip); }))
      starts.push_back(behindLast(strip.top()));
  }
  if (starts.empty()) return behindLast(apart * highest);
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
  label->run(sequence({moveTo(crossing * (start.x + width) / designSize.width, {-width, start.y}),
                       call([gone = NodeRef(*label)] { gone->remove(); })}));
  G_NoticeLayer().add(label);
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
