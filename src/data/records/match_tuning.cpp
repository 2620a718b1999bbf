/*
 * Fills settings records for dice weighting, first matches and online rooms from the models that
 * carry the configuration. Each Init copies its model member by member, without checking ranges or
 * combining values, so a record holds just what its model had. Three of the records derive from
 * Data and have a field list; the two multiplayer records are plain structs with an id of their
 * own.
 */
#include "data/records/match_tuning.h"

#include "data/models/bot_models.h"
#include "data/records/building.h"
#include "platform/record/describe.h"

namespace ludo {

LUDO_FIELDS(GameplayEnjoymentConfig, Data) { return {}; }

LUDO_FIELDS(TrainingMatchesConfig, Data) { return {}; }

// The two mode ids tell which matches an entry is for, and the two numbers are its limits. Init
// leaves the id inherited from Data alone, so an entry has to be found by its pair of modes.
LUDO_FIELDS(RubberBandingConfig, Data) {
  return {FIELD(playerModeId), FIELD(gameModeId), FIELD(deactivationTurnNumber), FIELD(deactivationCaptureNumber)};
}

void GameplayEnjoymentConfig::Init(const GameplayEnjoymentConfigDataModel& model) {
  TieBreakerStartRoundCount = model.TieBreakerStartRoundCount;
  TieBreakerBenefitMultiplier = model.TieBreakerBenefitMultiplier;
  TieBreakerPenaltyMultiplier = model.TieBreakerPenaltyMultiplier;
  TieBreakerHighDiceMultiplier = model.TieBreakerHighDiceMultiplier;
  MatchDebutLastRoundCount = model.MatchDebutLastRoundCount;
  MatchDebutBenefitMultiplier = model.MatchDebutBenefitMultiplier;
  MatchDebutHighDiceMultiplier = model.MatchDebutHighDiceMultiplier;
  SixesDeficiencyMultiplier = model.SixesDeficiencyMultiplier;
}

void TrainingMatchesConfig::Init(const TrainingMatchesConfigDataModel& model) {
  // The model keeps this table inside a wrapper, and Get() hands out the nested map. Key 2 and
  // then key 5 leads to the number rolled in turn 5 of match 2.
  TrainingMatchesDiceValuesConfig = model.TrainingMatchesDiceValuesConfig.Get();
  TrainingMatchesDiceWeight = model.TrainingMatchesDiceWeight;
  TrainingMatchesHomeEntryDiceWeight = model.TrainingMatchesHomeEntryDiceWeight;
  TrainingMatchesTieBreakerStartRound = model.TrainingMatchesTieBreakerStartRound;
  TrainingMatchesDebutEndRound = model.TrainingMatchesDebutEndRound;
  HandHintShowMatchesCount = model.HandHintShowMatchesCount;
  HandHintShowDelay = model.HandHintShowDelay;
  TrainingMatchStartTime = model.TrainingMatchStartTime;
}

void RubberBandingConfig::Init(const RubberBandingConfigModel& model) {
  playerModeId = Text(model.PlayerModeId);
  gameModeId = Text(model.GameModeId);
  deactivationTurnNumber = model.DeactivationTurnNumber;
  deactivationCaptureNumber = model.DeactivationCaptureNumber;
}

void MultiplayerRegionData::Init(const MultiplayerRegionDataModel& model) {
  id = Text(model.Id);
  region = Text(model.Region);
  hostedIn = Text(model.HostedIn);
  token = Text(model.Token);
  order = model.Order;
}

void MultiplayerMatchConfigData::Init(const MultiplayerMatchConfigDataModel& model) {
  id = Text(model.Id);
  digitsCountForRegionCodeInRoomName = model.DigitsCountForRegionCodeInRoomName;
  roomNameDigitsCount = model.RoomNameDigitsCount;
}

}  // namespace ludo
