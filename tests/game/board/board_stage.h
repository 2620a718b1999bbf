#pragma once

#include "match/board/board_look.h"
#include "match/board/ludo_board.h"
#include "support/ui_driver.h"

namespace ludo {

// A seat with only what the board needs to know of it.
class TestSeat : public IPlayerInfoProvider {
 public:
  TestSeat(int part, int actor) : part(part), actor(actor) {}
  int GetActorNumber() override { return actor; }
  int GetSlotIndex() override { return part; }
  int GetPlayerBoardPartIndex() override { return part; }
  bool GetIsInitialized() override { return true; }
  bool GetIsOwner() override { return part == 0; }
  bool GetIsRerollEnabled() override { return false; }
  bool GetIsAvatarEmbedded() override { return true; }
  bool GetIsHomeOpen() override { return true; }
  std::string GetAvatarUrl() override { return {}; }
  std::string GetPlayerName() override { return {}; }
  EPlayerType GetPlayerType() override;
  Color GetPlayerColor() override { return {}; }
  SpritePtr GetColoredAvatarFrame() override { return nullptr; }
  SpritePtr GetColoredDiceChooseBackground() override { return nullptr; }
  int GetPlayerActionNumber() override { return 0; }
  int GetPlayerDiceRollNumber() override { return 0; }
  int GetPlace() override { return -1; }
  int GetGoldenDiceRollsCount() override { return 0; }
  int GetGoldenDiceRollsInTurnCount() override { return 0; }
  int GetRerollPrice() override { return 0; }
  std::shared_ptr<SkinData> GetPlayerDiceSkin() override { return nullptr; }
  float GetPlayerTurnTime() override { return 10; }

 private:
  int part, actor;
};

struct StageOptions {
  int legTiles = 6;
  int parts = 4;
  BoardKind kind = BoardKind::Regular;
  bool isTutorial = false;
  bool hasSafeSpots = true;  // besides the start tiles, which are always safe
  std::string city = "lagos";
  Vec2 screen{1080, 1920};
};

// A scene with only a board, on a virtual clock. Each quarter has a seat with its tokens in the yard. Tests place the tokens and check what
// happens, also with pictures.
class BoardStage : public AppTest {
 public:
  using Options = StageOptions;
  explicit BoardStage(Options options = {});

  // Puts a token of a quarter on a place, given by its number, and returns it.
  Token& Put(int part, int token, ETokenHolderType type, int id);
  Token& TokenOf(int part, int token) { return *board->boardParts.at(static_cast<size_t>(part))->tokens.at(static_cast<size_t>(token)); }
  TokenHolder& Holder(ETokenHolderType type, int id) { return *board->GetTokenHolderById(id, type, 0); }

  // Adds a canvas for the effects of the interface, with an avatar as their target.
  void AddInterface();

  Ref<LudoBoard> board;
  Ref<SceneObject> avatar;
  Ref<Animator> avatarAnimator;
  std::vector<std::unique_ptr<TestSeat>> seats;
  std::vector<std::pair<std::string, int>> sounds;  // the ids of the played sounds, and which clip of each

 private:
  void TestBody() override {}
};

}  // namespace ludo
