/*
 * Assembles decorations from theme pieces and particle effects for the screens that present a
 * city. Effect is the base for Fireworks, which tunes several effects and groups them under one
 * switch. Medal and NameRibbon return references into the scene, through which the caller later
 * fills in pictures, texts and colours.
 */
#include "lobby/cities/city_ornaments.h"

#include "core/theme/lights.h"
#include "core/theme/theme.h"
#include "platform/scene/particles.h"

namespace ludo::ornaments {

SceneObject& Effect(SceneObject& parent, std::string_view effect, Vec2 at) {
  SceneObject& object = BuildEffect(parent, "cities/" + std::string(effect));
  object.Rect().SetAnchoredPosition(at);
  object.SetActive(false);
  return object;
}

SceneObject& Fireworks(SceneObject& parent, Rounds rounds) {
  struct Rocket {
    Vec2 at;
    uint32_t color;
    float delay;
  };
  SceneObject& fireworks = theme::Box(parent, "Fireworks");
  fireworks.SetActive(false);
  // The parts are switched on while their parent is off, so activating the parent alone starts the
  // whole show.
  Effect(fireworks, "confetti").SetActive(true);
  for (const Rocket& one : {Rocket{{-330, 300}, 0xFFB81C, 0.1F}, Rocket{{320, 380}, 0xFF5A9F, 0.4F}, Rocket{{-120, 520}, 0x4FD0FF, 0.75F},
                            Rocket{{390, 90}, 0x7CF06A, 1.1F}}) {
    SceneObject& rocket = Effect(fireworks, "firework", one.at);
    for (ParticleSystem* system : rocket.GetAllInChildren<ParticleSystem>()) {
      // Staggers the four rockets from 0.1 to 1.1, so that they don't burst together. An effect
      // may consist of several particle systems, and all of them need the same delay, loop and
      // colour.
      system->settings.delay = one.delay;
      system->settings.loop = rounds == Rounds::Endless;
      system->SetStartColor(Color::Hex(one.color), Color::Hex(0xFFF3D0));
    }
    rocket.SetActive(true);
  }
  return fireworks;
}

Image& Medal(SceneObject& parent, float size) {
  SceneObject& medal = theme::Box(parent, "Medal", {size, size});
  // For a size of 360 the rays span 720 and the city's picture 288, raised by 10.8.
  lights::Rays(medal, theme::Gold.WithAlpha(0.8F), size * 2);
  theme::Backing(medal, "cities/medal").takesTaps = false;
  Image& city = theme::Box(medal, "City", Vec2{size, size} * 0.8F).Add<Image>();
  city.Object().Rect().SetAnchoredPosition({0, size * 0.03F});
  city.preserveAspect = true;
  city.takesTaps = false;
  return city;
}

Ribbon NameRibbon(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, "Ribbon", {640, 130});
  // The members are references, so the result is valid only as long as the ribbon's object exists.
  const Ribbon ribbon{object, theme::Picture(object, "Tails", "lobby/ribbon_tails_tint"),
                      theme::Picture(object, "Cloth", "lobby/ribbon_tint"), theme::Picture(object, "Shine", "lobby/ribbon_shine"),
                      theme::Shrinking(theme::Heading(object, "Name", "", 58), 36)};
  ribbon.name.Object().Rect().Stretch({124, 124, 4, 34});
  return ribbon;
}

}  // namespace ludo::ornaments
