// Questions and notices. All screens use these instead of building their own. Each dialog exists at most once: while it is open,
// the function that opens it returns nothing, and PushUI ignores that.
#pragma once
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/per_login.h"
#include "engine/label.h"
#include "engine/ref.h"

template <class T>
class PerSignIn;

// PushUI(UI_CommonTipBox("要离开吗？", {.onOk = [] { leave(); }, .align = Align::centre}));
// OK and Cancel close the dialog before they call their function, so that it can open the next question.
struct Question {
  std::function<void()> onOk, onCancel;
  Align align = Align::left;
  std::string cancelText = "取消", okText = "确定";
  std::function<void()> onInit;   // called after the dialog was built and before it is shown
  std::function<void()> onClose;  // called by the close button, before the dialog closes
};
NodeRef UI_CommonTipBox(const std::string& text, Question = {});
// For a text that may change while the question is open, such as a price: the dialog always shows what `text` returns, and closes
// when that is empty.
NodeRef UI_CommonTipBox(const std::function<std::string()>& text, const Question&);
void CloseUI_CommonTipBox();  // without calling onOk or onCancel
NodeRef g_GetCommonTipsBox_MainNode();

// The same question in another layout. Here the buttons call their function before the dialog closes.
NodeRef UI_CommonTipBox2(const std::string& text, std::function<void()> onOk = {}, std::function<void()> onCancel = {},
                         Align = Align::left);
NodeRef UI_CommonTipBox2(const std::function<std::string()>& text, std::function<void()> onOk,
                         std::function<void()> onCancel = {}, Align = Align::left);
void CloseUI_CommonTipBox2();

// A question with a check box. The buttons pass its state to their function, which is called before the dialog closes.
struct Choice {
  std::function<void(bool ticked)> onRight, onLeft;
  std::function<void()> onClose;             // called by the close button
  std::function<void(bool ticked)> onCheck;  // also called once when the dialog opens
  bool ticked = false;
  std::string boxText;  // beside the check box; empty: the offer not to ask again
  std::string leftText = "取 消", rightText = "确 定";
};
NodeRef UI_CommonTipBox4(const std::string& text, Choice = {});
NodeRef UI_CommonTipBox4(const std::function<std::string()>& text, Choice);
void CloseUI_CommonTipBox4();  // without calling onRight or onLeft
NodeRef g_GetCommonTipsBox4_MainNode();
NodeRef UI_CommonTipBox6(const std::string& text, Choice = {});
void CloseUI_CommonTipBox6();

// Asks before an action that players repeat often. After a yes with the box ticked, `act` is called without a question until the
// player signs out. Every question has its own flag (state/per_sign_in.h):
//   PerSignIn<bool> drawAtOnce;
//   askUnless(drawAtOnce, "是否花费100元宝购买？", [] { send_msg_28_113(1); });
void askUnless(PerSignIn<bool>& sure, const std::string& text, std::function<void()> act, const std::string& boxText = "");
// The same for a text that may change while the question is open.
void askUnless(PerSignIn<bool>& sure, const std::function<std::string()>& text, std::function<void()> act,
               const std::string& boxText = "");

// Asks how many the player buys for ingots. The price is red if he can't pay it.
struct BuyCount {
  int maxCount = 1;
  std::int64_t unitCost = 0;
  std::function<void(int count)> onOk;  // called before the dialog closes, like onCancel
  std::function<void()> onCancel;
  // If this is given, the dialog shows what the purchase changes in place of the count. This function writes the widgets "caption
  // now", "value now", "caption then" and "value then" whenever the count changes; the caller writes them once after opening the
  // dialog.
  std::function<void(int count)> onChange;
  int defaultCount = 1;
};
NodeRef UI_CommonBuyTipBox(const std::string& text, BuyCount);
void CloseUI_CommonBuyTipBox();  // without calling onOk or onCancel

// Asks how many the player buys, for any currency. The dialog doesn't check whether he can pay.
struct SlideCount {
  std::int64_t unitPrice = 1;
  int maxCount = 1;
  std::function<void(int count)> onOk;  // called before the dialog closes
  // The hero's level of the battle pass. If it is given, the dialog sells levels of the pass for its points, and writes its own
  // text.
  std::optional<int> level;
};
NodeRef UI_CommonSlideTipBox(const std::string& text, SlideCount);
void CloseUI_CommonSlideTipBox();

// A notice with one button, which calls onConfirm before the notice closes.
struct Notice {
  std::function<void()> onConfirm;
  std::string title = "提示", buttonText = "确认";
  Align align = Align::centre;
  std::function<void()> onClose;  // called whenever the notice has closed, for whatever reason
  std::optional<float> offsetY;   // puts the text at y = 409 + offsetY; empty: in the middle
};
NodeRef UI_CommonTipBox3(const std::string& text, Notice = {});
void CloseUI_CommonTipBox3();

// A long text in a panel.
NodeRef UI_CommonTipBox5(const std::string& text);
void CloseUI_CommonTipBox5();

// Shows rules in a scrolling list below a title, which is a picture. Without `markup` it shows the rules of the pumpkin event.
NodeRef UI_ActivityPumpkin_Explain(std::optional<std::string> markup = {}, std::string_view titleImagePath = {});
void CloseUI_ActivityPumpkin_Explain();

// Shows up to six rewards ("701002:500|702003:3"). The button to claim them is grey as long as `claimable` returns false.
NodeRef UI_Common_GetRewardTips(const std::string& title, std::string_view rewards, std::function<bool()> claimable,
                                std::function<void()> onClaim = {});  // called before the dialog closes
void CloseUI_Common_GetRewardTips();

// Shows up to twelve rewards that the player has won or can claim. Unlike the dialogs above, this function also shows the pop-up,
// and several can be open at the same time.
struct RewardItem {
  int itemID = 0;
  std::optional<double> itemNum;
  std::optional<int> nType;  // badge at its corner: 2 lucky, 3 super reward, 4 breakthrough, other values: extra
};
struct RewardClaim {
  std::function<void()> fn;  // claims the rewards; called before the pop-up closes
  std::string title;
  bool canClaim = true;
  bool onlyOnClose = false;  // calls `fn` after the pop-up has closed, for whatever reason
  // For rewards that the player has received already: a second button that repeats what has brought them, such as a draw.
  std::string againText;
  std::function<void()> again;  // called after the pop-up has closed
};
void PushUI_RewardCommonTips(const std::vector<RewardItem>&, RewardClaim = {});
