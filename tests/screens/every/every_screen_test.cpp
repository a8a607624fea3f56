// Goes through every screen there is, as a curious player would: opens it over the game, taps all that can be
// tapped, and closes it again. An operator's tables are other than ours, and he meets them as well.
#include "base/frame.h"
#include "base/map.h"
#include "base/requests.h"
#include "base/roles.h"
#include "client.h"
#include "operators_tables.h"
#include "practice/accounts.h"
#include "practice/game_server.h"
#include "state/dungeons.h"

namespace {

constexpr int shares = 8;  // taken side by side

// The practice server's end, which counts the requests that the client awaits an answer to.
class Counted : public Stream {
 public:
  explicit Counted(std::unique_ptr<Stream> client) : client(std::move(client)) { present = this; }
  ~Counted() override {
    if (present == this) present = nullptr;
  }
  void send(std::string_view bytes) override { client->send(bytes); }
  std::string receive() override {
    look();
    return std::exchange(unread, {});
  }
  State state() const override { return unread.empty() ? client->state() : State::open; }

  static int requests() {
    if (present) present->look();
    return count;
  }

 private:
  void look() {
    const std::string arrived = client->receive();
    unread += arrived;
    frames.add(arrived);
    while (const std::optional<Frame> message = frames.next()) count += isAwaited(message->command);
  }

  static inline Counted* present = nullptr;
  static inline int count = 0;
  const std::unique_ptr<Stream> client;
  FrameReader frames;
  std::string unread;
};

using Share = std::tuple<Tables, int>;

class EveryScreen : OperatorsTables, public Client, public testing::WithParamInterface<Share> {
 protected:
  EveryScreen() : OperatorsTables(std::get<Tables>(GetParam())) {
    serveLocally(practiceHost, [](std::unique_ptr<Stream> client) {
      visitPracticeServer(std::make_unique<Counted>(std::move(client)));
    });
  }

  // Once more before an answer can come, if the first tap has asked for something that is had but once.
  void tapTwice(Node& button) {
    const NodeRef alive(button);
    const int before = Counted::requests();
    button.tap();
    const int once = Counted::requests();
    if (once == before || !alive || !alive->onScreen()) return;
    alive->tap();
    EXPECT_EQ(Counted::requests(), once) << "the second tap costs him something too";
  }

  void collect(Node& node, std::vector<NodeRef>& buttons) {
    if (!node.visible() || !node.enabled()) return;
    if (node.hasHandler() && node.touchable()) buttons.emplace_back(node);
    for (const Held<Node>& child : node.children()) collect(*child, buttons);
  }

  void closeAll() {
    for (SlotBase* screen : screens())
      if (screen->root()->parent() != &G_HudLayer()) screen->close();
    pass(0.05f);
    constexpr int ofRewards = 33859;  // pop-ups that lie on each other
    while (const NodeRef closing = shown(ofRewards)) closing->tap();
  }
  // What floats by tells of an earlier tap, and goes by itself.
  static auto openRoots() {
    return std::ranges::count_if(G_UILayer().children(), [](const auto& root) { return root->name != "战斗力飘字"; });
  }

  // Some buttons lead out of the game, or into an instance.
  void backIntoTheGame() {
    closeAll();
    constexpr int mainCity = 1006;
    if (Map_GetNowMapData().MapID != mainCity) {
      send_msg_7_35();
      pass(0.5f);
    }
    if (!PlayerPool.getHero()) enterPracticeWorld();
    PlayerPool.getHero()->stopRun();  // nobody waits for him where a tap has sent him
    closeAll();
  }
};

TEST_P(EveryScreen, OpensTakesEveryTapAndLeavesNothingBehind) {
  const auto& all = screens();
  for (std::size_t number = std::get<int>(GetParam()); number < all.size(); number += shares) {
    SlotBase* screen = all[number];
    SCOPED_TRACE(screen->name());
    backIntoTheGame();
    const auto before = openRoots();
    PushUI(screen->openSample());
    const bool isHud = screen->root()->parent() == &G_HudLayer();
    if (!isHud) {
      const bool needsNothing = std::get<Tables>(GetParam()) == Tables::shipped;
      EXPECT_TRUE(*screen || !needsNothing) << "can't be opened";
      if (!*screen) continue;
      pass(0.2f);
      screen->update();
    }

    std::vector<NodeRef> buttons;
    collect(*screen->root(), buttons);
    for (std::size_t i = 0; i < buttons.size(); ++i) {
      if (!*screen) {  // the button before has closed it
        backIntoTheGame();
        PushUI(screen->openSample());
        pass(0.05f);
        std::vector<NodeRef> again;
        collect(*screen->root(), again);
        if (again.size() != buttons.size()) break;
        buttons = std::move(again);
      }
      if (buttons[i]->onScreen()) tapTwice(*buttons[i]);  // a row may have gone with a tap before
      pass(0.05f);
      for (SlotBase* other : screens())
        if (other != screen && other->root()->parent() != &G_HudLayer()) other->close();
    }

    const NodeRef root = screen->root();
    closeAll();
    if (!isHud) {
      EXPECT_FALSE(*screen);
      EXPECT_FALSE(root);
      EXPECT_LE(openRoots(), before);
    }
    EXPECT_THAT(problems, testing::IsEmpty());
    problems.clear();
  }
}

std::string nameOf(const testing::TestParamInfo<Share>& share) {
  constexpr const char* names[] = {"Shipped", "Rich", "Poor"};
  return names[static_cast<int>(std::get<Tables>(share.param))] + std::to_string(std::get<int>(share.param));
}
INSTANTIATE_TEST_SUITE_P(Tables, EveryScreen,
                         testing::Combine(testing::Values(Tables::shipped, Tables::rich, Tables::poor),
                                          testing::Range(0, shares)),
                         nameOf);

}  // namespace
