#include "server/web_server.h"

#include <sys/resource.h>

#include <algorithm>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/signal_set.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http/parser.hpp>
#include <boost/beast/http/string_body.hpp>
#include <boost/beast/websocket/stream.hpp>
#include <optional>
#include <thread>
#include <unordered_map>
#include <unordered_set>

#include "platform/base/guard.h"
#include "platform/realtime/wire.h"
#include "server/backend/backend_core.h"
#include "server/web_socket_frames.h"

namespace ludo {

namespace asio = boost::asio;
namespace http = boost::beast::http;
namespace websocket = boost::beast::websocket;

namespace {

using namespace std::chrono_literals;
using Error = boost::system::error_code;
using Socket = asio::basic_stream_socket<asio::ip::tcp, asio::io_context::executor_type>;
using Acceptor = asio::basic_socket_acceptor<asio::ip::tcp, asio::io_context::executor_type>;
using Time = std::chrono::steady_clock;

constexpr size_t MaxConnections = 50'000, MostAtTheDoor = 64, MaxOwnConnections = 16, MaxHeadBytes = 4096, MaxFields = 100;
// The most that may wait for one client, and the most that all connections together may hold in their buffers.
constexpr size_t MaxQueuedBytes = 1 << 20, MaxHeldBytes = 96 << 20, KeptBufferBytes = 4096;
// A WebSocket reads into a short buffer. If that gets full, the next read uses a long one.
constexpr size_t ShortReadBytes = 1536, LongReadBytes = 16 << 10;
constexpr auto HeadTime = 10s, BodyTime = 30s, AnswerTime = 60s, GoodbyeTime = 2s;
constexpr std::chrono::milliseconds TickTime = 200ms, WaitingTime = 2s, WarningTime = 60s;
static_assert(MaxQueuedBytes <= wire::MaxFrameToClient);

size_t RaiseFileLimit() {
  rlimit files{};
  getrlimit(RLIMIT_NOFILE, &files);
  files.rlim_cur = files.rlim_max;
  setrlimit(RLIMIT_NOFILE, &files);
  return files.rlim_cur;
}

// A client with an IPv6 address can use all addresses of its /64, so these count as one. Programs on this machine have no address. Only
// tests come from 127.0.0.2 and its like, and these count as strangers.
WebServer::Client ClientAt(asio::ip::address address) {
  if (address.is_v6() && address.to_v6().is_v4_mapped()) address = make_address_v4(asio::ip::v4_mapped, address.to_v6());
  if (address == asio::ip::address_v4::loopback() || address == asio::ip::address_v6::loopback()) return {};
  if (address.is_v6()) {
    auto bytes = address.to_v6().to_bytes();
    std::fill(bytes.begin() + 8, bytes.end(), 0);
    address = asio::ip::address_v6(bytes);
  }
  const std::string name = address.to_string();
  return {.address = name, .groups = GroupsOfAddress(name)};
}

HttpResponse Refusal(int code, std::string reason) {
  return {.code = code, .headers = {{"Content-Type", "text/plain"}}, .body = std::move(reason)};
}

frames::CloseStatus StatusOf(WebServer::Dismissal why) {
  using enum WebServer::Dismissal;
  using enum frames::CloseStatus;
  return why == Malformed ? ProtocolError : why == TooLarge ? TooBig : why == TooSlow ? PolicyViolation : GoingAway;
}

// A header field takes many times as much memory as its few bytes, so the number of fields has a limit, too.
class RequestParser : public http::request_parser<http::string_body> {
  void on_field_impl(http::field name, boost::beast::string_view written, boost::beast::string_view value, Error& error) override {
    if (is_header_done()) return;  // a field after a chunked body could replace one that was checked
    if (++fields > MaxFields) error = http::error::header_limit;
    get().insert(name, written, value);
  }
  size_t fields = 0;
};

}  // namespace

struct WebServer::State {
  struct Newcomer {
    Socket socket;
    asio::ip::address address;
  };

  void Accept();
  void LetIn(Error error);
  void Welcome(std::vector<Newcomer> newcomers, Error error);
  void Tick();
  void ShedLoad();
  bool MakeWay();
  void AwaitHangUp();
  void Flush();
  void Stop();
  Connection* Find(Id id);
  std::vector<std::shared_ptr<Connection>> All() const;

  asio::io_context io{1};
  // Accepting and closing connections takes longer than all else here, and thousands may come at once. So `door` has a thread of its own.
  asio::io_context door{1};
  asio::executor_work_guard<asio::io_context::executor_type> doorIsOpen{door.get_executor()};
  Acceptor acceptor{door};
  asio::steady_timer ticker{io};
  asio::signal_set signals{io, SIGTERM, SIGINT}, hangUps{io, SIGHUP};
  Handler* handler = nullptr;
  // Connections that are being accepted or closed need file handles, too.
  const size_t maxConnections = std::min(MaxConnections, RaiseFileLimit() - 64 - 4 * MostAtTheDoor);
  std::unordered_map<Id, std::shared_ptr<Connection>> connections;
  // The connections that have a deadline, or whose client reads too slowly. A tick looks only at these, because a walk over all players
  // would hold up the rooms.
  std::unordered_set<Id> watched;
  std::vector<std::shared_ptr<Connection>> unflushed, paused;
  SharesByGroup strangers, regulars;  // all connections; `regulars` has up to 16 of each regular's device
  std::unordered_map<std::string, size_t> ownConnections;
  Time::time_point nextLookAtWaiting, nextWarning;
  size_t heldBytes = 0, shedConnections = 0;
  Id lastId = 0;
  bool isAccepting = false, isStopping = false;
};

// The connection of one client. It brings any number of requests, one after the other, and the last one may turn it into a WebSocket.
class WebServer::Connection : public std::enable_shared_from_this<Connection> {
 public:
  Connection(State& server, Id id, Socket socket) : server(server), id(id), socket(std::move(socket)) {}

  void Start(const Client& peer) {
    server.watched.insert(id);
    isLocal = peer.address.empty();
    CountAs(peer);
    if (server.connections.size() > server.maxConnections && !server.MakeWay()) {
      constexpr std::string_view Full = "HTTP/1.1 503 Service Unavailable\r\nContent-Length: 0\r\nConnection: close\r\n\r\n";
      send(socket.native_handle(), Full.data(), Full.size(), MSG_DONTWAIT | MSG_NOSIGNAL);
      return MakeWay();
    }
    ReadHead();
  }

  void Answer(HttpResponse response) {
    isAsking = false;
    writing = "HTTP/1.1 " + std::to_string(response.code) + " " + std::string(obsolete_reason(http::int_to_status(response.code))) + "\r\n";
    for (auto& [name, value] : response.headers) writing += name + ": " + value + "\r\n";
    if (response.code != 204) writing += "Content-Length: " + std::to_string(response.body.size()) + "\r\n";
    writing += keepsAlive ? "\r\n" : "Connection: close\r\n\r\n";
    if (!isHead) writing += response.body;
    if (!server.isStopping) deadline = Time::now() + AnswerTime;
    async_write(socket, asio::buffer(writing), Then(&Connection::Answered));
    Recount();
  }

  void Send(std::string_view bytes) {
    if (isClosing || isOverrun) return;
    isOverrun = queued.size() + bytes.size() > MaxQueuedBytes;
    if (isOverrun) {
      server.watched.insert(id);  // the next tick dismisses it
      return queued.clear();
    }
    queued += bytes;
    Recount();
    WriteSoon();
  }

  void Close() {
    if (std::exchange(isClosing, true)) return;
    deadline = Time::now() + GoodbyeTime;
    server.watched.insert(id);
    WriteSoon();
  }

  void Flush() { Then (&Connection::Write)(); }
  void Resume() { Then (&Connection::SomeRead)(); }

  // Tells the handler if a client that waits for its turn has sent more. The server hasn't read that yet, so it asks the socket.
  void TellOfWaiting() {
    Error error;
    const size_t before = std::exchange(waitingBytes, socket.available(error));
    if (waitingBytes > before && !isClosing) server.handler->IsWaiting(id);
  }

  void Dismiss(Dismissal why) {
    isOverrun = false;
    if (isClosing) return;
    closeStatus = StatusOf(why);
    server.handler->Dismissed(id, why);
    Close();
  }

  void Stop() {
    if (isWebSocket) return Dismiss(Dismissal::Stopping);
    if (!isAsking && writing.empty()) return End();
    keepsAlive = false;
    deadline = Time::now() + GoodbyeTime;
  }

  void Check(Time::time_point now) {
    Recount();
    if (now > deadline) return End();
    if (isOverrun) Dismiss(Dismissal::TooSlow);
  }

  void Recount() {
    server.heldBytes -= countedBytes;
    countedBytes = input.capacity() + reader.HeldBytes() + queued.capacity() + writing.capacity() + askedBytes +
                   (parser ? parser->get().body().capacity() : 0);
    if (hasEnded) countedBytes = 0;
    server.heldBytes += countedBytes;
  }
  size_t CountedBytes() const { return countedBytes; }

  void Introduce(const std::string& own) {
    if (groups.empty() || isOwn) return;
    server.strangers.Set(groups, id, 0);
    groups.front() = own;
    server.strangers.Set(groups, id, 1);
  }

  void MakeWay() {
    server.handler->Displaced(client);
    End();
  }

  void End() {
    if (std::exchange(hasEnded, true)) return;
    const auto self = shared_from_this();
    asio::post(server.door, [closing = std::move(socket)] {});
    CountAs({});
    Recount();
    server.watched.erase(id);
    server.connections.erase(id);
    if (isAsking) server.handler->Abandoned(id);
    if (isWebSocket) Guarded("Server", [&] { server.handler->Closed(id); });
    if (server.isStopping && server.connections.empty()) server.io.stop();
  }

 private:
  // All operations of the library get a callback of this one type, so that each operation is compiled only once.
  struct Step {
    std::shared_ptr<Connection> connection;
    void (Connection::*next)(Error);

    void operator()(Error error = {}, size_t = 0) const {
      if (!connection->hasEnded && !Guarded("Server", [&] { ((*connection).*next)(error); })) connection->End();
      connection->Recount();
    }
  };
  Step Then(void (Connection::*next)(Error)) { return {shared_from_this(), next}; }

  SharesByGroup& Shares() { return isOwn ? server.regulars : server.strangers; }

  void CountAs(Client next) {
    if (!groups.empty()) Shares().Set(std::exchange(groups, {}), id, 0);
    if (const auto own = std::exchange(isOwn, false) ? server.ownConnections.find(client.device) : server.ownConnections.end();
        own != server.ownConnections.end() && --own->second == 0)
      server.ownConnections.erase(own);
    client = std::move(next);
    if (client.address.empty()) return;
    isOwn = !client.device.empty() && server.ownConnections[client.device] < MaxOwnConnections;
    if (isOwn) server.ownConnections[client.device]++;
    groups = client.groups;
    groups.insert(groups.begin(), isOwn ? client.device : "");
    Shares().Set(groups, id, 1);
  }

  // --- HTTP ---

  void ReadHead() {
    parser.emplace();
    parser->header_limit(MaxHeadBytes);
    parser->body_limit(BackendCore::MaxBodyBytes);
    deadline = Time::now() + HeadTime;
    Then (&Connection::ReadMoreOfHead)();
  }

  // Reads the head at once if it is there already. Until then the client has no name, and is the first to lose its connection when
  // thousands of others come.
  void ReadMoreOfHead(Error error) {
    if (!error) http::read_header(socket, input, *parser, error);
    if (error == asio::error::would_block) return socket.async_wait(Socket::wait_read, Then(&Connection::ReadMoreOfHead));
    HeadRead(error);
  }

  HttpRequest Head() const {
    const auto& message = parser->get();
    // Monitors ask with HEAD, which is a GET without the body of its answer.
    HttpRequest request{isHead ? "GET" : std::string(message.method_string()), std::string(message.target())};
    for (const auto& field : message) request.headers.emplace_back(field.name_string(), field.value());
    return request;
  }

  void Refuse(int code, std::string reason) {
    keepsAlive = false;
    Answer(Refusal(code, std::move(reason)));
  }

  void RefuseUnreadable(Error error) {
    if (error == http::error::end_of_stream || error.category() != make_error_code(http::error::bad_method).category()) return End();
    const bool isTooLong = error == http::error::body_limit || error == http::error::header_limit || error == http::error::buffer_overflow;
    isTooLong ? Refuse(413, "The request is too long") : Refuse(400, "This is no HTTP");
  }

  void HeadRead(Error error) {
    if (error) return RefuseUnreadable(error);
    isHead = parser->get().method() == http::verb::head;
    const HttpRequest head = Head();
    // Only a proxy on this machine is believed when it names its client.
    const asio::ip::address named = asio::ip::make_address(head.Header("X-Real-IP"), error);
    Client sender = !isLocal ? client : error ? Client() : ClientAt(named);
    sender.device = server.handler->OwnDevice(head);
    CountAs(std::move(sender));
    if (websocket::is_upgrade(parser->get())) return Upgrade(head);
    deadline = Time::now() + BodyTime;
    const size_t bodyBytes = parser->chunked() ? BackendCore::MaxBodyBytes : parser->content_length().value_or(0);
    input.reserve(std::min<size_t>(bodyBytes, 32 << 10));  // the library reads no more at a time than fits
    parser->eager(true);
    ReadBody({});
  }

  // Reads the body piece by piece, so that the memory of each piece is counted at once.
  void ReadBody(Error error) {
    if (error) return RefuseUnreadable(error);
    if (!parser->is_done()) return http::async_read_some(socket, input, *parser, Then(&Connection::ReadBody));
    HttpRequest request = Head();
    request.body = std::move(parser->get().body());
    keepsAlive = parser->get().keep_alive() && parser->get().version() == 11;
    parser.reset();
    isAsking = true;
    askedBytes = request.body.size();
    deadline = Time::now() + AnswerTime;
    server.handler->Requested(id, client, std::move(request));
    if (isAsking) socket.async_wait(Socket::wait_read, Then(&Connection::CheckWaiting));
  }

  // Called when something comes from a client that still waits for an answer: its next request, or the end of the connection.
  void CheckWaiting(Error error) {
    if (!isAsking || input.size() > 0 || error) return;
    char next = 0;
    const ssize_t count = recv(socket.native_handle(), &next, 1, MSG_PEEK | MSG_DONTWAIT);
    if (count == 0 || (count < 0 && errno != EAGAIN)) End();
  }

  void Answered(Error error) {
    if (error) return End();
    std::string().swap(writing);
    askedBytes = 0;
    if (input.capacity() > KeptBufferBytes) input.shrink_to_fit();
    if (keepsAlive) return ReadHead();
    socket.shutdown(Socket::shutdown_send, error);
    if (!server.isStopping) deadline = Time::now() + GoodbyeTime;
    Drain(error);
  }

  // Reads until the client has closed its side. Closing a socket that has unread input would take the answer away from the client.
  void Drain(Error error) {
    if (error) return End();
    input.clear();
    socket.async_read_some(input.prepare(KeptBufferBytes), Then(&Connection::Drain));
  }

  // --- WebSocket ---

  // The library only does the handshake. Its reading of frames would cost a round of the loop for each frame, and would hide empty
  // fragments from the limits.
  using Handshake = websocket::stream<Socket&, false>;

  void Upgrade(const HttpRequest& head) {
    if (const std::string protocol = head.Header("Sec-WebSocket-Protocol"); protocol != wire::Protocol)
      return Refuse(wire::IsOlderProtocol(protocol) ? 426 : 400, std::string("The subprotocol is ") + wire::Protocol);
    if (!server.handler->Opens(id, client, head)) return Refuse(404, "There is no such WebSocket");
    isWebSocket = isWriting = true;
    handshake = std::make_unique<Handshake>(socket);
    handshake->set_option(websocket::stream_base::decorator([](websocket::response_type& response) {
      response.set(http::field::server, "ludo-server");
      response.set(http::field::sec_websocket_protocol, wire::Protocol);
    }));
    handshake->async_accept(parser->get(), Then(&Connection::Upgraded));
  }

  void Upgraded(Error error) {
    if (error) return End();
    handshake.reset();
    parser.reset();
    input.clear();
    if (!isClosing) deadline = Time::time_point::max();
    if (!isClosing && !isOverrun) server.watched.erase(id);
    ReadSome(ShortReadBytes);
    Write({});
  }

  void ReadSome(size_t bytes) {
    socket.async_read_some(input.prepare(bytes), [step = Then(&Connection::SomeRead), bytes](Error error, size_t count) {
      step.connection->input.commit(count);
      step.connection->hasMoreToRead = count == bytes;
      step(error);
    });
  }

  void SomeRead(Error error) {
    if (error) return End();
    std::span<char> unread(static_cast<char*>(input.data().data()), input.size());
    bool hasTurn = true;
    while (!isClosing && !hasEnded && (hasTurn = server.handler->HasTurn(id)) && TakeFrame(unread)) {
    }
    if (unread.size() == input.size() && hasTurn) Tell({});
    input.consume(isClosing ? input.size() : input.size() - unread.size());
    if (!hasTurn && !isClosing && !hasEnded) return server.paused.push_back(shared_from_this());
    if (input.size() == 0 && !hasMoreToRead && input.capacity() > KeptBufferBytes) input.shrink_to_fit();
    if (!hasEnded) ReadSome(hasMoreToRead ? LongReadBytes : ShortReadBytes);
  }

  // Handles the next frame. False when it isn't complete yet.
  bool TakeFrame(std::span<char>& unread) {
    using Found = frames::Reader::Found;
    const auto [found, payload] = reader.Read(unread);
    if (found == Found::Message || found == Found::Nothing || found == Found::Ping)
      Tell(found == Found::Message ? payload : std::string_view());
    if (found == Found::Ping) {
      unansweredPing = payload;  // only the latest needs an answer
      WriteSoon();
    }
    if (found == Found::Close) Close();
    if (found == Found::TooLarge) Dismiss(Dismissal::TooLarge);
    if (found == Found::Malformed) Dismiss(Dismissal::Malformed);
    return found != Found::TooFewBytes;
  }

  void Tell(std::string_view frame) {
    if (!isClosing && !hasEnded) server.handler->Received(id, frame);
  }

  // Writes the queued messages after the present read. A write costs far more than a message, so one write sends all that this read leads
  // to.
  void WriteSoon() {
    if (!std::exchange(isWriting, true)) server.unflushed.push_back(shared_from_this());
  }

  void Write(Error error) {
    if (error) return End();
    Empty(writing);
    if (const auto ping = std::exchange(unansweredPing, {})) frames::Write(writing, frames::Opcode::Pong, *ping);
    if (!queued.empty()) frames::Write(writing, frames::Opcode::Binary, queued);
    Empty(queued);
    if (isClosing) frames::WriteClose(writing, closeStatus);
    // Nearly always the socket takes all bytes at once, which saves a round of the loop.
    const size_t taken = writing.empty() || isClosing ? 0 : socket.write_some(asio::buffer(writing), error);
    isWriting = taken < writing.size();
    if (!isWriting) return Empty(writing);
    async_write(socket, asio::buffer(writing) + taken, Then(isClosing ? &Connection::SaidGoodbye : &Connection::Write));
  }

  static void Empty(std::string& buffer) {
    buffer.clear();
    if (buffer.capacity() > KeptBufferBytes) buffer.shrink_to_fit();
  }

  // Called when the goodbye has been written. Reading goes on until the client has closed its side, or the deadline has passed.
  void SaidGoodbye(Error error) {
    if (!error) socket.shutdown(Socket::shutdown_send, error);
    if (error) End();
  }

  State& server;
  const Id id;
  Socket socket;
  std::unique_ptr<Handshake> handshake;
  frames::Reader reader{wire::MaxFrameToServer};
  Client client;
  ClientGroups groups;  // the groups in which it counts; the first is its device or player, if known
  Time::time_point deadline = Time::time_point::max();
  boost::beast::flat_buffer input{2 * wire::MaxFrameToServer};
  std::optional<RequestParser> parser;
  std::string queued, writing;
  std::optional<std::string> unansweredPing;
  frames::CloseStatus closeStatus = frames::CloseStatus::Normal;
  size_t askedBytes = 0, countedBytes = 0, waitingBytes = 0;
  bool isLocal = false;                     // from a program on this machine, which can be the proxy
  bool isOwn = false;                       // one of those that are kept for a regular's device
  bool isHead = false, keepsAlive = false;  // of the present request
  bool isAsking = false;                    // the handler has a request, and has yet to answer
  bool isWebSocket = false;
  bool hasMoreToRead = false;  // the last read has filled its buffer
  bool isWriting = false;      // or will be soon: what is sent now leaves with the next write
  bool isOverrun = false;      // the client reads too slowly, and the next tick dismisses it
  bool isClosing = false;      // the queued messages still leave, and then the goodbye
  bool hasEnded = false;
};

void WebServer::State::Accept() {
  isAccepting = true;
  asio::post(door, [this] { acceptor.async_wait(Acceptor::wait_read, [this](Error error) { LetIn(error); }); });
}

// Accepts many clients at a time, so that no player waits for long when thousands come at once.
void WebServer::State::LetIn(Error error) {
  std::vector<Newcomer> newcomers;
  while (newcomers.size() < MostAtTheDoor && !error) {
    asio::ip::tcp::endpoint peer;
    Socket socket = acceptor.accept(io, peer, error);
    if (!error) socket.non_blocking(true, error);
    if (!error) newcomers.push_back({std::move(socket), peer.address()});
    if (error == asio::error::connection_aborted) error = {};  // the client has gone already
  }
  asio::post(io, [this, error, newcomers = std::move(newcomers)]() mutable { Welcome(std::move(newcomers), error); });
}

void WebServer::State::Welcome(std::vector<Newcomer> newcomers, Error error) {
  isAccepting = false;
  if (isStopping) return;
  // After an error, for example when there are no file handles left, the next tick tries again.
  if (!error || error == asio::error::would_block) Accept();
  for (auto& [socket, address] : newcomers) {
    const auto connection = std::make_shared<Connection>(*this, ++lastId, std::move(socket));
    connections[lastId] = connection;
    connection->Start(ClientAt(address));
  }
}

WebServer::Connection* WebServer::State::Find(Id id) {
  const auto found = connections.find(id);
  return found == connections.end() ? nullptr : found->second.get();
}

std::vector<std::shared_ptr<WebServer::Connection>> WebServer::State::All() const {
  std::vector<std::shared_ptr<Connection>> all;
  all.reserve(connections.size());
  for (auto& [id, connection] : connections) all.push_back(connection);
  return all;
}

void WebServer::State::Tick() {
  const Time::time_point now = Time::now();
  for (const Id id : std::vector<Id>(watched.begin(), watched.end()))
    if (Connection* connection = Find(id)) connection->Check(now);
  Guarded("Server", [&] { handler->Tick(); });
  // Turns the list, so that each time another connection comes first.
  if (!paused.empty()) std::ranges::rotate(paused, paused.begin() + (std::ssize(paused) + 2) / 3 % std::ssize(paused));
  for (const auto& connection : std::exchange(paused, {})) connection->Resume();
  if (now >= nextLookAtWaiting) {
    nextLookAtWaiting = now + WaitingTime;
    for (const auto& connection : paused) Guarded("Server", [&] { connection->TellOfWaiting(); });
  }
  if (shedConnections > 0 && now >= nextWarning) {
    nextWarning = now + WarningTime;
    Log::Warning("The buffers were full: " + std::to_string(std::exchange(shedConnections, 0)) + " connections were ended");
  }
  if (!isAccepting && !isStopping) Accept();
  ticker.expires_after(TickTime);
  ticker.async_wait([this](Error) { Tick(); });
}

// Ends the connections with the fullest buffers. A player's connection holds next to nothing, so players keep theirs.
void WebServer::State::ShedLoad() {
  auto all = All();
  for (const auto& connection : all) connection->Recount();
  std::ranges::sort(all, {}, &Connection::CountedBytes);
  size_t held = 0;
  for (const auto& connection : all)
    if ((held += connection->CountedBytes()) > MaxHeldBytes * 3 / 4) connection->End(), shedConnections++;
}

// Ends one connection, because there are too many. It takes one from the largest network of strangers or, if none of these has more than
// one, from the largest network of regulars. The new client is among the strangers, because it hasn't named its device yet. False when each
// network has just one.
bool WebServer::State::MakeWay() {
  auto next = strangers.NextToGo({});
  if (!next) next = regulars.NextToGo({});
  Connection* connection = next ? Find(*next) : nullptr;
  if (connection) connection->MakeWay();
  return connection;
}

void WebServer::State::AwaitHangUp() {
  hangUps.async_wait([this](Error error, int) {
    if (error) return;
    Guarded("Server", [&] { handler->HungUp(); });
    AwaitHangUp();
  });
}

// The list can grow meanwhile: a write that fails ends its connection, and the handler may tell others of that.
void WebServer::State::Flush() {
  for (size_t i = 0; i < unflushed.size(); i++) unflushed[i]->Flush();
  unflushed.clear();
}

void WebServer::State::Stop() {
  isStopping = true;
  asio::post(door, [this] { acceptor.close(); });
  for (const auto& connection : All()) connection->Stop();
  if (connections.empty()) io.stop();
}

WebServer::WebServer(const std::string& host, uint16_t port) : state(std::make_unique<State>()) {
  try {
    const asio::ip::tcp::endpoint endpoint(asio::ip::make_address(host == "localhost" ? "127.0.0.1" : host), port);
    state->acceptor.open(endpoint.protocol());
    state->acceptor.set_option(asio::socket_base::reuse_address(true));
    state->acceptor.bind(endpoint);
    // Each connection inherits these options. Without the second one, the system would keep megabytes for each client that doesn't read.
    state->acceptor.set_option(asio::ip::tcp::no_delay(true));
    state->acceptor.set_option(asio::socket_base::send_buffer_size(128 << 10));
    state->acceptor.listen();
    state->acceptor.non_blocking(true);
    // Otherwise, when a client has gone already, the library would wait for the next one, and all others would have to wait too.
    state->acceptor.set_option(asio::socket_base::enable_connection_aborted(true));
  } catch (const boost::system::system_error& error) {
    throw std::runtime_error("Can't listen on " + host + ":" + std::to_string(port) + ": " + error.code().message());
  }
}

WebServer::~WebServer() = default;

uint16_t WebServer::Port() const { return state->acceptor.local_endpoint().port(); }

void WebServer::Run(Handler& handler) {
  state->handler = &handler;
  const std::jthread doorman([this](const std::stop_token& stop) {
    const std::stop_callback leave(stop, [this] { state->door.stop(); });
    state->door.run();
  });
  state->signals.async_wait([this](Error, int) { state->Stop(); });
  state->AwaitHangUp();
  state->Tick();
  while (state->io.run_one()) {
    if (state->heldBytes > MaxHeldBytes) state->ShedLoad();
    state->Flush();
  }
}

void WebServer::Post(std::function<void()> action) {
  asio::post(state->io, [action = std::move(action)] { Guarded("Server", action); });
}

void WebServer::Answer(Id id, HttpResponse response) {
  if (Connection* connection = state->Find(id)) connection->Answer(std::move(response));
}

void WebServer::Send(Id id, std::string_view bytes) {
  if (Connection* connection = state->Find(id)) connection->Send(bytes);
}

void WebServer::Introduce(Id id, const std::string& name) {
  if (Connection* connection = state->Find(id)) connection->Introduce(name);
}

void WebServer::Close(Id id) {
  if (Connection* connection = state->Find(id)) connection->Close();
}

}  // namespace ludo
