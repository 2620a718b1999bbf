// How the game starts.

#include "services/consent/gdpr_consent_checker.h"
#include "snap.h"
#include "support/test_backend.h"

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
  // Prepare comes first so that the backend is there to be slowed down before the launch. Its
  // latency of 10 outlasts the wait, which keeps the loading picture up.
  game.Prepare({});
  game.Backend().latency = 10;
  game.Launch();
  game.Wait(4.25);
});
const Snap loadingFailed("loading_failed", "the device's database can't be opened", [](GameStage& game) {
  // A folder in the place of the database file makes opening it fail.
  std::filesystem::create_directory(game.Folder() / "cache.db");
  // With an answer on record, the consent question doesn't stand in the way.
  LocalConsentService::Remember(true);
  game.Launch();
  game.Wait(1);
});

}  // namespace
}  // namespace ludo
