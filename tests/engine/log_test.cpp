/*
 * Writes to the log in a folder of the test's own and reads client.log back. The handle from
 * keepLog stands for one run of the program: lines are logged while it lives, and the next one
 * begins the next run. The tests cover several runs, two ways for the client to die, a write that
 * finds no room, and the size of the file.
 */
#include "engine/log.h"

#include <gmock/gmock.h>

#ifndef _WIN32
#include <sys/resource.h>

#include <csignal>
#endif

#include <stdexcept>

#include "engine/log_file.h"
#include "engine/system.h"
#include "own_files.h"

namespace {

using testing::AllOf;
using testing::HasSubstr;

TEST(Log, IsKeptForThisRunAndEarlierOnes) {
  OwnFiles files;
  for (const char* run : {"the first", "the second", "the third"}) {
    const std::shared_ptr<void> log = keepLog();
    debugLog(run, " goes well");
    reportProblem(run, " has a problem");
  }
  EXPECT_THAT(readSaved("client.log").value(),
              AllOf(HasSubstr("the first has a problem"), HasSubstr("the second goes well"), HasSubstr("the third goes well"),
                    HasSubstr("the third has a problem"), HasSubstr("starts: 20")));  // the line begins with the year
}

TEST(Log, TellsWhatHasEndedTheClient) {
  OwnFiles files;
  // EXPECT_DEATH runs its statement in a child process, and this one reads what the child has
  // logged.
  files.shareWithOthers();
  const auto fail = [](bool byAnError) {
    const std::shared_ptr<void> log = keepLog();
    if (!byAnError) __builtin_trap();
    try {
      throw std::runtime_error("there is no such map");
    } catch (...) {
      // Terminating inside the handler keeps the exception current, so its text can still reach
      // the log.
      std::terminate();
    }
  };
  EXPECT_DEATH(fail(true), "");
  EXPECT_THAT(readSaved("client.log").value(), HasSubstr("there is no such map"));
  EXPECT_DEATH(fail(false), "");
  std::ostringstream start;  // of the program; the log names all that leads from there to the fault
  start << std::hex << callers().back();
  EXPECT_THAT(readSaved("client.log").value(), AllOf(HasSubstr("by a fault: signal 4"), HasSubstr(start.str())));
}

#ifndef _WIN32  // has no limit that could stand for a full disk
TEST(Log, GoesOnWhenAFullDiskHasRoomAgain) {
  OwnFiles files;
  const std::shared_ptr<void> log = keepLog();
  // Passing the limit would end the process by this signal; with it ignored, the write just fails.
  std::signal(SIGXFSZ, SIG_IGN);
  rlimit before{};
  getrlimit(RLIMIT_FSIZE, &before);
  // The soft limit is the log's present size, so it can't grow by a byte. The hard limit stays, or
  // the soft one couldn't be raised again below.
  const rlimit full{readSaved("client.log").value().size(), before.rlim_max};
  setrlimit(RLIMIT_FSIZE, &full);
  debugLog("there is no room");
  setrlimit(RLIMIT_FSIZE, &before);
  debugLog("there is room again");
  EXPECT_THAT(readSaved("client.log").value(), HasSubstr("there is room again"));
}
#endif

TEST(Log, StaysSmallAndEndsWithTheLastLine) {
  OwnFiles files;
  const std::shared_ptr<void> log = keepLog();
  // The texts alone make 20,000 * 40 characters and 88,890 digits, 888,890 bytes, so six more
  // bytes a line would take an untrimmed log past the bound.
  for (int line = 0; line < 20'000; ++line) debugLog("again and again the same thing happens: ", line);
  const std::string kept = readSaved("client.log").value();
  EXPECT_LT(kept.size(), 1'000'000u);
  EXPECT_THAT(kept.substr(kept.size() - 50), HasSubstr(": 19999"));
}

}  // namespace
