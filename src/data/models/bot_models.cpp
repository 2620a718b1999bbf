/*
 * Describes the records for bots, chat, dice tuning and room regions to the record layer. Each
 * block names a record with its base and returns a list that pairs its members with the keys they
 * have in the configuration data; a few members are listed without a key. Records nest by type: a
 * block names a list of other records, and the layout of the elements stands in their own block. A
 * changed key has to change in the data too, and a new member needs an entry here besides its
 * declaration.
 */
#include "data/models/bot_models.h"

#include "platform/record/describe.h"

namespace ludo {

LUDO_FIELDS(AIPlayerDataModel, DataModel) {
  return {
      FIELD(Name, "name"),
      FIELD(AvatarId, "avatarId"),
  };
}

// Picture() sets the avatar's address apart from ordinary text such as the player's name.
LUDO_FIELDS(BotDataModel, DataModel) {
  return {
      FIELD(PlayerName, "playerName"),
      FIELD(AvatarUrl, "avatarUrl").Picture(),
  };
}

// The reaction weights have two members: BotReactions, the map with a key, and BotReactionsJson,
// the text form, which is listed without one. PersonalityType is a plain int, so it can hold a
// number that is no member of EBotPersonalityType; check the range before casting it.
LUDO_FIELDS(BotPersonalityDataModel, DataModel) {
  return {
      FIELD(SymbolDelay, "symbolDelay"),
      FIELD(CustomTextMaxDelay, "customTextMaxDelay"),
      FIELD(SilenceIntervalStart, "silenceIntervalStart"),
      FIELD(SilenceIntervalEnd, "silenceIntervalEnd"),
      FIELD(AfterResponseActionDelayStart, "afterResponseActionDelayStart"),
      FIELD(AfterResponseActionDelayEnd, "afterResponseActionDelayEnd"),
      FIELD(BotReactions, "botReactions"),
      FIELD(BotReactionsJson),
      FIELD(PersonalityType, "personalityType"),
      FIELD(Weight, "weight"),
  };
}

// The base is Record and not DataModel, as in the struct, because these weights live inside a
// personality's map.
LUDO_FIELDS(BotReactionWeightDataModel, Record) {
  return {
      FIELD(General, "general"),
      FIELD(Spam, "spam"),
      FIELD(Non, "non"),
  };
}

// Top of a three-level tree: a category holds groups, a group holds reactions, and a reaction
// holds the id of what is shown. The numbers on this level apply to the whole category, whichever
// group is drawn.
LUDO_FIELDS(BotReactionCategoryDataModel, DataModel) {
  return {
      FIELD(MaximumNumberOfReplies, "maximumNumberOfReplies"),
      FIELD(Delay, "delay"),
      FIELD(Category, "category"),
      FIELD(BotReactionGroups, "botReactionGroups"),
  };
}

// The key "botReactions" also occurs in a personality, but there it holds a map of weights and
// here a list of reactions. Data for one doesn't fit the other.
LUDO_FIELDS(BotReactionGroupDataModel, DataModel) {
  return {
      FIELD(Weight, "weight"),
      FIELD(BotReactions, "botReactions"),
  };
}

// Type holds 0 for Emoji or 1 for CustomText. A new record starts at 0, so it counts as an emoji
// until Type is set.
LUDO_FIELDS(BotReactionDataModel, DataModel) {
  return {
      FIELD(Type, "type"),
      FIELD(ReactionId, "reactionId"),
  };
}

// Weight is a float here, while the Weight of a reaction group is a whole number.
LUDO_FIELDS(BotReactionDelayDataModel, DataModel) {
  return {
      FIELD(Start, "start"),
      FIELD(End, "end"),
      FIELD(Weight, "weight"),
  };
}

// The two percentages are ints, so a chance of 12.5 percent can't be held, while the delays can be
// fractions of a second.
LUDO_FIELDS(AIActionDelayDataModel, DataModel) {
  return {
      FIELD(DelayRangeId, "delayRangeId"),
      FIELD(GeneralPossibilityPercentage, "generalPossibilityPercentage"),
      FIELD(FirstActionPossibilityPercentage, "firstActionPossibilityPercentage"),
      FIELD(MinDelayTime, "minDelayTime"),
      FIELD(MaxDelayTime, "maxDelayTime"),
  };
}

// Two kinds of tuning share this record: the entries up to tutorialEstimatedStartTime, and from
// there on those for rubber banding. Its enabling and disabling differences are separate values,
// so the help can start at one gap in score and end at another.
LUDO_FIELDS(BotDiceWeightModifierConfigModel, DataModel) {
  return {
      FIELD(DefaultValue, "defaultValue"),
      FIELD(MinWeight, "minWeight"),
      FIELD(MaxWeight, "maxWeight"),
      FIELD(IncreaseValue, "increaseValue"),
      FIELD(DecreaseValue, "decreaseValue"),
      FIELD(ReducedValue, "reducedValue"),
      FIELD(ReducedValueMatchesCount, "reducedValueMatchesCount"),
      FIELD(EasyMatchesCount, "easyMatchesCount"),
      FIELD(EasyMatchesMinWeight, "easyMatchesMinWeight"),
      FIELD(EasyMatchesMaxWeight, "easyMatchesMaxWeight"),
      FIELD(AwayResetHours, "awayResetHours"),
      FIELD(SmartBotProbabilityPercent, "smartBotProbabilityPercent"),
      FIELD(TutorialEstimatedStartTime, "tutorialEstimatedStartTime"),
      FIELD(RubberBandingEnableScoreDifference, "rubberBandingEnableScoreDifference"),
      FIELD(RubberBandingDisableScoreDifference, "rubberBandingDisableScoreDifference"),
      FIELD(RubberBandingDiceThrowNumber, "rubberBandingDiceThrowNumber"),
      FIELD(RubberBandingBonusWeight, "rubberBandingBonusWeight"),
      FIELD(ReverseRubberBandingPenaltyCoef, "reverseRubberBandingPenaltyCoef"),
      FIELD(ReverseRubberBandingHomeEnterPenaltyCoef, "reverseRubberBandingHomeEnterPenaltyCoef"),
      FIELD(RubberBandingOpenHomeBonusScore, "rubberBandingOpenHomeBonusScore"),
      FIELD(RubberBandingFinishColumnBonusScore, "rubberBandingFinishColumnBonusScore"),
  };
}

// ConfigDataModel also has a member ChatQuickTexts, but under the key "quickTexts". The two lists
// are separate, so a change to one leaves the other as it is.
LUDO_FIELDS(ChatConfigModel, DataModel) {
  return {
      FIELD(BubbleVisibilityDuration, "bubbleVisibilityDuration"),
      FIELD(LetterMaxCount, "letterMaxCount"),
      FIELD(UnreadMessageCount, "unreadMessageCount"),
      FIELD(LettersMaxCountBubble, "lettersMaxCountBubble"),
      FIELD(BlockingMessageCount, "blockingMessageCount"),
      FIELD(BlockingRequiredTime, "blockingRequiredTime"),
      FIELD(BlockingDuration, "blockingDuration"),
      FIELD(ChatQuickTexts, "chatQuickTexts"),
  };
}

LUDO_FIELDS(ChatQuickTextsModel, DataModel) {
  return {
      FIELD(ShowInChat, "showInChat"),
      FIELD(TextKey, "textKey"),
      FIELD(TextValue, "textValue"),
  };
}

// The key of the dice values has its words in another order than the member, so don't derive one
// from the other. The outer number of the map is the match and the inner one the turn: 2, then 3,
// with the value 6 means a 6 in turn 3 of match 2.
LUDO_FIELDS(TrainingMatchesConfigDataModel, DataModel) {
  return {
      FIELD(TrainingMatchesDiceValuesConfig, "trainingMatchesConfigDiceValues"),
      FIELD(TrainingMatchesDiceValuesConfigJson),
      FIELD(TrainingMatchesDiceWeight, "trainingMatchesDiceWeight"),
      FIELD(TrainingMatchesHomeEntryDiceWeight, "trainingMatchesHomeEntryDiceWeight"),
      FIELD(TrainingMatchesTieBreakerStartRound, "trainingMatchesTieBreakerStartRound"),
      FIELD(TrainingMatchesDebutEndRound, "trainingMatchesDebutEndRound"),
      FIELD(HandHintShowMatchesCount, "handHintShowMatchesCount"),
      FIELD(HandHintShowDelay, "handHintShowDelay"),
      FIELD(TrainingMatchStartTime, "trainingMatchStartTime"),
  };
}

// The multipliers start at 0 and not at the neutral 1, so the data has to give a value for each of
// them.
LUDO_FIELDS(GameplayEnjoymentConfigDataModel, DataModel) {
  return {
      FIELD(TieBreakerStartRoundCount, "tieBreakerStartRoundCount"),
      FIELD(TieBreakerBenefitMultiplier, "tieBreakerBenefitMultiplier"),
      FIELD(TieBreakerPenaltyMultiplier, "tieBreakerPenaltyMultiplier"),
      FIELD(TieBreakerHighDiceMultiplier, "tieBreakerHighDiceMultiplier"),
      FIELD(MatchDebutLastRoundCount, "matchDebutLastRoundCount"),
      FIELD(MatchDebutBenefitMultiplier, "matchDebutBenefitMultiplier"),
      FIELD(MatchDebutHighDiceMultiplier, "matchDebutHighDiceMultiplier"),
      FIELD(SixesDeficiencyMultiplier, "sixesDeficiencyMultiplier"),
  };
}

LUDO_FIELDS(RubberBandingConfigModel, DataModel) {
  return {
      FIELD(PlayerModeId, "playerModeId"),
      FIELD(GameModeId, "gameModeId"),
      FIELD(DeactivationTurnNumber, "deactivationTurnNumber"),
      FIELD(DeactivationCaptureNumber, "deactivationCaptureNumber"),
  };
}

// The configuration holds these under "photonRegions" and, unlike the game modes, doesn't declare
// that list as sorted by Order. Code that needs the regions in order shouldn't rely on their
// position.
LUDO_FIELDS(MultiplayerRegionDataModel, DataModel) {
  return {
      FIELD(Region, "region"),
      FIELD(HostedIn, "hostedIn"),
      FIELD(Token, "token"),
      FIELD(Order, "order"),
  };
}

LUDO_FIELDS(MultiplayerMatchConfigDataModel, DataModel) {
  return {
      FIELD(DigitsCountForRegionCodeInRoomName, "digitsCountForRegionCodeInRoomName"),
      FIELD(RoomNameDigitsCount, "roomNameDigitsCount"),
  };
}

}  // namespace ludo
