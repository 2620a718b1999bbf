#pragma once

#include <string>

#include "platform/storage/preferences.h"

namespace ludo {

// The facts that outlive the app and are neither player nor configuration, each under its fixed key. Setters ask for them to be written
// soon.
class PreferenceManager {
 public:
  // Says where the values are kept. Without it they live in memory until the app ends.
  static void Connect(Preferences& preferences);

  static std::string GetUserPublicId() { return Store().GetText("user_public_id"); }
  static void SaveUserPublicId(const std::string& userPublicId) { Save("user_public_id", userPublicId); }

  // The last play setup.
  static int GetGameType() { return Store().GetInt("preference_game_type"); }
  static int GetMultiplayerMatchPlayersCount() { return Store().GetInt("preference_multiplayer_match_players_count", 2); }
  static bool GetMultiplayerMatchIsJoining() { return Store().GetInt("preference_multiplayer_match_join_type") == 1; }
  static std::string GetMultiplayerMatchRoomName() { return Store().GetText("preference_multiplayer_match_room_name"); }
  static std::string GetGameMode() { return Store().GetText("preference_game_mode"); }
  static std::string GetFeeMultiplier() { return Store().GetText("preference_fee_multiplier"); }
  static int GetPlayerMode() { return Store().GetInt("preference_player_mode", -1); }
  static int GetStaticBotsCount() { return Store().GetInt("preference_static_bots_count"); }
  static void SetGameMode(const std::string& gameModeId) { Save("preference_game_mode", gameModeId); }
  static void SetPlayerMode(int playerModeType) { Save("preference_player_mode", playerModeType); }
  static void SetStaticBotsCount(int botsCount) { Save("preference_static_bots_count", botsCount); }
  static void SetLastPlaySetup(int gameType, int playersCount, bool isJoining, const std::string& roomName, const std::string& gameModeId,
                               const std::string& feeMultiplierId, int playerModeType);
  // The id of the current city.
  static std::string GetRoom() { return Store().GetText("preference_room"); }

  // Matches and play time.
  static int GetPlayedMatchesCount() { return Store().GetInt("played_matches_count"); }
  static int GetPlayedMatchesWithFriendsCount() { return Store().GetInt("played_matches_with_friends_count"); }
  static int GetPlayedMatchesWithBotsCount() { return Store().GetInt("played_matches_with_bots_count"); }
  static void SetPlayedMatchesCount(int count) { Save("played_matches_count", count); }
  static void SetPlayedMatchesWithFriendsCount(int count) { Save("played_matches_with_friends_count", count); }
  static void SetPlayedMatchesWithBotsCount(int count) { Save("played_matches_with_bots_count", count); }
  static float GetBotDiceWeightModifier() { return Store().GetFloat("bot_dice_weight_modifier", -1); }
  static void SetBotDiceWeightModifier(float modifier);
  static double GetInGameTime() { return GetNumber("in_game_time", 0); }
  // The server's time in seconds.
  static double GetLastAppStartTime() { return GetNumber("last_app_start_time", -1); }
  static int GetLeaderBoardType() { return Store().GetInt("leader_board_type"); }
  static void SetLeaderBoardType(int type) { Save("leader_board_type", type); }

  // The tutorial.
  static int GetTutorialVersion() { return Store().GetInt("preference_tutorial_version", -1); }
  static void SetTutorialVersion(int version) { Save("preference_tutorial_version", version); }
  static bool GetTutorialPassed() { return Store().GetInt("preference_tutorial_passed") == 1; }
  static void SetTutorialPassed() { Save("preference_tutorial_passed", 1); }
  static int GetTutorialCompletedStepOrder() { return Store().GetInt("preference_tutorial_completed_step_order", -1); }
  static int GetTutorialReachedStepOrder() { return Store().GetInt("preference_tutorial_reached_step_index", -1); }

 private:
  static Preferences& Store();
  static void Save(std::string_view key, int value);
  static void Save(std::string_view key, const std::string& value);
  // Clock readings are kept as text, a float is too coarse for them.
  static double GetNumber(std::string_view key, double defaultValue);
};

}  // namespace ludo
