#include "screens/kit/waiting.h"

#include "base/request_end.h"
#include "engine/sight.h"
#include "screens/kit/part.h"

Waiting::Waiting(const Widgets& page, Tag content) : Waiting(page, page.widget(content)) {}
Waiting::Waiting(const Widgets& page) : Waiting(page, NodeRef()) {}

Waiting::Waiting(const Widgets& page, NodeRef content) : content(std::move(content)), notice("等待") {
  constexpr int aboveAll = 100;
  addPart(page.root(), notice, aboveAll);
  notice.root().setVisible(false);
  notice.onTap("again", [this] { ask(std::function(question)); });
}

void Waiting::ask(std::function<void()> asked, bool isKnown) {
  if (isKnown) return asked();
  question = std::move(asked);
  content->setEnabled(false);
  lasts = std::make_shared<bool>(true);
  // The text appears with a delay and stays for a minimum time, since it would only flash if the answer comes fast.
  constexpr float unnoticed = 0.1f, brief = 0.4f;
  noticed = after(unnoticed, [this] {
    content->setVisible(false);
    noticed = after(brief, [this] { say("正在加载…"); });
  });
  if (notice.root().visible()) say("正在加载…");
  sentBy(question).whenEnded([this, waits = std::weak_ptr(lasts)](RequestEnd end) {
    if (!waits.expired()) say(end.isSilent() ? "服务器没有回应" : "加载失败", true);
  });
}

void Waiting::end() {
  if (!lasts) return;
  lasts = nullptr;
  noticed.stop();
  content->setEnabled(true);
  content->setVisible(true);
  if (content) comesIntoSight(*content);  // taps are ignored for a moment, since they were meant for what was there before
  notice.root().setVisible(false);
}

void Waiting::say(std::string_view words, bool mayAskAgain) {
  noticed.stop();
  content->setVisible(false);
  Node& root = notice.root();
  if (content) {
    const Vec2 middle = root.parent()->ownPoint(content->screenPoint(content->centre()));
    root.setCorner(middle.x - root.size().width / 2, middle.y - root.size().height / 2);
  }
  root.setVisible(true);
  notice.write("words", words);
  notice.showIf(mayAskAgain, "again");
}
