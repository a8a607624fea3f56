/*
 * Provides durable file writing, file locks, system hooks, call stacks and GBK conversion, through
 * the Windows API in the first branch and through POSIX, iconv and backtrace in the second.
 * writeToDisk and callers at the end are shared; they rest on openToWrite, reachDisk, findCallers,
 * programBegins and fileBegins, which both branches must define with the same meaning.
 */
#include "engine/system.h"

#ifdef _WIN32
#include <windows.h>

#include <io.h>
#include <share.h>
#else
#include <execinfo.h>
#include <fcntl.h>
#include <iconv.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#endif

#include <algorithm>
#include <utility>

#include "engine/utf8.h"

#ifdef _WIN32

static std::FILE* openToWrite(const std::filesystem::path& path) { return _wfopen(path.c_str(), L"wb"); }
static bool reachDisk(std::FILE* file) { return _commit(_fileno(file)) == 0; }

ClaimedFile claimFile(const std::filesystem::path& path) {
  // Denying others to read or write makes the open itself the lock, so a second client gets no
  // file at all. N keeps child processes from inheriting it.
  std::FILE* const file = _wfsopen(path.c_str(), L"wbN", _SH_DENYRW);
  return {{file, std::fclose}, !file && _doserrno == ERROR_SHARING_VIOLATION};  // errno doesn't tell this case
}

std::shared_ptr<void> whileWindowIsHeld(std::function<void()> frame) {
  // Static because a timer callback can't capture anything; a second call therefore replaces the
  // first one's function.
  static std::function<void()> showFrame;
  showFrame = std::move(frame);
  const UINT_PTR timer = SetTimer(nullptr, 0, USER_TIMER_MINIMUM, [](HWND, UINT, UINT_PTR, DWORD) {
    GUITHREADINFO thread{.cbSize = sizeof thread};
    // The timer also fires while the main loop runs normally. Without this check a frame would
    // then start in the middle of event handling.
    if (GetGUIThreadInfo(GetCurrentThreadId(), &thread) && thread.flags & (GUI_INMOVESIZE | GUI_SYSTEMMENUMODE)) showFrame();
  });
  // A shared_ptr runs its deleter even for a null pointer, so the result compares equal to null
  // but still stops the timer.
  return {nullptr, [timer](void*) { KillTimer(nullptr, timer); }};
}

std::shared_ptr<void> whenSystemEnds(std::function<void()> save) {
  static std::function<void()> last;
  last = std::move(save);
  const auto watch = [](int code, WPARAM wParam, LPARAM lParam) -> LRESULT {
    const auto& received = *reinterpret_cast<const CWPSTRUCT*>(lParam);
    // wParam is zero if the sign-out was called off.
    if (code == HC_ACTION && received.message == WM_ENDSESSION && received.wParam) last();
    return CallNextHookEx(nullptr, code, wParam, lParam);
  };
  const HHOOK hook = SetWindowsHookExW(WH_CALLWNDPROC, watch, nullptr, GetCurrentThreadId());
  return {nullptr, [hook](void*) { UnhookWindowsHookEx(hook); }};
}

// Windows loads a program anywhere, but the addresses in its file begin here.
extern "C" const char __ImageBase;
static constexpr std::uintptr_t fileBegins = 0x140000000;
static const char* const programBegins = &__ImageBase;
static int findCallers(void** places, int most) { return CaptureStackBackTrace(0, most, places, nullptr); }

// Converts character by character, since for a whole text Windows doesn't report which characters it couldn't convert.
constexpr UINT gbk = 936;

std::string gbkToUtf8(std::string_view text) {
  std::string result;
  while (!text.empty()) {
    const int length = static_cast<unsigned char>(text[0]) < 0x80 ? 1 : 2;
    wchar_t wide[2];
    // The size is checked first, so that a lead byte at the very end doesn't make Windows read
    // past the text.
    const bool known =
        std::size_t(length) <= text.size() && MultiByteToWideChar(gbk, MB_ERR_INVALID_CHARS, text.data(), length, wide, 2) == 1;
    addCharacter(result, known ? wide[0] : U'?');
    text.remove_prefix(known ? length : 1);
  }
  return result;
}

std::string utf8ToGbk(std::string_view text) {
  std::string result;
  while (!text.empty()) {
    // Without the limit the cast would cut U+20041 down to U+0041, an "A".
    const wchar_t wide = static_cast<wchar_t>(std::min(takeCharacter(text), char32_t{0xFFFF}));  // GBK has no characters beyond
    char bytes[4];
    BOOL missing = FALSE;
    const int count = WideCharToMultiByte(gbk, WC_NO_BEST_FIT_CHARS, &wide, 1, bytes, sizeof bytes, nullptr, &missing);
    // A lone byte from 0x80 up is refused too, since gbkToUtf8 would take it for the first half of
    // a pair.
    const bool known = !missing && (wide < 0x80 ? count == 1 : count == 2);
    result += known ? std::string_view(bytes, count) : "?";
  }
  return result;
}

#else

// Only the player himself may read the new file, since it may contain a token.
static std::FILE* openToWrite(const std::filesystem::path& path) {
  const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, S_IRUSR | S_IWUSR);
  return file < 0 ? nullptr : fdopen(file, "wb");
}
static bool reachDisk(std::FILE* file) { return fsync(fileno(file)) == 0; }

ClaimedFile claimFile(const std::filesystem::path& path) {
  std::FILE* const file = std::fopen(path.c_str(), "wbe");  // e: a browser started by the client must not inherit the file
  // The lock lasts until the file is closed. Unlike on Windows, `file` is set even when `taken` is
  // true.
  return {{file, std::fclose}, file && flock(fileno(file), LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK};
}

std::shared_ptr<void> whileWindowIsHeld(std::function<void()>) { return {}; }  // other systems don't block the main loop
std::shared_ptr<void> whenSystemEnds(std::function<void()>) { return {}; }

extern "C" __attribute__((visibility("hidden"))) const char __ehdr_start;
static constexpr std::uintptr_t fileBegins = 0;
static const char* const programBegins = &__ehdr_start;
static int findCallers(void** places, int most) { return backtrace(places, most); }

namespace {

class Converter {
 public:
  Converter(const char* to, const char* from) : handle(iconv_open(to, from)) {}

  template <class SkipCharacter>
  std::string convert(std::string_view text, SkipCharacter skip) const {
    std::string result;
    // The handle is shared by all calls, so no state of the previous text may carry over.
    iconv(handle, nullptr, nullptr, nullptr, nullptr);
    while (!text.empty()) {
      char buffer[256];
      char* in = const_cast<char*>(text.data());
      char* out = buffer;
      std::size_t left = text.size();
      std::size_t room = sizeof buffer;
      iconv(handle, &in, &left, &out, &room);
      result.append(buffer, out);
      // The result of iconv isn't needed: a full buffer or a bad character further on still leaves
      // progress, and the next round goes on from there. No progress means that the first
      // character can't be converted. "A", 0xFF, "B" from GBK thus gives "A", then "?", then "B".
      const bool stuck = left == text.size();
      text.remove_prefix(text.size() - left);
      if (!stuck) continue;
      result += '?';
      skip(text);
    }
    return result;
  }

 private:
  iconv_t handle;
};

}  // namespace

std::string gbkToUtf8(std::string_view text) {
  static const Converter converter("UTF-8", "GBK");
  return converter.convert(text, [](std::string_view& rest) { rest.remove_prefix(1); });
}

std::string utf8ToGbk(std::string_view text) {
  static const Converter converter("GBK", "UTF-8");
  // Skips the whole character, so that one of four bytes gives one "?" instead of four.
  return converter.convert(text, [](std::string_view& rest) { takeCharacter(rest); });
}

#endif

std::span<const std::uintptr_t> callers() {
  // Static, so that no memory is requested; the next call overwrites the result. Of a deeper stack
  // only the innermost 64 places are kept.
  static void* places[64];
  static std::uintptr_t addresses[std::size(places)];
  const int count = findCallers(places, std::size(places));
  for (int i = 0; i < count; ++i)
    addresses[i] = reinterpret_cast<std::uintptr_t>(places[i]) - reinterpret_cast<std::uintptr_t>(programBegins) + fileBegins;
  return {addresses, static_cast<std::size_t>(count)};
}

bool writeToDisk(const std::filesystem::path& path, std::string_view content) {
  std::FILE* const file = openToWrite(path);
  if (!file) return false;
  // The order matters: reachDisk covers only what fflush has already handed to the system.
  const bool written =
      std::fwrite(content.data(), 1, content.size(), file) == content.size() && std::fflush(file) == 0 && reachDisk(file);
  // Closes first, so that the file is also closed after a failed write.
  return std::fclose(file) == 0 && written;
}
