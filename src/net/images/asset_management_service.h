#pragma once

#include <map>
#include <string>

#include "core/singletons/mono_singleton.h"
#include "platform/draw/sprite.h"

namespace ludo {

// Turns the picture addresses of configuration and player into sprites. For now it knows the pictures that come with the app, whose address
// is their id; pictures of the web are left out.
class AssetManagementService : public AService<AssetManagementService> {
 public:
  // Told the path under which the picture can be asked for.
  using DownloadCompleted = Callback<void(const std::string&)>;

  // Calls back when the picture is there, which can be inside this call, and never when it can't be had. An empty address does nothing.
  void LoadImage(const std::string& imgUrl, const DownloadCompleted& downloadCompleted, bool isEmbedded, bool isImportant);
  // The picture of a path that a callback has named.
  SpritePtr GetSprite(const std::string& path) const;

 private:
  std::map<std::string, SpritePtr> textures;
};

}  // namespace ludo
