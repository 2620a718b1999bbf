#pragma once

#include <functional>

#include "platform/base/enum_names.h"
#include "platform/base/ordered_map.h"
#include "platform/base/scalar.h"
#include "platform/loop/task.h"
#include "platform/outside/outside.h"

namespace ludo {

// The runtime on the device that several outside services share: analytics, remote configuration, crash log, push messages.
class CloudRuntime {
 public:
  enum class Status { Available, Missing, Disabled, OutOfDate };

  virtual ~CloudRuntime() = default;
  // Finds out whether these services can work on this device.
  virtual Task<Status> CheckDependencies() = 0;

  static std::shared_ptr<CloudRuntime> StandIn();
};
LUDO_ENUM_NAMES(CloudRuntime::Status, Available, Missing, Disabled, OutOfDate)

// The stand-in for the runtime: returns `answer` after a moment.
class LocalCloudRuntime : public CloudRuntime {
 public:
  Status answer = Status::Available;
  double answerSeconds = 0.01;
  int checks = 0;

  Task<Status> CheckDependencies() override;
};

// Values that the makers of the game can change without a new version.
class RemoteConfig {
 public:
  enum class FetchStatus { Success, Failure, Pending };

  virtual ~RemoteConfig() = default;
  virtual Task<> SetSettings(int64_t fetchTimeoutMilliseconds, int64_t minimumFetchIntervalMilliseconds) = 0;
  // Sets the values that count until others are fetched.
  virtual Task<> SetDefaults(OrderedMap<std::string, Scalar> defaults) = 0;
  // Fetches the values, which count from then on. `LastFetchStatus` then tells whether that has worked.
  virtual Task<> FetchAndActivate() = 0;
  virtual FetchStatus LastFetchStatus() = 0;
  // The value that counts now; an empty Scalar for an unknown key.
  virtual Scalar Value(std::string_view key) = 0;
  // Whether the value was set on this device, to try it out.
  virtual bool IsOnTrial(std::string_view /*key*/) { return false; }

  static std::shared_ptr<RemoteConfig> StandIn();
};

// The stand-in for the service. Fetches `remoteValues` when `answer` is a success, or when the data folder holds the file `FileName` with
// values like {"countDownTimer": 5}. The values of the file then replace those of `remoteValues`.
class LocalRemoteConfig : public RemoteConfig {
 public:
  static constexpr const char* FileName = "remote_config.json";

  FetchStatus answer = FetchStatus::Failure;
  OrderedMap<std::string, Scalar> remoteValues;
  double answerSeconds = 0.01;
  int64_t fetchTimeout = 0;

  Task<> SetSettings(int64_t fetchTimeoutMilliseconds, int64_t minimumFetchIntervalMilliseconds) override;
  Task<> SetDefaults(OrderedMap<std::string, Scalar> defaults) override;
  Task<> FetchAndActivate() override;
  FetchStatus LastFetchStatus() override { return status; }
  Scalar Value(std::string_view key) override { return values.Get(key); }
  bool IsOnTrial(std::string_view key) override { return trialValues.Contains(key); }

 private:
  // Reads the values of the file `FileName`. Returns false when there is no such file, or it can't be read.
  bool ReadTrialValues();

  OrderedMap<std::string, Scalar> values, trialValues;
  FetchStatus status = FetchStatus::Pending;
};

}  // namespace ludo
