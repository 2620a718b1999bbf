#pragma once

#include "platform/draw/draw_list.h"
#include "platform/object/scene_object.h"

namespace ludo {

struct TapSearch;

// What a visual needs to know when it draws itself.
struct DrawContext {
  DrawList& list;
  Affine view;      // from world space to screen pixels
  float alpha = 1;  // opacity, handed down by the canvas groups above
  float shade = 1;  // brightness, handed down by the widgets above: less than 1 below a widget that can't be used now

  Affine ToScreen(const SceneObject& object) const { return view * object.World(); }
  // A colour with this brightness and opacity applied.
  Color Tinted(Color color) const { return {color.r * shade, color.g * shade, color.b * shade, color.a * alpha}; }
};

// A component that can be seen, or that changes how everything below it is seen. Once a frame the scene is drawn from the root: parents
// before children, children in their order. Board and interface end up in the same sorted draw list.
class Visual : public Component {
 public:
  // Called before this object and its children are drawn. Can push a clip, a mask or a sorting group, or change `context`, which gets its
  // old values back after the children.
  virtual void BeginDraw(DrawContext& /*context*/) {}
  // Adds the pictures of this component to the draw list.
  virtual void Draw(DrawContext& /*context*/) {}
  // Called after the children are drawn, to take back what `BeginDraw` has pushed.
  virtual void EndDraw(DrawContext& /*context*/) {}
  // Called in the search for what lies under a finger, before the children are searched. Tells whether the finger hits this component, or
  // limits the search in the children.
  virtual void SearchTap(TapSearch& /*search*/) {}
};

// Fills `list` with everything that is shown in the loaded scene and among the kept objects, as the main camera sees it on a surface of
// the screen's size.
void DrawScene(DrawList& list);

}  // namespace ludo
