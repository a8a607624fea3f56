// The pages of the guild's diplomacy, of which who has no guild sees the first one. Each asks the server for what it shows when it is built.
#pragma once
#include "screens/kit/tab_parts.h"
#include "screens/kit/waiting.h"

// Six guilds at a time: all of them, to choose one's enemies or to join one; or just the enemies, to go to war with them.
enum class GuildsFor { enmity, war, joining };
class GuildList : public TabPart {
 public:
  explicit GuildList(GuildsFor);
  void update() override;

 private:
  static void askAround(int page);
  const GuildsFor purpose;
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
