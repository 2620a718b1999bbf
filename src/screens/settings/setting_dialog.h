#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "accounts/social_data.h"
#include "core/ui/dialog.h"
#include "platform/ui/image.h"
#include "platform/ui/toggle.h"
#include "screens/settings/language_item.h"

namespace ludo {

struct SocialRewardConfigData;

// The settings, opened with the lobby's gear: log-in and log-out, language, music and sound, privacy, the player's id and the version. The
// dialog only shows panels and passes choices on. The code that opens it binds and unbinds the accounts, and reports the outcome to the
// dialog.
class SettingDialog : public ADialog, public ListSource {
 public:
  struct Contents {
    std::string Language;
    std::vector<std::string> Languages;
    Callback<void(ESocialType)> OnSocialLogin, OnSocialLogout;
    std::shared_ptr<SocialRewardConfigData> Rewards;  // of the first log-in with Facebook
    // Never called, because the dialog changes language, music and sound itself.
    Callback<void(const std::string&)> OnLanguageChange;
    Callback<void(bool isMusicOn, bool isSoundOn, bool isHapticsOn)> OnSettingChange;
    bool IsHapticsOn = false;
    bool IsFacebookSynced = false, IsGoogleSynced = false, IsAppleSynced = false;
    std::string UserId, Version;
  };
  struct SettingDialogParameters : ADialogParameters, Contents {
    explicit SettingDialogParameters(Contents contents) : Contents(std::move(contents)) {}
  };
  static SettingDialogParameters ConstructParameters(Contents contents) { return SettingDialogParameters(std::move(contents)); }
  static SettingDialog& Build(SceneObject& parent);

  void OnCreate() override;
  void SetParameters(const ADialogParameters& parameters) override;
  void Show(Callback<void()> onHide) override;
  void Hide() override;

  // Logs in, or asks whether to log out.
  void OnFacebookSync() { OnSync(ESocialType::FACEBOOK_SIGNIN); }
  void OnGoogleSync() { OnSync(ESocialType::GOOGLE_SIGNIN); }
  void OnAppleSync() { OnSync(ESocialType::APPLE_SIGNIN); }
  // Tells the player how a log-in ended. With `hasReward`, also shows the rewards; the caller must give them.
  void OnLoginResult(ELoginResult result, ESocialType type, bool hasReward);
  void OnLogoutResult(ESocialType type);
  // Changes the language, after downloading its texts if need be.
  void OnLanguageConfirmed(LanguageCode languageCode);

  int GetNumberOfCells(RecyclingList& /*list*/) override { return static_cast<int>(languages.size()); }
  float GetCellViewSize(RecyclingList& /*list*/, int /*dataIndex*/) override { return LanguageItem::Height; }
  ListCell* GetCellView(RecyclingList& list, int dataIndex, int cellIndex) override;

 private:
  void BuildAccounts(SceneObject& page);
  void BuildSwitches(SceneObject& page);
  void BuildSupport(SceneObject& page);
  void BuildInformation(SceneObject& page);
  void BuildLoginResult();
  void BuildLogoutQuestion();
  void BuildLanguages();
  void BuildSparePanels();

  void SetupLanguage();
  void SetupUI();
  void ShowSocialNote();  // tells why the player should log in, or that they have done so
  void OnLanguageShown(bool isShown);
  void OnLanguageChanged();
  Routine ChangeLanguageRoutine(LanguageCode code);

  bool& IsSynced(ESocialType type);
  void OnSync(ESocialType type);
  void OnConfirmLoginFacebook() { facebookLoginConfirmContainer->SetActive(true); }
  void OnLoginShown(bool isShown, ELoginResult result, bool willRewardShown);
  void OnLogoutShow(bool isShown);
  void OnLogout();
  void OnRewardClose() { rewardContainer->SetActive(false); }

  void OnMusicToggleChange(bool isOff);
  void OnSoundToggleChange(bool isOff);
  void OnToggleChange(bool isChecked, int index);
  void OnRestorePurchases();
  void OnGDPRConsent();
  void OnSupport();
  void OnCredit();
  void OnPrivacy();
  void OnService();
  void OnUserCopied();

  // The loading circle stays at least so many seconds while a language is downloaded.
  double defaultLoadingTime = 1;

  // The page, and the panels that lie over it.
  Ref<SceneObject> settingContainer, darkContainer, loginContainer, logoutContainer, selectAccountContainer, rewardContainer,
      languageContainer, facebookLoginConfirmContainer;

  Ref<Label> nameTitle, socialNote;
  Ref<Button> closeButton;
  Ref<Button> facebookLoginButton, facebookLogoutButton, googleLoginButton, googleLogoutButton, appleLoginButton, appleLogoutButton;
  Ref<Label> facebookNote, facebookLogoutNote, googleNote, googleLogoutNote, appleNote, appleLogoutNote;

  Ref<Label> languageTitle, language, musicTitle, soundFxTitle, hapticsTitle;
  Ref<Button> languageBtn;
  Ref<Label> onlyLanguage;                 // shown instead of the button when there is only one language
  Ref<Toggle> musicToggle, soundFxToggle;  // on means muted
  Ref<Toggle> hapticsToggle;

  Ref<SceneObject> gdprContainer;
  Ref<Button> restoreBtn, gdprBtn, supportBtn, creditBtn, privacyBtn, serviceBtn, copyBtn;
  Ref<Label> restoreTitle, supportTitle, creditBtTitle, privacyTitle, serviceTitle, userIdTxt, versionTxt;

  Ref<SceneObject> succeedContainer, failedContainer;
  Ref<Label> loginFailedTitle, loginFailedMessage, loginSucceedTitle, loginSucceedMessage, logoutTitle, logoutMessage;
  Ref<Button> loginOkBtn, logoutCloseBtn, logoutCancelBtn, logoutBtn, continueBtn, languageCloseBtn;
  Ref<RecyclingList> languageScroller;
  Template<LanguageItem> languageCell{&LanguageItem::Build};

  std::optional<Contents> settingDialogParameters;
  std::vector<Language> languages;
};

}  // namespace ludo
