// Ways to say something without typing: an emote, an item, where the hero stands, or a phrase that is ready.
#include <algorithm>
#include <tuple>

#include "base/local_data.h"
#include "base/screen.h"
#include "engine/edit.h"
#include "engine/pages.h"
#include "screens/chat.h"
#include "screens/chat/pickers.h"
#include "screens/kit/item_icon.h"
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

// --- Items

struct Source {
  Tag tab, caption;
  const char* name;
  Items (*items)();
};
constexpr Source sources[] = {
    {"bag", "bag text", "背 包", [] { return inBagOrder(PackageInfo.getBagList()); }},
    {"worn", "worn text", "身 上",
     [] {
       Items worn = EquipInfo.getPlayerWearedEquip();
       std::ranges::stable_sort(worn, {}, [](const ItemRecord& item) {
         return placeOf(item.dwBaseID).value_or(WearPlace()).position;
       });
       return worn;
     }},
    {"warehouse", "warehouse text", "仓 库", [] { return inBagOrder(PackageInfo.getWareHouseList()); }},
};

class Chat_ShowItem : public Page {
 public:
  Chat_ShowItem() : Page("聊天6") {
    onTap("mask", [this] { close(); });
    for (int page = 0; page < pageCount; ++page) {
      const Held<Node> slots = LoadUI("聊天7");
      slots->isRow = true;
      widget<Pages>("items")->append(slots);
    }
    widget<Pages>("items")->onTurn([this](int page) { light(page); });
    for (const Source& source : sources) {
      write(source.caption, source.name);
      onTap(source.tab, [this, &source] { choose(source); });
    }
    listen(itemsChanged, [this] { fill(); });
    choose(sources[0]);
  }

 private:
  static constexpr int pageCount = 9, perPage = 24, itemIcon = 777;

  void choose(const Source& source) {
    if (std::exchange(chosen, &source) == &source) return;
    for (const Source& other : sources) widget<Image>(other.tab)->wear(&other == chosen ? "tab.on" : "tab.off");
    widget<Pages>("items")->turnTo(0, 0);
    light(0);
    fill();
  }
  void fill() {
    const Ref<Pages> pages = widget<Pages>("items");
    const Items items = chosen->items();
    for (int place = 0; place < pageCount * perPage; ++place) {
      const NodeRef slot = pages->at(place / perPage)->find(nth("slot", place % perPage));
      slot->child(itemIcon)->remove();
      if (place >= std::ssize(items)) continue;
      CItemIcon& icon = iconIn(slot);
      icon.setItemData(items[place].dwBaseID);
      icon.onTap([this, item = items[place]] {
        InitUI_ChatManager_INPUTBOX(setItemInfoChat(item));
        close();
      });
    }
  }
  void light(int page) {
    for (int dot = 0; dot < pageCount; ++dot)
      widget<Image>(nth("page", dot))->wear(dot == page ? "bead.on" : "bead.off");
  }

  const Source* chosen = nullptr;
};
Slot<Chat_ShowItem> itemPicker;

// --- Phrases, which the player may put in his own words. They belong to the device.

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

// An own phrase may be no words at all, and stays so.
constexpr std::string_view nothing = " ";
std::string wordsOf(const Phrase& phrase) {
  const std::string own = Load_Local_Data(0, phrase.key);
  return own == nothing ? "" : own.empty() ? phrase.text : own;
}

class QuickChatPicker : public Page {
 public:
  explicit QuickChatPicker(std::optional<int> channel) : Page("聊天快捷回复") {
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

NodeRef UI_ChatNewQuicker() { return quickPanel.open(); }
NodeRef UI_Chat_ShowItem() { return itemPicker.open(); }
NodeRef UI_QuickChatPicker(std::optional<int> channel) { return phrasePicker.open(channel); }
void CloseUI_QuickChatPicker() { phrasePicker.close(); }
