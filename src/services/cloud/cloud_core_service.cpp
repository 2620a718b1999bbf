/*
 * Runs one dependency check at a time for all callers of Init. Callers that arrive during a check
 * just queue their callbacks, and after a success they are answered on the spot.
 */
#include "services/cloud/cloud_core_service.h"

#include "platform/outside/cloud.h"

namespace ludo {

void CloudCoreService::Init(Callback<void()> callback, Callback<void()> onFail) {
  if (state == EInitState::Succeeded) return callback();
  OnInit.Add(std::move(callback));
  pendingFailureCallbacks.push_back(std::move(onFail));
  if (state == EInitState::InProgress) return;
  state = EInitState::InProgress;
  CheckDependencies().RunWithoutAwait();
}

Task<> CloudCoreService::CheckDependencies() {
  // An exception leaves this value in place, so it takes the same path as a failed check.
  auto result = CloudRuntime::Status::Missing;
  try {
    Task<CloudRuntime::Status> check = Outside<CloudRuntime>::Get().CheckDependencies();
    result = co_await check;
  } catch (const std::exception& error) {
    Log::Error(std::string("[CloudCoreService] ") + error.what());
  }
  // The list is emptied before any callback runs, so an `onFail` that calls Init again queues for
  // the new check.
  const auto failureCallbacks = std::exchange(pendingFailureCallbacks, {});
  const std::string line = "[CloudCoreService] dependencies: " + EnumName(result);
  if (result == CloudRuntime::Status::Available) {
    state = EInitState::Succeeded;
    Log::Info(line);
    std::exchange(OnInit, {}).Raise();
  } else {
    state = EInitState::Failed;
    for (auto& onFail : failureCallbacks) onFail();
    Log::Error(line);
  }
}

}  // namespace ludo
