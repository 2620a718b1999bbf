#pragma once

#include "data/models/data_model.h"

namespace ludo {

struct BotReactionWeightDataModel;
struct BotReactionGroupDataModel;
struct BotReactionDataModel;
struct ChatQuickTextsModel;

// A name and a face for a simulated player.
struct AIPlayerDataModel : DataModel {
  LUDO_RECORD(AIPlayerDataModel)
  MaybeText Name;
  int AvatarId = 0;
};

// A fixed bot that the player can choose as an opponent.
struct BotDataModel : DataModel {
  LUDO_RECORD(BotDataModel)
  MaybeText PlayerName, AvatarUrl;
};

// How chatty a bot is. Delays are in seconds.
struct BotPersonalityDataModel : DataModel {
  LUDO_RECORD(BotPersonalityDataModel)
  float SymbolDelay = 0, CustomTextMaxDelay = 0, SilenceIntervalStart = 0, SilenceIntervalEnd = 0, AfterResponseActionDelayStart = 0,
        AfterResponseActionDelayEnd = 0;
  MaybeMap<int, std::shared_ptr<BotReactionWeightDataModel>> BotReactions;
  MaybeText BotReactionsJson;
  int PersonalityType = 0;  // EBotPersonalityType number
  float Weight = 0;
};

// How likely a personality reacts in one category of reactions. These records have no table of their own: the personality stores all of
// them as one text.
struct BotReactionWeightDataModel : Record {
  LUDO_RECORD(BotReactionWeightDataModel)
  int General = 0, Spam = 0, Non = 0;
};

// The reactions to one kind of event in a match.
struct BotReactionCategoryDataModel : DataModel {
  LUDO_RECORD(BotReactionCategoryDataModel)
  int MaximumNumberOfReplies = 0;
  float Delay = 0;
  int Category = 0;  // EBotReactionCategoryType number
  RecordList<BotReactionGroupDataModel> BotReactionGroups;
};

// A group of reactions. A bot that reacts draws first a group and then one reaction from it.
struct BotReactionGroupDataModel : DataModel {
  LUDO_RECORD(BotReactionGroupDataModel)
  int Weight = 0;
  RecordList<BotReactionDataModel> BotReactions;
};

// One reaction: an emoji or a text.
struct BotReactionDataModel : DataModel {
  LUDO_RECORD(BotReactionDataModel)
  int Type = 0;  // EBotReactionContentType number
  MaybeText ReactionId;
};

// A range of seconds before a reaction, and how likely it is.
struct BotReactionDelayDataModel : DataModel {
  LUDO_RECORD(BotReactionDelayDataModel)
  float Start = 0, End = 0, Weight = 0;
};

// A range of seconds before an automatic action, and how likely it is in percent.
struct AIActionDelayDataModel : DataModel {
  LUDO_RECORD(AIActionDelayDataModel)
  MaybeText DelayRangeId;
  int GeneralPossibilityPercentage = 0, FirstActionPossibilityPercentage = 0;
  float MinDelayTime = 0, MaxDelayTime = 0;
};

// Tuning of the bots' dice, and of the dice that help a player who falls behind (rubber banding).
struct BotDiceWeightModifierConfigModel : DataModel {
  LUDO_RECORD(BotDiceWeightModifierConfigModel)
  float DefaultValue = 0, MinWeight = 0, MaxWeight = 0, IncreaseValue = 0, DecreaseValue = 0, ReducedValue = 0;
  int ReducedValueMatchesCount = 0, EasyMatchesCount = 0;
  float EasyMatchesMinWeight = 0, EasyMatchesMaxWeight = 0, AwayResetHours = 0, SmartBotProbabilityPercent = 0,
        TutorialEstimatedStartTime = 0, RubberBandingEnableScoreDifference = 0, RubberBandingDisableScoreDifference = 0;
  int RubberBandingDiceThrowNumber = 0;
  float RubberBandingBonusWeight = 0, ReverseRubberBandingPenaltyCoef = 0, ReverseRubberBandingHomeEnterPenaltyCoef = 0;
  int RubberBandingOpenHomeBonusScore = 0, RubberBandingFinishColumnBonusScore = 0;
};

// Limits and quick texts of the chat.
struct ChatConfigModel : DataModel {
  LUDO_RECORD(ChatConfigModel)
  float BubbleVisibilityDuration = 0;
  int LetterMaxCount = 0, UnreadMessageCount = 0, LettersMaxCountBubble = 0, BlockingMessageCount = 0;
  float BlockingRequiredTime = 0, BlockingDuration = 0;
  RecordList<ChatQuickTextsModel> ChatQuickTexts;
};

// A ready text of the chat.
struct ChatQuickTextsModel : DataModel {
  LUDO_RECORD(ChatQuickTextsModel)
  bool ShowInChat = false;
  MaybeText TextKey, TextValue;
};

// Tuning of the training matches, with the dice values by match number and turn number.
struct TrainingMatchesConfigDataModel : DataModel {
  LUDO_RECORD(TrainingMatchesConfigDataModel)
  MaybeMap<int, OrderedMap<int, int>> TrainingMatchesDiceValuesConfig;
  MaybeText TrainingMatchesDiceValuesConfigJson;
  float TrainingMatchesDiceWeight = 0, TrainingMatchesHomeEntryDiceWeight = 0;
  int TrainingMatchesTieBreakerStartRound = 0, TrainingMatchesDebutEndRound = 0, HandHintShowMatchesCount = 0;
  float HandHintShowDelay = 0, TrainingMatchStartTime = 0;
};

// How dice are weighted to keep matches enjoyable.
struct GameplayEnjoymentConfigDataModel : DataModel {
  LUDO_RECORD(GameplayEnjoymentConfigDataModel)
  int TieBreakerStartRoundCount = 0;
  float TieBreakerBenefitMultiplier = 0, TieBreakerPenaltyMultiplier = 0, TieBreakerHighDiceMultiplier = 0;
  int MatchDebutLastRoundCount = 0;
  float MatchDebutBenefitMultiplier = 0, MatchDebutHighDiceMultiplier = 0, SixesDeficiencyMultiplier = 0;
};

// When the dice stop helping a player who falls behind (rubber banding), for one player mode and game mode.
struct RubberBandingConfigModel : DataModel {
  LUDO_RECORD(RubberBandingConfigModel)
  MaybeText PlayerModeId, GameModeId;
  int DeactivationTurnNumber = 0, DeactivationCaptureNumber = 0;
};

// A region of the realtime rooms service. Token is the service's own name for the region.
struct MultiplayerRegionDataModel : DataModel {
  LUDO_RECORD(MultiplayerRegionDataModel)
  MaybeText Region, HostedIn, Token;
  int Order = 0;
};

// How many digits the number has by which friends find each other's room.
struct MultiplayerMatchConfigDataModel : DataModel {
  LUDO_RECORD(MultiplayerMatchConfigDataModel)
  int DigitsCountForRegionCodeInRoomName = 0, RoomNameDigitsCount = 0;
};

}  // namespace ludo
