#pragma once

#include <optional>

#include "engine/state/match_records.h"
#include "match/board/token_holder.h"
#include "platform/base/enum_names.h"
#include "platform/scene/sprite_renderer.h"

namespace ludo {

class BoardPathTile;

// An arrow on the board that leads from one tile to another.
class TokenMoveArrow : public Component {
 public:
  Ref<BoardPathTile> StartTile, EndTile;
  void Init(BoardPathTile& startTile, BoardPathTile& endTile);
};

// A place on the way around the board or into the home.
class BoardPathTile : public TokenHolder {
 public:
  Ref<TokenMoveArrow> TileArrow;
  void SetArrow(TokenMoveArrow& tileArrow) { TileArrow = tileArrow; }
};

enum class EBoardTileType { Common, Start, Safe, Entry, Finish };
LUDO_ENUM_NAMES(EBoardTileType, Common, Start, Safe, Entry, Finish)

// A tile of the track or of a finish line: shows what kind it is, what lies on it and whether the way into a home is still closed.
class BoardTile : public BoardPathTile {
 public:
  Ref<SpriteRenderer> tileSprite;
  SpritePtr plainTile, safeMark;

  bool IsCorner = false;  // the way bends here
  EBoardTileType BoardTileType = EBoardTileType::Common;
  BoardTileActionType ActionType{};
  std::shared_ptr<ludo::DynamicTileData> DynamicTileData;
  Color DefaultColor, ActionColor;
  Ref<SceneObject> ActionObject;  // what lies on a functional tile

  // These set the tile's kind, its colour or its picture, and show the tile.
  void InitWithType(EBoardTileType tileType, Color color, float angleRotation, bool isCorner);
  void InitWithType(std::string playerColorId, EBoardTileType tileType, SpritePtr assetImage, float angleRotation);
  void InitColor(Color color, float angleRotation) { Init(color, angleRotation); }
  void InitType(EBoardTileType tileType);

  // Makes this a functional tile and lays `actionObject` on it. `actionObject` can be null.
  void InitAction(BoardTileActionType actionType, std::shared_ptr<ludo::DynamicTileData> dynamicTileData, Color color,
                  SceneObject* actionObject);
  // Makes this a plain tile again. The caller removes the object that lay on it.
  void RemoveAction();

  // Whether a token of this seat would capture here: only a single token of another seat can be captured, and not on a start or safe tile.
  bool CanCapture(int playerSlotIndex) const override;

  // Shows or hides the lock on the way into a closed home.
  void SetBlockedState(bool isBlocked);
  // Like `SetBlockedState`, but when the lock opens, the player sees and hears it.
  void UpdateBlockedState(bool isBlocked);
  // Shakes the camera. Called when the lock has sprung open.
  void UnlockFinished();

  // Whether the tutorial can point at this tile.
  bool ShouldBeHighlightedInTutorial() const;

  void OnCreate() override;
  void InitView() override;
  void InitViewSprite() override;

 private:
  void ShowTileType();

  Ref<SceneObject> entryBlockedMark;  // made when first shown
  bool isTutorialTarget = false;
};

}  // namespace ludo
