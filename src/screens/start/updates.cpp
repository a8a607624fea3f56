// Looks for newer files before the sign-in, and asks the player before it downloads them.
#include "state/client_update.h"

#include <algorithm>
#include <cstdio>

#include "base/screen.h"
#include "base/settings.h"
#include "engine/http.h"
#include "engine/log.h"
#include "engine/window.h"
#include "screens/dialogs.h"
#include "screens/start.h"
#include "screens/start/backdrop.h"

namespace {

// The form must take exactly one double, like "%.2fMB". Results longer than 63 characters are cut
// off.
std::string sized(const char* form, double size) {
  char text[64];
  std::snprintf(text, sizeof text, form, size);
  return text;
}

class HotUpdateShow : public Page {
 public:
  HotUpdateShow() : Page("检测更新3") {
    write("status", markup(20, COLOR_RICH::White, "检查更新中......"), Align::centre);
    write("versions", markup(20, COLOR_RICH::White,
                             "BaseVer:" + std::to_string(UtiltityTool.baseVersion) + " CurVer:" + UtiltityTool.currentVersion));
    if (UtiltityTool.lowerLogo) widget("place")->setPosition(198, 339);
  }
};
Slot<HotUpdateShow> check;

class HotUpdateProgress : public Page {
 public:
  HotUpdateProgress() : Page("检测更新2") {
    // The whole width, of which tell() later shows a part.
    fullWidth = widget<Image>("progress fill")->size().width;
    widget<Image>("progress fill")->showLeft(0);
    writeDots();
    every(0.5, [this] {
      // Runs from 0 to 6 dots and starts over, which takes 3.5 seconds.
      dots = (dots + 1) % 7;
      writeDots();
    });
  }

  // Takes the finished share, not a percentage: 0.5 fills half the bar and adds "50.00%" to the
  // words.
  void tell(float done, const std::string& words) {
    write("progress text", words + sized("%.2f%%", done * 100));
    widget<Image>("progress fill")->showLeft(fullWidth * std::clamp(done, 0.f, 1.f));
  }

 private:
  void writeDots() const { write("dots", "版本更新中" + std::string(dots, '.')); }

  inline static int dots = 0;  // static, so that the dots go on when the page opens again
  float fullWidth = 0;
};
Slot<HotUpdateProgress> progress;

class HotUpdate_Confirm : public Page {
 public:
  HotUpdate_Confirm(std::function<void()> fetch, double kilobytes) : Page("检测更新1") {
    // The example size of 5325 KB reads 5.20MB. Exactly 1024 KB still reads 1024.00KB, since only
    // larger sizes change the unit.
    const std::string size = kilobytes > 1024 ? sized("%.2fMB", kilobytes / 1024) : sized("%.2fKB", kilobytes);
    write("question",
          "检测到新版本更新，更新包大小为" + size + "\n点击确认进行下载，点击取消退出游戏\n建议使用WIFI网络下载新版本\n");
    onTap("quit", Sound::close, endClient);
    onTap("fetch", Sound::close, [this, fetch = std::move(fetch)] {
      // Tested before close(), so the question stays open if there is nothing to call.
      if (!fetch) return reportProblem("更新函数为nil");
      close();
      PushUI(UI_HotUpdateProgress());
      fetch();
    });
  }
};
Slot<HotUpdate_Confirm> question{[] { return UI_HotUpdate_Confirm([] {}, 5325); }};

// Cancelling and closing the dialog both go on without the update, so the caller gets an answer
// whichever way the player leaves it.
void tryAgainOr(const std::function<void()>& goOn, const std::string& problem, std::function<void()> again) {
  PushUI(UI_CommonTipBox(
      problem, {.onOk = std::move(again), .onCancel = goOn, .align = Align::centre, .okText = "重试", .onClose = goOn}));
}

// Declared ahead because look() and fetch() call each other: a found update is fetched, and a
// failed download can lead to another look.
void look(UpdatesFor whom, const std::function<void(bool updated)>& then, bool isAgreed);

// The callbacks copy their arguments, since they may run after this function has returned.
void fetch(const ClientUpdate& update, UpdatesFor whom, const std::function<void(bool)>& then) {
  PushUI(UI_HotUpdateProgress());
  fetchUpdate(
      update, [](float done) { UpdateUI_HotUpdateProgress(done, "下载中"); },
      [=](bool updated) {
        progress.close();
        if (updated) return then(true);
        // Looks for the update again, since the operator may have replaced a broken one.
        tryAgainOr([=] { then(false); }, "更新失败，请检查网络和存储空间！", [=] { look(whom, then, true); });
      });
}

// Calls then with true only after a successful download, and with false if there is no update or
// the player goes on without one. If he quits at the question, the client ends instead. isAgreed
// is true when he has already accepted the download, so that a retry doesn't ask him twice.
void look(UpdatesFor whom, const std::function<void(bool updated)>& then, bool isAgreed) {
  PushUI(UI_HotUpdateShow());
  const auto found = [=](const std::optional<ClientUpdate>& update) {
    check.close();
    if (!update) return then(false);
    if (isAgreed) return fetch(*update, whom, then);
    const NodeRef asking = UI_HotUpdate_Confirm([=] { fetch(*update, whom, then); }, update->kilobytes());
    PushUI(asking);
    // Without this button, the player would have no way to accept the update.
    if (asking->find("fetch")) return;
    question.close();  // an earlier update has broken the question's layout, so this update is downloaded without asking
    fetch(*update, whom, then);
  };
  // A failed check offers another try with the same isAgreed, so an earlier consent isn't lost.
  findUpdate(whom, found, [=] {
    check.close();
    tryAgainOr([=] { then(false); }, "检查更新失败，请检查" + std::string(whatToCheck()) + "！",
               [=] { look(whom, then, isAgreed); });
  });
}

// The page behind the updates. It looks like the sign-in that follows, without its fields.
class UpdateGround : public Page {
 public:
  UpdateGround() : Page("账号登录") {
    preparePainting(*this);
    writeTitle(*this);
    hide({"typed fields", "start"});
    showIf(!UtiltityTool.iosDebug, "logo");
  }
};
Slot<UpdateGround> ground;

// The sign-in opens before the ground closes, so that the screen isn't empty in between. Without a
// download host, the ground has never been opened.
void signIn() {
  PushUI(UI_LoginPCTest());
  ground.close();
}

}  // namespace

// Without a download host, there is nothing to look for and the sign-in opens at once. Otherwise
// it follows with or without an update, which is why the result is ignored.
void openFirstScreen() {
  if (UtiltityTool.downloadHost.empty()) return signIn();
  PushUI(ground.open());
  offerUpdate(UpdatesFor::players, [](bool) { signIn(); });
}

NodeRef UI_HotUpdateShow() { return check.open(); }
NodeRef UI_HotUpdate_Confirm(std::function<void()> fetch, double kilobytes) { return question.open(std::move(fetch), kilobytes); }
NodeRef UI_HotUpdateProgress() { return progress.open(); }
void UpdateUI_HotUpdateProgress(float done, const std::string& words) {
  // Progress that arrives while the page is closed is dropped.
  if (progress) progress->tell(done, words);
}

// Starts without consent, so the player is asked before the first download.
void offerUpdate(UpdatesFor whom, std::function<void(bool updated)> then) { look(whom, then, false); }
