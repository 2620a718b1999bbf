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

// The player: the answer of the player request, the body of the player save, and the template of a new player.
// Its Id is the backend's user id.
struct UserDataModel : DataModel {
  LUDO_RECORD(UserDataModel)
  MaybeText PlayerName;
  int Exp = 0, Coins = 0, Gems = 0;
  MaybeText LastUnlockedRoom;
  int Level = 0;
  int64_t ForcedAdBreak = 0;
  RecordList<UserCollectionItemModel> UserKeyDataModels, UserDiceDataModels, UserTokenDataModels, UserEmojiDataModels;
  int DailyGiftRemainingTime = 0;
  int64_t NextDailyGift = 0;  // the server's time at which the wait for the daily gift ends; in the cache only
  MaybeText UserAvatarUrl;
  bool IsAvatarEmbedded = false;
  MaybeText LastUncompleteRoomId;
  MaybeText UnfinishedMatch;  // a MatchStartModel as JSON: what is played in that room
  MaybeText WaitingMatch;     // an online match that waits until a local one is over: its room and its description, a line each
  MaybeList<std::string> UnlockedRooms;
  std::shared_ptr<ludo::UserAnalyticsDataModel> UserAnalyticsDataModel;
  bool IsStartingData = false;  // marks the template of a new player in the cache
  MaybeText UserPublicId;
  bool IsUserDataSynced = false;  // the player was matched with the backend after their first matches; an offline start resets it
  RecordList<LeaderBoardDataModel> QuickLeaderBoardDataModels;
  std::shared_ptr<UserReferralDataModel> UserReferralCode;
  std::shared_ptr<FriendGiftDataModel> FriendGift;
  int MatchMakingVersion = 0;
  OrderedMap<std::string, JsonValue> Others;  // members that only a newer version knows
  MaybeText OthersJson;
  int64_t SaveNumber = 0;  // each save that is sent has a higher number than the one before
  int UnclaimedLevel = 0;  // the first level reached whose chests the player has not had
  bool HasTutorialPrize = false, HasFirstCityGift = false;
  int64_t ForcedAdBreakSince = 0;
  int64_t LastRaceEnd = 0;  // the end of the last race that the player has finished
  // The two parts of the player's journal.
  Gains Unheard;
  MaybeList<std::string> Heard;
  MaybeText UnheardJson, HeardJson;
  // From the backend: rewards that the last save lacks, because they come from other devices or from claims; and the providers whose log-in
  // leads to this player.
  Gains Late;
  MaybeList<std::string> Logins;

  const MaybeText& UserId() const { return Id; }
  Journal GetJournal() const { return {Unheard, Heard}; }
  bool HasBackendId() const override { return true; }
};

// The part of a match's start data that another device, or the next start of the game, needs to go on with it. The game mode is empty when
// the player has set the rules.
struct MatchStartModel : Record {
  LUDO_RECORD(MatchStartModel)
  int GameType = 0, PlayersCount = 0, PlayerMode = 0;
  int RerollPrice = 0;              // of a reroll that was tapped and is not paid yet
  int PaidCoins = 0, PaidGems = 0;  // by this player, for this match
  int MostCoinsOnBoard = 0, MostExpOnBoard = 0, MostGemsOnBoard = 0;
  std::string GameModeId, Rules, FeeMultiplierId, CityId, Region, ServiceMemory;
  int FeeCoefficient = 0;
  Gains Prizes;         // by place, each named like its chest
  std::string TableId;  // begins with the id of the device on which the match began; a local match stores its table under it
  std::vector<std::string> MutedPlayers;  // by this player, as long as the match lasts: their ids in its room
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

// Match and accumulation counters of the player.
struct UserAnalyticsDataModel : DataModel {
  LUDO_RECORD(UserAnalyticsDataModel)
  int TotalMatches = 0, TotalMatchesWithFriends = 0, TotalMatchesWithBots = 0, GoldAccumulated = 0, GemsAccumulated = 0;
  MaybeMap<std::string, int> FinishedGameModes;  // by the names of GameModeType and those of newer versions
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

// A city that the player has unlocked, as the cache keeps it: its Id is the city's.
struct UnlockedRoomDataModel : DataModel {
  LUDO_RECORD(UnlockedRoomDataModel)
};

// What the player gained and spent while offline, in the cache only.
struct UserResourcesDataModel : DataModel {
  LUDO_RECORD(UserResourcesDataModel)
  int Coins = 0, Gems = 0, Exp = 0;
};

// An A/B test in which the player takes part, in the cache only.
struct UserABTestConfigDataModel : ABTestConfigDataModel {
  LUDO_RECORD(UserABTestConfigDataModel)
};

}  // namespace ludo
