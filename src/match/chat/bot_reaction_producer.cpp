/*
 * Turns match events into delayed chat messages of one bot. `OnGameplayEventRaised` sorts the
 * events, and a weighted draw decides whether the bot reacts at all. `SimulateBotReaction` then
 * picks the content, adds up the delays and starts `SendAfter`, which sends the message, records
 * it in `BotReactionController` and begins a time of silence. `waitingReactions` holds at most one
 * message per category, and a newer one replaces it. `Initialize` must be called for events to
 * arrive.
 */
#include "match/chat/bot_reaction_producer.h"

#include <algorithm>

#include "core/managers/gameplay_events_manager.h"
#include "core/singletons/coroutine_runner.h"
#include "data/data_manager.h"
#include "data/enums/chat.h"
#include "data/enums/modes.h"
#include "data/records/config_data.h"
#include "engine/events/gameplay_events.h"
#include "match/chat/bot_reaction_controller.h"
#include "match_ui/chat/ready_made_messages.h"
#include "platform/base/random.h"
#include "platform/base/unicode.h"
#include "platform/loop/time.h"
#include "services/util/util.h"

namespace ludo {
namespace {

const ConfigData& ReactionConfig() { return *DataManager::Instance()->configData; }

float DrawWithin(const Range<float>& range) { return Random::Float(range.Start, range.End); }

// Draws an entry of the list by its weight. Null when no weight is positive.
template <class T>
const T* DrawByWeight(const std::vector<T>& list, float T::*weight) {
  std::vector<float> weights;
  for (const T& one : list) weights.push_back(one.*weight);
  const int index = Util::CalculatePossibilityByWeight(weights);
  // The result points into the list, so the list must outlive it. The drawn weight is checked too,
  // so that an entry without a positive weight is never returned.
  return index < 0 || weights[static_cast<size_t>(index)] <= 0 ? nullptr : &list[static_cast<size_t>(index)];
}

// "Good luck!" and "goodluck" are the same phrase. Only Latin letters and digits are compared, so a text in another script matches nothing.
bool IsSamePhrase(std::string_view a, std::string_view b) {
  auto normalised = [](std::string_view text) {
    std::string letters = ToLowerAscii(text);
    // Dots and underscores count as well: "Good luck!" becomes "goodluck", but "ok." and "ok" stay
    // different.
    std::erase_if(letters, [](char c) { return !(c >= 'a' && c <= 'z') && !(c >= '0' && c <= '9') && c != '.' && c != '_'; });
    return letters;
  };
  const std::string phrase = normalised(a);
  // Without the check for an empty phrase, "?" and "!" would be the same, since nothing is left of
  // either.
  return !phrase.empty() && phrase == normalised(b);
}

// Null when the configuration has no such category. The result points into the configuration.
const BotReactionCategoryData* FindReactionCategory(EBotReactionCategoryType category) {
  const auto& all = ReactionConfig().botReactionCategories;
  const auto found = std::ranges::find(all, category, &BotReactionCategoryData::category);
  return found == all.end() ? nullptr : &*found;
}

// The groups' weights play no part here, so a reaction counts even if its group can't be drawn.
bool HasReaction(const BotReactionCategoryData& category, EBotReactionContentType content, const std::string& reactionId) {
  for (const BotReactionGroupData& group : category.botReactionGroups)
    for (const BotReactionData& reaction : group.botReactions)
      if (reaction.type == content && reaction.reactionId == reactionId) return true;
  return false;
}

// The quick text of this category that says the same as `text`.
const ChatQuickTextData* FindSameQuickText(const BotReactionCategoryData& category, const std::string& text) {
  // The same wording isn't enough: the text's key must also be among the reactions of this
  // category.
  for (const auto& quickText : ReactionConfig().chatQuickTexts)
    if (HasReaction(category, EBotReactionContentType::CustomText, quickText->textKey) && IsSamePhrase(quickText->textValue, text))
      return quickText.get();
  return nullptr;
}

// Whether the message is something that bots say in this situation.
bool CheckReactionCategoryTriggered(EBotReactionCategoryType type, const MessageReceivedGameplayEvent& message) {
  const BotReactionCategoryData* category = FindReactionCategory(type);
  if (!category) return false;
  if (message.Type == ChatMessageType::Emoji) return HasReaction(*category, EBotReactionContentType::Emoji, message.Text);
  // The message may carry the key of a quick text or words that a player typed, so the key is
  // tried first and then the wording.
  return HasReaction(*category, EBotReactionContentType::CustomText, message.Text) || FindSameQuickText(*category, message.Text);
}

struct MirrorAnswer {
  std::string textKey;
  EBotReactionCategoryType category;
};

// The text must be among the phrases that allow a mirror answer, and some category must have a
// quick text with the same wording. If several have one, the first in the order of the
// configuration wins.
std::optional<MirrorAnswer> GetReactionForMirrorAnswer(const std::string& text) {
  const ConfigData& config = ReactionConfig();
  if (std::ranges::none_of(config.phrasesForMirrorAnswer, [&](const std::string& phrase) { return IsSamePhrase(phrase, text); })) return {};
  for (const BotReactionCategoryData& category : config.botReactionCategories)
    if (const ChatQuickTextData* same = FindSameQuickText(category, text)) return MirrorAnswer{same->textKey, category.category};
  return {};
}

}  // namespace

BotReactionProducer::BotReactionProducer(IPlayerInfoProvider& playerInfoProvider, IRoomState& roomState,
                                         std::shared_ptr<BotPersonalityData> botPersonality, IChatProvider& chatProvider,
                                         std::vector<RangeChance<float>> responseInertialRanges, float smartAnswerPossibilityPercentage)
    : playerInfoProvider(playerInfoProvider),
      chatProvider(chatProvider),
      botPersonality(std::move(botPersonality)),
      responseInertialRanges(std::move(responseInertialRanges)),
      smartAnswerPossibilityPercentage(smartAnswerPossibilityPercentage),
      actorNumber(playerInfoProvider.GetActorNumber()),
      playerName(playerInfoProvider.GetPlayerName()),
      UseStorageForReactionsHistory(roomState.GetPlayerMode() == PlayerModeType::TwoPlayer) {
  // One hundredth of the turn time, in seconds. With a turn of 20 seconds and percentages of 50
  // and 80, the bot urges after 10 to 16 seconds.
  const float percent = playerInfoProvider.GetPlayerTurnTime() / 100;
  playFastTriggerTimeRange = {percent * ReactionConfig().minPlayFastTurnDepletionPercentage,
                              percent * ReactionConfig().maxPlayFastTurnDepletionPercentage};
}

// `Dispose` only ends the subscription. The waiting routines use this object's members, so they
// must be stopped before it goes.
BotReactionProducer::~BotReactionProducer() {
  BotReactionProducer::Dispose();
  CancelAll();
}

void BotReactionProducer::Initialize() {
  GameplayEventsManager::Instance()->SubscribeToEvent({this, &BotReactionProducer::OnGameplayEventRaised});
}

void BotReactionProducer::Dispose() {
  // The manager may be gone already, and then there is nothing to unsubscribe from. The pair of
  // object and method must be the one that `Initialize` passed.
  if (auto* events = GameplayEventsManager::InstanceIfAny())
    events->UnsubscribeFromEvent({this, &BotReactionProducer::OnGameplayEventRaised});
}

float BotReactionProducer::GetWaitingReactionDelay() {
  if (waitingReactions.empty()) return 0;
  double latest = 0;
  for (const auto& [category, waiting] : waitingReactions) latest = std::max(latest, waiting.sendTime);
  // The last message to be sent decides. At time 100, with messages due at 101.5 and 103 and a
  // drawn pause of 0.5, the move waits 3.5 seconds.
  return static_cast<float>(latest - Time::Now()) + DrawWithin(botPersonality->afterResponseActionDelayRange);
}

// --- whether to react ---

void BotReactionProducer::OnGameplayEventRaised(const AGameplayEvent& event) {
  const auto* turn = dynamic_cast<const TurnStartedGameplayEvent*>(&event);
  // This comes before the return below, so that `hasTurn` stays right while the bot keeps silent.
  if (turn) hasTurn = turn->ActorNumber == actorNumber;
  if (keepingSilence || playerInfoProvider.GetPlace() >= 0) return;
  if (dynamic_cast<const MatchStartedGameplayEvent*>(&event)) {
    InitiateGreeting();
  } else if (turn) {
    UrgeIfSlow(turn->ActorNumber);
  } else if (const auto* roll = dynamic_cast<const DiceRolledGameplayEvent*>(&event)) {
    UrgeIfSlow(roll->ActorNumber);
  } else if (const auto* capture = dynamic_cast<const TokenCaptureGameplayEvent*>(&event)) {
    // A capture in which the bot has no part causes no reaction.
    if (capture->ActorNumber == actorNumber)
      ReactIfInclined(Category::CapturesByBot);
    else if (capture->TargetActorNumber == actorNumber)
      ReactIfInclined(Category::CapturesByEnemy);
  } else if (const auto* message = dynamic_cast<const MessageReceivedGameplayEvent*>(&event)) {
    Answer(*message);
  } else if (const auto* move = dynamic_cast<const StartMoveGameplayEvent*>(&event)) {
    // Whoever moves needs no more urging, so a waiting message of that kind is dropped.
    Cancel(Category::PlayFast);
    // However many dice show the highest number, the move leads to at most one reaction.
    if (std::ranges::count(move->DiceValues, Util::DiceMaxNumber))
      ReactIfInclined(move->ActorNumber == actorNumber ? Category::LuckyBot : Category::LuckyEnemy);
  }
}

// Each start of a turn and each roll begins the wait anew, so the bot urges only when nothing
// happens for the whole drawn time. It never urges itself.
void BotReactionProducer::UrgeIfSlow(int activeActorNumber) {
  Cancel(Category::PlayFast);
  if (activeActorNumber != actorNumber && CheckResponsePosibility(Category::PlayFast))
    SimulateBotReaction(Category::PlayFast, DrawWithin(playFastTriggerTimeRange));
}

void BotReactionProducer::Answer(const MessageReceivedGameplayEvent& message) {
  // A target of 0 addresses everybody, and then the bot must leave out its own messages.
  const bool isForThisBot =
      message.TargetActorNumber == actorNumber || (message.TargetActorNumber == 0 && message.ActorNumber != actorNumber);
  // Bots don't answer messages sent by bots, or two of them could keep each other talking.
  if (message.SentByBot || hasTurn || !isForThisBot) return;

  BotReactionController& memory = *BotReactionController::Instance();
  // Each call draws again. A greeting that fails its draw can therefore still pass as a mirror
  // answer, and after that as an ordinary message to respond to.
  auto isSmart = [&] { return Util::CalculatePossibilityByPercent(smartAnswerPossibilityPercentage); };
  if (CheckReactionCategoryTriggered(Category::Greeting, message) &&
      !memory.CheckBotReactionCategoryPreviouslyUsed(actorNumber, Category::Greeting) && isSmart())
    return ReactIfInclined(Category::Greeting);
  // The player has already said what the bot would answer. So the bot only remembers the phrase as its own, and sends nothing.
  if (const auto mirror = GetReactionForMirrorAnswer(message.Text); mirror && isSmart())
    return memory.AddMessage(
        std::make_shared<BotChatMessageMetadata>(actorNumber, mirror->textKey, EBotReactionContentType::CustomText, mirror->category));
  ReactIfInclined(Category::ResponseToPlayer);
}

bool BotReactionProducer::CheckResponsePosibility(Category category) const {
  const BotReactionWeightData* weight = botPersonality->botReactions.Find(category);
  if (!weight || weight->general <= 0) return false;
  // Only the first weight stands for a reaction; the other two lead to silence. With weights of
  // 30, 10 and 60, the bot reacts in 30 of 100 cases.
  const float weights[] = {static_cast<float>(weight->general), static_cast<float>(weight->spam), static_cast<float>(weight->non)};
  return Util::CalculatePossibilityByWeight(weights) == 0;
}

void BotReactionProducer::ReactIfInclined(Category category) {
  if (CheckResponsePosibility(category)) SimulateBotReaction(category, 0);
}

// --- what to say, and when ---

void BotReactionProducer::SimulateBotReaction(Category category, float waitingTime) {
  // The older message of this category is dropped even if no new one follows.
  Cancel(category);
  std::optional<Reaction> reaction = GetBotRandomReaction(category);
  if (!reaction) return;
  int& replies = repliedMessagesCount[category];
  // `maximumNumbersOfReplies` doesn't count the first reply.
  if (reaction->maximumNumbersOfReplies >= 0 && replies > reaction->maximumNumbersOfReplies) return;
  replies++;
  const RangeChance<float>* inertia = DrawByWeight(responseInertialRanges, &RangeChance<float>::Weight);
  if (!inertia) return;
  const bool isEmoji = reaction->content.type == EBotReactionContentType::Emoji;
  const float writing = isEmoji ? reaction->delay : CorrectCustomMessageDelay(reaction->content.reactionId, reaction->delay);
  // The parts add up: a drawn inertia of 1 second, a waiting time of 12 and 2 seconds of writing
  // send the message after 15 seconds.
  const float wait = DrawWithin(inertia->Range) + waitingTime + writing;
  // The handle lets `Cancel` stop the routine, and the send time lets `GetWaitingReactionDelay`
  // hold back the bot's move.
  waitingReactions[category] = {SceneCoroutineRunner::Instance()->StartRoutine(SendAfter(wait, std::move(*reaction))), Time::Now() + wait};
}

// Draws a group by weight, then one of its reactions that hasn't been used yet, each with the same
// standing. Nothing is marked as used here; that happens when the message is really sent, so a
// cancelled reaction can be drawn again.
std::optional<BotReactionProducer::Reaction> BotReactionProducer::GetBotRandomReaction(Category category) const {
  const BotReactionCategoryData* record = FindReactionCategory(category);
  const BotReactionGroupData* group = record ? DrawByWeight(record->botReactionGroups, &BotReactionGroupData::weight) : nullptr;
  if (!group || group->botReactions.empty()) return std::nullopt;
  BotReactionController& memory = *BotReactionController::Instance();
  const std::vector<std::string> used = memory.GetUsedBotReactionsIds(UseStorageForReactionsHistory, group->id, record->id);
  std::vector<BotReactionData> candidates = group->botReactions;
  std::erase_if(candidates, [&](const BotReactionData& one) { return std::ranges::count(used, one.reactionId) > 0; });
  // When the whole group is used up, its history is forgotten and all its reactions are open
  // again. In a group of A, B and C with A and C used, B comes next, and the draw after that
  // starts over.
  if (candidates.empty()) {
    memory.ClearUsedBotReactions(UseStorageForReactionsHistory, group->id, record->id);
    candidates = group->botReactions;
  }
  return Reaction{category, Random::Pick(candidates), group->id, record->id, record->maximumNumbersOfReplies, record->delay};
}

// A text that the picker doesn't offer must seem typed, so its delay grows with its length.
float BotReactionProducer::CorrectCustomMessageDelay(const std::string& reactionId, float delay) const {
  // With 0.1 seconds per symbol, a text of 25 UTF-16 units takes 2.5 seconds, unless the maximum
  // is lower. The maximum also caps the configured delay of the other texts.
  if (const auto text = FindQuickText(reactionId); text && !text->showInChat)
    delay = botPersonality->symbolDelay * static_cast<float>(Utf16Length(text->textValue));
  return std::min(delay, botPersonality->customTextMaxDelay);
}

// The reaction is taken by value, because the routine runs on long after the caller has returned.
Routine BotReactionProducer::SendAfter(float seconds, Reaction reaction) {
  co_yield Seconds(seconds);
  // The entry must go before the silence begins. Otherwise `CancelAll` would find this routine in
  // the map and stop it while it runs.
  waitingReactions.erase(reaction.category);
  const BotReactionData& content = reaction.content;
  chatProvider.SendChatMessage(std::to_string(actorNumber), playerName, BotPersonalityType(), EnumName(reaction.category),
                               content.reactionId,
                               content.type == EBotReactionContentType::Emoji ? ChatMessageType::Emoji : ChatMessageType::QuickText);
  BotReactionController& memory = *BotReactionController::Instance();
  // The bot records its own message here, because `LudoChatManager::ShowOnBoard` adds only those
  // of players.
  memory.AddMessage(std::make_shared<BotChatMessageMetadata>(actorNumber, content.reactionId, content.type, reaction.category));
  memory.StoreUsedBotReactions(UseStorageForReactionsHistory, content.reactionId, reaction.groupId, reaction.categoryId);
  KeepSilenceForInterval();
}

// The entry leaves the map even when the runner is gone, and a category without a waiting message
// is no error. `CancelAll` relies on this, since its loop ends only when the map is empty.
void BotReactionProducer::Cancel(Category category) {
  const auto waiting = waitingReactions.extract(category);
  SceneCoroutineRunner* runner = SceneCoroutineRunner::InstanceIfAny();
  if (waiting && runner) runner->StopRoutine(waiting.mapped().routine);
}

void BotReactionProducer::CancelAll() {
  while (!waitingReactions.empty()) Cancel(waitingReactions.begin()->first);
}

void BotReactionProducer::KeepSilenceForInterval() {
  // If the silence already lasts, its timer runs on unchanged. Otherwise the messages of all
  // categories that still wait are dropped, so that none breaks the silence.
  if (std::exchange(keepingSilence, true)) return;
  CancelAll();
  silenceTimer.emplace(DrawWithin(botPersonality->silenceIntervalRange), false, false, 0.0F);
  silenceTimer->onComplete.Add({this, [this] { keepingSilence = false; }});
  silenceTimer->Start();
}

}  // namespace ludo
