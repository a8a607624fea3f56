#include "state/session.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <random>

#include "base/local_data.h"
#include "base/messages.h"
#include "base/per_login.h"
#include "base/settings.h"
#include "base/tables.h"
#include "base/text.h"
#include "engine/log.h"
#include "engine/timer.h"
#include "proto/login.pb.h"
#include "state/amounts.h"
#include "state/function_gate.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

// Rows of the system-message table. A result code is added to them; the rows themselves are for codes that have no row.
constexpr int characterRefusals = 10000, loginRefusals = 10500;
constexpr double patience = 15;  // seconds

int refusal(int reason, int code) {
  const bool known = code > 0 && code < 99 && mydb_systemmessage_tbl.has(reason + code);
  const int message = known ? reason + code : reason;
  debugLog("the server refuses with code ", code, ": ", mydb_systemmessage_tbl[message]["提示内容"]);
  return message;
}

LoginInfo signedIn;
GameServer lastServer;

struct Session {
  bool welcome = false;        // the server has accepted the login
  std::optional<int> created;  // the result code of creating a character; empty: none yet
  std::string character;       // in the server's code page
  Timer waiting;               // limits the time for the server's next answer
  bool inWorld = false;
};
PerLogin<Session> session;

void refuseLogin(int message) {
  stopConnection();
  loginRefused(message);
}

// Ends a login that gets no answer. Heartbeats aren't enough: a gateway may answer them although the server behind it is stuck.
void waitForServer(std::function<void()> inVain) {
  session->waiting = after(patience, [inVain = std::move(inVain)] {
    if (!isConnected() || session->inWorld) return;
    stopConnection();
    inVain();
  });
}

void logIn(const std::string& account, const std::string& address, int port) {
  debugLog("logs in on server ", LOGIN_DATA.server, " at ", address, ", port ", port);
  *session = {};
  lastServer = {address, port};
  const auto introduce = [account] {
    login::Login request;
    request.set_account(account);
    request.set_token(signedIn.token);
    request.set_sign(signedIn.sign);
    request.set_server(LOGIN_DATA.server);
    request.set_version(UtiltityTool.currentVersion);
    send(request);
    waitForServer([] {
      debugLog("the game server doesn't answer the login");
      loginRefused(unreachable);
    });
  };
  const auto lost = [] {
    if (session->welcome) connectionLost();
    else loginRefused(unreachable);
  };
  openConnection(address, port, introduce, lost);
}

void play(const std::string& character) {
  session->character = character;
  LOGIN_DATA.szName = asc2utf(character);
  worldOpen();
}

const On<login::LoginResult> answered{[](const login::LoginResult& result) {
  if (session->welcome) return;
  session->waiting.stop();
  if (result.errorcode() != 0) return refuseLogin(refusal(loginRefusals, result.errorcode()));
  session->welcome = true;
  server.opened = momentTold(result.serveropentime());
  server.merged = momentTold(result.servermergetime());
  const std::string& character = result.character().szname();
  if (character.empty()) characterWanted();
  else play(character);
}};

const On<login::CreateRoleResult> created{[](const login::CreateRoleResult& result) { session->created = result.errorcode(); }};

const On<login::LoggedInElsewhere> replaced{[](const login::LoggedInElsewhere&) {
  debugLog("the account has logged in elsewhere, which ends the game here");
  stopConnection();
  loggedInElsewhere();
}};

const On<login::AccountBanned> banned{[](const login::AccountBanned& ban) {
  debugLog("the account is banned ", ban.type() == 1 ? "for good" : "for " + std::to_string(ban.seconds()) + " more seconds");
  stopConnection();
  accountBanned(ban.type(), std::max(ban.seconds(), 0));
}};

const Listening arrived = worldEntered.listen([] {
  session->inWorld = true;
  debugLog("the hero is in the world");
});

const On<login::ServerTime> told{[](const login::ServerTime& now) {
  constexpr std::int64_t year2000 = 946'684'800;
  constexpr double onTheWay = 0.5;  // seconds; smaller differences come from delays, and countdowns shouldn't jump for them
  const double told = static_cast<double>(now.milliseconds()) / 1000;
  if (now.milliseconds() <= year2000 * 1000 || now.milliseconds() >= year2200 * 1000)
    reportProblem("the server's clock stands at ", now.milliseconds());
  else if (std::abs(told - server.clock()) > onTheWay) server.set(told);
  FunctionOpen.refresh();  // the day may have changed
}};

}  // namespace

const LoginInfo& g_GetLoginInfo() { return signedIn; }
void signIn(LoginInfo info) { signedIn = std::move(info); }

LoginInfo typedAccount(const std::string& name) {
  std::string token;
  std::random_device random;
  while (token.size() < 32) token += "0123456789abcdef"[random() % 16];
  // The first token is kept for good. With another one, or without it, the player would be locked out of his account.
  return {name, keepFirst("token of " + name, token), ""};
}

void DoLoginGame(const std::string& account, int server) {
  LOGIN_DATA.server = server;
  logIn(account, LOGIN_DATA.address, LOGIN_DATA.port);
}
void DoLoginGame() { logIn(signedIn.name, LOGIN_DATA.address, LOGIN_DATA.port); }
void DoLoginGame(const GameServer& other) { logIn(signedIn.name, other.address, other.port); }

const GameServer& lastGameServer() { return lastServer; }
void reachGameServer(std::function<void()> reached, std::function<void()> silent) {
  openConnection(
      lastServer.address, lastServer.port,
      [reached = std::move(reached)] {
        stopConnection();
        reached();
      },
      std::move(silent));
}

void SendMsg_1_9(const std::string& name, int sex, int zone, int job) {
  login::CreateRole role;
  role.set_name(name);
  role.set_sex(sex);
  role.set_zoneid(zone);
  role.set_job(job);
  session->created = {};
  send(role).whenEnded([name](bool) {
    const std::optional<int> code = std::exchange(session->created, {});
    if (!code) return;
    if (*code == 0) play(name);
    else characterRefused(refusal(characterRefusals, *code));
  });
}

// Helps developers of a server to find out why the client stays on the loading screen.
static void tellWhatIsMissing() {
  const bool isThere = static_cast<bool>(PlayerPool.getHero());
  debugLog("the world doesn't open: the server hasn't told ", isThere ? "logic.EnterMap"
                                                              : Map_GetNowMapData().MapID
                                                                  ? "logic.HeroRecord"
                                                                  : "logic.EnterMap and logic.HeroRecord");
}

void enterWorld() {
  login::stUserSelPlayer chosen;
  chosen.set_szname(session->character);
  send(chosen);
  waitForServer([] {
    tellWhatIsMissing();
    connectionLost();
  });
}

void leaveGame() {
  if (isConnected()) debugLog("leaves the game server");
  send(login::Logout());
  stopConnection();
}
