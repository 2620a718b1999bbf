#pragma once

#include "core/theme/dusk.h"
#include "core/ui/dialog.h"
#include "data/records/features.h"
#include "match_ui/wait/match_making_dialog_animation.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"

namespace ludo {

// Which picture story explains a game mode while its match is being put together.
enum class EMatchMakingHintType { NoHints, CaptureToJump, CaptureToHome };

// Covers the board while the app looks for players or returns to a match. It shows the game mode, a hint and the seconds until the start.
// When the players are found, it uncovers the board at once, because the first turn is running. For one more second it says that the
// players are there.
class EstimatedTimeDialog : public ADialog {
 public:
  static constexpr float hintsHideTime = 3;                // seconds from the first countdown value until the hint leaves
  static constexpr float searchingTextCoefficient = 1.4F;  // the text's delay before it leaves, as a multiple of the countdown's

  struct EstimatedTimeDialogParameters : ADialogParameters {
    std::string LabelText;  // shown only for a reconnection
    std::shared_ptr<ludo::GameModeData> GameModeData;
    bool Reconnection = false, IsTrainingMatch = false;
  };
  static EstimatedTimeDialogParameters ConstructParameters(std::string labelText, std::shared_ptr<GameModeData> gameModeData,
                                                           bool reconnection, bool isTrainingMatch);
  // `behindSeats` gets the layer that darkens the board. It lies behind the seats, so that the player sees who takes them.
  static EstimatedTimeDialog& Build(SceneObject& parent, SceneObject& behindSeats);

  Ref<Label> timer, infoText, modeText, winTokensCount, hintText;
  Ref<SceneObject> timerContiner, playersFoundContiner, loading, modeContainer, hintContiner;
  Ref<Image> modeIcon, cover;
  Ref<Dusk> dusk;
  OrderedMap<EMatchMakingHintType, Ref<SceneObject>> matchMakingHints;
  Ref<MatchMakingDialogAnimation> matchMakingAnimation;

  void SetParameters(const ADialogParameters& parameters) override;
  // Never calls `onHide`.
  void Show(Callback<void()> onHide) override;
  // Shows the seconds that are left. The first call starts the hint and the countdown.
  void SetCountdownView(int time);
  void PlayersFound();

 private:
  void SetMode(const GameModeData& mode);
  void Reset();
  void ShowReconnection();
  void ShowHints();
  void CountDownShow();
  void ShowFound();
  // Runs `step` later, unless the dialog has been shown anew or the players have been found by then.
  void After(double seconds, std::function<void()> step);

  // Seconds from the first countdown value until the header appears, and until the hint appears (without a hint: the countdown).
  // `stepDelay` is the time between the end of the hint and the countdown.
  float matchMakingShowDelay = 0.1F, hintShowDelay = 0.4F, stepDelay = 0.6F;
  // Seconds from `PlayersFound` until the countdown leaves, until the hint leaves, and until the mark appears that all players are there.
  // They are short, because the match has begun.
  float countDownHideDelay = 0, hintHideDelay = 0, matchFoundShowDelay = 0.2F;

  EstimatedTimeDialogParameters given;
  bool timerView = false;
  EMatchMakingHintType hintType = EMatchMakingHintType::NoHints;
  std::string sceneInfoText;
  int waitNumber = 0;  // grows with each show, and when the players are found
};

}  // namespace ludo
