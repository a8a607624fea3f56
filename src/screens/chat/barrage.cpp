#include "screens/chat/barrage.h"

#include "base/random.h"
#include "base/screen.h"
#include "engine/stage.h"
#include "screens/chat.h"
#include "state/chat.h"

namespace {

constexpr int rows = 20;
constexpr std::size_t most = 60;  // at a time; nobody could read more
constexpr float crossing = 10;    // seconds that the text's beginning takes
constexpr float wrapsAt = 1000;

bool hidden = false;
std::vector<NodeRef> running;

void run(const std::string& text) {
  std::erase_if(running, [](const NodeRef& gone) { return !gone; });
  if (running.size() >= most) return;
  const Held<Label> label = make<Label>();
  label->setSize({wrapsAt, 0});
  label->write(text);
  label->setEnabled(false);  // the player goes on with what lies beneath
  const float width = label->textSize().width;
  const float height = designSize.height * static_cast<float>(randomNumber(1, rows)) / rows;
  label->setPosition(designSize.width, height);
  label->run(sequence({moveTo(crossing * (1 + width / designSize.width), {-width, height}),
                       call([gone = NodeRef(*label)] { gone->remove(); })}));
  G_MsgLayer().add(label);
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
