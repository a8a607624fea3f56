// The HUD shows what the server has sent, whether that was before or after the HUD appeared.
#include <map>

#include "base/messages.h"
#include "client.h"
#include "practice/accounts.h"
#include "practice/game_server.h"
#include "proto/logic.pb.h"
#include "screens/hud.h"
#include "screens/hud/top_icons.h"
#include "screens/kit/hud_icon.h"
#include "state/session.h"
#include "world/world.h"

namespace {

// Holds back all messages that aren't needed to enter the world.
struct Slow : Stream {
  // The newest connection is the current one, which is how a test reaches the stream that the
  // server uses.
  explicit Slow(std::unique_ptr<Stream> client) : client(std::move(client)) { current = this; }
  // After a new login current may already point to the next stream, which has to stay.
  ~Slow() override {
    if (current == this) current = nullptr;
  }
  // While holds is set, the bytes are cut into whole messages, as one call needn't end where a
  // message ends. Needed messages go on at once and so overtake the others, which wait in held in
  // their order.
  void send(std::string_view bytes) override {
    if (!holds) return client->send(bytes);
    frames.add(bytes);
    while (const std::optional<Frame> next = frames.next()) {
      const bool needed = next->command.main == 1 || next->command == commandOf<logic::EnterMap>(Direction::toClient) ||
                          next->command == commandOf<logic::HeroRecord>(Direction::toClient);
      (needed ? client->send(frame(*next)) : void(held += frame(*next)));
    }
  }
  std::string receive() override { return client->receive(); }
  State state() const override { return client->state(); }

  // Ends the holding before it passes on what has waited, so that later messages go straight
  // through. Call it once, as held keeps its bytes.
  void release() {
    holds = false;
    client->send(held);
  }

  const std::unique_ptr<Stream> client;
  FrameReader frames;
  std::string held;
  // Static, so that a test can set it before the login creates the stream.
  static inline bool holds = false;
  static inline Slow* current = nullptr;
};

class Hud : public Client {
 protected:
  Hud() {
    // Wraps the client's end of each connection, so that the practice server itself needn't know
    // of the delay.
    serveLocally(practiceHost,
                 [](std::unique_ptr<Stream> client) { visitPracticeServer(std::make_unique<Slow>(std::move(client)), false); });
  }

  // Logs out and in again, which builds the HUD anew, and leaves two seconds for the server's
  // messages.
  void comeBack() {
    leaveGame();
    endLogin();
    MapCls();
    enterPracticeWorld();
    pass(2);
  }

  // Returns the icons with their dots and counts, by name.
  static std::map<std::string, std::string> look() {
    // The tag is part of the key, so that icons of the same name don't replace each other. A
    // hidden icon gets an empty text instead of being left out, which lets two looks be compared
    // key by key.
    std::map<std::string, std::string> look;
    const auto numberOn = [](const NodeRef& node) {
      std::string words;
      for (const Held<Node>& child : node->children())
        if (const auto* label = dynamic_cast<const Label*>(child.get())) words += label->text();
      return words;
    };
    for (const TopIcon& icon : topIcons()) {
      const NodeRef node = g_GetMainUI3_TagNode(icon.tag), dot = icon.dot ? node->find(icon.dot) : NodeRef();
      look[icon.name + std::to_string(icon.tag)] =
          std::string(node->visible() ? "there" : "") + (dot && dot->visible() ? ", waits " + numberOn(dot) : "");
    }
    for (const Held<Node>& place : getMainUI_4MainNode()->find("notices")->children())
      look[place->find<Label>(iconName)->text()] = place->visible() ? "there " + place->find<Label>(iconNote)->text() : "";
    for (const Tag dot : {Tag("role dot"), Tag("bag dot"), Tag("fragments dot"), Tag("development dot"), Tag("social dot")})
      look[dot.name()] = getMainUI_4MainNode()->find(dot)->visible() ? "waits" : "";
    return look;
  }
};

TEST_F(Hud, ShowsWhatWasToldBeforeItWasThere) {
  enterPracticeWorld();
  comeBack();  // the first login of a character differs from later ones
  const std::map<std::string, std::string> toldBefore = look();
  // Has to come before the login, or the first messages would slip through.
  Slow::holds = true;
  comeBack();
  ASSERT_TRUE(Slow::current);
  ASSERT_FALSE(Slow::current->held.empty());
  EXPECT_NE(look(), toldBefore) << "nothing has been held back";
  Slow::current->release();
  pass(2);
  const std::map<std::string, std::string> toldAfter = look();
  // Goes through the icons of the first look. One that is missing from the second makes at()
  // throw, which fails the test, too.
  for (const auto& [icon, shown] : toldBefore) EXPECT_EQ(shown, toldAfter.at(icon)) << icon;
}

TEST_F(Hud, SuggestsFriendsUntilThePlayerHasLooked) {
  enterPracticeWorld();
  tap("推荐好友");
  EXPECT_TRUE(isOpen("FriendRecommend"));
  // Closing the window without asking anybody is enough to end the suggestion.
  findScreen("FriendRecommend")->close();
  EXPECT_FALSE(reads("推荐好友"));
}

}  // namespace
