/*
 * Builds three panels that help with chat messages: a grid of emotes, a choice of colours for
 * texts that cross the screen, and a form that sends a message with a horn. Each fills itself in
 * its constructor and closes once a choice is made or the message is accepted. The emote goes to
 * the chat window's typed text, while the colour is kept in the chat state.
 */
#include "screens/chat/pickers.h"

#include "base/screen.h"
#include "engine/edit.h"
#include "engine/flow.h"
#include "state/chat.h"
#include "state/chat_text.h"

namespace {

class chatEmotionPicker : public Page {
 public:
  chatEmotionPicker() : Page("聊天表情") {
    onTap("mask", [this] { close(); });
    const Ref<Flow> grid = widget<Flow>("emotes");
    for (int emote = 1; emote <= emtCnt; ++emote) {
      const Held<Node> cell = LoadUI("聊天表情1");
      cell->find<Image>("emote")->show(emotePicture(emote));
      cell->find("choose")->onTap([this, emote] {
        emtSelected(emote);
        close();
      });
      grid->add(cell);
    }
  }
};
Slot<chatEmotionPicker> emotes;

// The index ties a colour to the button and the sample with the same number, so the page needs one
// such pair for each entry.
constexpr std::string_view colours[] = {COLOR_RICH::White, COLOR_RICH::Yellow, COLOR_RICH::Green,
                                        COLOR_RICH::Blue,  COLOR_RICH::Purple, COLOR_RICH::BOrange};

class chatClsPicker : public Page {
 public:
  chatClsPicker() : Page("弹幕颜色") {
    onTap("mask", [this] { close(); });
    for (int i = 0; i < static_cast<int>(std::size(colours)); ++i) {
      const Tag button = nth("colour", i);
      write(nth("sample", i), markup(22, colours[i], "弹幕"));
      widget<Image>(button)->wear(colours[i] == getScreenChatCl() ? "row.on" : "row.off");
      onTap(button, [this, i] {
        setScreenChatCl(colours[i]);
        close();
      });
    }
  }
};
Slot<chatClsPicker> colourPicker;

class hornPanel : public Page {
 public:
  hornPanel() : Page("喇叭") {
    for (const Tag way : {Tag("close"), Tag("mask")}) onTap(way, Sound::close, [this] { close(); });
    onTap("phrases", [] { PushUI(UI_QuickChatPicker(chatTypes::horn)); });
    onTap("send", [this] {
      const std::string words = widget<Edit>("words")->text();
      // If the message isn't accepted, the panel stays open with its text, and lastTyped keeps its
      // old value.
      if (!sendChatMsgReq(words, chatTypes::horn)) return;
      chatData->lastTyped = words;
      close();
    });
  }
};
Slot<hornPanel> horn;

}  // namespace

NodeRef UI_chatEmotionPicker() { return emotes.open(); }
NodeRef UI_chatClsPicker() { return colourPicker.open(); }
NodeRef UI_hornPanel() { return horn.open(); }
void closePickers() {
  emotes.close();
  colourPicker.close();
  horn.close();
  CloseUI_QuickChatPicker();
}
