/*
 * Fills a scroll view with cells for just the rows in sight and uses them again as rows leave it.
 * Load turns the source's row sizes into running edges in tops, which finding, placing and
 * scrolling to rows rely on. Movement by finger, glide or reload comes back through ContentMoved,
 * which updates the rows before it tells listeners. A load that can't happen yet stays marked in
 * loadWanted until the list is enabled or its content next reports.
 */
#include "platform/ui/recycling_list.h"

#include <algorithm>

#include "platform/base/guard.h"
#include "platform/loop/time.h"

namespace ludo {

void RecyclingList::OnCreate() {
  scroll = Object().Get<ScrollView>();
  scroll->onMoved = {this, &RecyclingList::ContentMoved};
  // Rows are placed from the top down, so the content is anchored to the top.
  RectTransform& content = Content().Rect();
  // With anchor and pivot at the upper edge, the anchored y is the distance scrolled down, which
  // Top reads, and a new height moves only the lower edge.
  content.SetAnchors({content.AnchorMin().x, 1}, {content.AnchorMax().x, 1});
  content.SetPivot({content.Pivot().x, 1});
  content.SetAnchoredPosition({content.AnchoredPosition().x, 0});
}

void RecyclingList::OnEnable() {
  if (source && loadWanted)
    Load();
  else
    ShowRowsInSight();
}

void RecyclingList::OnDisable() { EndJump(); }

SceneObject& RecyclingList::Content() const { return *Object().Get<ScrollView>()->content; }
float RecyclingList::ViewHeight() const { return scroll->Viewport().Rect().Size().y; }
float RecyclingList::Top() const { return Content().Rect().AnchoredPosition().y; }

void RecyclingList::SetSource(ListSource* newSource) {
  source = newSource;
  loadWanted = loadFromTop = true;
  // The new source may not be ready to answer yet. Counting a resize makes the next layout load the rows.
  internal::rectangleResizes++;
}

void RecyclingList::Reload() {
  loadWanted = loadFromTop = true;
  if (IsActive() && source) Load();
}

void RecyclingList::ReloadKeepingPosition() {
  loadWanted = true;
  if (IsActive() && source) Load();
}

void RecyclingList::Load() {
  // Cleared first, because ScrollTo below can lead back into ContentMoved, which would load again.
  loadWanted = false;
  bool fromTop = std::exchange(loadFromTop, false);
  if (fromTop) EndJump();
  for (const Ref<ListCell>& cell : std::exchange(shown, {})) Release(cell);
  int count = source->GetNumberOfCells(*this);
  // Row i spans tops[i] to tops[i + 1]: sizes 100 and 50 give 0, 100, 150. The minimum of 1 keeps
  // the edges rising, as the search in ShowRowsInSight needs.
  tops.assign(1, 0);
  for (int i = 0; i < count; i++) tops.push_back(tops.back() + std::max(1.0F, source->GetCellViewSize(*this, i)));
  RectTransform& content = Content().Rect();
  content.SetSizeDelta({content.SizeDelta().x, tops.back()});
  ScrollTo(fromTop ? 0 : Top());
  ShowRowsInSight();
}

void RecyclingList::ContentMoved() {
  // A list that was pulled over its end springs back when it is hidden or destroyed. By then its source may be gone.
  if (!Object().IsActive()) return;
  if (loadWanted && source && IsActive()) Load();
  ShowRowsInSight();
  if (Top() == toldTop) return;
  toldTop = Top();
  onScrolled.RaiseGuarded([this] { return Object().Name(); });
}

// --- rows ---

void RecyclingList::ShowRowsInSight() {
  // If a source moves the list while it provides a cell, isShowing keeps a second pass from
  // starting inside this one.
  if (isShowing || !source || !IsActive() || tops.empty()) return;
  isShowing = true;
  float top = Top(), bottom = top + ViewHeight();
  auto isInSight = [&](size_t row) { return row + 1 < tops.size() && tops[row + 1] > top && tops[row] < bottom; };
  std::vector<Ref<ListCell>> before = std::exchange(shown, {});
  // Cells out of sight go to the pool before new rows are requested, so this same pass can use
  // them.
  for (const Ref<ListCell>& cell : before)
    if (cell && !isInSight(static_cast<size_t>(cell->dataIndex))) Release(cell);

  // Finds the first row whose lower edge is past the view's top: edges 0, 100, 150 and top 120
  // give row 1.
  size_t first = static_cast<size_t>(std::upper_bound(tops.begin() + 1, tops.end(), top) - tops.begin() - 1);
  for (size_t row = first; isInSight(row); row++) {
    int index = static_cast<int>(row);
    auto known = std::find_if(before.begin(), before.end(), [&](const Ref<ListCell>& cell) { return cell && cell->dataIndex == index; });
    if (known != before.end()) {
      shown.push_back(*known);
      continue;
    }
    Guarded([this] { return Object().Name(); },
            [&] {
              ListCell* cell = source->GetCellView(*this, index, static_cast<int>(row - first));
              if (!cell) return;
              cell->dataIndex = index;
              Place(*cell);
              shown.push_back(cell);
            });
  }
  isShowing = false;
}

void RecyclingList::Place(ListCell& cell) {
  auto row = static_cast<size_t>(cell.dataIndex);
  float height = tops[row + 1] - tops[row];
  RectTransform& rect = cell.Object().Rect();
  rect.SetAnchors({0, 1}, {1, 1});
  rect.SetSizeDelta({0, height});
  // Allows for the cell's pivot: a row from 100 to 150 with pivot 0.5 is placed at -125.
  rect.SetAnchoredPosition({0, -tops[row] - (1 - rect.Pivot().y) * height});
}

ListCell* RecyclingList::TakeFromPool(std::type_index kind) {
  std::erase_if(pool, [](const Ref<ListCell>& cell) { return !cell; });
  auto found = std::find_if(pool.begin(), pool.end(), [&](const Ref<ListCell>& cell) { return cell->kind == kind; });
  if (found == pool.end()) return nullptr;
  // The pointer is read before the erase, which makes `found` invalid.
  ListCell* cell = found->Get();
  pool.erase(found);
  cell->Object().SetActive(true);
  return cell;
}

ListCell& RecyclingList::Adopt(ListCell& cell, std::type_index kind) {
  cell.kind = kind;
  return cell;
}

void RecyclingList::Release(const Ref<ListCell>& cell) {
  if (!cell) return;
  cell->dataIndex = -1;
  cell->Object().SetActive(false);
  pool.push_back(cell);
}

void RecyclingList::Refresh() {
  // Loops over a copy, since a cell's refresh may scroll or reload the list and so change `shown`.
  for (const Ref<ListCell>& cell : std::vector(shown))
    if (cell) Guarded([&] { return cell->Object().Name(); }, [&] { cell->RefreshCellView(); });
}

ListCell* RecyclingList::CellAt(int dataIndex) const {
  for (const Ref<ListCell>& cell : shown)
    if (cell && cell->dataIndex == dataIndex) return cell.Get();
  return nullptr;
}

// --- movement ---

void RecyclingList::ScrollTo(float top) {
  float lowest = std::max(0.0F, tops.back() - ViewHeight());
  scroll->StopMovement();
  scroll->MoveContent({0, std::clamp(top, 0.0F, lowest) - Top()});
}

void RecyclingList::JumpTo(int dataIndex, Jump jump) {
  EndJump();
  jumpEnd = jump.onEnd;
  size_t row = static_cast<size_t>(std::max(0, dataIndex));
  if (row + 1 >= tops.size()) return EndJump();
  // For a row from 500 to 600, both offsets 0.5 and a view of 400, this is 550 - 200 = 350, which
  // centres the row.
  float target = Lerp(tops[row], tops[row + 1], jump.cellOffset) - jump.viewOffset * ViewHeight();
  if (jump.seconds > 0) gliding = StartRoutine(Glide(Top(), target, jump));
  if (gliding.IsRunning()) return;
  ScrollTo(target);
  EndJump();
}

Routine RecyclingList::Glide(float from, float to, Jump jump) {
  // Cut to the reachable range beforehand; otherwise a glide to a row near the end would stand
  // still for its last part.
  to = std::clamp(to, 0.0F, std::max(0.0F, tops.back() - ViewHeight()));
  for (float passed = 0; passed < jump.seconds;) {
    co_yield NextFrame();
    if (scroll->IsDragging()) break;
    passed += Time::Delta();
    float share = std::min(1.0F, passed / jump.seconds);
    ScrollTo(Lerp(from, to, share < 1 && jump.ease ? jump.ease(share) : share));
  }
  // The handle is emptied first, so that EndJump doesn't stop the routine it is called from.
  gliding = {};
  EndJump();
}

void RecyclingList::EndJump() {
  StopRoutine(std::exchange(gliding, {}));
  // The callback is taken out before it runs, so it is called once and may itself start a new
  // jump.
  if (Callback<void()> end = std::exchange(jumpEnd, {})) Guarded([this] { return Object().Name(); }, [&] { end(); });
}

}  // namespace ludo
