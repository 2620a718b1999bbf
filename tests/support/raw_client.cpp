/*
 * Speaks HTTP and WebSocket over a plain blocking socket, so that its user decides which bytes go
 * out and when. Fill appends what arrives to `input`; ReadResponse and NextFrame cut whole
 * responses and frames off its front and leave the rest for the next call. A WebSocket connection
 * begins with Upgrade, then a greeting whose answer tells whether the service accepts the player,
 * and then messages about rooms or chat.
 */
#include "support/raw_client.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/room/ludo_network_game_settings.h"
#include "platform/base/gzip.h"

namespace ludo {
namespace {

// An answer of another kind gives its number as the reason. With number 0 it counts as Exception,
// so it can't pass for a success.
template <class Message>
EDisconnectionReason RefusalIn(const Message& answer) {
  if (answer.kind == Message::Kind::Connected) return EDisconnectionReason::None;
  return answer.number ? static_cast<EDisconnectionReason>(answer.number) : EDisconnectionReason::Exception;
}

}  // namespace

RawClient::RawClient(uint16_t port, std::string address)
    : socket(::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)), address(std::move(address)) {
  const int on = 1;
  // After 30 s without progress, recv and send give up with EAGAIN instead of blocking forever.
  const timeval patience{.tv_sec = 30};
  setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
  for (int way : {SO_RCVTIMEO, SO_SNDTIMEO}) setsockopt(socket, SOL_SOCKET, way, &patience, sizeof patience);
  // A loopback address becomes the real source of the connection. It is then cleared, so that
  // Headers doesn't send it as X-Real-IP too, as it does with other addresses.
  if (this->address.starts_with("127.")) {
    const sockaddr_in own{.sin_family = AF_INET, .sin_addr = {inet_addr(this->address.c_str())}};
    // Leaves the choice of the source port to connect, so bind doesn't reserve one for this
    // address alone.
    setsockopt(socket, IPPROTO_IP, IP_BIND_ADDRESS_NO_PORT, &on, sizeof on);
    (void)bind(socket, reinterpret_cast<const sockaddr*>(&own), sizeof own);
    this->address.clear();
  }
  const sockaddr_in server{.sin_family = AF_INET, .sin_port = htons(port), .sin_addr = {htonl(INADDR_LOOPBACK)}};
  // If this fails, the first write fails too.
  (void)connect(socket, reinterpret_cast<const sockaddr*>(&server), sizeof server);
}

RawClient::~RawClient() { close(socket); }

// MSG_NOSIGNAL turns a write to a closed connection into a false result instead of a SIGPIPE that
// would end the program.
bool RawClient::Write(std::string_view bytes) { return send(socket, bytes.data(), bytes.size(), MSG_NOSIGNAL) == std::ssize(bytes); }

void RawClient::StopWriting() { shutdown(socket, SHUT_WR); }

// False means the end, an error or, when waiting, the timeout. Without waiting, having nothing to
// read yet is no failure.
bool RawClient::Fill(bool waits) {
  char bytes[1 << 15];
  const ssize_t count = recv(socket, bytes, sizeof bytes, waits ? 0 : MSG_DONTWAIT);
  if (count > 0) input.append(bytes, static_cast<size_t>(count));
  return count > 0 || (count < 0 && !waits && errno == EAGAIN);
}

// Peeking leaves the byte for Fill. An orderly end by the server counts as news too, as recv then
// returns 0.
bool RawClient::HasNews() const {
  char next;
  return recv(socket, &next, 1, MSG_PEEK | MSG_DONTWAIT) >= 0;
}

bool RawClient::WaitForEnd() {
  // An orderly end leaves errno alone, so an older EAGAIN would look like a timeout.
  errno = 0;
  while (Fill()) input.clear();
  return errno != EAGAIN;
}

// --- HTTP ---

std::string RawClient::Headers(const std::string& secret) const {
  // The blank line that ends the headers is left to the callers, who may add fields first.
  return " HTTP/1.1\r\nHost: test\r\nludo-device: " + secret + "\r\n" + (address.empty() ? "" : "X-Real-IP: " + address + "\r\n");
}

std::string RawClient::Request(const std::string& path, const std::string& secret, const std::string& body) const {
  if (body.empty()) return "GET " + path + Headers(secret) + "\r\n";
  return "POST " + path + Headers(secret) + "Content-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
}

HttpResponse RawClient::ReadResponse() {
  while (input.find("\r\n\r\n") == input.npos)
    if (!Fill()) return {};
  // A missing field is npos, and one found in the body lies behind `head`; both give length 0.
  const size_t head = input.find("\r\n\r\n") + 4, field = input.find("Content-Length: ");
  const size_t length = field < head ? std::stoul(input.substr(field + 16, 12)) : 0;
  while (input.size() < head + length)
    if (!Fill()) return {};
  HttpResponse response{.code = std::stoi(input.substr(9, 3)), .body = input.substr(head, length)};
  if (input.find("Content-Encoding: gzip") < head)
    response.body = DecompressGzip({reinterpret_cast<const uint8_t*>(response.body.data()), length}, 100 << 20);
  // What follows stays for the next call, such as frames that came right behind the answer to
  // Upgrade.
  input.erase(0, head + length);
  return response;
}

HttpResponse RawClient::Ask(const std::string& path, const std::string& secret, const std::string& body) {
  Write(Request(path, secret, body));
  return ReadResponse();
}

// --- WebSocket ---

bool RawClient::Upgrade(const std::string& path, const std::string& secret) {
  Write("GET " + path + Headers(secret) + "Upgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Version: 13\r\n" +
        "Sec-WebSocket-Key: AAAAAAAAAAAAAAAAAAAAAA==\r\nSec-WebSocket-Protocol: " + wire::Protocol + "\r\n\r\n");
  return ReadResponse().code == 101;
}

std::string RawClient::Frame(std::string_view payload) {
  const int lengthBytes = payload.size() < 126 ? 0 : payload.size() < 65536 ? 2 : 8;
  // 0x82 starts a whole binary message, and 128 is the mask bit that clients must set. For 300
  // bytes the second byte is 128 | 126 = 254, and the length follows as 1 and 44, high byte first.
  std::string bytes{'\x82', static_cast<char>(128 | (lengthBytes == 0 ? payload.size() : lengthBytes == 2 ? 126 : 127))};
  for (int i = lengthBytes; i-- > 0;) bytes += static_cast<char>(payload.size() >> (8 * i));
  return bytes.append(4, '\0').append(payload);  // a mask that changes nothing
}

// Looks only at `input` and never reads the socket. An incomplete frame stays there untouched, so
// the call can be repeated after Fill.
bool RawClient::NextFrame() {
  while (input.starts_with(std::string_view("\x8a\0", 2))) input.erase(0, 2);  // pongs
  if (input.size() < 2 || input[0] != '\x82') return false;
  // The server doesn't mask, so this byte is the length itself up to 125; 126 and 127 announce 2
  // or 8 bytes of length.
  const size_t head = input[1] < 126 ? 2 : input[1] == 126 ? 4 : 10;
  if (input.size() < head) return false;
  size_t length = head == 2 ? static_cast<size_t>(input[1]) : 0;
  for (size_t i = 2; i < head; i++) length = length << 8 | static_cast<uint8_t>(input[i]);
  if (input.size() < head + length) return false;
  unread = frame.assign(input, head, length);
  input.erase(0, head + length);
  return true;
}

RoomsMessage RawClient::Greeting(const std::string& userId) {
  static const std::string version = LudoNetworkGameSettings::Load()->AppVersion;  // the version of the players whom this client meets
  return {.kind = RoomsMessage::Kind::Connect,
          .table = {{"appId", "ludo"}, {"appVersion", version}, {"region", "local"}, {"userId", userId}}};
}

EDisconnectionReason RawClient::ConnectToRooms(const Identity& who) {
  if (!Upgrade("/rooms/local", who.secret)) return EDisconnectionReason::ExceptionOnConnect;
  Send(Greeting(who.publicId));
  const RoomsMessage answer = Await(RoomsMessage::Kind::Connected);
  // Kept whatever the answer is, so a refusal replaces the earlier value too.
  serviceMemory = answer.text;
  return RefusalIn(answer);
}

EDisconnectionReason RawClient::ConnectToChat(const Identity& who) {
  if (!Upgrade("/chat/local", who.secret)) return EDisconnectionReason::ExceptionOnConnect;
  Send(ChatMessage{.kind = ChatMessage::Kind::Connect, .user = who.publicId});
  return RefusalIn(Await(ChatMessage::Kind::Connected));
}

// Sends both messages before it waits for the answer to the first.
RoomsMessage RawClient::CreateRoom(const std::string& name, const NetworkRoomOptions& options) {
  Send(RoomsMessage{.kind = RoomsMessage::Kind::CreateRoom, .text = name, .table = options.ToProperties()});
  Send(RoomsMessage{RoomsMessage::Kind::Settled});
  return Await(RoomsMessage::Kind::EnteredRoom);
}

RoomsMessage RawClient::JoinRoom(const std::string& name) {
  Send(RoomsMessage{.kind = RoomsMessage::Kind::JoinRoom, .text = name});
  return Await(RoomsMessage::Kind::EnteredRoom);
}

}  // namespace ludo
