#pragma once

#include <string>

#include "core/singletons/mono_singleton.h"

namespace ludo {

// Owns the session id, by which the backend distinguishes this run from the runs of other devices. Also logs the player out when another
// device has taken over the account. The id is never stored: a restart of the app makes a new manager, and so a new id.
class ProfileManager : public AManager<ProfileManager> {
 public:
  // Empty until `CreateSessionId` has been called.
  const std::string& SessionId() const { return sessionId; }
  // Returns the id of this run, and makes it first if need be.
  const std::string& CreateSessionId();
  // Tells the player that they are logged out; when they confirm, the app starts anew as a guest.
  void HandleWebResponse();

 private:
  std::string sessionId;
};

}  // namespace ludo
