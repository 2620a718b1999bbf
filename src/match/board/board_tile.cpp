/*
 * Keeps a tile's picture, colour and lock in step with its kind and its action. The setters store
 * what they are given and refresh the view. InitView chooses the colour and ends in ShowTileType,
 * as InitViewSprite does too. ShowTileType chooses the picture, hides the lock and makes the tile
 * known to the tutorial.
 */
#include "match/board/board_tile.h"

#include "data/enums/tiles.h"
#include "match/board/board_look.h"
#include "match/board/board_surroundings.h"
#include "match/board/token.h"

namespace ludo {

void TokenMoveArrow::Init(BoardPathTile& startTile, BoardPathTile& endTile) {
  StartTile = startTile;
  EndTile = endTile;
}

// The colour that the sprite has at creation becomes the fallback for plain tiles, and for an
// action until InitAction brings its own colour.
void BoardTile::OnCreate() {
  if (tileSprite) DefaultColor = ActionColor = tileSprite->look.color;
}

void BoardTile::InitWithType(EBoardTileType tileType, Color color, float angleRotation, bool isCorner) {
  BoardTileType = tileType;
  IsCorner = isCorner;
  Init(color, angleRotation);
}

void BoardTile::InitWithType(std::string playerColorId, EBoardTileType tileType, SpritePtr assetImage, float angleRotation) {
  BoardTileType = tileType;
  Init(std::move(playerColorId), std::move(assetImage), angleRotation);
}

void BoardTile::InitType(EBoardTileType tileType) {
  BoardTileType = tileType;
  InitView();
}

void BoardTile::InitAction(BoardTileActionType actionType, std::shared_ptr<ludo::DynamicTileData> dynamicTileData, Color color,
                           SceneObject* actionObject) {
  ActionType = actionType;
  DynamicTileData = std::move(dynamicTileData);
  ActionColor = color;
  ActionObject = actionObject;
  if (actionObject) {
    actionObject->SetParent(Object());
    actionObject->SetLocalPosition({});
    actionObject->SetLocalScale(LudoBoardSettings->tileSizeInUnits);
  }
  // Comes last because InitView reads the ActionType and ActionColor set above.
  InitView();
}

void BoardTile::RemoveAction() {
  ActionType = BoardTileActionType::None;
  ActionObject = nullptr;
  InitView();
}

bool BoardTile::CanCapture(int playerSlotIndex) const {
  if (BoardTileType == EBoardTileType::Start || BoardTileType == EBoardTileType::Safe) return false;
  // The size is checked first, so front() is never called on an empty list. Two tokens of another
  // seat give false as well.
  return Tokens.size() == 1 && Tokens.front() && Tokens.front()->OwnerSlotIndex() != playerSlotIndex;
}

void BoardTile::InitView() {
  const bool isColored = BoardTileType == EBoardTileType::Finish || BoardTileType == EBoardTileType::Start;
  // An action's colour goes before the colour of the kind: a Start tile with an action shows
  // ActionColor, and DistinctiveColor again after RemoveAction.
  if (tileSprite)
    tileSprite->look.color = ActionType != BoardTileActionType::None ? ActionColor : isColored ? DistinctiveColor : DefaultColor;
  ShowTileType();
}

void BoardTile::InitViewSprite() {
  if (tileSprite && PartImage) tileSprite->sprite = PartImage;
  ShowTileType();
}

void BoardTile::ShowTileType() {
  // The safe mark wins even over a PartImage. On other kinds, a tile with a PartImage keeps the
  // sprite that it has.
  if (tileSprite && BoardTileType == EBoardTileType::Safe)
    tileSprite->sprite = safeMark;
  else if (tileSprite && !PartImage)
    tileSprite->sprite = plainTile;
  // Every refresh hides the lock, so a tile that must look closed has to be blocked after its last
  // refresh.
  SetBlockedState(false);

  if (auto& add = BoardSurroundings::Current().addTutorialTarget; add && ShouldBeHighlightedInTutorial() && !isTutorialTarget) {
    isTutorialTarget = true;
    add(Object(), EnumName(BoardTileType) + "_" + std::to_string(Id));
  }
}

bool BoardTile::ShouldBeHighlightedInTutorial() const {
  return BoardTileType != EBoardTileType::Common && BoardTileType != EBoardTileType::Entry;
}

void BoardTile::UnlockFinished() {
  if (auto& shake = BoardSurroundings::Current().shakeCamera) shake();
}

void BoardTile::SetBlockedState(bool isBlocked) {
  // A tile that never showed a lock has nothing to hide, so none is built for it.
  if (!isBlocked && !entryBlockedMark) return;
  if (!entryBlockedMark) entryBlockedMark = BuildEntryLock(Object());
  entryBlockedMark->SetActive(isBlocked);
}

void BoardTile::UpdateBlockedState(bool isBlocked) {
  // Must look at the lock before SetBlockedState hides it. Opening a tile that is already open
  // stays silent.
  if (!isBlocked && entryBlockedMark && entryBlockedMark->IsActiveSelf()) {
    ShowOpeningLock(Object());
    BoardSurroundings::PlaySound("block_changing_to_regular_home_tile");
  }
  SetBlockedState(isBlocked);
}

}  // namespace ludo
