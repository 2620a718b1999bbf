#pragma once

#include "core/singletons/mono_singleton.h"

namespace ludo {

struct ConfigData;
struct UserData;

// Holds the configuration and the player that come with the app, made from the packaged content. DataManager begins with them, before the
// cache or the backend has answered.
class EmbeddedDataManager : public AManager<EmbeddedDataManager> {
 public:
  void OnInstanceCreated() override;
  // None when the packaged content can't be read.
  const std::shared_ptr<ludo::ConfigData>& ConfigData() const { return configData; }
  const std::shared_ptr<ludo::UserData>& UserData() const { return userData; }

 private:
  std::shared_ptr<ludo::ConfigData> configData;
  std::shared_ptr<ludo::UserData> userData;
};

}  // namespace ludo
