/*
 * Plays the gift of the first city as a chain of coroutines and callbacks. ShowIconAndKey shows
 * the medal and sends the key off, the key's listener starts ShowCity, and the events of the
 * city's skeleton then set off the effects and the fade of the name. HandleComplete ends the chain
 * by putting the city into its idle loop. SetCitySkeleton must come before Initialize and
 * StartAppearanceAnimation, because both use the skeleton without a check. The ribbon is shared
 * with the lobby view, and its text is copied from the view's plain name label.
 */
#include "lobby/cities/city_first_appearance_skeleton_controller.h"

#include "core/singletons/coroutine_runner.h"
#include "core/theme/theme.h"
#include "lobby/cities/city_ornaments.h"
#include "lobby/cities/lobby_main_view_city_skeleton_controller.h"
#include "lobby/cities/room_selection.h"
#include "lobby/cities/room_selection_item.h"
#include "lobby/cities/room_unlock_key_tooltip.h"
#include "lobby/cities/room_unlock_listeners.h"
#include "lobby/main/lobby_main_view.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/loop/time.h"
#include "platform/scene/particles.h"
#include "services/sound/sound_manager.h"
#include "services/util/util.h"

namespace ludo {
namespace {

// The skeleton data must use these same names. The appearance state is both started and recognised
// at its end by the first, and the second triggers the fireworks as well as the name.
constexpr const char *AppearanceStateName = "appearance", *FinalFXEventName = "final_fx";

}  // namespace

CityFirstAppearanceSkeletonController& CityFirstAppearanceSkeletonController::Build(LobbyMainView& view) {
  SceneObject& object = RoomSelection::BuildFocus(*view.cityOverlay, "FirstCity");
  return object.Add<CityFirstAppearanceSkeletonController>([&](CityFirstAppearanceSkeletonController& reveal) {
    // Effects come back switched off, so a cue only has to activate them. The offsets place them
    // relative to the overlay object, for instance the three landing effects from left to right at
    // -235, -70 and 190.
    const auto effect = [&](std::string_view name, Vec2 at = {}) -> SceneObject& { return ornaments::Effect(object, name, at); };
    reveal.cues = {{"island_show", {effect("leaves", {0, -120}), effect("island_splash", {0, -160})}},
                   {"first_board_landed", {effect("dust", {-235, -80})}},
                   {"second_board_landed", {effect("dust", {-70, -80})}},
                   {"third_board_landed", {effect("splash", {190, -175})}},
                   {FinalFXEventName, {ornaments::Fireworks(object, ornaments::Rounds::One)}}};
    reveal.fXCityIconShow = effect("medal_pop");
    reveal.cityIcon = theme::Box(object, "Icon");
    ornaments::Medal(*reveal.cityIcon, 360);
    reveal.cityIconAnimator = theme::Animate(*reveal.cityIcon, "cities/first_icon");
    // The key's object also carries the listener through which its animation reports back.
    // ShowIconAndKey looks that listener up again, so it has to be added here.
    reveal.firstKey = RoomUnlockKeyTooltip::Build(object).Object();
    reveal.firstKey->Add<FTUECityUnlockAnimationListener>();
    reveal.firstKeyAnimator = reveal.firstKey->Get<Animator>();
    reveal.fXCityIconExplosion = effect("explosion");
    // Delays the explosion until the key has shaken the medal.
    for (ParticleSystem* part : reveal.fXCityIconExplosion->GetAllInChildren<ParticleSystem>()) part->settings.delay = 0.97F;
    reveal.cityIcon->SetActive(false);
    reveal.firstKey->SetActive(false);

    const ornaments::Ribbon ribbon = ornaments::NameRibbon(*view.roomNameContainer);
    reveal.redRibbonName = view.redRibbonName = ribbon.object;
    // The view tints the tails and the cloth along with its other passive and active items. The
    // shine is left out of both lists and keeps its own colour, but it does join the backgrounds
    // below so that it fades with the rest.
    view.roomPassiveColorItems.emplace_back(ribbon.tails);
    view.roomActiveColorItems.emplace_back(ribbon.cloth);
    reveal.redRibbonName->SetActive(false);
    reveal.ribbonRoomNameText = ribbon.name;
    reveal.roomNamePanel = view.roomNamePanel;
    reveal.roomNameText = view.roomDisplayName;
    reveal.roomNameBackgrounds = {ribbon.tails, ribbon.cloth, ribbon.shine};
    reveal.roomNameTexts = {ribbon.name, view.roomDisplayName};
  });
}

void CityFirstAppearanceSkeletonController::Initialize() {
  // The ribbon is on from the start while the preferences record neither a won game nor an
  // answered skip question. The plain name panel depends on a separate condition and stays hidden
  // while the first city is due.
  redRibbonName->SetActive(!PreferenceManager::GetHasUserEverWonGame() && !PreferenceManager::GetSkipTutorialQuestionAnswered());
  roomNamePanel->SetActive(!LobbyMainView::IsFirstCityDue());
  for (const auto& part : {firstKey, cityIcon, fXCityIconShow, fXCityIconExplosion}) part->SetActive(false);
  // Effects stay active once a cue has set them off, so they are switched off here to be able to
  // start again.
  for (const Cue& cue : cues)
    for (const auto& effect : cue.effects) effect->SetActive(false);
  // Drops handlers that an earlier run may have left on the skeleton, so that they don't react to
  // animations outside the appearance.
  citySkeleton->onEvent.Remove({this, &CityFirstAppearanceSkeletonController::HandleEvent});
  citySkeleton->onComplete.Remove({this, &CityFirstAppearanceSkeletonController::HandleComplete});
}

// The ribbon replaces the plain name, so its text must also follow the city in focus.
void CityFirstAppearanceSkeletonController::OnLateUpdate() {
  if (redRibbonName->IsActive()) ribbonRoomNameText->SetText(roomNameText->Text());
}

// --- the appearance ---

void CityFirstAppearanceSkeletonController::StartAppearanceAnimation(Callback<void()> onAppearanceAnimationCompleteHandler) {
  roomNamePanel->SetActive(false);
  // A duration of zero skips the fading loop altogether, so the name goes straight to transparent
  // and the ribbon is switched off.
  FadeName(false, 0);
  onAppearanceAnimationComplete = std::move(onAppearanceAnimationCompleteHandler);
  citySkeleton->Object().SetActive(false);
  StartRoutine(ShowIconAndKey());
}

Routine CityFirstAppearanceSkeletonController::ShowIconAndKey() {
  // The skeleton has to sit inside a carousel cell, since the cell supplies the picture and the
  // panels and is used without a check.
  RoomSelectionItem& cell = *citySkeleton->Object().GetInParents<RoomSelectionItem>();
  cell.ShowPanels(false);
  cell.LockedContainer().SetActive(false);
  // Removes whatever tint the skeleton carries, so that the city appears in its full colours.
  citySkeleton->color = colors::White;
  // The picture is found by the name "City", which ornaments::Medal gives to it.
  Util::ShowPicture(*cityIcon->Find("City")->Get<Image>(), cell.RoomData()->iconSmallUrl, cell.RoomData()->isImageEmbedded);
  cityIcon->SetActive(true);
  fXCityIconShow->SetActive(true);
  // With the default times the key appears 0.7 seconds after the medal and flies off 0.9 seconds
  // later, at 1.6 seconds. From there the key's animation sets the pace, because ShowCity starts
  // when its listener calls back.
  co_yield Seconds(showKeyWaitTime);
  firstKey->SetActive(true);
  firstKeyAnimator->SetTrigger("ShowPlusRotation");
  co_yield Seconds(keyFlyWaitTime);
  firstKeyAnimator->SetTrigger("KeyFly");
  firstKey->Get<FTUECityUnlockAnimationListener>()->Init({this, [this] { StartRoutine(ShowCity()); }});
  SoundManager::Instance()->Play(SoundManager::FlyingIconToLockSoundID, false);
}

Routine CityFirstAppearanceSkeletonController::ShowCity() {
  cityIconAnimator->SetTrigger("Bounce");
  fXCityIconExplosion->SetActive(true);
  SoundManager::Instance()->Play(SoundManager::Unlocking, false);
  // Covers the explosion, whose particles wait 0.97 from the moment it is switched on. With 1.3
  // here, the burst begins about a third of a second before the city takes the medal's place.
  co_yield Seconds(showCityWaitTime);
  citySkeleton->Object().SetActive(true);
  citySkeleton->Object().Get<LobbyMainViewCitySkeletonController>()->SetSkeletonState(AppearanceStateName, false);
  citySkeleton->onEvent.AddOnce({this, &CityFirstAppearanceSkeletonController::HandleEvent});
  citySkeleton->onComplete.AddOnce({this, &CityFirstAppearanceSkeletonController::HandleComplete});
  co_yield Seconds(3);
  onAppearanceAnimationComplete();
}

void CityFirstAppearanceSkeletonController::HandleEvent(const SkeletonEvent* event) {
  for (const Cue& cue : cues) {
    // Events are compared by address with the entry of the skeleton's own data, so the cue names
    // are looked up in the skeleton that is playing now.
    if (event != citySkeleton->Data().FindEvent(cue.eventName)) continue;
    for (const auto& effect : cue.effects) effect->SetActive(true);
  }
  // The final event does double duty: the loop above has lit the fireworks, and here the city's
  // name fades in.
  if (event->name == FinalFXEventName) FadeName(true, fadeRoomNameDration);
}

void CityFirstAppearanceSkeletonController::HandleComplete(std::string animation) {
  // The skeleton reports the end of other animations as well, and those must not end the
  // appearance.
  if (animation != AppearanceStateName) return;
  citySkeleton->Object().Get<LobbyMainViewCitySkeletonController>()->SetSkeletonState(LobbyMainViewCitySkeletonController::Idle, true);
  citySkeleton->Object().GetInParents<RoomSelectionItem>()->ShowPanels(true);
  onAppearanceAnimationComplete();
}

// --- the name ---

void CityFirstAppearanceSkeletonController::FadeName(bool fadesIn, float duration) {
  SceneCoroutineRunner& runner = *SceneCoroutineRunner::Instance();
  // Two fades at once would write different opacities to the same graphics, so the running one is
  // stopped before the next begins.
  runner.StopRoutine(nameFade);
  nameFade = runner.StartRoutine(RunNameFade(fadesIn, duration));
}

Routine CityFirstAppearanceSkeletonController::RunNameFade(bool fadesIn, float duration) {
  redRibbonName->SetActive(true);
  // Starts from the present opacities, so a fade that replaces another continues from where that
  // one stopped. Backgrounds and texts may start apart, and the first of the backgrounds stands
  // for all of them.
  const float target = fadesIn ? 1 : 0, backgroundStart = roomNameBackgrounds.front()->color.a, nameStart = roomNameText->color.a;
  for (const double start = Time::Now(); Time::Now() - start < duration;) {
    // Fading in from 0 over 0.4 seconds, the share after 0.1 seconds is 0.25, and so is the
    // opacity. The loop condition keeps a zero duration from reaching this division.
    const float share = static_cast<float>(Time::Now() - start) / duration;
    SetNameAlpha(Lerp(backgroundStart, target, share), Lerp(nameStart, target, share));
    co_yield NextFrame();
  }
  // The loop ends without having drawn a share of 1, so the exact target is set here. The ribbon
  // was switched on for the fade and stays on only if the name has faded in.
  SetNameAlpha(target, target);
  redRibbonName->SetActive(fadesIn);
}

void CityFirstAppearanceSkeletonController::SetNameAlpha(float backgrounds, float texts) {
  for (const auto& graphic : roomNameBackgrounds) graphic->color.a = backgrounds;
  for (const auto& graphic : roomNameTexts) graphic->color.a = texts;
}

}  // namespace ludo
