#include "core/theme/finger_mark.h"
#include "core/ui/popup.h"
#include "data/records/user_profile.h"
#include "platform/animation/animator.h"
#include "platform/device/input.h"
#include "platform/device/screen.h"
#include "platform/object/scenes.h"
#include "platform/scene/camera.h"
#include "platform/ui/button.h"
#include "platform/ui/canvas.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"
#include "platform/ui/mask.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/tap_search.h"
#include "platform/ui/toggle.h"
#include "services/sound/ui_button_sound.h"
#include "snap.h"

namespace ludo {
namespace {

Selectable* WidgetAt(Vec2 point) {
  SceneObject* touched = TapSearch::At(point);
  return touched ? touched->GetInParents<Selectable>() : nullptr;
}

// Whether a tap at this point reaches no widget at all, although the point is this close to the middle of a button.
bool IsLost(const Selectable& button, Vec2 point) {
  const Vec2 size = Screen::Size();
  const bool isOnScreen = point.x > 0 && point.y > 0 && point.x < size.x && point.y < size.y;
  const Mask* mask = button.Object().GetInParents<Mask>();
  if (!isOnScreen || WidgetAt(point) || (mask && !mask->Object().Rect().ContainsScreenPoint(point))) return false;
  const SceneObject* touched = TapSearch::At(point);
  const bool isCovered = touched && touched->GetInParents<APopup>() != button.Object().GetInParents<APopup>();
  return !isCovered;
}

// Whether a visible part of the button reacts to a touch: it shrinks, moves, or shows a mark.
bool ShowsTouch(const Selectable& button) {
  const bool answers = button.pressedScale < 1 || dynamic_cast<const Toggle*>(&button) || button.Object().GetInChildren<Animator>();
  return answers && std::ranges::any_of(button.Object().GetAllInChildren<Image>(),
                                        [](const Image* part) { return part->IsActive() && part->Sprite() && part->color.a > 0; });
}

void FeelForButtons() {
  const float reach = 0.48F * TapSearch::FingerSize * Canvas::PixelsPerUnit();
  for (Selectable* widget : Scenes::Root().GetAllInChildren<Selectable>()) {
    if (!dynamic_cast<Button*>(widget) && !dynamic_cast<Toggle*>(widget)) continue;
    SCOPED_TRACE(widget->Object().Parent()->Name() + "/" + widget->Object().Name());
    EXPECT_TRUE(widget->soundsByItself || widget->Object().Get<UIButtonSound>()) << "is silent";
    const Vec2 middle = widget->Object().Rect().BoundsIn(Camera::View()).Center();
    if (!widget->IsActive() || !widget->IsInteractable() || WidgetAt(middle) != widget) continue;
    EXPECT_TRUE(ShowsTouch(*widget)) << "stands still";
    for (const Vec2 way : {Vec2{-1, 0}, {1, 0}, {0, -1}, {0, 1}})
      EXPECT_FALSE(IsLost(*widget, middle + way * reach)) << "is too small, " << way.x << ", " << way.y;
  }
}

// The size at which a widget is drawn, as a share of its normal size.
float DrawnScale(Selectable& widget) {
  DrawList list;
  DrawContext context{list, {}};
  widget.BeginDraw(context);
  return context.view.ApplyVector({1, 0}).x;
}

// Presses each widget for three frames, which is 50 milliseconds. The finger then leaves the widget, so that it isn't clicked.
void PressEverything(GameStage& stage) {
  const Vec2 outside{-1000, -1000};
  const auto press = [&](Vec2 point) {
    Input::FeedPress(point);
    stage.Frames(3);
  };
  const auto release = [&] {
    Input::FeedMove(outside);
    Input::FeedRelease(outside);
    stage.Wait(0.4);  // so that the next press isn't a double tap
  };
  std::vector<Ref<Selectable>> widgets;
  for (Selectable* widget : Scenes::Root().GetAllInChildren<Selectable>(false)) widgets.emplace_back(widget);
  for (const Ref<Selectable>& widget : widgets) {
    if (!widget || !widget->IsActive() || widget->pressedScale == 1) continue;
    const Vec2 middle = widget->Object().Rect().BoundsIn(Camera::View()).Center();
    if (WidgetAt(middle) != widget.Get()) continue;
    SCOPED_TRACE(widget->Object().Parent()->Name() + "/" + widget->Object().Name());
    press(middle);
    if (widget && widget->IsActive()) EXPECT_LT(DrawnScale(*widget), 0.995F) << "doesn't answer";
    release();
  }
  const FingerMark* mark = Scenes::Kept().GetInChildren<FingerMark>();  // null in a scene that runs without the app
  for (float y = 0.05F; mark && y < 1; y += 0.1F) {
    const Vec2 point = Screen::Size() * Vec2{0.5F, y};
    if (WidgetAt(point)) continue;
    press(point);
    EXPECT_TRUE(mark->IsShown()) << "nothing answers at " << y;
    return release();
  }
}

// A missing text is shown as its key.
void LookForMissingTexts() {
  for (const Label* label : Scenes::Root().GetAllInChildren<Label>()) EXPECT_FALSE(label->Text().starts_with("!!")) << label->Text();
}

// The screens are divided into this many shares, which are tested in parallel.
constexpr int shares = 16;
class TouchTest : public testing::TestWithParam<int> {};

// Plays to each screen of the snap tool.
TEST_P(TouchTest, EveryButtonIsAsLargeAsAFingertipAndAnswersAndEveryTextIsThere) {
  const auto& scenes = Snap::All();
  for (auto i = static_cast<size_t>(GetParam()); i < scenes.size(); i += shares) {
    SCOPED_TRACE(scenes[i]->name);
    GameStage stage;
    scenes[i]->play(stage);
    FeelForButtons();
    LookForMissingTexts();
    PressEverything(stage);
  }
}

TEST(ChestTouchTest, TheFreeGiftOfAFullChestLiesOpen) {
  GameStage stage;
  (*std::ranges::find(Snap::All(), "chest_cards_all", &Snap::name))->play(stage);
  Selectable& gift = *stage.Find("AdElements")->GetInParents<Selectable>();
  const Rect area = gift.Object().Rect().BoundsIn(Camera::View());
  for (float y : {0.05F, 0.5F, 0.95F}) EXPECT_EQ(WidgetAt(area.Min() + Vec2{area.width / 2, area.height * y}), &gift) << y;
}

// Somebody is impatient and taps on, five times a second, when the game has already done what they wanted.
TEST(ImpatientFingerTest, PaysForNothingButWhatItBeganToTap) {
  struct Case {
    const char *screen, *button;
    int coins, gems;  // what the player has more or less afterwards
  };
  for (const Case& one : {Case{"lobby", "ShopTab/Free", 0, 0},
                          {"purchase", "StorePay", 400'000, 0},
                          {"match_autoplay", "TakeOver", 0, 0},
                          {"match_reroll", "PlayerPanels/Reroll/Button", 0, -3}}) {
    SCOPED_TRACE(one.screen);
    GameStage stage;
    (*std::ranges::find(Snap::All(), one.screen, &Snap::name))->play(stage);
    stage.Wait(0.4);
    const int coins = GameStage::User().coins, gems = GameStage::User().gems;
    const std::vector<std::string> pressed = stage.TapOn(stage.Find(one.button)->Rect().BoundsIn(Camera::View()).Center(), 5);
    EXPECT_EQ(pressed.size(), 1U) << testing::PrintToString(pressed);
    EXPECT_EQ(GameStage::User().coins - coins, one.coins);
    EXPECT_EQ(GameStage::User().gems - gems, one.gems);
  }
}

INSTANTIATE_TEST_SUITE_P(Scenes, TouchTest, testing::Range(0, shares));

}  // namespace
}  // namespace ludo
