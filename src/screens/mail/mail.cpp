#include "screens/mail.h"
#include "base/screen.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/slots.h"
#include "state/mail.h"

namespace {

class mailMain;

class LetterRow : public Row<MailRecord> {
 public:
  explicit LetterRow(mailMain* page);
  void draw(const MailRecord& letter) override;

 private:
  mailMain* const page;
};

class mailMain : public Page {
 public:
  mailMain() : Page("邮件") {
    hideHud();
    onTap("close", Sound::close, [this] { close(); });
    onTap("take", [this] { takeAttachments(chosen); });
    onTap("delete", [this] { deleteMail(chosen); });
    listen(mailChanged, [this] { update(); });
    if (!MailInfo->mailList.empty()) choose(MailInfo->mailList.front().id);
    else update();
  }

  void choose(std::int64_t id) {
    chosen = id;
    readMail(id);
    update();
  }
  bool isChosen(const MailRecord& letter) const { return letter.id == chosen; }

  void update() override {
    const std::vector<MailRecord>& all = MailInfo->mailList;
    list("letters").renew<LetterRow>(all, {.gap = 8}, this);
    const auto letter = std::find_if(all.begin(), all.end(), [this](const auto& each) { return isChosen(each); });
    showIf(letter != all.end(), "letter");
    showIf(letter == all.end(), "nothing");
    if (letter == all.end()) return;
    write("heading", markup(26, COLOR_RICH::BGold, letter->title));
    write("words", letter->text);
    std::vector<Reward> attached;
    for (const auto& [itemId, count] : letter->attachments) attached.push_back({itemId, count});
    g_InitItemCell(*this, {.slots = inRow("item", 5)}, attached);
    showIf(!letter->attachments.empty(), "take");
    grey("take", !letter->holdsSomething());
    write("take text", letter->taken ? "已领取" : "领取附件");
    grey("delete", letter->holdsSomething());  // nothing is thrown away by mistake
  }

 private:
  std::int64_t chosen = 0;
};

LetterRow::LetterRow(mailMain* page) : Row("邮件1"), page(page) {
  onTap("letter", [this] { this->page->choose(entry().id); });
}
void LetterRow::draw(const MailRecord& letter) {
  widget<Image>("letter")->wear(page->isChosen(letter) ? "row.on" : "row.off");
  write("heading", markup(22, letter.read && !page->isChosen(letter) ? COLOR_RICH::Gray : COLOR_RICH::White,
                          letter.title));
  showIf(!letter.read, "unread");
  showIf(letter.holdsSomething(), "attached");
}

Slot<mailMain> page;

}  // namespace

NodeRef UI_mailMain() { return page.open(); }
