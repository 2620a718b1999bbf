/*
 * Runs sibling programs of this executable as child processes, and waits for the server among them
 * to become ready. A child prints to a file that the parent reads back, waitpid tells its end, and
 * /proc its memory and open files. Once an exit code is stored, the process id gets no more
 * signals.
 */
#include "support/processes.h"

#include <fcntl.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <fstream>
#include <thread>

#include "platform/storage/files.h"

namespace ludo {

ChildProcess::ChildProcess(const std::string& program, std::vector<std::string> arguments, std::filesystem::path outputFile, size_t files)
    : output(std::move(outputFile)) {
  arguments.insert(arguments.begin(), std::filesystem::read_symlink("/proc/self/exe").parent_path() / program);
  std::vector<char*> words;
  for (std::string& argument : arguments) words.push_back(argument.data());
  words.push_back(nullptr);
  const int file = open(output.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
  if ((id = fork()) == 0) {
    // The kernel kills the child when the thread that forked it ends, even by a crash. The setting
    // outlasts execv.
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    if (const rlimit limit{files, files}; files > 0) setrlimit(RLIMIT_NOFILE, &limit);
    dup2(file, STDOUT_FILENO);
    dup2(file, STDERR_FILENO);
    execv(words[0], words.data());
    _exit(127);
  }
  close(file);
  if (id < 0) throw std::runtime_error("Can't start " + program);
}

ChildProcess::~ChildProcess() { End(SIGKILL); }

// A child can be reaped just once, so its code is kept for later calls. Death by SIGKILL (9) gives
// 128 + 9 = 137.
std::optional<int> ChildProcess::Reap(int options) {
  if (int status = 0; !exitCode && waitpid(id, &status, options) == id)
    exitCode = WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
  return exitCode;
}

void ChildProcess::Signal(int signal) {
  if (!exitCode) kill(id, signal);
}

int ChildProcess::End(int signal) {
  Signal(signal);
  return Reap(0).value_or(-1);
}

std::optional<int> ChildProcess::ExitCode() { return Reap(WNOHANG); }

std::string ChildProcess::Output() const { return ReadFile(output).value_or(""); }

double ChildProcess::PeakMegabytes() const { return StatusMegabytes("VmHWM:"); }
double ChildProcess::Megabytes() const { return StatusMegabytes("VmRSS:"); }

size_t ChildProcess::OpenFiles() const {
  const std::filesystem::directory_iterator files("/proc/" + std::to_string(id) + "/fd");
  return static_cast<size_t>(std::distance(begin(files), end(files)));
}

// Both field names have six characters, so substr(6) leaves the number of kB: 20480 gives 20. An
// ended child that isn't reaped yet has no such lines.
double ChildProcess::StatusMegabytes(const char* field) const {
  std::ifstream status("/proc/" + std::to_string(id) + "/status");
  for (std::string line; std::getline(status, line);)
    if (line.starts_with(field)) return std::stod(line.substr(6)) / 1024;
  throw std::runtime_error("The program has ended: " + Output());
}

// The first start asks for port 0, a later one for the port that was printed then. The tries last
// at least 6000 × 10 ms = 60 s unless the program ends.
void ServerProcess::Start() {
  std::vector<std::string> arguments{"--listen", "127.0.0.1:" + std::to_string(port), "--data", folder.path / "data"};
  arguments.insert(arguments.end(), options.begin(), options.end());
  process.emplace(program, arguments, folder.path / "output", files);
  for (int tries = 0; tries < 6000 && !process->ExitCode(); tries++) {
    const std::string output = process->Output();
    // The final newline shows that the port number after the last colon is complete.
    if (output.find("Ready") != output.npos && output.ends_with('\n')) {
      port = static_cast<uint16_t>(std::stoi(output.substr(output.rfind(':') + 1)));
      return;
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
  throw std::runtime_error("The server doesn't start: " + process->Output());
}

}  // namespace ludo
