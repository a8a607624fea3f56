#include "screens/kit/waiting.h"

#include "base/request_end.h"

Waiting::Waiting(const Widgets& page, Tag content, Tag words)
    : content(page.widget(content)), words(page.widget<Label>(words)) {}

void Waiting::begin(const Sent& sent, std::string_view ifLost) {
  content->setEnabled(false);
  lasts = std::make_shared<bool>(true);
  constexpr float unnoticed = 0.1f;
  noticed = after(unnoticed, [this] { say("正在加载…"); });
  sent.whenEnded([this, ifLost = std::string(ifLost), waits = std::weak_ptr(lasts)](RequestEnd end) {
    if (!waits.expired()) say((end.answered || end.refused ? "" : "服务器没有回应，") + ifLost);
  });
}

void Waiting::end() {
  if (!lasts) return;
  lasts = nullptr;
  noticed.stop();
  content->setEnabled(true);
  content->setVisible(true);
  words->write("");
}

void Waiting::say(std::string_view text) {
  noticed.stop();
  content->setVisible(false);
  words->write(text);
}
