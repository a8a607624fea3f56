/*
 * Starts the client: adds the resource folders, reads the settings, then brings in packs, updates
 * and choices before the first screen opens.
 */
#include "screens/start.h"
#include "base/settings.h"
#include "engine/files.h"
#include "engine/log.h"
#include "screens/settings.h"
#include "state/client_update.h"
#include "state/packs.h"

void startClient(const std::vector<std::string>& resources) {
  for (const std::string& folder : resources) addSearchPath(folder);
  readSettings();
  debugLog("version ", UtiltityTool.baseVersion);
  usePacks();
  useUpdates();
  applyChoices();
  openFirstScreen();
}
