#pragma once

#include <optional>
#include <string>

namespace ludo {

// The game as a program on a desktop: its command line, its window, and the frames until the player closes it.
class Program {
 public:
  // The exit code of the program.
  static int Run(int count, char** arguments);

 private:
  struct Options {
    std::string dataFolder;
    int width = 1080, height = 1920;
    std::string server;  // empty for the embedded one
    bool isOffline = false;
    std::string link;  // the invitation link with which the game is opened
  };
  // None when the program is not to run. It has then printed what is wrong or what was asked for.
  static std::optional<Options> Read(int count, char** arguments, int& exitCode);
  static int Play(const Options& options);
};

}  // namespace ludo
