/*
 * Turns a fresh clone of the built-in configuration into an independent one, takes in loaded
 * sections, and answers queries about features, defaults and shop chests. After cloning,
 * UpdateEmbeddedReferences replaces the shared records by copies in dependency order and then
 * links what could not be linked while copying. The setters expect the sections they search to be
 * filled already: default items need the collectibles, bots need the avatar list, and the rocket
 * variant needs the game modes. FeaturesData gathers the features from several sections into a
 * cached list, which stays as it is until ResetFeaturesData drops it.
 */
#include "data/records/config_data.h"

#include "data/data_manager.h"
#include "data/enums/items.h"
#include "data/enums/match.h"
#include "data/enums/modes.h"
#include "data/enums/rewards.h"
#include "data/game_data.h"
#include "data/models/config_models.h"
#include "data/records/building.h"
#include "data/records/match_start.h"
#include "data/records/rooms.h"
#include "data/records/user_data.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/base/log.h"
#include "platform/record/describe.h"

namespace ludo {

// The fields that the built-in configuration has. All others stay empty until loading sets them.
LUDO_FIELDS(ConfigData, Data) {
  return {FIELD(playerColorAssets),
          FIELD(simpleColors),
          FIELD(avatarUrls),
          FIELD(noAvatar),
          FIELD(defaultAvatarForBot),
          FIELD(currencyColorMap),
          FIELD(citiesSkeletalAnimationsMap),
          FIELD(citiesLockedImagesMap),
          FIELD(chestSkeletalSkinMap),
          FIELD(defaultChestSkinName),
          FIELD(collectionItemsData),
          FIELD(collectionItemSkins),
          FIELD(rewardsData),
          FIELD(chests),
          FIELD(shopChestsData),
          FIELD(levelMap),
          FIELD(playerModesData),
          FIELD(gameModesData),
          FIELD(gameLogicSetups),
          FIELD(feeMultipliersData),
          FIELD(gameboardRewardsDataList),
          FIELD(playerModeGameModeRewardsDataList),
          FIELD(roomGroupData),
          FIELD(roomsData),
          FIELD(leaderBoardConfigs),
          FIELD(tutorialData),
          FIELD(playerProfileViewFeatures),
          FIELD(navigationBarFeatures),
          FIELD(playerProfileFeature),
          FIELD(navigationBarFeature),
          FIELD(diceCollectionFeature),
          FIELD(tokenCollectionFeature),
          FIELD(keyCollectionFeature),
          FIELD(emojiCollectionFeature),
          FIELD(shopFeatureData),
          FIELD(leaderBoardUnlockData),
          FIELD(chatBubbleVisibilityDuration),
          FIELD(chatLetterMaxCount),
          FIELD(chatNotificationsMaxCount),
          FIELD(chatBubbleLettersMaxCount),
          FIELD(chatBlockingMessageCount),
          FIELD(chatBlockingRequiredTime),
          FIELD(chatBlockingDuration),
          FIELD(chatQuickTexts),
          FIELD(aiPlayersData),
          FIELD(aiActionDelays),
          FIELD(botPersonalities),
          FIELD(hasBotPersonality),
          FIELD(onlyBots),
          FIELD(smartAnswerPossibilityPercentage),
          FIELD(phrasesForMirrorAnswer),
          FIELD(minPlayFastTurnDepletionPercentage),
          FIELD(maxPlayFastTurnDepletionPercentage),
          FIELD(useSimpleBoard),
          FIELD(hasPreDeployedTokens),
          FIELD(preDeployedTokenBigShift),
          FIELD(chestVideoRewardSettingsData),
          FIELD(isBannerOnTop),
          FIELD(loadingOverlayTimeout),
          FIELD(leaderboardVariant)};
}

namespace {

// Clone returns a Data pointer, so the copy is cast back to the type of the slot. A null slot
// stays null. A slot also becomes null when Clone itself returns null, as it does for a plain
// FeeMultiplierBaseData.
template <class T>
void CloneInto(std::shared_ptr<T>& record) {
  if (record) record = std::dynamic_pointer_cast<T>(record->Clone());
}

// Replaces the entries in place, so their positions and the length of the list stay the same, even
// where a copy is null.
template <class T>
void CloneAll(DataList<T>& list) {
  for (auto& record : list) CloneInto(record);
}

// Finds the counterpart of a record by id. After a list has been copied, this leads from the old
// record to its copy in that list.
template <class T>
std::shared_ptr<T> SameIn(const DataList<T>& list, const std::shared_ptr<T>& record) {
  return record ? FindById(list, record->id) : nullptr;
}

}  // namespace

void ConfigData::UpdateEmbeddedReferences() {
  // Keep this order: the records to which a section refers must be copied before that section.
  CloneAll(gameboardRewardsDataList);
  // Must come before gameModesData: GameModeData::Clone looks up its rules by id among the
  // configured ones, and would otherwise pick up the setup that is about to be replaced.
  CloneAll(gameLogicSetups);
  CloneAll(collectionItemSkins);
  for (auto& [type, items] : collectionItemsData) CloneAll(items);
  CloneAll(rewardsData);
  // Must come before feeMultipliersData, because FeeMultiplierData::Clone looks up its chest by id
  // in this list.
  CloneAll(chests);
  CloneAll(levelMap);
  CloneAll(playerModesData);
  CloneAll(gameModesData);
  CloneAll(feeMultipliersData);
  CloneAll(playerModeGameModeRewardsDataList);
  CloneAll(roomGroupData);
  CloneAll(roomsData);

  CloneAll(playerProfileViewFeatures);
  // Picked from the copied list instead of being cloned by itself. A separate clone would be a
  // second object with the same id, and changes to one would not show in the other.
  playerProfileFeature = SameIn(playerProfileViewFeatures, playerProfileFeature);
  CloneAll(navigationBarFeatures);
  navigationBarFeature = SameIn(navigationBarFeatures, navigationBarFeature);
  CloneInto(diceCollectionFeature);
  CloneInto(tokenCollectionFeature);
  CloneInto(keyCollectionFeature);
  CloneInto(emojiCollectionFeature);
  CloneInto(shopFeatureData);
  CloneInto(leaderBoardUnlockData);
  CloneAll(leaderBoardConfigs);

  // The collectibles were copied before the cities, so what they look up among the cities has to
  // wait for this second pass.
  for (auto& [type, items] : collectionItemsData)
    for (auto& item : items) item->UpdateEmbeddedReferences();
  // Drops any list gathered before the copying, since it would hold the old records. The loop
  // below builds a new one, and FeatureData::UpdateEmbeddedReferences reads that same list while
  // the loop walks it. So nothing called from the loop may reset it.
  ResetFeaturesData();
  for (const auto& feature : FeaturesData()) feature->UpdateEmbeddedReferences();
}

void ConfigData::SetKeysData(const DataList<KeyData>& keys) { collectionItemsData[CollectionItemType::Key] = {keys.begin(), keys.end()}; }

void ConfigData::SetRoomsData(DataList<RoomData> rooms) {
  roomsData = std::move(rooms);
  std::string storedId = PreferenceManager::GetRoom();
  // A stored id that no city has leaves the current city null here, and the next line then falls
  // back to the first city. If the list is empty too, there is no current city.
  if (!storedId.empty()) GameData::CurrentRoom() = FindById(roomsData, storedId);
  if (!GameData::CurrentRoom() && !roomsData.empty()) GameData::CurrentRoom() = roomsData.front();
}

void ConfigData::SetEmbeddedFeatures(const DataList<FeatureData>& features) {
  // Changes the configuration's own feature and leaves the described one alone. A feature without
  // a description keeps its properties, and a null feature counts as not described. The error is
  // logged only where a complaint is given, so the shop and the leaderboard may lack a description
  // silently.
  auto describe = [&](const std::shared_ptr<FeatureData>& feature, const char* complaint) {
    auto found = SameIn(features, feature);
    if (found) feature->SetFeatureProperties(*found);
    if (!found && complaint) Log::Error(complaint);
  };
  describe(playerProfileFeature, "Profile data is not described locally");
  for (const auto& feature : navigationBarFeatures) describe(feature, "Navigation item is not described locally");
  describe(shopFeatureData, nullptr);
  describe(leaderBoardUnlockData, nullptr);
}

void ConfigData::SetConfigs(const ConfigModel& model) {
  // Without a chat section, the chat keeps the limits it had.
  if (model.ChatConfig) {
    const ChatConfigModel& chat = *model.ChatConfig;
    chatBubbleVisibilityDuration = chat.BubbleVisibilityDuration;
    chatLetterMaxCount = chat.LetterMaxCount;
    chatNotificationsMaxCount = chat.UnreadMessageCount;
    chatBubbleLettersMaxCount = chat.LettersMaxCountBubble;
    chatBlockingMessageCount = chat.BlockingMessageCount;
    chatBlockingRequiredTime = chat.BlockingRequiredTime;
    chatBlockingDuration = chat.BlockingDuration;
  }
  BotCommonSkinWeight = model.BotCommonSkinsWeight;
  if (model.ShopConfig) loadingOverlayTimeout = model.ShopConfig->LoadingOverlayTimeout;
  IsFamiliarityPopUpEnabled = model.IsFamiliarityPopUpEnabled;
  onlyBots = model.OnlyBots;
}

void ConfigData::SetDefaultCollectionItems(const RecordList<DefaultCollectionItemsDataModel>& entries) {
  for (const auto& entry : entries) {
    // A null entry gets the type -1, under which no list is expected, so the check below skips it
    // before its item id is read.
    auto type = static_cast<CollectionItemType>(entry ? entry->CollectionItemType : -1);
    const DataList<CollectionItemData>* items = collectionItemsData.Find(type);
    // The cast gives null for an item without a skin, such as a key, and this null is stored as
    // the default of its type.
    if (items)
      defaultCollectionItemSkins[type] =
          std::dynamic_pointer_cast<SkinnedCollectionItemData>(FindById(*items, Text(entry->CollectionItemId)));
  }
}

void ConfigData::SetAiPlayers(const RecordList<AIPlayerDataModel>& models) {
  int count = static_cast<int>(avatarUrls.size());
  for (const auto& model : models) {
    if (!model) continue;
    if (count < model->AvatarId || model->AvatarId < 0 || count == 0)
      ReportDataError("Error - AI PLAYER - No Avatar URL matches index of: " + std::to_string(model->AvatarId) +
                      ", for AI player named: \"" + Text(model->Name) + "\"");
    // Wraps the id into the list, also from below zero. With 5 pictures, 7 becomes 2, and -1
    // becomes (-1 + 5) % 5 = 4; adding the count is needed because % keeps the sign in C++.
    // Without any pictures the url is empty, and the bot is added all the same.
    std::string url = count > 0 ? avatarUrls[static_cast<size_t>((model->AvatarId % count + count) % count)] : "";
    aiPlayersData.push_back(std::make_shared<PlayerData>());
    aiPlayersData.back()->Init(EPlayerType::AI, Text(model->Name), url, false);
  }
  // Looks at the whole list, not just at this call's models, so bots added earlier are enough to
  // avoid the report.
  if (aiPlayersData.empty()) ReportDataError("Error - Missing Ai Players in config data");
}

std::shared_ptr<CurrencyData> ConfigData::FindPack(const std::string& productId) const {
  return FindFirst(currenciesData, [&](const CurrencyData& pack) { return pack.productId == productId; });
}

void ConfigData::SetDailyGiftData(RecordList<DailyGiftData> gifts) {
  // The current gift still points into the former list, so it is chosen anew right after the
  // change.
  dailyGiftsData = std::move(gifts);
  SetCurrentDailyGiftData();
}

void ConfigData::SetCurrentDailyGiftData() {
  DataManager* manager = DataManager::Instance();
  int level = manager && manager->userData ? manager->userData->level : 0;
  currentDailyGiftData = FindFirst(dailyGiftsData, [&](const DailyGiftData& gift) { return gift.userLevel == level; });
  // A level without a gift of its own gets the last one in the list. With gifts for levels 1, 2
  // and 3, a player at level 7 gets that of level 3. The choice is not renewed by itself when the
  // level changes.
  if (!currentDailyGiftData && !dailyGiftsData.empty()) currentDailyGiftData = dailyGiftsData->back();
}

// Variant 0 clears both switches, 1 sets just the first, and 2 or more sets both.
void ConfigData::SetUseGameLoopingData(int variant) {
  IsGameLooping = variant > 0;
  BackToGameLobby = variant > 1;
}

void ConfigData::SetSkipTutorial(int variant) {
  // The rocket variant has to be singled out before the comparisons: as 3 is greater than 1, it
  // would otherwise turn on both switches. It leaves them as they are.
  if (variant != RocketABTestVersionValue) {
    IsSkipTutorial = variant > 0;
    IsAutomaticDice = variant > 1;
    return;
  }
  auto fastMode = FindFirst(gameModesData, [](const GameModeData& mode) { return mode.featureName == ZumvekGameModeName; });
  // Changes the setup in place, so everything that shares this setup sees the new count. Game
  // modes that are set after this call don't get it.
  if (fastMode && fastMode->GameLogicSetup) fastMode->GameLogicSetup->rocketSpotsCount = RocketSpotsCount;
}

const DataList<FeatureData>& ConfigData::FeaturesData() const {
  // The reference stays valid until ResetFeaturesData. Whoever replaces a section with features
  // has to call that, or this list goes on giving the old records.
  if (featuresData) return *featuresData;
  DataList<FeatureData> all;
  auto add = [&](const auto& list) { all.insert(all.end(), list.begin(), list.end()); };
  add(playerModesData);
  add(gameModesData);
  add(feeMultipliersData);
  add(playerProfileViewFeatures);
  add(navigationBarFeatures);
  add(DataList<FeatureData>{navigationBarFeature, diceCollectionFeature, tokenCollectionFeature, keyCollectionFeature,
                            emojiCollectionFeature, shopFeatureData, leaderBoardUnlockData});
  // Features that are not configured are null, and so are plain stakes after cloning. Callers use
  // the entries without a check.
  std::erase(all, nullptr);
  featuresData = std::make_shared<const DataList<FeatureData>>(std::move(all));
  return *featuresData;
}

void ConfigData::UpdateChestsInShop() {
  DataManager* manager = DataManager::Instance();
  std::shared_ptr<RoomData> room = manager && manager->userData ? manager->userData->lastUnlockedRoom : nullptr;
  shopChestsData = GetShopChestData(room ? room : GameData::CurrentRoom());
}

// Goes from the city to its four-player entry, then to the setup for the classic mode and its
// stakes. A missing link gives an absent list. If the setup exists but no chest is visible in the
// shop, the list is present and empty.
RecordList<ChestData> ConfigData::GetShopChestData(const std::shared_ptr<RoomData>& room) const {
  auto city = std::dynamic_pointer_cast<LudoRoomData>(room);
  auto classic = FindFirst(gameModesData, [](const GameModeData& mode) { return mode.displayName == DataManager::ClassicGameModeName; });
  if (!city || !classic) return {};
  auto rewards = FindFirst(city->playerModeGameModeRewardsDatas, [](const PlayerModeGameModeRewardsData& entry) {
    return entry.playerModeData && entry.playerModeData->playerModeType == PlayerModeType::FourPlayers;
  });
  // The key is the mode record itself, so the city's entry must refer to the same object that
  // gameModesData holds.
  auto setup = rewards ? rewards->gameModeConfigsDictionary.Get(classic) : nullptr;
  if (!setup) return {};
  auto chestsOfCity = RecordList<ChestData>::Empty();
  for (const auto& stake : setup->FeeMultipliers)
    if (stake->chest && stake->chest->visibleInShop) chestsOfCity.push_back(stake->chest);
  return chestsOfCity;
}

RecordList<CollectionItemData> ConfigData::GetRoomPossibleCollectionItems(const std::shared_ptr<RoomData>& room) const {
  RecordList<ChestData> chestsOfCity = GetShopChestData(room);
  if (chestsOfCity.empty()) return {};
  auto items = RecordList<CollectionItemData>::Empty();
  // The chests keep the order of the stakes, so this is the chest of the first stake whose chest
  // the shop shows.
  for (const auto& reward : chestsOfCity[0]->fixedRewards)
    if (reward->rewardType == RewardType::Collection) items.push_back(reward->collectionItem);
  return items;
}

std::shared_ptr<GameModeData> ConfigData::GetDefaultGameMode() const {
  return FindFirst(gameModesData, [](const GameModeData& mode) { return mode.IsDefault; });
}

std::shared_ptr<PlayerModeData> ConfigData::GetDefaultPlayerMode() const {
  // Both conditions are needed: a mode marked as default in another group is passed over.
  return FindFirst(playerModesData,
                   [](const PlayerModeData& mode) { return mode.playerModeGroup == PlayerModeGroup::Default && mode.isDefault; });
}

std::string ConfigData::GetDefaultGameModeName() const {
  const auto mode = GetDefaultGameMode();
  return mode ? mode->featureName : "";
}

}  // namespace ludo
