#pragma once

#include <sys/types.h>

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "support/temporary_folder.h"

namespace ludo {

// Another program of this build. It is killed when its owner ends, however that ends.
class ChildProcess {
 public:
  // Everything that it prints goes to the file `output`. `files` limits how many files it may open; 0: the same limit as for this program.
  ChildProcess(const std::string& program, std::vector<std::string> arguments, std::filesystem::path output, size_t files = 0);
  ChildProcess(const ChildProcess&) = delete;
  ~ChildProcess();

  void Signal(int signal);
  // Sends the signal and waits for the end. The exit code is 128 and the signal's number for a program that died of it.
  int End(int signal);
  // None while it runs.
  std::optional<int> ExitCode();
  std::string Output() const;
  double PeakMegabytes() const;
  // Now.
  double Megabytes() const;
  size_t OpenFiles() const;

 private:
  double StatusMegabytes(const char* field) const;
  std::optional<int> Reap(int options);

  std::filesystem::path output;
  pid_t id;
  std::optional<int> exitCode;
};

// The real ludo-server on a free port of this machine, with a data folder of its own.
class ServerProcess {
 public:
  // `program` is another copy of it, with content of its own.
  explicit ServerProcess(std::vector<std::string> options = {}, size_t files = 0, std::string program = "ludo-server")
      : options(std::move(options)), files(files), program(std::move(program)) {
    Start();
  }

  // Starts the server again after it has ended, with the same port and data. Waits until it is ready, and throws when it never is.
  void Start();
  ChildProcess* operator->() { return &*process; }
  uint16_t Port() const { return port; }
  const std::filesystem::path& Folder() const { return folder.path; }
  std::string Url() const { return "http://127.0.0.1:" + std::to_string(port); }

 private:
  TemporaryFolder folder;
  std::vector<std::string> options;
  size_t files;
  std::string program;
  uint16_t port = 0;
  std::optional<ChildProcess> process;
};

}  // namespace ludo
