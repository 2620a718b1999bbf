#pragma once

#include "core/util/range.h"
#include "data/records/data.h"
#include "platform/base/ordered_map.h"

namespace ludo {

struct AIActionDelayDataModel;
struct BotDataModel;
struct BotDiceWeightModifierConfigModel;
struct BotPersonalityDataModel;
struct BotReactionCategoryDataModel;
struct BotReactionDataModel;
struct BotReactionGroupDataModel;
struct BotReactionWeightDataModel;
struct ChatQuickTextsModel;
enum class EBotPersonalityType;
enum class EBotReactionCategoryType;
enum class EBotReactionContentType;

// A fixed bot that the player can choose as an opponent.
struct BotData {
  std::string Id, PlayerName, AvatarUrl;

  void Init(const BotDataModel& model);
};

// How lucky bots are against this player, and when dice help a seat that falls behind.
struct BotDiceWeightModifierConfig : Data {
  LUDO_RECORD(BotDiceWeightModifierConfig)
  float DefaultValue = 0, MinWeight = 0, MaxWeight = 0;
  float IncreaseValue = 0, DecreaseValue = 0;  // added after a match that ended in a prized place, subtracted after any other
  float ReducedValue = 0;                      // counts in the training matches, which are the first ReducedValueMatchesCount matches
  int ReducedValueMatchesCount = 0;
  int EasyMatchesCount = 0;  // how many matches after the training matches are easy
  float EasyMatchesMinWeight = 0, EasyMatchesMaxWeight = 0;
  float AwayResetHours = 0;
  float SmartBotProbabilityPercent = 0;
  float TutorialEstimatedStartTime = 0;  // nothing reads it
  float RubberBandingEnableScoreDifference = 0, RubberBandingDisableScoreDifference = 0;
  int RubberBandingDiceThrowNumber = 0;  // the dice help up to this roll of a turn, and not after it
  float RubberBandingBonusWeight = 0, ReverseRubberBandingPenaltyCoef = 0, ReverseRubberBandingHomeEnterPenaltyCoef = 0;
  int RubberBandingOpenHomeBonusScore = 0, RubberBandingFinishColumnBonusScore = 0;

  void Init(const BotDiceWeightModifierConfigModel& model);
};

// How long a bot waits before it acts, as a range of seconds. For each action, one of the configured ranges is drawn.
struct AIActionDelayData : Data {
  LUDO_RECORD(AIActionDelayData)
  std::string delayRangeId;
  int generalPossibilityPercentage = 0, firstActionPossibilityPercentage = 0;
  float minDelayTime = 0, maxDelayTime = 0;  // seconds

  void Init(const AIActionDelayDataModel& model);
};

// How likely a bot reacts in a kind of situation: once, in a burst, or not at all.
struct BotReactionWeightData {
  int general = 0, spam = 0, non = 0;

  void Init(const BotReactionWeightDataModel& model);
};

// How a bot behaves in the chat. Times are in seconds.
struct BotPersonalityData : Data {
  LUDO_RECORD(BotPersonalityData)
  float weight = 0;
  float symbolDelay = 0;         // how long the bot types for each character
  float customTextMaxDelay = 0;  // the bot never types longer than this
  Range<float> silenceIntervalRange, afterResponseActionDelayRange;
  EBotPersonalityType personalityType{};
  OrderedMap<EBotReactionCategoryType, BotReactionWeightData> botReactions;

  void Init(const BotPersonalityDataModel& model);
  // A copy that can be adapted for one match. The copy types without delay per character and has no id.
  std::shared_ptr<Data> Clone() const override;
};

// One thing a bot can say: an emoji or a ready text, by its id.
struct BotReactionData {
  std::string id;
  EBotReactionContentType type{};
  std::string reactionId;

  void Init(const BotReactionDataModel& model);
};

// A group of reactions. A bot that reacts draws first a group and then one reaction from it.
struct BotReactionGroupData {
  std::string id;
  float weight = 0;
  std::vector<BotReactionData> botReactions;

  void Init(const BotReactionGroupDataModel& model);
};

// All that bots can say in one kind of situation.
struct BotReactionCategoryData {
  std::string id;
  int maximumNumbersOfReplies = 0;
  float delay = 0;  // seconds
  EBotReactionCategoryType category{};
  std::vector<BotReactionGroupData> botReactionGroups;

  void Init(const BotReactionCategoryDataModel& model);
};

// A ready text of the chat, for people and bots.
struct ChatQuickTextData : Data {
  LUDO_RECORD(ChatQuickTextData)
  bool showInChat = false;
  std::string textKey;  // the key of the text's translation; the chat sends this key
  std::string textValue;

  void Init(const ChatQuickTextsModel& model);
};

}  // namespace ludo
