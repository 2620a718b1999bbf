#include "net/backend/device_secret.h"

#include <filesystem>

#include "platform/base/app_static.h"
#include "platform/base/secrets.h"
#include "platform/device/device.h"
#include "platform/storage/files.h"

namespace ludo {
namespace {

AppStatic<std::string> deviceSecret;

// Throws when a new secret can't be stored. Otherwise the next start would make another secret, and the backend would refuse it access to
// the player that was made with this one.
std::string ReadOrMakeSecret(const std::filesystem::path& file) {
  if (std::optional<std::string> stored = ReadFile(file); stored && Secrets::IsWellFormed(*stored)) return *stored;
  std::string secret = Secrets::New();
  ReplaceFile(file, secret);
  return secret;
}

}  // namespace

const std::string& DeviceSecret() {
  if (deviceSecret->empty())
    *deviceSecret = Device::DataFolder().empty() ? Secrets::New() : ReadOrMakeSecret(Device::DataFolder() + "/device_secret");
  return *deviceSecret;
}

}  // namespace ludo
