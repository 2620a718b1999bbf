/*
 * Builds the scene objects of the settings dialog and stores references to them in its fields,
 * through which the rest of the class reaches them. Build makes the frame, lets one method after
 * another add its part to the page column, and then adds the panels that lie over the page. The
 * helpers at the top give rows, buttons and messages common sizes. Many captions are created empty
 * and get their text in SetupLanguage or SetupUI, while others are tied to a key with Localized
 * right here.
 */
#include "accounts/dialogs/account_look.h"
#include "accounts/social_data.h"
#include "core/localisation/localize_keys.h"
#include "core/localisation/localize_text.h"
#include "core/theme/pop_in.h"
#include "core/ui/back_key.h"
#include "screens/settings/login_fb_confirm_popup.h"
#include "screens/settings/setting_dialog.h"

namespace ludo {
namespace {

// A row is 56 narrower than its field, which leaves a margin at the sides. The widths further down
// are worked out from these values, so a change here carries through.
constexpr float SettingsWidth = 800, SettingsRowWidth = 744, EmblemSize = 72, SettingsGap = 20;

// A sunken field with rows below each other.
SceneObject& SettingsGroup(SceneObject& page, std::string name, int rows, float rowHeight) {
  // The extra 28 is room for the edge of the field: four rows of 100 give a height of 428. The
  // caller must pass the number of visible rows, as the field does not grow with its contents.
  SceneObject& group = theme::Box(page, std::move(name), {SettingsWidth, static_cast<float>(rows) * rowHeight + 28});
  theme::Backing(group, "ui/panel_inset");
  SceneObject& column = theme::Column(group, "Rows", {}, 0).Object();
  column.Rect().Stretch();
  // Returns the inner column and not the field, so that what callers add is laid out as rows.
  return column;
}

// A symbol, a name, and room for a control.
struct SettingsRow {
  static constexpr float Height = 100, ControlWidth = 280;

  // The scene owns these objects. The struct merely hands them to the building method and can be
  // dropped once the fields are set.
  SceneObject& object;
  Label& title;
  SceneObject& control;

  static SettingsRow Build(SceneObject& group, std::string name, Color color, std::string_view glyph, float height = Height) {
    SceneObject& row = account_look::MirroredRow(group, std::move(name), {SettingsRowWidth, height}, SettingsGap);
    account_look::Emblem(row, color, glyph, EmblemSize);
    // The title gets what the other parts leave over: 744 - 72 - 280 - 2 * 20 = 352. Emblem,
    // title, control and the two gaps then fill the row exactly.
    Label& title = account_look::LeadingText(row, "Title", 40, {SettingsRowWidth - EmblemSize - ControlWidth - 2 * SettingsGap, 84});
    return {row, title, theme::Box(row, "Control", {ControlWidth, height})};
  }
};

// A settings row with two buttons of equal size in its control box. They share the same place, so
// just one of them should be active at a time; for Facebook and Google, SetupUI sees to that.
struct ProviderRow {
  static constexpr float Height = 116;

  SceneObject& object;
  Button &login, &logout;

  static ProviderRow Build(SceneObject& group, const std::string& provider, Color color, std::string_view glyph) {
    const SettingsRow row = SettingsRow::Build(group, provider, color, glyph, Height);
    // The provider's name serves both as the object's name and as the title, and is not
    // translated.
    row.title.SetText(provider);
    // As wide as the control box, and 20 lower than the row, so that buttons of neighbouring rows
    // do not touch.
    const Vec2 size{SettingsRow::ControlWidth, 96};
    return {row.object, theme::TextButton(row.control, "LogIn", Tone::Green, "", size),
            theme::TextButton(row.control, "LogOut", Tone::Red, "", size)};
  }
};

// The toggle mutes, so the switch is green while the toggle is off.
Toggle& MuteSwitch(SceneObject& parent) {
  Toggle& toggle = theme::Switch(parent, "Switch");
  // Swaps the marks and leaves the value alone: the toggle still reports on for muted, which is
  // what OnMusicToggleChange and OnSoundToggleChange expect.
  std::swap(toggle.onMark, toggle.offMark);
  return toggle;
}

Button& LinkButton(SceneObject& parent, std::string name, Tone tone, float width) {
  Button& button = theme::TextButton(parent, std::move(name), tone, "", {width, 92});
  // The other tones keep the caption style that TextButton gives them. A white button needs dark
  // letters, and these are set smaller and shrink to fit, because the names of legal pages can be
  // long.
  if (tone != Tone::White) return button;
  Label& caption = theme::Caption(button);
  caption.SetStyle({.size = 34, .lineSpacing = 0.8F, .color = theme::Ink});
  theme::Shrinking(caption).Object().Rect().Stretch({16, 16, 4, 12});
  return button;
}

// A small panel over the page.
SceneObject& InnerPanel(SceneObject& parent, std::string name, Vec2 size) {
  // The panel comes back with nothing but its backing and shadow; callers put the message and the
  // buttons into it.
  SceneObject& panel = theme::Box(parent, std::move(name), size);
  panel.Add<PopIn>();
  theme::Shadow(panel);
  theme::Backing(panel, "ui/panel_framed");
  return panel;
}

struct PanelMessage {
  SceneObject& object;
  Label &title, &text;

  // The message gets an object of its own that fills the panel. Two messages can therefore lie in
  // one panel, and OnLoginShown picks one by switching these objects on and off.
  static PanelMessage Build(SceneObject& panel, std::string name, std::string_view ribbonColor) {
    SceneObject& object = theme::Fill(panel, std::move(name));
    // The colour completes the picture's name: "green" gives "ui/panel_title_green". A new colour
    // therefore needs a picture of that name.
    Image& ribbon = theme::Picture(object, "Ribbon", "ui/panel_title_" + std::string(ribbonColor));
    // The width is fixed and the height comes from the sprite, so the sprite must be available at
    // this point.
    ribbon.Object().Rect().Place({0.5F, 1}, {700, ribbon.Sprite()->size.y}, {0, 44});
    Label& title = theme::Shrinking(theme::Heading(ribbon.Object(), "Title", "", 50), 30);
    title.Object().Rect().Stretch({92, 92, 4, 22});
    Label& text = theme::Shrinking(theme::Text(object, "Message", "", 42));
    // The margins of 310 and 210 keep the text clear of the crowning picture above and the buttons
    // below. They leave 180 of the 700 in the log-in panel and 240 of the 760 in the log-out
    // question; a longer text shrinks.
    text.Object().Rect().Stretch({64, 64, 310, 210});
    return {object, title, text};
  }
  // Places a picture at the top centre of the message, in the space that the text's upper margin
  // keeps free.
  void Crown(Image& picture) const { picture.Object().Rect().Place({0.5F, 1}, {170, 170}, {0, -124}); }
};

}  // namespace

SettingDialog& SettingDialog::Build(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, "SettingDialog");
  const theme::DialogFrame frame = theme::Dialog(object, {920, 1490});
  // OnCreate uses the buttons, toggles and the language list without checking them, so each of
  // those fields must be filled by the end of this function.
  return object.Add<SettingDialog>([&](SettingDialog& dialog) {
    // Has to be set before the panels are built, because BuildLoginResult and the methods after it
    // place their panels in it.
    dialog.container = frame.container;
    dialog.settingContainer = frame.panel;
    dialog.nameTitle = frame.title;
    dialog.closeButton = theme::CloseButton(frame.panel);
    SceneObject& page = theme::Column(frame.panel, "Page", {}, 18).Object();
    page.Rect().Stretch({0, 0, 96, 44});
    // The order of these four calls is the order of the parts on the page, as each adds to the end
    // of the same column.
    dialog.BuildAccounts(page);
    dialog.BuildSwitches(page);
    dialog.BuildSupport(page);
    dialog.BuildInformation(page);

    // Made before the result and question panels, so that it darkens the page behind them and not
    // the panels themselves. Both use this one cover.
    dialog.darkContainer = theme::Fill(theme::Fill(frame.container, "Questions"), "Container");
    theme::Darken(*dialog.darkContainer);
    dialog.BuildLoginResult();
    dialog.BuildLogoutQuestion();
    dialog.BuildSparePanels();
    dialog.BuildLanguages();
    // The Facebook log-in button opens this popup through OnConfirmLoginFacebook, instead of
    // calling OnFacebookSync.
    dialog.facebookLoginConfirmContainer = LoginFBConfirmPopup::Build(frame.container, dialog).Object();
  });
}

void SettingDialog::BuildAccounts(SceneObject& page) {
  socialNote = theme::Shrinking(theme::Text(page, "SocialNote", "", 34));
  socialNote->color = theme::InkSoft;
  // The size is fixed because ShowSocialNote switches between texts of different length; the text
  // shrinks and the rows below stay where they are.
  socialNote->Object().Rect().SetSize({SettingsWidth - 60, 92});

  // Sized for two rows, 2 * 116 + 28 = 260, although three are added below: the Apple row is
  // inactive.
  SceneObject& group = SettingsGroup(page, "Accounts", 2, ProviderRow::Height);
  const ProviderRow facebook = ProviderRow::Build(group, "Facebook", theme::Blue, "friends");
  facebookLoginButton = facebook.login;
  facebookLogoutButton = facebook.logout;
  facebookNote = theme::Caption(facebook.login);
  account_look::ShowBinding(facebook.login, ESocialType::FACEBOOK_SIGNIN);
  facebookLogoutNote = theme::Caption(facebook.logout);
  // A child of the log-in button, so it vanishes together with it once the account is bound. The
  // offset lets it stick out over the button's corner.
  SceneObject& facebookGift = theme::Picture(facebook.login.Object(), "Gift", "ui/gift").Object();
  facebookGift.Rect().Place({0, 1}, {64, 64}, {-26, 20});
  theme::Animate(facebookGift, "accounts/gift_wiggle");

  const ProviderRow google = ProviderRow::Build(group, "Google", theme::Gold, "user");
  googleLoginButton = google.login;
  googleLogoutButton = google.logout;
  googleNote = theme::Caption(google.login);
  account_look::ShowBinding(google.login, ESocialType::GOOGLE_SIGNIN);
  googleLogoutNote = theme::Caption(google.logout);

  const ProviderRow apple = ProviderRow::Build(group, "Apple", theme::InkSoft, "user");
  // The row is hidden but still has to be built, because OnCreate and SetupLanguage use its
  // buttons and labels.
  apple.object.SetActive(false);
  appleLoginButton = apple.login;
  appleLogoutButton = apple.logout;
  appleNote = theme::Caption(apple.login);
  appleLogoutNote = theme::Caption(apple.logout);
}

void SettingDialog::BuildSwitches(SceneObject& page) {
  SceneObject& group = SettingsGroup(page, "Switches", 4, SettingsRow::Height);
  const SettingsRow music = SettingsRow::Build(group, "Music", account_look::Violet, "music_on");
  musicTitle = music.title;
  // Music and sound get the switch with swapped marks, since their toggles mean muted. The haptics
  // toggle below is not inverted and takes the plain one.
  musicToggle = MuteSwitch(music.control);
  const SettingsRow sound = SettingsRow::Build(group, "Sound", account_look::Violet, "sound_on");
  soundFxTitle = sound.title;
  soundFxToggle = MuteSwitch(sound.control);
  const SettingsRow haptics = SettingsRow::Build(group, "Haptics", account_look::Violet, "haptics_on");
  hapticsTitle = haptics.title;
  hapticsToggle = theme::Switch(haptics.control, "Switch");
  const SettingsRow languageRow = SettingsRow::Build(group, "Language", account_look::Violet, "language");
  languageTitle = languageRow.title;
  languageBtn = theme::TextButton(languageRow.control, "Choose", Tone::Blue, "", {SettingsRow::ControlWidth, 88});
  // This label is the button's own caption, so the language name that SetupLanguage writes into it
  // appears on the button.
  language = theme::Caption(*languageBtn);
  // Lies in the same control box as the button; SetupLanguage activates one of the two.
  onlyLanguage = theme::Shrinking(theme::Text(languageRow.control, "Only", "", 38));
  onlyLanguage->color = theme::InkSoft;
  onlyLanguage->Object().Rect().Stretch();
}

void SettingDialog::BuildSupport(SceneObject& page) {
  // Two buttons and the gap fill the full width: (800 - 20) / 2 = 390, and 390 + 20 + 390 = 800.
  constexpr float half = (SettingsWidth - SettingsGap) / 2;
  SceneObject& help = account_look::MirroredRow(page, "Help", {SettingsWidth, 92}, SettingsGap);
  supportBtn = LinkButton(help, "Support", Tone::Blue, half);
  supportTitle = theme::Caption(*supportBtn);
  creditBtn = LinkButton(help, "Credits", Tone::Blue, half);
  creditBtTitle = theme::Caption(*creditBtn);
  // OnCreate hides this button, yet it must exist, because OnCreate and SetupLanguage both use it.
  restoreBtn = LinkButton(page, "Restore", Tone::Blue, SettingsWidth);
  restoreTitle = theme::Caption(*restoreBtn);

  SceneObject& links = account_look::MirroredRow(page, "Links", {SettingsWidth, 92}, SettingsGap);
  privacyBtn = LinkButton(links, "Privacy", Tone::White, half);
  privacyTitle = theme::Caption(*privacyBtn);
  serviceBtn = LinkButton(links, "Terms", Tone::White, half);
  serviceTitle = theme::Caption(*serviceBtn);
  gdprBtn = LinkButton(page, "Consent", Tone::White, SettingsWidth);
  // The container is the button itself, so OnCreate removes the whole line from the page when no
  // consent form can be shown.
  gdprContainer = gdprBtn->Object();
  Localized(theme::Caption(*gdprBtn), LocalizeConst::GDPRCONSENT);
}

void SettingDialog::BuildInformation(SceneObject& page) {
  SceneObject& row = account_look::MirroredRow(page, "Identity", {SettingsWidth, 80}, SettingsGap);
  // Leaves room for the gap and the round copy button: 800 - 20 - 80 = 700. The height has to hold
  // two lines, because SetupUI puts the id below its caption.
  userIdTxt = account_look::LeadingText(row, "UserId", 28, {SettingsWidth - SettingsGap - 80, 80});
  userIdTxt->color = theme::InkSoft;
  copyBtn = theme::RoundButton(row, "Copy", Tone::Blue, "copy", 80);
  versionTxt = account_look::LeadingText(page, "Version", 28, {SettingsWidth, 40});
  versionTxt->color = theme::InkSoft;
}

void SettingDialog::BuildLoginResult() {
  // Success and failure share this panel, so its size and its OK button serve both messages.
  loginContainer = InnerPanel(*container, "LoginResult", {840, 700});
  const PanelMessage succeeded = PanelMessage::Build(*loginContainer, "Succeeded", "green");
  succeeded.Crown(theme::Picture(succeeded.object, "Picture", "ui/check"));
  succeedContainer = succeeded.object;
  loginSucceedTitle = succeeded.title;
  loginSucceedMessage = succeeded.text;
  const PanelMessage failed = PanelMessage::Build(*loginContainer, "Failed", "red");
  failed.Crown(theme::Picture(failed.object, "Picture", "ui/warning"));
  failedContainer = failed.object;
  loginFailedTitle = failed.title;
  loginFailedMessage = failed.text;
  // Belongs to the panel and not to one of the messages, so it stays visible with either. It gets
  // its click handler in OnLoginResult, anew for each log-in, and not in OnCreate.
  loginOkBtn = theme::TextButton(*loginContainer, "Ok", Tone::Green);
  loginOkBtn->Object().Rect().Place({0.5F, 0}, {380, 128}, {0, 64});
  loginOkBtn->Object().Add<BackKey>();
  Localized(theme::Caption(*loginOkBtn), LocalizeConstant::OK);
}

void SettingDialog::BuildLogoutQuestion() {
  logoutContainer = InnerPanel(*container, "LogoutQuestion", {880, 760});
  const PanelMessage question = PanelMessage::Build(*logoutContainer, "Question", "red");
  question.Crown(account_look::Emblem(question.object, theme::Red, "exit", 170));
  logoutTitle = question.title;
  logoutMessage = question.text;
  logoutCloseBtn = theme::CloseButton(*logoutContainer);
  SceneObject& buttons = account_look::MirroredRow(*logoutContainer, "Buttons", {}, 24);
  // The row is sized here, as it was created without a size. The two buttons and the gap need 360
  // + 24 + 360 = 744 of the 780.
  buttons.Rect().Place({0.5F, 0}, {780, 128}, {0, 64});
  logoutCancelBtn = theme::TextButton(buttons, "Cancel", Tone::Blue, "", {360, 128});
  Localized(theme::Caption(*logoutCancelBtn), LocalizeConstant::CANCEL);
  logoutBtn = theme::TextButton(buttons, "Confirm", Tone::Red, "", {360, 128});
  Localized(theme::Caption(*logoutBtn), LocalizeConst::LOGOUT);
}

void SettingDialog::BuildLanguages() {
  // Wraps the whole frame, so that switching this one object shows or hides the language panel
  // with everything in it.
  languageContainer = theme::Box(*container, "Languages");
  const theme::DialogFrame frame = theme::Dialog(*languageContainer, {860, 1290});
  Localized(frame.title, LocalizeConst::LANGUAGE);
  languageCloseBtn = theme::CloseButton(frame.panel);
  // Stays empty until Show calls Reload. The rows come from GetCellView, as OnCreate makes the
  // dialog the source of this list.
  languageScroller = theme::List(frame.panel, "List");
  languageScroller->Object().Rect().Stretch({64, 64, 124, 64});
}

// Two panels that are never shown.
void SettingDialog::BuildSparePanels() {
  // The fields must still be filled: Show deactivates both containers, and OnCreate adds a handler
  // to continueBtn.
  selectAccountContainer = theme::Fill(*container, "SelectAccount");
  rewardContainer = InnerPanel(*container, "Reward", {840, 700});
  continueBtn = theme::CloseButton(*rewardContainer);
}

}  // namespace ludo
