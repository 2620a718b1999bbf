#pragma once

#include "core/singletons/mono_singleton.h"

namespace ludo {

struct ConfigData;
struct UserData;

// Holds the configuration and the player that come with the app: what DataManager begins with, before the cache or the backend has
// answered. It reads them from the packaged content when it is made.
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
