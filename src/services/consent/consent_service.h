#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "platform/outside/outside.h"

namespace ludo {

struct FormError {
  int ErrorCode = 0;
  std::string Message;
};

// The outside service that finds out whether the player must be asked about their data, asks them, and keeps the answer.
class ConsentService {
 public:
  using Outcome = std::optional<FormError>;  // none when all went well
  using Answer = std::function<void(Outcome)>;
  struct Request {
    bool isUnderAgeOfConsent = false;
    bool pretendsConsentIsNeeded = false;  // on the test devices
    std::vector<std::string> testDeviceHashedIds;
  };

  virtual ~ConsentService() = default;
  // Forgets the player's answer.
  virtual void Reset() = 0;
  virtual void Update(const Request& request, Answer answer) = 0;
  // Answers once the form is closed, or without a form when the player needn't be asked.
  virtual void LoadAndShowConsentFormIfRequired(Answer answer) = 0;
  virtual void ShowPrivacyOptionsForm(Answer answer) = 0;
  virtual bool CanRequestAds() = 0;
  virtual bool IsConsentFormAvailable() = 0;

  static std::shared_ptr<ConsentService> StandIn();
};

// Asks with the game's own form, once, and keeps the answer among the preferences.
class LocalConsentService : public ConsentService {
 public:
  bool isConsentNeeded = true;
  // Errors that the service pretends to meet.
  Outcome updateError, formError;

  static void Remember(bool hasConsented);

  void Reset() override;
  void Update(const Request& request, Answer answer) override;
  void LoadAndShowConsentFormIfRequired(Answer answer) override;
  void ShowPrivacyOptionsForm(Answer answer) override;
  bool CanRequestAds() override;
  bool IsConsentFormAvailable() override { return isConsentNeeded; }
};

}  // namespace ludo
