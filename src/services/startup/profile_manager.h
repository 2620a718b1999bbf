#pragma once

#include <string>

#include "core/singletons/mono_singleton.h"

namespace ludo {

// Owns the id by which the backend tells this run from those of other devices, and answers when another device has taken the account over.
// The id is never stored: a restart of the app makes a new manager, and so a new id.
class ProfileManager : public AManager<ProfileManager> {
 public:
  // Empty until it has been created.
  const std::string& SessionId() const { return sessionId; }
  // Makes the id of this run, unless there is one, and gives it.
  const std::string& CreateSessionId();
  // Tells the player that they are logged out; when they confirm, the app starts anew as a guest.
  void HandleWebResponse();

 private:
  std::string sessionId;
};

}  // namespace ludo
