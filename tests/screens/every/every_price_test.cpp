// A question about ingots takes no more than it has named. Draws may bring the player some.
#include <charconv>

#include "tour.h"

namespace {

// Taps the buttons of all screens one by one, with a full purse each time. If a tap opens a window
// whose text names a price in ingots, the test agrees and compares the purse before and after the
// answer.
class EveryPrice : public Tour {
 protected:
  // Returns the price in a question such as "是否花费30元宝...", or 0 if it names none.
  static std::int64_t askedFor(const Node& question) {
    if (!question.visible()) return 0;
    if (const auto* label = dynamic_cast<const Label*>(&question)) {
      const std::string text = label->text();
      // The number has to follow the verb at once, and "元宝" the number: "花费30元宝" gives 30, while
      // "花费30金币" is passed over and the search goes on behind that verb.
      for (const std::string_view verb : {"花费", "消耗"})
        for (std::size_t at = text.find(verb); at != text.npos; at = text.find(verb, at + 1)) {
          std::int64_t price = 0;
          const char* const number = text.data() + at + verb.size();
          const auto [end, error] = std::from_chars(number, text.data() + text.size(), price);
          if (error == std::errc() && std::string_view(end).starts_with("元宝")) return price;
        }
    }
    for (const Held<Node>& child : question.children())
      if (const std::int64_t price = askedFor(*child)) return price;
    return 0;
  }
};

TEST_F(EveryPrice, IsWhatTheQuestionHasSaid) {
  int asked = 0;
  for (SlotBase* const known : screens()) {
    SlotBase& screen = *known;
    for (std::size_t i = 0;; ++i) {
      if (!screen) {
        backIntoTheGame();
        PushUI(screen.openSample());
        pass(0.1f);
      }
      const NodeRef tapped = buttonOn(screen, i);
      if (!tapped) break;
      // This refers to the account itself, so a later read shows what has been taken in the
      // meantime.
      std::int64_t& purse = practiceAccounts()["visitor"].characters.begin()->second.ingots = 1'000'000;
      const std::size_t before = G_UILayer().children().size();
      const std::string button = tapped->name;
      tapped->tap();
      pass(0.05f);
      const auto& open = G_UILayer().children();
      const NodeRef question = open.size() > before ? NodeRef(*open.back()) : NodeRef();
      const std::int64_t price = question ? askedFor(*question) : 0;
      for (const Tag yes : {Tag("yes"), Tag("ok"), Tag("right")}) {
        const NodeRef answer = price ? question->find(yes) : NodeRef();
        if (!answer || !answer->onScreen()) continue;
        const std::int64_t held = purse;
        answer->tap();
        pass(0.1f);
        // With a price of 30, a purse that falls from 1,000,000 to 999,970 passes, and one that
        // falls to 999,969 fails. A gain makes the difference negative and passes.
        EXPECT_LE(held - purse, price) << screen.name() << ", " << button << ": " << held - purse;
        asked += purse != held;
        break;
      }
      closeOthers(screen);
    }
    closeAll();
  }
  // Without this, the test would also pass if no answer had changed the purse.
  EXPECT_GT(asked, 0);
  problems.clear();
}

}  // namespace
