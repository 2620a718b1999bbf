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
// around it. After three sixes in a row, where a new roll saves the turn, it glows and an arrow points at it.
class PlayerDiceReroll : public Component {
 public:
  static constexpr float PlayerRerollWaitTime = 5, TutorialRerollWaitTime = 10;  // seconds
  static constexpr int DiceRerollMinPrice = 3;                                   // gems
  static constexpr const char* PenaltyAnimatorBool = "IsPenalty";

  // The player takes the offer.
  Event<> onReroll;

  Ref<Button> diceRerollButton;
  Ref<SceneObject> diceRerollBg;  // takes the button's taps; tutorial scripts find it by `tutorialKey`
  std::string tutorialKey;
  Ref<SceneObject> diceRerollDisabledContainer;               // shown when the gems don't suffice
  Ref<Image> diceRerollTimer;                                 // filled as a ring
  Ref<Label> diceRerollPrice, openRerollPrice;                // closed, open
  Ref<SceneObject> diceRerollPriceContainer, diceRerollText;  // closed, open
  Ref<SceneObject> rerollIcon, rerollIconActive;              // closed, open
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
  // Closes it without calling back.
  void StopWaitingReroll();
  bool IsRerollTimerActive() const { return diceRerollTimer->Object().IsActive(); }
  // Calls back once if the open offer runs out unused.
  void AddRerollTimeUpListener(Callback<void()> listener) { onRerollTimeIsUp.Add(std::move(listener)); }
  bool CheckGemsAreEnough() const;
  void SetRerollPrice(int price) { diceRerollGemPrice = price; }
  // Takes the price from the player's gems and stores them.
  void DecreaseGems();
  // After a paid reroll: closes the offer and shows the next price.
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
