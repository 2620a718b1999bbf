/*
 * Turns the configured models of bots and of ready chat texts into the records that the game uses.
 * The Init methods copy plain numbers, turn missing texts into empty ones and cast numbers to
 * enums without checking them. Reactions are nested: a category's Init makes its groups through
 * MakeValues, and a group's Init makes its reactions in the same way. A personality can also be
 * cloned, so that one match can change it without touching the configuration.
 */
#include "data/records/bots.h"

#include "data/enums/chat.h"
#include "data/models/bot_models.h"
#include "data/records/building.h"
#include "platform/record/describe.h"

namespace ludo {

// The numbers that Init fills aren't listed here, so code that goes through the described fields
// doesn't meet them.
LUDO_FIELDS(BotDiceWeightModifierConfig, Data) { return {}; }

LUDO_FIELDS(AIActionDelayData, Data) {
  return {FIELD(delayRangeId), FIELD(generalPossibilityPercentage), FIELD(firstActionPossibilityPercentage), FIELD(minDelayTime),
          FIELD(maxDelayTime)};
}

LUDO_FIELDS(BotPersonalityData, Data) { return {}; }

LUDO_FIELDS(ChatQuickTextData, Data) { return {FIELD(showInChat), FIELD(textKey), FIELD(textValue)}; }

void BotData::Init(const BotDataModel& model) {
  Id = Text(model.Id);
  PlayerName = Text(model.PlayerName);
  AvatarUrl = Text(model.AvatarUrl);
}

// Copies member by member, so a new setting has no effect until it gets a line here too. The two
// match counts follow each other: with ReducedValueMatchesCount 3 and EasyMatchesCount 5, matches
// 1 to 3 are training matches and matches 4 to 8 are easy.
void BotDiceWeightModifierConfig::Init(const BotDiceWeightModifierConfigModel& model) {
  DefaultValue = model.DefaultValue;
  MinWeight = model.MinWeight;
  MaxWeight = model.MaxWeight;
  IncreaseValue = model.IncreaseValue;
  DecreaseValue = model.DecreaseValue;
  ReducedValue = model.ReducedValue;
  ReducedValueMatchesCount = model.ReducedValueMatchesCount;
  EasyMatchesCount = model.EasyMatchesCount;
  EasyMatchesMinWeight = model.EasyMatchesMinWeight;
  EasyMatchesMaxWeight = model.EasyMatchesMaxWeight;
  AwayResetHours = model.AwayResetHours;
  SmartBotProbabilityPercent = model.SmartBotProbabilityPercent;
  TutorialEstimatedStartTime = model.TutorialEstimatedStartTime;
  RubberBandingEnableScoreDifference = model.RubberBandingEnableScoreDifference;
  RubberBandingDisableScoreDifference = model.RubberBandingDisableScoreDifference;
  RubberBandingDiceThrowNumber = model.RubberBandingDiceThrowNumber;
  RubberBandingBonusWeight = model.RubberBandingBonusWeight;
  ReverseRubberBandingPenaltyCoef = model.ReverseRubberBandingPenaltyCoef;
  ReverseRubberBandingHomeEnterPenaltyCoef = model.ReverseRubberBandingHomeEnterPenaltyCoef;
  RubberBandingOpenHomeBonusScore = model.RubberBandingOpenHomeBonusScore;
  RubberBandingFinishColumnBonusScore = model.RubberBandingFinishColumnBonusScore;
}

void AIActionDelayData::Init(const AIActionDelayDataModel& model) {
  id = Text(model.Id);
  delayRangeId = Text(model.DelayRangeId);
  generalPossibilityPercentage = model.GeneralPossibilityPercentage;
  firstActionPossibilityPercentage = model.FirstActionPossibilityPercentage;
  minDelayTime = model.MinDelayTime;
  maxDelayTime = model.MaxDelayTime;
}

void BotReactionWeightData::Init(const BotReactionWeightDataModel& model) {
  general = model.General;
  spam = model.Spam;
  non = model.Non;
}

// Leaves the id as it is. Each pair of start and end becomes one range: a silence from 3 to 8
// gives the range {3, 8}, in seconds.
void BotPersonalityData::Init(const BotPersonalityDataModel& model) {
  weight = model.Weight;
  symbolDelay = model.SymbolDelay;
  customTextMaxDelay = model.CustomTextMaxDelay;
  silenceIntervalRange = {model.SilenceIntervalStart, model.SilenceIntervalEnd};
  afterResponseActionDelayRange = {model.AfterResponseActionDelayStart, model.AfterResponseActionDelayEnd};
  personalityType = static_cast<EBotPersonalityType>(model.PersonalityType);
  // Without this, a second Init would keep the categories that the new model no longer has.
  botReactions.clear();
  // A category whose reaction is null gets no entry at all, which differs from an entry with three
  // zero weights. Code that looks up a category must therefore expect to find none.
  for (const auto& [category, reaction] : model.BotReactions)
    if (reaction) botReactions[static_cast<EBotReactionCategoryType>(category)].Init(*reaction);
}

// Names each member that it copies, so a new member must be added here or the copy gets its
// default. The reaction weights are held by value, so changing them in the copy leaves the
// original alone.
std::shared_ptr<Data> BotPersonalityData::Clone() const {
  auto copy = std::make_shared<BotPersonalityData>();
  copy->weight = weight;
  copy->customTextMaxDelay = customTextMaxDelay;
  copy->silenceIntervalRange = silenceIntervalRange;
  copy->afterResponseActionDelayRange = afterResponseActionDelayRange;
  copy->personalityType = personalityType;
  copy->botReactions = botReactions;
  return copy;
}

void BotReactionData::Init(const BotReactionDataModel& model) {
  id = Text(model.Id);
  type = static_cast<EBotReactionContentType>(model.Type);
  reactionId = Text(model.ReactionId);
}

// Null reactions are skipped, so the list can be shorter than the model's, and a position in it
// needn't match the position there.
void BotReactionGroupData::Init(const BotReactionGroupDataModel& model) {
  id = Text(model.Id);
  weight = static_cast<float>(model.Weight);
  botReactions = MakeValues<BotReactionData>(model.BotReactions);
}

// One call builds the whole tree below the category. A group without reactions is still kept, with
// its weight, so a draw among the groups can meet an empty one.
void BotReactionCategoryData::Init(const BotReactionCategoryDataModel& model) {
  id = Text(model.Id);
  maximumNumbersOfReplies = model.MaximumNumberOfReplies;
  delay = model.Delay;
  category = static_cast<EBotReactionCategoryType>(model.Category);
  botReactionGroups = MakeValues<BotReactionGroupData>(model.BotReactionGroups);
}

void ChatQuickTextData::Init(const ChatQuickTextsModel& model) {
  showInChat = model.ShowInChat;
  textKey = Text(model.TextKey);
  textValue = Text(model.TextValue);
}

}  // namespace ludo
