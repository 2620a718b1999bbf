/*
 * Connects the tutorial's script with the running match. InitializeTutorial registers this object
 * with TutorialManager as both of its providers, so the script's requests come in through the
 * overridden methods: bubbles, hands and board effects go on to the dialogs, the pointer or the
 * match, and progress goes to the preferences. StartTutorialIfNecessary starts the script in a
 * tutorial match, if need be after a question. CompleteTutorialIfNecessary clears the stored match
 * states.
 */
#include "match/controller/match_tutorial.h"

#include "core/localisation/localization_service.h"
#include "core/ui/popup_manager.h"
#include "core/ui/question_dialog.h"
#include "data/data_manager.h"
#include "data/records/config_data.h"
#include "engine/room/ludo_network_game_room.h"
#include "match/controller/ludo_game_controller.h"
#include "match/logic/ludo_game_logic.h"
#include "match_ui/hints/tutorial_full_screen_dialog.h"
#include "match_ui/hud/player_panel_tutorial.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/scene/camera.h"
#include "tutorial/object_pointer.h"
#include "tutorial/tutorial_hint_popup.h"
#include "tutorial/tutorial_manager.h"

namespace ludo {

void MatchTutorial::InitializeTutorial() { TutorialManager::Instance()->InitTutorialFunctionalityProvider(*this, *this); }

// Chooses one of three forms: a full-screen request wins even if it has a target, one without a
// target goes to the player's panel, and the others become a popup at their target.
void MatchTutorial::ShowBubble(const TutorialBubbleRequest& bubble) {
  if (bubble.fullScreen) {
    DialogManager::Instance()->Show<TutorialFullScreenDialog>(
        TutorialFullScreenDialog::ConstructParameters(bubble.text, bubble.buttonClick, bubble.buttonText));
    return;
  }
  if (!bubble.targetObject) {
    PlayerPanelTutorial* panel = PlayerPanelTutorial::Instance();
    if (!panel) return Log::Error("A tutorial bubble without a target needs the tutorial match: " + bubble.text);
    return panel->ShowTutorialBubble(bubble.text, bubble.image, bubble.color);
  }
  // The offset is added in world coordinates in both cases. A world object's position stays in the
  // world, while a widget's is converted to the screen, so the popup also needs the `worldObject`
  // flag to read it correctly.
  const Vec2 position = bubble.worldObject ? bubble.targetObject->Position() + Vec2{0, bubble.offset}
                                           : GetBubblePositionForPointing(*bubble.targetObject, bubble.offset);
  PopupManager::Instance()->Show<TutorialHintPopUp>(
      TutorialHintPopUp::ConstructParameters(position, bubble.worldObject, bubble.width, bubble.pointNormalizedPosition, bubble.text,
                                             bubble.image, bubble.color, bubble.showArrow, bubble.buttonClick, bubble.buttonText));
}

Vec2 MatchTutorial::GetBubblePositionForPointing(SceneObject& target, float offset) const {
  return Camera::WorldToScreen(ObjectPointer::GetPositionOnRectTransform(target, {0, 1}) + Vec2{0, offset});
}

void MatchTutorial::HideBubble() {
  DialogManager::Instance()->Hide<TutorialFullScreenDialog>();
  if (PlayerPanelTutorial* panel = PlayerPanelTutorial::Instance()) panel->HideBubble();
}

// The returned object is what RemovePointer takes to end this pointing.
SceneObject* MatchTutorial::ShowHand(SceneObject& target, bool worldObject) {
  ObjectPointer& pointers = *ObjectPointer::Instance();
  return worldObject ? pointers.PointOnPosition(target.Position(), true, {0, 1}, true)
                     : pointers.PointOnRectTransform(target, {0, 1}, true, true);
}

void MatchTutorial::RemovePointer(SceneObject* pointer) { ObjectPointer::Instance()->StopPointing(pointer); }

void MatchTutorial::SendTutorialStepEvent(int stepOrder, const std::string& stepName, ETutorialStepType stepType) {
  DataManager::Instance()->SendTutorialStepEvent(stepOrder, stepName, stepType);
}

void MatchTutorial::TutorialStepReached(int stepOrder) { PreferenceManager::SetTutorialReachedStepOrder(stepOrder); }

void MatchTutorial::TutorialStepCompleted(int stepOrder, bool isLastStep) {
  PreferenceManager::SetTutorialCompletedStepOrder(stepOrder);
  // The table is stored at each completed step, because UnfinishedMatch looks for it before a
  // tutorial is resumed. Without a room, the state stored earlier stays.
  if (auto room = match->CurrentRoom()) PreferenceManager::SetTutorialMatchState(room->OfflineCustomProperties());
  if (isLastStep) PreferenceManager::SetTutorialPassed();
}

// Must choose the path in the same way as HideBoardPath, or the one shown here would stay on the
// board.
void MatchTutorial::ShowBoardPath() {
  if (const auto& path = match->BoardIsShort() ? match->boardPathShort : match->boardPath) path->SetActive(true);
}

void MatchTutorial::HideBoardPath() {
  if (const auto& path = match->BoardIsShort() ? match->boardPathShort : match->boardPath) path->SetActive(false);
}

// Moves for whoever holds the turn, so the script needs to name no seat. Without a turn holder
// nothing happens.
void MatchTutorial::DoNextGameMove(int diceValue, int clickableTokenId) {
  if (auto holder = match->TurnHolder()) match->LudoGameLogic()->DoNextMove(holder->PlayerSlotIndex, diceValue, clickableTokenId);
}

void MatchTutorial::ShowBoardChest(bool isAnimationPlaying) { match->ShowBoardChest(isAnimationPlaying); }
void MatchTutorial::ShakeCamera() { match->ShakeCamera(); }

// Any other match returns at once and so keeps its stored state. After a tutorial both states are
// cleared, so that UnfinishedMatch::HasStoredTable finds nothing to resume.
void MatchTutorial::CompleteTutorialIfNecessary() {
  if (!TutorialManager::Instance()->IsTutorialActive()) return;
  PreferenceManager::DiscardFirstFullSession();
  PreferenceManager::SetTutorialMatchState(std::nullopt);
  PreferenceManager::SetLastMatchState(std::nullopt);
  DataManager::Instance()->ApplyDefaultPlayerMode();
}

// The tutorial's script belongs to the lobby and the tutorial match. If the app starts with another match, don't start the script: its
// steps would find nothing to point at, and the player couldn't use the board.
void MatchTutorial::StartTutorialIfNecessary() {
  if (!match->IsTutorialGame()) return;
  TutorialManager& tutorial = *TutorialManager::Instance();
  auto tellOfStart = [] {
    TutorialManager::Instance()->TriggerEvent(ETutorialStepCondition::StartClick);
    TutorialManager::Instance()->TriggerEvent(ETutorialStepCondition::StartGame);
  };
  tutorial.HideInMatchUI();
  const bool isFirstTime = PreferenceManager::GetIsFirstTimeInTutorial();
  if (isFirstTime && DataManager::Instance()->configData->IsFamiliarityPopUpEnabled) {
    // Either answer starts the script; here it only changes the analytics event. The first-time
    // mark is set with the answer, so if the app closes before that, the question comes again.
    DialogManager::Instance()->Show<QuestionDialog>(QuestionDialog::ConstructParameters(
        LocalizationService::Welcome + "!", LocalizationService::LudoFamiliarityQuestionDescription, LocalizationService::Yes,
        LocalizationService::No, {this, [this, tellOfStart](const std::string& answer) {
                                    match->Analytics().SendLudoFamiliarityEvent(answer);
                                    PreferenceManager::SetIsFirstTimeInTutorial();
                                    TutorialManager::Instance()->StartTutorial();
                                    tellOfStart();  // the script forgets events from before its start, so tell them again
                                  }}));
  } else {
    // With the question switched off in the configuration, the mark is set at once, so the
    // question doesn't come up in a later tutorial either.
    if (isFirstTime) PreferenceManager::SetIsFirstTimeInTutorial();
    tutorial.StartTutorial();
  }
  tellOfStart();
}

}  // namespace ludo
