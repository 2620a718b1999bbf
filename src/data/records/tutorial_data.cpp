#include "data/records/tutorial_data.h"

#include "data/models/tutorial_models.h"
#include "data/records/building.h"
#include "platform/record/describe.h"

namespace ludo {

LUDO_FIELDS(TutorialTokenData, Data) { return {FIELD(tokenId), FIELD(playerSlotIndex), FIELD(positionId), FIELD(tileType)}; }

LUDO_FIELDS(TutorialFunctionalTileData, Data) {
  return {FIELD(functionalType), FIELD(value), FIELD(positionId), FIELD(tileType), FIELD(rewardType)};
}

LUDO_FIELDS(TutorialStepData, Data) { return {FIELD(stepName), FIELD(order)}; }

LUDO_FIELDS(TutorialData, Data) { return {FIELD(version), FIELD(tokens), FIELD(functionalTiles), FIELD(steps)}; }

void TutorialTokenData::Init(const TutorialTokenDataModel& model) {
  tokenId = model.TokenId;
  playerSlotIndex = model.PlayerSlotIndex;
  positionId = model.PositionId;
  tileType = EnumFromName<ETokenHolderType>(Text(model.TileType)).value_or(tileType);
}

void TutorialFunctionalTileData::Init(const TutorialFunctionalTileDataModel& model) {
  functionalType = EnumFromName<BoardTileActionType>(Text(model.FunctionalType)).value_or(functionalType);
  value = model.Value;
  positionId = model.PositionId;
  tileType = EnumFromName<ETokenHolderType>(Text(model.TileType)).value_or(tileType);
  rewardType = EnumFromName<RewardType>(Text(model.RewardType)).value_or(rewardType);
}

void TutorialStepData::Init(const TutorialStepDataModel& model) {
  id = Text(model.Id);
  stepName = Text(model.StepName);
  order = model.Order;
}

void TutorialData::Init(const TutorialDataModel& model) {
  version = model.Version;
  tokens = MakeRecords<TutorialTokenData>(model.Tokens);
  functionalTiles = MakeRecords<TutorialFunctionalTileData>(model.FunctionalTiles);
  steps = MakeRecords<TutorialStepData>(model.Steps);
}

}  // namespace ludo
