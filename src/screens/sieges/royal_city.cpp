// The royal city: the guild that rules it, its salary, and the way into the next siege.
#include <algorithm>

#include "base/classes.h"
#include "base/globals.h"
#include "base/red_dots.h"
#include "base/request_end.h"
#include "base/screen.h"
#include "base/server_clock.h"
#include "engine/picture.h"
#include "engine/sound.h"
#include "screens/dialogs.h"
#include "screens/items.h"
#include "screens/kit/dates.h"
#include "screens/kit/glow.h"
#include "screens/kit/item_icon.h"
#include "screens/sieges.h"
#include "screens/world.h"
#include "state/entrances.h"
#include "state/sieges.h"
#include "state/timed_events.h"
#include "world/figure.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{22, White}, blue{22, Blue}, green{22, Green}, paleGold{22, PaleGold};

const Table mydb_citywar_tbl{"citywar"};
constexpr std::string_view nobody = "虚位以待";

// The seats of the city's rulers. `job` is the class of the figure that a vacant seat shows.
struct Seat {
  int job;
  bool mirrored;
};
// Seat 0 is the lord's. His picture does not depend on a class, so the -1 matters just for the
// fallback figure, where it is clamped to 0.
constexpr Seat seats[] = {{-1, false}, {1, true}, {0, false}, {2, false}, {0, true}, {2, true}};
constexpr struct {
  const char* name;
  int picture;
} classes[] = {{"warrior", 35006}, {"mage", 35004}, {"taoist", 35002}};

// Prefers a still picture and falls back to a Figure if the file is missing. A woman's picture has
// the number after the man's: a female mage takes 35005.png, a female lord 35001.png.
Held<Node> figureOf(const RoyalCityRecord::Holder& holder, bool isLord) {
  const bool female = holder.Sex == 0;
  const auto& its = classes[std::clamp(holder.Job, 0, 2)];
  const std::string picture = "res/img/gongchengzhan/" + std::to_string((isLord ? 35000 : its.picture) + female) + ".png";
  if (!findPicture(picture)) return make<Figure>(std::string(its.name) + (female ? "_female" : "_male"));
  const Held<Image> image = make<Image>();
  image->show(picture);
  image->fitPicture();
  return image;
}

bool rulesTheCity() {
  const std::string& own = PlayerPool.getHero()->szClanName;
  // A hero without a guild and a city without a ruler both have an empty name. The test for
  // emptiness keeps them from matching.
  return *royalCity && !own.empty() && own == (*royalCity)->ClanName;
}

std::string dateOf(std::int64_t time) { return dateText(time, "%Y-%m-%d"); }

// The first case that fits gives the text, so the order counts: a siege under way, one tonight,
// one soon after servers merged, the city's first siege, and otherwise the general schedule from
// the table. Today goes before the merger, or a siege on the same evening would be announced for
// tomorrow.
std::string openingOf(const RoyalCityRecord& city) {
  constexpr std::int64_t twoDays = 172'800;
  const auto line = [](std::string_view caption, const std::string& value) {
    return markup(24, Orange, caption) + markup(24, Green, value);
  };
  if (city.NextOpenTime == -1) return line("开启时间：", "正在激烈进行中");
  const TableRow event = mydb_huodong_tbl[kInvalidBeg];
  const Opening next = nextOpening(kInvalidBeg).value_or(Opening());
  const std::string range = startOf(next) + " - " + endOf(next);
  if (dateOf(city.NextOpenTime) == dateOf(server.time())) return line("开启时间：", "今晚 " + range);
  // A merger time of 0 means none, and one that is still in the future does not count yet.
  const bool merged = server.merged && server.merged <= server.time();
  if (merged && server.time() - server.merged < twoDays) return line("开启时间：", "明晚 " + range);
  if (!merged && city.first) return line("首战时间：", dateOf(city.NextOpenTime));
  return line("开启时间：", event["活动显示时间|showTime"]);
}

class HuangChangMainUI : public Page {
 public:
  HuangChangMainUI() : Page("主城") {
    hideHud();
    onTap("close", Sound::close, [this] { close(); });
    onTap("claim", claimSiegeSalary);
    onTap("enter", [] {
      // -1 marks a siege under way, the one state in which the request to enter is sent.
      if (*royalCity && (*royalCity)->NextOpenTime == -1) send_msg_7_19(0);
      else PushMsg(631007);
    });
    onTap("rules", [] { PushUI(UI_ActivityPumpkin_Explain(std::string(mydb_citywar_tbl[1]["规则说明"]))); });
    onTap("weapon", [] { PushUI(UI_baseEquipMain(prizeWeapon())); });
    iconIn(widget("weapon")).setItemData(prizeWeapon());
    iconIn(widget("weapon")).setTouchable(false);
    listen(royalCityChanged, [this] { update(); });
    listen(heroChanged, [this] { showSalary(); });  // depends on the hero's guild
    every(1, [this] { showOpening(); });            // "tonight" ends at midnight
    listen(mapChanged, [] {
      if (isWhereSiegesAre()) showWorld();  // this page would cover the siege
    });
    PlayOnlyOneEffect("res/sound/gongchengzhan.mp3");
    update();
  }

  void update() override {
    const RoyalCityRecord city = known();
    showOpening();
    showSalary();
    widget("enter")->setLook(city.NextOpenTime == -1 ? Look::glow : Look::plain);
    const bool ruled = !city.ClanName.empty();
    constexpr std::int64_t day = 86'400;
    write("guild", paleGold("皇城行会：") + (ruled ? blue(plainText(city.ClanName)) : white(nobody)));
    // A day that has begun counts as a whole one: 90,000 seconds show as 2 days, exactly 86,400 as
    // 1.
    write("days", paleGold("占城天数：") + (ruled ? green(std::to_string((city.OwnTime + day - 1) / day)) : white(nobody)));

    for (int i = 0; i < static_cast<int>(std::size(seats)); ++i) {
      const std::optional<RoyalCityRecord::Holder>& holder = city.seats[i];
      write(nth("name1", i), markup(22, i == 0 ? Orange : White, holder ? plainText(holder->Name) : std::string(nobody)));
      const NodeRef stand = widget(nth("figure1", i));
      // update runs again whenever the record changes, so the old figure has to go before a new
      // one is added.
      stand->removeChildren();
      // A vacant seat shows a nameless man of the class that the seat prescribes.
      const Held<Node> figure = figureOf(holder.value_or(RoyalCityRecord::Holder{"", 1, seats[i].job}), i == 0);
      // The smaller ratio keeps the whole figure within the stand. A stand of 200 by 300 and a
      // figure of 100 by 200 give min(1.5, 2) = 1.5.
      const float fits = std::min(stand->size().height / figure->size().height, stand->size().width / figure->size().width);
      figure->setScale(seats[i].mirrored ? -fits : fits, fits);
      figure->setPosition(stand->centre());
      stand->add(figure);
      if (i == 0) showGlow(stand, holder && holder->Sex == 0 ? 45073 : 45072);
    }
  }

 private:
  // Gives a default record while none is known, so the methods that draw need no test of their
  // own.
  static RoyalCityRecord known() { return royalCity->value_or(RoyalCityRecord()); }

  void showOpening() const { write("opening", openingOf(known())); }
  void showSalary() const {
    const bool paid = known().paid;
    show({"salary", "claim"}, rulesTheCity());
    write("salary", green("功勋*" + globalValue(Global::siegeSalary)));
    grey("claim", paid);
    write("claim text", paid ? "已领取" : "领取俸禄");
    showIf(!paid, "dot");
  }

  // Returns the item id of the weapon that the siege's winner gets.
  static int prizeWeapon() {
    const Cell prizes = mydb_huodong_tbl[kInvalidBeg][columnOfClass("战士奖励预览", PlayerPool.getHero()->job)];
    // The cell lists several prizes separated by bars, and the weapon is the first of them.
    return Split(prizes, "|")[0];
  }
};

Slot<HuangChangMainUI> page;
// rulesTheCity is false without a record, so it has to stay in front of the dereference.
bool isToBePaid() { return rulesTheCity() && (*royalCity)->salaryWaits; }
const IconDot dot{HudIcon::siege, isToBePaid, royalCityChanged, heroChanged};

}  // namespace

void openRoyalCity() {
  // The page opens after the reply, so its constructor already draws from the new record.
  askForRoyalCity().thenOpen([] {
    if (!*royalCity) return;  // this server has no royal city
    page.uncover();           // the player may have tapped in a window above it
    PushUI(page.open());
  });
}
