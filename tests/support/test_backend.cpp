#include "support/test_backend.h"

#include "app/online.h"
#include "data/models/api_paths.h"
#include "data/models/user_models.h"
#include "platform/base/secrets.h"
#include "platform/record/record_json.h"
#include "platform/storage/resources.h"
#include "support/game_stage.h"

namespace ludo {

TestBackend::TestBackend() : LocalBackend(PackagedContent()) {}

TestBackend::TestBackend(const ConfigDataModel& config) : LocalBackend(std::make_shared<BackendContent>(config, Resources::Packaged())) {}

std::shared_ptr<const BackendContent> TestBackend::PackagedContent() {
  static const std::shared_ptr<const BackendContent> content =
      std::make_shared<const BackendContent>(GameStage::PackagedConfig(), Resources::Packaged());
  return content;
}

void TestBackend::Connect(bool hasOwnRooms) {
  hasOwnRooms ? Online::UseLocal(shared_from_this(), PackagedContent()->Regions()) : Online::UseLocal(shared_from_this(), rooms, chat);
}

std::vector<HttpRequest> TestBackend::Asked(std::string_view path) const {
  std::vector<HttpRequest> found = asked;
  std::erase_if(found, [&](const HttpRequest& request) { return request.url.find(path) == std::string::npos; });
  return found;
}

std::shared_ptr<UserDataModel> TestBackend::Player(const std::string& id) {
  for (const std::string& secret : deviceSecrets) {
    const auto ask = [&](const char* path) { return Core().Handle({.url = path + id, .headers = {{"ludo-device", secret}}}); };
    // This request only succeeds with the player's own device, and never creates a player.
    if (ask("/api/users/get_invited_users?userId=").code == 200) return ReadRecord<UserDataModel>(ask("/api/users/get_user?userId=").body);
  }
  return nullptr;
}

HttpResponse TestBackend::Call(std::string_view device, const std::string& path, std::string body, HttpHeaders headers) {
  headers.emplace_back("ludo-device", *deviceSecrets.insert(Secrets::Hash(device)).first);
  return Core().Handle(
      {.method = body.empty() ? "GET" : "POST", .url = "/api/" + path, .headers = std::move(headers), .body = std::move(body)});
}

Task<HttpResponse> TestBackend::Send(HttpRequest request) {
  if (remembersRequests) asked.push_back(request);
  deviceSecrets.insert(request.Header("ludo-device"));
  for (PlannedFault& planned : faults) {
    if (planned.times == 0 || request.url.find(planned.path) == std::string::npos) continue;
    planned.times--;
    return Spoil(request, planned.fault);
  }
  if (configuration && request.url.find(api::GetConfigData) != std::string::npos)
    return Deliver(request,
                   {.result = HttpResponse::Result::Success,
                    .code = 200,
                    .headers = {{"Content-Type", "application/json"}},
                    .body = configuration->Configuration(Now() / 1'000'000)},
                   latency);
  if (!onPlayerTold || request.url.find(api::GetUser) == std::string::npos) return LocalBackend::Send(std::move(request));
  HttpResponse response = Core().Handle(request);
  if (response.code == 200) onPlayerTold(*ReadRecord<UserDataModel>(std::string_view(response.body)));
  return Deliver(std::move(request), std::move(response), latency);
}

Task<HttpResponse> TestBackend::Spoil(const HttpRequest& request, Fault fault) {
  using Result = HttpResponse::Result;
  const HttpHeaders json{{"Content-Type", "application/json"}};
  HttpResponse response{.error = "The connection broke"};
  if (fault.kind == Fault::LostAnswer) Core().Handle(request);
  if (fault.kind == Fault::Garbage) response = {.result = Result::Success, .code = 200, .headers = json, .body = R"({"_id": <html>)"};
  if (fault.kind == Fault::Status) {
    response = {
        .result = fault.status < 400 ? Result::Success : Result::ProtocolError, .code = fault.status, .headers = json, .body = "{}"};
    if (fault.status >= 400) response.error = "HTTP/1.1 " + std::to_string(fault.status);
  }
  return Deliver(request, std::move(response), fault.kind == Fault::Silent ? 1e6 : latency);
}

}  // namespace ludo
