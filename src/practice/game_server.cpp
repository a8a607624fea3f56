// The practice game server up to the player's entry into the world.
#include "practice/game_server.h"

#include <algorithm>
#include <memory>

#include "base/text.h"
#include "engine/stage.h"
#include "practice/people.h"
#include "practice/player.h"
#include "proto/login.pb.h"
#include "state/role_names.h"

namespace {

auto& features() {
  static std::vector<std::function<void(Player&)>> features;
  return features;
}

// Result codes, as proto/login.proto tells them.
enum LoginCode { welcome = 0, wrongToken = 1, oldClient = 2 };
enum CreationCode { made = 0, taken = 1, notAllowed = 2, oneIsEnough = 3 };

bool isTaken(const std::string& name, int server) {
  return std::any_of(practiceAccounts().begin(), practiceAccounts().end(), [&](const auto& account) {
    const auto character = account.second.characters.find(server);
    return character != account.second.characters.end() && character->second.name == name;
  });
}

constexpr std::int64_t age = 30 * 24 * 60 * 60 - 3600;  // of each server, in seconds

// A client's connection to the practice server. There is only one at a time.
class Visit {
 public:
  static void begin(std::unique_ptr<Stream> client, bool forMatches) {
    end();
    current = std::make_shared<Visit>(std::move(client), forMatches);
  }
  static bool isForMatches() { return current && current->forMatches; }
  static PracticeCharacter* visitor() { return current ? current->character() : nullptr; }

  Visit(std::unique_ptr<Stream> client, bool forMatches) : connection(std::move(client)), forMatches(forMatches) {
    connection.on<login::Login>([this](const login::Login& request) {
      if (!account && !receive(request)) waiting = every(0.1, [this, request] { return !receive(request); });
    });
    connection.on<login::CreateRole>([this](const login::CreateRole& request) {
      login::CreateRoleResult result;
      result.set_errorcode(create(request));
      connection.reply(result);
    });
    connection.on<login::stUserSelPlayer>([this](const login::stUserSelPlayer&) {
      if (character() && !player) player.emplace(connection, *character());
    });
    connection.on<login::Logout>([this](const login::Logout&) { leave(); });
  }

 private:
  // Timers that end in this frame may still use the visit, so it isn't destroyed at once.
  static void end() {
    keepForNow(std::exchange(current, nullptr));
    leaveAccount();
  }

  // Another visit may have begun in this frame, which must go on.
  void leave() const {
    if (current.get() == this) end();
  }

  PracticeCharacter* character() const {
    if (!account) return nullptr;
    const auto found = account->characters.find(server);
    return found == account->characters.end() ? nullptr : &found->second;
  }

  // Answers a login. Returns false while the account can't be taken.
  bool receive(const login::Login& request) {
    const LoginCode code = check(request);
    if (code == welcome) {
      if (!takeAccount(request.account())) return false;
      account = &practiceAccounts()[request.account()];
      server = request.server();
      saveAccounts();
      waiting = every(1, [this] {
        if (!isAccountWanted()) return;
        connection.reply(login::LoggedInElsewhere());
        leave();
      });
    }
    login::LoginResult result;
    result.set_errorcode(code);
    result.set_serveropentime(static_cast<std::int64_t>(systemTime()) - age);
    if (character()) result.mutable_character()->set_szname(utf2asc(character()->name));
    connection.reply(result);
    if (account) connection.tellTime();
    else leave();
    return true;
  }

  // Any token will do: whoever has the saved accounts may play them, also after the device has lost its own settings.
  static LoginCode check(const login::Login& request) {
    if (request.account().empty() || request.token().empty()) return wrongToken;
    renewAccounts();
    return isAccountTooNew(request.account()) ? oldClient : welcome;
  }

  // The level of a new veteran, or the highest one in the table if that is lower.
  static int firstLevel(int job) {
    int level = PracticeCharacter().level;
    while (level > 1 && !exp_table_index(level, job)) --level;
    return level;
  }

  CreationCode create(const login::CreateRole& request) {
    const std::string name = asc2utf(request.name());
    if (!account || character()) return oneIsEnough;
    if (!isNameAllowed(name)) return notAllowed;
    if (isTaken(name, server) || findPerson(name)) return taken;
    const bool isVisitor = account == &practiceAccounts()["visitor"];
    account->characters.emplace(server, PracticeCharacter{.id = static_cast<std::int64_t>(systemTime() * 1000),
                                                          .name = name,
                                                          .sex = request.sex(),
                                                          .job = request.job(),
                                                          .level = firstLevel(request.job()),
                                                          .newcomer = !isVisitor,
                                                          .veteran = isVisitor});
    saveAccounts();
    return made;
  }

  static inline std::shared_ptr<Visit> current;
  Answers connection;
  const bool forMatches;
  Timer waiting;                       // first for the account to be free, then for another client that wants it
  PracticeAccount* account = nullptr;  // set after a successful login
  int server = 0;
  std::optional<Player> player;  // set while the player is in the world
};

[[maybe_unused]] const bool serving = [] {
  for (const bool forMatches : {false, true})
    serveLocally(forMatches ? matchHost : practiceHost,
                 [forMatches](std::unique_ptr<Stream> client) { visitPracticeServer(std::move(client), forMatches); });
  return true;
}();

}  // namespace

bool isNameAllowed(const std::string& name) {
  constexpr std::string_view forbidden[] = {" ", "　", "\uFFFD", "<", ">", "/", "GM", "客服", "管理员", "官方"};
  return !name.empty() && displayWidth(name) <= longestName &&
         std::none_of(std::begin(forbidden), std::end(forbidden),
                      [&](std::string_view word) { return name.find(word) != name.npos; });
}

void visitPracticeServer(std::unique_ptr<Stream> client, bool forMatches) { Visit::begin(std::move(client), forMatches); }
bool isMatchServer() { return Visit::isForMatches(); }
PracticeCharacter* presentCharacter() { return Visit::visitor(); }

Feature::Feature(std::function<void(Player&)> join) { features().push_back(std::move(join)); }

Player::Player(Answers& connection, PracticeCharacter& character) : character(character), connection(connection) {
  equipNewCharacter(character);
  for (const auto& join : features()) join(*this);
  allHaveJoined();
  tellBelongings(*this);
  bringIntoWorld(*this);
}
