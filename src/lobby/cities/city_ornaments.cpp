#include "lobby/cities/city_ornaments.h"

#include "core/theme/theme.h"
#include "match_ui/finish/lights.h"
#include "platform/scene/particles.h"

namespace ludo::ornaments {

SceneObject& Effect(SceneObject& parent, std::string_view effect, Vec2 at) {
  SceneObject& object = BuildEffect(parent, "cities/" + std::string(effect));
  object.Rect().SetAnchoredPosition(at);
  object.SetActive(false);
  return object;
}

Image& Medal(SceneObject& parent, float size) {
  SceneObject& medal = theme::Box(parent, "Medal", {size, size});
  lights::Rays(medal, theme::Gold.WithAlpha(0.8F), size * 2);
  theme::Backing(medal, "cities/medal").takesTaps = false;
  Image& city = theme::Box(medal, "City", Vec2{size, size} * 0.8F).Add<Image>();
  city.Object().Rect().SetAnchoredPosition({0, size * 0.03F});
  city.preserveAspect = true;
  city.takesTaps = false;
  return city;
}

Ribbon NameRibbon(SceneObject& parent) {
  Image& cloth = theme::Picture(parent, "Ribbon", "ui/panel_title_red");
  cloth.Object().Rect().SetSize({620, cloth.Sprite()->size.y});
  Label& name = theme::Shrinking(theme::Heading(cloth.Object(), "Name", "", 58), 34);
  name.Object().Rect().Stretch({92, 92, 4, 22});
  return {cloth, name};
}

}  // namespace ludo::ornaments
