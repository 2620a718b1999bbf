#pragma once

#include "data/models/bot_models.h"
#include "data/models/content_models.h"
#include "data/models/data_model.h"
#include "data/models/leaderboard_models.h"
#include "data/models/mode_models.h"
#include "data/models/service_models.h"
#include "data/models/tutorial_models.h"

namespace ludo {

struct ConfigModel;
struct UserDataModel;

// The whole game configuration: the answer of the configuration request and the root of all configuration tables.
struct ConfigDataModel : DataModel {
  LUDO_RECORD(ConfigDataModel)
  RecordList<CollectionItemModel> CollectionItems;
  RecordList<RoomDataModel> RoomCities;
  RecordList<FeeMultiplierDataModel> FeeMultipliers;
  RecordList<ChestDataModel> Chests;
  RecordList<GameModeDataModel> GameModes;
  RecordList<PlayerModeDataModel> PlayerModes;
  RecordList<RoomGroupDataModel> RoomGroups;
  RecordList<PlayerModeGameModeRewardsDataModel> PlayerModeGameModeRewards;
  RecordList<GameboardRewardsDataModel> GameBoardRewards;
  RecordList<LevelUpDataModel> LevelUpDataModels;
  RecordList<CurrencyDataModel> CurrencyDataModels;
  RecordList<DailyGiftDataModel> DailyGiftDataModels;
  std::shared_ptr<ServiceStatusesDataModel> ServiceStatuses;
  std::shared_ptr<ludo::ConfigModel> ConfigModel;
  double ServerTime = 0;    // the server's time when this configuration was made
  double ServerTimeAt = 0;  // the same moment by the app's own clock, `Time::UnscaledNow`; not stored
  RecordList<FeatureDataModel> Features;
  RecordList<RarityColorDataModel> RarityColors;
  MaybeList<std::string> ChatQuickTexts;
  MaybeText ChatQuickTextsJson;
  RecordList<AIPlayerDataModel> AiPlayers;
  RecordList<TutorialStepDataModel> TutorialSteps;
  std::shared_ptr<UserDataModel> UserStartingDataModel;
  std::shared_ptr<ludo::TutorialDataModel> TutorialDataModel;
  RecordList<LeaderBoardConfigModel> LeaderBoardConfigModels;
  RecordList<BotDataModel> StaticBots;
  RecordList<BotPersonalityDataModel> BotPersonalities;
  RecordList<BotReactionCategoryDataModel> BotReactionCategories;
  RecordList<MultiplayerRegionDataModel> MultiplayerRegions;

  void SetServerTime(double now);
  // The server's present time. It is also right if the game was slow or the device slept after the server had told its time.
  double CurrentServerTime() const;
};

// The tuning values and settings of the configuration.
struct ConfigModel : DataModel {
  LUDO_RECORD(ConfigModel)
  std::shared_ptr<ChatConfigModel> ChatConfig;
  std::shared_ptr<ShopConfigModel> ShopConfig;
  std::shared_ptr<BotDiceWeightModifierConfigModel> BotDiceWeightModifierConfig;
  RecordList<ABTestConfigDataModel> ABtestConfig;
  RecordList<AIActionDelayDataModel> AIActionDelaysRanges;
  int configDataVersion = 0, preDeployedTokensShift = 0;
  std::shared_ptr<TrainingMatchesConfigDataModel> TrainingMatchesConfigModel;
  RecordList<BotReactionDelayDataModel> BotReactionDelays;
  std::shared_ptr<GameplayEnjoymentConfigDataModel> GameplayEnjoymentConfigModel;
  RecordList<DefaultCollectionItemsDataModel> DefaultCollectionItems;
  std::shared_ptr<MultiplayerMatchConfigDataModel> MultiplayerMatchConfig;
  float BotCommonSkinsWeight = 0;
  std::shared_ptr<SocialRewardConfigModel> SocialConfig;
  std::shared_ptr<ReferralConfigModel> ReferralConfig;
  std::shared_ptr<MMPEventsDataModel> MMPEvents;
  bool IsFamiliarityPopUpEnabled = false, OnlyBots = false;
  RecordList<RubberBandingConfigModel> RubberBandingConfigs;
  std::shared_ptr<AdTimeConfigDataModel> AdTimeConfig;
  std::shared_ptr<ChestVideoRewardSettingsDataModel> ChestVideoRewardsSettings;
};

}  // namespace ludo
