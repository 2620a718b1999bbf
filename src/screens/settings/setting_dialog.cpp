/*
 * Connects the settings page with what it controls: OnCreate wires the buttons and switches to
 * handlers, SetParameters stores a copy of the contents, and Show closes leftover panels and fills
 * the page from that copy. Account choices leave through the callbacks in the contents. Their
 * outcome comes back through OnLoginResult and OnLogoutResult, which update the bound flags in the
 * copy and redraw the page from it. The copy is empty until SetParameters has run, so handlers
 * that need it check it first. Language, music and sound are changed here directly, without those
 * callbacks.
 */
#include "screens/settings/setting_dialog.h"

#include <algorithm>

#include "core/localisation/format_text.h"
#include "core/localisation/localization_service.h"
#include "core/localisation/localize.h"
#include "core/localisation/localize_keys.h"
#include "core/singletons/coroutine_runner.h"
#include "core/ui/info_dialog.h"
#include "core/ui/loading_overlay_dialog.h"
#include "core/ui/toast_message_manager.h"
#include "data/content/built_in_content.h"
#include "data/game_data.h"
#include "platform/device/device.h"
#include "platform/loop/time.h"
#include "screens/settings/login_reward_dialog.h"
#include "screens/settings/support_dialog.h"
#include "services/consent/gdpr_consent_checker.h"
#include "services/sound/sound_manager.h"
#include "services/util/util.h"

namespace ludo {

void SettingDialog::OnCreate() {
  ADialog::OnCreate();
  languageScroller->SetSource(this);
  // The log-in and log-out buttons of Google and Apple share one handler, because OnSync decides
  // by the bound flag which of the two is meant. Facebook differs: its log-in button first opens
  // the confirmation popup.
  const std::pair<Ref<Button>, Callback<void()>> actions[] = {
      {closeButton, {this, &SettingDialog::Hide}},
      {facebookLoginButton, {this, &SettingDialog::OnConfirmLoginFacebook}},
      {facebookLogoutButton, {this, &SettingDialog::OnFacebookSync}},
      {googleLoginButton, {this, &SettingDialog::OnGoogleSync}},
      {googleLogoutButton, {this, &SettingDialog::OnGoogleSync}},
      {appleLoginButton, {this, &SettingDialog::OnAppleSync}},
      {appleLogoutButton, {this, &SettingDialog::OnAppleSync}},
      {languageBtn, {this, [this] { OnLanguageShown(true); }}},
      {languageCloseBtn, {this, [this] { OnLanguageShown(false); }}},
      {restoreBtn, {this, &SettingDialog::OnRestorePurchases}},
      {gdprBtn, {this, &SettingDialog::OnGDPRConsent}},
      {supportBtn, {this, &SettingDialog::OnSupport}},
      {creditBtn, {this, &SettingDialog::OnCredit}},
      {privacyBtn, {this, &SettingDialog::OnPrivacy}},
      {serviceBtn, {this, &SettingDialog::OnService}},
      {copyBtn, {this, &SettingDialog::OnUserCopied}},
      {continueBtn, {this, &SettingDialog::OnRewardClose}},
      {logoutCloseBtn, {this, [this] { OnLogoutShow(false); }}},
      {logoutCancelBtn, {this, [this] { OnLogoutShow(false); }}},
      {logoutBtn, {this, &SettingDialog::OnLogout}},
  };
  for (const auto& [button, action] : actions) button->onClick.Add(action);
  musicToggle->onValueChanged.Add({this, &SettingDialog::OnMusicToggleChange});
  soundFxToggle->onValueChanged.Add({this, &SettingDialog::OnSoundToggleChange});
  // The 3 goes no further than the log line in OnToggleChange.
  hapticsToggle->onValueChanged.Add({this, [this](bool isChecked) { OnToggleChange(isChecked, 3); }});

  // Decided once, when the dialog is created, and not again on each Show.
  gdprContainer->SetActive(GDPRConsentChecker::Instance()->CanShowConsentForm());
  // SetupUI switches just the Facebook and Google buttons, so these three stay hidden after this.
  for (const auto& unused : {restoreBtn, appleLoginButton, appleLogoutButton}) unused->Object().SetActive(false);
}

void SettingDialog::SetParameters(const ADialogParameters& parameters) {
  // Copies the Contents part out of the parameters, which must be SettingDialogParameters. The
  // dialog can then change the bound flags without touching the caller's object; the rewards
  // remain shared through their pointer.
  settingDialogParameters = static_cast<const Contents&>(parameters.As<SettingDialogParameters>());
}

void SettingDialog::Show(Callback<void()> onHideCallback) {
  ADialog::Show(std::move(onHideCallback));
  // Paired with the Remove in Hide, so that a hidden dialog does not react to a language change.
  Localize::OnLanguageChanged->AddOnce({this, &SettingDialog::OnLanguageChanged});
  settingContainer->SetActive(true);
  // The dialog object is reused, so a panel left open at the last Hide would otherwise still cover
  // the page.
  for (const auto& panel : {darkContainer, loginContainer, logoutContainer, selectAccountContainer, rewardContainer, languageContainer,
                            facebookLoginConfirmContainer})
    panel->SetActive(false);
  SetupLanguage();
  // Must be filled before Reload, because the list takes its number of cells and their contents
  // from this vector, through GetNumberOfCells and GetCellView.
  languages = Localize::GetSupportedLanguages();
  languageScroller->Reload();
  SetupUI();
}

void SettingDialog::Hide() {
  ADialog::Hide();
  // Names the same object and method as the subscription in Show, which is how the entry to remove
  // is found.
  Localize::OnLanguageChanged->Remove({this, &SettingDialog::OnLanguageChanged});
}

// Runs on Show and again after each language change, because these labels keep the plain text they
// were given. Labels tied to a key with Localized when they are built, such as the OK caption, are
// not in the table.
void SettingDialog::SetupLanguage() {
  using Key = LocalizeConst;
  const std::pair<Ref<Label>, std::string_view> texts[] = {
      {facebookNote, Key::LOGIN},
      {googleNote, Key::LOGIN},
      {appleNote, Key::LOGIN},
      {facebookLogoutNote, Key::LOGOUT},
      {googleLogoutNote, Key::LOGOUT},
      {appleLogoutNote, Key::LOGOUT},
      {nameTitle, Key::SETTINGTITLE},
      {languageTitle, Key::LANGUAGE},
      {musicTitle, Key::MUSIC},
      {soundFxTitle, Key::SOUND},
      {hapticsTitle, Key::HAPTICS},
      {restoreTitle, Key::RESTORE},
      {supportTitle, Key::SUPPORT},
      {creditBtTitle, Key::CREDITS},
      {privacyTitle, Key::PRIVACY},
      {serviceTitle, Key::TERM},
      {loginFailedTitle, Key::LOGINFAILEDTITLE},
      {loginFailedMessage, Key::LOGINFAILEDMESSAGE},
      {loginSucceedTitle, Key::LOGINSUCCEEDTITLE},
      {loginSucceedMessage, Key::LOGINSUCCEEDMESSAGE},
      {logoutTitle, Key::LOGOUT},
      {logoutMessage, Key::LOGOUTTMESSAGE},
  };
  for (const auto& [label, key] : texts) label->SetText(Localize::GetText(key));
  language->SetText(LanguageItem::NameOf(Localize::GetLanguageKey(Localize::CurrentLanguage())));
  onlyLanguage->SetText(language->Text());
  // The label and the button share one place in the row and carry the same text. The same flag,
  // once negated, drives both, so exactly one of them is active.
  onlyLanguage->Object().SetActive(!*Localize::ENABLE_LOCALIZE);
  languageBtn->Object().SetActive(*Localize::ENABLE_LOCALIZE);
  // The note is translated as well, but which text it shows depends on the account state, so it
  // cannot stand in the table above.
  ShowSocialNote();
}

// Brings the page in line with the stored contents. It runs on Show and after each log-in or
// log-out result, so a changed flag swaps the buttons at once.
void SettingDialog::SetupUI() {
  if (!settingDialogParameters) return;
  const Contents& given = *settingDialogParameters;
  userIdTxt->SetText(LocalizationService::User + " " + LocalizationService::ID + ": \n" + given.UserId);
  versionTxt->SetText(LocalizationService::Version + " " + given.Version);
  // The toggles mean "muted", hence the negation: with music on, the toggle is set to off.
  // OnMusicToggleChange negates again on the way back.
  musicToggle->SetOnSilently(!SoundManager::Instance()->IsMusicOn());
  soundFxToggle->SetOnSilently(!SoundManager::Instance()->IsSoundsOn());
  facebookLoginButton->Object().SetActive(!given.IsFacebookSynced);
  facebookLogoutButton->Object().SetActive(given.IsFacebookSynced);
  googleLoginButton->Object().SetActive(!given.IsGoogleSynced);
  googleLogoutButton->Object().SetActive(given.IsGoogleSynced);
  ShowSocialNote();
}

void SettingDialog::ShowSocialNote() {
  using Key = LocalizeConst;
  const bool isLoggedIn = settingDialogParameters && (settingDialogParameters->IsFacebookSynced || settingDialogParameters->IsGoogleSynced);
  const bool isSaved = !GameData::IsOffline() && Util::IsInternetReachable();
  // Without a bound account the player is invited to log in, whatever the connection. With one,
  // the text depends on the connection: online data and a reachable internet give the success
  // message, and if either is lacking the player reads that there is no internet.
  socialNote->SetText(Localize::GetText(!isLoggedIn ? Key::SOCIALMESSAGE
                                        : isSaved   ? Key::LOGINSUCCEEDMESSAGE
                                                    : LocalizeConstant::NO_INTERNET));
}

// --- accounts ---

bool& SettingDialog::IsSynced(ESocialType type) {
  // Returns a reference into the stored copy, so callers can read the flag or assign to it.
  // value() throws when nothing is stored, so callers must check settingDialogParameters first. A
  // type other than Facebook or Google ends up at the Apple flag.
  Contents& given = settingDialogParameters.value();
  if (type == ESocialType::FACEBOOK_SIGNIN) return given.IsFacebookSynced;
  return type == ESocialType::GOOGLE_SIGNIN ? given.IsGoogleSynced : given.IsAppleSynced;
}

void SettingDialog::OnSync(ESocialType type) {
  if (!settingDialogParameters) return;
  // A bound account only opens the question here; the log-out itself starts in OnLogout, once the
  // player confirms. An unbound one goes straight to the callback.
  if (IsSynced(type))
    OnLogoutShow(true);
  else
    settingDialogParameters->OnSocialLogin(type);
}

void SettingDialog::OnLoginResult(ELoginResult result, ESocialType type, bool hasReward) {
  if (settingDialogParameters) IsSynced(type) = result == ELoginResult::Success;
  // The handler captures the result and reward of this one log-in. Without the Clear, handlers of
  // earlier log-ins would still run on the next tap.
  loginOkBtn->onClick.Clear();
  loginOkBtn->onClick.Add({this, [=, this] { OnLoginShown(false, result, hasReward); }});
  // Passes false for the reward, because that has to wait for the OK button. After a success with
  // a reward, OK calls OnLoginShown(false, Success, true), which closes the panel and opens the
  // reward dialog.
  OnLoginShown(true, result, false);
  SetupUI();
}

void SettingDialog::OnLoginShown(bool isShown, ELoginResult result, bool willRewardShown) {
  const bool hasSucceeded = result == ELoginResult::Success;
  // The log-out question uses the same dark cover, so it must not stay open beneath the result.
  logoutContainer->SetActive(false);
  darkContainer->SetActive(isShown);
  loginContainer->SetActive(isShown);
  succeedContainer->SetActive(isShown && hasSucceeded);
  failedContainer->SetActive(isShown && !hasSucceeded);
  if (!isShown && hasSucceeded && willRewardShown && settingDialogParameters)
    DialogManager::Instance()->Show<LoginRewardDialog>(LoginRewardDialog::ConstructParameters(settingDialogParameters->Rewards));
}

void SettingDialog::OnLogoutShow(bool isShown) {
  darkContainer->SetActive(isShown);
  logoutContainer->SetActive(isShown);
}

void SettingDialog::OnLogout() {
  if (!settingDialogParameters) return;
  using enum ESocialType;
  // Closes the question before the callback runs. The bound flag stays set until OnLogoutResult
  // reports the end of the log-out.
  OnLogoutShow(false);
  settingDialogParameters->OnSocialLogout(IsSynced(FACEBOOK_SIGNIN) ? FACEBOOK_SIGNIN
                                          : IsSynced(GOOGLE_SIGNIN) ? GOOGLE_SIGNIN
                                                                    : APPLE_SIGNIN);
}

void SettingDialog::OnLogoutResult(ESocialType type) {
  if (settingDialogParameters) IsSynced(type) = false;
  SetupUI();
}

// --- language ---

ListCell* SettingDialog::GetCellView(RecyclingList& list, int dataIndex, int /*cellIndex*/) {
  // The row comes from the list and may have shown another language before, so its data is set
  // each time.
  LanguageItem& item = list.TakeCell(languageCell);
  item.SetData(languages.at(static_cast<size_t>(dataIndex)));
  return &item;
}

// With localisation switched off the panel cannot be opened, while closing works either way.
void SettingDialog::OnLanguageShown(bool isShown) { languageContainer->SetActive(isShown && *Localize::ENABLE_LOCALIZE); }

void SettingDialog::OnLanguageConfirmed(LanguageCode languageCode) {
  // Returns at once; the language may change some frames later, when the download is done.
  SceneCoroutineRunner::Instance()->StartRoutine(ChangeLanguageRoutine(languageCode));
}

Routine SettingDialog::ChangeLanguageRoutine(LanguageCode code) {
  if (Localize::IsExisted(code)) {
    Localize::SetLanguage(code);
    co_return;
  }
  // Taken before the overlay opens, so that the time spent downloading counts towards the shortest
  // display time.
  const double currentLoadingTime = Time::Now();
  DialogManager::Instance()->Show<LoadingOverlayDialog>(LoadingOverlayDialog::ConstructParameters());
  const Task<bool> download = Localize::LoadAsync(code);
  while (!download.IsCompleted()) co_yield NextFrame();
  // A failed download, or one that yields false, leaves the old language in place. The overlay is
  // closed below in both cases.
  if (download.HasSucceeded() && download.Result()) Localize::SetLanguage(code);
  // Waits for what is left of defaultLoadingTime, so that the circle does not just flash up. With
  // 1 second, a download of 0.3 leaves a wait of 0.7, and one of 2.5 gives -1.5, which is clamped
  // to 0.
  co_yield Seconds(std::clamp(defaultLoadingTime - (Time::Now() - currentLoadingTime), 0.0, defaultLoadingTime));
  DialogManager::Instance()->Hide<LoadingOverlayDialog>();
}

void SettingDialog::OnLanguageChanged() {
  // The set of languages is unchanged, so the rows are refreshed and not reloaded. Closing the
  // panel afterwards brings the player back to the page in the new language.
  languageScroller->Refresh();
  languageContainer->SetActive(false);
  SetupLanguage();
}

// --- switches and links ---

void SettingDialog::OnMusicToggleChange(bool isOff) { SoundManager::Instance()->SetMusicOn(!isOff); }
// On means muted, so switching the toggle on calls SetSoundsOn(false).
void SettingDialog::OnSoundToggleChange(bool isOff) { SoundManager::Instance()->SetSoundsOn(!isOff); }
void SettingDialog::OnGDPRConsent() { GDPRConsentChecker::Instance()->ShowConsentForm(); }
void SettingDialog::OnPrivacy() { Device::OpenUrl(ReadBuiltInContent()->privacyPolicyURL); }
void SettingDialog::OnService() { Device::OpenUrl(ReadBuiltInContent()->termsOfServiceURL); }

void SettingDialog::OnUserCopied() {
  if (!settingDialogParameters) return;
  // Copies the bare id, without the caption that userIdTxt shows in front of it.
  Device::SetClipboardText(settingDialogParameters->UserId);
  ToastMessageManager::Instance()->ShowToastMassage(Localize::GetText("!!ID_COPIED"));
}

// The game never vibrates, so the switch always goes back to off.
void SettingDialog::OnToggleChange(bool isChecked, int index) {
  Log::Info(FormatText("OnToggleChange -> isChecked : {0}, index : {1}", {isChecked ? "True" : "False", std::to_string(index)}));
  hapticsToggle->SetOnSilently(false);
  ToastMessageManager::Instance()->ShowToastMassage(Localize::GetText("!!NO_VIBRATION"));
}

void SettingDialog::OnRestorePurchases() { Log::Info("OnRestorePurchases"); }

void SettingDialog::OnSupport() {
  Log::Info("OnSupport");
  if (!settingDialogParameters) return;
  DialogManager::Instance()->Show<SupportDialog>(SupportDialog::ConstructParameters(settingDialogParameters->UserId));
}

void SettingDialog::OnCredit() {
  Log::Info("OnCredit");
  // Takes the title from the button's own label, which SetupLanguage has already translated. The
  // three values fill the numbered places in the message.
  InfoDialog::Tell(creditBtTitle->Text(),
                   FormatText(Localize::GetText("!!CREDITS_MESSAGE"), {"Lemonada", "Andika", "Open Font License 1.1"}));
}

}  // namespace ludo
