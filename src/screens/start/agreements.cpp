// The privacy policy, and the notice about the age for which the game is suitable.
#include "base/screen.h"
#include "base/settings.h"
#include "engine/http.h"
#include "engine/window.h"
#include "screens/dialogs.h"
#include "screens/start.h"
#include "screens/start/backdrop.h"

namespace {

constexpr Ink white{20, COLOR_RICH::White}, white22{22, COLOR_RICH::White};

// One text, joined by the compiler from adjacent literals. The tabs indent each paragraph and "\n"
// ends it.
constexpr char ages[] =
    "\t\t\t\t1）本游戏是一款角色扮演类游戏，适用于年满16周岁及以上的用户，建议未成年人在家长监护下使用游戏产品。\n"
    "\t\t\t\t2）本游戏基于架空的幻想世界观，没有基于真实历史和现实事件的改编内容。游戏玩法基于玩家自身的操作，"
    "鼓励玩家通过训练提高技巧，游戏中有竞技对抗玩法，也有基于文字和语音的陌生人社交系统。\n"
    "\t\t\t\t3）本游戏中有用户实名认证系统，认证为未成年人的用户将接受以下管理：\n"
    "\t\t\t\t游戏中部分玩法和道具需要付费。未满8周岁的用户不能付费；8周岁以上未满16周岁的未成年人用户，"
    "单次充值金额不得超过50元人民币，每月充值金额累计不得超过200元人民币；16周岁以上的未成年人用户，"
    "单次充值金额不得超过100元人民币，每月充值金额累计不得超过400元人民币。\n"
    "\t\t\t\t未成年人用户每日22时到次日8时不得使用，法定节假日每天不得使用超过3小时，其他时间每天使用游戏不得超过1.5小时。\n"
    "\t\t\t\t4）本游戏以神话传说为题材，画面与音乐均为古典风格，能给玩家带来美的感受。"
    "游戏的组队玩法需要玩家通力协作，共同完成大型团队任务和比赛，有助于培养团队合作能力。";

// Agreeing ticks the box on the login screen through `g_setCheckState_Login()` and saves "PriPol",
// which that screen reads when it is built. Refusing leads to a question before the client ends.
class PrivacyPolicy : public SignInPage {
 public:
  PrivacyPolicy() : SignInPage("隐私协议") {
    write("refuse text", white22("不同意"));
    write("agree text", white22("确认并同意"));
    onTap("refuse", [] { refuse(); });
    onTap("agree", [this] {
      if (canBeRead) Save_Local_Data(0, "PriPol", "1");  // otherwise the player is asked again at the next start
      g_setCheckState_Login(true);
      close();
    });
    // An empty answer leaves the list blank and `canBeRead` false. The player can still agree
    // then, but just for the present login screen, as nothing is saved.
    httpGet(UtiltityTool.accountAddress("VAppleApi/PrivacyPolicy.txt"), whileOpen([this](const std::string& policy) {
              if (policy.empty()) return;
              canBeRead = true;
              list("policy").write(policy);
              list("policy")->at(0)->setEnabled(false);  // links in a text from the web must not run actions of the client
            }));
  }

 private:
  // The question from `refuse()` is a window of its own and would otherwise stay when this page
  // closes, for instance because the server has let the player in.
  void closed() override { CloseUI_CommonTipBox(); }
  // The roles of the buttons are turned round: cancelling ends the client, and the confirming
  // button returns to the policy. At 1112 the question lies above the policy, which the login
  // screen opens at 1111.
  static void refuse() {
    PushUI(UI_CommonTipBox(white("取消《用户协议》和《隐私政策》的授权，您将无法继续进行游戏，请确认是否取消授权并退出游戏。"),
                           {.onCancel = endClient, .cancelText = white("我要退出"), .okText = white("我再想想")}),
           1112);
  }

  bool canBeRead = false;  // the text has come
};

// A tap beside the text closes the page just like its button does.
class AgeAppropTips : public SignInPage {
 public:
  AgeAppropTips() : SignInPage("适龄提示") {
    list("ages").write(markup(20, "246-208-162-255", ages));
    onTap("close", [this] { close(); });
    onTap("mask", [this] { close(); });
  }
};

Slot<PrivacyPolicy> policy;
Slot<AgeAppropTips> tips;

}  // namespace

NodeRef UI_PrivacyPolicy() { return policy.open(); }
NodeRef UI_AgeAppropTips() { return tips.open(); }
