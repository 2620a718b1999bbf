#pragma once

#include "engine/state/match_records.h"
#include "match_ui/dice/dice_item.h"
#include "match_ui/hud/player_panel_position_provider.h"
#include "match_ui/player_info_provider.h"
#include "platform/object/build.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/layout_group.h"

namespace ludo {

// The dice of a player panel. A panel has two of these containers: one that the user taps to roll, and one that shows the rolls of another
// player. The match goes on only when a roll ends, so the dice also roll when there is no screen.
class PlayerDiceContainer : public Component {
 public:
  static constexpr float DiceContainerSizeBorderCoef = 0.2F;  // margin on each side, in widths of a die
  static constexpr const char *SingleDiceButtonPointingState = "SingleButtonPointingLoop",
                              *DoubleDiceButtonPointingState = "DoubleButtonPointingLoop";

  // Raised when the user taps the dice to roll.
  Event<> onRoll;

  Ref<GridLayoutGroup> diceGrid;
  Template<DiceItem> diceTemplate;
  Ref<SceneObject> diceContainer;  // as wide as the dice; arrows point at it
  Ref<Button> diceRollButton;
  Ref<SceneObject> diceButtonPointing;  // optional
  Ref<Animator> diceButtonPointingAnimatorTop, diceButtonPointingAnimatorBottom;
  Ref<SceneObject> DicePanelRedGlow;  // shown after three sixes in a row; optional
  Ref<SceneObject> silverDiceTooltipTransform;
  std::vector<Ref<SceneObject>> silverDiceReceivedEffects;
  float silverDiceEffectsDuration = 1.2F;  // seconds
  std::vector<Ref<Image>> playerDistinctiveColorItems;

  void Init(IPlayerPanelPositionProvider& positionProvider);
  void InitPlayer(IPlayerInfoProvider& playerInfoProvider);
  void InitColor();
  // Replaces the dice by this number of new ones.
  void InitDiceItems(int diceCount);
  void SetDiceSkin();
  // Shows the dice with the faces of the last roll, or with blank faces when that roll had another number of dice.
  void Show(const std::vector<std::shared_ptr<DiceResultData>>& lastRolledDice, bool isOwner);
  void Hide();
  // `EnableClick` invites the player to roll, `DisableClick` ends the invitation.
  void EnableClick();
  void DisableClick();
  // Whether the player has just pressed the place of their die, although it can't be rolled yet.
  bool IsTappedEarly() const;
  // Lets the dice bounce, as the answer to an early tap.
  void Nod();
  // Rolls to these values and calls back once all dice lie still. Don't call this or `Show` again before that: the callback would be lost,
  // and the match would stand still.
  void AnimateDice(const std::vector<int>& values, DiceType type, float animateTime, bool isOwner, Callback<void()> onComplete);
  void ResetDiceAnim();
  void StopAnimating();
  // Shows that the player has got a silver die from the board.
  void SilverDiceReceived();
  void RepositionDicePointer();
  // Mirrors the strip for panels on the right-hand side. Must be called before the dice are made.
  void FlipHorizontal();
  void DiceHintBounceStart();
  void DiceHintBounceEnd();

  // The last die; null before the dice are made.
  SceneObject* GetLastDiceTransform() const;
  DiceItem* GetDiceById(int id) const;
  // The tray of the dice, in its parent's space.
  Rect GetDiceContainerRect() const;

  void OnDisable() override;

 private:
  Routine HideSilverDiceEffects();

  IPlayerInfoProvider* ludoPlayerInfoProvider = nullptr;
  IPlayerPanelPositionProvider* playerPanelPositionProvider = nullptr;
  std::vector<Ref<DiceItem>> diceItems;
  Ref<SceneObject> dicePointer;
  bool flippedHorizontal = false;
};

}  // namespace ludo
