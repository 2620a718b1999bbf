/*
 * Looks up a test's switch in the configuration and its enrolment in the cache by the test's name.
 */
#include "services/ab_tests/ab_test_info.h"

#include "data/data_manager.h"
#include "data/records/building.h"
#include "persistence/cache/cache_service.h"

namespace ludo {

std::shared_ptr<ABTestConfigData> ABTestInfo::ABTestConfigData() const {
  return FindFirst(DataManager::Instance()->configData->abTestConfigData, [this](const auto& one) { return one.ABTestKey == ABTestName; });
}

bool ABTestInfo::IsEnabledFromBackend() const {
  const auto backendSwitch = ABTestConfigData();
  // A test that isn't listed counts as switched off.
  return backendSwitch && backendSwitch->ABTestValue;
}

std::shared_ptr<UserABTestConfigDataModel> ABTestInfo::LocalABTestValue() const {
  // Only the listing matters here, not the switch: a player stays enrolled after the test is
  // switched off.
  return ABTestConfigData() ? CacheService::GetABTestStartInfo(ABTestName) : nullptr;
}

}  // namespace ludo
