#pragma once

#include "data/records/bots.h"
#include "data/records/leaderboard.h"
#include "data/records/match_tuning.h"
#include "data/records/player_data.h"
#include "data/records/service_records.h"
#include "data/records/social_records.h"
#include "data/records/tutorial_data.h"

namespace ludo {

struct AIPlayerDataModel;
struct ConfigModel;
struct DefaultCollectionItemsDataModel;
struct GameLogicSetupData;
enum class Rarity;
enum class RewardType;

// The whole configuration of the game: its content, its tuning and its switches. DataManager holds the current one, which starts as a copy
// of the built-in one; loading then puts the backend's sections into it, one by one, and A/B tests turn the switches. Sections without
// rules of their own are plain fields, set directly. Lists keep the order of their source.
struct ConfigData : Data {
  LUDO_RECORD(ConfigData)
  static constexpr const char *TutorialPlayerName = "You", *TutorialBotName = "Jack";
  static constexpr const char* ZumvekGameModeName = "Zumvek";
  // This variant of the A/B test "skip tutorial" doesn't skip it. It only puts `RocketSpotsCount` rockets on the board of the fast game
  // mode.
  static constexpr int RocketABTestVersionValue = 3, RocketSpotsCount = 4;

  // Pictures and colours that come with the app. A loaded configuration doesn't change them.
  DataList<PlayerColorAssets> playerColorAssets;
  DataList<SimpleColorPalette> simpleColors;
  std::vector<std::string> avatarUrls;  // a bot names its picture by the position in this list
  SpritePtr noAvatar, defaultAvatarForBot;
  OrderedMap<Rarity, Color> rarityColorMap;
  OrderedMap<RewardType, Color> currencyColorMap;
  OrderedMap<std::string, std::string> citiesSkeletalAnimationsMap;  // from a city's id to the name of its animation
  OrderedMap<std::string, SpritePtr> citiesLockedImagesMap;          // the pictures of locked cities, by city id
  OrderedMap<std::string, std::string> chestSkeletalSkinMap;         // from a stake's id to the skin of its chest
  std::string defaultChestSkinName;

  // Content.
  OrderedMap<CollectionItemType, DataList<CollectionItemData>> collectionItemsData;
  DataList<SkinData> collectionItemSkins;  // the skins of the built-in dice and tokens
  OrderedMap<CollectionItemType, std::shared_ptr<SkinnedCollectionItemData>> defaultCollectionItemSkins;
  DataList<RewardData> rewardsData;  // the rewards of the built-in chests
  DataList<ChestData> chests;
  RecordList<ChestData> shopChestsData;  // absent when the current city has no chests for the shop
  DataList<LevelUpData> levelMap;        // DataManager adds further levels at its end
  DataList<PlayerModeData> playerModesData;
  DataList<GameModeData> gameModesData;
  DataList<GameLogicSetupData> gameLogicSetups;  // the rules of the built-in game modes
  DataList<FeeMultiplierBaseData> feeMultipliersData;
  DataList<GameboardRewardsData> gameboardRewardsDataList;
  DataList<PlayerModeGameModeRewardsData> playerModeGameModeRewardsDataList;
  DataList<RoomGroupData> roomGroupData;
  DataList<RoomData> roomsData;
  DataList<CurrencyData> currenciesData;
  RecordList<DailyGiftData> dailyGiftsData;  // absent before loading
  std::shared_ptr<DailyGiftData> currentDailyGiftData;
  DataList<LeaderBoardConfig> leaderBoardConfigs;
  std::shared_ptr<TutorialData> tutorialData;  // the script that is played

  // Features of the lobby.
  DataList<FeatureData> playerProfileViewFeatures, navigationBarFeatures;
  std::shared_ptr<FeatureData> playerProfileFeature, navigationBarFeature;  // each is also in the list of features above it
  std::shared_ptr<CollectionFeatureData> diceCollectionFeature, tokenCollectionFeature, keyCollectionFeature, emojiCollectionFeature;
  std::shared_ptr<ShopFeatureData> shopFeatureData;
  std::shared_ptr<LeaderBoardUnlockData> leaderBoardUnlockData;

  // Chat. Nothing reads the three values for blocking.
  float chatBubbleVisibilityDuration = 0;
  int chatLetterMaxCount = 0, chatNotificationsMaxCount = 0, chatBubbleLettersMaxCount = 0, chatBlockingMessageCount = 0;
  float chatBlockingRequiredTime = 0, chatBlockingDuration = 0;
  DataList<ChatQuickTextData> chatQuickTexts;

  // Bots.
  DataList<PlayerData> aiPlayersData;
  DataList<AIActionDelayData> aiActionDelays;
  std::vector<BotData> staticBots;
  DataList<BotPersonalityData> botPersonalities;
  std::vector<BotReactionCategoryData> botReactionCategories;
  std::shared_ptr<ludo::BotDiceWeightModifierConfig> botDiceWeightModifierConfig;
  bool hasBotPersonality = true;
  bool onlyBots = false;
  float BotCommonSkinWeight = 0;  // 0 to 1: how often a bot plays with a default skin
  float smartAnswerPossibilityPercentage = 0;
  std::vector<std::string> phrasesForMirrorAnswer;
  float minPlayFastTurnDepletionPercentage = 0, maxPlayFastTurnDepletionPercentage = 0;
  std::vector<RangeChance<float>> responseInertialRanges;

  // Matches.
  std::shared_ptr<ludo::TrainingMatchesConfig> trainingMatchesConfig;
  std::shared_ptr<ludo::GameplayEnjoymentConfig> gameplayEnjoymentConfig;
  DataList<RubberBandingConfig> rubberBandingConfigs;
  bool useSimpleBoard = false;
  bool hasPreDeployedTokens = false;      // tokens that begin on the board stand on safe tiles, not on the start tile
  bool preDeployedTokenBigShift = false;  // these tokens also stand further apart
  std::vector<MultiplayerRegionData> multiplayerRegions;
  MultiplayerMatchConfigData multiplayerMatchConfig;

  // Ads, services, social matters.
  AdTimeConfigData adTimeConfigData;
  std::shared_ptr<ludo::ChestVideoRewardSettingsData> chestVideoRewardSettingsData;
  bool isBannerOnTop = true;
  float loadingOverlayTimeout = 0;  // nothing reads it
  std::shared_ptr<ServiceStatusesData> serviceStatuses;
  DataList<ABTestConfigData> abTestConfigData;
  std::shared_ptr<ludo::MMPEventsData> MMPEventsData;
  std::shared_ptr<SocialRewardConfigData> socialRewardConfigData;
  std::shared_ptr<ReferralConfigData> referralConfigData;

  // Switches of A/B tests and of the backend.
  bool IsGameLooping = false, BackToGameLobby = false, IsSkipTutorial = false, IsAutomaticDice = false, HasZumvekModeBlocker = false,
       IsFamiliarityPopUpEnabled = false;
  std::string leaderboardVariant;

  // Call this after `Clone`, when the clone is the current configuration. It copies all sections too, and makes the copies refer to each
  // other.
  void UpdateEmbeddedReferences() override;
  // Replaces the keys among the collectibles.
  void SetKeysData(const DataList<KeyData>& keys);
  // Sets the cities and finds the current one among them: the stored one, else the first.
  void SetRoomsData(DataList<RoomData> rooms);
  // Copies names, pictures, colours and levels of these features to the features of the configuration with the same ids.
  void SetEmbeddedFeatures(const DataList<FeatureData>& features);
  // Sets the limits of the chat and the general settings from the model.
  void SetConfigs(const ConfigModel& model);
  void SetDefaultCollectionItems(const RecordList<DefaultCollectionItemsDataModel>& entries);
  // Adds names and faces for bots at the end of the list.
  void SetAiPlayers(const RecordList<AIPlayerDataModel>& models);
  // The pack that the store sells under this id; none when there is none.
  std::shared_ptr<CurrencyData> FindPack(const std::string& productId) const;
  void SetDailyGiftData(RecordList<DailyGiftData> gifts);
  // Picks the daily gift of the player's level.
  void SetCurrentDailyGiftData();
  void SetUseGameLoopingData(int variant);
  void SetSkipTutorial(int variant);

  // All features of the configuration. The list is made when it is first asked for.
  const DataList<FeatureData>& FeaturesData() const;
  void ResetFeaturesData() { featuresData.reset(); }

  // Offers the chests of the last unlocked city in the shop.
  void UpdateChestsInShop();
  // The chests that a city offers in the shop: those of its classic four-player matches. Absent when it has no such matches.
  RecordList<ChestData> GetShopChestData(const std::shared_ptr<RoomData>& room) const;
  // The collectibles that the first of those chests always gives; absent when the city has no such chests.
  RecordList<CollectionItemData> GetRoomPossibleCollectionItems(const std::shared_ptr<RoomData>& room) const;
  // The mode that is played until the player chooses one: the first that is marked as the default, or none.
  std::shared_ptr<GameModeData> GetDefaultGameMode() const;
  std::shared_ptr<PlayerModeData> GetDefaultPlayerMode() const;
  // The name of the default game mode; empty when there is none.
  std::string GetDefaultGameModeName() const;

 private:
  mutable std::shared_ptr<const DataList<FeatureData>> featuresData;
};

}  // namespace ludo
