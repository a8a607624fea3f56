// The pages of the guild's diplomacy. A hero without a guild sees the first one. Each page asks the server for its data when it
// is built.
#pragma once
#include "screens/kit/tab_parts.h"
#include "screens/kit/waiting.h"

// A list with six guilds per page: all guilds, to mark enemies or to join one, or only the enemies, to declare war.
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
  bool atWar;  // whether there was a war at the time of the last request
  Waiting waiting{*this};
};
