/*
 * Starts the practice servers, once the accounts are loaded, where settings want them.
 */
#include "practice/practice.h"

#include "base/settings.h"
#include "practice/accounts.h"

void startPractice() {
  if (!UtiltityTool.practiceWorld()) return;
  loadAccounts();
  startWebServices();
  startGameServer();
}
