/*
 * Gathers textured polygons for one frame and turns them into few batches in the right drawing
 * order. After `Begin`, `Use` opens an item for a texture and `Emit` adds polygons to it; sorting
 * and groups decide the item's key. `Finish` sorts the items by key, joins them into batches where
 * the picture allows it, and writes their indices batch by batch. Vertices stay where they were
 * added; only the indices are rearranged.
 */
#include "platform/draw/draw_list.h"

#include <algorithm>
#include <array>
#include <atomic>

#include "platform/base/errors.h"

namespace ludo {

namespace {

// A name's place in this array is cast to `SortingLayer`, so both must keep the same order.
constexpr std::array<std::string_view, 7> layerNames{"Background",           "Default",           "Decorations", "Active",
                                                     "Highlight_Background", "Highlight_Default", "Highlight_UI"};

// Shared by all lists, so that no two calls of `Begin` get the same frame number.
std::atomic<uint64_t> frames{0};

// Areas that merely touch at an edge don't overlap.
bool Overlap(Vec2 minA, Vec2 maxA, Vec2 minB, Vec2 maxB) {
  return minA.x < maxB.x && minB.x < maxA.x && minA.y < maxB.y && minB.y < maxA.y;
}
Vec2 Lower(Vec2 a, Vec2 b) { return {std::min(a.x, b.x), std::min(a.y, b.y)}; }
Vec2 Upper(Vec2 a, Vec2 b) { return {std::max(a.x, b.x), std::max(a.y, b.y)}; }

}  // namespace

std::optional<SortingLayer> FindSortingLayer(std::string_view name) {
  auto found = std::find(layerNames.begin(), layerNames.end(), name);
  if (found == layerNames.end()) return {};
  return static_cast<SortingLayer>(found - layerNames.begin());
}

void DrawList::Begin(int pixelWidth, int pixelHeight) {
  width = pixelWidth, height = pixelHeight;
  frame = ++frames;
  layer = SortingLayer::Default, order = 0, submitted = 0;
  open = finished = false;
  vertices.clear(), indices.clear(), sortedIndices.clear(), items.clear(), batches.clear(), batchBounds.clear(), groups.clear();
  // The lowest clip is the whole target. `PopClip` never removes it, so `PushClip` always has one
  // to intersect with.
  clips.assign(1, Rect{0, 0, static_cast<float>(width), static_cast<float>(height)});
  maskCount = 0;
}

uint64_t DrawList::Key(uint32_t place) const {
  // Flipping the sign bit makes negative orders sort first as unsigned numbers: -1 becomes
  // 0x7FFFFFFF and 0 becomes 0x80000000.
  const uint32_t biased = static_cast<uint32_t>(order) ^ 0x80000000U;
  // The layer weighs most, then the order, then the place of submission, which keeps equal items
  // in sequence. The place has 28 bits; a larger one would spill into the order.
  return static_cast<uint64_t>(layer) << 60 | static_cast<uint64_t>(biased) << 28 | place;
}

void DrawList::SetSorting(SortingLayer newLayer, int newOrder) {
  if (layer == newLayer && order == newOrder) return;
  layer = newLayer, order = newOrder;
  open = false;
}

void DrawList::BeginGroup(SortingLayer groupLayer, int groupOrder) {
  // Remembers the outer sorting for `EndGroup`, and where the group's items begin.
  groups.push_back({groupLayer, layer, groupOrder, order, items.size()});
  open = false;
}

void DrawList::EndGroup() {
  if (groups.empty()) throw InvalidOperationError("EndGroup without BeginGroup");
  const Group group = groups.back();
  groups.pop_back();
  const auto begin = items.begin() + static_cast<ptrdiff_t>(group.firstItem);
  // Inside the group the items are sorted by their own keys. Then all get the group's layer and
  // order with consecutive places, so that later sorting moves them as one block.
  std::sort(begin, items.end(), [](const Item& a, const Item& b) { return a.key < b.key; });
  layer = group.layer, order = group.order;
  // Each item took one place, so the group reuses its own: with 10 submitted and 3 items in the
  // group, they get 7, 8 and 9.
  uint32_t place = submitted - static_cast<uint32_t>(items.end() - begin);
  for (auto item = begin; item != items.end(); ++item) item->key = Key(place++);
  layer = group.outerLayer, order = group.outerOrder;
  // The sort may have put another item last, so the next `Use` must not continue it.
  open = false;
}

void DrawList::PushClip(const Rect& pixels) { clips.push_back(clips.back().Intersect(pixels)); }

void DrawList::PopClip() {
  if (clips.size() < 2) throw InvalidOperationError("PopClip without PushClip");
  clips.pop_back();
}

void DrawList::Use(const Texture& texture, int level) {
  if (finished) throw InvalidOperationError("The draw list is finished");
  if (open && items.back().texture == &texture && items.back().level == level) return;
  constexpr float far = 1e9F;
  // The bounds start inside out, so that the first polygon replaces them.
  items.push_back({Key(submitted++), &texture, level, static_cast<uint32_t>(indices.size()), 0, {far, far}, {-far, -far}, 0});
  open = true;
}

void DrawList::Emit(const Vertex* points, size_t count, Vec2 min, Vec2 max) {
  // Needs a `Use` since the last change of sorting or group, or the polygon would land in an item
  // with the wrong key.
  Item& item = items.back();
  item.min = Lower(item.min, min), item.max = Upper(item.max, max);
  const auto first = static_cast<uint32_t>(vertices.size());
  vertices.insert(vertices.end(), points, points + count);
  // Makes a fan around the first point: four points give the triangles 0, 1, 2 and 0, 2, 3. Fewer
  // than three points give none.
  for (uint32_t i = 2; i < count; i++) indices.insert(indices.end(), {first, first + i - 1, first + i});
  item.count = static_cast<uint32_t>(indices.size()) - item.first;
}

void DrawList::Finish() {
  if (finished) return;
  if (!groups.empty()) throw InvalidOperationError("BeginGroup without EndGroup");
  finished = true;
  auto before = [](const Item& a, const Item& b) { return a.key < b.key; };
  if (!std::is_sorted(items.begin(), items.end(), before)) std::sort(items.begin(), items.end(), before);

  // An item joins an earlier batch of its texture if it overlaps nothing that is drawn between the two.
  constexpr size_t reach = 12;
  for (Item& item : items) {
    if (item.count == 0) continue;
    size_t at = batches.size();
    // Looks back through the last 12 batches at most: with 20 batches, from 19 down to 8.
    for (size_t i = batches.size(); i-- > 0 && i + reach >= batches.size();) {
      if (batches[i].texture == item.texture && batches[i].level == item.level) {
        at = i;
        break;
      }
      // Going further back would draw the item beneath something that it must cover.
      if (Overlap(batchBounds[i].first, batchBounds[i].second, item.min, item.max)) break;
    }
    if (at == batches.size()) {
      batches.push_back({item.texture, item.level, 0, 0});
      batchBounds.emplace_back(item.min, item.max);
    }
    batches[at].count += item.count;
    // The joined bounds may include empty space between items. That can prevent a later join but
    // never allows a wrong one.
    batchBounds[at] = {Lower(batchBounds[at].first, item.min), Upper(batchBounds[at].second, item.max)};
    item.batch = static_cast<uint32_t>(at);
  }

  uint32_t first = 0;
  for (Batch& batch : batches) {
    // Counts of 6, 12 and 6 give starts of 0, 6 and 18, and 24 indices in all.
    batch.first = first;
    first += batch.count;
    // Starts again from zero as the writing position within the batch, and reaches the full count
    // once the items are copied.
    batch.count = 0;
  }
  sortedIndices.resize(first);
  for (const Item& item : items) {
    if (item.count == 0) continue;
    Batch& batch = batches[item.batch];
    // Items are copied in key order, so those that overlap within one batch still cover each other
    // correctly.
    std::copy_n(indices.begin() + item.first, item.count, sortedIndices.begin() + batch.first + batch.count);
    batch.count += item.count;
  }
}

}  // namespace ludo
