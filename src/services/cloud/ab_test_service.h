#pragma once

#include "core/singletons/mono_singleton.h"
#include "platform/base/ordered_map.h"
#include "platform/base/scalar.h"
#include "platform/loop/task.h"
#include "services/analytics/user_main_properties.h"

namespace ludo {

// Access to the remote configuration: one fetch in each run, with defaults for what can't be fetched. The code that asks for a value
// decides what the value means.
class ABTestService : public AService<ABTestService> {
 public:
  // One of the two is raised when the fetch has ended. Code that may subscribe later than that must check `InitEnded` first.
  Event<> onRemoteConfigFetchSuccess, onRemoteConfigFetchFail;
  bool InitEnded() const { return initEnded; }

  // Starts the fetch, which ends by itself after `fetchTimeout` seconds.
  void Init(OrderedMap<std::string, Scalar> defaults, int fetchTimeout);

  // The value in force: fetched or default. Without either it is empty, 0 or false.
  std::string GetString(std::string_view key) const;
  int64_t GetLong(std::string_view key) const;
  double GetDouble(std::string_view key) const;
  bool GetBool(std::string_view key) const;

 private:
  Task<> Fetch();
  void FetchComplete(bool succeeded);

  OrderedMap<std::string, Scalar> defaults;
  int fetchTimeout = 0;
  bool initEnded = false;
};

}  // namespace ludo
