/*
 * Builds pages from small XML files written by the tests and checks what comes of good, faulty and
 * absurd attributes. Faults are collected as problems and don't keep LoadUI from going on, so one
 * call can report several. Sizes far beyond any screen have to be limited.
 */
#include "base/layout.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/list.h"
#include "own_files.h"

namespace {

class Layouts : public testing::Test, protected OwnFiles {};

TEST_F(Layouts, TellWhatTheyCantBeBuiltFrom) {
  addSearchPath(RESOURCES);
  addSearchPath(BUILT_RESOURCES);
  write("layouts/test.xml", R"(<layouts>
    <layout name="好"><node tag="1" w="50%" h="fill" scale="1, -1" tint="255-0-0-255"/></layout>
    <layout name="名"><button name="buy" tag="5997" text-tag="price"/><node name="slot1" w="10"/><node name="slot2" w="20"/></layout>
    <layout name="坏">
      <node w="nan" h=""/>
      <node width="10"/>
      <knot/>
    </layout>
  </layouts>)");
  // Half the width of the stage, which is thus 1334 wide.
  EXPECT_EQ(LoadUI("好")->find(1)->size().width, 667);
  const Held<Node> named = LoadUI("名");
  EXPECT_TRUE(named->find("buy"));
  EXPECT_EQ(named->find("buy"), named->find(5997));
  EXPECT_TRUE(named->find("price"));
  // nth counts on from the number in the name: one after "slot1" is "slot2", which is 20 wide.
  EXPECT_EQ(named->find(nth("slot1", 1))->size().width, 20);
  EXPECT_FALSE(named->find("slot3"));
  EXPECT_THAT(problems, testing::IsEmpty());
  LoadUI("坏");
  using testing::HasSubstr;
  // The faulty node stands in the fifth line of the text above, so moving lines there changes this
  // expectation.
  EXPECT_THAT(problems,
              testing::ElementsAre(HasSubstr("layouts/test.xml:5: no number: w=\"nan\""), HasSubstr("no number: h=\"\""),
                                   HasSubstr("unknown attribute: width=\"10\""), HasSubstr("knot")));
}

TEST_F(Layouts, AnAbsurdNumberIsNoSize) {
  write("layouts/test.xml", R"(<layouts>
    <layout name="长" h="600000000000000000000">
      <list name="列表" h="600000000000000000000"/>
      <grid columns="2147483647" gap="-99999999999"><node w="10" h="10"/><node w="10" h="10"/></grid>
      <edit max="-5"/>
    </layout>
  </layouts>)");
  const Held<Node> page = LoadUI("长");
  struct Sample : RowView {
    Sample() { node = make<Node>(), node->setSize({10, 10}); }
    void fill(int) override {}
  };
  int built = 0;
  // The list's height would hold far more rows than there are; only the five entries may be built.
  // The page as a whole must stay within 10,000.
  page->find<List>("列表")->show({.count = 5, .build = [&] { return ++built, std::make_unique<Sample>(); }});
  EXPECT_EQ(built, 5);
  EXPECT_LE(page->size().height, 10'000);
}

}  // namespace
