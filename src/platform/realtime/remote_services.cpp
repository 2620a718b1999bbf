/*
 * Carries rooms and chat messages over web sockets to the server of a region. The shared transport
 * opens the socket, encodes what is sent, and on each `Receive` decodes the frames into an inbox;
 * failures also end up there, as a disconnection message with a reason. The rooms transport can
 * also search for a region by probing all of them, and the chat transport follows the region that
 * rooms last opened.
 */
#include "platform/realtime/remote_services.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "platform/base/unicode.h"
#include "platform/device/device.h"
#include "platform/realtime/rooms_enums.h"
#include "platform/realtime/wire.h"
#include "platform/web/web_socket.h"

namespace ludo {

// What the connections to rooms and chat have in common.
template <class Interface, class Message>
class RemoteServices::Transport : public Interface {
 public:
  explicit Transport(std::shared_ptr<RemoteServices> services) : services(std::move(services)) {}

  void Close() override {
    socket.reset();
    inbox.clear();
  }

  void Send(Message message) override {
    std::string bytes = wire::Bytes(message);
    if (socket) socket->Send(std::move(bytes));
  }

  std::vector<Message> Receive() override {
    // After a failed opening there is no socket, but the inbox holds the reason.
    if (!socket) return std::exchange(inbox, {});
    const WebSocket::News news = socket->Receive();
    // Frames are read before the state is checked, so messages that came before a break aren't
    // lost. If one of them ends the connection, the socket is gone, and no second disconnection is
    // added below.
    for (const std::string& frame : news.frames) Take(frame);
    // When a connection breaks, the game tries to return to its match at once. A connection that was never open must give another reason,
    // so that the game doesn't do this.
    if (socket && news.state > WebSocket::State::Open)
      End(isConnected                                    ? Reason::Exception
          : news.state == WebSocket::State::HostUnknown  ? Reason::DnsExceptionOnConnect
          : news.state == WebSocket::State::ClientTooOld ? Reason::GameTooOld
          : news.state == WebSocket::State::ServerTooOld ? Reason::ServiceTooOld
                                                         : Reason::ExceptionOnConnect);
    return std::exchange(inbox, {});
  }

 protected:
  void OpenAt(const std::string& service, const std::string& token) {
    Close();
    // A value left from an earlier connection would make a failed attempt look like a broken
    // connection.
    isConnected = false;
    // The regions and the device secret are asked for anew at each opening, so a change of either
    // takes effect with the next one.
    const std::vector<Region> regions = services->regions();
    const auto region = std::ranges::find_if(regions, [&](const Region& one) { return EqualsIgnoringCase(one.token, token); });
    if (region == regions.end()) return End(Reason::InvalidRegion);
    if (Device::Network() == Reachability::NotReachable) return End(Reason::ExceptionOnConnect);
    // For the service `rooms` and the token `EU`, the path ends in `/rooms/eu`.
    socket.emplace(WebSocket::Options{.url = region->server + "/" + service + "/" + Http::Escape(ToLowerAscii(token)),
                                      .protocol = wire::Protocol,
                                      .headers = {{"ludo-device", services->deviceSecret()}},
                                      .maxFrameBytes = wire::MaxFrameToClient});
  }

  const std::shared_ptr<RemoteServices> services;

 private:
  using Reason = EDisconnectionReason;

  void Take(std::string_view frame) {
    // A frame can hold several messages. Once the socket is gone, the rest of this frame and all
    // later ones are skipped.
    for (Message message; socket && !frame.empty();) {
      if (!wire::Read(frame, message)) return End(Reason::DisconnectByServerReasonUnknown);
      // What counts is the service's `Connected` message, not the open socket. A break before this
      // message is reported as a failure to connect.
      isConnected |= message.kind == Message::Kind::Connected;
      if (message.kind == Message::Kind::Disconnected) socket.reset();
      inbox.push_back(std::move(message));
    }
  }

  void End(Reason reason) {
    socket.reset();
    // Added behind what has already been read, so the client handles those messages first.
    inbox.push_back({.kind = Message::Kind::Disconnected, .number = static_cast<int32_t>(reason)});
  }

  std::optional<WebSocket> socket;
  std::vector<Message> inbox;
  bool isConnected = false;
};

class RemoteServices::RoomsTransport final : public Transport<IRoomsTransport, RoomsMessage> {
 public:
  using Transport::Transport;

  void FindRegions() override {
    probes.emplace();
    for (const Region& region : services->regions())
      probes->emplace_back(region.token, Http::Send({.url = region.server + "/generate_204", .timeoutSeconds = 5}));
  }

  void Open(const std::string& region) override { OpenAt("rooms", services->regionOfRooms = region); }
  // Does nothing, because `Send` holds nothing back.
  void Flush() override {}

  std::vector<RoomsMessage> Receive() override {
    std::vector<RoomsMessage> messages = Transport::Receive();
    if (std::optional<std::string> best = BestRegion()) {
      // Ends the search, so that its result is given only once. `Close` doesn't touch the probes,
      // so a search goes on while connections come and go.
      probes.reset();
      messages.push_back({.kind = RoomsMessage::Kind::Regions, .text = std::move(*best)});
    }
    return messages;
  }

 private:
  // The first region that has answered. An empty text when all have failed; none while the answer is open.
  std::optional<std::string> BestRegion() {
    if (!probes) return std::nullopt;
    // Goes through the regions in their given order: if two have answered since the last call, the
    // one listed first wins. A completed request with any code other than 204 counts as failed.
    for (auto& [token, answer] : *probes)
      if (answer.IsCompleted() && answer.Result().code == 204) return token;
    // Also true when there are no regions at all, so such a search ends at once.
    const bool haveFailed = std::ranges::all_of(*probes, [](const auto& probe) { return probe.second.IsCompleted(); });
    return haveFailed ? std::optional<std::string>("") : std::nullopt;
  }

  std::optional<std::vector<std::pair<std::string, Task<HttpResponse>>>> probes;
};

class RemoteServices::ChatTransport final : public Transport<IChatTransport, ChatMessage> {
 public:
  using Transport::Transport;

  // The region given here only matters while no region has been opened for rooms.
  void Open(const std::string& region) override { OpenAt("chat", services->regionOfRooms.empty() ? region : services->regionOfRooms); }
};

RemoteServices::RemoteServices(std::function<std::vector<Region>()> regions, std::function<std::string()> deviceSecret)
    : regions(std::move(regions)), deviceSecret(std::move(deviceSecret)) {}

// Each transport shares ownership of the services, which therefore live as long as their last
// transport.
std::unique_ptr<IRoomsTransport> RemoteServices::MakeRoomsTransport() { return std::make_unique<RoomsTransport>(shared_from_this()); }
std::unique_ptr<IChatTransport> RemoteServices::MakeChatTransport() { return std::make_unique<ChatTransport>(shared_from_this()); }

}  // namespace ludo
