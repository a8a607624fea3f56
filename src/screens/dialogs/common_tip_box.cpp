/*
 * Two plain questions, both built on ChoicePage, which differ in layout and in whether the dialog
 * closes before or after the button's function runs. The UI_ functions open them through a Slot,
 * which gives an empty root if the dialog is already open. The overloads with a text function open
 * the dialog with the present text first and then let it follow the function.
 */
#include "base/screen.h"
#include "screens/kit/choice.h"

namespace {

constexpr ChoiceForm usual{.layout = "通用提示框", .sound = Sound::close, .closesFirst = true};
constexpr ChoiceForm second{.layout = "连斩副本4", .sound = Sound::close};

// Adapts a function to ChoicePage, whose answers get the state of a check box. These dialogs have none.
std::function<void(bool)> simple(std::function<void()> act) {
  // An empty function stays empty. Wrapped in the lambda it would look like a real one, and
  // calling it would throw std::bad_function_call.
  if (!act) return {};
  return [act = std::move(act)](bool) { act(); };
}

struct CommonTipBox : ChoicePage {
  CommonTipBox(const std::string& text, const Question& question)
      : ChoicePage(usual, text, question.align,
                   {.onRight = simple(question.onOk),
                    .onLeft = simple(question.onCancel),
                    .onClose = question.onClose,
                    .leftText = question.cancelText,
                    .rightText = question.okText}) {}
};
struct CommonTipBox2 : ChoicePage {
  CommonTipBox2(const std::string& text, std::function<void()> onOk, std::function<void()> onCancel, Align align)
      : ChoicePage(second, text, align,
                   {.onRight = simple(std::move(onOk)),
                    .onLeft = simple(std::move(onCancel)),
                    .leftText = "取消",
                    .rightText = "确定"}) {}
};

Slot<CommonTipBox> dialog{[] { return UI_CommonTipBox("确定要离开副本吗？离开后本次挑战次数不会返还。"); }};
Slot<CommonTipBox2> secondDialog{[] { return UI_CommonTipBox2("待分解物品中含有珍贵物品，分解后不可恢复，是否确定分解？"); }};

}  // namespace

NodeRef UI_CommonTipBox(const std::string& text, Question question) {
  // `question` is copied here, not moved, because its onInit is still needed below.
  const NodeRef root = dialog.open(text, question);
  // Without a root the open dialog belongs to an earlier question, and onInit must not touch that
  // one.
  if (root && question.onInit) {
    question.onInit();
    // onInit may also have closed the dialog, so the slot is tested again before its page is used.
    if (dialog) fitText(*dialog.get(), "question");  // onInit may have changed the text
  }
  return root;
}
NodeRef UI_CommonTipBox(const std::function<std::string()>& text, const Question& question) {
  const NodeRef root = UI_CommonTipBox(text(), question);
  // Only for a dialog opened by this call; otherwise the question that is already open would start
  // to show this text.
  if (root) dialog->follow(text, question.align);
  return root;
}
void CloseUI_CommonTipBox() { dialog.close(); }
NodeRef g_GetCommonTipsBox_MainNode() { return dialog.root(); }

NodeRef UI_CommonTipBox2(const std::string& text, std::function<void()> onOk, std::function<void()> onCancel, Align align) {
  return secondDialog.open(text, std::move(onOk), std::move(onCancel), align);
}
NodeRef UI_CommonTipBox2(const std::function<std::string()>& text, std::function<void()> onOk, std::function<void()> onCancel,
                         Align align) {
  const NodeRef root = UI_CommonTipBox2(text(), std::move(onOk), std::move(onCancel), align);
  if (root) secondDialog->follow(text, align);
  return root;
}
void CloseUI_CommonTipBox2() { secondDialog.close(); }
