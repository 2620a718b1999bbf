/*
 * Opens popups and toasts in a small scene and checks their numbers, places, taps and timing. The
 * fixture builds one popup of each type under a canvas and runs frames before a test body starts.
 * Tests then ask the manager for a popup by type and number, so what Show returns is the handle
 * for Get and Hide. Errors gather in a list that lasts for the whole test.
 */
#include "core/ui/info_dialog.h"
#include "core/ui/popup.h"
#include "core/ui/toast_message_manager.h"
#include "platform/device/screen.h"
#include "platform/object/scenes.h"
#include "platform/scene/camera.h"
#include "platform/ui/canvas.h"
#include "platform/ui/rect_transform.h"
#include "support/ui_driver.h"
#include "tutorial/tutorial_hint_popup.h"

namespace ludo {
namespace {

// A plain popup of 200 x 100 units that closes on taps outside.
struct Bubble : APopup {
  static Bubble& Build(SceneObject& parent) {
    SceneObject& object = parent.AddChild("Bubble");
    object.Rect().Stretch();
    SceneObject& container = object.AddChild("Container");
    container.Rect().SetSize({200, 100});
    return object.Add<Bubble>([&](Bubble& bubble) {
      bubble.popupContainer = container;
      // Taps on the container count as inside, so they leave the popup open.
      bubble.unhideableTransforms = {container};
      // The fixture builds a single Bubble; the manager gets further ones through this builder.
      bubble.another = {&Bubble::Build};
    });
  }
  void SetParameters(const APopupParameters& parameters) override {
    APopup::SetParameters(parameters);
    // Set after the base call, so that nothing the base takes from the parameters can undo it.
    hideOnOutsideTap = true;
  }
};

class PopupsTest : public AppTest {
 protected:
  PopupsTest() {
    Scenes::Register("Popups", [](SceneObject& root) {
      root.AddChild("Camera").Add<Camera>();
      SceneObject& canvas = Canvas::New(root).Object();
      Bubble::Build(canvas);
      TutorialHintPopUp::Build(canvas);
    });
    Scenes::Load("Popups");
    Frames(2);
  }
  static PopupManager& Popups() { return *PopupManager::Instance(); }
  // An index of -1 asks for any free popup, 0 or more for that very one.
  static APopupParameters At(Vec2 position, int index, Ref<SceneObject> area = {}) {
    APopupParameters parameters(position, false, area);
    parameters.InstanceIndex = index;
    return parameters;
  }
};

TEST_F(PopupsTest, EveryoneWhoAsksGetsAPopupOfTheirOwn) {
  int hidden = 0;
  EXPECT_EQ(Popups().Show<Bubble>(At({300, 400}, -1), [&] { hidden++; }), 0);
  EXPECT_EQ(Popups().Show<Bubble>(At({300, 800}, -1)), 1);
  EXPECT_EQ(Popups().Show<Bubble>(At({300, 1200}, -1)), 2);
  EXPECT_EQ(Popups().Show<Bubble>(At({300, 400}, 3)), -1) << "there is no such number";
  DialogManager::Instance()->Show<InfoDialog>(ADialogParameters{});
  // The exchange empties the list, so the last check of this test sees only errors from the steps
  // below.
  EXPECT_EQ(std::exchange(errors, {}), (std::vector<std::string>{"The scene has no popup \"Bubble\" number 3 to show.",
                                                                 "The scene has no dialog \"InfoDialog\" to show."}));
  Vec2 place = Camera::WorldToScreen(Popups().Get<Bubble>(1)->popupContainer->Position());
  EXPECT_NEAR(place.x, 300, 0.1);
  EXPECT_NEAR(place.y, 800, 0.1);

  // Number 0 is still open. Showing it again without a callback drops the first caller's, so
  // hiding it leaves the count at 0.
  EXPECT_EQ(Popups().Show<Bubble>(At({300, 500}, 0)), 0);
  Popups().Hide<Bubble>(0);
  EXPECT_EQ(hidden, 0) << "the second caller's callback counts";
  EXPECT_TRUE(Popups().Get<Bubble>(2)->IsOpen());
  Popups().Get<Bubble>(1)->Object().DestroyNow();
  EXPECT_TRUE(Popups().Get<Bubble>(1)->IsOpen()) << "those behind move up";
  EXPECT_EQ(Popups().Get<Bubble>(2), nullptr);
  EXPECT_EQ(errors, std::vector<std::string>{});
}

TEST_F(PopupsTest, ATapOutsideClosesAPopupButNotTheTapThatOpenedIt) {
  SceneObject& button = Scenes::FindActive("Canvas")->AddChild("Opener");
  button.Rect().SetSize({100, 100});
  button.Rect().SetAnchoredPosition({0, -500});
  Vec2 onButton = Camera::WorldToScreen(button.Position());

  // The finger goes down before the popup is shown and lifts once it is open. If that release
  // counted as a tap outside, a popup opened during a press would close at once.
  Input::FeedPress({20, 20});
  Frames();
  Popups().Show<Bubble>(At({500, 900}, 0, button));
  EXPECT_TRUE(Popups().BlockWorldTouch());
  Frames(2);
  Input::FeedRelease({20, 20});
  Frames();
  TapAt({500, 900});
  TapAt(onButton);
  EXPECT_TRUE(Popups().IsAnyPopUpOpened());
  TapAt({20, 20});
  EXPECT_FALSE(Popups().IsAnyPopUpOpened());
  EXPECT_FALSE(Popups().BlockWorldTouch());

  Popups().Show<Bubble>(At({500, 900}, 0));
  Frames();
  TapAt(onButton);
  EXPECT_TRUE(Popups().IsAnyPopUpOpened()) << "an area once given stays";
}

TEST_F(PopupsTest, ABubbleSlidesOverItsArrowToStayOnTheScreen) {
  struct Case {
    float x, pointAt, left;  // x of the anchor, where the arrow points, and the panel's left edge, in screen pixels
  };
  const float margin = 1080 * 0.03F;
  // The panel is 400 wide and its left edge belongs at x - pointAt * 400: 540 - 200 = 340, or 540
  // - 100 = 440. At x = 100 that gives -100, so it stops at the margin of 32.4. At x = 1000 it
  // would end at 1200, so it moves back to 647.6. The arrow stays at x throughout.
  for (auto [x, pointAt, left] :
       {Case{540, 0.5F, 340}, Case{540, 0.25F, 440}, Case{100, 0.5F, margin}, Case{1000, 0.5F, 1080 - margin - 400}}) {
    Popups().Show<TutorialHintPopUp>(
        TutorialHintPopUp::ConstructParameters({x, 900}, false, 400, pointAt, "Tap!", nullptr, {}, true, nullptr, ""));
    Vec2 corners[4];
    Popups().Get<TutorialHintPopUp>(0)->scalablePanel->Rect().WorldCorners(corners);
    EXPECT_NEAR(Camera::WorldToScreen(corners[0]).x, left, 0.1) << x;
    EXPECT_NEAR(Camera::WorldToScreen(Find("TutorialHintPopUp/Arrow")->Position()).x, x, 0.1);
  }
}

TEST_F(PopupsTest, OneToastAtATimeSpringsUpAndFades) {
  ToastMessageManager& toasts = *ToastMessageManager::Instance();
  toasts.ShowToastMassage("one");
  // The second message replaces the first instead of queueing behind it.
  toasts.ShowToastMassage("two");
  Frames();
  ASSERT_EQ(Find("ToastMessageContainer")->Children().size(), 1U);
  EXPECT_EQ(TextOf("ToastMessage"), "two");
  // The scale overshoots 1 on its way and has settled by 0.35 seconds. At about 1.75 seconds the
  // text is half faded, and by 2.25 it is gone.
  Wait(0.25);
  EXPECT_GT(Find("ToastMessage")->LocalScale().y, 1);
  Wait(0.1);
  EXPECT_EQ(Find("ToastMessage")->LocalScale(), (Vec2{1, 1}));
  Wait(1.4);
  EXPECT_NEAR(Get<Label>("ToastMessage").color.a, 0.5, 0.1);
  Wait(0.5);
  EXPECT_EQ(Find("ToastMessage"), nullptr);

  toasts.ShowToastMassage("lost with its scene");
  // The new scene takes the old toast away, so the manager must not rely on objects it made
  // before.
  Scenes::Load("Popups");
  Frames(2);
  toasts.ShowToastMassage("seen in the next one");
  Frames();
  EXPECT_TRUE(IsShown("seen in the next one"));
}

}  // namespace
}  // namespace ludo
