#include "app/online.h"

#include <filesystem>

#include "app/local_backend.h"
#include "data/data_manager.h"
#include "data/records/config_data.h"
#include "net/backend/config.h"
#include "net/backend/device_secret.h"
#include "net/web/net_util_functions.h"
#include "persistence/cache/cache_service.h"
#include "platform/base/errors.h"
#include "platform/base/log.h"
#include "platform/device/device.h"
#include "platform/device/system_network.h"
#include "platform/realtime/local_chat.h"
#include "platform/realtime/local_rooms.h"
#include "platform/realtime/remote_services.h"
#include "platform/storage/resources.h"
#include "server/backend/backend_content.h"

namespace ludo {
namespace {

// A name that no real host can have.
constexpr const char* LocalHost = "http://embedded.invalid";

Task<HttpResponse> AnswerWithoutNetwork() {
  co_await Yield();
  co_return HttpResponse{.error = "There is no network"};
}

// Requests for `host` go to `toHost`, with only the path left of their address. Other requests load avatars, and go over the network.
void RouteRequests(const std::string& host, Http::Route toHost) {
  Config::SetHost(host);
  Http::SetRoute([host, toHost = std::move(toHost)](HttpRequest request) {
    if (Device::Network() == Reachability::NotReachable) return AnswerWithoutNetwork();
    if (request.url.starts_with(Config::AssetBaseUrl)) request.url.replace(0, Config::AssetBaseUrl.size(), host + "/pictures/");
    if (!request.url.starts_with(host + "/")) return Http::SendOverNetwork(std::move(request));
    request.url.erase(0, host.size());
    return toHost(std::move(request));
  });
}

// Opens the backend's database, or begins an empty one if it can't be used. The player can still play then, because the device's cache
// holds the player too.
std::shared_ptr<LocalBackend> OpenEmbeddedBackend(const std::shared_ptr<const BackendContent>& content) {
  if (Device::DataFolder().empty()) return std::make_shared<LocalBackend>(content);
  const std::filesystem::path folder = std::filesystem::path(Device::DataFolder()) / "backend";
  try {
    return std::make_shared<LocalBackend>(content, folder);
  } catch (const DataError& error) {
    Log::Warning(std::string(error.what()) + "; it is set aside");
    const std::filesystem::path aside = folder.string() + ".damaged";
    std::filesystem::remove_all(aside);
    std::filesystem::rename(folder, aside);
    return std::make_shared<LocalBackend>(content, folder);
  } catch (const StorageError& error) {
    Log::Warning(std::string(error.what()) + "; this run goes on without it");
    return std::make_shared<LocalBackend>(content);
  }
}

std::string WithoutLastSlash(const std::string& url) { return url.substr(0, url.find_last_not_of('/') + 1); }

// A region whose "hostedIn" is a web address has a server of its own.
std::vector<RemoteServices::Region> ConfiguredRegions(const std::string& server) {
  std::vector<RemoteServices::Region> regions;
  for (const MultiplayerRegionData& region : DataManager::Instance()->configData->multiplayerRegions)
    regions.push_back({region.token, NetUtilFunctions::IsWebAddress(region.hostedIn) ? WithoutLastSlash(region.hostedIn) : server});
  return regions;
}

bool IsOnThisMachine(std::string_view url) {
  url.remove_prefix(url.find("//") + 2);
  return url.starts_with("127.") || url.starts_with("[::1]") || url.substr(0, url.find_first_of(":/")) == "localhost";
}

}  // namespace

void Online::UseEmbedded() {
  const std::shared_ptr<const BackendContent> content = BackendContent::Read(Resources::Packaged());
  UseLocal(OpenEmbeddedBackend(content), content->Regions());
}

void Online::UseLocal(std::shared_ptr<LocalBackend> backend, std::vector<std::string> regions) {
  const std::shared_ptr<LocalRooms> rooms = LocalRooms::Start(std::move(regions));
  rooms->Core().isForOnePlayer = true;
  // Without a delay, what the game writes into a room is saved in the same frame. Otherwise the app could quit with the fee paid, but
  // without the match.
  rooms->latency = 0;
  UseLocal(std::move(backend), rooms, LocalChat::Start(rooms));
  // The first match after the app's start calls this function. The game has opened its database by then.
  *makeRoomsTransport = [rooms] {
    if (rooms->Core().ChangeCount() == 0 && !rooms->Core().Restore(CacheService::GetRooms()))
      Log::Warning("Some of the saved rooms can't be used, and are gone");
    return rooms->MakeTransport();
  };
  const auto save = [rooms] {
    if (const auto changed = rooms->SaveChanges()) CacheService::SaveRooms(*changed);
  };
  CacheService::AddWriter(save);
}

void Online::UseLocal(std::shared_ptr<LocalBackend> backend, std::shared_ptr<LocalRooms> rooms, std::shared_ptr<LocalChat> chat) {
  RouteRequests(LocalHost, [backend = std::move(backend)](HttpRequest request) { return backend->Send(std::move(request)); });
  *makeRoomsTransport = [rooms = std::move(rooms)] { return rooms->MakeTransport(); };
  *makeChatTransport = [chat = std::move(chat)] { return chat->MakeTransport(); };
}

void Online::UseServer(std::string url) {
  url = WithoutLastSlash(url);
  if (!IsOnThisMachine(url)) SystemNetwork::Follow();
  RouteRequests(url, [url](HttpRequest request) {
    request.url.insert(0, url);
    return Http::SendOverNetwork(std::move(request));
  });
  const auto services = std::make_shared<RemoteServices>([url] { return ConfiguredRegions(url); }, DeviceSecret);
  *makeRoomsTransport = [services] { return services->MakeRoomsTransport(); };
  *makeChatTransport = [services] { return services->MakeChatTransport(); };
}

void Online::UseNothing() {
  Device::SetNetwork(Reachability::NotReachable);
  RouteRequests(LocalHost, [](const HttpRequest&) { return AnswerWithoutNetwork(); });
}

}  // namespace ludo
