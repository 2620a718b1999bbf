// picture FILE.svg OUT.png [WIDTH [#RRGGBB]]
// Shows a drawing exactly as the game will rasterise it, on a transparent ground or on the given colour.

#include <SDL_image.h>

#include <cstdio>
#include <cstdlib>
#include <stdexcept>
#include <string>

#include "../atlas/drawing.h"

namespace {

// Lays the drawing on a colour. Without a colour, divides the pixels by their opacity again, because PNG files store them that way.
void Finish(Drawing& drawing, const char* color) {
  const unsigned long rgb = color ? std::strtoul(color + (*color == '#'), nullptr, 16) : 0;
  for (size_t i = 0; i < drawing.pixels.size(); i += 4) {
    uint8_t* pixel = &drawing.pixels[i];
    const unsigned alpha = pixel[3];
    for (unsigned c = 0; c < 3; c++) {
      if (color)
        pixel[c] = static_cast<uint8_t>(pixel[c] + (rgb >> (16 - 8 * c) & 255) * (255 - alpha) / 255);
      else
        pixel[c] = alpha == 0 ? 0 : static_cast<uint8_t>((pixel[c] * 255 + alpha / 2) / alpha);
    }
    if (color) pixel[3] = 255;
  }
}

void Run(int count, char** arguments) {
  if (count < 3 || count > 5) throw std::runtime_error("usage: picture FILE.svg OUT.png [WIDTH [#RRGGBB]]");
  const int width = count > 3 ? std::atoi(arguments[3]) : 0;
  if (count > 3 && (width < 1 || width > 8192)) throw std::runtime_error("WIDTH must be from 1 to 8192");
  Drawing drawing;
  try {
    drawing = Drawing::Load(arguments[1], width);
  } catch (const std::runtime_error& error) {
    throw std::runtime_error(std::string(arguments[1]) + " " + error.what());
  }
  Finish(drawing, count > 4 ? arguments[4] : nullptr);
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(drawing.pixels.data(), drawing.width, drawing.height, 32, drawing.width * 4,
                                                            SDL_PIXELFORMAT_RGBA32);
  const bool saved = surface && IMG_SavePNG(surface, arguments[2]) == 0;
  SDL_FreeSurface(surface);
  if (!saved) throw std::runtime_error(std::string("can't write ") + arguments[2]);
  std::printf("%s: %d x %d\n", arguments[2], drawing.width, drawing.height);
}

}  // namespace

int main(int count, char** arguments) {
  try {
    Run(count, arguments);
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "picture: %s\n", error.what());
    return 1;
  }
}
