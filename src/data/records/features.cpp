/*
 * Fills features, game modes, player modes and stakes from their models, copies them for a new
 * configuration, and counts the numbers on their badges. Each Init of a derived type takes the
 * common part first, because the picture can be preloaded only once its address is set. The Clone
 * methods look up rules and chests by id in the current configuration, so those sections must be
 * copied earlier. Sub-features are linked last, by UpdateEmbeddedReferences, when all features
 * exist.
 */
#include "data/records/features.h"

#include <numeric>

#include "data/data_manager.h"
#include "data/enums/items.h"
#include "data/enums/modes.h"
#include "data/models/mode_models.h"
#include "data/records/building.h"
#include "data/records/match_start.h"
#include "data/records/rooms.h"
#include "data/records/user_data.h"
#include "platform/record/describe.h"

namespace ludo {

// The badge number newFeaturesCount is not a stored field, so a copy doesn't take it over.
LUDO_FIELDS(FeatureData, Data) {
  return {FIELD(featureName),  FIELD(displayName), FIELD(featureImageUrl), FIELD(featureColor),  FIELD(visibleUnlock),
          FIELD(previewLevel), FIELD(unlockLevel), FIELD(subFeatures),     FIELD(isIconEmbedded)};
}

LUDO_FIELDS(CollectionFeatureData, FeatureData) { return {FIELD(userCollectionItemDatas)}; }

LUDO_FIELDS(ShopFeatureData, FeatureData) { return {FIELD(dailyGiftDatas)}; }

LUDO_FIELDS(LeaderBoardUnlockData, FeatureData) { return {}; }

LUDO_FIELDS(GameModeGoalData, AData) { return {FIELD(Type), FIELD(ImgUrl), FIELD(Text), FIELD(isEmbeded)}; }

LUDO_FIELDS(GameModeData, FeatureData) {
  return {FIELD(ModeDescription), FIELD(IsDefault),        FIELD(GameModeType), FIELD(GameLogicSetup),       FIELD(Order),
          FIELD(Hints),           FIELD(MatchMakingHints), FIELD(GoalDatas),    FIELD(MatchesWithGolasCount)};
}

LUDO_FIELDS(PlayerModeData, FeatureData) { return {FIELD(playerModeType), FIELD(playerModeGroup), FIELD(isDefault), FIELD(order)}; }

LUDO_FIELDS(FeeMultiplierBaseData, FeatureData) { return {FIELD(multiplierCoef), FIELD(Colors)}; }

LUDO_FIELDS(FeeMultiplierData, FeeMultiplierBaseData) { return {FIELD(chest), FIELD(prizedPlaceRewardsData), FIELD(ColorsList)}; }

void FeatureData::Init(const FeatureDataModel& model) {
  id = Text(model.Id);
  featureName = Text(model.FeatureName);
  displayName = Text(model.DisplayName);
  featureImageUrl = Text(model.FeatureImageUrl);
  featureColor = ReadColor(model.FeatureColorHex);
  visibleUnlock = model.VisibleUnlock;
  previewLevel = model.PreviewLevel;
  unlockLevel = model.UnlockLevel;
  isIconEmbedded = model.IsIconEmbedded;
  // Appends to the list, so a second Init on the same record would add the sub-features again.
  for (auto& feature : MakeRecords<FeatureData>(model.SubFeatures)) subFeatures.push_back(feature);
}

int FeatureData::GetNewFeaturesCount() const {
  // The feature's own number counts only while it has no sub-features. With sub-features that
  // report 2, 0 and 3 the result is 5, whatever newFeaturesCount holds.
  if (subFeatures.empty()) return newFeaturesCount;
  return std::accumulate(subFeatures.begin(), subFeatures.end(), 0,
                         [](int sum, const auto& feature) { return sum + feature->GetNewFeaturesCount(); });
}

// Needs a current configuration. The search covers just the features that FeaturesData gathers,
// and the order of those found is kept.
void FeatureData::UpdateEmbeddedReferences() {
  std::shared_ptr<ConfigData> config = CurrentConfig();
  DataList<FeatureData> found;
  for (const auto& feature : subFeatures)
    if (auto copy = FindById(config->FeaturesData(), feature->id)) found.push_back(copy);
  subFeatures = std::move(found);
}

// The id and isIconEmbedded stay untouched. Sub-features are matched by id and changed in place;
// none are added or removed.
void FeatureData::SetFeatureProperties(const FeatureData& other) {
  featureName = other.featureName;
  displayName = other.displayName;
  featureImageUrl = other.featureImageUrl;
  featureColor = other.featureColor;
  visibleUnlock = other.visibleUnlock;
  previewLevel = other.previewLevel;
  unlockLevel = other.unlockLevel;
  for (const auto& feature : subFeatures)
    if (auto match = FindById(other.subFeatures, feature->id)) feature->SetFeatureProperties(*match);
}

int CollectionFeatureData::GetNewFeaturesCount() const {
  if (!userCollectionItemDatas) return 0;
  return static_cast<int>(
      std::ranges::count_if(*userCollectionItemDatas, [](const auto& entry) { return entry->state == CollectionItemState::ReadyToClaim; }));
}

void ShopFeatureData::Init(const RecordList<DailyGiftData>& gifts) {
  // The first list that is present wins. An absent one changes nothing, so a later call can still
  // set the gifts.
  if (dailyGiftDatas.IsAbsent()) dailyGiftDatas = gifts;
}

int ShopFeatureData::GetNewFeaturesCount() const {
  DataManager* manager = DataManager::Instance();
  if (!manager || !manager->userData || !manager->configData) return 0;
  // Fetched on the first count that finds a player and a configuration, which is why the field is
  // mutable in this const method.
  if (dailyGiftDatas.IsAbsent()) dailyGiftDatas = manager->configData->dailyGiftsData;
  const UserData& user = *manager->userData;
  if (user.DailyGiftRemainingTime() > 0) return 0;
  // Counts gifts for exactly the player's level, so a level that no gift names gives 0.
  return static_cast<int>(std::ranges::count_if(dailyGiftDatas, [&](const auto& gift) { return gift->userLevel == user.level; }));
}

void GameModeGoalData::Init(const GameModeGoalDataModel& model) {
  Type = static_cast<EGamePlayGoalsType>(model.GoalType);
  // The member Text hides the function of the same name here, hence the qualifier.
  Text = ludo::Text(model.Text);
  ImgUrl = ludo::Text(model.GoalImageUrl);
  isEmbeded = model.IsEmbedded;
}

void GameModeData::Init(const GameModeDataModel& model) {
  FeatureData::Init(model);
  GameModeType = static_cast<ludo::GameModeType>(model.GameModeType);
  ModeDescription = Text(model.Description);
  IsDefault = model.IsDefault;
  // Created even when the model has no rules, so a mode made from a model has a setup, then with
  // its default values.
  GameLogicSetup = std::make_shared<LudoGameLogicSetup>();
  if (model.GameLogicSetup) GameLogicSetup->Init(*model.GameLogicSetup);
  Order = model.Order;
  MatchesWithGolasCount = model.MatchesWithGolasCount;
  PreloadImage(featureImageUrl, isIconEmbedded);
  Hints = model.ModeHints.Get();
  MatchMakingHints = model.ModeMatchMakingHints.Get();
  GoalDatas = MakeRecords<GameModeGoalData>(model.Goals);
}

std::shared_ptr<Data> GameModeData::Clone() const {
  auto copy = std::static_pointer_cast<GameModeData>(Data::Clone());
  // Without this step the copy would share its setup with the original, and the rocket count set
  // by ConfigData::SetSkipTutorial would reach both.
  copy->GameLogicSetup =
      GameLogicSetup ? RecordCast<LudoGameLogicSetup>(FindConfigured(&ConfigData::gameLogicSetups, GameLogicSetup->id)) : nullptr;
  return copy;
}

void PlayerModeData::Init(const PlayerModeDataModel& model) {
  FeatureData::Init(model);
  playerModeType = static_cast<PlayerModeType>(model.PlayerModeType);
  playerModeGroup = static_cast<PlayerModeGroup>(model.PlayerModeGroup);
  isDefault = model.IsDefault;
  order = model.Order;
  PreloadImage(featureImageUrl, isIconEmbedded);
}

void FeeMultiplierBaseData::Init(const FeeMultiplierDataModel& model) {
  FeatureData::Init(model);
  multiplierCoef = model.MultiplierCoef;
  Colors = model.Colors.Get();
  // Stakes pass true here whatever isIconEmbedded says, unlike game modes and player modes.
  PreloadImage(featureImageUrl, true);
}

std::shared_ptr<Data> FeeMultiplierBaseData::Clone() const {
  // ConfigData's CloneAll stores the null for a plain stake in feeMultipliersData, and
  // FeaturesData then leaves it out.
  return dynamic_cast<const FeeMultiplierData*>(this) ? Data::Clone() : nullptr;
}

void FeeMultiplierData::Init(const FeeMultiplierBaseData& data, std::shared_ptr<ChestData> chestData,
                             RecordList<PrizedPlaceRewardData> prizedPlaceRewards) {
  // Set separately, because SetFeatureProperties leaves the id alone. Sharing the id lets a lookup
  // lead from the plain stake to this one. The colours go to ColorsList, while the inherited
  // Colors stays empty.
  id = data.id;
  SetFeatureProperties(data);
  multiplierCoef = data.multiplierCoef;
  chest = std::move(chestData);
  ColorsList = data.Colors;
  prizedPlaceRewardsData = std::move(prizedPlaceRewards);
  PreloadImage(featureImageUrl, true);
}

std::shared_ptr<Data> FeeMultiplierData::Clone() const {
  // The base method makes a real copy here, since the object is a FeeMultiplierData, so the result
  // can be used without a null check.
  auto copy = std::static_pointer_cast<FeeMultiplierData>(FeeMultiplierBaseData::Clone());
  copy->chest = chest ? FindConfigured(&ConfigData::chests, chest->id) : nullptr;
  return copy;
}

}  // namespace ludo
