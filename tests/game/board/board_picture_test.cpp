/*
 * Plays moments of a match on a BoardStage and draws them, failing on any line that reaches the
 * log meanwhile. The fixture listens from before the test body and afterwards expects an empty
 * list. Test bodies place tokens or items, let the virtual clock run into an animation and call
 * Save, which draws in every run and writes a file only on request. The pictures themselves aren't
 * compared; Moves also checks that its moves end.
 */
#include <gtest/gtest.h>

#include <cstdlib>

#include "board_stage.h"
#include "data/enums/match.h"
#include "data/enums/race.h"
#include "data/enums/rewards.h"
#include "data/enums/tiles.h"
#include "data/records/match_start.h"
#include "engine/rules/ludo_game_logic_creator.h"
#include "match/board/board_arrows.h"
#include "match/board/board_chest_icon_show.h"
#include "match/board/board_item.h"
#include "match/seats/token_movement_controller.h"
#include "platform/base/log.h"

namespace ludo {
namespace {

// Draws moments of a match. No picture that they show may be missing. With LUDO_PICTURES=<folder> the results are also saved there.
class BoardPictureTest : public testing::Test {
 protected:
  // The stage is local to each test body, so it is gone by now and lines logged while it was taken
  // down count too. The level is ignored: a mere notice fails the test.
  void TearDown() override {
    Log::StopListening(listener);
    EXPECT_EQ(problems, std::vector<std::string>());
  }
  // The scene is drawn even when no folder is given, so that whatever drawing logs is found in
  // every run. The list itself is dropped.
  void Save(BoardStage& stage, const std::string& name) {
    DrawList list;
    DrawScene(list);
    if (const char* folder = std::getenv("LUDO_PICTURES")) stage.SavePicture(std::string(folder) + "/" + name + ".png");
  }

  // Declared before the listener, which writes into it from the moment it's registered.
  std::vector<std::string> problems;
  int listener = Log::Listen([this](LogLevel, const std::string& line) { problems.push_back(line); });
};

void Scatter(BoardStage& stage) {
  // Covers one seat alone on 3, two seats on 9, three seats on 14 and two tokens of one seat on
  // 30, so that several layouts of a shared tile show up.
  stage.Put(0, 0, ETokenHolderType::Normal, 3);
  stage.Put(0, 1, ETokenHolderType::Normal, 9);
  stage.Put(1, 0, ETokenHolderType::Normal, 9);
  stage.Put(1, 1, ETokenHolderType::Normal, 14);
  stage.Put(2, 0, ETokenHolderType::Normal, 14);
  stage.Put(3, 0, ETokenHolderType::Normal, 14);
  stage.Put(2, 1, ETokenHolderType::Normal, 30);
  stage.Put(2, 2, ETokenHolderType::Normal, 30);
  // A quarter has five finish tiles here, so 17 = 3 * 5 + 2 is the third one of quarter 3.
  stage.Put(3, 1, ETokenHolderType::Finish, 17);
  stage.Put(3, 2, ETokenHolderType::Home, 3);
  stage.Put(0, 2, ETokenHolderType::Home, 0);
  stage.Put(0, 3, ETokenHolderType::Home, 0);
}

TEST_F(BoardPictureTest, Board) {
  BoardStage stage;
  Scatter(stage);
  stage.board->boardParts[0]->Yard->AnimateYard();
  stage.TokenOf(0, 0).MoveToFront();
  stage.TokenOf(0, 0).StartActiveAnimation(false);
  stage.Wait(0.75);
  Save(stage, "board");
}

TEST_F(BoardPictureTest, EveryBoardAndScreen) {
  for (Vec2 screen : {Vec2{1080, 1920}, Vec2{1080, 2400}, Vec2{1536, 2048}})
    for (BoardKind kind : {BoardKind::Regular, BoardKind::Simple})
      for (int legTiles : {6, 4}) {
        BoardStage stage({.legTiles = legTiles,
                          .kind = kind,
                          .isTutorial = legTiles == 4,
                          .city = screen.y == 2400 ? "cairo" : "nairobi",
                          .screen = screen});
        stage.TokenOf(0, 0).StartActiveAnimation(kind == BoardKind::Simple);
        stage.Wait(0.4);
        // Gives names such as simple4_2400. The height is enough to tell the screens apart, since
        // all three differ in it.
        Save(stage, std::string(kind == BoardKind::Simple ? "simple" : "regular") + std::to_string(legTiles) + "_" +
                        std::to_string(static_cast<int>(screen.y)));
      }
}

// Everything that can lie on the board.
TEST_F(BoardPictureTest, Items) {
  for (Vec2 screen : {Vec2{1080, 1920}, Vec2{1080, 2400}, Vec2{1536, 2048}}) {
    BoardStage stage({.screen = screen});
    stage.AddInterface();
    LudoGameLogicCreator creator;
    LudoGameLogicSetup setup;
    setup.withArrows = true;
    BoardArrows::Lay(*stage.board, *creator.Arrows(setup));
    // Tiles are shared out so that no two of these items meet: the rules take 2 to 6 and, with 26
    // added, the tiles half a round of 52 further on, 28 to 32. The counter then stands at 7, and
    // the rewards go to 10, 13, 16 and 19.
    int id = 2;
    auto lay = [&](std::shared_ptr<DynamicTileData> data) {
      stage.board->Items.Lay(data, dynamic_cast<BoardTile&>(stage.Holder(ETokenHolderType::Normal, data->PositionId)), true);
    };
    for (FunctionalTilesRule* rule : std::initializer_list<FunctionalTilesRule*>{
             creator.rainbowDiceRule.get(), creator.goldenDiceRule.get(), creator.rocketTilesRule.get(), creator.silverDiceRule.get(),
             creator.leaderboardRewardRule.get()}) {
      lay(rule->CreateFunctionalTileData(id, ETokenHolderType::Normal));
      lay(rule->CreateFunctionalTileData(id + 26, ETokenHolderType::Normal));
      id++;
    }
    for (RewardType type : {RewardType::Coin, RewardType::Gem, RewardType::Exp, RewardType::EventCurrency})
      lay(creator.boardRewardRule->CreateFunctionalTileData(id += 3, ETokenHolderType::Normal, type));
    BoardChestIconShow& chest = BoardChestIconShow::Build(stage.board->Object());
    chest.Object().SetActive(true);
    chest.Init({}, screen.y == 1920 ? 10 : 5);
    chest.PlayAnimation(true);
    stage.Wait(1.5);
    Save(stage, "items_" + std::to_string(static_cast<int>(screen.y)));
  }
}

// Each kind of item from its tile to the avatar.
TEST_F(BoardPictureTest, TakenItems) {
  BoardStage stage;
  stage.AddInterface();
  auto lay = [&](BoardTileActionType type) -> SceneObject& {
    return BuildBoardItem(stage.Holder(ETokenHolderType::Normal, 3).Object(), type);
  };
  auto film = [&](SceneObject& item, const std::string& name) {
    // The item is destroyed before the first picture, so the film shows what its removal set going
    // without it, and the next item doesn't share tile 3 with it.
    item.Destroy();
    for (int i = 0; i < 20; i++) {
      stage.Frames(7);
      Save(stage, "taken_" + name + std::to_string(100 + i));
    }
    stage.Wait(1);
  };
  auto take = [&](BoardTileActionType type, auto kind, int multiplier) {
    auto& item = *lay(type).Get<BoardRewardItem>();
    item.Init(kind);
    item.RemoveFromBoard(false, 20, multiplier, stage.avatar.Get(), stage.avatarAnimator.Get(), nullptr);
    film(item.Object(), EnumName(kind));
  };
  for (auto [type, multiplier] : {std::pair{RewardType::Coin, 5},
                                  {RewardType::Gem, 3},
                                  {RewardType::Exp, 1},
                                  {RewardType::Collection, 2},
                                  {RewardType::EventCurrency, 2}})
    take(BoardTileActionType::BoardReward, type, multiplier);
  take(BoardTileActionType::Rocket, BoardBonusType::Rocket, 1);
  take(BoardTileActionType::SilverDice, BoardBonusType::SilverDice, 1);
  auto& race = *lay(BoardTileActionType::LeaderboardReward).Get<LBGameBoardItem>();
  race.Init(EObjectiveType::LeaderBoardReward, {});
  race.RemoveFromBoard(false, 4, 10, stage.avatar.Get(), stage.avatarAnimator.Get());
  film(race.Object(), "Race");
}

// A strip of small pictures, one every so many frames.
TEST_F(BoardPictureTest, Moves) {
  BoardStage stage;
  stage.Put(0, 0, ETokenHolderType::Normal, 1);
  stage.Put(0, 1, ETokenHolderType::Finish, 2);
  stage.Put(2, 1, ETokenHolderType::Normal, 30);
  stage.Put(3, 0, ETokenHolderType::Normal, 8);
  stage.Put(3, 1, ETokenHolderType::Normal, 42);
  int done = 0;
  auto move = [&](int part, int token, std::vector<std::pair<ETokenHolderType, int>> way, ETokenMoveType type, float time) {
    std::vector<Ref<TokenHolder>> holders;
    for (auto [holderType, id] : way) holders.push_back(stage.Holder(holderType, id));
    // The controller ends with this call, while the steps take place in later frames, so a move
    // must finish and raise done without it.
    TokenMovementController mover(*stage.seats[static_cast<size_t>(part)], nullptr);
    mover.StartMovingProcess(stage.TokenOf(part, token), holders, type, way.back().first, time, [&] { done++; });
  };
  using enum ETokenHolderType;
  move(0, 0, {{Normal, 2}, {Normal, 3}, {Normal, 4}, {Normal, 5}, {Normal, 6}, {Normal, 7}, {Normal, 8}}, ETokenMoveType::Normal, 0.19F);
  move(0, 1, {{Finish, 3}, {Finish, 4}, {Home, 0}}, ETokenMoveType::Normal, 0.19F);
  move(1, 0, {{Normal, 14}}, ETokenMoveType::Normal, 0.19F);
  // Yard slots count four to a quarter, so 9 = 2 * 4 + 1 is the second slot of quarter 2, whose
  // token goes back.
  move(2, 1, {{Yard, 9}}, ETokenMoveType::Straight, 0.8F);
  move(3, 1, {{Normal, 46}}, ETokenMoveType::Rocket, 0.19F);
  for (int i = 0; i < 32; i++) {
    stage.Frames(3);
    Save(stage, "move" + std::to_string(100 + i));
  }
  // Leaves time for moves that outlast the 96 filmed frames before they are counted.
  stage.Wait(1);
  EXPECT_EQ(done, 5);
}

}  // namespace
}  // namespace ludo
