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

  int GoldAccumulated = 0, GemsAccumulated = 0;  // ever won
  int unclaimedLevel = 0;                        // the first level reached whose chests are still due; 0 when there is none
  bool hasTutorialPrize = false;                 // the player has had the prize of the tutorial's match, which is given only once
  bool hasFirstCityGift = false;                 // the same for the gift of the first city
  int64_t saveNumber = 0;                        // of the last save that was sent; each save has a higher number than the one before
  Journal journal;                               // the latest rewards from outside, and costs of matches

  // Won in the last match, for the lobby to show.
  int lastExp = 0, lastCoins = 0, lastGems = 0, lastEventCurrency = 0;
  OrderedMap<std::string, int> lastCollectionKeyItems;  // by key id

  // Parts of the player's record that this version or its configuration doesn't know. They go back with every save.
  std::shared_ptr<UserDataModel> unknown;

  // The four lists hold the entries from the player's model. `userCollectionItems` has an entry for every collectible: the same ones, and
  // new ones for those that the player's model lacks.
  CollectionList userDiceDatas, userTokenDatas, userKeyDatas, userEmojiDatas;
  OrderedMap<CollectionItemType, std::shared_ptr<CollectionList>> userCollectionItems;
  OrderedMap<CollectionItemType, std::shared_ptr<SkinData>> EquippedSkins;  // of dice and tokens; their id is the item's

  // The last play setup, which the set-up screens preselect. What is being played stands in GameData::Match().
  int multiplayerMatchPlayersCount = 0;
  EGameType gameType{};
  bool multiplayerMatchIsJoining = false;
  std::string multiplayerMatchRoomName, gameModeId, feeMultiplierId;
  PlayerModeType playerMode{};
  int staticBotsCount = 0;

  OrderedMap<GameModeType, int> FinishedGameModes;  // how many were finished in each

  float botDiceWeightModifier = 0;  // how lucky bots are against this player
  int64_t forcedAdBreak = 0;        // no ads before this time
  int64_t forcedAdBreakSince = 0;   // when that break began
  int64_t lastRaceEnd = 0;          // of the last race that the player has run to its end
  std::shared_ptr<FriendGiftData> friendGiftData;
  double nextDailyGift = 0;  // the server's time at which the next daily gift is ready
  double InGameTime = 0;     // seconds ever played
  bool userDataInited = false;

  DataList<LeaderBoardData> leaderBoardDatas;
  int oldUserIndexLeaderBoard = 0, currentUserIndexLeaderBoard = 0;
  bool playRankUpInLeaderBoard = false;
  bool LeaderboardFirstObjectiveClaimed = false;  // in the current match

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
  // The referral code and today's gifts, which the device doesn't keep.
  void InitWhatTheBackendKnows(const UserDataModel& model);
  // Call these when the server's time is known and the A/B switches are set, but before the new start time is stored.
  void InitLeaderBoardData(const RecordList<LeaderBoardDataModel>& models);
  void InitBotDiceWeightModifier();
  void InitUserAvatar();

  // Notes in the journal what the caller gives or takes, so that the player's other devices hear of it.
  void List(const std::string& name, Amounts what) { journal.Add(name, std::move(what), saveNumber); }
  void UpdateInfo(const std::string& newName, const std::string& imageUrl);
  // Store on the device and at the backend which match waits for the player, with its description. The first function takes the current
  // match.
  void SetLastUncompletRoomId(const std::string& roomId);
  void SetUnfinishedMatch(const std::string& roomId, const std::string& match);
  void SetGameMode(const std::string& modeId);
  void SetPlayerMode(PlayerModeType type);
  void SetStaticBotsCount(int count);
  void SetForcedAdBreakTime(int64_t time, int64_t now);
  // Corrects a break without ads that has begun while the phone's date was in the future. Call it once a server has told the time.
  void CorrectForcedAdBreak();
  // The name of today's gift, by the server's date, and whether the player has had it on any device.
  static std::string TodaysGift();
  bool HasTodaysGift() const { return journal.Has(TodaysGift()); }
  // Seconds until there is a daily gift; 0 when there is one.
  double DailyGiftRemainingTime() const;
  // The device never offers a second one on the same day, also if the backend would.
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
  // Works out the states anew, as after a city was unlocked.
  void UpdateCollectionItemsUnlockState();
  // The player's entry of a collectible, among those of its type or among all; none when there is none.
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
