#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/base/callback.h"
#include "platform/loop/task.h"
#include "platform/outside/outside.h"
#include "platform/record/json_value.h"

namespace ludo {

// The player's id at an outside log-in service, and the proof of the log-in.
struct AccessToken {
  std::string userId, text;
};

// What the game needs of the two outside log-in services. StandInLogin plays both, until the real ones are put in with `Outside::Use`. All
// answers come on the main thread.

class FacebookSdk {
 public:
  struct LoginAnswer {
    std::string error;
    bool isCancelled = false;
    std::string rawResult;
  };
  struct GraphAnswer {
    std::string error;
    JsonValue result;
  };

  virtual ~FacebookSdk() = default;
  virtual bool IsInitialized() const = 0;
  // Starts the service, and restores the log-in of an earlier run of the app.
  virtual Task<> Init() = 0;
  virtual void ActivateApp() = 0;
  virtual void FetchDeferredAppLinkData() = 0;
  // The token of the present log-in; none when the player isn't logged in.
  virtual std::optional<AccessToken> CurrentAccessToken() const = 0;
  virtual Task<LoginAnswer> LogInWithReadPermissions(std::vector<std::string> permissions) = 0;
  virtual void LogOut() = 0;
  virtual Task<GraphAnswer> GraphGet(std::string path) = 0;
  // The full web address of a path of this service.
  virtual std::string GraphAddress(const std::string& path) const = 0;

  static std::shared_ptr<FacebookSdk> StandIn();
};

class GoogleSdk {
 public:
  struct Configuration {
    std::string webClientId;
    bool requestEmail = false, requestIdToken = false, useGameSignIn = false;
  };

  virtual ~GoogleSdk() = default;
  // Asks the player only when they are not signed in yet. Throws an OperationCancelledError when the player declines.
  virtual Task<std::optional<AccessToken>> SignIn(Configuration configuration) = 0;
  virtual void SignOut() = 0;

  static std::shared_ptr<GoogleSdk> StandIn();
};

}  // namespace ludo
