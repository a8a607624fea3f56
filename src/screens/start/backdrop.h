// Shared by the start screens.
#pragma once
#include "base/page.h"
#include "state/session.h"

// A page that closes when the game server has let the player in.
class SignInPage : public Page {
 protected:
  explicit SignInPage(std::string_view layout) : Page(layout) {
    for (Event<>* entered : {&characterWanted, &worldOpen}) listen(*entered, [this] { close(); });
  }
};

// Shows the painting behind the start screens, with flames in its two braziers.
void preparePainting(const Widgets& screen);

// Writes the version that was installed, and the one that updates have made of it.
void writeVersions(const Widgets& screen);

// Writes the game's name, its versions, and the notices that the law requires.
void writeTitle(const Widgets& screen);
