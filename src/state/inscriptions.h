// Inscriptions in the pages that the hero unlocks.
#pragma once

bool g_bInstriptionLock(int page);  // every slot of it is unlocked
