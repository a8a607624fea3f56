#include "base/messages.h"

#include <algorithm>
#include <charconv>
#include <map>
#include <optional>
#include <span>
#include <sstream>
#include <unordered_map>

#include "base/answers.h"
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

// --- By what an answer is known

// None: the message leaves it out. What is no number counts as 0.
std::optional<std::int64_t> numberIn(const Message& message, const FieldDescriptor* field) {
  const google::protobuf::Reflection& fields = *message.GetReflection();
  if (!fields.HasField(message, field)) return {};
  switch (field->cpp_type()) {
    case FieldDescriptor::CPPTYPE_INT32: return fields.GetInt32(message, field);
    case FieldDescriptor::CPPTYPE_UINT32: return fields.GetUInt32(message, field);
    case FieldDescriptor::CPPTYPE_INT64: return fields.GetInt64(message, field);
    case FieldDescriptor::CPPTYPE_UINT64: return static_cast<std::int64_t>(fields.GetUInt64(message, field));
    case FieldDescriptor::CPPTYPE_ENUM: return fields.GetEnumValue(message, field);
    case FieldDescriptor::CPPTYPE_BOOL: return fields.GetBool(message, field);
    default: return 0;
  }
}

// A field, or one in each entry of a list.
using Path = std::vector<const FieldDescriptor*>;
std::vector<std::optional<std::int64_t>> numbersIn(const Message& message, std::span<const FieldDescriptor* const> path) {
  if (!path[0]->is_repeated()) return {numberIn(message, path[0])};
  const google::protobuf::Reflection& fields = *message.GetReflection();
  std::vector<std::optional<std::int64_t>> told;
  for (int i = 0; i < fields.FieldSize(message, path[0]); ++i)
    told.push_back(path.size() == 1 ? 0 : numberIn(fields.GetRepeatedMessage(message, path[0], i), path[1]));
  return told;
}

struct Sign {
  Path path;
  std::optional<std::int64_t> value = {};        // that it tells
  const FieldDescriptor* sameAs = nullptr;  // or of the request
  // Without either it has to tell anything.
  bool isOfRequest = false;

  bool isIn(const Message& answer, const Message& request) const {
    const std::optional<std::int64_t> wanted = sameAs ? numberIn(request, sameAs) : value;
    if (sameAs && !wanted) return true;
    if (isOfRequest) return numberIn(request, path[0]) == value;
    return std::ranges::any_of(numbersIn(answer, path), [&](const std::optional<std::int64_t>& told) {
      return wanted ? !told || told == wanted : told.has_value();
    });
  }
};

// As proto/command.proto writes them: "field", "field=value" or "list.field=field of the request".
std::optional<Sign> signNamed(const std::string& word, const Descriptor* answer, const Descriptor* request) {
  const std::size_t equals = word.find('='), dot = word.substr(0, equals).find('.');
  Sign sign;
  sign.path = {answer->FindFieldByName(word.substr(0, std::min(equals, dot)))};
  if (dot != word.npos && sign.path[0] && sign.path[0]->is_repeated() && sign.path[0]->message_type())
    sign.path.push_back(sign.path[0]->message_type()->FindFieldByName(word.substr(dot + 1, equals - dot - 1)));
  if (!sign.path.back() || (dot != word.npos) != (sign.path.size() == 2)) return {};
  if (equals == word.npos) return sign;
  const std::string wanted = word.substr(equals + 1);
  const auto* const names = sign.path.back()->enum_type();
  if (const auto* const named = names ? names->FindValueByName(wanted) : nullptr) sign.value = named->number();
  else if (int number; std::from_chars(wanted.data(), wanted.data() + wanted.size(), number).ec == std::errc()) sign.value = number;
  else if (!(sign.sameAs = request->FindFieldByName(wanted))) return {};
  return sign;
}

std::shared_ptr<Message> parse(const Descriptor* type, std::string_view body) {
  std::shared_ptr<Message> message(google::protobuf::MessageFactory::generated_factory()->GetPrototype(type)->New());
  message->ParseFromArray(body.data(), static_cast<int>(body.size()));
  return message;
}

std::optional<Answer> answerNamed(const std::string& words, const Descriptor* request) {
  std::istringstream rest(words);
  std::string name;
  rest >> name;
  const google::protobuf::FileDescriptor* const file = request->file();
  const Descriptor* type = file->pool()->FindMessageTypeByName(name);
  if (!type) type = file->pool()->FindMessageTypeByName(file->package() + "." + name);
  if (!type) return {};
  std::vector<Sign> signs;
  for (std::string word; rest >> word;) {
    const bool isOfRequest = word.starts_with('?');
    const std::optional<Sign> sign = isOfRequest ? signNamed(word.substr(1), request, request) : signNamed(word, type, request);
    if (!sign) return {};
    signs.push_back(*sign);
    signs.back().isOfRequest = isOfRequest;
  }
  Answer answer{commandOf(type, Direction::toClient), {}};
  if (!signs.empty())
    answer.fits = [=](std::string_view asked, std::string_view told) {
      const std::shared_ptr<Message> from = parse(request, asked), to = parse(type, told);
      if (tellsKinds) tellsKinds(*to);
      return std::ranges::all_of(signs, [&](const Sign& sign) { return sign.isIn(*to, *from); });
    };
  return answer;
}

constexpr std::string_view question = " (question)", ownQuestion = " (own question)";

std::map<Command, Awaited>& known() {
  static std::map<Command, Awaited> known;
  return known;
}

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

std::vector<Command> answersTo(const Descriptor* request) {
  const auto [entry, isNew] = known().try_emplace(commandOf(request, Direction::toServer));
  Awaited& awaited = entry->second;
  for (int i = 0; isNew && i < request->options().ExtensionSize(answered_by); ++i) {
    const std::string& words = request->options().GetExtension(answered_by, i);
    awaited.isQuestion |= words.ends_with(question) || words.ends_with(ownQuestion);
    awaited.isOwn |= words.ends_with(ownQuestion);
    if (const std::optional<Answer> answer = answerNamed(words.substr(0, words.find(" (")), request)) awaited.answers.push_back(*answer);
    else reportProblem(request->full_name(), ": there is no answer \"", words, '"');
  }
  std::vector<Command> commands;
  for (const Answer& answer : awaited.answers) commands.push_back(answer.command);
  return commands;
}

const Awaited& awaitedBy(Command request) { return known()[request]; }

std::vector<std::function<void()>>& registrations() {
  static std::vector<std::function<void()>> registrations;
  return registrations;
}

Answers::Answers(std::unique_ptr<Stream> stream) : client(std::move(stream)) {
  on<login::Heartbeat>([this](const login::Heartbeat&) { tellTime(); });
  reading = every(everyFrame, [this] {
    frames->add(client->receive());
    for (const std::weak_ptr<FrameReader> alive = frames; !alive.expired();) {
      const std::optional<Frame> message = frames->next();
      if (!message) break;
      handlers.handle(*message);
    }
  });
}

void Answers::tellTime() {
  login::ServerTime time;
  time.set_milliseconds(static_cast<std::int64_t>(systemTime() * 1000));
  reply(time);
}
