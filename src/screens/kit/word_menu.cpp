/*
 * Shows a page with one button for each choice in a list that grows with them up to a limit, and
 * places its frame beside a row or in the middle. One slot holds the menu for all callers. The
 * constructor builds and places everything, and the buttons' handlers then close the menu and run
 * the choice's action.
 */
#include "screens/kit/word_menu.h"

#include <algorithm>

#include "base/screen.h"
#include "engine/list.h"
#include "engine/stage.h"
#include "screens/kit/asker.h"

namespace {

constexpr float longest = 688;  // longer menus scroll; the last word is cut in half, which shows that there are more

class WordMenu : public Page {
 public:
  WordMenu(const std::vector<WordChoice>& choices, NodeRef beside) : Page("文字菜单") {
    constexpr float margin = 12, gap = 4;
    onTap("mask", [this] { close(); });
    const Ref<List> words = widget<List>("words");
    words->setGap(gap);
    Size room;
    for (const WordChoice& choice : choices) {
      const Held<Node> button = LoadUI("文字菜单1");
      button->find<Label>("word text")->write(choice.words);
      // The handler needs its own copy of the choice, since the caller's vector is gone by the
      // time of the tap.
      button->find("word")->onTap([this, choice] {
        const Asker::Answer answered(asker);
        // The menu closes before the action runs, since no second menu can be opened while this
        // one is open.
        if (!choice.stays) close();
        choice.act();
      });
      if (!choice.able) {
        button->find("word")->setTouchable(false);
        FUN_Shader_HD(button->find("word"));
      }
      // The gap counts only from the second button on, so this must come before append(): three
      // buttons 50 high give 50 + 54 + 54 = 158.
      room = {button->size().width, room.height + (words->count() ? gap : 0) + button->size().height};
      words->append(button);
    }
    words->setSize({room.width, std::min(room.height, longest)});
    const NodeRef frame = widget("panel");
    frame->setSize({words->size().width + 2 * margin, words->size().height + 2 * margin});
    words->setPosition(frame->centre());
    standBeside(*frame, beside);
  }

 private:
  Asker asker{*this};
};
Slot<WordMenu> menu{[] { return UI_WordMenu({{"查看", [] {}}, {"好友", [] {}}, {"私聊", [] {}}, {"拉黑", [] {}, false}}); }};

}  // namespace

NodeRef UI_WordMenu(std::vector<WordChoice> choices, NodeRef beside) {
  return choices.empty() ? NodeRef() : menu.open(choices, beside);
}
void CloseUI_WordMenu() { menu.close(); }

void standBeside(Node& frame, const NodeRef& row) {
  constexpr float edge = 8;
  const Size size = frame.size();
  const Rect area = safeArea();
  Vec2 corner{(designSize.width - size.width) / 2, (designSize.height - size.height) / 2};
  if (row) {
    const Vec2 end = row->screenPoint({row->size().width, row->size().height});
    // The menu's top is level with the row's: for a row whose top right corner is at (300, 500), a
    // frame 200 high gets the corner (308, 300) if there is room. The upper limit is applied last,
    // so a menu that is too high keeps its top in sight.
    corner = {std::min(end.x + edge, area.right() - size.width - edge),
              std::min(std::max(end.y - size.height, area.y + edge), area.top() - size.height - edge)};
  }
  frame.setCorner(corner.x, corner.y);
}
