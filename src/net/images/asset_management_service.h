#pragma once

#include <list>
#include <map>
#include <memory>
#include <set>
#include <string>

#include "core/singletons/mono_singleton.h"
#include "platform/draw/sprite.h"
#include "platform/loop/task.h"

namespace ludo {

class WebRequest;

// Turns the picture addresses of configuration and players into sprites. A picture that comes with the app has its id as address and is
// there at once. A picture from the web is downloaded once, and later read from the data folder. Downloads and reads wait in queues,
// important ones first. Picture addresses may come from other players, whose server could learn the player's network address from a
// request. So the service only asks hosts that the configuration names, by http or https. The service itself decides where a picture is
// kept.
class AssetManagementService : public AService<AssetManagementService> {
 public:
  // Called with the path by which `GetSprite` finds the picture.
  using DownloadCompleted = Callback<void(const std::string&)>;
  static constexpr size_t MaxAllowedTexturesDownloading = 10, MaxAllowedLocalTexturesLoading = 10;

  // Raised with address and path whenever a requested picture is ready.
  Event<const std::string&, const std::string&> OnImageDownloaded;

  // Allows pictures from the host of this address. Call it only with addresses from the configuration.
  void TrustHostOf(const std::string& url);
  // Calls back when the picture is there, which can be inside this call. Never calls back when the picture can't be loaded. An empty
  // address does nothing. `isEmbedded`: a web picture may also have come with the app, under its path without the ending.
  void LoadImage(const std::string& imgUrl, const DownloadCompleted& downloadCompleted, bool isEmbedded, bool isImportant);
  // The picture at this path, which `DownloadCompleted` has given to the caller.
  SpritePtr GetSprite(const std::string& path) const;

  // Gives all later requests priority over those that wait now and are not important.
  void ChangeDownloadDataPriority() { downloads.Demote(); }
  void ChangeReadDataPriority() { reads.Demote(); }

  void OnUpdate() override;

 private:
  // All requests for one address.
  struct DownloadData {
    std::string url, path;
    bool isImportant = false, isEmbedded = false;
    Event<const std::string&> downloadCompleted;

    std::string EmbeddedPath() const;
  };
  using Request = std::shared_ptr<DownloadData>;

  struct Queue {
    std::list<Request> waiting, notImportant, running;

    Request Find(const std::string& url) const;
    void Add(Request request);
    void Demote();
    // Starts the next waiting request and returns it. Null when no request is waiting, or `limit` requests are running.
    Request StartNext(size_t limit);
  };

  static constexpr int timeOut = 300, silentRetryCount = 0, silentRetryDelayInMilliseconds = 1000;

  void Download(std::string url, std::string path, const DownloadCompleted& downloadCompleted, bool isEmbedded, bool isImportant);
  Task<> RunDownload(Request request);
  Task<> RunLocalLoad(Request request);
  void InvokeCallback(DownloadData& request);
  WebRequest& Client();

  bool IsTrusted(const std::string& url) const;

  std::set<std::string> trustedHosts;
  Queue downloads, reads;
  std::map<std::string, SpritePtr> textures;  // by path
  std::shared_ptr<WebRequest> webRequest;
};

}  // namespace ludo
