// A server may send only what has changed, unless the comment on a message says that it is always whole. So if parts of the
// messages at login are sent again, all screens still have to show the same.
#include "base/frame.h"
#include "base/messages.h"
#include "practice/accounts.h"
#include "practice/game_server.h"
#include "proto/logic.pb.h"
#include "proto/login.pb.h"
#include "reading.h"
#include "records.h"
#include "state/fighting.h"

namespace {

using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

// Stands between the practice server and the client. It records the messages at login, and then sends nothing more.
class Overheard : public Stream {
 public:
  explicit Overheard(std::unique_ptr<Stream> client) : client(std::move(client)) { present = this; }
  ~Overheard() override {
    if (present == this) present = nullptr;
  }
  void send(std::string_view bytes) override {
    frames.add(bytes);
    while (const std::optional<Frame> message = frames.next()) {
      constexpr int ofTheConnection = 1;
      if (silent && message->command.main != ofTheConnection) continue;
      told[message->command].push_back(message->body);
      if (!told.contains(commandOf<logic::EnterMap>(Direction::toClient))) beforeTheWorld.insert(message->command);
      client->send(frame(*message));
    }
  }
  void tell(Command command, std::string_view body) { client->send(frame(command, body)); }
  std::string receive() override { return client->receive(); }
  State state() const override { return client->state(); }

  static inline Overheard* present = nullptr;
  std::map<Command, std::vector<std::string>> told;
  std::set<Command> beforeTheWorld;
  bool silent = false;

 private:
  const std::unique_ptr<Stream> client;
  FrameReader frames;
};

class ToldInParts : public Reading {
 protected:
  ToldInParts() {
    serveLocally(practiceHost,
                 [](std::unique_ptr<Stream> client) { visitPracticeServer(std::make_unique<Overheard>(std::move(client))); });
    enterPracticeWorld();
    Overheard::present->silent = true;
  }

  // Returns whether the field identifies an entry, and is therefore never left out.
  static bool isName(const FieldDescriptor* field) {
    return field->name() == "function" || field->name() == "kind" || field->name() == "bagtype";
  }

  void tellInParts(const Message& whole) {
    const auto* reflection = whole.GetReflection();
    std::vector<const FieldDescriptor*> fields;
    reflection->ListFields(whole, &fields);
    for (const FieldDescriptor* told : fields) {
      const bool entries = told->is_repeated() && !told->is_map() && told->message_type();
      for (int entry = 0; entry < (entries ? reflection->FieldSize(whole, told) : 1); ++entry) {
        const std::unique_ptr<Message> part(whole.New());
        part->CopyFrom(whole);
        for (const FieldDescriptor* other : fields)
          if (other != told && !isName(other)) reflection->ClearField(part.get(), other);
        if (entries) {
          reflection->SwapElements(part.get(), told, 0, entry);
          while (reflection->FieldSize(*part, told) > 1) reflection->RemoveLast(part.get(), told);
        }
        Overheard::present->tell(commandOf(whole.GetDescriptor(), Direction::toClient), part->SerializeAsString());
      }
    }
    pass(0.05f);
  }
};

TEST_F(ToldInParts, AllScreensSayTheSame) {
  const auto first = readScreens(), again = readScreens();
  halt();  // a screen may have sent the hero somewhere

  int records = 0;
  for (const Descriptor* kind : recordsToldInParts()) {
    const auto told = Overheard::present->told.find(commandOf(kind, Direction::toClient));
    if (told == Overheard::present->told.end()) continue;
    ++records;
    const std::unique_ptr<Message> whole(google::protobuf::MessageFactory::generated_factory()->GetPrototype(kind)->New());
    for (const std::string& body : told->second)
      if (whole->ParseFromString(body)) tellInParts(*whole);
  }
  EXPECT_GT(records, 30);

  pass(5);  // until a change of the hero's fight power was celebrated
  const auto after = readScreens();
  for (const auto& [screen, texts] : first) {
    SCOPED_TRACE(screen);
    // These screens change by themselves: invited players become free again after a while, others bet, and new heroes and hints are
    // chosen at random.
    const bool changesByItself =
        screen == "DefendSwordTeam" || screen == "Activity_AllLottery" || screen == "CreateHero" || screen == "Loading";
    if (changesByItself || !again.contains(screen) || texts.size() != again.at(screen).size()) continue;
    ASSERT_TRUE(after.contains(screen));
    const Texts &now = after.at(screen), &before = texts;
    EXPECT_EQ(now.size(), before.size());
    for (std::size_t i = 0; i < std::min(now.size(), before.size()); ++i)
      if (before[i] == again.at(screen)[i]) {
        EXPECT_EQ(now[i], before[i]);
      }
  }
}

// Otherwise, servers wouldn't send the message, and the tests above wouldn't know about it.
TEST_F(ToldInParts, TheContractListsAllThatALoginTells) {
  const std::string list = commentOn(login::stUserSelPlayer::descriptor()) + " ";
  EXPECT_GT(Overheard::present->beforeTheWorld.size(), 60);
  for (const Descriptor* kind : messagesToClient()) {
    const bool isRecord = kind->file() != login::stUserSelPlayer::descriptor()->file();
    if (!isRecord || !Overheard::present->beforeTheWorld.contains(commandOf(kind, Direction::toClient))) continue;
    const std::string name(" " + std::string(kind->name()));
    EXPECT_TRUE(list.find(name + ",") != list.npos || list.find(name + " ") != list.npos) << kind->full_name();
  }
}

}  // namespace
