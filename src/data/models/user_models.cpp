/*
 * Describes the members of the player's records, so that the shared record code can read, write
 * and store them without code for each type. The tables pair members with their names in JSON, and
 * marks such as NotStored, NotInJson and AtMost set where a member goes and how long it may get.
 * UserDataModel is the root: it holds the lists of items and races and the smaller records for
 * analytics, gifts and referral. A match is kept in it as text, in UnfinishedMatch, and
 * MatchStartModel describes that text.
 */
#include "data/models/user_models.h"

#include <algorithm>

#include "platform/record/describe.h"

namespace ludo {

// The longest lists of a player, far beyond what the configuration will ever offer. The backend refuses longer ones, because reading them
// would delay all players.
static constexpr size_t MostItems = 1000, MostRaces = 500;

// The journal's Unheard part has two forms: the list is NotStored and goes into JSON as "journal",
// while UnheardJson is a text that is NotInJson. Whoever changes a mark on one of them must look
// at the other too, or the entries may be missing in one of the two places.
LUDO_FIELDS(UserDataModel, DataModel) {
  // A member can be renamed freely, but its quoted name can't, because saved and sent records use
  // it: Heard is found under "had". UserId is computed from Id, so the two can't differ. Others
  // takes the members that this table doesn't name, up to 100 of them.
  return {
      FIELD(PlayerName, "name"),
      FIELD(Exp, "exp"),
      FIELD(Coins, "coins"),
      FIELD(Gems, "gems"),
      FIELD(LastUnlockedRoom, "lastUnlockedRoom"),
      FIELD(Level, "level"),
      FIELD(ForcedAdBreak, "forcedAdBreak"),
      FIELD(UserKeyDataModels, "keyDatas").AtMost(MostItems).NotStored(),
      FIELD(UserDiceDataModels, "diceDatas").AtMost(MostItems).NotStored(),
      FIELD(UserTokenDataModels, "tokenDatas").AtMost(MostItems).NotStored(),
      FIELD(UserEmojiDataModels, "emojiDatas").AtMost(MostItems).NotStored(),
      FIELD(DailyGiftRemainingTime, "dailyGiftRemainingTime"),
      FIELD(NextDailyGift).NotInJson(),
      FIELD(UserAvatarUrl, "userAvatarUrl").Picture(),
      FIELD(IsAvatarEmbedded, "isAvatarEmbedded"),
      FIELD(LastUncompleteRoomId, "lastUncompleteRoomId"),
      FIELD(UnfinishedMatch, "unfinishedMatch"),
      FIELD(WaitingMatch, "waitingMatch"),
      FIELD(UnlockedRooms, "unlockedRooms").AtMost(MostItems),
      FIELD(UserAnalyticsDataModel, "userAnalyticsData").NotStored(),
      FIELD(IsStartingData),
      FIELD(UserPublicId, "userPublicId"),
      FIELD(IsUserDataSynced),
      FIELD(QuickLeaderBoardDataModels, "quickLeaderboards").AtMost(MostRaces).NotStored(),
      FIELD(UserReferralCode, "referral").NotStored(),
      FIELD(FriendGift, "friendGift").NotStored(),
      COMPUTED(UserId, "userId"),
      FIELD(MatchMakingVersion, "matchMakingVersion"),
      FIELD(Others).TakesUnknown().AtMost(100),
      FIELD(OthersJson).NotInJson(),
      FIELD(SaveNumber, "saveNumber"),
      FIELD(UnclaimedLevel, "unclaimedLevel"),
      FIELD(HasTutorialPrize, "hasTutorialPrize"),
      FIELD(HasFirstCityGift, "hasFirstCityGift"),
      FIELD(ForcedAdBreakSince, "forcedAdBreakSince"),
      FIELD(LastRaceEnd, "lastRaceEnd"),
      FIELD(Unheard, "journal").AtMost(MostItems).NotStored(),
      FIELD(UnheardJson).NotInJson(),
      FIELD(Heard, "had").AtMost(MostItems),
      FIELD(HeardJson).NotInJson(),
      FIELD(Logins, "logins").AtMost(MostItems).NotStored(),
      FIELD(Late, "late").AtMost(MostItems).NotStored(),
  };
}

// This record lies as JSON in the player's record and may be read by another device, so its quoted
// names must stay the same between versions. Prizes has one entry for each finishing place, hence
// its limit of 4.
LUDO_FIELDS(MatchStartModel, Record) {
  return {FIELD(GameType, "gameType"),
          FIELD(PlayersCount, "playersCount"),
          FIELD(PlayerMode, "playerMode"),
          FIELD(GameModeId, "gameModeId"),
          FIELD(Rules, "rules"),
          FIELD(FeeMultiplierId, "feeMultiplierId"),
          FIELD(FeeCoefficient, "feeCoefficient"),
          FIELD(Prizes, "prizes").AtMost(4),
          FIELD(CityId, "cityId"),
          FIELD(Region, "region"),
          FIELD(ServiceMemory, "serviceMemory"),
          FIELD(RerollPrice, "rerollPrice"),
          FIELD(PaidCoins, "paidCoins"),
          FIELD(PaidGems, "paidGems"),
          FIELD(TableId, "tableId"),
          FIELD(MutedPlayers, "mutedPlayers").AtMost(MostItems),
          FIELD(MostCoinsOnBoard, "mostCoinsOnBoard"),
          FIELD(MostExpOnBoard, "mostExpOnBoard"),
          FIELD(MostGemsOnBoard, "mostGemsOnBoard")};
}

// Keys, dice, tokens and emojis share this table. The "id" is CollectionItemDataId, the id of the
// collectible, and not the Id from the base.
LUDO_FIELDS(UserCollectionItemModel, DataModel) {
  return {
      FIELD(CollectionItemDataId, "id"), FIELD(State, "state"), FIELD(Equipped, "equipped"), FIELD(Count, "count"),
      FIELD(IsSeen, "isSeen"),           FIELD(IsStartingData), FIELD(CollectionItemType),
  };
}

LUDO_FIELDS(UserAnalyticsDataModel, DataModel) {
  return {
      FIELD(TotalMatches, "totalMatches"),
      FIELD(TotalMatchesWithFriends, "totalMatchesWithFriend"),
      FIELD(TotalMatchesWithBots, "totalMatchesWithBot"),
      FIELD(GoldAccumulated, "goldAccumulated"),
      FIELD(GemsAccumulated, "gemsAccumulated"),
      FIELD(FinishedGameModes, "finishedGameModes").AtMost(MostItems),
      FIELD(FinishedGameModesJson),
  };
}

LUDO_FIELDS(FriendGiftDataModel, DataModel) {
  return {
      FIELD(RemainSendGifts, "remainGifts"),
      FIELD(RemainCollectGifts, "remainCollectGifts"),
      FIELD(EndTime, "endTime"),
  };
}

LUDO_FIELDS(UserReferralDataModel, DataModel) {
  return {
      FIELD(ReferralCode, "referralCode"),
  };
}

// The city's id is the Id that DataModel already has, so there is nothing to add.
LUDO_FIELDS(UnlockedRoomDataModel, DataModel) { return {}; }

LUDO_FIELDS(UserResourcesDataModel, DataModel) {
  return {
      FIELD(Coins),
      FIELD(Gems),
      FIELD(Exp),
  };
}

LUDO_FIELDS(UserABTestConfigDataModel, ABTestConfigDataModel) { return {}; }

}  // namespace ludo
