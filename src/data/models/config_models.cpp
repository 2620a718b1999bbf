/*
 * Describes the root of the configuration and its general settings to the record layer, and keeps
 * the server's time running between updates. ConfigDataModel ties each section to its key in the
 * joined document, and ConfigModel is the section under "config".
 */
#include "data/models/config_models.h"

#include "data/models/user_models.h"
#include "platform/loop/time.h"
#include "platform/record/describe.h"

namespace ludo {

// SortedBy and Marker take names of members, such as MultiplierCoef, and not keys, so renaming
// such a member means changing the text here as well. Keys such as "usreStartingData" and
// "aIPlayers" must stay spelled as they are in the data.
LUDO_FIELDS(ConfigDataModel, DataModel) {
  return {
      FIELD(CollectionItems, "collectionItems").Needed().SortedBy("Order"),
      FIELD(RoomCities, "roomCities").Needed(),
      FIELD(FeeMultipliers, "feeMultipliers").Needed().SortedBy("MultiplierCoef"),
      FIELD(Chests, "chests").Needed().Marker("IsMainChest").SortedBy("Id"),
      FIELD(GameModes, "gameModes").Needed().SortedBy("Order"),
      FIELD(PlayerModes, "playerModes").Needed().SortedBy("Order"),
      FIELD(RoomGroups, "roomGroups"),
      FIELD(PlayerModeGameModeRewards, "playerModeGameModeRewards").Needed(),
      FIELD(GameBoardRewards, "gameBoardRewards").Needed(),
      FIELD(LevelUpDataModels, "levelUpConfig").Needed().SortedBy("Level"),
      FIELD(CurrencyDataModels, "shopItems"),
      FIELD(DailyGiftDataModels, "dailyGifts"),
      FIELD(ServiceStatuses, "serviceStatuses").Needed(),
      FIELD(ConfigModel, "config").Needed(),
      FIELD(ServerTime, "serverTime"),
      FIELD(Features, "features"),
      FIELD(RarityColors, "rarityColors"),
      FIELD(ChatQuickTexts, "quickTexts"),
      FIELD(ChatQuickTextsJson),
      FIELD(AiPlayers, "aIPlayers").Needed(),
      FIELD(TutorialSteps, "tutorial").SortedBy("Order"),
      FIELD(UserStartingDataModel, "usreStartingData").Needed().NotStored(),
      FIELD(TutorialDataModel, "tutorialDataModel"),
      FIELD(LeaderBoardConfigModels, "quickLeaderboards"),
      FIELD(StaticBots, "staticBots").Needed(),
      FIELD(BotPersonalities, "botPersonalities"),
      FIELD(BotReactionCategories, "botReactionCategories"),
      FIELD(MultiplayerRegions, "photonRegions").Needed(),
  };
}

// Stores the server's time together with the local clock at that moment; the two belong together.
// ServerTimeAt isn't in the field list, so assigning ServerTime alone would leave the clock
// running from an old start.
void ConfigDataModel::SetServerTime(double now) {
  ServerTime = now;
  ServerTimeAt = Time::UnscaledNow();
}

// Adds the local time that has passed since SetServerTime: set to 1000 at local time 20, it gives
// 1030 at local time 50.
double ConfigDataModel::CurrentServerTime() const { return ServerTime + Time::UnscaledNow() - ServerTimeAt; }

// Some keys differ from their members by more than the first letter: TrainingMatchesConfigModel
// has "trainingMatchesValuesConfig", and the list RubberBandingConfigs has a singular key. Four
// members, among them configDataVersion, are listed without a key.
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
