/*
 * Builds one player's entry for the finish screen, as a wide row or a tall card, from the
 * positions and sizes in a Form. Build makes the card part by part, adds the parts in a fixed
 * order and stores them in the component's fields. Places 1 to 3 take their pictures and colours
 * from a table, and one plain look serves the rest. Backings, indicators, idle effects and bursts
 * are built for each look, so that changing a seat's place needs nothing new to be built.
 */
#include "core/theme/lights.h"
#include "match_ui/finish/game_finish_player_item.h"
#include "platform/animation/animator.h"
#include "platform/draw/sprite_library.h"
#include "platform/scene/particles.h"

namespace ludo {
namespace {

using Form = GameFinishPlayerItem::Form;

// `disc` is only the ending of a sprite's name, so "gold" becomes "ui/place_disc_gold", while
// `card` and `crown` are whole names. `tint` colours the card's picture, and `shine` the frame of
// light and the burst.
struct PlaceLook {
  const char *disc, *card, *crown;
  Color tint, shine;
};
// The index is the place minus one. Silver and bronze share one tintable picture and differ by
// colour; gold has its own picture, which the white tint leaves unchanged.
constexpr PlaceLook Places[] = {{"gold", "ui/card_selected", "ui/crown_gold_large", colors::White, Color::Hex(0xFFC21A)},
                                {"silver", "ui/card_tint", "ui/crown_silver", Color::Hex(0xDCE8FF), Color::Hex(0x5CC8FF)},
                                {"bronze", "ui/card_tint", "ui/crown_bronze", Color::Hex(0xFFD9B8), Color::Hex(0xFFB27A)}};
// Has no crown, so AddIndicator skips that part. The effects built with this look carry place 0.
constexpr PlaceLook Other = {"plain", "ui/card", nullptr, colors::White, Color::Hex(0x5CC8FF)};

// A part keeps the size it was made with, and the form only scales and moves it. The avatar of 112
// at the Card form's scale of 2.9 comes out about 325 wide.
void Put(Image& part, const Form::Spot& spot) {
  part.Object().SetLocalScale(spot.scale);
  part.Object().Rect().SetAnchoredPosition(spot.at);
}

SceneObject& AddContainer(SceneObject& card, const std::string& name, const PlaceLook& look) {
  SceneObject& container = theme::Fill(card, name);
  theme::Shadow(container, {24, 24, 12, 34});
  theme::Backing(container, look.card).color = look.tint;
  return container;
}

// A disc with the place's number, and the crown of the place on the picture's corner.
std::pair<SceneObject&, Label&> AddIndicator(SceneObject& parent, const std::string& name, const PlaceLook& look, const Form& form) {
  SceneObject& indicator = theme::Fill(parent, name);
  Image& disc = theme::Picture(indicator, "Disc", "ui/place_disc_" + std::string(look.disc), {104, 104});
  Put(disc, form.place);
  Label& number = theme::Heading(disc.Object(), "Place", "", 58);
  number.Object().Rect().Place({0.5F, 0.5F}, {100, 90}, {0, 3});
  // A null crown must not reach Picture as a sprite name.
  if (look.crown) {
    Image& crown = theme::Picture(indicator, "PlaceCrown", look.crown, {96, 96});
    Put(crown, form.crown);
    crown.Object().SetLocalRotation(18);
  }
  // The pair holds references, so the names that Build binds to it are the objects themselves and
  // not copies.
  return {indicator, number};
}

// Particles that come from the whole card.
SceneObject& AddParticles(SceneObject& card, std::string_view name, const Form& form) {
  SceneObject& effect = BuildEffect(card, name);
  // Only emitters shaped as a box are stretched, for example to 900 by 156 for a row. The others
  // keep the shape that the effect gives them.
  for (ParticleSystem* system : effect.GetAllInChildren<ParticleSystem>())
    if (system->settings.shape == ParticleSettings::Shape::Box) system->settings.shapeSize = form.size;
  return effect;
}

// The effect that celebrates the user's own seat: the card glows and glitters in the colour of its place.
GameFinishEffect AddIdleEffect(SceneObject& card, int place, const PlaceLook& look, const Form& form) {
  SceneObject& effect = theme::Fill(card, "Idle" + std::to_string(place));
  lights::Frame(effect, "Frame", look.shine, 16);
  // Place 0 gets the frame of light but no glitter.
  if (place > 0) AddParticles(effect, "result/glitter", form);
  return {place, effect};
}

// The same effect is built for each place, so its name is replaced by one with the place. Its
// colours are replaced too, with the place's shine and white.
GameFinishEffect AddBurstEffect(SceneObject& card, int place, const PlaceLook& look, const Form& form) {
  SceneObject& effect = AddParticles(card, "result/row_burst", form);
  effect.SetName("Burst" + std::to_string(place));
  for (ParticleSystem* system : effect.GetAllInChildren<ParticleSystem>()) system->SetStartColor(look.shine, colors::White);
  return {place, effect};
}

}  // namespace

// The first two numbers of `name` are its left and right margins: 900 - 306 - 40 leaves 554 for
// the text. The picture frame ends 278 from the left edge, so a gap of 28 remains before the name.
const Form GameFinishPlayerItem::Row = {.size = {900, 156},
                                        .portrait = {{-236, 2}},
                                        .crown = {{-276, 77}},
                                        .place = {{-372, 2}},
                                        .name = {306, 40, 16, 22},
                                        .nameAnchor = TextAnchor::MiddleLeft,
                                        .nameSize = 46};
// The crown belongs to the portrait's upper left corner but has its own position: 118 to the left
// and 190 above it here, 40 and 75 in a row. Whoever moves the portrait must move the crown too.
const Form GameFinishPlayerItem::Card = {.size = {460, 750},
                                         .portrait = {{0, 115}, 2.9F},
                                         .crown = {{-118, 305}, 2.1F},
                                         .place = {{0, -78}, 1.4F},
                                         .name = {30, 30, 528, 46},
                                         .nameAnchor = TextAnchor::MiddleCenter,
                                         .nameSize = 64};

GameFinishPlayerItem& GameFinishPlayerItem::Build(SceneObject& parent, const Form& form) {
  SceneObject& row = theme::Box(parent, "Item", form.size);
  // The clip moves the card, and the layout moves the row around it. So they don't disturb each other.
  SceneObject& card = theme::Fill(row, "Card");
  Animator& animator = theme::Animate(card, "result/row");
  return row.Add<GameFinishPlayerItem>([&](GameFinishPlayerItem& item) {
    item.animator = animator;
    // Containers, indicators and place texts hold place i + 1 at index i. Idle and burst effects
    // begin with place 0, so there the index is the place itself: the winner has
    // placeContainers[0] but idleEffects[1].
    for (int i = 0; i < 3; i++) item.placeContainers.push_back(AddContainer(card, "Container" + std::to_string(i + 1), Places[i]));
    item.defaultContainer = AddContainer(card, "Container", Other);
    item.idleEffects.push_back(AddIdleEffect(card, 0, Other, form));
    for (int i = 0; i < 3; i++) item.idleEffects.push_back(AddIdleEffect(card, i + 1, Places[i], form));

    Image& avatar = theme::Face(card, "Avatar", 112);
    Put(avatar, form.portrait);
    // Shares the portrait's spot and scale and is 16 wider than the avatar, which leaves a rim of
    // 8 on each side, or about 23 in the Card form.
    Image& frame = theme::Picture(card, "AvatarFrame", "ui/avatar_frame_tint", {128, 128});
    Put(frame, form.portrait);
    item.avatar = avatar;
    item.avatarFrame = frame;

    SceneObject& crown = theme::Fill(card, "CrownLight");
    Image& light = lights::Glow(crown, Color::Hex(0xFFE27A).WithAlpha(0.8F), {190, 190});
    Put(light, form.crown);
    item.crownContainer = crown;

    // Shows a dash where the number of the place would be. It is seen only for seats without a place.
    Image& noPlace = theme::Picture(card, "NoPlace", "fx/dot_tint", {84, 84});
    noPlace.color = Color::Hex(0xE2E0E2);
    Put(noPlace, form.place);
    theme::Text(noPlace.Object(), "Dash", "–", 52).color = theme::InkSoft;

    SceneObject& indicators = theme::Fill(card, "Places");
    item.placeIndicatorsContainer = indicators;
    for (int i = 0; i < 3; i++) {
      auto [indicator, number] = AddIndicator(indicators, "Place" + std::to_string(i + 1), Places[i], form);
      item.placeIndicators.push_back(indicator);
      item.placeTexts.push_back(number);
    }
    auto [indicator, number] = AddIndicator(indicators, "PlaceOther", Other, form);
    item.defaultPlaceIndicator = indicator;
    item.defaultPlaceText = number;

    Label& name = theme::Shrinking(theme::Text(card, "Name", "", form.nameSize));
    name.SetAnchor(form.nameAnchor);
    name.Object().Rect().Stretch(form.name);
    item.playerName = name;

    // The bursts are added last, after the name, whereas the idle effects come before the
    // portrait. Moving either call changes the order of the card's children.
    item.burstEffects.push_back(AddBurstEffect(card, 0, Other, form));
    for (int i = 0; i < 3; i++) item.burstEffects.push_back(AddBurstEffect(card, i + 1, Places[i], form));
  });
}

// Only the two portrait sprites differ from an ordinary item. They are set after Build, which has
// filled both fields by then.
GameFinishPlayerItem& GameFinishPlayerItem::BuildTutorial(SceneObject& parent, const Form& form) {
  GameFinishPlayerItem& item = Build(parent, form);
  item.avatar->SetSprite(PackagedSprite("avatars/kofi"));
  item.avatarFrame->SetSprite(PackagedSprite("board/avatar_frame_green"));
  return item;
}

}  // namespace ludo
