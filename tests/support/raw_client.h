#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "platform/base/secrets.h"
#include "platform/realtime/room_options.h"
#include "platform/realtime/rooms_enums.h"
#include "platform/realtime/wire.h"
#include "platform/web/http.h"

namespace ludo {

// A player as a server knows them.
struct Identity {
  std::string publicId;
  std::string secret = Secrets::New();
  std::string Id() const { return "id-" + publicId; }
};

// A connection to a port of this machine that says exactly what it is told to, and shares no code with the game's. Nothing waits longer
// than half a minute.
class RawClient {
 public:
  // With an `address` it poses as a proxy's client from there. From one of this machine's own (127.0.x.y) it really comes.
  explicit RawClient(uint16_t port, std::string address = "");
  RawClient(const RawClient&) = delete;
  ~RawClient();

  int Socket() const { return socket; }
  // False once the other end has gone.
  bool Write(std::string_view bytes);
  void StopWriting();
  // Reads to the end, and says whether that came.
  bool WaitForEnd();

  // --- HTTP; the status is 0 without an answer ---
  std::string Request(const std::string& path, const std::string& secret, const std::string& body = "") const;
  HttpResponse ReadResponse();
  HttpResponse Ask(const std::string& path, const std::string& secret, const std::string& body = "");
  // Makes the player, or fetches them.
  HttpResponse GetUser(const Identity& who) { return Ask(PathOf(who), who.secret); }
  // Where the backend tells of this player.
  static std::string PathOf(const Identity& who) { return "/api/users/get_user?userId=" + who.Id() + "&userPublicId=" + who.publicId; }

  // --- WebSocket ---
  bool Upgrade(const std::string& path, const std::string& secret);
  static std::string Frame(std::string_view payload);
  bool Send(const RoomsMessage& message) { return Write(Frame(wire::Bytes(message))); }
  bool Send(const ChatMessage& message) { return Write(Frame(wire::Bytes(message))); }
  // Takes in what the socket has, waiting for something or not. False at the end.
  bool Fill(bool waits = true);
  // Whether something has arrived that wasn't taken in, or the end.
  bool HasNews() const;
  // Drops what was taken in and not read.
  void Forget() { input.clear(); }
  // The next message of those taken in.
  template <class Message>
  bool Next(Message& message) {
    if (unread.empty() && !NextFrame()) return false;
    if (!wire::Read(unread, message)) throw std::runtime_error("the server has sent something unreadable");
    return true;
  }
  // Passes over all others but `Disconnected`, which also stands, without a reason, for an end without a word.
  template <class Kind, class Message = std::conditional_t<std::is_same_v<Kind, ChatMessage::Kind>, ChatMessage, RoomsMessage>>
  Message Await(Kind kind) {
    do {
      for (Message message; Next(message);)
        if (message.kind == kind || message.kind == Kind::Disconnected) return message;
    } while (Fill());
    return {Kind::Disconnected};
  }

  // Each gives the reason why it was refused, or `None`.
  EDisconnectionReason ConnectToRooms(const Identity& who);
  // By name, as the service has told it then.
  const std::string& ServiceMemory() const { return serviceMemory; }
  EDisconnectionReason ConnectToChat(const Identity& who);
  static RoomsMessage Greeting(const std::string& userId);
  // Both give `EnteredRoom`, or `Disconnected`.
  RoomsMessage CreateRoom(const std::string& name, const NetworkRoomOptions& options = {.PlayerTtl = -1, .EmptyRoomTtl = 300'000});
  RoomsMessage JoinRoom(const std::string& name);

 private:
  bool NextFrame();
  std::string Headers(const std::string& secret) const;

  int socket;
  std::string address, serviceMemory, input, frame;
  std::string_view unread;  // of `frame`
};

}  // namespace ludo
