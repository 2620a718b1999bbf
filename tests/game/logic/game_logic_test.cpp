/*
 * Runs the match logic on a LogicStage, which holds the room's data, the seats and the board, and
 * compares what the logic shows, publishes and reports with what is expected. A test fills in the
 * setup, calls Start, and then either begins turns on the logic or hands single steps to Play,
 * which measures how long a step takes to end. Tokens put down with Place give a test its starting
 * position. The tests range from a whole match of bots to the layout of a board, the choice of
 * playable tokens and the analytics events.
 */
#include "data/enums/match.h"
#include "data/enums/rules.h"
#include "data/enums/tiles.h"
#include "data/game_data.h"
#include "data/records/config_data.h"
#include "logic_stage.h"
#include "match/board/board_item.h"
#include "platform/base/random.h"

namespace ludo {
namespace {

// Everything that happens in a match passes through the logic, here with the real board. The board must always show what the room contains.
TEST(GameLogic, PlaysAWholeMatchOfBotsBack) {
  LogicStage match;
  // The fixed seed repeats the same random numbers in each run, so a failing turn can be found
  // again.
  Random::Seed(11);
  match.isWithBots = true;
  match.setup->rocketSpotsCount = match.setup->silverDiceCount = 3;
  match.setup->tileRespawnType = DynamicTileRespawnType::AfterTurn;
  for (int slot = 0; slot < 4; slot++) match.Fill(slot, EPlayerType::AI);
  match.Start();

  const auto hasWinner = [&] {
    return std::ranges::any_of(match.players, [&](const auto& seat) { return match.GetPlayerTokensInHome(seat->SlotIndex).size() == 4; });
  };
  // A match that gets no winner stops after 1000 turns and fails at the check below instead of
  // running forever.
  int turn = 0;
  for (; !hasWinner() && turn < 1000; turn++) {
    // The seats follow each other, so turn 6 belongs to seat 2. Each turn gets a holder of its own
    // with a single roll to make, so nothing is left over from the turn before.
    match.turnHolder = std::make_shared<TurnHolderPlayerData>(turn % 4);
    match.turnHolder->DiceRolls.push_back(std::make_shared<DiceData>(DiceType::Default, ERollType::NewRoll));
    match.goesOn = false;
    match.logic->TurnStart(turn % 4);
    match.Wait(1);
    match.goesOn = true;
    match.logic->DoNextMove(turn % 4, 0, -1);
    ASSERT_TRUE(match.WaitUntil([&] { return match.turnHolder->TurnEnded; }, 120, "the end of a turn"));
    // The room is ahead of the board, so the last tokens and tiles get time to arrive before both
    // are compared. The assertions stop the match at the first turn that differs.
    match.Wait(3);
    ASSERT_EQ(match.OnBoard(), match.InRoom()) << "after turn " << turn;
    ASSERT_EQ(match.board->Items.Tiles.size(), match.tiles.size()) << "after turn " << turn;
  }
  EXPECT_TRUE(hasWinner());
  EXPECT_EQ(match.errors, std::vector<std::string>{});
}

TEST(GameLogic, TellsOfTheEndOfAStepOnceAndAfterThePause) {
  LogicStage match;
  match.Start();
  match.turnHolder = std::make_shared<TurnHolderPlayerData>(0);
  match.turnHolder->TurnEnded = true;
  auto move = [](int slot, int token, int id, ETokenMoveType type) {
    return std::make_shared<TokenMoveStep>(1, slot, 0.F, token, id, ETokenHolderType::Normal, 6, type, ETokenMoveCause::Choose);
  };
  // Play returns the seconds until the end was told: the pause of 0.5 plus at least 0.1 for the
  // move itself.
  EXPECT_GE(match.Play(move(0, 0, 1, ETokenMoveType::Normal), 0.5F), 0.5 + 0.1);
  EXPECT_EQ(match.TokenOf(0, 0).TokenHolder, &match.Holder(ETokenHolderType::Normal, 1));

  // The room has moved the captured token home before the step is played. The next step doesn't have to wait until the token has arrived.
  match.Place(1, 2, ETokenHolderType::Normal, 5);
  auto captured = match.GetPlayerToken(1, 2);
  // The yard slots are numbered through all seats, four for each, so token 2 of seat 1 goes to 4 +
  // 2 = 6.
  captured->TileType = ETokenHolderType::Yard;
  captured->PositionId = 6;
  auto capture = std::make_shared<TokenCaptureStep>(2, 0, 0, 1, 2);
  EXPECT_LT(match.Play(capture, 0, true), 0.05);
  EXPECT_EQ(match.TokenOf(1, 2).TokenHolder, &match.Holder(ETokenHolderType::Yard, 6));

  // A step that can't be shown, for example a wrong one from another device, must still end.
  for (const std::shared_ptr<AStep>& odd : std::initializer_list<std::shared_ptr<AStep>>{
           move(9, 0, 1, ETokenMoveType::Normal), move(0, 7, 1, ETokenMoveType::Normal), move(0, 0, 4000, ETokenMoveType::Straight),
           std::make_shared<TokenCaptureStep>(3, 0, 0, -1, 0), std::make_shared<GameStartStep>(4, 0),
           std::make_shared<DynamicTileUseStep>(5, -3, ETokenHolderType::Normal, BoardTileActionType::SilverDice, 0, 0),
           std::make_shared<DynamicTileUseStep>(6, 0, ETokenHolderType::Yard, BoardTileActionType::SilverDice, 0, 0),
           std::make_shared<DynamicTileAddStep>(7, 9000, ETokenHolderType::Normal, BoardTileActionType::Rocket, 3), nullptr})
    EXPECT_NEAR(match.Play(odd, 0.5F), 0.5, 0.05);
}

TEST(GameLogic, LaysAPublishedBoardOut) {
  LogicStage match;
  match.Start();
  auto tile = [](int id, ETokenHolderType place, BoardTileActionType type) {
    return std::make_shared<DynamicTileData>(id, place, type, 4);
  };
  // Tile 3 is in the first layout only, so it must be empty at the end.
  match.logic->ApplyInitialData({tile(3, ETokenHolderType::Normal, BoardTileActionType::Rocket)}, {});
  // A second layout replaces the first one. Tiles that don't exist on the board, or can't have an item, are ignored.
  match.logic->ApplyInitialData(
      {tile(8, ETokenHolderType::Normal, BoardTileActionType::SilverDice), tile(5, ETokenHolderType::Normal, BoardTileActionType::Rocket),
       tile(5, ETokenHolderType::Normal, BoardTileActionType::SilverDice), tile(0, ETokenHolderType::Home, BoardTileActionType::Rocket),
       tile(777, ETokenHolderType::Normal, BoardTileActionType::Rocket),
       tile(2, ETokenHolderType::Normal, static_cast<BoardTileActionType>(40))},
      {std::make_shared<TokenData>(1, 2, 30, ETokenHolderType::Normal), std::make_shared<TokenData>(1, 8, 30, ETokenHolderType::Normal),
       std::make_shared<TokenData>(9, 2, 30, ETokenHolderType::Normal), std::make_shared<TokenData>(3, 0, -5, ETokenHolderType::Normal)});
  // Only the first token is laid out. With four seats of four tokens each there is no seat or
  // token 8 or 9, and -5 is no position.
  EXPECT_EQ(match.OnBoard(), "2/1 Normal 30, ");
  std::string items;
  for (int id = 0; id < 52; id++)
    if (match.Tile(id).ActionType != BoardTileActionType::None)
      items += std::to_string(id) + " " + EnumName(match.Tile(id).ActionType) + ", ";
  // Tile 5 was given twice, and the first item stays. Tile 2 remains empty because 40 is not a
  // type that it can show.
  EXPECT_EQ(items, "5 Rocket, 8 SilverDice, ");
}

TEST(GameLogic, BeginsWithTokensOnTheWay) {
  LogicStage match;
  match.setup->noSafeSpots = false;
  match.Start();
  struct Case {
    bool onSafeTiles, bigShift;
    int seats, count;
    std::string expected;  // the places of the first seat's tokens: s and the number of a safe tile, or y and the number of a yard slot
  };
  // With the safe tiles counted from 0 to 7, the tokens stand three apart: 0, 3 and 6. The fourth
  // would need 9, so it stays in the yard. With the big shift and two seats the distance is five:
  // after 0 and 5 comes 10, which doesn't exist.
  for (const Case& c : std::vector<Case>{{false, false, 4, 0, "y0 y1 y2 y3"},
                                         {false, false, 4, 1, "s0 y1 y2 y3"},
                                         {true, false, 2, 2, "s0 s3 y2 y3"},
                                         {true, true, 4, 2, "s0 s3 y2 y3"},
                                         // There are eight safe tiles on the way.
                                         {true, true, 4, 4, "s0 s3 s6 y3"},
                                         {true, true, 2, 3, "s0 s5 y2 y3"}}) {
    ConfigData& config = *DataManager::Instance()->configData;
    config.hasPreDeployedTokens = c.onSafeTiles;
    config.preDeployedTokenBigShift = c.bigShift;
    auto players = match.GetPlayers();
    // The list is cut to the seats of the case, and UpdatePlayers has to pass it on before the
    // safe tiles and the tokens are asked for.
    players.resize(static_cast<size_t>(c.seats));
    match.logic->UpdatePlayers(players);
    const auto safe = match.logic->TokenPathDeterminationRule->GetPlayerSafeTiles(0);
    ASSERT_EQ(safe.size(), 8U);
    const auto placed = match.logic->GenerateTokensInitialData(c.count);
    // Tokens that stay in the yard are in the list as well: 2 seats make 8 entries, 4 seats 16.
    // The first four belong to seat 0.
    ASSERT_EQ(placed.size(), static_cast<size_t>(c.seats * 4));
    std::string places;
    for (int k = 0; k < 4; k++) {
      const TokenData& token = *placed[static_cast<size_t>(k)];
      auto onSafe = std::ranges::find_if(safe, [&](const auto& tile) { return tile->IsSamePlace(token); });
      places += onSafe == safe.end() ? "y" + std::to_string(token.PositionId) : "s" + std::to_string(onSafe - safe.begin());
      if (k < 3) places += " ";
    }
    EXPECT_EQ(places, c.expected);
  }
}

TEST(GameLogic, KnowsWhatCanBePlayed) {
  LogicStage match;
  match.Start();
  match.Place(0, 0, ETokenHolderType::Normal, 10);
  match.Place(0, 1, ETokenHolderType::Normal, 10);
  match.Place(0, 2, ETokenHolderType::Finish, 2);  // three steps from home
  struct Case {
    std::vector<int> dice;
    std::string expected;
  };
  // Two tokens on tile 10 make one entry, and two equal dice one value. The token three steps from
  // home needs exactly a 3, so a 4 or more leaves it out.
  for (const Case& c : std::vector<Case>{{{}, ""},
                                         {{3}, "Normal 10: 3; Finish 2: 3; "},
                                         {{4, 4}, "Normal 10: 4; "},
                                         // Only a six leads out of the yard.
                                         {{5, 6}, "Normal 10: 5 6; Yard 3: 6; "}}) {
    match.turnHolder = std::make_shared<TurnHolderPlayerData>(0);
    for (int value : c.dice)
      match.turnHolder->UnusedDices.push_back(std::make_shared<DiceResultData>(DiceType::Default, value, ERollType::NewRoll));
    std::string playable;
    for (const auto& [tile, values] : match.logic->GetAvailableTilesToPlay()) {
      playable += std::string(EnumName(tile->TileType)) + " " + std::to_string(tile->PositionId) + ":";
      for (int value : values) playable += " " + std::to_string(value);
      playable += "; ";
    }
    EXPECT_EQ(playable, c.expected);
  }
}

// New tiles are made by the device that plays the seat, and never in the tutorial.
TEST(GameLogic, AddsTilesWhenItsOwnSeatBegins) {
  LogicStage match;
  match.goesOn = false;
  match.setup->rocketSpotsCount = 2;
  match.setup->tileRespawnType = DynamicTileRespawnType::AfterTurn;
  match.Start();
  match.ownedSlots = {0};
  // This call and the next one must publish nothing: seat 1 is not played by this device, and seat
  // 0 begins its turn in the tutorial.
  match.logic->TurnStart(1);
  match.isTutorial = true;
  match.logic->TurnStart(0);
  EXPECT_TRUE(match.published.empty());
  match.isTutorial = false;
  match.logic->TurnStart(0);
  // Two rocket spots make two tiles. They are published during the call, while the board is given
  // time to show them.
  EXPECT_EQ(match.published.size(), 2U);
  match.Wait(2);
  EXPECT_EQ(match.board->Items.Tiles.size(), 2U);
}

TEST(GameLogic, OpensAHomeWithItsArrowAfterACapture) {
  LogicStage match;
  match.setup->withArrows = match.setup->hasBlockers = true;
  match.Start();
  match.logic->StartGame(match, match, match.GetPlayers(), nullptr);  // as after a reconnection
  // Still eight arrows after the second start, so it has not added new ones to those of the first.
  EXPECT_EQ(match.board->Object().GetAllInChildren<TokenMoveArrow>().size(), 8U);
  match.Place(2, 0, ETokenHolderType::Normal, 20);
  // Seat 1 captures a token of seat 2, so only the arrow on the first tile of seat 1's finish path
  // is switched on.
  match.Play(std::make_shared<TokenCaptureStep>(1, 1, 0, 2, 0));
  for (int slot = 0; slot < 4; slot++)
    EXPECT_EQ(match.Seat(slot).PlayerFinishPath.front()->TileArrow->Object().IsActive(), slot == 1) << slot;
}

TEST(GameLogic, ReportsWhatTheUsersTokensDo) {
  LogicStage match;
  match.Start();
  match.Place(0, 1, ETokenHolderType::Normal, 10);
  match.Place(1, 0, ETokenHolderType::Normal, 12);
  struct Case {
    int token, target;
    ETokenHolderType type;
    std::string kind;
  };
  // The rows build on each other: token 0 leaves the yard in the first one and then goes on from
  // where the row before has put it. Tile 10 holds token 1 of the same seat, hence "Stack".
  for (const Case& c : std::vector<Case>{{0, 1, ETokenHolderType::Normal, "Deploy"},
                                         {0, 10, ETokenHolderType::Normal, "Stack"},
                                         {0, 12, ETokenHolderType::Normal, "Normal"},  // an opponent alone is no stack
                                         {0, 14, ETokenHolderType::Normal, "Safe Spot"},
                                         {0, 1, ETokenHolderType::Finish, "Finish"},
                                         {0, 0, ETokenHolderType::Home, "Home"}}) {
    match.analytics->events.clear();
    match.Play(std::make_shared<TokenMoveStep>(1, 0, 0.F, c.token, c.target, c.type, 6, ETokenMoveType::Straight, ETokenMoveCause::Choose));
    // The types are joined, so an event sent twice would read "DeployDeploy" and fail.
    std::string kind;
    for (const auto& event : match.analytics->events)
      if (event.name == "gp_action_player_tokenMove") kind += event["action_type"];
    EXPECT_EQ(kind, c.kind);
  }
}

TEST(GameLogic, ReportsTheCapturesThatConcernTheUser) {
  LogicStage match;
  match.Start();
  // Seat 0 is the user. When it captures, the report has the number of the capturing token, 2.
  // When it loses a token, the report has that token's number, 3, and the empty action type leaves
  // two spaces. A capture between two other seats is not reported.
  const std::tuple<int, int, std::string> cases[] = {
      {0, 1, "token_action_2 player_capture 2"}, {1, 0, "gp_action_opponent_tokenCaptured  3"}, {1, 2, ""}};
  for (const auto& [attacker, victim, expected] : cases) {
    match.Place(victim, 3, ETokenHolderType::Normal, 20);
    match.analytics->events.clear();
    match.Play(std::make_shared<TokenCaptureStep>(1, attacker, 2, victim, 3));
    std::string reported;
    for (const auto& event : match.analytics->events) reported += event.name + " " + event["action_type"] + " " + event["token_number"];
    EXPECT_EQ(reported, expected);
  }
}

}  // namespace
}  // namespace ludo
