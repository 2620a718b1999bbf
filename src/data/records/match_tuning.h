#pragma once

#include "data/records/data.h"
#include "platform/base/ordered_map.h"

namespace ludo {

struct GameplayEnjoymentConfigDataModel;
struct MultiplayerMatchConfigDataModel;
struct MultiplayerRegionDataModel;
struct RubberBandingConfigModel;
struct TrainingMatchesConfigDataModel;

// Dice that keep an ordinary match enjoyable. Rounds are counted from the start, multipliers change the weight of dice values.
struct GameplayEnjoymentConfig : Data {
  LUDO_RECORD(GameplayEnjoymentConfig)
  int TieBreakerStartRoundCount = 0;
  float TieBreakerBenefitMultiplier = 0, TieBreakerPenaltyMultiplier = 0, TieBreakerHighDiceMultiplier = 0;
  int MatchDebutLastRoundCount = 0;
  float MatchDebutBenefitMultiplier = 0, MatchDebutHighDiceMultiplier = 0;
  float SixesDeficiencyMultiplier = 0;  // while the seat has no token on the track

  void Init(const GameplayEnjoymentConfigDataModel& model);
};

// The player's first matches.
struct TrainingMatchesConfig : Data {
  LUDO_RECORD(TrainingMatchesConfig)
  // What the player rolls: match number, counted from 1, to turn number to value.
  OrderedMap<int, OrderedMap<int, int>> TrainingMatchesDiceValuesConfig;
  float TrainingMatchesDiceWeight = 0, TrainingMatchesHomeEntryDiceWeight = 0;
  int TrainingMatchesTieBreakerStartRound = 0, TrainingMatchesDebutEndRound = 0;  // instead of those of ordinary matches
  int HandHintShowMatchesCount = 0;                                               // nothing reads it
  float HandHintShowDelay = 0, TrainingMatchStartTime = 0;                        // seconds

  void Init(const TrainingMatchesConfigDataModel& model);
};

// When dice stop helping a seat that falls behind, for one player mode and game mode.
struct RubberBandingConfig : Data {
  LUDO_RECORD(RubberBandingConfig)
  std::string playerModeId, gameModeId;
  int deactivationTurnNumber = 0, deactivationCaptureNumber = 0;

  void Init(const RubberBandingConfigModel& model);
};

// A region of the rooms service.
struct MultiplayerRegionData {
  std::string id, region, hostedIn;
  std::string token;  // the service's name for it
  int order = 0;      // its number, with which the name of a friends' room begins

  void Init(const MultiplayerRegionDataModel& model);
};

// How the number that friends share to meet is made up.
struct MultiplayerMatchConfigData {
  std::string id;
  int digitsCountForRegionCodeInRoomName = 0, roomNameDigitsCount = 0;

  void Init(const MultiplayerMatchConfigDataModel& model);
};

}  // namespace ludo
