#pragma once

#include <functional>
#include <typeindex>
#include <vector>

#include "platform/object/build.h"
#include "platform/ui/scroll_view.h"

namespace ludo {

class RecyclingList;

// A row of a recycling list. Rows are used again for other data, so set everything that a row shows each time you fill it.
class ListCell : public Component {
 public:
  // The row's place in the data.
  int DataIndex() const { return dataIndex; }
  // Shows its data anew; called by `RecyclingList::Refresh`.
  virtual void RefreshCellView() {}

 private:
  friend class RecyclingList;
  int dataIndex = -1;
  std::type_index kind = typeid(void);
};

// Provides the rows of a recycling list.
class ListSource {
 public:
  virtual ~ListSource() = default;
  virtual int GetNumberOfCells(RecyclingList& list) = 0;
  virtual float GetCellViewSize(RecyclingList& list, int dataIndex) = 0;
  // Takes a cell from `list.TakeCell`, fills it and returns it. `cellIndex` counts the cells in sight.
  virtual ListCell* GetCellView(RecyclingList& list, int dataIndex, int cellIndex) = 0;
};

// A long vertical list that keeps objects only for the rows in sight. Stands beside a vertical `ScrollView` whose content it fills. It
// loads itself when it is first shown; a reload while it is hidden happens when it is shown again.
class RecyclingList : public Component {
 public:
  // Raised after each scrolling movement.
  Event<> onScrolled;

  void SetSource(ListSource* newSource);
  // A cell for a row: one that is no longer in sight, or a new one made by this template. Any cell of the same class can be used again.
  template <class T>
  T& TakeCell(const Template<T>& cellTemplate) {
    ListCell* cell = TakeFromPool(typeid(T));
    if (!cell) cell = &Adopt(cellTemplate.Instantiate(Content()), typeid(T));
    return static_cast<T&>(*cell);
  }

  // Asks the source for everything again and shows the top.
  void Reload();
  // Asks the source for everything again, and stays at the present place.
  void ReloadKeepingPosition();
  // Makes the rows in sight show their data again.
  void Refresh();
  // The cell of a row; none while the row is out of sight.
  ListCell* CellAt(int dataIndex) const;

  struct Jump {
    float viewOffset = 0;  // 0 brings the row to the top of the view, 1 to its bottom
    float cellOffset = 0;  // the point of the row that goes there: 0 its top, 1 its bottom
    float seconds = 0;
    std::function<float(float)> ease;  // from 0..1 to 0..1; without one the motion is even
    Callback<void()> onEnd;            // called once when the jump ends, also if the list is hidden during it
  };
  void JumpTo(int dataIndex, Jump jump);
  void JumpTo(int dataIndex) { JumpTo(dataIndex, Jump{}); }

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  SceneObject& Content() const;
  float ViewHeight() const;
  // How far the view's upper edge is below the content's.
  float Top() const;
  ListCell* TakeFromPool(std::type_index kind);
  static ListCell& Adopt(ListCell& cell, std::type_index kind);
  void Release(const Ref<ListCell>& cell);
  void Place(ListCell& cell);
  void Load();
  void ContentMoved();
  void ShowRowsInSight();
  void ScrollTo(float top);
  Routine Glide(float from, float to, Jump jump);
  void EndJump();

  Ref<ScrollView> scroll;
  Ref<ListSource> source;
  std::vector<float> tops;  // the upper edge of each row, and last the height of all rows
  std::vector<Ref<ListCell>> shown, pool;
  bool loadWanted = true, loadFromTop = true, isShowing = false;
  float toldTop = 0;
  RoutineHandle gliding;
  Callback<void()> jumpEnd;
};

}  // namespace ludo
