#include "screens/chat/barrage.h"

#include <algorithm>

#include "base/notices.h"
#include "base/random.h"
#include "base/screen.h"
#include "engine/stage.h"
#include "screens/chat.h"
#include "state/chat.h"

namespace {

constexpr int rows = 20;          // of the whole screen
constexpr std::size_t most = 60;  // at a time; nobody could read more
constexpr float crossing = 10;    // seconds that the text's beginning takes
constexpr float wrapsAt = 1000;

bool hidden = false;
std::vector<NodeRef> running;

// Those that the HUD leaves free, past the hero's head and those of whom he fights.
float freeHeight() {
  constexpr int lowest = 8, highest = 15;
  constexpr float apart = designSize.height / rows;
  std::vector<Rect> heads = headsInFight();
  heads.push_back(heroHead());
  std::vector<float> heights;
  for (int row = lowest; row <= highest; ++row) {
    const Rect strip{0, apart * static_cast<float>(row - 1), designSize.width, apart};
    if (std::ranges::none_of(heads, [&strip](const Rect& head) { return meet(head, strip); })) heights.push_back(strip.top());
  }
  return heights.empty() ? apart * highest : anyOf(heights);
}

void run(const std::string& text) {
  std::erase_if(running, [](const NodeRef& gone) { return !gone; });
  if (running.size() >= most) return;
  const Held<Label> label = make<Label>();
  label->setSize({wrapsAt, 0});
  label->write(text);
  label->setEnabled(false);  // the player goes on with what lies beneath
  const float width = label->textSize().width;
  const float height = freeHeight();
  label->setPosition(designSize.width, height);
  label->run(sequence({moveTo(crossing * (1 + width / designSize.width), {-width, height}),
                       call([gone = NodeRef(*label)] { gone->remove(); })}));
  G_NoticeLayer().add(label);
  running.emplace_back(*label);
}

const Listening sent = chatReceived.listen([](const ChatMessageRecord& record) {
  if (record.btChatType == chatTypes::screen && !hidden) run(record.szChatMsg);
});

}  // namespace

void clearBarrage() {
  for (const NodeRef& label : std::exchange(running, {})) label->remove();
}
void g_settingScreenMsg(bool hide) { hidden = hide; }
bool g_RefreshScreenMsg() { return hidden; }
