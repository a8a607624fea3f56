// What the sign-in and the login screen have in common: the painting with its torches, the game's name, the
// notices that the law asks for.
#pragma once
#include "base/page.h"

class StartPage : public Page {
 protected:
  struct Parts {
    int painting, logo, leftLight, rightLight, versions, notice;
  };
  StartPage(std::string_view layout, const Parts&);
};

// Flames in the two braziers of the painting.
void lightTorches(NodeRef painting);
