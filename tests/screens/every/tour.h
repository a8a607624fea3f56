// Visits one screen after the other, and returns to the game wherever a button has led.
#pragma once
#include "base/connection.h"
#include "base/frame.h"
#include "base/messages.h"
#include "client.h"
#include "practice/accounts.h"
#include "practice/game_server.h"
#include "proto/equipment.pb.h"
#include "proto/logic.pb.h"
#include "proto/login.pb.h"
#include "records.h"
#include "slow_line.h"
#include "state/dungeons.h"
#include "state/fighting.h"
#include "state/quests.h"
#include "state/session.h"
#include "world/map.h"
#include "world/roles.h"
#include "world/world.h"

// Stands between the practice server and the client. It counts the requests for which the client awaits an answer, and can refuse
// or ignore them.
class Server : public Stream {
 public:
  enum Mood { serves, refuses, isSilent, drops };  // drops: each request is lost the first time it is sent
  static inline Mood mood = serves;
  static inline bool tellsBackwards = false;  // sends the answers to a request in reverse order

  explicit Server(std::unique_ptr<Stream> client) : client(std::move(client)) { present = this; }
  ~Server() override {
    if (present == this) present = nullptr;
  }
  void send(std::string_view bytes) override {
    said.add(bytes);
    while (const std::optional<Frame> message = said.next()) {
      static const Command done = commandOf<login::Done>(Direction::toClient);
      const bool isDone = message->command == done;
      isAnswered |= isDone;
      if (isDone) open.erase(message->request);
      if (!message->request && isAnswered) noteNews(*message);
      if (tellsBackwards && message->request && !isDone) {
        hold(*message);
        continue;
      }
      for (const Frame& held : std::exchange(answers[message->request], {})) client->send(frame(held));
      client->send(frame(*message));
    }
  }
  std::string receive() override {
    look();
    return std::exchange(unread, {});
  }
  State state() const override { return unread.empty() ? client->state() : State::open; }

  static int requests() {
    if (present) present->look();
    return count;
  }
  static int served() {  // the number of requests that reached the practice server
    if (present) present->look();
    return passedOn;
  }
  // Returns the records that the server has sent as news since the next request after awaitDone() was done. After Done, no more
  // news should be necessary.
  static std::set<std::string> toldSinceDone() { return std::exchange(news, {}); }
  static void awaitDone() { isAnswered = false, news.clear(); }
  static int orders() {  // the number of requests that cost or bring something
    if (present) present->look();
    return ordersSent;
  }
  static void answerAtLast() {  // lets the practice server answer the requests that were ignored
    if (present) present->unread += std::exchange(present->ignored, {});
  }
  // Returns how often the client has ordered something while the same order was still open.
  static int twice() {
    if (present) present->look();
    return repeated;
  }
  static void tell(std::string_view frame) {
    if (present) present->client->send(frame);
  }
  // Sends every record as news without any change.
  static void tellNews() {
    static const std::vector<const google::protobuf::Descriptor*> records = recordsToldInParts();
    for (const google::protobuf::Descriptor* record : records) tell(frame(commandOf(record, Direction::toClient), ""));
  }

 private:
  static SentAs kindOf(Command command) {
    static const std::map<Command, SentAs> kinds = [] {
      std::map<Command, SentAs> kinds;
      for (const auto* message : messagesWith(to_server)) kinds[commandOf(message, Direction::toServer)] = sentAs(message);
      return kinds;
    }();
    return kinds.at(command);
  }
  // Keeps the order of messages of the same kind, since the last one counts, and of everything after a change of the map.
  void hold(const Frame& message) {
    static const Command map = commandOf<logic::EnterMap>(Direction::toClient);
    std::vector<Frame>& answer = answers[message.request];
    const auto before = std::find_if(answer.rbegin(), answer.rend(),
                                     [&](const Frame& held) { return held.command == message.command || held.command == map; });
    answer.insert(before.base(), message);
  }
  static void noteNews(const Frame& told) {
    static const std::map<Command, std::string> records = [] {
      std::map<Command, std::string> records;
      for (const auto* record : recordsOfTheHero()) records[commandOf(record, Direction::toClient)] = record->name();
      return records;
    }();
    logic::HeroRecord hero;  // the hero's recovery isn't counted as news
    const bool isHero = told.command == commandOf<logic::HeroRecord>(Direction::toClient) && hero.ParseFromString(told.body);
    if (isHero && !hero.has_dwgold() && !hero.has_dwzhugold()) return;
    if (const auto record = records.find(told.command); record != records.end()) news.insert(record->second);
  }
  void look() {
    frames.add(client->receive());
    while (const std::optional<Frame> message = frames.next()) {
      const SentAs kind = kindOf(message->command);
      const bool isOrder = kind == SentAs::order || kind == SentAs::step;
      const bool asks = isOrder || kind == SentAs::question;  // a page may ask questions by itself
      count += asks;
      if (isOrder) {
        ++ordersSent;
        const std::uint32_t before = std::exchange(ordered[{message->command, message->body}], message->request);
        // the same number means that the client repeats an open request
        if (before != message->request) {
          repeated += open.contains(before);
          open.insert(message->request);
        }
      }
      if (asks && mood == drops && lost.insert(message->request).second) continue;
      passedOn += asks && (mood == serves || mood == drops);
      if (!asks || mood == serves || mood == drops) unread += frame(*message);
      else if (mood == refuses) refuse(message->request);
      else ignored += frame(*message);
    }
  }
  void refuse(std::uint32_t request) {
    constexpr int why = 1010;
    equipment::Refused refused;
    refused.set_message(why);
    client->send(frame(commandOf<equipment::Refused>(Direction::toClient), refused.SerializeAsString(), request) +
                 frame(commandOf<login::Done>(Direction::toClient), "", request));
  }

  static inline Server* present = nullptr;
  static inline int count = 0, repeated = 0, ordersSent = 0, passedOn = 0;
  static inline bool isAnswered = false;
  static inline std::set<std::string> news;
  const std::unique_ptr<Stream> client;
  FrameReader frames, said;
  std::string unread, ignored;
  std::set<std::uint32_t> lost;
  std::map<std::uint32_t, std::vector<Frame>> answers;               // held back until Done
  std::map<std::pair<Command, std::string>, std::uint32_t> ordered;  // the last number of each order
  std::set<std::uint32_t> open;                                      // orders that aren't done yet
};

class Tour : public Client {
 protected:
  Tour() {
    serveLocally(practiceHost, [](std::unique_ptr<Stream> client) {
      visitPracticeServer(std::make_unique<SlowLine>(std::make_unique<Server>(std::move(client))));
    });
  }

  // Collects the widgets that can be tapped.
  static void collect(Node& node, std::vector<NodeRef>& buttons) {
    if (!node.visible() || !node.enabled()) return;
    if (node.hasHandler() && node.touchable()) buttons.emplace_back(node);
    for (const Held<Node>& child : node.children()) collect(*child, buttons);
  }
  // Returns the button at this place among them, or nothing after the last one.
  static NodeRef buttonOn(const SlotBase& screen, std::size_t place) {
    std::vector<NodeRef> buttons;
    if (screen) collect(*screen.root(), buttons);
    return place < buttons.size() ? buttons[place] : NodeRef();
  }
  static bool isOfHud(const SlotBase& screen) { return screen.root()->parent() == &G_HudLayer(); }

  static void closeOthers(const SlotBase& screen) {
    for (SlotBase* other : screens())
      if (other != &screen && !isOfHud(*other)) other->close();
  }
  void closeAll() {
    for (SlotBase* screen : screens())
      if (!isOfHud(*screen)) screen->close();
    pass(0.05f);
    constexpr int ofRewards = 33859;  // the pop-ups of rewards, which lie on top of each other
    while (const NodeRef closing = shown(ofRewards)) closing->tap();
  }

  // Returns to the main city after a button has led out of the game or into an instance.
  void backIntoTheGame() {
    closeAll();
    if (!isConnected() || !PlayerPool.getHero() || logsIn) {  // the button has led to the login
      leaveGame();
      endLogin();
      MapCls();
      enterPracticeWorld();
    }
    constexpr int mainCity = 1006;
    if (Map_GetNowMapData().MapID != mainCity) {
      send_msg_7_35();
      pass(0.5f);
    }
    MissionInfo->goesOnByItself = false;
    halt();  // the hero doesn't go on to the place to which a tap has sent him
    closeAll();
  }

 private:
  // Whether a button has begun another login. The tour closes the loading screen, so that login never reaches the world.
  bool logsIn = false;
  const Listening begins = worldOpen.listen([this] { logsIn = true; }), ends = worldEntered.listen([this] { logsIn = false; });
};
