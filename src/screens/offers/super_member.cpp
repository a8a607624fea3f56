// Shows how players who have recharged a lot can contact a personal assistant of the operator.
#include <algorithm>

#include "base/screen.h"
#include "base/settings.h"
#include "screens/offers.h"
#include "screens/shop.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink green{22, Green}, paleGold{22, PaleGold}, yellow{22, Yellow};

class SuperMember : public Page {
 public:
  SuperMember() : Page("超级会员") {
    onTap("close", Sound::close, [this] { close(); });
    onTap("recharge", [this] {
      close();
      PushUI(UI_payMain());
    });
    listen(heroChanged, [this] { update(); });
    update();
  }

  void update() override {
    // At least one badge is required, even if the setting is 0 or less. This also keeps the
    // divisor of the bar's share above 0.
    const int held = PlayerPool.getHero()->maxBadge, wanted = std::max(UtiltityTool.superMemberBadges, 1);
    const bool member = held >= wanted;
    const std::string& name = UtiltityTool.superMemberContact;
    const std::string condition =
        paleGold("累计获得") + yellow(std::to_string(wanted)) + paleGold("充值徽章即可成为超级会员，由专属客服一对一为您服务。");
    // Three cases: the condition for those who aren't members yet, and for members either the
    // contact or, if none is set, the promise of a mail.
    write("words", !member        ? condition
                   : name.empty() ? paleGold("尊贵的超级会员，专属客服将通过邮件与您联系。")
                                  : paleGold("尊贵的超级会员，您的专属客服：") + green(plainText(name)));
    // The count stops at the goal: 12 badges of 10 read 10/10.
    write("progress text", std::to_string(std::min(held, wanted)) + "/" + std::to_string(wanted));
    const float share = std::min(1.f, static_cast<float>(held) / static_cast<float>(wanted));
    widget("progress fill")->setSize({barLength * share, widget("progress fill")->size().height});
    showIf(!member, "recharge");
  }

 private:
  // The full width, taken from the layout. Member initialisers run after Page's constructor and
  // before this class's constructor body, so it is read before the first update() shortens the
  // bar.
  const float barLength = widget("progress fill")->size().width;
};

Slot<SuperMember> page;

}  // namespace

NodeRef UI_ShowGirlQQ() { return page.open(); }
