// Sends and receives protocol messages by their type. Only state records and the practice world include this header: it pulls in
// the whole protocol library.
#pragma once
#include <google/protobuf/message.h>

#include <type_traits>
#include <utility>
#include <vector>

#include "base/frame.h"
#include "base/per_login.h"
#include "base/requests.h"
#include "engine/stream.h"
#include "engine/timer.h"

enum class Direction { toServer, toClient };

// The numbers under which a message travels, as proto/ declares them.
Command commandOf(const google::protobuf::Descriptor*, Direction);

template <class Message>
Command commandOf(Direction direction) {
  static const Command commands[] = {commandOf(Message::descriptor(), Direction::toServer),
                                     commandOf(Message::descriptor(), Direction::toClient)};
  return commands[static_cast<int>(direction)];
}

void reportUnreadable(const google::protobuf::Descriptor*);

// Wraps a handler: a body that can't be parsed is reported, and the handler isn't called.
template <class Message, class Handler>
MessageHandler parsed(Handler handle) {
  return [handle = std::move(handle)](std::string_view body) {
    Message message;
    if (message.ParseFromArray(body.data(), static_cast<int>(body.size()))) handle(message);
    else reportUnreadable(Message::descriptor());
  };
}

SentAs sentAs(const google::protobuf::Descriptor*);  // the message's option `sent_as` (proto/command.proto)

template <class Message>
Sent send(const Message& message) {
  static const SentAs kind = sentAs(Message::descriptor());
  return request(commandOf<Message>(Direction::toServer), message.SerializeAsString(), kind);
}

// Handlers are declared before main(), when descriptors can't be read yet. They are installed when the first connection opens.
void installLater(const google::protobuf::Descriptor* (*message)(), MessageHandler);
void installHandlers();

// Handles all messages of one type, for as long as the client runs:
//   const On<login::CreateRoleResult> created{[](const login::CreateRoleResult& result) { ... }};
template <class Message>
class On {
 public:
  template <class Handler>
  explicit On(Handler handle) {
    installLater(&Message::descriptor, parsed<Message>(std::move(handle)));
  }
};

// Merges a message into what is known already, and completes the message's own list entries from that.
void layOver(google::protobuf::Message& news, google::protobuf::Message& known);

// Handles messages that describe a state, and may contain only what has changed. Each one is merged into what the server has told
// since the login (see proto/command.proto), and the handler gets the whole state:
//   const OnRecord<draws::WishingTree> told{[](const draws::WishingTree& tree) { ... }};
// A handler with a second parameter also gets the message that has just arrived, with complete list entries.
template <class Message>
class OnRecord {
 public:
  template <class Handler>
  explicit OnRecord(Handler handle)
      : told([handle = std::move(handle)](Message& news) {
          layOver(news, *known);
          if constexpr (std::is_invocable_v<Handler, const Message&, const Message&>) handle(*known, news);
          else handle(*known);
        }) {}

 private:
  static inline PerLogin<Message> known;
  const On<Message> told;
};

// The server's end of a connection, for the practice world and tests. It reads before the client does, and answers heartbeats.
// Replies that a handler sends carry the number of the request at hand; after the handler, and after all answers that were
// deferred by later(), Done is sent. Destroying the object closes the connection, which its own handlers may do.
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
  // Defers the answer to the request at hand. Call the returned function once to give it; Done waits for that.
  std::function<void()> later(std::function<void()> answer);
  void tellTime();

 private:
  struct Line;
  struct Held;
  void serve(const Frame&);
  void tell(Command, std::string_view body);

  const std::shared_ptr<Line> line;  // deferred answers hold it weakly: they do nothing once this object is gone
  MessageHandlers handlers;
  Listening reading;
};
