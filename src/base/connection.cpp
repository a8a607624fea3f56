/*
 * Holds at most one connection to the game server and drives it from pollConnection() once a
 * frame. Each poll takes in the bytes that have arrived, reports the opening, passes complete
 * frames to their handlers, and only then looks for an end or a due heartbeat. Handlers may stop
 * or replace the connection at any point, so the poll compares its own copy of the pointer with
 * the shared one before it goes on.
 */
#include "base/connection.h"

#include <memory>

#include "base/debug_switches.h"
#include "base/frame.h"
#include "base/messages.h"
#include "base/requests.h"
#include "base/served.h"
#include "engine/log.h"
#include "engine/stage.h"
#include "engine/stream.h"
#include "engine/timer.h"
#include "proto/login.pb.h"

namespace {

[[maybe_unused]] const bool joined = [] {
  pollEveryFrame([] {
    pollConnection();
    answerCame(0);  // timers and actions of this frame answer nothing
  });
  return true;
}();

constexpr double heartbeatInterval = 10;  // seconds; also the time to connect
constexpr int mostUnanswered = 2;

struct Connection {
  std::unique_ptr<Stream> stream;
  std::function<void()> opened, lost;
  FrameReader frames;
  bool open = false;
  double lastHeartbeat = runTime();  // before the first heartbeat: when connecting began
  int unanswered = 0;                // heartbeats since the server's last message
};

// pollConnection() shares ownership, since the handlers that it calls may end the connection.
std::shared_ptr<Connection> connection;

// Built at first use, so that CallbackMsg() works even while global objects are still being
// initialised.
MessageHandlers& handlers() {
  static MessageHandlers handlers;
  return handlers;
}

void lose() {
  // Needs a connection. It is cleared before `lost` runs, so that the callback can open a new one
  // that stays.
  const std::function<void()> lost = std::exchange(connection, nullptr)->lost;
  endRequests(true);
  if (lost) lost();
}

}  // namespace

bool isConnected() { return connection && connection->open; }

void send_msg(Command command, std::string_view body, std::uint32_t request) {
  static const Command heartbeat = commandOf<login::Heartbeat>(Direction::toServer);
  if (NO_SENDMSG && command != heartbeat) return;
  if (isConnected()) connection->stream->send(frame(command, body, request));
}

void CallbackMsg(std::uint16_t main, std::uint16_t sub, MessageHandler handler) {
  handlers().set(make_cmd(main, sub), std::move(handler));
}

void openConnection(const std::string& address, int port, std::function<void()> opened, std::function<void()> lost) {
  // Drops an earlier connection without calling its `lost`, and ends its requests.
  stopConnection();
  installHandlers();
  connection = std::make_shared<Connection>(
      Connection{.stream = connectTo(address, port), .opened = std::move(opened), .lost = std::move(lost)});
}

void stopConnection() {
  connection = nullptr;
  endRequests();
}

void pollConnection() {
  clientReads();
  const std::shared_ptr<Connection> current = connection;
  if (!current) return;

  const std::string arrived = current->stream->receive();
  const Stream::State state = current->stream->state();
  // Any bytes count as a sign of life, even part of a message.
  if (!arrived.empty()) current->unanswered = 0;
  if (state == Stream::State::open && !current->open) {
    current->open = true;
    // Until now this held the start of connecting; the first heartbeat is due ten seconds after
    // the opening.
    current->lastHeartbeat = runTime();
    if (current->opened) current->opened();
  }
  current->frames.add(arrived);
  // Messages that came just before the server closed are still handled, since the state is judged
  // after this loop.
  while (connection == current) {
    const std::optional<Frame> message = current->frames.next();
    if (!message) break;
    if (NO_GETMSG) continue;
    answerCame(message->request);
    handlers().handle(*message);
  }
  if (connection != current) return;

  if (current->frames.broken()) {
    reportProblem("the game server sent what is no message");
    lose();
  } else if (state == Stream::State::closed) {
    debugLog(current->open ? "the connection to the game server has ended" : "the game server can't be reached");
    lose();
  } else if (runTime() - current->lastHeartbeat >= heartbeatInterval) {
    // If the server stays silent after the opening, heartbeats go out after about 10 and 20
    // seconds, and at 30 the connection is lost.
    if (!current->open || current->unanswered == mostUnanswered) {
      debugLog("the game server doesn't answer");
      lose();
      return;
    }
    send(login::Heartbeat());
    current->lastHeartbeat = runTime();
    ++current->unanswered;
  }
}
