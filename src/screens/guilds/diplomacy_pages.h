// The pages of the guild's diplomacy. Each asks the server for what it shows when it is built.
#pragma once
#include "screens/kit/tab_parts.h"
#include "screens/kit/waiting.h"

// Six guilds at a time. All of them, to choose one's enemies; or just those, to go to war with them.
class GuildList : public TabPart {
 public:
  explicit GuildList(bool foes);
  void update() override;

 private:
  static void askAround(int page);
  const bool foes;
  Waiting waiting{*this, "guilds"};
};

class WarReport : public TabPart {
 public:
  WarReport();
  void update() override;

 private:
  bool atWar;  // when it asked
  Waiting waiting{*this};
};
