// Questions and notices. Screens don't build their own; they open one of these. Each exists at most once: an
// opener whose dialog is open returns nothing, and PushUI then shows nothing.
#pragma once
#include <functional>
#include <string>

#include "engine/label.h"
#include "engine/ref.h"

// PushUI(UI_CommonTipBox("要离开吗？", {.onOk = [] { leave(); }, .align = Align::centre}));
// OK and Cancel close the dialog and then act, so that one question may follow another.
struct Question {
  std::function<void()> onOk, onCancel;
  Align align = Align::left;
  std::string cancelText = "取消", okText = "确定";
  std::function<void()> onInit;   // once everything is drawn, before the dialog is shown
  std::function<void()> onClose;  // the close button; the dialog is still open
};
NodeRef UI_CommonTipBox(const std::string& text, Question = {});
void CloseUI_CommonTipBox();  // answers nothing
NodeRef g_GetCommonTipsBox_MainNode();

// The same choice on another ground; the answer acts before the dialog closes.
NodeRef UI_CommonTipBox2(const std::string& text, std::function<void()> onOk = {},
                         std::function<void()> onCancel = {}, Align = Align::left);
void CloseUI_CommonTipBox2();

// A notice with one button, which acts before the notice closes.
struct Notice {
  std::function<void()> onConfirm;
  std::string title = "提示", buttonText = "确认";
  Align align = Align::centre;
  std::function<void()> onClose;   // after every close, whoever closes it
  std::optional<float> offsetY;    // places the text at 409 + offsetY
};
NodeRef UI_CommonTipBox3(const std::string& text, Notice = {});
void CloseUI_CommonTipBox3();

// A long text in a panel.
NodeRef UI_CommonTipBox5(const std::string& text);
void CloseUI_CommonTipBox5();
