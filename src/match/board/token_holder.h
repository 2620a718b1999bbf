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

// A place where tokens stand: a path tile, a yard slot, a home. Keeps its tokens in the order of their arrival and arranges them: each seat
// has a row, and the lowest row lies in front. While the place is offered as a choice, the player can tap it.
class TokenHolder : public BoardComponent {
 public:
  static constexpr float TokensMaxOffsetCoefX = 0.3F, TokensMaxOffsetCoefY = 0.4F;
  static constexpr float TutorialColliderSizeCoef = 1.2F;

  // Its number among the places of its type, around the whole board.
  int Id = 0;
  ETokenHolderType TileType{};
  std::vector<Ref<Token>> Tokens;

  // The box that takes taps while the place is offered; empty for a place that can't be tapped. It is as large as a finger needs, so the
  // boxes of neighbours overlap. `tapMiddle` moves the box to the figure of a token that stands here.
  std::optional<Vec2> tapArea;
  Vec2 tapMiddle;

  // Gives the place its number and type. In the tutorial match, its tap area also grows.
  void SetTileId(int id, ETokenHolderType tileType, bool isTutorialMatch);

  // Adds a token at the end of `Tokens` and arranges all. Does nothing when the token is already here.
  void AddToken(Token& token, TokenPace pace);
  // Removes a token and arranges the others. May also be called for a token that is not here.
  void RemoveToken(Token& token, TokenPace pace);
  // Moves one of the tokens here to the end of `Tokens`.
  void SetLastToken(Token& token);
  // Arranges the tokens.
  virtual void UpdateTileTokens(TokenPace pace);

  // Marks the place for a second, because a token would capture or get home here. Other types of hint do nothing.
  void HighlightTile(const SeatColors& look, EHintType hintType);
  void StopHighlightingTile();

  // Offers the place as a choice until `DisableClick`.
  void EnableClick(Callback<void(TokenHolder&)> onClick);
  void DisableClick();
  // Whether the place is offered and its tap area contains this point of the world.
  bool TakesTapAt(Vec2 worldPoint) const;
  void OnTileTapped();
  // Whether the tap area contains this point of the world, also while the place isn't offered.
  bool IsInReach(Vec2 worldPoint) const;
  // Called for a tap while the place isn't offered. The player's tokens here nod, and the place remembers the time, because the match may
  // offer it a moment later.
  void OnTappedEarly();
  double TappedEarlyAt() const { return tappedEarlyAt; }
  // How near the place is to a point: the distance to the nearest token's figure, and the depth of that token. If no token stands here, the
  // distance to the middle of the place counts.
  struct Nearness {
    float distance;
    int dept;
    bool IsBefore(const Nearness& other) const { return distance != other.distance ? distance < other.distance : dept > other.dept; }
  };
  Nearness NearnessOf(Vec2 worldPoint) const;

  // Whether a token of this seat would capture another token here.
  virtual bool CanCapture(int /*playerSlotIndex*/) const { return false; }

  // The drawing depth of the tokens here. It depends on the row of the board in which the place lies.
  int SortingOffset() const { return sortingOffset; }
  void SetSortingOffset(int offset) { sortingOffset = offset; }

 protected:
  // The tokens by the overlap index of their seats.
  using Groups = std::array<std::vector<Token*>, 5>;
  // Sorts the tokens into one group for each seat, and ranks all tokens here. Tokens with a higher rank cover those with a lower one.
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
