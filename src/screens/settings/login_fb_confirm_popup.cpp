/*
 * Builds the panel that asks whether to log in with Facebook or play as a guest, and passes the
 * answer to the settings dialog. `Build` creates the widgets and stores the dialog, `OnCreate`
 * connects the three buttons, and `InitUI` fills in the title and message whenever the panel is
 * enabled. Each button hides the panel, but they differ in what then happens to the settings.
 */
#include "screens/settings/login_fb_confirm_popup.h"

#include "accounts/dialogs/account_look.h"
#include "core/localisation/localization_service.h"
#include "core/localisation/localize_keys.h"
#include "core/localisation/localize_text.h"
#include "screens/settings/setting_dialog.h"

namespace ludo {

LoginFBConfirmPopup& LoginFBConfirmPopup::Build(SceneObject& parent, SettingDialog& settings) {
  SceneObject& object = theme::Box(parent, "LoginFBConfirmPopup");
  const theme::DialogFrame frame = theme::Dialog(object, {920, 980});
  SceneObject& bonus = theme::Box(frame.panel, "Bonus");
  bonus.Rect().Place({0.5F, 1}, {300, 300}, {0, -110});
  theme::Picture(bonus, "Glow", "ui/glow_tint", {440, 400}).color = theme::Gold.WithAlpha(0.55F);
  theme::Icon(bonus, "Coins", "shop/coins_4", 300);
  return object.Add<LoginFBConfirmPopup>([&](LoginFBConfirmPopup& popup) {
    // The login and guest handlers use this reference without checking it, so it has to be set
    // here.
    popup.settingDialog = settings;
    popup.nameTitle = frame.title;
    popup.closeButton = theme::CloseButton(frame.panel);
    // Starts empty because `InitUI` writes the text. The button captions below are bound to their
    // keys at once instead.
    popup.messageText = theme::Text(frame.panel, "Message", "", 42);
    popup.messageText->Object().Rect().Place({0.5F, 1}, {800, 200}, {0, -420});
    popup.fbButton = theme::TextButton(frame.panel, "LogIn", Tone::Green);
    popup.fbButton->Object().Rect().Place({0.5F, 0}, {560, 132}, {0, 196});
    Localized(theme::Caption(*popup.fbButton), LocalizeConst::LOGIN);
    popup.playAsAGuestButton = theme::TextButton(frame.panel, "Guest", Tone::White, "", {560, 104});
    popup.playAsAGuestButton->Object().Rect().Place({0.5F, 0}, {560, 104}, {0, 68});
    Localized(theme::Caption(*popup.playAsAGuestButton), "!!PLAY_AS_GUEST");
  });
}

void LoginFBConfirmPopup::OnCreate() {
  closeButton->onClick.Add({this, &LoginFBConfirmPopup::OnCloseButton});
  fbButton->onClick.Add({this, &LoginFBConfirmPopup::OnFbButton});
  playAsAGuestButton->onClick.Add({this, &LoginFBConfirmPopup::OnPlayAsAGuestButton});
}

void LoginFBConfirmPopup::InitUI() {
  nameTitle->SetText(LocalizationService::FacebookLoginConfirm);
  messageText->SetText(LocalizationService::FacebookLoginConfirmMessage);
}

// Hides only this panel, so the settings dialog stays open while it starts the sync.
void LoginFBConfirmPopup::OnFbButton() {
  Hide();
  settingDialog->OnFacebookSync();
}

// Closes the settings along with the panel, whereas the close button leaves them open.
void LoginFBConfirmPopup::OnPlayAsAGuestButton() {
  Hide();
  settingDialog->Hide();
}

}  // namespace ludo
