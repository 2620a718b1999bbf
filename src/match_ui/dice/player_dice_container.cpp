/*
 * Runs a strip of dice from the invitation to roll until the last die lies still. A tap only
 * raises `onRoll`; the values come from outside through `AnimateDice`, which passes one to each
 * die and reports back once for all of them. `Init` and `InitPlayer` store the two providers, and
 * both must have run before `EnableClick`; `InitDiceItems` needs the player's provider for the
 * dice skin.
 */
#include "match_ui/dice/player_dice_container.h"

#include "platform/device/input.h"
#include "platform/ui/interface.h"
#include "platform/ui/rect_transform.h"
#include "services/sound/sound_manager.h"
#include "services/util/util.h"
#include "tutorial/object_pointer.h"

namespace ludo {

void PlayerDiceContainer::Init(IPlayerPanelPositionProvider& positionProvider) {
  playerPanelPositionProvider = &positionProvider;
  Object().SetActive(false);
  // Without the clearing, a second `Init` would make one tap raise `onRoll` twice.
  diceRollButton->onClick.Clear();
  diceRollButton->onClick.Add({this, [this] { onRoll.Raise(); }});
  diceRollButton->SetInteractable(false);
  if (diceButtonPointing) diceButtonPointing->SetActive(false);
  if (DicePanelRedGlow) DicePanelRedGlow->SetActive(false);
  for (auto& effect : silverDiceReceivedEffects) effect->SetActive(false);
}

void PlayerDiceContainer::InitPlayer(IPlayerInfoProvider& playerInfoProvider) {
  ludoPlayerInfoProvider = &playerInfoProvider;
  InitColor();
}

void PlayerDiceContainer::InitColor() {
  // Only the hue comes from the player; each image keeps its own transparency.
  for (auto& image : playerDistinctiveColorItems) image->color = ludoPlayerInfoProvider->GetPlayerColor().WithAlpha(image->color.a);
}

void PlayerDiceContainer::InitDiceItems(int diceCount) {
  Util::RemoveObjectsAndClearList(diceItems);
  for (int id = 0; id < diceCount; id++) {
    DiceItem& die = diceTemplate.Instantiate(diceGrid->Object());
    die.Init(id, ludoPlayerInfoProvider->GetPlayerDiceSkin(), flippedHorizontal);
    diceItems.push_back(die);
  }
  RectTransform& frame = diceContainer->Rect();
  const float cell = diceGrid->CellSize().x, count = static_cast<float>(diceCount);
  // The frame takes the dice, a margin at both ends and the gaps between the dice. Two dice of 140
  // with a spacing of 6 give 140 * 2.4 + 6 = 342.
  frame.SetSize({cell * (count + 2 * DiceContainerSizeBorderCoef) + diceGrid->Spacing().x * (count - 1), frame.Size().y});
}

void PlayerDiceContainer::SetDiceSkin() {
  for (auto& die : diceItems) die->SetDiceSkin(ludoPlayerInfoProvider->GetPlayerDiceSkin());
}

void PlayerDiceContainer::Show(const std::vector<std::shared_ptr<DiceResultData>>& lastRolledDice, bool isOwner) {
  Object().SetActive(true);
  for (size_t i = 0; i < diceItems.size(); i++) {
    // Faces are matched to dice by index, which makes sense only with equal counts. The time of -1
    // shows them at once, so there is no end to wait for and no callback.
    if (diceItems.size() == lastRolledDice.size())
      diceItems[i]->SetDiceResult(lastRolledDice[i]->Value, lastRolledDice[i]->Type, isOwner, -1, nullptr);
    else
      diceItems[i]->Reset();
  }
}

void PlayerDiceContainer::Hide() {
  Object().SetActive(false);
  // Hiding also ends the invitation, so neither the pointer nor the bounce outlasts the visible
  // strip.
  DisableClick();
}

void PlayerDiceContainer::EnableClick() {
  diceRollButton->SetInteractable(true);
  // A repeated call keeps the pointer it already has. A second one would overwrite the reference,
  // and `DisableClick` could then stop only the newer pointer.
  if (!dicePointer) dicePointer = playerPanelPositionProvider->PointOnRectTransform(*diceContainer);
  if (ludoPlayerInfoProvider->GetIsOwner()) DiceHintBounceStart();
  if (!diceButtonPointing) return;
  diceButtonPointing->SetActive(true);
  const char* state = diceItems.size() == 1 ? SingleDiceButtonPointingState : DoubleDiceButtonPointingState;
  diceButtonPointingAnimatorTop->Play(state);
  diceButtonPointingAnimatorBottom->Play(state);
}

void PlayerDiceContainer::DisableClick() {
  diceRollButton->SetInteractable(false);
  if (auto* pointer = ObjectPointer::InstanceIfAny(); pointer && dicePointer) pointer->StopPointing(dicePointer.Get());
  // Clearing the reference lets the next `EnableClick` ask for a new pointer.
  dicePointer = nullptr;
  if (diceButtonPointing) diceButtonPointing->SetActive(false);
  // The provider is checked because `Hide` can lead here before `InitPlayer` has been called.
  if (ludoPlayerInfoProvider && ludoPlayerInfoProvider->GetIsOwner()) DiceHintBounceEnd();
}

bool PlayerDiceContainer::IsTappedEarly() const {
  // Once the button can be used, a tap is a normal roll and no longer early.
  if (!ludoPlayerInfoProvider || !ludoPlayerInfoProvider->GetIsOwner() || diceRollButton->IsInteractable()) return false;
  const SceneObject* pointed = Interface::PointedObject();
  if (pointed && !pointed->IsChildOf(Object())) return false;  // another object lies over the dice
  return diceContainer->Rect().ContainsScreenPoint(Input::PointerPosition());
}

void PlayerDiceContainer::Nod() {
  for (auto& die : diceItems) die->StartSilverDicePickedAnim();
}

void PlayerDiceContainer::AnimateDice(const std::vector<int>& values, DiceType type, float animateTime, bool isOwner,
                                      Callback<void()> onComplete) {
  SoundManager::Instance()->Play(SoundManager::DiceRollSoundID, false);
  const size_t count = std::min(values.size(), diceItems.size());
  // With nothing to roll, the callback comes at once, because the match waits for it.
  if (count == 0) return onComplete();
  // The counter is shared by the callbacks of all dice and has to outlive this call. With two
  // dice, the first to finish makes it 1, and the second makes it 2 and calls `onComplete`.
  auto completed = std::make_shared<size_t>(0);
  for (size_t i = 0; i < count; i++)
    diceItems[i]->SetDiceResult(values[i], type, isOwner, animateTime, [=] {
      if (++*completed == count) onComplete();
    });
}

void PlayerDiceContainer::ResetDiceAnim() {
  for (auto& die : diceItems) die->Reset();
}

// A stopped die drops its callback, so the count in `AnimateDice` stays short and its `onComplete`
// is not called either.
void PlayerDiceContainer::StopAnimating() {
  for (auto& die : diceItems) die->StopAnimating();
}

void PlayerDiceContainer::SilverDiceReceived() {
  for (auto& die : diceItems) die->StartSilverDicePickedAnim();
  for (auto& effect : silverDiceReceivedEffects) effect->SetActive(true);
  StartRoutine(HideSilverDiceEffects());
}

Routine PlayerDiceContainer::HideSilverDiceEffects() {
  co_yield Seconds(silverDiceEffectsDuration);
  for (auto& effect : silverDiceReceivedEffects) effect->SetActive(false);
}

// Ends the effects of a silver die. Otherwise, effects that are still running would be seen again when the strip is shown next.
void PlayerDiceContainer::OnDisable() {
  for (auto& effect : silverDiceReceivedEffects)
    if (effect) effect->SetActive(false);
}

void PlayerDiceContainer::RepositionDicePointer() {
  if (dicePointer) playerPanelPositionProvider->RepositionPoint(*diceContainer, *dicePointer);
}

void PlayerDiceContainer::FlipHorizontal() {
  RectTransform& strip = Object().Rect();
  const Vec2 min = strip.OffsetMin(), max = strip.OffsetMax();
  // Mirroring swaps the two sides: horizontal offsets of 74 and 270 become -270 and -74.
  strip.SetOffsets({-max.x, min.y}, {-min.x, max.y});
  Object().SetLocalScale(Object().LocalScale() * Vec2{-1, 1});
  // The note inherits the strip's scale of -1, and its own -1 cancels that, so its text stays
  // readable.
  silverDiceTooltipTransform->SetLocalScale(Object().LocalScale());
  flippedHorizontal = true;
}

void PlayerDiceContainer::DiceHintBounceStart() {
  for (auto& die : diceItems) die->DiceHintBounceStart();
}

void PlayerDiceContainer::DiceHintBounceEnd() {
  for (auto& die : diceItems) die->DiceHintBounceEnd();
}

SceneObject* PlayerDiceContainer::GetLastDiceTransform() const { return diceItems.empty() ? nullptr : &diceItems.back()->Object(); }

Rect PlayerDiceContainer::GetDiceContainerRect() const {
  const RectTransform& tray = diceContainer->Rect();
  // The local position marks the pivot, so the pivot's share of the size leads back to the corner.
  // For a height of 178 and a vertical pivot of 0.5, that is 89 less.
  const Vec2 size = tray.Size(), corner = diceContainer->LocalPosition() - size * tray.Pivot();
  return {corner.x, corner.y, size.x, size.y};
}

DiceItem* PlayerDiceContainer::GetDiceById(int id) const {
  for (auto& die : diceItems)
    if (die->Id() == id) return die.Get();
  return nullptr;
}

}  // namespace ludo
