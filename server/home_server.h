#pragma once

#include <memory>
#include <string>

namespace ludo {

// The server that keeps the players, as seen from one that serves only a region's rooms and chat. For one thread, which it blocks.
class HomeServer {
 public:
  // Answers 204 when the device in the header "ludo-device" is that of the player in the header "ludo-player", else 403.
  static constexpr const char* Path = "/may_speak";

  explicit HomeServer(const std::string& url);

  // As `BackendCore::MaySpeakAs`. Throws std::runtime_error when the server doesn't say.
  bool MaySpeakAs(const std::string& deviceSecret, const std::string& publicId);

 private:
  std::unique_ptr<void, void (*)(void*)> transfer;  // kept, and with it the connection
};

}  // namespace ludo
