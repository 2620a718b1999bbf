// How the game starts.

#include "services/consent/gdpr_consent_checker.h"
#include "snap.h"

namespace ludo {
namespace {

const Snap consentForm("consent", "the question of the first launch", [](GameStage& game) {
  game.Launch();
  game.Wait(1);
});
const Snap consentOptions("consent_options", "the same choice, from the settings", [](GameStage& game) {
  game.StartInLobby();
  GDPRConsentChecker::Instance()->ShowConsentForm();
  game.Wait(1);
});
const Snap loadingScene("loading", "the picture that the game starts with", [](GameStage& game) {
  game.Prepare({});
  game.Launch();
  game.Wait(0.28);
});

}  // namespace
}  // namespace ludo
