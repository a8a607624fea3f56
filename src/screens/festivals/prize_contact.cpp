// Asks for the address to which a prize is sent.
#include "base/request_end.h"
#include "base/screen.h"
#include "screens/festivals.h"
#include "state/anniversary.h"

namespace {

// The page belongs to one prize, whose id is fixed on opening and sent along with the three
// fields.
class Player_FillInInfo : public Page {
 public:
  explicit Player_FillInInfo(std::int64_t itemId) : Page("周年龙榜填写") {
    for (const Tag tag : {Tag("close"), Tag("cancel")}) onTap(tag, Sound::close, [this] { close(); });
    onTap("confirm", [this, itemId] { sendTo(itemId); });
  }

 private:
  // Returns the typed text; "" if it consists of spaces.
  std::string typed(Tag tag) const {
    // The spaces are removed only from a view, to see whether anything else is there. A text with
    // content is returned unchanged, with its leading spaces.
    const std::string text = widget<Edit>(tag)->text();
    // The wide space takes three bytes in UTF-8 and must be removed whole. Removing one byte would
    // leave a broken character that counts as text.
    const std::string_view wide = "\u3000";
    std::string_view left = text;
    while (left.starts_with(' ') || left.starts_with(wide)) left.remove_prefix(left[0] == ' ' ? 1 : wide.size());
    return left.empty() ? "" : text;
  }

  void sendTo(std::int64_t itemId) {
    constexpr struct {
      Tag name;
      const char* complaint;
    } fields[] = {{"name", "请填写姓名"}, {"phone", "请填写联系号码"}, {"contact", "请填写联系地址"}};
    // The fields are checked in the order of the list, and the first empty one stops the sending.
    for (const auto& [field, complaint] : fields)
      if (typed(field).empty()) return PushMsg(complaint);
    if (!itemId) {
      PushMsg(1520002);
      return close();
    }
    send_msg_2_202(typed("name"), typed("phone"), typed("contact"), itemId).whenEnded(whileOpen([this](bool answered) {
      if (answered) close();  // otherwise the typed text stays
    }));
  }
};

Slot<Player_FillInInfo> form{[] { return UI_Player_FillInInfo(1); }};

}  // namespace

NodeRef UI_Player_FillInInfo(std::int64_t i64ItemID) { return form.open(i64ItemID); }
