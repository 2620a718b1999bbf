/*
 * Loads pictures by web address or packaged name, keeps them in memory as sprites under a path,
 * and tells callers that path once GetSprite can serve it. LoadImage answers at once for a picture
 * in memory; otherwise the request joins a queue of local reads or one of downloads. OnUpdate
 * starts requests up to a limit for each queue, and a read that finds nothing becomes a download.
 * Both ways end in InvokeCallback. Callers aren't told of a failure: their callback just doesn't
 * run.
 */
#include "net/images/asset_management_service.h"

#include <filesystem>

#include "net/backend/config.h"
#include "net/web/net_util_functions.h"
#include "net/web/web_request.h"
#include "platform/base/errors.h"
#include "platform/base/unicode.h"
#include "platform/device/device.h"
#include "platform/draw/sprite_library.h"
#include "platform/storage/files.h"
#include "services/util/util.h"

namespace ludo {
namespace {

std::string WithoutSpaces(std::string url) {
  for (size_t space; (space = url.find(' ')) != url.npos;) url.replace(space, 1, "%20");
  return url;
}

// Everything between the scheme and the path, with user name and port. So a stranger can't write an address whose host only looks like an
// allowed one.
std::string HostOf(std::string_view url) {
  // The address must contain "://": without it, find gives npos, and npos + 3 wraps round to 2.
  // Lower case lets Cdn:80 match cdn:80 in the set, while another port counts as another host.
  url.remove_prefix(url.find("://") + 3);
  return ToLowerAscii(url.substr(0, url.find_first_of("/?#")));
}

// A run without a data folder keeps its pictures in memory only.
bool HasDisk() { return !Device::DataFolder().empty(); }

bool IsOnDisk(const std::string& path) {
  std::error_code error;
  return HasDisk() && std::filesystem::is_regular_file(path, error);
}

// Whether the picture can be shown although it can't be stored, because the disk is full or its address is too long for a file name.
bool IsHarmless(const std::filesystem::filesystem_error& error) {
  return error.code() == std::errc::no_space_on_device || error.code() == std::errc::filename_too_long;
}

// Without room on the disk, no copy is kept, and a later run downloads the picture again.
void StorePicture(const Texture& texture, const std::string& path) {
  const std::vector<uint8_t> png = texture.EncodePng();
  try {
    ReplaceFile(path, {reinterpret_cast<const char*>(png.data()), png.size()});
  } catch (const std::filesystem::filesystem_error& error) {
    if (!IsHarmless(error)) throw;
  }
}

std::shared_ptr<Texture> TextureOf(const WebResponse& response) {
  const auto* picture = std::get_if<TextureResult>(&response.Result);
  return picture && response.Succeed ? picture->Content : nullptr;
}

}  // namespace

void AssetManagementService::TrustHostOf(const std::string& url) {
  if (NetUtilFunctions::IsWebAddress(url)) trustedHosts.insert(HostOf(url));
}

bool AssetManagementService::IsTrusted(const std::string& url) const {
  return url.starts_with(Config::AssetBaseUrl) || trustedHosts.contains(HostOf(url));
}

void AssetManagementService::LoadImage(const std::string& imgUrl, const DownloadCompleted& downloadCompleted, bool isEmbedded,
                                       bool isImportant) {
  const bool isOfTheWeb = NetUtilFunctions::IsWebAddress(imgUrl);
  const std::string path = isOfTheWeb ? Util::GetLocalPathFromUrl(WithoutSpaces(imgUrl)) : imgUrl;
  if (path.empty() || (isOfTheWeb && !IsTrusted(imgUrl))) return;
  if (!isOfTheWeb) {
    SpritePtr packaged = SpriteLibrary::Packaged().Find(path);
    if (!packaged) return;
    textures[path] = std::move(packaged);
  }
  if (!textures.contains(path)) return Download(WithoutSpaces(imgUrl), path, downloadCompleted, isEmbedded, isImportant);
  // Runs before LoadImage returns, so callers must be ready for it at once.
  downloadCompleted(path);
  OnImageDownloaded.Raise(imgUrl, path);
}

SpritePtr AssetManagementService::GetSprite(const std::string& path) const {
  auto found = textures.find(path);
  if (found == textures.end()) throw MissingKeyError("No picture is loaded under " + path);
  return found->second;
}

void AssetManagementService::Download(std::string url, std::string path, const DownloadCompleted& downloadCompleted, bool isEmbedded,
                                      bool isImportant) {
  // A request for the same address is joined, even while it runs, so one transfer serves several
  // callers.
  Request request = reads.Find(url);
  if (!request) request = downloads.Find(url);
  if (!request) {
    // This moves url and path away, so the next line has to ask the request for its path.
    request = std::make_shared<DownloadData>(DownloadData{std::move(url), std::move(path), isImportant, isEmbedded});
    (isEmbedded || IsOnDisk(request->path) ? reads : downloads).Add(request);
  }
  // Joining can raise the importance but not lower it, and the place in the queue stays the same.
  request->isImportant |= isImportant;
  request->downloadCompleted.Add(downloadCompleted);
}

void AssetManagementService::OnUpdate() {
  const auto run = [this](Queue& queue, const Request& request, const Task<>& task) {
    task.RunWithoutAwait();
    // The request stays in running until its task ends, so it counts towards the limit and Find
    // still sees it. The queue is a member, so it may be touched only while the service lives.
    task.WhenEnded([self = Ref<AssetManagementService>(this), &queue, request] {
      if (self) queue.running.remove(request);
    });
  };
  while (Request next = reads.StartNext(MaxAllowedLocalTexturesLoading)) run(reads, next, RunLocalLoad(next));
  while (Request next = downloads.StartNext(MaxAllowedTexturesDownloading)) run(downloads, next, RunDownload(next));
}

// Reads a picture from the device. If it turns out not to be there, it is downloaded.
Task<> AssetManagementService::RunLocalLoad(Request request) {
  const std::string& path = request->path;
  // Another request may have filled this path while this one waited.
  if (textures.contains(path)) co_return InvokeCallback(*request);

  SpritePtr sprite = request->isEmbedded ? SpriteLibrary::Packaged().Find(request->EmbeddedPath()) : nullptr;
  if (!sprite && IsOnDisk(path)) {
    const std::shared_ptr<Texture> texture = TextureOf(co_await Client().GetTexture("file://" + path));
    if (IsDestroyed()) co_return;
    std::error_code ignored;
    // A file that gives no picture is deleted, or later runs would try it again before
    // downloading.
    if (texture)
      sprite = Sprite::Whole(texture, request->url);
    else
      std::filesystem::remove(path, ignored);
  }
  // The same request object moves on, so its callbacks go with it.
  if (!sprite) co_return downloads.waiting.push_back(request);
  textures[path] = std::move(sprite);
  InvokeCallback(*request);
}

Task<> AssetManagementService::RunDownload(Request request) {
  if (textures.contains(request->path)) co_return InvokeCallback(*request);

  Log::Info("Asset doesn't exist in this path and should be downloaded: " + request->path);
  const WebResponse response = co_await Client().Get(request->url);
  if (IsDestroyed()) co_return;
  if (!response.Succeed) {
    const std::string what = request->url + ": " + response.Error;
    if (request->isImportant) Log::Error("[AssetManagementService] : Error during important image loading " + what);
    Log::Error("[AssetManagementService] : Error during image loading " + what);
  }
  const std::shared_ptr<Texture> texture = TextureOf(response);
  // Also reached after an error. The request ends without a callback, and a later LoadImage starts
  // afresh.
  if (!texture) co_return;

  // In memory before the file is written: LoadImage can answer from here on, while those already
  // waiting are told after the write.
  textures[request->path] = Sprite::Whole(texture, request->url);
  if (HasDisk()) co_await RunOnWorker([texture, path = request->path] { StorePicture(*texture, path); });
  if (!IsDestroyed()) InvokeCallback(*request);
}

void AssetManagementService::InvokeCallback(DownloadData& request) {
  OnImageDownloaded.RaiseGuarded("AssetManagementService", request.url, request.path);
  request.downloadCompleted.RaiseGuarded("AssetManagementService", request.path);
}

WebRequest& AssetManagementService::Client() {
  if (!webRequest)
    webRequest = std::make_shared<WebRequest>(timeOut, silentRetryCount, silentRetryDelayInMilliseconds, Config::InternetCheckHostUrl());
  return *webRequest;
}

// With the data folder /d, the path /d/images/ui/star.png gives ui/star.
std::string AssetManagementService::DownloadData::EmbeddedPath() const {
  return std::filesystem::path(path).lexically_relative(Device::DataFolder() + "/images").replace_extension().generic_string();
}

AssetManagementService::Request AssetManagementService::Queue::Find(const std::string& url) const {
  for (const std::list<Request>* list : {&running, &waiting, &notImportant})
    for (const Request& request : *list)
      if (request->url == url) return request;
  return nullptr;
}

void AssetManagementService::Queue::Add(Request request) {
  // Important requests go to the front, the newest first: with x waiting, adding important A and
  // then B gives B, A, x.
  waiting.insert(request->isImportant ? waiting.begin() : waiting.end(), request);
}

void AssetManagementService::Queue::Demote() {
  // Inserting before the old first entry keeps the order: b and c, demoted while p is there, give
  // b, c, p.
  const auto demotedBefore = notImportant.begin();
  for (const Request& request : waiting)
    if (!request->isImportant) notImportant.insert(demotedBefore, request);
  waiting.remove_if([](const Request& request) { return !request->isImportant; });
}

AssetManagementService::Request AssetManagementService::Queue::StartNext(size_t limit) {
  // Demoted requests get their turn only when nothing else waits.
  std::list<Request>& from = waiting.empty() ? notImportant : waiting;
  if (from.empty() || running.size() >= limit) return nullptr;
  running.splice(running.end(), from, from.begin());
  return running.back();
}

}  // namespace ludo
