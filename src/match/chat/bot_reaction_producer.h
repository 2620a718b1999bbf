#pragma once

#include <map>
#include <optional>

#include "core/util/timer.h"
#include "data/enums/chat.h"
#include "data/records/bots.h"
#include "engine/providers.h"
#include "match/providers.h"
#include "match_ui/player_info_provider.h"

namespace ludo {

class AGameplayEvent;
class MessageReceivedGameplayEvent;

// Lets one bot chat like a person: it listens to what happens in the match, decides by its personality whether to react, picks an emoji or
// a quick text, takes its time to send it, and then keeps silent for a while. The bot's seat owns it. Messages that are not sent yet are
// dropped with it. Every device in the match has its own producer for the bot.
class BotReactionProducer : public IReactionProducer {
 public:
  BotReactionProducer(IPlayerInfoProvider& playerInfoProvider, IRoomState& roomState, std::shared_ptr<BotPersonalityData> botPersonality,
                      IChatProvider& chatProvider, std::vector<RangeChance<float>> responseInertialRanges,
                      float smartAnswerPossibilityPercentage);
  ~BotReactionProducer() override;

  void Initialize() override;
  // Seconds that the bot's next move must wait, so that its message is sent first; 0 when no message is waiting.
  float GetWaitingReactionDelay() override;
  void InitiateGreeting() override { ReactIfInclined(Category::Greeting); }
  void Dispose() override;

  EBotPersonalityType BotPersonalityType() const { return botPersonality->personalityType; }

 private:
  using Category = EBotReactionCategoryType;
  struct Reaction {
    Category category;
    BotReactionData content;
    std::string groupId, categoryId;
    int maximumNumbersOfReplies;
    float delay;
  };
  struct Waiting {
    RoutineHandle routine;
    double sendTime;  // game time
  };

  void OnGameplayEventRaised(const AGameplayEvent& event);
  void UrgeIfSlow(int activeActorNumber);
  void Answer(const MessageReceivedGameplayEvent& message);
  bool CheckResponsePosibility(Category category) const;
  void ReactIfInclined(Category category);

  void SimulateBotReaction(Category category, float waitingTime);
  std::optional<Reaction> GetBotRandomReaction(Category category) const;
  float CorrectCustomMessageDelay(const std::string& reactionId, float delay) const;
  Routine SendAfter(float seconds, Reaction reaction);
  void Cancel(Category category);
  void CancelAll();
  void KeepSilenceForInterval();

  IPlayerInfoProvider& playerInfoProvider;
  IChatProvider& chatProvider;
  const std::shared_ptr<BotPersonalityData> botPersonality;
  const std::vector<RangeChance<float>> responseInertialRanges;
  const float smartAnswerPossibilityPercentage;
  const int actorNumber;
  const std::string playerName;
  // True in matches of two players. There, the only opponent would notice a bot that says the same in every match.
  const bool UseStorageForReactionsHistory;
  Range<float> playFastTriggerTimeRange;  // seconds that another player may take before the bot urges them

  std::map<Category, Waiting> waitingReactions;
  std::map<Category, int> repliedMessagesCount;  // counts the scheduled messages, also those that were never sent
  bool hasTurn = false;                          // set by events, because the room may be out of reach
  bool keepingSilence = false;
  std::optional<Timer> silenceTimer;
};

}  // namespace ludo
