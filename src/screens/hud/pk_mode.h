#pragma once

void openPkMode();  // opens the choice of the PK mode, or says why it can't be changed here
