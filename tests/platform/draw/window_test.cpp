/*
 * Opens a window with SDL's dummy video driver, draws three frames and maps a point, then checks
 * that opening fails with one error where there is no display. Both tests depend on environment
 * variables: the first takes its driver setting back, and the second skips itself if a display or
 * driver is set.
 */
#include "platform/draw/window.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "platform/draw/picture_of.h"

namespace ludo {
namespace {

TEST(WindowTest, DrawsWithoutGraphicsHardwareAndMapsEventPoints) {
  setenv("SDL_VIDEODRIVER", "dummy", 1);
  const auto window = Window::Open("Test", 540, 960);
  ASSERT_TRUE(window);
  // Compares the shape alone, since the window need not have the size that was asked for.
  EXPECT_NEAR(static_cast<float>(window->PixelWidth()) / static_cast<float>(window->PixelHeight()), 540.0F / 960, 0.01F);
  DrawList list;
  for (int frame = 0; frame < 3; frame++) {
    list.Begin(window->PixelWidth(), window->PixelHeight());
    list.Solid({}, {0, 0, 50, 50}, colors::White);
    window->Render(list, colors::Black);
  }
  const auto height = static_cast<float>(window->PixelHeight());
  // Event points count y from the top and pixels from the bottom, so 20 becomes height - 20.
  EXPECT_EQ(window->ToPixels(10, 20), (Vec2{10, height - 20}));
  unsetenv("SDL_VIDEODRIVER");
}

TEST(WindowTest, SaysSoWhenThereIsNoDisplay) {
  if (std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY") || std::getenv("SDL_VIDEODRIVER")) GTEST_SKIP() << "there is one";
  LoggedErrors errors;
  EXPECT_FALSE(Window::Open("Test", 540, 960));
  ASSERT_EQ(errors.lines.size(), 1U);
  EXPECT_NE(errors.lines[0].find("no display"), std::string::npos);
}

}  // namespace
}  // namespace ludo
