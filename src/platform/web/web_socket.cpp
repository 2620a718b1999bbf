/*
 * Runs a WebSocket client on a thread of its own and passes frames through two queues. The thread
 * connects with libcurl, writes the HTTP upgrade itself, and then lets wslay exchange frames over
 * the same connection until an error, a close or the destructor ends it. `Send` fills the outbox
 * and wakes the thread; `Receive` empties the inbox and reads the state. One mutex guards what
 * both sides share, while the curl transfer and wslay's context are used by the thread alone.
 */
#include "platform/web/web_socket.h"

#include <curl/curl.h>
#include <openssl/rand.h>
#include <openssl/sha.h>
#include <wslay/wslay.h>

#include <array>
#include <atomic>
#include <mutex>
#include <thread>

#include "platform/base/base64.h"
#include "platform/base/log.h"

namespace ludo {

// The connection and its thread. libcurl makes the connection, and wslay packs and unpacks the frames.
class WebSocket::Line {
 public:
  explicit Line(Options options) : options(std::move(options)), thread([this] { Run(); }) {}
  ~Line() {
    // The flag is set before the wake-up, so the thread sees it when its wait ends. `multi` is
    // cleaned up after the join, because `Run` uses it to its end.
    isEnding = true;
    curl_multi_wakeup(multi);
    thread.join();
    curl_multi_cleanup(multi);
  }

  void Send(std::string frame) {
    const std::scoped_lock lock(mutex);
    // This relies on the order of `State`: everything after Open is final, and frames are then
    // dropped. While the state is Opening, they wait in the outbox for `Exchange`.
    if (state > State::Open) return;
    outbox.push_back(std::move(frame));
    curl_multi_wakeup(multi);
  }

  News Receive() {
    const std::scoped_lock lock(mutex);
    inboxBytes = 0;
    return {std::exchange(inbox, {}), state};
  }

 private:
  static constexpr size_t MaxHeadBytes = 8192, MaxInboxBytes = 16 << 20;

  static CURLM* NewMulti() {
    [[maybe_unused]] static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
    return curl_multi_init();
  }

  void SetState(State next) {
    const std::scoped_lock lock(mutex);
    state = next;
  }

  void Run() {
    transfer = curl_easy_init();
    const CURLcode outcome = Connect();
    const std::string problem = outcome == CURLE_OK ? Upgrade() : curl_easy_strerror(outcome);
    if (problem.empty()) {
      SetState(State::Open);
      Exchange();
    } else if (!isEnding) {
      Log::Info("[WebSocket] " + options.url + ": " + problem);
    }
    // The final state is set after `Exchange` has returned, so no frame can follow it. After a
    // refused handshake, `problem` is the first line of the answer: "HTTP/1.1 426 Upgrade
    // Required" gives ClientTooOld, and a 403 gives NeverOpened.
    SetState(problem.empty()                         ? State::Ended
             : outcome == CURLE_COULDNT_RESOLVE_HOST ? State::HostUnknown
             : problem.starts_with("HTTP/1.1 426")   ? State::ClientTooOld
             : problem.starts_with("HTTP/1.1 400")   ? State::ServerTooOld  // the answer to a protocol newer than the server's
                                                     : State::NeverOpened);
    curl_multi_remove_handle(multi, transfer);
    curl_easy_cleanup(transfer);
  }

  CURLcode Connect() {
    curl_easy_setopt(transfer, CURLOPT_URL, options.url.c_str());
    curl_easy_setopt(transfer, CURLOPT_PROTOCOLS_STR, "http,https");
    // libcurl only connects and sends no request. `Upgrade` writes HTTP/1.1 itself, so no other
    // version may be negotiated.
    curl_easy_setopt(transfer, CURLOPT_CONNECT_ONLY, 1L);
    curl_easy_setopt(transfer, CURLOPT_HTTP_VERSION, static_cast<long>(CURL_HTTP_VERSION_1_1));
    curl_easy_setopt(transfer, CURLOPT_HTTPPROXYTUNNEL, 1L);
    curl_easy_setopt(transfer, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(transfer, CURLOPT_QUICK_EXIT, 1L);  // otherwise closing would wait for an answer of the name server
    curl_multi_add_handle(multi, transfer);
    // The wait ends when the socket is ready, after a second, or when the destructor wakes it. In
    // the last case the loop stops and the outcome is CURLE_ABORTED_BY_CALLBACK.
    for (int count = 0; !isEnding && curl_multi_perform(multi, &count) == CURLM_OK; curl_multi_poll(multi, nullptr, 0, 1000, nullptr))
      if (const CURLMsg* message = curl_multi_info_read(multi, &count)) return message->data.result;
    return CURLE_ABORTED_BY_CALLBACK;
  }

  void WaitFor(short events) {
    curl_waitfd socket{.events = events};
    curl_easy_getinfo(transfer, CURLINFO_ACTIVESOCKET, &socket.fd);
    curl_multi_poll(multi, &socket, 1, 1000, nullptr);
  }

  // --- the handshake ---

  // Asks the server to change from HTTP to WebSocket. Returns what went wrong; empty on success.
  std::string Upgrade() {
    // The server shows that it speaks WebSocket by returning the SHA-1 of the key and a fixed text
    // of the standard, in Base64. The 16 random bytes make a key of 24 characters, and the 20
    // bytes of the proof make 28.
    std::array<uint8_t, 16> nonce;
    RAND_bytes(nonce.data(), nonce.size());
    const std::string key = EncodeBase64(nonce), salted = key + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
    std::array<uint8_t, SHA_DIGEST_LENGTH> proof;
    SHA1(reinterpret_cast<const uint8_t*>(salted.data()), salted.size(), proof.data());

    const std::string head = Write(Request(key)) ? ReadHead() : "";
    if (!head.starts_with("HTTP/1.1 101")) return head.empty() ? "No answer" : head.substr(0, head.find('\r'));
    return head.find(EncodeBase64(proof)) == head.npos ? "This is no WebSocket" : "";
  }

  std::string Request(const std::string& key) const {
    const std::string address = options.url.substr(options.url.find("//") + 2);
    const size_t path = address.find('/');
    // For "host/race", `path` is 4, so the target is "/race" and the host is "host". Without a
    // path, `npos` makes the whole address the host, and the target is "/".
    std::string request = "GET " + (path == address.npos ? "/" : address.substr(path)) + " HTTP/1.1\r\nHost: " + address.substr(0, path) +
                          "\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Version: 13\r\nSec-WebSocket-Key: " + key +
                          "\r\nSec-WebSocket-Protocol: " + options.protocol + "\r\n";
    for (auto& [name, value] : options.headers) request += name + ": " + value + "\r\n";
    return request + "\r\n";
  }

  bool Write(std::string_view bytes) {
    // libcurl may take only a part: if it takes 200 of 300 bytes, the next round sends the other
    // 100. When it takes none, the same bytes are tried again after the wait.
    for (size_t count = 0; !bytes.empty(); bytes.remove_prefix(std::exchange(count, 0))) {
      const CURLcode outcome = curl_easy_send(transfer, bytes.data(), bytes.size(), &count);
      if (isEnding || (outcome != CURLE_OK && outcome != CURLE_AGAIN)) return false;
      if (outcome == CURLE_AGAIN) WaitFor(CURL_WAIT_POLLOUT);
    }
    return true;
  }

  // Reads the head of the answer byte by byte, because everything after it belongs to a frame.
  std::string ReadHead() {
    std::string head;
    while (!head.ends_with("\r\n\r\n")) {
      char byte = 0;
      size_t count = 0;
      const CURLcode outcome = curl_easy_recv(transfer, &byte, 1, &count);
      // No byte without CURLE_AGAIN means an error or a closed connection.
      if (isEnding || head.size() > MaxHeadBytes || (outcome != CURLE_AGAIN && count == 0)) return "";
      outcome == CURLE_AGAIN ? WaitFor(CURL_WAIT_POLLIN) : head.push_back(byte);
    }
    return head;
  }

  // --- frames ---

  void Exchange() {
    const wslay_event_callbacks callbacks{
        .recv_callback = ReadSome, .send_callback = WriteSome, .genmask_callback = MakeMask, .on_msg_recv_callback = TakeFrame};
    wslay_event_context_ptr frames = nullptr;
    if (wslay_event_context_client_init(&frames, &callbacks, this) != 0) return;
    wslay_event_config_set_max_recv_msg_length(frames, options.maxFrameBytes);
    for (bool isLast = false; !isLast && wslay_event_recv(frames) == 0;) {
      // `isEnding` is read before the outbox is taken, so the last round still picks up the frames
      // sent before the destructor.
      isLast = isEnding || !wslay_event_want_read(frames);
      QueueOutbox(frames);
      if (wslay_event_send(frames) != 0) break;
      // Room to write is awaited only while something waits to be sent. Otherwise the wait would
      // return at once, and the loop would keep the processor busy.
      if (!isLast) WaitFor(CURL_WAIT_POLLIN | (wslay_event_want_write(frames) ? CURL_WAIT_POLLOUT : 0));
    }
    // The closing frame is queued only now, because wslay would send it before all frames that still wait.
    if (wslay_event_queue_close(frames, WSLAY_CODE_NORMAL_CLOSURE, nullptr, 0) == 0) wslay_event_send(frames);
    wslay_event_context_free(frames);
  }

  void QueueOutbox(wslay_event_context_ptr frames) {
    const std::scoped_lock lock(mutex);
    for (const std::string& frame : std::exchange(outbox, {})) {
      const wslay_event_msg message{WSLAY_BINARY_FRAME, reinterpret_cast<const uint8_t*>(frame.data()), frame.size()};
      wslay_event_queue_msg(frames, &message);
    }
  }

  static ssize_t Moved(wslay_event_context_ptr frames, CURLcode outcome, size_t count) {
    // No bytes without an error means that the other side has closed, so wslay must fail.
    // CURLE_AGAIN only makes it pause until the next round.
    if (outcome == CURLE_OK && count > 0) return static_cast<ssize_t>(count);
    wslay_event_set_error(frames, outcome == CURLE_AGAIN ? WSLAY_ERR_WOULDBLOCK : WSLAY_ERR_CALLBACK_FAILURE);
    return -1;
  }
  static ssize_t ReadSome(wslay_event_context_ptr frames, uint8_t* bytes, size_t size, int, void* line) {
    const CURLcode outcome = curl_easy_recv(static_cast<Line*>(line)->transfer, bytes, size, &size);
    return Moved(frames, outcome, size);
  }
  static ssize_t WriteSome(wslay_event_context_ptr frames, const uint8_t* bytes, size_t size, int, void* line) {
    const CURLcode outcome = curl_easy_send(static_cast<Line*>(line)->transfer, bytes, size, &size);
    return Moved(frames, outcome, size);
  }
  // RAND_bytes gives 1 on success, which becomes the 0 that wslay expects; a failure becomes
  // negative.
  static int MakeMask(wslay_event_context_ptr, uint8_t* mask, size_t size, void*) { return RAND_bytes(mask, static_cast<int>(size)) - 1; }
  static void TakeFrame(wslay_event_context_ptr frames, const wslay_event_on_msg_recv_arg* frame, void* data) {
    if (frame->opcode != WSLAY_BINARY_FRAME) return;
    Line& line = *static_cast<Line*>(data);
    const std::scoped_lock lock(line.mutex);
    line.inbox.emplace_back(frame->msg, frame->msg + frame->msg_length);
    // The string object counts too, so a flood of empty frames also reaches the limit. The frame
    // that passes it is kept, but wslay then reads no more, and `Exchange` does a last round and
    // closes.
    if ((line.inboxBytes += sizeof(std::string) + frame->msg_length) > MaxInboxBytes) wslay_event_shutdown_read(frames);
  }

  const Options options;
  CURLM* const multi = NewMulti();
  CURL* transfer = nullptr;
  std::atomic<bool> isEnding = false;
  std::mutex mutex;  // guards `state`, `inbox`, `outbox` and `inboxBytes`
  State state = State::Opening;
  std::vector<std::string> inbox, outbox;
  size_t inboxBytes = 0;
  // Declared last, because members are set up in this order and the thread uses the others from
  // its start.
  std::thread thread;
};

WebSocket::WebSocket(Options options) : line(std::make_unique<Line>(std::move(options))) {}
// Defined here because the `unique_ptr` needs the complete `Line` to delete it.
WebSocket::~WebSocket() = default;
void WebSocket::Send(std::string frame) { line->Send(std::move(frame)); }
WebSocket::News WebSocket::Receive() { return line->Receive(); }

}  // namespace ludo
