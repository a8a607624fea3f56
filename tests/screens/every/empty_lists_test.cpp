// An empty list says that the player has nothing yet, or that nothing is on offer. Until that is known, it says that he has to
// wait.
#include <array>
#include <set>

#include "engine/list.h"
#include "screens/kit/activity_hub.h"
#include "tour.h"

namespace {

// Opens the sample of one screen after another and looks for large empty lists without any words
// over them. In the first suite, messages lose their lists on the way to the client, and the
// buttons of a screen are tapped, too. In the second suite, answers come two seconds late, and a
// denial shown before them must still hold afterwards. Each part starts at its own number and
// steps by this count, so part 3 takes screens 3, 11, 19 and so on.
constexpr int shares = 8;  // parts that run in parallel

// Stands between the practice server and the client, and empties all lists in messages, except the offers of activities.
class Emptied : public Stream {
 public:
  explicit Emptied(std::unique_ptr<Stream> client) : client(std::move(client)) {}
  // One call may bring several messages, so the loop takes frames until the reader has none left.
  // A command that isn't in the table goes on with its body unchanged.
  void send(std::string_view bytes) override {
    frames.add(bytes);
    while (std::optional<Frame> message = frames.next()) {
      const auto kind = kinds().find(message->command);
      if (kind != kinds().end()) message->body = withoutLists(*kind->second, message->body);
      client->send(frame(*message));
    }
  }
  std::string receive() override { return client->receive(); }
  State state() const override { return client->state(); }

 private:
  using Kinds = std::map<Command, const google::protobuf::Descriptor*>;
  static const Kinds& kinds() {
    static const Kinds kinds = [] {
      Kinds found;
      for (const google::protobuf::Descriptor* kind : messagesToClient())
        if (kind->file()->package() != "activities") found[commandOf(kind, Direction::toClient)] = kind;
      return found;
    }();
    return kinds;
  }
  static std::string withoutLists(const google::protobuf::Descriptor& kind, const std::string& body) {
    const std::unique_ptr<google::protobuf::Message> message(
        google::protobuf::MessageFactory::generated_factory()->GetPrototype(&kind)->New());
    if (!message->ParseFromString(body)) return body;
    // Only the fields of the message itself are cleared. Map fields count as repeated, too, but a
    // list inside a nested message stays.
    for (int i = 0; i < kind.field_count(); ++i)
      if (kind.field(i)->is_repeated()) message->GetReflection()->ClearField(message.get(), kind.field(i));
    return message->SerializeAsString();
  }

  const std::unique_ptr<Stream> client;
  FrameReader frames;
};

// The caller starts at the root of the screen, since the words may belong to a label beside the
// list instead of one inside it. A label counts if its centre lies on the list. Nothing below a
// hidden node counts.
bool hasWords(const Node& list, const Node& below) {
  if (!below.visible()) return false;
  const auto* label = dynamic_cast<const Label*>(&below);
  if (label && !label->text().empty() && list.covers(below.screenPoint(below.centre()))) return true;
  return std::ranges::any_of(below.children(), [&](const Held<Node>& child) { return hasWords(list, *child); });
}
void collectSilent(const Node& node, const SlotBase& screen, std::set<std::string>& found) {
  if (!node.visible() || screen.name() == "Melting_Main") return;  // the furnace has free slots instead
  constexpr float large = 120;                                     // smaller lists only hold a few words or prizes
  const auto* list = dynamic_cast<const List*>(&node);
  // The shorter side decides: a list of 600 by 90 is passed over, one of 300 by 120 is not.
  if (list && list->count() == 0 && std::min(list->size().width, list->size().height) >= large &&
      !hasWords(*list, *screen.root()))
    found.insert(screen.name() + ": \"" + list->name + '"');
  for (const Held<Node>& child : node.children()) collectSilent(*child, screen, found);
}

class EmptyLists : public Tour, public testing::WithParamInterface<int> {
 protected:
  EmptyLists() {
    // This has to come before the hero enters the world, so that the connection already runs
    // through Emptied.
    serveLocally(practiceHost,
                 [](std::unique_ptr<Stream> client) { visitPracticeServer(std::make_unique<Emptied>(std::move(client))); });
    enterPracticeWorld();
  }

  void look() {
    for (const SlotBase* screen : screens())
      if (*screen && !isOfHud(*screen) && !reads("加载失败", *screen->root())) collectSilent(*screen->root(), *screen, silent);
  }
  std::set<std::string> silent;
};

TEST_P(EmptyLists, SayWhy) {
  const auto& all = screens();
  for (std::size_t number = GetParam(); number < all.size(); number += shares) {
    SlotBase* screen = all[number];
    backIntoTheGame();
    PushUI(screen->openSample());
    if (!*screen || isOfHud(*screen)) continue;
    pass(1);  // time for the answer, and for the return into the game
    look();
    for (std::size_t place = 0;; ++place) {  // mainly tabs
      if (!*screen) {                        // the last button has closed the screen
        backIntoTheGame();
        PushUI(screen->openSample());
        pass(0.2f);
      }
      // The buttons are looked up again after each tap, because a tap may have changed them. The
      // loop ends at the first number without a button.
      const NodeRef button = buttonOn(*screen, place);
      if (!button) break;
      button->tap();
      pass(0.1f);  // time for an answer
      look();
      closeOthers(*screen);
    }
  }
  EXPECT_THAT(silent, testing::IsEmpty()) << "nothing says why there is nothing in these lists";
  problems.clear();
}
INSTANTIATE_TEST_SUITE_P(By, EmptyLists, testing::Range(0, shares));

class NotYetTold : public Tour, public testing::WithParamInterface<int> {
 protected:
  NotYetTold() { enterPracticeWorld(); }

  static void collectDenials(Node& below, std::vector<Ref<Label>>& found) {
    if (!below.visible()) return;
    if (auto* label = dynamic_cast<Label*>(&below); label && saysNo(*label)) found.emplace_back(*label);
    for (const Held<Node>& child : below.children()) collectDenials(*child, found);
  }
  static bool saysNo(const Label& label) {
    return std::ranges::any_of(std::array{"暂无", "没有"},
                               [&](const char* no) { return label.text().find(no) != std::string::npos; });
  }
};

TEST_P(NotYetTold, IsntDeniedButAnnounced) {
  std::set<std::string> silent;
  const auto& all = screens();
  for (std::size_t number = GetParam(); number < all.size(); number += shares) {
    SlotBase* screen = all[number];
    const bool opensOnceTold = dynamic_cast<HostedSlot*>(screen) || screen->name() == "Activity_AllLotteryTips";
    const bool mayFillUp = screen->name() == "TeamApplication";  // another player may ask to join in the meantime
    if (screen->name() == "Login" || opensOnceTold || mayFillUp) continue;
    SlowLine::seconds = 0;
    backIntoTheGame();
    // The way back into the game is quick, and only the answers to this screen are slow.
    SlowLine::seconds = 2;
    PushUI(screen->openSample());
    if (!*screen || isOfHud(*screen)) continue;
    pass(0.2f);
    std::vector<Ref<Label>> denials;
    collectDenials(*screen->root(), denials);
    // Denials are collected after 0.2 seconds, and lists are checked after 1 second, while the
    // answer is still on its way. The denials are read again after 2.2 seconds, when the delay of
    // 2 seconds is over.
    pass(0.8f);
    if (*screen && !reads("正在加载", *screen->root())) collectSilent(*screen->root(), *screen, silent);
    if (denials.empty()) continue;
    pass(1.2f);
    // A label that has gone, or has got other words, spoke too early. If the screen has closed,
    // nothing is left to compare.
    for (const Ref<Label>& denial : denials)
      EXPECT_TRUE(!*screen || (denial && denial->onScreen() && saysNo(*denial)))
          << screen->name() << " has said that there is nothing before it knew";
  }
  EXPECT_THAT(silent, testing::IsEmpty()) << "nothing says that these lists are still to come";
  problems.clear();
}
INSTANTIATE_TEST_SUITE_P(By, NotYetTold, testing::Range(0, shares));

}  // namespace
