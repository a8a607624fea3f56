/*
 * Checks lists in pages built from layouts: rows filled from data, long texts, and lists within
 * layouts. The point of most of it is that new data from the server must not disturb a player who
 * is reading or tapping. The fixture writes the layouts first, and each test also fails if any
 * problem was reported by its end.
 */
#include "base/list.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/layout.h"
#include "base/row.h"
#include "engine/label.h"
#include "engine/pages.h"
#include "engine/stage.h"
#include "own_files.h"

namespace {

class Lists : public testing::Test, protected OwnFiles {
 protected:
  Lists() {
    addSearchPath(RESOURCES);
    addSearchPath(BUILT_RESOURCES);
    write("layouts/test.xml", R"(<layouts>
      <layout name="测试列表"><list tag="1" w="300" h="400"/></layout>
      <layout name="测试行" w="300" h="50"><text tag="2"/><button tag="3" w="100" h="50"/></layout>
      <layout name="测试介绍">
        <pages tag="1" w="300" h="400" direction="column">
          <list tag="2" gap="10"><text w="300" h="50"/><text tag="3" w="300" h="50"/></list>
          <image tag="4" w="300" h="400"/>
        </pages>
      </layout>
    </layouts>)");
  }
  void TearDown() override { EXPECT_THAT(problems, testing::IsEmpty()); }
};

struct Task {
  std::string name;
};

std::vector<Task> tasks(int count, const std::string& kind) {
  std::vector<Task> entries;
  for (int index = 0; index < count; ++index) entries.push_back({kind + std::to_string(index)});
  return entries;
}

TEST_F(Lists, NewDataKeepThePlaceAndTheRowThatIsAtWork) {
  // A local struct can't use the test's ordinary variables, so what TaskRow needs is static.
  static std::vector<std::string> done;
  static std::function<void()> update;
  struct TaskRow : Row<Task> {
    TaskRow() : Row("测试行") {
      // The list is renewed while the row's own handler runs. The reference from entry() must stay
      // valid until the handler returns, and it still names the old task, here "旧的任务50", for the
      // player tapped that one.
      onTap(3, [this] {
        const Task& task = entry();
        update();
        done.push_back(task.name);
      });
    }
    void draw(const Task& task) override { write(2, task.name); }
  };
  const Widgets page("测试列表");
  stage().add(Held<Node>(&page.root()));
  std::string kind = "旧的任务";
  // Refers to this test's page and kind, so it may be called only while the test runs.
  update = [&] { page.list(1).renew<TaskRow>(tasks(100, kind)); };
  update();
  page.list(1)->toRow(50);
  kind = "新的任务";
  const NodeRef row = page.list(1)->at(50);
  row->find(3)->tap();
  EXPECT_EQ(done, std::vector<std::string>{"旧的任务50"});
  // The same node is still in place 50, but now shows the new data.
  EXPECT_EQ(page.list(1)->at(50), row);
  EXPECT_EQ(row->find<Label>(2)->text(), "新的任务50");
}

TEST_F(Lists, ATextThatIsToldAgainStaysWhereItIsRead) {
  const Widgets page("测试列表");
  stage().add(Held<Node>(&page.root()));
  const auto tell = [&page](const std::string& line) {
    std::string text;
    // Sixty lines are higher than the list, so there is something to scroll.
    for (int lines = 0; lines < 60; ++lines) text += line + "\n";
    page.list(1).write(text);
  };
  tell("规则");
  // The offset at the top is taken as it is, since it need not be 0. The same text again keeps the
  // place 200 further on; another text goes back to the top.
  const float start = page.list(1)->offset(), read = start + 200;
  page.list(1)->setOffset(read);
  tell("规则");
  EXPECT_FLOAT_EQ(page.list(1)->offset(), read);
  tell("介绍");
  EXPECT_FLOAT_EQ(page.list(1)->offset(), start);
}

TEST_F(Lists, LayoutsHoldRowsAndPages) {
  const Held<Node> root = LoadUI("测试介绍");
  stage().add(root);
  const Ref<Pages> pages = root->find<Pages>(1);
  EXPECT_EQ(pages->count(), 2);
  EXPECT_EQ(root->find<List>(2)->at(1)->tag, 3);
  // Two rows of 50 and one gap of 10 between them.
  EXPECT_EQ(root->find<List>(2)->content().size().height, 110);
  EXPECT_FALSE(root->find(4)->onScreen());
  pages->turnTo(1, 0);
  EXPECT_TRUE(root->find(4)->onScreen());
}

}  // namespace
