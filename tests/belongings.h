// A client in the practice world with functions for the items of the hero.
#pragma once
#include "client.h"
#include "engine/list.h"
#include "state/items.h"
#include "world/roles.h"

class Belongings : public Client {
 protected:
  Belongings() { enterPracticeWorld(); }

  static HeroRecord& hero() { return *PlayerPool.getHero(); }
  static int held(int baseId) { return PackageInfo.getBagItemNumNotInBaiTan(baseId); }
  // Returns the first item of this kind in the bag.
  static ItemRecord one(int baseId) {
    for (const Items& items : {PackageInfo.getBagGoodsList(), PackageInfo.getBagNormalEquipList(),
                               PackageInfo.getBagMountEquipList(), PackageInfo.getBagTreasureList()})
      for (const ItemRecord& item : items)
        if (item.dwBaseID == baseId) return item;
    return {.dwCount = 0};
  }

  // Scrolls through a list to the first row with these words. Returns nothing if there is none.
  NodeRef row(int listTag, std::string_view words) {
    const NodeRef list = shown(listTag);
    auto* const rows = dynamic_cast<List*>(list.get());
    for (int index = 0; rows && index < rows->count(); ++index) {
      rows->toRow(index);
      pass(0.02f);
      if (const NodeRef found = rows->at(index); found && reads(words, *found)) return found;
    }
    return {};
  }
  using Client::tapIn;
  void tapIn(const NodeRef& row, int tag) {
    ASSERT_TRUE(row) << "no such row";
    const NodeRef widget = row->find(tag);
    ASSERT_TRUE(widget && widget->onScreen()) << "nothing to tap in the row: " << tag;
    const Vec2 middle = widget->screenPoint(widget->centre());
    tapAt(middle);
    pass(0.1f);
  }
};
