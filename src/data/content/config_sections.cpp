#include "data/content/config_sections.h"

#include "data/models/config_models.h"
#include "data/records/building.h"

namespace ludo {

namespace {

std::shared_ptr<CollectionItemData> NewItem(CollectionItemType type) {
  switch (type) {
    case CollectionItemType::Key:
      return std::make_shared<KeyData>();
    case CollectionItemType::Dice:
    case CollectionItemType::Token:
      return std::make_shared<SkinnedCollectionItemData>();
    case CollectionItemType::Emoji:
      return std::make_shared<CollectionItemData>();
  }
  return nullptr;
}

void FillCollectionItems(ConfigData& config, const RecordList<CollectionItemModel>& models) {
  config.collectionItemsData.clear();
  for (const EnumMember& type : EnumMembers<CollectionItemType>()) config.collectionItemsData[static_cast<CollectionItemType>(type.number)];
  for (const auto& model : models) {
    auto type = static_cast<CollectionItemType>(model ? model->ItemType : -1);
    if (auto item = NewItem(type)) {
      item->Init(*model);
      config.collectionItemsData[type].push_back(item);
    }
  }
}

template <class T, class Record>
DataList<Record> As(DataList<T> records) {
  return {records.begin(), records.end()};
}

}  // namespace

void FillWorld(ConfigData& config, const ConfigDataModel& model) {
  FillCollectionItems(config, model.CollectionItems);
  config.chests = MakeRecords<ChestData>(model.Chests);
  config.feeMultipliersData = As<FeeMultiplierData, FeeMultiplierBaseData>(MakeRecords<FeeMultiplierData>(model.FeeMultipliers));
  config.gameboardRewardsDataList = MakeRecords<GameboardRewardsData>(model.GameBoardRewards);
  config.gameModesData = MakeRecords<GameModeData>(model.GameModes);
  config.playerModesData = MakeRecords<PlayerModeData>(model.PlayerModes);
  config.playerModeGameModeRewardsDataList = MakeRecords<PlayerModeGameModeRewardsData>(model.PlayerModeGameModeRewards);
  config.roomGroupData = MakeRecords<RoomGroupData>(model.RoomGroups);
  config.roomsData = As<LudoRoomData, RoomData>(MakeRecords<LudoRoomData>(model.RoomCities));
  for (const auto& item : model.CollectionItems)
    if (auto record = item ? FindConfiguredItem(static_cast<CollectionItemType>(item->ItemType), Text(item->Id)) : nullptr)
      record->InitUnlocksAtRoom(Text(item->UnlockesAtRoomId));
  config.levelMap = MakeRecords<LevelUpData>(model.LevelUpDataModels);
}

void FillMatches(ConfigData& config, const ConfigDataModel& model) {
  auto fillRecord = [](auto& record, const auto& recordModel) {
    using T = typename std::decay_t<decltype(record)>::element_type;
    if (recordModel) (record = std::make_shared<T>())->Init(*recordModel);
  };
  config.aiPlayersData.clear();
  config.SetAiPlayers(model.AiPlayers);
  config.staticBots = MakeValues<BotData>(model.StaticBots);
  config.botPersonalities = MakeRecords<BotPersonalityData>(model.BotPersonalities);
  config.botReactionCategories = MakeValues<BotReactionCategoryData>(model.BotReactionCategories);
  config.multiplayerRegions = MakeValues<MultiplayerRegionData>(model.MultiplayerRegions);
  if (!model.ConfigModel) return;
  const ConfigModel& tuning = *model.ConfigModel;
  config.SetConfigs(tuning);
  config.SetDefaultCollectionItems(tuning.DefaultCollectionItems);
  config.aiActionDelays = MakeRecords<AIActionDelayData>(tuning.AIActionDelaysRanges);
  config.rubberBandingConfigs = MakeRecords<RubberBandingConfig>(tuning.RubberBandingConfigs);
  fillRecord(config.botDiceWeightModifierConfig, tuning.BotDiceWeightModifierConfig);
  fillRecord(config.trainingMatchesConfig, tuning.TrainingMatchesConfigModel);
  fillRecord(config.gameplayEnjoymentConfig, tuning.GameplayEnjoymentConfigModel);
  fillRecord(config.MMPEventsData, tuning.MMPEvents);
  fillRecord(config.chestVideoRewardSettingsData, tuning.ChestVideoRewardsSettings);
  if (tuning.MultiplayerMatchConfig) config.multiplayerMatchConfig.Init(*tuning.MultiplayerMatchConfig);
}

}  // namespace ludo
