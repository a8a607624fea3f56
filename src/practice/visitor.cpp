// Lets visitors see the game without an account: signs them in to the practice world, with a ready-made hero.
#include "base/client.h"
#include "base/text.h"
#include "practice/accounts.h"
#include "state/session.h"

namespace {

constexpr int male = 1, warrior = 0, firstServer = 1;
bool visiting = false;

const Listening visit = visitorComes.listen([] {
  visiting = true;
  signIn(typedAccount("visitor"));
  LOGIN_DATA.address = practiceHost;
  LOGIN_DATA.port = 7000;
  LOGIN_DATA.server = firstServer;
  DoLoginGame("visitor", firstServer);
});

const Listening newcomer = characterWanted.listen([] {
  if (visiting) SendMsg_1_9(utf2asc("云中鹤"), male, firstServer, warrior);
});

}  // namespace
