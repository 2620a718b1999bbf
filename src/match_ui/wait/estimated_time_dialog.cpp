/*
 * Runs the waiting dialog as a timeline. `SetParameters` fills in the mode and has to come before
 * `Show`, which reads `given` and resets the parts. The first `SetCountdownView` then starts the
 * chain of header, hint and countdown. `PlayersFound` drops what is left of that chain and starts
 * the closing one, which ends by hiding the dialog. All delayed steps go through `After`, which
 * ties them to `waitNumber`.
 */
#include "match_ui/wait/estimated_time_dialog.h"

#include "core/localisation/localization_service.h"
#include "data/enums/rules.h"
#include "data/records/match_start.h"
#include "services/util/util.h"

namespace ludo {

EstimatedTimeDialog::EstimatedTimeDialogParameters EstimatedTimeDialog::ConstructParameters(std::string labelText,
                                                                                            std::shared_ptr<GameModeData> gameModeData,
                                                                                            bool reconnection, bool isTrainingMatch) {
  EstimatedTimeDialogParameters parameters;
  parameters.LabelText = std::move(labelText);
  parameters.GameModeData = std::move(gameModeData);
  parameters.Reconnection = reconnection;
  parameters.IsTrainingMatch = isTrainingMatch;
  return parameters;
}

// A null mode leaves the mode's labels untouched, which doesn't show because `Reset` then hides
// `modeContainer`.
void EstimatedTimeDialog::SetParameters(const ADialogParameters& parameters) {
  given = parameters.As<EstimatedTimeDialogParameters>();
  if (given.GameModeData) SetMode(*given.GameModeData);
}

void EstimatedTimeDialog::SetMode(const GameModeData& mode) {
  Util::ShowPicture(*modeIcon, mode.featureImageUrl, mode.isIconEmbedded);
  modeText->SetText(mode.displayName);

  // A mode without a `GameLogicSetup` counts as `Default` and needs 4 tokens, like each rule not
  // named here. `OneToken` gives 1, which takes its own wording.
  const auto rule = mode.GameLogicSetup ? mode.GameLogicSetup->earlyVictoryType : EarlyVictoryRuleType::Default;
  const int tokens = rule == EarlyVictoryRuleType::OneToken ? 1 : rule == EarlyVictoryRuleType::TwoTokens ? 2 : 4;
  const std::string& toWin = tokens == 1 ? LocalizationService::TokenWinZumvek : LocalizationService::TokenWin;
  winTokensCount->SetText(std::to_string(tokens) + " " + toWin);

  // Cleared first, so that a mode without hints doesn't keep the hint of the mode before it. Of
  // several hints, the first in the map is used, and its key picks the picture: 1 becomes
  // `CaptureToJump`.
  hintType = EMatchMakingHintType::NoHints;
  if (mode.MatchMakingHints.empty()) return;
  const auto& [type, hint] = *mode.MatchMakingHints.begin();
  hintText->SetText(hint);
  hintType = static_cast<EMatchMakingHintType>(type);
}

void EstimatedTimeDialog::Show(Callback<void()>) {
  ADialog::Show(nullptr);
  Reset();
  if (given.Reconnection) ShowReconnection();
}

// Puts everything back to how the scene has it, because the dialog may have been closed at any point.
void EstimatedTimeDialog::Reset() {
  // Makes the steps still pending from an earlier show do nothing.
  waitNumber++;
  timerView = false;
  timer->SetText("");
  // Read on the first show, before `ShowReconnection` can replace the text, so that later shows
  // can restore it.
  if (sceneInfoText.empty()) sceneInfoText = infoText->Text();
  infoText->SetText(sceneInfoText);
  for (const auto& [type, picture] : matchMakingHints) picture->SetActive(false);
  for (SceneObject* part : {timerContiner.Get(), loading.Get(), &infoText->Object(), hintContiner.Get()}) part->SetActive(true);
  modeContainer->SetActive(given.GameModeData != nullptr);
  playersFoundContiner->SetActive(false);
  cover->takesTaps = true;
  dusk->strength = 0.85F;
  matchMakingAnimation->Reset();
}

void EstimatedTimeDialog::ShowReconnection() {
  modeContainer->SetActive(false);
  matchMakingAnimation->CountDownShow();
  infoText->SetText(given.LabelText);
}

// `Reset` clears `timerView`, so each show starts its hints once, and later calls only change the
// number.
void EstimatedTimeDialog::SetCountdownView(int time) {
  if (!timerView) ShowHints();
  timerView = true;
  timer->SetText(std::to_string(time));
}

// The step keeps the number that was current when it was planned. Planned at 3, it does nothing
// once `PlayersFound` or a new show has made it 4.
void EstimatedTimeDialog::After(double seconds, std::function<void()> step) {
  CallLater(seconds, {this, [this, mine = waitNumber, step = std::move(step)] {
                        if (mine == waitNumber) step();
                      }});
}

// With a hint, the header comes after 0.1 seconds, the hint after 0.4, its exit after 3 and the
// countdown after 3.6. Without one, the countdown comes after 0.4. In a training match the hint
// stays and no countdown slides in.
void EstimatedTimeDialog::ShowHints() {
  if (given.Reconnection) return ShowReconnection();
  After(matchMakingShowDelay, [this] { matchMakingAnimation->HeaderShow(); });
  if (hintType == EMatchMakingHintType::NoHints) {
    hintContiner->SetActive(false);
    After(hintShowDelay, [this] { CountDownShow(); });
    return;
  }
  // Without a picture for this type, the loading animation and the info text stay on while the
  // hint slides in.
  Ref<SceneObject> hintObject = matchMakingHints.Get(hintType);
  if (hintObject) hintObject->SetActive(true);
  After(hintShowDelay, [this, hintObject] {
    // The hint takes the place of the loading animation.
    if (hintObject) loading->SetActive(false);
    if (hintObject) infoText->Object().SetActive(false);
    matchMakingAnimation->HintShow();
  });
  if (given.IsTrainingMatch) return;
  After(hintsHideTime, [this] { matchMakingAnimation->HintHide(); });
  After(hintsHideTime + stepDelay, [this] { CountDownShow(); });
}

// Turns on again what the hint had replaced, then slides in the countdown.
void EstimatedTimeDialog::CountDownShow() {
  loading->SetActive(true);
  infoText->Object().SetActive(true);
  matchMakingAnimation->CountDownShow();
}

// The number has to grow before the new steps are planned, or they would be cancelled too. `Halt`
// comes before the exits, so that no entrance still pulls at the same parts.
void EstimatedTimeDialog::PlayersFound() {
  waitNumber++;  // cancels the steps that `After` still has to run
  matchMakingAnimation->Halt();
  cover->takesTaps = false;
  dusk->strength = 0;
  matchMakingAnimation->HeaderHide();
  After(countDownHideDelay, [this] { matchMakingAnimation->CountDownHide(); });
  After(countDownHideDelay * searchingTextCoefficient, [this] { matchMakingAnimation->SearchingTextHide(); });
  After(hintHideDelay, [this] { matchMakingAnimation->HintHide(); });
  After(matchFoundShowDelay, [this] { ShowFound(); });
}

// With a hide duration of 0.2, the mark begins to shrink after 0.8 seconds and is gone at 1, just
// when the dialog closes. The check is for a dialog that has been closed in the meantime.
void EstimatedTimeDialog::ShowFound() {
  playersFoundContiner->SetActive(true);
  matchMakingAnimation->MatchFoundShow();
  After(1 - matchMakingAnimation->matchMakingHideDuration, [this] { matchMakingAnimation->MatchFoundHide(); });
  After(1, [this] {
    if (IsOpen()) Hide();
  });
}

}  // namespace ludo
