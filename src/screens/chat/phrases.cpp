// Ready phrases for the chat. The player can change their text, which is stored on the device.
#include "base/local_data.h"
#include "base/screen.h"
#include "engine/edit.h"
#include "screens/chat/pickers.h"
#include "state/chat.h"

namespace {

struct Phrase {
  Tag box, send;
  const char *key, *text;
};
constexpr Phrase phrases[] = {
    {"phrase0", "send0", "chat_QuickMsg1", "你刚才说什么，我没看清楚，请再说一遍！"},
    {"phrase1", "send1", "chat_QuickMsg2", "对不起，课间休息，下堂课再聊！"},
    {"phrase2", "send2", "chat_QuickMsg3", "对不起，你发过来的还是乱码，再发一遍好吗？"},
    {"phrase3", "send3", "chat_QuickMsg4", "不是我不理你，只是时间难以抗拒！"},
    {"phrase4", "send4", "chat_QuickMsg5", "你有什么话可以对我说"},
    {"phrase5", "send5", "chat_QuickMsg6", "你有权保持沉默"},
};

// Stored for a phrase that the player has emptied. An empty setting means that he hasn't changed it.
constexpr std::string_view nothing = " ";
std::string wordsOf(const Phrase& phrase) {
  const std::string own = Load_Local_Data(0, phrase.key);
  return own == nothing ? "" : own.empty() ? phrase.text : own;
}

class QuickChatPicker : public Page {
 public:
  explicit QuickChatPicker(std::optional<int> channel) : Page("聊天快捷回复") {
    if (!channel) {  // above its button in the chat window; over the horn's panel it stays in the middle, with a shade
      widget("mask")->setOpacity(0);
      widget("panel")->setCorner(16, 84);
      widget("panel")->keepTo(Node::Edge::low, Node::Edge::none);
    }
    for (const Tag way : {Tag("close"), Tag("mask")}) onTap(way, Sound::close, [this] { close(); });
    for (const Phrase& phrase : phrases) {
      const Ref<Edit> box = widget<Edit>(phrase.box);
      box->write(wordsOf(phrase));
      box->onEnd([box, &phrase] {
        const std::string& words = box->text();
        Save_Local_Data(0, phrase.key, words.empty() ? nothing : std::string_view(words));
      });
      onTap(phrase.send, [this, box, channel] {
        sendChatMsgReq(box->text(), channel);
        close();
      });
    }
  }
};
Slot<QuickChatPicker> phrasePicker{[] { return phrasePicker.open(std::nullopt); }};

}  // namespace

NodeRef UI_QuickChatPicker(std::optional<int> channel) { return phrasePicker.open(channel); }
void CloseUI_QuickChatPicker() { phrasePicker.close(); }
