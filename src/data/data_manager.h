#pragma once

#include <deque>

#include "core/singletons/mono_singleton.h"
#include "data/records/data.h"

namespace ludo {

struct AMatchStartData;
struct CollectionItemData;
struct ConfigData;
struct FeatureData;
struct FeeMultiplierData;
struct FriendGiftConfig;
struct FriendGiftData;
struct GameboardRewardsData;
struct GameModeData;
struct LeaderboardObjectiveData;
struct LevelUpData;
struct MatchStartModel;
struct PlayerModeData;
struct RewardData;
struct RoomData;
struct RubberBandingConfig;
struct UserData;
struct UserDataModel;
struct UserProfile;
struct UserResourcesDataModel;
enum class EGameType;
enum class EObjectiveType;
enum class ETutorialStepType;
enum class PlayerModeGroup;
enum class PlayerModeType;
enum class RewardType;

// Owns the configuration and the player, which begin as copies of the built-in ones, and all that changes them as a whole: rewards and
// levels, saving, the start of a match, the switches of A/B tests. It also keeps the server's time. Its lookups return the records
// themselves, not copies, so a change of a record is seen everywhere.
class DataManager : public AManager<DataManager> {
 public:
  static constexpr const char *QuickGameModeName = "Quick", *ClassicGameModeName = "Classic";
  static constexpr const char* EarlyMatchBonusTokenName = "African Penguin";
  // File names of the tutorial scripts.
  static constexpr const char *TutorialWithZumvekBlocker = "tutorialA", *TutorialWithoutZumvekBlocker = "tutorialC",
                              *SkipTutorialSimpleShortLudo = "tutorialShortD", *SkipTutorial = "tutorialE";

  std::shared_ptr<ConfigData> configData;
  std::shared_ptr<UserData> userData;
  // The part of `userData` that most of the game needs.
  UserProfile& Profile() const;

  // Facts of this run of the app, set by loading and by the match.
  bool isFirstTrainingMatch = false;  // the match is the player's first one after the tutorial
  bool isFirstSession = false, isFirstFullSession = false, appVersionUpdated = false;
  bool IsLoadingSceneCompleted = false, ConfigDataInited = false;
  int CountDownTime = 0;  // how long a match room waits for players, in seconds
  // Gifts among friends: how many are left, and when the counters start anew.
  int RemainSendGift = 0, RemainCollectGift = 0;
  int64_t EndTimeSendGiftToday = 0;
  float RemaingTimeSendGift = 0;

  // Raised when the player has received something from outside. Screens that show the balances then refresh them.
  Event<> onReceivedFromOutside;

  void OnInstanceCreated() override;
  template <class T>
  static std::shared_ptr<T> CreateNewData() {
    return std::make_shared<T>();
  }
  // The server's time in Unix seconds. It goes on by itself, also while the device sleeps. Compare it with every time at which something
  // begins or ends.
  double ServerTime() const;
  void SetServerTime(double time);

  // --- Lookups in the configuration. Each gives the first match, or none.
  std::shared_ptr<CollectionItemData> GetCollectionItemDataById(const std::string& id) const;
  std::shared_ptr<GameModeData> GetGameModeData(const std::string& gameModeId) const;
  std::shared_ptr<PlayerModeData> GetPlayerModeData(PlayerModeType type) const;
  DataList<PlayerModeData> GetPlayerModesByGroup(PlayerModeGroup group) const;
  // The stakes that the current city offers for these modes; absent when it has no such matches.
  RecordList<FeeMultiplierData> GetFeeMultiplierData(PlayerModeType playerModeType, const std::string& gameModeId) const;
  std::shared_ptr<FeeMultiplierData> GetFeeMultiplierData(const std::string& feeMultiplierId, PlayerModeType playerModeType,
                                                          const std::string& gameModeId) const;
  std::shared_ptr<RubberBandingConfig> GetRubberBandingConfig(PlayerModeType playerModeType, const std::string& gameModeId) const;
  std::shared_ptr<RubberBandingConfig> GetRubberBandingConfig(const std::string& playerModeId, const std::string& gameModeId) const;
  // The token that the first matches give as a bonus.
  std::shared_ptr<CollectionItemData> GetTokenPenguin() const;
  // The next feature that is announced, and the level at which it opens (0 when there is none).
  std::shared_ptr<FeatureData> GetUpComingFeatureData(int userLevel) const;
  int GetUpcomingFeatureDataUnlockLevel(int userLevel) const;
  // The features that open at exactly this level.
  DataList<FeatureData> GetCurrentFeaturesData(int userLevel, bool visibleOnly) const;
  std::shared_ptr<FeatureData> GetCurrentVisibleFeatureData(int userLevel) const;
  // The level at which the last announced feature opened; 1 when there was none.
  int GetPrevFeatureDataUnlockLevel(int userLevel) const;
  bool IsFeatureUnlocked(const FeatureData& feature) const;

  // --- Levels, rewards and saving.
  // Gives the player rewards that follow from their record: chests of levels and cities, a race's prize. Changes the balances, the level
  // and the collection, and saves the player. The caller notes in the record that the rewards were given, otherwise they would come again.
  void GiveRewardsToUser(const DataList<RewardData>& rewards);
  // Gives the player rewards from outside: from a match, a friend, the daily gift or a purchase. `name` identifies the reward, so that the
  // player gets it only once on all their devices together. The journal remembers the latest `Journal::Kept` names. Returns false when the
  // player has had the reward before.
  bool Receive(const std::string& name, const DataList<RewardData>& rewards);
  // Notes in the journal what the running match has cost. `what` must be unique in the match. The caller has already taken the amount from
  // the balance.
  void NoteCost(const std::string& what, RewardType type, int amount);
  // Gives the player what they have won on other devices, and shows it in the lobby. Call it before races are settled.
  void ReceiveLate(const UserDataModel& known);
  // Gives back what the player has paid in a match for something that they never got. `tableId` names the match; without it, the running
  // match is meant.
  void GiveBack(int coins, int gems, const std::string& tableId = "");
  // Takes the player to the level for which their experience is enough. The lobby shows the new levels later.
  void CheckLevelUpdate();
  // The levels for which the player's experience is enough, but to which they haven't been taken yet.
  DataList<LevelUpData> GetUserLevelUpData();
  // The level with this number. If the table of levels is too short, it grows. None only when there are no levels at all.
  std::shared_ptr<LevelUpData> GetLevelUpDataByLevel(int level);
  int GetExpSumToReachLevel(int level);
  struct LevelProgress {
    float value = 1;    // 0 to 1
    std::string count;  // "50/200"
  };
  // How far `currentExp` is within the player's level.
  LevelProgress GetUserLevelProgress(int currentExp);
  // Takes the oldest level from the queue of those that the lobby still has to show; none when the queue is empty.
  std::shared_ptr<LevelUpData> TryDequeueLevelUpData();
  bool CheckIsLevelupAvalible() const { return !levelUps.empty(); }
  DataList<FeatureData> GetLevelupUnlockingFeatures() const;
  // The player's record names the first level whose chests the player has not had yet, so no chest is lost when the app ends. The lobby
  // calls SetLevelUpClaimed when it has given the chests of a level. RestoreUnclaimedLevelUps queues the levels whose chests an earlier run
  // of the app didn't give.
  void SetLevelUpClaimed(int level);
  void RestoreUnclaimedLevelUps();
  // Remembers what a match gave, for the lobby to show.
  void StoreRewardsToShowInLobby(const DataList<RewardData>& rewards);
  // Shows rewards that can come at any time: at once if the lobby is open, otherwise when it is shown next.
  void ShowInLobby(const DataList<RewardData>& rewards);
  void SaveUserData();
  // Sends this record of a player to the backend.
  void SaveUserData(const std::shared_ptr<UserDataModel>& userDataModel);
  // The player's record in the form in which it is saved.
  static std::shared_ptr<UserDataModel> GetUserDataModel(const UserData& userData);
  void ChangeBotDiceWeightModifier(float newWeight, std::string_view changeType);
  // Adds what the player won without a network to their balances. Nothing calls this. The start of the app must not call it, because the
  // balances already contain these gains.
  void AddUserResourcesDelta(const UserResourcesDataModel& userResources);

  // --- The start of a match: these fill GameData::Match(), and the match scene comes next.
  // If the lobby shows a locked city, goes to the last unlocked one, because a locked city can't be played. The set-up screens call this
  // before they show a fee, and so does every preparation of a match.
  void LeaveLockedCity() const;
  void SetUpGameStartData(EGameType gameType, int playersCount, const std::shared_ptr<GameModeData>& gameModeData,
                          const std::shared_ptr<PlayerModeData>& playerModeData,
                          const std::shared_ptr<FeeMultiplierData>& feeMultiplierData, std::shared_ptr<AMatchStartData> matchStartData);
  // Prepares a match from a description that another device or an earlier run of the app has made. The match keeps the described rules,
  // even if this device's game mode has others or is unknown. Returns false and changes nothing when the description makes no sense here.
  bool SetUpGameStartData(const MatchStartModel& match, std::shared_ptr<AMatchStartData> matchStartData);
  // DescribeMatch describes the prepared match for the player's record. RestoreMatch prepares the match again from such a description.
  static MatchStartModel DescribeMatch();
  bool RestoreMatch(const std::string& description, const std::string& roomName);
  // Reads the stored play setup. Only the first call does anything.
  void InitUserData();
  // If an A/B test has chosen a player mode, this mode becomes the default one.
  void ApplyDefaultPlayerMode();
  void ResetGameModeToDefault();
  bool ShouldPlayEasyMatches() const;

  // --- Switches of A/B tests, the tutorial and new players. Switches without consequences are set in the configuration itself.
  void SetDefaultGameMode(const std::string& gameMode);
  // Makes a player mode the default. In the player's first session, this only happens after the tutorial.
  void SetDefaultPlayerMode(const std::string& playerMode);
  void SetGameLoop(int64_t variant);
  void SetSkipTutorial(int64_t variant);
  void SetABTestCountDownTime(int64_t seconds) { CountDownTime = static_cast<int>(seconds); }
  // Loads the tutorial script that the switches choose.
  void SetTutorialFile();
  // A new player's model, made from the template.
  std::shared_ptr<UserDataModel> CreateNewUser(const UserDataModel& userStartingDataModel);
  static std::string GeneratePlayerRandomName();
  void SendTutorialStepEvent(int stepOrder, const std::string& stepName, ETutorialStepType stepType);

  void InitSendFriendGiftData(const std::shared_ptr<FriendGiftData>& data);
  // Starts the counters of friends' gifts anew, for a new day.
  void ResetSendFriendGift(const std::shared_ptr<FriendGiftConfig>& config);

  bool IsLeaderBoardFeatureUnlocked() const;
  bool HasActiveLeaderBoard() const;
  bool HasValidLeaderBoard() const;
  bool HasValidStartedLeaderBoard() const;
  // Whether the player holds the keys for the next city.
  bool CheckRoomUnlockIsAvalible() const;
  // The next city that the player can open with keys; none after the last city.
  std::shared_ptr<RoomData> NextLockedCity() const;

  // Closes the local database.
  void ResetDB();
  // Loads the pictures of the player's emojis.
  void LoadEmojiIcons();

 private:
  void InitEmbeddedData();
  void FillLevelUpData(int level);
  std::shared_ptr<LevelUpData> AddLevel();
  std::shared_ptr<GameboardRewardsData> GetGameBoardRewardsData(const std::shared_ptr<GameModeData>& gameModeData,
                                                                const std::shared_ptr<PlayerModeData>& playerModeData) const;
  std::shared_ptr<LeaderboardObjectiveData> GetLeaderboardObjectiveData(EObjectiveType objectiveType) const;
  void SetTutorialData(const std::string& fileName);

  double serverTimeAtStart = 0;  // the server's time at which the app started
  bool userDataInited = false;
  std::string notAppliedDefaultPlayerMode;
  std::deque<std::shared_ptr<LevelUpData>> levelUps;
};

}  // namespace ludo
