// The forms in which pictures fill their rectangles.

#include <algorithm>
#include <cmath>
#include <initializer_list>

#include "platform/draw/draw_list.h"
#include "platform/draw/polygon.h"

namespace ludo {

namespace {

// More repetitions than this would only flicker, so the picture is stretched instead.
constexpr float maxRepeats = 256;

// Converts a colour to the bytes of a vertex. Light that is added has opacity 0, because it covers nothing.
void Pack(Color color, Blend blend, uint8_t (&to)[4]) {
  // Colour channels are multiplied by the opacity here, as renderers expect. Red 1, green 0.5,
  // blue 0 with opacity 0.5 becomes 128, 64, 0, 128, or 128, 64, 0, 0 when added.
  const float alpha = Clamp01(color.a);
  auto byte = [](float value) { return static_cast<uint8_t>(value > 0 ? std::min(value, 1.0F) * 255 + 0.5F : 0); };  // also for NaN
  to[0] = byte(Clamp01(color.r) * alpha), to[1] = byte(Clamp01(color.g) * alpha), to[2] = byte(Clamp01(color.b) * alpha);
  to[3] = blend == Blend::Additive ? 0 : byte(alpha);
}

// Mirrors the picture around the middle of `rect`, before `toScreen` applies. The rectangle lands
// on itself: with x from 10 to 30 the middle is 20, and 10 becomes 2 * 20 - 10 = 30.
Affine Flipped(const Affine& toScreen, const Rect& rect, const PictureLook& look) {
  if (!look.flipX && !look.flipY) return toScreen;
  const Vec2 center = rect.Center();
  return toScreen *
         Affine{look.flipX ? -1.0F : 1.0F, 0, 0, look.flipY ? -1.0F : 1.0F, {look.flipX ? 2 * center.x : 0, look.flipY ? 2 * center.y : 0}};
}

// Which reduced copy of a texture to draw when `texels` of it fall on one screen pixel.
int LevelFor(const Texture& texture, float texels) {
  if (!texture.hasLevels) return 0;
  int level = 0;
  // The limits are about 1.41, 2.83, 5.66 and so on, so a level changes midway, by ratio, between
  // two powers of two. With 3 texels the first two limits are passed and the result is level 2.
  // NaN passes none and gives level 0.
  for (float limit = 1.4142F; texels > limit && level < Texture::MaxLevel; limit *= 2) level++;
  return level;
}

}  // namespace

// `unitsPerUnit`: how much larger than its natural size the picture is drawn, per axis.
void DrawList::Begin(const Brush& brush, Vec2 unitsPerUnit) {
  const Source& source = brush.source;
  const Affine& m = brush.toScreen;
  // Divides the stored pixels by the length on the screen that they cover. 200 pixels that hold
  // 100 units, drawn at half size with a scale of 1, cover 50 screen pixels: 4 texels each. The
  // lower bound prevents a division by zero.
  const float texelsX = source.pixels.width / std::max(1e-6F, source.trim.width * std::abs(unitsPerUnit.x) * std::hypot(m.a, m.b));
  const float texelsY = source.pixels.height / std::max(1e-6F, source.trim.height * std::abs(unitsPerUnit.y) * std::hypot(m.c, m.d));
  // The axis with fewer texels per pixel decides, so a picture squeezed along one axis stays sharp
  // along the other. `Use` has to come before the pieces are shown, because it sets their texture
  // and level.
  Use(*source.texture, LevelFor(*source.texture, std::min(texelsX, texelsY)));
}

// Draws the part `from` of the picture (units) on the rectangle `to`. Trimmed margins are left out.
void DrawList::Piece(const Brush& brush, const Rect& to, const Rect& from) {
  const Source& source = brush.source;
  // Only what the texture really holds is drawn, and `to` shrinks to match. If 0..100 goes to a
  // width of 200 and the trim is 10..90, `stretch` is 2 and 20 are left out at both ends.
  const Rect shown = from.Intersect(source.trim);
  if (!(shown.width > 0) || !(shown.height > 0) || !(to.width > 0) || !(to.height > 0)) return;
  const Vec2 stretch = to.Size() / from.Size();
  const Vec2 min = to.Min() + (shown.Min() - from.Min()) * stretch, max = to.Max() - (from.Max() - shown.Max()) * stretch;
  const Vec2 texels = source.pixels.Size() / source.trim.Size(), size = source.texture->Size();
  // Goes from picture units, counted from the trim's corner, to pixels of the texture and then to
  // 0..1. Units and texture pixels may differ in size, which `texels` makes up for.
  const Vec2 uvMin = (source.pixels.Min() + (shown.Min() - source.trim.Min()) * texels) / size;
  const Vec2 uvMax = (source.pixels.Min() + (shown.Max() - source.trim.Min()) * texels) / size;
  const Affine& m = brush.toScreen;
  const auto& c = brush.color;
  const Vertex points[4] = {{m.Apply(min), uvMin, {c[0], c[1], c[2], c[3]}},
                            {m.Apply({max.x, min.y}), {uvMax.x, uvMin.y}, {c[0], c[1], c[2], c[3]}},
                            {m.Apply(max), uvMax, {c[0], c[1], c[2], c[3]}},
                            {m.Apply({min.x, max.y}), {uvMin.x, uvMax.y}, {c[0], c[1], c[2], c[3]}}};
  Show(points, 4);
}

// Expects `columns` and `rows` to be filled for this very rectangle. They are members that the
// next picture overwrites. Without `middle`, pieces that are in the middle on both axes are
// skipped, so of a sliced picture's nine pieces eight remain.
void DrawList::Pieces(const Brush& brush, bool middle) {
  for (const Span& row : rows)
    for (const Span& column : columns)
      if (middle || !row.middle || !column.middle)
        Piece(brush, Rect::FromMinMax({column.to0, row.to0}, {column.to1, row.to1}),
              Rect::FromMinMax({column.from0, row.from0}, {column.from1, row.from1}));
}

void DrawList::Picture(const Affine& toScreen, const Rect& rect, const Sprite& sprite, const PictureLook& look) {
  // The comparisons are negated so that a NaN size is turned away too. Testing with the unflipped
  // transform is enough, because flipping keeps the rectangle in its place.
  if (look.color.a <= 0 || !(rect.width > 0) || !(rect.height > 0) || Hidden(toScreen, rect)) return;
  Brush brush{Flipped(toScreen, rect, look), {sprite.texture.get(), sprite.pixels, sprite.size, sprite.trim}, {}};
  Pack(look.color, look.blend, brush.color);
  // A sliced picture without borders has nothing to keep at a fixed size, so it is drawn as one
  // stretched piece below.
  const bool framed = look.form == PictureForm::Tiled || (look.form == PictureForm::Sliced && sprite.border != Edges{});
  if (framed) {
    // Borders and tiles are drawn at `borderScale` whatever the size of the rectangle, so that
    // scale picks the reduced copy, not the stretch of the middle.
    Begin(brush, {look.borderScale, look.borderScale});
    return Framed(brush, rect, sprite.border, look);
  }
  Begin(brush, rect.Size() / sprite.size);
  if (look.form == PictureForm::Filled && look.fillAmount < 1) return Filled(brush, rect, look);
  Piece(brush, rect, {0, 0, sprite.size.x, sprite.size.y});
}

void DrawList::Picture(const Affine& toScreen, const Sprite& sprite, Color color, Blend blend) {
  const Rect rect = sprite.Bounds();
  if (color.a <= 0 || Hidden(toScreen, rect)) return;
  Brush brush{toScreen, {sprite.texture.get(), sprite.pixels, sprite.size, sprite.trim}, {}};
  Pack(color, blend, brush.color);
  Begin(brush, {1, 1});
  Piece(brush, rect, {0, 0, sprite.size.x, sprite.size.y});
}

// A plain colour is a tinted texture like any other, so renderers need no separate case for it.
void DrawList::Solid(const Affine& toScreen, const Rect& rect, Color color) {
  Textured(toScreen, rect, *Texture::White(), {0, 0, 1, 1}, color);
}

// Sliced and tiled pictures: fixed borders, and between them the middle, stretched or repeated.
void DrawList::Framed(const Brush& brush, const Rect& rect, const Edges& border, const PictureLook& look) {
  // Cuts one axis into the border before, the middle in one or more spans, and the border after.
  // `to` and `length` are in the caller's space, `size`, `before` and `after` in units of the
  // picture.
  auto divide = [&](std::vector<Span>& spans, float to, float length, float size, float before, float after) {
    // Where there is no room for both borders, both shrink.
    const float scale = look.borderScale * std::min(1.0F, length / std::max(1e-6F, (before + after) * look.borderScale));
    // Two borders of 20 in a length of 30 get the scale 0.75 and take 15 each. `begin` and `end`
    // then meet, and the empty middle is dropped.
    const float begin = to + before * scale, end = to + length - after * scale;
    spans.clear();
    spans.push_back({to, begin, 0, before, false});
    const float tile = (size - before - after) * look.borderScale;
    if (look.form == PictureForm::Tiled && tile > 0 && end - begin < tile * maxRepeats) {
      // Each place is computed from `i` instead of being added up, so one tile ends exactly where
      // the next begins. The small margin keeps rounding from adding a sliver of a tile at the
      // end.
      for (int i = 0; begin + static_cast<float>(i) * tile < end - 0.001F; i++) {
        const float from = begin + static_cast<float>(i) * tile, until = std::min(end, begin + static_cast<float>(i + 1) * tile);
        // The last tile is cut, not squeezed. A middle of 32 units over a length of 80 at scale 1
        // gives tiles of 32, 32 and 16, and the last one shows only the first 16 units.
        spans.push_back({from, until, before, before + (until - from) / look.borderScale, true});
      }
    } else {
      spans.push_back({begin, end, before, size - after, true});
    }
    spans.push_back({end, to + length, size - after, size, false});
  };
  divide(columns, rect.x, rect.width, brush.source.size.x, border.left, border.right);
  divide(rows, rect.y, rect.height, brush.source.size.y, border.bottom, border.top);
  Pieces(brush, look.fillCenter);
}

void DrawList::Filled(const Brush& brush, const Rect& rect, const PictureLook& look) {
  if (!(look.fillAmount > 0)) return;
  if (look.fillMethod == FillMethod::Radial360) return Radial(brush, rect, look);
  const Vec2 size = brush.source.size;
  Rect to = rect, from{0, 0, size.x, size.y};
  if (look.fillMethod == FillMethod::Horizontal) {
    // Both rectangles shrink by the same share, so the picture is cut and not squeezed. With 0.25,
    // a picture 100 wide on a rectangle 200 wide shows 25 units on 50. From the right these are
    // the units 75 to 100, moved to the right end.
    to.width *= look.fillAmount, from.width *= look.fillAmount;
    if (look.fillOrigin == FillOrigin::Right) to.x = rect.Right() - to.width, from.x = size.x - from.width;
  } else {
    to.height *= look.fillAmount, from.height *= look.fillAmount;
    if (look.fillOrigin == FillOrigin::Top) to.y = rect.Top() - to.height, from.y = size.y - from.height;
  }
  Piece(brush, to, from);
}

// Shows a slice of the picture, like a slice of pie around the middle. Angles are taken as if the rectangle were square, so that a quarter
// always ends at a side's middle.
void DrawList::Radial(const Brush& brush, const Rect& rect, const PictureLook& look) {
  const Source& source = brush.source;
  const Vec2 half = rect.Size() / 2, center = rect.Center(), natural = source.size / rect.Size();
  const Vec2 texels = source.pixels.Size() / source.trim.Size(), size = source.texture->Size();
  // The slice is built in the caller's space, so the trim is brought there as well. Cutting to it
  // keeps the texture points inside the part that the texture holds.
  const Rect trimmed = Rect::FromMinMax(rect.Min() + source.trim.Min() / natural, rect.Min() + source.trim.Max() / natural);
  auto vertex = [&](Vec2 position, bool visible) {
    Vertex point{position, {}, {}};
    if (visible)
      std::copy_n(brush.color, 4, point.color);
    else
      std::fill_n(point.color, 4, uint8_t{0});
    return point;
  };
  auto show = [&](std::initializer_list<Vertex> corners) {
    Polygon shape;
    for (const Vertex& corner : corners) shape.Add(corner);
    shape.Cut(trimmed);
    for (size_t i = 0; i < shape.count; i++) {
      Vertex& point = shape.points[i];
      // The texture point follows from the position in the caller's space, so it must be computed
      // before the next line replaces that position with the one on the screen.
      point.uv = (source.pixels.Min() + ((point.position - rect.Min()) * natural - source.trim.Min()) * texels) / size;
      point.position = brush.toScreen.Apply(point.position);
    }
    if (shape.count >= 3) Show(shape.points.data(), shape.count);
  };
  // The point of the rectangle's edge in one direction. `turn` counts quarters of a circle, counterclockwise from the right.
  auto rim = [&](float turn) {
    const float angle = turn * 1.57079633F, x = std::cos(angle), y = std::sin(angle);
    // Dividing by the larger part moves the point from a circle onto a square, which `half` then
    // stretches to the rectangle. A turn of 0.5 gives equal parts and so the upper right corner, a
    // turn of 1 the middle of the top side.
    return center + Vec2{x, y} * half / std::max(std::abs(x), std::abs(y));
  };
  // Indexed by `FillOrigin`, so the order must match that enum.
  const float starts[4] = {3, 0, 1, 2};  // bottom, right, top, left
  const float start = starts[static_cast<size_t>(look.fillOrigin)], sweep = 4 * look.fillAmount, sign = look.fillClockwise ? -1.0F : 1.0F;
  // A triangle may not reach past a corner of the rectangle, or it would cut the corner off.
  // Counted from the middle of a side, corners lie at 0.5, 1.5, 2.5 and 3.5 quarters. An amount of
  // 0.375 sweeps 1.5 quarters and gives two triangles, 0 to 0.5 and 0.5 to 1.5.
  for (float at = 0, corner = 0.5F; at < sweep; at = std::min(sweep, corner), corner += at >= corner ? 1.0F : 0.0F)
    show({vertex(center, true), vertex(rim(start + sign * at), true), vertex(rim(start + sign * std::min(sweep, corner)), true)});
  // The two straight edges of the slice fade out over one pixel.
  const float pixel = 1 / std::max(1e-6F, std::hypot(brush.toScreen.a, brush.toScreen.b));
  for (float side : {0.0F, 1.0F}) {
    const Vec2 end = rim(start + sign * side * sweep), along = (end - center).Normalized();
    // The normal points to the left of the edge. The signs turn it away from the slice: clockwise
    // at the start of a counterclockwise slice, counterclockwise at its end, and the reverse for a
    // clockwise one.
    const Vec2 out = Vec2{-along.y, along.x} * (pixel * sign * (side == 0 ? -1.0F : 1.0F));
    show({vertex(center, true), vertex(end, true), vertex(end + out, false), vertex(center + out, false)});
  }
}

void DrawList::Textured(const Affine& toScreen, const Rect& rect, const Texture& texture, const Rect& uv, Color color, Blend blend) {
  if (color.a <= 0 || !(rect.width > 0) || !(rect.height > 0) || Hidden(toScreen, rect)) return;
  // The whole texture is the picture here, untrimmed, with one unit per texture pixel.
  const Rect all{0, 0, texture.Size().x, texture.Size().y};
  Brush brush{toScreen, {&texture, all, all.Size(), all}, {}};
  Pack(color, blend, brush.color);
  Repeated(brush, rect, uv, texture.wrap == Texture::Wrap::Repeat);
}

// Renderers only know texture points from 0 to 1. A larger area is split into pieces within these bounds.
void DrawList::Repeated(const Brush& brush, const Rect& rect, const Rect& uv, bool repeat) {
  // NaN or infinity in one of the four values carries over into their sum, so a single test covers
  // them.
  if (!std::isfinite(uv.x + uv.y + uv.width + uv.height)) return;
  const Vec2 size = brush.source.size;
  // Dividing by `uv` gives the size of one repetition. A rectangle 100 wide showing 4 repetitions
  // of a texture 50 wide draws each on 25, which is half its natural size.
  Begin(brush, rect.Size() / Vec2{std::max(1e-6F, std::abs(uv.width)), std::max(1e-6F, std::abs(uv.height))} / size);
  auto divide = [&](std::vector<Span>& spans, float to, float length, float from, float share, float units) {
    spans.clear();
    const bool stretched = std::abs(share) > maxRepeats || share == 0;
    if (stretched) return spans.push_back({to, to + length, 0, units, true});
    float at = from;
    const float end = from + share;
    while (at < end) {
      // When repeating, the piece starts in the repetition that holds `at`. The small addition
      // counts a value just below a whole number as that number, so rounding leaves no sliver.
      // From 0.5 with a share of 2, the pieces are 0.5 to 1, 1 to 2 and 2 to 2.5.
      const float base = repeat ? std::floor(at + 1e-5F) : 0;
      float next = std::min(end, base + 1);
      // Without repeating there are at most three pieces: before 0, within the texture, and beyond
      // 1. From -0.5 to 1.5 they meet at 0 and 1.
      if (!repeat && at >= 1) next = end;
      if (!repeat && at < 0) next = std::min(end, 0.0F);
      const float edge = 0.01F;  // a sliver of the border pixel, for what lies outside a texture that doesn't repeat
      Span span{to + (at - from) / share * length, to + (next - from) / share * length, (at - base) * units, (next - base) * units, true};
      // The sliver needs some width, since `Piece` draws nothing for an empty `from`.
      if (!repeat && at >= 1) span.from0 = units - edge, span.from1 = units;
      if (!repeat && at < 0) span.from0 = 0, span.from1 = edge;
      spans.push_back(span);
      at = next;
    }
  };
  // A negative width or height of `uv` mirrors the picture: the rectangle is flipped, and the texture read forwards.
  PictureLook mirrored;
  mirrored.flipX = uv.width < 0, mirrored.flipY = uv.height < 0;
  Brush turned = brush;
  turned.toScreen = Flipped(brush.toScreen, rect, mirrored);
  // With a negative width the area begins at its other end: `uv.x` 1 and width -1 read from 0 to
  // 1.
  divide(columns, rect.x, rect.width, std::min(uv.x, uv.x + uv.width), std::abs(uv.width), size.x);
  divide(rows, rect.y, rect.height, std::min(uv.y, uv.y + uv.height), std::abs(uv.height), size.y);
  // The spans are all marked as middle, so passing false would draw nothing.
  Pieces(turned, true);
}

void DrawList::Triangles(const Affine& toScreen, const Texture& texture, std::span<const ShapePoint> points,
                         std::span<const uint16_t> corners, Blend blend) {
  if (corners.size() < 3) return;
  auto vertex = [&](uint16_t index) {
    const ShapePoint& point = points[index];
    // Texture points are held within 0..1, so nothing repeats here, whatever the texture's `Wrap`.
    Vertex made{toScreen.Apply(point.position), {Clamp01(point.uv.x), Clamp01(point.uv.y)}, {}};
    Pack(point.color, blend, made.color);
    return made;
  };
  auto area = [](Vec2 a, Vec2 b, Vec2 c) { return std::abs((b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x)); };
  const Vertex first[3] = {vertex(corners[0]), vertex(corners[1]), vertex(corners[2])};
  // The first triangle picks the level for all of them. Both areas are twice the true one, which
  // cancels out. Half of a 64 by 64 texture gives 4096; on a doubled screen area of 1024 that is a
  // ratio of 4, so 2 texels per pixel along a side.
  const float covered = area(first[0].position, first[1].position, first[2].position);
  const float shown = area(first[0].uv, first[1].uv, first[2].uv) * texture.Size().x * texture.Size().y;
  Use(texture, LevelFor(texture, std::sqrt(shown / std::max(1e-6F, covered))));
  // One or two indices left over at the end are ignored.
  for (size_t i = 0; i + 2 < corners.size(); i += 3) {
    const Vertex triangle[3] = {vertex(corners[i]), vertex(corners[i + 1]), vertex(corners[i + 2])};
    Show(triangle, 3);
  }
}

void DrawList::Glyphs(const Texture& page, std::span<const Glyph> glyphs, Color color) {
  if (glyphs.empty() || color.a <= 0) return;
  uint8_t c[4];
  Pack(color, Blend::Normal, c);
  // Text is drawn from the full texture, never from a reduced copy.
  Use(page, 0);
  const Vec2 size = page.Size();
  for (const Glyph& glyph : glyphs) {
    const Vec2 uvMin = glyph.pixels.Min() / size, uvMax = glyph.pixels.Max() / size;
    const Vertex points[4] = {{glyph.corner, uvMin, {c[0], c[1], c[2], c[3]}},
                              {glyph.corner + glyph.right, {uvMax.x, uvMin.y}, {c[0], c[1], c[2], c[3]}},
                              {glyph.corner + glyph.right + glyph.up, uvMax, {c[0], c[1], c[2], c[3]}},
                              {glyph.corner + glyph.up, {uvMin.x, uvMax.y}, {c[0], c[1], c[2], c[3]}}};
    Show(points, 4);
  }
}

}  // namespace ludo
