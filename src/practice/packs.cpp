// The download host of the practice world: small packs that hold a text each, and the reward for downloading them.
#include "state/packs.h"

#include "practice/belongings.h"
#include "practice/player.h"
#include "practice/reward_lists.h"
#include "practice/web.h"
#include "practice/zip.h"

namespace {

// Answers download requests with fixed lists and with archives made from a text, and grants a
// player one reward for downloading, remembered in the character. The client is told whether it
// was taken at the start and after a successful claim.
const Service wholeArchive{"vexh_phone/res/P1.zip",
                           [](const HttpRequest&) { return zipOf("packs/P1.zip.txt", "练习世界的资源包"); }};
const Service host{
    "vexh_Phone/", [](const HttpRequest& request) -> std::string {
      if (request.url.ends_with("packs.txt"))
        return "map,1005,2560,1;map,1006,4352,1;map,1007,3072,1;ani,wing,10240,1,5;ani,crown,6144,1,4;eff,skills,8192,1";
      if (request.url.ends_with("version_cheat.ini")) return "701\n701-ui.zip,2048\n701-maps.zip,6144";
      // The text is chosen by what follows the last slash; without a slash, npos + 1 is 0 and the
      // whole address is used.
      const std::string name = request.url.substr(request.url.rfind('/') + 1);
      return zipOf("packs/" + name + ".txt", "练习世界的资源包");
    }};

const Feature reward{[](Player& player) {
  const auto tell = [&player] {
    logic::DownloadReward told;
    told.set_taken(player.character.tookDownloadReward);
    player.reply(told);
  };
  tell();
  // The flag is set as it is tested, so a second claim finds it set.
  player.on<logic::ClaimDownloadReward>([&player, tell](const logic::ClaimDownloadReward&) {
    if (std::exchange(player.character.tookDownloadReward, true)) return Refusal::alreadyHad;
    ::reward(player, stacksOf(mydb_xiazai_tbl[1]["奖励"]));
    tell();
    return Refusal::none;
  });
}};

}  // namespace
