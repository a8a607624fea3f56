/*
 * Derives how people of the practice world stand to the hero, from their own data and the player's
 * present state; nothing is stored here. The guild's name and the appearance on the map both build
 * on guildIdOf, so a change of membership shows in each of them.
 */
#include "practice/relations.h"

#include <algorithm>
#include <cstdlib>

#include "base/random.h"
#include "base/text.h"
#include "practice/fellows.h"
#include "practice/guild.h"
#include "practice/people.h"
#include "practice/player.h"
#include "practice/strikes.h"
#include "state/items.h"

int guildIdOf(const Player& player, const Person& person) {
  // Membership in the hero's guild decides first. Somebody whose clan is the hero's guild but who
  // is no guildmate now has been expelled, and so has no guild: 0.
  const int own = guildOf(player).id, before = guildIdOf(person.clan);
  return isGuildmate(player, person.name) ? own : before == own ? 0 : before;
}
std::string guildNameOf(const Player& player, const Person& person) {
  const int guild = guildIdOf(player, person);
  return guild == 0 ? "" : guild == guildOf(player).id ? guildOf(player).name : person.clan;
}

std::vector<const Person*> strangers(const Player& player, std::size_t count, const std::vector<const Person*>& except) {
  std::vector<const Person*> found;
  for (const Person* person : everybody())
    if (!isAway(*person) && !isTeammate(player, person->name) && !isGuildmate(player, person->name) &&
        !isFriend(player, *person) && !std::ranges::count(except, person))
      found.push_back(person);
  std::ranges::stable_sort(found, {}, [&](const Person* person) { return std::abs(person->level - player.character.level); });
  // Sorted by distance in level, then thinned out at random: for a count of 5, the nearest 15 stay
  // and ten of them are dropped. If fewer people qualify than asked for, the list is shorter.
  if (found.size() > 3 * count) found.resize(3 * count);  // to choose from
  while (found.size() > count) found.erase(found.begin() + randomNumber(0, static_cast<int>(found.size()) - 1));
  return found;
}

logic::RoleAppears inView(const Player& player, const Person& person, int role, MapCell at) {
  const int life = usualLife(person.level);
  logic::RoleAppears told;
  told.set_id(role);
  told.set_ptype(Role::player);
  told.set_fullname(utf2asc(person.name));
  told.set_clanid(guildIdOf(player, person));
  told.set_szclanname(utf2asc(guildNameOf(player, person)));
  told.set_dwgroupid(isTeammate(player, person.name) ? player.hero.dwgroupid() : 0);
  told.set_job(person.job);
  told.set_sex(person.sex);
  told.set_dwlevel(person.level);
  told.set_nnowhp(life);
  told.set_dwmaxhp(life);
  *told.mutable_logicpos() = ::told(at);
  if (constexpr int master = 80; person.level > master) (*told.mutable_follower())[EQUIP_POS_GOD] = 904905;
  return told;
}

Bystander bystander(Player& player, std::string_view name) {
  const Person* const person = findPerson(name);
  if (!person) return {};
  // A fellow comes first, with the life that he has left. Without a finder of passers, the role
  // stays 0.
  if (const Fellow* fellow = fellowsOf(player).find(*person))
    return {fellow->role, fellow->at, fellow->life, usualLife(fellow->level)};
  return player.findPasser ? player.findPasser(*person) : Bystander();
}
