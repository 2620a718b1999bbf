// The dialogs, popups and toasts that every scene uses, in the lobby or in a match. Each has a second picture in Arabic.

#include "core/localisation/localize.h"
#include "core/theme/theme.h"
#include "core/ui/info_dialog.h"
#include "core/ui/loading_dialog.h"
#include "core/ui/loading_overlay_dialog.h"
#include "core/ui/problem_explanation_dialog.h"
#include "core/ui/question_dialog.h"
#include "core/ui/toast_message_manager.h"
#include "match/controller/ludo_game_controller.h"
#include "platform/draw/sprite_library.h"
#include "platform/object/scenes.h"
#include "snap.h"
#include "tutorial/tutorial_hint_popup.h"

namespace ludo {
namespace {

// Adds a screen and its Arabic twin. `show` is called in the lobby.
struct Pictures {
  using Show = void (*)(GameStage& game);
  // One call makes two snaps: "toast" also gives "toast_ar". Both lambdas keep their own copy of
  // `show`. Since that is a plain function pointer, the lambdas passed in can't capture anything
  // and have to ask for the current language themselves.
  Pictures(const std::string& name, const std::string& about, Show show)
      : english(name, about, [show](GameStage& game) { Play(game, LanguageCode::EN, show); }),
        arabic(name + "_ar", about + ", in Arabic", [show](GameStage& game) { Play(game, LanguageCode::AR, show); }) {}

  static void Play(GameStage& game, LanguageCode language, Show show) {
    game.StartInLobby({.level = 4, .coins = 2450, .gems = 36});
    // The language changes once the lobby is up, and two frames let it take effect there. Only
    // then does `show` run, because it reads its texts at that moment and they would otherwise
    // come out in the earlier language.
    Localize::SetLanguage(language);
    game.Frames(2);
    show(game);
    // This wait is common to all the pictures, so a `show` needs none of its own at its end.
    game.Wait(0.6);
  }
  Snap english, arabic;
};

// Looks the key up at the time of the call. Use it inside `show`; a text fetched when the snaps
// are constructed would miss the language that Play sets.
std::string Text(std::string_view key) { return Localize::GetText(key); }
DialogManager& Dialogs() { return *DialogManager::Instance(); }

const Pictures info("info_dialog", "a message with two buttons", [](GameStage&) {
  // Each button has a label, but nullptr in place of an action. The buttons are there to be seen,
  // not to lead anywhere.
  Dialogs().Show<InfoDialog>(InfoDialog::ConstructParameters(Text("defaultQuitTitle"), Text("defaultQuitDescription"),
                                                             Text("defaultQuitOkButton"), nullptr, Text("defaultQuitCancelButton"),
                                                             nullptr));
});

const Pictures question("question_dialog", "a question with a highlighted word", [](GameStage&) {
  // The question is written out here in both languages instead of being looked up by a key, so the
  // code has to choose between them. The `{0}` in the colour tag is passed on unfilled.
  const bool isArabic = Localize::CurrentLanguage() == LanguageCode::AR;
  Dialogs().Show<QuestionDialog>(QuestionDialog::ConstructParameters(
      Text("!!WELCOME"), isArabic ? "هل تعرف كيف تلعب <color=#{0}>لودو</color>؟" : "Do you know how to play <color=#{0}>Ludo</color>?",
      Text("!!YES"), Text("!!NO")));
});

const Pictures problem("problem_dialog", "no internet, with two ways on", [](GameStage&) {
  Dialogs().Show<ProblemExplanationDialog>(ProblemExplanationDialog::ConstructParameters(
      Text("!!NO_INTERNET_TITLE"), Text("!!NO_INTERNET_ERROR"), EUnexpectedProblemType::NoInternet, Text("!!RETRY"), nullptr,
      Text("!!CANCEL"), nullptr));
});

const Pictures overlay("loading_overlay", "the turning circle over a waiting screen",
                       [](GameStage&) { Dialogs().Show<LoadingOverlayDialog>(LoadingOverlayDialog::ConstructParameters()); });

// No scene contains this dialog, so it is added to the lobby.
const Pictures loading("loading_dialog", "a coloured panel that names what is loaded", [](GameStage& game) {
  LoadingDialog::Build(*game.Find("Dialogs"));
  // The dialog has only just been built, and these frames let it come to life before the manager
  // is asked to show it.
  game.Frames(2);
  Dialogs().Show<LoadingDialog>(LoadingDialog::ConstructParameters(Text("!!LOADING"), theme::Blue));
});

const Pictures toast("toast", "a short notice near the top",
                     [](GameStage&) { ToastMessageManager::Instance()->ShowToastMassage(Text("!!PURCHASED_CANCEL")); });

// The first bubble has all its parts. The second one points at the edge of the screen, so the bubble has moved inwards, but not its arrow.
const Pictures popup("popup", "two speech bubbles of the tutorial", [](GameStage& game) {
  // This one leaves the lobby for a match. The language set by Play is already in force, so the
  // match comes up in it too.
  game.StartMatch();
  game.WaitUntil([] { return Scenes::Find<LudoGameController>()->IsGameStarted(); }, 30, "the start");
  // Gives the opening of the match time to pass before the bubbles are placed over the board.
  game.Wait(4);
  const bool isArabic = Localize::CurrentLanguage() == LanguageCode::AR;
  // `icon` may be null, which gives a bubble without a picture. The text and the callback are
  // moved on, so each call needs its own.
  auto show = [&](int index, Vec2 place, const char* icon, std::string text, Callback<void()> click) {
    auto parameters =
        TutorialHintPopUp::ConstructParameters(place, true, 0, 0.5F, std::move(text), icon ? SpriteLibrary::Packaged().Get(icon) : nullptr,
                                               colors::White, true, std::move(click), Text("!!OK"));
    // The index isn't among the arguments above, so it is set on the finished parameters, before
    // Show reads them.
    parameters.InstanceIndex = index;
    PopupManager::Instance()->Show<TutorialHintPopUp>(parameters);
  };
  // The empty lambda isn't the same as nullptr: it is a callback that does nothing. The second
  // bubble passes nullptr and so has no click at all.
  show(-1, {0, 1}, "icons/dice", isArabic ? "ارمِ النرد لتبدأ اللعب" : "Roll a six to bring your first token onto the board.", [] {});
  show(-1, {4.2F, -6}, nullptr, isArabic ? "اضغط على النرد" : "Tap the die!", nullptr);
});

}  // namespace
}  // namespace ludo
