#pragma once

#include <concepts>
#include <functional>
#include <optional>
#include <vector>

#include "persistence/prefs/used_bot_reaction_data.h"
#include "platform/base/enum_names.h"
#include "platform/storage/preferences.h"

namespace ludo {

class DbManager;
enum class EGameType;
enum class ELeaderBoardType;
enum class PlayerModeType;

// The screen of a match that the player has reached last.
enum class EGameplayView { None, Gameplay, Ranking, Rewards, Profile };
LUDO_ENUM_NAMES(EGameplayView, None, Gameplay, Ranking, Rewards, Profile)

// The property table of a match room: property name -> value.
using RoomProperties = OrderedMap<std::string, Scalar>;

// The small facts that the device stores beside the player and the configuration: account ids, the last play setup, unfinished matches,
// once-only flags. Each has a getter, a setter and a key. Installed games hold values under these keys, so never change a key or the kind
// of its value. All values are in memory, so reading and writing are cheap. Changes reach the disk at the end of the frame.
class PreferenceManager {
 public:
  // The store that holds all values. Other code that has keys of its own uses it directly.
  static Preferences& Store();
  // Reads the values from the device's database. Called when the database has been opened.
  static void ReadFrom(DbManager& database);
  // Writes the values that have changed to the device's database.
  static void WriteTo(DbManager& database);
  // Writes a copy of the short values to a file beside the database. If the database is lost, the game finds the player's ids there.
  static void KeepCopy();
  // Forgets all values, also those under keys of other code.
  static void DeleteAll() { Store().DeleteAll(); }

  // --- the account ---
  // Backend id of the account on this device.
  static std::string GetUserId() { return Store().GetText(PreferenceUserId); }
  static void SaveUserId(std::string userId) { Save(PreferenceUserId, std::move(userId)); }
  // The id that players see and share. While there is none, the backend id.
  static std::string GetUserPublicId();
  static void SaveUserPublicId(std::string userPublicId) { Save(PreferenceUserPublicId, std::move(userPublicId)); }
  // Call this when another player goes on with this phone. It stores their id, and the city in which their lobby opens, and forgets what
  // the former player has chosen and played. What belongs to the phone stays, such as sound, language and purchases. So does what its owner
  // has been shown, such as the tutorial.
  static void ChangePlayer(const std::string& userId, std::string city);
  // How far a social log-in is bound to the player, as the name of an EBindState. Each provider has its own `socialKey`.
  static std::string GetBindSocialStatus(std::string_view socialKey) { return Store().GetText(socialKey); }
  static void SetBindSocialStatus(std::string_view socialKey, std::string status) { Save(socialKey, std::move(status)); }
  // Whether the player has ever saved a name and a picture.
  static bool UserInfoChanged() { return IsSet(PreferenceUserInfoChanged); }
  static void SetUserInfoChanged() { Save(PreferenceUserInfoChanged, 1); }
  // How many invited friends there were when the player last visited the friends screen.
  static int GetReferralFriends() { return Store().GetInt(ReferralFriends); }
  static void SetReferralFriends(int count) { Save(ReferralFriends, count); }

  // The referral code of the player who has invited this one. Kept until the backend has answered; empty when there is none.
  static std::string GetInvitation() { return Store().GetText(Invitation); }
  static void SetInvitation(std::string code) { Save(Invitation, std::move(code)); }

  // --- the app ---
  // The app's version at its last start; empty before the first start.
  static std::string GetAppVersion() { return Store().GetText(PreferenceAppVersion); }
  static void SetAppVersion(std::string appVersion) { Save(PreferenceAppVersion, std::move(appVersion)); }
  // Whether this is the player's first session. It ends with the tutorial match.
  static bool GetFirstFullSession() { return IsSet(PreferenceFirstFullSession); }
  static void SetFirstFullSession() { Save(PreferenceFirstFullSession, 1); }
  static void DiscardFirstFullSession() { Save(PreferenceFirstFullSession, 0); }
  // When the app was first started, in seconds of local time. The present time when none is stored.
  static int64_t GetFirstAppLaunchTime();
  static void SetFirstAppLaunchTime(int64_t time) { Save(FirstAppLaunch, std::to_string(time)); }
  // An id by which this device differs from the player's other devices.
  static std::string GetInstallationId() { return Store().GetText(InstallationId); }
  static void SetInstallationId(std::string id) { Save(InstallationId, std::move(id)); }
  // The player's record as JSON, kept here only until the database has stored it. Needed for a new player, and after a change of account.
  static std::string GetArrivingPlayer() { return Store().GetText(ArrivingPlayer); }
  static void SetArrivingPlayer(std::string player) { Save(ArrivingPlayer, std::move(player)); }
  // When the app was last paused, in Unix seconds. None when the stored text can't be read.
  static std::optional<double> GetAppPausedTime() { return GetNumber(AppPasuedTime); }
  static void SetAppPausedTime(double time) { Save(AppPasuedTime, NumberText(time)); }
  // How many seconds the player has played in all.
  static double GetInGameTime() { return GetNumber(InGameTime).value_or(0); }
  static void SetInGameTime(double time) { Save(InGameTime, NumberText(time)); }
  // The server's time when the app was last loaded; -1 before the first time.
  static double GetLastAppStartTime() { return GetNumber(LastAppStartTime).value_or(-1); }
  static void SetLastAppStartTime(double serverTime) { Save(LastAppStartTime, NumberText(serverTime)); }
  // Whether music and sounds are switched on in the settings.
  static bool IsMusicOn() { return IsSet(PreferenceIsMusicOn, 1); }
  static void SetMusicOn(bool isOn) { Save(PreferenceIsMusicOn, isOn); }
  static bool IsSoundsOn() { return IsSet(PreferenceIsSoundOn, 1); }
  static void SetSoundsOn(bool isOn) { Save(PreferenceIsSoundOn, isOn); }
  // What a pack held when the player last bought it, as JSON; empty when the player never bought it.
  static std::string GetBoughtPack(std::string_view productId) { return Store().GetText(BoughtPackKey(productId)); }
  static void SetBoughtPack(std::string_view productId, std::string pack) { Save(BoughtPackKey(productId), std::move(pack)); }
  // Whether an analytics event that is sent only once per installation has been sent. The event's name is the key.
  static bool GetIsEventSent(std::string_view eventName) { return IsSet(eventName); }
  static void SetEventSent(std::string_view eventName) { Save(eventName, 1); }

  // --- the last play setup ---
  // Writes the whole setup of a match at once.
  static void SetLastPlaySetup(EGameType gameType, int multiplayerMatchPlayersCount, bool multiplayerMatchIsJoining,
                               std::string multiplayerMatchRoomName, std::string selectedGameModeId, std::string selectedFeeMultiplierId,
                               PlayerModeType selectedPlayerModeType);
  static EGameType GetGameType() { return static_cast<EGameType>(Store().GetInt(PreferenceGameType)); }
  static void SetGameType(EGameType gameType) { Save(PreferenceGameType, static_cast<int>(gameType)); }
  static int GetMultiplayerMatchPlayersCount() { return Store().GetInt(PreferenceMultiplayerMatchPlayersCount, 2); }
  static void SetMultiplayerMatchPlayersCount(int playersCount) { Save(PreferenceMultiplayerMatchPlayersCount, playersCount); }
  // Whether the last friends' room was joined by its name, not created.
  static bool GetMultiplayerMatchIsJoining() { return IsSet(PreferenceMultiplayerMatchJoinType); }
  static void SetMultiplayerMatchJoinType(bool multiplayerMatchIsJoining) {
    Save(PreferenceMultiplayerMatchJoinType, multiplayerMatchIsJoining);
  }
  static std::string GetMultiplayerMatchRoomName() { return Store().GetText(PreferenceMultiplayerMatchRoomName); }
  static void SetMultiplayerMatchRoomName(std::string roomName) { Save(PreferenceMultiplayerMatchRoomName, std::move(roomName)); }
  // Id of the chosen game mode; empty when none was chosen yet.
  static std::string GetGameMode() { return Store().GetText(PreferenceGameMode); }
  static void SetGameMode(std::string gameModeId) { Save(PreferenceGameMode, std::move(gameModeId)); }
  // The chosen player mode; none when none was chosen yet.
  static std::optional<PlayerModeType> GetPlayerMode();
  static void SetPlayerMode(PlayerModeType playerModeType) { Save(PreferencePlayerMode, static_cast<int>(playerModeType)); }
  // Id of the chosen multiplier of the entry fee.
  static std::string GetFeeMultiplier() { return Store().GetText(PreferenceFeeMultiplier); }
  static int GetStaticBotsCount() { return Store().GetInt(PreferenceStaticBotsCount); }
  static void SetStaticBotsCount(int botsCount) { Save(PreferenceStaticBotsCount, botsCount); }
  // Id of the city that the lobby shows. `SetRoom` stores the id of GameData::CurrentRoom.
  static std::string GetRoom() { return Store().GetText(PreferenceRoom); }
  static void SetRoom();

  // --- matches ---
  // The room's properties of the unfinished match on this device alone; none when there is no such match. Throws a DataError when the
  // stored text can't be read. The caller should then clear it.
  static std::optional<RoomProperties> GetLastMatchState() { return GetMatchState(PreferenceMatchState); }
  static void SetLastMatchState(std::optional<RoomProperties> properties) { SetMatchState(PreferenceMatchState, std::move(properties)); }
  // A match stores its properties after every single change. To save work, it can pass a function that makes them. The function runs only
  // when the properties are read or written to the disk.
  static void SetLastMatchState(std::invocable auto makeProperties) { SetMatchStateLater(PreferenceMatchState, std::move(makeProperties)); }
  // The id of the match to which those properties belong. If the disk was full, this can be an earlier match than the one in the player's
  // record.
  static std::string GetMatchTableId() { return Store().GetText(PreferenceMatchTableId); }
  static void SetMatchTableId(std::string id) { Save(PreferenceMatchTableId, std::move(id)); }
  static void SetTutorialMatchState(std::invocable auto makeProperties) {
    SetMatchStateLater(PreferenceTutorialMatchState, std::move(makeProperties));
  }
  static std::optional<RoomProperties> GetTutorialMatchState() { return GetMatchState(PreferenceTutorialMatchState); }
  static void SetTutorialMatchState(std::optional<RoomProperties> properties) {
    SetMatchState(PreferenceTutorialMatchState, std::move(properties));
  }
  static EGameplayView GetLastGamePassedView() { return static_cast<EGameplayView>(Store().GetInt(PreferenceLastGamePassedView)); }
  static void SetLastGamePassedView(EGameplayView gameplayView) { Save(PreferenceLastGamePassedView, static_cast<int>(gameplayView)); }
  // How many turns this device's player has had in the unfinished match.
  static int GetTurnNumber() { return Store().GetInt(TurnNumber); }
  static void SetTurnNumber(int number) { Save(TurnNumber, number); }
  // The friends' room whose match was counted last. Another match in the same room is not counted again.
  static std::string GetLastPlayWithFriendsRoomName() { return Store().GetText(PreferenceLastPlayWithFriendsRoomName); }
  static void SetLastPlayWithFriendsRoomName(std::string roomName) { Save(PreferenceLastPlayWithFriendsRoomName, std::move(roomName)); }
  static int GetPlayedMatchesCount() { return Store().GetInt(PlayedMatchesCount); }
  static void SetPlayedMatchesCount(int playedMatchesCount) { Save(PlayedMatchesCount, playedMatchesCount); }
  static int GetPlayedMatchesWithFriendsCount() { return Store().GetInt(PlayedMatchesWithFriendsCount); }
  static void SetPlayedMatchesWithFriendsCount(int count) { Save(PlayedMatchesWithFriendsCount, count); }
  static int GetPlayedMatchesWithBotsCount() { return Store().GetInt(PlayedMatchesWithBotsCount); }
  static void SetPlayedMatchesWithBotsCount(int count) { Save(PlayedMatchesWithBotsCount, count); }
  static bool GetHasUserEverWonGame() { return IsSet(FirstWin); }
  static void SetUserHasEverWonGame() { Save(FirstWin, 1); }
  // The factor for how often bots roll numbers with which they capture the player's tokens; 0 or less when none is stored.
  static float GetBotDiceWeightModifier() { return Store().GetFloat(BotDiceWeightModifier, -1); }
  static void SetBotDiceWeightModifier(float modifier) { Save(BotDiceWeightModifier, modifier); }
  // The chat reactions that bots have sent lately, so that no bot repeats them too soon.
  static UsedBotReactions GetUsedBotReactions();
  static void SetUsedBotReactions(const UsedBotReactions& usedBotReactions);
  static void ClearUsedBotReactions();
  // Whether analytics has been told that the player sent their first chat reaction.
  static bool GetUsedChatReaction() { return IsSet(UsedChatReaction); }
  static void SetUsedChatReaction() { Save(UsedChatReaction, 1); }
  // Which artwork the current leaderboard race has.
  static ELeaderBoardType GetLeaderBoardType() { return static_cast<ELeaderBoardType>(Store().GetInt(LeaderBoardType)); }
  static void SetLeaderBoardType(ELeaderBoardType eLeaderBoardType) { Save(LeaderBoardType, static_cast<int>(eLeaderBoardType)); }

  // --- the tutorial ---
  // The version of the tutorial script that was last loaded; -1 before the first time. The step orders below also begin at -1.
  static int GetTutorialVersion() { return Store().GetInt(PreferenceTutorialVersion, -1); }
  static void SetTutorialVersion(int version) { Save(PreferenceTutorialVersion, version); }
  static bool GetTutorialPassed() { return IsSet(PreferenceTutorialPassed); }
  static void SetTutorialPassed() { Save(PreferenceTutorialPassed, 1); }
  static int GetTutorialCompletedStepOrder() { return Store().GetInt(PreferenceTutorialCompletedStepOrder, -1); }
  static void SetTutorialCompletedStepOrder(int stepOrder) { Save(PreferenceTutorialCompletedStepOrder, stepOrder); }
  static int GetTutorialReachedStepOrder() { return Store().GetInt(PreferenceTutorialReachedStepOrder, -1); }
  static void SetTutorialReachedStepOrder(int stepOrder) { Save(PreferenceTutorialReachedStepOrder, stepOrder); }
  // True until the tutorial has been entered.
  static bool GetIsFirstTimeInTutorial() { return Store().GetInt(FirstTimeInTutorial) == 0; }
  static void SetIsFirstTimeInTutorial() { Save(FirstTimeInTutorial, 1); }
  static bool GetIsTutorialSkiped() { return IsSet(SkipTutorial); }
  static void SetSkipTutorial(bool skip) { Save(SkipTutorial, skip); }
  static bool GetSkipTutorialQuestionAnswered() { return IsSet(SkipTutorialQuestionAnswered); }
  static void SetSkipTutorialQuestionAnswered() { Save(SkipTutorialQuestionAnswered, 1); }
  // Whether the tutorial match is under way, from its start to its reward.
  static bool GetIsInTutorialGame() { return IsSet(TutorialGameStarted); }
  static void SetIsInTutorialGame(bool isStarted) { Save(TutorialGameStarted, isStarted); }
  // Whether the die that the script sets for this turn of a training match has been rolled.
  static bool GetTrainingMatchStepPassed(int matchNumber, int turnNumber) { return IsSet(TrainingMatchKey(matchNumber, turnNumber)); }
  static void SetTrainingMatchStepPassed(int matchNumber, int turnNumber) { Save(TrainingMatchKey(matchNumber, turnNumber), 1); }

 private:
  using Key = std::string_view;
  static constexpr Key PreferenceUserId = "user_id", PreferenceUserPublicId = "user_public_id";
  static constexpr Key PreferenceUserInfoChanged = "preference_user_info_changed", ReferralFriends = "referral_firends";
  static constexpr Key Invitation = "invitation";
  static constexpr Key PreferenceAppVersion = "app_version", PreferenceFirstFullSession = "game_opened";
  static constexpr Key FirstAppLaunch = "first_app_launch_time", LastAppStartTime = "last_app_start_time";
  static constexpr Key AppPasuedTime = "app_paused_time", InGameTime = "in_game_time";
  static constexpr Key PreferenceIsMusicOn = "music_on", PreferenceIsSoundOn = "sound_on";

  static constexpr Key PreferenceGameType = "preference_game_type";
  static constexpr Key PreferenceMultiplayerMatchPlayersCount = "preference_multiplayer_match_players_count";
  static constexpr Key PreferenceMultiplayerMatchJoinType = "preference_multiplayer_match_join_type";
  static constexpr Key PreferenceMultiplayerMatchRoomName = "preference_multiplayer_match_room_name";
  static constexpr Key PreferenceGameMode = "preference_game_mode", PreferencePlayerMode = "preference_player_mode";
  static constexpr Key PreferenceFeeMultiplier = "preference_fee_multiplier", PreferenceRoom = "preference_room";
  static constexpr Key PreferenceStaticBotsCount = "preference_static_bots_count";

  static constexpr Key PreferenceMatchState = "preference_match_state", PreferenceTutorialMatchState = "preference_tutorial_match_state";
  static constexpr Key PreferenceMatchTableId = "preference_match_table_id", InstallationId = "installation_id";
  static constexpr Key ArrivingPlayer = "arriving_player";
  static constexpr Key PreferenceLastGamePassedView = "preference_last_game_passed_view", TurnNumber = "turn_number";
  static constexpr Key PreferenceLastPlayWithFriendsRoomName = "preference_last_playe_with_friends_room_name";
  static constexpr Key PlayedMatchesCount = "played_matches_count", PlayedMatchesWithFriendsCount = "played_matches_with_friends_count";
  static constexpr Key PlayedMatchesWithBotsCount = "played_matches_with_bots_count", FirstWin = "first_win";
  static constexpr Key BotDiceWeightModifier = "bot_dice_weight_modifier", PreferenceUsedBotReactions = "preference_used_bot_reactions";
  static constexpr Key LeaderBoardType = "leader_board_type", UsedChatReaction = "used_chat_reaction";

  static constexpr Key PreferenceTutorialVersion = "preference_tutorial_version", PreferenceTutorialPassed = "preference_tutorial_passed";
  static constexpr Key PreferenceTutorialCompletedStepOrder = "preference_tutorial_completed_step_order";
  static constexpr Key PreferenceTutorialReachedStepOrder = "preference_tutorial_reached_step_index";
  static constexpr Key FirstTimeInTutorial = "first_time_in_tutorial", SkipTutorial = "skip_tutorial";
  static constexpr Key SkipTutorialQuestionAnswered = "skip_tutorial_answered", TutorialGameStarted = "tutorial_game_started";

  // A flag counts as set when its value is the number 1.
  static bool IsSet(Key key, int defaultValue = 0) { return Store().GetInt(key, defaultValue) == 1; }
  static std::optional<double> GetNumber(Key key);
  static void Save(Key key, int value) { Store().SetInt(key, value); }
  static void Save(Key key, float value) { Store().SetFloat(key, value); }
  static void Save(Key key, std::string value) { Store().SetText(key, std::move(value)); }
  static std::string BoughtPackKey(std::string_view productId) { return "bought_pack:" + std::string(productId); }
  static std::string TrainingMatchKey(int matchNumber, int turnNumber);
  static std::optional<RoomProperties> GetMatchState(Key key);
  static void SetMatchState(Key key, std::optional<RoomProperties> properties);
  static void SetMatchStateLater(Key key, std::function<RoomProperties()> makeProperties);
};

}  // namespace ludo
