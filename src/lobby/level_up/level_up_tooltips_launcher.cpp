/*
 * Sends three small stars off 0.2 seconds apart whenever the launcher is switched on, and lets
 * each follow its own animator from flight to explosion.
 */
#include "lobby/level_up/level_up_tooltips_launcher.h"

#include "services/sound/sound_manager.h"

namespace ludo {

void LevelUpStarTooltip::OnCreate() {
  fXTooltipExplosion->SetActive(false);
  fXTooltipTrail->SetActive(false);
}

void LevelUpStarTooltip::OnEnable() {
  fXTooltipExplosion->SetActive(false);
  fXTooltipTrail->SetActive(true);
  tooltipImage->SetActive(true);
}

void LevelUpStarTooltip::OnUpdate() {
  // The animator's `Empty` state means that the flight is over, so the picture gives way to the
  // explosion.
  const bool hasArrived = starTooltipAnimator->State() == Empty;
  fXTooltipExplosion->SetActive(hasArrived);
  tooltipImage->SetActive(!hasArrived);
  if (starTooltipAnimator->State() == StarTooltipFlyingStateName) fXTooltipTrail->SetActive(true);
}

void LevelUpTooltipsLauncher::HideTooltips() {
  for (const auto& tooltip : {tooltip1, tooltip2, tooltip3}) tooltip->Object().SetActive(false);
}

void LevelUpTooltipsLauncher::OnEnable() {
  SoundManager::Instance()->Play(SoundManager::StarFillingProgressBarSoundID, false);
  tooltip1->Object().SetActive(true);
  // The second star starts this timer again, so the third comes 0.4 seconds after the first.
  CallLater(delayBetweenTooltips, {this, &LevelUpTooltipsLauncher::Show2ndTooltip});
}

void LevelUpTooltipsLauncher::Show2ndTooltip() {
  tooltip2->Object().SetActive(true);
  CallLater(delayBetweenTooltips, {this, &LevelUpTooltipsLauncher::Show3rdTooltip});
}

}  // namespace ludo
