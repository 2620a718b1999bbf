#pragma once

#include <memory>
#include <string_view>

#include "core/singletons/mono_singleton.h"
#include "platform/audio/audio_source.h"
#include "services/sound/sound_manager_repository.h"

namespace ludo {

// Plays the game's sounds by their ids: effects, one looped ambience behind them, and music, each with a switch that the device remembers.
// An id that the table lacks is reported, and nothing sounds.
class SoundManager : public AManager<SoundManager> {
 public:
  // clang-format off
  static constexpr std::string_view
      ChatSentSoundID = "chat_sent",
      DiceRollSoundID = "dice_roll",
      BoardRewardPickedSoundID = "board_reward_picked",
      DefenseActiveSoundID = "defense_active",
      DiceRollReadySoundID = "dice_roll_ready",
      TokenEnteredHomeSoundID = "token_entered_home",
      EnemyEnteredHomeSoundID = "enemy_entered_home",
      MatchLostSoundID = "match_lost",
      MatchStartedSoundID = "match_started",
      PlayerTurnFinishedSoundID = "player_turn_finished",
      TokenCapturedSoundID = "token_captured",
      TokenMovingSoundID = "token_moving",
      TurnTimeDepletingSoundID = "turn_time_depleting",
      MatchWinSoundID = "match_win",
      UITapSoundID = "ui_tap",
      AfterVictoryAmbienceSoundID = "after_victory_ambience",
      ClaimingBoardRewardCoinsSoundID = "claiming_game_board_reward_coins",
      ClaimingBoardRewardCrystalsSoundID = "claiming_game_board_reward_crystals",
      ClaimingBoardRewardExperienceSoundID = "claiming_game_board_reward_experience",
      RewardBoxShowSoundID = "reward_box_show",
      RewardBoxOpenSoundID = "reward_box_open",
      BlockChangingToRegularHomeTileSoundID = "block_changing_to_regular_home_tile",
      ClaimSilverDieSoundID = "claim_silver_die",
      CityProgressBarSoundID = "city_progressbar",
      KeyPlacedSoundID = "key_placed",
      RewardAppearSoundID = "reward_appear",
      RewardPlaceSoundID = "reward_place",
      FlyingIconToLockSoundID = "flying_icon_to_lock",
      LeaderboardBoardItemCollectionSoundID = "leaderboard_board_item_collection",
      NewFeatureUnlockedSoundID = "new_feature_unlocked",
      RewardsGivenSoundID = "rewards_given",
      StarFillingProgressBarSoundID = "star_filling_progress_bar",
      StarLevelingUpSoundID = "star_leveling_up",
      Unlocking = "unlocking";
  // clang-format on

  // Plays one of the clips of an id: a random one, or the one with this index. Effects that aren't looped can overlap. A looped effect
  // replaces the looped effect before it.
  void Play(std::string_view id, bool loop);
  void Play(std::string_view id, int index, bool loop);
  // Stops the looped effect and all others.
  void StopEffectSound() { effectsSource.Stop(); }
  // Stops all effects, but only if the looped effect has this id.
  void StopEffectSound(std::string_view id);

  // Fades the ambience in or out within so many seconds. After a fade-out it stays silent until the next fade-in.
  void FadeInAmbientSound(std::string_view id, bool loop, float fadeInDuration);
  // Does nothing unless the present ambience has this id.
  void FadeOutAmbientSound(std::string_view id, float fadeOutDuration);

  void PlayMusic(std::string_view id, bool loop);
  void PlayMusic(std::string_view id, int index, bool loop);
  void PlayMusic(std::shared_ptr<AudioClip> clip, bool loop);
  void StopMusic() { musicSource.Stop(); }
  void StopMusic(std::string_view id);

  // Ends music and effects; the ambience goes on.
  void StopAllSounds();

  bool IsMusicOn() const { return isMusicOn; }
  // The switch for effects and ambience.
  bool IsSoundsOn() const { return isSoundsOn; }
  void SetMusicOn(bool isOn);
  void SetSoundsOn(bool isOn);

  void OnInstanceCreated() override;
  void OnDestroy() override;

 private:
  using Clip = std::shared_ptr<AudioClip>;
  // One clip of an id. When there is none, reports an error and returns none.
  static Clip GetClip(const SoundTable& table, std::string_view id);
  static Clip GetClip(const SoundTable& table, std::string_view id, int index);
  static bool IsClipOf(const SoundTable& table, std::string_view id, const Clip& clip);
  static void PlayOn(AudioSource& source, Clip clip, bool loop);
  void ApplySwitches();
  void Fade(float toVolume, float duration, Clip clipToStop);
  Routine FadeVolume(float toVolume, float duration, Clip clipToStop);

  AudioSource effectsSource, ambientEffectsSource, musicSource;
  SoundTable sounds, music;
  bool isMusicOn = true, isSoundsOn = true;
  RoutineHandle fading;
};

}  // namespace ludo
