// picture FILE.svg OUT.png [WIDTH [#RRGGBB]]
// Shows a drawing exactly as the game will rasterise it, on a transparent ground or on the given colour.

#include <SDL_image.h>

#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <string>

namespace {

int Fail(const std::string& why) {
  std::fprintf(stderr, "picture: %s\n", why.c_str());
  return 1;
}

}  // namespace

int main(int count, char** arguments) {
  if (count < 3 || count > 5) return Fail("usage: picture FILE.svg OUT.png [WIDTH [#RRGGBB]]");
  const std::string file = arguments[1], out = arguments[2];
  const int width = count > 3 ? std::atoi(arguments[3]) : 0;
  if (count > 3 && (width < 1 || width > 8192)) return Fail("WIDTH must be from 1 to 8192");

  SDL_RWops* input = SDL_RWFromFile(file.c_str(), "rb");
  if (!input) return Fail("can't read " + file);
  SDL_Surface* loaded = width > 0 ? IMG_LoadSizedSVG_RW(input, width, 0) : IMG_LoadSVG_RW(input);
  SDL_RWclose(input);
  if (!loaded) return Fail(file + " is not a drawing this reads: " + IMG_GetError());
  SDL_Surface* picture = SDL_ConvertSurfaceFormat(loaded, SDL_PIXELFORMAT_RGBA32, 0);
  SDL_FreeSurface(loaded);
  if (!picture) return Fail(SDL_GetError());

  if (count > 4) {
    const char* colour = arguments[4][0] == '#' ? arguments[4] + 1 : arguments[4];
    const unsigned long rgb = std::strtoul(colour, nullptr, 16);
    SDL_Surface* ground = SDL_CreateRGBSurfaceWithFormat(0, picture->w, picture->h, 32, SDL_PIXELFORMAT_RGBA32);
    SDL_FillRect(ground, nullptr, SDL_MapRGBA(ground->format, rgb >> 16 & 255, rgb >> 8 & 255, rgb & 255, 255));
    SDL_BlitSurface(picture, nullptr, ground, nullptr);
    SDL_FreeSurface(picture);
    picture = ground;
  }
  const bool saved = IMG_SavePNG(picture, out.c_str()) == 0;
  std::printf("%s: %d x %d\n", out.c_str(), picture->w, picture->h);
  SDL_FreeSurface(picture);
  return saved ? 0 : Fail("can't write " + out);
}
