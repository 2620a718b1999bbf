/*
 * Drives the settings dialog by taps, and compares what it shows with what the game has stored or
 * put on the clipboard. SetUp leaves the dialog open in the lobby, where a test begins. The
 * language list is off at first, so the tests that choose a language call SwitchTheListOn before.
 */
#include "core/localisation/localize.h"
#include "data/records/user_profile.h"
#include "platform/device/device.h"
#include "screens/settings/language_item.h"
#include "services/sound/sound_manager.h"
#include "support/game_stage.h"
#include "support/test_backend.h"

namespace ludo {
namespace {

class SettingDialogTest : public GameStage {
 protected:
  void SetUp() override {
    StartInLobby({.level = 3});
    TapAndWait("TopBar/Settings");
  }
  // The dialog is closed and opened again after the flag is set, so that it is built with the list
  // in it.
  void SwitchTheListOn() {
    *Localize::ENABLE_LOCALIZE = true;
    TapAndWait("SettingDialog/Close");
    TapAndWait("TopBar/Settings");
  }
};

// Music is switched and sound isn't. After the restart, one has to be off and the other on, which
// shows that the two are stored separately.
TEST_F(SettingDialogTest, TheSwitchesLastAndTheIdCanBeCopied) {
  Tap("Music/Switch");
  Tap("Identity/Copy");
  EXPECT_EQ(Device::ClipboardText(), User().UserPublicId());
  Restart();
  Wait(1);
  TapAndWait("TopBar/Settings");
  EXPECT_FALSE(SoundManager::Instance()->IsMusicOn());
  EXPECT_TRUE(SoundManager::Instance()->IsSoundsOn());
  EXPECT_TRUE(IsShown("Music/Switch/Off"));
  EXPECT_TRUE(IsShown("Sound/Switch/On"));
  TapAndWait("Page/Consent");
  EXPECT_TRUE(IsShown("ConsentForm"));
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(SettingDialogTest, SupportCreditsAndVibrationAnswer) {
  TapAndWait("Help/Support");
  EXPECT_TRUE(IsShown(User().UserPublicId()));
  // Emptied first, so that the check below can't pass on an id that was copied earlier.
  Device::SetClipboardText("");
  TapAndWait("SupportDialog/Copy");
  EXPECT_EQ(Device::ClipboardText(), User().UserPublicId());
  TapAndWait("SupportDialog/Close");
  TapAndWait("Help/Credits");
  EXPECT_NE(TextOf("InfoDialog/Description").find("Open Font License"), std::string::npos);
  TapAndWait("InfoDialog/Ok");
  TapAndWait("Haptics/Switch");
  EXPECT_TRUE(IsShown("Haptics/Switch/Off") && IsShown(Localize::GetText("!!NO_VIBRATION")));
}

TEST_F(SettingDialogTest, EveryLanguageCanBeChosenOnceTheListIsSwitchedOn) {
  EXPECT_FALSE(IsShown("Language/Choose"));
  EXPECT_EQ(TextOf("Language/Only"), "English");
  SwitchTheListOn();
  std::vector<Language> languages = Localize::GetSupportedLanguages();
  std::ranges::reverse(languages);
  for (Language language : languages) {
    SCOPED_TRACE(EnumName(language));
    TapAndWait("Language/Choose");
    TapAndWait("Languages/" + EnumName(language) + "/Select", language == Language::German ? 1.2 : 0.1);  // German has to be downloaded
    EXPECT_EQ(Localize::GetLanguageKey(Localize::CurrentLanguage()), language);
    // The title is read from the dialog that is still open, so a new language has to reach texts
    // that are already on the screen.
    EXPECT_EQ(TextOf("Music/Title"), Localize::GetText("!!MUSIC"));
    EXPECT_EQ(TextOf("Language/Choose"), LanguageItem::NameOf(language));
    // Arabic runs from right to left, so there the switch has to lie to the left of its title, and
    // in the other languages it must not.
    EXPECT_EQ(Find("Music/Switch")->Position().x < Find("Music/Title")->Position().x, language == Language::Arabic);
  }
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(SettingDialogTest, ALanguageThatCannotBeDownloadedChangesNothing) {
  SwitchTheListOn();
  Backend().Fail("getLocalizationData", {Fault::Status, 404});
  TapAndWait("Language/Choose");
  // After 0.9 seconds the download is still being tried, so the overlay has to be visible. It then
  // has up to five seconds to go away, and the language has to be English as before.
  TapAndWait("Languages/German/Select", 0.9);
  EXPECT_TRUE(IsShown("LoadingOverlayDialog/Container"));
  WaitUntil([&] { return !IsShown("LoadingOverlayDialog/Container"); }, 5);
  EXPECT_EQ(Localize::CurrentLanguage(), LanguageCode::EN);
}

}  // namespace
}  // namespace ludo
