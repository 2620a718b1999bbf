#include "support/tutorial_player.h"

#include "core/localisation/localization_service.h"
#include "core/ui/dialog.h"
#include "core/ui/dialog_manager.h"
#include "data/enums/game_types.h"
#include "data/game_data.h"
#include "data/records/match_start.h"
#include "platform/device/screen.h"
#include "platform/loop/time.h"
#include "platform/scene/camera.h"
#include "platform/ui/button.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/tap_search.h"
#include "tutorial/tutorial_manager.h"

namespace ludo {

std::string TutorialPlayer::Step() {
  const TutorialManager* tutorial = TutorialManager::InstanceIfAny();
  return tutorial && tutorial->PlayingStep() ? tutorial->PlayingStep()->stepName : "";
}

bool TutorialPlayer::TapIfOffered(const std::string& widget) {
  if (!app.IsShown(widget)) return false;
  SceneObject& object = *app.Find(widget);
  const Vec2 middle = object.Rect().BoundsIn(Camera::View()).Center();
  const SceneObject* hit = TapSearch::At(middle);
  const Button* button = object.Get<Button>();
  if (!hit || (hit != &object && !hit->IsChildOf(object)) || (button && !button->IsInteractable())) return false;
  app.TapAt(middle);
  return true;
}

bool TutorialPlayer::TapOffer() {
  for (const char* widget : {"CloseAd", "JoinRace", "RacePlay", "TutorialHintPopUp/Button", "TutorialFullScreenDialog/Button",
                             "UserInfoDialog/Select", declines ? "QuestionDialog/No" : "QuestionDialog/Yes"})
    if (TapIfOffered(widget)) return true;
  const bool isInMatch = Scenes::ActiveName() == "Ludo", hasDialog = DialogManager::Instance()->IsAnyDialogOpen();
  if (!Step().empty() && !hasDialog) {
    const SceneObject* hand = app.IsShown("Hand") ? app.Find("Hand") : nullptr;
    if (hand) app.TapAt(Camera::WorldToScreen(hand->Position()));
    return hand != nullptr;
  }
  if (app.IsShown("EstimatedTimeDialog/Container")) return false;
  if (isInMatch && !hasDialog && GameData::GameStartData()->gameType == EGameType::Tutorial) return false;
  if (!isInMatch && app.IsShown(LocalizationService::TapToContinue)) {
    app.TapAt(Screen::Size() / 2);
    return true;
  }
  if (!isInMatch && !hasDialog) return TapIfOffered("SelectModeView/Start") || TapIfOffered("LobbyMainView/Play");
  return !inMatches.TapOffer().empty();
}

void TutorialPlayer::TapWildly() {
  const auto share = [this] { return static_cast<float>((chance = chance * 1664525 + 1013904223) >> 8) / (1 << 24); };
  for (int i = 0; i < wildTaps && !Step().empty(); i++) app.TapAt(Screen::Size() * Vec2{share(), share()});
}

bool TutorialPlayer::PlayUntil(const std::function<bool()>& condition) {
  int looks = 0;
  for (double idle = 0; idle < 200 && looks++ < 6000; idle += 0.4) {
    for (const double end = Time::UnscaledNow() + 0.4; Time::UnscaledNow() < end; app.Frames())
      if (condition()) return true;
    TapWildly();
    if (condition()) return true;
    if (TapOffer()) idle = 0;
  }
  std::string dialogs;
  for (const ADialog* dialog : Scenes::Root().GetAllInChildren<ADialog>(false))
    if (dialog->IsOpen()) dialogs += " " + ClassNameOf(*dialog);
  ADD_FAILURE() << "it doesn't go on, in \"" << Scenes::ActiveName() << "\" at the step \"" << Step()
                << "\", with open dialogs:" << dialogs;
  return false;
}

bool TutorialPlayer::PlayToStep(const std::string& stepName) {
  return PlayUntil([&] { return Step() == stepName; });
}

bool TutorialPlayer::PlayToTheEnd() {
  return PlayUntil([] { return !TutorialManager::Instance()->IsTutorialActive(); });
}

}  // namespace ludo
