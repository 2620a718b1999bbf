/*
 * Keeps the player's answer as a number in the preferences and decides from it whether to show a
 * form and whether ads may be requested. Answers that need no form are posted to the engine, while
 * those from a form come with the player's click. The two error members replace the normal outcome
 * of the calls they belong to.
 */
#include "services/consent/consent_service.h"

#include "persistence/prefs/preference_manager.h"
#include "platform/loop/engine.h"
#include "services/consent/consent_form.h"

namespace ludo {
namespace {

constexpr const char* ConsentKey = "consent_to_ads";

// None before the player has answered.
std::optional<bool> StoredConsent() {
  // No entry reads as -1 and gives none, 1 gives true and 0 gives false.
  const int stored = PreferenceManager::Store().GetInt(ConsentKey, -1);
  return stored < 0 ? std::nullopt : std::optional(stored == 1);
}

void AnswerLater(ConsentService::Answer answer, ConsentService::Outcome outcome) {
  Engine::Get().Post([answer = std::move(answer), outcome = std::move(outcome)] { answer(outcome); });
}

ConsentForm::Choice RememberAnd(ConsentService::Answer answer) {
  return [answer = std::move(answer)](bool hasConsented) {
    // Stored first, so that CanRequestAds already gives the new value when `answer` runs.
    LocalConsentService::Remember(hasConsented);
    answer(std::nullopt);
  };
}

}  // namespace

std::shared_ptr<ConsentService> ConsentService::StandIn() { return std::make_shared<LocalConsentService>(); }

void LocalConsentService::Remember(bool hasConsented) { PreferenceManager::Store().SetInt(ConsentKey, hasConsented); }

void LocalConsentService::Reset() { PreferenceManager::Store().Delete(ConsentKey); }

void LocalConsentService::Update(const Request& request, Answer answer) {
  // A request can switch the need on but not off again.
  isConsentNeeded |= request.pretendsConsentIsNeeded;
  AnswerLater(std::move(answer), updateError);
}

void LocalConsentService::LoadAndShowConsentFormIfRequired(Answer answer) {
  if (formError || !isConsentNeeded || StoredConsent().has_value()) return AnswerLater(std::move(answer), formError);
  ConsentForm::AskForConsent(RememberAnd(std::move(answer)));
}

void LocalConsentService::ShowPrivacyOptionsForm(Answer answer) {
  if (formError) return AnswerLater(std::move(answer), formError);
  ConsentForm::OfferOptions(CanRequestAds(), RememberAnd(std::move(answer)));
}

// A stored answer wins, even a refusal where no consent is needed. Without one, ads are allowed
// just when consent isn't needed.
bool LocalConsentService::CanRequestAds() { return StoredConsent().value_or(!isConsentNeeded); }

}  // namespace ludo
