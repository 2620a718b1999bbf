#pragma once

#include "data/models/data_model.h"
#include "platform/base/math.h"

namespace ludo {

struct FeatureDataModel;
struct GameModeGoalDataModel;
struct GameLogicSetupDataModel;
struct FeeMultiplierChestDataModel;
struct PrizedPlaceRewardDataModel;
struct GameBoardRewardDataModel;
enum class DicePlayType;
enum class FirstPlayerDetectionType;
enum class GameModeType : uint8_t;
enum class PlayerModeGroup;
enum class PlayerModeType;
enum class RewardType;

// Something that opens at a player level; the base of game modes, player modes and fee multipliers.
struct FeatureDataModel : DataModel {
  LUDO_RECORD(FeatureDataModel)
  MaybeText FeatureName, DisplayName, FeatureImageUrl;
  MaybeText FeatureColorHex;  // hex digits without the "#"
  bool VisibleUnlock = false;
  int PreviewLevel = 0, UnlockLevel = 0;
  RecordList<FeatureDataModel> SubFeatures;
  int NewFeaturesCount = 0;
  bool IsIconEmbedded = false;
};

// The leaderboard race as a feature that opens at a player level.
struct LeaderBoardUnlockDataModel : FeatureDataModel {
  LUDO_RECORD(LeaderBoardUnlockDataModel)
};

// A game mode with its rules and hints.
struct GameModeDataModel : FeatureDataModel {
  LUDO_RECORD(GameModeDataModel)
  MaybeText Description;
  std::shared_ptr<GameLogicSetupDataModel> GameLogicSetup;
  bool IsDefault = false;
  int GameModeType = 0, Order = 0;
  MaybeMap<std::string, std::string> ModeHints;  // from a hint's text to the address of its icon
  MaybeText ModeHintsJson;
  MaybeMap<int, std::string> ModeMatchMakingHints;
  MaybeText ModeMatchMakingHintsJson;
  RecordList<GameModeGoalDataModel> Goals;
  int MatchesWithGolasCount = 0;
};

// One goal shown to beginners of a game mode.
struct GameModeGoalDataModel : DataModel {
  LUDO_RECORD(GameModeGoalDataModel)
  MaybeText Text, GoalImageUrl;
  int GoalType = 0;  // EGamePlayGoalsType number
  bool IsEmbedded = false;
};

// The rules of a game mode.
struct GameLogicSetupDataModel : DataModel {
  LUDO_RECORD(GameLogicSetupDataModel)
  int LegTilesCount = 0, PredeployedTokensCount = 0;
  bool NoSafeSpots = false;
  int RocketSpotsCount = 0;
  bool TwoDice = false;
  int GoldenDiceCount = 0, SilverDiceCount = 0, RainbowDiceCount = 0;
  bool WithArrows = false, CaptureToHome = false, AutoRolls = false, TwoTokenVictory = false;
  int FirstPlayerDetectionType = 0, DicePlayType = 0;
  int TileRespawnType = 0;   // DynamicTileRespawnType number
  int EarlyVictoryType = 0;  // EarlyVictoryRuleType number
  bool HasBlockers = false;
};

// A player mode: how many play, and with whom.
struct PlayerModeDataModel : FeatureDataModel {
  LUDO_RECORD(PlayerModeDataModel)
  int PlayerModeType = 0, PlayerModeGroup = 0;
  bool IsDefault = false;
  int Order = 0;
};

// A multiplier of the entry fee.
struct FeeMultiplierDataModel : FeatureDataModel {
  LUDO_RECORD(FeeMultiplierDataModel)
  MaybeText ChestId;
  int MultiplierCoef = 0;
  MaybeList<std::string> Colors;  // with their "#", one for each layer of the icon
  MaybeText ColorsJson;
};

// The chests that one fee multiplier gives within a set of board rewards.
struct FeeMultiplierChestDataModel : DataModel {
  LUDO_RECORD(FeeMultiplierChestDataModel)
  MaybeText FeeMultiplierId, ChestId;
  RecordList<PrizedPlaceRewardDataModel> PrizedPlaceRewards;
};

// The chest of one finishing place.
struct PrizedPlaceRewardDataModel : DataModel {
  LUDO_RECORD(PrizedPlaceRewardDataModel)
  MaybeText ColorHex;  // hex digits without the "#"
  MaybeText ChestId;

  std::optional<ludo::Color> Color() const { return ludo::Color::Parse("#" + ColorHex.value_or("")); }
};

// The sets of board rewards of one player mode.
struct PlayerModeGameModeRewardsDataModel : DataModel {
  LUDO_RECORD(PlayerModeGameModeRewardsDataModel)
  MaybeText PlayerModeDataId;
  MaybeList<std::string> GameBoardRewardIds;
  MaybeText GameBoardRewardIdsJson;
};

// The set of rewards of a game mode: items on the board, experience, chests.
struct GameboardRewardsDataModel : DataModel {
  LUDO_RECORD(GameboardRewardsDataModel)
  MaybeText GameModeId;
  int InitialSpawnCount = 0, AdditionalSpawnCount = 0, CaptureExpReward = 0, HomeEntryExpReward = 0;
  MaybeList<int> WinnerExpReward;
  MaybeText WinnerExpRewardJson;
  RecordList<GameBoardRewardDataModel> GameBoardRewards;
  RecordList<FeeMultiplierChestDataModel> FeeMultiplierChestDataModels;
};

// One kind of reward item on the board.
struct GameBoardRewardDataModel : DataModel {
  LUDO_RECORD(GameBoardRewardDataModel)
  int RewardType = 0, MinValue = 0, MaxValue = 0, Weight = 0;
};

}  // namespace ludo
