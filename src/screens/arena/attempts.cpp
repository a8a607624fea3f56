#include "base/screen.h"
#include "screens/arena/pages.h"
#include "screens/kit/count_chooser.h"
#include "state/contests.h"

namespace {

constexpr CountForm counts{
    .minus = 6462, .plus = 11591, .track = 47490, .knob = 7374, .fill = 21688, .holds = true};
constexpr int perDay = 492, price = 493;  // of the game's constants

class OneVOne_Buy : public Page {
 public:
  OneVOne_Buy() : Page("商城06") {
    Image& ticket = widget(1)->addNew<Image>();
    ticket.show("skin/icon/duel.png");
    ticket.setSize(widget(1)->size());
    ticket.setPosition(widget(1)->centre());
    for (const int button : {19557, 36644}) onTap(button, Sound::close, [this] { close(); });
    onTap(41556, Sound::close, [this] {
      if (count.count() > 0) buyAttempts(count.count());
    });
    listen(contestsChanged, [this] { offer(); });
    offer();
  }

  void update() override {
    write(25818, markup(22, COLOR_RICH::White, "购买挑战次数：" + std::to_string(count.count())) + "\n" +
                     markup(20, COLOR_RICH::Red, "未使用的次数会在0点被重置"));
    write(23588, numberText(globalValue(price) * count.count()));
  }

 private:
  void offer() {
    count.offer(static_cast<int>(globalValue(perDay)) - OneVOneInfo->nBuyTimes);
    grey(41556, count.count() < 1);
    update();
  }

  CountChooser count{*this, counts, [this](int) { update(); }};
};

Slot<OneVOne_Buy> dialog;

}  // namespace

NodeRef UI_OneVOne_Buy() { return dialog.open(); }
