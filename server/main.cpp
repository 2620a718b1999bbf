/*
 * Starts the server: reads the options, loads the content, picks a region, locks the data folder
 * and runs the web server until it stops. main sets up signals, file rights and the log before it
 * reads the options, then calls ServeOnceThereIsRoom, which tries Serve again while the disk is
 * full. Errors reach main as exceptions and become exit codes.
 */
#include <sys/stat.h>

#include <algorithm>
#include <charconv>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <thread>

#include "platform/base/errors.h"
#include "platform/base/log.h"
#include "platform/base/unicode.h"
#include "platform/storage/disk.h"
#include "platform/storage/folder_lock.h"
#include "server/installed_content.h"
#include "server/services.h"

namespace ludo {
namespace {

constexpr const char* Help = R"(ludo-server: the game's backend, rooms and chat on one port.

  --listen HOST:PORT   an IP address and a port, 0 for any free one; without it 127.0.0.1:7450
  --data FOLDER        where players and running matches are kept; without it ~/.local/share/ludo-server
  --data-limit MB      how large their database may grow; without it 8192
  --region NAME        the token of the region whose rooms are here; without it the first that has no server of its own
  --home URL           serve only rooms and chat, to the players of the ludo-server at this address
)";

// An empty region stands for the first one in the configuration, and an empty home means that this
// server keeps the players itself.
struct Arguments {
  std::string host = "127.0.0.1";
  uint16_t port = 7450;
  std::filesystem::path dataFolder;
  int64_t maxDataBytes = BackendCore::DefaultMaxDataBytes;
  std::string region, home;
};

std::filesystem::path DefaultDataFolder() {
  if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data) return std::filesystem::path(data) / "ludo-server";
  const char* home = std::getenv("HOME");
  return std::filesystem::path(home ? home : ".") / ".local/share/ludo-server";
}

// Splits at the last colon, so that an IPv6 address keeps its own: [::1]:7450 gives the host ::1
// and the port 7450. Without a colon the port is empty and refused, as is one above 65535, which
// doesn't fit.
void ReadEndpoint(std::string_view text, Arguments& arguments) {
  const size_t colon = text.rfind(':');
  const std::string_view port = colon == text.npos ? "" : text.substr(colon + 1);
  const auto [end, error] = std::from_chars(port.data(), port.data() + port.size(), arguments.port);
  if (error != std::errc() || end != port.data() + port.size()) throw ArgumentError("An address to listen on looks like 0.0.0.0:7450.");
  arguments.host = text.substr(0, colon);
  std::erase_if(arguments.host, [](char c) { return c == '[' || c == ']'; });
}

int64_t ReadMegabytes(std::string_view text) {
  int32_t megabytes = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), megabytes);
  // The error code needs no look: from_chars leaves the number at 0 when there are no digits or it
  // overflows.
  if (megabytes <= 0 || end != text.data() + text.size()) throw ArgumentError("A limit is a whole number of megabytes.");
  return int64_t{megabytes} << 20;
}

Arguments ReadArguments(const std::vector<std::string>& words) {
  Arguments arguments{.dataFolder = DefaultDataFolder()};
  for (size_t i = 0; i < words.size(); i += 2) {
    if (i + 1 == words.size()) throw ArgumentError("\"" + words[i] + "\" is no option, or its value is missing.");
    const std::string &name = words[i], &value = words[i + 1];
    if (name == "--listen") {
      ReadEndpoint(value, arguments);
    } else if (name == "--data") {
      arguments.dataFolder = value;
    } else if (name == "--data-limit") {
      arguments.maxDataBytes = ReadMegabytes(value);
    } else if (name == "--region") {
      arguments.region = value;
    } else if (name == "--home") {
      if (!value.starts_with("http://") && !value.starts_with("https://"))
        throw ArgumentError("A server's address begins with http:// or https://.");
      // Cuts slashes off the end, so that a path that begins with one can be added.
      arguments.home = value.substr(0, value.find_last_not_of('/') + 1);
    } else {
      throw ArgumentError("There is no option \"" + name + "\".");
    }
  }
  return arguments;
}

int64_t UtcMicros() { return std::chrono::system_clock::now().time_since_epoch() / std::chrono::microseconds(1); }

// Prints only information, because the log itself writes warnings and errors to standard error.
void PrintNews(LogLevel level, const std::string& line) {
  if (level != LogLevel::Info) return;
  std::puts(line.c_str());
  // Into a pipe or file, output is buffered in blocks, so without this a line could appear much
  // later.
  std::fflush(stdout);
}

void Serve(const Arguments& arguments) {
  const InstalledContent installed(arguments.dataFolder);
  const auto content = installed.ReadForStart();
  const auto& regions = content->Regions();
  const auto region = std::ranges::find_if(
      regions, [&](const std::string& token) { return arguments.region.empty() || EqualsIgnoringCase(token, arguments.region); });
  if (region == regions.end()) throw ArgumentError("The configuration has no region \"" + arguments.region + "\".");
  const bool isHome = arguments.home.empty();
  // A server with another home uses a folder for its region, so servers for several regions can
  // share a data folder without contending for one lock.
  const std::filesystem::path folder = isHome ? arguments.dataFolder : arguments.dataFolder / *region;
  // Made before the web server and the services, so it is released after them.
  std::optional<FolderLock> lock;
  try {
    lock.emplace(folder);
  } catch (const StorageError& error) {
    // The home server can't do without the folder. Other servers go on, with an empty path in
    // place of the rooms file.
    if (isHome) throw;
    Log::Warning(std::string(error.what()) + " (so matches here end with this program)");
  }

  WebServer web(arguments.host, arguments.port);
  Services services(web, {*region,
                          arguments.home,
                          {content, UtcMicros, arguments.dataFolder, arguments.maxDataBytes},
                          lock ? folder / RoomsFile::Name : std::filesystem::path(),
                          [installed] { return installed.Read(); }});
  const std::string host = arguments.host.find(':') == std::string::npos ? arguments.host : "[" + arguments.host + "]";
  Log::Info("Region " + *region + ", with the players of " + (isHome ? arguments.dataFolder.string() : arguments.home));
  Log::Info("Ready: --server http://" + host + ":" + std::to_string(web.Port()));
  web.Run(services);
}

// A new server waits until the disk has room. A server that already has data starts even on a full disk.
void ServeOnceThereIsRoom(const Arguments& arguments) {
  for (;;) {
    try {
      return Serve(arguments);
    } catch (const StorageError& error) {
      // With room on the disk, the failure has another cause, which waiting wouldn't cure.
      if (Disk::HasRoom(arguments.dataFolder / BackendCore::DatabaseName)) throw;
      Log::Warning(std::string(error.what()) + " (tried again every ten seconds)");
    }
    std::this_thread::sleep_for(std::chrono::seconds(10));
  }
}

}  // namespace
}  // namespace ludo

int main(int count, char** words) {
  using namespace ludo;
  if (count == 2 && std::string_view(words[1]) == "--help") return std::fputs(Help, stdout) < 0;
  // Writing to a connection that the other side has closed now gives an error instead of ending
  // the program.
  std::signal(SIGPIPE, SIG_IGN);
  // Files made from here on are closed to other users: 0666 becomes 0600.
  umask(0077);
  Log::ShowTime();
  Log::Listen(PrintNews);
  try {
    ServeOnceThereIsRoom(ReadArguments({words + 1, words + count}));
  } catch (const ArgumentError& error) {
    // An unknown region ends here too, since Serve can tell only after loading the content.
    std::fprintf(stderr, "%s\nludo-server --help lists the options.\n", error.what());
    return 2;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
  Log::Info("Stopped");
  return 0;
}
