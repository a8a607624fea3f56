/*
 * A short notice with one confirming button, and a panel for long texts. Each is a Page held by
 * its own Slot, so the open and close functions merely pass on to that.
 */
#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/asker.h"
#include "screens/kit/choice.h"

namespace {

class CommonTipBox3 : public Page {
 public:
  CommonTipBox3(const std::string& words, Notice given) : Page("通用二级1"), notice(std::move(given)) {
    write("title", notice.title);
    write("notice", words, notice.align);
    write("ok text", notice.buttonText);
    fitText(*this, "notice");
    if (notice.offsetY) {
      constexpr float margin = 24;  // between the frame and its content
      widget<Label>("notice")->setVertical(Align::left);
      // Replaces the vertical place only, x stays. An offsetY of 15 gives y = 409 + 15 - 24 = 400,
      // since the position counts from inside the frame's margin.
      widget("notice")->setPosition(widget("notice")->position().x, 409 + *notice.offsetY - margin);
    }
    // onConfirm runs while the notice is still open, and onClose follows through closed() once it
    // has closed. The close button skips onConfirm but still leads to onClose.
    onTap("ok", [this] {
      const Asker::Answer answered(asker);
      if (notice.onConfirm) notice.onConfirm();
      close();
    });
    onTap("close", [this] { close(); });
  }

 private:
  void closed() override {
    if (notice.onClose) notice.onClose();
  }

  Asker asker{*this};
  const Notice notice;
};

class CommonTipBox5 : public Page {
 public:
  explicit CommonTipBox5(const std::string& text) : Page("通用TIPS提示") {
    list("text").write(text);
    onTap("close", [this] { close(); });
  }
};

constexpr char rules[] =
    "1.活动期间，每次砸蛋消耗1把金锤，必得1件奖励。\n"
    "2.砸开全部金蛋后，可以免费刷新一次。\n"
    "3.金锤可以在商城购买，也可以通过每日充值获得。\n"
    "4.活动结束后，剩余的金锤将会清空，请及时使用。";

Slot<CommonTipBox3> notice{[] { return UI_CommonTipBox3("BOSS结晶即将过期，请注意及时兑换使用！"); }};
Slot<CommonTipBox5> panel{[] { return UI_CommonTipBox5(rules); }};

}  // namespace

NodeRef UI_CommonTipBox3(const std::string& text, Notice given) { return notice.open(text, std::move(given)); }
void CloseUI_CommonTipBox3() { notice.close(); }

NodeRef UI_CommonTipBox5(const std::string& text) { return panel.open(text); }
void CloseUI_CommonTipBox5() { panel.close(); }
