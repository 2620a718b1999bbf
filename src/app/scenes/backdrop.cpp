/*
 * Gives a scene its camera and one packaged picture, whose sprite, layer and size are set as its
 * renderer is added to the root.
 */
#include "app/scenes/backdrop.h"

#include "platform/draw/sprite_library.h"
#include "platform/scene/camera.h"
#include "platform/scene/sprite_renderer.h"

namespace ludo {

void BuildBackdrop(SceneObject& root) {
  root.AddChild("Camera").Add<Camera>();
  root.AddChild("Background").Add<SpriteRenderer>([](SpriteRenderer& picture) {
    picture.sprite = SpriteLibrary::Packaged().Get("board/background");
    picture.layer = SortingLayer::Background;
    picture.drawnSize = Vec2{18, 27};
  });
}

}  // namespace ludo
