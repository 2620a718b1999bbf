/*
 * Lets drawing tests paint into memory and compare single pixels as text, with no window involved.
 * A callback fills a draw list already begun at the wanted size, a fresh renderer paints it, and
 * the texture that comes out is read pixel by pixel. A separate listener gathers logged errors for
 * as long as it lives.
 */
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/base/log.h"
#include "platform/draw/renderer.h"

namespace ludo {

// Draws one frame into memory and returns what it shows.
inline std::shared_ptr<Texture> PictureOf(int width, int height, const std::function<void(DrawList&)>& draw,
                                          Color background = colors::Black) {
  DrawList list;
  ImageRenderer renderer;
  list.Begin(width, height);
  draw(list);
  renderer.Render(list, background);
  return renderer.Image();
}

// A pixel as "rrggbb".
inline std::string ColorAt(const Texture& picture, int x, int y) {
  const Color color = picture.PixelAt(x, y);
  char text[8];
  // Adding 0.5 before the cast rounds to the nearest step: 0.5 becomes 128 and prints as "80".
  // Alpha is left out.
  std::snprintf(text, sizeof text, "%02x%02x%02x", static_cast<int>(color.r * 255 + 0.5F), static_cast<int>(color.g * 255 + 0.5F),
                static_cast<int>(color.b * 255 + 0.5F));
  return text;
}

// The errors that are logged while this object exists.
class LoggedErrors {
 public:
  LoggedErrors()
      : number(Log::Listen([this](LogLevel level, const std::string& text) {
          if (level == LogLevel::Error) lines.push_back(text);
        })) {}
  ~LoggedErrors() { Log::StopListening(number); }
  // The listener holds this object's address, so a copy would collect nothing and would end the
  // same registration a second time.
  LoggedErrors(const LoggedErrors&) = delete;
  LoggedErrors& operator=(const LoggedErrors&) = delete;

  std::vector<std::string> lines;

 private:
  int number;
};

}  // namespace ludo
