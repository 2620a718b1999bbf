/*
 * Shows the user which move the rules engine would choose. The engine's choice is stored in
 * members first, and the path, the bubble and the tap handler then read it from there. A choice
 * with a known reason is explained at once by a bubble, in some cases with a running highlight
 * along its path, while one without a reason gets only a delayed hand. RemoveHandHint undoes all
 * of these and clears the shared choice.
 */
#include "core/singletons/coroutine_runner.h"
#include "core/ui/popup_manager.h"
#include "data/enums/match.h"
#include "match/board/ludo_board.h"
#include "match/board/tile_tap_detection.h"
#include "match/board/token.h"
#include "match/seats/human_controller.h"
#include "match/seats/ludo_player.h"
#include "match_ui/hints/board_bubble_hint_popup.h"
#include "platform/device/input.h"
#include "platform/scene/camera.h"
#include "tutorial/object_pointer.h"

// Hints at the move that the rules engine would make: why it is good and where it leads, or after a while just a hand.

namespace ludo {

// `delay` holds back only the hand. A type of 0 or more brings its bubble immediately, and NoHint
// shows nothing; only a negative type reaches the wait.
Routine HumanController::ShowHandHintAfterDelay(float delay) {
  tokenMoveDataWithHint = player.stepGenerator->ChooseTokenToMove(availableTilesDataToPlay);
  if (!tokenMoveDataWithHint || !tokenMoveDataWithHint->Token) co_return;
  tokenWithHint = player.GetTokenById(tokenMoveDataWithHint->Token->Id);
  if (!tokenWithHint) co_return;
  const int type = tokenMoveDataWithHint->Type;
  if (type >= 0) {
    hintType = static_cast<EHintType>(type);
    if (hintType == EHintType::NoHint) co_return;
    if ((hintType == EHintType::Capture || hintType == EHintType::GoHome) && tokenMoveDataWithHint->ActualTile) ShowPath();
    ShowBoardBubbleHintPopUp();
    co_return;
  }
  co_yield Seconds(delay);
  auto* pointers = ObjectPointer::InstanceIfAny();
  // The token is checked again because it may have gone during the wait.
  if (tokenWithHint && pointers) handHint = pointers->PointOnPosition(tokenWithHint->Object().Position(), true, {0, 1}, true);
}

// Turns the tiles between the token and its target into holders on this board, skipping tiles that
// have none here. ShowPathHint takes a remainder by the path's size, so an empty path must not
// start it.
void HumanController::ShowPath() {
  auto turnHolder = player.roomState->GetTurnHolder();
  if (!turnHolder || !tokenWithHint->TokenHolder) return;
  const TileData& target = *tokenMoveDataWithHint->ActualTile;
  std::vector<Ref<TokenHolder>> path;
  for (const auto& tile : player.tileInfoProvider->GetMovePath(turnHolder->PlayerSlotIndex, tokenMoveDataWithHint->Token->PositionId,
                                                               tokenWithHint->TokenHolder->TileType, target.PositionId, target.TileType))
    if (TokenHolder* holder = player.board->GetTokenHolderByData(*tile, player.hostProvider.GetHostIndex())) path.emplace_back(holder);
  auto* runner = SceneCoroutineRunner::Instance();
  if (runner && !path.empty()) pathRoutine = runner->StartRoutine(ShowPathHint(std::move(path)));
}

Routine HumanController::ShowPathHint(std::vector<Ref<TokenHolder>> path) {
  const auto look = player.BoardPart().Look();
  if (!look) co_return;
  // Runs until RemoveHandHint stops the routine. With three tiles, `i` goes 0, 1, 2, 0, and at
  // 0.13 seconds a tile one lap takes 0.39 seconds.
  for (size_t i = 0;; i = (i + 1) % path.size()) {
    if (TokenHolder* holder = path[i].Get()) {
      // Only the last tile of the path is the target, and the captured animation plays there only
      // if a single token stands on it.
      if (i + 1 == path.size() && hintType == EHintType::Capture && holder->Tokens.size() == 1 && holder->Tokens.front())
        holder->Tokens.front()->ActivateCapturedAnimation(look->shakingWaveColor);
      holder->HighlightTile(*look, hintType);
    }
    co_yield Seconds(pathShowDelay);
  }
}

void HumanController::ShowBoardBubbleHintPopUp() {
  if (auto* popups = PopupManager::Instance())
    popups->Show<BoardBubbleHintPopUp>(
        BoardBubbleHintPopUp::ConstructParameters(tokenWithHint->GetPositionForPointing(), hintType, {this, &HumanController::HintTapped}));
}

// A tap on the bubble counts as a tap on its token. But where the bubble hides another token that may move, the player could mean either of
// them. Such a tap only closes the bubble, and the next one hits what the player sees.
void HumanController::HintTapped() {
  const TokenHolder* hidden = TileTapDetection::OfferedFigureAt(Camera::ScreenToWorld(Input::PointerPosition()));
  TokenHolder* own = tokenWithHint ? tokenWithHint->TokenHolder.Get() : nullptr;
  if (hidden && hidden != own)
    PopupManager::Instance()->Hide<BoardBubbleHintPopUp>(0);
  else if (own)
    own->OnTileTapped();
}

void HumanController::RemoveHandHint() {
  tokenWithHint = nullptr;
  tokenMoveDataWithHint = nullptr;
  hintType = EHintType::NoHint;
  if (auto* popups = PopupManager::Instance()) popups->Hide<BoardBubbleHintPopUp>(0);
  if (auto* runner = SceneCoroutineRunner::Instance()) {
    runner->StopRoutine(pathRoutine);
    runner->StopRoutine(handHintRoutine);
  }
  // The hand exists only if the delay ran out before the hint was removed.
  if (auto* pointers = ObjectPointer::InstanceIfAny(); pointers && handHint) pointers->StopPointing(handHint.Get());
  handHint = nullptr;
}

}  // namespace ludo
