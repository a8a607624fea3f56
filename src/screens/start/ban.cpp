/*
 * Shows a ban that the server reports, with its length in words, and logs the player out when the
 * notice is tapped.
 */
#include "base/screen.h"
#include "screens/kit/choice.h"
#include "screens/start.h"
#include "state/session.h"

namespace {

constexpr int forGood = 1;

// 93784 seconds make 1564 minutes, so 1 day, 2 hours and 4 minutes. Hours are written after days
// even when they are 0; minutes are always written, so 0 seconds give "封号0分".
std::string lengthOf(int type, int seconds) {
  if (type == forGood) return "永久封号";
  const int inAll = seconds / 60 + (seconds % 60 > 0);  // rounded up to whole minutes
  const int days = inAll / 1440, hours = inAll % 1440 / 60, minutes = inAll % 60;
  std::string text = "封号";
  if (days > 0) text += std::to_string(days) + "天";
  if (days > 0 || hours > 0) text += std::to_string(hours) + "时";
  return text + std::to_string(minutes) + "分";
}

// The notice about a ban, in the layout of the usual question but with one button.
class BanAccount : public Page {
 public:
  BanAccount(int type, int seconds) : Page("通用提示框") {
    write("question", markup(20, COLOR_RICH::White, "亲爱的勇士,很遗憾由于你的违规行为,\n导致您被" + lengthOf(type, seconds)));
    write("yes text", markup(22, COLOR_RICH::White, "确定"));
    hide({"no"});
    fitText(*this, "question");
    // The way out is the same wherever the player taps: there is no closing the notice and playing
    // on.
    for (const Tag anywhere : std::initializer_list<Tag>{"yes", "close", "mask"})
      onTap(anywhere, Sound::close, [] { g_LogOutGame(); });
  }
};

Slot<BanAccount> notice{[] { return notice.open(0, 93'784); }};
const Listening banned = accountBanned.listen([](int type, int seconds) { PushUI(notice.open(type, seconds), 1001); });

}  // namespace
