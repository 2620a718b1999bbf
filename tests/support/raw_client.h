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

// The id and the secret by which a server recognises a player.
struct Identity {
  std::string publicId;
  std::string secret = Secrets::New();
  std::string Id() const { return "id-" + publicId; }
};

// A connection to a port of this machine that sends exactly what it is told to. It shares no code with the game's own connections. No call
// waits longer than half a minute.
class RawClient {
 public:
  // With an `address`, it pretends to be a client at that address behind a proxy. If it is one of this machine's own (127.0.x.y), the
  // connection really comes from there.
  explicit RawClient(uint16_t port, std::string address = "");
  RawClient(const RawClient&) = delete;
  ~RawClient();

  int Socket() const { return socket; }
  // False once the other end has gone.
  bool Write(std::string_view bytes);
  void StopWriting();
  // Reads until the other end closes the connection. False if that doesn't happen in time.
  bool WaitForEnd();

  // --- HTTP; the status is 0 without an answer ---
  std::string Request(const std::string& path, const std::string& secret, const std::string& body = "") const;
  HttpResponse ReadResponse();
  HttpResponse Ask(const std::string& path, const std::string& secret, const std::string& body = "");
  // Creates the player, or gets their record.
  HttpResponse GetUser(const Identity& who) { return Ask(PathOf(who), who.secret); }
  // The path of the request for this player's record.
  static std::string PathOf(const Identity& who) { return "/api/users/get_user?userId=" + who.Id() + "&userPublicId=" + who.publicId; }

  // --- WebSocket ---
  bool Upgrade(const std::string& path, const std::string& secret);
  static std::string Frame(std::string_view payload);
  bool Send(const RoomsMessage& message) { return Write(Frame(wire::Bytes(message))); }
  bool Send(const ChatMessage& message) { return Write(Frame(wire::Bytes(message))); }
  // Reads what has arrived. If `waits`, waits until something has. False when the connection has ended.
  bool Fill(bool waits = true);
  // Whether something has arrived that `Fill` hasn't read yet, or the connection has ended.
  bool HasNews() const;
  // Drops what `Fill` has read.
  void Forget() { input.clear(); }
  // Takes the next message from what `Fill` has read.
  template <class Message>
  bool Next(Message& message) {
    if (unread.empty() && !NextFrame()) return false;
    if (!wire::Read(unread, message)) throw std::runtime_error("the server has sent something unreadable");
    return true;
  }
  // Skips all other messages. Returns `Disconnected` instead if that comes first, or (without a reason) if the connection ends.
  template <class Kind, class Message = std::conditional_t<std::is_same_v<Kind, ChatMessage::Kind>, ChatMessage, RoomsMessage>>
  Message Await(Kind kind) {
    do {
      for (Message message; Next(message);)
        if (message.kind == kind || message.kind == Kind::Disconnected) return message;
    } while (Fill());
    return {Kind::Disconnected};
  }

  // Both return the reason why the connection was refused, or `None`.
  EDisconnectionReason ConnectToRooms(const Identity& who);
  // The name of the service's memory, as reported by the last `ConnectToRooms`.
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
  std::string_view unread;  // the part of `frame` that hasn't been read
};

}  // namespace ludo
