#include "net/images/asset_management_service.h"

#include "platform/base/errors.h"
#include "platform/draw/sprite_library.h"

namespace ludo {

void AssetManagementService::LoadImage(const std::string& imgUrl, const DownloadCompleted& downloadCompleted, bool /*isEmbedded*/,
                                       bool /*isImportant*/) {
  if (imgUrl.empty()) return;
  SpritePtr& sprite = textures[imgUrl];
  if (!sprite) sprite = SpriteLibrary::Packaged().Find(imgUrl);
  if (sprite) downloadCompleted(imgUrl);
}

SpritePtr AssetManagementService::GetSprite(const std::string& path) const {
  auto found = textures.find(path);
  if (found == textures.end() || !found->second) throw MissingKeyError("No picture is loaded under " + path);
  return found->second;
}

}  // namespace ludo
