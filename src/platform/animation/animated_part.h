#pragma once

#include <string>

#include "platform/animation/part_pose.h"
#include "platform/draw/sprite.h"
#include "platform/object/scene_object.h"

namespace ludo {

// How an object looks, whichever component draws it: pictures in the world and in the interface, texts, skeletons and canvas groups.
// What the object does not have reads as the neutral value, and setting it does nothing.
class ObjectLook {
 public:
  static Color GetColor(const SceneObject& object);
  static void SetColor(SceneObject& object, Color color);
  // Whether it has a canvas group, whose opacity then counts for everything below it.
  static bool HasGroup(const SceneObject& object);
  // Opacity of the canvas group, or of the object's own picture when it has none.
  static float GetFade(const SceneObject& object);
  static void SetFade(SceneObject& object, float alpha);
  static float GetFill(const SceneObject& object);
  static void SetFill(SceneObject& object, float amount);
  static SpritePtr GetPicture(const SceneObject& object);
  static void SetPicture(SceneObject& object, SpritePtr picture);
};

// A scene object that clips move. Remembers how it was built and shows poses relative to that. When other code places, turns or colours
// the object in between, that is how it is built from then on.
class AnimatedPart {
 public:
  explicit AnimatedPart(SceneObject* object) : object(object) {}

  // Shows a pose. Only what some pose has changed before is ever written.
  void Show(const PartPose& pose);
  SceneObject* Object() const { return object.Get(); }

 private:
  template <class T>
  struct Channel {
    bool isUsed = false;
    T rest{}, written{};
    // Whether there is anything to write: `isNeutral` says that the pose leaves the property alone, `read` reads it.
    template <class Read>
    bool Begin(bool isNeutral, Read read);
  };

  Ref<SceneObject> object;
  Channel<Vec2> place, scale, size;
  Channel<float> turn, fade, fill;
  Channel<Color> color;
  Channel<SpritePtr> picture;
  Channel<bool> active;
};

}  // namespace ludo
