#include "base/messages.h"

#include <algorithm>
#include <charconv>
#include <map>
#include <unordered_map>

#include "proto/command.pb.h"
#include "proto/login.pb.h"

namespace {

using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

// An entry of a list says which one is meant, and what of it has changed.
std::int64_t keyOf(const google::protobuf::Message& entry, const std::string& name) {
  const google::protobuf::FieldDescriptor* key = entry.GetDescriptor()->FindFieldByName(name);
  return key->cpp_type() == key->CPPTYPE_INT64 ? entry.GetReflection()->GetInt64(entry, key)
                                               : entry.GetReflection()->GetInt32(entry, key);
}

constexpr std::string_view question = " (question)", ownQuestion = " (own question)", choice = " (choice)";

}  // namespace

Command commandOf(const google::protobuf::Descriptor* message, Direction direction) {
  const std::string& pair =
      message->options().GetExtension(direction == Direction::toServer ? to_server : to_client);
  Command command{};
  const char* const end = pair.data() + pair.size();
  const char* const slash = std::from_chars(pair.data(), end, command.main).ptr;
  if (slash != end) std::from_chars(slash + 1, end, command.sub);
  return command;
}

void layOver(google::protobuf::Message& news, google::protobuf::Message& known) {
  const google::protobuf::Reflection& fields = *news.GetReflection();
  std::vector<const google::protobuf::FieldDescriptor*> told, joined;
  fields.ListFields(news, &told);
  for (const google::protobuf::FieldDescriptor* field : told) {
    if (!field->is_repeated() || field->is_map()) continue;
    const std::string& key = field->options().GetExtension(known_by);
    if (key.empty()) {
      fields.ClearField(&known, field);
      continue;
    }
    joined.push_back(field);
    std::unordered_map<std::int64_t, int> places;
    for (int i = 0; i < fields.FieldSize(known, field); ++i)
      places.try_emplace(keyOf(fields.GetRepeatedMessage(known, field, i), key), i);
    for (int i = 0; i < fields.FieldSize(news, field); ++i) {
      google::protobuf::Message& entry = *fields.MutableRepeatedMessage(&news, field, i);
      const auto [place, isNew] = places.try_emplace(keyOf(entry, key), fields.FieldSize(known, field));
      if (isNew) fields.AddMessage(&known, field);
      google::protobuf::Message& whole = *fields.MutableRepeatedMessage(&known, field, place->second);
      layOver(entry, whole);
      entry.CopyFrom(whole);
    }
  }
  known.MergeFrom(news);
  for (const google::protobuf::FieldDescriptor* field : joined)  // their entries are there already
    for (int i = 0; i < fields.FieldSize(news, field); ++i) fields.RemoveLast(&known, field);
}

const Awaited& answersTo(const Descriptor* request) {
  static std::map<const Descriptor*, Awaited> known;
  const auto [entry, isNew] = known.try_emplace(request);
  Awaited& awaited = entry->second;
  for (int i = 0; isNew && i < request->options().ExtensionSize(answered_by); ++i) {
    const std::string& words = request->options().GetExtension(answered_by, i);
    awaited.isQuestion |= words.ends_with(question) || words.ends_with(ownQuestion);
    awaited.isOwn |= words.ends_with(ownQuestion);
    awaited.isChoice |= words.ends_with(choice);
    const std::string name = words.substr(0, words.find(' '));
    const google::protobuf::FileDescriptor& file = *request->file();
    const Descriptor* answer = file.pool()->FindMessageTypeByName(name);
    if (!answer) answer = file.pool()->FindMessageTypeByName(file.package() + "." + name);
    if (answer) awaited.answers.push_back(commandOf(answer, Direction::toClient));
    else reportProblem(request->full_name(), ": there is no answer \"", words, '"');
  }
  return awaited;
}

std::vector<std::function<void()>>& registrations() {
  static std::vector<std::function<void()>> registrations;
  return registrations;
}

Answers::Answers(std::unique_ptr<Stream> stream) : client(std::move(stream)) {
  on<login::Heartbeat>([this](const login::Heartbeat&) { tellTime(); });
  reading = every(everyFrame, [this, latest = 0u]() mutable {
    frames->add(client->receive());
    for (const std::weak_ptr<FrameReader> alive = frames; !alive.expired();) {
      const std::optional<Frame> message = frames->next();
      if (!message) break;
      if (message->request && message->request <= latest) continue;  // he asks for it again: its answer is on the way
      latest = std::max(latest, message->request);
      const std::shared_ptr<std::uint32_t> now = served;
      *now = message->request;
      handlers.handle(*message);
      *now = 0;
    }
  });
}

void Answers::tellTime() {
  login::ServerTime time;
  time.set_milliseconds(static_cast<std::int64_t>(systemTime() * 1000));
  reply(time);
}
