#pragma once

#include "platform/scene/visual.h"

namespace ludo {

// The sheet that interface objects are drawn on. An outermost canvas fills the screen: it is at least 1080 x 1920 units large, grows to the
// screen's shape, and stands in world space in front of the main camera, whose movements it follows at once. A canvas inside another one
// can give the objects below it a sorting of their own (`overrideSorting`). These objects take taps only if the inner canvas has a
// `TapReceiver` beside it.
class Canvas final : public Visual {
 public:
  static constexpr Vec2 ReferenceSize{1080, 1920};

  // The canvas's place in the drawing order of board and interface. Canvases with equal values are drawn in the order of the scene tree.
  SortingLayer sortingLayer = SortingLayer::Active;
  int sortingOrder = 1000;
  // Whether a canvas inside another one uses its own sorting instead of the outer one's. Masks around it then don't cut it off either. An
  // outermost canvas always uses its own.
  bool overrideSorting = false;

  // Makes a child of `parent` with a canvas that already has its size, so that everything built on it can measure itself.
  static Canvas& New(SceneObject& parent, std::string name = "Canvas");

  // Whether no other canvas is above this one in the scene tree.
  bool IsOutermost() const;
  // The outermost canvas that an object lies on, or none.
  static Canvas* Of(const SceneObject& object);
  // The part of the canvas that no notch, rounded corner or system bar covers, as distances from its edges in units.
  static Edges SafeMargins();
  // Screen pixels of one unit.
  static float PixelsPerUnit();

  void OnCreate() override;
  void OnEnable() override;
  void BeginDraw(DrawContext& context) override;
  void EndDraw(DrawContext& context) override;
  void SearchTap(TapSearch& search) override;

 private:
  void Follow();

  bool outermost = true;
  bool isLifted = false;  // while it is drawn: whether `BeginDraw` has changed the sorting
  SortingLayer outerLayer = SortingLayer::Default;
  int outerOrder = 0;
};

// Lets a canvas that lies on another one take taps.
class TapReceiver : public Component {};

// Keeps its object's rectangle inside the safe part of the screen: its anchors follow the safe area, its offsets stay as authored. For
// objects that lie directly on a canvas.
class SafeArea : public Component {
 public:
  void OnCreate() override;

 private:
  void Fit();
};

}  // namespace ludo
