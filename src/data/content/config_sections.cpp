/*
 * Turns a configuration model into the records of ConfigData, and adapts a model from outside
 * before that. MakePlayable changes only the model: it drops what this version doesn't know, then
 * fills gaps from the packaged document, so it has to run before the Fill functions read the
 * model. FillWorld makes records that look each other up, which ties its steps to an order, and
 * FillSettings adds the remaining tables. Most tables are replaced as a whole, but several
 * optional settings keep their present value when the model has none.
 */
#include "data/content/config_sections.h"

#include <set>

#include "data/enums/items.h"
#include "data/enums/modes.h"
#include "data/enums/rewards.h"
#include "data/models/config_document.h"
#include "data/records/building.h"
#include "platform/base/log.h"
#include "platform/draw/sprite_library.h"
#include "platform/record/describe.h"

namespace ludo {

namespace {

// Dice and tokens share a class with a skin, which code elsewhere relies on when it casts items of
// these two kinds. A number outside the enum, such as the -1 that InitCollectionItems uses for a
// null model, matches no case and gives null, and the caller then skips the item.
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

void InitCollectionItems(ConfigData& config, const RecordList<CollectionItemModel>& models) {
  config.collectionItemsData.clear();
  // Indexing alone creates an empty list for each kind, so the table has an entry even for a kind
  // of which the configuration has no items.
  for (const EnumMember& type : EnumMembers<CollectionItemType>()) config.collectionItemsData[static_cast<CollectionItemType>(type.number)];
  for (const auto& model : models) {
    auto type = static_cast<CollectionItemType>(model ? model->ItemType : -1);
    if (auto item = NewItem(type)) {
      item->Init(*model);
      config.collectionItemsData[type].push_back(item);
    }
  }
}

// A second pass over the models of the items, made when both items and cities are in the
// configuration, because it connects the two. The record is looked up by kind and id, and a model
// without a matching record is passed over.
void InitUnlocksAtRoom(const RecordList<CollectionItemModel>& models) {
  for (const auto& item : models)
    if (auto record = item ? FindConfiguredItem(static_cast<CollectionItemType>(item->ItemType), Text(item->Id)) : nullptr)
      record->InitUnlocksAtRoom(Text(item->UnlockesAtRoomId));
}

template <class T, class Record>
DataList<Record> As(DataList<T> records) {
  // A list of pointers to a derived class doesn't convert to a list of pointers to its base, so
  // the pointers are converted one by one. The records themselves aren't copied.
  return {records.begin(), records.end()};
}

// Fills a section that is a single record. Without a model the section stays as it is.
template <class T, class Model>
void InitSection(std::shared_ptr<T>& record, const std::shared_ptr<Model>& model) {
  // Init works on a new record, so no value of the earlier one carries over, and whoever still
  // holds the old pointer sees no change.
  if (model) (record = std::make_shared<T>())->Init(*model);
}

void InitCurrencyConfigs(ConfigData& config, const RecordList<CurrencyDataModel>& models) {
  config.currenciesData.clear();
  for (const auto& model : models)
    if (model) config.currenciesData.push_back(std::make_shared<CurrencyData>(*model));
}

void InitRarityColorMap(ConfigData& config, const RecordList<RarityColorDataModel>& models) {
  config.rarityColorMap.clear();
  for (const auto& model : models) {
    if (!model) continue;
    const auto rarity = static_cast<Rarity>(model->Rarity);
    // The first colour of a rarity wins; a second entry is only logged. The test must come before
    // the indexing, which would itself create the entry.
    if (config.rarityColorMap.Contains(rarity))
      Log::Warning("The configuration has a second colour for rarity " + std::to_string(model->Rarity));
    else
      config.rarityColorMap[rarity] = ReadColor(model->Color);
  }
}

void InitConfigs(ConfigData& config, const ConfigModel& model) {
  config.SetConfigs(model);
  if (model.ChatConfig) config.chatQuickTexts = MakeRecords<ChatQuickTextData>(model.ChatConfig->ChatQuickTexts);
  InitSection(config.botDiceWeightModifierConfig, model.BotDiceWeightModifierConfig);
  InitSection(config.trainingMatchesConfig, model.TrainingMatchesConfigModel);
  InitSection(config.gameplayEnjoymentConfig, model.GameplayEnjoymentConfigModel);
  config.abTestConfigData = MakeRecords<ABTestConfigData>(model.ABtestConfig);
  config.responseInertialRanges.clear();
  // Each delay becomes a weight with its range: weight 3, start 1 and end 2 give {3, {1, 2}}. The
  // list was cleared above, so delays from an earlier configuration don't pile up.
  for (const auto& delay : model.BotReactionDelays)
    if (delay) config.responseInertialRanges.push_back({delay->Weight, {delay->Start, delay->End}});
  // Assigning {} puts the settings back to their defaults first, so an old value can't survive in
  // a field that Init leaves alone.
  if (model.MultiplayerMatchConfig) (config.multiplayerMatchConfig = {}).Init(*model.MultiplayerMatchConfig);
  InitSection(config.MMPEventsData, model.MMPEvents);
  config.rubberBandingConfigs = MakeRecords<RubberBandingConfig>(model.RubberBandingConfigs);
  // An absent list and an empty one differ here: the absent one keeps the present delays, the
  // empty one clears them.
  if (!model.AIActionDelaysRanges.IsAbsent()) config.aiActionDelays = MakeRecords<AIActionDelayData>(model.AIActionDelaysRanges);
  if (model.AdTimeConfig) (config.adTimeConfigData = {}).Init(*model.AdTimeConfig);
  InitSection(config.chestVideoRewardSettingsData, model.ChestVideoRewardsSettings);
  config.SetDefaultCollectionItems(model.DefaultCollectionItems);
}

template <class T>
bool IsMissing(const std::shared_ptr<T>& section) {
  return !section;
}
template <class T>
bool IsMissing(const Maybe<T>& section) {
  // A list also counts as missing when it holds nothing but null records. A single real record is
  // enough to keep the section from outside.
  return std::ranges::none_of(section, [](const auto& record) { return record != nullptr; });
}

// Removes records of a kind that only a newer version of the game knows, and returns their ids.
template <class Kind, class Model, class Number>
std::set<std::string> LeaveOutUnknown(RecordList<Model>& records, Number Model::*kind) {
  std::set<std::string> ids;
  // A null record has no kind to judge, so it isn't unknown and stays in the list.
  const auto isUnknown = [&](const std::shared_ptr<Model>& record) {
    return record && !IsEnumMember<Kind>(static_cast<int64_t>((*record).*kind));
  };
  // Edit() is called only when something has to go; a list of known kinds is left as it is.
  if (std::ranges::none_of(records, isUnknown)) return ids;
  for (const auto& record : records) {
    if (!isUnknown(record)) continue;
    const std::string id = Text(record->DataModel::Id);
    Log::Warning("Left out, because this version doesn't know its kind: " + std::string(Model::Class().Name()) + " " + id);
    ids.insert(id);
  }
  // The loop above has to finish before this, because the ids can't be read any more once the
  // records are erased.
  std::erase_if(records.Edit(), isUnknown);
  return ids;
}

// Removes the records that refer to one of `ids`, and returns their own ids.
template <class Model>
std::set<std::string> LeaveOutUsers(RecordList<Model>& records, MaybeText Model::*name, const std::set<std::string>& ids) {
  std::set<std::string> users;
  if (ids.empty()) return users;
  // The ids collected here are those of the removed records, not of what they referred to, so the
  // caller can pass them on to clean the next level of references.
  std::erase_if(records.Edit(), [&](const std::shared_ptr<Model>& record) {
    if (!record || !ids.contains(Text((*record).*name))) return false;
    users.insert(Text(record->DataModel::Id));
    return true;
  });
  return users;
}

// Removes references, not records: the owner of the list stays, even if its list ends up empty. An
// absent list remains absent.
void Forget(MaybeList<std::string>& names, const std::set<std::string>& ids) {
  if (!ids.empty() && !names.IsAbsent()) std::erase_if(names.Edit(), [&](const std::string& name) { return ids.contains(name); });
}

// Follows the references outward from each unknown mode. A game mode takes its board rewards
// along, and their ids then vanish from the tables; a player mode takes its tables along, and
// their ids vanish from the cities. If mode g9 is unknown and board b4 refers to it, both go, and
// a table that lists b3 and b4 keeps b3. Each step needs the ids from the one before, so the order
// can't change.
void LeaveOutUnknownModes(ConfigDataModel& model) {
  const auto gameModes = LeaveOutUnknown<GameModeType>(model.GameModes, &GameModeDataModel::GameModeType);
  const auto boardRewards = LeaveOutUsers(model.GameBoardRewards, &GameboardRewardsDataModel::GameModeId, gameModes);
  const auto playerModes = LeaveOutUnknown<PlayerModeType>(model.PlayerModes, &PlayerModeDataModel::PlayerModeType);
  const auto tables = LeaveOutUsers(model.PlayerModeGameModeRewards, &PlayerModeGameModeRewardsDataModel::PlayerModeDataId, playerModes);
  for (const auto& table : model.PlayerModeGameModeRewards)
    if (table) Forget(table->GameBoardRewardIds, boardRewards);
  for (const auto& city : model.RoomCities)
    if (city) Forget(city->PlayerModeGameModeIds, tables);
}

// Removes cities whose pictures should come with the app but don't, because the cities are newer than this version.
void LeaveOutUnknownCities(ConfigDataModel& model) {
  const auto isUnseen = [](const std::shared_ptr<RoomDataModel>& city) {
    // Only a city that claims an embedded image can be left out. Any other city stays, without a
    // look into the packaged pictures.
    const bool isUnseen = city && city->IsImageEmbedded && !SpriteLibrary::Packaged().Find(Text(city->ImageUrl));
    if (isUnseen) Log::Warning("Left out, because this version has no picture of it: " + Text(city->DataModel::Id));
    return isUnseen;
  };
  if (std::ranges::any_of(model.RoomCities, isUnseen)) std::erase_if(model.RoomCities.Edit(), isUnseen);
}

// Removes only the unknown reward. The chest, tier or board around it stays, even if it has no
// rewards left, so no references need to be followed and the returned ids are ignored.
void LeaveOutUnknownRewards(ConfigDataModel& model) {
  const auto check = [](const std::shared_ptr<ChestDataModel>& chest) {
    if (chest) LeaveOutUnknown<RewardType>(chest->FixedRewards, &RewardDataModel::RewardType);
  };
  for (const auto& chest : model.Chests) check(chest);
  for (const auto& level : model.LevelUpDataModels)
    if (level) std::ranges::for_each(level->Chests, check);
  for (const auto& city : model.RoomCities)
    if (city) check(city->UnlockRewardChest);
  for (const auto& race : model.LeaderBoardConfigModels)
    for (const auto& tier : race ? race->RewardDatas : RecordList<ChestRewardByRankConfigModel>())
      if (tier) LeaveOutUnknown<RewardType>(tier->Rewards, &RewardDataModel::RewardType);
  for (const auto& tiles : model.GameBoardRewards)
    if (tiles) LeaveOutUnknown<RewardType>(tiles->GameBoardRewards, &GameBoardRewardDataModel::RewardType);
  // In these two lists the entry itself has the kind, so the whole entry goes. If that empties the
  // list, MakePlayable fills it again from the packaged document.
  LeaveOutUnknown<RewardType>(model.CurrencyDataModels, &CurrencyDataModel::Type);
  LeaveOutUnknown<RewardType>(model.DailyGiftDataModels, &DailyGiftDataModel::Type);
}

// Takes sections that are missing or empty from the built-in configuration. `builtIn` is only called when there is such a section.
template <class Model, class... Section>
void TakeMissing(Model& model, const std::function<const Model&()>& builtIn, Section Model::*... sections) {
  ((IsMissing(model.*sections) ? void(model.*sections = builtIn().*sections) : void()), ...);
}

}  // namespace

// Later steps can look up what earlier ones have put into `config`, so keep the order. The models
// of the items are read twice: first to make the items, and again after the cities exist, to set
// where each item unlocks.
void FillWorld(ConfigData& config, const ConfigDataModel& model) {
  InitCollectionItems(config, model.CollectionItems);
  config.chests = MakeRecords<ChestData>(model.Chests);
  config.feeMultipliersData = As<FeeMultiplierData, FeeMultiplierBaseData>(MakeRecords<FeeMultiplierData>(model.FeeMultipliers));
  config.gameboardRewardsDataList = MakeRecords<GameboardRewardsData>(model.GameBoardRewards);
  config.gameModesData = MakeRecords<GameModeData>(model.GameModes);
  config.playerModesData = MakeRecords<PlayerModeData>(model.PlayerModes);
  config.playerModeGameModeRewardsDataList = MakeRecords<PlayerModeGameModeRewardsData>(model.PlayerModeGameModeRewards);
  config.roomGroupData = MakeRecords<RoomGroupData>(model.RoomGroups);
  config.roomsData = As<LudoRoomData, RoomData>(MakeRecords<LudoRoomData>(model.RoomCities));
  InitUnlocksAtRoom(model.CollectionItems);
  config.levelMap = MakeRecords<LevelUpData>(model.LevelUpDataModels);
  config.ResetFeaturesData();
}

// Needs a model whose ConfigModel is present, as it is dereferenced here. An absent list of races
// keeps the present races, while an empty one clears them.
void FillSettings(ConfigData& config, const ConfigDataModel& model) {
  InitCurrencyConfigs(config, model.CurrencyDataModels);
  config.SetEmbeddedFeatures(MakeRecords<FeatureData>(model.Features));
  InitRarityColorMap(config, model.RarityColors);
  InitConfigs(config, *model.ConfigModel);
  config.staticBots = MakeValues<BotData>(model.StaticBots);
  config.botPersonalities = MakeRecords<BotPersonalityData>(model.BotPersonalities);
  config.botReactionCategories = MakeValues<BotReactionCategoryData>(model.BotReactionCategories);
  config.multiplayerRegions = MakeValues<MultiplayerRegionData>(model.MultiplayerRegions);
  InitSection(config.socialRewardConfigData, model.ConfigModel->SocialConfig);
  if (!model.LeaderBoardConfigModels.IsAbsent()) config.leaderBoardConfigs = MakeRecords<LeaderBoardConfig>(model.LeaderBoardConfigModels);
}

void MakePlayable(ConfigDataModel& model) {
  // Leaving out comes before filling in, so that a section which loses its last entry here counts
  // as empty below and gets the packaged records.
  LeaveOutUnknownModes(model);
  LeaveOutUnknownCities(model);
  LeaveOutUnknownRewards(model);
  std::shared_ptr<ConfigDataModel> packaged;
  // Reads the packaged document when it is first needed and keeps it for the later sections, so
  // the warning is logged once however many sections are lacking. A complete configuration never
  // causes the reading.
  auto builtIn = [&]() -> const ConfigDataModel& {
    if (packaged) return *packaged;
    Log::Warning("The configuration lacks sections; the built-in ones take their place");
    return *(packaged = ReadConfigDocument());
  };
  using Root = ConfigDataModel;
  // Goes by the descriptions of the fields, so a section that is marked as needed there is covered
  // without being named here. The calls below name further sections one by one.
  for (const Field& section : Root::Class().Fields())
    if (section.isNeeded && NestedRecords(model, section).empty()) SetNestedRecords(model, section, NestedRecords(builtIn(), section));
  TakeMissing<Root>(model, builtIn, &Root::RoomGroups, &Root::CurrencyDataModels, &Root::Features, &Root::RarityColors,
                    &Root::BotPersonalities, &Root::BotReactionCategories, &Root::DailyGiftDataModels);
  using Tuning = ConfigModel;
  // Does the same one level deeper. The lambda narrows the packaged document to its ConfigModel,
  // and still delays the reading until a section turns out to be missing.
  TakeMissing<Tuning>(
      *model.ConfigModel, [&]() -> const Tuning& { return *builtIn().ConfigModel; }, &Tuning::BotDiceWeightModifierConfig,
      &Tuning::TrainingMatchesConfigModel, &Tuning::GameplayEnjoymentConfigModel, &Tuning::BotReactionDelays,
      &Tuning::MultiplayerMatchConfig, &Tuning::MMPEvents, &Tuning::AdTimeConfig, &Tuning::DefaultCollectionItems, &Tuning::SocialConfig,
      &Tuning::ReferralConfig);
}

}  // namespace ludo
