/*
 * Builds the sky as one tree of pictures and particle effects, and moves or tints parts of it on
 * every update. AddDrifter records moving objects in `drifters`, and the `light` helper in Build
 * records glowing pictures in `lights`. OnUpdate goes through both lists, placing the drifters by
 * the clock and blending the lights towards the current room's colour. The swaying, floating and
 * flapping is left to named animations on child objects.
 */
#include "lobby/main/lobby_sky.h"

#include <cmath>

#include "core/theme/theme.h"
#include "data/game_data.h"
#include "data/records/rooms.h"
#include "platform/loop/time.h"
#include "platform/scene/particles.h"

namespace ludo {

// A row of clouds that is wider than any screen. Rows with different `state` sway against each other.
static void AddCloudBank(SceneObject& sky, float height, Color color, std::string_view state) {
  using namespace theme;
  SceneObject& row = Box(sky, "CloudBank");
  row.Rect().SetAnchors({0.5F, height}, {0.5F, height});
  SceneObject& sway = Box(row, "Sway");
  Animate(sway, "lobby/cloud_bank").Play(state);
  // The pictures are 1082 wide but 1080 apart, so neighbours overlap by 2 units and show no seam.
  // Together they reach from -1621 to 1621.
  for (const float x : {-1080.0F, 0.0F, 1080.0F}) {
    Image& clouds = Picture(sway, "Clouds", "lobby/cloud_bank_tint", {1082, 720});
    clouds.color = color;
    clouds.Object().Rect().SetAnchoredPosition({x, -250});
  }
}

// Filled by position in AddDrifters, so the order of the fields matters. A negative speed moves to
// the left.
struct LobbySky::Drift {
  std::string_view picture;
  float height = 0;  // as a share of the screen's height
  float scale = 1, start = 0, speed = 0;
  Color color = colors::White;
};

Image& LobbySky::AddDrifter(SceneObject& layer, const Drift& drift) {
  SceneObject& carrier = theme::Box(layer, "Drifter");
  Image& image = theme::Picture(carrier, "Picture", drift.picture);
  image.color = drift.color;
  image.Object().Rect().SetSize(image.Sprite()->size * drift.scale);
  carrier.Rect().SetAnchors({0.5F, drift.height}, {0.5F, drift.height});
  // OnUpdate reads the carrier's width to find the length of the way. It moves the carrier, which
  // leaves the picture inside free for an animation of its own.
  carrier.Rect().SetSize(image.Object().Rect().Size());
  drifters.push_back({carrier, drift.start, drift.speed});
  return image;
}

void LobbySky::AddDrifters(SceneObject& layer) {
  using theme::Animate;
  const Color far = Color::Hex(0x8F86E8).WithAlpha(0.5F), near = Color::Hex(0xFFD2EA).WithAlpha(0.9F);
  AddDrifter(layer, {"lobby/cloud_2_tint", 0.78F, 0.8F, 0.22F, 7, far});
  AddDrifter(layer, {"lobby/cloud_1_tint", 0.69F, 0.75F, 0.8F, 9, far});
  Animate(AddDrifter(layer, {"lobby/balloon", 0.73F, 0.4F, 0.1F, 5, Color::Hex(0xD8C8F8)}).Object(), "lobby/float");
  Animate(AddDrifter(layer, {"lobby/balloon", 0.56F, 0.5F, 0.9F, 3, Color::Hex(0xD8C8F8)}).Object(), "lobby/float");
  // The birds share one speed and nearly one start, so they cross as a flock. Animation speeds of
  // 0.98, 1.029 and 1.043 keep their wings out of step.
  for (const auto& [height, start] : {std::pair{0.74F, 0.70F}, {0.755F, 0.735F}, {0.728F, 0.745F}})
    Animate(AddDrifter(layer, {"lobby/bird", height, 1, start, -42}).Object(), "lobby/bird").speed = start * 1.4F;
  AddDrifter(layer, {"lobby/cloud_1_tint", 0.5F, 1.1F, 0.16F, 14, near});
  AddDrifter(layer, {"lobby/cloud_2_tint", 0.46F, 1.2F, 0.78F, 17, near});
}

LobbySky& LobbySky::Build(SceneObject& parent) {
  using namespace theme;
  SceneObject& object = Fill(parent, "Sky");
  return object.Add<LobbySky>([&](LobbySky& sky) {
    const auto at = [](Image& image, Vec2 anchor) -> Image& {
      image.Object().Rect().SetAnchors(anchor, anchor);
      return image;
    };
    const auto light = [&](std::string name, std::string_view picture, Vec2 size, float alpha) -> Image& {
      Image& image = at(Picture(object, std::move(name), picture, size), {0.5F, 0.56F});
      image.color.a = alpha;
      image.look.blend = Blend::Additive;
      // Listed lights get a new colour on each update but keep the alpha set here.
      sky.lights.emplace_back(image);
      return image;
    };
    sky.backdrop = Backing(object, "lobby/sky");
    // Keeps the full-screen picture from catching taps.
    sky.backdrop->takesTaps = false;
    SceneObject& stars = Box(object, "Stars");
    stars.Rect().SetAnchors({0.5F, 0.82F}, {0.5F, 0.82F});
    BuildEffect(stars, "lobby/stars");
    at(Picture(object, "Moon", "lobby/moon"), {0.57F, 0.825F});
    light("Glow", "fx/glow_tint", {1900, 1900}, 0.4F);
    Animate(light("Rays", "lobby/rays_tint", {1900, 1900}, 0.2F).Object(), "lobby/sky_rays");
    sky.AddDrifters(object);
    AddCloudBank(object, 0.37F, Color::Hex(0xFFC4CE), "Far");
    AddCloudBank(object, 0.3F, Color::Hex(0xB47AE6), "Near");
    AddCloudBank(object, 0.2F, Color::Hex(0x5B46B8), "Far");
    BuildEffect(object, "lobby/motes");
  });
}

void LobbySky::OnUpdate() {
  const float screenWidth = Object().Rect().Size().x;
  for (const Drifter& drifter : drifters) {
    RectTransform& rect = drifter.object->Rect();
    // The way includes the object's own width, so that it wraps while out of sight. With a screen
    // of 1080 and a width of 200, the way is 1280: start 0.22 and speed 7 give a share of 0.767
    // after 100 seconds, and x is about 342. At the wrap x is -640, just beyond the left edge.
    // Rounding down also works for negative speeds: a share of -0.3 becomes 0.7.
    const double way = screenWidth + rect.Size().x, share = drifter.start + drifter.speed * Time::Now() / way;
    rect.SetAnchoredPosition({static_cast<float>((share - std::floor(share) - 0.5) * way), 0});
  }
  // Without a current room the light keeps its colour.
  const Color wanted = GameData::CurrentRoom() ? GameData::CurrentRoom()->themeColorActive : lightColor;
  // The first update takes the colour at once, and later ones blend. A frame of 0.05 seconds
  // covers a fifth of the remaining difference, and the clamp stops long frames from overshooting.
  lightColor = std::exchange(hasLightColor, true) ? Lerp(lightColor, wanted, Clamp01(4 * Time::Delta())) : wanted;
  for (const auto& light : lights) light->color = lightColor.WithAlpha(light->color.a);
}

}  // namespace ludo
