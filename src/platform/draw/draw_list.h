#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/draw/sprite.h"

namespace ludo {

// From back to front. Scenes and data refer to the layers by these names.
enum class SortingLayer : uint8_t { Background, Default, Decorations, Active, Highlight_Background, Highlight_Default, Highlight_UI };
std::optional<SortingLayer> FindSortingLayer(std::string_view name);

enum class Blend : uint8_t { Normal, Additive };

// How a picture fills its rectangle. Sliced keeps the corners and stretches the rest; tiled keeps the borders and repeats the middle;
// filled shows only a part of the picture, as a progress bar does.
enum class PictureForm : uint8_t { Simple, Sliced, Tiled, Filled };
enum class FillMethod : uint8_t { Horizontal, Vertical, Radial360 };
// Where filling begins. Horizontal knows Left and Right, vertical Bottom and Top, radial all four.
enum class FillOrigin : uint8_t { Bottom, Right, Top, Left };

struct PictureLook {
  Color color;
  Blend blend = Blend::Normal;
  PictureForm form = PictureForm::Simple;
  FillMethod fillMethod = FillMethod::Radial360;
  FillOrigin fillOrigin = FillOrigin::Bottom;
  bool fillClockwise = true;
  float fillAmount = 1;    // 0..1; values outside count as the nearest
  float borderScale = 1;   // size of borders and tiles, 1 as drawn
  bool fillCenter = true;  // sliced and tiled: draw what lies inside the borders
  bool flipX = false, flipY = false;
};

// A corner of a shape: position in the shape's own space, the point of the texture (0..1, from the lower left corner) and a tint.
struct ShapePoint {
  Vec2 position;
  Vec2 uv;
  Color color;
};

// Everything one frame shows, from the board and the interface alike: callers submit pictures with a sorting layer and order, `Finish` puts
// them in order and joins them into few batches, a `Renderer` draws those. Positions are mapped by an `Affine` from the caller's space to
// screen pixels (origin lower left). Owned by the code that draws frames, and used again for each, so that a frame allocates nothing.
// Textures must live until the list is rendered or begun anew. Clips and masks are cut into the shapes here: renderers know nothing of
// them.
class DrawList {
 public:
  // Empties the list for a surface of that many pixels.
  void Begin(int width, int height);
  int Width() const { return width; }
  int Height() const { return height; }
  // A number that no other frame has, of this list or another.
  uint64_t Frame() const { return frame; }

  // Sets the sorting of the pictures that follow. Pictures with equal sorting are drawn in the order in which they were submitted.
  void SetSorting(SortingLayer layer, int order);
  SortingLayer Layer() const { return layer; }
  int Order() const { return order; }
  // Restores the list's sorting at the end of its scope.
  class SortingScope {
   public:
    explicit SortingScope(DrawList& list) : list(list), layer(list.Layer()), order(list.Order()) {}
    ~SortingScope() { list.SetSorting(layer, order); }
    SortingScope(const SortingScope&) = delete;

   private:
    DrawList& list;
    SortingLayer layer;
    int order;
  };
  // Pictures submitted until `EndGroup` are sorted only among themselves. The whole group is sorted like one picture with this layer and
  // order.
  void BeginGroup(SortingLayer layer, int order);
  void EndGroup();

  // Cuts off what lies outside this rectangle (screen pixels) and outside the clips around it.
  void PushClip(const Rect& pixels);
  void PopClip();
  // The part of the screen that can be seen now: whatever is outside need not be submitted.
  const Rect& Clip() const { return clips.back(); }
  // Cuts off, with smooth edges, what lies outside a rectangle with round corners in the caller's space. A radius of half the size gives a
  // circle. The clips still apply; of nested masks only the innermost one applies.
  void PushMask(const Affine& toScreen, const Rect& rect, float cornerRadius);
  void PopMask();
  // Pictures submitted between these two ignore the clips and masks around them.
  void BeginUncut();
  void EndUncut();

  // A picture filling `rect`.
  void Picture(const Affine& toScreen, const Rect& rect, const Sprite& sprite, const PictureLook& look = {});
  // A picture at its natural size, its pivot on the origin.
  void Picture(const Affine& toScreen, const Sprite& sprite, Color color = {}, Blend blend = Blend::Normal);
  // A part of a texture, given as 0..1 from its lower left corner. Beyond 0..1 the texture repeats or continues its edge colour, as its
  // `Wrap` says.
  void Textured(const Affine& toScreen, const Rect& rect, const Texture& texture, const Rect& uv = {0, 0, 1, 1}, Color color = {},
                Blend blend = Blend::Normal);
  // A plain coloured rectangle.
  void Solid(const Affine& toScreen, const Rect& rect, Color color);
  // Triangles, three indices each.
  void Triangles(const Affine& toScreen, const Texture& texture, std::span<const ShapePoint> points, std::span<const uint16_t> indices,
                 Blend blend = Blend::Normal);

  // --- for text: quads that are already in screen pixels ---

  // A rectangle of texture pixels on a rectangle of screen pixels.
  struct Glyph {
    Vec2 corner, right, up;  // screen: lower left corner and the two edges from it
    Rect pixels;
  };
  void Glyphs(const Texture& page, std::span<const Glyph> glyphs, Color color);

  // --- for renderers ---

  struct Vertex {
    Vec2 position;                         // screen pixels, from the lower left corner
    Vec2 uv;                               // 0..1
    uint8_t color[4]{255, 255, 255, 255};  // premultiplied; opacity 0 with a colour adds light
  };
  // Triangles with one texture: `count` indices from `first`. To blend: source + target * (1 - source opacity).
  struct Batch {
    const Texture* texture = nullptr;
    int level = 0;  // which reduced copy of the texture
    uint32_t first = 0, count = 0;
  };
  // Sorts the pictures and joins them into batches. Nothing can be added afterwards until the next `Begin`.
  void Finish();
  const std::vector<Vertex>& Vertices() const { return vertices; }
  const std::vector<uint32_t>& Indices() const { return sortedIndices; }
  const std::vector<Batch>& Batches() const { return batches; }

 private:
  // Triangles that stay together when the list is sorted.
  struct Item {
    uint64_t key = 0;  // layer, order, place of submission
    const Texture* texture = nullptr;
    int level = 0;
    uint32_t first = 0, count = 0;
    Vec2 min, max;  // bounds on the screen
    uint32_t batch = 0;
  };
  struct Group {
    SortingLayer layer, outerLayer;
    int order, outerOrder;
    size_t firstItem;
  };
  struct Mask {
    // Outlines on the screen, counterclockwise. Inside `whole` the picture shows fully, outside `end` not at all, and between them it
    // fades.
    std::vector<Vec2> whole, end;
    Vec2 min, max;  // a rectangle inside `whole`
  };
  // A picture of this `size`. The texture holds only its part `trim`, at `pixels`. The rest is transparent.
  struct Source {
    const Texture* texture;
    Rect pixels;
    Vec2 size;
    Rect trim;
  };
  // A source with its colour and its place on the screen.
  struct Brush {
    Affine toScreen;
    Source source;
    uint8_t color[4];
  };
  // A part of a rectangle along one axis (`to`), and the part of the picture that it shows (`from`).
  struct Span {
    float to0, to1, from0, from1;
    bool middle;
  };

  uint64_t Key(uint32_t place) const;
  void Use(const Texture& texture, int level);
  bool Hidden(const Affine& toScreen, const Rect& rect) const;
  void Show(const Vertex* points, size_t count);
  void Masked(const Vertex* points, size_t count);
  void Emit(const Vertex* points, size_t count, Vec2 min, Vec2 max);

  void Begin(const Brush& brush, Vec2 unitsPerUnit);
  void Piece(const Brush& brush, const Rect& to, const Rect& from);
  void Pieces(const Brush& brush, bool middle);
  void Framed(const Brush& brush, const Rect& rect, const Edges& border, const PictureLook& look);
  void Filled(const Brush& brush, const Rect& rect, const PictureLook& look);
  void Radial(const Brush& brush, const Rect& rect, const PictureLook& look);
  void Repeated(const Brush& brush, const Rect& rect, const Rect& uv, bool repeat);

  int width = 0, height = 0;
  uint64_t frame = 0;
  SortingLayer layer = SortingLayer::Default;
  int order = 0;
  uint32_t submitted = 0;
  bool open = false;  // whether more triangles can join the last item
  bool finished = false;

  std::vector<Vertex> vertices;
  std::vector<uint32_t> indices, sortedIndices;
  std::vector<Item> items;
  std::vector<Batch> batches;
  std::vector<std::pair<Vec2, Vec2>> batchBounds;
  std::vector<Group> groups;
  std::vector<Rect> clips{Rect{}};
  std::vector<Mask> masks;  // the first `maskCount` are in use
  size_t maskCount = 0;
  std::vector<Span> columns, rows;
};

}  // namespace ludo
