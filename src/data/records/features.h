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
  bool visibleUnlock = false;  // the player is told that it opened
  int previewLevel = 0;        // from here on it is shown, still locked
  int unlockLevel = 0;
  DataList<FeatureData> subFeatures;
  bool isIconEmbedded = false;
  int newFeaturesCount = 0;

  void Init(const FeatureDataModel& model);
  // How many new things wait behind it, as its badge shows: those of its sub-features if it has any.
  virtual int GetNewFeaturesCount() const;
  // Replaces the sub-features by those of the current configuration. Those that it lacks are removed.
  void UpdateEmbeddedReferences() override;
  // Takes names, picture, colour and levels of `other`, also for the sub-features that both have.
  void SetFeatureProperties(const FeatureData& other);
};

// The collection of one item type.
struct CollectionFeatureData : FeatureData {
  LUDO_RECORD(CollectionFeatureData)
  // The player's entries of this type, the very list that the player record holds; none before there is a player.
  std::shared_ptr<DataList<UserCollectionItemData>> userCollectionItemDatas;

  int GetNewFeaturesCount() const override;  // entries ready to claim
};

struct ShopFeatureData : FeatureData {
  LUDO_RECORD(ShopFeatureData)
  // Absent until the configured daily gifts are known.
  mutable RecordList<DailyGiftData> dailyGiftDatas;

  using FeatureData::Init;
  // Takes the gifts, unless it has some already.
  void Init(const RecordList<DailyGiftData>& gifts);
  int GetNewFeaturesCount() const override;  // 1 while the daily gift can be taken
};

// Opens the leaderboard race.
struct LeaderBoardUnlockData : FeatureData {
  LUDO_RECORD(LeaderBoardUnlockData)
};

// A goal that beginners of a game mode are shown.
struct GameModeGoalData : AData {
  LUDO_RECORD(GameModeGoalData)
  EGamePlayGoalsType Type{};
  std::string ImgUrl, Text;
  bool isEmbeded = false;

  void Init(const GameModeGoalDataModel& model);
};

// A game mode. Its names are known to the code and never translated.
struct GameModeData : FeatureData {
  LUDO_RECORD(GameModeData)
  std::string ModeDescription;
  bool IsDefault = false;
  ludo::GameModeType GameModeType{};
  std::shared_ptr<LudoGameLogicSetup> GameLogicSetup;
  int Order = 0;
  OrderedMap<std::string, std::string> Hints;     // text to the picture's address
  OrderedMap<int, std::string> MatchMakingHints;  // by number; the first one is shown
  std::vector<std::shared_ptr<GameModeGoalData>> GoalDatas;
  int MatchesWithGolasCount = 0;  // this many matches show the goals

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
  // None unless this is a FeeMultiplierData.
  std::shared_ptr<Data> Clone() const override;
};

// A stake as a set of board rewards offers it, with what its match gives.
struct FeeMultiplierData : FeeMultiplierBaseData {
  LUDO_RECORD(FeeMultiplierData)
  std::shared_ptr<ChestData> chest;  // the winner's
  // By finishing place, the first one in front; absent when the places give nothing of their own.
  RecordList<PrizedPlaceRewardData> prizedPlaceRewardsData;
  std::vector<std::string> ColorsList;

  using FeeMultiplierBaseData::Init;
  void Init(const FeeMultiplierBaseData& data, std::shared_ptr<ChestData> chestData, RecordList<PrizedPlaceRewardData> prizedPlaceRewards);
  std::shared_ptr<Data> Clone() const override;
};

}  // namespace ludo
