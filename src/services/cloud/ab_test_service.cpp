/*
 * Fetches the remote configuration and answers questions about its values. `Init` waits for the
 * cloud services, then `Fetch` sets the time limit and the defaults before it asks for new values.
 * Both success and failure end in `FetchComplete`, which raises one of the two events.
 */
#include "services/cloud/ab_test_service.h"

#include "platform/outside/cloud.h"
#include "services/cloud/cloud_core_service.h"

namespace ludo {

void ABTestService::Init(OrderedMap<std::string, Scalar> newDefaults, int newFetchTimeout) {
  defaults = std::move(newDefaults);
  fetchTimeout = newFetchTimeout;
  // If the cloud services fail, no fetch is started, but the end is still announced so that nobody
  // waits forever.
  CloudCoreService::Instance()->Init({this, [this] { Fetch().RunWithoutAwait(); }}, {this, [this] { FetchComplete(false); }});
}

Task<> ABTestService::Fetch() {
  bool hasAsked = false;
  // Every error ends the fetch, because the player waits for its end behind a blocked screen.
  try {
    RemoteConfig& config = Outside<RemoteConfig>::Get();
    // The limit is passed in milliseconds, so 10 seconds become 10000; the 64-bit factor keeps the
    // product from overflowing an `int`.
    Task<> settings = config.SetSettings(int64_t{1000} * fetchTimeout, 0);
    co_await settings;
    Log::Info("[ABTestService] Setting up the remote configuration");
    Task<> installation = config.SetDefaults(defaults);
    co_await installation;
    // Until this point an error means that nothing was asked for, and the last fetch status must
    // not be taken for the result of this fetch.
    hasAsked = true;
    Task<> fetch = config.FetchAndActivate();
    co_await fetch;
  } catch (const std::exception& error) {
    Log::Error(std::string("[ABTestService] ") + error.what());
  }
  // The service may have been destroyed during one of the waits.
  if (!IsDestroyed()) FetchComplete(hasAsked && Outside<RemoteConfig>::Get().LastFetchStatus() == RemoteConfig::FetchStatus::Success);
}

void ABTestService::FetchComplete(bool succeeded) {
  Log::Info("================= [RemoteConfigManager] FetchComplete");
  // Set before the event is raised, so a handler that checks `InitEnded` already sees true.
  initEnded = true;
  (succeeded ? onRemoteConfigFetchSuccess : onRemoteConfigFetchFail).Raise();
}

std::string ABTestService::GetString(std::string_view key) const { return Outside<RemoteConfig>::Get().Value(key).AsText().value_or(""); }
int64_t ABTestService::GetLong(std::string_view key) const { return Outside<RemoteConfig>::Get().Value(key).AsInteger(); }
double ABTestService::GetDouble(std::string_view key) const { return Outside<RemoteConfig>::Get().Value(key).AsNumber(); }

bool ABTestService::GetBool(std::string_view key) const {
  const Scalar value = Outside<RemoteConfig>::Get().Value(key);
  // A value that arrives as the text "true" counts as true too.
  return value.AsFlag() || value == Scalar("true");
}

}  // namespace ludo
