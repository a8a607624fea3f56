/*
 * Shows the notices on a sign-in page: a column of titles beside the heading and text of the
 * chosen one. A tapped row hands its index back to the page, which stores it and renews the rows,
 * and each row compares its own index with the stored one to pick its look. The page chooses the
 * first notice as it opens, so it needs at least one; with none, UI_ShowNotice() returns an empty
 * reference and opens nothing.
 */
#include "base/screen.h"
#include "screens/start.h"
#include "screens/start/backdrop.h"
#include "state/notices.h"

namespace {

class ShowNotice;

class NoticeRow : public Row<NoticeRecord> {
 public:
  explicit NoticeRow(ShowNotice* board);
  void draw(const NoticeRecord& notice) override;

 private:
  ShowNotice* const board;
};

class ShowNotice : public SignInPage {
 public:
  explicit ShowNotice(std::vector<NoticeRecord> shown) : SignInPage("公告"), notices(std::move(shown)) {
    for (const Tag button : std::initializer_list<Tag>{"close", "done"}) onTap(button, Sound::close, [this] { close(); });
    choose(0);
  }

  void choose(int index) {
    // Set before the rows are renewed, since they read it back through chosenRow() when they draw.
    chosen = index;
    list("titles").renew<NoticeRow>(notices, {.gap = 8}, this);
    const NoticeRecord& notice = notices[chosen];
    write("heading", markup(28, COLOR_RICH::BGold, plainText(notice.title)));
    list("text").write(plainText(notice.text));
  }
  int chosenRow() const { return chosen; }

 private:
  const std::vector<NoticeRecord> notices;
  int chosen = 0;
};

NoticeRow::NoticeRow(ShowNotice* board) : Row("公告标题"), board(board) {
  onTap("notice", [this] { this->board->choose(index()); });
}
void NoticeRow::draw(const NoticeRecord& notice) {
  const bool chosen = index() == board->chosenRow();
  widget<Image>("notice")->wear(chosen ? "row.on" : "row.off");
  write("notice text", markup(22, chosen ? COLOR_RICH::Yellow : COLOR_RICH::White, plainText(g_LimitStrLength(notice.title, 9))));
}

Slot<ShowNotice> page{[] {
  return page.open(
      std::vector<NoticeRecord>{{"维护公告", "今夜子时例行维护，约需一个时辰。\n维护期间无法登录，请提前安排好修炼。"},
                                {"限时活动预告", "活动开始前，主界面上方会有提示。"}});
}};

}  // namespace

NodeRef UI_ShowNotice() { return getNotices().empty() ? NodeRef() : page.open(getNotices()); }
