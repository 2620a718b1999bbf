#include "core/theme/lights.h"
#include "match_ui/finish/game_finish_player_item.h"
#include "platform/animation/animator.h"
#include "platform/draw/sprite_library.h"
#include "platform/scene/particles.h"

namespace ludo {
namespace {

constexpr Vec2 RowSize{900, 156};

struct PlaceLook {
  const char *disc, *card, *crown;
  Color tint, shine;
};
constexpr PlaceLook Places[] = {{"gold", "ui/card_selected", "ui/crown_gold", colors::White, Color::Hex(0xFFC21A)},
                                {"silver", "ui/card_tint", "ui/crown_silver", Color::Hex(0xDCE8FF), Color::Hex(0x5CC8FF)},
                                {"bronze", "ui/card_tint", "ui/crown_bronze", Color::Hex(0xFFD9B8), Color::Hex(0xFFB27A)}};
constexpr PlaceLook Other = {"plain", "ui/card", nullptr, colors::White, Color::Hex(0x5CC8FF)};

SceneObject& AddContainer(SceneObject& card, const std::string& name, const PlaceLook& look) {
  SceneObject& container = theme::Fill(card, name);
  theme::Shadow(container, {24, 24, 12, 34});
  theme::Backing(container, look.card).color = look.tint;
  // Where the place would stand, for those who have none.
  Image& empty = theme::Picture(container, "NoPlace", "fx/dot_tint", {84, 84});
  empty.color = theme::InkSoft.WithAlpha(0.16F);
  empty.Object().Rect().Place({0, 0.5F}, {84, 84}, {36, 2});
  theme::Text(empty.Object(), "Dash", "–", 52).color = theme::InkSoft;
  return container;
}

// A disc with the place's number, and the crown of the place on the picture's corner.
std::pair<SceneObject&, Label&> AddIndicator(SceneObject& parent, const std::string& name, const PlaceLook& look) {
  SceneObject& indicator = theme::Fill(parent, name);
  Image& disc = theme::Picture(indicator, "Disc", "ui/place_disc_" + std::string(look.disc), {104, 104});
  disc.Object().Rect().Place({0, 0.5F}, {104, 104}, {26, 2});
  Label& number = theme::Heading(disc.Object(), "Place", "", 58);
  number.Object().Rect().Place({0.5F, 0.5F}, {100, 90}, {0, 3});
  if (look.crown) {
    Image& crown = theme::Picture(indicator, "PlaceCrown", look.crown, {96, 96});
    crown.Object().Rect().Place({0, 0.5F}, {96, 96}, {128, 62});
    crown.Object().SetLocalRotation(18);
  }
  return {indicator, number};
}

// What celebrates the user's own row: it glows and glitters in the colour of its place.
GameFinishEffect AddIdleEffect(SceneObject& card, int place, const PlaceLook& look) {
  SceneObject& effect = theme::Fill(card, "Idle" + std::to_string(place));
  lights::Frame(effect, "Frame", look.shine, 16);
  if (place > 0) BuildEffect(effect, "result/glitter");
  return {place, effect};
}

GameFinishEffect AddBurstEffect(SceneObject& card, int place, const PlaceLook& look) {
  SceneObject& effect = BuildEffect(card, "result/row_burst");
  effect.SetName("Burst" + std::to_string(place));
  for (ParticleSystem* system : effect.GetAllInChildren<ParticleSystem>()) system->SetStartColor(look.shine, colors::White);
  return {place, effect};
}

}  // namespace

GameFinishPlayerItem& GameFinishPlayerItem::Build(SceneObject& parent) {
  SceneObject& row = theme::Box(parent, "Item", RowSize);
  // The result's clip moves the card, the layout only the row.
  SceneObject& card = theme::Fill(row, "Card");
  Animator& animator = theme::Animate(card, "result/row");
  return row.Add<GameFinishPlayerItem>([&](GameFinishPlayerItem& item) {
    item.animator = animator;
    for (int i = 0; i < 3; i++) item.placeContainers.push_back(AddContainer(card, "Container" + std::to_string(i + 1), Places[i]));
    item.defaultContainer = AddContainer(card, "Container", Other);
    item.idleEffects.push_back(AddIdleEffect(card, 0, Other));
    for (int i = 0; i < 3; i++) item.idleEffects.push_back(AddIdleEffect(card, i + 1, Places[i]));

    Image& avatar = theme::Face(card, "Avatar", 112);
    avatar.Object().Rect().Place({0, 0.5F}, {112, 112}, {158, 2});
    Image& frame = theme::Picture(card, "AvatarFrame", "ui/avatar_frame_tint", {128, 128});
    frame.Object().Rect().Place({0, 0.5F}, {128, 128}, {150, 2});
    item.avatar = avatar;
    item.avatarFrame = frame;

    SceneObject& crown = theme::Fill(card, "CrownLight");
    Image& light = lights::Glow(crown, Color::Hex(0xFFE27A).WithAlpha(0.8F), {190, 190});
    light.Object().Rect().Place({0, 0.5F}, {190, 190}, {81, 62});
    item.crownContainer = crown;

    SceneObject& indicators = theme::Fill(card, "Places");
    item.placeIndicatorsContainer = indicators;
    for (int i = 0; i < 3; i++) {
      auto [indicator, number] = AddIndicator(indicators, "Place" + std::to_string(i + 1), Places[i]);
      item.placeIndicators.push_back(indicator);
      item.placeTexts.push_back(number);
    }
    auto [indicator, number] = AddIndicator(indicators, "PlaceOther", Other);
    item.defaultPlaceIndicator = indicator;
    item.defaultPlaceText = number;

    Label& name = theme::Shrinking(theme::Text(card, "Name", "", 46));
    name.SetAnchor(TextAnchor::MiddleLeft);
    name.Object().Rect().Stretch({306, 40, 16, 22});
    item.playerName = name;

    item.burstEffects.push_back(AddBurstEffect(card, 0, Other));
    for (int i = 0; i < 3; i++) item.burstEffects.push_back(AddBurstEffect(card, i + 1, Places[i]));
  });
}

GameFinishPlayerItem& GameFinishPlayerItem::BuildTutorial(SceneObject& parent) {
  GameFinishPlayerItem& item = Build(parent);
  item.avatar->SetSprite(PackagedSprite("avatars/kofi"));
  item.avatarFrame->SetSprite(PackagedSprite("board/avatar_frame_green"));
  return item;
}

}  // namespace ludo
