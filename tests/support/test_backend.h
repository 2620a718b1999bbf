#pragma once

#include <climits>
#include <functional>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "app/local_backend.h"
#include "platform/realtime/local_chat.h"
#include "platform/realtime/local_rooms.h"
#include "server/backend/backend_content.h"

namespace ludo {

struct ConfigDataModel;
struct UserDataModel;

// How a backend fails to answer a request.
struct Fault {
  enum Kind {
    Silent,      // no answer until the time is up
    Refused,     // no connection
    Garbage,     // status 200 and a body that is no JSON
    LostAnswer,  // it is carried out, but the connection breaks before the answer
    Status       // `status`, with a small JSON object
  };
  Kind kind;
  int status = 0;
};

// Backend, rooms and chat for any number of devices and restarts, in memory. It can be made to fail, and remembers the requests that it
// got.
//   auto backend = std::make_shared<TestBackend>();
//   backend->Connect();  // in each app life
//   backend->Fail("users/get_user", {Fault::Status, 440});
class TestBackend : public LocalBackend {
 public:
  // With the packaged configuration, or with another.
  TestBackend();
  explicit TestBackend(const ConfigDataModel& config);
  // Goes on with the data in this folder.
  explicit TestBackend(std::filesystem::path dataFolder) : LocalBackend(PackagedContent(), std::move(dataFolder)) {}
  // The same after a server's restart, with the rooms of the backend before it.
  TestBackend(std::shared_ptr<const BackendContent> content, std::filesystem::path dataFolder, std::shared_ptr<LocalRooms> rooms)
      : LocalBackend(std::move(content), std::move(dataFolder)), rooms(std::move(rooms)) {}
  static std::shared_ptr<const BackendContent> PackagedContent();

  const std::shared_ptr<LocalRooms> rooms = LocalRooms::Start(PackagedContent()->Regions());
  const std::shared_ptr<LocalChat> chat = LocalChat::Start(rooms);

  // Connects the running app to this backend and its rooms and chat. With `hasOwnRooms`, the app has rooms and a chat of its own.
  void Connect(bool hasOwnRooms = false);

  // Lets the next so many requests fail whose address contains `path`. An empty path stands for all requests, also for the game's test of
  // the connection.
  void Fail(std::string path, Fault fault, int times = INT_MAX) { faults.push_back({std::move(path), fault, times}); }
  void Heal() { faults.clear(); }

  // The configuration that games get at their start; none: the backend's own.
  std::shared_ptr<const BackendContent> configuration;
  // How far the date of the device that runs is ahead of the backend's, in microseconds.
  int64_t dateError = 0;
  // Called with each player's record that is sent to a device.
  std::function<void(const UserDataModel&)> onPlayerTold;
  bool remembersRequests = true;  // keeping them all takes more and more memory
  // All requests so far whose address contains `path`.
  std::vector<HttpRequest> Asked(std::string_view path) const;
  // The player's record, found by either id, as the player's device would get it; null when there is none.
  std::shared_ptr<UserDataModel> Player(const std::string& id);
  // Sends a request as the device with this name. It gets its answer at once, and never one of the faults. `path` lies below "/api/"; with
  // a body the request is a POST.
  HttpResponse Call(std::string_view device, const std::string& path, std::string body = {}, HttpHeaders headers = {});

  Task<HttpResponse> Send(HttpRequest request) override;

 private:
  struct PlannedFault {
    std::string path;
    Fault fault;
    int times;
  };
  int64_t Now() override { return LocalBackend::Now() - dateError; }
  Task<HttpResponse> Spoil(const HttpRequest& request, Fault fault);

  std::vector<PlannedFault> faults;
  std::vector<HttpRequest> asked;
  std::set<std::string> deviceSecrets;
};

}  // namespace ludo
