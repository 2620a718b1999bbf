/*
 * Runs WebRequest against a test backend and checks when it retries, how it reports failures and
 * how it sorts the bodies it gets. A test makes a fresh client through Client(), sends, and then
 * waits with Await() or for a few frames. Faults are planted in the backend by a piece of the
 * address, so the probe address can fail apart from the real one. The last test answers from a
 * route of its own instead.
 */
#include "net/web/web_request.h"

#include <gtest/gtest.h>

#include "net/web/net_util_functions.h"
#include "platform/draw/texture.h"
#include "platform/loop/time.h"
#include "support/test_backend.h"
#include "support/ui_driver.h"

namespace ludo {
namespace {

std::string PictureFile(const Texture& texture) {
  const std::vector<uint8_t> bytes = texture.EncodePng();
  return {bytes.begin(), bytes.end()};
}

class WebClient : public AppTest {
 protected:
  WebClient() { backend->Connect(); }
  // Requests time out after 20 seconds and a retry waits 1000 ms, which gives the seconds in the
  // table of the first test.
  std::shared_ptr<WebRequest> Client(int retries) {
    auto client = std::make_shared<WebRequest>(20, retries, 1000, host + "/generate_204");
    client->RetryHandler.Add({this, [this](const std::string& url) { retried.push_back(url); }});
    return client;
  }
  WebResponse Await(const Task<WebResponse>& task) {
    WaitUntil([&] { return task.IsCompleted(); }, 120);
    return task.Result();
  }

  const std::string host = "http://embedded.invalid", chests = host + "/api/data/get_chests";
  const std::shared_ptr<TestBackend> backend = std::make_shared<TestBackend>();
  std::vector<std::string> retried;
};

TEST_F(WebClient, RetriesOnlyWhatGotNoAnswerWhileTheProbeGetsOne) {
  // Attempts are one send plus its retries. With 3 retries and 9 faults, four sends fail and three
  // waits of 1 second pass, so the code stays 0. One silent send costs its 20 seconds and one
  // wait, thus 21. A probe answered with 404 stops the retries, and -1 retries still means one
  // send.
  const struct {
    const char* name;
    int retries;
    Fault fault;
    int faults;
    bool isProbeRefused;
    size_t attempts;
    int code;
    double seconds;
  } cases[] = {
      {"never answered", 3, {Fault::Refused}, 9, false, 4, 0, 3},   {"answered at last", 3, {Fault::Refused}, 2, false, 3, 200, 2},
      {"timed out once", 3, {Fault::Silent}, 1, false, 2, 200, 21}, {"the probe finds nothing", 3, {Fault::Refused}, 9, true, 1, 0, 0},
      {"no retries", -1, {Fault::Refused}, 9, false, 1, 0, 0},      {"a status is an answer", 3, {Fault::Status, 500}, 9, false, 1, 500, 0},
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(one.name);
    backend->Heal();
    retried.clear();
    backend->Fail("chests", one.fault, one.faults);
    if (one.isProbeRefused) backend->Fail("generate_204", {Fault::Status, 404});
    // The backend may still list requests of earlier rows, so each row counts from here.
    const size_t before = backend->Asked("chests").size();
    const double start = Time::UnscaledNow();
    const WebResponse response = Await(Client(one.retries)->Get(chests));
    EXPECT_EQ(response.ResponseCode, one.code);
    EXPECT_EQ(response.Succeed, one.code == 200);
    EXPECT_EQ(backend->Asked("chests").size() - before, one.attempts);
    EXPECT_EQ(retried, std::vector(one.attempts - 1, chests));
    // Accepts up to 0.5 seconds more than the expected time, but nothing shorter.
    EXPECT_NEAR(Time::UnscaledNow() - start, one.seconds + 0.25, 0.25);
  }
}

TEST_F(WebClient, ACancelledSendEndsAtOnce) {
  backend->Fail("chests", {Fault::Silent});
  const CancellationToken token = std::make_shared<std::atomic<bool>>();
  const Task<WebResponse> send = Client(3)->Get(chests, {}, token);
  Wait(1);
  *token = true;
  // A silent request would last 20 seconds, so a result after two frames can only come from the
  // token.
  Frames(2);
  EXPECT_FALSE(send.Result().Succeed);
  EXPECT_TRUE(retried.empty());
}

TEST_F(WebClient, FailuresOnTheDeviceAreToldApart) {
  // The line break in the header value ends the send with -1, while a request without an answer
  // has 0.
  EXPECT_EQ(Await(Client(3)->Get(chests, {{"name", "two\r\nlines: 1"}})).ResponseCode, -1);
  EXPECT_TRUE(Client(3)->Get("file:///etc/passwd").IsFaulted());
  EXPECT_TRUE(backend->Asked("").empty());
}

TEST_F(WebClient, StatusAndContentTypeDecideWhatABodyIs) {
  const std::string png = PictureFile(Texture(2, 2));
  const struct {
    int code;
    std::string type, body;
    // Only the index of the alternative is compared, so the empty objects stand for their kind and
    // {} for the first alternative.
    WebResult kind;
    bool asTexture = false;
  } cases[] = {
      {400, "application/json", "{}", CustomErrorResult{}},
      {270, "application/json; charset=utf-8", " \n{\"a\":1}\r\n", JsonResult{}},
      {200, "application/json", "null", {}},
      {200, "application/json", "{\"a\":", {}},
      {200, "application/json", "", {}},
      {200, "text/html", "<p>", TextResult{}},
      {200, "text/plain", "{}", {}},
      {200, "image/png", png, TextureResult{}},
      {200, "image/png", "no picture", {}},
      {200, "image/png", PictureFile(Texture(4097, 4096)), {}},
      {200, "application/octet-stream", png, {}},
      {200, "application/octet-stream", png, TextureResult{}, true},
  };
  for (const auto& one : cases) {
    const auto result = one.code < 400 ? HttpResponse::Result::Success : HttpResponse::Result::ProtocolError;
    const HttpResponse answer{.result = result, .code = one.code, .headers = {{"content-type", one.type}}, .body = one.body};
    Http::SetRoute([answer](const HttpRequest&) { return Task<HttpResponse>::FromResult(answer); });
    const WebResponse response = Await(one.asTexture ? Client(0)->GetTexture(chests) : Client(0)->Get(chests));
    EXPECT_EQ(response.Result.index(), one.kind.index()) << one.type << " " << one.body.substr(0, 10);
  }
}

}  // namespace
}  // namespace ludo
