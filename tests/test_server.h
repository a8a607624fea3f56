// The test is the game server: it tells the client what it likes, and reads what the client sends.
#pragma once
#include "base/messages.h"
#include "client.h"
#include "state/session.h"

class TestServer : public Client {
 protected:
  TestServer() {
    serveLocally("server", [this](std::unique_ptr<Stream> stream) { client = std::move(stream); });
    signIn({"侠客", "token of today", "its sign"});
    LOGIN_DATA.address = "server";
    DoLoginGame("侠客", 12);
    pass(0.1f);
  }

  template <class Message>
  void tell(const Message& message) {
    client->send(frame(commandOf<Message>(Direction::toClient), message.SerializeAsString()));
    pass(0.1f);
  }
  // The last message of that kind that the client has sent.
  template <class Message>
  Message asked() {
    FrameReader frames;
    frames.add(client->receive());
    Message message;
    while (const std::optional<Frame> next = frames.next())
      if (next->command == commandOf<Message>(Direction::toServer)) message.ParseFromString(next->body);
    return message;
  }

  std::unique_ptr<Stream> client;
};
