/*
 * Shows the list of letters together with the chosen one, whose attachments can be taken and which
 * can be deleted. The page remembers only the id and place of the chosen letter and reads the
 * letters afresh from MailInfo at each update. A tap on a row leads to choose, which marks the
 * letter as read and redraws; mailChanged redraws as well.
 */
#include "screens/mail.h"

#include <algorithm>

#include "base/screen.h"
#include "engine/sight.h"
#include "screens/kit/occupant.h"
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
  Occupant occupant;
};

class mailMain : public Page {
 public:
  mailMain() : Page("邮件") {
    hideHud();
    onTap("close", Sound::close, [this] { close(); });
    onTap("take", [this] { takeAttachments(chosen); });
    onTap("delete", [this] { deleteMail(chosen); });
    listen(mailChanged, [this] { update(); });
    update();
  }

  void choose(std::int64_t id) {
    chosen = id;
    readMail(id);
    update();
  }
  bool isChosen(const MailRecord& letter) const { return letter.id == chosen; }

  void update() override {
    const std::vector<MailRecord>& all = MailInfo->mailList;
    const auto letter = std::find_if(all.begin(), all.end(), [this](const auto& each) { return isChosen(each); });
    // Also true when the page opens, as nothing is chosen yet.
    if (letter == all.end() && !all.empty()) {
      comesIntoSight(*widget("delete"));  // taps are ignored for a moment, since the player may have meant the previous letter
      // If the last of five letters is deleted, `place` is 4 and four letters remain, so index 3
      // is taken. choose calls update again, which now finds the letter and draws the page.
      return choose(all[std::min(place, all.size() - 1)].id);
    }
    list("letters").renew<LetterRow>(all, {.gap = 8}, this);
    showIf(!all.empty(), "letter");
    showIf(all.empty(), "nothing");
    if (all.empty()) return;
    place = static_cast<std::size_t>(letter - all.begin());
    write("heading", markup(26, COLOR_RICH::BGold, letter->title));
    list("words").write(letter->text);
    std::vector<Reward> attached;
    for (const auto& [itemId, count] : letter->attachments) attached.push_back({itemId, count});
    g_InitItemCell(*this, {.slots = inRow("item", 10)}, attached);
    showIf(!letter->attachments.empty(), "take");
    grey("take", !letter->holdsSomething());
    write("take text", letter->taken ? "已领取" : "领取附件");
    grey("delete", letter->holdsSomething());  // letters with attachments can't be deleted
  }

 private:
  std::int64_t chosen = 0;
  std::size_t place = 0;  // of the chosen letter in the list; if it is deleted, the next one moves up and is chosen
};

// Defined after mailMain, because the tap needs its complete type. The entry is looked up at the
// tap, so the row acts for the letter it holds then.
LetterRow::LetterRow(mailMain* page) : Row("邮件1"), page(page) {
  onTap("letter", [this] { this->page->choose(entry().id); });
}
void LetterRow::draw(const MailRecord& letter) {
  occupant.is(std::to_string(letter.id), root());
  widget<Image>("letter")->wear(page->isChosen(letter) ? "row.on" : "row.off");
  write("heading", markup(22, letter.read && !page->isChosen(letter) ? COLOR_RICH::Gray : COLOR_RICH::White, letter.title));
  showIf(!letter.read, "unread");
  showIf(letter.holdsSomething(), "attached");
}

Slot<mailMain> page;

}  // namespace

NodeRef UI_mailMain() { return page.open(); }
