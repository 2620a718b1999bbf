#pragma once

#include "data/models/data_model.h"
#include "data/models/journal.h"
#include "data/models/leaderboard_models.h"
#include "data/models/service_models.h"

namespace ludo {

struct UserCollectionItemModel;
struct UserAnalyticsDataModel;
struct FriendGiftDataModel;
struct UserReferralDataModel;

// The player's record. The backend answers with it, the game saves it, and a new player starts from a template of it. Its Id is the
// backend's user id.
struct UserDataModel : DataModel {
  LUDO_RECORD(UserDataModel)
  MaybeText PlayerName;
  int Exp = 0, Coins = 0, Gems = 0;
  MaybeText LastUnlockedRoom;
  int Level = 0;
  int64_t ForcedAdBreak = 0;
  RecordList<UserCollectionItemModel> UserKeyDataModels, UserDiceDataModels, UserTokenDataModels, UserEmojiDataModels;
  static constexpr RecordList<UserCollectionItemModel> UserDataModel::*ItemLists[] = {
      &UserDataModel::UserKeyDataModels, &UserDataModel::UserDiceDataModels, &UserDataModel::UserTokenDataModels,
      &UserDataModel::UserEmojiDataModels};
  int DailyGiftRemainingTime = 0;
  int64_t NextDailyGift = 0;  // the server's time at which the next daily gift is ready; only stored on the device
  MaybeText UserAvatarUrl;
  bool IsAvatarEmbedded = false;
  MaybeText LastUncompleteRoomId;
  MaybeText UnfinishedMatch;  // a MatchStartModel as JSON: the match in the room LastUncompleteRoomId
  MaybeText WaitingMatch;     // an online match that waits until a local one is over: its room, a line break, and its description
  MaybeList<std::string> UnlockedRooms;
  std::shared_ptr<ludo::UserAnalyticsDataModel> UserAnalyticsDataModel;
  bool IsStartingData = false;  // marks the template of a new player in the cache
  MaybeText UserPublicId;
  bool IsUserDataSynced = false;  // compared with the backend after the player's first matches; a start without a network resets this
  RecordList<LeaderBoardDataModel> QuickLeaderBoardDataModels;
  std::shared_ptr<UserReferralDataModel> UserReferralCode;
  std::shared_ptr<FriendGiftDataModel> FriendGift;
  int MatchMakingVersion = 0;
  OrderedMap<std::string, JsonValue> Others;  // members that only a newer version knows
  MaybeText OthersJson;
  int64_t SaveNumber = 0;  // each save that is sent has a higher number than the one before
  int UnclaimedLevel = 0;  // the first level that the player has reached without getting its chests yet; 0: none
  bool HasTutorialPrize = false, HasFirstCityGift = false;
  int64_t ForcedAdBreakSince = 0;
  int64_t LastRaceEnd = 0;  // the end of the last race that the player has finished
  // The two parts of the player's journal.
  Gains Unheard;
  MaybeList<std::string> Heard;
  MaybeText UnheardJson, HeardJson;
  // Only the backend fills these two. `Late` has the rewards that the last save lacks, because they come from other devices or from claims.
  // `Logins` has the providers whose log-in leads to this player.
  Gains Late;
  MaybeList<std::string> Logins;

  const MaybeText& UserId() const { return Id; }
  Journal GetJournal() const { return {Unheard, Heard}; }
  bool HasBackendId() const override { return true; }
};

// What another device, or the next start of the game, needs to go on with a match. The game mode is empty when the player has set the
// rules.
struct MatchStartModel : Record {
  LUDO_RECORD(MatchStartModel)
  int GameType = 0, PlayersCount = 0, PlayerMode = 0;
  int RerollPrice = 0;              // the price of a reroll that the player has tapped and not paid yet
  int PaidCoins = 0, PaidGems = 0;  // what this player has paid for this match
  int MostCoinsOnBoard = 0, MostExpOnBoard = 0, MostGemsOnBoard = 0;
  std::string GameModeId, Rules, FeeMultiplierId, CityId, Region, ServiceMemory;
  int FeeCoefficient = 0;
  Gains Prizes;         // by finishing place; the name of each prize is the id of its chest
  std::string TableId;  // begins with the id of the device on which the match began; a local match stores its table under this id
  std::vector<std::string> MutedPlayers;  // those whom this player has muted for this match, by their ids in its room
};

// What the player has of one collectible.
struct UserCollectionItemModel : DataModel {
  LUDO_RECORD(UserCollectionItemModel)
  MaybeText CollectionItemDataId;
  int State = 0;  // CollectionItemState number
  bool Equipped = false;
  int Count = 0;
  bool IsSeen = false, IsStartingData = false;
  int CollectionItemType = 0;
};

// Counters of the player: matches played, and all coins and gems ever won.
struct UserAnalyticsDataModel : DataModel {
  LUDO_RECORD(UserAnalyticsDataModel)
  int TotalMatches = 0, TotalMatchesWithFriends = 0, TotalMatchesWithBots = 0, GoldAccumulated = 0, GemsAccumulated = 0;
  MaybeMap<std::string, int> FinishedGameModes;  // by the name of a GameModeType, which a newer version may have added
  MaybeText FinishedGameModesJson;
};

// How many friend gifts the player may still send and collect in the current period.
struct FriendGiftDataModel : DataModel {
  LUDO_RECORD(FriendGiftDataModel)
  int RemainSendGifts = 0, RemainCollectGifts = 0;
  int64_t EndTime = 0;
};

// The code with which the player invites others.
struct UserReferralDataModel : DataModel {
  LUDO_RECORD(UserReferralDataModel)
  MaybeText ReferralCode;
};

// A city that the player has unlocked, as the cache stores it. Its Id is the id of the city.
struct UnlockedRoomDataModel : DataModel {
  LUDO_RECORD(UnlockedRoomDataModel)
};

// What the player gained and spent while offline. Only the cache stores this.
struct UserResourcesDataModel : DataModel {
  LUDO_RECORD(UserResourcesDataModel)
  int Coins = 0, Gems = 0, Exp = 0;
};

// An A/B test in which the player takes part. Only the cache stores this.
struct UserABTestConfigDataModel : ABTestConfigDataModel {
  LUDO_RECORD(UserABTestConfigDataModel)
};

}  // namespace ludo
