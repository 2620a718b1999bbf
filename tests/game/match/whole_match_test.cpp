/*
 * Plays matches in the complete scene, offline or through a local room service, and checks the way
 * from the first frame over the result to the lobby. WholeMatch lets the time pass and taps the
 * buttons, while hooks at the end of a frame catch what is only visible for a moment. The game's
 * singletons, such as DataManager and DialogManager, show the state of the same match and are read
 * directly. Most tests end with a look at the collected errors, so that a match which reaches its
 * end with complaints fails too.
 */
#include "board_watch.h"
#include "core/ui/dialog_manager.h"
#include "core/ui/problem_explanation_dialog.h"
#include "data/data_manager.h"
#include "data/enums/game_types.h"
#include "data/enums/match.h"
#include "data/game_data.h"
#include "data/models/user_models.h"
#include "data/records/config_data.h"
#include "data/records/user_data.h"
#include "engine/room/ludo_network_game_room.h"
#include "match/controller/match_connection.h"
#include "match/controller/match_end.h"
#include "match/seats/ludo_player.h"
#include "match_stage.h"
#include "match_ui/finish/chest_reward_open_dialog.h"
#include "match_ui/finish/game_finish_dialog.h"
#include "match_ui/hud/game_view_controller.h"
#include "match_ui/wait/room_code_dialog.h"
#include "persistence/cache/cache_service.h"
#include "platform/device/device.h"
#include "platform/object/scenes.h"

namespace ludo {
namespace {

// A dialog at the end has one button, or two when another match is offered.
void TapContinue(WholeMatch& match, const std::string& dialog) {
  // Which button is there is decided at the moment of the call, so the dialog has to be open
  // already. Callers wait for it first.
  match.Tap(dialog + (match.IsShown(dialog + "/ContinueCTA") ? "/ContinueCTA" : "/Continue"));
}

// Mode and number of players form the name of the test. As names must be unique, a pair can only
// be listed once, even with another game type.
struct MatchKind {
  const char* gameMode;
  int playersCount;
  EGameType gameType;
};

class WholeMatchTest : public testing::TestWithParam<MatchKind> {};

// From the first frame of the scene to the lobby, with everything that lies between.
TEST_P(WholeMatchTest, IsPlayedToItsEnd) {
  const MatchKind& kind = GetParam();
  WholeMatch match({.gameType = kind.gameType, .gameMode = kind.gameMode, .playersCount = kind.playersCount});
  BoardWatch watch;
  bool isTableSeen = false;
  // Checked in each frame, since the bare table could show for a single one. It counts as seen
  // when the next scene is requested and no dialog covers it.
  match.engine.AddHook(FrameStep::End, [&] {
    watch.Look();
    isTableSeen |= Scenes::IsLoadRequested() && !DialogManager::Instance()->IsAnyDialogOpen();
  });
  const UserData& user = *DataManager::Instance()->userData;
  // Matches with bots have a counter of their own. The sum has to rise by exactly one, whichever
  // of the two this kind of match uses.
  const int matches = user.finishedMatchesCount + user.finishedMatchesWithBotsCount;
  ASSERT_TRUE(match.PlayToEnd());
  // Makes sure that the watch has really looked at the board, as it can't find anything wrong
  // otherwise.
  EXPECT_GT(watch.Looks(), 10);
  EXPECT_GT(match.Match().OwnerPlayer()->Place, 0) << match.Places();  // the others may still play
  const bool hasWon = match.Match().OwnerPlayer()->HasPrizedPlace;

  match.WaitUntil(&IsDialogOpen<GameFinishDialog>, 10, "the result");
  match.Wait(8);
  TapContinue(match, "GameFinishDialog");
  // The chest only follows a place with a prize. After any other place, the way leads from the
  // result straight to the lobby.
  if (hasWon) {
    match.WaitUntil(&IsDialogOpen<ChestRewardOpenDialog>, 5, "the chest");
    match.Wait(15);
    TapContinue(match, "ChestRewardOpenDialog");
  }
  match.WaitUntil([] { return Scenes::ActiveName() == "MainScreen"; }, 10, "the lobby");
  EXPECT_FALSE(isTableSeen) << "cleared, for as long as the lobby loads";
  EXPECT_EQ(user.finishedMatchesCount + user.finishedMatchesWithBotsCount, matches + 1);
  EXPECT_FALSE(user.HasUncompleteGame());
  EXPECT_EQ(match.errors, std::vector<std::string>());
}

INSTANTIATE_TEST_SUITE_P(Modes, WholeMatchTest,
                         testing::Values(MatchKind{"Quick", 2, EGameType::MultiplayerLocal},
                                         MatchKind{"Quick", 4, EGameType::MultiplayerLocal},
                                         MatchKind{"Classic", 2, EGameType::MultiplayerLocal}, MatchKind{"Classic", 4, EGameType::VersusAI},
                                         MatchKind{"Zumvek", 2, EGameType::Training}, MatchKind{"Zumvek", 4, EGameType::MultiplayerLocal}),
                         [](const auto& info) { return std::string(info.param.gameMode) + std::to_string(info.param.playersCount); });

// The ring around a player's picture shows how much time is left for a decision.
TEST(MatchSceneTest, NobodyIsWaitedForWhileTheirTokenMoves) {
  WholeMatch match({.gameMode = "Classic", .playersCount = 4});
  // What is remembered of a token from the last frame in which it was looked at.
  struct Motion {
    Vec2 place;
    bool isMoving = false;
  };
  std::map<const Token*, Motion> before;
  int moves = 0, waits = 0;
  bool isWaiting = false;
  match.engine.AddHook(FrameStep::End, [&] {
    const auto turn = match.Match().TurnHolder();
    const auto seats = match.Match().LudoPlayers();
    const auto seat = std::ranges::find_if(seats, [&](LudoPlayer* one) { return turn && one->SlotIndex == turn->PlayerSlotIndex; });
    // Without a turn there is nobody to watch. The remembered places are dropped, so that later
    // ones are not compared with them.
    if (seat == seats.end()) return before.clear();
    // The panels have the same order as the players, so the index of the seat also finds its
    // panel.
    const auto& panel = GameViewController::Instance()->PlayerPanels()[static_cast<size_t>(seat - seats.begin())];
    // Stores whether the ring is shown now and returns whether it was shown in the frame before.
    const bool wasWaiting = std::exchange(isWaiting, panel->Avatar().turnTimerCircle->Object().IsActive());
    for (const Ref<Token>& token : (*seat)->Tokens) {
      const Vec2 place = token->Object().Position();
      // A token that is seen for the first time is entered with its present place, so its distance
      // is 0 and it doesn't count as moving.
      Motion& last = before.try_emplace(token.Get(), Motion{place}).first->second;
      const bool isMoving = Distance(place, last.place) > 0.02F;
      // If a token starts to move in frame 2, it is on its way from frame 3 on, when two frames in
      // a row have shown a movement.
      const bool isOnItsWay = isMoving && last.isMoving;  // a token that only makes room for another one moves for a single frame
      last = {place, isMoving};
      moves += isOnItsWay;
      // The ring must have been visible in both frames, so the frame in which it is switched on
      // doesn't count.
      waits += isOnItsWay && isWaiting && wasWaiting;
    }
  });
  match.Wait(120);
  // Zero waits would mean nothing if hardly any movement had been seen.
  EXPECT_GT(moves, 100);
  EXPECT_EQ(waits, 0);
}

TEST(MatchSceneTest, AnInterruptedMatchGoesOnWhereItWas) {
  WholeMatch match({.gameMode = "Classic", .playersCount = 4, .seed = 5});
  match.Wait(200);
  // This and the next lambda ask for the room at each call, so they describe the old room before
  // the scene is loaded again and the new one afterwards.
  auto seats = [&] {
    std::string text = "round " + std::to_string(match.Room()->GameRound());
    for (const auto& seat : *match.Room()->PlayersStatics()) text += ", " + seat->PlayerName.value();
    return text;
  };
  auto places = [&] {
    std::vector<std::string> tokens;
    for (const auto& token : match.Room()->GetAllTokens()) tokens.push_back(token->ToString());
    return tokens;
  };
  auto before = match.Room();
  const std::string seatsBefore = seats();
  const std::vector<std::string> placesBefore = places();
  const int64_t stepBefore = before->NextStepId();
  // A match that has barely begun could look restored although it had started anew.
  ASSERT_GT(stepBefore, 20);
  // Loading the scene again in the middle of the match is the interruption.
  Scenes::Load("Ludo");
  // There may be no room at all for a while, so a missing one must not be taken for the new one.
  match.WaitUntil([&] { return match.Room() && match.Room() != before; }, 5, "the new room");
  EXPECT_EQ(seats(), seatsBefore);
  EXPECT_GE(match.Room()->NextStepId(), stepBefore);
  // The seat whose turn it is may have made its next move already.
  int moved = 0;
  const std::vector<std::string> placesNow = places();
  for (size_t i = 0; i < placesBefore.size(); i++) moved += placesNow.at(i) != placesBefore[i];
  // A move changes the place of one token, or of two if it captures another. More changes would
  // mean that places got lost.
  EXPECT_LE(moved, 2);
  EXPECT_TRUE(match.PlayToEnd());
  EXPECT_EQ(match.errors, std::vector<std::string>());
}

TEST(MatchSceneTest, WhoQuitsGetsTheLastPlaceAndTheOthersAreForgotten) {
  WholeMatch match({.gameMode = "Quick", .playersCount = 4});
  match.Wait(30);
  match.Tap("Exit");
  match.Tap("Stay");
  match.Wait(1);
  // Staying has to close the question, so that the next tap on Exit asks again.
  EXPECT_FALSE(match.IsShown("Quit"));
  match.Tap("Exit");
  match.Tap("Quit");
  // With four seats, 4 is the last place. It is given at once, and not after the others have
  // finished.
  match.WaitUntil([&] { return match.Match().OwnerPlayer()->Place == 4; }, 5, "the last place");
  match.WaitUntil([] { return IsDialogOpen<GameFinishDialog>() || Scenes::ActiveName() == "MainScreen"; }, 5, "the way out");
  EXPECT_EQ(match.errors, std::vector<std::string>());
}

TEST(MatchSceneTest, ATutorialWithoutAScriptIsAnErrorAndNoCrash) {
  WholeMatch match({.gameType = EGameType::Tutorial, .playersCount = 2});
  // The error is there as soon as the match is constructed, so no time has to pass. An empty list
  // must stop the test here, before its first entry is read.
  ASSERT_FALSE(match.errors.empty());
  EXPECT_NE(match.errors.front().find("The tutorial match has no tokens"), std::string::npos) << match.errors.front();
}

TEST(MatchSceneTest, ANewcomerIsShownOneGoalAfterTheOther) {
  WholeMatch match({.gameMode = "Quick", .playersCount = 2});
  ASSERT_TRUE(match.WaitUntil([&] { return match.IsInMatch(); }));
  EXPECT_EQ(match.TextOf("Goal/Text"), "Capture a token to open your home");
  LudoPlayer& own = *match.Match().OwnerPlayer();
  // The room gets its new state before the match hears of the event, so that the next goal is
  // chosen from a state that fits. The second goal below is reached in the same order.
  match.Room()->GetPlayerDynamic(own.SlotIndex)->IsHomeOpen = true;
  match.Room()->UpdatePlayerDynamic();
  static_cast<IPlayerActionsHandler&>(match.Match()).PlayerCaptured(own, 0);
  EXPECT_EQ(match.TextOf("Goal/Text"), "Bring a token home");
  match.Room()->GetPlayerToken(own.SlotIndex, 0)->TileType = ETokenHolderType::Home;
  static_cast<IPlayerActionsHandler&>(match.Match()).PlayerTokenFinished(own, 0, false);
  // One token at home was the last goal, although the other tokens are still out.
  EXPECT_FALSE(match.IsShown("Goal"));
}

TEST(MatchSceneTest, PlayingAgainStartsAnotherMatch) {
  WholeMatch match({.gameType = EGameType::Training, .gameMode = "Zumvek", .playersCount = 2, .finishedMatches = 0});
  ASSERT_TRUE(match.PlayToEnd());
  match.WaitUntil(&IsDialogOpen<GameFinishDialog>, 10, "the result");
  // Only kept for comparison and not used to reach the controller, which goes away with its scene.
  GameController* before = GameController::Instance();
  match.Match().End().PlayAgain();
  match.Match().End().PlayAgain();  // a double tap
  // Between the two scenes there can be no controller, so this asks with InstanceIfAny.
  match.WaitUntil([&] { return GameController::InstanceIfAny() && GameController::InstanceIfAny() != before; }, 5, "the next scene");
  EXPECT_TRUE(match.PlayToEnd());
  EXPECT_EQ(match.errors, std::vector<std::string>());
}

TEST(OnlineMatchTest, AMatchSurvivesLostConnections) {
  auto rooms = LocalRooms::Start({"local"});
  WholeMatch match({.gameType = EGameType::Multiplayer, .gameMode = "Classic", .playersCount = 4, .rooms = rooms});
  UserData& user = *DataManager::Instance()->userData;
  const int coins = user.coins;
  user.userDataInited = true;  // as after a real start; otherwise nothing is saved
  match.WaitUntil([&] { return match.Match().IsGameStarted(); }, 20, "the start");
  // The fee is taken when the match starts, and the checks in the loop compare with the same
  // amount to find a second payment.
  EXPECT_EQ(user.coins, coins - GameData::GetGamePrice());
  EXPECT_EQ(CacheService::GetUserDataModel(false)->Coins, user.coins) << "the next start would give the fee back";
  const std::string name = match.Room()->Name();
  // With 40 seconds between them, the losses hit the match at different stages.
  for (int i = 0; i < 3; i++) {
    match.Wait(40);
    auto before = match.Room();
    rooms->LoseConnection("Anna");
    // The return brings a new room object, which tells that the connection is back. The unchanged
    // name then shows that it is the same match.
    match.WaitUntil([&] { return match.Room() && match.Room() != before; }, 10, "the return");
    EXPECT_EQ(match.Room()->Name(), name);
    // A dialog about the lost connection could also come late, so it gets some seconds to appear.
    match.Wait(3);
    EXPECT_FALSE(DialogManager::Instance()->IsAnyDialogOpen());
    EXPECT_EQ(user.coins, coins - GameData::GetGamePrice());  // paid once
  }
  EXPECT_TRUE(match.PlayToEnd());
  match.WaitUntil(&IsDialogOpen<GameFinishDialog>, 10, "the result");
  EXPECT_EQ(match.errors, std::vector<std::string>());
}

TEST(OnlineMatchTest, WithoutAServiceThePlayerIsToldAndGoesBack) {
  // No rooms are passed, so there is no service that an online match could reach.
  WholeMatch match({.gameType = EGameType::Multiplayer});
  match.WaitUntil(&IsDialogOpen<ProblemExplanationDialog>, 25, "an explanation");
  match.Wait(1);
  match.Tap("Ok");
  match.WaitUntil([] { return Scenes::ActiveName() == "MainScreen"; }, 5, "the lobby");
}

TEST(OnlineMatchTest, AFriendsRoomWaitsForFriendsAndTellsItsNumber) {
  WholeMatch match({.gameType = EGameType::MultiplayerWithFriends, .rooms = LocalRooms::Start({"local"})});
  match.WaitUntil(&IsDialogOpen<RoomCodeDialog>, 10, "the number");
  match.Wait(1);
  const ConfigData& config = *DataManager::Instance()->configData;
  const std::string code = match.Room()->Name();
  EXPECT_EQ(match.TextOf("RoomCodeDialog/Number"), code);
  match.Tap("RoomCodeDialog/Copy");
  EXPECT_EQ(Device::ClipboardText(), code);
  const auto& digits = config.multiplayerMatchConfig;
  // The number is made of the region's digits followed by the room's own. With 2 and 6 digits in
  // the config, for example, it would have 8.
  EXPECT_EQ(code.size(), static_cast<size_t>(digits.digitsCountForRegionCodeInRoomName + digits.roomNameDigitsCount));
  EXPECT_EQ(match.Match().Connection().GetRegionName(), match.Match().Connection().RegionName());
  match.Tap("RoomCodeDialog/Start");
  match.Wait(1);
  // The host's tap alone is not enough: as nobody else has come, it leads to the notice below and
  // not into a match.
  EXPECT_FALSE(match.Match().IsGameStarted());
  EXPECT_TRUE(match.IsShown("Waiting for friends!"));
  EXPECT_EQ(match.errors, std::vector<std::string>());
}

}  // namespace
}  // namespace ludo
