#include "base/messages.h"

#include <charconv>

#include "proto/command.pb.h"
#include "proto/login.pb.h"

Command commandOf(const google::protobuf::Descriptor* message, Direction direction) {
  const std::string& pair =
      message->options().GetExtension(direction == Direction::toServer ? to_server : to_client);
  Command command{};
  const char* const end = pair.data() + pair.size();
  const char* const slash = std::from_chars(pair.data(), end, command.main).ptr;
  if (slash != end) std::from_chars(slash + 1, end, command.sub);
  return command;
}

void layOver(const google::protobuf::Message& news, google::protobuf::Message& known) {
  std::vector<const google::protobuf::FieldDescriptor*> told;
  news.GetReflection()->ListFields(news, &told);
  for (const google::protobuf::FieldDescriptor* field : told)
    if (field->is_repeated() && !field->is_map()) known.GetReflection()->ClearField(&known, field);
  known.MergeFrom(news);
}

std::vector<Command> answersTo(const google::protobuf::Descriptor* request) {
  std::vector<Command> answers;
  const google::protobuf::FileDescriptor* file = request->file();
  for (int i = 0; i < request->options().ExtensionSize(answered_by); ++i) {
    const std::string name = request->options().GetExtension(answered_by, i);
    const auto* message = file->pool()->FindMessageTypeByName(name);
    if (!message) message = file->pool()->FindMessageTypeByName(file->package() + "." + name);
    if (message) answers.push_back(commandOf(message, Direction::toClient));
    else reportProblem(request->full_name(), ": there is no answer \"", name, '"');
  }
  return answers;
}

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
