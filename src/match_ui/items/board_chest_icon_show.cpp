/*
 * Builds a chest for the board and dresses it for its multiplier. Looks holds one entry per
 * multiplier, with a picture, a shadow scale and colours; Init finds the matching entry and
 * applies it to the icon, the shadow and the particles. PlayAnimation then turns the movement and
 * the light on or off without changing that look.
 */
#include "match_ui/items/board_chest_icon_show.h"

#include <algorithm>

#include "match/board/board_look.h"
#include "platform/draw/sprite_library.h"
#include "platform/object/build.h"
#include "platform/scene/particles.h"

namespace ludo {
namespace {

constexpr float chestScale = 0.62F;

std::vector<BoardChestIconMultiplierColorData> Looks() {
  auto chest = [](std::string_view kind) { return SpriteLibrary::Packaged().Get("chests/" + std::string(kind) + "_closed"); };
  auto hex = [](uint32_t value) { return Color::Hex(value); };
  return {{1, chest("wooden"), hex(0xFFE2C2), hex(0xFFF3B0), hex(0xE9AE70), hex(0xE9AE70), {0.94F, 1}},
          {2, chest("copper"), hex(0xFFD2B0), hex(0xFFF3B0), hex(0xD98546), hex(0xFFA25C), {0.96F, 1}},
          {3, chest("silver"), hex(0xE6F0FF), hex(0xFFFFFF), hex(0x72BEFF), hex(0xA9C4F5), {0.98F, 1}},
          {5, chest("golden"), hex(0xFFF3B0), hex(0xFFF8D6), hex(0xFFB81C), hex(0xFFD766), {1, 1}},
          {10, chest("royal"), hex(0xE9D9FF), hex(0xFFF3B0), hex(0xC07BFF), hex(0xB48CFF), {1.05F, 1}}};
}

}  // namespace

BoardChestIconShow& BoardChestIconShow::Build(SceneObject& parent) {
  return ludo::Build([&]() -> BoardChestIconShow& {
    SceneObject& object = parent.AddChild("BoardChest");
    // Neither Init nor PlayAnimation activates the chest again, so the caller has to.
    object.SetActive(false);
    SceneObject& light = BuildEffect(object, "board/chest_light");
    SceneObject& shadow = object.AddChild("Shadow");
    shadow.SetLocalPosition({0, -0.56F});
    AddBoardPicture(shadow, "tokens/shadow", BoardOrder::Chest).drawnSize = Vec2{1.5F, 0.46F};
    SceneObject& body = object.AddChild("Body");
    SceneObject& image = body.AddChild("Icon");
    image.SetLocalScale(chestScale);
    // One step above the shadow, so that the chest is drawn over it.
    SpriteRenderer& icon = AddBoardPicture(image, "chests/wooden_closed", BoardOrder::Chest + 1);
    Animator& animator = body.Add<Animator>([](Animator& one) {
      one.SetController("board/chest");
      one.SetEnabled(false);
    });
    return object.Add<BoardChestIconShow>([&](BoardChestIconShow& chest) {
      chest.icon = icon;
      chest.iconSwadow = shadow;
      chest.animator = animator;
      chest.effects = {light};
      chest.colorsMap = Looks();
    });
  });
}

void BoardChestIconShow::Init(Vec2 position, int multiplierCoef) {
  Object().SetPosition(position);
  const auto look = std::find_if(colorsMap.begin(), colorsMap.end(), [&](const auto& one) { return one.Multiplier == multiplierCoef; });
  // An unlisted multiplier, such as 4, still moves the chest but leaves its look as it was: the
  // wooden picture if nothing else has been set since Build.
  if (look == colorsMap.end()) return;
  icon->sprite = look->Image;
  iconSwadow->SetLocalScale(look->ShadowScale);
  for (auto& effect : effects)
    for (ParticleSystem* particles : effect->GetAllInChildren<ParticleSystem>()) {
      const std::string& kind = particles->Object().Name();
      // The object names inside the effect choose the colours: "stars" gets a pair, "rays" the
      // trail colour, and any other name the glow colour. Renaming an object in the effect
      // therefore changes its colour without an error.
      if (kind == "stars")
        particles->SetStartColor(look->SubStarsStartColor, look->SubStarsEndColor);
      else
        particles->SetStartColor(kind == "rays" ? look->TrailsColor : look->CircleGlowColor);
    }
}

void BoardChestIconShow::PlayAnimation(bool isAnimationPlaying) {
  animator->SetEnabled(isAnimationPlaying);
  for (auto& effect : effects) effect->SetActive(isAnimationPlaying);
}

}  // namespace ludo
