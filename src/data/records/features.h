#pragma once

#include "data/records/a_data.h"
#include "data/records/rewards.h"

namespace ludo {

struct FeatureDataModel;
struct FeeMultiplierDataModel;
struct GameModeDataModel;
struct GameModeGoalDataModel;
struct LudoGameLogicSetup;
struct PlayerModeDataModel;
struct PrizedPlaceRewardData;
struct UserCollectionItemData;
enum class EGamePlayGoalsType;
enum class GameModeType : uint8_t;
enum class PlayerModeGroup;
enum class PlayerModeType;

// Something that opens at a player level: a screen of the lobby, a game mode, a player mode, a stake.
struct FeatureData : Data {
  LUDO_RECORD(FeatureData)
  std::string featureName, displayName, featureImageUrl;
  Color featureColor;
  bool visibleUnlock = false;  // the player is told when the feature opens
  int previewLevel = 0;        // from this player level on, the feature is shown as locked
  int unlockLevel = 0;
  DataList<FeatureData> subFeatures;
  bool isIconEmbedded = false;
  int newFeaturesCount = 0;

  void Init(const FeatureDataModel& model);
  // The number on the feature's badge: how many new things the player finds there. If it has sub-features, this is the sum of their
  // numbers.
  virtual int GetNewFeaturesCount() const;
  // Replaces the sub-features by those of the current configuration. Sub-features that the configuration lacks are removed.
  void UpdateEmbeddedReferences() override;
  // Copies names, picture, colour and levels from `other`, also for the sub-features that both have.
  void SetFeatureProperties(const FeatureData& other);
};

// The screen with the player's collectibles of one type, as a feature.
struct CollectionFeatureData : FeatureData {
  LUDO_RECORD(CollectionFeatureData)
  // The player's entries of this type. It is the same list object that the player's record holds; none before there is a player.
  std::shared_ptr<DataList<UserCollectionItemData>> userCollectionItemDatas;

  int GetNewFeaturesCount() const override;  // the number of items that the player can claim
};

struct ShopFeatureData : FeatureData {
  LUDO_RECORD(ShopFeatureData)
  // Absent until the configured daily gifts are known.
  mutable RecordList<DailyGiftData> dailyGiftDatas;

  using FeatureData::Init;
  // Sets the daily gifts, unless they are set already.
  void Init(const RecordList<DailyGiftData>& gifts);
  int GetNewFeaturesCount() const override;  // 1 while the daily gift can be taken
};

// The leaderboard race as a feature that opens at a player level.
struct LeaderBoardUnlockData : FeatureData {
  LUDO_RECORD(LeaderBoardUnlockData)
};

// A goal of the game mode that is shown to beginners.
struct GameModeGoalData : AData {
  LUDO_RECORD(GameModeGoalData)
  EGamePlayGoalsType Type{};
  std::string ImgUrl, Text;
  bool isEmbeded = false;

  void Init(const GameModeGoalDataModel& model);
};

// A game mode. Its names are never translated, because the code looks for them.
struct GameModeData : FeatureData {
  LUDO_RECORD(GameModeData)
  std::string ModeDescription;
  bool IsDefault = false;
  ludo::GameModeType GameModeType{};
  std::shared_ptr<LudoGameLogicSetup> GameLogicSetup;
  int Order = 0;
  OrderedMap<std::string, std::string> Hints;     // from a hint's text to the address of its picture
  OrderedMap<int, std::string> MatchMakingHints;  // hints by number; only the first one is shown
  std::vector<std::shared_ptr<GameModeGoalData>> GoalDatas;
  int MatchesWithGolasCount = 0;  // in how many of the player's first matches the goals are shown

  void Init(const GameModeDataModel& model);
  std::shared_ptr<Data> Clone() const override;
};

// How many play, and with whom.
struct PlayerModeData : FeatureData {
  LUDO_RECORD(PlayerModeData)
  PlayerModeType playerModeType{};
  PlayerModeGroup playerModeGroup{};
  bool isDefault = false;
  int order = 0;

  void Init(const PlayerModeDataModel& model);
};

// A stake: how many times the city's entry fee a match costs and pays.
struct FeeMultiplierBaseData : FeatureData {
  LUDO_RECORD(FeeMultiplierBaseData)
  int multiplierCoef = 0;
  std::vector<std::string> Colors;  // with their "#", one for each layer of the icon

  void Init(const FeeMultiplierDataModel& model);
  // Returns null unless this is a FeeMultiplierData.
  std::shared_ptr<Data> Clone() const override;
};

// A stake together with the prizes that a match gives for it.
struct FeeMultiplierData : FeeMultiplierBaseData {
  LUDO_RECORD(FeeMultiplierData)
  std::shared_ptr<ChestData> chest;  // the winner's prize
  // The prizes by finishing place, the first place in front; absent when the places have no prizes of their own.
  RecordList<PrizedPlaceRewardData> prizedPlaceRewardsData;
  std::vector<std::string> ColorsList;

  using FeeMultiplierBaseData::Init;
  void Init(const FeeMultiplierBaseData& data, std::shared_ptr<ChestData> chestData, RecordList<PrizedPlaceRewardData> prizedPlaceRewards);
  std::shared_ptr<Data> Clone() const override;
};

}  // namespace ludo
