/*
 * Checks the dialogs common to the whole game and the manager that shows them: who closes a
 * dialog, which callbacks run and in what order, and which taps count. The fixture builds one
 * dialog of each class into a scene of its own, and tests show them through the shared
 * DialogManager. Most callbacks append a word to one log, so a single comparison tells what ran,
 * how often and in which order. Other tests look at single frames, since a press, a change of
 * dialogs or a darkening screen can go wrong within one.
 */
#include "core/ui/info_dialog.h"
#include "core/ui/loading_overlay_dialog.h"
#include "core/ui/problem_explanation_dialog.h"
#include "core/ui/question_dialog.h"
#include "platform/device/screen.h"
#include "platform/draw/renderer.h"
#include "platform/object/build.h"
#include "platform/object/scenes.h"
#include "platform/scene/camera.h"
#include "platform/ui/button.h"
#include "platform/ui/canvas.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"
#include "services/sound/sound_manager.h"
#include "support/ui_driver.h"

namespace ludo {
namespace {

// A scene with all common dialogs, built as the game builds its own.
class DialogsTest : public AppTest {
 protected:
  DialogsTest() {
    Scenes::Register("Dialogs", [](SceneObject& root) {
      root.AddChild("Camera").Add<Camera>();
      SceneObject& canvas = Canvas::New(root).Object();
      InfoDialog::Build(canvas);
      QuestionDialog::Build(canvas);
      ProblemExplanationDialog::Build(canvas);
      LoadingOverlayDialog::Build(canvas);
    });
    Scenes::Load("Dialogs");
    Frames(2);
  }

  static DialogManager& Dialogs() { return *DialogManager::Instance(); }
  // Appends the word and a space, so "yes chose Yes hidden " reads as a sequence. The callback
  // refers to this fixture and must not be called after it has ended.
  Callback<void()> Log(std::string what) {
    return [this, what] { log += what + " "; };
  }
  bool IsLeftOf(const std::string& one, const std::string& other) { return Find(one)->Position().x < Find(other)->Position().x; }
  // So near the edge of the screen that it misses the panels of the dialogs.
  void TapOutside() { TapAt({Screen::Size().x / 2, 30}); }

  std::string log;
};

TEST_F(DialogsTest, AMessageLeavesItsEndToWhoeverShowsIt) {
  auto message = [&](std::string cancel, bool swapped, bool closes) {
    // Mind the order: the lambda takes `swapped` before `closes`, while the parameters of the
    // dialog take them the other way round. An empty text for the second button leaves that button
    // out.
    return InfoDialog::ConstructParameters("Title", "Text {0}", "Go", Log("ok"), cancel, Log("cancel"), closes, swapped);
  };
  EXPECT_EQ(Dialogs().Get<InfoDialog>(), nullptr);
  Dialogs().Show<InfoDialog>(message("", false, false), Log("hidden"));
  Frames();
  // This dialog shows placeholders as they are, unlike QuestionDialog, which fills in {0}.
  EXPECT_EQ(TextOf("InfoDialog/Description"), "Text {0}");
  EXPECT_FALSE(IsShown("InfoDialog/Cancel"));
  Tap("Go");
  TapOutside();
  // The button ran its action but did not hide the dialog, and the tap outside did nothing because
  // `closes` is false.
  EXPECT_EQ(log, "ok ");
  EXPECT_TRUE(Dialogs().IsAnyDialogOpen());

  // If the dialog is shown again while it is open, it gets new contents, and the callback of the first caller is dropped.
  Dialogs().Show<InfoDialog>(message("Leave", false, true), Log("hidden again"));
  Frames();
  EXPECT_TRUE(IsLeftOf("InfoDialog/Ok", "InfoDialog/Cancel"));
  Tap("InfoDialog/Cancel");
  // A tap on the dialog itself is not a tap outside, even where there is no button.
  TapAt(Camera::WorldToScreen(Find("InfoDialog/Description")->Position()));
  EXPECT_NE(Dialogs().Get<InfoDialog>(), nullptr);
  TapOutside();
  EXPECT_EQ(log, "ok cancel hidden again ");
  EXPECT_FALSE(Dialogs().IsAnyDialogOpen());
  Dialogs().Hide<InfoDialog>();
  EXPECT_EQ(log, "ok cancel hidden again ") << "a closed dialog is not hidden once more";

  Dialogs().Show<InfoDialog>(message("Leave", true, false));
  Frames();
  EXPECT_TRUE(IsLeftOf("InfoDialog/Cancel", "InfoDialog/Ok"));
}

TEST_F(DialogsTest, ADoubleTapDoesNotAnswerTheQuestionThatFollows) {
  const auto follows = [this] {
    // Shown from within the callback of the first dialog, which is of the same class, so the new
    // Quit appears right under the finger.
    Dialogs().Show<InfoDialog>(InfoDialog::ConstructParameters("", "You lose your fee.", "Stay", Log("stay"), "Quit", Log("quit")));
  };
  Dialogs().Show<InfoDialog>(InfoDialog::ConstructParameters("", "A match waits.", "Continue", Log("continue"), "Quit", follows));
  Wait(0.5);
  const Vec2 quit = Camera::WorldToScreen(Find("InfoDialog/Cancel")->Position());
  TapAt(quit);
  TapAt(quit);
  // The second tap hit the new Quit and must be ignored. Had it counted, the log would hold "quit
  // ".
  EXPECT_EQ(log, "");
  EXPECT_TRUE(IsShown("You lose your fee."));
  Wait(0.5);
  // Half a second later the same tap is a deliberate answer.
  TapAt(quit);
  EXPECT_EQ(log, "quit ");
}

TEST_F(DialogsTest, ThePressThatOpensADialogDoesNotCloseIt) {
  struct Opener : Component {
    // Opens the dialog on the press and not on the release, so the same press is still to be seen
    // by the dialog in that frame. It lies outside the panel, and the last argument lets such a
    // press close the dialog.
    void OnUpdate() override {
      if (Input::WasPointerPressed())
        Dialogs().Show<QuestionDialog>(QuestionDialog::ConstructParameters("", "", "Yes", "", {}, {}, {}, true));
    }
  };
  Ref<Opener> opener = SceneObject::New("Opener").Add<Opener>();
  Input::FeedPress({10, 10});
  Frames(5);
  EXPECT_TRUE(Dialogs().IsAnyDialogOpen()) << "neither in that frame nor by the finger that stays down";
  Input::FeedRelease({10, 10});
  Frames(2);
  // The opener reacts to any press, so it has to go first, or the tap that closes the dialog would
  // open it again.
  opener->DestroyNow();
  TapOutside();
  EXPECT_FALSE(Dialogs().IsAnyDialogOpen());
}

TEST_F(DialogsTest, NorDoesTheSecondTapOfADoubleTap) {
  SceneObject& opener = Find("InfoDialog")->Parent()->AddChild("Opener");
  // Lies below the dialogs, so an open dialog covers the button and gets the taps meant for it.
  opener.SetAsFirstSibling();
  opener.Add<Image>();
  opener.Rect().Place({0.5F, 0}, {300, 100}, {0, 100});
  opener.Add<Button>().onClick.Add(
      [] { Dialogs().Show<InfoDialog>(InfoDialog::ConstructParameters("", "A match waits.", "Continue", nullptr, "", nullptr, true)); });
  Frames(2);
  const Vec2 place = Camera::WorldToScreen(opener.Position());
  // The frames last 1/60 of a second and then 0.35 seconds, so a double tap is tried at both
  // speeds.
  for (const int64_t frame : {16'667, 350'000}) {  // on a slow phone, the second tap comes before the question has been drawn
    clock->SetFrameMicros(frame);
    TapAt(place);
    TapAt(place);
    EXPECT_TRUE(IsShown("A match waits.")) << frame;
    // Long enough that the next tap stands alone. It must close the dialog without also pressing
    // the button below.
    Wait(1.5);
    TapAt(place);
    EXPECT_FALSE(IsShown("A match waits.")) << frame;
    // Keeps the first tap of the next round from being taken for the second half of a double tap.
    Wait(1.5);
  }
}

TEST_F(DialogsTest, AnAnswerRunsItsActionsAndThenHidesTheQuestion) {
  auto choose = [this](const std::string& answer) { log += "chose " + answer + " "; };
  auto question = [&](std::string text) {
    return QuestionDialog::ConstructParameters("Title", std::move(text), "Yes", "No", choose, Log("yes"), Log("no"));
  };
  // Only {0} is replaced, by the dialog's highlight colour. The unused {1} and the single brace
  // must come through unchanged and cause no error.
  Dialogs().Show<QuestionDialog>(question("Do you know <color=#{0}>Ludo</color>? {1} {"), Log("hidden"));
  Frames();
  const std::string color = Get<QuestionDialog>("QuestionDialog").highlightedColorHex;
  EXPECT_EQ(TextOf("QuestionDialog/Description"), "Do you know <color=#" + color + ">Ludo</color>? {1} {");
  Tap("Yes");
  // The action of the button runs first, then the common one with the text of the answer, and the
  // hiding comes last.
  EXPECT_EQ(log, "yes chose Yes hidden ");
  log.clear();
  Dialogs().Show<QuestionDialog>(question("Again?"), Log("hidden"));
  Frames();
  Tap("No");
  EXPECT_EQ(log, "no chose No hidden ");
}

TEST_F(DialogsTest, AProblemShowsItsKindAndItsWaysOn) {
  EXPECT_FALSE(Dialogs().IsAnyDialogOpen());
  Dialogs().Show<ProblemExplanationDialog>(
      ProblemExplanationDialog::ConstructParameters("Oh", "no", EUnexpectedProblemType::UnexpectedError, "Retry", Log("retry"), "Leave",
                                                    Log("leave")),
      Log("hidden"));
  Frames();
  EXPECT_TRUE(IsShown("ProblemExplanationDialog/UnexpectedError"));
  EXPECT_FALSE(IsShown("ProblemExplanationDialog/NoInternet"));
  Tap("Leave");
  // Follows a problem of the other kind with two buttons, so the picture and the second button of
  // that one must be gone.
  Dialogs().Show<ProblemExplanationDialog>(
      ProblemExplanationDialog::ConstructParameters("Oh", "no", EUnexpectedProblemType::NoInternet, "Retry", nullptr));
  Frames();
  EXPECT_TRUE(IsShown("ProblemExplanationDialog/NoInternet"));
  EXPECT_FALSE(IsShown("ProblemExplanationDialog/UnexpectedError"));
  EXPECT_FALSE(IsShown("ProblemExplanationDialog/AlterOk"));
  Tap("Retry");
  // The null action of Retry adds nothing to the log, yet the button still closes the dialog.
  EXPECT_EQ(log, "leave hidden ");
  EXPECT_FALSE(Dialogs().IsAnyDialogOpen());
}

TEST_F(DialogsTest, TheCircleTurnsOnceASecondHoweverOftenItIsShown) {
  SceneObject& circle = *Get<LoadingOverlayDialog>("LoadingOverlayDialog").loadingCircle;
  clock->SetFrameMicros(25'000);
  // Three showings in a row must leave one rotation running. If each added its own, the circle
  // would turn three times as fast.
  for (int i = 0; i < 3; i++) Dialogs().Show<LoadingOverlayDialog>(LoadingOverlayDialog::ConstructParameters());
  Frames();
  const float before = circle.LocalRotation();
  Frames(10);
  // Ten frames of 25 ms make a quarter of a second, hence a quarter of a turn, in the negative
  // direction.
  EXPECT_NEAR(circle.LocalRotation(), before - 90, 0.1);
  Dialogs().Hide<LoadingOverlayDialog>();
  const float atEnd = circle.LocalRotation();
  Frames(5);
  EXPECT_EQ(circle.LocalRotation(), atEnd);
}

TEST_F(DialogsTest, TheFirstOfAClassCountsUntilItsSceneEnds) {
  InfoDialog& first = Get<InfoDialog>("InfoDialog");
  // Adds a second dialog of the same class to the running scene. The manager must keep to the
  // first.
  Build([&] { InfoDialog::Build(*Scenes::FindActive("Canvas")); });
  Dialogs().Show<InfoDialog>(InfoDialog::ConstructParameters("", "", "", nullptr));
  EXPECT_EQ(Dialogs().Get<InfoDialog>(), &first);
  // Destroys both dialogs, so `first` must not be used from here on.
  Scenes::Load("Dialogs");
  Frames(2);
  EXPECT_FALSE(Dialogs().IsAnyDialogOpen());
  Dialogs().Show<InfoDialog>(InfoDialog::ConstructParameters("", "", "", nullptr));
  EXPECT_NE(Dialogs().Get<InfoDialog>(), nullptr) << "those of the new scene are known";
}

// The screen behind the dialogs darkens and brightens slowly. It stays dark when one dialog follows another.
TEST_F(DialogsTest, MakeNoFlash) {
  Screen::Set({108, 192});
  Frames();
  float light = 1;
  // Renders every frame on white and reads a pixel in the corner, away from the panels, where 1
  // means not darkened. A step may change it by less than 0.2. `light` is kept from one call to
  // the next, so the frame between two calls is checked as well.
  const auto watch = [&](int frames, float darkest, float brightest) {
    ImageRenderer renderer;
    for (int i = 0; i < frames; i++) {
      Frames();
      DrawList list;
      DrawScene(list);
      renderer.Render(list, colors::White);
      const float now = renderer.Image()->PixelAt(4, 4).g;
      EXPECT_LT(std::abs(now - light), 0.2F) << "frame " << i;
      EXPECT_TRUE(now >= darkest && now <= brightest) << now << " in frame " << i;
      light = now;
    }
  };
  const auto info = InfoDialog::ConstructParameters("", "", "", nullptr);
  const auto question = QuestionDialog::ConstructParameters("", "", "");
  watch(1, 1, 1);
  Dialogs().Show<InfoDialog>(info);
  watch(20, 0, 1);
  const float dark = light;
  EXPECT_LT(dark, 0.3F);
  // One dialog goes and another comes without a frame between them, so the screen must stay within
  // 0.1 of its darkness.
  Dialogs().Hide<InfoDialog>();
  Dialogs().Show<QuestionDialog>(question);
  watch(20, dark - 0.1F, dark + 0.1F);
  Dialogs().Hide<QuestionDialog>();
  watch(20, 0, 1);
  // The brightening must end exactly at white, with no trace of the darkening left.
  EXPECT_EQ(light, 1);
}

}  // namespace
}  // namespace ludo
