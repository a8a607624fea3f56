// A faulty server, or one of another version, may send numbers that make no sense. Every screen has to survive them, because the
// client limits numbers when it receives them.
#include <google/protobuf/message.h>

#include <limits>

#include "state/session.h"
#include "tour.h"
#include "world/world.h"

namespace {

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

constexpr int shares = 8, together = 10;  // parts that run in parallel; screens that are open at the same time

// Fills all numbers of a message. Lists get two entries.
void fill(Message& message, std::int64_t number, int depth = 0) {
  const google::protobuf::Reflection& fields = *message.GetReflection();
  const auto narrow = static_cast<std::int32_t>(
      std::clamp<std::int64_t>(number, std::numeric_limits<std::int32_t>::min(), std::numeric_limits<std::int32_t>::max()));
  for (int i = 0; i < message.GetDescriptor()->field_count(); ++i) {
    const FieldDescriptor* const field = message.GetDescriptor()->field(i);
    const bool many = field->is_repeated();
    const auto put = [&](auto add, auto set, auto value) { (fields.*(many ? add : set))(&message, field, value); };
    using Fields = google::protobuf::Reflection;
    for (int time = 0; time < (many ? 2 : 1); ++time) switch (field->cpp_type()) {
        case FieldDescriptor::CPPTYPE_INT32: put(&Fields::AddInt32, &Fields::SetInt32, narrow); break;
        case FieldDescriptor::CPPTYPE_INT64: put(&Fields::AddInt64, &Fields::SetInt64, number); break;
        case FieldDescriptor::CPPTYPE_UINT32: put(&Fields::AddUInt32, &Fields::SetUInt32, narrow); break;
        case FieldDescriptor::CPPTYPE_DOUBLE: put(&Fields::AddDouble, &Fields::SetDouble, number); break;
        case FieldDescriptor::CPPTYPE_BOOL: put(&Fields::AddBool, &Fields::SetBool, true); break;
        case FieldDescriptor::CPPTYPE_MESSAGE:
          if (depth < 3)
            fill(many ? *fields.AddMessage(&message, field) : *fields.MutableMessage(&message, field), number, depth + 1);
          break;
        default: break;
      }
  }
}

class AbsurdNumbers : public Tour, public testing::WithParamInterface<int> {};

TEST_P(AbsurdNumbers, AreOutlivedByEveryScreen) {
  std::vector<std::string> messages;
  for (const google::protobuf::Descriptor* kind : messagesToClient())
    for (const std::int64_t number : {std::numeric_limits<std::int64_t>::max(), std::numeric_limits<std::int64_t>::min()}) {
      if (kind->file()->package() == "login") continue;  // these messages would start another login
      const std::unique_ptr<Message> message(google::protobuf::MessageFactory::generated_factory()->GetPrototype(kind)->New());
      constexpr int all = -1;
      for (int only = all; only < kind->field_count(); ++only) {  // beside others, an absurd number may have no effect
        message->Clear();
        fill(*message, number);
        for (int i = 0; i < kind->field_count(); ++i)
          if (only != all && i != only) message->GetReflection()->ClearField(message.get(), kind->field(i));
        messages.push_back(frame(commandOf(kind, Direction::toClient), message->SerializeAsString()));
      }
    }
  ASSERT_GT(messages.size(), 400);

  const auto& all = screens();
  for (std::size_t first = GetParam() * together; first < all.size(); first += shares * together) {
    enterPracticeWorld();
    for (std::size_t number = first; number < std::min(first + together, all.size()); ++number) PushUI(all[number]->openSample());
    for (const std::string& message : messages) {
      Server::tell(message);
      passFrame(1 / 60.f);
    }
    for (int seconds = 0; seconds < 2; ++seconds) passFrame(1);
    EXPECT_TRUE(PlayerPool.getHero());
    problems.clear();  // the log reports these numbers
    leaveGame();
    endLogin();
    MapCls();
  }
}
INSTANTIATE_TEST_SUITE_P(Share, AbsurdNumbers, testing::Range(0, shares));

}  // namespace
