#include "screens/quests/npc_talk.h"

#include "base/screen.h"
#include "screens/kit/countdown.h"
#include "screens/quests/quest_texts.h"

namespace {
constexpr int panel = 10580, closeButton = 60933, mainButton = 21808, caption = 22761, name = 62681, words = 62673,
              countdown = 14514;
constexpr float slide = 0.6f;
}  // namespace

NpcTalk::NpcTalk() : Page("任务3") {
  onTap(panel, [this] { done(); });
  onTap(mainButton, [this] { done(); });
  onTap(closeButton, [this] {
    widget(panel)->run(
        sequence({moveBy(slide, {-width(), 0}).ease(Ease::exponentialOut), call([this] { close(); })}));
  });
  widget(panel)->moveBy(-width(), 0);
  widget(panel)->run(moveBy(slide, {width(), 0}).ease(Ease::exponentialOut));
}

void NpcTalk::say(const Talk& talk) {
  write(name, markup(24, COLOR_RICH::Blue, (talk.npcId ? npcName(talk.npcId) : "") + "："));
  write(words, talk.words);
  write(caption, talk.caption);
  ending = countDown(
      talk.seconds,
      [this, after = talk.afterSeconds](int left) {
        write(countdown, markup(20, COLOR_RICH::Red, left) + markup(20, COLOR_RICH::White, after));
      },
      [this] { done(); });
}

void NpcTalk::done() {
  act();
  close();
}

float NpcTalk::width() const { return widget(panel)->size().width; }
