#pragma once

#include <optional>
#include <string>

namespace ludo {

// The game as a program on a desktop: its command line, its window, and the frames until the player closes it.
class Program {
 public:
  // Runs the program and returns its exit code.
  static int Run(int count, char** arguments);

 private:
  struct Options {
    std::string dataFolder;
    int width = 1080, height = 1920;
    std::string server;  // empty for the embedded one
    bool isOffline = false;
    std::string link;  // the invitation link with which the game is opened
  };
  // Reads the command line. Returns none when the program is not to run, after printing the error or the help.
  static std::optional<Options> Read(int count, char** arguments, int& exitCode);
  static int Play(const Options& options);
};

}  // namespace ludo
