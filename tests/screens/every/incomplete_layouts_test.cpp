// An operator's own layouts may lack widgets that the client uses.
#include <regex>

#include "tour.h"

namespace {

constexpr int rounds = 6;  // each round lacks other widgets, so that all of them are missing once

class IncompleteLayouts : public Tour, public testing::WithParamInterface<int> {
 protected:
  IncompleteLayouts() {
    const std::filesystem::path shipped = RESOURCES "/layouts";
    for (const auto& entry : std::filesystem::recursive_directory_iterator(shipped)) {
      if (entry.path().extension() != ".xml") continue;
      std::ifstream file(entry.path());
      write("layouts/" + entry.path().lexically_relative(shipped).string(), without(file));
    }
    addUpdates(folder);
  }

 private:
  std::string without(std::istream& layout) {
    static const std::regex named("( name=\")([^\"]*\")");
    std::string text;
    for (std::string line; std::getline(layout, line); text += line + "\n")
      if (line.find("<layout ") == line.npos && std::regex_search(line, named) && ++widgets % rounds == GetParam())
        line = std::regex_replace(line, named, "$1no $2");
    return text;
  }
  int widgets = 0;
};

TEST_P(IncompleteLayouts, StopNobody) {
  enterPracticeWorld();
  for (SlotBase* screen : screens()) {
    PushUI(screen->openSample());
    pass(0.15f);
    screen->update();
    if (!isOfHud(*screen)) screen->close();
  }
  pass(3);
  EXPECT_TRUE(PlayerPool.getHero());
  problems.clear();  // the log reports each missing widget
}
INSTANTIATE_TEST_SUITE_P(Rounds, IncompleteLayouts, testing::Range(0, rounds));

}  // namespace
