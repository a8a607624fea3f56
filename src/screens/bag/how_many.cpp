// How many of a stack are used, or go onto a stack of their own.
#include <cmath>

#include "base/roles.h"
#include "base/screen.h"
#include "screens/bag.h"
#include "screens/kit/count_chooser.h"
#include "state/brewing.h"
#include "state/items.h"

namespace {

constexpr CountForm counts{
    .minus = 61582, .plus = 50056, .track = 65093, .knob = 55449, .fill = 38171, .nearest = true, .cutFill = true};
constexpr int gold = 701001, mostGold = 2'000'000'000, chests = 10;

struct HowMany {
  std::string question, button;
  int most = 1, usual = 1;
  std::function<void(int count)> act;
};

class CountDialog : public Page {
 public:
  CountDialog(const ItemRecord& item, int held, HowMany asked) : Page("背包使用"), how(std::move(asked)) {
    const std::string name = markup(20, itemColour(item), itemName(item));
    write(56118, name);
    write(60742, markup(20, COLOR_RICH::White, "共有" + std::to_string(held) + "个") + name + "\n" +
                     markup(20, COLOR_RICH::White, how.question));
    write(24912, how.button);
    count.offer(how.most, how.usual);
    update();
    for (const int button : {9866, 40391}) onTap(button, Sound::close, [this] { close(); });
    onTap(13077, Sound::close, [this] {
      close();
      how.act(count.count());
    });
  }
  void update() override { write(36049, markup(22, COLOR_RICH::PaleGold, count.count())); }

 private:
  HowMany how;
  CountChooser count{*this, counts, [this](int) { update(); }};
};

// The table may allow fewer of an item at once: "702001-5|702002-10".
int limitOf(int baseId, int held) {
  for (const Cell entry : Split(mydb_quanju_tbl[597]["说明|des"], "|"))
    if (const Pieces limit = Split(entry, "-"); limit[0] == baseId) return std::min<int>(held, limit[1]);
  return held;
}

// He drinks no more than he can take.
int winesLeft() {
  return static_cast<int>(std::ceil((SevenSoulInfo->curwinemax - SevenSoulInfo->curdrunkval) / globalValue(589).number()));
}

void use(const ItemRecord& item, int count) {
  if (item.dwBaseID == globalValue(588)) count = std::min(count, winesLeft());
  if (item.dwBaseID == gold && PlayerPool.getHero()->dwGold >= mostGold) PushMsg("金币已达上限");
  else if (count < 1) PushMsg("醉酒值已达上限，无法继续使用");
  else PackageInfo.useItem(item.i64ItemID, count);
  CloseUI_BagAll();
}

Slot<CountDialog> dialog{[]() -> NodeRef {
  for (const ItemRecord& item : PackageInfo.getBagGoodsList())
    if (item.dwCount > 1) return UI_BagItem_Use(item.i64ItemID);
  return {};
}};

// What was to be used may go meanwhile.
std::int64_t asked = 0;
const Listening gone = itemsChanged.listen([] {
  if (dialog && !PackageInfo.getBagItemBy64id(asked)) dialog.close();
});

}  // namespace

NodeRef UI_BagItem_Use(std::int64_t id) {
  const std::optional<ItemRecord> item = PackageInfo.getBagItemBy64id(id);
  if (!item || dialog) return {};
  asked = id;
  const TableRow row = mydb_item_base_tbl[item->dwBaseID];
  const int held = PackageInfo.getBagItemNumNotInBaiTan(item->dwBaseID), most = limitOf(item->dwBaseID, held);
  const int stack = row["最大叠加数量|dwMaxCount"];
  const int usual = row["批量使用默认数量1"] == 1 ? 1 : most < held ? most : itemType(item->dwBaseID) == chests ? 1 : std::min(most, stack);
  return dialog.open(*item, held, HowMany{"请选择使用的数量", "使用", most, usual,
                                          [item = *item](int count) { use(item, count); }});
}

NodeRef UI_ItemSplit(std::int64_t id) {
  const std::optional<ItemRecord> item = PackageInfo.getBagItemBy64id(id);
  if (!item || item->dwCount < 2 || dialog) return {};
  asked = id;
  return dialog.open(*item, item->dwCount, HowMany{"请选择需要拆分开的数量", "确定", item->dwCount - 1, 1,
                                                   [id](int count) { SendMsg_3_11(id, count); }});
}
