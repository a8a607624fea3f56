#include "base/screen.h"
#include "screens/dialogs.h"

namespace {

class CommonTipBox : public Page {
 public:
  CommonTipBox(const std::string& text, Question asked) : Page("通用提示框"), question(std::move(asked)) {
    write(60456, text, question.align);
    write(37548, question.okText);
    write(61536, question.cancelText);
    onTap(27444, Sound::close, [this] {
      if (question.onClose) question.onClose();
      close();
    });
    onTap(31795, Sound::close, [this] {
      close();
      if (question.onCancel) question.onCancel();
    });
    onTap(37140, Sound::close, [this] {
      close();
      if (question.onOk) question.onOk();
    });
  }

 private:
  Question question;
};

Slot<CommonTipBox> dialog{[] { return UI_CommonTipBox("确定要离开副本吗？离开后本次挑战次数不会返还。"); }};

}  // namespace

NodeRef UI_CommonTipBox(const std::string& text, Question question) {
  const std::function<void()> onInit = question.onInit;
  NodeRef root = dialog.open(text, std::move(question));
  if (root && onInit) onInit();
  return root;
}
void CloseUI_CommonTipBox() { dialog.close(); }
NodeRef g_GetCommonTipsBox_MainNode() { return dialog.root(); }
