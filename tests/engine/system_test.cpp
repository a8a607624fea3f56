#ifdef _WIN32  // other systems close the window
#include "engine/system.h"

#include <gtest/gtest.h>
#include <windows.h>

namespace {

TEST(Windows, LetsTheClientSaveBeforeItEnds) {
  int saved = 0;
  const std::shared_ptr<void> saves = whenSystemEnds([&] { ++saved; });
  const HWND window = CreateWindowW(L"STATIC", L"", 0, 0, 0, 0, 0, nullptr, nullptr, nullptr, nullptr);
  SendMessageW(window, WM_ENDSESSION, FALSE, 0);  // another program has kept Windows from ending
  EXPECT_EQ(saved, 0);
  SendMessageW(window, WM_ENDSESSION, TRUE, 0);
  EXPECT_EQ(saved, 1);
  DestroyWindow(window);
}

}  // namespace
#endif
