#pragma once

#include <cstdint>
#include <string>
#include <vector>

// One SVG file turned into pixels, as the game will show it.
struct Drawing {
  int width = 0, height = 0;           // pixels
  float unitsWide = 0, unitsHigh = 0;  // the size that the file asks for
  std::vector<uint8_t> pixels;         // red, green, blue, opacity, premultiplied; top row first
  float border[4] = {0, 0, 0, 0};      // data-border: left, top, right, bottom, in units
  float pivot[2] = {0.5F, 0.5F};       // data-pivot: parts of the size from the lower left corner
  bool sliced = false;

  // Rasterises a file at its own size times its data-scale, or `widthInPixels` wide if that is not 0, but never larger than `largest`.
  // Throws std::runtime_error that says what is wrong with the file.
  static Drawing Load(const std::string& file, int widthInPixels = 0, int largest = 8192);
};
