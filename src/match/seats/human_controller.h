#pragma once

#include <memory>

#include "engine/providers.h"
#include "platform/loop/routine.h"
#include "platform/object/scene_object.h"
#include "services/analytics/analytics_parameter_data.h"

namespace ludo {

class Token;
class TokenHolder;
class LudoPlayer;
enum class EHintType;

// Lets the user decide the moves of their seat: arms the roll button, offers the tokens that can move, asks which die to play when several
// fit, and hints at the move that the rules engine would make. A single possible move plays itself. When the turn timer runs out, the seat
// goes to the automatic player. The seat makes this controller with `std::make_shared`. Once the seat has another controller, callbacks of
// this one do nothing.
class HumanController : public IPlayerController, public std::enable_shared_from_this<HumanController> {
 public:
  static constexpr float pathShowDelay = 0.13F;  // seconds between the tiles of a path hint
  // Both in seconds. The user may tap a token shortly before the match asks for the move. The tap counts if it is at most `earlyTapTime`
  // old, and came at least `numberShownAfter` after the last decision, when the die already showed its number.
  static constexpr float numberShownAfter = 0.5F, earlyTapTime = 1;

  explicit HumanController(LudoPlayer& player) : player(player) {}

  // If this is called again while the user still decides, it offers the same decision anew.
  void DoNextMove(Callback<void(Steps)> onComplete, int turnNumber, int predefinedDiceValue, int clickableTokenId, float minDelay,
                  float maxDelay) override;
  // Whether the user has a decision to make.
  bool IsDeciding() const override { return isDeciding; }
  // Takes back everything that was offered, with its hints and timers.
  void ResetActiveActions() override;
  bool IsAutomatic() const override { return false; }

  void RollDiceClicked();
  void RerollDiceClicked();

 private:
  using PlayableHolders = OrderedMap<TokenHolder*, std::vector<int>>;

  void RollDice();
  void MoveToken();
  void ChooseTokenToMove(const PlayableHolders& holders);
  void EnableTokenClick(TokenHolder& holder, std::vector<int> values);
  // Plays the token that the user has tapped a moment too early, if it may move.
  void TakeEarlyTap(const PlayableHolders& holders);
  void TokenHolderClicked(TokenHolder& holder, const std::vector<int>& values);
  void ShowDiceChoosePopup(Token& token, const std::vector<int>& values);
  void ChooseTokenComplete(Token& token, int value);
  void ChooseLastToken(const Ref<TokenHolder>& holder, int value);
  // Runs `action` once the reroll offer has closed, or after a moment if there is none. If the user has decided by then, `action` doesn't
  // run.
  void AfterReroll(Callback<void()> action);
  void TimeIsUp();
  // Ends the decision with these steps.
  void Complete(Steps steps);
  void WithdrawOffers();

  // The value that the die must show in this turn of a training match; 0 when the die is left to chance.
  static int TrainingDice(int turnNumber);

  Routine ShowHandHintAfterDelay(float delay);
  void ShowPath();
  Routine ShowPathHint(std::vector<Ref<TokenHolder>> path);
  void ShowBoardBubbleHintPopUp();
  void HintTapped();
  void RemoveHandHint();

  // Sends an analytics event about the popup that asks which die to play. `detail` says what was offered or chosen.
  void SendMovementSelectionEvent(int tokenId, std::string_view action, const std::vector<AnalyticsParameterData>& detail = {}) const;

  LudoPlayer& player;  // also gives access to its providers, which are null while the seat is empty

  Callback<void(Steps)> onMoveComplete;
  bool isDeciding = false;
  int request = 0;  // grows with each new request or decision, so that callbacks of older ones do nothing
  double decidedAt = 0;
  std::vector<Ref<TokenHolder>> clickableHolders;
  PlayableTiles availableTilesDataToPlay;
  int predefinedDiceValue = 0, clickableTokenId = -1;

  RoutineHandle handHintRoutine, pathRoutine;
  Ref<SceneObject> handHint;
  Ref<Token> tokenWithHint;
  std::shared_ptr<TokenMoveData> tokenMoveDataWithHint;
  EHintType hintType{};
};

}  // namespace ludo
