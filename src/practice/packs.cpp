// The download host of the practice world: small packs that hold a text each, and the reward for looking at them.
#include "state/packs.h"

#include <zlib.h>

#include "engine/http.h"
#include "practice/belongings.h"
#include "practice/player.h"
#include "screens/kit/reward_row.h"

namespace {

std::string number(std::uint32_t value, int bytes) {
  std::string low;
  for (; bytes-- > 0; value >>= 8) low += static_cast<char>(value & 0xFF);
  return low;
}

// A zip with one file that isn't compressed.
std::string zipOf(const std::string& path, const std::string& content) {
  const auto size = static_cast<std::uint32_t>(content.size());
  const auto sum = crc32(0, reinterpret_cast<const Bytef*>(content.data()), size);
  const std::string about = number(10, 2) + number(0, 2) + number(0, 2) + number(0, 4) +
                            number(static_cast<std::uint32_t>(sum), 4) + number(size, 4) + number(size, 4) +
                            number(static_cast<std::uint32_t>(path.size()), 2) + number(0, 2);
  const std::string file = "PK\3\4" + about + path + content;
  const std::string entry = "PK\1\2" + number(10, 2) + about + number(0, 2) + number(0, 2) + number(0, 2) +
                            number(0, 4) + number(0, 4) + path;
  return file + entry + "PK\5\6" + number(0, 4) + number(1, 2) + number(1, 2) +
         number(static_cast<std::uint32_t>(entry.size()), 4) + number(static_cast<std::uint32_t>(file.size()), 4) +
         number(0, 2);
}

const bool hosts = [] {
  answerLocally("vexh_phone/res/P1.zip",
                [](const HttpRequest&) { return zipOf("packs/P1.zip.txt", "练习世界的资源包"); });
  answerLocally("vexh_Phone/", [](const HttpRequest& request) -> std::string {
    if (request.url.ends_with("packs.txt"))
      return "map,1005,2560,1;map,1006,4352,1;map,1007,3072,1;ani,wing,10240,1,5;ani,crown,6144,1,4;eff,skills,8192,1";
    if (request.url.ends_with("version_cheat.ini")) return "701\n701-ui.zip,2048\n701-maps.zip,6144";
    const std::string name = request.url.substr(request.url.rfind('/') + 1);
    return zipOf("packs/" + name + ".txt", "练习世界的资源包");
  });
  return true;
}();

const Feature reward{[](Player& player) {
  const auto tell = [&player] {
    logic::DownloadReward told;
    told.set_taken(player.character.tookDownloadReward);
    player.reply(told);
  };
  tell();
  player.on<logic::ClaimDownloadReward>([&player, tell](const logic::ClaimDownloadReward&) {
    if (std::exchange(player.character.tookDownloadReward, true)) return;
    std::vector<Stack> things;
    for (const Reward& each : readRewards(mydb_xiazai_tbl[1]["奖励"]))
      things.push_back({each.itemId, static_cast<int>(each.count.value_or(1))});
    ::reward(player, things);
    tell();
  });
}};

}  // namespace
