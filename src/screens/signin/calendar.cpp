// The calendar of the luxury sign-in: the first 24 days on one page, the last five on another.
#include <memory>

#include "base/effects.h"
#include "base/screen.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/part.h"
#include "screens/kit/reward_row.h"
#include "screens/shop.h"
#include "screens/signin/signin.h"
#include "state/king_sign.h"

namespace {

const std::string pictures = "res/UIEditor/Ostrel/haohuaqiandao/";

struct Form {
  const char *layout, *dayLayout;
  int first, count, named;  // `first` and `count`: the days on the page; `named`: 4 if each fourth day has a name
  float iconScale;
};
// Days are counted from 0, so the second form covers 24 to 28, which the player sees as days 25 to
// 29.
constexpr Form firstDays{"豪华签到5", "豪华签到日", 0, 24, 4, 0.7f}, lastDays{"豪华签到9", "豪华签到末日", 24, 5, 1, 1.2f};

// Builds the cells once in the constructor. Afterwards, showDays redraws all of them when the
// record changes or a new day begins.
class SignCalendar : public ActivityPage {
 public:
  explicit SignCalendar(const Form& form) : ActivityPage(form.layout), first(form.first) {
    onTap("recharge", [this] { leave(UI_payMain()); });
    for (int i = 0; i < form.count; ++i) {
      // The cells live on the heap, so this reference stays valid while the vector grows.
      const Widgets& cell = *cells.emplace_back(std::make_unique<Widgets>(form.dayLayout));
      const int day = first + i;
      // On the first page, day 3 gives 4 % 4 == 0 and is named as the fourth day. A `named` of 1
      // names each day.
      if ((day + 1) % form.named == 0) cell.write("name", "第" + std::to_string(day + 1) + "天");
      // The icon previews the silver tier, and just the first of its rewards.
      const std::vector<Reward> rewards = readRewards(mydb_wangzheqiandao_tbl[day][signReward(silverSign)]);
      if (!rewards.empty()) iconIn(cell.widget("item"), form.iconScale).setItemData(rewards[0].itemId, rewards[0].count);
      cell.onTap("sign", [this, day] { choose(day); });
      addPart(widget("days"), cell);
    }
    listen(kingSignChanged, [this] { showDays(); });
    every(1, [this] {  // the day changes at midnight
      if (kingSignRecord->dayOfIt() != shownFor) showDays();
    });
    showDays();
  }

  void draw(const ActivityDetailRecord& record) override {
    write("recharged",
          markup(20, COLOR_RICH::White, "今日已充值：") + markup(20, COLOR_RICH::Green, std::to_string(record.dayYB) + "元宝"));
  }

 private:
  // Today does not count as signed even after a sign-in, so its cell stays enabled and a tap still
  // opens its rewards.
  static bool isSigned(int day) { return kingSignRecord->day(day).nSignlev != notSigned && day != kingSignRecord->dayOfIt(); }

  void showDays() {
    shownFor = kingSignRecord->dayOfIt();
    // The old effect goes first, or yesterday's cell would keep shining beside today's.
    if (light) light->remove();
    // Today may be on the other page. With `first` 24 and five cells, days 24 to 28 pass.
    if (shownFor >= first && shownFor < first + std::ssize(cells)) {
      const NodeRef slot = cells[shownFor - first]->widget("item");
      const Held<Node> shine = load_Ani2D("Effect_Action/45061", -1);
      shine->setPosition(slot->centre());
      slot->add(shine, 6);
      light = NodeRef(&*shine);
    }
    for (std::size_t i = 0; i < cells.size(); ++i) {
      const Widgets& cell = *cells[i];
      const int day = first + static_cast<int>(i);
      const int tier = kingSignRecord->day(day).nSignlev;
      // If today is day 5, an unsigned day 4 is missed and can be made up for, while days 5 and 6
      // show the plain sign-in.
      const bool had = isSigned(day), missed = !had && day < kingSignRecord->dayOfIt();
      cell.write("sign text", had ? "已签" : missed ? "补签" : "签到");
      cell.picture("sign", pictures + (had ? "xiao1.png" : missed ? "xiao2.png" : "xiao3.png"));
      cell.enable({"sign"}, !had);
      cell.showIf(!had, "item");
      cell.showIf(had, "stamp");
      constexpr const char* stamps[] = {"yinni2.png", "yinni2.png", "yinni3.png", "yinni1.png"};
      // The tier is the index into the stamps. One above kingSign takes the stamp of silverSign
      // instead of reaching further into the array.
      if (had) cell.picture("stamp", pictures + stamps[tier <= kingSign ? tier : silverSign]);
    }
  }

  void choose(int day) const {
    if (isSigned(day)) return;
    // Past days lead to the supplement window, today and later days to the rewards.
    PushUI(day < kingSignRecord->dayOfIt() ? UI_KingSign_Supplement(day, record().subid) : UI_KingSign_RewardShow(day));
  }

  const int first;
  std::vector<std::unique_ptr<Widgets>> cells;
  int shownFor = 0;  // the day that counts as today
  NodeRef light;     // the effect on that day
};

// HostedPage takes a type, so each form gets a small class that passes it on.
struct Activity_KingSign_Sign : SignCalendar {
  Activity_KingSign_Sign() : SignCalendar(firstDays) {}
};
struct Activity_KingSign_BackSign : SignCalendar {
  Activity_KingSign_BackSign() : SignCalendar(lastDays) {}
};

HostedPage<Activity_KingSign_Sign> page{{PageType::signInDaily}};
HostedPage<Activity_KingSign_BackSign> finalPage{{PageType::signInFinalDays}};

}  // namespace
