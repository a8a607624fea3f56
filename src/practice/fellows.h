// Other players who fight beside the hero: teammates in an instance, those of the same camp in the night siege, and those who hunt
// the same boss. Monsters strike them as they strike the hero.
#pragma once
#include <vector>

#include "practice/people.h"
#include "practice/player.h"
#include "practice/strikes.h"

struct Fellow {
  const Person* who = nullptr;
  int role = 0, level = 1;
  MapCell at;
  int life = usualLife(level);
  double strikesAt = 0;

  Fighter fighter() const { return usualFighter(role, level, who->job); }
};

class Fellows {
 public:
  explicit Fellows(Player&);
  // Places them beside the hero, until the hero leaves the map. `apart`: how many steps from him.
  void join(const std::vector<const Person*>&, int apart = 1);
  void part();  // all leave before that

  struct Foe {
    int role;
    MapCell at;
  };
  void fight(const std::vector<Foe>&);
  Fellow* facing(int foe);  // the fellow whom this foe strikes now; nullptr: it strikes the hero
  void hurt(Fellow&, const Blow&);
  void heal(double percent);  // teammates who still stand
  const Fellow* find(int role) const;
  const Fellow* find(const Person&) const;
  bool empty() const { return all.empty(); }
  int size() const { return static_cast<int>(all.size()); }

 private:
  Player& player;
  std::vector<Fellow> all;
};
Fellows& fellowsOf(Player&);
