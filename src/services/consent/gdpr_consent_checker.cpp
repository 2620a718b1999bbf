/*
 * Leads the start of the app through a chain of answers: update the consent information, show the
 * form if required, load the next scene, and tell the ad service the result. Each step is started
 * by the handler of the one before, and the handlers are static, so they fetch the services again
 * instead of relying on the checker. The privacy options are a separate, shorter path that loads
 * no scene.
 */
#include "services/consent/gdpr_consent_checker.h"

#include "core/singletons/main_thread_executer.h"
#include "services/ads/video_ad_service.h"
#include "services/error_reporting/error_reporting_service.h"

namespace ludo {
namespace {

// Step "ShowPrivacyOptionsForm" with code 3 and message "closed" gives "[ShowPrivacyOptionsForm]
// 3-closed".
std::string Describe(const std::string& step, const FormError& error) {
  return "[" + step + "] " + std::to_string(error.ErrorCode) + "-" + error.Message;
}

void LogAndReport(const std::string& text) {
  Log::Warning(text);
  ErrorReportingService::Notify(std::runtime_error(text));
}

// The service can answer on any thread; `handle` runs in the next update.
ConsentService::Answer InUpdate(void (*handle)(const ConsentService::Outcome&)) {
  // The executer is fetched here, while the request is being made, and not on the thread that
  // answers.
  return [executer = MainThreadExecuter::Instance(), handle](ConsentService::Outcome outcome) {
    // The outcome moves into the queued function, so the reference that `handle` gets stays valid
    // until it returns.
    executer->ExecuteInUpdate([handle, outcome = std::move(outcome)] { handle(outcome); });
  };
}

}  // namespace

void GDPRConsentChecker::OnStart() {
  if (!asksAtStart) return;
  Log::Info("[GDPRConsentChecker] Start");
  ShowGDPRConsentBanner();
}

void GDPRConsentChecker::ShowGDPRConsentBanner() {
  ConsentService& service = Outside<ConsentService>::Get();
  ConsentService::Request request;
  if (debugGDPR) {
    // The old answer must go before the update, or the form would be skipped as already answered.
    service.Reset();
    request.pretendsConsentIsNeeded = true;
    request.testDeviceHashedIds = deviceIdHashesDebug;
  }
  service.Update(request, InUpdate(OnConsentInfoUpdated));
}

void GDPRConsentChecker::OnConsentInfoUpdated(const ConsentService::Outcome& consentError) {
  Log::Info("[GDPRConsentChecker] OnConsentInfoUpdated");
  if (!consentError)
    return Outside<ConsentService>::Get().LoadAndShowConsentFormIfRequired(InUpdate(LoadAndShowConsentFormIfRequiredComplete));
  LogAndReport(Describe("GDPRConsentChecker OnConsentInfoUpdated", *consentError));
  // No form follows a failed update, so this branch has to load the scene itself.
  Scenes::Load("Loading");
}

void GDPRConsentChecker::LoadAndShowConsentFormIfRequiredComplete(const ConsentService::Outcome& formError) {
  Log::Info("[GDPRConsentChecker] LoadAndShowConsentFormIfRequired");
  // Loaded before the error is looked at, so that the player gets on whether the form failed or
  // not.
  Scenes::Load("Loading");
  if (formError) return LogAndReport(Describe("GDPRConsentChecker LoadAndShowConsentFormIfRequired", *formError));
  const bool hasUserConsent = Outside<ConsentService>::Get().CanRequestAds();
  if (hasUserConsent)
    Log::Info("[GDPRConsentChecker] Consent completed successfully");
  else
    LogAndReport("[GDPRConsentChecker LoadAndShowConsentFormIfRequired] Cannot Request Ads!");
  // A refusal is passed on as well. After a form error this line isn't reached, and the ad service
  // is told nothing here.
  VideoAdService::Instance()->SetUserConsent(hasUserConsent, true, false);
}

bool GDPRConsentChecker::CanShowConsentForm() const { return Outside<ConsentService>::Get().IsConsentFormAvailable(); }

void GDPRConsentChecker::ShowConsentForm() {
  Outside<ConsentService>::Get().ShowPrivacyOptionsForm(InUpdate(ShowPrivacyOptionsFormComplete));
}

void GDPRConsentChecker::ShowPrivacyOptionsFormComplete(const ConsentService::Outcome& formError) {
  if (formError) ErrorReportingService::Notify(std::runtime_error(Describe("ShowPrivacyOptionsForm", *formError)));
}

}  // namespace ludo
