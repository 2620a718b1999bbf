/*
 * Checks where a radial grid puts and turns its children when the middle one of three is switched
 * off.
 */
#include "core/ui/radial_grid.h"

#include "platform/ui/canvas.h"
#include "support/ui_driver.h"

namespace ludo {
namespace {

using RadialGridTest = AppTest;

TEST_F(RadialGridTest, PlacesStayWhenAChildIsSwitchedOff) {
  SceneObject& object = Canvas::New(SceneObject::New("Root")).Object().AddChild("Grid");
  std::vector<SceneObject*> children;
  for (int i = 0; i < 3; i++) {
    children.push_back(&object.AddChild("Child"));
    children.back()->Rect().SetSizeDelta({0, 0});
  }
  children[1]->SetActive(false);
  object.Add<RadialGrid>([](RadialGrid& grid) {
    grid.startRotationAngle = 20;
    grid.rotationDistance = 40;
  });
  Layout::RebuildNow(object);
  // The second pass must give the same result as the first, so turns may not add up.
  Layout::RebuildNow(object);
  EXPECT_NEAR(children[0]->Rect().AnchoredPosition().x, 70.7F, 0.1F);
  EXPECT_NEAR(children[2]->Rect().AnchoredPosition().x, -70.7F, 0.1F);
  EXPECT_NEAR(children[2]->Rect().AnchoredPosition().y, -70.7F, 0.1F);
  EXPECT_EQ(children[0]->LocalRotation(), 20);
  // The hidden child uses up no step of the rotation: 20 - 40 = -20, not 20 - 2 * 40 = -60.
  EXPECT_EQ(children[2]->LocalRotation(), -20);
}

}  // namespace
}  // namespace ludo
