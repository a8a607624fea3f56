#pragma once

void openPkMode();  // or says why the mode can't be changed here
