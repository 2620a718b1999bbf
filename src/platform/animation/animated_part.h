#pragma once

#include <string>

#include "platform/animation/part_pose.h"
#include "platform/draw/sprite.h"
#include "platform/object/scene_object.h"

namespace ludo {

// How an object looks, whichever component draws it: pictures in the world and in the interface, texts, skeletons and canvas groups. A
// property that the object lacks reads as its neutral value, and setting it does nothing.
class ObjectLook {
 public:
  static Color GetColor(const SceneObject& object);
  static void SetColor(SceneObject& object, Color color);
  // Whether the object has a canvas group, whose opacity then counts for everything below it.
  static bool HasGroup(const SceneObject& object);
  // Opacity of the canvas group, or of the object's own picture when it has none.
  static float GetFade(const SceneObject& object);
  static void SetFade(SceneObject& object, float alpha);
  static float GetFill(const SceneObject& object);
  static void SetFill(SceneObject& object, float amount);
  static SpritePtr GetPicture(const SceneObject& object);
  static void SetPicture(SceneObject& object, SpritePtr picture);
};

// A scene object that clips move. Poses are relative to the object's own place, size, colour and so on, which this class remembers. When
// other code changes one of these between two poses, the new value becomes the object's own.
class AnimatedPart {
 public:
  explicit AnimatedPart(SceneObject* object) : object(object) {}

  // Shows a pose. A property is written only if this pose or an earlier one changes it.
  void Show(const PartPose& pose);
  SceneObject* Object() const { return object.Get(); }

 private:
  template <class T>
  struct Channel {
    bool isUsed = false;
    T rest{}, written{};
    // Whether the property must be written. `isNeutral` says that the pose leaves it alone, `read` reads its present value.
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
