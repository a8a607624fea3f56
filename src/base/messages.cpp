/*
 * Ties message types to commands and handlers, merges partial news into what is known, and answers
 * a client's requests. Handlers given to installLater() wait in a list until installHandlers()
 * registers them. In Answers, received bytes become frames, serve() passes them to the handlers,
 * and tell() marks replies with the number of the request at hand. A request is owned by the line
 * while it is served and by its deferred answers; when the last owner lets go, Done is sent.
 */
#include "base/messages.h"

#include <algorithm>
#include <charconv>
#include <map>
#include <set>
#include <unordered_map>

#include "base/connection.h"
#include "base/served.h"
#include "engine/log.h"
#include "proto/command.pb.h"
#include "proto/login.pb.h"

namespace {

using google::protobuf::Descriptor;

// The value of the field that identifies an entry of a list (`known_by` in proto/command.proto).
std::int64_t keyOf(const google::protobuf::Message& entry, const std::string& name) {
  const google::protobuf::FieldDescriptor* key = entry.GetDescriptor()->FindFieldByName(name);
  return key->cpp_type() == key->CPPTYPE_INT64 ? entry.GetReflection()->GetInt64(entry, key)
                                               : entry.GetReflection()->GetInt32(entry, key);
}

}  // namespace

Command commandOf(const google::protobuf::Descriptor* message, Direction direction) {
  const std::string& pair = message->options().GetExtension(direction == Direction::toServer ? to_server : to_client);
  Command command{};
  const char* const end = pair.data() + pair.size();
  // The text "12/3" gives main 12 and sub 3; without a slash sub keeps its initial value.
  const char* const slash = std::from_chars(pair.data(), end, command.main).ptr;
  if (slash != end) std::from_chars(slash + 1, end, command.sub);
  return command;
}

// Brings known up to date and completes the entries of news in turn. Known entries 1 and 2 with
// news of 2 and 3 give 1, 2, 3: entry 2 is merged in place and 3 is appended. MergeFrom() then
// appends both news entries once more, and the last loop removes those two again.
void layOver(google::protobuf::Message& news, google::protobuf::Message& known) {
  const google::protobuf::Reflection& fields = *news.GetReflection();
  std::vector<const google::protobuf::FieldDescriptor*> told, joined;
  fields.ListFields(news, &told);
  for (const google::protobuf::FieldDescriptor* field : told) {
    if (!field->is_repeated() || field->is_map()) continue;
    const std::string& key = field->options().GetExtension(known_by);
    if (key.empty()) {
      // A list without a key is replaced: emptied here and filled by MergeFrom(). An empty list in
      // the news changes nothing, since ListFields() leaves it out.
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
  for (const google::protobuf::FieldDescriptor* field : joined)  // these lists have been merged entry by entry
    for (int i = 0; i < fields.FieldSize(news, field); ++i) fields.RemoveLast(&known, field);
}

SentAs sentAs(const Descriptor* message) {
  // The order must be that of SentAs, because the index is cast to it.
  constexpr std::string_view kinds[] = {"", "step", "question", "choice", "free", "news"};
  const std::string& told = message->options().GetExtension(sent_as);
  const auto kind = std::ranges::find(kinds, told);
  if (kind != std::end(kinds)) return static_cast<SentAs>(kind - kinds);
  reportProblem(message->full_name(), " can't be sent as \"", told, '"');
  return SentAs::order;
}

void reportUnreadable(const Descriptor* message) { reportProblem("can't be read: ", message->full_name()); }

namespace {
struct Later {
  const Descriptor* (*message)();
  MessageHandler handle;
};
std::vector<Later>& notInstalled() {
  // A static inside a function exists from its first use, so handlers can be noted while globals
  // of other files are still being initialised.
  static std::vector<Later> handlers;
  return handlers;
}
}  // namespace

void installLater(const Descriptor* (*message)(), MessageHandler handle) {
  notInstalled().push_back({message, std::move(handle)});
}

void installHandlers() {
  static std::set<const Descriptor*> installed;
  for (Later& later : std::exchange(notInstalled(), {})) {
    const Descriptor* const message = later.message();
    if (!installed.insert(message).second) reportProblem("two handlers for ", message->full_name());
    const Command command = commandOf(message, Direction::toClient);
    CallbackMsg(command.main, command.sub, std::move(later.handle));
  }
}

struct Answers::Line {
  const std::unique_ptr<Stream> client;
  FrameReader frames = {};
  std::shared_ptr<Held> atHand = {};
  std::map<std::uint32_t, std::weak_ptr<Held>> requests = {};  // all requests of this connection, by their numbers

  void served() const {
    // A count of 1 means that only atHand owns the request; for a message without a request it is
    // 0.
    if (atHand.use_count() == 1) requestServed();  // otherwise a deferred answer is still to come
  }
};

// A request for which Done hasn't been sent yet. Deferred answers share it; the last owner sends Done.
struct Answers::Held {
  // Weak, because the line itself owns a request through atHand and the two would otherwise keep
  // each other alive.
  const std::weak_ptr<Line> line;
  const std::uint32_t number;
  Held(const std::shared_ptr<Line>& line, std::uint32_t number) : line(line), number(number) {}
  ~Held() {
    if (const auto open = line.lock()) open->client->send(frame(commandOf<login::Done>(Direction::toClient), "", number));
  }
};

Answers::Answers(std::unique_ptr<Stream> client) : line(new Line{std::move(client)}) {
  on<login::Heartbeat>([this](const login::Heartbeat&) { tellTime(); });
  reading = clientReads.listen([this] {
    line->frames.add(line->client->receive());
    // A handler may destroy this object, so the weak pointer is checked before line is used again.
    for (const std::weak_ptr<Line> open = line; !open.expired();) {
      const std::optional<Frame> message = line->frames.next();
      if (!message) break;
      serve(*message);
    }
  });
}

void Answers::serve(const Frame& message) {
  const std::weak_ptr<Line> open = line;  // expires if a handler destroys this object
  if (message.request) {
    const auto [known, isNew] = line->requests.try_emplace(message.request);
    if (!known->second.expired()) return;  // the request is still being answered
    const auto request = std::make_shared<Held>(line, message.request);
    if (!isNew) return;  // a repeated request that has been served already: only Done is sent once more
    // The local owner ends with this block, so that served() can find a count of 1.
    known->second = line->atHand = request;
  }
  handlers.handle(message);
  if (const auto still = open.lock()) {
    still->served();
    still->atHand = nullptr;
  }
}

void Answers::tell(Command command, std::string_view body) {
  line->client->send(frame(command, body, line->atHand ? line->atHand->number : 0));
}

std::function<void()> Answers::later(std::function<void()> answer) {
  // The returned function shares the request, so Done waits for it, and also goes out if the
  // function is destroyed without being called.
  return [answer = std::move(answer), open = std::weak_ptr(line), held = line->atHand]() mutable {
    const std::shared_ptr<Line> line = open.lock();
    if (!line) return;
    // While the answer runs, its request is the one at hand, so tell() uses its number; the
    // earlier one waits in held and is put back below.
    std::swap(line->atHand, held);
    answer();
    line->served();
    line->atHand = std::exchange(held, nullptr);
  };
}

void Answers::tellTime() {
  login::ServerTime time;
  time.set_milliseconds(static_cast<std::int64_t>(systemTime() * 1000));
  reply(time);
}
