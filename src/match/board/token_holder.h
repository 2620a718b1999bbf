#pragma once

#include <array>
#include <optional>
#include <set>
#include <vector>

#include "match/board/board_component.h"
#include "platform/base/callback.h"

namespace ludo {

class Token;
enum class EHintType;
enum class ETokenHolderType : uint8_t;

// Whether tokens change their size and place at once or in a short motion.
enum class TokenPace { Animated, Instant };

// A place where tokens stand: a path tile, a yard slot, a home. Keeps the tokens on it in the order of their arrival and arranges them:
// each seat has a row, the lowest in front, and the tokens of one seat stand side by side. Offered as a choice, it takes taps.
class TokenHolder : public BoardComponent {
 public:
  static constexpr float TokensMaxOffsetCoefX = 0.3F, TokensMaxOffsetCoefY = 0.4F;
  static constexpr float TutorialColliderSizeCoef = 1.2F;

  // Its number among the places of its type, around the whole board.
  int Id = 0;
  ETokenHolderType TileType{};
  std::vector<Ref<Token>> Tokens;

  // The box that takes taps while the place is offered; empty for a place that can't be tapped. It is as large as a finger needs, so boxes
  // overlap. Its middle is that of a figure standing here.
  std::optional<Vec2> tapArea;
  Vec2 tapMiddle;

  // Gives it its number. A tutorial has larger tap areas.
  void SetTileId(int id, ETokenHolderType tileType, bool isTutorialMatch);

  // Puts a token down as the last one. Nothing happens when it is already here.
  void AddToken(Token& token, TokenPace pace);
  // Takes a token away and arranges the others; harmless when it is not here.
  void RemoveToken(Token& token, TokenPace pace);
  // Makes one of the tokens here the last one.
  void SetLastToken(Token& token);
  // Arranges the tokens.
  virtual void UpdateTileTokens(TokenPace pace);

  // Marks the place for a second as one where a token would capture or get home; other hints do nothing. One of the looks can be null.
  void HighlightTile(const ludo::PlayerColorAssets* playerColorAssets, const SimpleColorPalette* simpleColorPalette, EHintType hintType);
  void StopHighlightingTile();

  // Offers the place as a choice until `DisableClick`.
  void EnableClick(Callback<void(TokenHolder&)> onClick);
  void DisableClick();
  // Whether a point of the world lies in the tap area of an offered place.
  bool TakesTapAt(Vec2 worldPoint) const;
  void OnTileTapped();
  // Whether a point lies in the tap area, on offer or not.
  bool IsInReach(Vec2 worldPoint) const;
  // Called for a tap while the place isn't offered. The player's tokens here nod, and the place remembers the time, because the match may
  // offer it a moment later.
  void OnTappedEarly();
  double TappedEarlyAt() const { return tappedEarlyAt; }
  // Of the tokens here: how far the nearest figure lies from a point, and how deep. Without tokens the middle of the place counts.
  struct Nearness {
    float distance;
    int dept;
    bool IsBefore(const Nearness& other) const { return distance != other.distance ? distance < other.distance : dept > other.dept; }
  };
  Nearness NearnessOf(Vec2 worldPoint) const;

  // Whether a token of that seat would capture here.
  virtual bool CanCapture(int /*playerSlotIndex*/) const { return false; }

  // Depth of the tokens here, from the row of the board in which it lies.
  int SortingOffset() const { return sortingOffset; }
  void SetSortingOffset(int offset) { sortingOffset = offset; }

 protected:
  // The tokens by the overlap index of their seats.
  using Groups = std::array<std::vector<Token*>, 5>;
  // Sorts the tokens into groups and ranks them over the whole place, which decides which token covers which.
  Groups GroupTokens();
  // Puts the groups in rows around a point: one above the other, or side by side.
  enum class Rows { Stacked, Abreast };
  void PlaceTokens(const Groups& groups, Rows rows, Vec2 middle, TokenPace pace);

  std::set<int> differentTokenTypes;  // the seats that have tokens here, by actor number

 private:
  Ref<SceneObject>& Highlight(EHintType hintType);

  Callback<void(TokenHolder&)> onClick;
  Ref<SceneObject> highlightTile, highlightColoredTile;  // made when first shown
  int sortingOffset = 0;
  double tappedEarlyAt = -1'000;  // by the game's time
};

}  // namespace ludo
