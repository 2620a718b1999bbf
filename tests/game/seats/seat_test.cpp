/*
 * Checks seats against the match around them: their way, turn count, automatic play, bots, and
 * what remains of a seat that is left or emptied. A test changes the stage, for example
 * `awayActors` or `isWithBots`, and then calls the seat method that takes notice of it. The
 * outcome is read from Published, from `happened` or from the seat itself. BotSeat takes the place
 * of a normal seat where the personality given to a bot has to be seen.
 */
#include "data/enums/chat.h"
#include "data/enums/match.h"
#include "data/game_data.h"
#include "data/records/config_data.h"
#include "data/records/user_profile.h"
#include "persistence/prefs/preference_manager.h"
#include "seat_stage.h"

namespace ludo {
namespace {

class SeatTest : public SeatStage {
 protected:
  // Otherwise the stage would ask for another move once a throw has been played. This way, one
  // AskForMove brings "throw 4" and nothing after it.
  SeatTest() { goesOn = false; }
  static std::string Text(const std::vector<Ref<BoardPathTile>>& path, size_t from, size_t count) {
    std::string text;
    for (size_t i = from; i < from + count; i++) text += std::to_string(path.at(i)->Id) + " ";
    return text;
  }
};

TEST_F(SeatTest, TheWayLeadsOnceAroundTheBoardAndHome) {
  const LudoPlayer& seat = Seat(2);
  ASSERT_EQ(seat.PlayerPathBase.size(), 51U);
  EXPECT_EQ(Text(seat.PlayerPathBase, 0, 3), "27 28 29 ");
  // The ids run from 27 to 51 and, where 27 + 25 gives 52, go on from 0 to 25. Tile 26, just
  // behind the start, isn't part of the way.
  for (size_t i = 0; i < seat.PlayerPathBase.size(); i++)
    ASSERT_EQ(seat.PlayerPathBase[i]->Id, static_cast<int>(27 + i) % 52) << "tile " << i << " of the way";
  ASSERT_EQ(seat.PlayerFinishPath.size(), 6U);
  EXPECT_EQ(seat.PlayerFinishPath.back()->TileType, ETokenHolderType::Home);
}

TEST_F(SeatTest, TurnsAreCountedAcrossARejoin) {
  BeginTurn(0);
  Seat(0).TurnStart({}, {});  // it has the turn already
  BeginTurn(1);
  BeginTurn(0);
  EXPECT_EQ(Seat(0).TurnNumber, 2);

  UserProfile& user = DataManager::Instance()->Profile();
  // A room id left in the profile marks the match as unfinished, so filling the seat again keeps
  // the count of 2. Without that id, the count starts at 0.
  user.lastUncompleteRoomId = "room";
  Fill(0, EPlayerType::Human);
  EXPECT_EQ(Seat(0).TurnNumber, 2);
  user.lastUncompleteRoomId.clear();
  Fill(0, EPlayerType::Human);
  EXPECT_EQ(Seat(0).TurnNumber, 0);
  EXPECT_EQ(PreferenceManager::GetTurnNumber(), 0);
}

TEST_F(SeatTest, APersonWhoIsAwayIsPlayedFor) {
  awayActors = {1, 2};
  for (int slot : {0, 1}) Seat(slot).CheckControllerChange();
  EXPECT_FALSE(Seat(0).IsAuto()) << "the user's own seat goes by the turn timer";
  BeginTurn(1);
  AskForMove(4);
  EXPECT_EQ(Published(), "throw 4");
  awayActors.clear();
  Seat(1).CheckControllerChange();
  published.clear();
  AskForMove(4);
  EXPECT_EQ(Published(), "") << "the person decides on another device";
}

TEST_F(SeatTest, BotsPlayAtTheirPace) {
  Fill(3, EPlayerType::AI);
  Place(3, 0, ETokenHolderType::Normal, 45);
  BeginTurn(3);
  AskForMove(4);
  ASSERT_EQ(Published(), "throw 4");
  const float delay = std::static_pointer_cast<AMotionStep>(published[0])->StepPlayDelay;
  EXPECT_TRUE(delay >= 0.5F && delay <= 1.5F) << delay;

  Seat(3).Reset();
  Wait(5);
  published.clear();
  // From here on the match counts as one with bots, which shortens the longest pause from 1.5 to
  // 0.6.
  isWithBots = true;
  BeginTurn(1);
  BeginTurn(3);
  AskForMove(4);
  ASSERT_EQ(Published(), "throw 4");
  const float fast = std::static_pointer_cast<AMotionStep>(published[0])->StepPlayDelay;
  EXPECT_TRUE(fast >= 0.4F && fast <= 0.6F) << fast;
}

// Makes a bot whose personality the test can see.
struct BotSeat : LudoPlayer {
  using LudoPlayer::LudoPlayer;
  struct Reactions : IReactionProducer {
    explicit Reactions(BotSeat& seat) : seat(seat) {}
    void Initialize() override {}
    float GetWaitingReactionDelay() override { return -1; }
    void InitiateGreeting() override { seat.greetings++; }
    void Dispose() override {}
    BotSeat& seat;
  };
  // Here the seat hands over the personality it has chosen; keeping it lets the test compare it
  // with the configured one. The producer refers to the seat and must not outlive it.
  std::unique_ptr<IReactionProducer> CreateReactionProducer(std::shared_ptr<BotPersonalityData> given) override {
    personality = std::move(given);
    return std::make_unique<Reactions>(*this);
  }
  std::shared_ptr<BotPersonalityData> personality;
  int greetings = 0;
};

TEST_F(SeatTest, BotsGreetNewcomersAndAnswerLessInClassicMatches) {
  const DataManager& data = *DataManager::Instance();
  const auto configured = data.configData->botPersonalities[0];
  // This copy shows at the end whether the seat has changed the shared configuration instead of a
  // personality of its own.
  const auto before = configured->botReactions;
  auto bot = std::make_shared<BotSeat>(nullptr, nullptr, *board->boardParts[3], *board, *this, *this);
  players[3] = bot;
  const auto fill = [&] {
    PlayerStaticData record("bot", -4, 3, "Bot", "", true, "", "", "", true, 1, static_cast<int>(configured->personalityType));
    bot->UpdateSlotIndex(3);
    bot->Initialize(3, false, EPlayerType::AI, record, false, *this, *this, *this, *this, *this, *this, generator, *this);
  };
  fill();
  EXPECT_EQ(bot->personality, configured);

  for (auto& mode : data.configData->gameModesData)
    if (mode->displayName == DataManager::ClassicGameModeName) dynamic_cast<LudoGameStartData&>(*GameData::GameStartData()).gameMode = mode;
  // Without a finished match the user is a newcomer: the greeting gets the full 100 for `general`
  // and nothing for `spam` and `non`.
  data.Profile().finishedMatchesCount = 0;
  fill();
  const auto greeting = bot->personality->botReactions.Get(EBotReactionCategoryType::Greeting);
  EXPECT_EQ(greeting.general, 100);
  EXPECT_EQ(greeting.spam + greeting.non, 0);
  const auto answer = bot->personality->botReactions.Get(EBotReactionCategoryType::ResponseToPlayer);
  EXPECT_EQ(answer.general, before.Get(EBotReactionCategoryType::ResponseToPlayer).general / 2);
  EXPECT_EQ(configured->botReactions.Get(EBotReactionCategoryType::Greeting).general,
            before.Get(EBotReactionCategoryType::Greeting).general);

  bot->SetReadyForGreeting();
  bot->TurnEnd();
  bot->TurnEnd();
  EXPECT_EQ(bot->greetings, 1);
}

TEST_F(SeatTest, WhoHasLeftOrFinishedIsShownOnce) {
  PlayerDynamicData first(0, 0, 3, true);
  first.Place = 1;
  Seat(0).UpdatePlayerDynamicData(first);
  for (int i = 0; i < 2; i++) Seat(0).CheckIfGameEnded(false);
  EXPECT_EQ(happened, std::vector<std::string>{"exit"}) << "the others play on without the user";

  // The second place has been won, and the fourth is that of a player who has given up.
  states[0]->Place = 1;
  states[1]->Place = 2;
  states[2]->Place = 4;
  // Actors 2 and 3 sit in seats 1 and 2. Seat 1 left after it had won the second place, so only
  // seat 2 counts as having given up.
  leftActors = {2, 3};
  for (int slot : {1, 2, 2}) Seat(slot).UpdatePlayerDynamicData(*states[static_cast<size_t>(slot)]);
  Frames(2);
  EXPECT_FALSE(Seat(1).HasGivenUp());
  EXPECT_TRUE(Seat(2).HasGivenUp());
  EXPECT_TRUE(board->boardParts[2]->Yard->StartTokens.empty());
}

TEST_F(SeatTest, AnEmptiedSeatWaitsForNothing) {
  Place(0, 0, ETokenHolderType::Normal, 5);
  Place(0, 1, ETokenHolderType::Normal, 20);
  // Two tokens can use the four, so the seat waits for a tap, and there is something for
  // ClearPlayer to call off.
  BeginTurn(0, {4});
  AskForMove();
  ASSERT_TRUE(IsOffered(0, 0));
  Seat(0).ClearPlayer();
  EXPECT_FALSE(IsOffered(0, 0));
  Seat(0).OnRollDiceClick();
  Seat(0).OnRerollDiceClick();
  Seat(0).OnPlayerTakeOverClick();
  // Long enough for a pending timer to show itself in a published step.
  Wait(30);
  EXPECT_EQ(Published(), "");
  Fill(0, EPlayerType::Human);
  EXPECT_EQ(Seat(0).GetPlayerName(), "Player 0");
}

}  // namespace
}  // namespace ludo
