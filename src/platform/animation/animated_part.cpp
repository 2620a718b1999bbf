/*
 * Applies poses to scene objects and takes them back, by remembering for each property the value
 * to which poses are relative. `Show` goes through the channels one by one: `Begin` decides
 * whether the property is touched and updates `rest`, then the new value is kept in `written` and
 * set on the object. Colour, opacity, fill and picture go through `ObjectLook`, which finds the
 * component that holds them. Once a channel is in use, a neutral pose writes `rest` back, so an
 * empty pose restores the object.
 */
#include "platform/animation/animated_part.h"

#include "platform/animation/skeleton.h"
#include "platform/draw/sprite_library.h"
#include "platform/scene/sprite_renderer.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"

namespace ludo {
namespace {

// The first living visual component of one of these kinds wins, so the order of the components
// decides when an object has several.
Color* ColorOf(const SceneObject& object) {
  for (Component* one : object.Components()) {
    if (one->IsDestroyed() || !one->IsVisual()) continue;
    if (auto* graphic = dynamic_cast<Graphic*>(one)) return &graphic->color;
    if (auto* sprite = dynamic_cast<SpriteRenderer*>(one)) return &sprite->look.color;
    if (auto* skeleton = dynamic_cast<Skeleton*>(one)) return &skeleton->color;
  }
  return nullptr;
}

// Unlike in `ColorOf`, an image comes before a sprite renderer whatever their order.
PictureLook* LookOf(const SceneObject& object) {
  if (auto* image = object.Get<Image>()) return &image->look;
  if (auto* sprite = object.Get<SpriteRenderer>()) return &sprite->look;
  return nullptr;
}

}  // namespace

Color ObjectLook::GetColor(const SceneObject& object) {
  const Color* color = ColorOf(object);
  return color ? *color : Color();
}

void ObjectLook::SetColor(SceneObject& object, Color color) {
  if (Color* own = ColorOf(object)) *own = color;
}

bool ObjectLook::HasGroup(const SceneObject& object) { return object.Get<CanvasGroup>() != nullptr; }

float ObjectLook::GetFade(const SceneObject& object) {
  auto* group = object.Get<CanvasGroup>();
  return group ? group->alpha : GetColor(object).a;
}

void ObjectLook::SetFade(SceneObject& object, float alpha) {
  if (auto* group = object.Get<CanvasGroup>())
    group->alpha = alpha;
  else
    SetColor(object, GetColor(object).WithAlpha(alpha));
}

float ObjectLook::GetFill(const SceneObject& object) {
  const PictureLook* look = LookOf(object);
  return look ? look->fillAmount : 1;
}

void ObjectLook::SetFill(SceneObject& object, float amount) {
  if (PictureLook* look = LookOf(object)) look->fillAmount = amount;
}

SpritePtr ObjectLook::GetPicture(const SceneObject& object) {
  if (auto* image = object.Get<Image>()) return image->Sprite();
  auto* sprite = object.Get<SpriteRenderer>();
  return sprite ? sprite->sprite : nullptr;
}

void ObjectLook::SetPicture(SceneObject& object, SpritePtr picture) {
  if (auto* image = object.Get<Image>())
    image->SetSprite(std::move(picture));
  else if (auto* sprite = object.Get<SpriteRenderer>())
    sprite->sprite = std::move(picture);
}

// If other code has changed the property since the last pose, the new value becomes `rest`, to which poses are relative.
template <class T>
template <class Read>
bool AnimatedPart::Channel<T>::Begin(bool isNeutral, Read read) {
  // A property stays untouched until a pose first changes it. From then on neutral poses count
  // too, because they have to bring `rest` back.
  if (!isUsed && isNeutral) return false;
  T current = read();
  // With `rest` 10 and a pose of 5, `written` is 15. If the game then sets 40, the next pose finds
  // 40 instead of 15, takes it as `rest` and writes 45. If it finds 15, `rest` stays 10, so
  // offsets don't add up from frame to frame.
  if (!isUsed || !(current == written)) rest = current;
  isUsed = true;
  return true;
}

void AnimatedPart::Show(const PartPose& pose) {
  // The animator also makes parts for children that it hasn't found, so there may be no object.
  if (!object) return;
  SceneObject& it = *object;
  RectTransform* rect = it.RectOrNone();
  // When a parent changes its size, a rectangle in it moves but keeps its distance from the anchors. So poses change that distance.
  if (place.Begin(pose.move == Vec2{}, [&] { return rect ? rect->AnchoredPosition() : it.LocalPosition(); })) {
    place.written = place.rest + (rect ? pose.move : pose.move / Sprite::UnitsPerWorldUnit);
    rect ? rect->SetAnchoredPosition(place.written) : it.SetLocalPosition(place.written);
  }
  if (rect && size.Begin(pose.size == Vec2{}, [&] { return rect->SizeDelta(); })) rect->SetSizeDelta(size.written = size.rest + pose.size);
  // Move, size and turn are added to `rest`, but scale is multiplied, so its neutral value is 1: a
  // `rest` of 2 and a pose of 1.5 give 3.
  if (turn.Begin(pose.turn == 0, [&] { return it.LocalRotation(); })) it.SetLocalRotation(turn.written = turn.rest + pose.turn);
  if (scale.Begin(pose.scale == Vec2{1, 1}, [&] { return it.LocalScale(); })) it.SetLocalScale(scale.written = scale.rest * pose.scale);

  Color tint = pose.tint;
  bool hasGroup = pose.fade && ObjectLook::HasGroup(it);
  // Without a canvas group the fade goes into the colour: a tint alpha of 0.8 and a fade of 0.5
  // give 0.4, which then multiplies the alpha of the colour.
  if (pose.fade && !hasGroup) tint.a *= *pose.fade;
  if (color.Begin(!pose.color && tint == Color(), [&] { return ObjectLook::GetColor(it); }))
    ObjectLook::SetColor(it, color.written = pose.color.value_or(color.rest) * tint);
  // `hasGroup` is false for a pose without a fade. So this channel begins with the first pose that
  // fades a group, and later poses without a fade give the group its own opacity back.
  if (fade.Begin(!hasGroup, [&] { return ObjectLook::GetFade(it); })) ObjectLook::SetFade(it, fade.written = pose.fade.value_or(fade.rest));
  if (fill.Begin(!pose.fill, [&] { return ObjectLook::GetFill(it); }))
    ObjectLook::SetFill(it, fill.written = pose.fill.value_or(fill.rest));
  if (picture.Begin(!pose.picture, [&] { return ObjectLook::GetPicture(it); })) {
    picture.written = pose.picture ? SpriteLibrary::Packaged().Get(*pose.picture) : picture.rest;
    ObjectLook::SetPicture(it, picture.written);
  }
  // This comes last, because showing and hiding run game code, which may even destroy this part.
  if (active.Begin(!pose.active, [&] { return it.IsActiveSelf(); })) it.SetActive(active.written = pose.active.value_or(active.rest));
}

}  // namespace ludo
