#include "data/models/config_models.h"

#include "data/models/user_models.h"
#include "platform/loop/time.h"
#include "platform/record/describe.h"

namespace ludo {

LUDO_FIELDS(ConfigDataModel, DataModel) {
  return {
      FIELD(CollectionItems, "collectionItems").SortedBy("Order"),
      FIELD(RoomCities, "roomCities"),
      FIELD(FeeMultipliers, "feeMultipliers").SortedBy("MultiplierCoef"),
      FIELD(Chests, "chests").Marker("IsMainChest").SortedBy("Id"),
      FIELD(GameModes, "gameModes").SortedBy("Order"),
      FIELD(PlayerModes, "playerModes").SortedBy("Order"),
      FIELD(RoomGroups, "roomGroups"),
      FIELD(PlayerModeGameModeRewards, "playerModeGameModeRewards"),
      FIELD(GameBoardRewards, "gameBoardRewards"),
      FIELD(LevelUpDataModels, "levelUpConfig").SortedBy("Level"),
      FIELD(CurrencyDataModels, "shopItems"),
      FIELD(DailyGiftDataModels, "dailyGifts"),
      FIELD(ServiceStatuses, "serviceStatuses"),
      FIELD(ConfigModel, "config"),
      FIELD(ServerTime, "serverTime"),
      FIELD(Features, "features"),
      FIELD(RarityColors, "rarityColors"),
      FIELD(ChatQuickTexts, "quickTexts"),
      FIELD(ChatQuickTextsJson),
      FIELD(AiPlayers, "aIPlayers"),
      FIELD(TutorialSteps, "tutorial").SortedBy("Order"),
      FIELD(UserStartingDataModel, "usreStartingData").NotStored(),
      FIELD(TutorialDataModel, "tutorialDataModel"),
      FIELD(LeaderBoardConfigModels, "quickLeaderboards"),
      FIELD(StaticBots, "staticBots"),
      FIELD(BotPersonalities, "botPersonalities"),
      FIELD(BotReactionCategories, "botReactionCategories"),
      FIELD(MultiplayerRegions, "photonRegions"),
  };
}

void ConfigDataModel::SetServerTime(double now) {
  ServerTime = now;
  ServerTimeAt = Time::UnscaledNow();
}

double ConfigDataModel::CurrentServerTime() const { return ServerTime + Time::UnscaledNow() - ServerTimeAt; }

LUDO_FIELDS(ConfigModel, DataModel) {
  return {
      FIELD(ChatConfig, "chatConfig"),
      FIELD(ShopConfig, "shopConfig"),
      FIELD(BotDiceWeightModifierConfig, "botDiceWeightModifierConfig"),
      FIELD(ABtestConfig),
      FIELD(AIActionDelaysRanges, "aiActionDelaysRanges"),
      FIELD(configDataVersion),
      FIELD(preDeployedTokensShift),
      FIELD(TrainingMatchesConfigModel, "trainingMatchesValuesConfig"),
      FIELD(BotReactionDelays, "botReactionDelays"),
      FIELD(GameplayEnjoymentConfigModel, "gameplayEnjoymentConfigModel"),
      FIELD(DefaultCollectionItems, "defaultCollectionItems"),
      FIELD(MultiplayerMatchConfig, "multiplayerMatchConfig"),
      FIELD(BotCommonSkinsWeight, "botCommonSkinsWeight"),
      FIELD(SocialConfig, "socialConfig"),
      FIELD(ReferralConfig, "referralConfig"),
      FIELD(MMPEvents),
      FIELD(IsFamiliarityPopUpEnabled, "isFamiliarityPopUpEnabled"),
      FIELD(OnlyBots, "onlyBots"),
      FIELD(RubberBandingConfigs, "rubberBandingConfig"),
      FIELD(AdTimeConfig, "adTimeConfig"),
      FIELD(ChestVideoRewardsSettings, "chestVideoRewardsSettings"),
  };
}

}  // namespace ludo
