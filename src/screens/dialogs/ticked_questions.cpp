/*
 * Questions with a check box, and askUnless, which uses one of them to skip a question the player
 * has already agreed to. All three askUnless functions lead to ask(), which either acts at once or
 * opens CommonTipBox4 and stores the state of the box when the right button is tapped.
 */
#include "base/screen.h"
#include "screens/kit/choice.h"
#include "screens/kit/todays_yes.h"
#include "state/per_sign_in.h"

namespace {

// usualBoxText stands beside the check box when the caller gives no boxText.
constexpr ChoiceForm usual{.layout = "通用勾选二级", .usualBoxText = "本次登录不再提示"};
constexpr ChoiceForm treasure{.layout = "教主宝藏2", .usualBoxText = "本次登陆不再提示"};

struct CommonTipBox4 : ChoicePage {
  CommonTipBox4(const std::string& text, Choice choice) : ChoicePage(usual, text, Align::centre, std::move(choice)) {}
};
struct CommonTipBox6 : ChoicePage {
  CommonTipBox6(const std::string& text, Choice choice) : ChoicePage(treasure, text, Align::centre, std::move(choice)) {}
};

// `Sure` is a flag that can be tested and assigned as a bool, here the value inside a PerSignIn or
// a TodaysYes. `Text` is a string or a function, and selects the overload of UI_CommonTipBox4.
template <class Sure, class Text>
void ask(Sure& sure, const Text& text, std::function<void()> act, const std::string& boxText) {
  if (sure) return act();
  // If such a question is already open, no second one appears and `act` is dropped. No onLeft is
  // given, so a refusal leaves the flag as it was.
  PushUI(UI_CommonTipBox4(text, {.onRight =
                                     [&sure, act = std::move(act)](bool ticked) {
                                       // The flag is held by reference and must outlive the
                                       // dialog. It is set before `act`, so that an `act` which
                                       // asks with the same flag already finds the new value.
                                       sure = ticked;
                                       CloseUI_CommonTipBox4();  // because `act` may ask the next question
                                       act();
                                     },
                                 .boxText = boxText}));
}

Slot<CommonTipBox4> dialog{[] { return UI_CommonTipBox4("是否花费100元宝购买乾坤石？"); }};
Slot<CommonTipBox6> treasureDialog{[] { return UI_CommonTipBox6("是否花费500元宝进行十次寻宝？"); }};

}  // namespace

NodeRef UI_CommonTipBox4(const std::string& text, Choice choice) { return dialog.open(text, std::move(choice)); }
NodeRef UI_CommonTipBox4(const std::function<std::string()>& text, Choice choice) {
  const NodeRef root = UI_CommonTipBox4(text(), std::move(choice));
  // Skipped if another question holds the dialog, whose text would otherwise be replaced.
  if (root) dialog->follow(text, Align::centre);
  return root;
}
void CloseUI_CommonTipBox4() { dialog.close(); }
NodeRef g_GetCommonTipsBox4_MainNode() { return dialog.root(); }

NodeRef UI_CommonTipBox6(const std::string& text, Choice choice) { return treasureDialog.open(text, std::move(choice)); }
void CloseUI_CommonTipBox6() { treasureDialog.close(); }

void askUnless(PerSignIn<bool>& sure, const std::string& text, std::function<void()> act, const std::string& boxText) {
  ask(*sure, text, std::move(act), boxText);
}
void askUnless(PerSignIn<bool>& sure, const std::function<std::string()>& text, std::function<void()> act,
               const std::string& boxText) {
  ask(*sure, text, std::move(act), boxText);
}
void askUnless(TodaysYes& sure, const std::string& text, std::function<void()> act) {
  ask(sure, text, std::move(act), "今日不再提示");
}
