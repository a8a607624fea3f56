// Activities that only announce something and lead to it, such as an event or cheaper goods, and activities with a single reward.
#include <algorithm>
#include <cmath>

#include "base/screen.h"
#include "engine/log.h"
#include "screens/activities.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/slots.h"
#include "screens/shop.h"
#include "screens/world.h"
#include "state/fighting.h"
#include "state/function_gate.h"
#include "state/travel.h"

namespace {

using namespace PageType;

// What sets one page type apart from the others in the look of `Announcement`.
struct Form {
  int type;
  const char* caption;    // on the button
  const char* icon = "";  // empty: a picture of the factor by which gains are multiplied
  const char* name = "";  // for the log, if the table lacks the entry that says more; empty: it has none
};
// Each page type that is hosted with `Announcement` or a struct derived from it needs a line here,
// because `draw` uses the result of its search without checking it.
constexpr Form forms[] = {{vipGoods, "立即前往", "crown"},
                          {tortoise, "立即前往", "icon.turtle"},
                          {hangUp, "立即挂机"},
                          {nianMonster, "立即前往", "icon.nian"},
                          {doubleRecharge, "前往充值"},
                          {dungeonsOfAll, "立即前往", "", "全民副本"},
                          {cheapTreasureHunts, "前往寻宝", "", "寻宝回馈"}};

// The map comes from the first key, the position on it from the third and fourth.
Place placeIn(const TableRow& entry) { return {entry["关键字1|key1"], {entry["关键字3|key3"], entry["关键字4|key4"]}}; }

// One layout for seven page types. `draw` picks the caption and picture by the type, and `follow`
// decides by the same type where the button leads.
class Announcement : public ActivityPage {
 public:
  Announcement() : ActivityPage("精彩活动37") {
    onTap("go", [this] { follow(); });
  }

  void draw(const ActivityDetailRecord& record) override {
    const int type = record.pageType();
    const Form& form = *std::ranges::find(forms, type, &Form::type);
    write("go text", form.caption);
    const std::vector<TableRow>& entries = entriesOf(record.subid);
    const TableRow entry = entries.empty() ? TableRow() : entries[0];
    // Only a form with a name depends on its entry. The others are drawn with an empty row if
    // there is none, and keep their emblem.
    const bool lacksEntry = *form.name && entries.empty();
    if (lacksEntry) debugLog("运营活动 ", form.name, " 在活动子表中寻找数据没有找到");
    showIf(*form.name && !lacksEntry, "text");
    showIf(!lacksEntry, "emblems");
    showIf(type == cheapTreasureHunts && !lacksEntry, "word");
    // Just this type reads the second text as a list of rewards; the preview stays hidden when the
    // cell is empty.
    const bool hasRewards = type == nianMonster && entry["文字2|text2"];
    showIf(hasRewards, "preview");
    if (hasRewards) g_InitItemCell(*this, {.slots = inRow("item", 5)}, readRewards(entry["文字2|text2"], ":"));

    const std::string pictures = "res/UIEditor/Ostrel/jingcaihuodong2/";
    // Turns a table value into the number of a picture: 80 with the unit 10 gives "8.png", and
    // 2000 with the unit 1000 gives "2.png". The callers put the prefix before it.
    const auto tens = [&](const char* column, int unit) {
      return std::to_string(static_cast<int>(std::ceil(entry[column] / unit))) + ".png";
    };
    if (type == cheapTreasureHunts) {
      picture("emblem", pictures + "da" + tens("关键字1|key1", 10));
      picture("word", pictures + "zhe" + tens("关键字1|key1", 10));
      write("text",
            entry["关键字2|key2"] + ("\n" + markup(20, COLOR_RICH::PaleGold, "这么给力的活动可不是天天都有，快来寻个大宝贝！")),
            Align::centre);
    } else if (type == dungeonsOfAll) {
      picture("emblem", pictures + "hd" + tens("关键字3|key3", 1000));
      write("text", entry["文字1|text1"]);
    } else if (*form.icon) {
      widget<Image>("emblem")->wear(form.icon);
    } else {
      // Reached by the types without an icon that have no branch of their own above, `hangUp` and
      // `doubleRecharge`; both show the same fixed picture.
      picture("emblem", pictures + "hd2.png");
    }
  }

 private:
  // Looks up the record and its entry at the time of the tap, so it doesn't depend on anything
  // that `draw` has stored.
  void follow() const {
    const std::vector<TableRow>& entries = entriesOf(record().subid);
    const Place place = placeIn(entries.empty() ? TableRow() : entries[0]);
    switch (record().pageType()) {
      case vipGoods: return leave(UI_shopMain(2));
      case doubleRecharge: return leave(UI_payMain());
      case dungeonsOfAll: return leave(UI_activityShow());
      case cheapTreasureHunts: {
        // The hub closes only if the panel has really opened; otherwise the player stays on this
        // page.
        if (FunctionOpen.OpenPanelByFunctionId(features::treasureHunt)) closeHub();
        return;
      }
      // Hunting is tied to the function of the experience bead. While that is locked, the player
      // gets its message and the page stays.
      case hangUp: {
        if (!FunctionOpen.GetbOpenByFunctionId(features::experienceBead))
          return FunctionOpen.GetMsgByFunctionId(features::experienceBead);
        return goHunting();
      }
      case tortoise:
        // Without an entry or a map there is no destination, so the tap does nothing and the hub
        // stays open.
        if (!place.mapId) return;
        // The world is shown before the journey starts; `fightHere` is handed over as the action
        // for the arrival.
        showWorld();
        return travelSwiftly({.to = place, .arrive = fightHere});
      case nianMonster: return goToEvent(place);
    }
  }
};

// For activities with a single reward: only the first cell counts, and of its rewards only the
// first gets an icon.
class DoubleReward : public ActivityPage {
 public:
  DoubleReward() : ActivityPage("精彩活动20") {
    onTap("claim", [this] { claim(cells()[0]); });
  }
  void draw(const ActivityDetailRecord&) override {
    const std::vector<ActivityCellRecord> offers = cells();
    // Without an offer the whole content is hidden, and the early return keeps the lines below
    // from reading a first cell that doesn't exist.
    show({"all"}, !offers.empty());
    if (offers.empty()) return;
    const ActivityCellRecord& offer = offers[0];
    const std::vector<Reward> rewards = rewardsOf(offer);
    if (!rewards.empty()) iconIn(widget("item"), 1.5f).setItemData(rewards[0].itemId, rewards[0].count);
    write("left", offer.row()["次数限制|limitNum"]);
    write("text", offer.row()["文字1|text1"]);
    // Grey both before the reward can be claimed and after it has been.
    grey("claim", offer.get || !offer.can);
  }
};

HostedPage<Announcement> announcement{{tortoise, hangUp, dungeonsOfAll, cheapTreasureHunts}};
// Adds nothing to `Announcement`. The separate type gives this activity its own `HostedPage`
// class, and so its own options; the two structs below do the same.
struct Activity_VIP : Announcement {};
HostedPage<Activity_VIP> vip{{vipGoods}, {}, {.time = "", .words = ""}};
struct NewYearActivity_NianMonster : Announcement {};
HostedPage<NewYearActivity_NianMonster> nian{{nianMonster}, {}, {.words = "", .left = countDownToZero}};
struct Activity_Operate2_ChargeDouble : Announcement {};
HostedPage<Activity_Operate2_ChargeDouble> recharge{{doubleRecharge}, {}, {.words = ""}};
HostedPage<DoubleReward> doubleReward{{doubleExperience, doubleInnerPower, doubleFightSoul}};

}  // namespace
