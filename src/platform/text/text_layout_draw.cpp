// How a laid out text gets onto the screen.

#include <algorithm>
#include <cmath>

#include "platform/text/glyph_pages.h"
#include "platform/text/text_layout.h"

namespace ludo {

namespace {

// Colours of a page run that don't come from markup.
constexpr int TextColor = -1, OutlineColor = -2, ShadowColor = -3;

constexpr float largestGlyph = 320;  // pixels; beyond that letters are enlarged

int Eighths(float pixels) { return static_cast<int>(std::lround(pixels * 8)); }

}  // namespace

void TextLayout::Draw(DrawList& list, const Affine& toScreen, Vec2 corner, Color tint) {
  LayOut();
  if (glyphs.empty() || tint.a <= 0) return;
  GlyphPages& pages = GlyphPages::Instance();
  bool current = prepared && preparedFor == toScreen && preparedCorner == corner;
  for (const PageRun& run : pageRuns) current = current && pages.Keep(run.page, run.stamp, list.Frame());
  if (!current) Prepare(list, toScreen, corner);
  for (const PageRun& run : pageRuns) {
    Color color = run.color == ShadowColor ? style.shadowColor : run.color == OutlineColor ? style.outlineColor : style.color;
    if (run.color >= 0) color = colors[static_cast<size_t>(run.color)] * Color{1, 1, 1, style.color.a};
    list.Glyphs(pages.TextureOf(run.page), std::span(pictures).subspan(run.begin, run.end - run.begin), color * tint);
  }
}

void TextLayout::Prepare(const DrawList& list, const Affine& toScreen, Vec2 corner) {
  // Letters are drawn for exactly the size that they have on the screen. While a text grows or shrinks, every frame would need new ones. So
  // until its size stays the same, letters of about the right size are scaled.
  const float wanted = fontSize * std::sqrt(std::abs(toScreen.a * toScreen.d - toScreen.b * toScreen.c));
  const bool rests = wantedPixels == 0 || std::abs(wanted - wantedPixels) <= wanted * 0.002F;
  if (rests)
    glyphPixels = wanted;
  else if (glyphPixels < wanted * 0.8F || glyphPixels > wanted * 2.2F)
    glyphPixels = std::exp2(std::ceil(std::log2(std::max(1.0F, wanted)) * 2) / 2);
  glyphPixels = std::clamp(glyphPixels, 1.0F, largestGlyph);
  wantedPixels = wanted;

  pictures.clear(), pageRuns.clear();
  preparedFor = toScreen, preparedCorner = corner;
  // A text whose size has just changed is prepared again in the next frame. If the size is still the same then, the text gets letters of
  // exactly that size.
  prepared = rests;
  const bool outlined = style.outline > 0 && style.outlineColor.a > 0;
  if (style.shadow != Vec2{} && style.shadowColor.a > 0)
    PreparePass(list, toScreen, corner + style.shadow, outlined ? style.outline : 0, ShadowColor);
  if (outlined) PreparePass(list, toScreen, corner, style.outline, OutlineColor);
  PreparePass(list, toScreen, corner, 0, TextColor);
}

void TextLayout::PreparePass(const DrawList& list, const Affine& toScreen, Vec2 corner, float outline, int color) {
  GlyphPages& pages = GlyphPages::Instance();
  const int size = std::max(1, Eighths(glyphPixels)), line = outline > 0 ? std::max(1, Eighths(outline * glyphPixels / fontSize)) : 0;
  const float unitsPerPixel = fontSize / glyphPixels;
  const bool upright = toScreen.b == 0 && toScreen.c == 0 && toScreen.a > 0 && toScreen.d > 0;
  // Letters that are shown at the size of their pictures stand on whole pixels, and sideways on quarters of a pixel. So they look sharp.
  const bool exact = upright && std::abs(toScreen.a * unitsPerPixel - 1) < 0.003F && std::abs(toScreen.d * unitsPerPixel - 1) < 0.003F;
  const Vec2 right = toScreen.ApplyVector({unitsPerPixel, 0}), up = toScreen.ApplyVector({0, unitsPerPixel});
  for (const Glyph& glyph : glyphs) {
    Vec2 pen = toScreen.Apply(corner + glyph.pen);
    int shift = 0;
    if (exact) {
      const float steps = std::floor(pen.x * GlyphPages::ShiftSteps + 0.5F), whole = std::floor(steps / GlyphPages::ShiftSteps);
      shift = static_cast<int>(steps - whole * GlyphPages::ShiftSteps);
      pen = {whole, std::floor(pen.y + 0.5F)};
    }
    const GlyphPages::Picture picture = pages.Get(*glyph.font, glyph.id, size, shift, line, list.Frame());
    if (!(picture.pixels.width > 0)) continue;
    const int ownColor = color == TextColor ? glyph.color : color;
    if (pageRuns.empty() || pageRuns.back().page != picture.page || pageRuns.back().color != ownColor)
      pageRuns.push_back({picture.page, picture.stamp, pictures.size(), pictures.size(), ownColor});
    const Vec2 stepRight = exact ? Vec2{1, 0} : right, stepUp = exact ? Vec2{0, 1} : up;
    pictures.push_back({pen + stepRight * static_cast<float>(picture.left) + stepUp * static_cast<float>(picture.bottom),
                        stepRight * picture.pixels.width, stepUp * picture.pixels.height, picture.pixels});
    pageRuns.back().end = pictures.size();
  }
}

}  // namespace ludo
