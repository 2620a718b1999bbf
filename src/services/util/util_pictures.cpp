/*
 * Turns picture addresses into paths below the images folder, loads pictures onto images and fits
 * a background to its picture. Addresses under Config::AssetBaseUrl keep the rest of their path,
 * while others first pass through OtherHostsPath; KeepNames then filters both kinds. ShowPicture
 * loads through SetPlayerAvatar, whose result comes by callback, so each image counts its requests
 * to tell the latest from older ones.
 */
#include <cmath>

#include "core/util/string_extension.h"
#include "net/backend/config.h"
#include "net/images/asset_management_service.h"
#include "platform/animation/skeleton_data.h"
#include "platform/base/errors.h"
#include "platform/device/device.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"
#include "platform/web/http.h"
#include "services/error_reporting/error_reporting_service.h"
#include "services/util/util.h"

namespace ludo {
namespace {

// Keeps only the parts of the path that are plain names of folders or files, escaped or not, so that the path can't lead upwards.
std::string KeepNames(std::string_view path) {
  std::string kept;
  while (!path.empty()) {
    const size_t end = std::min(path.find_first_of("/\\"), path.size());
    const std::string_view name = path.substr(0, end);
    const std::string plain = Http::Unescape(name);
    // The unescaped form is checked but the written form is kept, so "%2e%2e" is dropped like
    // "..". The explicit length 3 is needed because the null character would otherwise end the
    // set.
    if (!plain.empty() && plain != "." && plain != ".." && plain.find_first_of(std::string_view("/\\\0", 3)) == plain.npos)
      kept.append("/").append(name);
    // The last name has no separator behind it, so the minimum keeps the cut within the view.
    path.remove_prefix(std::min(end + 1, path.size()));
  }
  return kept;
}

// Pictures from other hosts lie in a folder for each host, so that they can't replace one of the game's own. Addresses without a file name
// are often generated ones; their whole path and query then make up the name.
std::string OtherHostsPath(std::string_view url) {
  const size_t scheme = url.starts_with("https://") ? 8 : url.starts_with("http://") ? 7 : 0;
  if (scheme == 0) return {};
  url.remove_prefix(scheme);
  const size_t hostEnd = std::min(url.find_first_of("/?#"), url.size());
  const std::string host = "/" + StringExtension::RemoveSpecialChars(url.substr(0, hostEnd)).value_or("") + "/";
  url.remove_prefix(hostEnd);

  const std::string_view path = url.substr(0, url.find_first_of("?#"));
  // The query is left out here, so addresses that differ only in their query share one file. The
  // doubled slash between host and path does no harm, because KeepNames drops empty names.
  if (!Util::GetExtensionFromUrl(path).empty()) return host + std::string(path);
  const MaybeText name = StringExtension::RemoveDotChars(StringExtension::RemoveSpecialChars(url).value_or(""));
  return name ? host + *StringExtension::AddExtension(*name, "png") : "";
}

}  // namespace

bool Util::IsExternalUrl(std::string_view url) { return !url.starts_with(Config::AssetBaseUrl); }

std::string Util::GetExtensionFromUrl(std::string_view url) {
  // The host goes first, so that a bare host ending in ".com" doesn't yield an extension.
  if (const size_t scheme = url.find("://"); scheme != url.npos) url.remove_prefix(std::min(url.find('/', scheme + 3), url.size()));
  const std::string_view path = url.substr(0, url.find_first_of("?#"));
  const size_t dot = path.find_last_of("./");
  // The last dot or slash decides: "a.b/c" and "c." have no extension, "c.png" has ".png".
  return dot != path.npos && path[dot] == '.' && dot + 1 < path.size() ? std::string(path.substr(dot)) : "";
}

std::string Util::GetLocalPathFromUrl(std::string_view url) {
  if (url.empty()) return {};
  // KeepNames puts a slash before each name, so its result can follow "/images" directly, and an
  // address without a usable name comes out empty and is reported.
  const std::string path = KeepNames(IsExternalUrl(url) ? OtherHostsPath(url) : std::string(url.substr(Config::AssetBaseUrl.size())));
  if (!path.empty()) return Device::DataFolder() + "/images" + path;
  ErrorReportingService::Notify("Can't Get Local Path From Url: [" + std::string(url) + "]");
  return {};
}

void Util::SetPlayerAvatar(const std::string& avatarUrl, Callback<void(SpritePtr)> onImageReady, bool isAvatarEmbedded) {
  AssetManagementService* images = AssetManagementService::Instance();
  if (!images) return;
  const auto completed = [onImageReady = std::move(onImageReady)](const std::string& path) {
    // The service is looked up again because it may be gone when loading completes; the callback
    // is then not called.
    if (const auto* loaded = AssetManagementService::Instance()) onImageReady(loaded->GetSprite(path));
  };
  images->LoadImage(avatarUrl, completed, isAvatarEmbedded, false);
}

void Util::ShowPicture(Image& image, const std::string& url, bool isEmbedded) {
  const auto show = [&image, asked = ++image.pictureRequests](SpritePtr picture) {
    // If requests 1 and 2 are both loading, the counter stands at 2 and picture 1 is dropped, even
    // when it arrives last.
    if (asked == image.pictureRequests) image.SetSprite(std::move(picture));
  };
  SetPlayerAvatar(url, {&image, show}, isEmbedded);
}

std::string Util::GetCitySkeletalAnimation(const std::string& path) {
  std::string name = CitiesSkeletalAnimations + path;
  if (SkeletonData::Get(name)->Parts().empty()) throw MissingKeyError("There is no skeleton " + name);
  return name;
}

void Util::AlignBackgroundSprite(const Image& backgroundImage, RectTransform& background) {
  if (!backgroundImage.Sprite()) return;
  const Vec2 picture = backgroundImage.Sprite()->size;
  const float height = background.Size().y;
  // The height stays and the width is cut to a whole number: a 1920 by 1080 picture at height 1000
  // becomes 1777 wide.
  background.SetSize({std::trunc(height * picture.x / picture.y), height});
}

}  // namespace ludo
