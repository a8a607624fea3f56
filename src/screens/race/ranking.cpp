// The result of the spring race, with the rewards for each place.
#include "base/screen.h"
#include "screens/kit/reward_row.h"
#include "state/spring_race.h"
#include "state/timed_events.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

// Takes the first band that contains the place, both ends included: a band from 4 to 10 covers 4
// as well as 10. A place outside the bands has no rewards.
std::vector<Reward> rewardOf(int place) {
  for (const TableRow band : mydb_jingsu_jiangli_tbl)
    if (band["开始名次"] <= place && band["结束名次"] >= place) return readRewards(band["奖励"]);
  return {};
}

class RacerRow : public Row<Racer> {
 public:
  RacerRow() : Row("竞速排行榜1") {}
  void draw(const Racer& racer) override {
    constexpr const char* medals[] = {"jin", "yin", "tong"};
    const int place = index() + 1;
    // Medal and number exclude each other: place 3 gets the picture "tong", place 4 the text "4".
    const bool hasMedal = place <= static_cast<int>(std::size(medals));
    showIf(hasMedal, "medal");
    if (hasMedal) picture("medal", "res/UIEditor/Ostrel/ranking/" + std::string(medals[place - 1]) + ".png");
    write("place", hasMedal ? "" : std::to_string(place), Align::centre);
    write("racer", plainText(racer.playername), Align::centre);
    write("time", formatTime(racer.usetime), Align::centre);
    g_InitItemCell(*this, {.slots = {"reward"}, .scale = 0.6f}, rewardOf(place));
  }
};

class Racing_Rank : public Page {
 public:
  explicit Racing_Rank(const std::vector<Racer>& racers) : Page("竞速排行榜") {
    onTap("leave", Sound::close, [this] {
      // The page may still be open when the hero is no longer on the race map. Then there is
      // nothing to leave, and the button just closes the page.
      if (Map_GetNowMapData().nSpecialMark == MapMark::springRace) send_msg_21_7(OA_SPRINGRACE);
      close();
    });
    list("racers").show<RacerRow>(racers, {.gap = 6});
    const std::string hero = PlayerPool.getHero()->fullname;
    hide({"own reward"});
    // The racers come in the order of their places, so place 1 is racers[0]. The hero is
    // recognised by his full name; if he isn't listed, his own reward stays hidden.
    for (int place = 1; place <= std::ssize(racers); ++place) {
      const Racer& racer = racers[place - 1];
      if (racer.playername != hero) continue;
      write("own place", std::to_string(place));
      write("own time", formatTime(racer.usetime));
      g_InitItemCell(*this, {.slots = {"own reward"}, .scale = 0.6f}, rewardOf(place));
    }
  }
};

Slot<Racing_Rank> page{
    [] { return page.open(std::vector<Racer>{{"沐晚晴", 132}, {"云中鹤", 141}, {"醉卧长安", 156}, {"青丘月", 186}}); }};
const Listening ended = raceEnded.listen([](const std::vector<Racer>& racers) { PushUI(page.open(racers)); });

}  // namespace
