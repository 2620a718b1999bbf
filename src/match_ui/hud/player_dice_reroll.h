#pragma once

#include "engine/providers.h"
#include "match_ui/player_info_provider.h"
#include "platform/animation/animator.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"

namespace ludo {

class AGameplayEvent;

// The offer to roll again for gems: a button with its price, which can be pressed for a few seconds after each roll while a ring runs down
// around it. After three sixes in a row, a new roll saves the turn. Then the button glows, and an arrow points at it.
class PlayerDiceReroll : public Component {
 public:
  static constexpr float PlayerRerollWaitTime = 5, TutorialRerollWaitTime = 10;  // seconds
  static constexpr int DiceRerollMinPrice = 3;                                   // gems
  static constexpr const char* PenaltyAnimatorBool = "IsPenalty";

  // Raised when the player takes the offer.
  Event<> onReroll;

  Ref<Button> diceRerollButton;
  Ref<SceneObject> diceRerollBg;  // takes the button's taps; tutorial scripts find it by `tutorialKey`
  std::string tutorialKey;
  Ref<SceneObject> diceRerollDisabledContainer;               // shown when the gems don't suffice
  Ref<Image> diceRerollTimer;                                 // filled as a ring
  Ref<Label> diceRerollPrice, openRerollPrice;                // seen while the offer is closed; while it is open
  Ref<SceneObject> diceRerollPriceContainer, diceRerollText;  // seen while the offer is closed; while it is open
  Ref<SceneObject> rerollIcon, rerollIconActive;              // seen while the offer is closed; while it is open
  Ref<SceneObject> rerollBackIdleFX;                          // the glow after three sixes; optional
  Ref<Animator> rerollButtonAnimator;

  void Init();
  void InitPlayer(IPlayerInfoProvider& playerInfoProvider, IGameInfoProvider& infoProvider);
  void Show();
  void Hide();
  void UpdateRerollPrice();
  void UpdateRerollState();
  // Opens the offer, and drops the listeners for the end of an earlier one.
  void ActivateReroll();
  // Closes the offer. The listeners for its end are not called.
  void StopWaitingReroll();
  bool IsRerollTimerActive() const { return diceRerollTimer->Object().IsActive(); }
  // Calls back once if the open offer runs out unused.
  void AddRerollTimeUpListener(Callback<void()> listener) { onRerollTimeIsUp.Add(std::move(listener)); }
  bool CheckGemsAreEnough() const;
  void SetRerollPrice(int price) { diceRerollGemPrice = price; }
  // Takes the price from the player's gems and stores them.
  void DecreaseGems();
  // Called after a paid reroll. Closes the offer and shows the price of the next reroll.
  void PrepareRerollDice();
  void FlipVertical();
  void FlipHorizontal();

 private:
  void UpdateReroll();
  Routine WaitForReroll();
  void ShowOpen(bool isOpen);
  void ShowPenalty(bool show);
  void OnRerollClick();
  void OnGameplayEvent(const AGameplayEvent& gameplayEvent);

  IPlayerInfoProvider* ludoPlayerInfoProvider = nullptr;
  IGameInfoProvider* gameInfoProvider = nullptr;
  RoutineHandle waiting;
  Event<> onRerollTimeIsUp;
  int diceRerollGemPrice = DiceRerollMinPrice;
  Ref<SceneObject> rerollPointer;
  bool isPenalty = false;
};

}  // namespace ludo
