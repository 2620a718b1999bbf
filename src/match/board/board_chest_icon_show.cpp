/*
 * Builds the chest for the centre of the board and dresses it for a stake. `Build` makes the
 * object tree, hands its parts to the component and fills `colorsMap`. `Init` then finds the row
 * of a multiplier in that table and copies its picture, shadow width and colours into those parts.
 * `PlayAnimation` switches movement and light together. Both work on the parts that `Build` wired
 * up, and neither makes the chest itself visible, so the caller must activate the object.
 */
#include "match/board/board_chest_icon_show.h"

#include <algorithm>

#include "match/board/board_look.h"
#include "platform/draw/sprite_library.h"
#include "platform/object/build.h"
#include "platform/scene/particles.h"

namespace ludo {
namespace {

// Applies to the chest's picture only. The shadow hangs beside the body, not under it, so its size
// must be changed separately.
constexpr float chestScale = 0.62F;

// Rows are found by their multiplier and not by their place, so gaps are allowed: there is no row
// for 4. The chest's name becomes part of a picture id, for example `royal` gives
// `chests/royal_closed`.
std::vector<BoardChestIconMultiplierColorData> Looks() {
  const auto look = [](int multiplier, std::string_view chest, uint32_t pale, uint32_t starsFrom, uint32_t starsTo, uint32_t glow,
                       float shadow) {
    // Six colour arguments' worth of fields come from four values: `pale` also colours the bright
    // middle of the light, and `starsTo` also its tint. Changing one of these shifts several
    // effects at once.
    return BoardChestIconMultiplierColorData{.Multiplier = multiplier,
                                             .Image = PackagedSprite("chests/" + std::string(chest) + "_closed"),
                                             .DotGlowColor = Color::Hex(pale),
                                             .TrailsColor = Color::Hex(pale),
                                             .SubStarsStartColor = Color::Hex(starsFrom),
                                             .SubStarsEndColor = Color::Hex(starsTo),
                                             .CircleGlowPmaColor = Color::Hex(glow),
                                             .CircleGlowAlphaColor = Color::Hex(starsTo),
                                             .CircleGlowAddColor = Color::Hex(pale),
                                             .ShadowScale = {shadow, 1}};
  };
  return {look(1, "wooden", 0xFFE2C2, 0xFFF3B0, 0xE9AE70, 0xE9AE70, 0.94F),
          look(2, "copper", 0xFFD2B0, 0xFFF3B0, 0xD98546, 0xFFA25C, 0.96F),
          look(3, "silver", 0xE6F0FF, 0xFFFFFF, 0x72BEFF, 0xA9C4F5, 0.98F), look(5, "golden", 0xFFF3B0, 0xFFF8D6, 0xFFB81C, 0xFFD766, 1),
          look(10, "royal", 0xE9D9FF, 0xFFF3B0, 0xC07BFF, 0xB48CFF, 1.05F)};
}

}  // namespace

BoardChestIconShow& BoardChestIconShow::Build(SceneObject& parent) {
  return ludo::Build([&]() -> BoardChestIconShow& {
    SceneObject& object = parent.AddChild("BoardChest");
    // Switched off before any child exists, so no part shows until the whole chest is activated.
    object.SetActive(false);
    SceneObject& light = BuildEffect(object, "board/chest_light");
    SceneObject& shadow = object.AddChild("Shadow");
    shadow.SetLocalPosition({0, -0.56F});
    AddBoardPicture(shadow, "tokens/shadow", BoardOrder::Chest).drawnSize = Vec2{1.5F, 0.46F};
    SceneObject& body = object.AddChild("Body");
    SceneObject& image = body.AddChild("Icon");
    image.SetLocalScale(chestScale);
    SpriteRenderer& icon = AddBoardPicture(image, "chests/wooden_closed", BoardOrder::Chest + 1);
    Animator& animator = body.Add<Animator>([](Animator& one) {
      one.SetController("board/chest");
      one.SetEnabled(false);
    });
    return object.Add<BoardChestIconShow>([&](BoardChestIconShow& chest) {
      chest.icon = icon;
      chest.iconSwadow = shadow;
      chest.animator = animator;
      // The names must match the children of the `board/chest_light` effect. The result of `Find`
      // is used at once, so a child renamed there must be renamed here too.
      const auto system = [&](std::string_view name) { return light.Find(name)->Get<ParticleSystem>(); };
      chest.trailsBack = system("rays");
      chest.trailsFront = system("glints");
      chest.subStarsBack = system("motes");
      chest.subStarsFront = system("stars");
      chest.circleGlowPma = system("glow");
      chest.circleGlowAlpha = system("tint");
      chest.circleGlowAdd = system("heart");
      chest.effects = {light};
      chest.colorsMap = Looks();
    });
  });
}

// The position is set before the search, so a multiplier without a row, such as 4, still moves the
// chest and changes nothing else.
void BoardChestIconShow::Init(Vec2 position, int multiplierCoef) {
  Object().SetPosition(position);
  const auto look = std::find_if(colorsMap.begin(), colorsMap.end(), [&](const auto& one) { return one.Multiplier == multiplierCoef; });
  if (look == colorsMap.end()) return;
  icon->sprite = look->Image;
  // Scales the shadow's drawn width of 1.5: a multiplier of 1 gives 1.5 * 0.94 = 1.41, and 10
  // gives 1.575. The height stays the same.
  iconSwadow->SetLocalScale(look->ShadowScale);
  for (const auto& trails : {trailsBack, trailsFront}) trails->SetStartColor(look->TrailsColor);
  for (const auto& stars : {subStarsBack, subStarsFront}) stars->SetStartColor(look->SubStarsStartColor, look->SubStarsEndColor);
  circleGlowPma->SetStartColor(look->CircleGlowPmaColor);
  circleGlowAlpha->SetStartColor(look->CircleGlowAlphaColor);
  circleGlowAdd->SetStartColor(look->CircleGlowAddColor);
}

// Only the animator and the light are switched, so a chest that lies still remains visible.
void BoardChestIconShow::PlayAnimation(bool isAnimationPlaying) {
  animator->SetEnabled(isAnimationPlaying);
  for (auto& effect : effects) effect->SetActive(isAnimationPlaying);
}

}  // namespace ludo
