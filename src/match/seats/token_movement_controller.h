#pragma once

#include <memory>
#include <vector>

#include "platform/object/scene_object.h"

namespace ludo {

class IPlayerInfoProvider;
class Token;
class TokenHolder;
enum class ETokenHolderType : uint8_t;
enum class ETokenMoveType;

// Leads the tokens of one seat over the board: cuts the way where it bends, gives each stretch its time and sound, lets a token strike
// before it takes an opponent's place, and puts it down at the end. The tokens move themselves. The seat makes one controller for each
// move. The move goes on when the controller is gone, until the token has arrived or the scene ends.
class TokenMovementController {
 public:
  // `captureEnd` is called when a strike is over.
  TokenMovementController(IPlayerInfoProvider& player, Callback<void()> captureEnd) : player(player), captureEnd(std::move(captureEnd)) {}

  // Moves a token over these places, the destination last, with `moveTime` seconds for each; 0 puts it there at once. Calls back once the
  // token stands there. The list must not be empty.
  void StartMovingProcess(Token& token, std::vector<Ref<TokenHolder>> tilesToMove, ETokenMoveType moveType, ETokenHolderType resultTileType,
                          float moveTime, Callback<void()> onComplete);

  // Takes tokens away from the places on which they stand.
  static void RemoveTokensFromHolders(const std::vector<Ref<Token>>& tokens);

 private:
  IPlayerInfoProvider& player;
  Callback<void()> captureEnd;
};

}  // namespace ludo
