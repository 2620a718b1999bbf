/*
 * Answers for the device runtime and the remote configuration from local data after a short wait.
 * Defaults replace the table of values that count; a successful fetch lays the remote values over
 * it, then those of the trial file. A failed fetch leaves the table as it was.
 */
#include "platform/outside/cloud.h"

#include "platform/base/log.h"
#include "platform/device/device.h"
#include "platform/record/record_json.h"
#include "platform/storage/files.h"

namespace ludo {

std::shared_ptr<CloudRuntime> CloudRuntime::StandIn() { return std::make_shared<LocalCloudRuntime>(); }
std::shared_ptr<RemoteConfig> RemoteConfig::StandIn() { return std::make_shared<LocalRemoteConfig>(); }

Task<CloudRuntime::Status> LocalCloudRuntime::CheckDependencies() {
  checks++;
  Task<> wait = Delay(answerSeconds);
  co_await wait;
  co_return answer;
}

Task<> LocalRemoteConfig::SetSettings(int64_t fetchTimeoutMilliseconds, int64_t) {
  fetchTimeout = fetchTimeoutMilliseconds;
  return Yield();
}

Task<> LocalRemoteConfig::SetDefaults(OrderedMap<std::string, Scalar> defaults) {
  values = std::move(defaults);
  return Yield();
}

Task<> LocalRemoteConfig::FetchAndActivate() {
  Task<> wait = Delay(answerSeconds);
  co_await wait;
  // The trial file is read at every fetch, and a readable one makes the fetch succeed even if
  // `answer` is a failure.
  status = ReadTrialValues() ? FetchStatus::Success : answer;
  Log::Info(status == FetchStatus::Success ? "[RemoteConfig] fetched" : "[RemoteConfig] nothing fetched");
  if (status != FetchStatus::Success) co_return;
  for (auto& [key, value] : remoteValues) values[key] = value;
  for (auto& [key, value] : trialValues) values[key] = value;
}

bool LocalRemoteConfig::ReadTrialValues() {
  trialValues.clear();
  const auto text = Device::DataFolder().empty() ? std::nullopt : ReadFile(Device::DataFolder() + "/" + FileName);
  if (!text) return false;
  try {
    // A text that can't be read throws before the assignment, so no key is on trial then.
    trialValues = ReadJson<OrderedMap<std::string, Scalar>>(std::string_view(*text));
    return true;
  } catch (const DataError& error) {
    Log::Error(std::string("[RemoteConfig] ") + FileName + " is passed over: " + error.what());
    return false;
  }
}

}  // namespace ludo
