/*
 * Checks that a Flow places its children in a row or column and follows when they are hidden,
 * resized, moved or removed.
 */
#include "engine/flow.h"

#include <gtest/gtest.h>

#include "scene.h"

namespace {

Node& addBox(Node& parent, Size size) {
  Node& box = parent.addNew<Node>();
  box.setSize(size);
  return box;
}

TEST(Flow, KeepsItselfInOrder) {
  Flow& column = stage().addNew<Flow>();
  column.direction = Flow::Direction::column;
  column.gap = 10;
  Flow& row = column.addNew<Flow>();
  row.gap = 10;
  Node& first = addBox(row, {40, 20});
  Node& second = addBox(row, {40, 20});
  Node& below = addBox(column, {40, 20});
  // Positions are centres: 40 for the first box, 10 for the gap and half of 40 make 70. A hidden
  // box gives up its gap too.
  EXPECT_EQ(second.position(), Vec2(70, 10));
  first.setVisible(false);
  EXPECT_EQ(second.position(), Vec2(20, 10)) << "nobody has to ask for it";
  second.setSize({40, 60});
  EXPECT_EQ(below.position(), Vec2(20, 10)) << "the row has grown, and the column with it";
  // The row's 60, the gap of 10 and the last box's 20.
  EXPECT_EQ(column.size().height, 90);
  row.remove();
  pass(0.02f);
  EXPECT_EQ(column.size().height, 20);
  column.remove();
}

// For example, buttons that slide in from the edge.
TEST(Flow, WhatIsMovedSetsOutFromItsPlace) {
  Flow& row = stage().addNew<Flow>();
  addBox(row, {40, 20});
  Node& moved = addBox(row, {40, 20});
  moved.moveBy(100, 0);
  pass(0.02f);
  // No gap was set here, so the default of 16 counts.
  EXPECT_EQ(moved.position().x, 40 + 16 + 20 + 100);
  row.remove();
}

}  // namespace
