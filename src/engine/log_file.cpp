#include "engine/log_file.h"

#include <algorithm>
#include <csignal>
#include <cstdlib>
#include <ctime>
#include <exception>
#include <iomanip>

#include "engine/files.h"
#include "engine/large_files.h"
#include "engine/log.h"
#include "engine/system.h"

namespace {

// Several clients may write to the file at the same time, so each line is appended separately.
class LogFile {
 public:
  LogFile() { file << "--- The client starts: " << std::put_time(std::localtime(&started), "%Y-%m-%d %H:%M:%S") << std::endl; }

  void write(const std::string& line) {
    std::time_t now = std::time(nullptr);
    file.clear();  // the disk may have been full, and have room again
    file << std::put_time(std::localtime(&now), "%m-%d %H:%M:%S ") << line << std::endl;
    if (file.tellp() <= most) return;
    const std::string all = readSaved(name).value_or("");
    file.close();
    writeSaved(name) << all.substr(std::min(all.size(), all.find('\n', all.size() / 2) + 1));
    file = writeSaved(name, std::ios::app);
  }

  // Asks for no memory, since the fault may have damaged it. The callers come last, in case they can't be found any more.
  void writeFault(int signal) {
    file << "the client ends by a fault: signal " << signal << ", " << (std::time(nullptr) - started) / 60
         << " minutes after its start" << std::endl
         << "for addr2line:" << std::hex;
    for (const std::uintptr_t caller : callers()) file << " 0x" << caller;
    file << std::endl;
  }

 private:
  static constexpr char name[] = "client.log";
  static constexpr std::streamoff most = 512 << 10;

  const std::time_t started = std::time(nullptr);
  std::ofstream file = writeSaved(name, std::ios::app);
};
LogFile* logFile = nullptr;

void tellFault(int signal) {
  std::signal(signal, SIG_DFL);  // the fault happens again after this function, and then ends the client
  if (logFile) logFile->writeFault(signal);
}

// Tells the error that nobody has caught.
void tellError() {
  try {
    if (std::current_exception()) throw;
  } catch (const std::exception& error) {
    reportProblem("the client ends by an error: ", error.what());
  } catch (...) {
  }
  std::abort();
}

}  // namespace

std::shared_ptr<void> keepLog() {
  logFile = new LogFile;
  callers();  // the first call loads a library
  std::set_terminate(tellError);
  for (const int fault : {SIGSEGV, SIGILL, SIGFPE, SIGABRT}) std::signal(fault, tellFault);
  return {logFile, [](LogFile* ended) {
            if (logFile == ended) logFile = nullptr;
            delete ended;
          }};
}

void addToLogFile(const std::string& line) {
  if (logFile) logFile->write(line);
}
