#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/base/scalar.h"

namespace ludo {

struct ABTestConfigData;
struct UserABTestConfigDataModel;

// One remote value of a test, and the function that applies it.
struct RemoteConfigParamInfo {
  std::string RemoteConfigKey;
  std::function<void(const std::string& key)> Handler;
  Scalar DefaultValue;
};

// One A/B test. It keeps no state: the backend's switch and the player's enrolment are looked up whenever they are asked for.
struct ABTestInfo {
  std::string ABTestName;       // also the key of its switch and of its enrolment
  std::string ActivationEvent;  // sent when the player is enrolled
  std::vector<RemoteConfigParamInfo> RemoteConfigParams;

  // The test's switch in the backend's configuration; none when the configuration doesn't list the test.
  std::shared_ptr<ludo::ABTestConfigData> ABTestConfigData() const;
  bool IsEnabledFromBackend() const;
  // The player's enrolment, which counts only while the test is listed.
  std::shared_ptr<UserABTestConfigDataModel> LocalABTestValue() const;
  bool HasAlreadyBeenIncludedInABTest() const { return LocalABTestValue() != nullptr; }
  bool ShouldBeIncludedInABTest() const { return IsEnabledFromBackend() && !HasAlreadyBeenIncludedInABTest(); }
};

}  // namespace ludo
