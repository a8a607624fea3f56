// Protocol messages, sent and received by their type. For state records and the practice world only, since it
// brings the protocol library along.
#pragma once
#include <google/protobuf/message.h>

#include <type_traits>
#include <utility>
#include <vector>

#include "base/frame.h"
#include "base/per_login.h"
#include "base/requests.h"
#include "engine/log.h"
#include "engine/stream.h"
#include "engine/timer.h"

enum class Direction { toServer, toClient };

// The pair that a message travels under.
Command commandOf(const google::protobuf::Descriptor*, Direction);

template <class Message>
Command commandOf(Direction direction) {
  static const Command commands[] = {commandOf(Message::descriptor(), Direction::toServer),
                                     commandOf(Message::descriptor(), Direction::toClient)};
  return commands[static_cast<int>(direction)];
}

// A body that doesn't parse is dropped.
template <class Message, class Handler>
MessageHandler parsed(Handler handle) {
  return [handle = std::move(handle)](std::string_view body) {
    Message message;
    if (message.ParseFromArray(body.data(), static_cast<int>(body.size())))
      handle(message);
    else
      reportProblem("can't be read: ", Message::descriptor()->full_name());
  };
}

SentAs sentAs(const google::protobuf::Descriptor*);  // as proto/ tells

template <class Message>
Sent send(const Message& message) {
  static const SentAs kind = sentAs(Message::descriptor());
  return request(commandOf<Message>(Direction::toServer), message.SerializeAsString(), kind);
}

// Carried out when a connection opens: before the program runs, the pairs can't be read yet.
std::vector<std::function<void()>>& registrations();

// Takes the replies of one type, for as long as the client runs:
//   const On<login::CreateRoleResult> created{[](const login::CreateRoleResult& result) { ... }};
template <class Message>
class On {
 public:
  template <class Handler>
  explicit On(Handler handle) {
    registrations().push_back([handle = parsed<Message>(std::move(handle))] {
      if (std::exchange(taken, true)) reportProblem("two handlers for ", Message::descriptor()->full_name());
      const Command command = commandOf<Message>(Direction::toClient);
      CallbackMsg(command.main, command.sub, handle);
    });
  }

 private:
  static inline bool taken = false;
};

// Takes news of a record, which may hold only what has changed. They are laid over all that this login has told before,
// as proto/command.proto tells:
//   const OnRecord<draws::WishingTree> told{[](const draws::WishingTree& tree) { ... }};
// Whoever has to know what is new takes the news as a second argument; the entries in it are whole by then.
void layOver(google::protobuf::Message& news, google::protobuf::Message& known);
template <class Message>
class OnRecord {
 public:
  template <class Handler>
  explicit OnRecord(Handler handle)
      : told([handle = std::move(handle)](Message& news) {
          layOver(news, *known);
          if constexpr (std::is_invocable_v<Handler, const Message&, const Message&>)
            handle(*known, news);
          else
            handle(*known);
        }) {}

 private:
  static inline PerLogin<Message> known;
  const On<Message> told;
};

// The server's end of a connection, for the practice world and tests. Reads once a frame, and answers heartbeats by itself.
// Whatever it says while it deals with a request bears the request's number. When nobody holds the request any more, it says
// Done. Destroying it cuts the connection; its own handlers may do so.
class Answers {
 public:
  explicit Answers(std::unique_ptr<Stream> client);

  template <class Request, class Handler>
  void on(Handler handle) {
    handlers.set(commandOf<Request>(Direction::toServer), parsed<Request>(std::move(handle)));
  }
  template <class Reply>
  void reply(const Reply& reply) {
    tell(commandOf<Reply>(Direction::toClient), reply.SerializeAsString());
  }
  // Holds the answer to the request at hand back: call what is returned, once, to give it. Until then no Done is sent.
  std::function<void()> later(std::function<void()> answer);
  void tellTime();

 private:
  struct Line;
  struct Held;
  void serve(const Frame&);
  void tell(Command, std::string_view body);

  const std::shared_ptr<Line> line;  // until this is destroyed
  MessageHandlers handlers;
  Timer reading;
};
