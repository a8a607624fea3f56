// Questions and notices. Screens don't build their own; they open one of these. Each exists at most once: an
// opener whose dialog is open returns nothing, and PushUI then shows nothing.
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
// OK and Cancel close the dialog and then act, so that one question may follow another.
struct Question {
  std::function<void()> onOk, onCancel;
  Align align = Align::left;
  std::string cancelText = "取消", okText = "确定";
  std::function<void()> onInit;   // once everything is drawn, before the dialog is shown
  std::function<void()> onClose;  // the close button; the dialog is still open
};
NodeRef UI_CommonTipBox(const std::string& text, Question = {});
// A text that changes while the question is open, as a price does: it follows. Empty, it is settled, and closes.
NodeRef UI_CommonTipBox(const std::function<std::string()>& text, const Question&);
void CloseUI_CommonTipBox();  // answers nothing
NodeRef g_GetCommonTipsBox_MainNode();

// The same choice on another ground; the answer acts before the dialog closes.
NodeRef UI_CommonTipBox2(const std::string& text, std::function<void()> onOk = {},
                         std::function<void()> onCancel = {}, Align = Align::left);
NodeRef UI_CommonTipBox2(const std::function<std::string()>& text, std::function<void()> onOk,
                         std::function<void()> onCancel = {}, Align = Align::left);
void CloseUI_CommonTipBox2();

// The same with a box to tick. The answers learn whether it is ticked, and act before the dialog closes.
struct Choice {
  std::function<void(bool ticked)> onRight, onLeft;
  std::function<void()> onClose;             // the close button
  std::function<void(bool ticked)> onCheck;  // also once when the dialog opens
  bool ticked = false;
  std::string boxText;  // in place of the offer not to ask again
  std::string leftText = "取 消", rightText = "确 定";
};
NodeRef UI_CommonTipBox4(const std::string& text, Choice = {});
NodeRef UI_CommonTipBox4(const std::function<std::string()>& text, Choice);
void CloseUI_CommonTipBox4();  // answers nothing
NodeRef g_GetCommonTipsBox4_MainNode();
NodeRef UI_CommonTipBox6(const std::string& text, Choice = {});
void CloseUI_CommonTipBox6();

// Asks before what a player does again and again. Once he has said yes with the box ticked, it is done
// without a question until he leaves the game. Every question has its own flag (state/per_sign_in.h):
//   PerSignIn<bool> drawAtOnce;
//   askUnless(drawAtOnce, "是否花费100元宝购买？", [] { send_msg_28_113(1); });
void askUnless(PerSignIn<bool>& sure, const std::string& text, std::function<void()> act,
               const std::string& boxText = "");
// The text follows what it asks about, as above.
void askUnless(PerSignIn<bool>& sure, const std::function<std::string()>& text, std::function<void()> act,
               const std::string& boxText = "");

// How many the hero buys for ingots. The price is red where he can't pay it.
struct BuyCount {
  int maxCount = 1;
  std::int64_t unitCost = 0;
  std::function<void(int count)> onOk;  // like onCancel, before the dialog closes
  std::function<void()> onCancel;
  // With it the dialog shows no count, but an arrow between what is and what will be. The caller writes both
  // sides, "caption now" and "value now", "caption then" and "value then"; the first time himself.
  std::function<void(int count)> onChange;
  int defaultCount = 1;
};
NodeRef UI_CommonBuyTipBox(const std::string& text, BuyCount);
void CloseUI_CommonBuyTipBox();  // answers nothing

// The same for several kinds of purchases, with a price that isn't checked.
struct SlideCount {
  std::int64_t unitPrice = 1;
  int maxCount = 1;
  std::function<void(int count)> onOk;  // before the dialog closes
  // The hero's level of the battle pass: then the dialog sells more of them for the pass's points, and says
  // so in place of the text.
  std::optional<int> level;
};
NodeRef UI_CommonSlideTipBox(const std::string& text, SlideCount);
void CloseUI_CommonSlideTipBox();

// A notice with one button, which acts before the notice closes.
struct Notice {
  std::function<void()> onConfirm;
  std::string title = "提示", buttonText = "确认";
  Align align = Align::centre;
  std::function<void()> onClose;  // after every close, whoever closes it
  std::optional<float> offsetY;   // places the text at 409 + offsetY
};
NodeRef UI_CommonTipBox3(const std::string& text, Notice = {});
void CloseUI_CommonTipBox3();

// A long text in a panel.
NodeRef UI_CommonTipBox5(const std::string& text);
void CloseUI_CommonTipBox5();

// Rules to scroll through, under the picture of a title. Without rules those of the pumpkin event.
NodeRef UI_ActivityPumpkin_Explain(std::optional<std::string> markup = {},
                                   std::string_view titleImagePath = {});
void CloseUI_ActivityPumpkin_Explain();

// Up to five rewards ("701002:500|702003:3") that the player can claim, or one day will; the button follows.
NodeRef UI_Common_GetRewardTips(const std::string& title, std::string_view rewards, std::function<bool()> claimable,
                                std::function<void()> onClaim = {});  // before the dialog closes
void CloseUI_Common_GetRewardTips();

// Up to twelve rewards that were won or can be claimed. This one pushes itself, and several may lie on each
// other.
struct RewardItem {
  int itemID = 0;
  std::optional<double> itemNum;
  std::optional<int> nType;  // mark at its corner: 2 lucky, 3 super reward, 4 breakthrough, any other extra
};
struct RewardClaim {
  std::function<void()> fn;  // the claim, before the pop-up closes
  std::string title;
  bool canClaim = true;
  bool onlyOnClose = false;  // fn comes after the pop-up has closed, however that happens
  // For what is his already: he confirms, or taps a second button that does the same once more.
  std::string againText;
  std::function<void()> again;  // after the pop-up has closed
};
void PushUI_RewardCommonTips(const std::vector<RewardItem>&, RewardClaim = {});
