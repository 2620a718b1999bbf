/*
 * Builds the configuration and the new player that the app has before loading, out of the packaged
 * model and the BuiltInContent record. MakeEmbeddedConfig fills one new ConfigData step by step:
 * looks, world, features, shared records, tuning. While it does so, a ConfigUnderConstruction
 * object is held, because records of the world look each other up in the current configuration.
 * MakeEmbeddedUser then picks its records by id out of a configuration that is already filled, and
 * shares them with it.
 */
#include "data/content/embedded_records.h"

#include "data/content/built_in_content.h"
#include "data/content/config_sections.h"
#include "data/enums/items.h"
#include "data/models/config_models.h"
#include "data/models/user_models.h"
#include "data/records/building.h"
#include "data/records/match_start.h"
#include "data/records/user_data.h"
#include "net/images/asset_management_service.h"
#include "platform/draw/sprite_library.h"
#include "platform/record/describe.h"

namespace ludo {

namespace {

// Makes records with pictures and colours. Each field is filled from the entry of the same name.
template <class T>
DataList<T> MakeLooks(const std::vector<BuiltInContent::Texts>& entries) {
  DataList<T> looks;
  for (const BuiltInContent::Texts& entry : entries) {
    auto look = std::make_shared<T>();
    look->id = entry.Get("id");
    // The type of a field decides how its text is read: as the id of a picture or as a colour.
    // Fields of other types are passed over, and the id is set separately above. The casts below
    // depend on these type checks, so a new kind of field needs its own check and matching cast.
    for (const Field& field : T::Class().Fields()) {
      if (field.type == &TypeOf<SpritePtr>())
        *static_cast<SpritePtr*>(field.In(*look)) = SpriteLibrary::Packaged().Get(entry.Get(field.name));
      else if (field.type == &TypeOf<Color>())
        *static_cast<Color*>(field.In(*look)) = ReadColor(entry.Get(field.name));
    }
    looks.push_back(look);
  }
  return looks;
}

void FillLooks(ConfigData& config, const BuiltInContent& builtIn) {
  SpriteLibrary& pictures = SpriteLibrary::Packaged();
  config.playerColorAssets = MakePlayerColorAssets(builtIn);
  config.simpleColors = MakeSimpleColors(builtIn);
  config.avatarUrls = builtIn.avatarUrls;
  // There may be no image service, and then the hosts are not registered; the other looks don't
  // depend on it.
  if (auto* images = AssetManagementService::Instance())
    for (const std::string& host : builtIn.accountPictureHosts) images->TrustHostOf(host);
  config.noAvatar = pictures.Get(builtIn.noAvatar);
  config.defaultAvatarForBot = pictures.Get(builtIn.defaultAvatarForBot);
  for (const auto& [type, color] : builtIn.currencyColorMap) config.currencyColorMap[type] = ReadColor(color);
  config.citiesSkeletalAnimationsMap = builtIn.citiesSkeletalAnimationsMap;
  for (const auto& [city, picture] : builtIn.citiesLockedImagesMap) config.citiesLockedImagesMap[city] = pictures.Get(picture);
  config.chestSkeletalSkinMap = builtIn.chestSkeletalSkinMap;
  config.defaultChestSkinName = builtIn.defaultChestSkinName;
}

// Searches depth first: all that is nested in a feature comes before its next neighbour, and the
// first match wins. The result points into the model's own records, so it must not outlive them.
// Null means that no feature has the id.
const FeatureDataModel* FindFeature(const RecordList<FeatureDataModel>& features, const std::string& id) {
  for (const auto& feature : features) {
    if (!feature) continue;
    if (feature->Id == id) return feature.get();
    if (const FeatureDataModel* nested = FindFeature(feature->SubFeatures, id)) return nested;
  }
  return nullptr;
}

void FillFeatures(ConfigData& config, const BuiltInContent& builtIn, const RecordList<FeatureDataModel>& models) {
  // One body serves features of different classes, as T follows from the pointer that is passed
  // in. The record is stored and has its id before its description is looked up.
  auto make = [&]<class T>(std::shared_ptr<T>& feature, const std::string& id) {
    feature = std::make_shared<T>();
    feature->id = id;
    // The qualified call below runs the Init of FeatureData itself, even for a class that has its
    // own version.
    if (const FeatureDataModel* model = FindFeature(models, id))
      feature->FeatureData::Init(*model);
    else
      ReportDataError("The built-in feature " + id + " is not described");
  };
  for (const std::string& id : builtIn.navigationBarFeatures) make(config.navigationBarFeatures.emplace_back(), id);
  for (const std::string& id : builtIn.playerProfileViewFeatures) make(config.playerProfileViewFeatures.emplace_back(), id);
  // These two refer to records of the lists filled just above, not to new ones, so the lists have
  // to come first.
  config.navigationBarFeature = FindById(config.navigationBarFeatures, builtIn.navigationBarFeature);
  config.playerProfileFeature = FindById(config.playerProfileViewFeatures, builtIn.playerProfileFeature);
  make(config.diceCollectionFeature, builtIn.diceCollectionFeature);
  make(config.tokenCollectionFeature, builtIn.tokenCollectionFeature);
  make(config.keyCollectionFeature, builtIn.keyCollectionFeature);
  make(config.emojiCollectionFeature, builtIn.emojiCollectionFeature);
  make(config.shopFeatureData, builtIn.shopFeatureData);
  make(config.leaderBoardUnlockData, builtIn.leaderBoardUnlockData);
}

// Gives the shared records an id and a place in a section of the configuration. When records are copied, their references are found again
// by these ids.
void CollectSharedRecords(ConfigData& config) {
  // NewItem makes exactly these two kinds as SkinnedCollectionItemData, which is what makes the
  // static cast below valid. Adding another kind here requires the same class there.
  for (CollectionItemType type : {CollectionItemType::Dice, CollectionItemType::Token}) {
    for (const auto& item : config.collectionItemsData[type]) {
      auto skinned = std::static_pointer_cast<SkinnedCollectionItemData>(item);
      skinned->InitSkinId(item->id);
      config.collectionItemSkins.push_back(skinned->skin);
    }
  }
  // The chests of levels and cities join the common list before the loop over all chests, so that
  // their rewards get ids too.
  for (const auto& level : config.levelMap) config.chests.insert(config.chests.end(), level->chests.begin(), level->chests.end());
  for (const auto& city : config.roomsData)
    if (city->unlockReward) config.chests.push_back(city->unlockReward);
  for (const auto& chest : config.chests) {
    for (const auto& reward : chest->fixedRewards) {
      // The number counts the rewards of all chests so far, so it never repeats, even if two
      // chests have the same id. When the list starts empty, two rewards in chest c1 and one in c2
      // become c1/0, c1/1 and c2/2.
      reward->id = chest->id + "/" + std::to_string(config.rewardsData.size());
      config.rewardsData.push_back(reward);
    }
  }
  for (const auto& mode : config.gameModesData) config.gameLogicSetups.push_back(mode->GameLogicSetup);
}

void FillTuning(ConfigData& config, const BuiltInContent& builtIn, const ConfigDataModel& model) {
  config.smartAnswerPossibilityPercentage = builtIn.smartAnswerPossibilityPercentage;
  config.minPlayFastTurnDepletionPercentage = builtIn.minPlayFastTurnDepletionPercentage;
  config.maxPlayFastTurnDepletionPercentage = builtIn.maxPlayFastTurnDepletionPercentage;
  config.phrasesForMirrorAnswer = builtIn.phrasesForMirrorAnswer;
  config.leaderboardVariant = builtIn.leaderboardVariant;
  config.hasBotPersonality = builtIn.hasBotPersonality;
  config.isBannerOnTop = builtIn.isBannerOnTop;
  config.useSimpleBoard = builtIn.useSimpleBoard;
  config.hasPreDeployedTokens = builtIn.hasPreDeployedTokens;
  config.preDeployedTokenBigShift = builtIn.preDeployedTokenBigShift;
  config.botPersonalities = MakeRecords<BotPersonalityData>(model.BotPersonalities);
  config.leaderBoardConfigs = MakeRecords<LeaderBoardConfig>(model.LeaderBoardConfigModels);
  if (!model.ConfigModel) return;
  // SetConfigs receives a model in which only the chat, the shop and OnlyBots are set, so the
  // other packaged settings don't come in this way. The action delays and the settings for chest
  // videos are taken over separately below.
  ConfigModel known;
  known.ChatConfig = model.ConfigModel->ChatConfig;
  known.ShopConfig = model.ConfigModel->ShopConfig;
  known.OnlyBots = model.ConfigModel->OnlyBots;
  config.SetConfigs(known);
  if (known.ChatConfig) config.chatQuickTexts = MakeRecords<ChatQuickTextData>(known.ChatConfig->ChatQuickTexts);
  config.aiActionDelays = MakeRecords<AIActionDelayData>(model.ConfigModel->AIActionDelaysRanges);
  if (!model.ConfigModel->ChestVideoRewardsSettings) return;
  config.chestVideoRewardSettingsData = std::make_shared<ChestVideoRewardSettingsData>();
  config.chestVideoRewardSettingsData->Init(*model.ConfigModel->ChestVideoRewardsSettings);
}

}  // namespace

std::shared_ptr<ConfigData> MakeEmbeddedConfig(const ConfigDataModel& model, const BuiltInContent& builtIn) {
  auto config = std::make_shared<ConfigData>();
  // Has to live until the function returns, as it makes the unfinished `config` the one in which
  // the records find each other.
  ConfigUnderConstruction construction(config);
  FillLooks(*config, builtIn);
  FillWorld(*config, model);
  FillFeatures(*config, builtIn, model.Features);
  // Needs the items, levels, cities and modes that FillWorld has made; run earlier, it would find
  // nothing to collect.
  CollectSharedRecords(*config);
  FillTuning(*config, builtIn, model);
  return config;
}

DataList<PlayerColorAssets> MakePlayerColorAssets(const BuiltInContent& builtIn) {
  return MakeLooks<PlayerColorAssets>(builtIn.playerColorAssets);
}

DataList<SimpleColorPalette> MakeSimpleColors(const BuiltInContent& builtIn) { return MakeLooks<SimpleColorPalette>(builtIn.simpleColors); }

std::shared_ptr<UserData> MakeEmbeddedUser(const ConfigDataModel& model, const std::shared_ptr<ConfigData>& config) {
  // FindConfiguredItem below isn't told which configuration to search, so `config` has to be the
  // current one while the player is made.
  ConfigUnderConstruction construction(config);
  auto user = std::make_shared<UserData>();
  // Without a starting state in the model, the result is a player with default values, not null.
  if (!model.UserStartingDataModel) return user;
  const UserDataModel& start = *model.UserStartingDataModel;
  user->userAvatarUrl = Text(start.UserAvatarUrl);
  user->isAvatarEmbedded = start.IsAvatarEmbedded;
  user->exp = start.Exp;
  user->coins = start.Coins;
  user->gems = start.Gems;
  user->level = start.Level;
  // An id without a city in `config` is skipped and the order is kept, so the last city that was
  // found becomes lastUnlockedRoom. With the ids a, b and x, where x is not found, that is b.
  for (const std::string& id : start.UnlockedRooms)
    if (auto room = FindById(config->roomsData, id)) user->unlockedRooms.push_back(room);
  if (!user->unlockedRooms.empty()) user->lastUnlockedRoom = user->unlockedRooms.back();
  // An entry joins the shared item record with the player's own values from the model. An item
  // that the configuration doesn't have gets no entry.
  auto fill = [](UserData::CollectionList& entries, const RecordList<UserCollectionItemModel>& models) {
    for (const auto& item : models)
      if (auto record = item ? FindConfiguredItem(Text(item->CollectionItemDataId)) : nullptr)
        entries.push_back(std::make_shared<UserCollectionItemData>(record, *item));
  };
  fill(user->userKeyDatas, start.UserKeyDataModels);
  fill(user->userDiceDatas, start.UserDiceDataModels);
  fill(user->userTokenDatas, start.UserTokenDataModels);
  fill(user->userEmojiDatas, start.UserEmojiDataModels);
  return user;
}

}  // namespace ludo
