#pragma once

#include "data/models/data_model.h"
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
  int64_t NextDailyGift = 0;  // the server's time at which that ends, in the cache only
  MaybeText UserAvatarUrl;
  bool IsAvatarEmbedded = false;
  MaybeText LastUncompleteRoomId;
  MaybeText UnfinishedMatch;  // a MatchStartModel as JSON: what is played in that room
  MaybeText WaitingMatch;     // both of a match against people, in a line each, while one on a device alone has their place
  MaybeList<std::string> UnlockedRooms;
  std::shared_ptr<ludo::UserAnalyticsDataModel> UserAnalyticsDataModel;
  bool IsStartingData = false;  // marks the template of a new player in the cache
  MaybeText UserPublicId;
  bool IsUserDataSynced = false;  // the cached player has once been matched with the backend
  RecordList<LeaderBoardDataModel> QuickLeaderBoardDataModels;
  std::shared_ptr<UserReferralDataModel> UserReferralCode;
  std::shared_ptr<FriendGiftDataModel> FriendGift;
  int MatchMakingVersion = 0;
  OrderedMap<std::string, JsonValue> Others;  // what a newer version has saved
  MaybeText OthersJson;
  int64_t SaveNumber = 0;   // each save of the player has a higher one than those before; 0 for saves of earlier versions
  int64_t StartedFrom = 0;  // that of the last start with a network; an older copy of the player has a lower one
  int UnclaimedLevel = 0;   // the first level reached whose chests the player has not had
  bool HasTutorialPrize = false, HasFirstCityGift = false;
  int64_t ForcedAdBreakSince = 0;
  // What comes only once, by the names of RewardType and the ids of collectibles: all that has come while the player was open on the
  // devices of this record; what other devices have brought after they had lost the player, as far as it is in this record; and all of
  // that, as the backend tells it. What belongs to one match, race or claim stands under an IncomeKey, and the backend tells that apart.
  MaybeMap<std::string, int> Income, ReceivedIncome, LateIncome, LateResults;
  MaybeText IncomeJson, ReceivedIncomeJson;
  MaybeList<std::string> Logins;  // from the backend: the providers whose log-in leads to this player. Early ones don't tell.

  const MaybeText& UserId() const { return Id; }
  bool HasBackendId() const override { return true; }
};

// "Coin@ROOM" is what the latest match against people has paid, and stands in "Coin" too: another device can come to the same result.
// "EventCurrency@RACE" are the player's points in a race. "@ROOM" marks a match that may be paid for on several devices.
// "@claim/REQUEST" marks what the backend has granted to that request and the player has received, so that it gives this to no other
// device. "Coin@claim/REQUEST" in the income is a daily gift of a run without a network, of which the backend may never hear.
// "Coin@run 12" is what matches have paid, less their costs, that began without a network after a start from save 12. Only the latest of
// these runs is counted.
struct IncomeKey {
  static constexpr const char *RacePoints = "EventCurrency", *Claim = "claim/";
  // Of so many matches, and so many claims, a record remembers that they were paid. So the backend must not tell of more.
  static constexpr size_t MostRemembered = 32;

  std::string what, source;  // the latter is empty for all that simply adds up

  static IncomeKey Read(const std::string& text);
  static IncomeKey OfClaim(const std::string& request, const std::string& what = "") { return {what, Claim + request}; }
  // The request that claims the daily gift of this day since 1970.
  static std::string ClaimOfGift(int64_t day) { return "gift-" + std::to_string(day); }
  std::string Text() const { return source.empty() ? what : what + "@" + source; }
  bool IsOfRace() const { return what == RacePoints && !source.empty(); }
  bool IsOfClaim() const { return source.starts_with(Claim); }
  bool IsOfMatch() const { return !source.empty() && !IsOfRace() && !IsOfClaim() && !Run(); }
  // Whether some of it stands in the income, or its mark.
  bool HasSourceIn(const MaybeMap<std::string, int>& income) const;
  static std::string SourceOfRun(int64_t startedFrom);
  std::optional<int64_t> Run() const;  // the save from which it started, if this belongs to one
};

// What a match is started from, as far as another device or the next start of the game must know it to go on. The game mode is empty for
// rules of the player's own.
struct MatchStartModel : Record {
  LUDO_RECORD(MatchStartModel)
  int GameType = 0, PlayersCount = 0, PlayerMode = 0;
  int RerollPrice = 0;              // of one that was tapped and is not paid yet
  int PaidCoins = 0, PaidGems = 0;  // by this player, for this match
  int MostCoinsOnBoard = 0, MostExpOnBoard = 0, MostGemsOnBoard = 0;
  std::string GameModeId, Rules, FeeMultiplierId, CityId, Region;
  std::string Run;      // the source of an IncomeKey, for a match that began without a network
  std::string TableId;  // begins with the device on which the match began; one on that alone has its table under this name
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
