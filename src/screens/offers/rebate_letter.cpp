// A letter with a rebate for players who recharged in the closed beta.
#include "base/screen.h"
#include "screens/kit/item_icon.h"
#include "screens/offers.h"
#include "state/resources.h"
#include "state/welfare.h"

namespace {

constexpr Ink white{22, COLOR_RICH::White}, red{22, COLOR_RICH::Red};

class FeedBack : public Page {
 public:
  FeedBack() : Page("封测回馈") {
    using namespace COLOR_RICH;
    onTap("mask", [this] { close(); });
    // Sends the claim and leaves the letter open; a tap on the mask closes it.
    onTap("claim", SendMsg_2_119);
    write("subject", markup(24, BGold, "主题：") + markup(24, White, "充值返利信息"));
    write("letter", white("亲爱的龙友：\n　　感谢您封测期间对本游戏的大力支持，我们将根据您在封测期间的充值金额，给予") +
                        red("150%") + white("的元宝返利，同时赠送您在封测区充值金额对等的") + red("Vip等级") +
                        white("，封测返还元宝只能领取一次，领取之后其他区将无法再领取，请慎重领取。"));
    // The amount comes from betaRebate, while the 150% in the letter is fixed text. Whoever
    // changes the rate must keep the two in step.
    iconIn(widget("ingots")).setItemData(GRT_YB, static_cast<double>(betaRebate()));
  }
};

Slot<FeedBack> letter;

}  // namespace

NodeRef UI_FeedBack() { return letter.open(); }
