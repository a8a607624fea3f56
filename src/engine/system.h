// What each system does in its own way, and only that: nobody else asks which one it is.
#pragma once
#include <cstdio>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

// The system keeps what is written here even if the power fails right afterwards.
bool writeToDisk(const std::filesystem::path&, std::string_view content);

// An open file that no other client can claim meanwhile, and no program that is started from here inherits. `taken` when another
// one has it; otherwise nothing where nothing can be written.
struct ClaimedFile {
  std::unique_ptr<std::FILE, int (*)(std::FILE*)> file;
  bool taken;
};
ClaimedFile claimFile(const std::filesystem::path&);

// While a player holds the title bar or an edge of the window, Windows doesn't let go of the client: it calls `frame` in the meantime,
// until what is returned here ends.
std::shared_ptr<void> whileWindowIsHeld(std::function<void()> frame);

// The encoding of Chinese game servers and tables. "?" stands for what the other one lacks.
std::string gbkToUtf8(std::string_view);
std::string utf8ToGbk(std::string_view);
