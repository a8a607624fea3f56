#include "screens/kit/closing.h"

#include <memory>

#include "base/widgets.h"
#include "screens/kit/countdown.h"

namespace {

struct Notice : Widgets {
  explicit Notice(const NodeRef& button) : Widgets("关闭倒计时") {
    root().setAnchor({1, 1});  // below the button; it grows to the left, since the button stands at the right edge
    root().setPosition(button->size().width, 4);
    button->add(Held<Node>(&root()));
  }
  ~Notice() override { root().remove(); }
};

}  // namespace

Timer closeAfter(int seconds, const NodeRef& window, std::function<void()> close) {
  const auto notice = std::make_shared<const Notice>(window->find("close"));
  return countDown(seconds, [notice](int left) { notice->write("words", std::to_string(left) + "秒后关闭"); }, std::move(close));
}
