/*
 * Checks two layout widgets on a bare canvas, without the rest of the game. One test changes the
 * keyboard's height and compares the panel's edges, the camera and the notices sent. The other
 * drags a carousel and waits until it has settled on an item.
 */
#include "core/theme/theme.h"
#include "core/ui/swipe_menu.h"
#include "match_ui/hud/keyboard_safe_area.h"
#include "platform/device/screen.h"
#include "platform/device/screen_keyboard.h"
#include "platform/object/build.h"
#include "platform/object/scenes.h"
#include "platform/ui/canvas.h"
#include "support/ui_driver.h"

namespace ludo {
namespace {

class LayoutWidgetsTest : public AppTest {
 protected:
  Camera& camera = Scenes::Root().AddChild("Camera").Add<Camera>();
  SceneObject& canvas = Canvas::New(Scenes::Root()).Object();
};

TEST_F(LayoutWidgetsTest, APanelRisesAboveTheKeyboardAndSaysSoOnce) {
  // The safe area ends at 40 + 1780 = 1820, which leaves 100 of the 1920 above it, hence the -100
  // below. At the bottom the panel keeps its own offset of 60, not 60 added to the 40.
  Screen::SetSafeArea({0, 40, 1080, 1780});
  SceneObject& panel = theme::Fill(canvas, "Panel");
  InputField& field = theme::Field(panel, "Field");
  panel.Add<KeyboardSafeArea>([&](KeyboardSafeArea& area) {
    area.mainCamera = camera;
    area.inputField = field;
    area.bottomOffset = 60;
  });
  std::vector<bool> told;
  KeyboardSafeArea::OnScreenVisibleHeightChange().Add({this, [&](bool isShown) { told.push_back(isShown); }});
  Frames(3);
  EXPECT_EQ(panel.Rect().OffsetMin().y, 60);
  EXPECT_EQ(panel.Rect().OffsetMax().y, -100);

  field.Activate();
  ScreenKeyboard::SetHeight(800);
  Frames(3);
  EXPECT_EQ(panel.Rect().OffsetMin().y, 800);
  // The view is centred in what the keyboard leaves free: (800 + 1920) / 2 = 1360, and 960 again
  // once it is gone.
  EXPECT_NEAR(Camera::WorldToScreen({}).y, (800 + 1920) / 2, 1);
  field.EndEdit();
  Frames(3);
  EXPECT_NEAR(Camera::WorldToScreen({}).y, 960, 1);
  // Three frames pass in each state, yet each change is told once, beginning with the hidden state
  // at the start.
  EXPECT_EQ(told, (std::vector{false, true, false}));
}

TEST_F(LayoutWidgetsTest, ACarouselGlidesToTheNearestItem) {
  SceneObject& view = theme::Box(canvas, "Carousel", {200, 200});
  view.Add<Image>();
  SceneObject& content = theme::Box(view, "Content", {1000, 200});
  for (int i = 0; i < 5; i++) theme::Box(content, "Item");
  ScrollView& scroll = view.Add<ScrollView>([&](ScrollView& made) {
    made.content = content;
    made.horizontal = true;
    // Without inertia the scroll view stops where the drag ends, so the glide to an item is the
    // menu's work.
    made.vertical = made.inertia = false;
  });
  SwipeMenu& menu = view.Add<SwipeMenu>([&](SwipeMenu& made) {
    made.scrollRect = scroll;
    made.content = content;
    made.eventTrigger = view.Add<EventTrigger>();
  });
  int chosen = -1;
  menu.Init(
      nullptr, [&](int index) { chosen = index; }, 0);
  Frames(2);
  // Five items share a width of 1000, so 470 is 2.35 items and item 2 is nearest, at position 2 /
  // 4. The second drag goes far past the end and must stop at the last item.
  for (const auto& [distance, item] : {std::pair{-470.0F, 2}, {-2500.0F, 4}}) {
    Drag("Carousel", {distance, 0}, 0.4);
    Wait(1.5);
    EXPECT_EQ(chosen, item);
    EXPECT_NEAR(scroll.HorizontalPosition(), static_cast<float>(item) / 4, 0.001);
    EXPECT_NEAR(content.Children()[static_cast<size_t>(item)]->LocalScale().x, 1, 0.001);
    EXPECT_NEAR(content.Children()[0]->LocalScale().x, 0.8, 0.001);
  }
}

}  // namespace
}  // namespace ludo
