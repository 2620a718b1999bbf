#pragma once

#include "platform/draw/draw_list.h"
#include "platform/object/scene_object.h"

namespace ludo {

struct TapSearch;

// The state of the drawing that a visual needs to draw itself.
struct DrawContext {
  DrawList& list;
  Affine view;      // from world space to screen pixels
  float alpha = 1;  // opacity handed down by the canvas groups above
  float shade = 1;  // brightness handed down by the widgets above: less than 1 below one that can't be used now

  Affine ToScreen(const SceneObject& object) const { return view * object.World(); }
  // A colour as it is to be drawn here.
  Color Tinted(Color color) const { return {color.r * shade, color.g * shade, color.b * shade, color.a * alpha}; }
};

// A component that can be seen, or that changes how everything below it is seen. Once a frame the scene is walked from the root, parents
// first, siblings in order; board and interface end up in the same sorted draw list.
class Visual : public Component {
 public:
  // Before the object and its children are drawn: push a clip, a mask, a sorting group, an opacity. The context is restored afterwards.
  virtual void BeginDraw(DrawContext& /*context*/) {}
  // Submits its own pictures.
  virtual void Draw(DrawContext& /*context*/) {}
  // After its children: take back what `BeginDraw` pushed.
  virtual void EndDraw(DrawContext& /*context*/) {}
  // Takes part in the search for what lies under a finger; children have their turn later.
  virtual void SearchTap(TapSearch& /*search*/) {}
};

// Fills `list` with everything that is shown in the loaded scene and among the kept objects, as the main camera sees it on a surface of
// the screen's size.
void DrawScene(DrawList& list);

}  // namespace ludo
