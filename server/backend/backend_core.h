#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/web/http.h"

namespace ludo {

class BackendContent;
class Database;
namespace backend {
class Call;
struct PhraseCheck;
enum class Standing;
}  // namespace backend

// The game's backend without its sockets: players, accounts, friends, content and the stand-in log-in. A request goes in and its answer
// comes out; what the request changed is in the database by then, whole or not at all. It knows no engine and shares nothing that changes,
// so any thread may use it, one at a time. Its owner has to limit how often a client may ask.
class BackendCore {
 public:
  static constexpr int64_t DefaultMaxDataBytes = int64_t{8} << 30;
  struct Options {
    std::shared_ptr<const BackendContent> content;
    std::function<int64_t()> clock;  // microseconds since 1970 in UTC
    // Holds the database and, below "pictures", what the server publishes. Without one everything lives in memory.
    std::filesystem::path dataFolder;
    int64_t maxDataBytes = DefaultMaxDataBytes;  // of the database
  };
  static constexpr const char* DatabaseName = "backend.db";
  // Longer addresses and bodies are refused, so a server can stop reading there.
  static constexpr size_t MaxUrlBytes = 1024, MaxBodyBytes = 256 * 1024;

  // Throws DataError when the database is damaged, and StorageError when it can't be opened.
  explicit BackendCore(Options options);
  ~BackendCore();

  // Serves this content from now on.
  void Use(std::shared_ptr<const BackendContent> content);
  // After a start on a full disk, no other program can read the database. Call this now and then, so that backups work again once there is
  // room.
  void LetBackupsIn();

  // `request.url` begins with its path. Never throws: a fault of the backend's own is logged and answered with status 500.
  // `address` tells clients apart where it matters; it is empty for those on this machine.
  HttpResponse Handle(const HttpRequest& request, std::string_view address = {}, const backend::PhraseCheck* check = nullptr);
  // Signing in needs a long computation. To answer other requests meanwhile, the server can carry out the returned check on another thread,
  // and then pass it to `Handle`. Null when the request needs no such check.
  std::shared_ptr<backend::PhraseCheck> PhraseToCheck(const HttpRequest& request, std::string_view address);

  // Whether the player with this public id is open on this device. Rooms and chat ask this before they let a device speak for a player.
  bool MaySpeakAs(std::string_view deviceSecret, std::string_view publicId);
  // Whether this player is a regular, who has come back on another day. The server keeps capacity for regulars that strangers can't use up.
  bool IsRegular(std::string_view publicId);
  // What the player who is open on this device is: a regular, a newcomer or nobody. The second function gives the devices of all regulars,
  // by the hashes of their secrets.
  backend::Standing StandingOf(std::string_view deviceSecret);
  std::vector<std::string> DevicesOfRegulars();

 private:
  struct Parts;

  HttpResponse Route(const HttpRequest& request, std::string_view address, const backend::PhraseCheck* check);
  HttpResponse CarryOut(const backend::Call& call, const std::function<HttpResponse(const backend::Call&)>& answer);
  HttpResponse Picture(std::string_view name) const;

  Options options;
  std::unique_ptr<Database> database;
  std::unique_ptr<Parts> parts;
};

}  // namespace ludo
