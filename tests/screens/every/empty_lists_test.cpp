// Who has nothing yet, or finds nothing on offer, reads so: no list stands empty without a word. But not before that is known.
#include <array>
#include <set>

#include "engine/list.h"
#include "screens/kit/activity_hub.h"
#include "tour.h"

namespace {

constexpr int shares = 4;  // taken side by side

// The practice server's end. Whatever it tells, the lists in it are empty. Only what an activity has on offer is never nothing.
class Emptied : public Stream {
 public:
  explicit Emptied(std::unique_ptr<Stream> client) : client(std::move(client)) {}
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
    for (int i = 0; i < kind.field_count(); ++i)
      if (kind.field(i)->is_repeated()) message->GetReflection()->ClearField(message.get(), kind.field(i));
    return message->SerializeAsString();
  }

  const std::unique_ptr<Stream> client;
  FrameReader frames;
};

class EmptyLists : public Tour, public testing::WithParamInterface<int> {
 protected:
  EmptyLists() {
    serveLocally(practiceHost, [](std::unique_ptr<Stream> client) {
      visitPracticeServer(std::make_unique<Emptied>(std::move(client)));
    });
    enterPracticeWorld();
  }

  static bool hasWords(const Node& list, const Node& below) {
    if (!below.visible()) return false;
    const auto* label = dynamic_cast<const Label*>(&below);
    if (label && !label->text().empty() && list.covers(below.screenPoint(below.centre()))) return true;
    return std::ranges::any_of(below.children(), [&](const Held<Node>& child) { return hasWords(list, *child); });
  }
  void look(const Node& node, const SlotBase& screen) {
    if (!node.visible() || screen.name() == "Melting_Main") return;  // the furnace shows free slots
    constexpr float large = 120;  // a smaller one holds a few words or prizes
    const auto* list = dynamic_cast<const List*>(&node);
    if (list && list->count() == 0 && std::min(list->size().width, list->size().height) >= large && !hasWords(*list, *screen.root()) &&
        told.insert(screen.name() + std::string(list->name)).second)
      ADD_FAILURE() << screen.name() << ": nothing says why there is nothing in the list \"" << list->name << '"';
    for (const Held<Node>& child : node.children()) look(*child, screen);
  }
  void look() {
    for (const SlotBase* screen : screens())
      if (*screen && !isOfHud(*screen)) look(*screen->root(), *screen);
  }
  std::set<std::string> told;
};

TEST_P(EmptyLists, SayWhy) {
  const auto& all = screens();
  for (std::size_t number = GetParam(); number < all.size(); number += shares) {
    SlotBase* screen = all[number];
    if (screen->name() == "Login") continue;  // its taps begin another visit to the game
    backIntoTheGame();
    PushUI(screen->openSample());
    if (!*screen || isOfHud(*screen)) continue;
    pass(1);  // until it is answered, also where he has just come back into the game
    look();
    std::vector<NodeRef> buttons;
    collect(*screen->root(), buttons);
    for (const NodeRef& button : buttons) {  // tabs, above all
      if (!*screen || !button) break;
      if (button->onScreen()) button->tap();
      pass(0.1f);  // it may have asked
      look();
      for (SlotBase* other : screens())
        if (other != screen && !isOfHud(*other)) other->close();
    }
  }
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
    return std::ranges::any_of(std::array{"暂无", "没有"}, [&](const char* no) { return label.text().find(no) != std::string::npos; });
  }
};

TEST_P(NotYetTold, IsntDenied) {
  const auto& all = screens();
  for (std::size_t number = GetParam(); number < all.size(); number += shares) {
    SlotBase* screen = all[number];
    const bool opensOnceTold = dynamic_cast<HostedSlot*>(screen) || screen->name() == "Activity_AllLotteryTips";
    const bool mayFillUp = screen->name() == "TeamApplication";  // somebody asks to join while he looks
    if (screen->name() == "Login" || opensOnceTold || mayFillUp) continue;
    SlowLine::seconds = 0;
    backIntoTheGame();
    SlowLine::seconds = 2;
    PushUI(screen->openSample());
    if (!*screen || isOfHud(*screen)) continue;
    pass(0.2f);
    std::vector<Ref<Label>> denials;
    collectDenials(*screen->root(), denials);
    if (denials.empty()) continue;
    pass(2);
    for (const Ref<Label>& denial : denials)
      EXPECT_TRUE(!*screen || (denial && denial->onScreen() && saysNo(*denial)))
          << screen->name() << " has said that there is nothing before it knew";
  }
  problems.clear();
}
INSTANTIATE_TEST_SUITE_P(By, NotYetTold, testing::Range(0, shares));

}  // namespace
