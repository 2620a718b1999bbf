/*
 * Sends real HTTP requests over the loopback interface to a tiny server thread and checks how
 * answers and failures are reported. The server gives each connection one fixed answer and records
 * the request, while the fixture runs engine frames until the task of the request is complete. The
 * engine has a virtual clock, so waiting for the network must not move game time.
 */
#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <thread>

#include "platform/loop/engine.h"
#include "platform/loop/time.h"
#include "platform/web/http.h"

namespace ludo {
namespace {

// Answers each connection with the same bytes and keeps what it was asked.
class OneAnswerServer {
 public:
  explicit OneAnswerServer(std::string answer) : answer(std::move(answer)) {
    listener = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof(address);
    // The port is still zero, which lets the system choose a free one; getsockname then reads it
    // back for the url.
    bind(listener, reinterpret_cast<sockaddr*>(&address), size);
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
    listen(listener, 4);
    url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port)) + "/path";
    // Comes last because Serve uses the listener and the answer at once.
    thread = std::thread([this] { Serve(); });
  }
  ~OneAnswerServer() {
    // Shutting the socket down wakes the blocked accept with an error, which ends the loop in
    // Serve. Without that, join could wait forever.
    shutdown(listener, SHUT_RDWR);
    close(listener);
    thread.join();
  }
  std::string url, asked;

 private:
  void Serve() {
    for (int client; (client = accept(listener, nullptr, nullptr)) >= 0; close(client)) {
      char buffer[4096];
      ssize_t count = recv(client, buffer, sizeof(buffer), 0);
      // A failed recv returns -1, which is raised to 0 and leaves an empty text.
      asked.assign(buffer, static_cast<size_t>(std::max<ssize_t>(0, count)));
      // An empty answer closes the connection without a reply. The odd cast with the negation
      // silences the warning about an unused result.
      if (!answer.empty()) (void)!write(client, answer.data(), answer.size());
    }
  }
  std::string answer;
  int listener;
  std::thread thread;
};

class HttpTest : public testing::Test {
 protected:
  HttpResponse Send(HttpRequest request) {
    Task<HttpResponse> task = Http::Send(std::move(request));
    // Frames have to run for the task to complete; the limit of 5000 keeps a lost answer from
    // hanging the test.
    for (int i = 0; i < 5000 && !task.IsCompleted(); i++) engine.RunFrame();
    return task.Result();
  }
  Engine engine{std::make_shared<VirtualClock>()};
};

TEST_F(HttpTest, AnswersArriveWhileTheVirtualClockStands) {
  OneAnswerServer server("HTTP/1.1 270 Special\r\nContent-Type: application/json\r\nContent-Length: 2\r\n\r\n{}");
  HttpRequest request{.method = "POST", .url = server.url, .headers = {{"ludo-client", "1"}}, .body = Http::EncodeForm({{"a b", "1&2"}})};
  HttpResponse response = Send(request);
  EXPECT_EQ(response.result, HttpResponse::Result::Success);
  // 270 has no standard meaning, but it lies in the 2xx range and so counts as success.
  EXPECT_EQ(response.code, 270);
  EXPECT_EQ(response.body, "{}");
  // Asked for in lower case although the server sent capitals: header names ignore case.
  EXPECT_EQ(response.Header("content-type"), "application/json");
  EXPECT_NE(server.asked.find("ludo-client: 1"), std::string::npos);
  // The form encoding writes a space as %20 and "&" as %26, so "1&2" can't be taken for two
  // fields.
  EXPECT_TRUE(server.asked.ends_with("a%20b=1%262")) << server.asked;
  EXPECT_LT(Time::UnscaledNow(), 0.1);
}

TEST_F(HttpTest, FailuresAreToldApart) {
  OneAnswerServer refusing("HTTP/1.1 440 Elsewhere\r\nContent-Length: 4\r\n\r\nbody");
  HttpResponse response = Send({.url = refusing.url});
  // An answer with an error status is still an answer, so its body is kept.
  EXPECT_EQ(response.result, HttpResponse::Result::ProtocolError);
  EXPECT_EQ(response.body, "body");

  OneAnswerServer silent("");
  // Three failures without any HTTP answer: a connection closed in silence, a port where normally
  // nobody listens, and a scheme that is not HTTP.
  EXPECT_EQ(Send({.url = silent.url}).result, HttpResponse::Result::ConnectionError);
  EXPECT_EQ(Send({.url = "http://127.0.0.1:1/"}).result, HttpResponse::Result::ConnectionError);
  EXPECT_EQ(Send({.url = "file:///etc/hostname"}).result, HttpResponse::Result::ConnectionError);

  // The flag is set before sending, so the abort wins although this server would answer.
  HttpRequest aborted{.url = refusing.url, .isAborted = std::make_shared<std::atomic<bool>>(true)};
  EXPECT_EQ(Send(aborted).error, "Request aborted");
}

}  // namespace
}  // namespace ludo
