// The optional resource packs: how much is still missing, and a reward for the download.
#include "state/packs.h"

#include "base/bridge.h"
#include "base/screen.h"
#include "base/settings.h"
#include "screens/dialogs.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/slots.h"
#include "screens/start.h"

namespace {

constexpr int oldestEngine = 110;

// Ties a kind of pack to the tags of its own widgets, so that one loop can serve every kind.
struct Line {
  PackKind kind;
  Tag button, status, size, bar;
  const char* name;
};
constexpr Line lines[] = {{mapPacks, "maps", "maps status", "maps size", "maps done", "精细地图光照贴图"},
                          {appearancePacks, "looks", "looks status", "looks size", "looks done", "外观高阶饰品"},
                          {effectPacks, "effects", "effects status", "effects size", "effects done", "拓展特效"}};

std::string megabytes(int kilobytes) { return std::to_string(kilobytes / 1024) + "MB"; }

class Download : public Page {
 public:
  Download() : Page("分包下载") {
    onTap("close", [this] { close(); });
    // The handlers keep a reference to their line. It outlives the page because the table has
    // static storage.
    for (const Line& line : lines)
      onTap(line.button, [this, &line] {
        downloadPacks(line.kind);
        update();
      });
    onTap("all", [this] { askForAll(); });
    onTap("claim", [] {
      PushMsg("每个角色可领取一次");
      claimDownloadReward();
    });
    g_InitItemCell(*this, {.slots = inRow("reward", 3)}, readRewards(mydb_xiazai_tbl[1]["奖励"]));
    write("claim text", markup(24, COLOR_RICH::White, "领取奖励"));
    // Has to be known before the first update(), which multiplies it by the finished share. The
    // first bar's width serves for all of them.
    fullWidth = widget(lines[0].bar)->size().width;
    listen(packsChanged, [this] { update(); });
    update();
  }

  void update() override {
    grey("claim", *DOWNLOAD_REWARD_STATUS);
    bool anything = false;
    for (const Line& line : lines) {
      const int left = kilobytesNeeded(line.kind), atStart = kilobytesAtStart(line.kind);
      const PackState state = packState(line.kind);
      const bool works = state != PackState::idle;
      // Stays true once set. When nothing is left, it tells a download finished on this page from
      // a pack that had no update.
      hasWorked[line.kind] |= works;
      // The button for all packs stays usable while some kind lacks data and is neither loading
      // nor waiting.
      anything = anything || (left > 0 && !works);
      grey(line.button, left == 0 || works);
      const auto say = [&](Tag label, std::string_view words) { write(label, markup(20, "246-208-162-255", words)); };
      // The state comes before the missing amount, so a pack in the queue reads as waiting and not
      // as ready to download.
      say(line.status, state == PackState::loading   ? "下载中..."
                       : state == PackState::waiting ? "队列中..."
                       : left > 0                    ? "更新/下载"
                       : hasWorked[line.kind]        ? "更新完成"
                                                     : "暂无更新");
      say(line.size, left == 0 ? "已是最新资源"
                     : works   ? "还剩不到" + megabytes(left)
                               : line.name + ("（" + megabytes(left) + "）"));
      // With 4096 KB at the start and 1024 KB left, the bar shows 0.75 of its width. Nothing left
      // means a full bar, even if nothing was missing at the start; the second test keeps a start
      // of 0 out of the division.
      const float done = left == 0 ? 1 : atStart == 0 ? 0 : 1 - static_cast<float>(left) / static_cast<float>(atStart);
      widget<Image>(line.bar)->showLeft(fullWidth * done);
    }
    grey("all", !anything);
  }

 private:
  void askForAll() {
    // Any state other than 0 starts the downloads without a question. At 0, the player first has
    // to accept the use of mobile data.
    if (bridge().GetWifiState() != 0) return downloadAllPacks();
    PushUI(UI_CommonTipBox("您当前无WIFI，直接下载会消耗流量，是否继续下载", {.onOk = downloadAllPacks, .align = Align::centre}));
  }

  float fullWidth = 0;
  bool hasWorked[packKinds] = {};  // which kinds have been downloaded while the page was open
};

Slot<Download> page;

// Listens outside the page, so the player hears of a failure even after closing it.
const Listening failed = packsFailed.listen([] { PushMsg("资源下载失败，请检查网络和存储空间！"); });

}  // namespace

// Returns an empty reference if the engine is too old or RES_Init() fails. The player then gets a
// dialog with the reason in place of the page.
NodeRef UI_Download() {
  if (transVersion() < oldestEngine) {
    PushUI(UI_CommonTipBox("客户端引擎版本太旧,不支持此功能！请至官网更新最新app"));
    return {};
  }
  if (!RES_Init()) {
    PushUI(UI_CommonTipBox("正在拉取数据中，请稍候"));
    return {};
  }
  return page.open();
}
