/*
 * Sets both arrows now and on each scroll; the page is captured by reference and must outlive the
 * handler.
 */
#include "screens/kit/scroll_arrows.h"

void showScrollArrows(const Widgets& page, Tag list) {
  const auto show = [&page, list] {
    page.showIf(!page.list(list)->atStart(), "earlier");
    page.showIf(!page.list(list)->atEnd(), "later");
  };
  page.list(list)->onScroll(show);
  show();
}
