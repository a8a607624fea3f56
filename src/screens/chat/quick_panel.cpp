// Buttons to send something without typing: an emote, an item, or the hero's position.
#include "base/screen.h"
#include "screens/chat/pickers.h"
#include "state/chat.h"

namespace {

class ChatNewQuicker : public Page {
 public:
  ChatNewQuicker() : Page("聊天5") {
    offer("mask", [] {});
    offer("emotes", [] { PushUI(UI_chatEmotionPicker()); });
    offer("items", [] { PushUI(UI_Chat_ShowItem()); });
    offer("place", sendPlayerPos);
  }

 private:
  void offer(Tag button, void (*act)()) {
    onTap(button, [this, act] {
      close();
      act();
    });
  }
};
Slot<ChatNewQuicker> quickPanel;

}  // namespace

NodeRef UI_ChatNewQuicker() { return quickPanel.open(); }
