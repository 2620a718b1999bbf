/*
 * Raises gameplay events on the shared GameplayEventsManager and checks which chat lines a bot
 * sends in return. The fixture hands itself to the BotReactionProducer, so the bot's messages land
 * in SendChatMessage and its question about the player mode is answered from a plain field. Most
 * checks go through After, which raises one event, lets time pass and takes out what was said
 * meanwhile. The settings are changed on the live config record and on the personality that the
 * bot shares.
 */
#include <set>

#include "core/managers/gameplay_events_manager.h"
#include "data/data_manager.h"
#include "data/enums/chat.h"
#include "data/enums/match.h"
#include "data/enums/modes.h"
#include "data/records/config_data.h"
#include "engine/events/gameplay_events.h"
#include "game/seats/seat_stage.h"
#include "match/chat/bot_reaction_controller.h"
#include "match/chat/bot_reaction_producer.h"
#include "persistence/prefs/preference_manager.h"

namespace ludo {
namespace {

// A single bot, which reacts to everything after one second and then not again for two. Its emojis have the names of their categories.
class BotReactionTest : public SeatStage {
 protected:
  using Category = EBotReactionCategoryType;
  using Lines = std::vector<std::string>;

  BotReactionTest() {
    config.hasBotPersonality = false;
    Fill(1, EPlayerType::AI);
    me = Seat(1).ActorNumber;
    config.botReactionCategories.clear();
    // The records are pushed in the order of the enum values, beginning at 0, because Record finds
    // a category by using its value as the index. With a single group and a single reaction in
    // each, the line that is said names the category that was chosen.
    for (int i = 0; i <= static_cast<int>(Category::OpportunityForBot); i++) {
      const std::string name = EnumName(static_cast<Category>(i));
      personality->botReactions[static_cast<Category>(i)] = {1, 0, 0};
      config.botReactionCategories.push_back({name, -1, 0, static_cast<Category>(i), {{"group", 1, {{.reactionId = name}}}}});
    }
    personality->silenceIntervalRange = {2, 2};
    personality->afterResponseActionDelayRange = {0.5F, 0.5F};
    // With both percentages at 0, the call to play fast comes early enough in a turn to fall into
    // the time that After waits.
    config.minPlayFastTurnDepletionPercentage = config.maxPlayFastTurnDepletionPercentage = 0;
    NewBot();
  }
  void NewBot() {
    // The emplace destroys the former producer first, so two bots don't listen at the same time.
    bot.emplace(Seat(1), *this, personality, *this, std::vector<RangeChance<float>>{{1, {1, 1}}}, 100.0F);
    bot->Initialize();
  }
  void SendChatMessage(std::string, std::string, EBotPersonalityType, std::string, std::string text, ChatMessageType) override {
    said.push_back(text);
  }
  PlayerModeType GetPlayerMode() override { return playerMode; }

  static void Raise(const AGameplayEvent& event) { GameplayEventsManager::Instance()->TriggerEvent(event); }
  static MessageReceivedGameplayEvent Typed(const std::string& text, bool byBot = false, int target = 0) {
    return {77, target, byBot, ChatMessageType::Custom, text, "", 0};
  }
  Lines After(const AGameplayEvent& event) {
    Raise(event);
    // One second until the reaction and two of silence make 3, so after 3.2 seconds the bot is
    // ready to speak again and the next check begins afresh.
    Wait(3.2);
    return std::exchange(said, {});
  }
  BotReactionCategoryData& Record(Category category) { return config.botReactionCategories[static_cast<size_t>(category)]; }

  ConfigData& config = *DataManager::Instance()->configData;
  std::shared_ptr<BotPersonalityData> personality = std::make_shared<BotPersonalityData>();
  PlayerModeType playerMode = PlayerModeType::FourPlayers;
  std::optional<BotReactionProducer> bot;
  int me = 0;
  Lines said;
};

TEST_F(BotReactionTest, ReactsToWhatConcernsIt) {
  EXPECT_EQ(After(TokenCaptureGameplayEvent(me, 0, 77, 0, 0)), Lines{"CapturesByBot"});
  EXPECT_EQ(After(TokenCaptureGameplayEvent(77, 0, me, 0, 0)), Lines{"CapturesByEnemy"});
  EXPECT_EQ(After(TokenCaptureGameplayEvent(77, 0, 78, 0, 0)), Lines{});
  // One six among the numbers is enough for luck, here 2 and 6.
  EXPECT_EQ(After(StartMoveGameplayEvent(me, {2, 6}, 0)), Lines{"LuckyBot"});
  EXPECT_EQ(After(StartMoveGameplayEvent(77, {6}, 0)), Lines{"LuckyEnemy"});
  EXPECT_EQ(After(TurnStartedGameplayEvent(77, false, 0)), Lines{"PlayFast"});
  Raise(DiceRolledGameplayEvent(77, {3}, false, 0));
  EXPECT_EQ(After(StartMoveGameplayEvent(77, {3}, 0)), Lines{}) << "the player was quick enough";
  EXPECT_EQ(After(Typed("hm")), Lines{"ResponseToPlayer"});
  EXPECT_EQ(After(Typed("hm", true)), Lines{});
  // A message to target 0 gets an answer, one meant for somebody else does not.
  EXPECT_EQ(After(Typed("hm", false, -50)), Lines{});
  Raise(TurnStartedGameplayEvent(me, true, 0));
  EXPECT_EQ(After(Typed("hm")), Lines{}) << "it is busy with its turn";
  // Two ways to silence a category: here the personality gives it a chance of 0, below its only
  // group has a weight of 0, so that there is nothing to choose from.
  personality->botReactions[Category::LuckyBot] = {0, 5, 5};
  EXPECT_EQ(After(StartMoveGameplayEvent(me, {6}, 0)), Lines{});
  Record(Category::LuckyEnemy).botReactionGroups[0].weight = 0;
  EXPECT_EQ(After(StartMoveGameplayEvent(77, {6}, 0)), Lines{});
}

TEST_F(BotReactionTest, GreetsBackOnceAndThenOnlyNods) {
  auto hello = std::make_shared<ChatQuickTextData>();
  hello->textKey = "key";
  hello->textValue = "Good luck!";
  config.chatQuickTexts = {hello};
  config.phrasesForMirrorAnswer = {"Good luck"};
  Record(Category::Greeting).botReactionGroups[0].botReactions = {{"", EBotReactionContentType::CustomText, "key"}};
  // The typed words match the phrase although case and comma differ. The answer is a greeting, not
  // the ordinary response, and the same words get no second one. Without the phrase they count as
  // ordinary chat again.
  EXPECT_EQ(After(Typed("good, LUCK")), Lines{"key"});
  EXPECT_EQ(After(Typed("good, LUCK")), Lines{});
  config.phrasesForMirrorAnswer.clear();
  EXPECT_EQ(After(Typed("good, LUCK")), Lines{"ResponseToPlayer"});
}

TEST_F(BotReactionTest, WritesBeforeItMovesThenKeepsSilentAndKnowsWhenToStop) {
  Record(Category::LuckyBot).delay = 0.5F;
  Record(Category::ResponseToPlayer).maximumNumbersOfReplies = 2;
  EXPECT_EQ(bot->GetWaitingReactionDelay(), 0);
  Raise(StartMoveGameplayEvent(me, {6}, 0));
  Raise(Typed("1"));
  // The reaction's second, the category's 0.5 and the 0.5 after a response add up to 2.
  EXPECT_NEAR(bot->GetWaitingReactionDelay(), 2, 0.01);
  Wait(1.2);
  // Three events went in, yet the 1.2 + 3.2 seconds bring just one line.
  EXPECT_EQ(After(Typed("unheard")), Lines{"ResponseToPlayer"});
  // After outlasts the silence each time, so the last message stays unanswered because of the
  // limit on replies.
  for (size_t expected : {1U, 1U, 0U}) EXPECT_EQ(After(Typed("again")).size(), expected);

  bot->InitiateGreeting();
  // Destroying the bot must also drop the greeting that is still pending.
  bot.reset();
  EXPECT_EQ(After(Typed("gone")), Lines{});
}

TEST_F(BotReactionTest, ASingleOpponentDoesNotRepeatItselfInTheNextMatch) {
  playerMode = PlayerModeType::TwoPlayer;
  Record(Category::ResponseToPlayer).botReactionGroups[0].botReactions = {{.reactionId = "a"}, {.reactionId = "b"}, {.reactionId = "c"}};
  auto playMatch = [&] {
    // A new controller for each match leaves only the preferences to remember which reactions were
    // used.
    BotReactionController::Instance()->Object().DestroyNow();
    NewBot();
    return After(Typed("hm")).at(0);
  };
  EXPECT_EQ((std::set{playMatch(), playMatch(), playMatch()}).size(), 3U);
  // All three are used up by now, so the fourth match starts the list anew, with one entry.
  playMatch();
  EXPECT_EQ(PreferenceManager::GetUsedBotReactions().size(), 1U);
}

}  // namespace
}  // namespace ludo
