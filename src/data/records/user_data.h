#pragma once

#include "data/models/journal.h"
#include "data/records/leaderboard.h"
#include "data/records/social_records.h"
#include "data/records/user_collection_item.h"
#include "data/records/user_profile.h"

namespace ludo {

struct UserAnalyticsDataModel;
struct UserCollectionItemModel;
struct UserDataModel;
enum class EGameType;
enum class GameModeType : uint8_t;
enum class PlayerModeType;
enum class RewardType;

// The local player. DataManager holds the one record, which loading makes from the player's model and the cache; screens and matches then
// read and change it in memory. Methods store the changes that must be kept at once; DataManager saves the whole record.
struct UserData : UserProfile {
  LUDO_RECORD(UserData)
  using CollectionList = DataList<UserCollectionItemData>;

  int GoldAccumulated = 0, GemsAccumulated = 0;  // all coins and gems that the player has ever won
  int unclaimedLevel = 0;                        // the first level that the player has reached without getting its chests yet; 0: none
  bool hasTutorialPrize = false;                 // the player has had the prize of the tutorial's match, which is given only once
  bool hasFirstCityGift = false;                 // the player has had the gift of the first city, which is given only once
  int64_t saveNumber = 0;  // the number of the last save that was sent; each save has a higher number than the one before
  Journal journal;         // the latest rewards from outside, and costs of matches

  // What the player has won in the last match. The lobby shows it.
  int lastExp = 0, lastCoins = 0, lastGems = 0, lastEventCurrency = 0;
  OrderedMap<std::string, int> lastCollectionKeyItems;  // how many keys were won, by the id of the key

  // Parts of the player's record that this version or its configuration doesn't know. Every save contains them unchanged.
  std::shared_ptr<UserDataModel> unknown;

  // The four lists hold the entries from the player's model. `userCollectionItems` has an entry for every collectible: those from the four
  // lists, and new ones for collectibles that the player's model lacks.
  CollectionList userDiceDatas, userTokenDatas, userKeyDatas, userEmojiDatas;
  OrderedMap<CollectionItemType, std::shared_ptr<CollectionList>> userCollectionItems;
  OrderedMap<CollectionItemType, std::shared_ptr<SkinData>> EquippedSkins;  // of the equipped die and tokens; a skin has its item's id

  // The last play setup, which the set-up screens preselect. What is being played stands in GameData::Match().
  int multiplayerMatchPlayersCount = 0;
  EGameType gameType{};
  bool multiplayerMatchIsJoining = false;
  std::string multiplayerMatchRoomName, gameModeId, feeMultiplierId;
  PlayerModeType playerMode{};
  int staticBotsCount = 0;

  OrderedMap<GameModeType, int> FinishedGameModes;  // how many matches the player has finished in each game mode

  float botDiceWeightModifier = 0;  // how lucky bots are against this player
  int64_t forcedAdBreak = 0;        // no ads before this time
  int64_t forcedAdBreakSince = 0;   // when the break without ads began
  int64_t lastRaceEnd = 0;          // when the last race ended that the player had joined
  std::shared_ptr<FriendGiftData> friendGiftData;
  double nextDailyGift = 0;  // the server's time at which the next daily gift is ready
  double InGameTime = 0;     // how many seconds the player has played in all
  bool userDataInited = false;

  DataList<LeaderBoardData> leaderBoardDatas;
  int oldUserIndexLeaderBoard = 0, currentUserIndexLeaderBoard = 0;
  bool playRankUpInLeaderBoard = false;
  bool LeaderboardFirstObjectiveClaimed = false;  // the player has taken their first item of the race in this match

  bool HasRewardsFromLastGame() const;

  std::shared_ptr<Data> Clone() const override;
  void UpdateEmbeddedReferences() override;

  // Loading calls these in the order in which they stand here. After the first one, make this the player of DataManager, because the rules
  // of the collectibles look up the player's cities there.
  void Init(const UserDataModel& model);
  void InitUserCollectionItems(const RecordList<UserCollectionItemModel>& models);
  struct ItemState {
    CollectionItemState state{};
    bool equipped = false;
    int count = 0;
    bool isSeen = false;
  };
  void InitUserCollectionItems(const std::vector<std::pair<std::shared_ptr<CollectionItemData>, ItemState>>& items);
  void InitUserCollectionData();
  void InitDailyGiftItem();
  void InitDefaultPlayerMode();
  void InitDefaultGameMode();
  void InitDefaultStaticBotsCount();
  void InitPlayedMatchesCount();
  void InitPlayedMatchesWithFriendsCount();
  void InitPlayedMatchesWithBotsCount();
  void InitFriendGift(const std::shared_ptr<FriendGiftDataModel>& model);
  // Sets the referral code and today's gifts, which only the backend stores.
  void InitWhatTheBackendKnows(const UserDataModel& model);
  // Call these when the server's time is known and the A/B switches are set, but before PreferenceManager::SetLastAppStartTime.
  void InitLeaderBoardData(const RecordList<LeaderBoardDataModel>& models);
  void InitBotDiceWeightModifier();
  void InitUserAvatar();

  // Notes in the journal what the caller gives to the player or takes from them, so that the player's other devices learn of it.
  void List(const std::string& name, Amounts what) { journal.Add(name, std::move(what), saveNumber); }
  void UpdateInfo(const std::string& newName, const std::string& imageUrl);
  // Both store, on the device and at the backend, which match the player can go back to. The first function describes the current match,
  // the second gets the description.
  void SetLastUncompletRoomId(const std::string& roomId);
  void SetUnfinishedMatch(const std::string& roomId, const std::string& match);
  void SetGameMode(const std::string& modeId);
  void SetPlayerMode(PlayerModeType type);
  void SetStaticBotsCount(int count);
  void SetForcedAdBreakTime(int64_t time, int64_t now);
  // Corrects a break without ads that has begun while the phone's date was in the future. Call it once a server has told the time.
  void CorrectForcedAdBreak();
  // The first returns the name of today's gift in the journal, by the server's date. The second tells whether the player has had that gift,
  // on any device.
  static std::string TodaysGift();
  bool HasTodaysGift() const { return journal.Has(TodaysGift()); }
  // Seconds until the next daily gift is ready; 0 when it is ready.
  double DailyGiftRemainingTime() const;
  // Sets after how many seconds the next daily gift is ready. The device never offers a second gift on the same day, even if the backend
  // would.
  void SetDailyGiftRemainingTime(double seconds);
  // Stores the play setup and saves the player. DataManager::SetUpGameStartData comes next.
  void SetPlaySetupWithMultiplier(EGameType type, int playersCount, PlayerModeType mode, const std::string& modeId,
                                  const std::string& multiplierId, const std::string& roomName, bool isJoining);
  void SetPlaySetup(EGameType type, int playersCount, PlayerModeType mode, const std::string& modeId, const std::string& roomName,
                    bool isJoining);

  void IncreaseTotalMatchesCount() { totalMatchesCount++; }
  void IncreaseTotalMatchesWithFriendsCount() { totalMatchesWithFriendsCount++; }
  void IncreaseTotalMatchesWithBotsCount() { totalMatchesWithBotsCount++; }
  void IncreasePlayedMatchesCount();
  void IncreasePlayedMatchesWithFriendsCount();
  void IncreasePlayedMatchesWithBotsCount();
  void IncreasePlayedGameModesCount(GameModeType type) { FinishedGameModes[type]++; }

  // The balance of a currency; 0 for other types.
  int GetUserRewards(RewardType type) const;
  DataList<RewardData> GetUserRewardsFromLastGame() const;
  int GetUserKeysCountFromLastGame(const CollectionItemData& key) const { return lastCollectionKeyItems.Get(key.id); }
  void ClearLastRoomRewards();

  // Makes or overwrites the player's entry of a collectible.
  void InitUserCollectionItem(const std::shared_ptr<CollectionItemData>& item, CollectionItemState state, bool equipped, int count,
                              bool isSeen);
  // Works out the states of all collectibles anew. Called when a city has been unlocked, for example.
  void UpdateCollectionItemsUnlockState();
  // The player's entry of a collectible; none when there is none. With `type`, only the entries of that type are searched.
  std::shared_ptr<UserCollectionItemData> GetUserCollectionItem(const CollectionItemData& item, CollectionItemType type) const;
  std::shared_ptr<UserCollectionItemData> GetUserCollectionItem(const CollectionItemData& item) const;
  static std::shared_ptr<UserCollectionItemData> GetUserCollectionItemFromList(const CollectionItemData& item, const CollectionList& list);
  // Keeps what the player wins of a collectible that the configuration lacks, until the configuration has it again.
  void KeepUnknownItem(const std::string& id, int count);
  int GetUserCollectionKeyItemsCount(const CollectionItemData& key) const;
  std::shared_ptr<SkinnedCollectionItemData> GetEquippedSkinCollectionItemDataInType(CollectionItemType type) const;

 private:
  CollectionList* ListOf(CollectionItemType type);
  void InitDataOffline();
  void InitUlockedRooms(const UserDataModel& model);
  void InitFinishedGameModes(const UserAnalyticsDataModel& model);
  void KeepUnknownItems(const UserDataModel& model);
  void InitUserCollectionDataByType(CollectionItemType type, CollectionFeatureData* feature);
  void InitEquippedSkin(CollectionItemType type);
};

}  // namespace ludo
