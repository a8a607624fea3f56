// What differs between operating systems, apart from drawing (opengl.cpp) and text input (window.cpp).
#pragma once
#include <cstdint>
#include <cstdio>
#include <filesystem>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>

// Writes a file and waits until it is on the disk, so that a power failure can't lose it.
bool writeToDisk(const std::filesystem::path&, std::string_view content);

// An open, locked file, which child processes don't inherit. `taken`: another client has locked it. If the file can't be created,
// `file` is empty.
struct ClaimedFile {
  std::unique_ptr<std::FILE, int (*)(std::FILE*)> file;
  bool taken;
};
ClaimedFile claimFile(const std::filesystem::path&);

// While a player drags the title bar or an edge of the window, Windows blocks the main loop; `frame` is then called instead. Ends
// when the result is destroyed.
std::shared_ptr<void> whileWindowIsHeld(std::function<void()> frame);

// When the player signs out of Windows or shuts it down, it ends the client without closing its window; `save` is called before.
// Other systems close the window. Ends when the result is destroyed.
std::shared_ptr<void> whenSystemEnds(std::function<void()> save);

// Where this thread is, from the innermost function to main(): addresses that addr2line finds in the program's file. After its first
// call, this asks for no memory, so that it can also tell where a fault is.
std::span<const std::uintptr_t> callers();

// Convert from and to GBK, the encoding of the game server and of old tables. Characters without a counterpart become "?".
std::string gbkToUtf8(std::string_view);
std::string utf8ToGbk(std::string_view);
