// The test acts as the game server: it sends messages to the client, and reads what the client sends.
#pragma once
#include <map>
#include <vector>

#include "base/messages.h"
#include "client.h"
#include "proto/logic.pb.h"
#include "proto/login.pb.h"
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

  // Sends a message as news, or as the answer to the request with this number.
  template <class Message>
  void tell(const Message& message, std::uint32_t request = 0) {
    put(message, request);
    pass(0.1f);
  }
  // Sends a hero and a map, which bring the client into the world.
  void tellWorld(int mapId) {
    logic::HeroRecord hero;
    hero.set_id(5);
    tell(hero);
    logic::EnterMap map;
    map.set_mapid(mapId);
    tell(map);
  }
  // Answers the client's last request of this kind with these messages and Done.
  template <class Request, class... Messages>
  void answer(const Messages&... messages) {
    read();
    const std::uint32_t request = numbers[commandOf<Request>(Direction::toServer)];
    (put(messages, request), ...);
    tell(login::Done(), request);
  }
  // Returns the last message of this kind that the client has sent.
  template <class Message>
  Message asked() {
    Message message;
    for (const Frame& next : arrivals())
      if (next.command == commandOf<Message>(Direction::toServer)) message.ParseFromString(next.body);
    return message;
  }
  // Returns all messages that the client has sent since the last call.
  std::vector<Frame> arrivals() {
    read();
    return std::exchange(arrived, {});
  }

  std::unique_ptr<Stream> client;

 private:
  template <class Message>
  void put(const Message& message, std::uint32_t request) {
    client->send(frame(commandOf<Message>(Direction::toClient), message.SerializeAsString(), request));
  }
  void read() {
    FrameReader frames;
    frames.add(client->receive());
    while (const std::optional<Frame> next = frames.next()) {
      numbers[next->command] = next->request;
      arrived.push_back(*next);
    }
  }

  std::vector<Frame> arrived;
  std::map<Command, std::uint32_t> numbers;  // the number of the last request of each kind
};
