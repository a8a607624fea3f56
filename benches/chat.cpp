#include <benchmark/benchmark.h>

#include <filesystem>

#include "base/client.h"
#include "base/screen_stack.h"
#include "engine/files.h"
#include "engine/painter.h"
#include "engine/stage.h"
#include "own_time.h"
#include "screens/chat.h"
#include "screens/start.h"
#include "state/chat.h"
#include "state/chat_text.h"

namespace {

int countNodes(const Node& node) {
  int count = 1;
  for (const Held<Node>& child : node.children()) count += countNodes(*child);
  return count;
}

// Measures the slowest frame of a minute in which a hundred messages arrive each second, from ever new players, while the chat
// window is open. The amount that the window keeps has to stay limited.
void flood(benchmark::State& state) {
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / "client_bench/visitor";
  std::filesystem::remove_all(folder);
  setWritableFolder(folder);
  startClient({RESOURCES, BUILT_RESOURCES});
  visitorComes();
  for (int frame = 0; frame < 400; ++frame) passFrame(1 / 60.f);
  PushUI(UI_ChatManager());
  DrawList drawn;
  int said = 0;
  const auto frame = [&](int number) {
    for (; said < number * 100 / 60; ++said)
      receiveChatMsg({.btChatType = chatTypes::world,
                      .szName = "侠客" + std::to_string(said),
                      .szChatMsg = heardText("今晚有人一起去打黑风寨吗？来个道士" + formatEmt(said % emtCnt)),
                      .dwSrcOnlyId = said,
                      .nLev = 80});
    passFrame(1 / 60.f);
    collect(stage(), drawn);
  };
  frame(0);  // draws the world for the first time
  for (auto _ : state) {
    double longest = 0;
    int held = 0;
    for (int number = 1; number <= 60 * 60; ++number) {
      const double began = ownTime();
      frame(number);
      longest = std::max(longest, ownTime() - began);
      if (number == 60 * 10) held = countNodes(stage());
    }
    if (countNodes(stage()) > held + held / 10) state.SkipWithError("the window grows and grows");
    state.SetIterationTime(longest);
  }
  g_LogOutGame();
}
BENCHMARK(flood)->Name("chat/flood")->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
