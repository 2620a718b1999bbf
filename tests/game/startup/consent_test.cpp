/*
 * Checks the consent form that comes before loading, and how the player's answer reaches the ads.
 * An answer given in one run is verified in the next: the game is killed, the ads are replaced by
 * a fresh object, and the privacy settings it receives are read.
 */
#include "platform/outside/video_ads.h"
#include "services/consent/gdpr_consent_checker.h"
#include "support/game_stage.h"
#include "support/test_backend.h"

namespace ludo {
namespace {

class ConsentTest : public GameStage {
 protected:
  // Whether the ads of the next start have the player's consent. The player must not be asked again.
  bool HaveAdsConsentNextTime() {
    End(Ending::Killed);
    // A new object holds no settings from the run before. It must be in place before the launch,
    // which hands the consent over.
    const auto ads = std::make_shared<LocalVideoAds>();
    Outside<VideoAds>::Use(ads);
    Launch();
    WaitUntil(IsInLobby, 3);
    EXPECT_TRUE(ads->privacy.doNotSell);
    return ads->privacy.hasUserConsent;
  }
};

TEST_F(ConsentTest, ThePlayerIsAskedOnceBeforeAnythingIsSentAndCanChangeTheirMind) {
  Launch();
  Wait(2);
  // While the form is open, neither the backend nor the event log may have received anything.
  EXPECT_TRUE(Backend().Asked("").empty());
  EXPECT_TRUE(SentEvents().empty());
  Tap("Decline");
  ASSERT_TRUE(WaitUntil(IsInLobby, 3));
  EXPECT_FALSE(HaveAdsConsentNextTime());

  // The player has declined before. Close drops the flipped switch, so consent stays off, while
  // Save keeps it and turns consent on.
  for (const std::string button : {"Close", "Save"}) {
    ASSERT_TRUE(GDPRConsentChecker::Instance()->CanShowConsentForm());
    GDPRConsentChecker::Instance()->ShowConsentForm();
    Wait(0.5);
    Tap("ConsentForm/Switch");
    Tap("ConsentForm/" + button);
    EXPECT_TRUE(IsInLobby() && !IsShown("ConsentForm"));
    EXPECT_EQ(HaveAdsConsentNextTime(), button == "Save");
  }
}

TEST_F(ConsentTest, AServiceThatFailsOrHasNothingToAskHoldsNobodyUp) {
  // The update fails, the form fails, or no consent is needed. In each case loading has to begin
  // within 0.2 seconds, without a tap.
  const std::function<void(LocalConsentService&)> scripts[] = {[](auto& service) {
                                                                 service.updateError = FormError{2, "no network"};
                                                               },
                                                               [](auto& service) {
                                                                 service.formError = FormError{4, "no form"};
                                                               },
                                                               [](auto& service) { service.isConsentNeeded = false; }};
  for (const auto& script : scripts) {
    const auto service = std::make_shared<LocalConsentService>();
    script(*service);
    Outside<ConsentService>::Use(service);
    Launch();
    EXPECT_TRUE(WaitUntil([] { return Scenes::ActiveName() == "Loading"; }, 0.2));
    End(Ending::Killed);
  }
}

}  // namespace
}  // namespace ludo
