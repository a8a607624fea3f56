/*
 * Takes a red packet through three pages: the offer from another player, the hero's share, and the
 * list of claims. openRedPacket() shows the oldest waiting packet and a tap on it sends a request.
 * The answer arrives through `redPacketOpened`, which replaces the offer with the share. The
 * details button asks for the claims, and `redPacketLogTold` opens their page. An offer that
 * closes undecided goes back to the waiting ones.
 */
#include "screens/red_packets.h"

#include <algorithm>

#include "base/request_end.h"
#include "base/screen.h"
#include "screens/hud.h"
#include "screens/kit/head.h"
#include "screens/kit/word_art.h"
#include "state/red_packets.h"

namespace {

void showPlayer(const Widgets& widgets, const PacketPlayer& player) { showHead(widgets.widget("head"), player.job, player.sex); }

// A red packet that another player gives. A tap anywhere opens it, and the close button discards it.
class RedPacket : public Page {
 public:
  explicit RedPacket(const RedPacketNotice& notice) : Page("红包"), notice(notice) {
    showPlayer(*this, notice.sender);
    write("sender", markup(22, COLOR_RICH::White, plainText(notice.sender.userName)));
    onTap("close", Sound::close, [this] { decided(); });
    onTap("mask", [this] {
      // Only a refusal settles the packet here. After a success the page stays until
      // `redPacketOpened` brings the share and closes it.
      Send_Msg_28_21(this->notice.onlyid).whenEnded(whileOpen([this](RequestEnd end) {
        if (end.refused) decided();
      }));
    });
  }
  // The flag must be set before close(), because closed() reads it. Otherwise a packet that was
  // opened or discarded would be put back and offered again.
  void decided() {
    isDecided = true;
    close();
  }

  const RedPacketNotice notice;

 private:
  void closed() override {
    if (!isDecided) putBack(notice);  // closed by a lost connection or by something in the world: the packet waits again
  }
  bool isDecided = false;
};
const PacketPlayer sampleSender{"沐晚晴", 1, 0};
Slot<RedPacket> packet{[] { return packet.open(RedPacketNotice{.sender = sampleSender, .time = -1e9}); }};

class GetRedPacket : public Page {
 public:
  explicit GetRedPacket(const RedPacketOpenResult& result) : Page("红包1") {
    showPlayer(*this, result.masterInfo);
    write("sender", markup(20, COLOR_RICH::White, "来自" + plainText(result.masterInfo.userName)));
    const std::string value = std::to_string(result.value);
    write("amount", markup(48, COLOR_RICH::BGold, 2, value));
    widget<Label>("amount")->setSize(widget<Label>("amount")->textSize());
    // Only a win shows the row with the amount. In the other two cases a message takes its place.
    showIf(result.errorid == RedPacketOpenResult::won, "amount row");
    if (result.errorid == RedPacketOpenResult::allGone) write("message", "手慢了，红包派完了");
    if (result.errorid == RedPacketOpenResult::hadBefore) {
      writeDrawn(*this, "state", "", {"hongbao/lingguo"});
      write("message", "你领到了" + value + "元宝");
    }
    onTap("close", Sound::close, [this] { close(); });
    // Copies the id, since `result` belongs to the caller and may be gone when the button is
    // tapped.
    onTap("details", [id = result.onlyid] { send_msg_28_23(id); });
  }
};
Slot<GetRedPacket> portion{[] { return portion.open(RedPacketOpenResult{.masterInfo = sampleSender, .value = 128}); }};

struct Claim : RedPacketOpenLog::Claim {
  bool luckiest = false;
};
class RedPacketDetailItem : public Row<Claim> {
 public:
  RedPacketDetailItem() : Row("红包4") {}
  void draw(const Claim& claim) override {
    showPlayer(*this, claim.ownerInfo);
    write("sender", markup(20, COLOR_RICH::White, plainText(claim.ownerInfo.userName)));
    write("amount", std::to_string(claim.value));
    showIf(claim.luckiest, "luckiest");
  }
};

class RedPacketDetail : public Page {
 public:
  explicit RedPacketDetail(const RedPacketOpenLog& told) : Page("红包3") {
    showPlayer(*this, told.masterInfo);
    write("sender", markup(24, COLOR_RICH::PaleGold, plainText(told.masterInfo.userName) + "的红包"));
    write("total", std::to_string(told.value));
    showIf(std::ssize(told.log) >= told.number, "all taken");

    std::vector<Claim> rows;
    std::int64_t sum = 0;
    for (const RedPacketOpenLog::Claim& claim : told.log) {
      rows.push_back({claim});
      sum += claim.value;
    }
    // The player who got most comes first; among equals, the one who was quicker.
    const auto luckiest = std::ranges::max_element(rows, {}, &Claim::value);
    if (luckiest != rows.end()) {
      // Marks the row before it moves, as the iterator points to another row afterwards. The
      // rotation keeps the order of the others: 128, 366, 91 becomes 366, 128, 91. Without claims
      // there is nothing to mark.
      luckiest->luckiest = true;
      std::rotate(rows.begin(), luckiest, luckiest + 1);
    }
    write("taken",
          markup(22, COLOR_RICH::PaleGold, "已领取" + std::to_string(rows.size()) + "个，" + std::to_string(sum) + "元宝"));
    write("parts", markup(22, COLOR_RICH::PaleGold, "共" + std::to_string(told.number) + "个"));
    list("claims").show<RedPacketDetailItem>(std::move(rows), {.gap = 4});
    onTap("close", Sound::close, [this] { close(); });
  }
};
Slot<RedPacketDetail> detail{[] {
  return detail.open(
      RedPacketOpenLog{sampleSender, 888, 4, {{{"青丘月", 2, 0}, 128}, {{"醉卧长安", 1, 1}, 366}, {{"顾长风", 2, 1}, 91}}});
}};

const Listening waiting =
    redPacketsChanged.listen([] { g_UpdateShortcutNum(Shortcut::redPackets, static_cast<int>(waitRedPacketList->size())); });
// With an offer open, only an answer for that same packet counts, and only while the page is
// visible. Without one, isLate() decides.
const Listening opened = redPacketOpened.listen([](const RedPacketOpenResult& result) {
  // The player has turned to something else.
  if (packet ? packet->notice.onlyid != result.onlyid || !packet.visible() : isLate()) return;
  if (packet) packet->decided();
  portion.close();  // of an earlier packet
  PushUI(portion.open(result));
});
const Listening told = redPacketLogTold.listen([](const RedPacketOpenLog& log) {
  if (!isLate()) PushUI(detail.open(log));
});

}  // namespace

// Also returns nothing while another offer is open, and then takes no packet from the waiting
// ones.
NodeRef openRedPacket() {
  if (packet) return {};
  const std::optional<RedPacketNotice> oldest = getTheFirstRedPacket();
  return oldest ? packet.open(*oldest) : NodeRef();
}
