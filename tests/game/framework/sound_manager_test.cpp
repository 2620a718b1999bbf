/*
 * Plays sounds into a silent device and compares the voices it holds with the expected names. The
 * fixture puts the device in place before the sound manager is used and swaps in a fresh one
 * afterwards. Effects, music and ambience follow different rules for stopping and muting, which
 * the tests tell apart by playing several at once. Where no time passes between two steps, no clip
 * can have ended by itself.
 */
#include "services/sound/sound_manager.h"

#include <set>

#include "persistence/prefs/preference_manager.h"
#include "platform/ui/button.h"
#include "platform/ui/canvas.h"
#include "platform/ui/toggle.h"
#include "services/sound/ui_button_sound.h"
#include "support/ui_driver.h"

namespace ludo {
namespace {

class SoundManagerTest : public AppTest {
 protected:
  SoundManagerTest() { AudioDevice::Use(device); }
  ~SoundManagerTest() override { AudioDevice::Use(std::make_shared<NullAudioDevice>()); }

  static SoundManager& Sounds() { return *SoundManager::Instance(); }
  // The names of the playing files, without folder and extension. Muted ones are in brackets.
  std::vector<std::string> Sounding() const {
    std::vector<std::string> names;
    for (const auto& voice : device->Voices()) {
      std::string name = voice.clip->Path();
      // For "sounds/ui_tap.wav" the slash is at 6 and the dot at 13, so 13 - 6 - 1 = 6 characters
      // from position 7 give "ui_tap".
      name = name.substr(name.find('/') + 1, name.rfind('.') - name.find('/') - 1);
      names.push_back(voice.volume > 0 ? name : "(" + name + ")");
    }
    return names;
  }
  static std::shared_ptr<AudioClip> Clip(const std::string& name) { return std::make_shared<AudioClip>("sounds/" + name + ".wav"); }
  using Names = std::vector<std::string>;
  std::shared_ptr<NullAudioDevice> device = std::make_shared<NullAudioDevice>();
};

TEST_F(SoundManagerTest, ClipsComeByChanceOrByNumberAndMissingOnesAreReported) {
  // With four clips and an even choice, the chance that 100 rolls miss one of them is about one in
  // a trillion.
  for (int i = 0; i < 100; i++) Sounds().Play(SoundManager::DiceRollSoundID, false);
  Names heard = Sounding();
  EXPECT_EQ(std::set<std::string>(heard.begin(), heard.end()),
            (std::set<std::string>{"dice_roll_1", "dice_roll_2", "dice_roll_3", "dice_roll_4"}));
  Sounds().StopAllSounds();
  // The index counts from 0 and the files from 1, so 5 plays number 6, and 6 is already past the
  // end.
  Sounds().Play(SoundManager::TokenMovingSoundID, 5, false);
  EXPECT_EQ(Sounding(), Names{"token_moving_6"});

  Sounds().Play(SoundManager::TokenMovingSoundID, 6, false);
  Sounds().Play(SoundManager::TokenMovingSoundID, -1, false);
  Sounds().Play("hum", true);
  // The failed calls neither add a voice nor stop the one that is playing.
  EXPECT_EQ(Sounding().size(), 1U);
  EXPECT_EQ(errors, (Names{"Error - No sound clip for sound with id: token_moving and index: 6",
                           "Error - No sound clip for sound with id: token_moving and index: -1", "Error - No sound with id: hum"}));
}

TEST_F(SoundManagerTest, OnlyTheLoopedEffectIsStoppedByItsId) {
  Sounds().Play(SoundManager::UITapSoundID, false);
  // A sound played once isn't stopped by its id and rings on.
  Sounds().StopEffectSound(SoundManager::UITapSoundID);
  EXPECT_EQ(Sounding(), Names{"ui_tap"});
  // One of four clips, chosen at random.
  Sounds().Play(SoundManager::DiceRollSoundID, true);
  Sounds().StopEffectSound(SoundManager::TurnTimeDepletingSoundID);
  EXPECT_EQ(Sounding().size(), 2U);
  // Stopping the loop silences the whole effect channel, so the tap that was still sounding ends
  // with it.
  Sounds().StopEffectSound(SoundManager::DiceRollSoundID);
  EXPECT_EQ(Sounding(), Names{});
}

TEST_F(SoundManagerTest, AmbienceSwellsAndFadesAndOutlivesTheMatch) {
  // -1 means that there is no voice, as opposed to one with volume 0.
  auto volume = [this] { return device->Voices().empty() ? -1 : device->Voices().front().volume; };
  Sounds().FadeInAmbientSound(SoundManager::AfterVictoryAmbienceSoundID, true, 1);
  Sounds().PlayMusic(Clip("match_win"), true);
  // This ends the music but not the ambience, so the first voice is the ambience from here on.
  Sounds().StopAllSounds();
  EXPECT_EQ(Sounding(), Names{"after_victory_ambience"});
  // Another sound's id must not fade the ambience, which therefore reaches full volume after its
  // second.
  Sounds().FadeOutAmbientSound(SoundManager::UITapSoundID, 0.5F);
  Wait(1);
  EXPECT_EQ(volume(), 1);
  Sounds().FadeOutAmbientSound(SoundManager::AfterVictoryAmbienceSoundID, 0.5F);
  // Halfway through the fade of 0.5 seconds the volume is about a half; 0.55 seconds in, the voice
  // is gone.
  Wait(0.25);
  EXPECT_NEAR(volume(), 0.5, 0.05);
  Wait(0.3);
  EXPECT_EQ(Sounding(), Names{});
  Sounds().FadeInAmbientSound(SoundManager::AfterVictoryAmbienceSoundID, true, 1);
  EXPECT_LT(volume(), 0.1) << "from silence";
}

TEST_F(SoundManagerTest, TheSwitchesMuteTheirChannelsAndAreRemembered) {
  Sounds().Play(SoundManager::TurnTimeDepletingSoundID, true);
  Sounds().PlayMusic(Clip("match_win"), true);
  Sounds().SetSoundsOn(false);
  // A muted loop keeps its voice at volume 0, so it can be heard again when the switch goes back
  // on.
  EXPECT_EQ(Sounding(), (Names{"(turn_time_depleting)", "match_win"}));
  Sounds().SetMusicOn(true);
  EXPECT_FALSE(PreferenceManager::Store().Has("music_on")) << "nothing changed, nothing is written";
  // The next call to Sounds makes a new manager, which has to read the switches from the
  // preferences. Music was never written, so it is on by default.
  Sounds().Object().DestroyNow();
  EXPECT_EQ(Sounding(), Names{});
  EXPECT_FALSE(Sounds().IsSoundsOn());
  EXPECT_TRUE(Sounds().IsMusicOn());
}

TEST_F(SoundManagerTest, AButtonSoundsWhateverItDoesByNow) {
  SceneObject& canvas = Canvas::New(SceneObject::New("Root")).Object();
  Button& button = canvas.Add<Button>();
  canvas.Add<UIButtonSound>();
  Frames();
  button.onClick.Clear();  // as dialogs do each time they are shown
  button.Click();
  EXPECT_EQ(Sounding(), Names{"ui_tap"});
}

TEST_F(SoundManagerTest, AToggleOnlySoundsWhenItGoesOn) {
  SceneObject& canvas = Canvas::New(SceneObject::New("Root")).Object();
  Toggle& toggle = canvas.Add<Toggle>();
  canvas.Add<UIButtonSound>();
  Frames();
  toggle.SetOn(true);
  toggle.SetOn(false);
  // A sound for each of the two changes would give two voices here.
  EXPECT_EQ(Sounding(), Names{"ui_tap"});
}

}  // namespace
}  // namespace ludo
