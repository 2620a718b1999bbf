/*
 * Sends the requests from which the other operations of RequestManager are built. GET and POST
 * take the same path: the address is logged, the app's version and the headers are added, and the
 * one shared WebRequest sends the result. Callers get the raw response and judge its status
 * themselves. Failures reach analytics by two routes, one called by the operations and one called
 * by the client while it retries.
 */
#include "net/backend/request_manager.h"

#include "data/models/journal.h"
#include "data/records/rewards.h"
#include "net/backend/config.h"
#include "net/backend/device_secret.h"
#include "net/web/web_request.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/base/app_static.h"
#include "platform/base/log.h"
#include "platform/device/device.h"
#include "platform/loop/time.h"
#include "platform/record/record_json.h"
#include "services/analytics/analytic_events.h"

namespace ludo {
namespace {
// Null until the first call of Client().
AppStatic<std::shared_ptr<WebRequest>> webRequest;
}

// The probe address is read from Config once, when the client is made. A later SetHost would
// change what GetUrl returns, but not this address, so the host has to be set before the first
// request.
WebRequest& RequestManager::Client() {
  if (!*webRequest) {
    *webRequest = std::make_shared<WebRequest>(TimeOut, SilentRetryCount, SilentRetryDelayInMilliseconds, Config::InternetCheckHostUrl());
    (*webRequest)->RetryHandler.Add(&SendRequestSilentFailed);
  }
  return **webRequest;
}

std::string RequestManager::GetUrl(std::string_view path) { return Config::API_URL().append(path); }

// An empty path makes GetUrl return the bare prefix of the backend, and only addresses that begin
// with it get the device's secret. A picture from another host gets just the client's header.
WebFields RequestManager::WithClientHeaders(const std::string& url, WebFields headers) {
  headers.Add(LudoHeader, "1");
  // Requests that aren't about a player get this header, too. A busy server keeps some capacity for devices that it knows, and strangers at
  // the same address can't use that up.
  if (url.starts_with(GetUrl(""))) headers.Add(DeviceHeader, DeviceSecret());
  return headers;
}

Task<WebResponse> RequestManager::GetRequest(std::string url, WebFields parameters, WebFields headers) {
  DebugLog("GET -> url: " + url);
  parameters.Add(AppVersion, Device::AppVersion());
  co_return co_await Client().Get(url, std::move(parameters), WithClientHeaders(url, std::move(headers)));
}

// With a TimeOut of 20, a good answer that comes 20.5 seconds after sending is kept, and one that
// comes after 300 seconds is requested again. A failed answer is returned at once, however old it
// is. The address and parameters are copied for each round, because the next one may need them.
Task<WebResponse> RequestManager::GetTimedRequest(std::string url, WebFields parameters) {
  while (true) {
    WebResponse response = co_await GetRequest(url, parameters);
    // Each attempt has a time-out. If one took longer, the app has slept meanwhile.
    if (!response.Succeed || Time::UnscaledNow() - response.SentAt <= TimeOut + 1) co_return response;
  }
}

Task<WebResponse> RequestManager::PostRequest(std::string url, WebFields form, WebFields headers) {
  DebugLog("POST -> url: " + url);
  // The version goes into the address, because the body belongs to the caller. The address must
  // not have a query yet, as the "?" is added unconditionally.
  url += std::string("?") + AppVersion + "=" + Device::AppVersion();
  co_return co_await Client().Post(url, std::move(form), WithClientHeaders(url, std::move(headers)));
}

Task<WebResponse> RequestManager::PostRequest(std::string url, std::string json, WebFields headers) {
  DebugLog("POST -> url: " + url);
  url += std::string("?") + AppVersion + "=" + Device::AppVersion();
  co_return co_await Client().Post(url, std::move(json), WithClientHeaders(url, std::move(headers)));
}

// A session that the caller has already put into the headers stays.
void RequestManager::AddSessionHeader(WebFields& headers, const std::string& sessionId) {
  if (!sessionId.empty() && !headers.Contains(SessionHeader)) headers.Add(SessionHeader, sessionId);
}

// The two headers are independent: without an id there is no request header, and without amounts
// there is no gain header. The name can differ from the id, as in SyncSocialAccount, which sends a
// new id with a fixed name.
void RequestManager::AddClaimHeaders(WebFields& headers, const std::string& requestId, const std::string& name, const Rewards& rewards) {
  if (!requestId.empty()) headers.Add(RequestHeader, requestId);
  GainModel gain;
  gain.Name = name;
  gain.What = RewardData::AmountsOf(rewards);
  if (!gain.What.empty()) headers.Add(GainHeader, WriteJson(gain));
}

Task<bool> RequestManager::CheckInternetConnection() {
  const bool isConnected = co_await Client().CheckInternetConnection();
  if (!isConnected) RequestFailed("pingFailed");
  co_return isConnected;
}

// Only reports. It doesn't throw, so the caller still has to deal with the failed response.
void RequestManager::RequestFailed(std::string_view requestName) {
  DebugErrorLog("Failed: " + std::string(requestName));
  using Name = AnalyticEvents::ParametrType;
  AnalyticEvents::SendEvent(AnalyticEvents::RequestFailed,
                            {{Name::RequestedUserId, PreferenceManager::GetUserPublicId()}, {Name::RequestName, requestName}});
}

// Client() registers this with the retry handler. All requests share that handler, so the event
// carries the address instead of an operation's name.
void RequestManager::SendRequestSilentFailed(const std::string& url) {
  using Name = AnalyticEvents::ParametrType;
  AnalyticEvents::SendEvent(AnalyticEvents::RequestSilentFailed,
                            {{Name::RequestedUserId, PreferenceManager::GetUserPublicId()}, {Name::RequestUrl, url}});
}

void RequestManager::DebugLog(std::string_view message) {
  if (LOG_ENABLE) Log::Info(message);
}

void RequestManager::DebugErrorLog(std::string_view message) {
  if (LOG_ENABLE) Log::Error(message);
}

}  // namespace ludo
