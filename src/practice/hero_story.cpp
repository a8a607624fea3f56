// The first battle of a new hero.
#include "practice/arena.h"
#include "proto/dungeons.pb.h"
#include "proto/quests.pb.h"

namespace {

constexpr int instance = 6003, captain = 31113, lordOfTheCity = 31120, demon = 31112;

void tell(Player& player, bool inside) {
  quest::HeroStory story;
  story.set_inside(inside);
  player.reply(story);
}

}  // namespace

void beginFirstBattle(Player& player) {
  arenaOf(player).begin({.instance = instance,
                         .waves = 4,
                         .strength = 0.6,
                         // The captain lasts long enough for the player to try the skills of which the tip tells.
                         .bosses = {{2, captain}, {3, lordOfTheCity}, {4, demon}},
                         .waveComes =
                             [&player](int wave, int all) {
                               dungeons::stPInsPlayerWaveNotice notice;
                               notice.set_waveid(wave);
                               notice.set_maxwave(all);
                               player.reply(notice);
                             },
                         .ends =
                             [&player](bool won) {
                               if (!won) arenaOf(player).leave();
                             },
                         .left =
                             [&player] {
                               player.character.newcomer = false;
                               tell(player, false);
                             }});
  tell(player, true);
  // Heals the hero all the time, so that nobody can lose this battle.
  player.every(0.25, [&player] {
    if (player.instance == instance) player.restore(player.hero.dwmaxhp() / 4, player.hero.dwmaxmp());
  });
}
