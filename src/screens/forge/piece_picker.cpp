#include "screens/forge/piece_picker.h"

#include <algorithm>

#include "base/screen.h"
#include "screens/kit/item_icon.h"

namespace {

class PiecePicker;

class PieceLine : public Row<ItemRecord> {
 public:
  explicit PieceLine(PiecePicker* picker);
  void draw(const ItemRecord& item) override;

 private:
  PiecePicker* const picker;
};

class PiecePicker : public Page {
 public:
  explicit PiecePicker(PieceChoice given) : Page("合成2"), choice(std::move(given)) {
    onTap(1, Sound::close, [this] { close(); });
    onTap(3, Sound::close, [this] {
      close();
      choice.done(choice.chosen);
    });
    update();
  }

  void update() override {
    list(2).renew<PieceLine>(choice.offered, {.gap = 8}, this);
    const std::size_t chosen = choice.chosen.size() + choice.taken.size(), most = choice.most + choice.taken.size();
    write(4, markup(22, COLOR_RICH::White, "已选装备：") +
                 markup(22, COLOR_RICH::BGold, std::to_string(chosen) + "/" + std::to_string(most)));
  }

  void toggle(const ItemRecord& piece) {
    if (std::erase(choice.chosen, piece.i64ItemID) == 0) {
      if (choice.most == 1) choice.chosen.clear();
      if (std::cmp_greater_equal(choice.chosen.size(), choice.most))
        return PushMsg("最多选择" + std::to_string(choice.most) + "件");
      choice.chosen.push_back(piece.i64ItemID);
    }
    update();
  }
  bool isChosen(const ItemRecord& piece) const { return contains(choice.chosen, piece); }
  bool isClosed(const ItemRecord& piece) const {
    const bool alone = std::ranges::any_of(choice.offered, [&](const ItemRecord& other) {
      return isChosen(other) && choice.goTogether && !choice.goTogether(piece, other);
    });
    return alone || contains(choice.taken, piece);
  }

 private:
  static bool contains(const std::vector<std::int64_t>& ids, const ItemRecord& piece) {
    return std::ranges::find(ids, piece.i64ItemID) != ids.end();
  }
  PieceChoice choice;
};

PieceLine::PieceLine(PiecePicker* picker) : Row("合成3"), picker(picker) {
  onTap(1, [this] { this->picker->toggle(entry()); });
}
void PieceLine::draw(const ItemRecord& item) {
  widget<Image>(1)->wear(picker->isChosen(item) ? "row.on" : "row.off");
  grey(1, picker->isClosed(item));
  iconIn(widget(2)).setItemDataByCItem(item);
  iconIn(widget(2)).setTouchable(false);
  write(3, markup(24, itemColour(item), itemName(item)));
  write(4, markup(20, COLOR_RICH::PaleGold, "装备战力：" + std::to_string(EquipInfo.getEquipAttack(item))));
}

Slot<PiecePicker> picker{[] {
  return choosePieces({.offered = PackageInfo.getBagNormalEquipList(), .most = 3, .done = [](const auto&) {}});
}};

}  // namespace

NodeRef choosePieces(PieceChoice choice) { return picker.open(std::move(choice)); }
void closePiecePicker() { picker.close(); }
