#pragma once

#include <string>
#include <vector>

#include "core/singletons/mono_singleton.h"
#include "services/consent/consent_service.h"

namespace ludo {

// The first thing that runs in the app: it has the consent service ask the player if necessary, passes the answer to the ad service, and
// loads the loading scene, even after an error. It then stays, also through restarts, because the player can change the answer in the
// settings.
class GDPRConsentChecker : public AService<GDPRConsentChecker> {
 public:
  bool OutlivesRestart() const override { return true; }
  // For trying the form out: forgets the answer at every start, and treats the devices listed below as if the law required the player's
  // consent there.
  bool debugGDPR = false;
  std::vector<std::string> deviceIdHashesDebug;
  // Set only on the checker that the first scene builds. A checker that is made later must not ask at its start, because it would end by
  // throwing the player out of the present scene.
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
