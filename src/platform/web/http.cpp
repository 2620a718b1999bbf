/*
 * Sends HTTP requests through libcurl from the engine's own loop. `Http::Send` hands a request to
 * the route, if one is set, or else to the network, where a `Transfer` holds the request, the
 * growing answer and the source of the caller's task. The `Pump` owns the running transfers and
 * moves them on from a hook in the input step, while libcurl's callbacks fill in the answers. A
 * finished transfer is posted to the engine, which then completes the task.
 */
#include "platform/web/http.h"

#include <curl/curl.h>

#include <algorithm>
#include <cctype>
#include <map>

#include "platform/base/app_static.h"
#include "platform/loop/engine.h"

namespace ludo {
namespace {

// The longest answer that is accepted. It can come from any server, because players choose the web addresses of their pictures.
constexpr size_t MaxAnswerBytes = 16 << 20;

// libcurl keeps plain pointers to this object and to its request's body, so it must stay at one
// address until its handle is cleaned up. The `unique_ptr` in the pump's map sees to that.
struct Transfer {
  HttpRequest request;
  HttpResponse response;
  TaskSource<HttpResponse> done;
  curl_slist* headers = nullptr;
};

size_t ReceiveBody(char* data, size_t size, size_t count, void* transfer) {
  std::string& body = static_cast<Transfer*>(transfer)->response.body;
  // Taking fewer bytes than were given makes libcurl stop with CURLE_WRITE_ERROR, which `Finish`
  // turns into DataError. The limit of 16,777,216 bytes counts the unpacked body.
  if (body.size() + size * count > MaxAnswerBytes) return 0;
  body.append(data, size * count);
  return size * count;
}

std::string_view Trimmed(std::string_view text) {
  while (!text.empty() && std::isspace(static_cast<unsigned char>(text.front()))) text.remove_prefix(1);
  while (!text.empty() && std::isspace(static_cast<unsigned char>(text.back()))) text.remove_suffix(1);
  return text;
}

size_t ReceiveHeader(char* data, size_t size, size_t count, void* transfer) {
  std::string_view line(data, size * count);
  HttpHeaders& headers = static_cast<Transfer*>(transfer)->response.headers;
  if (line.starts_with("HTTP/")) headers.clear();  // after a redirect, only the headers of the final answer count
  // The split is at the first colon, so "Date: 10:20" keeps "10:20" as its value. A line without a
  // colon, such as "HTTP/1.1 200 OK", is skipped.
  if (size_t colon = line.find(':'); colon != std::string_view::npos)
    headers.emplace_back(Trimmed(line.substr(0, colon)), Trimmed(line.substr(colon + 1)));
  return size * count;
}

int Progress(void* transfer, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
  auto& aborted = static_cast<Transfer*>(transfer)->request.isAborted;
  // Anything but 0 breaks the transfer off with CURLE_ABORTED_BY_CALLBACK. A request without a
  // flag runs on.
  return aborted && *aborted;
}

// All running transfers of an app life.
class Pump {
 public:
  Pump() {
    static const bool ready = curl_global_init(CURL_GLOBAL_DEFAULT) == CURLE_OK;
    if (ready) multi = curl_multi_init();
  }
  ~Pump() {
    for (auto& [handle, transfer] : transfers) {
      curl_multi_remove_handle(multi, handle);
      Release(handle, *transfer);
    }
    curl_multi_cleanup(multi);
  }

  void Start(std::unique_ptr<Transfer> transfer) {
    if (!isHooked) Engine::Get().AddHook(FrameStep::Input, [this] { Run(); });
    isHooked = true;
    CURL* handle = curl_easy_init();
    const HttpRequest& request = transfer->request;
    for (auto& [name, value] : request.headers) transfer->headers = curl_slist_append(transfer->headers, (name + ": " + value).c_str());
    curl_easy_setopt(handle, CURLOPT_URL, request.url.c_str());
    curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(handle, CURLOPT_MAXREDIRS, 10L);
    curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(handle, CURLOPT_ACCEPT_ENCODING, "");
    // libcurl takes 0 as no limit, so a negative timeout also means none.
    curl_easy_setopt(handle, CURLOPT_TIMEOUT, static_cast<long>(std::max(0, request.timeoutSeconds)));
    curl_easy_setopt(handle, CURLOPT_HTTPHEADER, transfer->headers);
    if (request.method != "GET") {
      // libcurl doesn't copy the body. It gets the size as well, so the body may hold zero bytes.
      // The custom method replaces the POST that a body implies, for example by PUT.
      curl_easy_setopt(handle, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
      curl_easy_setopt(handle, CURLOPT_POSTFIELDS, request.body.data());
      curl_easy_setopt(handle, CURLOPT_CUSTOMREQUEST, request.method.c_str());
    }
    curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, ReceiveBody);
    curl_easy_setopt(handle, CURLOPT_WRITEDATA, transfer.get());
    curl_easy_setopt(handle, CURLOPT_HEADERFUNCTION, ReceiveHeader);
    curl_easy_setopt(handle, CURLOPT_HEADERDATA, transfer.get());
    curl_easy_setopt(handle, CURLOPT_NOPROGRESS, 0L);
    curl_easy_setopt(handle, CURLOPT_XFERINFOFUNCTION, Progress);
    curl_easy_setopt(handle, CURLOPT_XFERINFODATA, transfer.get());
    curl_multi_add_handle(multi, handle);
    transfers[handle] = std::move(transfer);
    Engine::Get().HoldClock();
  }

 private:
  void Run() {
    if (transfers.empty()) return;
    int running = 0;
    curl_multi_perform(multi, &running);
    int left = 0;
    // `Finish` gets the handle and the result by value, because removing the handle makes
    // `message` invalid.
    while (CURLMsg* message = curl_multi_info_read(multi, &left))
      if (message->msg == CURLMSG_DONE) Finish(message->easy_handle, message->data.result);
  }

  void Finish(CURL* handle, CURLcode outcome) {
    std::unique_ptr<Transfer> transfer = std::move(transfers.at(handle));
    transfers.erase(handle);
    HttpResponse& response = transfer->response;
    long code = 0;
    char* url = nullptr;
    curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &code);
    curl_easy_getinfo(handle, CURLINFO_EFFECTIVE_URL, &url);
    response.code = static_cast<int>(code);
    // The address belongs to the handle, so it is copied before `Release`.
    response.url = url ? url : transfer->request.url;
    using Result = HttpResponse::Result;
    if (outcome == CURLE_OK) {
      // For libcurl, an error status is still a finished transfer: a 404 arrives with CURLE_OK and
      // becomes ProtocolError.
      response.result = code < 400 ? Result::Success : Result::ProtocolError;
      if (code >= 400) response.error = "HTTP/1.1 " + std::to_string(code);
    } else {
      response.result = outcome == CURLE_BAD_CONTENT_ENCODING || outcome == CURLE_WEIRD_SERVER_REPLY || outcome == CURLE_WRITE_ERROR
                            ? Result::DataError
                            : Result::ConnectionError;
      response.error = outcome == CURLE_ABORTED_BY_CALLBACK ? "Request aborted" : curl_easy_strerror(outcome);
    }
    curl_multi_remove_handle(multi, handle);
    Release(handle, *transfer);
    // The clock stays held until the posted function runs, and is released just before the task
    // gets its result.
    Engine::Get().Post([done = transfer->done, response = std::move(response)]() mutable {
      Engine::Get().ReleaseClock();
      done.SetResult(std::move(response));
    });
  }

  static void Release(CURL* handle, Transfer& transfer) {
    // libcurl only borrows the header list, so it is freed after the handle.
    curl_easy_cleanup(handle);
    curl_slist_free_all(transfer.headers);
  }

  CURLM* multi = nullptr;
  std::map<CURL*, std::unique_ptr<Transfer>> transfers;
  bool isHooked = false;
};

AppStatic<std::unique_ptr<Pump>> pump;
AppStatic<Http::Route> httpRoute;

}  // namespace

Task<HttpResponse> Http::Send(HttpRequest request) {
  return *httpRoute ? (*httpRoute)(std::move(request)) : SendOverNetwork(std::move(request));
}

void Http::SetRoute(Route route) { *httpRoute = std::move(route); }

Task<HttpResponse> Http::SendOverNetwork(HttpRequest request) {
  if (!*pump) *pump = std::make_unique<Pump>();
  auto transfer = std::make_unique<Transfer>();
  transfer->request = std::move(request);
  // `transfer` is empty after the move, so the source of the task is copied out first.
  auto done = transfer->done;
  (*pump)->Start(std::move(transfer));
  return done.Task();
}

}  // namespace ludo
