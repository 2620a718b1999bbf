#pragma once

#include "data/records/data.h"
#include "platform/base/ordered_map.h"

namespace ludo {

struct GameplayEnjoymentConfigDataModel;
struct MultiplayerMatchConfigDataModel;
struct MultiplayerRegionDataModel;
struct RubberBandingConfigModel;
struct TrainingMatchesConfigDataModel;

// How dice are weighted to keep an ordinary match enjoyable. Rounds are counted from the start of the match. Multipliers change the weight
// of dice values.
struct GameplayEnjoymentConfig : Data {
  LUDO_RECORD(GameplayEnjoymentConfig)
  int TieBreakerStartRoundCount = 0;
  float TieBreakerBenefitMultiplier = 0, TieBreakerPenaltyMultiplier = 0, TieBreakerHighDiceMultiplier = 0;
  int MatchDebutLastRoundCount = 0;
  float MatchDebutBenefitMultiplier = 0, MatchDebutHighDiceMultiplier = 0;
  float SixesDeficiencyMultiplier = 0;  // multiplies the weight of a six while the player has no token on the track

  void Init(const GameplayEnjoymentConfigDataModel& model);
};

// Settings of the player's first matches.
struct TrainingMatchesConfig : Data {
  LUDO_RECORD(TrainingMatchesConfig)
  // The numbers that the player rolls: by number of the match, counted from 1, and then by number of the turn.
  OrderedMap<int, OrderedMap<int, int>> TrainingMatchesDiceValuesConfig;
  float TrainingMatchesDiceWeight = 0, TrainingMatchesHomeEntryDiceWeight = 0;
  int TrainingMatchesTieBreakerStartRound = 0, TrainingMatchesDebutEndRound = 0;  // used in place of the rounds of GameplayEnjoymentConfig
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
  std::string token;  // the name that the rooms service has for this region
  int order = 0;      // the region's number; the name of a friends' room begins with it

  void Init(const MultiplayerRegionDataModel& model);
};

// How many digits the number has by which friends find each other's room.
struct MultiplayerMatchConfigData {
  std::string id;
  int digitsCountForRegionCodeInRoomName = 0, roomNameDigitsCount = 0;

  void Init(const MultiplayerMatchConfigDataModel& model);
};

}  // namespace ludo
