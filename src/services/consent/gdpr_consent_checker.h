#pragma once

#include <string>
#include <vector>

#include "core/singletons/mono_singleton.h"
#include "services/consent/consent_service.h"

namespace ludo {

// The first thing the app does: it lets the consent service ask the player if it has to, tells the ads what came of it, and goes on to the
// loading scene whatever happens. It then stays, also through restarts, for the settings, where the player can change their mind.
class GDPRConsentChecker : public AService<GDPRConsentChecker> {
 public:
  bool OutlivesRestart() const override { return true; }
  // For trying the form out: forgets the answer at every start and takes these devices to be where consent is needed.
  bool debugGDPR = false;
  std::vector<std::string> deviceIdHashesDebug;
  // Only the one that the first scene brings along begins the step; one made on demand must not throw the player out of their scene.
  bool asksAtStart = false;

  void OnStart() override;
  // Whether there are privacy options to show.
  bool CanShowConsentForm() const;
  // Shows the privacy options.
  void ShowConsentForm();

 private:
  void ShowGDPRConsentBanner();
  static void OnConsentInfoUpdated(const ConsentService::Outcome& consentError);
  static void LoadAndShowConsentFormIfRequiredComplete(const ConsentService::Outcome& formError);
  static void ShowPrivacyOptionsFormComplete(const ConsentService::Outcome& formError);
};

}  // namespace ludo
