/*
 * Lists the fields of game modes, player modes, fee multipliers and their rewards. The first three
 * build on FeatureDataModel and list just what they add to it. Rewards are reached partly by id: a
 * player mode's record names sets of board rewards, and each set names its game mode and holds the
 * chests by fee multiplier and finishing place. Each map or list of plain values has a text member
 * beside it whose name ends in "Json"; lists of records have none.
 */
#include "data/models/mode_models.h"

#include "platform/record/describe.h"

namespace ludo {

// SubFeatures holds records of this same type, so features can nest. The image and the colour drop
// the word "Feature" in JSON.
LUDO_FIELDS(FeatureDataModel, DataModel) {
  return {
      FIELD(FeatureName, "featureName"),       FIELD(DisplayName, "displayName"),     FIELD(FeatureImageUrl, "imageUrl").Picture(),
      FIELD(FeatureColorHex, "colorHex"),      FIELD(VisibleUnlock, "visibleUnlock"), FIELD(PreviewLevel, "previewLevel"),
      FIELD(UnlockLevel, "unlockLevel"),       FIELD(SubFeatures, "subFeatures"),     FIELD(NewFeaturesCount, "newFeaturesCount"),
      FIELD(IsIconEmbedded, "isIconEmbedded"),
  };
}

LUDO_FIELDS(LeaderBoardUnlockDataModel, FeatureDataModel) { return {}; }

// MatchesWithGolasCount is spelled differently from its JSON name, so the member can be renamed
// without touching the data, but the string can't. The values of ModeHints are icon addresses,
// hence the picture mark on a map.
LUDO_FIELDS(GameModeDataModel, FeatureDataModel) {
  return {
      FIELD(Description, "description"),
      FIELD(GameLogicSetup, "gameLogicSetup"),
      FIELD(IsDefault, "isDefault"),
      FIELD(GameModeType, "gameModeType"),
      FIELD(Order, "order"),
      FIELD(ModeHints, "hints").Picture(),
      FIELD(ModeHintsJson),
      FIELD(ModeMatchMakingHints, "matchMakingHints"),
      FIELD(ModeMatchMakingHintsJson),
      FIELD(Goals, "goals"),
      FIELD(MatchesWithGolasCount, "matchesWithGoalsCount"),
  };
}

LUDO_FIELDS(GameModeGoalDataModel, DataModel) {
  return {
      FIELD(Text, "goalText"),
      FIELD(GoalImageUrl, "imageUrl").Picture(),
      FIELD(GoalType, "goalType"),
      FIELD(IsEmbedded, "isEmbedded"),
  };
}

// The four fields that end in "Type" are plain numbers of enum values, so renumbering such an enum
// changes the rules that existing data describes.
LUDO_FIELDS(GameLogicSetupDataModel, DataModel) {
  return {
      FIELD(LegTilesCount, "legTilesCount"),
      FIELD(PredeployedTokensCount, "predeployedTokensCount"),
      FIELD(NoSafeSpots, "noSafeSpots"),
      FIELD(RocketSpotsCount, "rocketSpotsCount"),
      FIELD(TwoDice, "twoDice"),
      FIELD(GoldenDiceCount, "goldenDiceCount"),
      FIELD(SilverDiceCount, "silverDiceCount"),
      FIELD(RainbowDiceCount, "rainbowDiceCount"),
      FIELD(WithArrows, "withArrows"),
      FIELD(CaptureToHome, "captureToHome"),
      FIELD(AutoRolls, "autoRolls"),
      FIELD(TwoTokenVictory, "twoTokenVictory"),
      FIELD(FirstPlayerDetectionType, "firstPlayerDetectionType"),
      FIELD(DicePlayType, "dicePlayType"),
      FIELD(TileRespawnType, "tileRespawnType"),
      FIELD(EarlyVictoryType, "earlyVictoryType"),
      FIELD(HasBlockers, "hasBlockers"),
  };
}

LUDO_FIELDS(PlayerModeDataModel, FeatureDataModel) {
  return {
      FIELD(PlayerModeType, "playerModeType"),
      FIELD(PlayerModeGroup, "playerModeGroup"),
      FIELD(IsDefault, "isDefault"),
      FIELD(Order, "order"),
  };
}

LUDO_FIELDS(FeeMultiplierDataModel, FeatureDataModel) {
  return {
      FIELD(ChestId, "chestId"),
      FIELD(MultiplierCoef, "multiplierCoef"),
      FIELD(Colors, "colors"),
      FIELD(ColorsJson),
  };
}

// The multiplier is referred to by id, as "multiplierId" in JSON.
LUDO_FIELDS(FeeMultiplierChestDataModel, DataModel) {
  return {
      FIELD(FeeMultiplierId, "multiplierId"),
      FIELD(ChestId, "chestId"),
      FIELD(PrizedPlaceRewards, "prizedPlaceRewards"),
  };
}

// Color() isn't listed, as it is derived from ColorHex by putting "#" in front: "FF0000" is parsed
// as "#FF0000", and a missing text as "#" alone.
LUDO_FIELDS(PrizedPlaceRewardDataModel, DataModel) {
  return {
      FIELD(ColorHex, "colorHex"),
      FIELD(ChestId, "chestId"),
  };
}

// "gameBoardRewards" holds ids here, but in GameboardRewardsDataModel the same JSON name holds the
// reward records themselves.
LUDO_FIELDS(PlayerModeGameModeRewardsDataModel, DataModel) {
  return {
      FIELD(PlayerModeDataId, "playerModeDataId"),
      FIELD(GameBoardRewardIds, "gameBoardRewards"),
      FIELD(GameBoardRewardIdsJson),
  };
}

LUDO_FIELDS(GameboardRewardsDataModel, DataModel) {
  return {
      FIELD(GameModeId, "gameModeId"),
      FIELD(InitialSpawnCount, "initialSpawnCount"),
      FIELD(AdditionalSpawnCount, "additionalSpawnCount"),
      FIELD(CaptureExpReward, "captureExpReward"),
      FIELD(HomeEntryExpReward, "homeEntryExpReward"),
      FIELD(WinnerExpReward, "winnerExpReward"),
      FIELD(WinnerExpRewardJson),
      FIELD(GameBoardRewards, "gameBoardRewards"),
      FIELD(FeeMultiplierChestDataModels, "feeMultipliers"),
  };
}

LUDO_FIELDS(GameBoardRewardDataModel, DataModel) {
  return {
      FIELD(RewardType, "rewardType"),
      FIELD(MinValue, "minValue"),
      FIELD(MaxValue, "maxValue"),
      FIELD(Weight, "weight"),
  };
}

}  // namespace ludo
