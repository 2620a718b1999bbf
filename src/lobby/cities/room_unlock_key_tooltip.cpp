/*
 * Builds the key with its trail and burst, and polls the name of the animator's state in each
 * update. Until that state is "Empty", the key and its trail show; from then on only the burst
 * does.
 */
#include "lobby/cities/room_unlock_key_tooltip.h"

#include "core/theme/theme.h"
#include "lobby/cities/city_ornaments.h"

namespace ludo {

RoomUnlockKeyTooltip& RoomUnlockKeyTooltip::Build(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, "KeyTooltip");
  SceneObject& body = theme::Box(object, "Body");
  return object.Add<RoomUnlockKeyTooltip>([&](RoomUnlockKeyTooltip& key) {
    key.fXTooltipTrail = ornaments::Effect(body, "trail");
    key.tooltipImage = theme::Picture(body, "Key", "collection/key_blue", {260, 260}).Object();
    key.fXTooltipExplosion = ornaments::Effect(object, "key_burst");
    key.keyTooltipAnimator = theme::Animate(object, "cities/key");
  });
}

void RoomUnlockKeyTooltip::OnCreate() {
  fXTooltipExplosion->SetActive(false);
  fXTooltipTrail->SetActive(false);
}

// OnCreate leaves the trail off. It is switched on here so that it already shows before the first
// update sets it by the state.
void RoomUnlockKeyTooltip::OnEnable() { fXTooltipTrail->SetActive(true); }

void RoomUnlockKeyTooltip::OnUpdate() {
  const std::string& state = keyTooltipAnimator->State();
  const bool hasArrived = state == "Empty";
  fXTooltipExplosion->SetActive(hasArrived);
  tooltipImage->SetActive(!hasArrived);
  fXTooltipTrail->SetActive(!hasArrived);
}

}  // namespace ludo
